/*
 * Shows one window of what still has to go out and lets the user send, open or remove it. Read()
 * gathers two sorts of rows, forms marked for later and files already in the out box, and the
 * table takes its cells from m_rows. A click passes through Answer() to Click(), which acts on the
 * chosen row and then reads everything anew. Sending turns a form's transaction into a mail or
 * paper message and notifies other windows. The window is found through s_open and deletes itself
 * when its form window is destroyed.
 */
#include "host/services/addonfunctions/outboxview.h"

#include <algorithm>
#include <fstream>
#include <set>

#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/progress.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"
#include "host/services/addonfunctions/formbyhand.h"
#include "host/services/addonfunctions/messagebatchuploader.h"
#include "host/services/mailclientlink/outbox.h"

namespace {

constexpr int16_t kLayout = 5217;
enum ObjectId : int16_t { kTable = 1, kSendAll = 101, kOpen = 102, kRemove = 103 };
enum TextNumber : int16_t {
    kToBeMailed = 40,
    kToBePosted = 41,
    kInOutBox = 42,
    kTextSent = 43,
    kTextNotSent = 44,
    kTitleRemove = 45,
    kTextRemove = 46,
    kTextDontSend = 47,
    kTextSending = 49,
    kTextNotRemoved = 50,
};

// Void and pending ones wait until they are final. What is wrong with the others, their window tells.
HRESULT Send(const FormToSend& form) {
    const StoredTransaction transaction = LoadTransaction(form.recNum);
    // The null check comes first, for a transaction that can no longer be loaded. This result
    // concerns one form alone, so SendAll() lists it as not sent and goes on with the next.
    if (!transaction || transaction->IsVoid() || transaction->GetPending()) return kErrNothingToSend;
    std::unique_ptr<COutgoingMessage> message;
    if (form.type == kSentByMail) {
        CMailMessage::BringOnline(*transaction);
        message.reset(CMailMessage::Create(transaction.get()));
    } else {
        message.reset(CPaperMailMessage::Create(transaction.get(), true));
    }
    // A message that couldn't be created counts as kErrFailure, which makes SendAll() give up the
    // rest of the batch and not just this form.
    return message ? message->Send() : kErrFailure;
}

// The name whose address an e-mail has, else that address; of a form the first line of where its note sends it.
Util::TString RecipientOf(const std::filesystem::path& file) {
    constexpr std::string_view kTo = "To: ";
    const std::filesystem::path note = OutBox::NoteOf(file);
    std::ifstream text(note.empty() ? file : note);
    std::string line;
    if (!note.empty()) {
        // The inner getline reads the first line and hands back the stream, so the outer one
        // overwrites it with the second line, which is the one returned.
        std::getline(std::getline(text, line), line);
        return line.c_str();
    }
    // The headers of a mail end at the first blank line, whose size is 0, or 1 if a carriage
    // return is left on it. Stopping there keeps a "To: " in the body from being taken for the
    // recipient.
    while (std::getline(text, line) && line.size() > 1 && !line.starts_with(kTo)) {}
    if (!line.starts_with(kTo)) return {};
    // Only the first of several recipients counts. With a comma at position 20 the text taken
    // starts at 4 and is 20 - 4 = 16 characters long. Without a comma or carriage return the
    // length is huge, and substr stops at the end of the line.
    const std::string address = line.substr(kTo.size(), line.find_first_of(",\r") - kTo.size());
    Sql name("SELECT id FROM name WHERE email = ?");
    return name.With(address).Next() ? CName(int32_t(name.Int(0))).GetQualifiedName()
                                     : Util::TString(address.c_str());
}

// An open window takes back its mark.
void TellTouched(const FormToSend& form) {
    // The kind is kTransTouched, which Notify() of this window passes over, so the list isn't
    // rebuilt after each form while SendAll() is still working.
    CNotifyDataTransChanged touched;
    touched.kind = kTransTouched;
    touched.recNum = form.recNum;
    touched.view = form.view;
    CNotify<CNotifyDataTransChanged>::NotifyAll(&touched);
}

// Lives on the heap and belongs to its form window once Open() has succeeded. The base class is a
// friend because the event and table functions that it works with are private.
class OutBoxWindow : SmallWindow<OutBoxWindow>, CNotify<CNotifyDataTransChanged> {
    friend class SmallWindow<OutBoxWindow>;

  public:
    // Set by the constructor and cleared by the destructor, so it is null whenever no window
    // exists. Show() relies on that to choose between a new window and TurnTo().
    static inline OutBoxWindow* s_open = nullptr;

    explicit OutBoxWindow(TViewBitset kinds) : m_kinds(kinds) { s_open = this; }
    ~OutBoxWindow() { s_open = nullptr; }

    void TurnTo(TViewBitset kinds) {
        m_kinds = kinds;
        ShowAgain();
        ChooseWindow(FormWinGetWindow(m_window));
    }
    bool Open() {
        return FormWinCreate(GetKXWinInstance(), kLayout, &Procedure, nullptr, nullptr, this, 0, nullptr,
                             {{kTable, FieldEntry::Table(0, &RowsProcedure)}}) != nullptr;
    }

  private:
    // A form, or a file of the out box.
    struct Row {
        // Tells the two sorts of rows apart together with file: an empty file means that form is
        // valid, otherwise form is only a default value and must not be used.
        FormToSend form;
        std::filesystem::path file;
        Util::TString message, name, state;
    };

    // --- What waits ---

    static Row Describe(const FormToSend& form) {
        const int16_t state = form.type == kSentByMail ? kToBeMailed : kToBePosted;
        return {form,
                {},
                NameOfForm(form.view, form.document).c_str(),
                CName(form.name).GetQualifiedName(),
                HostText(kTextsMail, state)};
    }

    std::vector<FormToSend> Forms() const {
        std::vector<FormToSend> forms = FormsToSend();
        std::erase_if(forms, [this](const FormToSend& form) { return !m_kinds.Contains(form.view); });
        return forms;
    }

    void Read() {
        m_rows.clear();
        for (const FormToSend& form : Forms()) m_rows.push_back(Describe(form));
        // Set before the files are added, since only forms can be sent from here. With two files
        // and no form, this button is off while Open and Remove are on.
        FormWinSetObjEnabled(m_window, kSendAll, !m_rows.empty());
        const std::vector<std::filesystem::path> files = OutBox::List();
        std::set<std::filesystem::path> notes;
        // A form in the out box may have a note beside it that is listed as a file too. All notes
        // are collected first, because a note may come before its form in the list; the loop below
        // then leaves them out.
        for (const std::filesystem::path& file : files) notes.insert(OutBox::NoteOf(file));
        for (const std::filesystem::path& file : files) {
            if (!notes.contains(file))
                m_rows.push_back(
                    {{}, file, file.filename().c_str(), RecipientOf(file), HostText(kTextsMail, kInOutBox)});
        }
        for (int16_t button : {kOpen, kRemove}) FormWinSetObjEnabled(m_window, button, !m_rows.empty());
    }

    void ShowAgain() {
        Read();
        TableReinit(FormWinGetObjRefHandle(m_window, kTable), 1);
    }

    // --- What its buttons do ---

    void SendAll() {
        constexpr int16_t kCancellable = 9;
        // A list of its own, read afresh, so that changes to m_rows during the sending can't
        // disturb the loop.
        const std::vector<FormToSend> forms = Forms();
        int32_t sent = 0;
        Util::TString text, notSent;
        const BatchTxnMode batch;
        DoWorking(GetKXWinInstance(), int32_t(forms.size()), kTextsMail, int16_t(kTextSending), kCancellable);
        for (const FormToSend& form : forms) {
            // When this gives false the loop ends early. Forms that went out before stay sent and
            // are counted in the message at the end.
            if (!Percent(1)) break;
            const HRESULT result = Send(form);
            if (SUCCEEDED(result)) {
                ++sent;
                TellTouched(form);
                continue;
            }
            notSent += Util::TString("\n") + Describe(form).message;
            if (result == kErrFailure) break;  // where one can't be written the others can't
        }
        EndWorking();
        text.FormatParams(HostText(kTextsMail, kTextSent), std::to_string(sent).c_str());
        if (!notSent.IsEmpty()) text += HostText(kTextsMail, kTextNotSent) + notSent;
        KXInfoMsgO(0, KX_HERE, text);
    }

    void OpenRow(const Row& row) {
        if (row.file.empty()) {
            GetFormsLibrary().EditTransaction(row.form.recNum, row.form.view);
        } else {
            ShowFile(row.file);
            std::error_code none;
            // The note is shown after the form it belongs to. The error code keeps exists() from
            // throwing, and an empty path simply counts as not there.
            if (const auto note = OutBox::NoteOf(row.file); std::filesystem::exists(note, none))
                ShowFile(note);
        }
    }

    void Remove(const Row& row) {
        Util::TString text;
        text.FormatParams(HostText(kTextsMail, row.file.empty() ? kTextDontSend : kTextRemove), row.message);
        if (!MessageContextContainer(__FILE__, __LINE__, __func__)
                 .YesNoMsgO(GetKXWinInstance(), kTextsMail, int32_t(kTitleRemove), text, 0))
            return;
        if (row.file.empty()) {
            // The mark is taken off the transaction and nothing is deleted. Other windows are told
            // only if that was stored; otherwise the user learns the reason.
            if (DontSendLater(row.form)) return TellTouched(row.form);
            return KXWarnMsgO(0, KX_HERE, CompanyFile::WhyNotStored());
        }
        if (!OutBox::Remove(row.file))
            KXWarnMsgO(0, KX_HERE, HostText(kTextsMail, kTextNotRemoved), false, row.file.c_str());
    }

    bool Click(int16_t button) {
        if (button != kSendAll && button != kOpen && button != kRemove) return false;
        const size_t index = ChosenRow(m_window, kTable);
        // A copy, because opening, sending or removing can lead to a notification that clears
        // m_rows while the row is still in use. Without a valid choice it is an empty row, and the
        // checks below keep it from being opened or removed.
        const Row row = index < m_rows.size() ? m_rows[index] : Row();
        if (button == kSendAll) SendAll();
        if (button == kOpen && index < m_rows.size()) OpenRow(row);
        if (button == kRemove && index < m_rows.size()) Remove(row);
        ShowAgain();
        return true;
    }

    // --- Its events ---

    void Notify(const CNotifyDataTransChanged* data) override {
        // Recorded and deleted transactions can add or take away rows.
        if (data->kind == kTransRecorded || data->kind == kTransDeleted) ShowAgain();
    }

    int64_t Answer(FormWinTag* window, FormEventType event, int16_t object) {
        switch (event) {
            case kFormCreate:
                m_window = window;
                return 0;
            case kFormGetData:
                Read();
                return 0;
            case kFormActivate:  // other windows have sent something meanwhile
                ShowAgain();
                return 0;
            case kFormObjClick:
                return Click(object) ? kClickHandled : kClickDefault;
            case kFormDestroy:
                // The destructor clears s_open, so the next Show() makes a new window. Nothing may
                // touch the members after this.
                delete this;
                return 0;
            default:
                return 0;
        }
    }

    static std::vector<TableField> Columns() {
        return {{kFieldString, &CellAt<&Row::message>},
                {kFieldString, &CellAt<&Row::name>},
                {kFieldString, &CellAt<&Row::state>}};
    }
    size_t RowCount() const { return m_rows.size(); }
    // The index isn't checked here, so it has to be below RowCount(). Each call copies the row.
    Row RowAt(size_t row) const { return m_rows[row]; }
    int64_t AnswerTable(TevraTableTag*, PopMsgTag message, int64_t, int64_t) {
        switch (message) {
            case kTableIsEditable:
                return 1;
            case kTableOpenRow:
                // Opening a row in the table does the same as the Open button, including the new
                // reading of the list afterwards.
                Click(kOpen);
                return 1;
            default:
                return 0;
        }
    }

    TViewBitset m_kinds;
    FormWinTag* m_window = nullptr;
    std::vector<Row> m_rows;
};

}  // namespace

void CMessageOutBoxView::Show(TViewBitset kinds) {
    // An open window is turned to the new kinds and brought forward, so that a second one never
    // replaces it in s_open.
    if (OutBoxWindow::s_open) return OutBoxWindow::s_open->TurnTo(kinds);
    auto window = std::make_unique<OutBoxWindow>(kinds);
    if (window->Open()) window.release();  // it goes with its form window
}
