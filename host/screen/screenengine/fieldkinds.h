#pragma once
// What a field or column holds, and how it shows that.

#include <cstdint>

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

// --- Formats of fields and columns, a sum of bits; the low ones are also those of Money2Str. ---
constexpr int32_t kFormatSignReversed = 0x4, kFormatNoSign = 0x8, kFormatAmountOrPercent = 0x10,
                  kFormatPercent = 0x100, kFormatPrice = 0x400, kFormatQuantity = 0x800,
                  kFormatZeroBlank = 0x1000, kFormatMarkup = 0x8000,
                  kFormatChoicesOnly = 0x200000,  // of a list field: nothing is added from it
    kFormatBlankCell = -1;
constexpr int32_t kFormatOwnName = 0x400000;   // of a list field: without the name of the parent
constexpr int32_t kFormatAsksType = 0x800000;  // of a list field: its user says what type a new record is of
