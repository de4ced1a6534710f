/*
 * Lets a user choose which fields of a template appear and what they are called. The overload with
 * a window finds the template to edit, or lets another be chosen; the one with a style runs
 * EditFields, which takes a lock, reads the record afresh and opens a TemplateEditor. Changes go
 * into the style in memory at once, and Run writes them when the window has closed and they are to
 * be kept.
 */
#include "host/documents/templatedesigns/customization.h"

#include <algorithm>
#include <vector>

#include "host/books/catalogmodel/customstyle.h"
#include "host/books/commonkit/locks.h"
#include "host/books/recordelements/edlist.h"
#include "host/documents/templatedesigns/applydesign.h"
#include "host/documents/templatedesigns/formnumbers.h"
#include "host/documents/templatedesigns/formstyle.h"
#include "host/documents/templatedesigns/templatechoice.h"
#include "host/ground/base/editrecord.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/screenengine/boundvalue.h"
#include "host/screen/screenengine/escapequestion.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/multiusermessages.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"

namespace {

constexpr int16_t kLayout = 5213, kTable = 2;

// One window, while it is open. The fields change with every cell; the template is stored at the end.
class TemplateEditor : SmallWindow<TemplateEditor> {
    friend class SmallWindow<TemplateEditor>;

  public:
    explicit TemplateEditor(const CCustomStyle& record) : m_record(record), m_style(&m_record) {
        // Made from the type alone, this gives the usual titles for the first column, whatever the
        // template calls its fields.
        const FormFieldManager usual(m_style.GetStyleView());
        FormFieldManager& fields = *m_style.GetFieldManager();
        AddRows(fields.fields, usual.fields);
        AddRows(fields.columns, usual.columns);
    }

    bool Run() {
        Util::TString title;
        title.Format("Fields of %s", m_record.GetName());
        m_title = title;
        // Stays at cancel if the window closes without setting a button.
        int16_t button = kObjCancel;
        FormWinCreate(GetKXWinInstance(), kLayout, &Procedure, nullptr, nullptr, this, 1, &button,
                      {{kTable, FieldEntry::Table(0, &RowsProcedure)}});
        // The escape question may have set m_isKept already, and a button other than OK must not
        // undo that.
        m_isKept |= button == kObjOk;
        if (m_isKept) {
            m_style.m_Write(m_record.GetName());
            // Announced after the write, so that whoever reads the template on this news gets the
            // new one.
            ApplyDesignToTemplatesCommand::DesignChanged(ConvertCFTypeToTViewType(m_style.GetStyleView()));
        }
        return m_isKept;
    }

  private:
    struct Row {
        // Points into the vectors of the field manager, which must not grow or shrink while the
        // window is open.
        FormField* field = nullptr;
        uint8_t isOnScreen = 0, isOnPrint = 0;
        Util::TString usual, title;
    };

    void AddRows(std::vector<FormField>& fields, const std::vector<FormField>& usual) {
        for (FormField& field : fields) {
            // Matched by id. A field that the usual set lacks, or has without a title, gets no row
            // and can't be changed here.
            auto before = std::ranges::find(usual, field.GetID(), &FormField::GetID);
            const char* name = before == usual.end() ? "" : before->GetTitle();
            if (*name) m_rows.push_back({&field, 0, 0, name, ""});
        }
    }

    int64_t Answer(FormWinTag* window, FormEventType event, int16_t) {
        constexpr int16_t kOnScreen = 2;
        // The second callback only sets the flag; the writing is left to Run, after the window has
        // closed.
        const auto answer = m_escape.Answer(
            window, event, [this] { return m_hasChanged; }, [this] { return m_isKept = true; });
        if (answer) return *answer;
        if (event != kFormCreate) return 0;
        FormWinSetTitle(window, m_title);
        const bool isPaperOnly =
            PreferredTemplate(ConvertCFTypeToTViewType(m_style.GetStyleView())).IsValid();
        // The hidden column keeps its value: RowAt still reads it and Store puts the same one
        // back.
        if (isPaperOnly) TableHideColumn(FormWinGetObjRefHandle(window, kTable), kOnScreen, 0);
        return 0;
    }

    // kOnScreen in Answer relies on this order, in which isOnScreen comes second.
    static std::vector<TableField> Columns() {
        return {{kFieldTextShown, &CellAt<&Row::usual>},
                {kFieldCheckColumn, &CellAt<&Row::isOnScreen>},
                {kFieldCheckColumn, &CellAt<&Row::isOnPrint>},
                {kFieldString, &CellAt<&Row::title>}};
    }
    size_t RowCount() const { return m_rows.size(); }
    // m_rows holds just the pointer and the usual title. The rest is read from the field each
    // time, so a redraw shows what Store has set.
    Row RowAt(size_t index) const {
        Row row = m_rows[index];
        row.isOnScreen = row.field->IsOnScreen();
        row.isOnPrint = row.field->IsOnPrint();
        row.title = row.field->GetTitle();
        return row;
    }
    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t, int64_t) {
        if (message == kTableCheckClicked || message == kTableCellChanged) {
            Store(*static_cast<const Row*>(table->rowBuffer));
            m_hasChanged = true;
        }
        return 0;  // also to a row that is typed below the last one, which refuses it
    }
    static void Store(const Row& row) {
        // A row typed below the last one has no field to store into.
        if (!row.field) return;
        row.field->SetScreenOn(row.isOnScreen != 0);
        row.field->SetPrintOn(row.isOnPrint != 0);
        row.field->SetTitle(row.title);
    }

    // Has to be declared before m_style, which is constructed with its address.
    CCustomStyle m_record;
    CFormStyle m_style;
    Util::TString m_title;
    std::vector<Row> m_rows;
    bool m_hasChanged = false, m_isKept = false;
    EscapeQuestion m_escape;
};

// One user at a time edits the fields of a template, and begins with what the one before him has stored.
bool EditFields(const CCustomStyle& style) {
    constexpr int16_t kDesigning = 48;
    CFeatureLock lock;  // not the record's own: whoever saves a form with this template would wait for it
    LockReturnInfoType info;
    if (!lock.AcquireLock(&info, GetKXWinInstance(), kDesigning, uint32_t(style.GetRecNum()))) {
        MU_EdListInUseMsg(WhoHasTheLock(info), style.GetEdListType()).ShowMessage();
        return false;
    }
    // Refreshed only once the lock is held. A copy read earlier could miss what another user
    // stored meanwhile, and saving it would undo his changes.
    style.GetList()->Refresh();
    const CCustomStyle stored(style.GetRecNum());
    return stored.IsValid() && TemplateEditor(stored).Run();
}

// Without a window, a template field or a value in it, the style comes back without a record, and
// the overload that takes a style then reports failure.
CCustomStyle ShownTemplate(FormWinTag* window) {
    constexpr int16_t kTemplate = 696;
    CCustomStyle style;
    const FormObjTag* field =
        window ? FormWinGetObjHandle(window, FormNumbers::OfLayout(window->layout).Own(kTemplate)) : nullptr;
    if (!field || !field->value) return style;
    field->value->Use([&](const void* value) {
        style.SetRecNum(static_cast<const CAbstractEdListElement*>(value)->GetRecNum());
    });
    return style;
}

void EditInList(CCustomStyle& style) {
    FormsCustomizationProcess("BasicCustomization", style, nullptr);
}
// The constructor runs with the static initialisation and registers the editor, so the object does
// its work though nothing refers to it.
struct HandIn {
    HandIn() { SetTemplateEditor(&EditInList); }
} g_handIn;

}  // namespace

Util::Status FormsCustomizationProcess(const char* process, FormWinTag* window) {
    const TEditTag* edit = window ? GetFormsLibrary().TEditOfWindow(window) : nullptr;
    const CCustomStyle preferred = edit ? PreferredTemplate(edit->view) : CCustomStyle();
    // Without a preferred template the name of the process makes no difference: the template shown
    // in the window is edited.
    if (preferred.IsNotValid()) return FormsCustomizationProcess(process, ShownTemplate(window), window);
    if (std::string_view(process) != "TemplateSelection")
        return FormsCustomizationProcess(process, preferred, window);
    return ChoosePreferredTemplate(edit->view) ? Util::Status::GetSucceeded() : Util::Status::GetFailed();
}

Util::Status FormsCustomizationProcess(const char*, const CCustomStyle& style, FormWinTag*) {
    // A style without a record, a lock that somebody else holds and a cancelled window all end as
    // the same failure.
    const bool isStored = style.IsValid() && EditFields(style);
    return isStored ? Util::Status::GetSucceeded() : Util::Status::GetFailed();
}
