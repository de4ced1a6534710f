#pragma once
// The checks before a transaction is saved, printed or paid, for windows that run them by themselves: those
// before it is locked, and those after.

#include "host/ground/base/editrecord.h"

struct FormWinTag;

struct TEditObjIDsTag {
    FormWinTag* window = nullptr;
    uint8_t show = 0;     // a refusal is told, and the transaction may ask
    uint16_t object = 0;  // shown again after a refusal; 0 none
    int16_t options = 0;

    static constexpr int16_t kRefuseUsedNumber =
        1;  // without `show`: a number that is used already is refused
};

HRESULT PreValidateTrans(TEditTag* edit, TEditObjIDsTag* ids);
HRESULT PostValidateTrans(TEditTag* edit, TEditObjIDsTag* ids, CTransaction** transaction);
HRESULT PostValidateTrans(TEditTag* edit, TEditObjIDsTag* ids);

HRESULT ValidateTrans(TEditTag* edit, TEditObjIDsTag* ids, CTransaction** transaction);  // both
HRESULT ValidateTrans(TEditTag* edit, TEditObjIDsTag* ids);
