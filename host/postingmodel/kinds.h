#pragma once
// Which class serves which kind of transaction. A kind is a class derived by KindOf, and one line in its own
// file:
//
//   const TransactionKind kTransfer = TransactionKind::Of<CTransfer>();
//
// A class that serves several views gives them all: Of<CLiabilityCheck>({TVIEW_LIABCHECK,
// TVIEW_EFPLIABCHECK}).

#include <initializer_list>

#include "host/postingmodel/transaction.h"

struct TransactionKind {
    using Maker = CTransaction* (*)(TEditTag* edit);

    TransactionKind(std::initializer_list<TViewType> views, Maker make);
    template <class Kind>
    static TransactionKind Of(std::initializer_list<TViewType> views = {Kind::kView}) {
        return TransactionKind(views, [](TEditTag* edit) -> CTransaction* { return new Kind(edit); });
    }
};

// Gives a kind its three ways of being created; see CTransaction::Create.
template <class Kind, class Base>
class KindOf : public Base {
  public:
    static HRESULT Create(TEditTag* edit, TXNConfirm* confirm, Kind** out) {
        return Answer(out, [&](CTransaction** made) {
            return CTransaction::CreateAs(Kind::kView, edit, confirm, made);
        });
    }
    static HRESULT Create(uint32_t recNum, TXNConfirm* confirm, Kind** out,
                          FeatureType feature = kFeatureOrdinary) {
        return Answer(out, [&](CTransaction** made) {
            return CTransaction::Create(recNum, confirm, made, feature, Kind::kView);
        });
    }
    static HRESULT Create(TXNConfirm* confirm, Kind** out, FeatureType feature = kFeatureOrdinary) {
        return Create(0, confirm, out, feature);
    }

  protected:
    using Base::Base;

  private:
    template <class Make>
    static HRESULT Answer(Kind** out, Make make) {
        CTransaction* made = nullptr;
        HRESULT result = make(&made);
        *out = dynamic_cast<Kind*>(made);
        return result;
    }
};
