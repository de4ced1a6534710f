#pragma once
// A call of one member on one object, or of one plain function, as a small value that can be copied, kept,
// compared and called without knowing the object's class. It owns nothing: the object must outlive every
// copy. An empty functor converts to false; test it before an optional callback.
//
//   transfer->AdviseFromAccount(CBFunctor0(this, &CTransferForm::OnSourceAccountChanged));

#include <cstring>
#include <functional>
#include <type_traits>

class CBFunctorBase {
  public:
    explicit operator bool() const { return m_callee != nullptr || m_thunk != nullptr; }
    friend bool operator==(const CBFunctorBase& a, const CBFunctorBase& b) {
        return a.m_callee == b.m_callee && a.m_thunk == b.m_thunk &&
               std::memcmp(a.m_callable, b.m_callable, sizeof a.m_callable) == 0;
    }

  protected:
    // Room for the address of a function or of a member with its adjustment.
    alignas(void*) unsigned char m_callable[2 * sizeof(void*)] = {};
    void* m_callee = nullptr;
    void (*m_thunk)() = nullptr;
};

template <class Result, class... Parameters>
class CBFunctor : public CBFunctorBase {
  public:
    CBFunctor() = default;

    template <class Callee, class Member>
    requires std::is_member_function_pointer_v<Member> CBFunctor(Callee* callee, Member member) {
        static_assert(sizeof member <= sizeof m_callable);
        static_assert(!std::is_reference_v<Result> ||
                          std::is_reference_v<std::invoke_result_t<Member, Callee*, Parameters...>>,
                      "the member answers a value: a reference to it would not outlive the call");
        std::memcpy(m_callable, &member, sizeof member);
        m_callee = const_cast<std::remove_const_t<Callee>*>(callee);
        SetThunk(&CallMember<Callee, Member>);
    }

    CBFunctor(Result (*function)(Parameters...)) {
        if (!function) return;
        std::memcpy(m_callable, &function, sizeof function);
        SetThunk(&CallFunction);
    }

    Result operator()(Parameters... parameters) const {
        return reinterpret_cast<Thunk>(m_thunk)(*this, parameters...);
    }

  private:
    using Thunk = Result (*)(const CBFunctor&, Parameters...);
    void SetThunk(Thunk thunk) { m_thunk = reinterpret_cast<void (*)()>(thunk); }

    template <class Callee, class Member>
    static Result CallMember(const CBFunctor& functor, Parameters... parameters) {
        Member member;
        std::memcpy(&member, functor.m_callable, sizeof member);
        return static_cast<Result>(
            std::invoke(member, static_cast<Callee*>(functor.m_callee), parameters...));
    }

    static Result CallFunction(const CBFunctor& functor, Parameters... parameters) {
        Result (*function)(Parameters...);
        std::memcpy(&function, functor.m_callable, sizeof function);
        return function(parameters...);
    }
};

using CBFunctor0 = CBFunctor<void>;
template <class P1>
using CBFunctor1 = CBFunctor<void, P1>;
template <class P1, class P2>
using CBFunctor2 = CBFunctor<void, P1, P2>;
template <class R>
using CBFunctor0wRet = CBFunctor<R>;
template <class P1, class R>
using CBFunctor1wRet = CBFunctor<R, P1>;
template <class P1, class P2, class R>
using CBFunctor2wRet = CBFunctor<R, P1, P2>;
template <class P1, class P2, class P3, class P4, class R>
using CBFunctor4wRet = CBFunctor<R, P1, P2, P3, P4>;
