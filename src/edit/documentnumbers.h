#pragma once
// Document numbers: check, invoice and reference numbers as text of up to 20 (references 25) characters. The
// number in such a text is its last run of digits: 99 in "A-99b".

#include <cstdint>

class CAccnt;
struct TEditTag;

// The next number, or the one before; never below 0. The text keeps its prefix and suffix, and its width when
// it begins with a 0. 0: it is letters only and stays, or it has become too long and is now empty.
int32_t IncrementDoc(char* document, bool up);
// The next that no check of the account has, after its last written or its last printed one.
void GetNextDoc(const CAccnt& account, bool handWritten, char* out21);
// The number with leading zeros, `width` characters; empty for an empty document.
void GetNumericDocNum(const char* document, int32_t width, char* out);

// -1, 0 or 1: by number, then by text. An empty one comes first.
int32_t DocCompare(const char* a, const char* b);
int32_t RefDocCompare(const char* a, const char* b);

void MaybeGetNextDoc(TEditTag* edit);  // the transaction takes its next number, if its kind numbers itself
