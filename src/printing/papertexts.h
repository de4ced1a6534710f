#pragma once
// Texts that everything printed here shares, and what the user hears about printing (list 30700).

#include <functional>

#include "host/books/catalogmodel/currency.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/pageoutput/printforms.h"
#include "host/ground/baseruntime/baltype.h"

class SlipJob;

enum PrintText : int16_t {
    kTextNotPrinted = 1,
    kTextNotStored = 2,
    kTextNoneChosen = 3,
    kTextOneChosen = 4,
    kTextSeveralChosen = 5,
    kTextMixedChosen = 6,
    kTextConfirmation = 7,
    kTextReorder = 8,
    kTextOrderLogged = 9,
    kTextOneBuildChosen = 10,
    kTextOnReverseOrder = 11,
    kTextOnFaults = 12,
    kTextPrinting = 13,
    kTextNumberUsed = 14,
    kTextNumbersUsed = 15,
    kTextHeld = 16,
    kTextPuttingBack = 9641,
};
Util::TString TextOf(PrintText text);

Util::TString FigureText(const BalType& amount, const CCurrency& currency);  // as it is written there
Util::TString MoneyText(const BalType& amount, const CCurrency& currency);   // names a foreign currency
Util::TString CompanyBlock();
Util::TString AddressBlock(const TransTag& trans);  // with the name that stands on a check

void ForEachStored(const std::vector<uint32_t>& masters, const std::function<void(const TransTag&)>& act);

// A job that changes nothing in the books. False: the user has cancelled, or was told why.
bool PrintSlips(const char* title, PrintFormKind kind, const std::function<void(SlipJob&)>& print);
