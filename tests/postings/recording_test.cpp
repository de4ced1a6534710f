// Storing transactions: all or nothing, with balances that always agree, and told in order.
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/storekernel/changelog.h"
#include "tests/support/plaintransfer.h"

using testing::ElementsAre;

namespace {

struct Recording : BooksTest {
    TransTag trans;

    std::unique_ptr<TransTag> Stored(uint32_t recNum) {
        TransTag* read = nullptr;
        EXPECT_TRUE(TransTag::ReadTrans(recNum, &read));
        return std::unique_ptr<TransTag>(read);
    }
};

TEST_F(Recording, WhatWasStoredReadsBackTheSame) {
    Fill(trans, checking, savings, "1,234.56");
    trans.GetMaster()->SetAddr(0, "Ann Lee");
    trans.GetMaster()->SetAddr(4, "Utah");
    trans.GetMaster()->SetExchangeRate(0.7318f);
    trans.GetTarget(0)->SetDocument("T-7");
    trans.GetTarget(1)->SetStrMemo("Für die Steuer");
    trans.GetTarget(1)->SetQuantity(String2Qnty("2.125"));
    ASSERT_TRUE(trans.Record(nullptr));

    auto stored = Stored(trans.GetMaster()->GetRecNum());
    ASSERT_EQ(stored->GetNumTargets(), 1);
    EXPECT_EQ(*stored->GetMaster(), *trans.GetMaster());
    for (int32_t n : {0, 1}) EXPECT_EQ(*stored->GetTarget(n), *trans.GetTarget(n));
    EXPECT_STREQ(stored->GetMaster()->GetAddr(4), "Utah");
    EXPECT_EQ(stored->GetMaster()->GetExchangeRate(), 0.7318f);
}

TEST_F(Recording, BalancesFollowEveryChange) {
    Fill(trans, checking, savings, "100.00");
    ASSERT_TRUE(trans.Record(nullptr));
    EXPECT_EQ(Balances(), "Checking -100.00, Savings 100.00");

    Fill(trans, checking, card, "70.00");  // another account, another amount
    TransTag* lines = &trans;
    SetTotTargets(&lines, 2);
    trans.GetTarget(0)->SetAllAmounts(-Money("90.00"));
    trans.GetTarget(2)->SetAccnt(savings);
    trans.GetTarget(2)->SetAllAmounts(Money("20.00"));
    ASSERT_TRUE(trans.Record(nullptr));
    EXPECT_EQ(Balances(), "Checking -90.00, Savings 20.00, Card 70.00");

    ASSERT_TRUE(trans.DeleteTargs(1, 1));
    trans.GetTarget(0)->SetAllAmounts(-Money("20.00"));
    ASSERT_TRUE(trans.Record(nullptr));
    EXPECT_EQ(Balances(), "Checking -20.00, Savings 20.00");
    EXPECT_EQ(GetAccountLines(savings).size(), 1u);
    EXPECT_TRUE(GetAccountLines(card).empty());

    ASSERT_TRUE(trans.Delete(nullptr));
    EXPECT_EQ(Balances(), "");
    EXPECT_TRUE(GetAccountLines(checking).empty());
}

TEST_F(Recording, ARefusedSaveLeavesCompanyAndTransactionAsTheyWere) {
    Fill(trans, checking, savings, "10.00");
    trans.GetTarget(1)->SetAllAmounts(Money("10.01"));
    EXPECT_FALSE(trans.Record(nullptr));
    Fill(trans, checking, CAccnt(), "10.00");
    EXPECT_FALSE(trans.Record(nullptr)) << "money that is on no account";

    // More than a balance can hold: the company file refuses halfway.
    BalType huge(0, 4'000'000'000'000'000'000);
    for (int i = 0; i < 3; ++i) {
        TransTag large;
        Fill(large, checking, savings, "1.00");
        large.GetTarget(0)->SetAllAmounts(-huge);
        large.GetTarget(1)->SetAllAmounts(huge);
        bool fits = i < 2;
        EXPECT_EQ(large.Record(nullptr) != 0, fits) << i;
        EXPECT_EQ(large.GetMaster()->GetRecNum() != 0, fits);
        EXPECT_EQ(large.GetTarget(1)->GetRecNum() != 0, fits);
    }
    EXPECT_EQ(GetAccountLines(savings).size(), 2u);
}

TEST_F(Recording, NobodyOverwritesWhatSomebodyElseHasSaved) {
    Fill(trans, checking, savings, "10.00");
    ASSERT_TRUE(trans.Record(nullptr));
    auto mine = Stored(trans.GetMaster()->GetRecNum());
    trans.GetTarget(1)->SetStrMemo("first");
    ASSERT_TRUE(trans.Record(nullptr));
    mine->GetTarget(1)->SetStrMemo("second");
    EXPECT_FALSE(mine->Record(nullptr));
    LockReturnInfoType info;
    EXPECT_FALSE(mine->AcquireTransLock(&info, false));
    EXPECT_EQ(info.state, kLockChanged);
    ASSERT_TRUE(trans.Delete(nullptr));
    EXPECT_FALSE(mine->AcquireTransLock(&info, false));
    EXPECT_EQ(info.state, kLockDeleted);
}

TEST_F(Recording, MasterAndLineNumbersStandForEachOther) {
    Fill(trans, checking, savings, "10.00");
    ASSERT_TRUE(trans.Record(nullptr));
    uint32_t master = trans.GetMaster()->GetRecNum(), line = trans.GetTarget(1)->GetRecNum();
    EXPECT_EQ(TargType(master, kFeatureOrdinary).GetRecNum(), trans.GetTarget(0)->GetRecNum());
    EXPECT_EQ(TargType(line, kFeatureOrdinary).GetMasterRecNum(), master);
    EXPECT_EQ(MasterType(line, kFeatureOrdinary, TVIEW_ANY).GetRecNum(), master);
    EXPECT_FALSE(TargType(line, kFeatureOrdinary, 0, TVIEW_CHECK).GetRecNum());
}

struct Heard : CNotify<CNotifyDataTransChanged>, CNotify<CNotifyDataAccntBalChanged> {
    std::vector<std::string> messages;
    void Notify(const CNotifyDataTransChanged* data) override {
        std::string text = std::to_string(data->kind);
        if (data->previous)
            text += " was " + std::string(Money2Str(data->previous->GetTarget(1)->GetAmount()));
        messages.push_back(text);
    }
    void Notify(const CNotifyDataAccntBalChanged* data) override {
        messages.push_back(data->account->GetName());
    }
};

TEST_F(Recording, EveryWindowHearsOfItInOrder) {
    Heard heard;
    Fill(trans, checking, savings, "10.00");
    trans.Record(nullptr);
    EXPECT_THAT(heard.messages, ElementsAre("4", "0", "8", "Checking", "Savings"));
    heard.messages.clear();
    trans.GetTarget(0)->SetAccnt(card);
    trans.Record(nullptr);
    EXPECT_THAT(heard.messages,
                ElementsAre("13", "4", "2 was 10.00", "3 was 10.00", "8", "Checking", "Savings", "Card"));
    heard.messages.clear();
    trans.Delete(nullptr);
    EXPECT_THAT(heard.messages, ElementsAre("13", "6", "1", "Savings", "Card"));
}

TEST_F(Recording, AnotherProgramsSavesAreToldToo) {
    OtherProgram other(PathOf("books.brn"));
    Heard heard;
    auto accounts = std::to_string(checking.GetRecNum()) + " " + std::to_string(savings.GetRecNum());
    ASSERT_EQ(other.Ask("post " + accounts + " 25.00"), "done");
    ASSERT_TRUE(ReadForeignChanges());
    EXPECT_THAT(heard.messages, ElementsAre("0", "Checking", "Savings"));
    EXPECT_EQ(Balances(), "Checking -25.00, Savings 25.00");
}

TEST_F(Recording, WhatALinkedLinePaysIsNoLongerOpen) {
    Fill(trans, checking, savings, "100.00");
    trans.Record(nullptr);
    auto open = [&] {
        TargType line(trans.GetTarget(1)->GetRecNum(), kFeatureOrdinary);
        return std::string(Money2Str(OpenTargetBalance(&line, 0)));
    };
    TransTag payment;
    Fill(payment, savings, card, "30.00");
    payment.GetTarget(0)->SetTargToLink(trans.GetTarget(1)->GetRecNum(), nullptr, TVIEW_TRANSFER);
    payment.GetTarget(0)->SetLinkType(kLinkPayment);
    Heard heard;
    ASSERT_TRUE(payment.Record(nullptr));
    EXPECT_EQ(open(), "70.00");
    EXPECT_THAT(heard.messages, ElementsAre("4", "0", "2", "3", "8", "Savings", "Card"))
        << "the paid one is told too";
    ASSERT_TRUE(payment.Delete(nullptr));
    EXPECT_EQ(open(), "100.00");
    EXPECT_THAT(heard.messages, testing::Contains("3").Times(2));
}

TEST_F(Recording, BlankLinesComeBackToWhereTheyWere) {
    TransTag* lines = &trans;
    SetTotTargets(&lines, 5);  // expenses 1 to 3, items 4 and 5; 2 and 4 stay blank
    trans.SetNumExpenseTargs(3);
    trans.SetNumItemTargs(2);
    for (int32_t n : {1, 3, 5}) trans.GetTarget(n)->SetStrMemo(std::to_string(n).c_str());
    uint16_t expenses = 0, items = 0;
    trans.CompressTargs(&expenses, &items);
    EXPECT_EQ(trans.GetNumTargets(), 3);
    EXPECT_STREQ(trans.GetTarget(3)->GetStrMemo(), "5");
    trans.SetNumExpenseTargs(uint16_t(trans.GetNumExpenseTargs() + expenses));
    trans.SetNumItemTargs(uint16_t(trans.GetNumItemTargs() + items));
    std::string memos;
    for (int32_t n = 1; n <= trans.GetNumTargets(); ++n)
        memos += trans.GetTarget(n)->IsBlank() ? "-" : trans.GetTarget(n)->GetStrMemo().c_str();
    EXPECT_EQ(memos, "1-3-5");
}

TEST_F(Recording, ACopyIsATransactionOfItsOwn) {
    Fill(trans, checking, savings, "10.00");
    trans.GetTarget(1)->SetCleared(kCleared);
    trans.Record(nullptr);
    TransTag copy;
    copy.MakeCopyOf(&trans);
    EXPECT_FALSE(copy.GetTarget(1)->GetCleared());
    ASSERT_TRUE(copy.Record(nullptr));
    EXPECT_NE(copy.GetMaster()->GetRecNum(), trans.GetMaster()->GetRecNum());
    EXPECT_EQ(Balances(), "Checking -20.00, Savings 20.00");
}

}  // namespace
