// The life of a template window: made, filled with its record, checked, saved, emptied for another one,
// closed.

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/filters.h"
#include "host/books/postingkernel/sendforms.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/postingmodel/transactionlines.h"
#include "host/documents/templatedesigns/formstyle.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/listwindows/shiptocombobox.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/customfieldcombobox.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "src/edit/initvalues.h"
#include "src/edit/sourceaccount.h"
#include "src/edit/teditdeleterestart.h"
#include "src/framework/confirmingedits.h"
#include "src/framework/notifications.h"
#include "src/framework/resultreporting.h"
#include "src/history/namehistorysubform.h"
#include "src/styleforms/cstyleform.h"
#include "src/styleforms/styleobjects.h"

namespace {

constexpr int kWithTextSelected = 2;

void TellNudge(const char* event) {
    CNotifyNudgeHighlighter nudge(nullptr, event);
    CNotify<CNotifyNudgeHighlighter>::NotifyAll(&nudge);
}

}  // namespace

CStyleUI::CStyleUI(CTransaction* transaction) : CTransactionForm(transaction) {
    KX_LOG(0, 6)("CStyleUI::CStyleUI");
}

CStyleUI::~CStyleUI() {
    DestroyPaidDateFont();
    if (m_dummyLine) m_dummyLine->Release();
    ReleaseCopiedLine();
}

void CStyleUI::ReleaseCopiedLine() {
    if (m_copiedLine) m_copiedLine->Release();
    m_copiedLine = nullptr;
    m_copiedContent.reset();
    m_copiedRow = -1;
}

// --- Creation and end ---

void CStyleUI::SubscribeToTransaction(bool on) {
    CTransaction& transaction = *GetTransaction();
    const LineFunctor fieldChanged(this, &CStyleUI::TargetFieldChanged);
    const CBFunctor0 taxItem(this, &CStyleUI::OnTxnTaxItemChanged);
    const CBFunctor0 taxIncluded(this, &CStyleUI::OnTxnAmntInclTaxChanged);
    const CBFunctor0 taxCode(this, &CStyleUI::OnSalesTaxCodeChanged);
    const CBFunctor1<int32_t> blanksRemoved(this, &CStyleUI::HandleBlankMiddleTargetsRemoved);
    if (on) {
        transaction.AdviseTargetFieldChange(fieldChanged);
        transaction.AdviseTxnSalesTaxItem(taxItem);
        transaction.AdviseAmountsIncludeTax(taxIncluded);
        transaction.AdviseSalesTaxCode(taxCode);
        transaction.AdviseBlankMiddleTargetsRemoved(blanksRemoved);
    } else {
        transaction.UnadviseTargetFieldChange(fieldChanged);
        transaction.UnadviseTxnSalesTaxItem(taxItem);
        transaction.UnadviseAmountsIncludeTax(taxIncluded);
        transaction.UnadviseSalesTaxCode(taxCode);
        transaction.UnadviseBlankMiddleTargetsRemoved(blanksRemoved);
    }
}

bool CStyleUI::OnCreate() {
    SubscribeToTransaction(true);
    CreateResources();
    SetTitleString();
    SetClassFields();
    AddObjectFormats();
    m_shownTemplate = GetCustomStyle();
    const bool isMade = GetFormStyle()->m_StyleInvoiceProc(GetHFormWin(), kFormCreate, nullptr, 0, 0, 0) == 0;
    const PrefsTag* prefs = PrefGetPrefHandle();
    const bool usesSites = StockPrefs().GetMultiSite() && !prefs->GetIsAccntntCopy();
    if (GetInventorySiteDropDownId() != -1 && !usesSites)
        FormWinHideObj(GetHFormWin(), GetInventorySiteDropDownId());
    SetupTableFooterFields();
    return isMade;
}

void CStyleUI::OnDestroy() {
    SubscribeToTransaction(false);
    DestroyResources();
    CTransactionForm::OnDestroy();
}

// --- Loading ---

bool CStyleUI::OnGetData() {
    constexpr int32_t kNotRead = 1032;
    CTransaction* transaction = GetTransaction();
    FormWinTag* window = GetHFormWin();
    m_isWorkingItself = true;
    const HRESULT result = transaction->Load(FormWinGetRecNo(window), 1);
    m_isWorkingItself = false;
    if (FAILED(result)) {
        if (result == kErrTransDeleted) {
            new TEditDeletedAppMsg(window, nullptr, transaction->GetTViewType());
        } else if (!TxnHandleValidateReturn(result, transaction, window, 0)) {
            KXWarnMsgO(0, KX_HERE, kNotRead);
        }
        UpdateAttachmentButton();
    } else {
        if (transaction->GetEditState() == kEditNew) FillNewTransaction();
        UpdateDisplay(false);
    }
    m_isTemplateChanged = false;
    if (FormHasShipToComboBoxUI()) {
        if (!StockPrefs().GetMultiSite()) {
            ShowShipToComboBoxUI();
            FormWinHideObj(window, GetInventorySiteDropDownId());
        }
        ShowShipToAddresses();
    }
    if (NameHistorySubform* history = GetNameHistorySubform()) history->SetTransactionChange();
    Util::TString state;
    state.Format("SearchFound=%d;ClearSearchText=1", transaction->GetSearchMatchCount());
    TellRibbon(state.c_str());
    return SUCCEEDED(result);
}

void CStyleUI::FillNewTransaction() {
    CTransaction* transaction = GetTransaction();
    if (transaction->GetDataPreloaded()) return;
    if (transaction->IsMemorizedTxn()) {
        transaction->RefreshNewTransaction();
    } else if (transaction->GetItemTargetCount() > 0) {
        return;  // made from another one, which has settled its account and what its amounts mean
    } else {
        CAccnt account;
        GetNewSourceAccount(&account);
        if (account.IsValid() && !(account == transaction->GetAccount())) transaction->SetAccount(account);
    }
    SetAmntInclTaxOnTxn();
}

void CStyleUI::OnSetInitValues(SetInitValueStateType state) {
    auto* values = dynamic_cast<const CustomizableTEditInitValueInfo*>(GetTransaction()->GetInitValues());
    const TEditInitValueInfo* plain = GetTransaction()->GetInitValues();
    if (!plain) return;
    if (state == kBeforeFieldsRead) {
        if (plain->account.IsValid() && plain->name.IsValid()) GetTransaction()->SetAccount(plain->account);
        if (!values || values->formTemplate.IsNotValid()) return;
        const CCustomStyle before = GetCustomStyle();
        SetCustomStyle(values->formTemplate);
        m_isTemplateChanged |= !(GetCustomStyle() == before);
        return;
    }
    if (state != kAfterFieldsRead || (plain->account.IsNotValid() && plain->name.IsNotValid())) return;
    const bool isName = plain->name.IsValid();
    const int16_t field = isName ? GetNameFieldObjID() : OwnObject(StyleObjects::kAccount);
    const Util::TString text = isName ? plain->name.GetQualifiedName() : plain->account.GetQualifiedName();
    FormWinSetObjTitle(GetHFormWin(), field, text.c_str());
    FormWinSelectObj(GetHFormWin(), field, kWithTextSelected);
}

int16_t CStyleUI::OnGetFirstObj() {
    const TEditInitValueInfo* values = GetTransaction()->GetInitValues();
    const bool isAccountOnly = values && values->account.IsValid() && values->name.IsNotValid();
    return OwnObject(isAccountOnly ? StyleObjects::kAccount : StyleObjects::kName);
}

// --- Checking and saving ---

bool CStyleUI::OnPreLockValidate() {
    constexpr int32_t kNoTemplate = 733;
    if (GetCustomStyle().IsNotValid()) {
        FormWinWarnMsg(GetKXWinInstance(), GetHFormWin(), OwnObject(StyleObjects::kTemplate), kTextsWarnings,
                       kNoTemplate);
        return false;
    }
    if (HRESULT refused = ValidateToBeSent(); FAILED(refused)) {
        TxnHandleValidateReturn(refused, GetTransaction(), GetHFormWin(), 0);
        return false;
    }
    return CTransactionForm::OnPreLockValidate();
}

// A save by a button asks by itself.
bool CStyleUI::ConfirmMissingClasses() {
    const PrefsTag& prefs = *PrefGetPrefHandle();
    return !prefs.GetUseClasses() || !prefs.GetPromptClasses() || HandlePromptForClasses();
}

bool CStyleUI::WasSentBefore() const {
    const TransactionSendForms* sent = GetTransaction()->GetSendForms();
    return sent->WasSentBefore(kSentByMail) || sent->WasSentBefore(kSentOnPaper);
}

FormSaveReturnType CStyleUI::OnSave(int16_t) {
    CTransaction* transaction = GetTransaction();
    FormWinTag* window = GetHFormWin();
    const TViewType view = transaction->GetTViewType();
    const CAccnt before = RecordedSourceAccnt(*transaction);
    bool isSignificant = false;
    transaction->HasChanged(&isSignificant);
    const HRESULT result = transaction->Save(GetSigificantTxnChange(), 0);
    if (FAILED(result)) {
        TxnHandleValidateReturn(result, transaction, window, 0);
    } else {
        RememberSourceAccnt(*transaction, before);
        TxnTellServicesOfVoid(transaction);
        if (view == TVIEW_PURCHORD && !transaction->GetMemo().IsEmpty()) TellNudge("POSavedWithMemo");
        FormWinSetRecNoAndTxnView(window, transaction->GetRecNum(), view);
        if (isSignificant) m_asksToSendAgain |= WasSentBefore() || IsTargetedForUploadAgain();
        SetAmntInclTaxOnPrefs();
        PostRecordAdditionalWrites();
    }
    if (view == TVIEW_ESTIMATE) TellNudge("EstimateSaved");
    return FAILED(result) ? result : kOk;
}

// --- Undoing, moving on, closing ---

int32_t CStyleUI::OnUndo() {
    const int32_t result = CTransactionForm::OnUndo();
    if (result != 0) {
        ReleaseCopiedLine();
        UpdateDisplay(false);
    }
    if (FormHasShipToComboBoxUI()) ShowShipToAddresses();
    TellRibbon("SearchFound=0;ClearSearchText=1");
    return result;
}

// Until a line with a site is entered.
void CStyleUI::OfferBinsOfFirstSite() {
    constexpr int32_t kFirstSite = 1;
    FormObjTag* bins = TableGetObjHandle(GetLineTable(), GetRSBColumnObjID());
    if (!bins) return;
    FOEditRemoveFilter(bins, kParentFilter);
    FOEditAddFilter(bins, new ParentFilter(GetSiteListPtr(), kFirstSite));
}

void CStyleUI::OnRestart(int16_t button) {
    constexpr int32_t kMovingOn = 2;
    if (std::exchange(m_asksToSendAgain, false) && !m_isWorkingItself &&
        OfferToSendAgain(kMovingOn, button)) {
        SetNextTrans({GetTransaction()->GetRecNum(), GetTransaction()->GetTViewType()});
        button = kButtonKeepSaved;
    }
    OfferBinsOfFirstSite();
    GetFormStyle()->m_StyleInvoiceProc(GetHFormWin(), kFormRestart, nullptr, 0, button, 0);
    ReleaseCopiedLine();
    CTransactionForm::OnRestart(button);
}

FormCloseActionType CStyleUI::OnClose() {
    const TViewType view = GetView();
    FormCloseActionType answer = kCloseDestroy;
    if (std::exchange(m_asksToSendAgain, false)) {
        constexpr int32_t kClosing = 0;
        if (OfferToSendAgain(kClosing, 0)) answer = kCloseKeptHidden;
    } else if (view != TVIEW_CREDMEMO && !GetPerfCloseTabrix()) {
        TellRibbon("CopyLine=1;PasteLine=0;");
        answer = PerfHideFormOnClose();
    }
    if (view == TVIEW_INVOICE) TellNudge("InvoiceClose");
    return answer;
}
