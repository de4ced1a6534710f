// What a template window shows by its template.

#include <algorithm>
#include <memory>

#include "host/books/catalogmodel/customfields.h"
#include "host/books/commonkit/drawing.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/shownunits.h"
#include "host/documents/postingmodel/unitcombobox.h"
#include "host/documents/templatedesigns/customization.h"
#include "host/documents/templatedesigns/formnumbers.h"
#include "host/documents/templatedesigns/formstyle.h"
#include "host/screen/listwindows/listwindow.h"
#include "host/screen/listwindows/shiptocombobox.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/ledgerviews.h"
#include "src/framework/stamps.h"
#include "src/history/namehistorysubform.h"
#include "src/sales/invoice.h"
#include "src/styleforms/cstyleform.h"
#include "src/styleforms/styleobjects.h"

bool IsStyleFormNum(int16_t layout) {
    // A layout missing from this list isn't taken for a template form, so a new one has to be
    // entered here.
    constexpr int16_t kLayouts[] = {401, 600, 700, 800, 2600, 30000, 30500, 30587};
    return std::ranges::find(kLayouts, layout) != std::end(kLayouts);
}

TEditTag* StyleGetTEdit(FormWinTag* window) {
    // The cast is unchecked: the window must belong to a CTransactionForm or have no reference at
    // all, which gives null.
    auto* form = static_cast<CTransactionForm*>(FormWinGetRefCon(window));
    if (!form) return nullptr;
    CTransaction* pTrans = form->GetTransaction();
    return KX_VERIFY(pTrans) ? pTrans->GetTEditHandle() : nullptr;
}

// --- Its own numbers for what all template forms have ---

int16_t CStyleUI::OwnObject(int16_t usual) {
    // The layout is asked for on each call and not kept, so the numbers follow when the form gets
    // another layout. The same goes for the four functions below.
    return FormNumbers::OfLayout(GetRectResID(false)).Own(usual);
}
int16_t CStyleUI::OwnColumn(int16_t usual) {
    return FormNumbers::OfLayout(GetRectResID(false)).Columns().Own(usual);
}
int16_t CStyleUI::OwnFooterField(int16_t usual) {
    return FormNumbers::OfLayout(GetRectResID(false)).Footer().Own(usual);
}
int16_t CStyleUI::UsualObject(int16_t own) {
    return FormNumbers::OfLayout(GetRectResID(false)).Usual(own);
}
int16_t CStyleUI::UsualFooterField(int16_t own) {
    return FormNumbers::OfLayout(GetRectResID(false)).Footer().Usual(own);
}

// --- Following the template ---

void CStyleUI::TemplateChanged() {
    // FollowTemplate compares with this value, so it has to be set here or the next UpdateDisplay
    // would rebuild the window again.
    m_shownTemplate = GetCustomStyle();
    FormWinRepositionObjs(GetHFormWin(), int16_t(GetRectResID(false)), 1, 1, GetRibbonWPFContainerID());
    TableReinit(GetLineTable(), 2);
    SetTitleString();
    if (auto* invoice = dynamic_cast<CInvoiceUI*>(this)) invoice->SetTemplateChanged(true);
    SetClassFields();
    // The objects have just been put back to the places of the layout, so a minimised ribbon needs
    // its resize once more.
    if (GetRibbonWPFContainerID() > 0 && GetIsRibbonMinimizedState()) FormResizeOnRibbonMinimize(true, false);
}

void CStyleUI::FollowTemplate(bool hasChanged) {
    // The flag is needed when the same template has been edited: the comparison finds no
    // difference then, though the window must be rebuilt.
    if (hasChanged || !(GetCustomStyle() == m_shownTemplate)) TemplateChanged();
}

// The template knows only what the company uses now.
static void ShowUnitsOfLines(TevraTableTag* table, int16_t column, const CTransaction& transaction) {
    // With the feature on, the template decides about the column and nothing is done here. With it
    // off, a transaction that still shows units gets the column and another one loses it.
    if (!table || column == kNoColumn || StockPrefs().GetUoMFeature()) return;
    ShowsUnits(transaction) ? TableShowColumn(table, column, 1) : TableHideColumn(table, column, 1);
}

void CStyleUI::UpdateDisplay(bool templateChanged) {
    if (m_unitCombo) m_unitCombo->ClearTarget();
    if (m_unitQtyCombo) m_unitQtyCombo->ClearTarget();
    // Comes before the steps below, because it can reinitialise the table and reposition the
    // objects that they then adjust.
    FollowTemplate(templateChanged);
    ShowUnitsOfLines(GetLineTable(), GetUnitColumnObjID(), *GetTransaction());
    SetupTaxFields(false);
    CTransactionForm::UpdateDisplay();
    ShowShipToChoices();
    RefreshNameFields();
}

void CStyleUI::ShowShipToChoices() {
    ShowShipToComboBoxUI();
    const CName* name = GetShipToName();
    // The list of sites is offered just when there is no valid name to ship to;
    // OfferShipToAddresses keeps the same rule.
    !name || name->IsNotValid() ? ShowSiteListDropDownUI() : HideSiteListDropDownUI();
}

// Those that the company defined for its names.
void CStyleUI::RefreshNameFields() {
    CFormStyle* style = GetFormStyle();
    for (int32_t i = 0; i < kCustomNameFields; ++i) {
        const FormField* field = style->GetFieldManager()->GetFieldByID(style->GetNameCustomFieldID(i));
        // The manager may have no field for this number, and a field that the template has
        // switched off isn't refreshed.
        if (field && field->IsOn()) FormWinRefreshObj(GetHFormWin(), field->GetValueFieldID());
    }
}

void CStyleUI::UpdateStylePreference() {
    // The template becomes the default of the view only if it was changed in this form.
    // OnTransChanged calls this once the form's own transaction is stored.
    if (m_isTemplateChanged)
        ELStyleSetDefaultForView(GetTransaction()->GetTViewType(), GetCustomStyle(), kStyleOrdinary);
}

void CStyleUI::AddObjectFormats() {
    constexpr int32_t kPlainNumber = 0x1;
    for (int16_t object : {GetTitleObjID(), StyleObjects::kCurrency, StyleObjects::kHomeCurrency})
        FormWinAddObjFormat(GetHFormWin(), object, kFormatZeroBlank);
    FormWinAddObjFormat(GetHFormWin(), OwnObject(StyleObjects::kNumber), kPlainNumber);
}

void CStyleUI::SetTitleString() {
    FormWinSetObjTitle(GetHFormWin(), GetTitleObjID(), GetFormStyle()->m_GetTitle());
}

// --- The title's font, one for all windows ---

static std::unique_ptr<HostFont> g_titleFont;
// Counts the windows that hold the font: CreateResources adds one, DestroyResources takes one
// away, and the font goes when the count falls below 1. From 2 to 1 it stays, from 1 to 0 it is
// released.
static int32_t g_titleFontUsers = 0;

void CStyleUI::CreateResources() {
    constexpr LOGFONTA kTitle{-28, 0, 0, "Arial"};
    if (g_titleFontUsers < 1) {
        // A window that got no font isn't counted, but its DestroyResources still lowers the
        // count, say from 0 to -1. Starting again from 0 keeps the next count right.
        g_titleFontUsers = 0;
        g_titleFont.reset(GDrawCreateFont(&kTitle));
    }
    if (!g_titleFont) return;
    ++g_titleFontUsers;
    if (FormObjTag* title = GetFormObjHandle(GetTitleObjID()))
        title->procedure(title, kObjMsgSetFont, reinterpret_cast<int64_t>(g_titleFont.get()), 0);
}
void CStyleUI::DestroyResources() {
    if (--g_titleFontUsers < 1) g_titleFont.reset();
}

// --- The stamp with the date of payment ---

HFONT CStyleUI::GetPaidDateFont() {
    // Made on the first request and then kept until DestroyPaidDateFont.
    if (!m_paidDateFont) m_paidDateFont = TxnUtilGetPaidDateFont(false);
    return m_paidDateFont;
}
void CStyleUI::DestroyPaidDateFont() {
    // The member is emptied in the same step, so a second call does nothing and a later
    // GetPaidDateFont makes the font anew.
    if (std::exchange(m_paidDateFont, nullptr)) TxnUtilDestroyPaidDateFont();
}
// The second one gets the first one's picture, and the date beside it.
bool CStyleUI::WriteDateInPAIDBitmap(FormObjTag* stamp, FormObjTag* second, HFONT font, Util::TString& date) {
    const bool isWritten =
        TxnUtilWriteDateInPAIDBitmap(FormObjGetPicture(stamp), FormObjGetPicture(second), font, date, false);
    if (isWritten) FormWinInvalObj(GetHFormWin(), second->id, 1, 0);
    return isWritten;
}

// --- Another name ---

void CStyleUI::NameChanged() {
    // An address list that the form doesn't have is left alone; the history is told of the new
    // name in either case.
    if (FormHasShipToComboBoxUI()) OfferShipToAddresses(GetShipToName());
    if (NameHistorySubform* history = GetNameHistorySubform()) history->SetTransactionChange();
}

void CStyleUI::OfferShipToAddresses(const CName* name) {
    // Three cases: without a valid name the sites are offered, for a customer the addresses, and
    // for another type of name neither.
    if (!name || name->IsNotValid()) {
        DisableShipToComboBoxUI();
        ShowSiteListDropDownUI();
        return;
    }
    HideSiteListDropDownUI();
    if (name->GetType() != KxEnumerations::kNameCustomer) {
        DisableShipToComboBoxUI();
        return;
    }
    EnableShipToComboBoxUI();
    CNameShipToComboBox* combo = GetShipToComboBox();
    if (!combo) {
        KX_LOG(5, 5)("CStyleUI::NameChanged - GetShipToComboBox returns NULL.");
        return;
    }
    combo->Init(*name);
    // A customer without a default address gets an empty text, so that the address of the name
    // before doesn't stay in the box.
    const std::optional<Address> usual = name->GetShipToAddress(name->GetDefaultShipToAddress());
    SetComboBoxString(usual ? usual->name : Util::TString());
}

// --- Other windows ---

// Only what is posted stands in a register.
void CStyleUI::OnGotoTransfer() {
    constexpr int32_t kNoLine = 356, kNotPosted = 1080, kNotStored = 1082;
    const int64_t row = TableGetLastActiveRow(GetLineTable());
    // A blank row has no line behind it, and is answered like a table without an active row.
    CItemTarget* line = row < 0 ? nullptr : GetTransaction()->GetItemTarget(int32_t(row));
    if (!line) {
        KXWarnMsgO(0, KX_HERE, kNoLine);
    } else if (GetTransaction()->GetPending()) {
        KXWarnMsgO(0, KX_HERE, kNotPosted);
    } else if (line->GetRecNum() == 0) {
        // Record number 0 marks a line that isn't stored yet, so there is no target from which
        // TargType could be built.
        KXWarnMsgO(0, KX_HERE, kNotStored);
    } else {
        const TargType stored(line->GetRecNum(), kFeatureOrdinary, 0, GetTransaction()->GetTViewType());
        LedgerViewsGoToRegister(line->GetAccnt(), stored, 1, 1, 0, 0);
    }
}

void CStyleUI::OnCustomize() {
    if (!FormWinIsEditable(GetHFormWin())) return;
    const CCustomStyle style = GetCustomStyle();
    if (FormsCustomizationProcess("BasicCustomization", style, GetHFormWin()).Failed()) return;
    // Set again although it is the same template as before, and its field is redrawn. A failed
    // customisation returns earlier and changes nothing.
    SetCustomStyle(style);
    FormWinRefreshObj(GetHFormWin(), GetStyleID());
}

bool CStyleUI::OnSelListElementChosen(FormWinTag*, FormObjTag*, int16_t objId, EdListResCritTag*,
                                      int32_t chosen) {
    constexpr int32_t kManageTemplates = 0;  // stands before the templates
    // False leaves the choice to the caller, which is what happens to an ordinary template; true
    // says that it has been dealt with here.
    if (objId != GetStyleID() || chosen != kManageTemplates) return false;
    ELLaunchTemplatesPage(1);
    return true;
}
