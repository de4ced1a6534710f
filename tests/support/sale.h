/*
 * Drives a transaction object directly and takes over the questions it would put to the user. Sale
 * hands its Answers to Create, Add appends item lines with the sign that the kind of transaction
 * needs, and the destructor destroys the transaction.
 */
#pragma once
// A sale without its window, for tests in the sample company: made or opened, filled, and given back at the
// end.

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/documents/postingmodel/invoice.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/target.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "tests/support/salestest.h"

// Gives the same answer to every question until a test changes `answer`, and keeps only the text
// of the last one.
struct Answers : TXNConfirm {
    _BOConfirmType answer = kConfirmYes;
    std::string asked;
    _BOConfirmType Ask(int32_t, const Util::TString& text) override {
        asked = text.c_str();
        return answer;
    }
};

template <class Kind>
struct Sale {
    Kind* trans = nullptr;
    Answers* confirm = new Answers;

    Sale() { EXPECT_GE(Kind::Create(confirm, &trans), 0); }
    explicit Sale(const char* customer) : Sale() { trans->SetName(Name(customer)); }
    explicit Sale(uint32_t recNum) {
        EXPECT_EQ(Kind::Create(recNum, confirm, &trans), kOk);
        EXPECT_EQ(trans->CheckEditable(nullptr), kOk);
    }
    // A copy would hold the same pointer, and the transaction would be destroyed twice.
    Sale(const Sale&) = delete;
    ~Sale() { trans->Destroy(); }
    Kind* operator->() const { return trans; }

    static CName Name(const char* customer) { return CName(GetNameListPtr()->FindByName(customer)); }
    static CItem Item(const char* item) { return CItem(GetItemListPtr()->FindByName(item)); }
    CItemTarget* Add(const char* item, int32_t quantity = 1) {
        CTarget* line = nullptr;
        EXPECT_EQ(trans->AddTarget(&line), kOk);
        auto* added = static_cast<CItemTarget*>(line);
        added->SetItem(Item(item));
        added->SetUOMQuantity(Signed(quantity));
        return added;
    }
    BalType Signed(int32_t quantity) const {
        const BalType count = String2Qnty(std::to_string(quantity).c_str());
        // Goods that leave count as negative: where ReducesStock() holds, Add("Lamp", 2) sets -2,
        // otherwise 2.
        return trans->ReducesStock() ? -count : count;
    }
    std::string Due() const { return Money2Str(trans->GetBalanceDue()).c_str(); }
    std::string Applied() const { return Money2Str(trans->GetAppliedPayments()).c_str(); }
};
