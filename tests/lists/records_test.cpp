// Records of the lists: what belongs to an object and what to the company, order, names, refusals, messages.
#include "host/books/catalogmodel/name.h"
#include "host/books/settingsstore/dynamicprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/storekernel/companyfile.h"
#include "tests/lists/listtest.h"

using namespace KxEnumerations;
using testing::ElementsAre;

namespace {

struct Records : ListTest {
    // Walks one view of the list and returns the qualified names in its order. A single element of
    // the list's own class is filled anew by First and Next, so the name is copied out before each
    // step.
    std::vector<std::string> Names(EdListTag* list, int16_t view, int16_t hideMode = kLeaveHiddenOut) {
        std::vector<std::string> names;
        std::unique_ptr<CAbstractEdListElement> element(EdListInstantiateClass(list, 0));
        EdListViewIter records(list, view, hideMode);
        for (bool more = records.First(*element); more; more = records.Next(*element)) {
            names.push_back(element->GetQualifiedName().c_str());
        }
        return names;
    }
};

TEST_F(Records, ChangesBelongToOneObjectUntilTheyAreSaved) {
    CAccnt checking = MakeAccnt("Checking", kAccntBank);
    CAccnt copy = checking;
    checking.SetName("Main Checking");
    // Copied after the rename and still called "Checking": an unsaved change stays with the object
    // it was made on and does not travel with a copy.
    CAccnt later = checking;
    EXPECT_STREQ(checking.GetName(), "Main Checking");
    EXPECT_STREQ(later.GetName(), "Checking");
    EXPECT_STREQ(CAccnt(copy.GetRecNum()).GetName(), "Checking");

    ASSERT_TRUE(checking.Save());
    // Once saved, the new name reaches an object made from the number, and the older copy counts
    // as the same record.
    EXPECT_STREQ(CAccnt(copy.GetRecNum()).GetName(), "Main Checking");
    EXPECT_TRUE(copy == checking);
    Reopen();
    // Looked up in lower case after reopening, so the name was stored and the search ignores case.
    EXPECT_EQ(GetAccntListPtr()->FindByName("main checking"), copy.GetRecNum());
}

TEST_F(Records, AnEmptyRecordAnswersEmptyValuesAndANewOneGetsItsNumberWhenSaved) {
    CName nobody;
    EXPECT_STREQ(nobody.GetName(), "");
    EXPECT_FALSE(nobody.GetCurrency().IsValid());
    EXPECT_TRUE(nobody.GetParentRoot().IsNotValid());
    // A number that no record has gives an empty object.
    EXPECT_TRUE(CName(4711).IsNotValid());

    nobody.SetName("  Halden Bakery ");
    EXPECT_TRUE(nobody.IsNew());
    // Setting a name makes the object new but adds nothing to the list. Giving the change up then
    // turns it back into an empty one.
    EXPECT_EQ(GetNameListPtr()->GetFileCount(), 0);
    nobody.ClearNeedsToBeWritten();
    EXPECT_TRUE(nobody.IsNotValid());

    nobody.SetName("  Halden Bakery ");
    ASSERT_TRUE(nobody.Save());
    // The name given up before took no number, so the first record saved is number 1. The blanks
    // around its name are gone as well.
    EXPECT_EQ(nobody.GetRecNum(), 1);
    EXPECT_STREQ(nobody.GetName(), "Halden Bakery");
}

TEST_F(Records, TwoObjectsThatChangeDifferentFieldsLoseNothing) {
    CName first;
    first.SetName("Halden Bakery");
    ASSERT_TRUE(first.Save());
    // Copied before either change, so this object doesn't know the phone. Its save must write the
    // changed field alone, or the phone that first has stored would be overwritten with nothing.
    CName second = first;
    first.SetPhone("555-0137");
    second.SetEmail("office@halden.example");
    ASSERT_TRUE(first.Save());
    ASSERT_TRUE(second.Save());
    EXPECT_STREQ(second.GetPhone(), "555-0137");
}

TEST_F(Records, ParentsStandBeforeTheirChildrenAndTypesInTheirOrder) {
    CAccnt savings = MakeAccnt("Savings", kAccntBank);
    MakeAccnt("Card", kAccntCreditCard);
    CAccnt deep = MakeAccnt("Zinc", kAccntBank, savings);
    MakeAccnt("Alpha", kAccntBank, savings);
    MakeAccnt("Below", kAccntBank, deep);
    CAccnt old = MakeAccnt("Old Checking", kAccntBank);
    MakeAccnt("Checking", kAccntBank);
    // Hidden only after it was saved among the others, so it leaves an order it was already part
    // of.
    old.SetIsHidden(true);
    ASSERT_TRUE(old.Save());

    EdListTag* accounts = GetAccntListPtr();
    // Names sort within their parent, and a parent comes right before its children, though Zinc
    // was made before Alpha.
    EXPECT_THAT(Names(accounts, kAccntBank + 1),
                ElementsAre("Checking", "Savings", "Savings:Alpha", "Savings:Zinc", "Savings:Zinc:Below"));
    EXPECT_THAT(Names(accounts, kAccntBank + 1, kWithHidden), testing::Contains("Old Checking"));
    EXPECT_THAT(Names(accounts, kAccntsBankAndCard + 1), testing::Contains("Card"));
    // The count leaves the hidden account out, as the names above do.
    EXPECT_EQ(EdListGetTot(accounts, kAccntBank + 1), 5);
    EXPECT_EQ(deep.GetSubLevel(), 1);
    // Positions count from 1: Checking, Savings, Alpha, Zinc. Counting the hidden Old Checking
    // would give 5.
    EXPECT_EQ(deep.GetViewOffset(), 4);
    EXPECT_TRUE(deep.IsDescendant(savings));
    // An account is not its own descendant.
    EXPECT_FALSE(savings.IsDescendant(savings));

    // The whole path and the bare name both find the subaccount, with case and outer blanks
    // ignored. A path with the wrong parent finds nothing, even though a Zinc exists.
    EXPECT_EQ(accounts->FindByName(" savings:ZINC "), deep.GetRecNum());
    EXPECT_EQ(accounts->FindByName("zinc"), deep.GetRecNum());
    EXPECT_EQ(accounts->FindByName("Checking:Zinc"), 0);
}

TEST_F(Records, ABeginningStandsForTheWholeNameElseForTheFirstInTheList) {
    const CAccnt rent = MakeAccnt("Rent", kAccntIncome);
    MakeAccnt("Garage", kAccntIncome, rent);
    MakeAccnt("Rent & Power", kAccntIncome);
    MakeAccnt("Rental", kAccntBank);
    CAccnt island = MakeAccnt("Κως", kAccntExpense);
    const auto find = [](const char* text, const char* leftOut = "") {
        // The caller decides which records may be found; here a single qualified name is left out,
        // so that the next best match shows.
        const auto suits = [&](int32_t recNum) { return CAccnt(recNum).GetQualifiedName() != leftOut; };
        const int32_t found = GetAccntListPtr()->FindBeginningWith(text, suits);
        // With nothing found the record is empty, and so is its name.
        return std::string(CAccnt(found).GetQualifiedName().c_str());
    };
    // An exact name wins over list order, so "RENT" gives Rent although the bank account Rental
    // stands earlier. Without an exact match the order decides. The beginning is that of the
    // qualified name, so "garage" finds nothing, while "rent:" reaches Garage. A blank at the end
    // counts: "rent " can only be Rent & Power.
    for (const auto& [text, leftOut, found] : {
             std::tuple{"ren", "", "Rental"},  // banks come first
             {"ren", "Rental", "Rent"},
             {"RENT", "", "Rent"},
             {"rent", "Rent", "Rental"},
             {"rent:", "", "Rent:Garage"},
             {"rent ", "", "Rent & Power"},
             {"garage", "", ""},
             {"ΚΩΣ", "", "Κως"},
         }) {
        EXPECT_EQ(find(text, leftOut), found) << text;
    }
    // The search must follow a rename: the new beginning finds the account and the old one no
    // longer does.
    island.SetName("Renovation");
    ASSERT_TRUE(island.Save());
    EXPECT_EQ(find("reno"), "Renovation");
    EXPECT_EQ(find("κ"), "");
}

TEST_F(Records, WhatARefusedSaveHadChangedIsAsItWas) {
    const int32_t savings = MakeAccnt("Savings", kAccntBank).GetRecNum();
    const std::vector<std::string> before = Names(GetAccntListPtr(), 0);
    const auto change = [savings] {
        // Renamed twice, so that undoing has to reach back past the middle name to Savings. The
        // account, the preferences and the new record are changed together because each must be
        // undone.
        for (const char* name : {"Reserve", "Chest"}) {
            LockReturnInfoType info;
            CAccnt renamed(savings);
            ASSERT_TRUE(renamed.AcquireWriteLock(&info));
            renamed.SetName(name);
            ASSERT_TRUE(renamed.Save());
        }
        MakeAccnt("Travel", kAccntExpense);
        PrefGetPrefHandle()->SetUseClasses(true);
        GetPDynPrefs()->SetBillPaymentType(2);
    };
    {
        // Nothing stores this transaction, so the end of the block takes back all that change did.
        // Inside the block the changes can already be seen.
        WriteTransaction refused;
        change();
        EXPECT_EQ(GetAccntListPtr()->FindByName("Chest"), savings);
    }
    EXPECT_EQ(Names(GetAccntListPtr(), 0), before);
    EXPECT_EQ(GetAccntListPtr()->FindByName("Savings"), savings);
    // No name from the refused save may still be found, neither the last one nor the one in
    // between.
    for (const char* name : {"Reserve", "Chest", "Travel"})
        EXPECT_EQ(GetAccntListPtr()->FindByName(name), 0) << name;
    EXPECT_FALSE(PrefGetPrefHandle()->GetUseClasses());
    EXPECT_EQ(GetPDynPrefs()->GetBillPaymentType(), 0);

    // Now without a transaction around it. That it works also shows that the refused run left no
    // lock or name in the way.
    change();  // the same again is stored
    Reopen();
    EXPECT_EQ(GetAccntListPtr()->FindByName("Chest"), savings);
    EXPECT_NE(GetAccntListPtr()->FindByName("Travel"), 0);
    EXPECT_TRUE(PrefGetPrefHandle()->GetUseClasses());
    EXPECT_EQ(GetPDynPrefs()->GetBillPaymentType(), 2);
}

TEST_F(Records, WhatWouldSpoilTheListIsRefused) {
    CAccnt savings = MakeAccnt("Savings", kAccntBank), reserve = MakeAccnt("Reserve", kAccntBank, savings);
    CAccnt card = MakeAccnt("Card", kAccntCreditCard);
    // The account comes by value, so a refused change stays in this copy and the next case starts
    // from the record as stored.
    auto expect = [](HRESULT result, CAccnt account, auto change) {
        change(account);
        bool isSaved = account.Save();
        EXPECT_EQ(isSaved, SUCCEEDED(result));
        EXPECT_EQ(account.GetSaveResult(), result);
    };
    expect(kErrElementUnnamed, CAccnt(), [](CAccnt& a) { a.SetType(kAccntExpense); });
    expect(kErrElementNameTaken, CAccnt(), [](CAccnt& a) { a.SetName("SAVINGS"); });
    expect(kErrElementNameIllegal, CAccnt(), [](CAccnt& a) { a.SetName("Savings:Other"); });
    // Reserve still lies below Savings here, so this would close a circle. The case that moves
    // Reserve to the top has to come later.
    expect(kErrElementParentIllegal, savings, [&](CAccnt& a) { a.SetParentRecNum(reserve.GetRecNum()); });
    expect(kErrElementParentIllegal, savings, [&](CAccnt& a) { a.SetParentRecNum(savings.GetRecNum()); });
    // A credit card account can't lie below a bank account.
    expect(kErrElementParentIllegal, card, [&](CAccnt& a) { a.SetParentRecNum(savings.GetRecNum()); });
    expect(kErrElementFixed, savings, [](CAccnt& a) { a.SetType(kAccntExpense); });
    expect(kOk, reserve, [](CAccnt& a) { a.SetParentRecNum(0); });
    expect(kOk, CAccnt(), [&](CAccnt& a) {
        a.SetName("Card");  // another parent, so another name
        a.SetParentRecNum(savings.GetRecNum());
    });
}

TEST_F(Records, OnlyWhatNothingUsesIsDeletedAndItsNumberIsNotGivenAgain) {
    CAccnt savings = MakeAccnt("Savings", kAccntBank), reserve = MakeAccnt("Reserve", kAccntBank, savings);
    EXPECT_FALSE(savings.Delete());
    // Savings has a subaccount, and that alone counts as being used.
    EXPECT_EQ(savings.GetSaveResult(), kErrElementUsed);
    EXPECT_FALSE(CAccnt(kSpecialUndepositedFunds, kOnlyLook, 0, kFeatureOrdinary).Delete());

    Heard heard;
    CAccnt copy = reserve;
    ASSERT_TRUE(reserve.Delete());
    EXPECT_THAT(heard.messages, ElementsAre("deleted Reserve 1>1 below Savings"));
    // The copy learns of the deletion but keeps its name readable, while a new object made from
    // the number is empty.
    EXPECT_TRUE(copy.GetDeleted());
    EXPECT_STREQ(copy.GetName(), "Reserve");
    EXPECT_TRUE(CAccnt(copy.GetRecNum()).IsNotValid());
    // The same name comes back under a higher number, so whatever still holds the old number can't
    // end up at the new account.
    EXPECT_GT(MakeAccnt("Reserve", kAccntBank, savings).GetRecNum(), copy.GetRecNum());
}

TEST_F(Records, EveryWindowHearsOfASaveAtOnce) {
    Heard heard;
    CAccnt savings = MakeAccnt("Savings", kAccntBank);
    // An old view of -1 stands for a record that wasn't in the list before.
    EXPECT_THAT(heard.messages, ElementsAre("changed Savings -1>1"));

    heard.messages.clear();
    // This field changes without the list looking different, so the message is silent. The change
    // of type moves the account from view 1 to view 3 and is told openly.
    savings.SetLastHandDoc("1042");
    ASSERT_TRUE(savings.Save());
    savings.SetType(kAccntOtherCurrentAsset);
    ASSERT_TRUE(savings.Save());
    ASSERT_TRUE(savings.Save());  // nothing to save, nothing to tell
    EXPECT_THAT(heard.messages, ElementsAre("silent Savings 1>1", "changed Savings 1>3"));
}

TEST_F(Records, AGroupOfChangesIsToldWhenItIsStoredAndNeverWhenItIsNot) {
    Heard heard;
    // From here to EdListEndChanges messages are held back. They then come in the order of the
    // saves, so a parent is told before its child.
    EdListBeginChanges(GetAccntListPtr());
    CAccnt savings = MakeAccnt("Savings", kAccntBank);
    MakeAccnt("Reserve", kAccntBank, savings);
    EXPECT_TRUE(heard.messages.empty());
    EdListEndChanges(GetAccntListPtr());
    EXPECT_THAT(heard.messages, ElementsAre("changed Savings -1>1", "changed Reserve -1>1 below Savings"));

    heard.messages.clear();
    {
        // The account can be found until the block ends without storing it. Afterwards the name is
        // gone and no window has heard of it.
        WriteTransaction givenUp;
        MakeAccnt("Never", kAccntBank);
        EXPECT_NE(GetAccntListPtr()->FindByName("Never"), 0);
    }
    EXPECT_TRUE(heard.messages.empty());
    EXPECT_EQ(GetAccntListPtr()->FindByName("Never"), 0);
    EXPECT_STREQ(CAccnt(savings.GetRecNum()).GetName(), "Savings");
}

}  // namespace
