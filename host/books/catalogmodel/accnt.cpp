/*
 * Defines the account list and the accounts in it. The tag g_accnts joins the table, its fields
 * and its callbacks, and the methods of CAccnt read and write their values through the entries of
 * kFields. Accounts on which the program itself posts carry a special number; FindSpecial looks
 * for them and can make a missing one. SetDataBeforeValidate fills in what a record lacks,
 * CheckData refuses what would break the list's rules, and TellMore informs listeners of a new
 * parent or colour.
 */
#include "host/books/catalogmodel/accnt.h"

#include <algorithm>
#include <array>
#include <string>

#include "host/books/catalogmodel/balances.h"
#include "host/books/catalogmodel/banknumber.h"
#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/commonkit/colours.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/ground/baseruntime/remotevalues.h"
#include "host/ground/baseruntime/text.h"

using namespace KxEnumerations;

// An account on which the program itself posts.
struct SpecialAccnt {
    SpecialAccountTypeType special;
    AccntTypeType type;
    const char* name;
    bool isHidden = false;
};

namespace {

constexpr size_t kDocumentSize = 21;
constexpr int64_t kColourChosen = 0x1000000;  // above the bits of the colour, because black is one too

// Each field hands itself to the struct with its name; a Record field also names the list that its
// record number points into.
struct AccntFields : EdListFields {
    Number type{this, "type"};
    Text number{this, "number"};
    Text description{this, "description"};
    Text bankNumber{this, "bank_number"};
    Record currency{this, "currency", kCurrencyList};
    Record classRecord{this, "class", kClassList};
    Record taxCode{this, "tax_code", kSalesTaxCodeList};
    Number special{this, "special"};
    Number colour{this, "colour"};
    Text lastPrintDoc{this, "last_print_doc", EdListFieldUse::kNoWindow};
    Text lastHandDoc{this, "last_hand_doc", EdListFieldUse::kNoWindow};
};
// Has to stand before g_accnts, which uses it in its initializer: globals of one file are built in
// the order of their definitions.
const AccntFields kFields;

// Whoever gets an account below it, or loses one, has another balance.
void TellBalancesFrom(int32_t recNum) {
    // Climbs from the account through its parents, since the balance of each one above includes
    // it. An invalid number, such as the parent of a top account, ends the walk.
    for (CAccnt account(recNum); account.IsValid(); account = CAccnt(account.GetParentRecNum())) {
        CNotifyDataAccntBalChanged data{&account};
        CNotify<CNotifyDataAccntBalChanged>::NotifyAll(&data);
    }
}

void TellMore(const CAbstractEdListElement& element, const EdListRow& before) {
    const int32_t parent = element.GetParentRecNum(), oldParent = int32_t(before.Number(kFields.parent));
    // A move takes the balance out of one branch and puts it into another, so both are told.
    if (parent != oldParent) TellBalancesFrom(oldParent), TellBalancesFrom(parent);
    if (element.Values().Number(kFields.colour) == before.Number(kFields.colour)) return;
    CAccnt account(element.GetRecNum());
    CNotifyDataAccntColorChanged data{&account};
    CNotify<CNotifyDataAccntColorChanged>::NotifyAll(&data);
}

// Types count from 0 with kAccntNonPosting taken as the last, hence the + 1; a type added behind
// it would need another bound. DoAccntTypesMatch as isTypeIn lets a group of types be asked for
// like a single type.
EdListTag g_accnts({
    .number = kAccntList,
    .table = "account",
    .title = "Accounts",
    .single = "account",
    .fields = kFields,
    .make = &MakeEdListElement<CAccnt>,
    .type = &kFields.type,
    .types = kAccntNonPosting + 1,
    .isTypeIn = &DoAccntTypesMatch,
    .code = &kFields.number,
    .currency = &kFields.currency,
    .tellMore = &TellMore,
});

// The rows from which FindSpecial makes an account that the company lacks; a special number
// without a row can be found but not made. The name is only a first choice, to which MakeSpecial
// may add a currency code or a number.
constexpr std::array kSpecialAccnts{
    SpecialAccnt{kSpecialOpeningBalances, kAccntEquity, "Opening Balances"},
    SpecialAccnt{kSpecialReceivables, kAccntReceivable, "Accounts Receivable"},
    SpecialAccnt{kSpecialPayables, kAccntPayable, "Accounts Payable"},
    SpecialAccnt{kSpecialSalesTax, kAccntOtherCurrentLiability, "Sales Tax Payable"},
    SpecialAccnt{kSpecialUndepositedFunds, kAccntOtherCurrentAsset, "Undeposited Funds"},
    SpecialAccnt{kSpecialCustomerPrepayments, kAccntOtherCurrentLiability, "Customer Prepayments"},
    SpecialAccnt{kSpecialUncategorisedIncome, kAccntIncome, "Uncategorized Income"},
    SpecialAccnt{kSpecialUncategorisedExpenses, kAccntExpense, "Uncategorized Expenses"},
    SpecialAccnt{kSpecialSystem, kAccntNonPosting, "System", true},
    SpecialAccnt{kSpecialPurchaseOrders, kAccntNonPosting, "Purchase Orders"},
    SpecialAccnt{kSpecialEstimates, kAccntNonPosting, "Estimates"},
    SpecialAccnt{kSpecialSerialAdjustments, kAccntNonPosting, "Serial and Lot Adjustments"},
    SpecialAccnt{kSpecialSalesOrders, kAccntNonPosting, "Sales Orders"},
    SpecialAccnt{kSpecialReconciliation, kAccntExpense, "Reconciliation Adjustments"},
    SpecialAccnt{kSpecialExchangeGainLoss, kAccntOtherExpense, "Exchange Gain or Loss"},
    SpecialAccnt{kSpecialReceivedPurchases, kAccntOtherCurrentLiability, "Received Purchases"},
};

struct AccntGroup {
    int32_t group;
    uint32_t types;  // a bit each
};
// Sets bit n for type n: Types({0, 1, 2}) is 1 + 2 + 4 = 7. The types have to lie between 0 and 31
// to fit the shift.
constexpr uint32_t Types(std::initializer_list<int> types) {
    uint32_t bits = 0;
    for (int type : types) bits |= 1u << type;
    return bits;
}
constexpr AccntGroup kGroups[] = {
    {kAccntsTransferable, Types({0, 2, 3, 4, 6, 7, 8, 9})},
    {kAccntsDepositTo, Types({0, 1, 2})},
    {kAccntsCardStyle, Types({6})},
    {kAccntsBankAndCard, Types({0, 6})},
    {kAccntsReceivableAndPayable, Types({1, 5})},
};

}  // namespace

EdListTag* GetAccntListPtr() {
    return &g_accnts;
}

bool FindFirstAccnt(CAccnt& account, int32_t type) {
    // View 0 holds the accounts of all types, so the view of a type is its number plus one.
    if (EdListViewIter(&g_accnts, int16_t(type + 1), 0).First(account)) return true;
    account = CAccnt();
    return false;
}

// The required value is either a type or one of the groups in kGroups, so a group's number must
// not equal that of a type. With kAccntsDepositTo type 2 fits and type 6 does not. The range test
// keeps the shift within the 32 bits.
bool DoAccntTypesMatch(int32_t type, int32_t required) {
    if (type == required) return true;
    for (const AccntGroup& group : kGroups) {
        if (group.group == required) return type >= 0 && type < 32 && (group.types >> type & 1) != 0;
    }
    return false;
}

// Two types are alike if one set has the bits of both, so a type that is in none of them, such as
// a bank account, is like itself only.
bool AreAccntTypesAlike(int32_t type, int32_t other) {
    static constexpr uint32_t kAlike[] = {
        Types({kAccntOtherCurrentAsset, kAccntFixedAsset, kAccntOtherAsset}),
        Types({kAccntOtherCurrentLiability, kAccntLongTermLiability}),
        Types({kAccntIncome, kAccntOtherIncome}),
        Types({kAccntCostOfGoodsSold, kAccntExpense, kAccntOtherExpense})};
    // Worked out before the test for equality, so both types have to be between 0 and 31 even when
    // they are the same.
    const uint32_t both = Types({type, other});
    return type == other ||
           std::ranges::any_of(kAlike, [=](uint32_t types) { return (types & both) == both; });
}

// Tells whether there is a choice among the accounts of a type that are not hidden, and gives the
// one to propose: the first with the special number, otherwise the first of all, otherwise an
// invalid account. A special of 0 asks for no particular one, and the pointer may be null.
bool AccntTypeHasMult(int32_t type, int32_t special, CAccnt* one) {
    CAccnt account, first, chosen;
    EdListViewIter accounts(&g_accnts, int16_t(type + 1), kLeaveHiddenOut);
    for (bool more = accounts.First(account); more; more = accounts.Next(account)) {
        if (first.IsNotValid()) first = account;
        if (special && chosen.IsNotValid() && account.IsSpecial(special)) chosen = account;
    }
    if (one) *one = chosen.IsValid() ? chosen : first;
    return accounts.GetTotal() > 1;
}

CAccnt::CAccnt(int32_t recNum, FeatureType) : CAbstractEdListElement(&g_accnts, recNum) {}
// Starts without a record and stays so when the search neither finds nor makes an account.
CAccnt::CAccnt(int32_t special, int32_t action, int32_t zero, FeatureType feature) : CAccnt(0, feature) {
    FindSpecial(special, action, zero);
}

// A special account exists once for each currency, so both have to match; null stands for the home
// currency. Hidden accounts are searched too, because the "System" account is made hidden and
// would otherwise be made again on each call.
bool CAccnt::FindSpecial(int32_t special, int32_t action, int32_t, const CCurrency* currency) {
    CCurrency wanted = currency ? *currency : GetHomeCurrency();
    CAccnt account;
    EdListViewIter accounts(&g_accnts, 0, kWithHidden);
    for (bool more = accounts.First(account); more; more = accounts.Next(account)) {
        if (account.IsSpecial(special) && account.GetCurrency() == wanted) {
            *this = account;
            return true;
        }
    }
    // Lets go of the record that the object had before, so a failed search cannot leave it looking
    // like the result.
    SetRecNum(0);
    if (action != kMakeMissing) return false;
    for (const SpecialAccnt& row : kSpecialAccnts) {
        if (row.special == special) return MakeSpecial(row, wanted);
    }
    return false;
}

// The name is taken when the user has an account that is called the same.
bool CAccnt::MakeSpecial(const SpecialAccnt& special, const CCurrency& currency) {
    std::string name = special.name;
    // A foreign one is told apart by its code, as in "Accounts Receivable - CAD".
    if (!currency.IsHomeCurrency()) name += std::string(" - ") + currency.GetCode();
    if (special.special == kSpecialExchangeGainLoss) {  // companies had this one before the program made it
        const CAccnt own(g_accnts.FindChild(0, name.c_str()));
        // The sample company has such an account. One of the same name but another type is left
        // alone, and the new one gets a number below.
        if (own.IsValid() && own.GetType() == special.type) return *this = own, true;
    }
    std::string free = name;
    // If "Estimates" is taken, "Estimates 2" is tried, then "Estimates 3", until a name is free.
    for (int i = 2; g_accnts.FindChild(0, free.c_str()); ++i) free = name + " " + std::to_string(i);
    SetName(free.c_str());
    SetType(special.type);
    SetIsHidden(special.isHidden);
    Set(kFields.special, special.special);
    SetCurrency(currency);
    if (Save()) return true;
    SetRecNum(0);
    return false;
}

SpecialAccountTypeType CAccnt::GetSpecialType() const {
    return SpecialAccountTypeType(Get(kFields.special));
}
AccntTypeType CAccnt::GetType() const {
    return AccntTypeType(Get(kFields.type));
}
HRESULT CAccnt::SetType(AccntTypeType type, CBFunctor0) {
    return Set(kFields.type, type);
}
const char* CAccnt::GetAccountNumber() const {
    return Get(kFields.number);
}
HRESULT CAccnt::SetAccountNumber(const char* number, CBFunctor0) {
    return Set(kFields.number, number);
}

Util::TString GetBankNum(const CAccnt& account) {
    return account.IsValid() ? account.Values().Text(kFields.bankNumber) : "";
}

CCurrency CAccnt::GetCurrency() const {
    return CCurrency(Get(kFields.currency));
}
HRESULT CAccnt::SetCurrency(const CCurrency& currency, CBFunctor0) {
    return Set(kFields.currency, currency.GetRecNum());
}
// An account without a currency counts as one in the home currency.
bool CAccnt::IsForeignCurrency() const {
    CCurrency currency = GetCurrency();
    return currency.IsValid() && !currency.IsHomeCurrency();
}

CName CAccnt::GetTaxAgency() const {
    // The agency is not kept with the account: it is the vendor of the default sales tax item, and
    // other accounts get an empty name.
    return IsSalesTaxAccount() ? SalesPrefs().GetDefaultSalesTaxItem().GetPrefVendor() : CName();
}

CClass CAccnt::GetClassField() const {
    return CClass(Get(kFields.classRecord));
}
HRESULT CAccnt::SetClassField(const CClass& record, CBFunctor0) {
    return Set(kFields.classRecord, record.GetRecNum());
}
CSalesTaxCode CAccnt::GetSalesTaxCode() const {
    return CSalesTaxCode(Get(kFields.taxCode));
}
HRESULT CAccnt::SetSalesTaxCode(const CSalesTaxCode& code, CBFunctor0) {
    return Set(kFields.taxCode, code.GetRecNum());
}

Util::TString CAccnt::GetQualifiedName() const {
    // The number goes in front only if the account has one and the preferences are there and ask
    // for it, as in "1200 Inventory:Parts".
    bool withNumber = *GetAccountNumber() && PrefGetPrefHandle() && PrefGetPrefHandle()->GetUseANumbers();
    Util::TString name = GetQualifiedNameNoANum();
    return withNumber ? Util::TString(GetAccountNumber()) + " " + name : name;
}
Util::TString CAccnt::GetQualifiedNameNoANum() const {
    return CAbstractEdListElement::GetQualifiedName();
}
void CAccnt::BuildAccntString(Util::TString& text, int32_t withNumber, int32_t) const {
    text = withNumber ? GetQualifiedName() : GetQualifiedNameNoANum();
}

BalType CAccnt::GetTotalEndingBal() const {
    // Adding up a branch makes sense in one currency only, which is why CheckData refuses a parent
    // with another.
    return BalanceWithDescendants(BalanceInOwnCurrency(*this), *this);
}

// Debts, capital and income are shown as what they are; income and costs begin anew with each fiscal year.
BalType CAccnt::GetListBalance() const {
    if (GetType() == kAccntNonPosting) return refBalEmptyDollar();
    const BalType balance = IsIncomeOrCost(*this) ? BalanceOfFiscalYear(*this) : GetTotalEndingBal();
    // Costs have to be told from income, because both begin anew with the year but only income
    // changes its sign.
    const bool isCost = IsIncomeOrCost(*this) && GetType() != kAccntIncome && GetType() != kAccntOtherIncome;
    // Relies on the order of the types: kAccntPayable and those after it are turned round, except
    // costs. Sales kept as -500 are shown as 500, while a rent of 300 stays 300.
    return GetType() >= kAccntPayable && !isCost ? BalNegate(balance) : balance;
}

bool CAccnt::IsUsableForPayroll() const {
    return IsValid() && !GetIsHidden() && GetType() == kAccntBank && !IsForeignCurrency();
}

GlueColorTag CAccnt::GetColor() const {
    int32_t colour = Get(kFields.colour);
    // Zero means that no colour was chosen. Chosen black is stored as 0x1000000, and taking the
    // mark away gives 0, which is black again.
    return colour ? GlueColorRefToColor(COLORREF(colour & ~kColourChosen)) : GetTevraColor(0, kColourForm);
}
HRESULT CAccnt::SetColor(const GlueColorTag& color, CBFunctor0) {
    return Set(kFields.colour, GlueColorToColorRef(color) | kColourChosen);
}

// No bank can be reached from here. remote.ini names the accounts that are taken to be online at one.
int32_t CAccnt::GetOnlineBankID() const {
    Util::TString names;
    if (!IsValid() || !FileSystem::SORVEL::GetValue2("ONLINE_BANKING", "TRANSFER_ACCOUNTS", names)) return 0;
    // The commas around the list and the name make only whole entries match: "Checking" is not
    // found in ",Checking Canada,". A blank beside a comma in the file would count as part of the
    // name.
    const std::string listed = std::string(",") + names.c_str() + ",";
    return listed.find(std::string(",") + GetQualifiedNameNoANum().c_str() + ",") != std::string::npos;
}
const char* CAccnt::GetOnlineBankName() const {
    return GetOnlineBankID() ? "Local Bank" : "";
}

// The caller's buffer must have room for 21 bytes; a longer text is cut to at most 20 and the
// terminating zero.
void CAccnt::GetLastPrintDoc(char* buffer21) const {
    Util::CopyText(buffer21, kDocumentSize, Get(kFields.lastPrintDoc));
}
void CAccnt::SetLastPrintDoc(const char* document) {
    Set(kFields.lastPrintDoc, document);
}
void CAccnt::GetLastHandDoc(char* buffer21) const {
    Util::CopyText(buffer21, kDocumentSize, Get(kFields.lastHandDoc));
}
void CAccnt::SetLastHandDoc(const char* document) {
    Set(kFields.lastHandDoc, document);
}

// A new sub-account is of its parent's kind.
HRESULT CAccnt::SetDataBeforeValidate() {
    CAccnt parent(GetParentRecNum());
    // An account that exists already keeps its type and currency when it moves, and CheckData then
    // decides whether the currency fits the new parent.
    if (IsNew() && parent.IsValid()) {
        SetType(parent.GetType());
        SetCurrency(parent.GetCurrency());
    }
    return GetCurrency().IsValid() ? kOk : SetCurrency(GetHomeCurrency());
}

// Balances and reports count a sub-account with its parent, in one currency.
// Two that have had the same one since before they were refused keep it until somebody changes it.
static bool HasNumberOfAnother(const CAccnt& account) {
    const auto numberOf = [](int32_t recNum) {
        // A new account has no row yet, and its stored number then counts as empty.
        const auto row = g_accnts.Row(recNum);
        return Util::FoldCase(row ? row->Text(kFields.number) : "");
    };
    const std::string number = Util::FoldCase(account.GetAccountNumber());
    // A number equal to the stored one passes without a search. Past that test the account's own
    // row cannot match, so any hit belongs to another account. Both sides are folded, which makes
    // "a10" and "A10" the same number.
    return !number.empty() && number != numberOf(account.GetRecNum()) &&
           std::ranges::count(g_accnts.Order(), number, numberOf);
}

HRESULT CAccnt::CheckData() const {
    HRESULT result = CAbstractEdListElement::CheckData();
    if (FAILED(result)) return result;
    if (HasNumberOfAnother(*this)) return kErrElementBarcodeTaken;  // whose text says "code"
    CAccnt parent(GetParentRecNum());
    // Record numbers are compared, so a parent with no currency differs from a child that has one.
    // Top accounts have no valid parent and pass.
    const bool hasOther = parent.IsValid() && parent.Get(kFields.currency) != Get(kFields.currency);
    return hasOther ? kErrElementParentIllegal : kOk;
}

HRESULT CAccnt::CheckDeletion() const {
    // Accounts with a special number are refused even when nothing refers to them, because the
    // program itself posts there; 0 marks an ordinary account, which gets the usual check.
    return GetSpecialType() ? kErrElementUsed : CAbstractEdListElement::CheckDeletion();
}
