// The order in which a form hears of its window, and what its answers do.

#include <gtest/gtest.h>

#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/messages.h"
#include "tests/engine/windowtest.h"

namespace {

TEST_F(WindowTest, OpensLoadsAndShowsInOrder) {
    Open();
    // The stretch from 33 to 136 is the loading of a record. It comes again in the same order when
    // the form goes to another one.
    EXPECT_EQ(form.TakeLog(), "0 104 132 133 33 96:0 96:1 139 32 113 136 54 78:1 10/1 77 192");
    EXPECT_EQ(FormWinGetCurObj(form.window), 1);
    EXPECT_EQ(FrontFormWindow(), form.window);
}

TEST_F(WindowTest, IsGivenUpWithoutAWordWhenItsFormRefuses) {
    // A nonzero answer to the first event gives the window up, and no further event follows.
    form.answers[kFormCreate] = 1;
    Open();
    EXPECT_EQ(form.TakeLog(), "0");
    EXPECT_TRUE(OpenFormWindows().empty());
    // No destroy event came, so the flag is set by hand. Otherwise TearDown would send a message
    // to a window that is gone.
    form.isDestroyed = true;
}

TEST_F(WindowTest, StaysEmptyWhenItsRecordCannotBeLoaded) {
    form.memo.value = "old";
    // The value holds "old", but after a failed load the field shows nothing and can't be typed
    // in.
    form.answers[kFormGetData] = 1;
    Open();
    EXPECT_EQ(user.Field("Memo"), "");
    EXPECT_THROW(user.Type("Memo", "new"), User::Error);
}

TEST_F(WindowTest, OpensOnlyWhenEachOfItsObjectsIsTiedToAValue) {
    constexpr int16_t kLayout = 101, kAccount = 1, kMemo = 2, kNowhere = 9;
    Util::TString account = "Rent", memo = "March";
    // Opens a window without a TestForm and returns null when the engine refuses it. The silent
    // procedure answers 0 to every event, so a refusal can come only from the list of fields.
    const auto open = [](const std::vector<FieldEntry>& fields) {
        const FormProc silent = [](FormWinTag*, FormEventType, FormObjTag*, int16_t, int64_t, int64_t) {
            return int64_t(0);
        };
        FormWinTag* window = nullptr;
        ScriptThread::Step([&] {
            window =
                FormWinCreate(TestModule(), kLayout, silent, nullptr, nullptr, nullptr, 0, nullptr, fields);
        });
        return window;
    };
    const FieldEntry first(kAccount, kFieldString, &account), second(kMemo, kFieldString, &memo);
    // Object 2 is left without a value.
    EXPECT_FALSE(open({first}));
    EXPECT_FALSE(open({first, {kFieldString, &memo}})) << "its place in the list says nothing";
    // The number 9 is no object of the layout. In the next case both objects are tied, and the
    // extra entry alone is enough for a refusal.
    EXPECT_FALSE(open({first, {kNowhere, kFieldString, &memo}}));
    EXPECT_FALSE(open({first, second, {kNowhere, kFieldString, &memo}}));
    // Entries go by their numbers, so the reversed order changes nothing.
    FormWinTag* window = open({second, first});
    ASSERT_TRUE(window);
    EXPECT_EQ(user.Field("Account"), "Rent");
    EXPECT_EQ(user.Field("Memo"), "March");
    // The fixture's form knows nothing of this window, so TearDown would not close it.
    ScriptThread::Step([window] { FormWinAbort(window); });
}

// --- Saving ---

TEST_F(WindowTest, SavesAndClosesInOrder) {
    Open();
    user.Type("Memo", "rent");
    form.TakeLog();
    user.Click("Save & Close");
    // This button's code, -11, goes with both 58 and 3. The edits are asked about at 14, saved
    // between 89 and 90, and only then does the closing begin with 5.
    EXPECT_EQ(form.TakeLog(), "67/51 13/51 14 58:-11 89 88 2 3:-11 90 14 5 105 29");
    EXPECT_TRUE(form.isDestroyed);
}

TEST_F(WindowTest, StaysWhenAnyStepOfTheSaveIsRefused) {
    // The log of a case is what follows the click itself. It shows where the save stopped.
    struct Case {
        FormEventType event;
        int64_t answer;
        const char* log;
    };
    // Each row refuses a later step than the row before or refuses it in another way. Once 88 has
    // been sent, 90 follows even when that step or a later one is refused, while a refusal at 89
    // needs no 90.
    const Case kCases[] = {
        {kFormQueryClose, kStay, "14 58:-11"},
        {kFormPreLockValidate, 1, "14 58:-11 89"},
        {kFormLock, 1, "14 58:-11 89 88 90"},
        {kFormPostLockValidate, 1, "14 58:-11 89 88 2 90"},
        {kFormSave, 1, "14 58:-11 89 88 2 3:-11 90"},
        {kFormSave, kErrFailure, "14 58:-11 89 88 2 3:-11 90"},
        {kFormIsDirty, 1,
         "14 58:-11 89 88 2 3:-11 90 14"},  // the form says it is saved, but its edits are there
    };
    Open();
    user.Type("Memo", "rent");
    for (const Case& each : kCases) {
        // Edited again, and with the former row's answer replaced, so that the rows don't depend
        // on each other.
        form.isDirty = true;
        form.answers = {{each.event, each.answer}};
        form.TakeLog();
        // A button can be clicked by its number too: 51 is Save & Close.
        user.Click("51");
        EXPECT_EQ(form.TakeLog(), std::string("67/51 13/51 ") + each.log);
        EXPECT_EQ(user.Field("Memo"), "rent");
    }
}

TEST_F(WindowTest, WithoutEditsThereIsNothingToAsk) {
    Open();
    form.TakeLog();
    user.Click("51");
    // The form says at 14 that it is clean, so neither the question 58 nor the steps of a save
    // appear.
    EXPECT_EQ(form.TakeLog(), "67/51 13/51 14 5 105 29");
}

TEST_F(WindowTest, GoesToAnotherRecordWithTheButtonsCode) {
    Open();
    user.Type("Memo", "rent");
    // Set while the click is handled, and still in time to answer it, since Proc looks for the
    // answer after the act.
    form.acts[kFormObjClick] = [this] {
        form.answers[kFormObjClick] = Answer(kClickRecordAndRestart, kButtonNew);
    };
    // On a restart the form itself names the next record and clears its value. The engine loads
    // and shows it after that.
    form.acts[kFormRestart] = [this] {
        form.memo.value = "";
        FormWinSetRecNoAndTxnView(form.window, 7, TVIEW_TRANSFER);
    };
    form.TakeLog();
    user.Click("Save & New");
    // The save runs as for Save & Close but with -2, the code of kButtonNew, and the same code
    // reaches 34. No 5 follows, because the window stays.
    EXPECT_EQ(form.TakeLog(),
              "67/63 13/63 14 58:-2 89 88 2 3:-2 90 14 34:-2 33 96:0 96:1 139 32 113 136 10/1");
    EXPECT_EQ(FormWinGetRecNo(form.window), 7u);
    EXPECT_EQ(user.Field("Memo"), "");
}

TEST_F(WindowTest, StaysOnItsRecordAfterASave) {
    Open();
    user.Type("Memo", "rent");
    // The save gives the record number 9 and the restart names 3. With kButtonKeepSaved the saved
    // number has to win.
    form.acts[kFormSave] = [this] { FormWinSetRecNoAndTxnView(form.window, 9, TVIEW_TRANSFER); };
    form.acts[kFormRestart] = [this] { FormWinSetRecNoAndTxnView(form.window, 3, TVIEW_TRANSFER); };
    ScriptThread::Step(
        [this] { FormMgrPostBtnClick(form.window->manager, kClickRecordAndRestart, kButtonKeepSaved, 0); });
    EXPECT_EQ(FormWinGetRecNo(form.window), 9u);
}

// --- Closing ---

TEST_F(WindowTest, AsksBeforeEditsAreLeft) {
    Open();
    user.Type("Memo", "rent");
    form.TakeLog();
    form.answers[kFormQueryClose] = kStay;
    user.Close();
    // Closing the window gives the code 0 where a button gives its own, and the mark shows that
    // the last argument was not 0. After kStay nothing is saved.
    EXPECT_EQ(form.TakeLog(), "64 14 58:0!");
    ASSERT_FALSE(form.isDestroyed);
    form.answers[kFormQueryClose] = kGoAhead;
    user.Close();
    EXPECT_EQ(form.TakeLog(), "64 14 58:0! 89 88 2 3:0 90 14 5 105 29");
}

TEST_F(WindowTest, CancelStoresWhatIsValidAndRecordsNothingWithoutTheRest) {
    Open();
    form.answers[kFormQueryClose] = kStay;
    // Types without leaving the field, so the text is not yet stored when Cancel is clicked. It is
    // stored then, although the form answers that it stays.
    ScriptThread::Step([this] { Input::Type(Object(3), "half"); });
    user.Click("Cancel");
    EXPECT_EQ(form.memo.value, "half");
    // This text can't be stored as an amount. While the form stays there is no message, and the
    // field keeps what was typed.
    ScriptThread::Step([this] { Input::Type(Object(2), "no amount"); });
    user.Click("Cancel");
    EXPECT_EQ(user.Message(), "");
    EXPECT_EQ(user.Field("Amount"), "no amount");
    // Going ahead would record the form, so now the amount has to be valid and the message comes.
    form.answers[kFormQueryClose] = kGoAhead;
    user.Click("Cancel");
    user.ExpectMessage("\"no amount\" is not an amount");
    user.Answer("OK");
    // Nothing is recorded on this way out, so the bad amount no longer holds the window.
    form.answers[kFormQueryClose] = kLeaveWithoutRecording;
    user.Click("Cancel");
    EXPECT_TRUE(form.isDestroyed);
}

TEST_F(WindowTest, IsKeptHiddenAndEmptiedForTheNextOne) {
    Open();
    form.answers[kFormClose] = kCloseKeptHidden;
    // The form restarts and hides itself inside its own close event, and its answer tells the
    // engine to leave the window alive.
    form.acts[kFormClose] = [this] {
        FormMgrPostBtnClick(form.window->manager, kClickRestart, kButtonNew, 0);
        ShowWindow(form.window->handle, kShowHide);
    };
    form.TakeLog();
    user.Close();
    // The record is loaded anew after 5, and the events 105 and 29 of a real end are missing.
    EXPECT_EQ(form.TakeLog(), "64 14 5 34:-2 33 96:0 96:1 139 32 113 136 78:0");
    EXPECT_FALSE(form.isDestroyed);
    EXPECT_EQ(FrontFormWindow(), nullptr);
    // A hidden window still counts as open, though it can't be the front one.
    EXPECT_EQ(OpenFormWindows().size(), 1u);
}

TEST_F(WindowTest, SurvivesWhateverAHandlerDoesToIt) {
    // Four ways in which a handler can end its own window: abort, close, a message sent to it and
    // a posted click.
    const std::function<void(TestForm&)> kEnds[] = {
        [](TestForm& form) { FormWinAbort(form.window); },
        [](TestForm& form) { FormWinClose(form.window, kCloseWithoutAsking, 0); },
        [](TestForm& form) { SendMessageA(form.window->handle, kWmCloseNow, 0, 0); },
        [](TestForm& form) { FormMgrPostBtnClick(form.window->manager, kClickCancel, 0, kObjCancel); },
    };
    const FormEventType kEvents[] = {kFormIsEditable, kFormValidateField, kFormDataChanged, kFormObjLeft,
                                     kFormObjClick,   kFormIsDirty,       kFormQueryClose,  kFormSave,
                                     kFormRestart,    kFormGetData};
    for (const auto& end : kEnds) {
        for (FormEventType event : kEvents) {
            // Ended and made again in the same place, so each of the 4 * 10 passes starts with an
            // empty log and no acts. The former window must be gone by now, since it pointed at
            // this form.
            form.~TestForm();
            new (&form) TestForm;
            Open();
            // Set after Open, so the events of the opening don't run it.
            form.acts[event] = [&] {
                end(form);
                // The window may end only after the handler has returned. The engine is still
                // working with it here.
                EXPECT_FALSE(form.isDestroyed);
            };
            // Typing, leaving the field, clicking OK and restarting follow one another until one
            // of them raises the event in question. After that the later steps are skipped, since
            // there is no window to use.
            ScriptThread::Step([this] { Input::Type(Object(3), "rent"); });
            ScriptThread::Step([this] {
                if (!form.isDestroyed) Input::MoveFocus(form.window, false);
            });
            ScriptThread::Step([this] {
                if (!form.isDestroyed) FormMgrPostBtnClick(form.window->manager, 0, kObjOk, 0);
            });
            ScriptThread::Step([this] {
                if (!form.isDestroyed) FormWinRestart(form.window);
            });
            EXPECT_TRUE(form.isDestroyed) << "event " << event;
        }
    }
}

// --- Posted clicks ---

TEST_F(WindowTest, DropsAPostedClickThatWouldDoTheSameAgain) {
    Open();
    user.Type("Memo", "rent");
    form.answers[kFormObjClick] = Answer(kClickRecordAndRestart, kButtonNew);
    // Refusing at 89 keeps the window and its edits, so a second try would show as another "14
    // 58:-2 89".
    form.answers[kFormPreLockValidate] = 1;
    form.acts[kFormObjClick] = [this] {
        // Posts from inside the click the very thing that the answer below asks for as well. It
        // must be done once.
        FormMgrPostBtnClick(form.window->manager, kClickRecordAndRestart, kButtonNew, 0);
    };
    form.TakeLog();
    user.Click("63");
    EXPECT_EQ(form.TakeLog(), "67/63 13/63 14 58:-2 89");
}

TEST_F(WindowTest, ActsAtOnceOnAClickFromOutside) {
    Open();
    ScriptThread::Step([this] {
        // The log is emptied and read inside one step, which proves that the click was worked
        // before the call returned. It is not a button's click, so 67 and 13 are missing.
        form.TakeLog();
        FormMgrPostBtnClick(form.window->manager, kClickRecordAndRestart, kButtonNew, 0);
        EXPECT_EQ(form.TakeLog(), "14 34:-2 33 96:0 96:1 139 32 113 136");
    });
}

// --- Modal windows and questions ---

TEST_F(WindowTest, AModalWindowReturnsWithItsButton) {
    TestForm dialog;
    // Starts as the other button, so that kObjOk can only have come from the dialog.
    int16_t result = kObjCancel;
    FormWinTag* answer = nullptr;
    bool hasReturned = false;
    Open();
    form.acts[kFormObjClick] = [&] {
        // Does not return before the dialog is closed, so this handler stays halfway while the
        // test goes on. Everything it refers to has to last until then.
        answer = FormWinCreate(TestModule(), 100, &TestForm::Proc, nullptr, form.window->handle, &dialog, 1,
                               &result, dialog.Fields());
        hasReturned = true;
    };
    // The click is finished with the act, and the engine does nothing more for the form behind.
    form.answers[kFormObjClick] = kClickHandled;
    user.Click("Save & New");
    ASSERT_EQ(FrontFormWindow(), dialog.window);
    EXPECT_FALSE(hasReturned);
    // The window behind takes no typing while the dialog is open: nothing is stored, and the field
    // does not even start.
    ScriptThread::Step([this] { Input::Type(Object(3), "behind the dialog"); });
    EXPECT_EQ(form.memo.stored, 0);
    EXPECT_FALSE(Object(3)->isTyping);

    user.Click("Save & Close");
    EXPECT_TRUE(hasReturned);
    EXPECT_EQ(result, kObjOk);
    // A modal window is gone when the call returns, so it gives null and leaves the button in
    // result.
    EXPECT_EQ(answer, nullptr);
    EXPECT_TRUE(dialog.isDestroyed);
}

TEST_F(WindowTest, AQuestionWaitsForItsAnswerAndKeepsTheWindowFromBeingUsed) {
    Open();
    int32_t answer = -1;
    form.answers[kFormObjClick] = kClickHandled;
    form.acts[kFormObjClick] = [&] {
        // Waits here for the box, so answer keeps its -1 until a button is pressed.
        answer = MessageContextContainer(__FILE__, __LINE__, __func__)
                     .YesNoMsgO(TestModule(), 1, "Sure?", "Go on?");
    };
    user.Click("63");
    user.ExpectMessage("Go on?");
    EXPECT_THROW(user.Type("Memo", "meanwhile"), User::Error);
    // A button that the box doesn't have is an error for the test, and the box stays.
    EXPECT_THROW(user.Answer("Perhaps"), User::Error);
    EXPECT_EQ(answer, -1);
    user.Answer("No");
    EXPECT_EQ(answer, 0);
    EXPECT_EQ(user.Message(), "");
}

}  // namespace
