#pragma once
// Texts of the string lists, and small questions about texts. A missing entry gives an empty text: it is
// never a reason to stop.

#include <cstddef>
#include <cstdint>

#include "host/ground/base/system.h"
#include "host/ground/base/tstring.h"

// Copies the entry into `text`, cut to `size`, and answers `text`.
const char* GetIndStringC(char* text, HINSTANCE module, int16_t list, int16_t entry, size_t size = 256);

// Puts the value where the text has its lowest-numbered %n: two parameters take two calls. A value that may
// itself hold a %n belongs into TString::FormatParams.
void ParamString(Util::TString& text, const char* value);

// Joins the texts up to a closing null into a new block of the memory manager. Separator 0 puts character 31
// between them and keeps the empty ones; any other leaves those out.
char* CatStrings(char* none, int separator, ...);

int32_t GlueCompare(const char* a, const char* b);  // exact: -1, 0, 1

bool IsPureAlpha(const char* text);  // letters only
