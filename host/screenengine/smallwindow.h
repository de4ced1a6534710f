#pragma once
// The host's own small windows: an object that answers for its window and the one line table on it. It
// derives from SmallWindow<itself>, gives `this` as the window's reference value, and has
//
//   int64_t Answer(FormWinTag* window, FormEventType event, int16_t object);
//   int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);

#include "host/screenengine/formwindow.h"

template <class Window>
class SmallWindow {
  protected:
    static int64_t Procedure(FormWinTag* window, FormEventType event, FormObjTag*, int16_t object, int64_t,
                             int64_t) {
        return static_cast<Window*>(FormWinGetRefCon(window))->Answer(window, event, object);
    }
    static int64_t TableProcedure(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
        auto* window = static_cast<Window*>(FormWinGetRefCon(FormWinGetHandleFromTable(table)));
        return window->AnswerTable(table, message, w, l);
    }
};
