// What a template window does with what the user enters, with its keys, menus and tool tips.

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/hostservices/session.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/templatedesigns/applydesign.h"
#include "host/documents/templatedesigns/formstyle.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/linetable.h"
#include "src/edit/menucommands.h"
#include "src/framework/changereactions.h"
#include "src/framework/transactionmenu.h"
#include "src/history/namehistorysubform.h"
#include "src/styleforms/cstyleform.h"
#include "src/styleforms/styleobjects.h"

// --- What the user does ---

namespace {

// "Same as Bill To", typed for the address, brings that.
void MaybeTakeBillingAddress(CTransaction& transaction) {
    constexpr int16_t kWords = 1000, kSameAsBillTo = 175;
    if (HostText(kWords, kSameAsBillTo) != transaction.GetShipToLine(0)) return;
    for (int32_t line = 0; line < kAddressLines; ++line)
        transaction.SetShipToLine(line, transaction.GetAddressLine(line));
}

}  // namespace

void CStyleUI::OnDataChanged(int16_t objId) {
    const int16_t usual = UsualObject(objId);
    if (usual == StyleObjects::kName) {
        PrefillToBeEmailed();
        SetupMultiCurrencyFields();
        if (NameHistorySubform* history = GetNameHistorySubform()) history->SetTransactionChange();
    } else if (usual == StyleObjects::kShipTo) {
        MaybeTakeBillingAddress(*GetTransaction());
    } else if (usual == StyleObjects::kTemplate) {
        m_isTemplateChanged = true;
        UpdateDisplay(true);
    } else if (FormHasShipToComboBoxUI() && objId == GetShipToComboBoxId()) {
        UpdateShipToComboboxUI();
    }
    // A day, an account and a template alone are no new transaction yet.
    const bool onlyBegins =
        usual == StyleObjects::kDate || usual == StyleObjects::kAccount || usual == StyleObjects::kTemplate;
    if (GetTransaction()->GetEditState() != kEditNew || !onlyBegins)
        GetTransaction()->SetUserHasModified(true);
}

bool CStyleUI::OnBeforeKey(KeyEvenInfoTag* key, int16_t objId) {
    constexpr int16_t kFirstField = 1, kSecondField = 2;
    if (*key->key != kKeyToFooter) return CTransactionForm::OnBeforeKey(key, objId);
    if (!FormWinValidateCurObj(GetHFormWin())) return false;
    TevraTableTag* table = GetLineTable();
    if (!TableSelectFtrField(table, kFirstField)) TableSelectFtrField(table, kSecondField);
    return true;
}

int64_t CStyleUI::OnObjsRepositioned() {
    return GetFormStyle()->m_StyleInvoiceProc(GetHFormWin(), kFormRepositioned, nullptr, 0, 0, 0);
}

void CStyleUI::OnActivate(bool active, FormObjTag* object, int16_t objId, int64_t d1, int64_t d2) {
    CTransaction* pTrans = GetTransaction();
    if (KX_VERIFY(pTrans) && active) {
        if (pTrans->GetTViewType() == TVIEW_INVOICE)
            GetFormStyle()->m_StyleInvoiceProc(GetHFormWin(), kFormActivate, object, objId, d1, d2);
        if (pTrans->GetEditState() == kEditNew) MaybeOfferNewDesign();
    }
    Activated(active);
}

// Another template has become the usual one since this window was opened.
void CStyleUI::MaybeOfferNewDesign() {
    CCustomStyle style = GetCustomStyle();
    if (ApplyDesignToTemplatesCommand::OfferNewDesign(GetTransaction()->GetTViewType(), style))
        SetCustomStyle(style);
}

// --- Menus ---

namespace {

constexpr int32_t kMenuCopyLine = 3125, kMenuPasteLine = 3127;

bool IsContextMenu(const SetMenuStateTag& state) {
    return state.info && state.info->isContextMenu;
}

void OfferLines(CStyleUI& form, HMENU menu) {
    GlueDisableMenuItem(menu, kMenuCopyLine);
    GlueDisableMenuItem(menu, kMenuPasteLine);
    CTransaction* pTrans = form.GetTransaction();
    if (!KX_VERIFY(pTrans) || CTransactionForm::IsPurchaseTxn(pTrans->GetTViewType())) return;
    GlueEnableMenuItem(menu, kMenuCopyLine);
    if (form.GetTransTarget()) GlueEnableMenuItem(menu, kMenuPasteLine);
}

}  // namespace

void CStyleUI::OnMenuState(SetMenuStateTag* state) {
    CMainFrame* frame = UIGetMainFrame();
    CKXOpenWinDlg* open = frame->GetBarWithID(kOpenWindowsBar);
    if (!GetPerfCloseTabrix() && open && open->PerfIsTabrixHidden(GetWindow())) return;
    if (frame->m_superMaxMode == 0) OnSetMenuState(state);
    OnSetTransactionMenuState(state);
}

void CStyleUI::OnSetMenuState(SetMenuStateTag* state) {
    TxnEnableTransCommands(GetTransaction(), state);
    if (state->skip) return;
    if (IsContextMenu(*state)) {
        GlueEnableMenuItem(state->menu, kMenuFind);
        if (MultiUserMode()) GlueEnableMenuItem(state->menu, kMenuRefresh);
    }
    OfferLines(*this, state->menu);
}

void CStyleUI::OnSetTransactionMenuState(SetMenuStateTag* state) {
    if (IsContextMenu(*state)) OfferLines(*this, state->menu);
}

// --- Tool tips: a quantity in the other units of its item ---

namespace {

const CItemTarget* LineAt(const CStyleUI& form, int16_t row) {
    return row < 0 ? nullptr : form.GetTransaction()->GetItemTarget(row);
}

}  // namespace

bool CStyleUI::OnHasToolTip(FormObjTag* object, int16_t row) {
    constexpr int32_t kSeveralUnits = 2;
    const CItemTarget* target = LineAt(*this, row);
    return target && object && object->columnId == GetQuantityColumnObjID() &&
           target->GetItem().GetUnitSet().IsValid() && StockPrefs().GetUoMFeature() == kSeveralUnits;
}

bool CStyleUI::OnGetToolTipText(FormObjTag* object, Util::TString& text, int16_t row) {
    const CItemTarget* target = LineAt(*this, row);
    if (!target || !object || object->columnId != GetQuantityColumnObjID()) return false;
    const BalType quantity = BalAbs(target->GetQuantity());
    if (quantity.GetMbits() & kBalEmpty) return false;
    target->GetItem().GetUnitSet().GetToolTipText(quantity, text);
    return true;
}
