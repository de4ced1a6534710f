// The journal's table. A line has one signed amount, which stands under Debit when it is positive and under
// Credit when it is negative.

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/taxfilters.h"
#include "host/books/commonkit/switches.h"
#include "host/books/settingsstore/bankingprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/tablefields.h"
#include "src/accounting/journal.h"
#include "src/accounting/journalobjects.h"
#include "src/edit/linepredicates.h"
#include "src/framework/resultreporting.h"
#include "src/framework/transactiontabledata.h"
#include "src/purchases/expenseaccounts.h"

using namespace JournalObjects;
using namespace KxEnumerations;

namespace {

// Undeposited Funds is ruled out before TargIsReimb is asked, whatever the name on the line.
bool CanBeBilled(const CTarget& line) {
    return !line.GetAccnt().IsSpecial(kSpecialUndepositedFunds) &&
           SUCCEEDED(TargIsReimb(line.GetAccnt(), line.GetName(), CItem()));
}

// The cells of one row. The blank row shows the amount that its line will begin with.
class CJournalTableData : public CTransactionTableData {
  public:
    using Data = CJournalTableData;

    // Binding null sets up a dummy line, so that m_line and the line's binders are in place before
    // the first row comes along.
    explicit CJournalTableData(const CGeneralJournalForm& form) : m_form(form) { BindLine(nullptr); }
    ~CJournalTableData() override {
        DeleteCurrentBinders();
        for (FOBinderVoidStar* binder : {account, debit, credit, name, billable}) delete binder;
    }

    void AllocateBinders(const CTransaction* transaction, int64_t row) override {
        const auto* journal = static_cast<const CGeneralJournal*>(transaction);
        CJournalTarget* line = journal->GetLine(int32_t(row));
        // A real line shows its own amount, so the offer is emptied for it; otherwise Amount would
        // go on showing the offer of a blank row drawn before.
        m_offered = line ? refBalEmptyDollar() : journal->GetProposedAmount();
        // A row without a line cannot match m_line, which holds a dummy or a real line but not
        // null, so it gets a fresh dummy with nothing left from the last one.
        if (line != m_line) BindLine(line);
    }
    void DeleteCurrentBinders() override {
        for (FOBinderVoidStar* binder : {memo, taxItem, lineClass}) delete binder;
        if (m_line) m_line->Release();
    }

    // These five read and write through this object and last as long as it does. Memo, tax item
    // and class are bound to the line itself and are replaced with it.
    FOBinderVoidStar *account =
                         MakeBinder<CAccnt>(this, &Data::GetAccnt, &Data::SetAccnt, &Data::ValidateAccnt),
                     *debit = MakeBinder<BalType>(this, &Data::GetDebit, &Data::SetDebit),
                     *credit = MakeBinder<BalType>(this, &Data::GetCredit, &Data::SetCredit),
                     *name = MakeBinder<CName>(this, &Data::GetName, &Data::SetName, &Data::ValidateName),
                     *billable = MakeBinder<bool>(this, &Data::GetBillable, &Data::SetBillable);
    FOBinderVoidStar *memo = nullptr, *taxItem = nullptr, *lineClass = nullptr;

  private:
    void BindLine(CJournalTarget* line) {
        // AddRef stands before DeleteCurrentBinders, which releases the line held so far: in the
        // other order, binding the same line again could free it in between.
        if (line) line->AddRef();
        DeleteCurrentBinders();
        m_line = line ? line : new CJournalTarget(nullptr, nullptr);
        memo = m_line->MemoBinder();
        taxItem = m_line->ItemBinder();
        lineClass = m_line->ClassBinder();
    }

    // --- Account and name, which have to fit the currencies ---

    const CAccnt& GetAccnt() const { return m_line->GetAccnt(); }
    HRESULT SetAccnt(const CAccnt& value, CBFunctor0 except) { return m_line->SetAccnt(value, except); }
    HRESULT ValidateAccnt(const CAccnt& value) const {
        const CCurrency typedIn = m_form.GetCurrency();
        // With amounts typed in a foreign currency, an account has to be in that currency or in
        // the home one, and a home one may not be a receivable or payable. Typed in EUR, a GBP
        // bank account and a home receivable are refused, while a home expense account goes on to
        // the line's own check. An empty account passes here, as does any account while amounts
        // are typed at home.
        if (value.IsValid() && !typedIn.IsHomeCurrency() && !(value.GetCurrency() == typedIn)) {
            if (value.IsForeignCurrency()) return kErrThirdCurrency;
            if (DoAccntTypesMatch(value.GetType(), kAccntsReceivableAndPayable)) return kErrHomeCurrencyDebt;
        }
        // The line's own refusal comes first; then the name already on the line must fit the new
        // account. ValidateName tests the same pair from the other side, so the two can be typed
        // in either order.
        const HRESULT refused = m_line->ValidateAccnt(value);
        return FAILED(refused) ? refused : ValidateNameCurrency(GetName(), value);
    }

    const CName& GetName() const { return m_line->GetName(); }
    HRESULT SetName(const CName& value, CBFunctor0 except) {
        // Read before SetName, which may make the line billable. If it does so on a line that had
        // no customer, the company preference decides; a line that had one stays as SetName leaves
        // it.
        const bool hadNoCustomer = m_line->GetIsReimbursable() == kReimbNone;
        const HRESULT result = m_line->SetName(value, except);
        if (hadNoCustomer && m_line->GetIsReimbursable() == kReimbBillable)
            m_line->SetIsReimbursable(GetExpenseBillableCompanyPref());
        return result;
    }
    HRESULT ValidateName(const CName& value) const {
        const HRESULT refused = ValidateNameCurrency(value, GetAccnt());
        return FAILED(refused) ? refused : m_line->ValidateName(value);
    }

    // --- The two sides of the amount ---

    const BalType& Amount() const { return m_offered.HasFigure() ? m_offered : m_line->GetAmount(); }
    // An amount of -25.00 gives an empty Debit and 25.00 under Credit; zero leaves both empty.
    BalType GetDebit() const { return IsGTZero(Amount()) ? Amount() : refBalEmptyDollar(); }
    BalType GetCredit() const { return Amount().IsNegative() ? -Amount() : refBalEmptyDollar(); }
    HRESULT SetDebit(const BalType& value, CBFunctor0) { return SetSide(value, GetCredit()); }
    HRESULT SetCredit(const BalType& value, CBFunctor0) { return SetSide(-value, GetDebit()); }
    // Emptying one side leaves the other as it is.
    HRESULT SetSide(const BalType& amount, const BalType& otherSide) {
        // Typing replaces the one amount: 40.00 under Debit on a line of 25.00 Credit makes it
        // 40.00, and Credit goes empty. Clearing Debit on that line of 25.00 Credit changes
        // nothing, whereas clearing the side that holds the figure finds the other empty and
        // clears the amount.
        if (IsNonZero(amount)) return m_line->SetAmount(amount);
        return otherSide.HasFigure() ? kOk : m_line->SetAmount(refBalEmptyDollar());
    }

    // --- Whether its customer pays for it ---

    bool GetBillable() const { return m_line->GetIsReimbursable() <= kReimbBilled; }
    HRESULT SetBillable(bool isBillable, CBFunctor0) {
        constexpr int16_t kBilledAlready = 75, kTitle = 76;
        // A line that has already been billed is changed only after a question. A no returns kOk,
        // so that it is not taken for a failure.
        if (m_line->GetIsReimbursable() == kReimbBilled &&
            !MessageContextContainer(__FILE__, __LINE__, __func__)
                 .YesNoMsgO(GetKXWinInstance(), kTextsQuestions, kTitle,
                            FilledText(kTextsQuestions, kBilledAlready, m_line->GetName().GetName())))
            return kOk;
        return m_line->SetIsReimbursable(isBillable ? kReimbBillable : kReimbNotBillable);
    }

    const CGeneralJournalForm& m_form;
    CJournalTarget* m_line = nullptr;  // with a reference; a dummy while the row has none
    BalType m_offered = refBalEmptyDollar();
};

}  // namespace

// --- Columns and totals ---

void* CGeneralJournalForm::OnTableAllocStringBuffer(TevraTableTag*) {
    return new CJournalTableData(*this);
}
void CGeneralJournalForm::OnTableFreeStringBuffer(TevraTableTag*, void* buffer) {
    delete static_cast<CJournalTableData*>(buffer);
}

bool CGeneralJournalForm::OnTableGetOffsets(TevraTableTag* table, int16_t) {
    using Data = CJournalTableData;
    constexpr int32_t kSingleTaxes = kItemSalesTax + 1;  // view of the item list
    // The cells go by position and have to follow enum Column: the second is kDebitColumn, the
    // seventh kBillableColumn.
    return TableSetOffsets(table, {{kFieldElement, &CellAt<&Data::account>},
                                   {kFieldAmount, &CellAt<&Data::debit>},
                                   {kFieldAmount, &CellAt<&Data::credit>},
                                   {kFieldLongText, &CellAt<&Data::memo>},
                                   {kFieldElement, &CellAt<&Data::name>},
                                   {kFieldElement, &CellAt<&Data::taxItem>, kSingleTaxes},
                                   {kFieldCheckColumn, &CellAt<&Data::billable>},
                                   {kFieldElement, &CellAt<&Data::lineClass>}}) == 0;
}

bool CGeneralJournalForm::OnTableFooterGetOffsets(TevraTableTag* table, int16_t footer) {
    using Form = CGeneralJournalForm;
    return TableInitFooter(
               table, this, footer,
               {{kDebitColumn, kFieldAmountShown, MakeBinder<BalType>(this, &Form::GetDebitColumnTotal)},
                {kCreditColumn, kFieldAmountShown,
                 MakeBinder<BalType>(this, &Form::GetCreditColumnTotal)}}) == 0;
}

void CGeneralJournalForm::SetDebitCreditColumnTotal() {
    for (int16_t total : {kDebitColumn, kCreditColumn}) TableFtrDataChanged(GetTableHandle(kTable), total);
}

bool CGeneralJournalForm::ShouldShowTax() {
    // An entry that already uses sales tax shows the column even with the preference turned off,
    // but outside the extended tax model there is none.
    return ACECachedValues::UsingExtendedTaxModel() &&
           (PrefGetPrefHandle()->GetSalesTaxEnabled() || GetTransaction()->UsesSalesTax());
}

void CGeneralJournalForm::ShowOptionalColumns() {
    TevraTableTag* table = GetTableHandle(kTable);
    (ShouldShowTax() ? TableShowColumn : TableHideColumn)(table, kTaxItemColumn, 1);
    (PrefGetPrefHandle()->GetUseClasses() ? TableShowColumn : TableHideColumn)(table, kClassColumn, 1);
}

// --- Rows ---

int64_t CGeneralJournalForm::OnTableGetItemCount(TevraTableTag*) {
    return GetTransaction()->GetRowCount();
}

int32_t CGeneralJournalForm::OnTableGetStrings(TevraTableTag* table, void* buffer, int64_t row) {
    // OnTableGetHideMask is told no row, so the row is noted here for it.
    m_drawnRow = int32_t(row);
    return CTransactionForm::OnTableGetStrings(table, buffer, row);
}

void CGeneralJournalForm::OnTableGetHideMask(TevraTableTag* table, uint64_t* mask) {
    const CTarget* line = GetTransaction()->GetLine(m_drawnRow);
    // The mask goes by where the column stands, not by its number: at position 6 it gains bit 6,
    // or 64. The blank row hides the box as well.
    if (!line || !CanBeBilled(*line)) *mask |= uint64_t{1} << TableGetColumnPosition(table, kBillableColumn);
}

bool CGeneralJournalForm::OnTableInsertRow(TevraTableTag*, int64_t row, int32_t count) {
    CGeneralJournal* journal = GetTransaction();
    if (!FormWinIsEditable(GetHFormWin())) return false;
    for (int32_t n = 0; n < count; ++n) {
        if (FAILED(journal->InsertTargetAt(int32_t(row)))) return n > 0;
        // The new line takes over the amount that the blank row was showing, as AllocateBinders
        // gets its offer from the same method.
        journal->GetLine(int32_t(row))->SetAmount(journal->GetProposedAmount());
    }
    SetDebitCreditColumnTotal();
    return true;
}

bool CGeneralJournalForm::OnTableDeleteRow(TevraTableTag*, int64_t row, int32_t count) {
    if (!FormWinIsEditable(GetHFormWin()) || FAILED(GetTransaction()->DeleteTargetsAt(int32_t(row), count)))
        return false;
    SetDebitCreditColumnTotal();
    // The entry's currency follows its accounts, so removing a line can change the rate's label
    // and whether the rate can be typed.
    ResetExchangeRateElement();
    return true;
}

// --- Cells ---

void CGeneralJournalForm::OnTableActivateRow(TevraTableTag* table, int64_t row) {
    // Enabling applies to a whole column, so it has to be set anew for the row that becomes
    // active.
    SwitchNameAndTaxItem(table, int32_t(row));
}

void CGeneralJournalForm::OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) {
    CTransactionForm::OnTableDataChanged(table, row, column);
    SetDebitCreditColumnTotal();
    // The entry now has content, and revaluing may be chosen only while it is empty.
    FormWinDisableObj(GetHFormWin(), kRevaluing);
    if (column != kAccountColumn) return;
    AutoFillMemo(int32_t(row));
    SwitchNameAndTaxItem(table, int32_t(row));
    ValidateAccountCurrency(int32_t(row));
}

void CGeneralJournalForm::OnTableValidateFieldFailed(TevraTableTag*, int16_t, HRESULT code) {
    TxnHandleValidateReturn(code, GetTransaction(), GetHFormWin(), 0);
}

void CGeneralJournalForm::AutoFillMemo(int32_t row) {
    // For the first row this asks for row -1, which has to come back as null. A memo that is
    // already there is left alone.
    CTarget *line = GetTransaction()->GetLine(row), *above = GetTransaction()->GetLine(row - 1);
    if (line && above && line->GetMemo().IsEmpty() && BankingPrefs().GetShouldAutofillGJEMemo())
        line->SetMemo(above->GetMemo());
}

// Where taxes are named on the lines, a line of Sales Tax Payable gets its vendor from the tax.
void CGeneralJournalForm::SwitchNameAndTaxItem(TevraTableTag* table, int32_t row) {
    if (!ShouldShowTax()) return;
    const CTarget* line = GetTransaction()->GetLine(row);
    const bool isOfTax = line && line->GetAccnt().IsSalesTaxAccount();
    // One of the two columns is open at a time: a tax line takes the tax item, any other line and
    // the blank row take the name.
    TableEnableColumn(table, isOfTax ? kTaxItemColumn : kNameColumn);
    TableDisableColumn(table, isOfTax ? kNameColumn : kTaxItemColumn, 0);
    FormObjTag* cell = TableGetObjHandle(table, kTaxItemColumn);
    // One cell object serves the whole column, so a filter left from another row has to go before
    // this row's is considered.
    FOEditRemoveFilter(cell, kTaxItemFilter);
    // A vendor that the tax has brought along must not keep the user from choosing another tax.
    if (isOfTax && line->GetItem().IsNotValid() && line->GetName().GetIsTaxAgency())
        FOEditAddFilter(cell, new TaxItemsByAgencyCustomFilter(line->GetName()));
}
