/*
 * Gives windows a handle on one line of the edit record. Reads go through Line, which supplies a
 * blank line when there is none; most setters pass Put the getter's name, the old and new values
 * and a step that stores. Stored then fills in an assigned class and reports the change to the
 * transaction. Reference counting keeps the object usable after LetGo has cut it off from the
 * record.
 */
#include "host/documents/postingmodel/target.h"

#include "host/books/catalogmodel/assignedclasses.h"
#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/customfields.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/salesrep.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/postingkernel/links.h"
#include "host/books/postingkernel/targtype.h"
#include "host/documents/postingmodel/billablecosts.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/postingmodel/voidmark.h"

CTarget::CTarget(CTransaction* owner, TargType* line, TargType*) : m_transaction(owner), m_line(line) {}

uint32_t CTarget::GetRecNum() const {
    return Line().GetRecNum();
}
bool CTarget::IsBlank() const {
    return Line().IsBlank();
}
bool CTarget::GetIsDiscount() const {
    return Line().GetIsDiscount();
}
bool CTarget::GetTaxable() const {
    return Line().GetIsTaxable();
}
bool CTarget::GetIsTransTax() const {
    return Line().GetIsTransTax();
}
const CItem& CTarget::GetItem() const {
    return Line().GetItem();
}
bool CTarget::GetIsReimManual() const {
    return Line().GetIsReimManual();
}
uint32_t CTarget::GetTargetToLink(TransLock** lock) const {
    return Line().GetTargToLink(lock);
}
const BalType& CTarget::GetTaxAmount() const {
    return Line().GetTaxAmount();
}
const BalType& CTarget::GetGrossAmount() const {
    return Line().GetGrossAmount();
}

void CTarget::Release() {
    if (--m_references == 0) delete this;
}

// Cuts both directions, the record's pointer to this object and this object's pointer to the line.
// The owner stays set, by which MayChange can tell a line that was let go from a dummy. Release
// must come last, because it may delete the object.
void CTarget::LetGo() {
    if (m_line) m_line->SetTarget(nullptr);
    if (m_transaction) m_transaction->LinesHaveChanged();
    m_line = nullptr;
    Release();  // the transaction's own reference
}

// The blank line is static, so the references that the getters return stay valid even without a
// line of the record.
const TargType& CTarget::Line() const {
    static const TargType blank;
    return m_line ? *m_line : blank;
}

// The forms keep a copied line in one that belongs to no transaction.
HRESULT CTarget::CopyDataFrom(const CTarget* from, int32_t) {
    // A line without owner is filled here directly, as MayChange answers for it with a success
    // that has no effect, and the function ends below with kOk.
    if (!m_transaction && m_line) m_line->CopyContent(from->Line());
    if (HRESULT refused = MayChange(); refused != kOk) return FAILED(refused) ? refused : kOk;
    m_line->CopyContent(from->Line());
    // The qualified call passes over overrides in derived classes. The name of the amount's getter
    // assigns no class, so the copied class remains.
    CTarget::Stored("GetAmount");  // price and all else came with it
    return kOk;
}

// Three answers: a dummy accepts the value and drops it, a line that was let go refuses, and
// otherwise the transaction decides.
HRESULT CTarget::MayChange() const {
    if (!m_transaction) return kAcceptedWithoutEffect;
    return m_line ? m_transaction->MayChange() : kErrNotEditable;
}

namespace {

// That of the account, item or name which the line has just got; not valid: its class stays.
CClass AssignedClass(const CTarget& line, std::string_view stored) {
    const bool isItem = stored == "GetItem", isAccount = stored == "GetAccnt", isName = stored == "GetName";
    if (!isItem && !isAccount && !isName) return {};
    const ClassSource source = GetClassSource();
    // A new item counts here as well as a new account, and in both cases the class is read from
    // the account that the line has now.
    if (source == ClassSource::kAccount && !isName) return line.GetAccnt().GetClassField();
    if (source == ClassSource::kItem && isItem) return line.GetItem().GetClassField();
    return source == ClassSource::kName && isName ? line.GetName().GetClassField() : CClass();
}

}  // namespace

// Needs an owner, which MayChange has made sure of before a value is stored. The class is set
// first, so that the transaction hears of the change when the line has it already. Setting it
// cannot go round in a circle, since the class getter's name assigns nothing.
void CTarget::Stored(const char* getter) {
    if (const CClass assigned = AssignedClass(*this, getter); assigned.IsValid()) SetClass(assigned);
    m_transaction->LineChanged(*this, getter);
}

TViewType CTarget::GetView() const {
    return m_transaction ? m_transaction->GetTViewType() : TVIEW_ANY;
}

// A line that is not stored or has no amount does not count as paid, although nothing of it is
// open either.
bool CTarget::GetPaid() const {
    return GetRecNum() && IsNonZero(Line().GetAmount()) && IsZero(OpenTargetBalance(&Line(), 1));
}

BalType CTarget::GetQuantityHeuristic() const {
    return Line().GetQuantityHeuristic(false);
}

const CAccnt& CTarget::GetAccnt() const {
    return Line().GetAccnt();
}
HRESULT CTarget::ValidateAccnt(const CAccnt& account) const {
    return ValidateElement(account);
}
// The store step writes to m_line without a test, so it may run only after MayChange has said kOk.
// The check of the account is worked out before Put is called and handed over as a result. The
// other setters follow the same pattern.
HRESULT CTarget::SetAccnt(const CAccnt& account, CBFunctor0 except) {
    return Put(
        "GetAccnt", except, GetAccnt(), account, [&] { m_line->SetAccnt(account); }, ValidateAccnt(account));
}

const BalType& CTarget::GetAmount() const {
    return Line().GetForeignAmount();
}
HRESULT CTarget::ValidateAmount(const BalType& amount) const {
    return amount.IsError() ? kErrAmountTooLarge : kOk;
}
HRESULT CTarget::SetAmount(const BalType& value, CBFunctor0 except) {
    // Converted first, so that the check, the comparison with the old amount and the stored value
    // all use the same figure.
    const BalType amount = Qnty2Bal(value);
    return Put(
        "GetAmount", except, GetAmount(), amount, [&] { m_line->SetNetAmount(amount); },
        ValidateAmount(amount));
}

void CTarget::SetTaxAmount(const BalType& tax) {
    if (m_line) m_line->SetTaxAmount(tax);
}
void CTarget::SetCombinedAmount(const BalType& amount) {
    if (m_line) m_line->SetAllAmounts(amount);
}

const CName& CTarget::GetName() const {
    return Line().GetName();
}
HRESULT CTarget::ValidateName(const CName& name) const {
    return ValidateElement(name);
}
HRESULT CTarget::SetName(const CName& name, CBFunctor0 except) {
    auto store = [&] {
        const ReimbType before = m_line->GetIsReimb();
        // Remembers the user's choice while the name is empty. A line marked not billable sets the
        // flag; once its state is none, the flag survives, and a new name that would make it
        // billable gives not billable instead. A line that was billable clears the flag.
        m_isOwnExpense = before == kReimbNotBillable || (before == kReimbNone && m_isOwnExpense);
        m_line->SetName(name);
        // Asked after the name is stored, because the line is passed along and must have its new
        // name.
        const ReimbType reimb = ReimbForName(*m_line, name);
        m_line->SetIsReimb(m_isOwnExpense && reimb == kReimbBillable ? kReimbNotBillable : reimb);
    };
    return Put("GetName", except, GetName(), name, store, ValidateName(name));
}

const CClass& CTarget::GetClass() const {
    return Line().GetClass();
}
HRESULT CTarget::SetClass(const CClass& value, CBFunctor0 except) {
    return Put(
        "GetClass", except, GetClass(), value, [&] { m_line->SetClass(value); }, ValidateElement(value));
}

const CSalesTaxCode& CTarget::GetSalesTaxCode() const {
    return Line().GetSalesTaxCode();
}
HRESULT CTarget::SetSalesTaxCode(const CSalesTaxCode& code, CBFunctor0 except) {
    return Put(
        "GetSalesTaxCode", except, GetSalesTaxCode(), code, [&] { m_line->SetSalesTaxCode(code); },
        ValidateElement(code));
}

const Util::TString& CTarget::GetMemo() const {
    return Line().GetStrMemo();
}
HRESULT CTarget::SetMemo(const Util::TString& memo, CBFunctor0 except) {
    return Put("GetMemo", except, GetMemo(), memo, [&] { m_line->SetStrMemo(MemoFor(Line(), memo)); });
}

ReimbType CTarget::GetIsReimbursable() const {
    return Line().GetIsReimb();
}
// What is stored is what ReimbForChoice makes of the choice for this line, so the getter may
// answer with another state than the one passed in.
HRESULT CTarget::SetIsReimbursable(ReimbType state, CBFunctor0 except) {
    return Put("GetIsReimbursable", except, GetIsReimbursable(), state,
               [&] { m_line->SetIsReimb(ReimbForChoice(*m_line, state)); });
}

void CTarget::SetIsReimManual(bool byHand) {
    if (m_line) m_line->SetIsReimManual(byHand);
}

const CSalesRep& CTarget::GetSalesRep() const {
    return Line().GetSalesRep();
}
HRESULT CTarget::SetSalesRep(const CSalesRep& value, CBFunctor0 except) {
    return Put("GetSalesRep", except, GetSalesRep(), value, [&] { m_line->SetSalesRep(value); });
}

// --- Landed cost ---

const BalType& CTarget::GetLandedCostExpenses() const {
    return Line().GetLandedCostExpenses();
}
HRESULT CTarget::SetLandedCostExpenses(const BalType& value, CBFunctor0 except) {
    return Put("GetLandedCostExpenses", except, GetLandedCostExpenses(), value,
               [&] { m_line->SetLandedCostExpenses(value); });
}
const BalType& CTarget::GetTargetOriginalCost() const {
    return Line().GetTargetOriginalCost();
}
HRESULT CTarget::SetTargetOriginalCost(const BalType& value, CBFunctor0 except) {
    return Put("GetTargetOriginalCost", except, GetTargetOriginalCost(), value,
               [&] { m_line->SetTargetOriginalCost(value); });
}
const BalType& CTarget::GetTargetOriginalAmount() const {
    return Line().GetTargetOriginalAmount();
}
HRESULT CTarget::SetTargetOriginalAmount(const BalType& value, CBFunctor0 except) {
    return Put("GetTargetOriginalAmount", except, GetTargetOriginalAmount(), value,
               [&] { m_line->SetTargetOriginalAmount(value); });
}

// --- Custom fields ---

namespace {

bool IsCustomField(int32_t i) {
    return i >= 0 && i < kCustomItemFields;
}

}  // namespace

const char* CTarget::GetCustFldDataAt(int32_t i) const {
    return Line().GetCustFieldDataAt(i);
}
const char* CTarget::GetCustFldDataOriginalAt(int32_t i) const {
    return Line().GetCustFieldDataOriginalAt(i);
}

// Lines without an item, tax lines computed by the transaction and the two kinds of document
// without cells for these fields pass unchecked. Otherwise the first required field that is empty
// gives the refusal.
HRESULT CTarget::ValidateRequiredCustFld() const {
    const bool hasNoCells = GetView() == TVIEW_ITEMADJ || GetView() == TVIEW_INVENTORYTRANSFER;
    if (GetItem().IsNotValid() || GetIsTransTax() || hasNoCells) return kOk;
    CustItemFieldDfnTag fields[kCustomItemFields];
    GetCustomItemFields(fields);
    for (const CustItemFieldDfnTag& field : fields) {
        if (field.isRequired && !*GetCustFldDataAt(field.id))
            return CustomFieldsDataType::ItemFieldEmpty(field.id);
    }
    return kOk;
}

// If a user types 2*3, both texts become 2*3. When the form then puts 6 there with its own mark
// set, just the shown text changes and the entry is kept.
HRESULT CTarget::SetCustFldDataAt(int32_t i, const char* text, CBFunctor0 except) {
    auto store = [&] {
        m_line->SetCustFieldDataAt(i, text);
        if (!m_isChangedByForm) m_line->SetCustFieldDataOriginalAt(i, text);
    };
    return PutCustomText(i, "GetCustFldDataAt", except, GetCustFldDataAt(i), text, store);
}
HRESULT CTarget::SetCustFldDataOriginalAt(int32_t i, const char* text, CBFunctor0 except) {
    auto store = [&] { m_line->SetCustFieldDataOriginalAt(i, text); };
    return PutCustomText(i, "GetCustFldDataOriginalAt", except, GetCustFldDataOriginalAt(i), text, store);
}

// What the form shows for a while by itself is no change of the transaction.
HRESULT CTarget::PutCustomText(int32_t i, const char* getter, CBFunctor0 except, const char* old,
                               const char* text, const std::function<void()>& store) {
    if (!IsCustomField(i)) return kErrBadArgument;
    // With the form's mark set, the text is stored without asking MayChange or calling Stored;
    // only the subscribers are told. A line that was let go takes the ordinary way through Put,
    // since the store step would follow a null pointer.
    if (!m_isChangedByForm || !m_line) return Put(getter, except, old, text ? text : "", store);
    store();
    Tell(getter, except);
    return kOk;
}

// Made anew for each call. It calls back into this object, so the line must be kept alive as long
// as the binder is in use.
FOIndexedBinder<char[31]>* CTarget::CustFldDataAtBinder(int32_t i) {
    return new FOIndexedBinder<char[31]>(
        i, {this, &CTarget::SetCustFldDataAt}, {this, &CTarget::GetCustFldDataAt},
        {this, &CTarget::AdviseCustFldData}, {this, &CTarget::UnadviseCustFldData});
}

// An empty element passes, which lets a setter clear its field.
HRESULT ValidateElement(const CAbstractEdListElement& element) {
    return element.IsNew() ? kErrElementNotSaved : kOk;
}
