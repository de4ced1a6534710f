// What the header of a transaction has from its name and its date, and what somebody has chosen in its place.
// Each kind says it once, in TakeUpName and TakeUpDate. Both call the ordinary setters, which leave alone
// what was chosen.

#include "host/books/catalogmodel/assignedclasses.h"
#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/postingkernel/links.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/recordelements/edlistnotify.h"
#include "host/documents/postingmodel/accountcurrency.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/orderlines.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/documents/postingmodel/target.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/postingmodel/transactionwork.h"

Choices& CTransaction::GetChoices() const {
    return m_work->choices;
}

// What a void is known by in the files may be corrected: that frees nothing, and nothing follows from it.
static bool IsOpenInVoid(std::string_view getter) {
    return getter == "GetMemo" || getter == "GetDate" || getter == "GetDocNum" || getter == "GetRefDoc";
}

HRESULT CTransaction::MayPut(std::string_view getter) const {
    if (!GetChoices().MayPut(getter)) return kAcceptedWithoutEffect;
    return IsOpenInVoid(getter) ? m_work->IsOpen() : MayChange();
}

// The forms preset much of a new transaction by themselves: only what a user would miss counts as a change
// there.
bool CTransaction::IsContent(const char* getter) const {
    std::string_view name = getter;
    return name == "GetName" || name == "GetAmount" || name == "GetMemo";
}

// A line that its vendor brought along is there before anybody has chosen the class above.
static void GiveClassToLines(CTransaction& txn) {
    const auto give = [&](CTarget& line) {
        const bool isEntered = line.GetAccnt().IsValid() || line.GetItem().IsValid();
        if (isEntered && line.GetClass().IsNotValid()) line.SetClass(txn.GetClass());
    };
    for (int32_t row = 0; auto* line = txn.GetAccntOnlyTarget(row); ++row) give(*line);
    for (int32_t row = 0; CTarget* line = txn.GetTargetAt(row); ++row) give(*line);
}

void CTransaction::Stored(const char* getter) {
    const std::string_view stored = getter;
    const bool isChosen = GetChoices().HasPut(stored);
    if (isChosen && (GetRecNum() || m_work->isProposed || IsContent(getter))) m_isModified = true;
    if (isChosen && stored == "GetTerms") GetChoices().Remove("GetDueDate");
    if (stored == "GetDate" && GetDueDate() < GetDate()) GetChoices().Remove("GetDueDate");  // it has passed
    if (stored == "GetCurrency" && !TakesCurrency(GetAccount(), m_currencyHelper->GetCurrency()))
        GetChoices().Remove("GetAccount");
    if (stored == "GetTxnSalesTaxItem") GetMaster()->SetIsTaxChosen(GetChoices().Has(stored));
    if (stored == "GetClass" && GetClass().IsValid()) GiveClassToLines(*this);
    if (stored == "GetName") m_work->Propose(&CTransaction::TakeUpName);
    if (stored == "GetDate" || stored == "GetTerms") m_work->Propose(&CTransaction::TakeUpDate);
}

void CTransaction::Confirmed(std::string_view getter) {
    const bool isChosen = GetChoices().HasPut(getter);
    if (isChosen && getter == "GetTxnSalesTaxItem" && !GetRecNum()) GetMaster()->SetIsTaxChosen(true);
}

void CTransaction::Work::Propose(void (CTransaction::*takeUp)()) {
    const Choices::Putting proposals(choices, Choices::kProposals);
    (txn.*takeUp)();
}

void CTransaction::Work::FindChoices(void (CTransaction::*takeUp)()) {
    const Choices::Putting compared(choices, Choices::kCompared);
    (txn.*takeUp)();
}

// Nobody says what of a record was chosen when it was filled. One that isn't recorded yet, but made from
// another, has a date of its own, from which its days are to count. What its terms said before they were
// corrected was nobody's choice either.
void CTransaction::Work::BeginHeader() {
    choices.Clear();
    if (txn.GetRecNum() || txn.GetName().IsValid()) FindChoices(&CTransaction::TakeUpName);
    if (txn.GetRecNum()) FindChoices(&CTransaction::TakeUpDate);
    if (!txn.GetRecNum() || txn.GetTerms().WasDueDate(txn.GetDate(), txn.GetDueDate()))
        choices.Remove("GetDueDate");
}

// What the copied one left empty is as its name has it by now. The rest was agreed on, as its prices were.
void CTransaction::Work::CompleteCopiedHeader() {
    if (txn.GetName().IsNotValid()) return BeginHeader();
    choices.Clear();
    FindChoices(&CTransaction::TakeUpName);
    FindChoices(&CTransaction::TakeUpDate);
    choices.Add("GetPrices");
    const bool isDayChosen = choices.Has("GetDueDate");  // instead of terms
    if (txn.GetTerms().IsNotValid() && !isDayChosen) choices.Remove("GetTerms");
    if (txn.GetAddress().IsEmpty()) choices.Remove("GetAddress");
    if (txn.GetShipTo().IsEmpty()) choices.Remove("GetShipTo");
    if (txn.GetSalesRep().IsNotValid()) choices.Remove("GetSalesRep");
    if (txn.GetClass().IsNotValid()) choices.Remove("GetClass");
    Propose(&CTransaction::TakeUpName);
    BeginHeader();
}

// The record of the name, of the customer of a job, or of the terms.
bool CTransaction::Work::Follows(const CAbstractEdListElement& element) const {
    for (CName name = txn.GetName(); name.IsValid(); name = name.GetParent()) {
        if (element == name) return true;
    }
    return element == txn.GetTerms();
}

// Lines have their class from the header, which had that until now.
static void FollowClass(CTransaction& txn, const CClass& before) {
    for (int32_t row = 0; CTarget* line = txn.GetTargetAt(row); ++row) {
        if (line->GetClass() == before) line->SetClass(txn.GetClass());
    }
}

// As what is recorded, and an order that is being invoiced.
bool CTransaction::Work::IsAgreedOn() const {
    return txn.GetRecNum() || FindLinkedTransaction(*edit->t, kLinkOrderInvoice);
}

bool CTransaction::Work::FollowElement(const CNotifyDataEdListElementForUI& data) {
    if (!data.element || !Follows(*data.element) || IsAgreedOn()) return false;
    const CClass classBefore = txn.GetClass();
    const Choices::Putting proposals(choices, Choices::kProposals);
    data.currencyChanged ? txn.Stored("GetName") : txn.TakeUpName();  // accounts and rows depend on it
    txn.TakeUpDate();
    FollowClass(txn, classBefore);
    return true;
}

// What was paid, or agreed on, keeps its rate.
bool CTransaction::HasRateOfDay() const {
    return !GetRecNum() || IsNoPost();
}

void CTransaction::TakeUpDate() {
    if (HasRateOfDay()) m_currencyHelper->TakeUpRate();
}

void CTransaction::TakeUpDueDate() {
    SetDueDate(GetTerms().CalculateDueDate(GetDate()));
}

// --- Another name ---

// Another customer brings all that he has, and leaves the days, the rate and the accounts. A job brings its
// own addresses, and leaves what else was chosen.
void CTransaction::Work::LeaveName(const CName& next) {
    const CName before = txn.GetName();
    if (IsAgreedOn()) FindChoices(&CTransaction::TakeUpName);  // his record may say something else
    formerNames.Keep(txn, choices);
    if (before.IsNotValid()) return;
    if (before.GetParentRoot() == next.GetParentRoot()) {
        if (*next.GetAddr(0)) choices.Remove("GetAddress");
        if (*next.GetShipAddr(0)) choices.Remove("GetShipTo");
        return;
    }
    const Choices made = choices;
    choices.Clear();
    FindChoices(&CTransaction::TakeUpDate);
    choices.Remove("GetDueDate");  // by his terms
    for (const char* stays : {"GetExchangeRate", "GetShipDate", "GetAccount", "GetDepositAccount"}) {
        if (made.Has(stays)) choices.Add(stays);
    }
    if (made.Has("GetClass") && ClassOf(next).IsNotValid()) choices.Add("GetClass");
}

HRESULT CTransaction::SetName(const CName& name, CBFunctor0 except) {
    const CName before = GetName();
    const CClass classBefore = GetClass();
    const bool isProposedClass = (classBefore.IsValid() || !GetRecNum()) && !GetChoices().Has("GetClass");
    const auto store = [&] {
        m_work->LeaveName(name);
        Source().SetName(name);
    };
    const HRESULT result = Put("GetName", except, before, name, store, ValidateName(name));
    if (before == GetName()) return result;
    if (m_work->formerNames.BringBack(*this) || isProposedClass) FollowClass(*this, classBefore);
    return result;
}
