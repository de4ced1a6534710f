/*
 * Allocates, prints and frees label records; the printed address joins the lines that aren't
 * empty, so a blank one in the middle leaves no gap.
 */
#include "host/services/addonfunctions/labels.h"

#include <new>
#include <string>

#include "host/documents/templatedesigns/formprinting.h"

LabelEditTag* AllocLabelEdit() {
    return new (std::nothrow) LabelEditTag;
}
void FreeLabelEdit(LabelEditTag* label) {
    delete label;
}

void DoShippingLabel(LabelEditTag* label) {
    std::string address;
    for (const char* line : label->lines) {
        if (*line) address += std::string(address.empty() ? "" : "\n") + line;
    }
    PrintShippingLabel(address.c_str());
}
