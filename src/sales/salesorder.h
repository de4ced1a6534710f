#pragma once
// The sales order window. It is not built yet: the record that it is given goes, and no window opens.

#include "host/books/catalogmodel/item.h"
#include "host/books/commonkit/datetype.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "src/edit/tedit.h"

class CInvoice;
struct FormWinTag;

inline HWND EditSalesOrder(TEditTag* edit, uint32_t) {
    FreeTEdit(edit);
    return nullptr;
}

// From an open order or an estimate of the customer, or with `linkedOnly` from the one that the invoice has
// already. True: it is filled. There are none to fill it from.
inline bool FillInvoiceFromEstimateOrSalesOrder(CInvoice*, FormWinTag*, bool /*linkedOnly*/) {
    return false;
}

// --- Telling that a line asks for more than is available. The window with all quantities is not built yet: a
// message names the item. ---

inline void WarnNotEnoughOnHand(const CItem& item) {
    constexpr int32_t kNotEnough = 318, kTitle = 1;
    Util::TString text;
    text.FormatParams(HostText(kTextsWarnings, kNotEnough), item.GetName());
    MessageContextContainer(__FILE__, __LINE__, __func__)
        .KXMSG_MessageO(GetKXWinInstance(), nullptr, kIconWarning, kButtonsOk, kTextsWarnings, kTitle, text);
}

struct SOWarningTag {
    int32_t item = 0;
};
inline void InitializeSOWarningType(SOWarningTag* record, int item, int /*unit*/, const DateType32& /*date*/,
                                    const BalType& /*quantity*/, const BalType& /*onHand*/,
                                    const BalType& /*onSalesOrders*/, const BalType& /*reserved*/) {
    if (record) record->item = item;
}
inline void SetInventorySiteDataOnSOWarning(SOWarningTag*, int /*site*/, int /*location*/,
                                            const BalType& /*onHand*/, const BalType& /*onSalesOrders*/,
                                            const BalType& /*reserved*/) {}
inline void SalesOrderWarnNotEnoughQty(SOWarningTag* const record) {
    if (record) WarnNotEnoughOnHand(CItem(record->item));
}
