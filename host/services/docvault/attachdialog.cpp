// The window in which documents are attached to a transaction, opened and removed. What it does is stored at
// once.

#include <sys/stat.h>

#include <algorithm>
#include <filesystem>

#include "host/books/commonkit/usercontact.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/files.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"
#include "host/services/docvault/documents.h"
#include "host/services/docvault/docvault.h"

namespace {

constexpr int16_t kLayout = 5203, kTexts = 2100;
enum ObjectId : int16_t { kTable = 1, kAdd = 101, kOpen = 102, kSaveCopy = 103, kRemove = 104 };
enum TextNumber : int16_t {
    kTitleAttach = 1,
    kTitleSaveCopy = 2,
    kTextUnreadable = 3,
    kTextTooLarge = 4,
    kTextNotStored = 5,
    kTextGone = 6,
    kTextNotWritten = 7,
    kTextNoProgram = 8,
    kTitleRemove = 9,
    kTextRemove = 10,
};

Util::TString TextAbout(TextNumber number, const char* name) {
    Util::TString text;
    text.FormatParams(HostText(kTexts, number), name, CompanyFile::WhyNotStored());
    return text;
}

constexpr struct {
    DocumentResult result;
    TextNumber text;
} kFailures[] = {
    {DocumentResult::kUnreadable, kTextUnreadable}, {DocumentResult::kTooLarge, kTextTooLarge},
    {DocumentResult::kNotStored, kTextNotStored},   {DocumentResult::kGone, kTextGone},
    {DocumentResult::kNotWritten, kTextNotWritten},
};

bool IsDone(DocumentResult result, const char* name) {
    for (const auto& failure : kFailures) {
        if (failure.result == result) KXWarnMsgO(0, KX_HERE, TextAbout(failure.text, name));
    }
    return result == DocumentResult::kDone;
}

Util::TString SizeText(int64_t bytes) {
    constexpr int64_t kKilo = 1000, kMega = 1'000'000;
    Util::TString text;
    if (bytes < kMega) {
        text.Format("%d KB", int((bytes + kKilo - 1) / kKilo));
    } else {
        text.Format("%.1f MB", double(bytes) / double(kMega));
    }
    return text;
}

class AttachWindow : SmallWindow<AttachWindow> {
    friend class SmallWindow<AttachWindow>;

  public:
    explicit AttachWindow(uint32_t transaction) : m_transaction(transaction) {}

    void Run() {
        FormWinCreate(GetKXWinInstance(), kLayout, &Procedure, nullptr, nullptr, this, 1, nullptr,
                      {{kTable, FieldEntry::Table(0, &RowsProcedure)}});
    }

  private:
    // Its cells are entered to choose it, and never changed.
    struct Row {
        Util::TString name, size;
        DateType32 attached;
    };

    // --- What its buttons do ---

    void Add() {
        const Util::TString file = AskForFile(HostText(kTexts, kTitleAttach));
        if (!file.IsEmpty()) IsDone(Documents::Attach(m_transaction, file.c_str()), file.c_str());
    }

    // A copy that nobody may write: what is changed there would be lost.
    void Open(const Document& document) {
        const std::string folder = UserTemporaryFolder() + std::to_string(document.id);
        const std::string file = folder + "/" + FileSystem::SanitizePDFFileName(document.name).c_str();
        std::error_code none;
        std::filesystem::create_directory(folder, none);
        if (!IsDone(Documents::Copy(document, file), document.name)) return;
        chmod(file.c_str(), S_IRUSR);
        auto* open = GetUserContact().openFile;
        if (!open || !open(file.c_str())) KXWarnMsgO(0, KX_HERE, TextAbout(kTextNoProgram, document.name));
    }

    void SaveCopy(const Document& document) {
        const Util::TString file = AskForNewFile(HostText(kTexts, kTitleSaveCopy), document.name);
        if (!file.IsEmpty()) IsDone(Documents::Copy(document, file.c_str()), file.c_str());
    }

    void Remove(const Document& document) {
        MessageContextContainer question(__FILE__, __LINE__, __func__);
        if (question.YesNoMsgO(GetKXWinInstance(), kTexts, kTitleRemove,
                               TextAbout(kTextRemove, document.name), 0))
            IsDone(Documents::Remove(document), document.name);
    }

    bool Click(int16_t button) {
        if (button == kAdd) {
            Add();
        } else {
            constexpr struct {
                int16_t button;
                void (AttachWindow::*act)(const Document&);
            } kActions[] = {{kOpen, &AttachWindow::Open},
                            {kSaveCopy, &AttachWindow::SaveCopy},
                            {kRemove, &AttachWindow::Remove}};
            auto action = std::ranges::find(kActions, button, [](const auto& row) { return row.button; });
            if (action == std::end(kActions)) return false;
            if (const Document* chosen = Chosen()) (this->*action->act)(Document(*chosen));
        }
        ShowDocuments();
        return true;
    }

    const Document* Chosen() const {
        const size_t row = ChosenRow(m_window, kTable);
        return row < m_documents.size() ? &m_documents[row] : nullptr;
    }

    // --- What it shows: also what others have attached meanwhile ---

    void Read() {
        m_documents = Documents::Of(m_transaction);
        for (int16_t button : {kOpen, kSaveCopy, kRemove})
            FormWinSetObjEnabled(m_window, button, !m_documents.empty());
    }
    void ShowDocuments() {
        Read();
        TableReinit(FormWinGetObjRefHandle(m_window, kTable), 1);
    }

    static std::vector<TableField> Columns() {
        return {{kFieldString, &CellAt<&Row::name>},
                {kFieldString, &CellAt<&Row::size>},
                {kFieldDate, &CellAt<&Row::attached>}};
    }
    size_t RowCount() const { return m_documents.size(); }
    Row RowAt(size_t row) const {
        const Document& document = m_documents[row];
        return {document.name, SizeText(document.size), document.attached};
    }
    int64_t AnswerTable(TevraTableTag*, PopMsgTag message, int64_t, int64_t) {
        switch (message) {
            case kTableIsEditable:
                return 1;
            case kTableOpenRow:
                Click(kOpen);
                return 1;
            default:
                return 0;
        }
    }

    int64_t Answer(FormWinTag* window, FormEventType event, int16_t object) {
        switch (event) {
            case kFormCreate:
                m_window = window;
                return 0;
            case kFormGetData:
                Read();
                return 0;
            case kFormObjClick:
                return Click(object) ? kClickHandled : kClickDefault;
            default:
                return 0;
        }
    }

    const uint32_t m_transaction;
    FormWinTag* m_window = nullptr;
    std::vector<Document> m_documents;
};

}  // namespace

void AttachDialogForm::Display(CTransaction* txn, uint8_t& hasAttachments) {
    AttachWindow(txn->GetRecNum()).Run();
    hasAttachments = !Documents::Of(txn->GetRecNum()).empty();
}
