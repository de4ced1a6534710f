#pragma once
// Printed forms for whoever has no window: messages that carry a form, files that somebody keeps.

class CTransaction;

// The transaction's form, with the template that it names, as a PDF file. False: that kind of transaction has
// no printed form, or the file can't be written; one of that name is then as it was.
bool WriteFormPDF(CTransaction& transaction, const char* path);
bool PreviewFormOf(CTransaction& transaction);                      // true: the user wants it printed
bool PrintFormOf(CTransaction& transaction, bool preview = false);  // the same on paper

// From the company to the address: a label of 6 by 4 inches, or the envelope for a letter. False: the user
// has cancelled, or was told why.
bool PrintShippingLabel(const char* address);
bool PrintEnvelope(const char* address);
