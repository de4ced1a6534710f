#include "src/accounting/journal.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/companygroupdata/multientitydbmanager.h"
#include "host/books/companygroupdriver/multientitydriver.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/revaluations.h"
#include "host/books/settingsstore/bankingprefs.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/readonlywindows.h"
#include "host/documents/postingmodel/target.h"
#include "host/ground/baseruntime/libraries.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/delayedmessages.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/hostedcontrols.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/transactionlist.h"
#include "src/accounting/journalobjects.h"
#include "src/framework/approvals.h"
#include "src/framework/confirmingedits.h"
#include "src/framework/formopening.h"
#include "src/framework/module.h"
#include "src/framework/notifications.h"

using namespace JournalObjects;

// --- Opening ---

namespace {

constexpr size_t kStripContextSize = 128;

class DelayedGenJournalAutoNumberMsg : public AppMsg {
  public:
    explicit DelayedGenJournalAutoNumberMsg(HWND window) : m_window(window) {}
    void ProcessMsg() override {
        if (FormWinHandleFromWindow(m_window))
            OneTimeMessage(nullptr, kTipAboutEntryNumbers, m_window, nullptr, nullptr);
    }

  private:
    HWND m_window;
};

int16_t DatesOfList() {
    const int16_t chosen = BankingPrefs().GetGJEListDateMacro();
    return chosen < 0 ? int16_t(kLastMonth) : chosen;
}

}  // namespace

HWND CGeneralJournalForm::Create(TEditTag* edit, uint32_t recNum) {
    auto* journal = TransactionForWindow<CGeneralJournal>(edit, recNum);
    if (!journal) return nullptr;
    auto form = std::make_unique<CGeneralJournalForm>(journal);
    FormWinTag* window = FormWinCreateWithTxnView(GetTabrixInstance(), kLayout, &FormProc, nullptr, recNum,
                                                  TVIEW_GENJRNL, nullptr, form.get(), form->SetUpBinders());
    if (!HandToWindow(std::move(form), window)) return nullptr;
    if (journal->TakesAutoNumber() && !OneTimeMessageAsked(kTipAboutEntryNumbers))
        new DelayedGenJournalAutoNumberMsg(FormWinGetWindow(window));
    CNotifyNudgeHighlighter(nullptr, "GeneralJournalEntryOpen").NotifyAll();
    return FormWinGetWindow(window);
}

CGeneralJournalForm::CGeneralJournalForm(CGeneralJournal* journal)
    : CTransactionForm(journal),
      m_listDates(DatesOfList()),
      m_isListShown(BankingPrefs().GetAccountantShowJournalList()) {}

CGeneralJournalForm::~CGeneralJournalForm() {
    FOTxlDestroy(m_list);
}

std::vector<FieldEntry> CGeneralJournalForm::SetUpBinders() {
    using Form = CGeneralJournalForm;
    CGeneralJournal* journal = GetTransaction();
    return {
        {kDate, kFieldDate, journal->DateBinder()},
        {kNumber, kFieldDocNum, journal->DocNumBinder()},
        {kAdjusting, kFieldCheck, journal->IsAdjustJEBinder()},
        {kCurrency, kFieldElement,
         MakeBinder<CCurrency>(this, &Form::GetCurrency, &Form::SetCurrency,
                               &Form::ValidateFormCurrencyToAccountCurrency)},
        {kRate, kFieldNumber, journal->GetCurrencyHelper()->ExchangeRateBinder()},
        {kRevaluing, kFieldCheck,
         MakeBinder<bool>(this, &Form::GetHomeCurrencyAdjustment, &Form::SetHomeCurrencyAdjustment)},
        {kTable, FieldEntry::Table(0, &TableProc, &TableFooterProc)},
        {kListDates, kFieldLayoutChoice,
         MakeBinder<int16_t>(this, &Form::GetListDateMacro, &Form::SetListDateMacro)},
        {kList, kFieldList, &m_listSelection},
    };
}

int64_t CGeneralJournalForm::FormProc(FormWinTag* window, FormEventType event, FormObjTag* object,
                                      int16_t objId, int64_t d1, int64_t d2) {
    auto* form = static_cast<CGeneralJournalForm*>(FormWinGetRefCon(window));
    const bool isOfList = event == kFormListFill || event == kFormListCount || event == kFormListOpen;
    if (form && isOfList) return form->ServeList(event, object, d1, d2);
    if (event == kFormIsEditable && objId == kListDates) return 0;  // no change of the entry, so no lock
    return CTransactionForm::FormProc(window, event, object, objId, d1, d2);
}

bool CGeneralJournalForm::OnCreate(FormWinTag* window, int64_t data) {
    CTransactionForm::OnCreate(window, data);
    SetStdCurrencyDropdownBehavior(window, kCurrency);
    CreateList();
    UpdateDisplay();
    char context[kStripContextSize];
    Getpreferenceforforms(context);
    FreeLibrary(FOShowWPFWithData(GetFormObjHandle(kStrip), "ManagedExtensions.dll",
                                  "LaunchKXFormNavBarFormControl", context));
    return true;
}

int16_t CGeneralJournalForm::OnGetFirstObj() {
    return kDate;
}
int16_t CGeneralJournalForm::GetRibbonWPFContainerID() {
    return kStrip;
}
void CGeneralJournalForm::Getpreferenceforforms(char* text) {
    std::snprintf(text, kStripContextSize,
                  "GENERALJOURNAL;HideShowListPref=%d;HideShowList=%d;ShowExportGJE=%d;", m_list != nullptr,
                  m_isListShown, 1);
}

// --- Showing an entry ---

bool CGeneralJournalForm::OnGetData() {
    const bool isRead = CTransactionForm::OnGetData();
    PresetNewEntry();
    CheckAndSetReadOnlyTransactionWindow(GetHFormWin(), GetTransaction());
    return isRead;
}

// Adjusting entries come in a row, so a new one is of the kind of the last. It is typed in the home currency
// until the user chooses another.
void CGeneralJournalForm::PresetNewEntry() {
    CGeneralJournal* journal = GetTransaction();
    if (journal->GetEditState() != kEditNew) return;
    s_wasAdjusting = journal->GetIsAdjustJE() || s_wasAdjusting.value_or(true);
    journal->SetIsAdjustJE(*s_wasAdjusting);
    if (GetCurrency().IsHomeCurrency()) journal->SetIsHomeCurrencyJE(true);
}

void CGeneralJournalForm::OnRestarted() {
    m_foreignBefore = {};
    ShowOptionalColumns();
    RefreshCurrencyElements();
    UpdateListSelection();
    ShowOrigin();
    ShowTakenBack();
}

// Entries that another company of the group, or a prepayment, has brought about.
void CGeneralJournalForm::ShowOrigin() {
    const uint32_t recNum = GetTransaction()->GetRecNum();
    std::vector<DMMultiEntityTransaction::DBMultiEntityTransaction> reached;
    if (MultiEntityDriver::IsFeatureEnabled(0, 0)) {
        MultiEntityDBManager::MultiEntityDBManager::GetTransactionWithTargets(recNum, reached);
        TellRibbon("Memorize=%d", reached.empty());
    }
    for (int16_t object : {kIntercompanySign, kIntercompanyLabel})
        FormWinSetObjShown(GetHFormWin(), object, !reached.empty());
    const bool isPrepayment = PrepaymentsDBManager::IsTxnAssociatedWithPrepayment(recNum, TVIEW_GENJRNL);
    for (int16_t object : {kPrepaymentSign, kPrepaymentLabel})
        FormWinSetObjShown(GetHFormWin(), object, isPrepayment);
}

void CGeneralJournalForm::ShowTakenBack() {
    constexpr int32_t kTakenBackText = 6;
    const TakenBack taken = ReadTakenBack(*GetTransaction()->GetTEditHandle()->t);
    const bool isRecorded = GetTransaction()->GetRecNum() && !taken.date.IsZero();
    Util::TString text;
    if (isRecorded)
        text.FormatParams(HostText(kTexts, kTakenBackText), DateToString(taken.date),
                          Money2Str(taken.amount));
    FormWinSetObjTitle(GetHFormWin(), kTakenBack, text.c_str());
    FormWinSetObjShown(GetHFormWin(), kTakenBack, isRecorded);
}

int32_t CGeneralJournalForm::OnUndo() {
    const int32_t result = CTransactionForm::OnUndo();
    PresetNewEntry();
    FormWinRefreshObj(GetHFormWin(), kAdjusting);
    OnRestarted();
    return result;
}

// --- Fields and buttons ---

bool CGeneralJournalForm::OnIsEditable(uint8_t* unused) {
    constexpr int32_t kDiscountIsFinal = 805;
    if (!GetTransaction()->GetLine(0)->GetIsDiscount()) return CTransactionForm::OnIsEditable(unused);
    new DelayedWarnMsg(kDiscountIsFinal);
    return false;
}

void CGeneralJournalForm::OnDataChanged(int16_t objId) {
    if (objId == kList) OnListRowChosen();
    if (objId == kRate) GetTransaction()->GetCurrencyHelper()->Update(true);
    if (objId == kCurrency || objId == kRevaluing) RefreshCurrencyElements();
}

FormClickReturnType CGeneralJournalForm::OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) {
    if (objId != kListToggle) return CTransactionForm::OnObjClick(objId, d1, d2, button);
    ToggleJournalList();
    return kClickHandled;
}

// --- Saving ---

bool CGeneralJournalForm::OnPreLockValidate() {
    HandleFixedAssetMessages();
    return CTransactionForm::OnPreLockValidate();
}

void CGeneralJournalForm::HandleFixedAssetMessages() {
    constexpr int32_t kTipAboutFixedAssets = 2212;
    const CGeneralJournal* journal = GetTransaction();
    if (journal->GetEditState() != kEditNew || OneTimeMessageAsked(kTipAboutFixedAssets)) return;
    for (int32_t row = 0; const CTarget* line = journal->GetLine(row); ++row) {
        if (line->GetAccnt().GetType() != KxEnumerations::kAccntFixedAsset) continue;
        OneTimeMessage(nullptr, kTipAboutFixedAssets, GetWindow(), nullptr, nullptr);
        return;
    }
}

bool CGeneralJournalForm::HandlePromptForClasses() {
    return AreTransactionClassesDefined(kClassesOnAllLines) ||
           TxnDisplayClassMissingPrompt(kClassMissingOnLines);
}

FormSaveReturnType CGeneralJournalForm::OnSave(int16_t button) {
    constexpr FormSaveReturnType kWindowStays = -1;
    s_wasAdjusting = GetTransaction()->GetIsAdjustJE();
    FormSaveReturnType result = CTransactionForm::OnSave(button);
    if (result == kOk && ApproveUIPostTransChangedAction(kReverseSavedEntry, this).ApproveAll().Succeeded()) {
        result = kWindowStays;
        OnReverse();
    }
    ExecuteCommand("kxw:launch_PEMBLO_Nudge?strFlow=Journal_Flow&strNudgeName=PEMBLO_JrnlEntry");
    return result;
}

// An entry that stays as it is needs no lock, and may lie in a closed period.
int32_t CGeneralJournalForm::OnReverse() {
    constexpr int32_t kNothingToReverse = 1207, kReversedByItself = 1208;
    CGeneralJournal* journal = GetTransaction();
    if (!FormWinValidateCurObj(GetHFormWin())) return kOk;
    if (!journal->HasChanged() && !journal->GetRecNum()) {
        KXWarnMsgO2(0, KX_HERE, kNothingToReverse);
        return kOk;
    }
    FormQueryCloseActionType answer;
    if (journal->HasChanged()) {
        s_wasAdjusting = journal->GetIsAdjustJE();
        if (FAILED(SaveChangesAndContinueEdit(true, &answer, false, true, false))) return kOk;
    }
    if (const TakenBack taken = ReadTakenBack(*journal->GetTEditHandle()->t); !taken.date.IsZero()) {
        KXWarnMsgO2(0, KX_HERE, kReversedByItself, false, DateToString(taken.date).c_str());
        return kOk;
    }
    if (FAILED(journal->Reverse())) return kOk;
    journal->FinishReverse();
    FormWinSetRecNoAndTxnView(GetHFormWin(), 0, TVIEW_GENJRNL);
    CheckAndSetReadOnlyTransactionWindow(GetHFormWin(), journal);
    FormWinRefresh(GetHFormWin());
    UpdateAttachmentButton();
    OnRestarted();
    return kOk;
}

// --- What the program tells ---

void CGeneralJournalForm::OnNotifyTransChanged(const CNotifyDataTransChanged* data) {
    if (data->kind == kTransRecorded && GetTransaction()->RecordingTransaction()) {
        TableReinit(GetTableHandle(kTable), 1);  // the save has dropped the empty rows
    } else if (data->kind == kTransRecorded && data->view == TVIEW_GENJRNL) {
        GetTransaction()->RefreshNewTransaction();
    }
    CTransactionForm::OnNotifyTransChanged(data);
}

void CGeneralJournalForm::OnNotifyEdListChanged(const CNotifyDataEdListElementForUI* data) {
    CTransactionForm::OnNotifyEdListChanged(data);
    TableInval(GetTableHandle(kTable), 0, 0);
}

void CGeneralJournalForm::OnNotifyPrefsChanged(const CNotifyDataPrefsChanged*) {
    ShowOptionalColumns();
    SetupMultiCurrencyFields();
}
