// Leaving a record: what is typed is stored, the form is asked, and its record is saved under its lock.

#include "host/ground/baseruntime/resources.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/waitcursor.h"

namespace {

// While one lives, the window says that it is being saved, and the pointer that it takes its time.
class SavingMark {
  public:
    explicit SavingMark(FormWinTag* window)
        : m_atWork(window), m_manager(window->manager), m_before(m_manager->busy) {
        m_manager->busy |= kBusySaving;
    }
    SavingMark(const SavingMark&) = delete;
    SavingMark& operator=(const SavingMark&) = delete;
    ~SavingMark() { m_manager->busy = m_before; }

  private:
    WaitCursor m_wait;
    WindowAtWork m_atWork;
    FormMgrTag* m_manager;
    uint8_t m_before;
};

// Who speaks for the window: a sub-form with edits of its own, else the window. Null: there is nothing to
// record.
FormMgrTag* FindEdited(FormMgrTag* manager) {
    for (const auto& object : manager->objects) {
        FormMgrTag* edited = object->subForm ? FindEdited(object->subForm->manager.get()) : nullptr;
        if (edited) return edited;
    }
    return SendEvent(manager, kFormIsDirty) != 0 ? manager : nullptr;
}

int64_t CodeWord(int16_t code) {
    return int64_t(code) * 0x10000;
}

// Some forms say that all went well although it did not; their changes are still there then. The adjustment
// window tells the truth, and may have new changes after a good save.
bool HasKeptEdits(FormWinTag* window) {
    return window->hasTxnView && window->view != TVIEW_ITEMADJ &&
           SendEvent(window->manager, kFormIsDirty) != 0;
}

bool Record(FormWinTag* window, FormMgrTag* speaker, int16_t code) {
    constexpr int64_t kRefused = 1;
    SavingMark saving(window);
    if (SendEvent(speaker, kFormPreLockValidate) == kRefused) return false;
    bool isSaved =
        SendEvent(speaker, kFormLock) != kRefused && SendEvent(speaker, kFormPostLockValidate) != kRefused;
    if (isSaved) {
        int32_t result = int32_t(SendEvent(speaker, kFormSave, 0, CodeWord(code)));
        isSaved = result >= 0 && result != kRefused;
    }
    SendEvent(speaker, kFormUnlock);
    return isSaved && !HasKeptEdits(window);
}

FormQueryCloseActionType AskUser(const RecordQuestion& question) {
    RecordQuestion asked =
        question.list ? question : RecordQuestion{GetKXWinInstance(), kTextsQuestions, 1, 2};
    switch (MessageContextContainer(__FILE__, __LINE__, __func__)
                .YesNoCancelMsgO(asked.module, asked.list, asked.title, asked.text)) {
        case kAnswerNo:
            return kLeaveWithoutRecording;
        case kAnswerYes:
            return kGoAhead;
        default:
            return kStay;
    }
}

// The form is asked and its answer carried out.
SaveOutcome AskAndRecord(FormWinTag* window, FormMgrTag* speaker, int16_t code, bool isCancelling,
                         const RecordQuestion& question) {
    SavingMark saving(window);
    auto answer = FormQueryCloseActionType(SendEvent(speaker, kFormQueryClose, CodeWord(code), isCancelling));
    if (answer == kNotAsked) answer = AskUser(question);
    if (answer == kStay) return SaveOutcome::kStays;
    if (answer == kLeaveWithoutRecording) {
        DropAllTyped(window);
        return SaveOutcome::kDropped;
    }
    // What was typed last may be a name that isn't there, or no date: nothing is recorded without it.
    if (!StoreAllTyped(window)) return SaveOutcome::kStays;
    return Record(window, speaker, code) ? SaveOutcome::kSaved : SaveOutcome::kStays;
}

// What is being typed when a window is cancelled: a transaction keeps what is valid, and the rest until it is
// sure that nobody wants it; a dialog keeps nothing.
void SettleForCancel(FormWinTag* window) {
    if (window->hasTxnView) {
        StoreValidTyped(window, RefusedText::kStays);
    } else {
        DropAllTyped(window);
    }
}

bool MayLeave(FormWinTag* window, FormMgrTag* speaker, int16_t code, const RecordQuestion& question) {
    return !speaker || AskAndRecord(window, speaker, code, true, question) != SaveOutcome::kStays;
}

}  // namespace

SaveOutcome SaveWindow(FormWinTag* window, int16_t code) {
    WindowAtWork atWork(window);
    if (!StoreAllTyped(window)) return SaveOutcome::kStays;
    FormMgrTag* speaker = FindEdited(window->manager);
    return speaker ? AskAndRecord(window, speaker, code, false, {}) : SaveOutcome::kNothingToSave;
}

SaveOutcome SaveWithoutAsking(FormWinTag* window, int16_t code) {
    WindowAtWork atWork(window);
    if (!StoreAllTyped(window)) return SaveOutcome::kStays;
    FormMgrTag* speaker = FindEdited(window->manager);
    if (!speaker) return SaveOutcome::kNothingToSave;
    return Record(window, speaker, code) ? SaveOutcome::kSaved : SaveOutcome::kStays;
}

bool SaveAndClose(FormWinTag* window, int16_t code, int16_t button) {
    WindowAtWork atWork(window);
    if (!StoreAllTyped(window)) return false;
    FormMgrTag* speaker = FindEdited(window->manager);
    if (speaker && AskAndRecord(window, speaker, code, false, {}) == SaveOutcome::kStays) return false;
    EndWindow(window, speaker ? speaker : window->manager, button);
    return true;
}

bool CloseWithQuestions(FormWinTag* window, int16_t button) {
    WindowAtWork atWork(window);
    SettleForCancel(window);
    FormMgrTag* speaker = FindEdited(window->manager);
    if (!MayLeave(window, speaker, 0, {})) return false;
    EndWindow(window, speaker ? speaker : window->manager, button);
    return true;
}

void UseCloseBox(FormWinTag* window) {
    if (!IsOpen(window)) return;
    WindowAtWork atWork(window);
    if (SendEvent(window->manager, kFormCloseBox) != 1) CloseWithQuestions(window, 0);
}

bool MayLeaveWindow(FormWinTag* window, int16_t code, const RecordQuestion& question) {
    WindowAtWork atWork(window);
    SettleForCancel(window);
    return MayLeave(window, FindEdited(window->manager), code, question);
}

bool LeaveForAnother(FormWinTag* window, int16_t code, bool saves, bool keepFocus) {
    if (!IsOpen(window)) return false;
    WindowAtWork atWork(window);
    bool isBeingSaved = (window->manager->busy & kBusySaving) != 0;
    if (!saves) {
        DropAllTyped(window);
    } else if (!isBeingSaved && SaveWindow(window, code) == SaveOutcome::kStays) {
        return false;
    }
    RestartWindow(window, code, keepFocus);
    return true;
}
