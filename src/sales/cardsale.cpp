/*
 * Adds card processing to the life, display and commands of a sales window. Most of the card work
 * is passed to m_cards, which a derived class must set through SetOnlinePaymentUI before these
 * methods run, since they use it without a test. Void and delete are taken out of the ordinary
 * menu path so that a processed payment is dealt with before the sale itself is changed.
 */
#include "src/sales/cardsale.h"

#include "host/books/hostservices/permissions.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/readonlywindows.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "src/edit/menucommands.h"
#include "src/framework/transactionmenu.h"
#include "src/styleforms/styleobjects.h"

FieldEntry CCardSaleUI::GetOwnField(int16_t objId) {
    if (objId != m_processBox) return CSalesTxnUI::GetOwnField(objId);
    // The box is bound to the card object's own flag, not to a field of the sale.
    return {kFieldCheck, m_cards->IsOnlinePaymentBinder()};
}

// --- Its life ---

bool CCardSaleUI::OnCreate() {
    // The card object is tied to the window before the base class creates the rest; OnDestroy lets
    // go of it before the base class does its part.
    m_cards->SetFormWin(GetHFormWin());
    m_cards->Advise();
    const bool isMade = CSalesTxnUI::OnCreate();
    if (!MayBeSent()) FormWinDisableObj(GetHFormWin(), StyleObjects::kToBeSent);
    FormWinAcceptBarcodes(GetHFormWin());
    ShowStrip();
    return isMade;
}

void CCardSaleUI::OnDestroy() {
    m_cards->Unadvise();
    CSalesTxnUI::OnDestroy();
}

bool CCardSaleUI::OnGetData() {
    if (!CSalesTxnUI::OnGetData()) return false;
    UpdateAttachmentButton();
    TellRibbon(GetStateForStrip());
    return true;
}

int32_t CCardSaleUI::OnUndo() {
    constexpr int32_t kVoidedAtProcessor = 1173, kRefused = -1;
    // The base class is not called in this case, so the unsaved void stays in the sale and the
    // caller gets -1.
    if (!m_cards->GetHasUnsavedVoid()) return CSalesTxnUI::OnUndo();
    KXWarnMsgO(0, KX_HERE, kVoidedAtProcessor);
    return kRefused;
}

// --- What it shows ---

void CCardSaleUI::UpdateDisplay(bool templateChanged) {
    CSalesTxnUI::UpdateDisplay(templateChanged);
    PopulatePriceLevelUIField();
    m_cards->InitFormElements();
    CheckAndSetReadOnlyTransactionWindow(GetHFormWin(), &Sale());
    HideUnusedColumns();
}

void CCardSaleUI::EnableDisableColumns(TevraTableTag* table, int64_t row) {
    CSalesTxnUI::EnableDisableColumns(table, row);
    const int16_t ofAmount[] = {GetItemColumnObjID(),   GetQuantityColumnObjID(),     GetPriceColumnObjID(),
                                GetAmountColumnObjID(), GetSalesTaxCodeColumnObjID(), -1};
    // Runs after the base class, so these columns end up disabled whatever it decided for the row.
    // The -1 ends the list.
    if (IsProcessedOnline()) TableDisableColumns(table, ofAmount, 1);
}

bool CCardSaleUI::OnGetLinkInfo(int16_t objId, LinkMsgTag*) {
    return objId == kReceiptLink;
}

void CCardSaleUI::OnSetMenuState(SetMenuStateTag* state) {
    CSalesTxnUI::OnSetMenuState(state);
    EnableMenuItems(state, {507, 753, 5207});
    // Comes last, so that Void is offered for a processed sale even if the base class left it
    // disabled.
    if (GoesThroughProcessor() && !Sale().IsVoid()) GlueEnableMenuItem(state->menu, kMenuVoid);
}

// --- Commands ---

// The card service has its say in these two.
bool CCardSaleUI::OnDoMenuCommand(int16_t command) {
    if (command != kMenuVoid && command != kMenuDelete) return CSalesTxnUI::OnDoMenuCommand(command);
    command == kMenuVoid ? OnVoid() : OnDelete();
    // The command counts as handled even when the void or delete was refused.
    return true;
}

bool CCardSaleUI::GoesThroughProcessor() {
    return IsProcessedOnline() || CCheckParentFormUI::IsProcessedECheck(&Sale());
}

void CCardSaleUI::OnVoid() {
    CSalesTransaction& sale = Sale();
    if (GoesThroughProcessor()) {
        // The card object carries out this void itself; the menu command below is for sales that
        // did not go through the processor.
        if (SUCCEEDED(sale.CanPerform(kActionChange, true))) m_cards->Void(GetWindow(), true);
    } else if (!CCheckParentFormUI::IsProcessedScannedCheck(&sale) ||
               CCheckParentFormUI::OKToVoidProcessedScannedCheck()) {
        TxnDoMenuCommand(kMenuVoid, GetHFormWin(), &sale, sale.GetAccount());
    }
}

void CCardSaleUI::OnDelete() {
    constexpr int32_t kIsLinked = 1658;
    CSalesTransaction& sale = Sale();
    // Only a sale processed online is checked here; others start with kOk. Each later step runs
    // only if the one before succeeded, so a linked sale gets its message and is not deleted.
    HRESULT result = IsProcessedOnline() ? sale.CanPerform(kActionDelete, false) : kOk;
    if (result == kErrLinked) KXWarnMsgO(0, KX_HERE, kIsLinked);
    if (SUCCEEDED(result)) result = COnlinePaymentParentFormUI::Delete(&sale);
    if (SUCCEEDED(result)) TxnDoMenuCommand(kMenuDelete, GetHFormWin(), &sale, sale.GetAccount());
}
