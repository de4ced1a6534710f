#pragma once
// A kind of transaction that a test brings with it: paid from a bank account, to a name, with a number. It
// stands for what the kinds will have that a transfer has not.

#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/transview.h"
#include "host/documents/postingmodel/kinds.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/user.h"
#include "src/edit/tedit.h"
#include "src/edit/viewtable.h"
#include "tests/support/plaintransfer.h"

constexpr TViewType kPaymentView = TVIEW_EFT;

class TestPayment : public KindOf<TestPayment, CTransaction, kPaymentView> {
  public:
    explicit TestPayment(TEditTag* edit) : KindOf(edit) {}
};

struct PaymentView : TransView {
    bool AcceptsSign(const BalType&) override { return true; }
    bool GetDefaultAccount(SourceAccntOffer*, uint32_t* type, CAccnt*) override {
        *type = KxEnumerations::kAccntBank;
        return true;
    }
};

struct FreeRecord {
    void operator()(TEditTag* edit) const { FreeTEdit(edit); }
};
using Record = std::unique_ptr<TEditTag, FreeRecord>;

struct PaymentTest : BooksTest {
    static inline const TransactionKind kind = TransactionKind::Of<TestPayment>({kPaymentView});

    struct Entry {
        const char* amount = "10.00";
        DateType32 date = CreateDate(12, 3, 2026);
        const char* number = "";
        TViewType view = kPaymentView;
        uint32_t linkedLine = 0;
    };
    User user;

    void SetUp() override {
        BooksTest::SetUp();
        TransViewRegister(kPaymentView, new PaymentView);
    }
    void TearDown() override {
        BooksTest::TearDown();
        FreeTransViews();
    }

    static uint32_t Store(const CAccnt& from, const CAccnt& to, const Entry& entry) {
        TransTag trans;
        Fill(trans, from, to, entry.amount);
        trans.GetMaster()->SetView(entry.view);
        trans.GetMaster()->SetDate(entry.date);
        trans.GetTarget(0)->SetDocument(entry.number);
        trans.GetTarget(0)->SetLinkedLine(entry.linkedLine);
        if (entry.linkedLine) trans.GetTarget(0)->SetLinkType(kLinkPayment);
        EXPECT_NE(trans.Record(nullptr), 0);
        return trans.GetMaster()->GetRecNum();
    }
    static Record Open(uint32_t recNum, TViewType view = kPaymentView) {
        Record edit(AllocTEdit(kFeatureOrdinary));
        edit->SetView(view);
        EXPECT_TRUE(FillTEditBuffer(recNum, edit.get(), recNum ? kEditStored : kEditNew, recNum == 0, nullptr,
                                    view, 0));
        return edit;
    }
    static uint32_t LineOf(uint32_t recNum) { return TargType(recNum, kFeatureLookOnly).GetRecNum(); }
};
