/*
 * Carries a purchase from the choice of its payee to the save. A new payee brings address, class
 * and tax, takes over the receivable or payable lines of the former one, and may get the account
 * used last proposed on an expense line. Before a save, CompleteEntries drops stale links and
 * unused proposals and fills in names, list costs and quantities, while Validate refuses what has
 * no payee or no content. StoreWithSave then remembers the account, if OnFormSave was called
 * before. Stored lines are reached by index: the source line, then expenses, then items.
 */
#include "host/documents/postingmodel/purchasetransaction.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/assignedclasses.h"
#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/orderprogress.h"
#include "host/books/postingkernel/storedfields.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/enhancedreceiving.h"
#include "host/documents/postingmodel/paidtime.h"
#include "host/documents/postingmodel/purchaselines.h"

using namespace KxEnumerations;

namespace {

// The name is the key, so a payee has one account at most and a later save replaces it.
const CompanySchema kLastAccounts(
    "CREATE TABLE IF NOT EXISTS name_account(name INTEGER PRIMARY KEY, account INTEGER NOT NULL)");

// On receivables and payables a line says who owes it, or is owed.
bool CanBeOf(const CName& name, const TargType& line) {
    // Without an account or an amount a line may be anybody's. Callers pass an empty name to ask
    // whether a line needs one: CanBeOf({}, line) is false just for receivables and payables with
    // an amount.
    if (line.GetAccnt().IsNotValid() || IsZero(line.GetForeignAmount())) return true;
    const AccntTypeType type = line.GetAccnt().GetType();
    if (type != kAccntReceivable && type != kAccntPayable) return true;
    return name.IsValid() && name.GetType() == (type == kAccntReceivable ? kNameCustomer : kNameVendor);
}

}  // namespace

bool IsCredit(TViewType view) {
    return view == TVIEW_BILLREFUND || view == TVIEW_AP_CCREFUND;
}

TargType& CPurchaseTransaction::ItemLine(int32_t row) const {
    // Target 0 is the source line. With 2 expense lines, item row 0 is target 3.
    return *Trans().GetTarget(1 + GetNumAccntOnlyTargets() + row);
}
CPurchaseItemTarget* CPurchaseTransaction::GetPurchaseItemTarget(int32_t row) const {
    // The cast holds because NewTarget makes item lines of this class. Past the last row the
    // result is null, which ends the loops over them.
    return static_cast<CPurchaseItemTarget*>(GetItemTarget(row));
}

CTarget* CPurchaseTransaction::NewTarget(TargType* line, LineGroup group) {
    return group == LineGroup::kItems ? new CPurchaseItemTarget(this, line)
                                      : CTransaction::NewTarget(line, group);
}

int32_t CPurchaseTransaction::GetLineSign() const {
    return IsCredit(GetTViewType()) ? -1 : 1;
}

bool CPurchaseTransaction::NeedsName() const {
    const TViewType view = GetTViewType();
    return view != TVIEW_CHECK && view != TVIEW_CCARD && view != TVIEW_AP_CCREFUND;
}

bool CPurchaseTransaction::PurchaseOrdersApply(int32_t payee) const {
    const auto isOrdered = [&] {
        for (int32_t row = 0; const CItemTarget* line = GetItemTarget(row); ++row) {
            const int32_t item = line->GetItem().GetRecNum();
            if (item && HasOpenOrdersOf(item, TVIEW_PURCHORD, payee)) return true;
        }
        return false;
    };
    // The orders are searched last, and only for a stored purchase whose vendor was replaced,
    // since that takes a look at the open orders for each item.
    return payee && GetLineSign() > 0 && (!GetRecNum() || (WasOfOtherVendor() && isOrdered()));
}

bool CPurchaseTransaction::WasOfOtherVendor() const {
    // Compares with the source line as it was stored. A new purchase has no record number and
    // gives false.
    return GetRecNum() && !(m_edit->oldT->GetTarget(0)->GetName() == GetName());
}

void CPurchaseTransaction::Begun() {
    m_areLinesFromSelection = m_remembersAccount = false;
    m_proposedAccount = 0;
    m_taxOfOrder = CItem();
}

void CPurchaseTransaction::Stored(const char* getter) {
    // The tax came from an order of the former payee. Without it GetTaxItemOfName goes on to the
    // tax of the new one.
    if (getter == std::string_view("GetName")) m_taxOfOrder = CItem();
    CTransaction::Stored(getter);
}

// What the former payee owes by it, or is owed, is that of the next one.
HRESULT CPurchaseTransaction::SetName(const CName& payee, CBFunctor0 except) {
    // A copy, taken before the base class changes the name. If the name is the same afterwards,
    // the lines are left alone.
    const CName before = GetName();
    const HRESULT result = CTransaction::SetName(payee, except);
    if (before == GetName()) return result;
    for (int32_t row = 0; CTarget* line = GetAccntOnlyTarget(row); ++row) {
        const TargType& stored = *Trans().GetTarget(row + 1);
        const bool isHis = line->GetName() == before && !CanBeOf({}, stored);
        // A line follows only if the new payee may stand on it. When a vendor gives way to a
        // customer, a payable line keeps the vendor; when the payee is cleared, the line is
        // cleared too.
        if (isHis && (GetName().IsNotValid() || CanBeOf(GetName(), stored))) line->SetName(GetName());
    }
    return result;
}

void CPurchaseTransaction::TakeUpName() {
    const CName payee = GetName();
    for (int32_t line = 0; line < AddressLines::kCount; ++line)
        SetAddressLine(line, payee.GetAddrOnForms(line));
    // A class that came from elsewhere, not from the name, is kept.
    if (GetClassSource() == ClassSource::kName) SetClass(ClassOf(payee));
    TakeUpTax();
}

// --- Before a save ---

// Payments are of sales, and so are taxes where purchases have none.
HRESULT CPurchaseTransaction::ValidateItem(const CItem& item) const {
    const ItemTypeType type = item.GetType();
    const bool isOfSales =
        type == kItemPayment || type == kItemSalesTaxGroup || (type == kItemSalesTax && SuppressesTax());
    return isOfSales ? kErrItemNotAllowed : kOk;
}

// As sales keep the price that the list had, purchases keep its cost: vendorprice.h asks whether it changed
// since.
static void KeepListCost(TargType& line, const TargType* stored) {
    // A line whose item and entered price are as stored keeps the list cost recorded then. Taking
    // today's cost would hide that the list has changed since.
    const bool isAsStored =
        stored && stored->GetItem() == line.GetItem() && stored->GetEnteredPrice() == line.GetEnteredPrice();
    if (line.GetItem().IsValid() && !isAsStored) line.SetBaseUnitPrice(line.GetItem().GetUnitCost());
}

// Stock that has an amount and no quantity is one unit, unless it is received against an order. What is owed
// is the payee's where nobody else is named.
void CPurchaseTransaction::CompleteEntries() {
    // Comes first, so that the steps after it do not work with links that no longer hold.
    DropStaleLinks();
    EnhancedReceiving::MeetOtherHalves(*this);
    DropUnusedProposal();
    for (int32_t row = 0; CTarget* line = GetAccntOnlyTarget(row); ++row) {
        const TargType& stored = *Trans().GetTarget(row + 1);
        if (line->GetName().IsNotValid() && !CanBeOf({}, stored) && CanBeOf(GetName(), stored))
            line->SetName(GetName());
    }
    for (int32_t row = 0; row < GetItemTargetCount(); ++row) {
        TargType& line = ItemLine(row);
        // Must stand before the tests that skip a line, as it concerns lines with a quantity too.
        KeepListCost(line, FindStored(*GetItemTarget(row)));
        // A typed quantity of 0 is a figure and stays. Only an empty one beside an amount is
        // completed.
        if (line.GetQuantity().HasFigure() || IsZero(line.GetForeignAmount())) continue;
        if (!line.GetItem().IsInventoryOrAssembly()) continue;
        BalType quantity = line.GetQuantity();
        GetItemTarget(row)->ConvertEmptyQuantity(quantity);
        line.SetQuantity(quantity);
    }
}

// The list has its costs in the home currency.
void CPurchaseTransaction::Saved() {
    if (!GetCurrencyHelper()->GetCurrency().IsHomeCurrency()) return;
    for (int32_t row = 0; CPurchaseItemTarget* line = GetPurchaseItemTarget(row); ++row)
        line->StoreCostInList();
}

HRESULT CPurchaseTransaction::Validate() const {
    if (NeedsName() && GetName().IsNotValid()) return kErrNoName;
    if (NeedsName() && !SellsItems() && GetName().GetType() != kNameVendor) return kErrNoVendor;
    return ValidateLines();
}

// An account alone, as it is proposed for a payee, says nothing yet. Whoever means 0.00 types that, here or
// as the amount of all.
static bool HasContent(const TargType& line) {
    const bool isNamed = line.GetItem().IsValid() || !line.GetStrMemo().IsEmpty();
    // HasFigure tells a typed 0.00 from an empty amount, which IsZero would not. A line that was
    // stored before counts even if it is empty now.
    return line.GetRecNum() || isNamed || line.GetForeignAmount().HasFigure();
}

HRESULT CPurchaseTransaction::ValidateLines() const {
    for (int32_t row = 0; const CPurchaseMETarget* line = GetMETarget(row); ++row) {
        if (line->IsNotBlank() && line->GetEntityId().IsEmpty()) return kErrLineNeedsCompany;
    }
    bool hasContent = false;
    for (int32_t index = 1; const TargType* line = Trans().GetTarget(index); ++index) {
        // Only expense lines are held to this. CompleteEntries has put in the payee where he fits,
        // so what fails here is a line whose name is missing or of the wrong kind.
        if (index <= GetNumAccntOnlyTargets() && !CanBeOf(line->GetName(), *line)) return kErrLineNeedsName;
        const bool isMeant = HasContent(*line) || (!line->IsBlank() && GetAmount().HasFigure());
        // Lines of tax do not count: a purchase with nothing else is refused as having no lines.
        hasContent = hasContent || (isMeant && !line->GetIsTransTax());
    }
    return hasContent ? kOk : kErrNoLines;
}

// --- The account that a payee had last ---

// The user has entered other lines in its place.
void CPurchaseTransaction::DropUnusedProposal() {
    CTarget* line = GetAccntOnlyTarget(0);
    if (!m_proposedAccount || !line || line->GetAccnt().GetRecNum() != m_proposedAccount) return;
    // The proposed line has no amount itself, so a total that is not zero comes from other lines.
    // Until there is one, the proposal stays for the user to fill in.
    if (IsZero(line->GetAmount()) && SaysOnlyProposal(*line) &&
        IsNonZero(GetItemTotal() + GetAccntOnlyTotal() + GetMETotal()))
        DeleteAccntOnlyTarget(0, 1);
}

// What was owed before the books began is no vendor's usual cost, nor is any bill what the owners take out.
static bool IsUsualFor(const CPurchaseTransaction& purchase, const CAccnt& account) {
    // A check to an equity account may be remembered, a bill to it may not, and opening balances
    // are left out for both.
    const bool isOwners = account.GetType() == KxEnumerations::kAccntEquity;
    return !isOwners || (purchase.GetTViewType() != TVIEW_BILL &&
                         !account.IsSpecial(KxEnumerations::kSpecialOpeningBalances));
}

bool CPurchaseTransaction::StoreWithSave() {
    if (!IsTimeStillUnpaid(Trans(), *m_edit->oldT)) return false;
    // Exactly one expense line and otherwise only lines of tax: with 2 tax lines the count must be
    // 3. An item line makes it larger, and then no single account is typical of the payee.
    const bool isOneExpense =
        GetNumAccntOnlyTargets() == 1 && Trans().GetNumTargets() == 1 + GetTaxTargetCount();
    if (!m_remembersAccount || !isOneExpense || GetName().IsNotValid() || IsVoid()) return true;
    const CAccnt& account = GetAccntOnlyTarget(0)->GetAccnt();
    // An account that is not usual is not stored, and the save goes on. Otherwise the result is
    // that of the statement.
    return !IsUsualFor(*this, account) ||
           Sql("INSERT OR REPLACE INTO name_account(name, account) VALUES(?, ?)")
               .With(GetName().GetRecNum(), account.GetRecNum())
               .Run();
}

Util::Status NameAccountAssociations::OnFormSave(CTransaction* transaction) {
    auto* purchase = dynamic_cast<CPurchaseTransaction*>(transaction);
    if (!purchase) return Util::Status::GetFailed();
    // Only sets the mark that StoreWithSave reads. Begun clears it, so it does not carry over to
    // the next transaction.
    purchase->m_remembersAccount = true;
    return {};
}

namespace {

CAccnt LastAccountOf(const CName& payee, const CPurchaseTransaction& purchase) {
    Sql row("SELECT account FROM name_account WHERE name = ?");
    const CAccnt account(row.With(payee.GetRecNum()).Next() ? int32_t(row.Int(0)) : 0);
    // The account may have been hidden since, or been remembered from a check and be unfit for a
    // bill, so it is tested again here.
    const bool isProposed = account.IsValid() && !account.GetIsHidden() && IsUsualFor(purchase, account);
    return isProposed ? account : CAccnt();
}

}  // namespace

bool CPurchaseTransaction::SaysOnlyProposal(const CTarget& line) const {
    const int32_t account = line.GetAccnt().GetRecNum();
    // The amount is not asked, so DropUnusedProposal tests it separately.
    return (!account || account == m_proposedAccount) && line.GetMemo().IsEmpty() &&
           line.GetName().IsNotValid();
}

Util::Status NameAccountAssociations::OnNameChanged(CTransaction* transaction) {
    auto* purchase = dynamic_cast<CPurchaseTransaction*>(transaction);
    return purchase ? ProposeFor(purchase->GetName(), *purchase) : Util::Status::GetFailed();
}

Util::Status NameAccountAssociations::ProposeFor(const CName& payee, CPurchaseTransaction& purchase) {
    // Only a new purchase with at most one expense line and no filled item line gets a proposal;
    // in other cases nothing happens, and that is no failure.
    if (purchase.GetRecNum() || purchase.IsMultiEntityTxn() || purchase.GetNumAccntOnlyTargets() > 1)
        return {};
    for (int32_t row = 0; const CTarget* item = purchase.GetItemTarget(row); ++row) {
        if (item->IsNotBlank()) return {};
    }
    CPurchaseAccntTarget* line = purchase.GetAccntOnlyTarget(0);
    if (line && !purchase.SaysOnlyProposal(*line)) return {};
    const CAccnt account = LastAccountOf(payee, purchase);
    // If nothing is known of this payee but an account was proposed for the one before, it goes
    // on, and the empty account below clears the old proposal.
    if (account.IsNotValid() && !purchase.m_proposedAccount) return {};
    if (!line && FAILED(purchase.AddPurchaseAccntOnlyTarget(&line))) return Util::Status::GetFailed();
    line->SetAccnt(account);
    // Noted so that the next change of name knows the account as a proposal and may replace it.
    // The listeners are told after that.
    purchase.m_proposedAccount = account.GetRecNum();
    purchase.m_autoFilled.AdviseAll();
    return {};
}
