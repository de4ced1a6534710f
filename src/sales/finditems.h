#pragma once
// Adds several items at once to a form: the user ticks them in a list, and each becomes a line with one unit.
//
//   return FindAndAddItemsToTxn<CInvoiceUI, CInvoice, CInvoiceItemTarget>(this, TVIEW_INVOICE);

#include "host/books/catalogmodel/item.h"
#include "host/documents/postingmodel/transactionlines.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/waitcursor.h"
#include "host/services/addonfunctions/finditemsdlg.h"
#include "src/styleforms/stockcheck.h"

namespace FindItems {

enum Answer : int32_t { kNotAgain = 0, kAgain = 1, kNothingAtAll = 2 };

// Items that are on the form already: asks once whether to add them again, and says once that the tax item of
// the transaction itself is there.
Answer AskAboutUsed(const std::vector<int32_t>& items, const CItem& ownTaxItem,
                    const std::function<bool(const CItem&)>& isUsed);
void TellAboutPayment(TViewType view);
void WarnAboutStock(bool reducesStock, const CFindItemsDlg& finder);

// What an order can't tell the cost of, because it is a percentage, isn't ordered.
class PercentageCheck {
  public:
    explicit PercentageCheck(TViewType view) : m_isOn(view == TVIEW_PURCHORD) {}
    bool Refuses(const CItem& item);  // says so the first time

  private:
    bool m_isOn, m_isTold = false;
};

}  // namespace FindItems

template <class Form, class Transaction, class Line>
bool FindAndAddItemsToTxn(Form* form, TViewType view) {
    using namespace FindItems;
    auto* transaction = static_cast<Transaction*>(form->GetTransaction());
    if (!transaction) return false;
    CFindItemsDlg finder;
    finder.SetDate(transaction->GetDate());
    if (finder.DoModal(view) != kObjOk) return false;

    const std::vector<int32_t> items = finder.GetSelectedItemsList();
    const auto isUsed = [form](const CItem& item) { return form->HasItemBeenUsed(item); };
    const Answer answer = AskAboutUsed(items, transaction->GetTxnSalesTaxItem(), isUsed);
    if (answer == kNothingAtAll) return false;
    const auto allowPayments = [&](bool allowed) {
        if constexpr (requires { transaction->SetPaymentItemsAllowed(allowed); }) {
            if (view == TVIEW_CASHSALE && finder.IsPaymentItem())
                transaction->SetPaymentItemsAllowed(allowed);
        }
    };
    if (finder.IsPaymentItem()) TellAboutPayment(view);
    allowPayments(true);

    int32_t counted = 0, added = 0;
    {
        const WithoutStockWarnings silent;  // the user hears of all items at once
        if constexpr (requires { transaction->ReducesStock(); }) {
            if (view != TVIEW_ESTIMATE) WarnAboutStock(transaction->ReducesStock(), finder);
        }
        const WaitCursor wait;
        const LinesEdit edit(transaction);
        PercentageCheck percentages(view);
        for (int32_t recNum : items) {
            const CItem item(recNum);
            if (percentages.Refuses(item) || (answer != kAgain && isUsed(item))) continue;
            if (counted == 0 && !form->OnIsEditable()) break;
            ++counted;
            CTarget* target = nullptr;
            if (FAILED(transaction->AddTarget(&target))) continue;
            auto* line = static_cast<Line*>(target);
            if (FAILED(line->SetItem(item))) {
                transaction->DeleteTargetsAt(transaction->GetItemTargetCount() - 1, 1);
                continue;
            }
            const bool isStoredNegative = view != TVIEW_PURCHORD;
            line->SetQuantity(QntyCreate(isStoredNegative, 1, 0, 0));
            ++added;
        }
    }
    allowPayments(false);

    TevraTableTag* table = form->GetHTable(form->GetHFormWin());
    if (added > 0 && table) {
        TableReinit(table, 1);
        TableSelectRow(table, TableGetTotRows(table) - 1, 0, 1, 0);
    }
    return counted > 0 || answer != kNotAgain;
}
