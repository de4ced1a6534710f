#pragma once
// A binder ties one field, one table cell or one footer total to a property of some object. The form engine
// reads, checks, writes and watches the value through it and knows neither the value's type nor its owner.
// The five callbacks are the owner's; the owner must outlive the binder.
//
//   MakeBinder<BalType>(this, &CTarget::GetAmount, &CTarget::SetAmount, …)
//
// Only the getter has to be there: without a setter the value is read-only, without a validator any will do.

#include <cstdint>
#include <type_traits>

#include "host/ground/base/functors.h"
#include "host/ground/base/system.h"
#include "host/ground/baseruntime/ops.h"

class BalType;
class CAbstractEdListElement;
class DateType32;
struct TimeType;
namespace Util {
class TString;
}

// What the form engine knows of a value, from the compiler.
enum class BoundType : uint8_t {
    kNone,
    kCharacters,  // char[]
    kString,
    kWhole,  // a number, a choice or a flag, of its size
    kFloat,
    kAmount,
    kDate,
    kHours,
    kRecord,
    kOther
};
template <class T>
constexpr BoundType BoundTypeOf() {
    if (std::is_same_v<T, Util::TString>) return BoundType::kString;
    if (std::is_same_v<T, BalType>) return BoundType::kAmount;
    if (std::is_same_v<T, DateType32>) return BoundType::kDate;
    if (std::is_same_v<T, TimeType>) return BoundType::kHours;
    if (std::is_same_v<std::remove_extent_t<T>, char> && std::is_array_v<T>) return BoundType::kCharacters;
    if (std::is_integral_v<T> || std::is_enum_v<T>) return BoundType::kWhole;
    if (std::is_floating_point_v<T>) return BoundType::kFloat;
    return std::is_base_of_v<CAbstractEdListElement, T> ? BoundType::kRecord : BoundType::kOther;
}

// The face that the form engine sees.
class FOBinderVoidStar {
  public:
    virtual ~FOBinderVoidStar() = default;
    // Hands over the address of the value, which lives only as long as the call.
    virtual void GetVoidStar(const std::function<void(const void*)>& use) const = 0;
    virtual int32_t GetValueSize() const = 0;
    virtual BoundType GetValueType() const = 0;
    virtual void Advise(CBFunctor0 changed) = 0;
    virtual void Unadvise(CBFunctor0 changed) = 0;

    // The same as the typed Set and Validate; `value` points to a value of the binder's type.
    virtual HRESULT SetVoidStar(const void* value, CBFunctor0 except) = 0;
    virtual HRESULT ValidateVoidStar(const void* value) = 0;
    virtual bool IsReadOnly() const = 0;
};

// How a value is passed: texts of fixed size as the address of their first character, all else by reference.
template <class T>
struct FOBinderPassing {
    using Type = const T&;
    static const void* AddressOf(const T& value) { return &value; }
    static const T& FromAddress(const void* value) { return *static_cast<const T*>(value); }
};
template <size_t N>
struct FOBinderPassing<char[N]> {
    using Type = const char*;
    static const void* AddressOf(const char* value) { return value; }
    static const char* FromAddress(const void* value) { return static_cast<const char*>(value); }
};

template <class T, class GetT = typename FOBinderPassing<T>::Type,
          class SetT = typename FOBinderPassing<T>::Type>
class FOBinder : public FOBinderVoidStar {
  public:
    using Setter = CBFunctor2wRet<SetT, CBFunctor0, HRESULT>;
    using Getter = CBFunctor0wRet<GetT>;
    using Validator = CBFunctor1wRet<SetT, HRESULT>;
    using Subscriber = CBFunctor1<CBFunctor0>;

    FOBinder(Setter set, Getter get, Validator validate, Subscriber advise, Subscriber unadvise)
        : m_set(set), m_get(get), m_validate(validate), m_advise(advise), m_unadvise(unadvise) {
        Check(bool(m_get), "bool (get)");
        Check(bool(m_advise) == bool(m_unadvise), "bool (m_advise) == bool (m_unadvise)");
    }

    HRESULT Set(SetT value, CBFunctor0 except) { return m_set ? m_set(value, except) : kErrFailure; }
    GetT Get() const { return m_get(); }
    HRESULT Validate(SetT value) { return m_validate ? m_validate(value) : kOk; }
    void Advise(CBFunctor0 changed) override {
        if (m_advise) m_advise(changed);
    }
    void Unadvise(CBFunctor0 changed) override {
        if (m_unadvise) m_unadvise(changed);
    }

    void GetVoidStar(const std::function<void(const void*)>& use) const override {
        if (!m_get) return;
        GetT value = m_get();
        use(FOBinderPassing<T>::AddressOf(value));
    }
    int32_t GetValueSize() const override { return int32_t(sizeof(T)); }
    BoundType GetValueType() const override { return BoundTypeOf<T>(); }
    HRESULT SetVoidStar(const void* value, CBFunctor0 except) override {
        return Set(FOBinderPassing<T>::FromAddress(value), except);
    }
    HRESULT ValidateVoidStar(const void* value) override {
        return Validate(FOBinderPassing<T>::FromAddress(value));
    }
    bool IsReadOnly() const override { return !m_set; }

  private:
    // Reported, and the binder is made all the same.
    static void Check(bool condition, const char* text) {
        Util::GetOps()->Verify(condition, text, "fobinder", __LINE__, __func__, __PRETTY_FUNCTION__);
    }

    Setter m_set;
    Getter m_get;
    Validator m_validate;
    Subscriber m_advise, m_unadvise;
};

// One of several values of the same kind, by its index.
template <class T>
class FOIndexedBinder : public FOBinder<T> {
  public:
    using Value = typename FOBinderPassing<T>::Type;
    using IndexedSetter = CBFunctor<HRESULT, int32_t, Value, CBFunctor0>;
    using IndexedGetter = CBFunctor<Value, int32_t>;
    using Subscriber = typename FOBinder<T>::Subscriber;

    FOIndexedBinder(int32_t index, IndexedSetter set, IndexedGetter get, Subscriber advise,
                    Subscriber unadvise)
        : FOBinder<T>({this, &FOIndexedBinder::SetThis}, {this, &FOIndexedBinder::GetThis}, {}, advise,
                      unadvise),
          m_index(index),
          m_set(set),
          m_get(get) {}

  private:
    HRESULT SetThis(Value value, CBFunctor0 except) { return m_set(m_index, value, except); }
    Value GetThis() const { return m_get(m_index); }

    int32_t m_index;
    IndexedSetter m_set;
    IndexedGetter m_get;
};

// A binder over the members of one owner; nullptr leaves a callback out.
template <class T, class Owner, class Get, class Set = std::nullptr_t, class Validate = std::nullptr_t,
          class Advise = std::nullptr_t, class Unadvise = std::nullptr_t>
auto* MakeBinder(Owner* owner, Get get, Set set = nullptr, Validate validate = nullptr,
                 Advise advise = nullptr, Unadvise unadvise = nullptr) {
    using Answer = std::invoke_result_t<Get, Owner*>;
    using GetT = std::conditional_t<std::is_same_v<Answer, T>, T, typename FOBinderPassing<T>::Type>;
    using Binder = FOBinder<T, GetT>;
    auto functor = [owner](auto empty, auto member) {
        if constexpr (std::is_same_v<decltype(member), std::nullptr_t>) {
            return empty;
        } else {
            return decltype(empty)(owner, member);
        }
    };
    return new Binder(functor(typename Binder::Setter(), set), functor(typename Binder::Getter(), get),
                      functor(typename Binder::Validator(), validate),
                      functor(typename Binder::Subscriber(), advise),
                      functor(typename Binder::Subscriber(), unadvise));
}
