#pragma once
// Address labels. A record is filled in, printed and given back by its caller.

#include <cstdint>

struct LabelEditTag {
    char lines[5][42] = {};
    uint8_t mailing = 0;  // 1: labels for `names`
    void* names = nullptr;
};

LabelEditTag* AllocLabelEdit();  // null: out of memory
void DoShippingLabel(LabelEditTag* label);
void FreeLabelEdit(LabelEditTag* label);
