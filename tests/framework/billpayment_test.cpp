// Paying the bill in a window: when it may be paid, and what the Pay Bills window and the partner are told.

#include <fstream>

#include "host/books/companygroupdata/multientitydbmanager.h"
#include "host/books/companygroupdriver/multientitydriver.h"
#include "host/books/postingkernel/links.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/libraries.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/services/managedextensions/billpaypartner.h"
#include "host/services/signoff/approvals.h"
#include "src/framework/transactionform.h"
#include "src/purchases/purchaseobjects.h"
#include "tests/support/billtest.h"
#include "tests/support/plaintransfer.h"

namespace {

using testing::HasSubstr;

// The service lambdas in the tests below capture nothing and read their answers from these three.
// They outlive a test, so SetUp puts them back each time.
ApprovalsStatus g_approval = kNotUnderApproval;
std::vector<DMMultiEntityTransaction::DBMultiEntityTransaction> g_groupRecords;
bool g_isGroupReadable = true;

// Registers a command under the name kxw:paybills that notes its arguments and opens nothing. A
// test types or stores a bill, calls an action of the front form through Run, and then looks at
// what the command was told or at the message on the screen.
struct BillPaymentTest : BillTest {
    struct PayBills : KXCommand {
        explicit PayBills(CArguments* ownArguments)
            : KXCommand("kxw:paybills", "", ""), arguments(ownArguments) {}
        // Answers 7 so that a test can tell the command's own answer from the kOk of a form that
        // returned without calling it. Execute is const, so the arguments go out through a
        // pointer.
        int32_t Execute(const CArguments& given, const KXCommandMap*) const override {
            *arguments = given;
            return 7;
        }
        CArguments* arguments;
    };
    // What the command heard last. Run empties it before each action, so nothing from an earlier
    // call can pass for a new one.
    CArguments told;
    // SwitchPartnerOn is what writes the switches into this file; until a test calls it, the
    // partner counts as off.
    const std::string switches = PathOf("remote.ini");

    void SetUp() override {
        BillTest::SetUp();
        KXCommands.Add(new PayBills(&told));
        // The last argument lets the path replace one that an earlier test has set.
        setenv("BRENNICK_REMOTE", switches.c_str(), 1);
        GetBillPayPartner() = {};
        g_approval = kNotUnderApproval;
        g_groupRecords.clear();
        g_isGroupReadable = true;
    }
    // Both services are reached through global accessors, so a lambda left there would go on
    // answering in the next test.
    void TearDown() override {
        GetApprovalService() = {};
        GetCompanyGroup() = {};
        BillTest::TearDown();
    }

    // One expense line of 25.00. The payments of 10.00 and 15.00 further down are chosen to add up
    // to it.
    void TypeBill() {
        user.Type(std::to_string(PurchaseObject::kPayee), "Ashford Timber");
        user.Click("Expenses");
        user.Cell(1, "Account", "Rent");
        user.Cell(1, "Amount", "25.00");
    }
    uint32_t StoreBill(TViewType view = TVIEW_BILL) {
        Open(view);
        TypeBill();
        user.Click("Save");
        return FrontForm()->GetTransaction()->GetRecNum();
    }
    using Action = int32_t (CTransactionForm::*)();
    // An action may stop at a question, and Run then returns while it is still waiting;
    // user.Answer lets it finish later. The answer is therefore shared with the step and not a
    // local of Run, and -1 means that the action has not returned yet. Tests that expect a
    // question ignore the result.
    int32_t Run(Action action) {
        auto answer = std::make_shared<int32_t>(-1);
        CTransactionForm* form = FrontForm();
        told = {};
        ScriptThread::Step([=] { *answer = (form->*action)(); });
        return *answer;
    }
    // The text stays "none" when the command was not called or was called without this argument.
    std::string Told(const char* name) const {
        Util::TString value = "none";
        told.GetString(name, value);
        return value.c_str();
    }
    // The stream is a temporary and closes at the end of the statement, so the switches are in the
    // file before the next action reads them.
    void SwitchPartnerOn() { std::ofstream(switches) << "[TILVOBILLPAY]\nENABLED=1\nAMBRELDISABLED=true\n"; }
    // Somebody pays the bill with a check.
    void Pay(uint32_t recNum, const char* amount) {
        // ReadTrans wants the address of a pointer, hence the second variable. The ASSERT lines
        // leave this helper only; the test that called it goes on, already marked as failed.
        TransTag bill, check;
        TransTag* read = &bill;
        ASSERT_TRUE(TransTag::ReadTrans(recNum, &read));
        Fill(check, checking, payables, amount);
        check.GetMaster()->SetView(TVIEW_BILLCHECK);
        check.GetTarget(1)->SetLinkedLine(bill.GetTarget(0)->GetRecNum());
        check.GetTarget(1)->SetLinkType(kLinkBillCheck);
        ASSERT_NE(check.Record(nullptr), 0);
    }
};

// Goes through the four states of one window: an empty bill returns at once, a refused question
// records nothing, an accepted one records the bill and then calls the command, and a recorded
// bill gets there without a question.
TEST_F(BillPaymentTest, TheWindowOpensOnThisBillOnceItIsSaved) {
    Open();
    EXPECT_EQ(Run(&CTransactionForm::OnPayBill), kOk) << "there is nothing to pay";
    TypeBill();
    Run(&CTransactionForm::OnPayBill);
    user.Answer("No");
    EXPECT_EQ(Told("RecordNum"), "none");
    // After "No" nothing may have been posted, so there are no balances to list.
    EXPECT_EQ(Balances(), "");

    Run(&CTransactionForm::OnPayBill);
    user.Answer("Yes");
    const uint32_t recNum = FrontForm()->GetTransaction()->GetRecNum();
    EXPECT_NE(recNum, 0u);
    EXPECT_EQ(Told("RecordNum"), std::to_string(recNum));
    EXPECT_EQ(Told("VendorToGoTo"), std::to_string(timber.GetRecNum()));
    EXPECT_EQ(Told("PaymentType"), "none");
    EXPECT_EQ(Run(&CTransactionForm::OnPayBill), 7) << "the command's own answer";
}

TEST_F(BillPaymentTest, WhatIsPaidOrNoBillOpensNothing) {
    const uint32_t recNum = StoreBill();
    // 25.00 less 10.00 leaves 15.00 open, so the command still runs. The second payment brings the
    // open amount to zero and turns the same call into a message.
    Pay(recNum, "10.00");
    EXPECT_EQ(Run(&CTransactionForm::OnPayBill), 7) << "a part of it is open";
    Pay(recNum, "15.00");
    Run(&CTransactionForm::OnPayBill);
    user.ExpectMessage("This bill has already been paid.");
    user.Answer("OK");
    EXPECT_EQ(Told("RecordNum"), "none");

    // A stored check has a record number too, but its view is not that of a bill, so the action
    // returns kOk without a message or a call.
    StoreBill(TVIEW_CHECK);
    EXPECT_EQ(Run(&CTransactionForm::OnPayBill), kOk);
    EXPECT_EQ(Told("RecordNum"), "none");
}

TEST_F(BillPaymentTest, ABillWaitsForItsApproval) {
    StoreBill();
    GetApprovalService().getStatus = [](uint32_t, ApprovalsStatus& status) {
        status = g_approval;
        return Util::Status();
    };
    // The same stored bill is tried under each status. Draft, pending and rejected hold it back;
    // approved and not under approval let it through to the command's 7. Each message is answered
    // before the next round, which would otherwise find it still open.
    for (auto [status, isRefused] : {std::pair(kApprovalDraft, true),
                                     {kApprovalPending, true},
                                     {kRejected, true},
                                     {kApproved, false},
                                     {kNotUnderApproval, false}}) {
        g_approval = status;
        const int32_t answer = Run(&CTransactionForm::OnPayBill);
        EXPECT_EQ(user.Message() != "", isRefused) << status;
        if (!isRefused) {
            EXPECT_EQ(answer, 7);
            continue;
        }
        user.ExpectMessage("waiting for approval");
        user.Answer("OK");
        EXPECT_EQ(Told("RecordNum"), "none");
    }
}

TEST_F(BillPaymentTest, ABillThatIsRecordedOnlyNowWaitsToo) {
    // An unsaved bill has record number 0 and is not under approval, so a check made before saving
    // would let it pass. Once saved it has a number and is pending. The test holds only if the
    // status is asked for after recording.
    GetApprovalService().getStatus = [](uint32_t recNum, ApprovalsStatus& status) {
        status = recNum ? kApprovalPending : kNotUnderApproval;
        return Util::Status();
    };
    Open();
    TypeBill();
    Run(&CTransactionForm::OnPayBill);
    user.Answer("Yes");
    user.ExpectMessage("waiting for approval");
    user.Answer("OK");
    // The payment is refused, yet the bill stays recorded.
    EXPECT_NE(FrontForm()->GetTransaction()->GetRecNum(), 0u);
    EXPECT_EQ(Told("RecordNum"), "none");
}

TEST_F(BillPaymentTest, TheOtherCompanyHasToAgree) {
    const uint32_t recNum = StoreBill();
    // Installed before the first call on purpose: the group has no record of this bill, but that
    // does not matter as long as none of its lines belongs to another company.
    GetCompanyGroup().getTransaction = [](uint32_t, auto& records) {
        records = g_groupRecords;
        return g_isGroupReadable ? Util::Status() : Util::Status::GetFailed();
    };
    EXPECT_EQ(Run(&CTransactionForm::OnPayBill), 7) << "it reaches no other company";

    // Its one line is that of another company.
    Sql("UPDATE master SET expenseLines = 0, entityLines = 1 WHERE id = ?").With(recNum).Run();
    // The open form holds the bill as it was before the update, so it is opened anew to see the
    // entity line.
    user.Close();
    Open(TVIEW_BILL, recNum);
    using namespace DMMultiEntityTransaction;
    // No record counts as no agreement, just like a waiting one. The last case has the same agreed
    // record as the third, but reading fails, and then the bill is held back as well.
    const struct {
        std::vector<DBMultiEntityTransaction> records;
        bool isReadable, isPaid;
    } cases[] = {{{}, true, false},
                 {{{recNum, 1, kWaiting}}, true, false},
                 {{{recNum, 1, kAgreed}}, true, true},
                 {{{recNum, 1, kAgreed}}, false, false}};
    for (const auto& each : cases) {
        g_groupRecords = each.records;
        g_isGroupReadable = each.isReadable;
        Run(&CTransactionForm::OnPayBill);
        EXPECT_EQ(Told("RecordNum") != "none", each.isPaid);
        if (each.isPaid) continue;
        user.ExpectMessage("The other company hasn't approved the bill yet");
        user.Answer("OK");
    }
}

TEST_F(BillPaymentTest, ThePartnerIsOffUnlessHisSwitchesAreOn) {
    const uint32_t recNum = StoreBill();
    // A reference, so the requests added by later calls show up in it.
    const BillPayPartner& partner = GetBillPayPartner();
    EXPECT_EQ(Run(&CTransactionForm::OnSchedulePayments), kOk);
    EXPECT_EQ(Run(&CTransactionForm::OnPaymentStatus), kOk);
    EXPECT_EQ(Told("RecordNum"), "none");
    EXPECT_TRUE(partner.requests.empty());

    SwitchPartnerOn();
    EXPECT_EQ(Run(&CTransactionForm::OnSchedulePayments), 7);
    // Scheduling goes through the same command as OnPayBill but adds a PaymentType, which the
    // plain payment leaves out.
    EXPECT_EQ(Told("PaymentType"), "3196");
    Run(&CTransactionForm::OnPaymentStatus);
    // Eight hexadecimal digits of a 32-bit number and the closing zero. Record 26, for example,
    // becomes "1A", without leading zeros.
    char id[9];
    std::snprintf(id, sizeof id, "%X", recNum);
    const std::string time = std::to_string(FrontForm()->GetTransaction()->GetTimeStamp());
    // Compared as a whole, down to the line break at the end. The record number goes out in
    // hexadecimal, the time stamp in decimal.
    EXPECT_EQ(partner.requests, std::vector{"{\"workflow\":\"viewbillpayment\",\"selectIDs\":[{\"TxnId\":\"" +
                                            std::string(id) + "\",\"TxnTime\":\"" + time +
                                            "\",\"TxnType\":\"ENTER_BILLS\"}],\"entry\":\"ENTER_BILLS\"}\n"});
    EXPECT_FALSE(partner.isConnected);

    Open();
    Run(&CTransactionForm::OnPaymentStatus);
    // Still the one request from the saved bill above; a bill without a record number has nothing
    // to select.
    EXPECT_EQ(partner.requests.size(), 1u) << "a new bill has no payment";
    PrefGetPrefHandle()->SetUseMultiCurrency(true);
    EXPECT_EQ(Run(&CTransactionForm::OnSchedulePayments), kOk) << "he knows one currency";
}

TEST_F(BillPaymentTest, SchedulingThatBreaksOffIsNoSuccess) {
    StoreBill();
    SwitchPartnerOn();
    struct Breaking : KXCommand {
        Breaking() : KXCommand("kxw:paybills", "", "") {}
        int32_t Execute(const CArguments&, const KXCommandMap*) const override {
            throw std::runtime_error("no");
        }
    };
    // Added under the same name as the command of SetUp, it is the one that is now found. Its
    // exception must end inside the action and come back as an error code.
    KXCommands.Add(new Breaking);
    EXPECT_EQ(Run(&CTransactionForm::OnSchedulePayments), kErrFailure);
}

TEST_F(BillPaymentTest, ThePartnerTellsWhatHeDidLast) {
    GetBillPayPartner().lastRun = {{"1A"}, {"1B"}, "Checking", {"2C"}, {"CreditCard"}};
    using Texts = std::list<std::string>;
    // GetProcAddress knows nothing of the signature, so the cast has to match the exported
    // function by hand, in the order of the arguments too.
    auto summary = reinterpret_cast<void (*)(Texts&, Texts&, std::string&, Texts&, Texts&)>(
        GetProcAddress(LoadLibraryA("ManagedExtensions.DLL"), "GetPaymentSummary"));
    Texts paid, failed, ids, types;
    std::string account;
    summary(paid, failed, account, ids, types);
    // Each result has a single entry with a text of its own, so the joined string would also show
    // two results that changed places: 1A, 1B, Checking, 2C, CreditCard.
    EXPECT_EQ(paid.front() + failed.front() + account + ids.front() + types.front(),
              "1A1BChecking2CCreditCard");
}

}  // namespace
