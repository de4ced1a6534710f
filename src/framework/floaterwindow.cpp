/*
 * Shows a transaction's history in a window hung below an anchor rectangle, with an arrow window
 * joining the two. InitializeFloaterWindow has to store the anchor before ShowFloaterWindow, which
 * makes the arrow first and then creates the form with this object as its ref con. Through that
 * pointer KXFormFloaterWindowProc finds the object again: it places the window on kFormCreate,
 * then places it once more and loads the hosted control on kFormShown. The TxnHistoryHelper
 * singleton supplies the owner, the control's library and its data, so it must hold them
 * beforehand.
 */
#include "src/framework/floaterwindow.h"

#include <cerrno>

#include "host/ground/base/arrowshape.h"
#include "host/ground/baseruntime/ops.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/hostedcontrols.h"
#include "host/screen/screenengine/keycodes.h"
#include "src/framework/module.h"
#include "src/framework/txnhistoryhelper.h"
#include "src/framework/usageevents.h"

namespace {

constexpr WPARAM kCloseBox = 0xF060;
constexpr int16_t kControl = 24501, kLoading = 24503;

}  // namespace

bool CHangerWindow::ShowHangerWindow(HWND owner) {
    if (!owner) {
        KX_LOG(4, 5)("FloaterWindow::Form handle not passed");
        return false;
    }
    // The arrow gets a strip kHeight high right under the anchor: {100, 50, 180, 70} gives {100,
    // 70, 180, 90}. Its shape can be set only afterwards, as that needs m_hWnd.
    if (CreateEx({anchor.left, anchor.bottom, anchor.right, anchor.bottom + kHeight}, owner)) {
        SetArrowShape(m_hWnd, {int16_t(kHeight), int16_t(kHeight)});
        return true;
    }
    KX_LOG(4, 5)("FloaterWindow::Unable to Create hanger window, errorcode=%ld", errno);
    return false;
}

bool CFloaterWindow::InitializeFloaterWindow(const RECT& anchor) {
    // Both copies are needed, since the arrow and the window work out their places separately.
    m_anchor = m_hanger.anchor = anchor;
    return true;
}

bool CFloaterWindow::ShowFloaterWindow(int16_t layout, FormProc procedure) {
    HWND owner = TxnHistoryHelper::GetInstance()->GetOwner();
    if (!m_hanger.ShowHangerWindow(owner)) {
        KX_LOG(0, 6)("FloaterWindow::Unable to create hanger window");
        return false;
    }
    m_hanger.ShowWindow(kShow);
    int16_t result = kObjCancel;
    FormWinCreate(GetTabrixInstance(), layout, procedure, nullptr, owner, this, 1, &result, {});
    // The form has closed by now. Unloading any earlier would take the code away from a control
    // still on screen. The pointer is null if no control was loaded.
    if (m_library) FreeLibrary(m_library);
    m_library = nullptr;
    if (!DestroyHangerWindow()) KX_LOG(4, 5)("FloaterWindow::Unable to show hanger window");
    return true;
}

// The point of the arrow touches the middle of the anchor, and a fifth of the window lies to its left.
bool CFloaterWindow::Place(FormWinTag* window) const {
    constexpr int32_t kOverlap = 2;
    int16_t width = 0;
    FormWinGetSize(window, &width, nullptr);
    // With an anchor from 100 to 180 and a window 500 wide, left is 100 + 40 - 100 = 40, so 100 of
    // the 500 lie before the middle at 140.
    const int32_t left = m_anchor.left + (m_anchor.right - m_anchor.left) / 2 - width / 5;
    const int32_t top = m_anchor.bottom + CHangerWindow::kHeight - kOverlap;
    return SetWindowPos(FormWinGetWindow(window), nullptr, left, top, 0, 0,
                        kPlaceKeepsSize | kPlaceKeepsOrder | kPlaceActivatesNone);
}

bool CFloaterWindow::ShowControl(FormWinTag* window) {
    FormObjTag* control = FormWinGetObjHandle(window, kControl);
    // A layout without the control counts as success, and m_library stays null.
    if (!control) return true;
    const TxnHistoryHelper& history = *TxnHistoryHelper::GetInstance();
    const uint32_t data[] = {history.GetKind(), history.GetTransaction()};
    m_library = FOShowWPFWithData(control, history.GetLibrary().c_str(), history.GetEntry().c_str(), data);
    if (!m_library) {
        KX_LOG(4, 5)("TxnHist::Error occurred in callback function,error=%ld", errno);
        return false;
    }
    int16_t width = 0, height = 0;
    FormWinGetSize(window, &width, &height);
    FormObjPosition(control, {0, 0, width, height});
    // Done last, so the loading object stays visible when the library can't be loaded.
    FormWinHideObj(window, kLoading);
    return true;
}

namespace {

void TellUsage() {
    constexpr int32_t kHistorySeen = 221;
    TrackUsage([] {
        if (UsageTracker* tracker = UsageEventsGetTracker())
            tracker->RecordText(kHistorySeen, "EventSource=InvoiceStatusTracker,EventId=SeeHistoryclicked",
                                0);
    });
}

void Fill(CFloaterWindow& floater, FormWinTag* window) {
    KX_LOG(0, 6)("TxnHist::Loading the IST WPF control and data");
    if (!floater.Place(window)) {
        KX_LOG(4, 5)("TxnHist::SetWindowPos failed in FRM_FIRSTSHOWN");
        return;
    }
    floater.ShowControl(window);
    KX_LOG(0, 6)("TxnHist::Loading IST WPF control and data is completed");
}

}  // namespace

int64_t KXFormFloaterWindowProc(FormWinTag* window, FormEventType event, FormObjTag*, int16_t, int64_t d1,
                                int64_t) {
    auto& floater = *static_cast<CFloaterWindow*>(FormWinGetRefCon(window));
    switch (event) {
        case kFormCreate:
            floater.Place(window);
            TellUsage();
            return 0;
        case kFormKey:
            if (*reinterpret_cast<KeyEvenInfoTag*>(d1)->key != kKeyEscape) return 0;
            // Posted rather than sent, so this handler returns before the window handles the
            // command.
            PostMessageA(FormWinGetWindow(window), kWmSysCommand, kCloseBox, 0);
            return 1;
        case kFormHelpTopic:
            *reinterpret_cast<Util::TString*>(d1) = "article000138";
            return 1;
        case kFormShown:
            Fill(floater, window);
            return 0;
        default:
            return 0;
    }
}
