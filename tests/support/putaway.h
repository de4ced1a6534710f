#pragma once
// The end of a test or a measurement: messages are cancelled, windows closed, and what is unsaved is dropped.

#include "host/ground/base/scriptthread.h"
#include "host/ground/base/window.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/view.h"

inline void PutAllAway() {
    while (FrontMessageBox() || FrontFormWindow()) {
        ScriptThread::Step([] {
            OpenMessageBox* box = FrontMessageBox();
            if (!box) return void(SendMessageA(FrontFormWindow()->handle, kWmCloseNow, 0, 0));
            AnswerMessageBox(box,
                             box->cancelButton < 0 ? int32_t(box->buttons.size()) - 1 : box->cancelButton);
        });
    }
}
