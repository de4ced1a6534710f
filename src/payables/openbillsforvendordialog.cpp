/*
 * Shows a vendor's unpaid bills in a small window and tells the caller what the user chose.
 * DisplayMessage leads the whole way: it checks the permission, reads the bills into m_rows and
 * runs the window, whose table is drawn from those rows while Answer records the choice in
 * m_action. Pay Bills is opened only after the window has closed. Rows are added and not cleared,
 * so each showing needs a new object.
 */
#include "src/payables/openbillsforvendordialog.h"

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/txlist.h"
#include "host/ground/base/window.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/module.h"
#include "src/payables/checktobill.h"

using Dialog = CheckOpenBillsForVendorDialog;

namespace {

constexpr int16_t kLayout = 1400, kList = 1403, kGoToPayBills = 1405, kWriteCheck = 1406, kAccountColumn = 3;

}  // namespace

TabrixActionType Dialog::DisplayMessage() {
    constexpr int32_t kMayNotPayBills = 1703;
    // Without the right to open bill payments no bills are listed: the user is warned, and the
    // caller gets the same answer as if writing had been chosen.
    if (!FeaturePermissionAvailable(kBillPayments, kActionOpen, false)) {
        KXWarnMsgO3(0, KX_HERE, kMayNotPayBills, false, m_vendor.GetName());
        return kGoesOnWriting;
    }
    ReadOpenBills();
    FormWinCreate(GetTabrixInstance(), kLayout, &Procedure, nullptr, nullptr, this, 1, nullptr,
                  {{kList, FieldEntry::Table(0, &RowsProcedure)}});
    if (m_action == kWentToPayBills) {
        GoToPayBills();
    } else {
        CheckToBillTracking("Check to Bill - Continue Writing Checks button clicked");
    }
    return m_action;
}

void Dialog::ReadOpenBills() {
    const std::unique_ptr<TCritType> criteria(GetTCrit());
    criteria->SetView(TVIEW_BILL);
    criteria->name = m_vendor.GetRecNum();
    criteria->SetPaid(TCritType::kUnpaid);
    criteria->side = TCritType::kCredits;
    TxListTag* bills = nullptr;
    const HRESULT txListRet =
        CreateTxList(criteria.get(), nullptr, nullptr, nullptr, nullptr, 0, 0, &bills, nullptr);
    // On failure m_rows stays empty and m_payables invalid, and GoToPayBills then leaves the
    // payables account out of its arguments.
    if (!KX_VERIFY(SUCCEEDED(txListRet))) return;
    for (int32_t row = 0; const TargType* bill = bills->GetLine(row); ++row) {
        if (row == 0) m_payables = bill->GetAccnt();
        // A bill is a credit and its open balance is negative, so the sign is turned: -250.00 is
        // shown as 250.00 due.
        m_rows.push_back({DateToString(bill->GetDueDate()), -OpenTargetBalance(bill, 1), bill->GetDocument(),
                          bill->GetAccnt().GetName()});
    }
    CloseTxList(bills);
}

std::vector<TableField> Dialog::Columns() {
    // The order here is the column order: due date 0, amount 1, number 2, account 3.
    // kAccountColumn counts on the last, so a column put in before it must move that number too.
    return {{kFieldTextShown, &CellAt<&Row::dueDate>},
            {kFieldAmountShown, &CellAt<&Row::amountDue>},
            {kFieldTextShown, &CellAt<&Row::number>},
            {kFieldTextShown, &CellAt<&Row::account>}};
}

int64_t Dialog::Answer(FormWinTag* window, FormEventType event, int16_t object) {
    if (event == kFormCreate &&
        AccntTypeHasMult(KxEnumerations::kAccntPayable, KxEnumerations::kSpecialPayables))
        TableShowColumn(FormWinGetObjRefHandle(window, kList), kAccountColumn, 0);
    if (event == kFormFirstObj) return kGoToPayBills;
    if (event == kFormCreate) FormWinSetDefButton(window, kGoToPayBills);
    if (event != kFormObjClick || (object != kGoToPayBills && object != kWriteCheck)) return 0;
    // Set before the window closes, because DisplayMessage reads it next. Closing in another way
    // leaves kGoesOnWriting in place.
    if (object == kGoToPayBills) m_action = kWentToPayBills;
    FormWinAbort(window);
    return kClickHandled;
}

void Dialog::GoToPayBills() const {
    constexpr int16_t kByCheck = 3108, kPayBillsLayout = 3100;
    constexpr int32_t kOthersCannotPay = 2298;
    CArguments arguments;
    if (m_payables.IsValid()) arguments.PutEdListElem("RecordNumber", m_payables);
    arguments.PutEdListElem("VendorToGoTo", m_vendor);
    arguments.PutBool("ShowAllBills", true);
    arguments.PutShort("PaymentType", kByCheck);
    arguments.PutEdListElem("PaymentAccount", m_bank);
    arguments.PutShort("SortBy", 0);
    CheckToBillTracking("Check to Bill - Pay Bills button clicked");
    ExecuteCommandInCurrentContext(CCommandAndArgs("kxw:paybills", arguments));
    // Looked for after the command, so that the message appears only if the Pay Bills window is
    // really there.
    if (MultiUserMode() && FindOurWindow(kFormWindow, kPayBillsLayout, GetTabrixInstance()))
        OneTimeMessage(nullptr, kOthersCannotPay, nullptr, nullptr, nullptr);
}
