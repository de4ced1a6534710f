#pragma once
// A modal window that leads through panes, one at a time. Each pane is a layout, made when it is first shown
// and kept from then on. wizards/<id>-<name>.info names them:
//   title "Batch Invoice"
//   panes "31501 31502 31503"
// The window is as large as the largest pane, with Back, Next and Cancel below. On the last pane Next
// finishes.

#include <vector>

#include "host/screen/screenengine/formwindow.h"

// A pane is known by its layout's id.
class CWizardIF {
  public:
    static constexpr size_t kButtonTitleSize = 64;

    CWizardIF() = default;
    CWizardIF(const CWizardIF&) = delete;
    CWizardIF& operator=(const CWizardIF&) = delete;
    virtual ~CWizardIF() = default;

    virtual void OnButtonClick(FormMgrTag* /*pane*/, int16_t /*obj*/) {}
    virtual void OnInitPane(FormMgrTag*, int16_t /*pane*/) {}  // each time it is entered; its values are read
    virtual bool OnValidatePane(int16_t /*pane*/) { return true; }
    // False stays. They may name another pane to go to; `next` is null on the last one.
    virtual bool OnNext(int16_t /*pane*/, int16_t* /*next*/) { return true; }
    virtual bool OnPrev(int16_t /*pane*/, int16_t* /*previous*/) { return true; }
    virtual uint8_t OnFinish(int16_t /*pane*/) { return 1; }  // 0 stays
    virtual bool OnCancel(int16_t /*pane*/) { return true; }  // false stays
    virtual void OnDataChanged(FormMgrTag* /*pane*/, int16_t /*obj*/) {}
    virtual void OnFirstTimeSetup() {}
    virtual void* GetWindowRefCon() { return this; }  // for a form that lives in a pane
    // Every event of the window, and of the panes, but for those of the wizard's own buttons.
    virtual int64_t UserFormProc(FormWinTag*, FormEventType, FormObjTag*, int16_t, int64_t, int64_t) {
        return 0;
    }
    virtual int64_t UserSubFormProc(FormMgrTag*, FormEventType, FormObjTag*, int16_t, int64_t, int64_t) {
        return 0;
    }
    // In place of "Finish". `title` has kButtonTitleSize bytes; the button is never narrower than the others.
    virtual bool GetHasCustomFinishBtnTitle(int16_t /*pane*/, char* /*title*/, int16_t& /*width*/) const {
        return false;
    }

    int16_t GetCurPaneID() const { return m_pane; }
    FormWinTag* GetWindow() const { return m_window; }  // null while it doesn't run
    void SetTitle(const char* title) { FormWinSetTitle(m_window, title); }

  private:
    friend class WizardWindow;
    FormWinTag* m_window = nullptr;
    int16_t m_pane = 0;
};

// `panes` holds a field list for each pane, in their order; their binders are taken over. 0: cancelled.
int16_t Wizard(HINSTANCE module, int16_t resource, HWND owner, CWizardIF* wizard,
               const std::vector<std::vector<FieldEntry>>& panes);

CWizardIF* WizardFromWizardData(void* refCon);  // from the reference value of a pane
