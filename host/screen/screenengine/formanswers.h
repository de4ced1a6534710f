#pragma once
// What a form answers to the engine's events (codes.h), and the codes of the buttons by which it is saved or
// left.

#include <cstdint>

// --- Answers. ---
enum FormClickReturnType : int16_t {
    kClickDefault = 0,
    kClickHandled = -1,
    kClickCancel = -2,
    kClickRecordAndClose = -3,
    kClickRecordAndRestart = -4,
    kClickRestart = -5,
};
enum FormQueryCloseActionType : int32_t {
    kLeaveWithoutRecording = 0,
    kGoAhead = 1,
    kStay = 2,
    kNotAsked = -1
};
enum FormCloseActionType : int32_t { kCloseDestroy = 0, kCloseKeptHidden = 1 };
using FormSaveReturnType = int32_t;  // an HRESULT: negative or 1 failed
enum ResetObjType : int32_t { kNoReset = 0, kReset = 1, kResetRefused = 2 };
enum ResetActionStateType : int32_t { kResetMayBeep = 0, kResetSilent = 2 };
enum MiniHTMLMsgType : int32_t { kLinkClicked = 1 };
enum SetInitValueStateType : int32_t { kBeforeFieldsRead = 0, kAfterFieldsRead = 1 };
enum FOEditCustomStaticTextStyleTag : int32_t { kNoStaticText = 0, kBeforeAmount = 1, kAfterLabel = 2 };

// --- Button codes: how a window is saved, left or restarted. ---
constexpr int16_t kButtonPlainRestart = -1, kButtonNew = -2, kButtonNext = -3, kButtonPrevious = -4,
                  kButtonKeepSaved = -5, kButtonSaveReload = -7, kButtonOk = -11, kButtonForNew = -12,
                  kButtonForStored = -13;
