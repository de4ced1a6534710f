/*
 * Runs a wizard: one window whose panes are shown in turn, with buttons to go on, go back, cancel
 * and finish. The window's events come to static procedures that find the WizardWindow again
 * through its data handle or ref con, do the frame's share and pass most of them on to the
 * caller's CWizardIF. That object also holds the current pane and the window, and its answers
 * decide whether a step is taken. A pane is laid out when first entered and only refreshed after
 * that.
 */
#include "host/screen/screenengine/wizard.h"

#include <algorithm>
#include <sstream>

#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/subforms.h"

namespace {

constexpr int16_t kWizardLayout = 31300, kObjPanes = 1;
constexpr const char *kNextTitle = "&Next", *kFinishTitle = "&Finish";

}  // namespace

// The panes are the tabs of a sub-tab control without a strip.
class WizardWindow {
  public:
    WizardWindow(HINSTANCE module, const ResourceNode& resource, CWizardIF* wizard,
                 const std::vector<std::vector<FieldEntry>>& fields)
        : m_module(module), m_title(resource.Text("title")), m_wizard(wizard), m_fields(fields) {
        std::istringstream panes(resource.Text("panes"));
        // The text holds numbers with blanks between: "101 102 103" gives three panes. Reading
        // stops at the first thing that is no number.
        for (int16_t pane = 0; panes >> pane;) m_panes.push_back(pane);
    }

    // There must be at least one pane and exactly one list of fields for each; otherwise no window
    // is made and the answer is false. The result is read after the window has ended, and m_window
    // is cleared because it would point to a deleted record.
    bool Run() {
        if (KX_VERIFY(!m_panes.empty() && m_panes.size() == m_fields.size())) {
            FormWinCreate(GetKXWinInstance(), kWizardLayout, &Procedure, this, nullptr,
                          m_wizard->GetWindowRefCon(), 1, nullptr,
                          {{kObjPanes, FieldEntry::SubTabs(&TabsProcedure)}});
        }
        FreeBindersOfUnseenPanes();
        m_wizard->m_window = nullptr;
        return m_isFinished;
    }

    CWizardIF* GetWizard() const { return m_wizard; }

  private:
    // Clicks, the close box and the help topic are settled here and don't reach the wizard's own
    // procedure. Creation and first setup are handled here first and then passed on.
    static int64_t Procedure(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t id,
                             int64_t d1, int64_t d2) {
        auto* self = static_cast<WizardWindow*>(FormWinGetDataHandle(window));
        if (event == kFormObjClick) return uint16_t(self->Click(id));
        if (event == kFormIsResetAction && id == kObjPrevious)
            StoreValidTyped(window, RefusedText::kIsDropped);
        // The close box takes the same way as Cancel, so the wizard can refuse it too.
        if (event == kFormCloseBox) return self->Click(kObjCancel), 1;
        if (event == kFormHelpTopic) {
            const ResourceNode* pane = FindResource(self->m_module, kResLayouts, self->m_wizard->m_pane);
            *reinterpret_cast<Util::TString*>(d1) = pane->Text("help").c_str();
            return 1;
        }
        if (event == kFormCreate) self->Create(window);
        if (event == kFormFirstSetup) {
            self->m_wizard->OnFirstTimeSetup();
            self->BeginPane(true);
        }
        return self->m_wizard->UserFormProc(window, event, object, id, d1, d2);
    }

    // Gives the panes their procedure and hands each new sub-form the tab control's data handle,
    // from which PaneProcedure gets the WizardWindow.
    static int64_t TabsProcedure(SubTabTag* tabs, SubTabMsgType message, int16_t, int64_t value, int64_t) {
        if (message == kSubTabGetProcedure) *reinterpret_cast<SubFormProc*>(value) = &PaneProcedure;
        if (message == kSubTabMake)
            SubFormSetRefCon(reinterpret_cast<SubFormTag*>(value), FOSubGetDataHandle(tabs));
        return 0;
    }

    // Clicks and changes are reported through their own methods first; the wizard's procedure then
    // still sees every event, and its answer is the one that counts.
    static int64_t PaneProcedure(FormMgrTag* pane, FormEventType event, FormObjTag* object, int16_t id,
                                 int64_t d1, int64_t d2) {
        auto* self = static_cast<WizardWindow*>(SubFormGetRefConFromFormMgr(pane));
        CWizardIF* wizard = self->m_wizard;
        if (event == kFormSubFormLayout) self->LayOut(reinterpret_cast<SubFormTag*>(d2));
        if (event == kFormObjClick) wizard->OnButtonClick(pane, id);
        if (event == kFormDataChanged) wizard->OnDataChanged(pane, id);
        return wizard->UserSubFormProc(pane, event, object, id, d1, d2);
    }

    SubTabTag* Tabs() const { return FormWinGetObjHandle(m_wizard->m_window, kObjPanes)->subTabs; }
    // A number that is not in the list gives m_panes.size(), so test the result before using it as
    // an index, as Enter does.
    size_t IndexOf(int16_t pane) const { return size_t(std::ranges::find(m_panes, pane) - m_panes.begin()); }
    bool IsOnLast() const { return m_wizard->m_pane == m_panes.back(); }

    void Create(FormWinTag* window) {
        // Must come first, since Tabs() finds the control through it.
        m_wizard->m_window = window;
        FormWinSetTitle(window, m_title.c_str());
        FormWinSetDefButton(window, kObjNext);
        GrowForPanes(window->manager);
        SubTabTag* tabs = Tabs();
        tabs->tabs = m_panes;
        tabs->titles.resize(m_panes.size());
        tabs->subForms.resize(m_panes.size());
        // Set before the tab is activated, because LayOut takes from it which pane to build.
        m_wizard->m_pane = m_panes.front();
        FOSubTabSetActiveTab(tabs, m_panes.front(), 0);
    }

    // Makes the frame large enough for the largest pane, so its size needn't change between steps.
    // With a frame 300 high whose pane area ends at 250, 50 stay below; a pane 280 high then asks
    // for 330. The frame never gets smaller than its own layout.
    void GrowForPanes(FormMgrTag* frame) const {
        const int32_t below = frame->height - FormMgrGetObjRect(frame, kObjPanes).bottom;
        int32_t width = frame->width, height = frame->height;
        for (const int16_t pane : m_panes) {
            const ResourceNode* layout = FindResource(m_module, kResLayouts, pane);
            if (!layout) continue;
            width = std::max(width, layout->Number("width"));
            height = std::max(height, layout->Number("height") + below);
        }
        SizeObjects(frame, width, height);
        frame->minWidth = width;
        frame->minHeight = height;
        // The enlarged places become the layout, from which ShowButtons takes the normal width of
        // the main button.
        for (const auto& object : frame->objects) object->layoutRect = object->rect;
    }

    void LayOut(SubFormTag* subForm) {
        const int16_t pane = m_wizard->m_pane;
        m_made.push_back(pane);
        KX_VERIFY(SubFormSetOffsets(subForm, m_module, pane, 0, m_fields[IndexOf(pane)]) == 0);
    }

    // Field lists of panes that were laid out are left alone; the binders of all others are
    // deleted here. That includes every list when Run made no window, even those beyond the number
    // of panes.
    void FreeBindersOfUnseenPanes() const {
        for (size_t n = 0; n < m_fields.size(); ++n) {
            if (n < m_panes.size() && std::ranges::count(m_made, m_panes[n])) continue;
            for (const FieldEntry& field : m_fields[n]) delete field.place.binder;
        }
    }

    FormClickReturnType Click(int16_t button) {
        if (button == kObjNext) IsOnLast() ? Finish() : GoForward();
        if (button == kObjPrevious) GoBack();
        if (button == kObjCancel && m_wizard->OnCancel(m_wizard->m_pane)) FormWinAbort(m_wizard->m_window);
        return kClickHandled;
    }

    // The wizard may change the target through the pointer: from 101 in "101 102 103" it is
    // offered 102 and may write 103. The following entry exists, because on the last pane Click
    // calls Finish instead.
    void GoForward() {
        const int16_t pane = m_wizard->m_pane;
        int16_t next = m_panes[IndexOf(pane) + 1];
        if (m_wizard->OnValidatePane(pane) && m_wizard->OnNext(pane, &next)) Enter(next);
    }

    // Nothing is validated on the way back. There is an entry before this one because ShowButtons
    // disables the button on the first pane.
    void GoBack() {
        const int16_t pane = m_wizard->m_pane;
        int16_t previous = m_panes[IndexOf(pane) - 1];
        if (m_wizard->OnPrev(pane, &previous)) Enter(previous);
    }

    void Finish() {
        const int16_t pane = m_wizard->m_pane;
        // No pane follows, hence the null for OnNext: a wizard must not write through it here.
        if (m_isFinished || !m_wizard->OnValidatePane(pane) || !m_wizard->OnNext(pane, nullptr)) return;
        m_isFinished = m_wizard->OnFinish(pane) != 0;
        // Success closes the window by the same call as Cancel; only m_isFinished tells them
        // apart. If OnFinish answers 0, the window stays open.
        if (m_isFinished) FormWinAbort(m_wizard->m_window);
    }

    void Enter(int16_t pane) {
        FormWinTag* window = m_wizard->m_window;
        if (!KX_VERIFY(IndexOf(pane) < m_panes.size()) || !MoveFocusTo(window, nullptr)) return;
        // Asked before the tab is activated, since LayOut adds the pane to m_made.
        const bool isNew = !std::ranges::count(m_made, pane);
        m_wizard->m_pane = pane;
        FOSubTabSetActiveTab(Tabs(), pane, 1);
        if (!isNew) FormMgrRefresh(Tabs()->GetActive()->manager.get(), 1);
        BeginPane(isNew);
    }

    // Buttons are set before OnInitPane, so the wizard can still change them there. The first
    // field is chosen after it, when the pane has its contents.
    void BeginPane(bool isNew) {
        FormMgrTag* pane = Tabs()->GetActive()->manager.get();
        ShowButtons();
        m_wizard->OnInitPane(pane, m_wizard->m_pane);
        if (isNew) SendEvent(pane, kFormPaneShown);
        FormMgrSelectFirstObj(pane, 0, 2);
        FormWinTag* window = m_wizard->m_window;
        const FormObjTag* focused = FocusedObject(window);
        // A pane that is only read leads on, not back.
        if (!focused || focused->manager == window->manager)
            MoveFocusTo(window, FormWinGetObjHandle(window, kObjNext));
        if (focused && focused->table) EnterTable(focused->table, false);
    }

    // The main button grows to the left, and Back gives way.
    void ShowButtons() const {
        FormWinTag* window = m_wizard->m_window;
        FormObjTag* next = FormWinGetObjHandle(window, kObjNext);
        char custom[CWizardIF::kButtonTitleSize] = "";
        int16_t width = 0;
        const bool isCustom =
            IsOnLast() && m_wizard->GetHasCustomFinishBtnTitle(m_wizard->m_pane, custom, width);
        const char* title = isCustom ? custom : IsOnLast() ? kFinishTitle : kNextTitle;
        FormWinSetObjTitle(window, kObjNext, title);
        RECT place = next->rect;
        place.left = place.right - std::max<int32_t>(width, next->layoutRect.right - next->layoutRect.left);
        // Back moves by as much as the left edge of Next will, so this has to happen before Next
        // gets its new place. With Next from 325 to 400 and a wanted width of 120, its left edge
        // becomes 280 and Back moves by -45; a normal title later moves both back by 45.
        FMOffsetObjRect(window->manager, kObjPrevious, place.left - next->rect.left, 0);
        FormObjPosition(next, place);
        FormWinSetObjEnabled(window, kObjPrevious, m_wizard->m_pane != m_panes.front());
    }

    HINSTANCE m_module;
    std::string m_title;
    CWizardIF* m_wizard;
    // Only a reference: the caller's lists must last until Run returns.
    const std::vector<std::vector<FieldEntry>>& m_fields;
    std::vector<int16_t> m_panes, m_made;
    bool m_isFinished = false;
};

// Answers 1 only if the wizard was finished; a cancelled one, or a resource that is not found,
// gives 0.
int16_t Wizard(HINSTANCE module, int16_t resource, HWND, CWizardIF* wizard,
               const std::vector<std::vector<FieldEntry>>& panes) {
    const ResourceNode* found = FindResource(module, kResWizards, resource);
    return KX_VERIFY(found) && WizardWindow(module, *found, wizard, panes).Run();
}

CWizardIF* WizardFromWizardData(void* refCon) {
    return refCon ? static_cast<WizardWindow*>(refCon)->GetWizard() : nullptr;
}
