/*
 * Tests functors, which bind a function or an object's member to be called later, and binders,
 * which reach a property of an owner through untyped pointers. The binder tests hand functors
 * through to the owner and then compare them there, so they rely on the equality tested before
 * them.
 */
#include "host/ground/base/functors.h"

#include <gtest/gtest.h>

#include <memory>

#include "host/ground/base/fobinder.h"
#include "host/ground/baseruntime/baltype.h"

namespace {

// Comes first among the bases of Derived, so that Base doesn't lie at the object's start. A call
// to a member of Base must shift the object pointer, or Own would not read its 5.
struct Aside {
    virtual ~Aside() = default;
    int padding = 7;
};
struct Base {
    virtual ~Base() = default;
    virtual int Kind() const { return 1; }
    int Own() const { return own; }
    int own = 5;
};
struct Derived : Aside, Base {
    int Kind() const override { return 2; }
};

// Not reset between tests, so the check for exactly 1 holds only while no earlier test has called
// CountCall. The binder tests just compare functors made from it.
int g_calls = 0;
void CountCall() {
    ++g_calls;
}

TEST(Functor, CallsTheMemberOnTheObject) {
    Derived object;
    EXPECT_EQ(CBFunctor0wRet<int>(&object, &Derived::Own)(), 5);  // of the second base
    // Bound through the base, yet the call is virtual and answers 2, not 1.
    EXPECT_EQ(CBFunctor0wRet<int>(static_cast<Base*>(&object), &Base::Kind)(), 2);

    CBFunctor0 plain(&CountCall), copy = plain;
    copy();
    EXPECT_EQ(g_calls, 1);
}

TEST(Functor, EmptyAndEqual) {
    Derived first, second;
    using Getter = CBFunctor0wRet<int>;
    EXPECT_FALSE(Getter());
    EXPECT_FALSE(CBFunctor0(static_cast<void (*)()>(nullptr)));
    EXPECT_TRUE(CBFunctor0(&CountCall));
    EXPECT_TRUE(Getter(&first, &Derived::Kind) == Getter(&first, &Derived::Kind));
    // Equality takes both parts: the same member on another object differs, and so does another
    // member on the same object.
    EXPECT_FALSE(Getter(&first, &Derived::Kind) == Getter(&second, &Derived::Kind));
    EXPECT_FALSE(Getter(&first, &Derived::Kind) == Getter(&first, &Derived::Own));
}

// An owner with one value of each way of passing.
struct Owner {
    BalType amount{0, 500};
    Util::TString memo = "rent";
    char number[21] = "1043";
    CBFunctor0 subscriber, excepted;

    const BalType& GetAmount() const { return amount; }
    // Keeps the functor it is given, so that a test can see whether the binder passed it on. It
    // doesn't validate: that is a separate call, also through the binder.
    HRESULT SetAmount(BalType value, CBFunctor0 except) {
        excepted = except;
        amount = value;
        return kOk;
    }
    HRESULT ValidateAmount(const BalType& value) { return value.IsNegative() ? kErrBadArgument : kOk; }
    Util::TString GetMemo() const { return memo; }
    const char* GetNumber() const { return number; }
    void Advise(CBFunctor0 changed) { subscriber = changed; }
    void Unadvise(CBFunctor0) { subscriber = CBFunctor0(); }
};

TEST(Binder, ReadsChecksWritesAndWatchesWithoutKnowingTheType) {
    Owner owner;
    std::unique_ptr<FOBinderVoidStar> binder(MakeBinder<BalType>(&owner, &Owner::GetAmount, &Owner::SetAmount,
                                                                 &Owner::ValidateAmount, &Owner::Advise,
                                                                 &Owner::Unadvise));
    EXPECT_EQ(binder->GetValueSize(), 9);

    // -1 in the second part makes the amount negative, which ValidateAmount refuses; 700 differs
    // from the owner's initial 500, so reading it back proves the write.
    const BalType refused(0, -1), taken(0, 700);
    EXPECT_EQ(binder->ValidateVoidStar(&refused), kErrBadArgument);
    EXPECT_EQ(binder->SetVoidStar(&taken, CBFunctor0(&CountCall)), kOk);
    EXPECT_TRUE(owner.excepted == CBFunctor0(&CountCall));
    // The value reaches the callback as an untyped pointer, which has to be cast to the type the
    // binder was made for.
    binder->GetVoidStar([&](const void* value) { EXPECT_EQ(*static_cast<const BalType*>(value), taken); });

    binder->Advise(CBFunctor0(&CountCall));
    EXPECT_TRUE(owner.subscriber);
    binder->Unadvise(CBFunctor0(&CountCall));
    EXPECT_FALSE(owner.subscriber);
}

TEST(Binder, WithOnlyAGetter) {
    Owner owner;
    std::unique_ptr<FOBinderVoidStar> memo(MakeBinder<Util::TString>(&owner, &Owner::GetMemo));
    // The getter answers a const char*, so the array type has to be named to give the binder its
    // size of 21.
    std::unique_ptr<FOBinderVoidStar> number(MakeBinder<char[21]>(&owner, &Owner::GetNumber));
    EXPECT_EQ(memo->GetValueSize(), 8);
    EXPECT_EQ(number->GetValueSize(), 21);
    memo->GetVoidStar(
        [](const void* value) { EXPECT_STREQ(*static_cast<const Util::TString*>(value), "rent"); });
    number->GetVoidStar([](const void* value) { EXPECT_STREQ(static_cast<const char*>(value), "1043"); });

    const Util::TString other("food");
    // Without a setter writing fails and the memo stays "rent". Without a validator every value
    // passes, and without Advise a subscription is dropped silently.
    EXPECT_EQ(memo->SetVoidStar(&other, CBFunctor0()), kErrFailure);
    EXPECT_EQ(memo->ValidateVoidStar(&other), kOk);
    memo->Advise(CBFunctor0(&CountCall));
    EXPECT_STREQ(owner.memo, "rent");
    EXPECT_FALSE(owner.subscriber);
}

}  // namespace
