#pragma once
// JSON by joining texts, without any white space. A member is written once as a finished text and collected
// in a list; inner objects come first and are handed on as values.

#include <vector>

#include "host/ground/base/tstring.h"

using JsonMembers = std::vector<Util::TString>;

// Both put double quotes around the text. The second escapes only backslashes and double quotes.
Util::TString EscapeJsonString(const Util::TString& text);
Util::TString QuoteJsonText(Util::TString text);

// Without `quote` the value is JSON already.
Util::TString MakeJsonPair(const Util::TString& key, const Util::TString& value, bool quote = true);

// The key comes with its double quotes, or is empty for a value without a name. No members: no text at all.
Util::TString MakeJsonObject(const Util::TString& key, const JsonMembers& members);
Util::TString MakeJsonArray(const Util::TString& key, const JsonMembers& items);
