#pragma once
// Which class serves which kind of transaction. A kind is a class derived through KindOf, and one line in its
// own file:
//
//   const TransactionKind kTransfer = TransactionKind::Of<CTransfer>({TVIEW_TRANSFER});

#include <initializer_list>

#include "host/documents/postingmodel/transaction.h"

struct TransactionKind {
    using Maker = CTransaction* (*)(TEditTag* edit);

    TransactionKind(std::initializer_list<TViewType> views, Maker make);
    static Maker Find(TViewType view);  // null: no class serves it yet

    template <class Kind>
    static TransactionKind Of(std::initializer_list<TViewType> views) {
        return TransactionKind(views, [](TEditTag* edit) -> CTransaction* { return new Kind(edit); });
    }
};

// Gives a kind its three ways of being created; see CTransaction::Create.
template <class Kind, class Base, TViewType view>
class KindOf : public Base {
  public:
    static HRESULT Create(TEditTag* edit, TXNConfirm* confirm, Kind** out) {
        CTransaction* made = nullptr;
        HRESULT result = CTransaction::CreateAs(view, edit, confirm, &made);
        *out = dynamic_cast<Kind*>(made);
        return result;
    }
    static HRESULT Create(uint32_t recNum, TXNConfirm* confirm, Kind** out,
                          FeatureType feature = kFeatureOrdinary) {
        CTransaction* made = nullptr;
        HRESULT result = CTransaction::Create(recNum, confirm, &made, feature, view);
        *out = dynamic_cast<Kind*>(made);
        return result;
    }
    static HRESULT Create(TXNConfirm* confirm, Kind** out, FeatureType feature = kFeatureOrdinary) {
        return Create(0, confirm, out, feature);
    }

  protected:
    using Base::Base;
};
