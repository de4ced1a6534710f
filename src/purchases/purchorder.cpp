/*
 * Runs the window of a purchase order on top of CStyleUI, which does the common work before most
 * steps here add their own. EditPurchaseOrder finds the order and opens the window; from OnCreate
 * to OnDestroy the window is subscribed to the order's status, amount, exchange rate and drop-ship
 * name. UpdateDisplay brings the fields, stamps and approval parts in line with the order, and the
 * ribbon is told its state in short "key=value;" strings.
 */
#include "src/purchases/purchorder.h"

#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/commonkit/filters.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/readonlywindows.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/hostedcontrols.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/signoff/approvals.h"
#include "src/edit/tedit.h"
#include "src/framework/confirmingedits.h"
#include "src/framework/formopening.h"
#include "src/framework/notifications.h"
#include "src/styleforms/styleobjects.h"
#include "src/styleforms/stylewindows.h"

namespace {

using Stamp = std::pair<int32_t, int16_t>;  // a status and its object

// ShowOnly shows the stamp beside the order's status and hides the others in the list. A status
// that is missing here, such as kNoStamp, hides them all.
constexpr Stamp kWarehouseStamps[] = {
    {CPurchaseOrderStatus::kSentForReceiving, 895},
    {CPurchaseOrderStatus::kNotReceived, 896},
    {CPurchaseOrderStatus::kReceivedPartially, 898},
    {CPurchaseOrderStatus::kInProgress, 899},
};
constexpr Stamp kApprovalStamps[] = {
    {kApprovalDraft, 904}, {kApprovalPending, 905}, {kApproved, 906},
    {kRejected, 907},      {kApprovedByRule, 908},  {kRejectedByRule, 909},
};

// False: none of them is for that status.
bool ShowOnly(FormWinTag* window, std::span<const Stamp> stamps, int32_t status) {
    // Visits every stamp without stopping at the match, because the one shown before must also be
    // hidden.
    for (const auto& [shownAt, stamp] : stamps) FormWinSetObjShown(window, stamp, shownAt == status);
    return std::ranges::find(stamps, status, &Stamp::first) != stamps.end();
}

// What goes to a customer never lies at a site of the company.
struct SiteSelectionFilter : CFilter {
    bool ElementIn(const CAbstractEdListElement& site) const override {
        return !IsSiteDropShipSite(site.GetRecNum());
    }
};

}  // namespace

// Gives null when no order can be had for the window or record, and then no form is opened.
HWND EditPurchaseOrder(TEditTag* edit, uint32_t recNum) {
    auto* order = TransactionForWindow<CPurchaseOrder>(edit, recNum);
    return order ? ShowStyleForm(std::make_unique<CPurchOrderUI>(order), recNum) : nullptr;
}

// Ties three fields to binders of the order itself. Other objects must go on to CStyleUI, or the
// common fields would lose their binding.
FieldEntry CPurchOrderUI::GetOwnField(int16_t objId) {
    switch (objId) {
        case kClosedBox:
            return {kFieldCheck, Order().ClosedBinder()};
        case kDropShipTo:
            return {kFieldElementAdd, Order().ShipToNameBinder()};
        case kSite:
            return {kFieldElement, Order().SiteBinder()};
        default:
            return CStyleUI::GetOwnField(objId);
    }
}

// --- Its life ---

void CPurchOrderUI::SubscribeToOrder(bool on) {
    CPurchaseOrder& order = Order();
    // The functors are built the same way for both directions, since unadvising has to name the
    // same object and method that were advised.
    const CBFunctor0 status(this, &CPurchOrderUI::OnPOStatusChanged);
    const CBFunctor0 amount(this, &CPurchOrderUI::RefreshHomeTotal);
    const CBFunctor0 rate(this, &CPurchOrderUI::OnExchangeRateChanged);
    const CBFunctor0 receiver(static_cast<CStyleUI*>(this), &CStyleUI::NameChanged);
    if (on) {
        order.AdviseStatus(status);
        order.AdviseAmount(amount);
        order.GetCurrencyHelper()->AdviseChanged(rate);
        order.AdviseDropShipName(receiver);
    } else {
        order.UnadviseStatus(status);
        order.UnadviseAmount(amount);
        order.GetCurrencyHelper()->UnadviseChanged(rate);
        order.UnadviseDropShipName(receiver);
    }
}

bool CPurchOrderUI::OnCreate() {
    constexpr size_t kContextSize = 512;
    const bool isMade = CStyleUI::OnCreate();
    // OnDestroy undoes this without asking whether creation succeeded, so it is done whatever
    // CStyleUI::OnCreate returned.
    SubscribeToOrder(true);
    FOEditAddFilter(GetFormObjHandle(kSite), new SiteSelectionFilter);
    FormWinAcceptBarcodes(GetHFormWin());
    char preferences[kContextSize] = "";
    Getpreferenceforforms(preferences);
    // The joined string is a temporary that lives until the end of the whole statement, so its
    // characters remain valid during the call. The library handle that comes back is released at
    // once and not kept.
    FreeLibrary(FOShowWPFWithData(GetFormObjHandle(kStrip), "ManagedExtensions.dll",
                                  "LaunchKXFormNavBarFormControl",
                                  (Util::TString("PURCHASEORDER;") + preferences).c_str()));
    CNotifyNudgeHighlighter(GetWindow(), "PurchaseOrderFormOpen").NotifyAll();
    return isMade;
}

void CPurchOrderUI::OnDestroy() {
    // Comes before the base class takes its part down, so the order cannot call into a window that
    // is half gone.
    SubscribeToOrder(false);
    CStyleUI::OnDestroy();
}

bool CPurchOrderUI::OnGetData() {
    if (!CStyleUI::OnGetData()) return false;
    UpdateAttachmentButton();
    FormWinHideObj(GetHFormWin(), kCompareHint);
    const CPurchaseOrder& order = Order();
    Util::TString state;
    // The values must stand in the order of the keys. A new order sends Disabled=1, and a recorded
    // one sends Disabled=0.
    state.Format("email=%d;print=%d;closed=%d;Disabled=%d;EnableViewVendorPrice=%d;approvalListVisible=%d;",
                 GetToBeSent(), order.GetToPrintFlag(), order.GetClosed(), order.GetEditState() == kEditNew,
                 StockPrefs().CanShowAlternateVendorsUI(), Approvals::IsApprovalApplicable());
    TellRibbon(state.c_str());
    return true;
}

int32_t CPurchOrderUI::OnUndo() {
    const int32_t result = CStyleUI::OnUndo();
    // Undoing can bring back another closed state, which the ribbon does not see by itself. The
    // other keys are not sent again.
    TellRibbon("closed=%d;", Order().GetClosed());
    return result;
}

// --- What the user changes ---

void CPurchOrderUI::OnDataChanged(int16_t objId) {
    CStyleUI::OnDataChanged(objId);
    // The helper is updated only when several currencies are in use; without them a change of rate
    // ends here.
    if (objId == kRate && PrefGetPrefHandle()->GetUseMultiCurrency())
        Order().GetCurrencyHelper()->Update(true);
    if (objId != kSite) return;
    ProposeBins();
    OnCustFieldChanged();
}

bool CPurchOrderUI::OnDatePickDateClicked(int16_t objId, DateType32* date) {
    // Picking the date the order already has changes nothing, so the order is not touched and
    // false is returned.
    if (objId != StyleObjects::kDate || *date == Order().GetDate()) return false;
    Order().SetDate(*date);
    return true;
}

bool CPurchOrderUI::HandleValidateReturn(HRESULT code) {
    constexpr int16_t kNoVendor = 30202;
    // A missing name is told as a missing vendor and points to that field. True means that the
    // user has been told; other codes are left to the base class.
    if (code != kErrNoName) return CStyleUI::HandleValidateReturn(code);
    FormWinWarnMsg(GetKXWinInstance(), GetHFormWin(), kVendor, kTextsWarnings, kNoVendor);
    return true;
}

bool CPurchOrderUI::HandlePromptForClasses() {
    // The prompt appears only if a class is missing, as the second call is skipped when the first
    // is true. Its answer then decides.
    return AreTransactionClassesDefined(kClassesBelowFirstLine) ||
           TxnDisplayClassMissingPrompt(kClassMissingOnLines);
}

void CPurchOrderUI::SetCustomStyle(const CCustomStyle& style) {
    // The order must have the new style first, because UpdateDisplay sets the window up from the
    // order.
    Order().SetCustomStyle(style);
    UpdateDisplay(true);
}

// --- How it stands ---

void CPurchOrderUI::UpdateDisplay(bool templateChanged) {
    CStyleUI::UpdateDisplay(templateChanged);
    SetupTaxFields(true);
    SetupMultiCurrencyFields();
    UpdateStatusStamps(false);
    GetPOLevelApprovalStatus();
    ShowProgressColumns();
    OnCustFieldChanged();
    // Stands last, since steps above set the state of objects themselves: UpdateStatusStamps, for
    // one, enables the closed box again.
    CheckAndSetReadOnlyTransactionWindow(GetHFormWin(), &Order());
}

void CPurchOrderUI::UpdateStatusStamps(bool refreshTable) {
    FormWinTag* window = GetHFormWin();
    const bool isRecorded = Order().GetEditState() != kEditNew;
    // A new order counts as open without being asked. An order received in full shows
    // kInFullStamp, no warehouse or closed stamp and no approvals panel, and its closed box is
    // visible but cannot be changed.
    const OrderState state = isRecorded ? Order().GetClosingState() : OrderState::kOpen;
    const bool isOfWarehouse = state == OrderState::kOpen && StockPrefs().IsWarehouseReceiveWorkflowEnabled();
    ShowOnly(window, kWarehouseStamps,
             isOfWarehouse ? CPurchaseOrderStatus::GetOrderFulfillmentStatus(&Order())
                           : CPurchaseOrderStatus::kNoStamp);
    FormWinSetObjShown(window, kInFullStamp, state == OrderState::kInFull);
    FormWinSetObjShown(window, kClosedStamp, state == OrderState::kClosed);
    FormWinSetObjShown(window, kClosedBox, isRecorded);
    FormWinSetObjEnabled(window, kClosedBox, state != OrderState::kInFull);
    ShowApprovalsPanel(isRecorded && state == OrderState::kOpen);
    if (refreshTable) TableDataChanged(GetLineTable(), kClosed);
    if (refreshTable) TableInval(GetLineTable(), 0, 0);
}

void CPurchOrderUI::ShowApprovalsPanel(bool isOpen) {
    // The panel also needs a vendor on the order. The control is launched again with the record
    // number at each call that wants it.
    const bool isWanted = isOpen && Approvals::IsApprovalApplicable() && Order().GetName().IsValid();
    FormWinSetObjShown(GetHFormWin(), kApprovals, isWanted);
    if (!isWanted) return;
    FreeLibrary(FOShowWPFWithData(GetFormObjHandle(kApprovals), "ManagedExtensions.dll",
                                  "LaunchApprovalTabFormControl",
                                  std::to_string(Order().GetRecNum()).c_str()));
}

void CPurchOrderUI::GetPOLevelApprovalStatus() {
    ApprovalsStatus status = kNotUnderApproval;
    if (Approvals::IsApprovalApplicable() &&
        ApprovalsDataLayerAdapter::GetTxnApprovalStatus(Order().GetRecNum(), status).Failed()) {
        KX_LOG(4, 5)("%s Failed to fetch approval status of %u", __func__, Order().GetRecNum());
        // Set again because the failed call was given the variable and may have written to it. The
        // failure is logged, and the order is shown as one that is not under approval.
        status = kNotUnderApproval;
    }
    // ShowOnly sets the stamps first, and its result decides on the label: kApproved shows stamp
    // 906 with the label, while kNotUnderApproval has no stamp and hides both.
    FormWinSetObjShown(GetHFormWin(), kApprovalLabel, ShowOnly(GetHFormWin(), kApprovalStamps, status));
}
