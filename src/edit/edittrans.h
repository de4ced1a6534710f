#pragma once
// The one road by which a transaction window opens, whatever the kind. An open window of the same layout is
// used again: the user keeps what he has in it, or the new transaction takes its place.

#include "host/ground/base/editrecord.h"

class TransactionFormDataSource;

enum UseRegType : int32_t {
    kUseForm = 0,
    kUseRegister = 1,
    kLetViewDecide = 2,
};

// A stored transaction by its number or by that of one of its lines, or a new one. `original` is a record
// whose content the window begins with; initial values are for a new transaction without one. Null: no
// window, and the user knows why.
HWND EditTrans(uint32_t master, uint32_t line, TViewType view, TEditTag* original = nullptr,
               UseRegType useRegister = kUseForm, int32_t extra = 0, TEditInitValueInfo* initValues = nullptr,
               FeatureType feature = kFeatureOrdinary, TransactionFormDataSource* source = nullptr,
               int32_t special = 0);

void TEditTellMissing();  // the transaction no longer exists
