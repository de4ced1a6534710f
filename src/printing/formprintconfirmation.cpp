/*
 * Shows the forms that went to the printer in a list and returns the record numbers of those the
 * user ticks. The caller fills the list through AddFormA, then calls DisplayDialog, which opens
 * the window and reads the result when it closes. The ticks live in m_formList: the Select button,
 * a click on a row and, for checks, the Enter keys change them there, and the button's title
 * follows. The kind of transaction decides the layout, the columns and the help links.
 */
#include "src/printing/formprintconfirmation.h"

#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/keycodes.h"
#include "src/framework/module.h"
#include "src/printing/papertexts.h"

namespace {

constexpr int16_t kLayoutOfChecks = 4530, kLayoutOfForms = 4540, kColumnsOfChecks = 4519,
                  kColumnsOfForms = 4522, kColumnsOfBuilds = 30570;
constexpr int16_t kSelect = 4509, kList = 4518, kUpperLink = 4520, kLowerLink = 4521;

// Those of checks stand in their layout.
struct HelpTopics {
    TViewType view;
    const char *onReverseOrder, *onFaults;
};
// ShowHelpLinks searches this by view; a view without a row here, such as that of checks, leaves
// the window's links as the layout has them.
constexpr HelpTopics kHelp[] = {
    {TVIEW_INVOICE, "HAP_PRINT_INVOICES_REVERSE_ORDER", "HAP_PRINT_INVOICES_FORM_LINK"},
    {TVIEW_PURCHORD, "HAP_PRINT_TS_REVERSE_ORDER_POS", "HAP_PRINT_PURCHASEORDERS_TROUBLESHOOT"},
    {TVIEW_SALESORDER, "HAP_PRINT_TS_REVERSE_ORDER_SALESORDERS", "HAP_PRINT_SALESORDERS_TROUBLESHOOT"},
    {TVIEW_CREDMEMO, "HAP_PRINT_CREDITMEMOS_TS_REVERSE_ORDER", "HAP_PRINT_CREDITMEMOS_TROUBLESHOOT"},
    {TVIEW_CASHSALE, "HAP_PRINT_SALESRECEIPTS_TS_REVERSE_ORDER", "HAP_PRINT_SALESRECEIPTS_TROUBLESHOOT"},
    {TVIEW_BUILDASSEMBLY, "HAP_PRINTASSEMBLIESREVERSEORDER", "HAP_PRINTASSEMBLIESTROUBLESHOOTING"},
};

Util::TString HelpLink(const char* topic, PrintText label) {
    Util::TString link;
    link.FormatParams("<a href=\"kxks2://kxw:kxhelp?action=show&hapid=%1&scope=topic&mode=default\">%2</a>",
                      topic, TextOf(label));
    return link;
}

}  // namespace

void FormPrintConfirmation::AddFormA(uint32_t master, const char* number, const char* name,
                                     const char* amount) {
    m_formList.push_back({master, {number, name, amount}});
    // The row count must follow the vector, because a row number is used as an index into
    // m_formList.
    SetRowCount(int32_t(m_formList.size()));
}

int16_t FormPrintConfirmation::GetFormID() const {
    return IsOfChecks() ? kLayoutOfChecks : kLayoutOfForms;
}

int16_t FormPrintConfirmation::GetListColumnsID() const {
    if (IsOfChecks()) return kColumnsOfChecks;
    return m_view == TVIEW_BUILDASSEMBLY ? kColumnsOfBuilds : kColumnsOfForms;
}

std::vector<uint32_t> FormPrintConfirmation::DisplayDialog() {
    std::vector<uint32_t> spoiled;
    if (m_formList.empty()) return spoiled;
    // Starts as Cancel, so that nothing counts as spoiled unless the window reports OK.
    int16_t button = kObjCancel;
    int32_t row = kNoListRow;
    // Ties the list to the local row; the other objects of the layout are entered as Html with no
    // text yet, and OnCreate sets the two links afterwards.
    auto bind = [&row](const FormObjTag& object) {
        return object.id == kList ? FieldEntry(kFieldList, &row) : FieldEntry::Html(nullptr);
    };
    FormWinCreate(GetTabrixInstance(), GetFormID(), &Proc, nullptr, nullptr, static_cast<CFormIF*>(this), 1,
                  &button, FieldsOfLayout(GetTabrixInstance(), GetFormID(), bind));
    // The ticks outlive the window because they stand in m_formList. The result keeps the order in
    // which the forms were added.
    for (const FormPrintInfoType& form : m_formList) {
        if (button == kObjOk && form.isSelected) spoiled.push_back(form.master);
    }
    return spoiled;
}

bool FormPrintConfirmation::OnCreate(FormWinTag* window) {
    SetFormObj(FormWinGetObjHandle(window, kList), GetTabrixInstance(), GetListColumnsID());
    Util::TString title;
    title.FormatParams(TextOf(kTextConfirmation), HostText(kTextsViewNames, m_view));
    FormWinSetTitle(window, title);
    ShowHelpLinks();
    return true;
}

void FormPrintConfirmation::ShowHelpLinks() {
    const HelpTopics* help = std::ranges::find(kHelp, m_view, &HelpTopics::view);
    if (help == std::end(kHelp)) return;
    FormWinSetObjTitle(m_hFormWin, kUpperLink, HelpLink(help->onReverseOrder, kTextOnReverseOrder));
    FormWinSetObjTitle(m_hFormWin, kLowerLink, HelpLink(help->onFaults, kTextOnFaults));
}

bool FormPrintConfirmation::IsAnySelected() const {
    return std::ranges::any_of(m_formList, &FormPrintInfoType::isSelected);
}

void FormPrintConfirmation::NameSelectButton() {
    // The title tells what the next press will do: with one of five rows ticked it reads Select
    // None.
    FormWinSetObjTitle(m_hFormWin, kSelect, IsAnySelected() ? "Select None" : "Select All");
}

void FormPrintConfirmation::SetAllFormsAndChangeButton() {
    // Decided before the loop changes anything. With one of three rows ticked the press clears
    // that one; the next press finds none and ticks all three.
    const bool selects = !IsAnySelected();
    for (FormPrintInfoType& form : m_formList) form.isSelected = selects;
    NameSelectButton();
    Invalidate();
}

FormClickReturnType FormPrintConfirmation::OnObjClick(int16_t id, int64_t, int64_t, int16_t*) {
    if (id != kSelect) return kClickDefault;
    SetAllFormsAndChangeButton();
    return kClickHandled;
}

int64_t FormPrintConfirmation::OnEvent(FormWinTag*, FormEventType event, FormObjTag*, int16_t id, int64_t d1,
                                       int64_t d2) {
    // Must come before FormMsgHandler: TickByKey rewrites the key in place, and the list then
    // handles the arrow instead of Enter.
    if (id == kList && event == kFormKey && IsOfChecks())
        TickByKey(*reinterpret_cast<KeyEvenInfoTag*>(d1)->key);
    return id == kList ? FormMsgHandler(event, d1, d2) : 0;
}

// Enter ticks the chosen row and goes down.
void FormPrintConfirmation::TickByKey(int16_t& key) {
    // Click stands last because it changes the tick; other keys must not reach it. With no valid
    // row it returns false and the key stays as it was.
    if ((key != kKeyEnter && key != kKeyEnterUp) || !Click(GetSelRow())) return;
    key = key == kKeyEnter ? kKeyDown : kKeyUp;
    Invalidate();
}

Util::TString FormPrintConfirmation::GetColText(int32_t row, int32_t column) const {
    // Column 0 has no text. Column 1 shows texts[0], the number, and column 3 shows texts[2], the
    // amount.
    return column > 0 ? m_formList[size_t(row)].texts[column - 1] : Util::TString();
}

bool FormPrintConfirmation::Click(int32_t row) {
    if (row < 0 || row >= GetRowCount()) return false;
    m_formList[size_t(row)].isSelected ^= true;
    NameSelectButton();
    return true;
}
