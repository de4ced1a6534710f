/*
 * Opens the Pay Bills window, fills it and answers its events until it is destroyed. The batch
 * command and the "paybills" command both lead to DoPayBill, which hands the request to a window
 * that is already open or builds a new one. A new form takes in the request with InitData before
 * the window exists, because the window's fields are bound to the form's members; CarryOut then
 * marks the bills asked for. Later changes arrive through OnDataChanged and the notifications, and
 * work on the same filter, bill list and way to pay.
 */
#include "src/paybills/paybills.h"

#include <algorithm>
#include <charconv>
#include <ranges>

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/featureconfig.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/hostservices/session.h"
#include "host/books/settingsstore/purchaseprefs.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/readonlywindows.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/remotevalues.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/batchcommand.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/multiusermessages.h"
#include "host/screen/screenengine/typing.h"
#include "host/services/addonfunctions/findwindow.h"
#include "host/services/addonfunctions/multiuseractivity.h"
#include "host/services/banklink/banklink.h"
#include "host/services/carddesk/foreignpayments.h"
#include "src/edit/editfromcommand.h"
#include "src/edit/menucommands.h"
#include "src/edit/tedit.h"
#include "src/framework/eventtable.h"
#include "src/framework/formcommands.h"
#include "src/framework/formopening.h"
#include "src/framework/formsubscribers.h"
#include "src/framework/module.h"
#include "src/framework/notifications.h"
#include "src/paybills/paybillsconfirmationdialog.h"

using namespace PayBillsObjects;

// --- The ways to open it ---

namespace {

// OnSaveDesktop stores kBatchPayBills with the window, and the handler below is registered under
// the same number, which is how a saved window finds its command.
constexpr int16_t kBatchPayBills = 19, kPayBillsLock = 6;

// Carries no data: the window it opens starts from an empty request, without the earlier filter or
// marks.
struct PayBillsBatchCommand : BatchCommand {
    PayBillsBatchCommand() : BatchCommand(kBatchPayBills) {}
    void Execute() override { DoPayBill({}); }
    BatchCommand* NewAndCopy() const override { return new PayBillsBatchCommand; }
};
struct PayBillsBatchHandler : BatchHandler {
    PayBillsBatchHandler() : BatchHandler(kBatchPayBills) {}
    BatchCommand* CreateCommand(int16_t) override { return new PayBillsBatchCommand; }
};
// Lives from InitializeModule to TerminateModule, so it is gone before the program's static
// objects are taken down.
std::unique_ptr<PayBillsBatchHandler> g_batchHandler;

// Built as a static object, so the two functions are handed over before any code here is called.
const FormsInitialiser kInitialiser(FormsInitialiser::kPayBills, &CPayBillsForm::InitializeModule,
                                    &CPayBillsForm::TerminateModule);

// Pieces that are no record number are passed over.
std::vector<uint32_t> ReadRecNums(std::string_view text) {
    // "12,,x7,40" gives 12 and 40. Blanks are not skipped either, so in "12, 40" the second piece
    // is lost.
    std::vector<uint32_t> recNums;
    while (!text.empty()) {
        const std::string_view piece = text.substr(0, text.find(','));
        int32_t number = 0;
        const auto [end, error] = std::from_chars(piece.data(), piece.data() + piece.size(), number);
        // The number must fill its piece: "12a" reads as 12 but stops short of the end, and is
        // dropped. Zero, negative and overflowing numbers go the same way.
        if (error == std::errc() && end == piece.data() + piece.size() && number > 0)
            recNums.push_back(uint32_t(number));
        // Takes the comma along with the piece. The last piece has none, and without the limit the
        // view would be cut beyond its end.
        text.remove_prefix(std::min(piece.size() + 1, text.size()));
    }
    return recNums;
}

HWND FindPayBillsWindow() {
    return FindOurWindow(kFormWindow, kLayout, GetTabrixInstance());
}
CPayBillsForm* FormIn(HWND window) {
    return static_cast<CPayBillsForm*>(FormOfWindow(FormWinHandleFromWindow(window)));
}

// False: another program has the window, and the user knows.
bool TakeFeatureLock(CFeatureLock& lock) {
    // With this setting on, no lock is needed, and the form is given an empty one.
    if (MUFeatureConfig::GetFeatureConfigInstance()->getValue("PayBills")) return true;
    TrackFeatureLock("FeatureLockAcquired", "PayBills");
    LockReturnInfoType info;
    if (lock.AcquireLock(&info, GetKXWinInstance(), kPayBillsLock)) return true;
    MU_FeatureLockMsg(info, kPayBillsLock).ShowMessage();
    return false;
}

// It is never loaded, so nobody is asked for an account before the window is there.
CBillPmtCheck* NewWorkingPayment() {
    // Null when there is no room for the edit; DoPayBill then fails just as it does without the
    // lock.
    TEditTag* edit = AllocTEdit(kFeatureOrdinary);
    return edit ? TransactionForWindow<CBillPmtCheck>(edit, 0) : nullptr;
}

}  // namespace

void CPayBillsForm::InitializeModule() {
    g_batchHandler = std::make_unique<PayBillsBatchHandler>();
    KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), "paybills", &EditCommand));
}
void CPayBillsForm::TerminateModule() {
    g_batchHandler.reset();
}
bool CPayBillsForm::IsPayBillsFormOpen() {
    return FindPayBillsWindow() != nullptr;
}

int32_t CPayBillsForm::EditCommand(const CArguments& arguments, const KXCommandMap*) {
    PayBillsRequest request;
    arguments.GetBool("ShowAllBills", request.showAllBills);
    arguments.GetBool("FilterVendor", request.filterVendor);
    arguments.GetEdListElem("RecordNumber", request.apAccount);
    arguments.GetEdListElem("PaymentAccount", request.paymentAccount);
    arguments.GetEdListElem("VendorToGoTo", request.vendor);
    // Used for several arguments in turn. Each use depends on the answer of GetInt, so an argument
    // that was not given leaves the request as it was.
    int32_t number = 0;
    if (arguments.GetInt("PaymentType", number)) request.paymentType = int16_t(number);
    if (arguments.GetInt("SortBy", number)) request.sortBy = int16_t(number);
    Util::TString text;
    DateType32 dueDate;
    // A date that cannot be read is dropped, and WantBills then works one out.
    if (arguments.GetString("DueDate", text) && StringToDate(text, &dueDate)) request.dueDate = dueDate;
    // A single RecordNum wins over the list, but 0 counts as not given: RecordNum 0 with
    // RecordNums "5,9" asks for bills 5 and 9.
    if (arguments.GetInt("RecordNum", number) && number) {
        request.billRecNums = {uint32_t(number)};
    } else if (arguments.GetString("RecordNums", text)) {
        request.billRecNums = ReadRecNums(text.c_str());
    }
    // Has to be set before DoPayBill, because CarryOut reads it and may click OK at once. A window
    // that is already open keeps the mode it has.
    if (!IsPayBillsFormOpen()) SetQuickBillPay(request.paymentType == kPayByPartner);
    DoPayBill(request);
    // Covers an opening that was refused and a window that has closed again already. If the window
    // is still there, OnDestroy clears the mode.
    if (!IsPayBillsFormOpen()) SetQuickBillPay(false);
    return kOk;
}

HRESULT DoPayBill(const PayBillsRequest& request) {
    TrackFeatureLock("FeatureOpened", "PayBills");
    if (!FeaturePermissionAvailable(kBillPayments, kActionOpen, true)) return kErrFailure;
    // Looked for before the feature lock, which our own open window may be holding.
    if (HWND open = FindPayBillsWindow()) {
        ChooseWindow(open);
        FormIn(open)->TakeUp(request);
        return kOk;
    }
    CFeatureLock lock;
    // Null for two reasons, no lock or no payment; neither leaves a form behind.
    CBillPmtCheck* working = TakeFeatureLock(lock) ? NewWorkingPayment() : nullptr;
    if (!working) return kErrFailure;
    auto form = std::make_unique<CPayBillsForm>(working, std::move(lock));
    // Must come before the window is made, whose fields are bound to members that are filled here.
    form->InitData(request);
    const HINSTANCE module = GetTabrixInstance();
    // The form is passed as its base CTransactionForm, and FormProc casts back by the same steps.
    // Both sides have to agree, since a pointer that passes through an untyped one is not
    // adjusted.
    FormWinTag* window = FormWinCreate(
        module, kLayout, &CPayBillsForm::FormProc, nullptr, nullptr,
        static_cast<CTransactionForm*>(form.get()), 0, nullptr,
        FieldsOfLayout(module, kLayout, [&](const FormObjTag& at) { return form->FieldOf(at.id); }));
    // Until the release below the form still belongs to this function, so it goes away with this
    // return.
    if (!window) return kErrFailure;
    working->GetConfirm()->SetFormWin(window);
    // For a quick payment CarryOut clicks OK, which can close the window, so neither the form nor
    // the window may be used after it.
    form.release()->CarryOut(request);  // it is the window's from now on
    return kOk;
}

// --- Its life ---

CPayBillsForm::CPayBillsForm(CBillPmtCheck* working, CFeatureLock lock)
    : CTransactionForm(working), m_featureLock(std::move(lock)) {}
CPayBillsForm::~CPayBillsForm() = default;

void CPayBillsForm::InitData(const PayBillsRequest& request) {
    m_checkDate = m_processDate = request.checkDate.value_or(CTransaction::GetDefaultTransactionDate());
    Working().SetDate(m_checkDate);
    // Needs m_checkDate, from which it counts the due date.
    WantBills(request);
    m_paymentAccount = request.paymentAccount;
    Util::CopyText(m_givenDocNumber, request.docNumber);
    // A number given with the request means a check written by hand, whatever the preference says.
    m_printChecks = !*m_givenDocNumber && PurchasePrefs().GetBillCheckToPrint();
    InitAPAccountField();
    InitPaymentType(request.paymentType);
    InitSortBy(request.sortBy);
}

void CPayBillsForm::WantBills(const PayBillsRequest& request) {
    m_filter.showAllBills = request.showAllBills;
    m_filter.dueDate = request.dueDate.value_or(NullDate());
    // No due date, or an empty one, becomes the check date plus the days of the reminder: 1 June
    // and 10 days give 11 June.
    if (m_filter.dueDate.IsZero())
        m_filter.dueDate = DateAdd(m_checkDate, PurchasePrefs().GetRemindBillDays());
    // An account of another type is passed over, and the filter keeps the account it had.
    if (request.apAccount.IsValid() && request.apAccount.GetType() == KxEnumerations::kAccntPayable)
        m_filter.apAccount = request.apAccount;
    Util::TString onlyScrolls;
    FileSystem::SORVEL::GetValue("KillSwitchForCheckToBill", onlyScrolls);
    // When the setting has a value and no bills were named, the vendor does not narrow the list;
    // CarryOut still scrolls to him.
    if (!request.billRecNums.empty() || onlyScrolls.IsEmpty()) m_filter.vendor = request.vendor.GetRecNum();
    m_keepsVendorFilter = request.filterVendor;
}

// The entries hold addresses of members, so the form must stay where it is for as long as its
// window lives. Several objects may share one member: the check date and the delivery date are the
// same value, and printing has two radio buttons and a check box. The rate belongs to the working
// payment and is bound through its currency helper.
FieldEntry CPayBillsForm::FieldOf(int16_t objId) {
    // clang-format off
    switch (objId) {
        case kDueOnOrBefore:
        case kShowAll:           return {kFieldRadio, &m_filter.showAllBills};
        case kDueDate:           return {kFieldDate, &m_filter.dueDate};
        case kAPAccount:         return {kFieldElement, &m_filter.apAccount, KxEnumerations::kAccntPayable + 1};
        case kVendorFilter:      return {kFieldComboText, &m_vendorText, &m_vendorChoices};
        case kSortBy:            return {kFieldLayoutChoice, &m_sortBy};
        case kTable:             return FieldEntry::Table(0, &TableProc, &TableFooterProc);
        case kVendorInfo:        return {kFieldElementShown, &m_highlighted.vendor};
        case kNumberInfo:        return {kFieldTextShown, &m_highlighted.number};
        case kTermsInfo:         return {kFieldElementShown, &m_highlighted.terms};
        case kSuggestedDiscount: return {kFieldAmountShown, &m_highlighted.suggestedDiscount};
        case kNumberOfCredits:   return {kFieldCountShown, &m_highlighted.numberOfCredits};
        case kUnusedCredits:     return {kFieldAmountShown, &m_highlighted.unusedCredits};
        case kCheckDate:
        case kDeliveryDate:      return {kFieldDate, &m_checkDate};
        case kProcessDate:       return {kFieldDate, &m_processDate};
        case kMethod:            return {kFieldPickList, &m_paymentType, &m_methods};
        case kToBePrinted:
        case kAssignNumber:      return {kFieldRadio, &m_printChecks};
        case kPrintDeposits:     return {kFieldCheck, &m_printChecks};
        case kSendVoucher:       return {kFieldCheck, &m_sendVoucher};
        case kPaymentAccount:    return {kFieldElementAdd, &m_paymentAccount};
        case kEndingBalance:     return {kFieldAmountShown, &m_accntEndingBalance};
        case kRate:              return {kFieldNumber, Working().GetCurrencyHelper()->ExchangeRateBinder()};
        default:                 return FieldEntry::Html(nullptr);
    }
    // clang-format on
}

bool CPayBillsForm::OnCreate(FormWinTag* window, int64_t data) {
    CTransactionForm::OnCreate(window, data);
    CheckAndSetReadOnlyWindow(kBillPayments, window);
    // InitData did this before there was a window; it is done again now that one exists, and the
    // lists are filled after the account is settled.
    InitAPAccountField();
    OnAPAccount();
    InitLists();
    FormWinSetObjShown(window, kForeignVendors, XSellForeignPayments::CanXSellForeignPayments());
    if (m_xsellBox.HasMessageToDisplay())
        m_xsellBox.RenderDiscoveryBoxMessaging(window, kOfferText, kOffer, kOfferLink);
    CNotifyNudgeHighlighter(GetWindow(), "PayBillsFormOpen").NotifyAll();
    return true;
}

// The window is open already, perhaps from another bill. It is left first, as for another transaction.
void CPayBillsForm::TakeUp(const PayBillsRequest& request) {
    // Without bills or a vendor the rest of the request is ignored, and the window just comes to
    // the front. If the user does not let go of his present work, nothing changes either.
    const bool onlyToFront = request.billRecNums.empty() && request.vendor.IsNotValid();
    if (onlyToFront || !FormWinSaveNRestart(GetHFormWin(), nullptr, true, kButtonForStored, 0, 0, 0)) return;
    // Takes up the filter alone: the way to pay, the payment account and the order of an open
    // window stay as they are.
    WantBills(request);
    InitAPAccountField();
    OnAPAccount();
    InitLists();
    FormWinRefresh(GetHFormWin());
    CarryOut(request);
}

// What the request asks of the window that is there.
void CPayBillsForm::CarryOut(const PayBillsRequest& request) {
    if (request.vendor.IsValid()) ScrollToVendor(request.vendor);
    {
        // The marks are set inside a block of their own, so that this object is gone before the
        // payment is marked as proposed.
        const ManyChanges changes(*this);
        if (request.payAll) PayAllBills();
        for (PayBillsTxlItem& bill : m_billsTxList) {
            // Requests name bills by their master record number, while the table rows below go by
            // GetRecNum. A bill that the filter keeps out of the list is passed over without a
            // word.
            if (std::ranges::count(request.billRecNums, bill.GetMasterRecNum())) bill.SetPaid(true);
        }
    }
    // Marks that came with the request are not the user's work: OnQueryClose asks nothing about
    // them, and OnNotifyNewDay may still move the dates.
    Working().MarkAsProposed();
    if (const Bills marked = GetMarkedBills(); !marked.empty())
        TableSelectRow(Table(), m_billsTxList.IndexOf(marked.front()->GetRecNum()), 0, kPayColumn, 1);
    // A quick payment needs no more from the user here, so OK is clicked for him and the usual
    // checks of OnOK follow.
    if (IsQuickBillPay() && m_paymentType == kPayByPartner) FormWinObjClick(GetHFormWin(), kObjOk);
}

void CPayBillsForm::OnDestroy() {
    OLBLockMgr::UnlockContext(KxEnumerations::kOnlinePayBills);
    // Otherwise the next window would open in the mode of this one.
    SetQuickBillPay(false);
    TrackFeatureLock("FeatureClosed", "PayBills");
    CTransactionForm::OnDestroy();
}

// Only marked bills count as work to be stored; a changed date, filter or account does not.
bool CPayBillsForm::OnIsFormDirty() {
    return m_markedCount > 0;
}

FormQueryCloseActionType CPayBillsForm::OnQueryClose(int16_t, bool isCancelled) {
    constexpr int16_t kQuestions = 4900, kTitle = 33, kPayNow = 32;
    // A close that is not a cancel goes ahead without a question.
    if (!isCancelled) return kGoAhead;
    if (m_paymentType == kPayByPartner || Working().IsProposed()) return kLeaveWithoutRecording;
    const Util::TString question =
        FilledText(kQuestions, kPayNow, std::to_string(m_markedCount).c_str(), Money2Str(m_totalAmtPaid));
    const YNC_Tag answer = MessageContextContainer(__FILE__, __LINE__, __func__)
                               .YesNoCancelMsgO(GetKXWinInstance(), kQuestions, kTitle, question);
    if (answer == kAnswerNo) return kLeaveWithoutRecording;
    // Yes pays as OK does, and a refused run keeps the window open. Cancel keeps it open as well.
    return answer == kAnswerYes && OnOK() != kClickHandled ? kGoAhead : kStay;
}

void CPayBillsForm::OnRestart(int16_t button) {
    // The fields count as untouched again, which is what OnNotifyNewDay looks at.
    m_chosen.Clear();
    if (button != kButtonPlainRestart) InitLists();
    ShowPaymentMethods();
}

int32_t CPayBillsForm::OnUndo() {
    constexpr int kWithTextSelected = 2;
    InitLists();
    FormWinRefresh(GetHFormWin());
    FormMgrSelectFirstObj(GetFormMgr(), 0, kWithTextSelected);
    return 1;
}

// Pays, and the window stays for more.
FormClickReturnType CPayBillsForm::OnNew(int16_t* button) {
    // The same checks as for OK; the button is changed only when the run is agreed.
    if (OnOK() == kClickHandled) return kClickHandled;
    *button = kButtonNew;
    return kClickRecordAndRestart;
}

// --- Clicks and fields ---

int64_t CPayBillsForm::FormProc(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                                int64_t d1, int64_t d2) {
    // The form can be null, and the event then goes straight to the base class.
    auto* form = static_cast<CPayBillsForm*>(static_cast<CTransactionForm*>(FormWinGetRefCon(window)));
    if (form && event == kFormLinkTexts) return form->OnGetLinkInfo(objId, To<LinkMsgTag>(d1));
    return CTransactionForm::FormProc(window, event, object, objId, d1, d2);
}

bool CPayBillsForm::OnGetLinkInfo(int16_t objId, LinkMsgTag* link) {
    if (objId == kOfferLink) return m_xsellBox.HasMessageToDisplay() && m_xsellBox.OnGetLinkInfo(link);
    return objId == kForeignVendors &&
           XSellForeignPayments::UpdateLinkInfo(link, GetFormObjHandle(objId)->title, "kx_paybills");
}

void CPayBillsForm::OnEnhanceBkgnd(int16_t objId, GDrawDeviceType* device) {
    if (objId == kOffer) m_xsellBox.OnEnhanceBkgnd(device, &GetFormObjHandle(kOffer)->rect);
}

void CPayBillsForm::Refresh(std::initializer_list<int16_t> objects) const {
    for (int16_t object : objects) FormWinRefreshObj(GetHFormWin(), object);
}
void CPayBillsForm::Warn(int16_t objId, int32_t warning) const {
    constexpr int16_t kWarnings = 2000;
    FormWinWarnMsg(GetKXWinInstance(), GetHFormWin(), objId, kWarnings, warning);
}

FormClickReturnType CPayBillsForm::OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) {
    if (objId == kPayAll) OnPayAll();
    if (objId == kSetDiscount || objId == kSetCredits) OnDiscountAndCredits(objId);
    if (objId == kGoToBill) OnGoTo();
    // Clicks handled above are passed on too, so the base class sees them all.
    return CTransactionForm::OnObjClick(objId, d1, d2, button);
}

bool CPayBillsForm::OnValidateField(int16_t objId, FormObjTag* object, const void* value, bool mayTell,
                                    bool) {
    constexpr int32_t kNoDate = 30402, kNoPayables = 1662;
    int32_t warning = 0;
    if (object->kind == kFieldDate && static_cast<const DateType32*>(value)->IsZero()) warning = kNoDate;
    if (objId == kAPAccount && static_cast<const CAccnt*>(value)->IsNotValid()) warning = kNoPayables;
    // An empty payment account passes here; ValidateRun checks the account again before anything
    // is paid.
    if (objId == kPaymentAccount && static_cast<const CAccnt*>(value)->IsValid())
        warning = WarningAboutPaymentAccount(*static_cast<const CAccnt*>(value));
    if (warning && mayTell) Warn(objId, warning);
    // The answer does not depend on mayTell: without it the value is refused in silence.
    return !warning;
}

void CPayBillsForm::OnDataChanged(int16_t objId) {
    // From now on OnNotifyNewDay leaves the dates alone, as the user has set something himself.
    m_chosen.Add("fields");
    switch (objId) {
        case kVendorFilter:
            return OnFilterVendor();
        case kDueOnOrBefore:
        case kShowAll:
        case kDueDate:
        case kAPAccount:
            return OnFilterChanged();
        case kSortBy:
            return OnSortBy();
        case kMethod:
            return OnPaymentType();
        case kPaymentAccount:
            return OnPaymentAccount();
        case kCheckDate:
        case kDeliveryDate:
            return OnCheckDate();
        case kProcessDate:
            return OnProcessDate();
        case kSendVoucher:
            return OnSendVoucher();
        case kRate:
            // The helper is updated first, so that the amounts are worked out with the new rate.
            Working().GetCurrencyHelper()->Update(true);
            return RecalcTransaction();
        default:
            return;
    }
}

// --- Commands and menus ---

namespace {

constexpr int16_t kContextMenu = 126, kMenuEnterBill = 413, kMenuOnlineBanking = 761, kMenuPayAll = 5031;

}  // namespace

void CPayBillsForm::OnSaveDesktop(HWND window) {
    SaveWindowRestoreInfo(window, kBatchPayBills, nullptr);
}

void CPayBillsForm::OnSetCommandContext(KXCommandMap* commands) {
    const HINSTANCE module = GetTabrixInstance();
    commands->Add(new CTransactionFormSaveCommand(module, "PayBills_save"));
    commands->Add(new CTransactionFormOKCommand(module, "PayBills_ok"));
    commands->Add(new CTransactionFormCancelCommand(module, "PayBills_cancel"));
    commands->Add(new CTransactionFormNewCommand(module, "PayBills_clear"));
}

MenuInfo* CPayBillsForm::OnGetContextMenu(int16_t) {
    return new MenuInfo(kContextMenu, GetKXWinInstance(), false, true);
}

void CPayBillsForm::OnSetMenuState(SetMenuStateTag* state) {
    constexpr int32_t kTextOfButton = 223;
    if (state->skip) return;
    for (int16_t item : {kMenuRegister, kMenuRevert, kMenuFind}) GlueEnableMenuItem(state->menu, item);
    if (MultiUserMode()) GlueEnableMenuItem(state->menu, kMenuRefresh);
    // The items above are enabled in whatever menu is shown; those below belong to the context
    // menu.
    if (state->menuOffset != kContextMenu) return;
    for (int16_t item : {kMenuEnterBill, kMenuOnlineBanking, kMenuPayAll})
        GlueEnableMenuItem(state->menu, item);
    // The item takes the title that the button has at this moment, so both read the same.
    MenuReplaceItem(GetKXWinInstance(), kMenuPayAll, kTextOfButton, state->menu, false, "",
                    GetFormObjHandle(kPayAll)->title);
}

bool CPayBillsForm::OnDoMenuCommand(int16_t command) {
    constexpr int16_t kOnlineBankingSetUp = 69;
    switch (command) {
        case kMenuRevert:
            FormWinUndoChanges(GetHFormWin());
            return true;
        case kMenuRegister:
            return DoSharedMenuCommand(command, GetHFormWin(), Working().GetTEditHandle(),
                                       m_filter.apAccount);
        case kMenuFind:
            DoFind(~uint32_t{0});
            return true;
        case kMenuEnterBill:
            EditTransFromMenu(TVIEW_BILL, command);
            return true;
        case kMenuOnlineBanking:
            if (FeaturePermissionAvailable(kOnlineBankingSetUp, kActionUse, true)) OLSignUpOnlineBanking();
            return true;
        case kMenuPayAll:
            // Clicks the button instead of calling OnPayAll, so the menu goes through OnObjClick
            // like the mouse.
            FormWinObjClick(GetHFormWin(), kPayAll);
            return true;
        default:
            return false;
    }
}

// --- What the program tells ---

void CPayBillsForm::OnAddNotification() {
    // The subscribers are given this form, so OnRemoveNotification has to drop them while it still
    // exists.
    m_accountBalanceSubscriber = std::make_unique<CTransactionFormAccountBalanceChanged>(this);
    m_passwordLevelSubscriber = std::make_unique<CTransactionFormPasswordLevelChanged>(this);
    CTransactionForm::OnAddNotification();
}
void CPayBillsForm::OnRemoveNotification() {
    m_accountBalanceSubscriber.reset();
    m_passwordLevelSubscriber.reset();
    CTransactionForm::OnRemoveNotification();
}

void CPayBillsForm::OnNotifyNewDay(const CNotifyNewDay*) {
    // Three things show that the user is at work: a field he changed, bills he ticked himself, or
    // typing in progress. Any of them leaves the window on its old day.
    const bool isTicked = m_markedCount > 0 && !Working().IsProposed();
    if (!m_chosen.IsEmpty() || isTicked || IsUserTyping(GetHFormWin())) return;
    m_checkDate = m_processDate = CTransaction::GetDefaultTransactionDate();
    m_filter.dueDate = DateAdd(m_checkDate, PurchasePrefs().GetRemindBillDays());
    OnCheckDate();
    // Marks still here can only be proposed ones, so the list is kept and they are marked as
    // proposed again after the change of date. With no marks the list is filled anew for the new
    // due date.
    m_markedCount > 0 ? Working().MarkAsProposed() : InitLists();
    FormWinRefresh(GetHFormWin());
}

void CPayBillsForm::OnNotifyEdListChanged(const CNotifyDataEdListElementForUI* data) {
    if (m_saving || !data->element) return;
    const CAbstractEdListElement& changed = *data->element;
    // What the element is from now on: itself after a change, otherwise its replacement, which is
    // null when nothing takes its place.
    const CAbstractEdListElement* heir = data->kind == kEdListChanged ? &changed : data->replacement;
    if (changed.GetList() == GetTermListPtr()) RefreshDiscountDates(changed);
    if (changed.GetList() == GetNameListPtr()) {
        for (PayBillsTxlItem& bill : m_billsTxList) {
            if (bill.GetVendor() == changed) bill.RefreshVendor();
        }
        m_vendorChoices.Fill(IsDD4VAllowed());
        // If vendor 12 gives way to vendor 30, the filter follows to 30; if he is gone without a
        // replacement, it opens to all vendors.
        if (m_filter.vendor == changed.GetRecNum())
            m_filter.vendor = heir ? heir->GetRecNum() : VendorChoices::kAll;
        OnFilterChanged();
        OnBillsTxListChanged();
    }
    if (changed.GetList() != GetAccntListPtr()) return;
    for (CAccnt* account : {&m_paymentAccount, &m_filter.apAccount}) {
        // Without an heir the account is emptied. InitAPAccountField comes after this loop, so it
        // works with the new state of the filter's account.
        if (changed == *account) account->SetRecNum(heir ? heir->GetRecNum() : 0);
    }
    InitAPAccountField();
    OnFilterChanged();
    ShowPaymentMethods();
    Refresh({kPaymentAccount});
}
