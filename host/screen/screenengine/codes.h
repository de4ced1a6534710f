#pragma once
// What the form engine tells the forms: the events of windows, line tables and tabs, and the messages that
// objects take. The numbers are fixed; the names are used from here on. What a form answers stands in
// formanswers.h, kinds and formats of fields in fieldkinds.h, keys in keycodes.h.

#include <cstdint>

// --- Events of a window or sub-form. The answer is 0 unless told; d1 and d2 are the two data words. ---
enum FormEventType : int32_t {
    kFormCreate = 0,            // d1 data of the creator; 1 gives the window up
    kFormPostLockValidate = 2,  // locked, about to save; 1 refused
    kFormSave = 3,              // d2 button code << 16; 1 or negative failed
    kFormClose = 5,             // FormCloseActionType
    kFormObjFocus = 10,
    kFormValidateField = 11,  // d1 may show messages << 16 | typed by the user; d2 new value; 1 refused
    kFormObjLeft = 12,
    kFormObjClick = 13,  // FormClickReturnType, a button code in the upper half
    kFormIsDirty = 14,
    kFormDataChanged = 15,
    kFormUndo = 16,  // -1 refused, 1 done, 0 the engine reads all fields again
    kFormListCount = 18,
    kFormListDraw = 20,  // d1 ListObjDrawTag*
    kFormDestroy = 29,
    kFormFirstObj = 32,    // its id, 0 the layout's first
    kFormGetData = 33,     // load the data of the record number; 1 failed
    kFormRestart = 34,     // d1 button code
    kFormKey = 36,         // d1 KeyEvenInfoTag*; non-zero consumed
    kFormResize = 37,      // d1 width, d2 height
    kFormSizeLimits = 39,  // two POINT*; 1 filled
    kFormLaidOut = 41,
    kFormListRowClick = 43,  // d1 row
    kFormListFill = 44,
    kFormMenuState = 45,    // d1 SetMenuStateTag*
    kFormMenuCommand = 46,  // d1 number; 1 handled
    kFormBeforeRead = 50,   // to sub-forms, at every load
    kFormAfterRead = 51,
    kFormSaveDesktop = 52,
    kFormFirstSetup = 54,  // everything loaded, nothing visible yet
    kFormDropWidth = 56,
    kFormQueryClose = 58,  // d1 button code << 16, d2 non-zero by Cancel; FormQueryCloseActionType
    kFormListOpen = 59,    // double click or Enter in a list
    kFormRepositioned = 62,
    kFormBackground = 63,     // d1 GDrawDeviceType*, d2 RECT*
    kFormCloseBox = 64,       // 1 handled
    kFormIsResetAction = 67,  // ResetObjType
    kFormHelpTopic = 69,      // d1 Util::TString*
    kFormShown = 77,          // for the first time; the form may close it
    kFormActivate = 78,       // d1 1 or 0
    kFormSubFormLayout = 79,  // d2 SubFormTag*
    kFormIsEditable = 86,     // 1 no
    kFormLock = 88,
    kFormPreLockValidate = 89,
    kFormUnlock = 90,
    kFormInitValues = 96,  // d1 SetInitValueStateType
    kFormKeyUp = 99,
    kFormContextMenu = 102,  // MenuInfo*
    kFormFreeContextMenu = 103,
    kFormSubscribe = 104,
    kFormUnsubscribe = 105,
    kFormIsLocked = 106,
    kFormMayRefresh = 107,  // after another user's change; 1 yes
    kFormRefresh = 108,
    kFormRestarted = 113,  // loaded, the first time too
    kFormHeaderClick = 117,
    kFormFieldRefused = 131,  // d1 code
    kFormCommands = 132,      // d1 KXCommandMap*
    kFormFillBar = 133,       // d1 CKXNavBar*; 1 failed
    kFormBarDropDown = 135,
    kFormSaveButtons = 136,
    kFormIsResetCommand = 137,
    kFormLinkTexts = 138,  // d1 LinkMsgTag*; 1 filled
    kFormReloadBar = 139,
    kFormSubFormReady = 144,
    kFormEntryChosen = 147,  // non-zero refused
    kFormPaneShown = 148,
    kFormObjExplain = 155,
    kFormQuickAdded = 158,  // d1 record number; d2 of which list
    kFormHasToolTip = 172,
    kFormToolTip = 173,
    kFormDatePicked = 174,     // d1 DateType32*
    kFormHasStaticText = 177,  // FOEditCustomStaticTextStyleTag
    kFormStaticText = 178,     // d2 Util::TString*
    kFormFieldCurrency = 179,  // d2 int32_t* record number
    kFormMayAddItems = 186,
    kFormAddItems = 187,
    kFormBarcode = 189,  // d1 text; 1 handled
    kFormTipPlace = 191,
    kFormTipAvailable = 192,
    kFormTipMayShow = 193,
};

// --- Messages of a line table. Rows count from 0, columns are ids. ---
enum PopMsgTag : int32_t {
    kTableCount = 10,
    kTableBindRow = 13,       // w row, l buffer
    kTableValidateCell = 21,  // w PopValidateInfo*, l new value; 1 refused
    kTableStoreRow = 22,      // buffers that hold values
    kTableAddRow = 23,        // typed in the blank row after the last; 0 refused
    kTableEnterRow = 27,
    kTableEnterCell = 28,
    kTableValidateRow = 29,   // w PopValidateRowInfo*; 1 refused
    kTableCellChanged = 33,   // w row, l column; footer: l field
    kTableCheckClicked = 38,  // -1 refused
    kTableCellFormat = 39,
    kTableDeleteRows = 40,  // w row, l count; 0 keeps them
    kTableDescribe = 46,    // columns with TableSetOffsets, footer with TableInitFooter
    kTableKey = 48,
    kTableLeaveCell = 51,
    kTableFooterButton = 52,
    kTableDropWidth = 69,
    kTableDropTabs = 71,
    kTableOpenRow = 74,  // double click
    kTableDeleteTogether = 75,
    kTableInsertRows = 77,  // w row, l count; 0 refused
    kTableHiddenCells = 87,
    kTableIsEditable = 95,  // 0 yes, 1 no
    kTableNewBuffer = 98,
    kTableClearBuffer = 99,
    kTableFreeBuffer = 100,
    kTableCellRefused = 118,  // w code, l column
    kTableAdvise = 119,       // w column, l CellAdvisor*
    kTableUnadvise = 120,
    kTableEntryCount = 128,
    kTableEntryText = 129,
    kTableEntryValue = 130,
    kTableEntryJustify = 131,
    kTableMayDrop = 132,
    kTableRowColours = 149,
    kTableHasRowColours = 150,
    kTableHasStaticText = 156,
    kTableStaticText = 157,
    kTableCellCurrency = 158,
    kTableHint = 160,
    kTablePaste = 163,
    // Tables whose rows others can move tell their lines apart by numbers.
    kTableLineOfRow = 200,  // w row; 0: it has none
    kTableRowOfLine = 201,  // w that number; -1: its row is gone
    kTableIsMatch = 166,
};

// --- Messages of a sub-tab control and of a tab set. ---
enum SubTabMsgType : int32_t {
    kSubTabGetProcedure = 0,  // a tab is shown for the first time: v1 SubFormProc* to fill
    kSubTabGetFirst = 2,      // which tab first; 0 the layout's first
    kSubTabMake = 4,          // v1 SubFormTag*; non-zero: nothing made
};
enum TabMsgType : int32_t { kTabAboutToShow = 3, kTabShown = 5 };

// --- Buttons with a default action. ---
constexpr int16_t kObjOk = 51, kObjCancel = 52, kObjHelp = 53, kObjNext = 54, kObjPrevious = 55,
                  kObjClose = 60, kObjSave = 62, kObjSaveNew = 63, kObjRevert = 64, kObjSpelling = 65,
                  kObjAutoSpelling = 66, kObjPreview = 70;

// --- Messages to an object, sent through its procedure. ---
constexpr int16_t kObjMsgChanged = 5, kObjMsgHide = 7, kObjMsgShow = 8, kObjMsgSetFont = 12,
                  kObjMsgGetFormat = 13, kObjMsgSetFormat = 14, kObjMsgGetText = 15, kObjMsgSetText = 16,
                  kObjMsgGetRow = 17, kObjMsgSetRow = 18, kObjMsgAmountLook = 19, kObjMsgRefresh = 20,
                  kObjMsgStore = 23, kObjMsgApplyFormat = 31, kObjMsgRevert = 35, kObjMsgGetTable = 38,
                  kObjMsgShowSortMark = 97, kObjMsgClearSortMark = 98;
