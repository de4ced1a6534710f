/*
 * Lets the tests open, fill, change and close a transaction window through the same calls as the
 * program. NoteTest registers a NoteView for kNoteView; EditTrans then reaches its
 * OpenTransaction, which puts a NoteWindow around the edit record and creates the form. From there
 * the form asks NoteWindow::Proc for everything, from loading the data to the question whether it
 * may close. Proc is static and finds its object through NoteWindow::open, so there can be one
 * such window at a time. The record belongs to the window until the form is destroyed.
 */
#pragma once
// A kind of transaction that a test library brings with it, and its window: a memo on line 0 of an edit
// record. It stands for the windows that the forms library will have, in every way that the edit engine can
// see.

#include <string>
#include <vector>

#include "host/books/hostservices/frame.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transview.h"
#include "host/ground/baseruntime/resources.h"
#include "host/program/apphost/application.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/user.h"
#include "src/edit/edittrans.h"
#include "src/edit/initvalues.h"
#include "src/edit/tedit.h"
#include "src/edit/teditchanges.h"
#include "src/edit/teditnotify.h"
#include "src/edit/viewtable.h"
#include "tests/support/places.h"
#include "tests/support/plaintransfer.h"

constexpr TViewType kNoteView{37};
constexpr int16_t kNoteLayout = 370;

// The module is made at the first call and kept, so the form resource and the window always name
// the same one.
inline HINSTANCE EditTestModule() {
    static const HINSTANCE module = NewModule("edit tests", SourcePath("tests/edit/res"));
    return module;
}

struct NoteWindow : CNotify<CNotifyDataTransChanged> {
    static inline NoteWindow* open = nullptr;
    static inline int opened = 0;
    // What the window answers when it is asked to close. A test sets it beforehand; SetUp returns
    // it to kGoAhead.
    static inline FormQueryCloseActionType mayLeave = kGoAhead;
    static inline int64_t leftFor = 0;  // the button code of the last question

    TEditTag* edit;
    // Null until the first event reaches Proc, which is why Notify checks it: a change can be
    // announced before the form is there.
    FormWinTag* window = nullptr;
    CName startedWith;

    explicit NoteWindow(TEditTag* record) : edit(record) {}
    const Util::TString& GetMemo() const { return edit->t->GetTarget(0)->GetStrMemo(); }
    // The memo goes into the edit record only, not into the books. From then on kFormIsDirty can
    // find the difference.
    HRESULT SetMemo(const Util::TString& memo, CBFunctor0) {
        edit->t->GetTarget(0)->SetStrMemo(memo);
        return kOk;
    }

    void Notify(const CNotifyDataTransChanged* data) override {
        if (window) TEditDefTransOnNotify(window, edit, data);
    }

    // Record number 0 stands for a new transaction and any other for a stored one. The name among
    // the initial values is noted before the record is filled. The result is negated: a return of
    // 0 from FillTEditBuffer becomes 1 for the form.
    int64_t Load() {
        uint32_t recNum = FormWinGetRecNo(window);
        if (edit->initValues) startedWith = edit->initValues->name;
        return !FillTEditBuffer(recNum, edit, recNum ? kEditStored : kEditNew, recNum == 0, nullptr,
                                edit->view, 0);
    }

    static int64_t Proc(FormWinTag* window, FormEventType event, FormObjTag*, int16_t, int64_t d1, int64_t) {
        if (!open) return 0;
        open->window = window;
        switch (event) {
            case kFormGetData:
                return open->Load();
            case kFormIsEditable: {
                // The question has an effect: it tries to lock the transaction, and the form can
                // be edited if the call returns zero.
                LockReturnInfoType info;
                return !open->edit->t->AcquireTransLock(&info, false);
            }
            case kFormIsDirty:
                return TEditHasChanged(open->edit);
            case kFormQueryClose:
                // The button code is in the upper half of the lower 32 bits and keeps its sign:
                // 0x00050000 gives 5, 0xFFFE0000 gives -2.
                leftFor = int16_t(d1 >> 16);
                return mayLeave;
            case kFormDestroy:
                FreeTEdit(open->edit);
                // The exchange clears open before the object is deleted, so an event that still
                // arrives finds null and is answered with 0.
                delete std::exchange(open, nullptr);
                return 0;
            default:
                return 0;
        }
    }
};

struct NoteView : TransView {
    void GetFormResource(uint16_t* id, HINSTANCE* module) override {
        *id = kNoteLayout;
        *module = EditTestModule();
    }
    int64_t OpenTransaction(TEditTag* edit, uint32_t recNum) override {
        ++NoteWindow::opened;
        // This must be set before the form is created, because Proc ignores events while open is
        // null. The binder ties field 3 to the memo of this same object.
        NoteWindow::open = new NoteWindow(edit);
        auto* memo = MakeBinder<Util::TString>(NoteWindow::open, &NoteWindow::GetMemo, &NoteWindow::SetMemo);
        return int64_t(FormWinGetWindow(
            FormWinCreateWithTxnView(EditTestModule(), kNoteLayout, &NoteWindow::Proc, nullptr, recNum,
                                     kNoteView, GetKXClientWind(), edit, {{3, kFieldLongText, memo}})));
    }
    bool AcceptsSign(const BalType&) override { return true; }
    bool RequiresSourceAccnt() override { return false; }
};

struct NoteTest : BooksTest {
    User user;

    void SetUp() override {
        StartApplication();
        BooksTest::SetUp();
        TransViewRegister(kNoteView, new NoteView);
        NoteWindow::opened = 0;
        NoteWindow::mayLeave = kGoAhead;
    }
    void TearDown() override {
        // A window with unsaved changes may still be open here. It is told to leave without
        // recording, so that the application can end.
        NoteWindow::mayLeave = kLeaveWithoutRecording;
        ScriptThread::Step([] { EXPECT_TRUE(EndApplication()); });
    }

    uint32_t Store(const char* memo) {
        TransTag note;
        Fill(note, checking, savings, "10.00");
        note.GetMaster()->SetView(kNoteView);
        note.GetTarget(0)->SetStrMemo(memo);
        EXPECT_NE(note.Record(nullptr), 0);
        return note.GetMaster()->GetRecNum();
    }
    // Record number 0 opens a new note. StepFor hands back the window that EditTrans returns
    // inside the step.
    HWND Open(uint32_t recNum, TEditTag* original = nullptr, TEditInitValueInfo* values = nullptr) {
        return ScriptThread::StepFor(
            [&] { return EditTrans(recNum, 0, kNoteView, original, kUseForm, 0, values); });
    }
};
