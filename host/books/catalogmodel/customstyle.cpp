/*
 * Keeps the list of form templates and picks the one that a window uses. Each template has a type,
 * which a table turns into a view. The chosen default of a view is kept in the settings as a
 * record number; if that record can't be used, the first template of the matching type that isn't
 * hidden steps in. Editing is left to a function that is registered at run time.
 */
#include "host/books/catalogmodel/customstyle.h"

#include <cstdlib>

#include "host/books/catalogmodel/lists.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/books/storekernel/settings.h"

// Declared ahead because the list's definition takes its address.
static void EditTemplate(CAbstractEdListElement& element);

namespace {

struct CustomStyleFields : EdListFields {
    Number type{this, "type"};
    Text design{this, "design"};
};
const CustomStyleFields kFields;

EdListTag g_list({
    .number = kTemplateList,
    .table = "template",
    .title = "Templates",
    .single = "template",
    .fields = kFields,
    .make = &MakeEdListElement<CCustomStyle>,
    .type = &kFields.type,
    .types = kTemplateTypes,
    .addEntry = "< Manage Templates >",
    .use = &EditTemplate,
});

// Indexed by the template type, so the order must follow the type numbers. Each view is named
// once, which lets the fallback search settle on a single type.
constexpr TViewType kViewOfTemplate[kTemplateTypes] = {
    TVIEW_INVOICE,  TVIEW_CREDMEMO,   TVIEW_CASHSALE,      TVIEW_PURCHORD, TVIEW_STMTCHG,
    TVIEW_ESTIMATE, TVIEW_SALESORDER, TVIEW_BUILDASSEMBLY, TVIEW_APPPAY,   TVIEW_BILLCHECK,
};

}  // namespace

EdListTag* GetTemplateListPtr() {
    return &g_list;
}

CCustomStyle::CCustomStyle(int32_t recNum, FeatureType) : CAbstractEdListElement(&g_list, recNum) {}

int32_t CCustomStyle::GetStyleView() const {
    return Get(kFields.type);
}
HRESULT CCustomStyle::SetStyleView(int32_t templateType) {
    return Set(kFields.type, templateType);
}

const char* CCustomStyle::GetDesign() const {
    return Get(kFields.design);
}
HRESULT CCustomStyle::SetDesign(const char* design) {
    return Set(kFields.design, design);
}

TViewType ConvertCFTypeToTViewType(int32_t templateType) {
    // A type outside the table gives TVIEW_ANY instead of reading past its end.
    return templateType >= 0 && templateType < kTemplateTypes ? kViewOfTemplate[templateType] : TVIEW_ANY;
}

namespace {

constexpr char kDefaults[] = "default templates";

std::string DefaultOf(TViewType view, int32_t kind) {
    // View and kind together form the key, so each kind of a view has a default of its own; view 3
    // and kind 0 give "3 0".
    return std::to_string(view) + " " + std::to_string(kind);
}

}  // namespace

void ELStyleSetDefaultForView(TViewType view, const CCustomStyle& style, int32_t kind) {
    StoreSetting(kDefaults, DefaultOf(view, kind).c_str(), std::to_string(style.GetRecNum()).c_str());
}

bool GetStyleDefault(CCustomStyle& out, TViewType view, StyleDefault kind) {
    Util::TString chosen;
    ReadSetting(kDefaults, DefaultOf(view, kind).c_str(), chosen);
    // Text that isn't a number becomes record 0, which counts as no choice.
    out.SetRecNum(std::atoi(chosen.c_str()));
    const bool isThere = out.IsValid() && !out.GetDeleted() && !out.GetIsHidden();
    // A template that was deleted or hidden after it was chosen must not reach the caller, so the
    // record is emptied.
    if (!isThere) out.SetRecNum(0);
    return isThere;
}

void ELStyleGetDefaultForView(CCustomStyle* out, TViewType view, int32_t) {
    if (GetStyleDefault(*out, view, kStyleOrdinary)) return;
    for (int32_t type = 0; type < kTemplateTypes; ++type) {
        if (kViewOfTemplate[type] != view) continue;
        // The iterator is given the type counted from 1, while the table counts from 0.
        EdListViewIter(&g_list, int16_t(type + 1), kLeaveHiddenOut).First(*out);
    }
}

CCustomStyle TemplateOrDefault(int32_t recNum, TViewType view) {
    CCustomStyle style(recNum);
    // A hidden template is kept here, unlike in GetStyleDefault: a form that already uses it goes
    // on doing so. A template of another view is replaced by the default.
    if (style.IsNotValid() || style.GetDeleted() || ConvertCFTypeToTViewType(style.GetStyleView()) != view)
        ELStyleGetDefaultForView(&style, view, 0);
    return style;
}

// --- The window of the templates ---

static void (*g_editor)(CCustomStyle& style) = nullptr;

void SetTemplateEditor(void (*editor)(CCustomStyle& style)) {
    g_editor = editor;
}
static void EditTemplate(CAbstractEdListElement& element) {
    CCustomStyle style(element.GetRecNum());
    // Without a registered editor, choosing a template does nothing.
    if (g_editor) g_editor(style);
}
