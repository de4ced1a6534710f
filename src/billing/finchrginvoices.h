#pragma once
// Finance charges go into the books as untaxed invoices, one for each customer or job.

class CCustomStyle;
class FinChrgTag;

// For the marked rows, which are unmarked as they are done. False: cancelled, or one failed and the user was
// told; those before it stay.
bool FinChrgCreateCharges(FinChrgTag& sheet);

// The template of such invoices, made when the company has none yet. False: there is none.
bool FinChrgDefaultStyle(CCustomStyle* style);
