/*
 * Puts a bill on the screen, registers its tab and two receiving commands, and keeps what is shown
 * in step with the bill. InitForm reads the approval status, lets the base set itself up, then
 * shows or hides stamps, labels and buttons; later notices refresh only the parts they touch.
 * m_approval passes from ShowOrHideApprovalsInfo to UpdateKindChoice, and m_isBeingSaved from
 * OnQueryClose to ShowOkToRecordMessage. Landed cost and payment locks are checked before an edit
 * goes on to the base.
 */
#include "src/payables/bill.h"

#include <algorithm>

#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/commonkit/switches.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/links.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/landedcost.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/bill.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/inifiles.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/hostedcontrols.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/multiusermessages.h"
#include "host/services/addonfunctions/multiuseractivity.h"
#include "src/framework/chaincommands.h"
#include "src/framework/formcommands.h"
#include "src/framework/module.h"
#include "src/framework/notifications.h"
#include "src/history/namehistorysubform.h"
#include "src/inventorytools/landedcostutil.h"
#include "src/payables/billstack.h"
#include "src/payables/irsel.h"
#include "src/payables/vendorpurchaseinfo.h"
#include "src/paybills/tilvoutil.h"

using namespace PayableObjects;

// --- Opening ---

namespace {

// These two objects do their work by being constructed when the module loads, so they must stay at
// namespace scope although nothing calls them by name.
const PurchaseTab kTab(kBillTab, TVIEW_BILL, &MakeTabForm<CBillForm, CBill>);
const FormsInitialiser kInitialiser(FormsInitialiser::kBillStack, &CBillForm::InitializeModule);

// Where receipts and bills are kept apart, neither becomes the other, and no bill brings stock in.
class PlainReceivingCommand : public KXGenericCommand {
  public:
    using KXGenericCommand::KXGenericCommand;
    bool IsConstricted(AConstrictorDomain, Util::TString*, bool) const override {
        // The handle is tested first, so the stock preferences are not read when there are no
        // preferences; the commands count as constricted then.
        return !PrefGetPrefHandle() || StockPrefs().GetEnhancedInventoryReceiving();
    }
};

int32_t EnterBillForReceivedItems(const CArguments& arguments, const KXCommandMap*) {
    CName vendor;
    arguments.GetEdListElem("Name", vendor);
    ReceiveBillForItems(vendor, kMenuBillForItems);
    return kOk;
}

// The result starts as kOk and is passed by reference, so a failure that EditTransWithArgs writes
// there reaches whoever ran the command.
int32_t ReceiveItemsWithBill(const CArguments& arguments, const KXCommandMap* map) {
    int32_t result = kOk;
    EditTransWithArgs(TVIEW_BILL, kMenuItemsWithBill, arguments, map, result);
    return result;
}

}  // namespace

HRESULT CBillForm::InitializeModule() {
    HINSTANCE module = GetTabrixInstance();
    // The && stops at the first command that can't be added: if bill_for_itemreceipts fails,
    // bill_items_tab is not even tried, and the caller gets kErrFailure.
    const bool areAdded =
        KXCommands.Add(
            new PlainReceivingCommand(module, "bill_for_itemreceipts", &EnterBillForReceivedItems)) &&
        KXCommands.Add(new PlainReceivingCommand(module, "bill_items_tab", &ReceiveItemsWithBill));
    return areAdded ? kOk : kErrFailure;
}

CBillForm::CBillForm(CTransactionForm* stack, CBill* bill) : CBillBaseForm(stack, bill) {}

CBill& CBillForm::Bill() const {
    // The cast is unchecked. It holds because the constructor takes nothing but a CBill, so the
    // transaction of this form must remain one.
    return static_cast<CBill&>(*GetTransaction());
}

int64_t CBillForm::OnGetOffsets(SubFormTag* subForm) {
    return BindLayout(subForm, kBillTab);
}

FieldEntry CBillForm::BindObject(int16_t id) {
    switch (id) {
        case kDueDate:
            return {kFieldDate, Bill().DueDateBinder()};
        case kDiscountDate:
            return {kFieldDateShown, Bill().DiscountDateBinder()};
        case kTerms:
            return {kFieldElementAdd, Bill().TermsBinder()};
        default:
            // Ids that are not special to a bill have to reach the base, or their fields would
            // lose their binding.
            return CBillBaseForm::BindObject(id);
    }
}

void CBillForm::WatchTransaction(bool on) {
    CBillBaseForm::WatchTransaction(on);
    // The functor is built anew at each call, so unadvising depends on the same object and method
    // being named as when advising. Change both uses together.
    const CBFunctor0 terms(this, &CBillForm::ShowOrHideDiscountDate);
    on ? Bill().AdviseTerms(terms) : Bill().UnadviseTerms(terms);
}

// --- How the bill stands ---

void CBillForm::InitForm() {
    // This sets m_approval, which UpdateKindChoice reads, so it comes before the base gets a
    // chance to set up the choices.
    ShowOrHideApprovalsInfo();
    CBillBaseForm::InitForm();
    ShowObjects({kBillReceived}, !IsEnhanced(TVIEW_BILL));
    PlaceReceivingButtons();
    UpdatePaidStamp();
    ShowOrHideDiscountDate();
    ShowOrHideLandedCostLabels();
    ShowApprovalsPanel();
    CNotifyNudgeHighlighter(GetWindow(), "BillFormOpen").NotifyAll();
}

// Where receipts are apart, Show PO takes the place of Receive All.
void CBillForm::PlaceReceivingButtons() {
    constexpr int32_t kGap = 8;
    if (IsEnhanced(TVIEW_BILL)) HideObjects({kReceiveAll});
    // The rectangle of Receive All is still needed after the button is hidden, as it is the anchor
    // for Show PO in both layouts.
    const RECT receiveAll = OwnObject(kReceiveAll)->rect;
    RECT place = OwnObject(kShowOrder)->rect;
    const int32_t width = place.right - place.left;
    // Only the left edge depends on the layout; the width is kept. With Receive All from 100 to
    // 180 and Show PO 72 wide, Show PO runs from 100 to 172 where receipts are apart, and from 188
    // to 260 elsewhere.
    place.left = IsEnhanced(TVIEW_BILL) ? receiveAll.left : receiveAll.right + kGap;
    place.right = place.left + width;
    FormObjPosition(OwnObject(kShowOrder), place);
}

void CBillForm::OnAmountChanged() {
    CBillBaseForm::OnAmountChanged();
    // The stamp depends on the amount as well as on payment, so a new amount can bring it up or
    // take it away.
    UpdatePaidStamp();
}

// It may have been paid in another window.
void CBillForm::OnNotifyTransChanged(const CNotifyDataTransChanged* data) {
    CBillBaseForm::OnNotifyTransChanged(data);
    // Notices of another kind, those with edit set and those about other records end here; the
    // base has seen them all by then.
    if (data->kind != kTransChangedToo || data->edit || data->recNum != Bill().GetRecNum()) return;
    UpdatePaidStamp();
    UpdateKindChoice();
}

// A bill that is being entered follows its terms; a stored one stays due when it was.
bool CBillForm::EdListElementChanged(const CNotifyDataEdListElementForUI* data) {
    const bool isDealtWith = CBillBaseForm::EdListElementChanged(data);
    // The element is tested for null before its record number is read. Terms other than those of
    // this bill leave the field and the dates alone.
    const bool isOfItsTerms = data->listType == kTermList && data->element &&
                              data->element->GetRecNum() == Bill().GetTerms().GetRecNum();
    if (isOfItsTerms) FormMgrRefreshObj(GetOwnManager(), kTerms);
    // While the transaction is being recorded the dates are left as they are, so that the notice
    // can't alter them in the middle of a save.
    if (isOfItsTerms && (IsNew() || Bill().IsLocked()) && !Bill().RecordingTransaction())
        Bill().WorkOutDates();
    return isDealtWith;
}

void CBillForm::UpdatePaidStamp() {
    // A bill of zero gets no stamp, even if IsPaid says yes, since nothing was owed on it.
    ShowObjects({kPaidStamp}, IsNonZero(Bill().GetAmount()) && Bill().IsPaid());
}

void CBillForm::ShowOrHideDiscountDate() {
    ShowObjects({kDiscountDateLabel, kDiscountDate}, Bill().GetTerms().IsValid());
}

void CBillForm::ShowOrHideLandedCostLabels() {
    constexpr int16_t kIncludesLandedCost = 587, kIsShippingBill = 588, kIsAdjusted = 589;
    // All three labels are cleared first, also when the feature is off, so none lingers from an
    // earlier state. At most one comes back: a calculated landed cost wins over an adjustment, and
    // that over a shipping bill.
    HideObjects({kIncludesLandedCost, kIsShippingBill, kIsAdjusted});
    if (!CLandedCostLauncher::IsLandedCostFeatureEnabled()) return;
    if (Bill().IsLandedCostCalculated()) {
        ShowObjects({kIncludesLandedCost});
    } else if (Bill().IsLandedCostCalculatedForCAP()) {
        ShowObjects({kIsAdjusted});
    } else if (Bill().IsShippingBill()) {
        ShowObjects({kIsShippingBill});
    }
}

// --- Approval ---

namespace {

struct StatusLook {
    ApprovalsStatus status;
    const char* text;
    COLORREF colour;
};
// A COLORREF holds blue, green and red from the high byte down, the reverse of web notation:
// kOrange, 0x006AFF, is red FF, green 6A and blue 00.
constexpr COLORREF kGrey = 0x726C6B, kOrange = 0x006AFF, kGreen = 0x1CA02C, kRed = 0x1E2BD5;
// Searched by status in ShowOrHideApprovalsInfo. A status without a row here is still kept in
// m_approval, but the form shows no label for it.
constexpr StatusLook kStatusLooks[] = {
    {kApprovalDraft, "DRAFT", kGrey},
    {kApprovalRequested, "REQUESTED", kOrange},
    {kApprovalPending, "PENDING APPROVAL", kOrange},
    {kApproved, "APPROVED", kGreen},
    {kRejected, "REJECTED", kRed},
    {kApprovedByRule, "AUTO APPROVED", kGreen},
    {kRejectedByRule, "AUTO REJECTED", kRed},
    {kApprovalDeleted, "DELETED", kRed},
};

}  // namespace

void CBillForm::ShowOrHideApprovalsInfo() {
    // The draft status and the hidden labels are the fallback: they stand if approvals don't apply
    // or the status can't be read. This also wipes what an earlier call left.
    m_approval = kApprovalDraft;
    HideObjects({kStatusLabel, kStatus});
    if (!Approvals::IsApprovalApplicable()) return;
    ApprovalsStatus status = kNotUnderApproval;
    const Util::Status read = ApprovalsDataLayerAdapter::GetTxnApprovalStatus(Bill().GetRecNum(), status);
    if (read.Failed()) {
        KX_LOG(4, 5)
        ("%s Failed to fetch approval status %s", "CBillForm::ShowOrHideApprovalsInfo",
         read.GetFormatStr().c_str());
        return;
    }
    // Stored before the table is searched, because UpdateKindChoice needs the status even when
    // there is no text for it.
    m_approval = status;
    const auto look = std::ranges::find(kStatusLooks, status, &StatusLook::status);
    if (look == std::end(kStatusLooks)) return;
    constexpr COLORREF kWhite = 0xFFFFFF;
    SetObjectTitle(kStatus, look->text);
    FormWinSetObjColor(GetHFormWin(), kStatus, GlueColorRefToColor(kWhite), 0,
                       GlueColorRefToColor(look->colour), 1);
    ShowObjects({kStatusLabel, kStatus});
}

void CBillForm::ShowApprovalsPanel() {
    // All three must hold: a history subform beside the form, approvals in use, and a valid
    // vendor. The object is hidden otherwise, and the control is not launched.
    const bool isWanted =
        Stack().GetNameHistorySubform() && Approvals::IsApprovalApplicable() && GetName().IsValid();
    ShowObjects({kApprovals}, isWanted);
    if (!isWanted) return;
    // The control receives the record number as decimal text, and the string has to outlive the
    // call that takes its c_str().
    const std::string number = std::to_string(Bill().GetRecNum());
    FreeLibrary(FOShowWPFWithData(OwnObject(kApprovals), "ManagedExtensions.dll",
                                  "LaunchApprovalTabFormControl", number.c_str()));
}

// --- Becoming a credit or a receipt ---

void CBillForm::UpdateKindChoice() {
    constexpr int32_t kCreditChoice = 17, kReceivedChoice = 18;
    const bool mayChange = m_approval != kApprovalPending && !GetMultiEntityEnabled();
    const TargType& stored = *Bill().GetTEditHandle()->oldT->GetTarget(0);
    // A stored bill counts as unpaid while its whole amount is open. For 500 with 200 paid, 300 is
    // open, the two differ, and it can't become a receipt. A new bill needs no such comparison.
    const bool isUnpaid = IsNew() || OpenTargetBalance(&stored, 1) == stored.GetForeignAmount();
    // While approval is pending, the charge choice stays enabled and the other two are off, so the
    // bill can't change its kind until that is settled.
    EnableObjects({kAsCharge}, m_approval == kApprovalPending || !CanReceiveAgainstPOs());
    EnableObjects({kAsCredit}, mayChange && !CanReceiveAgainstPOs() && IsChangeApproved(kCreditChoice));
    EnableObjects({kBillReceived}, mayChange && isUnpaid && IsChangeApproved(kReceivedChoice));
}

// Answers whether the bill may turn into the given view, and tells the user why not. Without the
// landed cost feature it agrees at once; a calculated landed cost or an adjustment refuses with a
// message of its own; in the remaining case CheckAndDisplayMessage decides.
bool CBillForm::MayBecome(TViewType view) {
    if (!CLandedCostLauncher::IsLandedCostFeatureEnabled()) return true;
    MessageContextContainer message(__FILE__, __LINE__, __func__);
    if (Bill().IsLandedCostCalculated()) {
        Util::TString text;
        text.Format(
            "Some or all items in this transaction includes landed cost. Before moving to %s, select "
            "<b>Remove Landed Cost</b> and try again.",
            view == TVIEW_BILLREFUND ? "Credit" : "Item Receipt");
        message.KXMSG_MessageOHTML(GetKXWinInstance(), nullptr, kIconStop, kButtonsOk, 0, "Bill", text);
        return false;
    }
    if (!Bill().IsLandedCostCalculatedForCAP())  // it may have given some to others
        return SUCCEEDED(CLandedCostUtil().CheckAndDisplayMessage(CLandedCostUtil::kEdit, &Bill()));
    message.KXMSG_MessageO(GetKXWinInstance(), nullptr, kIconStop, kButtonsOk, 0, "Landed cost adjustments",
                           "You can't perform this action as this bill has landed cost adjustments.");
    return false;
}

// --- The vendor and his orders ---

void CBillForm::OfferWhatIsOpen() {
    constexpr int32_t kHasOpenReceipts = 344, kOpenPurchasesTitle = 330, kOpenPurchases = 331;
    const CVendorPurchaseInfoUseDQE vendor(GetName());
    if (IsEnhanced(TVIEW_BILL)) {
        // Where receipts are apart, open orders and open receipts lead to the same offer, so
        // either is enough. Elsewhere only open receipts matter, and they bring a warning.
        OfferOpenPurchases(vendor.HasPOsForBill() || vendor.HasOpenItemReceipts(), kOpenPurchasesTitle,
                           kOpenPurchases);
    } else if (vendor.HasOpenItemReceipts()) {
        KXWarnMsgO(0, KX_HERE, kHasOpenReceipts, false, GetName().GetName());
    }
}

HRESULT CBillForm::OnSelectPO() {
    const HRESULT result = CBillBaseForm::OnSelectPO();
    TrackFeatureLock("FeatureClosed", "PO2Bill");
    return result;
}

// --- Changing and saving ---

bool CBillForm::OnIsEditable(uint8_t* unused) {
    constexpr int16_t kPaidByPartner = 54;
    LockReturnInfoType info;
    // The lock is looked up only with the feature on and in multi-user mode. The lookup fills
    // info, which the message below needs, so info means something only when the bill is locked.
    if (!CTilvoUtil::IsSubFeatureEnabled(kTilvoMultiUserLock) || !MultiUserMode() ||
        !CTilvoUtil::IsBillLockedByTilvo(Bill().GetRecNum(), &info)) {
        return CBillBaseForm::OnIsEditable(unused);
    }
    KX_LOG(4, 5)("Tilvo: Bill is locked for bill payment already. BillNum=%d", Bill().GetRecNum());
    MU_FeatureLockMsg(info, kPaidByPartner).ShowMessage();
    return false;
}

FormQueryCloseActionType CBillForm::OnQueryClose(int16_t button, bool force) {
    // Set just for the length of the base call, in which ShowOkToRecordMessage may be asked. It
    // must be cleared afterwards, or a later close by another button would record without asking.
    m_isBeingSaved = button == kButtonOk || button == kButtonNew || button == kButtonSaveReload;
    const FormQueryCloseActionType answer = CBillBaseForm::OnQueryClose(button, force);
    m_isBeingSaved = false;
    return answer;
}

YNC_Tag CBillForm::ShowOkToRecordMessage(bool* asked) {
    // The question is skipped only if a saving button was pressed and the bill is meant to be
    // saved. Then it is reported as asked and answered with yes; in other cases the base asks.
    if (!m_isBeingSaved || !Bill().IsMeantToBeSaved()) return CBillBaseForm::ShowOkToRecordMessage(asked);
    *asked = true;
    return kAnswerYes;
}

bool CBillForm::OnTableIsEditable(TevraTableTag* table, int64_t row, int16_t column) {
    // Landed cost is checked first and may show its message; the base is not asked once that has
    // refused.
    return SUCCEEDED(CLandedCostUtil().CheckAndDisplayMessage(CLandedCostUtil::kEdit, &Bill())) &&
           CBillBaseForm::OnTableIsEditable(table, row, column);
}

bool CBillForm::OnTableDeleteRow(TevraTableTag* table, int64_t row, int32_t count) {
    // Rows that IsFollowingRows accounts for skip the landed cost check, so its message doesn't
    // come up for them.
    const bool mayGo = IsFollowingRows() ||
                       SUCCEEDED(CLandedCostUtil().CheckAndDisplayMessage(CLandedCostUtil::kEdit, &Bill()));
    return mayGo && CBillBaseForm::OnTableDeleteRow(table, row, count);
}

void CBillForm::FormSaved() {
    constexpr int32_t kTipAboutDocuments = 2659;
    constexpr char kNudge[] = "kxw:launch_PEMBLO_Nudge";
    BillStack().ReportUploadedBill();
    CBillBaseForm::FormSaved();
    if (KillSwitchHelper::IsFeatureEnabled("SNAP_AND_STORE", "ENABLED") &&
        !OneTimeMessageAsked(kTipAboutDocuments))
        CNotifyNudgeHighlighter(nullptr, "BillFormSaved").NotifyAll();
    CArguments arguments;
    arguments.PutString("strFlow", "ExpenseFlow");
    arguments.PutString("strNudgeName", "PEMBLO_BillSave");
    // The command is run only if it is registered, so a program without it saves bills just the
    // same.
    if (KXCommands.Exists(kNudge)) ExecuteCommand(CCommandAndArgs(kNudge, arguments));
}

// --- Keys ---

// The address comes from the vendor, so Tab passes it by, unless everything is to be reached with the keys.
bool CBillForm::OnBeforeKey(KeyEvenInfoTag* key, int16_t) {
    struct Step {
        int16_t key, from, to;
    };
    constexpr Step kSteps[] = {{kKeyTab, kPayee, kDate}, {kKeyBackTab, kDate, kPayee}};
    const int16_t focused = FormMgrGetCurObj(GetOwnManager());
    // A step needs both its key and its starting field. Tab on the payee goes to the date and Tab
    // backwards on the date returns to the payee; other keys and fields yield no step.
    const auto step =
        std::ranges::find_if(kSteps, [&](const Step& s) { return s.key == *key->key && s.from == focused; });
    if (step == std::end(kSteps) ||
        _UtilGetPrivateProfileInt("ACCESSIBILITY", "KXACCESSIBILITY", -1, GetKXDataIniFileName()) == 1) {
        // False leaves the key to its usual handling. A missing setting reads as -1, so the
        // shortcut is on unless the file holds 1.
        return false;
    }
    constexpr int kWithTextSelected = 2;
    FormMgrSelectObj(GetOwnManager(), step->to, 1, kWithTextSelected);
    return true;
}

// --- Its document ---

bool IsPdfFile(const Util::TString& path) {
    const Util::TString ending = ".pdf";
    const int32_t start = path.GetLength() - ending.GetLength();
    // Names shorter than the ending give a negative start and fail before Mid is called. For
    // "a.pdf" the start is 5 - 4 = 1, and Mid(1, 4) is ".pdf".
    return start >= 0 && path.Mid(start, ending.GetLength()) == ending;
}

void CBillForm::UpdateBillImage(const Util::TString& document) {
    ShowObjects({kThumbnail, kThumbnailLink}, !document.IsEmpty());
    if (document.IsEmpty()) {
        KX_LOG(4, 5)("CBillForm::UpdateBillImage bill document path is not available");
        return;
    }
    // Tested on the bare path, since with the viewer options appended it would no longer end in
    // ".pdf". The options fit the page to the pane and hide scrollbar and toolbar; an image gets
    // none.
    const bool isPdf = IsPdfFile(document);
    const Util::TString path = document + (isPdf ? "#view=Fit&scrollbar=0&toolbar=0" : "");
    FreeLibrary(FOShowWPFWithData(OwnObject(kThumbnail), "PaneHost.dll",
                                  isPdf ? "LaunchWPFPdfContainerUI" : "LaunchWPFImageContainerUI",
                                  path.c_str()));
}

FormClickReturnType CBillForm::OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) {
    if (objId != kThumbnailLink) return CBillBaseForm::OnObjClick(objId, d1, d2, button);
    BillStack().LaunchBillDocPreview();
    return kClickHandled;
}

// --- Commands ---

namespace {

// In place of the page on which bills are uploaded, a file says what that would have read.
int32_t ImportBill(CTransactionForm&) {
    const Util::TString file = AskForFile("Import Bill", "Bills (*.json)");
    // No file chosen means that the user changed his mind, which is no failure. A file that yields
    // no bill gets a warning and kErrFailure.
    if (file.IsEmpty()) return kOk;
    const Util::TString json = ReadUploadedBill(file);
    if (json.IsEmpty()) {
        constexpr int32_t kNoBill = 30302;
        KXWarnMsgO(0, KX_HERE, kNoBill);
        return kErrFailure;
    }
    CArguments arguments;
    // The bill travels as JSON text in this argument, and the ordinary bill command opens the form
    // from there.
    arguments.PutString("UploadBillParams", json.c_str());
    return KXCommands.Find("kxw:bill")->Execute(arguments, &KXCommands);
}

}  // namespace

void CBillForm::OnSetCommandContext(KXCommandMap* commands) {
    HINSTANCE module = GetTabrixInstance();
    // Paying is offered only where the program has the command for it; the other commands are
    // added in any case.
    if (KXCommands.Exists("kxw:paybills")) commands->Add(new CTransactionPaymentCommand);
    commands->Add(new CTransactionFormSchedulePaymentsCommand);
    commands->Add(new CTransactionFormPaymentStatusCommand);
    commands->Add(new TransactionFormCommand<&ImportBill>(module, "bill_import"));
    CBillBaseForm::OnSetCommandContext(commands);
}
