/*
 * Gives tests a form procedure that records events, and values that count what is stored in them.
 * Proc finds its TestForm through the window's refcon, writes the event into the log, runs the act
 * set for it, and then returns the test's answer or the usual one. The values reach the engine
 * through binders that point back at them, so a TestForm must stay at its address while its window
 * lives. Tests set acts and answers before they cause an event, and read the log after it.
 */
#pragma once
// A small form with four values. It writes down what the engine tells it and answers as the test wants.

#include <functional>
#include <map>
#include <string>

#include "host/books/commonkit/advisorsite.h"
#include "host/books/commonkit/datetype.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/baltype.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "tests/support/places.h"

// The module is made on the first call and shared by later ones.
inline HINSTANCE TestModule() {
    static const HINSTANCE module = NewModule("engine tests", SourcePath("tests/engine/res"));
    return module;
}

// One bound value that can be told to refuse.
template <class T>
struct TestValue {
    T value{};
    // What Validate returns for whatever value it is given. Set does not look at it, so a refusal
    // holds only if Validate is asked first.
    HRESULT refusal = kOk;
    int stored = 0;
    CSimpleAdvisorSite advisors;

    const T& Get() { return value; }
    HRESULT Validate(const T&) { return refusal; }
    // The value is changed before the advisors are told, so they read the new one. The advisor
    // passed as except is left out.
    HRESULT Set(const T& newValue, CBFunctor0 except) {
        value = newValue;
        ++stored;
        advisors.AdviseAllExcept(except);
        return kOk;
    }
    void Advise(CBFunctor0 changed) { advisors.Advise(changed); }
    void Unadvise(CBFunctor0 changed) { advisors.Unadvise(changed); }
    FOBinder<T>* NewBinder() {
        return MakeBinder<T>(this, &TestValue::Get, &TestValue::Set, &TestValue::Validate, &TestValue::Advise,
                             &TestValue::Unadvise);
    }
};

struct TestForm {
    TestValue<DateType32> date;
    TestValue<BalType> amount;
    TestValue<Util::TString> memo;
    TestValue<bool> toPrint;

    std::string log;                            // "33 96 …": the events since the test last looked
    // An answer set here replaces UsualAnswer entirely, along with its care for isDirty: with an
    // answer for kFormSave, isDirty stays as it was.
    std::map<int, int64_t> answers;             // by event
    std::map<int, std::function<void()>> acts;  // done while the event is handled
    bool isDirty = false;                       // since a value was stored, until event 3 or 16
    bool isDestroyed = false;
    FormWinTag* window = nullptr;

    std::vector<FieldEntry> Fields() {
        return {{1, kFieldDate, date.NewBinder()},
                {2, kFieldAmount, amount.NewBinder()},
                {3, kFieldLongText, memo.NewBinder()},
                {4, kFieldCheck, toPrint.NewBinder()}};
    }

    std::string TakeLog() {
        // Takes off the blank that Note puts after the last event, so tests can compare with plain
        // text. The log is empty afterwards.
        if (!log.empty()) log.pop_back();
        return std::exchange(log, "");
    }

    static int64_t Proc(FormWinTag* window, FormEventType event, FormObjTag*, int16_t objId, int64_t d1,
                        int64_t d2) {
        auto* form = static_cast<TestForm*>(FormWinGetRefCon(window));
        // Set on each event, because the first ones arrive before the call that creates the window
        // has returned.
        form->window = window;
        form->Note(event, objId, d1, d2);
        if (event == kFormDestroy) form->isDestroyed = true;
        auto act = form->acts.find(event);
        // The act runs before the answer is looked up, so it can still set the answer to its own
        // event.
        if (act != form->acts.end()) act->second();
        auto answer = form->answers.find(event);
        return answer == form->answers.end() ? form->UsualAnswer(event) : answer->second;
    }

  private:
    int64_t UsualAnswer(FormEventType event) {
        if (event == kFormDataChanged) isDirty = true;
        if (event == kFormSave || event == kFormUndo) isDirty = false;
        // The usual answer is 1 to kFormQueryClose, which lets the window go on, the state of
        // isDirty to kFormIsDirty, and 0 to the rest.
        return event == kFormIsDirty ? isDirty : event == kFormQueryClose;
    }

    // With the object, and the button code where there is one.
    void Note(FormEventType event, int16_t objId, int64_t d1, int64_t d2) {
        if (event == kFormHasStaticText) return;  // asked whenever a field is shown
        log += std::to_string(event);
        if (objId) log += "/" + std::to_string(objId);
        // The code sits in the upper half of the low 32 bits, and the cast brings back its sign:
        // -2 * 0x10000 shifted by 16 gives -2, logged as "3:-2".
        if (event == kFormSave) log += ":" + std::to_string(int16_t(d2 >> 16));
        if (event == kFormQueryClose) log += ":" + std::to_string(int16_t(d1 >> 16)) + (d2 ? "!" : "");
        if (event == kFormRestart || event == kFormInitValues || event == kFormActivate)
            log += ":" + std::to_string(d1);
        log += " ";
    }
};
