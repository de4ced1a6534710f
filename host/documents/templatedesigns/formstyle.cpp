/*
 * Holds a template for one kind of form: its stored record and the fields read from that record's
 * design. Styles are made by StyleNew, which picks the class for the kind, and are handed out by
 * FormStyleKeeper, which makes a new one when the transaction names another template or the
 * current one is outdated. A style also opens the window of its form and shows and arranges the
 * fields there. Changes to the fields that the company defines reach all styles through one shared
 * counter.
 */
#include "host/documents/templatedesigns/formstyle.h"

#include "host/books/hostservices/notifications.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/templatedesigns/headerfields.h"
#include "host/documents/templatedesigns/shownfields.h"
#include "host/documents/templatedesigns/templatewindow.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"

namespace {

// The manager's lookup isn't const, so the cast lets const methods use it. They must not change
// the field they get.
FormField* Find(const FormFieldManager& fields, int32_t field) {
    return const_cast<FormFieldManager&>(fields).GetFieldByID(field);
}

// Counts the changes of the fields that the company defines, or calls otherwise.
struct DefinedFields : CNotify<CNotifyDataCustFieldChanged>, CNotify<CNotifyDataPrefsChanged> {
    void Notify(const CNotifyDataCustFieldChanged*) override { ++state; }
    void Notify(const CNotifyDataPrefsChanged* data) override {
        // Adds 1 only when lot number tracking differs before and after; other changes of the
        // preferences leave the styles valid.
        state += NumberPrefs(*data->before).GetLotNumberTracking() !=
                 NumberPrefs(*data->after).GetLotNumberTracking();
    }
    // Only compared for equality with the value that a style noted when it was made.
    int32_t state = 0;
} g_definedFields;

}  // namespace

// A valid record decides the kind, and templateType counts only without one. The counter is noted
// here, and the design below, because IsOutdated compares with both.
CFormStyle::CFormStyle(CCustomStyle* record, FeatureType, int32_t templateType)
    : m_type(record && record->IsValid() ? record->GetStyleView() : templateType),
      m_fields(m_type),
      m_definedFields(g_definedFields.state) {
    if (record) m_record.SetRecNum(record->GetRecNum());  // afresh: the given one may be older than its list
    m_design = m_record.GetDesign();
    m_fields.Read(m_design);
}

// --- The record ---

bool CFormStyle::IsOutdated() const {
    // The record is fetched again by its number, so that a design saved elsewhere in the meantime
    // is noticed. The comparison of the counters comes first and spares that when it already
    // differs.
    return m_definedFields != g_definedFields.state ||
           m_design.Compare(CCustomStyle(m_record.GetRecNum()).GetDesign(), Util::kExactCase) != Util::kEqual;
}

bool CFormStyle::m_Read(const char* name, bool, bool) {
    CCustomStyle named;
    // A template of that name for another kind of form counts as not found.
    const bool isFound = named.StringToItem(name) && named.GetStyleView() == m_type;
    // Reset before the result is looked at: a failed read leaves the kind's initial fields, while
    // m_record still names the earlier template.
    m_fields = FormFieldManager(m_type);
    if (!isFound) return false;
    m_record = named;
    m_fields.Read(m_record.GetDesign());
    return true;
}

int32_t CFormStyle::m_LockStyle(LockReturnInfoType* info) {
    return m_record.AcquireWriteLock(info);
}

void CFormStyle::m_Write(const char* name) {
    // A new record has no kind yet. It has to get one before it is saved, or m_Read wouldn't
    // accept it later.
    if (m_record.IsNotValid()) m_record.SetStyleView(m_type);
    m_record.SetName(name);
    m_record.SetDesign(m_fields.Write().c_str());
    m_record.Save();
}

// Without a buffer the caller gets the field's own text, which shouldn't be kept beyond the next
// m_Read. A buffer needs room for 41 characters.
const char* CFormStyle::m_GetTitle(char* buffer) const {
    const char* title = Find(m_fields, STYLE_TITLE)->GetTitle();
    if (!buffer) return title;
    constexpr size_t kLongest = 41;
    Util::CopyText(buffer, kLongest, title);
    return buffer;
}

FormWinTag* CFormStyle::m_Show(uint32_t recNum, CTransaction* transaction, TemplateWindow* form) {
    const HINSTANCE module = GetFormsLibrary().module;
    const int16_t layout = int16_t(form->GetRectResID(false));
    const TemplateWindow::Procedures procedures = form->GetProcedures();
    // Called for the objects of the layout: the table gets the procedures for lines and footer,
    // HTML the one for links, and the rest is bound to the transaction by its id.
    auto bind = [&](const FormObjTag& object) {
        if (object.type == ObjectType::kTable)
            return FieldEntry::Table(0, procedures.lines, procedures.footer);
        if (object.type == ObjectType::kHtml) return FieldEntry::Html(procedures.links);
        return BindHeaderField(object.id, *transaction, *form);
    };
    return FormWinCreateWithTxnView(module, layout, procedures.window, nullptr, recNum,
                                    transaction->GetTViewType(), nullptr, form->GetRefCon(),
                                    FieldsOfLayout(module, layout, bind));
}

int64_t CFormStyle::m_StyleInvoiceProc(FormWinTag* window, FormEventType event, FormObjTag*, int16_t, int64_t,
                                       int64_t) {
    // Fields are shown or hidden first, then room is made for the columns, once per window.
    // Arranging comes last and at every event, as it builds on both.
    if (event == kFormCreate || event == kFormRepositioned) ShowFields(window, m_fields);
    if (event == kFormCreate) MakeRoomForColumns(window);
    ArrangeFields(window, m_fields);
    return 0;
}

// --- Fields ---

int32_t CFormStyle::GetNameCustomFieldID(int32_t index) const {
    return STYLE_NAMECUSTOM + index;
}
int32_t CFormStyle::GetItemCustomFieldID(int32_t index) const {
    return STYLE_ITEMCUSTOM + index;
}
bool CFormStyle::GetPastDueStampTemplateSetting() const {
    const FormField* stamp = Find(m_fields, STYLE_PASTDUESTAMP);
    // A kind of form that has no such field counts as one with the stamp turned off.
    return stamp && stamp->IsOnPrint();
}

template <int32_t type>
static CFormStyle* MakeStyle(CCustomStyle* record) {
    // Gives each class a plain function of the same signature, which the table in StyleNew can
    // point to.
    return new FormStyleOf<type>(record);
}

// Forms ask whether it is the class of their own kind.
CFormStyle* StyleNew(int32_t templateType, CCustomStyle* record, int32_t) {
    // The index is the template type, so the order matters. If kTemplateTypes grows, the table has
    // to grow with it: entries left out would be null and still be called.
    constexpr CFormStyle* (*kMakers[kTemplateTypes])(CCustomStyle*) = {
        &MakeStyle<0>, &MakeStyle<1>, &MakeStyle<2>, &MakeStyle<3>, &MakeStyle<4>,
        &MakeStyle<5>, &MakeStyle<6>, &MakeStyle<7>, &MakeStyle<8>, &MakeStyle<9>};
    const bool isKnown = templateType >= 0 && templateType < kTemplateTypes;
    // Other types, such as the -1 from TemplateTypeOfView, get the plain class.
    return isKnown ? kMakers[templateType](record) : new CFormStyle(record, kFeatureOrdinary, templateType);
}

// Searches the conversion the other way round; the first type that leads to the view wins, and -1
// means none does.
int32_t TemplateTypeOfView(TViewType view) {
    for (int32_t type = 0; type < kTemplateTypes; ++type) {
        if (ConvertCFTypeToTViewType(type) == view) return type;
    }
    return -1;
}

// Only the newest style is compared, so going from template A to B and back to A makes three.
CFormStyle* FormStyleKeeper::For(const CTransaction& transaction) const {
    if (m_styles.empty() || !(m_styles.back()->m_GetCustomStyle() == transaction.GetCustomStyle()) ||
        m_styles.back()->IsOutdated()) {
        CCustomStyle record = transaction.GetCustomStyle();
        // Added and not put in place of the old one: styles handed out earlier stay valid as long
        // as they remain in the list.
        m_styles.emplace_back(StyleNew(TemplateTypeOfView(transaction.GetTViewType()), &record, 1));
    }
    return m_styles.back().get();
}
