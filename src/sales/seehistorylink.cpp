// The link to what has happened to an invoice stands right behind the window's title, so it moves with that.

#include <algorithm>
#include <chrono>

#include "host/books/commonkit/switches.h"
#include "host/ground/baseruntime/ops.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/view.h"
#include "src/sales/invoice.h"
#include "src/sales/invoiceobjects.h"

using namespace InvoiceObjects;

namespace {

constexpr int32_t kGap = 10, kLeastRoom = 40;

using Clock = std::chrono::steady_clock;
void LogTime(const char* what, Clock::time_point start) {
    const std::chrono::duration<double> passed = Clock::now() - start;
    KX_LOG(0, 6)("***ShowSeeHistoryLink %s Time = %f secs***", what, passed.count());
}

bool IsEmailTracked() {
    static const bool isOn = KillSwitchHelper::IsFeatureEnabled("EmailTrackingService", "IsEnabled");
    return isOn;
}

bool IsSamePlace(const RECT& a, const RECT& b) {
    return a.left == b.left && a.top == b.top && a.right == b.right && a.bottom == b.bottom;
}

// The title gives way to the link when both would reach the date.
void MakeRoom(FormMgrTag* manager, FormObjTag* title, int32_t textWidth) {
    const RECT link = FormMgrGetObjRect(manager, kSeeHistory);
    const int32_t room =
        FormMgrGetObjRect(manager, kDate).right - (link.right - link.left) - textWidth - title->rect.left;
    if (room >= kLeastRoom) return;
    RECT place = title->rect;
    place.right -= room > 0 ? room : kLeastRoom;
    FormObjPosition(title, place);
}

}  // namespace

bool CInvoiceUI::IsSeeHistoryEnabled() const {
    if (!IsEmailTracked()) return false;
    if (!GetTransaction()) {
        KX_LOG(4, 5)("TxnHist::Transaction found to be NULL");
        return false;
    }
    return Invoice().GetEditState() == kEditStored && !Invoice().GetPending() && !Invoice().IsVoid();
}

void CInvoiceUI::ShowSeeHistoryLink() {
    const Clock::time_point start = Clock::now();
    if (!IsSeeHistoryEnabled()) {
        FormWinHideObj(GetHFormWin(), kSeeHistory);
        LogTime("Feature disabled", start);
        return;
    }
    FormWinShowObj(GetHFormWin(), kSeeHistory);
    const FormObjTag* title = GetFormObjHandle(kTitle);
    if (!title) return;
    const bool isSame =
        m_history.title == title->title && !m_history.isOutdated && IsSamePlace(m_history.place, title->rect);
    if (!isSame) {
        PlaceSeeHistoryLink();
        m_history = {title->title, false, title->rect};  // as it was narrowed
    }
    LogTime(isSame ? "Execution with NO Autofit" : "Full Execution with Autofit", start);
}

void CInvoiceUI::PlaceSeeHistoryLink() {
    FormMgrTag* manager = GetFormMgr();
    FormObjTag* title = GetFormObjHandle(kTitle);
    const int32_t left = title->rect.left;
    int32_t linkLeft = left;
    if (title->IsShown() && !title->title.IsEmpty()) {
        const int32_t textWidth =
            std::min(GetEngineView().TextWidth(title), title->rect.right - title->rect.left);
        MakeRoom(manager, title, textWidth);
        linkLeft = left + textWidth + kGap;
    }
    RECT place = FormMgrGetObjRect(manager, kSeeHistory);
    const int32_t right = linkLeft - place.left;
    place.left += right;
    place.right += right;
    FormObjPosition(GetFormObjHandle(kSeeHistory), place);
}
