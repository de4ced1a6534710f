/*
 * Opens the inventory transfer form, fits it to the preferences and keeps its lines in step with
 * what the user and the rest of the program do. Create builds the form around its transaction, and
 * BindField ties layout objects to binders of that transaction, so the lines live there and the
 * window holds no copy. After a load or an undo, UpdateFormUIControls decides again which columns
 * show. A changed header field runs over the lines to refill bins or quantities, while notices
 * from elsewhere redraw the table, renumber an unsaved transfer or delete lines.
 */
#include "src/inventory/invtransfer.h"

#include <set>

#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/recordelements/edlistnotify.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/readonlywindows.h"
#include "host/documents/postingmodel/shownunits.h"
#include "host/documents/postingmodel/unitcombobox.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/listwindows/itemavailability.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/waitcursor.h"
#include "host/services/addonfunctions/finditemsdlg.h"
#include "src/edit/editfromcommand.h"
#include "src/framework/confirmingedits.h"
#include "src/framework/formcommands.h"
#include "src/framework/formopening.h"
#include "src/framework/module.h"
#include "src/framework/resultreporting.h"
#include "src/framework/transactionmenu.h"
#include "src/framework/windowcommands.h"
#include "src/inventory/stockwindows.h"
#include "src/inventorytools/serialorlotnumbercombobox.h"

namespace {

constexpr int16_t kLayout = 32100, kBar = 28;

// Passes the command on to the form that belongs to the window; a window without one gives 0 and
// nothing is printed.
struct CInventoryTransferPrintCommand : FormCommand {
    using FormCommand::Execute;
    using FormCommand::FormCommand;
    int32_t Execute(const char*, const KXCommandMap*, FormWinTag* window) const override {
        CTransactionForm* form = FormOfWindow(window);
        return form ? form->OnPrint() : 0;
    }
};

}  // namespace

// Two preferences must both be on: the expiration date feature itself and its use in inventory
// adjustments. Transfers follow the adjustment setting too, through UpdateFormUIControls.
bool DoAdjustmentsHaveDates() {
    return NumberPrefs().IsExpirationDateFeatureEnabled() && NumberPrefs().GetExpirationDateInvAdjust();
}

// --- Opening ---

int32_t CInventoryTransferForm::EditCommand(const CArguments& args, const KXCommandMap* map) {
    constexpr int32_t kMenuAdjustQuantity = 415;
    // Stays 0 unless EditTransWithArgs, which gets it as its last argument, sets something else.
    int32_t result = 0;
    EditTransWithArgs(TVIEW_INVENTORYTRANSFER, kMenuAdjustQuantity, args, map, result);
    return result;
}

HWND CInventoryTransferForm::Create(TEditTag* edit, uint32_t recNum) {
    constexpr int32_t kNotInAccountantsCopy = 2752;
    // The refusal comes before a transaction is made from edit, so edit has to be freed here by
    // hand.
    if (PrefGetPrefHandle()->GetIsAccntntCopy()) {
        KXWarnMsgO3(0, KX_HERE, kNotInAccountantsCopy);
        FreeTEdit(edit);
        return nullptr;
    }
    auto* transfer = TransactionForWindow<CInventoryTransfer>(edit, recNum);
    if (!transfer) return nullptr;
    auto form = std::make_unique<CInventoryTransferForm>(transfer);
    // The lambda refers to the local pointer, so it has to be used up before HandToWindow moves
    // the form out of it.
    auto bind = [&](const FormObjTag& object) { return form->BindField(object); };
    // The window gets a plain pointer while the unique_ptr still owns the form; ownership moves on
    // in HandToWindow.
    FormWinTag* window = FormWinCreateWithTxnView(GetTabrixInstance(), kLayout, &FormProc, nullptr, recNum,
                                                  TVIEW_INVENTORYTRANSFER, nullptr, form.get(),
                                                  FieldsOfLayout(GetTabrixInstance(), kLayout, bind));
    return HandToWindow(std::move(form), window);
}

// m_didPrefill is read from m_prefills and m_blankLine is built on m_blankContent, so these
// members have to keep their order of declaration.
CInventoryTransferForm::CInventoryTransferForm(CInventoryTransfer* transfer)
    : CTransactionForm(transfer),
      m_prefills(StockPrefs().GetTransferPrefillQty()),
      m_didPrefill(m_prefills),
      m_blankContent(std::make_unique<TargType>()),
      m_blankLine(new Line(nullptr, m_blankContent.get())),
      m_unitQuantities(std::make_unique<UOMQtyComboBox>()),
      m_numbers(std::make_unique<SerialOrLotNumberComboBox>(SerialOrLotNumberComboBox::eForSale)) {}

CInventoryTransferForm::~CInventoryTransferForm() {
    // Released in the body, while m_blankContent still exists: members are destroyed after it, and
    // the line was built on that content.
    m_blankLine->Release();
    // The preference is written only if the tick differs from the one at opening. Opened with 0
    // and ticked since, 1 becomes true, differs from false and is stored; ticked and cleared
    // again, nothing is written.
    if (bool(m_prefills) != m_didPrefill) StockPrefs().SetTransferPrefillQty(m_prefills);
}

// Joins an object of the layout to its value. The table has no case of its own and is what the
// default stands for, so a new field needs a case here or it would be treated as a table.
FieldEntry CInventoryTransferForm::BindField(const FormObjTag& object) {
    CInventoryTransfer& transfer = Transfer();
    switch (object.id) {
        case kDate:
            return {kFieldDate, transfer.DateBinder()};
        case kNumber:
            return {kFieldDocNum, transfer.DocNumBinder()};
        case kClass:
            return {kFieldElement, transfer.ClassBinder()};
        case kFromSite:
            return {kFieldElement, transfer.TransferFromSiteBinder()};
        case kToSite:
            return {kFieldElement, transfer.TransferToSiteBinder()};
        case kMemo:
            return {kFieldLongText, transfer.MemoBinder()};
        // Bound to the form and not to the transaction: the tick is no part of the transfer and
        // outlives the window as a preference.
        case kPrefill:
            return {kFieldCheck, &m_prefills};
        default:
            return FieldEntry::Table(0, &TableProc);
    }
}

bool CInventoryTransferForm::OnCreate(FormWinTag* window, int64_t data) {
    CTransactionForm::OnCreate(window, data);
    UpdateDisplay();
    for (int16_t site : {kFromSite, kToSite}) OfferSitesOnly(GetFormObjHandle(site));
    // Both columns are disabled whatever the preferences say; UpdateFormUIControls merely decides
    // whether they are seen.
    for (int16_t column : {kColUnit, kColExpiry}) EnableColumn(Table(), column, false);
    OfferStockItems(TableGetObjHandle(Table(), kColItem));
    FormWinAcceptBarcodes(window);
    return true;
}

bool CInventoryTransferForm::OnGetData() {
    // A failed load ends here, so neither the columns nor the read-only state are worked out from
    // data that did not arrive.
    if (!CTransactionForm::OnGetData()) return false;
    UpdateFormUIControls();
    CheckAndSetReadOnlyTransactionWindow(GetHFormWin(), GetTransaction());
    return true;
}

int32_t CInventoryTransferForm::OnUndo() {
    const int32_t result = CTransactionForm::OnUndo();
    // Done whatever the result, because the title of the on-hand column and the unit column depend
    // on the transfer's content, which an undo may have changed.
    UpdateFormUIControls();
    return result;
}

// Fits labels and columns to the preferences and the transfer. It can be repeated at will, since
// each column is set to shown or hidden outright, and it runs after loading, after an undo and
// when preferences change.
void CInventoryTransferForm::UpdateFormUIControls() {
    const PrefsTag* prefs = PrefGetPrefHandle();
    const bool hasNumbers = NumberPrefs().GetSerialNumberInvAdjust() && TracksNumbers();
    for (int16_t object : {kClassLabel, kClass})
        FormWinSetObjShown(GetHFormWin(), object, prefs->GetUseClasses());
    ShowColumn(Table(), kColClass, prefs->GetUseClasses());
    ShowColumn(Table(), kColNumbers, hasNumbers);
    // The strictest condition of the columns: with serial numbers but no lot tracking, the numbers
    // column shows and this one stays hidden.
    ShowColumn(Table(), kColExpiry,
               hasNumbers && DoAdjustmentsHaveDates() && NumberPrefs().GetLotNumberTracking());
    ShowColumn(Table(), kColUnit, ShowsUnits(Transfer()));
    for (int16_t column : {kColFromBin, kColToBin}) ShowColumn(Table(), column, StockPrefs().GetRSB());
    TableSetColumnTitle(Table(), kColNumbers, NumberPrefs().GetSerialOrLotNumberStr(), 0);

    UpdateQOHTitle();
}

// Names the place that the on-hand figures belong to. With bins in use the text speaks of the bin,
// which differs by line; otherwise the name of the source site follows after a colon, or nothing
// if no site is chosen. It has to run again whenever that site changes.
void CInventoryTransferForm::UpdateQOHTitle() {
    constexpr int16_t kOnHandInBin = 32156, kOnHand = 32158;
    const CSite& from = Transfer().GetTransferFromSite();
    Util::TString title(GetTabrixInstance(), kTransferTexts, StockPrefs().GetRSB() ? kOnHandInBin : kOnHand);
    if (!StockPrefs().GetRSB() && from.IsValid()) title += Util::TString(": ") + from.GetQualifiedName();
    TableSetColumnTitle(Table(), kColOnHand, title, 1);
}

// --- What the user does ---

void CInventoryTransferForm::OnDataChanged(int16_t objId) {
    // Number, memo and class of the header touch no line, so the table needs no work and no
    // redraw.
    if (objId == kNumber || objId == kMemo || objId == kClass) return;
    // GetLine gives null past the last line, which is what ends this loop and the similar ones
    // below.
    for (int32_t row = 0; Line* line = Transfer().GetLine(row); ++row) {
        if (line->GetItem().IsNotValid()) continue;
        if (objId == kFromSite || objId == kToSite)
            SetRSBDropDown(*line, objId == kFromSite ? kFillFrom : kFillTo);
        // Filling happens when the box is ticked and the transfer may be edited. Clearing the tick
        // leaves the quantities that are there.
        if (objId == kPrefill && m_prefills && OnIsEditable()) Prefill(*line);
    }
    if (objId == kFromSite) UpdateQOHTitle();
    // A new date changes nothing in the loop above but still gets this redraw.
    FormWinRefreshObj(GetHFormWin(), kTable);
}

FormClickReturnType CInventoryTransferForm::OnObjClick(int16_t objId, int64_t d1, int64_t d2,
                                                       int16_t* button) {
    if (objId == kFindItems) OnFindItemsBtnClick();
    if (objId == kAvailability) {
        // The active row may lie beyond the last line. Then 0 stands for item and unit, while site
        // and date of the transfer are passed all the same.
        const Line* line = Transfer().GetLine(int32_t(TableGetLastActiveRow(Table())));
        ItemAvailability::ExecuteAvailabilityCommand(
            line ? line->GetItem().GetRecNum() : 0, line ? line->GetUnit().GetRecNum() : 0,
            Transfer().GetTransferFromSite().GetRecNum(), Transfer().GetDate());
    }
    // The form's own buttons don't return early, so the base class hears of those clicks too.
    return CTransactionForm::OnObjClick(objId, d1, d2, button);
}

// Adds items picked in a dialog as new lines. With items 5 and 7 listed and 7 and 9 picked, the
// user is asked about 7: yes adds 7 and 9, no adds 9 alone, and cancel leaves the transfer as it
// was.
void CInventoryTransferForm::OnFindItemsBtnClick() {
    constexpr int32_t kTitle = 292, kAddAgain = 293;
    if (!OnIsEditable()) return;
    CFindItemsDlg finder;
    finder.SetDate(Transfer().GetDate());
    finder.SetSite(Transfer().GetTransferFromSite().GetRecNum());
    if (finder.DoModal(TVIEW_INVENTORYTRANSFER) != kObjOk) return;
    std::vector<int32_t> items = finder.GetSelectedItemsList();
    std::set<int32_t> listed;
    for (int32_t row = 0; const Line* line = Transfer().GetLine(row); ++row)
        listed.insert(line->GetItem().GetRecNum());
    auto isListed = [&](int32_t item) { return listed.contains(item); };
    Util::TString again;
    for (int32_t item : items) {
        if (isListed(item)) AddName(again, CItem(item).GetName());
    }
    if (!again.IsEmpty()) {
        const YNC_Tag answer = MessageContextContainer(__FILE__, __LINE__, __func__)
                                   .YesNoCancelMsgO(GetKXWinInstance(), kTextsQuestions, kTitle,
                                                    FilledText(kTextsQuestions, kAddAgain, again));
        if (answer == kAnswerCancel) return;
        if (answer == kAnswerNo) std::erase_if(items, isListed);
    }
    const WaitCursor waiting;
    // Blank lines at the end go, so that the new ones follow straight after the last filled line;
    // blank lines further up stay. Testing last first keeps GetLine from being asked for row -1.
    for (int32_t last = Transfer().GetItemTargetCount() - 1; last >= 0 && Transfer().GetLine(last)->IsBlank();
         --last)
        Transfer().DeleteTargetsAt(last, 1);
    for (int32_t item : items) {
        CTarget* added = nullptr;
        // Lines added before a failure stay, and the table is still rebuilt below to show them.
        if (FAILED(Transfer().AddTarget(&added))) break;
        auto& line = static_cast<Line&>(*added);
        // A quantity is proposed only after the line has accepted its item.
        if (SUCCEEDED(line.SetItem(CItem(item)))) Propose(line);
    }
    // The lines were changed in the transaction behind the table's back, so it has to be set up
    // anew.
    TableReinit(Table(), 1);
}

bool CInventoryTransferForm::OnPreLockValidate() {
    if (!CTransactionForm::OnPreLockValidate()) return false;
    if (!PrefGetPrefHandle()->GetUseClasses() || !PrefGetPrefHandle()->GetPromptClasses()) return true;
    for (int32_t row = 0; const Line* line = Transfer().GetLine(row); ++row) {
        // The first filled line without a class settles the matter: the prompt's answer is
        // returned and later lines are not looked at, so the user is asked once per save.
        if (!line->IsBlank() && line->GetClass().IsNotValid())
            return TxnDisplayClassMissingPrompt(EClassMissingMsg(0));
    }
    return true;
}

int32_t CInventoryTransferForm::SaveChangesAndContinueEdit(bool, FormQueryCloseActionType* answer, bool, bool,
                                                           bool) {
    return SaveInPlaceAsByButton(*this, answer);
}

// --- Menus and commands ---

MenuInfo* CInventoryTransferForm::OnGetContextMenu(int16_t) {
    constexpr int32_t kContextMenu = 314;
    return new MenuInfo(kContextMenu, GetKXWinInstance(), false, true);
}

void CInventoryTransferForm::OnSetMenuState(SetMenuStateTag* state) {
    TxnEnableTransCommands(GetTransaction(), state);
}

void CInventoryTransferForm::OnSetCommandContext(KXCommandMap* commands) {
    CTransactionForm::OnSetCommandContext(commands);
    HINSTANCE module = GetTabrixInstance();
    AddWindowCommands(commands, "invtransfer_");
    commands->Add(new CTransactionFormCancelCommand(module, "invtransfer_clear"));
    commands->Add(new CInventoryTransferPrintCommand(module, "invtransfer_print"));
}

bool CInventoryTransferForm::OnFillNavBar(CKXNavBar* bar) {
    const int32_t result = bar->LoadFromResource(GetTabrixInstance(), kBar);
    UpdateAttachmentButton();
    return result >= 0;
}

// Any transaction may change what lies at the site, and another transfer may have taken the number.
void CInventoryTransferForm::OnNotifyTransChanged(const CNotifyDataTransChanged* data) {
    CTransactionForm::OnNotifyTransChanged(data);
    // This window's own transfer is left out, as is whatever is reported while it is being
    // recorded.
    if (data->recNum == Transfer().GetRecNum() || Transfer().RecordingTransaction()) return;
    FormWinInvalObj(GetHFormWin(), kTable, 1, 0);
    const bool isOtherTransfer = data->kind == kTransStored && data->view == TVIEW_INVENTORYTRANSFER;
    // Two new transfers may both hold number 12. Once the other is stored, this one fails
    // validation and takes the next number; a transfer that has a record number keeps its own.
    if (isOtherTransfer && !Transfer().GetRecNum() && FAILED(Transfer().ValidateDocNum()))
        Transfer().AssignNextDocNum();
}

void CInventoryTransferForm::OnNotifyEdListChanged(const CNotifyDataEdListElementForUI* data) {
    CTransactionForm::OnNotifyEdListChanged(data);
    if (data->kind != kEdListItemOutOfUse) return;
    // Runs from the last row up, because deleting a row shifts those after it. With three lines it
    // visits 2, 1 and 0, and no line is skipped.
    for (int32_t row = Transfer().GetItemTargetCount(); row-- > 0;) {
        if (Transfer().GetLine(row)->GetItem() == *data->element) TableDeleteRows(Table(), row, 1, 0);
    }
}
