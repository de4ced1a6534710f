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

constexpr int32_t kGap = 4;

using Clock = std::chrono::steady_clock;
void LogTime(const char* what, Clock::time_point start) {
    const std::chrono::duration<double> passed = Clock::now() - start;
    KX_LOG(0, 6)("***ShowSeeHistoryLink %s Time = %f secs***", what, passed.count());
}

bool IsEmailTracked() {
    // Asked once and kept while the program runs, so a switch that changes later counts only after
    // a restart.
    static const bool isOn = KillSwitchHelper::IsFeatureEnabled("EmailTrackingService", "IsEnabled");
    return isOn;
}

bool IsSamePlace(const RECT& a, const RECT& b) {
    return a.left == b.left && a.top == b.top && a.right == b.right && a.bottom == b.bottom;
}

// The title leaves the link room before the date, also on invoices that have none yet: there it has one size.
void MakeRoom(FormMgrTag* manager, FormObjTag* title) {
    const RECT link = FormMgrGetObjRect(manager, kSeeHistory);
    RECT place = title->rect;
    // One gap is for each side of the link. With the date at 600 and a link 80 wide the title ends
    // at 600 - 80 - 8 = 512; the link can then reach from 516 to 596.
    place.right = FormMgrGetObjRect(manager, kDate).left - (link.right - link.left) - 2 * kGap;
    if (!IsSamePlace(place, title->rect)) FormObjPosition(title, place);
}

}  // namespace

bool CInvoiceUI::IsSeeHistoryEnabled() const {
    if (!IsEmailTracked()) return false;
    if (!GetTransaction()) {
        KX_LOG(4, 5)("TxnHist::Transaction found to be NULL");
        return false;
    }
    // Only an invoice that is stored, neither pending nor void, has the link; a new or edited one
    // loses it until it is stored.
    return Invoice().GetEditState() == kEditStored && !Invoice().GetPending() && !Invoice().IsVoid();
}

void CInvoiceUI::ShowSeeHistoryLink() {
    const Clock::time_point start = Clock::now();
    FormObjTag* title = GetFormObjHandle(kTitle);
    // Narrowing comes first, also when the link will be hidden, because the comparison below and
    // PlaceSeeHistoryLink both rely on the narrowed title.
    if (title && IsEmailTracked()) MakeRoom(GetFormMgr(), title);
    if (!IsSeeHistoryEnabled()) {
        FormWinHideObj(GetHFormWin(), kSeeHistory);
        LogTime("Feature disabled", start);
        return;
    }
    FormWinShowObj(GetHFormWin(), kSeeHistory);
    if (!title) return;
    // Measuring the text is saved as long as title, outdated mark and place are the same as last
    // time.
    const bool isSame =
        m_history.title == title->title && !m_history.isOutdated && IsSamePlace(m_history.place, title->rect);
    if (!isSame) {
        PlaceSeeHistoryLink();
        m_history = {title->title, false, title->rect};  // as it was narrowed
    }
    LogTime(isSame ? "Execution with NO Autofit" : "Full Execution with Autofit", start);
}

void CInvoiceUI::PlaceSeeHistoryLink() {
    const FormObjTag* title = GetFormObjHandle(kTitle);
    int32_t linkLeft = title->rect.left;
    if (title->IsShown() && !title->title.IsEmpty())
        linkLeft = std::min(linkLeft + GetEngineView().TextWidth(title), title->rect.right) + kGap;
    RECT place = FormMgrGetObjRect(GetFormMgr(), kSeeHistory);
    // This is the distance to move, negative for a move to the left; adding it to both edges keeps
    // the link's width.
    const int32_t right = linkLeft - place.left;
    place.left += right;
    place.right += right;
    FormObjPosition(GetFormObjHandle(kSeeHistory), place);
}
