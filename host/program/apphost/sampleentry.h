#pragma once
// How the sample company's last two months are entered: by names and by days ago.

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/paymeth.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/session.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/ownedtransaction.h"
#include "host/program/apphost/sampleyear.h"
#include "host/screen/confirmprompts/txnconfirm.h"

namespace Sample {

constexpr const char* kSupplier = "Harbour Metalworks";

inline CAccnt Account(const char* name) {
    return CAccnt(GetAccntListPtr()->FindByName(name));
}
inline CItem Item(const char* name) {
    return CItem(GetItemListPtr()->FindByName(name));
}
inline CName Name(const char* name) {
    return CName(GetNameListPtr()->FindByName(name));
}
inline CSite Site(const char* name) {
    return CSite(GetSiteListPtr()->FindByName(name));
}
inline CPayMeth Method(const char* name) {
    return CPayMeth(GetPayMethListPtr()->FindByName(name));
}
inline DateType32 DaysAgo(int32_t days) {
    return DateSub(GetSystemDate(), days);
}

// A new transaction, filled in as its window would do it. What is left out or refused fails the save.
template <class Kind = CTransaction>
class Entry {
  public:
    Entry(TViewType view, int32_t daysAgo) {
        CTransaction* made = nullptr;
        CTransaction::Create(0, new TXNConfirm, &made, kFeatureOrdinary, view);
        m_transaction.reset(made);
        made->SetDate(DaysAgo(daysAgo));
    }
    Kind* operator->() const { return static_cast<Kind*>(m_transaction.get()); }
    CTransaction& operator*() const { return *m_transaction; }

    // From or to the place where the item is kept.
    CItemTarget& Add(const char* item, const char* quantity) {
        CTarget* added = nullptr;
        m_transaction->AddTarget(&added);
        auto& line = static_cast<CItemTarget&>(*added);
        line.SetItem(Item(item));
        line.SetUOMQuantity(String2Qnty(quantity));
        PutInSampleBin(line);
        return line;
    }
    bool Save() { return SUCCEEDED(m_transaction->SaveKeepEditing(true)); }

  private:
    OwnedTransaction m_transaction;
};

bool Buy();  // samplebuying.cpp

}  // namespace Sample
