/*
 * Lets the user pay sales tax in one window and writes the checks for the agencies. DoPayTax takes
 * the sales tax lock, fills a CPayTax and runs PayTaxWindow on it; the window edits the rows of
 * that object in place, so the totals, the ending balance and the checks come from the same data.
 * On saving, it validates, locks two accounts, has the check date approved and compares the
 * amounts with a newly loaded list before WriteChecks goes through the rows. An agency whose check
 * fails does not stop the others, and is named afterwards.
 */
#include "src/accounting/paytax.h"

#include <algorithm>
#include <span>

#include "host/books/catalogmodel/taxfilters.h"
#include "host/books/hostservices/newday.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/linestates.h"
#include "host/books/postingkernel/proposals.h"
#include "host/documents/postingmodel/checknumbers.h"
#include "host/documents/postingmodel/readonlywindows.h"
#include "host/documents/postingmodel/salestaxpmt.h"
#include "host/ground/base/choices.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/delayedmessages.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/formif.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"
#include "host/screen/screenengine/typing.h"
#include "src/accounting/adjustsalestaxform.h"
#include "src/accounting/paytaxlist.h"
#include "src/edit/documentnumbers.h"
#include "src/edit/sourceaccount.h"
#include "src/framework/approvals.h"
#include "src/framework/lockingelements.h"
#include "src/framework/module.h"
#include "src/framework/proposing.h"

using namespace KxEnumerations;

// --- The checks ---

namespace {

using RowsOfAgency = std::span<const CPayTaxTable>;

// Names the agencies that got no check, once the window has closed.
class DelaySaveWarnMsg : public AppMsg {
  public:
    explicit DelaySaveWarnMsg(const Util::TString& names) : m_names(names) {}
    void ProcessMsg() override {
        constexpr int16_t kTexts = 12100, kTitle = 7, kBeforeNames = 17, kAfterNames = 18;
        MessageContextContainer(__FILE__, __LINE__, __func__)
            .KXMSG_MessageO(GetKXWinInstance(), nullptr, kIconInformation, kButtonsOk, kTexts, kTitle,
                            HostText(kTexts, kBeforeNames) + m_names + HostText(kTexts, kAfterNames));
    }

  private:
    Util::TString m_names;
};

// A negative amount counts as paid too, since a credit has to reach the check as a line of its
// own.
bool IsPaid(const CPayTaxTable& row) {
    return IsNonZero(row.toPay);
}

// The rows must not be empty and must belong to one agency, since the first one names the payee.
// The first failure is kept and the later steps that can fail are skipped; the caller saves
// nothing unless the result is a success.
HRESULT FillPayment(CSalesTaxPmt& payment, const CPayTax& tax, RowsOfAgency rows) {
    const CName& agency = rows.front().agency;
    HRESULT result = payment.SetName(agency);
    payment.SetMemo(agency.GetNoteOrAccNum());
    BalType total = BalType_ZERO_DOLLAR;
    for (const CPayTaxTable& row : rows) {
        if (SUCCEEDED(result) && IsPaid(row)) result = payment.AddLine(row.item, row.toPay);
        total = total + row.toPay;
    }
    // Lines are positive and the check itself negative, as the money leaves the account: lines of
    // 70 and 30 make an amount of -100.
    if (SUCCEEDED(result)) result = payment.SetAmount(-total);
    if (SUCCEEDED(result)) result = payment.SetDate(tax.checkDate);
    if (SUCCEEDED(result)) result = payment.SetAccount(tax.payFrom);
    // Rows that cancel out are settled without anything for the bank to clear.
    payment.SetToPrintFlag(tax.toBePrinted && IsNonZero(total));
    // With 50 and -50 the total is zero, so the payment is marked cleared and is not put among
    // those to print.
    if (IsZero(total)) payment.SetStatus(kCleared);
    if (!tax.toBePrinted) payment.SetDocNum(tax.checkNumber);
    return result;
}

// Rows are matched by item and agency, not by position, as a list loaded again may have gained or
// lost rows.
bool IsSameTax(const CPayTaxTable& a, const CPayTaxTable& b) {
    return a.item == b.item && a.agency == b.agency;
}

// The sales that the tax was due on may have been changed or deleted since.
Proposal ProposalOf(DateType32 dueThrough, RowsOfAgency rows) {
    std::vector<CPayTaxTable> paid;
    std::ranges::copy_if(rows, std::back_inserter(paid), &IsPaid);
    std::vector<ProposedAmount> amounts;
    // A row without an item is named after its agency.
    for (const CPayTaxTable& row : paid)
        amounts.push_back(
            {(row.item.IsValid() ? row.item.GetName() : row.agency.GetName()), row.toPay, row.due});
    // The function holds its own copies of the date and the paid rows, so it does not depend on
    // the span it was made from.
    return {amounts, [dueThrough, paid] {
                CPayTax now;
                now.dueThrough = dueThrough;
                // Loaded into a separate object, so the rows on the screen and what was typed
                // there stay as they are.
                PayTaxLoadList(&now);
                std::vector<BalType> left;
                for (const CPayTaxTable& row : paid) {
                    const auto same =
                        std::ranges::find_if(now.rows, [&](auto& each) { return IsSameTax(each, row); });
                    // The answer has one figure for each paid row, in the same order. A tax that
                    // is no longer in the list counts as nothing owed.
                    left.push_back(same == now.rows.end() ? BalType_ZERO_DOLLAR : same->due);
                }
                return left;
            }};
}

bool WriteCheck(const CPayTax& tax, RowsOfAgency rows) {
    auto confirm = std::make_unique<TXNConfirmUI>();
    CSalesTaxPmt* payment = nullptr;
    if (FAILED(CSalesTaxPmt::Create(confirm.get(), &payment))) return false;
    confirm.release();  // the payment's from now on
    const Proposal proposal = ProposalOf(tax.dueThrough, rows);
    // Stays in force until the function returns, and so covers the save; it has to be made before
    // that.
    const ProposalOfSave proposed(proposal);
    const bool isSaved =
        SUCCEEDED(FillPayment(*payment, tax, rows)) && SUCCEEDED(payment->SaveKeepEditing(true));
    // Destroyed whether or not it was saved; the account is remembered for next time only after a
    // success.
    payment->Destroy();
    if (isSaved) RememberSourceAccnt(tax.payFrom, TVIEW_SALESTAXPMT, GetHomeCurrency());
    return isSaved;
}

Util::TString NameOfAgency(const CPayTaxTable& row) {
    return row.agency.IsValid() ? row.agency.GetQualifiedName() : row.item.GetQualifiedName();
}

void WriteChecks(CPayTax& tax) {
    Util::TString unpaid;
    // Each check covers a run of neighbouring rows with the same agency, so the list has to be
    // grouped by agency: in the order A, A, B there are two checks, but A, B, A would make three.
    for (auto first = tax.rows.cbegin(), end = first; first != tax.rows.cend(); first = end) {
        end = std::find_if(first, tax.rows.cend(),
                           [&](const auto& row) { return !(row.agency == first->agency); });
        // An agency without any amount gets no check and is not reported as unpaid.
        if (std::none_of(first, end, &IsPaid)) continue;
        if (!WriteCheck(tax, {first, end})) {
            unpaid += (unpaid.IsEmpty() ? Util::TString() : Util::TString(", ")) + NameOfAgency(*first);
        } else if (!tax.toBePrinted) {
            // The number moves on only when a check was saved with it, so a failed one leaves its
            // number for the next agency. Checks to be printed have no number yet.
            GoToNextCheckNumber(tax.payFrom, tax.checkNumber);
        }
    }
    if (!unpaid.IsEmpty()) new DelaySaveWarnMsg(unpaid);
}

// --- The window ---

constexpr int16_t kLayout = 9900, kPayFrom = 9901, kCheckDate = 9902, kDueThrough = 9903, kTable = 9904,
                  kBalance = 9905, kToggle = 9906, kToBePrinted = 9907, kBalanceLabel = 9908, kAdjust = 9910,
                  kCheckNumber = 9911;
// The two column numbers are positions in the list that Columns returns; moving a column there
// means changing them here.
constexpr int16_t kMarkColumn = 0, kToPayColumn = 4, kTotalDue = 1, kTotalPaid = 2;
constexpr int64_t kRefused = 1;

class PayTaxWindow : public CFormIF,
                     private CNotify<CNotifyDataAccntBalChanged>,
                     private CNotify<CNotifyNewDay>,
                     public SmallWindow<PayTaxWindow> {
  public:
    // The window works on the caller's object by reference, and its fields are bound straight to
    // that object, which must outlive it.
    explicit PayTaxWindow(CPayTax& tax) : m_tax(tax) {}

    void Run() {
        FormWinCreate(GetTabrixInstance(), kLayout, &Proc, nullptr, nullptr, this, 1, nullptr,
                      {{kPayFrom, kFieldElementAdd, &m_tax.payFrom, kAccntBank + 1},
                       {kCheckDate, kFieldDate, &m_tax.checkDate},
                       {kDueThrough, kFieldDate, &m_tax.dueThrough},
                       {kCheckNumber, kFieldDocNum, m_tax.checkNumber},
                       {kTable, FieldEntry::Table(0, &RowsProcedure, &PayTaxFooterProc)},
                       {kBalance, kFieldAmountShown, &m_endingBalance},
                       {kToBePrinted, kFieldCheck, &m_tax.toBePrinted}});
    }

    using Row = CPayTaxTable;
    static std::vector<TableField> Columns() {
        return {{kFieldCheckColumn, &CellAt<&Row::isMarked>},
                {kFieldElementShown, &CellAt<&Row::item>},
                {kFieldElementShown, &CellAt<&Row::agency>},
                {kFieldAmountShown, &CellAt<&Row::due>},
                {kFieldAmount, &CellAt<&Row::toPay>}};
    }
    size_t RowCount() const { return m_tax.rows.size(); }
    Row RowAt(size_t row) const { return m_tax.rows[row]; }

    // What the first argument holds depends on the message: a row number when a cell has changed,
    // but a pointer to the details when a cell is to be validated. For validation the answer is
    // turned round, as 1 means refused.
    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
        if (message == kTableCellChanged)
            TakeRow(size_t(w), int16_t(l), *static_cast<Row*>(table->rowBuffer));
        if (message != kTableValidateCell) return 0;
        return !MayPay(*reinterpret_cast<PopValidateInfo*>(w), size_t(table->currentRow),
                       *reinterpret_cast<const BalType*>(l));
    }

  private:
    // Being static, it has no window at hand and reaches the tax data through the window that the
    // table belongs to.
    static int64_t PayTaxFooterProc(TevraTableTag* table, PopMsgTag message, int64_t footer, int64_t) {
        if (message != kTableDescribe) return 0;
        CPayTax* tax = &static_cast<PayTaxWindow*>(FormWinGetRefCon(FormWinGetHandleFromTable(table)))->m_tax;
        return TableInitFooter(
            table, tax, int16_t(footer),
            {{kTotalDue, kFieldAmountShown, MakeBinder<BalType>(tax, &CPayTax::GetTotalDue)},
             {kTotalPaid, kFieldAmountShown, MakeBinder<BalType>(tax, &CPayTax::GetTotalPaid)}});
    }
    TevraTableTag* Table() const { return FormWinGetObjRefHandle(m_hFormWin, kTable); }

    // The filter is in place before the user can choose an account, and the list is loaded before
    // the first totals are shown.
    bool OnCreate(FormWinTag* window) override {
        FOEditAddFilter(FormWinGetObjHandle(window, kPayFrom), new ExcludeForeignAccounts);
        PayTaxReloadList();
        PayTaxSetCheckNumber();
        return true;
    }

    int64_t OnEvent(FormWinTag* window, FormEventType event, FormObjTag*, int16_t, int64_t,
                    int64_t) override {
        if (event == kFormGetData) CheckAndSetReadOnlyWindow(kSalesTaxPayments, window);
        if (event == kFormUnlock) m_tax.payFrom.ReleaseInternalLock(), m_payable.ReleaseInternalLock();
        // Validation, locking and saving arrive as separate events, and a result of 1 refuses the
        // step. Unlocking releases both accounts that PayTaxLockAccounts took.
        if (event == kFormPreLockValidate) return IsComplete() ? 0 : kRefused;
        if (event == kFormLock) return PayTaxLockAccounts() ? 0 : kRefused;
        return event == kFormSave && !PayTaxRecordPayments() ? kRefused : 0;
    }

    // --- Rows ---

    void PayTaxReloadList() {
        // The table is told that it has no rows before the list is replaced, so it cannot ask for
        // one while the rows change; it is set up again once they are there.
        TableSetTotRows(Table(), 0);
        PayTaxLoadList(&m_tax);
        TableReinit(Table(), 1);
        ShowTotals();
    }

    // Whoever paid a tax in full does so now.
    void ShowWhatIsDue() {
        // Copied first, because reloading loses the ticks and the typed amounts.
        const std::vector<Row> before = m_tax.rows;
        PayTaxReloadList();
        for (Row& row : m_tax.rows) {
            const auto same = std::ranges::find_if(before, [&](auto& each) { return IsSameTax(each, row); });
            if (same == before.end() || !same->isMarked) continue;
            // With 100 due and 100 to pay, a new due of 120 makes it 120; with 40 to pay, it stays
            // 40. Rows that were not ticked, or are new, stay as loaded.
            row.toPay = same->toPay == same->due ? row.due : same->toPay;
            row.isMarked = true;
        }
        TableReinit(Table(), 1);
        ShowTotals();
    }

    bool MayPay(const PopValidateInfo& cell, size_t row, const BalType& amount) const {
        constexpr int32_t kNegativePayment = 178;
        // A negative amount is refused only against a tax with something due. Where the due is
        // zero or itself a credit, it may stand.
        if (cell.column != kToPayColumn || !amount.IsNegative() || !IsGTZero(m_tax.rows[row].due))
            return true;
        if (cell.mayShowMessages) KXWarnMsgO(0, KX_HERE, kNegativePayment);
        return false;
    }

    void TakeRow(size_t index, int16_t column, Row& typed) {
        // A tick fills in the amount due and removing it empties the amount; a change in another
        // column leaves the amount as typed. The mark is then taken from the amount, so ticking a
        // row with nothing due leaves it unticked.
        if (column == kMarkColumn) typed.toPay = typed.isMarked ? typed.due : refBalEmptyDollar();
        typed.isMarked = IsPaid(typed);
        m_tax.rows[index] = typed;
        ShowTotals();
    }

    bool IsAnyMarked() const { return std::ranges::any_of(m_tax.rows, &Row::isMarked); }

    void ToggleAll() {
        // One ticked row among many is enough to make this clear them; only when none is ticked
        // does it select the whole list. The button's title follows the same test.
        const bool marks = !IsAnyMarked();
        for (Row& row : m_tax.rows) {
            row.isMarked = marks;
            row.toPay = marks ? row.due : refBalEmptyDollar();
        }
        TableReinit(Table(), 1);
        ShowTotals();
    }

    void Adjust() {
        constexpr int32_t kListReloaded = 1117;
        const size_t row = size_t(Table()->currentRow);
        // With no current row, the number turned unsigned lies beyond the list, and the form opens
        // without an agency. If it is cancelled, the list and its ticks stay.
        if (!CAdjustSalesTaxForm::Execute(row < RowCount() ? m_tax.rows[row].agency.GetRecNum() : 0)) return;
        KXWarnMsgO3(0, KX_HERE, kListReloaded);
        PayTaxReloadList();
    }

    // False: an amount that is being typed was refused, or nothing is ticked.
    bool IsAnyPaid() {
        constexpr int32_t kNothingTicked = 2912;
        // Validated first, so that an amount still being typed has reached its row before the rows
        // are examined.
        if (!FormWinValidateCurObj(m_hFormWin)) return false;
        // A window that is read-only or has no rows may be closed with OK although nothing is
        // paid.
        if (m_hFormWin->isReadOnly || m_tax.rows.empty() || OnIsFormDirty()) return true;
        KXWarnMsgO(0, KX_HERE, kNothingTicked);
        return false;
    }

    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override {
        if (id == kObjOk && !IsAnyPaid()) return kClickHandled;
        if (id != kToggle && id != kAdjust) return kClickDefault;
        // Both buttons count as handled even when a refused field or a read-only window keeps them
        // from acting.
        if (!m_hFormWin->isReadOnly && FormWinValidateCurObj(m_hFormWin))
            id == kToggle ? ToggleAll() : Adjust();
        return kClickHandled;
    }

    // --- What follows from them ---

    void ShowTotals() {
        constexpr int16_t kButtons = 3325, kClearSelections = 2, kSelectAll = 3;
        for (int16_t total : {kTotalDue, kTotalPaid}) TableFtrDataChanged(Table(), total);
        FormWinSetObjTitle(m_hFormWin, kToggle,
                           HostText(kButtons, IsAnyMarked() ? kClearSelections : kSelectAll));
        PayTaxSetEndingBalance();
    }

    void PayTaxSetEndingBalance() {
        const CAccnt& account = m_tax.payFrom;
        const bool isShown = PasswordShowBalances(account);
        // The balance is what would remain after these checks: 1000 in the account and 250 to pay
        // give 750. Without permission to see balances, both the figure and its label are hidden,
        // and the figure is emptied as well.
        m_endingBalance = isShown && account.IsValid() ? account.GetTotalEndingBal() - m_tax.GetTotalPaid()
                                                       : refBalEmptyDollar();
        for (int16_t object : {kBalanceLabel, kBalance}) FormWinSetObjShown(m_hFormWin, object, isShown);
        FormWinRefreshObj(m_hFormWin, kBalance);
    }
    void Notify(const CNotifyDataAccntBalChanged* data) override {
        // Balances of other accounts are ignored, and so are notices that come while there is no
        // window.
        if (m_hFormWin && data->account && *data->account == m_tax.payFrom) PayTaxSetEndingBalance();
    }

    void PayTaxSetCheckNumber() {
        // A check to be printed shows a text in place of a number, in a field that is disabled;
        // otherwise the next number of the chosen account is fetched.
        if (m_tax.toBePrinted) {
            Util::CopyText(m_tax.checkNumber, "To Print");
        } else {
            GetNextDoc(m_tax.payFrom, true, m_tax.checkNumber);
        }
        FormWinSetObjEnabled(m_hFormWin, kCheckNumber, !m_tax.toBePrinted);
        FormWinRefreshObj(m_hFormWin, kCheckNumber);
    }

    void Notify(const CNotifyNewDay*) override {
        // The new day resets the dates and the list only in a window that nobody has worked in: no
        // field changed, no row ticked and nothing being typed. Otherwise the user's work would be
        // lost.
        if (!m_hFormWin || !m_chosen.IsEmpty() || IsAnyMarked() || IsUserTyping(m_hFormWin)) return;
        PayTaxInit(&m_tax, NullDate());
        PayTaxReloadList();
        FormWinRefresh(m_hFormWin);
    }

    // --- Fields ---

    bool OnValidateField(int16_t id, FormObjTag* object, void* value, bool mayShowMessages, bool) override {
        constexpr int32_t kNoDate = 1761;
        const bool isForeign = id == kPayFrom && static_cast<CAccnt*>(value)->IsForeignCurrency();
        const bool isDate = id == kCheckDate || id == kDueThrough;
        if (!isForeign && (!isDate || LegalDate(*static_cast<DateType32*>(value), 0, 0))) return true;
        if (mayShowMessages) KXWarnMsgO(0, KX_HERE, isForeign ? ExcludeForeignAccounts::kWarning : kNoDate);
        // The old value comes back even when no message may be shown, so a foreign account or an
        // illegal date does not remain in the field.
        object->procedure(object, kObjMsgRevert, 0, 0);
        return false;
    }

    void OnDataChanged(int16_t id) override {
        constexpr int32_t kTipAboutDefaultAccount = 2152;
        // Noted for any field, so that a new day leaves this window alone from now on.
        m_chosen.Add("fields");
        if (id == kPayFrom) {
            OneTimeMessage(nullptr, kTipAboutDefaultAccount, FormWinGetWindow(m_hFormWin), nullptr, nullptr);
            PayTaxSetEndingBalance();
        }
        if (id == kPayFrom || id == kToBePrinted) PayTaxSetCheckNumber();
        // Asked as soon as the date is chosen, and the answer is not used here: a refusal stops
        // the payments later, when the same question comes up again on saving.
        if (id == kCheckDate) IsDateApproved();
        if (id == kDueThrough) PayTaxReloadList();
    }

    // --- Paying ---

    bool OnIsFormDirty() override { return std::ranges::any_of(m_tax.rows, &IsPaid); }

    bool IsComplete() const {
        constexpr int32_t kNoBankAccount = 177;
        if (m_tax.payFrom.IsValid()) return true;
        FormWinWarnMsg(GetKXWinInstance(), m_hFormWin, kPayFrom, kTextsWarnings, kNoBankAccount);
        return false;
    }

    // The approval of one day is none of another, which may lie in the closed period.
    bool IsDateApproved() {
        const DateType32 date = m_tax.checkDate;
        // Only an approved date is remembered, so a refused one is asked about again, and going
        // back to an earlier day needs a new approval.
        if (date != m_approvedDate &&
            FAILED(PasswordAvailable(kSalesTaxPayments, kActionCreate, 0, date, date)))
            return false;
        m_approvedDate = date;
        return true;
    }

    bool PayTaxLockAccounts() {
        // The payable account is found, or made if it is missing, before both accounts are locked
        // together.
        m_payable.FindSpecial(kSpecialSalesTax, kMakeMissing);
        return LockForSave({&m_tax.payFrom, &m_payable});
    }

    bool PayTaxRecordPayments() {
        if (!IsDateApproved() || ApproveUITransChanged(kTaxCheckDate, &m_tax.checkDate).ApproveAll().Failed())
            return false;
        // Compared with the books after the approvals and just before writing. If something has
        // changed, the window shows the new amounts and refuses the save, so the user can look at
        // them and try again.
        if (!IsAllLeft(ProposalOf(m_tax.dueThrough, m_tax.rows))) return ShowWhatIsDue(), false;
        PasswordDisable();  // it was asked for once, for all checks
        WriteChecks(m_tax);
        PasswordEnable();
        // True even if some checks failed: the saved ones stand, so the window closes and the
        // others are named in the delayed message.
        return true;
    }

    CPayTax& m_tax;
    CAccnt m_payable;
    BalType m_endingBalance = refBalEmptyDollar();
    DateType32 m_approvedDate;
    Choices m_chosen;
};

}  // namespace

// Permission is asked for before the lock is tried, and the lock before the list is prepared. The
// lock is part of the tax object, which lives until this function returns, so it covers the whole
// time that the window is open.
void DoPayTax(DateType32 dueThrough) {
    constexpr int32_t kDateNotLegal = 1761;
    if (!FeaturePermissionAvailable(kSalesTaxPayments, kActionOpen, true)) return;
    CPayTax tax;
    LockReturnInfoType info;
    if (!tax.lock.AcquireLock(&info, GetKXWinInstance(), kSalesTaxLock)) {
        MU_FeatureLockMsg(info, kSalesTaxLock).ShowMessage();
    } else if (FAILED(PayTaxInit(&tax, dueThrough))) {
        KXWarnMsgO(0, KX_HERE, kDateNotLegal);
    } else {
        PayTaxWindow(tax).Run();
    }
}
