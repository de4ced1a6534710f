/*
 * Gives access to one line of the edit record through a pointer that can be cut. Setters hand Put
 * the getter's name, the old and new value, the step that writes the line and the result of a
 * check. After LetGo the getters read a shared blank line and MayChange refuses.
 */
#include "host/postingmodel/target.h"

#include "host/postingmodel/transaction.h"

CTarget::CTarget(CTransaction* owner, TargType* line, TargType*) : m_transaction(owner), m_line(line) {}

void CTarget::Release() {
    if (--m_references == 0) delete this;
}

void CTarget::LetGo() {
    if (m_line) m_line->SetTarget(nullptr);
    m_line = nullptr;
    // Must come last: if nobody else holds the object, this deletes it.
    Release();  // the transaction's own reference
}

const TargType& CTarget::Line() const {
    static const TargType blank;
    return m_line ? *m_line : blank;
}

HRESULT CTarget::MayChange() const {
    // Asked before the line, so that a dummy without owner accepts values instead of refusing
    // them.
    if (!m_transaction) return kAcceptedWithoutEffect;
    return m_line ? m_transaction->MayChange() : kErrNotEditable;
}

void CTarget::Stored(const char*) {
    // Needs both owner and line, the two things that MayChange asks for.
    m_transaction->LineStored(*m_line);
}

const CAccnt& CTarget::GetAccnt() const {
    return Line().GetAccnt();
}
HRESULT CTarget::ValidateAccnt(const CAccnt& account) const {
    return ValidateElement(account);
}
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
    // Converted once, so that the value compared, checked and stored is the same.
    const BalType amount = Qnty2Bal(value);
    return Put(
        "GetAmount", except, GetAmount(), amount, [&] { m_line->SetAllAmounts(amount); },
        ValidateAmount(amount));
}

const CClass& CTarget::GetClass() const {
    return Line().GetClass();
}
HRESULT CTarget::SetClass(const CClass& value, CBFunctor0 except) {
    return Put(
        "GetClass", except, GetClass(), value, [&] { m_line->SetClass(value); }, ValidateElement(value));
}

HRESULT ValidateElement(const CAbstractEdListElement& element) {
    return element.IsNew() ? kErrElementNotSaved : kOk;
}
