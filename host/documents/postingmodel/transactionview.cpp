/*
 * Answers what the window of a kind of transaction offers, mostly from one constant table.
 * CanPrint, CanCreateNew and their neighbours each test one bit of the row that Offers finds by
 * using the view's value as the index, so the view must be a valid index. Memorizing needs the
 * table's bit and also the mode that MemorizeModeOf works out from the single transaction. A few
 * answers compare the view directly instead. Nothing here changes state, so the calls need no
 * order.
 */
#include "host/documents/postingmodel/transactionview.h"

#include <array>

#include "host/books/postingkernel/mastertype.h"
#include "host/documents/postingmodel/enums.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/hostresources/hosttexts.h"

void CTransactionView::GetViewName(char* out, int32_t size) const {
    Util::CopyText(out, size_t(size), HostText(kTextsViewNames, m_view));
}

namespace {

// What its window offers for a kind of transaction.
constexpr uint8_t kPrint = 0x01, kNew = 0x02, kVoid = 0x04, kRegister = 0x08, kMemorize = 0x10,
                  kOtherSide = 0x20, kHistory = 0x40;
// Comes to 0x3E, so kPrint (0x01) and kHistory (0x40) aren't in it and a row has to add them.
constexpr uint8_t kMost = kNew | kVoid | kRegister | kMemorize | kOtherSide;

struct KindRow {
    TViewType view;
    uint8_t offers;
};
// A row must stand at the position of its view's value, because Offers never searches. A kind with
// fewer commands lists its bits singly instead of taking kMost.
constexpr std::array<KindRow, TVIEW_TOTVIEWS> kKinds{{
    {TVIEW_ANY, kMost},
    {TVIEW_CCARD, kMost | kHistory},
    {TVIEW_DEPOSIT, kMost | kHistory | kPrint},
    {TVIEW_CHECK, kMost | kHistory | kPrint},
    {TVIEW_INVOICE, kMost | kHistory | kPrint},
    {TVIEW_CASHSALE, kMost | kHistory | kPrint},
    {TVIEW_CREDMEMO, kMost | kHistory | kPrint},
    {TVIEW_APPPAY, kNew | kVoid | kRegister | kOtherSide | kHistory | kPrint},
    {TVIEW_GENJRNL, kNew | kVoid | kMemorize | kOtherSide | kHistory | kPrint},
    {TVIEW_BILL, kMost | kHistory | kPrint},
    {TVIEW_GENERIC, kMost},
    {TVIEW_AP_CCREFUND, kMost | kHistory},
    {TVIEW_BILLREFUND, kMost | kHistory | kPrint},
    {TVIEW_AR_CCREFUND, kNew | kVoid | kRegister | kOtherSide | kHistory},
    {TVIEW_BILLCHECK, kNew | kVoid | kRegister | kOtherSide | kHistory | kPrint},
    {TVIEW_BILLCCARD, kNew | kVoid | kRegister | kOtherSide | kHistory},
    {TVIEW_SALESTAXPMT, kVoid | kRegister | kOtherSide | kPrint},
    {TVIEW_PURCHORD, kNew | kVoid | kMemorize | kOtherSide | kHistory | kPrint},
    {TVIEW_ITEMADJ, kNew | kVoid | kOtherSide},
    {TVIEW_ITEMRECEIPT, kMost | kHistory | kPrint},
    {TVIEW_PAYCHECK, kVoid | kRegister | kPrint},
    {TVIEW_LIABCHECK, kMost | kHistory | kPrint},
    {TVIEW_BEGINBALCHECK, kVoid | kRegister},
    {TVIEW_LIABADJUST, kNew | kVoid | kRegister},
    {TVIEW_ESTIMATE, kMost | kHistory | kPrint},
    {TVIEW_STMTCHG, kMost | kHistory},
    {TVIEW_TRANSFER, kMost},
    {TVIEW_SALESORDER, kNew | kVoid | kMemorize | kHistory | kPrint},
    {TVIEW_CARRYOVER, kNew | kVoid | kRegister},
    {TVIEW_BUILDASSEMBLY, kNew | kRegister | kMemorize | kOtherSide | kPrint},
    {TVIEW_EFPLIABCHECK, kMost},
    {TVIEW_PRIORPMT, kNew | kVoid | kRegister},
    {TVIEW_REFUNDCHECK, kNew | kVoid | kRegister},
    {TVIEW_EFT, kMost},
    {TVIEW_EFT_REFUND, kMost},
    {TVIEW_EFT_BILLPMT, kMost},
    {TVIEW_INVENTORYTRANSFER, kNew | kPrint},
    {TViewType(37), kMost},
}};

// Runs at compile time. A row left out at the end would be filled with zeros, so its view 0
// wouldn't match its index and the build would stop.
constexpr bool StandsInOrder() {
    for (size_t view = 0; view < kKinds.size(); ++view) {
        if (size_t(kKinds[view].view) != view) return false;
    }
    return true;
}
static_assert(StandsInOrder());

// For a deposit the row holds 0x7F, and 0x7F & kPrint is 1, so it can print; a card charge holds
// 0x7E, which gives 0.
bool Offers(TViewType view, uint8_t what) {
    return (kKinds[view].offers & what) != 0;
}

}  // namespace

bool CTransactionView::CanPrint() const {
    return Offers(m_view, kPrint);
}
bool CTransactionView::CanCreateNew() const {
    return Offers(m_view, kNew);
}
bool CTransactionView::CanVoid() const {
    return Offers(m_view, kVoid);
}
bool CTransactionView::HasRegister() const {
    return Offers(m_view, kRegister);
}
bool CTransactionView::HasHistory() const {
    return Offers(m_view, kHistory);
}
bool CTransactionView::AllowsCommand387() const {
    return Offers(m_view, kOtherSide);
}

// The window of a card refund cannot show a new one: it is made from a payment or a credit.
bool CTransactionView::OffersSaveAndNew() const {
    // Its row still has kNew, so CanCreateNew stays true for it; the two are answered apart.
    return m_view != TVIEW_AR_CCREFUND;
}

// Independent of CanPrint: an invoice can print and still gets kNoPrintForm here, so a caller has
// to test for that value before using the number.
uint16_t CTransactionView::GetPrintFormKind() const {
    switch (m_view) {
        case TVIEW_CHECK:
        case TVIEW_SALESTAXPMT:
            return 1;
        case TVIEW_GENJRNL:
            return 4;
        case TVIEW_DEPOSIT:
            return 15;
        default:
            return kNoPrintForm;
    }
}

// Static because it depends on the transaction's own master, not on the kind alone: a condensed
// journal entry is refused although its row has kMemorize.
int32_t CTransactionView::MemorizeModeOf(const MasterType& master) {
    const bool isFinal = (master.GetView() == TVIEW_GENJRNL && master.GetCondensed()) ||
                         (master.GetView() == TVIEW_LIABCHECK && master.GetIsEfePayment());
    return isFinal ? kMayNotMemorize : kMayMemorize;
}
bool CTransactionView::CanMemorize(int32_t memorizeMode) const {
    return memorizeMode == kMayMemorize && Offers(m_view, kMemorize);
}

// Both conditions are needed: one of the two check kinds, and an online state of exactly
// OLSTATE_SENT.
bool CTransactionView::AddsMenuItem219(int32_t onlineState) const {
    return (m_view == TVIEW_CHECK || m_view == TVIEW_BILLCHECK) && onlineState == OLSTATE_SENT;
}
