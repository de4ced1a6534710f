#pragma once
// Properties of transactions, lines and their helpers: what a window binds a field to. A property is one row
// in the header of its class, which spells out every operation, so that a search for any of them ends there:
//
//   PROPERTY(CAccnt, GetAccount, SetAccount, AdviseAccount, UnadviseAccount, AccountBinder);
//
//   GetAccount       const CAccnt& GetAccount() const
//   SetAccount       HRESULT SetAccount(const CAccnt&, CBFunctor0 except = CBFunctor0())
//   Advise, Unadvise void AdviseAccount(CBFunctor0); called after every change, unless it is `except`
//   AccountBinder    a new binder over these four; the caller owns it. Compiled only where it is called
//
// CHECKED_PROPERTY has a validator too, which answers what the setter would refuse. COMPUTED_PROPERTY is one
// whose getter answers a value. SHOWN_PROPERTY is computed and has no setter. What remains to be written are
// getter, setter and validator.

#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include "host/books/commonkit/advisorsite.h"
#include "host/ground/base/fobinder.h"
#include "host/ground/base/functors.h"
#include "host/ground/baseruntime/baltype.h"

// How a property's value travels: numbers by value, texts of fixed size as their address, all else by
// reference.
template <class T>
using PropertyValue = std::conditional_t<std::is_scalar_v<T>, T, typename FOBinderPassing<T>::Type>;

#define PROPERTY(Type, Getter, Setter, Advise, Unadvise, Binder)                         \
    virtual PropertyValue<Type> Getter() const;                                          \
    virtual HRESULT Setter(PropertyValue<Type> value, CBFunctor0 except = CBFunctor0()); \
    WATCHED_AND_BOUND(Type, Getter, &Self::Setter, nullptr, Advise, Unadvise, Binder)

#define CHECKED_PROPERTY(Type, Getter, Setter, Validator, Advise, Unadvise, Binder)      \
    virtual PropertyValue<Type> Getter() const;                                          \
    virtual HRESULT Setter(PropertyValue<Type> value, CBFunctor0 except = CBFunctor0()); \
    virtual HRESULT Validator(PropertyValue<Type> value) const;                          \
    WATCHED_AND_BOUND(Type, Getter, &Self::Setter, &Self::Validator, Advise, Unadvise, Binder)

// Worked out from other values each time, and set through them.
#define COMPUTED_PROPERTY(Type, Getter, Setter, Validator, Advise, Unadvise, Binder)     \
    virtual Type Getter() const;                                                         \
    virtual HRESULT Setter(PropertyValue<Type> value, CBFunctor0 except = CBFunctor0()); \
    virtual HRESULT Validator(PropertyValue<Type> value) const;                          \
    WATCHED_AND_BOUND(Type, Getter, &Self::Setter, &Self::Validator, Advise, Unadvise, Binder)

#define SHOWN_PROPERTY(Type, Getter, Advise, Unadvise, Binder) \
    virtual Type Getter() const;                               \
    WATCHED_AND_BOUND(Type, Getter, nullptr, nullptr, Advise, Unadvise, Binder)

#define WATCHED_AND_BOUND(Type, Getter, setter, validator, Advise, Unadvise, Binder)                     \
    void Advise(CBFunctor0 changed) {                                                                    \
        Subscribe(#Getter, changed);                                                                     \
    }                                                                                                    \
    void Unadvise(CBFunctor0 changed) {                                                                  \
        Unsubscribe(#Getter, changed);                                                                   \
    }                                                                                                    \
    template <class Late = Type>                                                                         \
    FOBinderVoidStar* Binder() {                                                                         \
        using Self = std::remove_reference_t<decltype(*this)>;                                           \
        return MakeBinder<Late>(this, &Self::Getter, setter, validator, &Self::Advise, &Self::Unadvise); \
    }                                                                                                    \
    static_assert(true)

// The same value to the last detail: an empty amount is not zero, "Rent" is not "rent".
template <class T>
bool IsSameValue(const T& a, const T& b) {
    return a == b;
}
inline bool IsSameValue(const BalType& a, const BalType& b) {
    return ((a.GetMbits() ^ b.GetMbits()) & (kBalEmpty | kBalPercent)) == 0 && a.Figure() == b.Figure();
}
inline bool IsSameValue(const Util::TString& a, const Util::TString& b) {
    return a.Compare(b, Util::kExactCase) == Util::kEqual;
}
inline bool IsSameValue(const char* a, const char* b) {
    return std::string_view(a) == b;
}

// What has properties: the road that every setter takes, and the subscribers by the getter's name. Most
// properties never have any.
class PropertyOwner {
  public:
    virtual ~PropertyOwner() = default;

  protected:
    // Nothing to do, refused, or stored and told to all but `except`.
    template <class T, class Store>
    HRESULT Put(const char* getter, CBFunctor0 except, const T& old, const T& value, Store store,
                HRESULT valid = kOk) {
        if (IsSameValue(old, value)) {
            Confirmed(getter);
            return kOk;
        }
        HRESULT may = MayPut(getter);
        if (may != kOk) return may == kAcceptedWithoutEffect ? kOk : may;
        if (FAILED(valid)) return valid;
        store();
        Stored(getter);
        Tell(getter, except);
        return kOk;
    }
    static constexpr HRESULT kAcceptedWithoutEffect = 1;
    virtual HRESULT MayChange() const { return kOk; }
    virtual HRESULT MayPut(std::string_view /*getter*/) const { return MayChange(); }  // this property
    virtual void Stored(const char* /*getter*/) {}          // computes what follows from it
    virtual void Confirmed(std::string_view /*getter*/) {}  // it was there already, and now it was chosen

    void Tell(const char* getter, CBFunctor0 except = CBFunctor0());
    void Subscribe(const char* getter, CBFunctor0 changed);
    void Unsubscribe(const char* getter, CBFunctor0 changed);

  private:
    CSimpleAdvisorSite* Find(std::string_view getter);
    std::vector<std::pair<std::string_view, std::unique_ptr<CSimpleAdvisorSite>>> m_subscribers;
};
