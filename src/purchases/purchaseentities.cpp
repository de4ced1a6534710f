// A bill or a check with lines for other companies of the group: its total, the stamp that tells what became
// of it, and the buttons that are not for it.

#include <algorithm>

#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/colours.h"
#include "host/books/companygroupdata/multientitydbmanager.h"
#include "host/books/companygroupdriver/multientitydriver.h"
#include "host/books/settingsstore/landedcost.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/bill.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "src/purchases/purchaseeditform.h"
#include "src/purchases/purchasetexts.h"

using namespace PurchaseObject;
using Form = CPurchaseTransactionEditForm;

bool Form::TakesEntityLines() const {
    return (GetView() == TVIEW_BILL || GetView() == TVIEW_CHECK) && MultiEntityDriver::IsFeatureEnabled(0, 0);
}

bool Form::GetMultiEntityEnabled() const {
    return GetTransaction()->IsMultiEntityTxn() > 0;
}

void Form::SetMultiEntityEnabled(bool on) {
    // Asking for true is not enough: in another view than bill or check, or with the feature off,
    // the transaction is marked as not intercompany.
    GetTransaction()->SetMultiEntityTxn(on && TakesEntityLines());
}

void Form::UpdateMultiEntityTabTotal() {
    if (GetMultiEntityEnabled()) SetTabTotal(kEntityTab, GetTransaction()->GetMETotal(), false);
}

void Form::TellNotForMultiEntity() {
    constexpr int32_t kNotAvailable = 3029;
    TellAboutIntercompany(kNotAvailable, "Intercompany transactions");
}

// --- The stamp ---

namespace {

// A row's position is the status number itself: status 2 picks the third row, FAILED, with help
// 3012. A row put in between would shift the texts of those after it.
struct Stamp {
    const char* text;
    // A COLORREF has blue in its high byte and red in its low one: 0x1E2BD5 is red 0xD5, green
    // 0x2B, blue 0x1E, so a red.
    COLORREF colour;
    int32_t help;  // what its icon tells; 0: it has none
};
// By the status of the transaction.
constexpr Stamp kStamps[] = {
    {"NOT SENT", 0x726C6B, 0}, {"PENDING", 0xFF9600, 0},     {"FAILED", 0x1E2BD5, 3012},
    {"APPROVED", 0x1CA02C, 0}, {"REJECTED", 0x1E2BD5, 3013},
};

// Takes the status of the first entry that was read and gives null when reading fails or the
// status has no row, so callers must be ready for no stamp.
const Stamp* ReadStamp(uint32_t recNum) {
    std::vector<DMMultiEntityTransaction::DBMultiEntityTransaction> reached;
    const Util::Status read =
        MultiEntityDBManager::MultiEntityDBManager::GetTransactionWithTargets(recNum, reached);
    // An empty list counts as not sent. A failed read may leave it empty too, which is why the
    // next test also asks whether reading succeeded.
    const int32_t status = reached.empty() ? DMMultiEntityTransaction::kNotSent : reached.front().status;
    if (read.Succeeded() && status >= 0 && status < int32_t(std::size(kStamps))) return &kStamps[status];
    KX_LOG(4, 5)
    ("MULTIENTITY_ERROR::unsupported status %d obtained %s", status, read.GetFormatStr().c_str());
    return nullptr;
}

}  // namespace

FOBinderVoidStar* Form::TextFieldBinder() {
    return MakeBinder<Util::TString>(this, &Form::GetStampStatusText);
}

// Label and frame follow the flag alone. Status and icon also depend on what is stored, so showing
// them is left to the update, while hiding needs no read.
void Form::ShowOrHideMultiEntityStamp(bool show) {
    ShowObjects({kStampLabel, kStampFrame}, show);
    show ? UpdateMultiEntityStampStatus() : HideObjects({kStampStatus, kStampIcon});
}

void Form::UpdateMultiEntityStampStatus() {
    const Stamp* stamp = ReadStamp(GetTransaction()->GetRecNum());
    // Kept in the member because the bound field shows it and the help dialog finds its row by it.
    m_stampStatus = stamp ? stamp->text : "";
    ShowObjects({kStampStatus}, stamp != nullptr);
    ShowObjects({kStampIcon}, stamp && stamp->help);
    if (!stamp) return;
    constexpr GlueColorTag kLightGrey{0xFC17, 0xFC17, 0xFC17};
    FormWinSetObjColor(GetHFormWin(), kStampStatus, kLightGrey, 0, GlueColorRefToColor(stamp->colour), 1);
    // The field gets its text through TextFieldBinder, so it has to be drawn again after the
    // member has changed.
    FormMgrRefreshObj(GetOwnManager(), kStampStatus);
}

void Form::ShowMultiEntityHelpDialog() {
    for (const Stamp& stamp : kStamps) {
        // The text leads back to the row, so the texts must stay distinct. FAILED and REJECTED are
        // the two with a help number.
        if (stamp.help && m_stampStatus == stamp.text)
            TellAboutIntercompany(stamp.help, "Intercompany transactions");
    }
}

// --- Buttons ---

bool Form::OffersTime() const {
    const auto* purchase = dynamic_cast<const CPurchaseTransaction*>(GetTransaction());
    return purchase && purchase->TimeActivitiesApply() && purchase->GetName().IsNonEmployee() &&
           !GetMultiEntityEnabled();
}

// Must run after the transaction's intercompany flag is set, since OffersTime reads it. For a
// check with the lines on, the ribbon gets clearSplits=0, selectPO=0, duplicate=0, timeBtn=0,
// memorize=0 and batchTransactions=0.
void Form::EnableOrDisableButtonsNotForMultiEntity(bool isOn) {
    const int off = !isOn;
    Util::TString state, more;
    state.Format("clearSplits=%d;selectPO=%d;duplicate=%d;timeBtn=%d;memorize=%d;", off, off, off,
                 off && OffersTime(), off);
    EnableObjects({kClearSplits, kSelectOrder}, off);
    if (GetView() == TVIEW_BILL) {
        // On a stored bill these two buttons are left as they are.
        if (GetTransaction()->GetEditState() == kEditNew) EnableObjects({kCredit, kBillReceived}, off);
        const bool hasLandedCost = CLandedCostLauncher::IsLandedCostFeatureEnabled();
        const auto* bill = dynamic_cast<const CBill*>(GetTransaction());
        // Unapplying and printing without landed cost are offered just for a bill whose landed
        // cost is calculated; neither depends on the intercompany switch.
        const bool isApplied = hasLandedCost && bill && bill->IsLandedCostCalculated() == 1;
        more.Format("recvItems=%d;landedCost=%d;UnApplyLandedCost=%d;PrintWithoutLandedCost=%d;",
                    StockPrefs().GetEnhancedInventoryReceiving(), hasLandedCost, isApplied, isApplied);
    }
    if (GetView() == TVIEW_CHECK) more.Format("batchTransactions=%d;", off);
    TellRibbon((state + more).c_str());
}
