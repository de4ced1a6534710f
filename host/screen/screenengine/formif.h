#pragma once
// The base of small dialogs that are objects: the dialog is its window's reference value, CFormIF::Proc the
// window's procedure, and each event becomes an operation. Whoever makes the object deletes it.

#include "host/screen/screenengine/formwindow.h"

class CFormIF {
  public:
    CFormIF() = default;
    CFormIF(const CFormIF&) = delete;
    CFormIF& operator=(const CFormIF&) = delete;
    virtual ~CFormIF() = default;

    static int64_t Proc(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t id, int64_t d1,
                        int64_t d2);
    // For an object that was made with new, and ends with its window.
    static int64_t OwningProc(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t id,
                              int64_t d1, int64_t d2);

  protected:
    // Every event that has no operation below.
    virtual int64_t OnEvent(FormWinTag*, FormEventType, FormObjTag*, int16_t /*id*/, int64_t, int64_t) {
        return 0;
    }
    virtual bool OnCreate(FormWinTag*) { return true; }  // false gives the window up
    virtual void OnDestroy() {}
    virtual bool OnIsFormDirty() { return true; }
    virtual bool OnValidateField(int16_t /*id*/, FormObjTag*, void* /*value*/, bool /*mayShowMessages*/,
                                 bool /*byUser*/) {
        return true;
    }
    virtual FormQueryCloseActionType OnQueryClose(int16_t /*button*/, bool isCancelled) {
        return isCancelled ? kLeaveWithoutRecording : kGoAhead;
    }
    virtual FormClickReturnType OnObjClick(int16_t /*id*/, int64_t, int64_t, int16_t* /*buttonCode*/) {
        return kClickDefault;
    }
    virtual void OnDataChanged(int16_t /*id*/) {}
    virtual bool OnClose() { return true; }  // false: it is only hidden
    virtual bool OnGetMinMaxInfo(POINT* /*least*/, POINT* /*greatest*/) { return false; }
    virtual void OnValidateFieldFailed(int16_t /*id*/, FormObjTag*, int32_t /*code*/) {}
    virtual FOEditCustomStaticTextStyleTag OnFieldHasCustomStaticText(int16_t /*id*/) {
        return kNoStaticText;
    }
    virtual bool OnGetFieldCustomStaticText(int16_t /*id*/, Util::TString&) { return false; }
    virtual bool OnGetFieldCurrencyInfo(int16_t /*id*/, int32_t& /*currency*/) { return false; }
    virtual bool OnGetHapID(Util::TString*) { return false; }

    FormWinTag* m_hFormWin = nullptr;  // from its creation to its end
};
