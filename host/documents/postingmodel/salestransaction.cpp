/*
 * Carries the behaviour that sales documents share, built around two reactions. When the customer
 * changes, TakeUpName copies his addresses, terms, rep, codes and currency and has prices and tax
 * worked out again; a new date does the same for the ship and due dates. When the amount, the
 * exchange rate or a link to another transaction changes, BalanceChanged announces the balances,
 * which are computed on each call and not stored here. Validate guards the finished document, and
 * the hooks around saving mark the costs that were billed on to the customer.
 */
#include "host/documents/postingmodel/salestransaction.h"

#include "host/books/catalogmodel/addressonforms.h"
#include "host/books/catalogmodel/assignedclasses.h"
#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/customfields.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/salesrep.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/postingkernel/addresstext.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/accountcurrency.h"
#include "host/documents/postingmodel/billablecosts.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/generaljournal.h"
#include "host/documents/postingmodel/inwindow.h"
#include "host/documents/postingmodel/receivedpayment.h"
#include "host/documents/postingmodel/ruleconflicts.h"
#include "host/documents/postingmodel/saleslines.h"
#include "host/documents/postingmodel/salestaxlines.h"
#include "host/ground/base/choices.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/delayedmessages.h"

using namespace KxEnumerations;

CSalesTransaction::CSalesTransaction(TEditTag* edit) : CTransaction(edit) {
    // The balances have no setter that could announce them, so they are tied to the amount from
    // the start.
    AdviseAmount(CBFunctor0(this, &CSalesTransaction::BalanceChanged));
}

const Util::TString& CSalesTransaction::GetCustomerMsg() const {
    return GetMaster()->GetCustomerMsg();
}
HRESULT CSalesTransaction::SetCustomerMsg(const Util::TString& message, CBFunctor0 except) {
    return Put("GetCustomerMsg", except, GetCustomerMsg(), message,
               [&] { GetMaster()->SetCustomerMsg(message); });
}
bool CSalesTransaction::GetIsOpeningBalance() const {
    return GetMaster()->GetIsOpeningBalTxn();
}

// --- What is still to be paid ---

BalType CSalesTransaction::GetBalanceDue() const {
    return OpenTargetBalance(&Source(), 1);
}
BalType CSalesTransaction::GetHomeBalanceDue() const {
    return OpenTargetBalance(&Source(), 0);
}
BalType CSalesTransaction::GetAppliedPayments() const {
    // With an amount of 100 and 30 still due, 70 has been applied.
    return GetAmount() - GetBalanceDue();
}

// What doesn't post can't have been paid, nor pay anything.
HRESULT CSalesTransaction::SetPending(bool pending, CBFunctor0 except) {
    // Only switching to pending can be refused here; switching back goes straight to the base
    // class.
    return pending && IsNonZero(GetAppliedPayments()) ? kErrPending
                                                      : CTransaction::SetPending(pending, except);
}

void CSalesTransaction::BalanceChanged() {
    for (const char* getter : {"GetAppliedPayments", "GetBalanceDue", "GetHomeBalanceDue"}) Tell(getter);
}

void CSalesTransaction::Begun() {
    LinksChanged();
}

// Another transaction has paid something of this one, or takes its payment back.
void CSalesTransaction::Notify(const CNotifyDataTransChanged* data) {
    // Only notices without an edit count. The record number must also be non-zero, because an
    // unsaved transaction has 0 and would otherwise match a notice that carries 0.
    const bool isLinkedAnew = data->kind == kTransChangedToo && !data->edit;
    if (isLinkedAnew && data->recNum && data->recNum == GetRecNum()) LinksChanged();
}

// --- The customer ---

// The company may have chosen one for new sales.
CAccnt CSalesTransaction::GetUsualAccount() const {
    // An account that is already of the receivable type is kept; anything else, including none,
    // gives way to the special receivables account.
    const bool isChosen = GetAccount().GetType() == kAccntReceivable;
    return isChosen ? GetAccount() : CAccnt(kSpecialReceivables, kMakeMissing, 0, kFeatureOrdinary);
}

void CSalesTransaction::SetDefaults() {
    Source().SetAccnt(GetUsualAccount());
    CCustomStyle style;
    ELStyleGetDefaultForView(&style, GetTViewType(), 0);
    GetMaster()->SetCustomStyle(style);
    SalesTaxLines(*this).TakeUp();
    AmountsChanged();  // to nothing yet, which shows as 0.00
}

void CSalesTransaction::Stored(const char* getter) {
    CTransaction::Stored(getter);
    const std::string_view stored = getter;
    // A rule may hold for certain days only, so with enhanced pricing a new date means looking for
    // rules again.
    if (stored == "GetDate" && SalesPrefs().GetEnhancedPricing()) TakeUpPriceRules();
    if (stored == "GetExchangeRate") BalanceChanged();  // in the home currency
}

template <class GetLine>
static Util::TString AddressOf(GetLine getLine) {
    AddressLines address;
    for (int32_t n = 0; n < AddressLines::kCount; ++n) address.Set(n, getLine(n));
    return JoinAddress(address);
}

// A job without one is delivered where its customer is.
static Util::TString ShipToOf(const CName& customer) {
    const Address address = ShipToOnForms(customer);
    const Util::TString own = AddressOf([&](int32_t n) { return address.line[n]; });
    // Climbs from job to parent until an address turns up. At a customer without a parent the
    // recursion ends, and the result may then be empty.
    return own.IsEmpty() && customer.HasAParent() ? ShipToOf(customer.GetParent()) : own;
}

// The order matters: the currency is settled before prices are looked up, the terms are set before
// the due date is taken up, and the tax lines come last, when the customer's tax code is in place.
void CSalesTransaction::TakeUpName() {
    const CName customer = GetName();
    SetAddress(AddressOf([&](int32_t n) { return customer.GetAddrOnForms(n); }));
    SetShipTo(ShipToOf(customer));
    TakeUpCurrency(customer.GetCurrency());
    if (!GetChoices().IsComparing()) TakeUpPriceRules();  // the lines know which prices were chosen
    SetTerms(customer.GetTerms());
    TakeUpDueDate();
    SetSalesRep(customer.GetSalesRep());
    SetClass(ClassOf(customer));
    SetSalesTaxCode(customer.GetSalesTaxCode());
    for (int32_t i = 0; i < kCustomNameFields; ++i) SetNameCustFldDataAt(i, customer.GetCustFieldData(i));
    SalesTaxLines(*this).TakeUp();
}

// What nothing was paid of yet is worth what it is on its day.
bool CSalesTransaction::HasRateOfDay() const {
    const bool isOwed = GetAccount().GetType() == kAccntReceivable;
    // An amount with payments applied keeps its rate, unless the base class says otherwise, since
    // a new rate would change the home value of what was already settled.
    return CTransaction::HasRateOfDay() || (isOwed && IsZero(GetAppliedPayments()));
}

void CSalesTransaction::TakeUpDate() {
    CTransaction::TakeUpDate();
    SetShipDate(GetDate());
    TakeUpDueDate();
}

// He may have a price level or rules of his own; what is stored was agreed on.
void CSalesTransaction::TakeUpPriceRules() {
    // A record number means the transaction is stored, and a "GetPrices" choice means prices were
    // picked by hand; both are left alone.
    if (GetRecNum() || GetChoices().Has("GetPrices")) return;
    // All lines find their rules first; only then are prices taken up and conflicts told, so both
    // work from the new rules.
    for (int32_t row = 0; CItemTarget* line = GetItemTarget(row); ++row)
        static_cast<CSalesItemTarget*>(line)->FindPriceRules();
    TakeUpPrices();
    TellRuleConflicts();
}

void CSalesTransaction::TellRuleConflicts() {
    if (!IsInWindow(*this)) return;
    RuleConflicts conflicts;
    for (int32_t row = 0; CItemTarget* line = GetItemTarget(row); ++row)
        conflicts.Add(static_cast<CSalesItemTarget&>(*line), line->GetItem().GetName());
    // Conflicts are gathered over all lines, so the user gets one message instead of one for each
    // line.
    if (conflicts.HasAny()) new DelayedWarnMsg(conflicts.Tell(RuleConflicts::kOfItems));
}

// What he owes stands on the receivables account of his currency; who has none pays in the company's.
void CSalesTransaction::TakeUpCurrency(const CCurrency& own) {
    const CCurrency currency = own.IsValid() ? own : GetHomeCurrency();
    if (!(currency == GetCurrencyHelper()->GetCurrency())) GetCurrencyHelper()->ChooseCurrency(currency);
    // The helper is asked again because it may not have taken the currency; the account is then
    // left as it is. An account that is not a receivable, or that already takes the currency,
    // stays too.
    const bool isTaken = currency == GetCurrencyHelper()->GetCurrency();
    if (!isTaken || GetAccount().GetType() != kAccntReceivable || TakesCurrency(GetAccount(), currency))
        return;
    // The recorded choice names an account that does not fit the currency, so it is dropped before
    // another one is set.
    GetChoices().Remove("GetAccount");
    CAccnt receivables;
    if (receivables.FindSpecial(kSpecialReceivables, kMakeMissing, 0, &currency)) SetAccount(receivables);
}

CSalesTaxCode CSalesTransaction::GetTaxCodeFor(const CItem& item) const {
    const CSalesTaxCode& own = GetSalesTaxCode();
    // The customer's code wins only when it is non-taxable and the item's is taxable. A taxable
    // customer buying a non-taxable item still gets the item's code, so the customer can lift tax
    // but never add it.
    return own.IsValid() && !own.GetIsTaxable() && item.GetSalesTaxCode().GetIsTaxable()
               ? own
               : item.GetSalesTaxCode();
}

// Below zero an invoice would be a credit memo, and that an invoice: whoever reads them tells them by the
// sign.
HRESULT CSalesTransaction::Validate() const {
    if (NeedsCustomer() && GetName().IsNotValid()) return kErrNoName;
    if (NeedsCustomer() && GetAccount().IsNotValid()) return kErrNotReceivables;
    if (!GetItemTargetCount()) return kErrNoLines;
    // Currencies are compared only for receivables and only with multiple currencies switched on.
    const bool isOwed =
        GetAccount().GetType() == kAccntReceivable && PrefGetPrefHandle()->GetUseMultiCurrency();
    if (isOwed && !(GetAccount().GetCurrency() == GetName().GetCurrency())) return kErrNameCurrency;
    // The line sign tells which way the document runs. With -1 an amount of 100 passes and -100 is
    // refused; with +1 it is the reverse. Zero passes in both cases.
    const bool isBelowZero = IsNonZero(GetAmount()) && GetAmount().IsNegative() != (GetLineSign() > 0);
    if (isBelowZero) return kErrBelowZero;
    // Required name fields are demanded only of a transaction that is open in a window, so one
    // made by other code is not held up by them.
    return IsInWindow(*this) ? ValidateRequiredNameFields() : kOk;
}

bool CSalesTransaction::NeedsPricingWarning() const {
    for (int32_t row = 0; row < GetItemTargetCount(); ++row) {
        const auto& line = static_cast<const CSalesItemTarget&>(*GetItemTarget(row));
        // One line with an applied rule is enough, so the search stops at the first.
        if (PriceRuleExecuterBase::HowManyAppliedPriceRules(line.GetPriceRules()) > 0) return true;
    }
    return false;
}

// --- Costs that he pays for ---

bool CSalesTransaction::HasUnbilledReimbursables() {
    return HasBillableCosts(*this);
}
bool CSalesTransaction::StoreWithSave() {
    return MarkTargetsAsReimbursed(&Trans());
}
void CSalesTransaction::Saved() {
    // Runs after the save, as the counterpart to StoreWithSave. The edit's old state is reset only
    // if something was in fact forgotten.
    if (ForgetReimbursedTargets(&Trans())) GetFormsLibrary().TEditResetOldT(m_edit);
}

// --- Lines ---

BalType CSalesTransaction::GetLastPriceSoldForItemCustomer(const CItem& item, const CName& customer) {
    // Customer 0 matches every buyer; otherwise the name is read from the line at place 0 of the
    // same transaction. Among sales on the same day the highest id wins.
    Sql row(
        "SELECT id FROM line WHERE item = ?1 AND isSale AND posted AND view IN (?3, ?4) AND amount < 0 AND "
        "?2 IN (0, (SELECT name FROM line source WHERE source.master = line.master AND source.place = 0)) "
        "ORDER BY date DESC, id DESC LIMIT 1");
    if (!row.With(item.GetRecNum(), customer.GetRecNum(), TVIEW_INVOICE, TVIEW_CASHSALE).Next())
        return refBalEmptyQty();
    const TargType sold(uint32_t(row.Int(0)), kFeatureLookOnly);
    // Brings the price into the home currency by the ratio of the line's two amounts: a price of
    // 10 on a line worth 120 at home and 100 abroad becomes 12.
    return BalScale(sold.GetUnitPrice(), sold.GetAmount(), sold.GetForeignAmount());
}

void CSalesTransaction::CheckLineQuantity(CTarget* line, bool) {
    // InvoiceCheckInventory is a hook that may be unset, so it is tested before the call.
    if (!IsInWindow(*this) || !ReducesStock() || !GetFormsLibrary().InvoiceCheckInventory) return;
    // The hook wants the line's index among the stored targets, so the line is searched for by its
    // pointer. The search starts at 1, since 0 is the transaction's own line.
    for (int32_t index = 1; index < GetTargetCount(); ++index) {
        const TargType* stored = Trans().GetTarget(index);
        if (stored->GetTarget() != line) continue;
        GetFormsLibrary().InvoiceCheckInventory(m_edit, index, stored->GetQuantity());
        return;
    }
}

CTarget* CSalesTransaction::NewTarget(TargType* line, LineGroup group) {
    // Item lines must be of this class: the loops above cast what GetItemTarget returns to
    // CSalesItemTarget without checking.
    return group == LineGroup::kItems ? new CSalesItemTarget(this, line)
                                      : CTransaction::NewTarget(line, group);
}
