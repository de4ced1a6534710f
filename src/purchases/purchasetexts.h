#pragma once
// Texts and messages of the host that several files of this folder show.

#include "host/ground/base/tstring.h"
#include "host/screen/screenengine/messages.h"

// What stands in a check's number while it waits for the printer, or to be sent online.
constexpr int16_t kTextsNumberWords = 14559, kNumberToPrint = 1, kNumberToSend = 2;
constexpr int16_t kTextsAboutLines = 4950;

Util::TString AsLabelText(const Util::TString& text);  // an "&" in it marks no key
// `about` takes the place of %1.
bool AskYesNo(int16_t list, int16_t title, int16_t text, const Util::TString& about = "");
bool TellOnce(int32_t message, const Util::TString& about = "");  // a one-time message; true: go on
void TellAboutIntercompany(int32_t warning, const char* title = "Intercompany Transactions");
