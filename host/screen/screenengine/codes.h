#pragma once
// The language between the form engine and the forms: what it reports to a window's procedure, to a line
// table's and to a footer's, and what they answer. The numbers are fixed; the names are used from here on.

#include <cstdint>

#include "host/ground/base/answers.h"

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
    kFormQuickAdded = 158,  // d1 record number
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

// --- Button codes: how a window is saved, left or restarted. ---
constexpr int16_t kButtonPlainRestart = -1, kButtonNew = -2, kButtonNext = -3, kButtonPrevious = -4,
                  kButtonKeepSaved = -5, kButtonSaveReload = -7, kButtonOk = -11, kButtonForNew = -12,
                  kButtonForStored = -13;

// --- Buttons with a default action. ---
constexpr int16_t kObjOk = 51, kObjCancel = 52, kObjHelp = 53, kObjNext = 54, kObjPrevious = 55,
                  kObjClose = 60, kObjSave = 62, kObjSaveNew = 63, kObjRevert = 64, kObjSpelling = 65,
                  kObjAutoSpelling = 66, kObjPreview = 70;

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

// --- Formats of fields and columns, a sum of bits; the low ones are also those of Money2Str. ---
constexpr int32_t kFormatSignReversed = 0x4, kFormatNoSign = 0x8, kFormatAmountOrPercent = 0x10,
                  kFormatPercent = 0x100, kFormatPrice = 0x400, kFormatQuantity = 0x800,
                  kFormatZeroBlank = 0x1000, kFormatMarkup = 0x8000,
                  kFormatChoicesOnly = 0x200000,  // of a list field: nothing is added from it
    kFormatBlankCell = -1;
constexpr int32_t kFormatOwnName = 0x400000;  // of a list field: without the name of the parent

// --- Field kinds, in field lists, TableSetOffsets and TableInitFooter. ---
enum FieldKind : int16_t {
    kFieldText = 1,  // char[], extra its size; a Util::TString with mode 2 or 3
    kFieldString = 2,
    kFieldCheck = 6,
    kFieldDate = 7,
    kFieldNumber = 8,  // float rate, int32_t, uint8_t
    kFieldTable = 9,
    kFieldAmount = 11,
    kFieldAmountShown = 12,
    kFieldCountShown = 14,
    kFieldQuantity = 18,
    kFieldQuantityShown = 19,
    kFieldList = 20,
    kFieldDateShown = 21,
    kFieldRadio = 24,
    kFieldMessage = 26,
    kFieldPickList = 32,  // choice from a PickListTag*, extra
    kFieldLayoutChoice = 34,
    kFieldDocNumShown = 50,
    kFieldCheckColumn = 54,
    kFieldSubForm = 58,
    kFieldHours = 72,
    kFieldSubTabs = 80,
    kFieldLongText = 86,
    kFieldCellText = 87,
    kFieldAddress = 88,
    kFieldTextShown = 89,
    kFieldElement = 90,  // list record, extra view
    kFieldElementShown = 91,
    kFieldUnitPrice = 94,
    kFieldDocNum = 95,
    kFieldDocNumShown2 = 96,
    kFieldAddress2 = 97,
    kFieldCustom = 98,  // extra ComboBox*
    kFieldComboText = 99,
    kFieldElementAdd = 103,  // list record with quick adding and filters
    kFieldQuantityUnit = 108,
    kFieldMessageLine = 110,
    kFieldLink = 143,
    kFieldHtml = 161,
};

// --- Messages to an object, sent through its procedure. ---
constexpr int16_t kObjMsgChanged = 5, kObjMsgHide = 7, kObjMsgShow = 8, kObjMsgSetFont = 12,
                  kObjMsgGetFormat = 13, kObjMsgSetFormat = 14, kObjMsgGetText = 15, kObjMsgSetText = 16,
                  kObjMsgGetRow = 17, kObjMsgSetRow = 18, kObjMsgAmountLook = 19, kObjMsgRefresh = 20,
                  kObjMsgStore = 23, kObjMsgApplyFormat = 31, kObjMsgRevert = 35, kObjMsgGetTable = 38,
                  kObjMsgShowSortMark = 97, kObjMsgClearSortMark = 98;

// --- Keys as KeyEvenInfoTag carries them. ---
constexpr int16_t kKeyEscape = 27, kKeyEnter = 258, kKeyPadEnter = 259, kKeyUp = 261, kKeyLeft = 262,
                  kKeyRight = 263, kKeyDown = 264, kKeyPageUp = 265, kKeyPageDown = 266, kKeyTab = 267,
                  kKeyBackTab = 268, kKeyHelp = 269, kKeyHome = 270, kKeyEnd = 271, kKeyAltA = 323,
                  kKeyAltZ = 348;
// What a form puts in place of another key.
constexpr int16_t kKeyToFooter = 335, kKeyRowBelow = 336, kKeyRowAbove = 344;
