#pragma once
// Which serial and lot numbers of an item are on hand and until when they keep. Items, sites and bins are
// handed over as the decimal text of their record number ("" or "0": none), the pattern with "%".

#include <vector>

#include "host/baseruntime/baltype.h"
#include "host/commonkit/datetype.h"

struct SNForSale {
    Util::TString number;
    DateType32 expiry;  // null date: none
    BalType quantity;
    int32_t bin = 0;  // 0: several, or none
};

struct SerialNumberQueries {
    static void GetAvailableSNList(const char* item, const char* pattern, std::vector<SNForSale>& out);
    static void GetAvailableSNList(const char* item, const char* site, const char* pattern,
                                   std::vector<SNForSale>& out);
    static void GetAvailableSNList(const char* item, const char* site, const char* bin, const char* pattern,
                                   std::vector<SNForSale>& out);

    // The date of a number is the same wherever it lies. Of several numbers, as a line has them, the first
    // one's is answered, and all get the new one, which is stored at once.
    static DateType32 GetExpirationDateGivenItemNumberSerialNumber(const char* item, const char* numbers);
    static void SetExpirationDateGivenItemNumberSerialLotNumber(const char* item, const char* numbers,
                                                                DateType32 date);
};
