#pragma once
// Which serial and lot numbers of an item are on hand and until when they keep. Items, sites and bins are
// handed over as the decimal text of their record number ("" or "0": none), the pattern with "%".

#include <unordered_map>
#include <vector>

#include "host/books/commonkit/datetype.h"
#include "host/ground/baseruntime/baltype.h"

class CItem;
class CSite;

struct SNForSale {
    Util::TString number;
    DateType32 expiry;  // null date: none
    BalType quantity;
    int32_t bin = 0;  // 0: several, or none
};

using BinMap = std::unordered_map<int32_t, BalType>;  // quantities by bin

struct SerialNumberQueries {
    static void GetAvailableSNList(const char* item, const char* pattern, std::vector<SNForSale>& out);
    static void GetAvailableSNList(const char* item, const char* site, const char* pattern,
                                   std::vector<SNForSale>& out);
    static void GetAvailableSNList(const char* item, const char* site, const char* bin, const char* pattern,
                                   std::vector<SNForSale>& out);

    // Every number that a transaction ever named, with what there is of it now.
    static void GetAllSNList(const char* item, std::vector<SNForSale>& out);
    static void GetAggSNList(const char* item, std::vector<SNForSale>& out) { GetAllSNList(item, out); }
    // What is there, also below zero; without a site or a bin, in all of them.
    static void GetLotListForAdjustment(const char* item, const char* site, const char* bin,
                                        std::vector<SNForSale>& out);
    // Above 0: the company knows the number.
    static int32_t GetCountForGivenItemAndSerialLotNumber(const char* item, const char* number);

    // At the end of that day.
    static BalType GetLotCountAsOfDate(const char* item, const char* site, const char* bin, DateType32 date,
                                       const char* lot);
    static BalType GetSerialNumberCountAsOfDate(const char* item, const char* site, DateType32 date);

    // The bins of a site that hold the item; with a number, that one.
    static void GetRSBList(const CItem& item, const CSite& site, const Util::TString& number, BinMap& out);
    // The bin from which a line is taken unless the user says otherwise: the fullest, and as long as none
    // holds any the one where the item belongs. 0: there is none.
    static int32_t GetAutoFillRecNumForSales(int32_t item, int32_t site, BinMap& bins);

    // The one into which it is put: where it belongs, else where the others lie.
    static int32_t GetAutoFillRecNumForPurchase(int32_t item, int32_t site, BinMap& bins);

    static bool IsLocationUsedByOtherItem(const CItem& item, const CSite& bin);  // some lies there now

    // The date of a number is the same wherever it lies. Of several numbers, as a line has them, the first
    // one's is answered, and all get the new one, which is stored at once.
    static DateType32 GetExpirationDateGivenItemNumberSerialNumber(const char* item, const char* numbers);
    static void SetExpirationDateGivenItemNumberSerialLotNumber(const char* item, const char* numbers,
                                                                DateType32 date);
};
