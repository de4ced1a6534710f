#pragma once
// What the printed form of a transaction says. It is taken from the transaction as it stands, with the fields
// and columns that its template has on in print.

#include "host/documents/pageoutput/formcontent.h"
#include "host/documents/templatedesigns/formstyle.h"

class CTransaction;

// `kind` tells a slip without prices from the form itself.
FormContent ContentOf(const CTransaction& transaction, CFormStyle& style, int32_t kind = kPrintForm);
