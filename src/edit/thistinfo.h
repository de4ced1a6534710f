#pragma once
// The history of a stored transaction: what is known about it, and the transactions that it is linked to. The
// history window shows the record; printed receipts are made from it too.

#include <memory>
#include <set>
#include <vector>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/paymeth.h"
#include "host/books/postingkernel/links.h"

class CurrencyFormat;

struct THistLink {
    uint32_t recNum;  // of the linked transaction
    DateType32 date;
    Util::TString number;
    int16_t typeName;  // entry of the host's list of history texts
    BalType amount;    // or the quantity that went over
    BalType runningBalance;
    TViewType view;
    bool settles = true;  // else it uses the transaction and pays nothing
};

enum THistColumnId : int32_t {
    kHistDate = 1,
    kHistNumber = 2,
    kHistAmount = 3,
    kHistBalance = 5,
    kHistType = 6,
};
struct THistColumn {
    int32_t id;
    bool stretches;
    int16_t position, pixelWidth;  // in the window
    uint16_t width, alignment;     // alignment as GDrawDeviceType has it
    Util::TString title;
};

struct THistInfo {
    uint32_t line = 0;  // for which the history was asked
    TViewType view = TVIEW_ANY;
    CName name;
    CPayMeth payMeth;
    CAccnt account;
    DateType32 date, dueDate;
    Util::TString number, memo;
    BalType amount, paid, openBalance;
    bool isDiscount = false;  // the history is about discounts
    Util::TString sentDate, sendMethod;
    Util::TString currency, currencyLabel;           // "CAD", "(CAD)"; empty without foreign currencies
    const CurrencyFormat* currencyFormat = nullptr;  // null: as in the home currency

    std::vector<THistLink> links;
    int32_t selectedRow = 0;  // -1 none

    std::vector<THistColumn> columns;
    bool hasBalanceColumn = false;
    int16_t printList = 0;  // resource by which the window prints
};

// Null: there is no history to show. `force` builds the record without links too. With `kinds` a payment
// lists only links of these.
std::unique_ptr<THistInfo> THistLoadInfo(uint32_t line, TViewType view, bool force = false,
                                         const std::set<LinkTypeType>& kinds = {});
std::vector<THistColumn> THistLoadColumnDefs(int16_t resource);
