// A form window from its creation to its end. Each stage is one function that names its steps; the forms rely
// on their order.

#include <algorithm>
#include <map>
#include <utility>

#include "host/books/hostservices/frame.h"
#include "host/ground/base/messageloop.h"
#include "host/ground/base/window.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/firstusetips.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/sidepane.h"
#include "host/screen/screenengine/view.h"

namespace {

// Answers by which a form refuses: the first to kFormCreate, the second to kFormGetData.
constexpr int64_t kGivenUp = 1, kFailed = 1;

FormWinTag* g_active = nullptr;  // which window was told last that it is in front
// Keyed by address, so Forget must erase the entry before the record is deleted; a later window at
// the same address would inherit it otherwise.
std::map<const FormWinTag*, Arrival> g_arrivals;

// Lets the window's main manager use the window's own procedure, which expects the window where a
// manager's procedure gets the manager. Without a procedure every event is answered 0.
int64_t PassToWindow(FormMgrTag* manager, FormEventType event, FormObjTag* object, int16_t objId, int64_t d1,
                     int64_t d2) {
    FormWinTag* window = manager->window;
    return window->procedure ? window->procedure(window, event, object, objId, d1, d2) : 0;
}

// --- What the rest of the program sends to the window ---

void Describe(const FormWinTag* window, WindowDescription& what) {
    constexpr int32_t kFormKind = 10;
    what = {kFormKind, window->layout, window->module};
}

constexpr WPARAM kCloseBoxCommand = 0xF060;

// Messages reach the form through here. A handle that belongs to no form window is answered 0, the
// same as a message that is not known. Of the system commands only the close box has an effect.
LRESULT AnswerWindowMessage(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
    FormWinTag* window = FormWinHandleFromWindow(handle);
    if (!window) return 0;
    switch (message) {
        case kWmFormEvent:
            return SendToActivePart(window, FormEventType(wParam), lParam);
        case kWmDescribe:
            return Describe(window, *reinterpret_cast<WindowDescription*>(lParam)), 1;
        case kWmHighlighted:
            return SendToActivePart(window, FormEventType(message), lParam);  // lists know
        case kWmClose:
            return UseCloseBox(window), 0;
        case kWmSysCommand:
            if (wParam == kCloseBoxCommand) UseCloseBox(window);
            return 0;
        case kWmCloseNow:
            return EndWindowAtOnce(window), 0;
        default:
            return 0;
    }
}

// --- Steps of the creation ---

FormWinTag* MakeRecord(const NewFormWindow& wanted) {
    auto* window = new FormWinTag;
    window->procedure = wanted.procedure;
    window->module = wanted.module;
    window->layout = wanted.layout;
    // If just one of the two is given, it serves as both, so a procedure finds its data by either
    // way.
    window->refCon = wanted.refCon ? wanted.refCon : wanted.data;
    window->dataHandle = wanted.data ? wanted.data : wanted.refCon;
    window->isModal = wanted.isModal;
    window->result = wanted.result;
    window->hasTxnView = wanted.hasTxnView;
    window->recNum = wanted.recNum;
    window->view = wanted.view;

    window->manager = new FormMgrTag;
    window->manager->window = window;
    window->manager->procedure = &PassToWindow;
    window->manager->refCon = window->refCon;
    window->manager->dataHandle = window->dataHandle;

    // The client area holds the open windows that people go back and forth between; a modal one stands before
    // them.
    HWND parent = wanted.isModal ? GetKXFrameWind() : GetKXClientWind();
    window->handle = NewHostWindow(parent, &AnswerWindowMessage, &window->handleData);
    // Stays hidden until ShowFirstTime, when the fields have been read.
    ShowWindow(window->handle, kShowHide);
    window->bar = std::make_unique<CKXNavBar>(window->handle);
    if (const ResourceNode* layout = FindResource(wanted.module, kResLayouts, wanted.layout)) {
        window->title = layout->Text("title").c_str();
    }
    return window;
}

// The form adds its buttons first; the view is told afterwards, when the bar is complete.
void FillBar(FormWinTag* window) {
    SendEvent(window->manager, kFormFillBar, reinterpret_cast<int64_t>(window->bar.get()));
    GetEngineView().WindowChanged(window);
}

// Runs once, after kFormCreate and before the first record is loaded, so sub-forms are ready and
// values are watched when data arrives.
void PrepareParts(FormWinTag* window) {
    for (SubFormTag* subForm : AllSubForms(window->manager)) ReadySubForm(subForm);
    WatchValues(window->manager);
    SendEvent(window->manager, kFormSubscribe);
    FillCommands(window);
    FillBar(window);
}

void TellSubForms(FormWinTag* window, FormEventType event) {
    for (SubFormTag* subForm : ActiveSubForms(window->manager)) SendEvent(subForm->manager.get(), event);
}

// Stands in for ReadValues in a read-only window: typed text, shown text, checks and table rows
// all go, so nothing of the record before remains visible.
void ShowEmpty(FormMgrTag* manager) {
    for (const auto& object : manager->objects) {
        DropTyped(object.get());
        object->shown.Empty();
        object->isChecked = false;
        if (object->table) TableSetTotRows(object->table, 0);
    }
}

void TellFocus(FormWinTag* window) {
    FormObjTag* focused = FocusedObject(window);
    SendEvent(focused, kFormObjFocus);
    // The handler of the focus event may have moved the focus; the table is entered only if it
    // still has it.
    if (focused && focused->table && FocusedObject(window) == focused) EnterTable(focused->table, false);
}

// Tries in turn the present focus (if it is to be kept), the object the form asked for, and the
// head of the focus chain. While the window is still being created the focus is set without an
// event; ShowFirstTime sends it later.
void GiveFocus(FormWinTag* window, FormObjTag* first, bool keepFocus) {
    FormObjTag* present = FocusedObject(window);
    if (keepFocus && present && CanTakeFocus(present)) return;
    std::vector<FormObjTag*> chain = FocusChain(window);
    if (!first || !CanTakeFocus(first)) first = chain.empty() ? nullptr : chain.front();
    first = WhereToBegin(first);
    if (present == first) return;
    SetFocused(window, first);
    if (window->stage == FormWinTag::kOpen) TellFocus(window);
}

// Used for the first record and after every restart. The form fetches its data, may set values
// before and after the fields are read, then brings its bar up to date and names the first field.
// The focus comes last, since which objects can take it may depend on what was loaded.
void LoadRecord(FormWinTag* window, bool keepFocus) {
    FormMgrTag* manager = window->manager;
    DropAllTyped(window);
    // Holds until ReadWindow clears it, just before the values are read.
    window->isLoading = true;
    window->isReadOnly = false;  // unless the form finds out otherwise
    // A form that can't get its data leaves a read-only window, which ReadWindow then shows empty.
    if (SendEvent(manager, kFormGetData) == kFailed) window->isReadOnly = true;
    SendEvent(manager, kFormInitValues, kBeforeFieldsRead);
    ReadWindow(window);
    SendEvent(manager, kFormInitValues, kAfterFieldsRead);
    if (SendEvent(manager, kFormReloadBar) != 0) FillBar(window);
    int16_t first = int16_t(SendEvent(manager, kFormFirstObj));
    SendEvent(manager, kFormRestarted);
    SendEvent(manager, kFormSaveButtons);
    GiveFocus(window, FindObject(manager, first), keepFocus);
    GetEngineView().WindowChanged(window);
}

void ShowFirstTime(FormWinTag* window) {
    SendEvent(window->manager, kFormFirstSetup);
    // The setup handler may have ended the window; then it must not be shown or marked open again.
    if (!IsOpen(window)) return;
    window->stage = FormWinTag::kOpen;
    GetEngineView().WindowOpened(window);  // gives it a place, and its size when that is not the layout's
    ShowWindow(window->handle, kShow);
    BringWindowToTop(window->handle);
    // Activation is told before the focus, so a form hears that it is in front before one of its
    // fields is entered.
    TellActivation();
    TellFocus(window);
    NoteOpened(window);
    SendEvent(window->manager, kFormShown);
    if (IsOpen(window)) OfferFirstUseTip(window);
}

// --- Steps of the end ---

std::vector<FormMgrTag*> AllManagers(FormWinTag* window) {
    // Sub-forms come before the window's own manager. DestroyWindow relies on it: the parts get
    // kFormDestroy while the main form still has its data.
    std::vector<FormMgrTag*> managers;
    for (SubFormTag* subForm : AllSubForms(window->manager)) managers.push_back(subForm->manager.get());
    managers.push_back(window->manager);
    return managers;
}

void FreeRows(FormWinTag* window) {
    for (FormMgrTag* manager : AllManagers(window)) {
        for (const auto& object : manager->objects) {
            if (object->table) FreeTableRows(object->table);
        }
    }
}

// The last step of both ways to end. The view hears of it while the record is still whole, and
// commands and bar go before the handle they were made with. Setting isGone ends the loop of a
// modal window; after the delete nobody may use the pointer.
void Forget(FormWinTag* window) {
    GetEngineView().WindowGone(window);
    window->stage = FormWinTag::kDestroyed;
    window->commands.reset();
    window->bar.reset();
    FreeHostWindow(window->handle);
    // Otherwise the next TellActivation would send an event to a deleted window.
    if (g_active == window) g_active = nullptr;
    NoteUse(window);
    *window->isGone = true;
    delete window;
}

// The creator learns of it by its null and deletes its form: there is no event 29.
void GiveUp(FormWinTag* window) {
    window->stage = FormWinTag::kClosing;
    FreeRows(window);
    Forget(window);
}

void DestroyWindow(FormWinTag* window) {
    window->stage = FormWinTag::kClosing;
    ShowWindow(window->handle, kShowHide);
    {
        // This guard refers to the window, so its block must end before Forget deletes the record.
        WindowAtWork atWork(window);
        SendLastEvent(window->manager, kFormUnsubscribe);
        for (FormMgrTag* manager : AllManagers(window)) UnwatchValues(manager);
        // Rows go before kFormDestroy is sent, so a handler of that event can't count on them.
        FreeRows(window);
        for (FormMgrTag* manager : AllManagers(window)) SendLastEvent(manager, kFormDestroy);
    }
    Forget(window);
    TellActivation();
}

// For a window whose handlers may still be running. It is hidden and marked as closing at once,
// but the record lives until the request is carried out. Requests that were waiting are dropped
// first, so none of them acts on a closing window.
void DestroyAfterHandlers(FormWinTag* window) {
    window->stage = FormWinTag::kClosing;
    ShowWindow(window->handle, kShowHide);
    window->requests.clear();
    RequestOfWindow(window, [window] { DestroyWindow(window); });
}

FormWinTag* RunModal(FormWinTag* window) {
    // A share of its own, because the window is deleted while this loop runs and the flag must
    // outlive it.
    std::shared_ptr<bool> isGone = window->isGone;
    MessageLoop::RunUntil([isGone] { return *isGone; });
    // The record no longer exists, so there is no window to hand back.
    return nullptr;
}

const FormWinTag* FrontThatRecords() {
    const std::vector<FormWinTag*> windows = OpenFormWindows();
    const auto front = std::ranges::find_if(
        windows, [](const FormWinTag* window) { return RecordsMoney(window) && !window->IsHidden(); });
    return front == windows.end() ? nullptr : *front;
}

void FollowWindowOrder(HWND handle) {
    if (FormWinTag* window = FormWinHandleFromWindow(handle)) {
        GetEngineView().WindowChanged(window);
    } else {
        GetEngineView().ArrowChanged(handle);
    }
    // Posted rather than called, so that form handlers don't run in the middle of the change.
    // Several changes in a row do no harm: TellActivation returns when the front is the same as
    // before.
    MessageLoop::Post(&TellActivation);
}
// Registers the callback when the program's statics are set up; the comma only supplies a value
// for the constant.
const bool kFollowing = (OnWindowChanged(&FollowWindowOrder), true);

}  // namespace

// Builds, fills and shows a window. The result is null when the form refuses, and also for a modal
// window, since the call returns only after that one has ended; its outcome comes through
// wanted.result.
FormWinTag* OpenFormWindow(const NewFormWindow& wanted, const std::vector<FieldEntry>& fields) {
    FormWinTag* window = MakeRecord(wanted);
    bool isMade = false;
    {
        // The block ends before GiveUp deletes the window and before the modal loop starts, so the
        // window doesn't count as at work for as long as it is open.
        WindowAtWork atWork(window);
        FormMgrTag* manager = window->manager;
        // The form gets kFormCreate only if all objects could be built, so its handler can look
        // them up.
        isMade = BuildObjects(manager, wanted.module, wanted.layout, fields) &&
                 SendEvent(manager, kFormCreate, reinterpret_cast<int64_t>(wanted.data)) != kGivenUp;
        if (isMade) {
            PrepareParts(window);
            if (!window->hasTxnView) SendEvent(manager, kFormRestart, kButtonPlainRestart);
            LoadRecord(window, true);
            ShowFirstTime(window);
        }
    }
    if (!isMade) {
        GiveUp(window);
        return nullptr;
    }
    return window->isModal ? RunModal(window) : window;
}

// Menu commands and undo belong to the tab the user is on: the first object with an active tab
// gets them. Every other event, and these two in a window without tabs, goes to the main manager.
int64_t SendToActivePart(FormWinTag* window, FormEventType event, int64_t d1) {
    if (event == kFormMenuCommand || event == kFormUndo) {
        for (const auto& object : window->manager->objects) {
            SubFormTag* tab = object->subTabs ? object->subTabs->GetActive() : nullptr;
            if (tab) return SendEvent(tab->manager.get(), event, d1);
        }
    }
    return SendEvent(window->manager, event, d1);
}

// The map is made once and then emptied and refilled, so a pointer to it stays good across
// refills.
void FillCommands(FormWinTag* window) {
    if (!window->commands) window->commands = std::make_unique<KXCommandMap>(window->handle);
    window->commands->Clear();
    SendEvent(window->manager, kFormCommands, reinterpret_cast<int64_t>(window->commands.get()));
}

void ReadWindow(FormWinTag* window) {
    WindowAtWork atWork(window);
    TellSubForms(window, kFormBeforeRead);
    // Cleared after the sub-forms have prepared themselves but before values are read, so code
    // that runs during the reading no longer sees a window that is loading.
    window->isLoading = false;
    for (FormMgrTag* manager : ActiveManagers(window->manager)) {
        if (window->isReadOnly) {
            ShowEmpty(manager);
        } else {
            ReadValues(manager);
        }
    }
    TellSubForms(window, kFormAfterRead);
}

static void ScrollToTop(FormWinTag* window) {
    for (FormMgrTag* manager : ActiveManagers(window->manager)) {
        for (const auto& object : manager->objects) {
            if (object->table && object->table->hList) object->table->hList->top = 0;
        }
    }
}

// Moves an open window on to another record or reads its own again. The form picks the record in
// its kFormRestart handler, and LoadRecord then shows it.
void RestartWindow(FormWinTag* window, int16_t code, bool keepFocus) {
    if (!IsOpen(window)) return;
    WindowAtWork atWork(window);
    // Noted before the event, because its handler may set both to something else.
    const uint32_t recNum = window->recNum;
    const TViewType view = window->view;
    SendEvent(window->manager, kFormRestart, code);
    // After a save the window stays on its record, whatever number the form keeps for another one.
    if (code == kButtonKeepSaved) {
        window->recNum = recNum;
        window->view = view;
    }
    bool isOtherRecord = code == kButtonNew || code == kButtonNext || code == kButtonPrevious;
    if (isOtherRecord) ScrollToTop(window);
    // A different record begins at its first field: with kButtonNext a wish to keep the focus
    // turns false. Any other code leaves the caller's choice.
    keepFocus &= !isOtherRecord;
    LoadRecord(window, keepFocus);
    if (!keepFocus) NoteOpened(window);
}

// The speaker, the window's manager or that of a part, hears kFormClose and decides: the window is
// either kept for later use or destroyed once the handlers are done.
void EndWindow(FormWinTag* window, FormMgrTag* speaker, int16_t button) {
    if (!IsOpen(window)) return;
    WindowAtWork atWork(window);
    // Asked before the close event, as afterwards another window may be in front. Closing one
    // further back uncovers nothing.
    const bool uncoversNext = window == FrontThatRecords();
    window->manager->busy |= kBusySaving;
    if (SendEvent(speaker, kFormClose) == kCloseKeptHidden) {
        LeaveSidePane(*window->manager);
        // A window that is kept will be used again, so the mark must come off; one that is
        // destroyed keeps it to the end.
        window->manager->busy &= uint8_t(~kBusySaving);
    } else {
        // Without a button (0) the caller's value stays as it was.
        if (window->result && button) *window->result = button;
        DestroyAfterHandlers(window);
    }
    const FormWinTag* uncovered = uncoversNext ? FrontThatRecords() : nullptr;
    if (uncovered) g_arrivals[uncovered] = Arrival::kUncovered;
}

bool RecordsMoney(const FormWinTag* window) {
    if (window->hasTxnView) return true;
    const ResourceNode* layout = FindResource(window->module, kResLayouts, window->layout);
    return layout && layout->Text("records") == "money";
}

// No entry means that the arrival is over, so NoteUse needs only to erase.
Arrival ArrivalOf(const FormWinTag* window) {
    const auto arrival = g_arrivals.find(window);
    return arrival == g_arrivals.end() ? Arrival::kIsOver : arrival->second;
}
void NoteOpened(const FormWinTag* window) {
    if (IsOpen(window) && RecordsMoney(window)) g_arrivals[window] = Arrival::kOpened;
}
void NoteUse(const FormWinTag* window) {
    g_arrivals.erase(window);
}
bool GoOnByEnter(FormWinTag* window) {
    // Read before the key is handled and put back afterwards, so that going through the fields by
    // Enter leaves a newly opened window in that state. An uncovered one is not restored.
    const bool isUnused = ArrivalOf(window) == Arrival::kOpened;
    const bool hasMoved = Input::Key(window, kKeyTab);
    if (isUnused) NoteOpened(window);
    return hasMoved;
}

// Here the form's answer to kFormClose is ignored, so it can't stay hidden instead. If handlers of
// this window are still running, the record has to outlast them and the end is put off.
void EndWindowAtOnce(FormWinTag* window) {
    if (IsOpen(window)) SendEvent(window->manager, kFormClose);
    if (window->running > 0) {
        DestroyAfterHandlers(window);
    } else {
        DestroyWindow(window);
    }
}

// Tells the window that lost the front place, then the one that gained it; when the front is
// unchanged nothing is sent.
void TellActivation() {
    FormWinTag* front = FrontFormWindow();
    if (front == g_active) return;
    // Stored before any event goes out, so a nested call from a handler compares with the new
    // front.
    FormWinTag* before = std::exchange(g_active, front);
    if (IsOpen(before)) SendEvent(before->manager, kFormActivate, 0);
    // The handler of the other window may have changed the front; then a nested call has already
    // told the right one.
    if (IsOpen(front) && g_active == front) SendEvent(front->manager, kFormActivate, 1);
}
