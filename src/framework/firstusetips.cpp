// Tips for who sees a window for the first time. The program asks whether a window has any, whether one of
// them may be shown now, and what on the screen it points at.

#include <algorithm>

#include "host/books/commonkit/switches.h"
#include "host/books/hostservices/frame.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/base/editrecord.h"
#include "host/ground/base/window.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/hostedcontrols.h"
#include "src/einvoice/invoicecorvanemgr.h"
#include "src/framework/stamps.h"
#include "src/framework/transactionform.h"
#include "src/sales/invoiceobjects.h"

namespace {

// The tips by their numbers; a strip of commands places further ones itself.
constexpr int32_t kStrip = 1009, kStripCorner = 1010, kInUnfoldedStrip = 1058, kInStrip = 1079,
                  kPastDueStamp = 1096, kOnlineInvoice = 1124, kEmailHistory = 1126,
                  kOnlineInvoiceStatus = 1141;

constexpr int32_t kInvoiceLayout = 600, kAdjustmentLayout = 12800;
// A layout has to be listed here before a tip can be allowed in its window; for others the
// question whether one may be shown is left unanswered.
constexpr int32_t kLayouts[] = {900,  910,   912, 920, 2700, 5599,  5600, kInvoiceLayout,
                                2600, 30000, 800, 700, 401,  30500, 30587};

bool HasTips(int32_t layout) {
    return std::ranges::find(kLayouts, layout) != std::end(kLayouts);
}

// The switch is asked once and the answer kept while the program runs, so a later change counts
// after the next start.
bool IsEmailTracked() {
    static const bool isOn = KillSwitchHelper::IsFeatureEnabled("EmailTrackingService", "IsEnabled");
    return isOn;
}

bool IsEmpty(const RECT& rect) {
    return rect.right <= rect.left || rect.bottom <= rect.top;
}

// Where the strip has the tip; empty: nowhere.
RECT PlaceInStrip(HWND strip, TViewType view, int32_t tip) {
    RECT place;
    // The view goes into the upper 16 bits and the tip into the lower, so a tip must fit in 16
    // bits: view 2 and tip 1079 would give 2 * 65536 + 1079 = 132151. The strip writes its answer
    // through the pointer to the local rectangle, which works because SendMessage waits for it.
    SendMessageA(strip, kWmStripTip, WPARAM(view) << 16 | WPARAM(tip), reinterpret_cast<LPARAM>(&place));
    return place;
}

RECT OnScreen(HWND window, const RECT& inside) {
    POINT from{inside.left, inside.top}, to{inside.right, inside.bottom};
    ClientToScreen(window, &from);
    ClientToScreen(window, &to);
    return {from.x, from.y, to.x, to.y};
}
// Both sides move, the height stays: 400 to 450, wider by 2, becomes 398 to 452.
RECT Wider(const RECT& rect, int32_t by) {
    return {rect.left - by, rect.top, rect.right + by, rect.bottom};
}

// What can be sent online: a stored invoice with its tax on top.
bool IsOrdinaryStored(const CTransaction* transaction) {
    return transaction && transaction->GetEditState() == kEditStored &&
           !transaction->GetAmountsIncludeTax() && !transaction->IsVoid();
}

// The places of the tips in one window; `place` stays when the thing is not there.
class TipPlaces {
  public:
    // Holds a reference to the form, so it must not outlive it; it is made for a single question.
    TipPlaces(CTransactionForm& form, FormWinTag* window)
        : m_form(form), m_window(FormWinGetWindow(window)) {}

    // For a customer with online invoices just the two online tips are looked for, so the places
    // of the strip, the stamp and the history are not set here.
    void Find(int32_t tip, RECT& place) const {
        const CTransaction* transaction = m_form.GetTransaction();
        const bool isOnline = CInvoiceCorvaneMgr::IsInvoiceCorvaneEnabled() && transaction &&
                              CInvoiceCorvaneMgr::IsCustomerInvoiceCorvane(transaction->GetName());
        isOnline ? FindOfOnlineInvoice(tip, place) : FindUsual(tip, place);
    }

  private:
    void FindOfOnlineInvoice(int32_t tip, RECT& place) const {
        constexpr int16_t kStatus = 24482;
        if (tip == kOnlineInvoiceStatus) Around(kStatus, 1, place);
        // A fixed area of the window, not tied to an object, so unlike the status it doesn't
        // depend on the state of the invoice.
        if (tip == kOnlineInvoice) place = Wider(OnScreen(m_window, {400, 30, 450, 80}), 2);
    }

    void FindUsual(int32_t tip, RECT& place) const {
        constexpr int16_t kHistoryLink = 24500;
        if (tip == kPastDueStamp && FormWinObjIsVisible(m_form.GetHFormWin(), InvoiceObjects::kPastDueStamp))
            place = Wider(
                OnScreen(m_window, FormMgrGetObjRect(m_form.GetFormMgr(), InvoiceObjects::kPastDueStamp)), 1);
        if (tip == kEmailHistory && IsEmailTracked()) Around(kHistoryLink, 5, place);
        const FormObjTag* strip = m_form.GetFormObjHandle(m_form.GetRibbonWPFContainerID());
        if (!strip) return;
        const RECT around = OnScreen(m_window, strip->rect);
        if (tip == kStrip) place = AlongStrip(around);
        // A piece 30 wide and 20 high that ends 30 before the right edge: with the edge at 1000 it
        // runs from 970 back to 940.
        if (tip == kStripCorner) place = {around.right - 60, around.top, around.right - 30, around.top + 20};
    }

    // As much of it as can be seen.
    RECT AlongStrip(RECT strip) const {
        constexpr int32_t kEdge = 8;
        int16_t width = 0;
        FormWinGetSize(m_form.GetHFormWin(), &width, nullptr);
        // The right end comes from the window's width and not from the strip's own rectangle. A
        // window that starts at 100 on the screen and is 900 wide gives 1000 - 8 = 992, and 993
        // once widened.
        strip.right = OnScreen(m_window, {0, 0, width, 0}).right - kEdge;
        // What lies left of the main client area is cut off.
        strip.left = std::max(strip.left, OnScreen(GetKXClientWind(), {}).left);
        return Wider(strip, 1);
    }

    // `fromRight` is taken off the right side while the left and top grow outwards: an object from
    // 200 to 300 with 5 gives 195 to 295. The bottom stays.
    void Around(int16_t objId, int32_t fromRight, RECT& place) const {
        if (!IsOrdinaryStored(m_form.GetTransaction()) || !m_form.GetFormObjHandle(objId)) return;
        place = OnScreen(m_window, FormMgrGetObjRect(m_form.GetFormMgr(), objId));
        place.left -= 5;
        place.top -= 2;
        place.right -= fromRight;
    }

    CTransactionForm& m_form;
    HWND m_window;
};

}  // namespace

int64_t CTransactionForm::OnIsFtuAvailable(FormWinTag* window, FormEventType, FormObjTag*, int16_t, int64_t,
                                           int64_t d2) {
    // `d2` is the address of a byte that is set to 1 or left alone, so the asker's own value
    // stands for other layouts. The adjustment layout is answered here but isn't in the list that
    // OnCanShowFtu goes by.
    if (HasTips(window->layout) || window->layout == kAdjustmentLayout) *reinterpret_cast<uint8_t*>(d2) = 1;
    return 0;
}

// `d1` points to the numbers of the tips and `d2` to the byte for the answer; the return value is
// 0 in each case and says nothing.
int64_t CTransactionForm::OnCanShowFtu(FormWinTag* window, FormEventType, FormObjTag*, int16_t, int64_t d1,
                                       int64_t d2) {
    if (!HasTips(window->layout)) return 0;
    const auto* tips = reinterpret_cast<const std::vector<int32_t>*>(d1);
    uint8_t& mayShow = *reinterpret_cast<uint8_t*>(d2);
    // Set before the tips are looked at, so the early returns for the history, the strip and the
    // stamp leave it at 1.
    mayShow = UIGetMainFrame()->m_superMaxMode == 0;
    if (!mayShow || !tips) return 0;
    const auto has = [tips](int32_t tip) { return std::ranges::find(*tips, tip) != tips->end(); };
    if (window->layout == kInvoiceLayout && IsEmailTracked() && has(kEmailHistory)) return 0;
    if (has(kStrip) || (IsPastDueStampFeatureEnabled() && has(kPastDueStamp))) return 0;

    // The strip decides about the others.
    HWND strip = nullptr;
    // The strip's window is fetched just for the tips that lie in it. With none of them in the
    // list the test below comes out false without using it.
    if (has(kInStrip) || has(kInUnfoldedStrip)) {
        FormObjTag* container = GetFormObjHandle(GetRibbonWPFContainerID());
        if (!container) return 0;
        strip = FOWPFGetContainerWindow(container);
    }
    // Replaces the 1 from above: one tip with a place that isn't empty is enough. A list with 1058
    // alone gives 0 while the strip is minimized.
    mayShow = std::ranges::any_of(*tips, [&](int32_t tip) {
        const bool isInStrip = tip == kInStrip || (tip == kInUnfoldedStrip && !GetIsRibbonMinimizedState());
        return isInStrip && !IsEmpty(PlaceInStrip(strip, GetView(), tip));
    });
    return 0;
}

// Here `d1` is the number of one tip, not a list as in OnCanShowFtu.
int64_t CTransactionForm::OnGetFTURect(FormWinTag* window, FormEventType, FormObjTag*, int16_t, int64_t d1,
                                       int64_t d2) {
    auto* place = reinterpret_cast<RECT*>(d2);
    if (!place) return 0;
    HWND strip = FOWPFGetContainerWindow(GetFormObjHandle(GetRibbonWPFContainerID()));
    if (strip) *place = PlaceInStrip(strip, GetView(), int32_t(d1));
    // Has to follow the strip's answer: it overwrites the place for tips that it finds itself and
    // leaves the strip's answer for the rest.
    TipPlaces(*this, window).Find(int32_t(d1), *place);
    return 0;
}
