// Notes on a stored transaction, in a small window of their own. They change nothing of the transaction, so
// they can be written while somebody else is working with it; but only one user at a time writes them.

#include "host/books/commonkit/locks.h"
#include "host/books/storekernel/companyfile.h"
#include "host/books/storekernel/companyusers.h"
#include "host/ground/baseruntime/libraries.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"

namespace {

constexpr int16_t kLayout = 5204, kTexts = 2101, kNotesField = 1;
enum TextNumber : int16_t {
    kTextSaveFirst = 1,
    kTextInUse = 2,
    kTextChanged = 3,
    kTextNotStored = 4,
    kTitleUnsaved = 5,
    kTextUnsaved = 6
};

// The transaction's number is the key itself, so a transaction has at most one note, and
// StoreNotes can rely on the conflict. The reference lets the note go together with its
// transaction.
const CompanySchema kNotes(
    "CREATE TABLE IF NOT EXISTS note(master INTEGER PRIMARY KEY REFERENCES master(id) ON DELETE CASCADE, "
    "text TEXT NOT NULL)");

// No row reads as an empty text. StoreNotes keeps to the same rule from the other side: it deletes
// the row when the text is empty.
Util::TString ReadNotes(uint32_t transaction) {
    Sql row("SELECT text FROM note WHERE master = ?");
    return row.With(transaction).Next() ? row.Text(0) : "";
}

bool StoreNotes(uint32_t transaction, const Util::TString& text) {
    if (text.IsEmpty()) return Sql("DELETE FROM note WHERE master = ?").With(transaction).Run();
    // The first save inserts the row; a later one runs into the key and only replaces the text.
    // "excluded" is SQLite's name for the row that couldn't be inserted.
    return Sql("INSERT INTO note(master, text) VALUES(?, ?) ON CONFLICT DO UPDATE SET text = excluded.text")
        .With(transaction, text)
        .Run();
}

void Warn(TextNumber number, const char* argument = "") {
    KXWarnMsgO(0, KX_HERE, HostText(kTexts, number), false, argument);
}

// The window keeps the address of this object, which ShowNotes makes as a temporary: it lasts no
// longer than Run. The field edits m_text, while m_stored holds what was last read or saved; a
// difference between the two is what counts as unsaved.
class NotesWindow {
  public:
    explicit NotesWindow(uint32_t transaction) : m_transaction(transaction) {}

    void Run(HWND owner) {
        FormWinCreate(GetKXWinInstance(), kLayout, &Procedure, nullptr, owner, this, 1, nullptr,
                      {{kNotesField, kFieldString, &m_text}});
    }

  private:
    void Read() { m_text = m_stored = ReadNotes(m_transaction); }

    // Asked before the first letter: what others have written since the window opened isn't written over.
    bool MayEdit(FormWinTag* window) {
        constexpr uint16_t kLockedNotes = 5204;
        // The lock stays in m_lock after the first success, so later letters pass without asking
        // the company file again.
        if (m_lock) return true;
        LockReturnInfoType info;
        // The transaction is part of the lock's key, so notes on different transactions can be
        // written at the same time.
        m_lock =
            CompanyLock::Take({LockGroup::kNumber, kLockedNotes, m_transaction}, LockMode::kExclusive, &info);
        if (!m_lock) {
            Warn(kTextInUse, WhoHasTheLock(info).c_str());
            return false;
        }
        // Compared only once the lock is held; before that, somebody could still store between the
        // comparison and the first letter. Say the window opened with "call Monday" and another
        // user has since stored "call Friday": the first letter is refused and the window shows
        // "call Friday". The lock is kept, so the next letter goes in.
        if (ReadNotes(m_transaction).Compare(m_stored, Util::kExactCase) == Util::kEqual) return true;
        Read();
        FormWinRefresh(window);
        Warn(kTextChanged);
        return false;
    }

    bool Save() {
        if (StoreNotes(m_transaction, m_text)) {
            // Moves only after a successful store. After a failure IsChanged still answers true,
            // and the text isn't taken for saved.
            m_stored = m_text;
            return true;
        }
        Warn(kTextNotStored, CompanyFile::WhyNotStored());
        return false;
    }

    // Only Cancel says that the notes may go; Escape and the close box are soon hit by mistake.
    bool MayClose(FormWinTag* window) {
        // Comes before the comparison: a field that fails its check keeps the window open, without
        // the question about unsaved notes.
        if (!FormWinValidateCurObj(window)) return false;
        if (!IsChanged()) return true;
        const auto answer = MessageContextContainer(__FILE__, __LINE__, __func__)
                                .YesNoCancelMsgO(GetKXWinInstance(), kTexts, kTitleUnsaved, kTextUnsaved);
        // No closes and drops the changes, Yes closes only if they could be stored, and any other
        // answer leaves the window open.
        return answer == kAnswerNo || (answer == kAnswerYes && Save());
    }

    bool IsChanged() const { return m_text.Compare(m_stored, Util::kExactCase) != Util::kEqual; }

    // The answers don't all point the same way. For kFormIsEditable, kFormCloseBox and kFormSave a
    // nonzero value refuses, hence the negations; for kFormIsDirty it means that there are
    // changes.
    int64_t Answer(FormWinTag* window, FormEventType event, int64_t d2) {
        switch (event) {
            case kFormGetData:
                Read();
                return 0;
            case kFormIsEditable:
                return !MayEdit(window);
            case kFormIsDirty:
                return IsChanged();
            case kFormCloseBox:
                return !MayClose(window);
            case kFormQueryClose:
                return d2 ? kLeaveWithoutRecording : kGoAhead;
            case kFormSave:
                return !Save();
            default:
                return 0;
        }
    }

    // The form takes a plain function, so the object is found again through the pointer that Run
    // handed over.
    static int64_t Procedure(FormWinTag* window, FormEventType event, FormObjTag*, int16_t, int64_t,
                             int64_t d2) {
        return static_cast<NotesWindow*>(FormWinGetRefCon(window))->Answer(window, event, d2);
    }

    const uint32_t m_transaction;
    Util::TString m_text, m_stored;
    // Empty until the first edit: merely reading the notes keeps nobody else from writing them.
    CompanyLock m_lock;
};

HWND ShowNotes(HWND owner, const void*) {
    // Without a record number there is no stored transaction that a note could refer to, so the
    // user is told to save first.
    const uint32_t transaction = FormWinGetRecNo(FormWinHandleFromWindow(owner));
    if (transaction) {
        NotesWindow(transaction).Run(owner);
    } else {
        Warn(kTextSaveFirst);
    }
    return owner;
}

const LibraryEntry kEntry("ManagedExtensions.dll", "LaunchStickyNoteUI", &ShowNotes);

}  // namespace
