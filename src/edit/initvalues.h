#pragma once
// What a new transaction starts with when a command or another window opens it. The caller keeps its own; the
// edit record gets a copy, and the opened form reads it.

#include <vector>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/customstyle.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/paymeth.h"
#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/baltype.h"
#include "host/services/carddesk/cardpayments.h"

class TEditInitValueInfo {
  public:
    TEditInitValueInfo() = default;
    TEditInitValueInfo(const CName& whose, const CAccnt& source) : name(whose), account(source) {}
    virtual ~TEditInitValueInfo() = default;
    virtual TEditInitValueInfo* CreateCopy() const { return new TEditInitValueInfo(*this); }

    CName name;
    CAccnt account;
};

class CustomizableTEditInitValueInfo : public TEditInitValueInfo {
  public:
    CustomizableTEditInitValueInfo() = default;
    // Longer numbers are cut.
    CustomizableTEditInitValueInfo(const CName& whose, const CAccnt& source, const CCustomStyle& style,
                                   int32_t item, const char* document, const char* reference,
                                   IMSPaymentEntryType entryType);
    TEditInitValueInfo* CreateCopy() const override { return new CustomizableTEditInitValueInfo(*this); }

    void SetDocNum(const char* document);
    void SetRefNum(const char* reference);

    CCustomStyle formTemplate;
    int32_t itemRecNum = 0;
    int32_t txnRecNum = 0;
    char docNum[21] = "";
    char refNum[26] = "";
    IMSPaymentEntryType paymentEntryType{};
    BalType amount;
    CPayMeth payMeth;
    Util::TString fundedTxnID;
    Util::TString billParams;        // landed cost
    Util::TString uploadBillParams;  // an imported bill
    std::vector<uint32_t> masterRecNums;
    std::vector<Util::TString> lineItemDocNums, lineItemAmounts;
};
