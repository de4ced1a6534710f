#pragma once
// What holds for every transaction of one kind. Kinds that another library registers answer through their
// TransView (host/books/postingkernel/transview.h).

#include "host/ground/base/ids.h"

class MasterType;

class CTransactionView {
  public:
    explicit CTransactionView(TViewType view) : m_view(view) {}

    void GetViewName(char* out, int32_t size) const;  // "Transfer"

    bool CanPrint() const;
    bool CanCreateNew() const;  // from the menu of its window
    bool CanVoid() const;
    bool HasRegister() const;  // of its source account, which shows it
    bool HasHistory() const;   // a window for what it is linked to
    bool OffersSaveAndNew() const;

    // Some transactions of a kind that can be memorised cannot.
    static constexpr int32_t kMayMemorize = 0, kMayNotMemorize = 1;
    static int32_t MemorizeModeOf(const MasterType& master);
    bool CanMemorize(int32_t memorizeMode) const;

    static constexpr uint16_t kNoPrintForm = 0xFFFF;
    uint16_t GetPrintFormKind() const;  // known to the print library

    bool AllowsCommand197() const { return m_view != TVIEW_ANY; }  // what this kind is
    bool AllowsCommand387() const;                                 // going to the account on the other side
    bool AddsMenuItem219(int32_t onlineState) const;               // stopping the payment

  private:
    TViewType m_view;
};
