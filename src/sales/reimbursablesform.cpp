/*
 * Runs the window in which costs are ticked, hidden or given another amount before they go onto a
 * sale. The helper owns the entries and choices; the fields write straight into its choices, and
 * m_entries refers to its own list, so an edit in a row is at once what will be added. Each change
 * of a cell updates the entry, recalculates and redraws. Only closing with consent validates and
 * adds the entries, and a refusal keeps the window open. Statement charges use the same window
 * with other fields shown.
 */
#include "src/sales/reimbursablesform.h"

#include "host/books/catalogmodel/lists.h"
#include "host/books/settingsstore/prefs.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/resultreporting.h"

using namespace KxEnumerations;

namespace {

constexpr int16_t kLayout = 3700, kAsOneItem = 3702, kMarkup = 3703, kMarkupAccount = 3704, kTotal = 3705,
                  kTaxable = 3712, kAccountLabel = 3713, kAccount = 3714, kMarkupLabel = 3715,
                  kMarkupAccountLabel = 3716, kTotalLabel = 3717, kDatesOfCosts = 3721, kThisDate = 3722,
                  kDate = 3723, kDateLabel = 3724;
// Column numbers are positions in Columns(), so they must change together with its order.
constexpr int16_t kChosenColumn = 0, kAmountColumn = 4, kChosenTotal = 0;

}  // namespace

bool ReimbEditType::Choose(FormWinTag* parent) {
    CReimbursableExpenseHelper::Choices& choices = m_helper.GetChoices();
    return Run(kLayout,
               {{kAccount, kFieldElement, m_helper.GetTransaction().AccountBinder(), 1 + kAccntReceivable},
                {kTable, FieldEntry::Table(0, &TableProc, &FooterProc)},
                {kAsOneItem, kFieldCheck, &choices.printAsOneItem},
                {kTaxable, kFieldCheck, &choices.areTaxable},
                {kDatesOfCosts, kFieldRadio, &choices.serviceDateChoice},
                {kThisDate, kFieldRadio, &choices.serviceDateChoice},
                {kDate, kFieldDate, &choices.serviceDate},
                {kMarkup, kFieldAmount, &choices.markup},
                {kMarkupAccount, kFieldElementAdd, &choices.markupAccount},
                {kTotal, kFieldAmountShown, m_helper.TotalBinder()}},
               parent);
}

// --- The window ---

bool ReimbEditType::OnCreate(FormWinTag* window) {
    FormWinAddObjFormat(window, kMarkup, kFormatAmountOrPercent);
    FOEditSetDefaultView(FormWinGetObjHandle(window, kMarkupAccount), kAccntIncome + 1);
    if (!PrefGetPrefHandle()->GetSalesTaxEnabled()) FormWinHideObj(window, kTaxable);
    if (m_isForCharges) ShowFieldsOfCharges();
    return true;
}

void ReimbEditType::ShowFieldsOfCharges() {
    for (int16_t object : {kMarkupLabel, kMarkup, kMarkupAccountLabel, kMarkupAccount, kTotalLabel, kTotal,
                           kAsOneItem, kTaxable})
        FormWinHideObj(m_hFormWin, object);
    for (int16_t object : {kDateLabel, kDatesOfCosts, kThisDate, kDate}) FormWinShowObj(m_hFormWin, object);
    // The account is offered only where there are several receivable accounts to choose from.
    for (int16_t object : {kAccountLabel, kAccount})
        FormWinSetObjShown(m_hFormWin, object, AccntTypeHasMult(kAccntReceivable, kSpecialReceivables));
    // Nothing has been clicked yet, so this sets the date field's first enabled state from the
    // stored choice.
    OnDataChanged(kThisDate);
}

void ReimbEditType::OnDataChanged(int16_t id) {
    if (id == kMarkup) m_helper.Recalc();
    if (id == kDatesOfCosts || id == kThisDate)
        FormWinSetObjEnabled(m_hFormWin, kDate, m_helper.GetChoices().serviceDateChoice != 0);
}

// Cancelling skips both steps. Otherwise entries are added only after validation succeeds; a
// failure of either step is told, the rows are read again and the window stays.
FormQueryCloseActionType ReimbEditType::OnQueryClose(int16_t, bool isCancelled) {
    if (isCancelled) return kLeaveWithoutRecording;
    HRESULT result = m_helper.PreAddReimbursablesValidate();
    if (SUCCEEDED(result)) result = m_helper.AddReimbursablesToTransaction();
    if (SUCCEEDED(result)) return kGoAhead;
    TellRefused(result);
    ShowRows();
    return kStay;
}

void ReimbEditType::OnValidateFieldFailed(int16_t, FormObjTag*, int32_t code) {
    TellRefused(code);
}

// The two markup account errors are shown at that field, with a text of their own; all other codes
// go to the general handler for transactions.
void ReimbEditType::TellRefused(HRESULT code) {
    constexpr int32_t kNoAccount = 101, kWrongAccount = 272;
    if (code != kErrNoMarkupAccount && code != kErrMarkupAccountType)
        return void(TxnHandleValidateReturn(code, &m_helper.GetTransaction(), m_hFormWin, 0));
    FormWinWarnMsg(GetKXWinInstance(), m_hFormWin, kMarkupAccount, kTextsWarnings,
                   code == kErrNoMarkupAccount ? kNoAccount : kWrongAccount);
}

// --- Its table ---

std::vector<TableField> ReimbEditType::Columns() {
    return {{kFieldCheckColumn, &CellAt<&Row::isChosen>}, {kFieldDateShown, &CellAt<&Row::date>},
            {kFieldTextShown, &CellAt<&Row::payee>},      {kFieldTextShown, &CellAt<&Row::memo>},
            {kFieldAmount, &CellAt<&Row::amount>},        {kFieldCheckColumn, &CellAt<&Row::isHidden>}};
}

ReimbEditType::Row ReimbEditType::RowAt(size_t row) const {
    const TeExpTxListType& entry = m_entries[row];
    // Values follow the members of Row, where isHidden comes second, though its column is the
    // last. Any state but kNotChosen shows as ticked.
    return {entry.state != TeExpTxListType::kNotChosen,
            entry.isHidden,
            entry.cost.GetDate(),
            entry.payee.GetName(),
            entry.GetText(),
            entry.amount};
}

bool ReimbEditType::MayEditRow(size_t row) {
    // An entry is claimed before its row can be changed. Each failure blocks the row, but only a
    // cost already taken is explained to the user.
    const HRESULT result = m_helper.Claim(m_entries[row]);
    if (result == kErrCostTaken) TellRefused(result);
    return SUCCEEDED(result);
}

// A cost is billed or hidden, never both.
void ReimbEditType::OnCellChanged(size_t row, int16_t column, const Row& cells) {
    TeExpTxListType& entry = m_entries[row];
    // The latest action wins. Typing an amount chooses the cost, even a hidden one. Ticking the
    // first column of a hidden row chooses it and clears the hiding below; ticking the hidden
    // column of a chosen row makes isChosen false, so the cost is hidden instead.
    const bool isChosen =
        column == kAmountColumn || (cells.isChosen && (column == kChosenColumn || !cells.isHidden));
    entry.amount = cells.amount;
    entry.state = isChosen ? TeExpTxListType::kChosen : TeExpTxListType::kNotChosen;
    entry.isHidden = cells.isHidden && !isChosen;
    // Undoes the claim from MayEditRow once a cost is neither billed nor hidden; a hidden one
    // stays claimed.
    if (!isChosen && !entry.isHidden) m_helper.ReleaseEntry(entry);
    // Goes before the redraw, so that the rows and the totals agree.
    m_helper.Recalc();
    ShowRows();
}

int64_t ReimbEditType::FooterProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t) {
    if (message != kTableDescribe) return 0;
    // The footer has one cell, bound to the helper's subtotal, so it needs no sum of its own here.
    return TableInitFooter(table, nullptr, int16_t(w),
                           {{kChosenTotal, kFieldAmountShown, DialogOf(table).m_helper.SubTotalBinder()}});
}
