/*
 * Builds the fuller set of initial values; the constructor stores both numbers through the same
 * setters that callers use later, so they are cut alike.
 */
#include "src/edit/initvalues.h"

#include "host/ground/baseruntime/text.h"

CustomizableTEditInitValueInfo::CustomizableTEditInitValueInfo(const CName& whose, const CAccnt& source,
                                                               const CCustomStyle& style, int32_t item,
                                                               const char* document, const char* reference,
                                                               IMSPaymentEntryType entryType)
    : TEditInitValueInfo(whose, source), formTemplate(style), itemRecNum(item), paymentEntryType(entryType) {
    SetDocNum(document);
    SetRefNum(reference);
}

// The buffer has room for 20 characters and the closing zero.
void CustomizableTEditInitValueInfo::SetDocNum(const char* document) {
    Util::CopyText(docNum, document);
}
// Here there is room for 25 characters and the closing zero.
void CustomizableTEditInitValueInfo::SetRefNum(const char* reference) {
    Util::CopyText(refNum, reference);
}
