/*
 * Opens the window of a sales form from a template and sets up its line table. m_Show takes layout
 * and procedures from the template window and binds each object to the transaction; on creation
 * m_StyleInvoiceProc puts the table's columns in order. StyleNew chooses the class for a template
 * type, and TemplateTypeOfView finds the type from a transaction's view.
 */
#include "host/templatedesigns/formstyle.h"

#include "host/apphost/formslibrary.h"
#include "host/baseruntime/text.h"
#include "host/postingmodel/transaction.h"
#include "host/screenengine/formwindow.h"
#include "host/screenengine/linetable.h"
#include "host/templatedesigns/headerfields.h"
#include "host/templatedesigns/templatewindow.h"

namespace {

constexpr int16_t kLineTable = 641;

// From the left, as people read a line; the others follow.
void ArrangeColumns(TevraTableTag* table) {
    // The place in this list is the position, counted from 0: column 9 goes to 0, column 45 to 3
    // and column 26 to 9.
    constexpr int16_t kColumns[] = {9, 1, 2, 45, 51, 10, 33, 13, 14, 26};
    for (int16_t place = 0; int16_t column : kColumns) TableSetColumnPosition(table, column, place++);
}

}  // namespace

CFormStyle::CFormStyle(CCustomStyle* record, FeatureType) {
    // Without a record, m_record stays as it was default-constructed.
    if (record) m_record = *record;
}

// Without a buffer the literal itself is returned. The copy is limited by 41, not by the buffer's
// real size, so callers must bring that much room.
const char* CFormStyle::m_GetTitle(char* buffer) const {
    const char* title = "Invoice";
    if (!buffer) return title;
    constexpr size_t kLongest = 41;
    Util::CopyText(buffer, kLongest, title);
    return buffer;
}

FormWinTag* CFormStyle::m_Show(uint32_t recNum, CTransaction* transaction, TemplateWindow* form) {
    const HINSTANCE module = GetFormsLibrary().module;
    const int16_t layout = int16_t(form->GetRectResID(false));
    const TemplateWindow::Procedures procedures = form->GetProcedures();
    // The object's type decides first; only what is neither table nor HTML is looked up by its id
    // as a header field.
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
    if (event == kFormCreate) ArrangeColumns(FormWinGetObjRefHandle(window, kLineTable));
    return 0;
}

// Name fields count from 200 and item fields from 230, so index 2 gives 202 here, and index 30
// would already be the first item field.
int32_t CFormStyle::GetNameCustomFieldID(int32_t index) const {
    constexpr int32_t kFirst = 200;
    return kFirst + index;
}
int32_t CFormStyle::GetItemCustomFieldID(int32_t index) const {
    constexpr int32_t kFirst = 230;
    return kFirst + index;
}

// The style comes from new, so it is the caller's to delete.
CFormStyle* StyleNew(int32_t templateType, CCustomStyle* record, int32_t) {
    constexpr int32_t kInvoiceTemplate = 0;
    return templateType == kInvoiceTemplate ? new InvoiceStyle(record) : new CFormStyle(record);
}

// Turns ConvertCFTypeToTViewType around by trying the types from 0 upwards: the lowest one with
// this view wins, and -1 means that none has it.
int32_t TemplateTypeOfView(TViewType view) {
    for (int32_t type = 0; type < kTemplateTypes; ++type) {
        if (ConvertCFTypeToTViewType(type) == view) return type;
    }
    return -1;
}
