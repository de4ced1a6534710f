// How a template window keeps in step with the rest of the program.

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/switches.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/templatedesigns/formstyle.h"
#include "host/ground/remoteconfig/aceaccess.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/typing.h"
#include "src/edit/menucommands.h"
#include "src/framework/formsubscribers.h"
#include "src/framework/transactionmenu.h"
#include "src/styleforms/cstyleform.h"
#include "src/styleforms/styleobjects.h"

// --- What the program tells ---

namespace {

// What the form itself does with its transaction is no news to it.
template <class Data, void (*react)(CStyleUI& form, const Data* data), bool isAlwaysHeard = false>
class StyleUISubscriber final : public CNotify<Data> {
  public:
    explicit StyleUISubscriber(CStyleUI* form) : m_form(form) {}
    void Notify(const Data* data) override {
        // The fixed flag is tested first, so a subscriber that is always heard reacts even while
        // the form is deaf. Of those below, only the one for batch sending is.
        if (isAlwaysHeard || !m_form->IsDeafToNotifications()) react(*m_form, data);
    }

  private:
    CStyleUI* m_form;
};

void HearList(CStyleUI& form, const CNotifyDataEdListElementForUI* data) {
    // When NamesDeleted says yes for this transaction, the news goes no further.
    if (!NamesDeleted(form.GetTransaction(), *data)) form.OnEdlistChanged(data);
}
void HearTransaction(CStyleUI& form, const CNotifyDataTransChanged* data) {
    form.OnTransChanged(data);
}
void HearPreferences(CStyleUI& form, const CNotifyDataPrefsChanged* data) {
    // Either side may be missing. Without after the current preferences are used, and without
    // before it is set equal to after, so OnPrefsChanged gets two handles. As comparing them may
    // then show nothing, isFull tells it not to rely on that.
    PrefsTag* after = data->after ? data->after : PrefGetPrefHandle();
    const bool isFull = !data->after || !data->before;
    form.OnPrefsChanged(isFull, data->before ? data->before : after, after);
}
void HearItemAccount(CStyleUI& form, const CNotifyDataItemAccntChanged* data) {
    TxnDefItemAccntOnNotify(form.GetTransaction(), data);
}
void HearCustomFields(CStyleUI& form, const CNotifyDataCustFieldChanged*) {
    form.UpdateDisplay(true);  // the template shows them
    form.OnCustFieldChanged();
}
// The lines work out what is in stock each time that they are shown.
void HearStock(CStyleUI& form, const CNotifyDataItemHistTargChanged*) {
    TableInval(form.GetTableHandle(form.GetTableObjID()), 0, 0);
}
void HearSendBatch(CStyleUI& form, const CNotifyDataSendBatch* data) {
    form.OnSendBatchNotification(data);
}

using StyleUIEdListChanged = StyleUISubscriber<CNotifyDataEdListElementForUI, &HearList>;
using StyleUIPrefsChanged = StyleUISubscriber<CNotifyDataPrefsChanged, &HearPreferences>;
using StyleUITransChanged = StyleUISubscriber<CNotifyDataTransChanged, &HearTransaction>;
using StyleUIItemAccntChanged = StyleUISubscriber<CNotifyDataItemAccntChanged, &HearItemAccount>;
using StyleUICustFieldChanged = StyleUISubscriber<CNotifyDataCustFieldChanged, &HearCustomFields>;
using StyleUIItemHistChanged = StyleUISubscriber<CNotifyDataItemHistTargChanged, &HearStock>;
using StyleUISendBatchHandler = StyleUISubscriber<CNotifyDataSendBatch, &HearSendBatch, true>;

}  // namespace

// Each subscriber keeps a bare pointer to this form, so OnRemoveNotification has to run before the
// form goes away.
void CStyleUI::OnAddNotification() {
    m_subscribers.push_back(std::make_unique<StyleUIEdListChanged>(this));
    m_subscribers.push_back(std::make_unique<StyleUIPrefsChanged>(this));
    m_subscribers.push_back(std::make_unique<StyleUITransChanged>(this));
    m_subscribers.push_back(std::make_unique<StyleUIItemAccntChanged>(this));
    m_subscribers.push_back(std::make_unique<StyleUICustFieldChanged>(this));
    m_subscribers.push_back(std::make_unique<CTransactionFormNewDay>(this));
    // Asked once, here: a form that starts to need stock news later must subscribe again.
    if (NeedsItemHistNotificationHandler())
        m_subscribers.push_back(std::make_unique<StyleUIItemHistChanged>(this));
    m_subscribers.push_back(std::make_unique<StyleUISendBatchHandler>(this));
}
void CStyleUI::OnRemoveNotification() {
    m_subscribers.clear();
}

// The switches that bring a column of their own.
static auto ColumnSwitchesOf(PrefsTag& prefs) {
    // Held by value in a tuple, so that a single comparison finds a change in any of them. A new
    // switch with a column must be added here, or the open windows won't be rebuilt when it is
    // turned.
    return std::tuple(StockPrefs(prefs).GetUoMFeature(), prefs.GetUseClasses(),
                      StockPrefs(prefs).GetMultiSite(), StockPrefs(prefs).GetRSB(),
                      NumberPrefs(prefs).GetSerialNumberTracking(), NumberPrefs(prefs).GetLotNumberTracking(),
                      NumberPrefs(prefs).IsExpirationDateFeatureEnabled(),
                      SalesPrefs(prefs).GetTxnVendorFieldEnable(), SalesPrefs(prefs).GetEnhancedPricing(),
                      StockPrefs(prefs).IsBarcodeStyleEnabled());
}

void CStyleUI::OnPrefsChanged(bool full, PrefsTag* before, PrefsTag* after) {
    // Skipped on a full change, where before and after can be the same handle and the comparison
    // would mean nothing.
    if (!full && ColumnSwitchesOf(*before) != ColumnSwitchesOf(*after)) UpdateDisplay(true);
    if (!ACE::ACEAccess::GetFeatureParamAsBool("UTM", "UTM_AllowAmountsIncludeTax"))
        UpdateSalesTaxOnPrefsChanged(full, before, after);
    // A full change can't be compared, so the class fields are set up in any case.
    if (full || before->GetUseClasses() != after->GetUseClasses()) SetClassFields();
    // Having several sites isn't enough: in an accountant's copy the list stays hidden.
    const bool usesSites = StockPrefs(*after).GetMultiSite() && !PrefGetPrefHandle()->GetIsAccntntCopy();
    usesSites ? ShowSiteListDropDownUI() : HideSiteListDropDownUI();
}

// --- A transaction changed ---

namespace {

// The number, date and account that the next one gets depend on the one that was stored.
void FollowStored(CTransaction& transaction, const CNotifyDataTransChanged& data) {
    // Target 0 of the stored transaction supplies the account; without a transaction in the news
    // there is nothing to compare.
    const TargType* source = data.trans ? data.trans->GetTarget(0) : nullptr;
    // All must hold: this form has a new transaction, another record was stored, and both use the
    // same account. A new invoice on account A is refreshed after another one on A, but not after
    // one on B.
    const bool isOther = transaction.GetEditState() == kEditNew && data.recNum != transaction.GetRecNum();
    if (isOther && source && source->GetAccnt() == transaction.GetAccount())
        transaction.RefreshNewTransaction();
}

// A save has dropped the blank lines of the transaction.
void RemoveRowsWithoutLine(CStyleUI& form) {
    TevraTableTag* hTable = form.GetTableHandle(form.GetTableObjID());
    if (!KX_VERIFY(hTable)) return;
    const int64_t rows = TableGetTotRows(hTable);
    // Counted from the bottom up to the first row that has a line. With 10 rows and lines in rows
    // 0 to 5, rows 9 to 6 are blank, so 4 rows are deleted from row 6 on. A blank row between two
    // lines isn't reached.
    int32_t blank = 0;
    while (blank < rows && !form.GetTransaction()->GetItemTarget(int32_t(rows - 1 - blank))) ++blank;
    if (blank) TableDeleteRows(hTable, rows - blank, blank, 0);
}

}  // namespace

void CStyleUI::OnTransChanged(const CNotifyDataTransChanged* data) {
    CTransaction* transaction = GetTransaction();
    const bool isOwn = data->recNum == transaction->GetRecNum();
    const bool isStored = data->kind == kTransStored || data->kind == kTransChanged;
    // The edit handle tells whether the save came from this very form; the same transaction saved
    // elsewhere leaves the default template alone.
    if (isStored && data->edit == transaction->GetTEditHandle()) UpdateStylePreference();
    switch (data->kind) {
        case kTransStored:
            FollowStored(*transaction, *data);
            break;
        case kTransTouched:
            if (isOwn) ShowTouched(*data);
            break;
        case kTransRecorded:
            if (isOwn) RemoveRowsWithoutLine(*this);
            break;
        default:
            // Takes the remaining kinds, kTransChanged among them, whether or not the record is
            // this form's own.
            TxnDefTransOnNotify(GetHFormWin(), transaction, data);
    }
}

// It was printed, or another part of the program has marked it. What the user is entering stays.
void CStyleUI::ShowTouched(const CNotifyDataTransChanged& data) {
    if (GetTransaction()->HasChanged() || IsUserTyping(GetHFormWin())) return;
    // The window must be given the record and its view first, since the restart takes it up from
    // there.
    FormWinSetRecNoAndTxnView(GetHFormWin(), data.recNum, data.view);
    FormWinRestart(GetHFormWin());
}

// --- A record of a list changed ---

namespace {

// What is removed because its item has gone needs no question.
class WithoutQuestions {
  public:
    // Swaps in a confirmation object of its own for as long as it lives. The swap is in the
    // constructor's body, when m_silent, the last member, already exists.
    explicit WithoutQuestions(CTransaction& transaction)
        : m_transaction(transaction), m_usual(transaction.GetConfirm()) {
        m_transaction.SetConfirm(&m_silent);
    }
    // A copy would put the usual object back a second time, perhaps in the middle of another's
    // work.
    WithoutQuestions(const WithoutQuestions&) = delete;
    WithoutQuestions& operator=(const WithoutQuestions&) = delete;
    // Runs before m_silent is destroyed, so the transaction isn't left with a pointer to an object
    // that is gone.
    ~WithoutQuestions() { m_transaction.SetConfirm(m_usual); }

  private:
    CTransaction& m_transaction;
    TXNConfirm* const m_usual;
    TXNConfirm m_silent;
};

void RemoveLinesOf(const CAbstractEdListElement& item, CStyleUI& form) {
    FormWinTag* hFormWin = form.GetHFormWin();
    TevraTableTag* hTable = form.GetTableHandle(form.GetTableObjID());
    CTransaction* pTrans = form.GetTransaction();
    if (!KX_VERIFY(hFormWin) || !KX_VERIFY(hTable) || !KX_VERIFY(pTrans)) return;
    // Holds until the function ends, so the return inside the loop also brings the questions back.
    const WithoutQuestions silent(*pTrans);
    // The row isn't advanced here, because after a deletion the next line has moved up into it.
    // With lines A, X, X, B and X removed, row 1 is visited for both X and then for B, and the
    // loop ends at row 2 of 2.
    for (int32_t row = 0; row < pTrans->GetItemTargetCount();) {
        const CItemTarget* pItemTarget = pTrans->GetItemTarget(row);
        if (!KX_VERIFY(pItemTarget)) return;
        const int32_t lines = pTrans->GetItemTargetCount();
        // Lines of tax that belong to the transaction itself stay even when they carry this item.
        if (pItemTarget->GetItem() == item && !pItemTarget->GetIsTransTax())
            TableDeleteRows(hTable, row, pTrans->GetNumTargetsToDelete(row), 0);
        // An unchanged count means that nothing was deleted. Without this step a line that refuses
        // to go would keep the loop here for ever.
        if (pTrans->GetItemTargetCount() == lines) ++row;  // another item's, or it may not go
    }
}

bool Is(const CNotifyDataEdListElementForUI& data, int16_t list, const CAbstractEdListElement& record) {
    // The list type is compared first, as records of different lists aren't to be matched, and
    // news without an element matches nothing.
    return data.listType == list && data.element && *data.element == record;
}

bool IsSalesTaxItem(const CNotifyDataEdListElementForUI& data) {
    // The element must be there and valid before its record number is used to look up an item.
    return data.listType == kItemList && data.element && data.element->IsValid() &&
           CItem(data.element->GetRecNum()).GetType() == KxEnumerations::kItemSalesTax;
}

}  // namespace

void CStyleUI::OnEdlistChanged(const CNotifyDataEdListElementForUI* data) {
    switch (data->kind) {
        case kEdListChanged:
            OnElementChanged(*data);
            break;
        case kEdListDeleted:
            // In multi-user mode a deletion is passed over here, with no step in its place.
            if (!MultiUserMode()) OnElementDeleted(*data);
            break;
        case kEdListMerged:
            OnElementMerged(*data);
            break;
        case kEdListItemOutOfUse:
            if (data->listType == kItemList && data->element && data->element->IsValid())
                RemoveLinesOf(*data->element, *this);
            break;
    }
}

void CStyleUI::OnElementChanged(const CNotifyDataEdListElementForUI& data) {
    // While the transaction is being recorded, neither it nor the display is touched. The tax
    // fields below stand outside this test and are still set up.
    if (!GetTransaction()->RecordingTransaction()) {
        // The template is the same record as before, so true is passed to force the rebuild.
        if (Is(data, kTemplateList, GetCustomStyle())) UpdateDisplay(true);
        // The transaction is told even of a silent change; silence just spares the window the new
        // reading.
        if (GetTransaction()->OnListElementChanged(&data) && !data.silent) ReadAroundTyping(GetHFormWin());
        if (FormHasShipToComboBoxUI() && GetShipToName() && Is(data, kNameList, *GetShipToName()))
            ShowShipToAddresses();
    }
    if (ACECachedValues::UsingExtendedTaxModel() && IsSalesTaxItem(data)) SetupTotalTaxFields();
}

void CStyleUI::OnElementDeleted(const CNotifyDataEdListElementForUI& data) {
    if (Is(data, kAccntList, GetTransaction()->GetAccount())) {
        // Without its account the transaction can't go on, so the window is given up and nothing
        // below may use it.
        FormWinAbort(GetHFormWin());
        return;
    }
    const bool isOwnTemplate = Is(data, kTemplateList, GetCustomStyle());  // before the transaction drops it
    if (GetTransaction()->OnListElementDeleted(&data)) {
        // Redrawn only if the transaction says that the deletion touched it; the name field is
        // added when the record was a name.
        FormWinInvalObj(GetHFormWin(), GetTableObjID(), 1, 0);
        if (data.listType == kNameList) FormWinRefreshObj(GetHFormWin(), GetNameFieldObjID());
    }
    if (!isOwnTemplate) return;
    CCustomStyle usual;
    // The form must have some template, so it falls back to the default one for its view.
    ELStyleGetDefaultForView(&usual, GetTransaction()->GetTViewType(), 0);
    SetCustomStyle(usual);
}

void CStyleUI::OnElementMerged(const CNotifyDataEdListElementForUI& data) {
    TxnDefEdListOnNotify(GetHFormWin(), GetTransaction(), &data);
    // The transaction has already dealt with the merge; only sales reps and tax codes have a field
    // here that must be redrawn as well.
    if (data.listType != kSalesRepList && data.listType != kSalesTaxCodeList) return;
    FormMgrInval(GetFormMgr());
    FormWinRefreshObj(GetHFormWin(), data.listType == kSalesRepList ? OwnObject(StyleObjects::kSalesRep)
                                                                    : GetTaxCodeFieldID());
}

// --- What its transaction tells ---

void CStyleUI::OnCustFieldChanged() {
    RefreshTableInPlace();
}
void CStyleUI::OnTxnAmntInclTaxChanged() {
    RefreshTableInPlace();
}
// Redraws the table alone, without following the template as UpdateDisplay does.
void CStyleUI::RefreshTableInPlace() {
    TableRefreshInPlace(GetHFormWin(), GetTableObjID());
}
void CStyleUI::OnSalesTaxCodeChanged() {
    // The codes come first, so that the display is built from the new ones.
    UpdateSalesTaxCodes();
    UpdateDisplay(false);
}
void CStyleUI::OnTxnTaxItemChanged() {
    // Another tax item changes neither template nor columns, so UpdateDisplay isn't needed.
    SetupTaxFields(false);
}
