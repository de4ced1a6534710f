// A deposit on paper: its summary, alone or below the slip for the bank. What is printed has been recorded.

#include <algorithm>

#include "host/books/catalogmodel/grandmoney.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/paymeth.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/hostservices/session.h"
#include "host/books/settingsstore/bankingprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/pageoutput/depositslip.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formif.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/messages.h"
#include "src/banking/deposit.h"
#include "src/banking/depositobjects.h"
#include "src/framework/module.h"
#include "src/framework/pageoutput.h"

using namespace DepositObjects;
using namespace KxEnumerations;

namespace {

// --- What is asked first ---

// False: cancelled.
bool AskWhatToPrint(HWND parent, DepositPrintType& type) {
    constexpr int16_t kChoiceLayout = 2325, kSlip = 2327, kSummary = 2328;
    int32_t choice = BankingPrefs().GetDepositPrintType();
    // Stays at Cancel unless the dialog writes another button here, so a dialog that never came up
    // also counts as cancelled.
    int16_t button = kObjCancel;
    CFormIF dialog;
    // Both radio entries are bound to the same variable, so the dialog opens on the answer kept in
    // the preferences and a click on one clears the other.
    FormWinCreate(GetTabrixInstance(), kChoiceLayout, &CFormIF::Proc, nullptr, parent, &dialog, 1, &button,
                  {{kSlip, kFieldRadio, &choice}, {kSummary, kFieldRadio, &choice}});
    BankingPrefs().SetDepositPrintType(choice);
    type = DepositPrintType(choice);
    return button == kObjOk;
}

// A slip takes only cash and checks, so there must be a method for each.
void AddDefPayMethIfNec() {
    for (const auto& [text, type] : {std::pair(kTextCash, kPayCash), std::pair(kTextCheck, kPayCheck)}) {
        // The search goes by name alone. A method that already bears the name is accepted whatever
        // its type, and SlipRow::IsCheck allows for that by comparing records as well as types.
        if (GetPayMethListPtr()->FindByName(DepositText(text))) continue;
        CPayMeth method;
        method.SetName(DepositText(text));
        method.SetType(type);
        method.Save();
    }
}

// One payment as the papers show it, copied out of the deposit so that merging can change the name
// and the amount without touching the deposit's own lines.
struct SlipRow {
    Util::TString number;
    CPayMeth method;
    CName name;
    Util::TString memo;
    BalType amount;

    bool IsCheck() const {
        // Validity is tested first, so a payment without a method is not taken for a check. After
        // that either the type or being the very method named as Check is enough.
        return method.IsValid() &&
               (method.GetType() == kPayCheck ||
                method.GetRecNum() == GetPayMethListPtr()->FindByName(DepositText(kTextCheck)));
    }
};

std::vector<SlipRow> RowsOf(const CDeposit& deposit) {
    std::vector<SlipRow> rows;
    // GetLine gives null past the last line, which ends the loop. Empty lines are skipped and so
    // don't use up a row on the paper.
    for (int32_t row = 0; const CDepositTarget* line = deposit.GetLine(row); ++row) {
        if (line->IsEmpty()) continue;
        // The sign is turned round here: a line that stands at -100 in the deposit is printed as
        // 100. From here on a negative amount means money that lowers the deposit.
        rows.push_back({line->GetDocument(), line->GetPaymentMethod(), line->GetName(), line->GetMemo(),
                        -line->GetAmount()});
    }
    return rows;
}

// One check that paid for several jobs of a customer is one for the bank.
std::vector<SlipRow> BuildMergedSlipRows(const std::vector<SlipRow>& rows) {
    // Two lines of check 1042, 300 for one job and 200 for another of the same customer, become
    // one row of 500. The merged row keeps the place and memo of the first. Rows without a number
    // are not merged, since nothing shows that they were one check.
    std::vector<SlipRow> merged;
    for (const SlipRow& row : rows) {
        auto same = std::ranges::find_if(merged, [&row](const SlipRow& earlier) {
            return !row.number.IsEmpty() && earlier.number == row.number && earlier.method == row.method &&
                   earlier.name.GetParentRoot() == row.name.GetParentRoot();
        });
        if (same == merged.end()) {
            merged.push_back(row);
        } else {
            same->amount = same->amount + row.amount;
            // The sum no longer belongs to one job, so the row goes under the customer at the top.
            same->name = row.name.GetParentRoot();
        }
    }
    return merged;
}

// Tells each thing that a slip cannot show.
bool ValidateDepositForPrint(const CDeposit& deposit, DepositPrintType type) {
    constexpr int32_t kNegativeTotal = 1001, kNegativeCheck = 1002, kTooManyChecks = 1003,
                      kNegativeCash = 1004, kOtherMethods = 1005, kOtherCurrency = 2036;
    // Stops the summary as well as the slip. A deposit paid wholly by credit card is let through
    // with a negative total.
    if (deposit.GetAmount().IsNegative() && !deposit.AllPaymentMethodsCreditCard()) {
        KXWarnMsgO(0, KX_HERE, kNegativeTotal);
        return false;
    }
    if (type != kPrintSlip) return true;
    const CDeposit::CashAndChecks totals = deposit.ComputeCashAndCheckTotal();
    auto isNegativeCheck = [](const SlipRow& row) { return row.IsCheck() && row.amount.IsNegative(); };
    // All four tests are worked out before the first warning, so the user hears of each fault in
    // one go. Negative checks are sought among the unmerged rows: one of -50 is found even if
    // merging with 200 of the same number would hide it.
    const std::pair<bool, int32_t> faults[] = {
        {!deposit.VerifyPaymentMethod(), kOtherMethods},
        {totals.cash.IsNegative(), kNegativeCash},
        {std::ranges::any_of(RowsOf(deposit), isNegativeCheck), kNegativeCheck},
        {totals.checkCount > DepositSlip::kMostChecks, kTooManyChecks},
    };
    bool fits = true;
    for (const auto& [isFaulty, warning] : faults) {
        if (isFaulty)
            KXWarnMsgO(0, KX_HERE, warning, false, std::to_string(DepositSlip::kMostChecks).c_str());
        fits &= !isFaulty;
    }
    // The currencies are compared only when the slip has passed the other tests. The deposit must
    // be in the currency of the account it goes to.
    if (!fits || deposit.GetCurrencyHelper()->GetCurrency() == deposit.GetAccount().GetCurrency())
        return fits;
    KXWarnMsgO(0, KX_HERE, kOtherCurrency);
    return false;
}

// --- The two papers ---

Util::TString TitleOf(const CDeposit& deposit) {
    return DepositText(kTextSummaryOf, deposit.GetAccount().GetQualifiedName(),
                       DateToString(deposit.GetDate()));
}

// As the deposit's currency is written.
Util::TString AmountText(const CDeposit& deposit, const BalType& amount) {
    const CCurrency& currency = deposit.GetCurrencyHelper()->GetCurrency();
    return currency.IsHomeCurrency()
               ? Money2Str(amount)
               : Money2StrWithCurrencyFormat(amount, 0, currency.GetForeignCurrencyFormat());
}

// The last field, the running sum, is left empty here and filled in by AddSlipRow, which alone
// knows the rows before.
DepositSlip::Row Shown(const CDeposit& deposit, const SlipRow& row) {
    return {row.number,
            row.method.GetName(),
            row.name.GetQualifiedName(),
            row.memo,
            AmountText(deposit, row.amount),
            {}};
}

std::vector<DepositSlip::Row> TotalsOf(const CDeposit& deposit) {
    Util::TString total = DepositText(kTextTotal);
    if (PrefGetPrefHandle()->GetUseMultiCurrency()) {
        total += Util::TString(" (") + deposit.GetCurrencyHelper()->GetCurrency().GetCode() + ")";
    }
    auto row = [&deposit](const Util::TString& label, const BalType& amount) {
        return DepositSlip::Row{"", "", "", label, AmountText(deposit, BalType_ZERO_DOLLAR + amount), {}};
    };
    // The order is fixed, because BuildFieldDataToPrint picks the subtotal and the cash back by
    // their index, 0 and 1.
    return {row(DepositText(kTextSubtotal), deposit.GetSubtotal()),
            row(DepositText(deposit.AllPaymentMethodsCreditCard() ? kTextLessFees : kTextLessCashBack),
                deposit.GetCashBackAmount()),
            row(total, deposit.GetAmount())};
}

// Fills in the slip for the teller, and the summary below it.
class CPrintDepSlip {
  public:
    // Keeps a reference, so the deposit must outlive this object.
    explicit CPrintDepSlip(const CDeposit& deposit) : m_deposit(deposit) {}

    bool PrintForm(DepositPrintType type) {
        // Loading comes first, for the field data is drawn from the checks and totals it leaves in
        // m_slip. Rows are merged only for a slip with the alternate rows setting; a summary lists
        // line by line. Loading adds to the rows already there, so use a new object for each
        // printing.
        LoadDepositIntoSlip(type == kPrintSlip && PageOutputDepositSlipUseAlternateRows(GetKXWinInstance()));
        BuildFieldDataToPrint();
        return type == kPrintSlip ? PrintDepositSlip(m_slip) : PrintDepositSummary(m_slip);
    }

  private:
    void LoadDepositIntoSlip(bool merges) {
        for (const SlipRow& row : merges ? BuildMergedSlipRows(RowsOf(m_deposit)) : RowsOf(m_deposit))
            AddSlipRow(row);
        m_slip.totals = TotalsOf(m_deposit);
    }

    void AddSlipRow(const SlipRow& row) {
        m_slip.rows.push_back(Shown(m_deposit, row));
        // Rows of 100, 250 and -50 carry 100, 350 and 300.
        m_sum = m_sum + row.amount;
        m_slip.rows.back().carried = AmountText(m_deposit, m_sum);
        if (row.IsCheck()) m_slip.checks.push_back({row.number, m_slip.rows.back().amount});
    }

    void BuildFieldDataToPrint() {
        m_slip.company = PrefGetPrefHandle()->GetCompanyName();
        m_slip.account = m_deposit.GetAccount().GetQualifiedName();
        m_slip.date = DateToString(m_deposit.GetDate());
        m_slip.printedOn = DateToString(GetSystemDate());
        m_slip.summaryTitle = TitleOf(m_deposit);
        const BalType cash = m_deposit.ComputeCashAndCheckTotal().cash;
        // All cash counts as one item, and only if it is above zero and the setting asks for it.
        // Three checks with cash are thus printed as "04", and without it as "03".
        const bool countsCash = IsGTZero(cash) && PageOutputDepositSlipAmountOption(GetKXWinInstance());
        m_slip.itemCount.Format("%2.2d", int(m_slip.checks.size()) + countsCash);
        m_slip.cash = AmountText(m_deposit, cash);
        m_slip.subtotal = m_slip.totals[0].amount;
        m_slip.cashBack = m_slip.totals[1].amount;
        const CCurrency& currency = m_deposit.GetCurrencyHelper()->GetCurrency();
        m_slip.total = GrandMoney(m_deposit.GetAmount(), currency);
    }

    const CDeposit& m_deposit;
    DepositSlip m_slip;
    BalType m_sum = BalType_ZERO_DOLLAR;
};

}  // namespace

int32_t CDepositForm::DoPrint(DepositPrintType type) {
    constexpr int32_t kSaved = 1;
    const CDeposit& deposit = *GetTransaction();
    // The field being edited is validated before the deposit is read, so that the checks below
    // don't run on a half-made entry.
    if (!FeaturePermissionAvailable(kDeposits, kActionPrint, true) || !FormWinValidateCurObj(GetHFormWin()))
        return kOk;
    // The answer replaces the type, so the steps below meet either the slip or the summary.
    if (type == kAskWhatToPrint && !AskWhatToPrint(GetWindow(), type)) return kOk;
    if (!deposit.HasContent()) return HandleValidateReturn(kErrDepositEmpty), kOk;
    if (type == kPrintSlip) AddDefPayMethIfNec();
    if (!ValidateDepositForPrint(deposit, type)) return kOk;
    // Read before the save and kept, because the restart after printing depends on how things
    // stood before it.
    const bool hasChanged = deposit.HasChanged();
    // A save that fails ends the method before anything is printed. It is the one way out with an
    // error code; a refusal or a cancel returns kOk.
    if (hasChanged && FormMgrSaveNStay(GetFormMgr()) != kSaved) return kErrFailure;
    CPrintDepSlip(deposit).PrintForm(type);
    if (hasChanged) FormWinRestart(GetHFormWin());
    return kOk;
}
