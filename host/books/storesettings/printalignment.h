#pragma once
// How far everything on a form is moved, so that it meets what stands on preprinted paper. Each user has his
// own for each kind of form (PrintFormKind), for each has his own printer.

#include <cstdint>

struct PrintAlignment {
    int32_t right = 0, down = 0;  // in thousandths of a millimetre

    static PrintAlignment Of(uint16_t formKind);
    void Keep(uint16_t formKind) const;
};

// The kinds of form that the types of templates print as, from 0 invoice to 9 bill payment.
constexpr uint16_t kPrintKindsOfTemplates[] = {2, 14, 13, 17, 3, 11, 22, 25, 30, 31};
