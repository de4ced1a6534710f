/*
 * Joins serial numbers into one text of limited length and words the questions and warnings about
 * them. AppendNumbers first checks whether the tightest form fits, then lets JoinNumbers choose
 * the joiner, so both must count lengths in the same way through FitsWith.
 */
#include "src/inventorytools/numbertexts.h"

#include <cstring>

#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"

namespace {

constexpr const char *kWideJoiner = ", ", *kNarrowJoiner = ",";

// What stands there already is always followed by the wide joiner.
bool FitsWith(const char* joiner, size_t lengthBefore, const std::vector<Util::TString>& numbers) {
    size_t length = lengthBefore, count = 0;
    for (const Util::TString& number : numbers) {
        if (number.IsEmpty()) continue;
        length += size_t(number.GetLength());
        // The first number pays for the joiner to the existing text, later ones for the joiner
        // between them. Adding "A1" and "B2" to 5 characters takes 5 + 2 + 2 + 2 + 2 = 13 with the
        // wide joiner, and 12 with the narrow one.
        length += count++ ? std::strlen(joiner) : lengthBefore ? std::strlen(kWideJoiner) : 0;
    }
    return length <= LN_MULTI_SERIAL_OR_LOT_NUMBER_STRING;
}

}  // namespace

// Asks with the narrow joiner, since what fails there can't fit with the wide one either.
bool DoNumbersFit(size_t lengthBefore, const std::vector<Util::TString>& numbers) {
    return FitsWith(kNarrowJoiner, lengthBefore, numbers);
}

// Returns only the new part, without the joiner before it. It falls back to "," without checking
// that this fits; callers have to ask DoNumbersFit first.
Util::TString JoinNumbers(size_t lengthBefore, const std::vector<Util::TString>& numbers) {
    const char* joiner = FitsWith(kWideJoiner, lengthBefore, numbers) ? kWideJoiner : kNarrowJoiner;
    Util::TString text;
    for (const Util::TString& number : numbers) {
        if (!number.IsEmpty() && !text.IsEmpty()) text += joiner;
        text += number;
    }
    return text;
}

bool AppendNumbers(Util::TString& text, const std::vector<Util::TString>& numbers) {
    const auto length = size_t(text.GetLength());
    if (!DoNumbersFit(length, numbers)) return false;
    const Util::TString added = JoinNumbers(length, numbers);
    // Nothing is added when all numbers are empty, so the text doesn't end in a joiner.
    if (length && !added.IsEmpty()) text += kWideJoiner;
    text += added;
    return true;
}

void TellTooManyNumbers() {
    constexpr int32_t kTooManyNumbers = 2776;
    KXWarnMsgO3(0, KX_HERE, kTooManyNumbers);
}

bool ExpiresEarlier(DateType32 a, DateType32 b) {
    // Two missing dates give false both ways, as a sort needs for equal elements.
    return !a.IsZero() && (b.IsZero() || a < b);
}

DateChoice AskWhichExpirationDate(const char* item, const char* kindOfNumber, const char* numbers) {
    constexpr int32_t kOtherDate = 2791, kWhichDate = 19669, kKeep = 77, kUseNew = 78;
    Util::TString text;
    text.Format(HostText(kTextsWarnings, kOtherDate), item, kindOfNumber, Util::Excerpt(numbers).c_str());
    ActMsgText texts;
    Util::CopyText(texts.main, text);
    const int32_t answer = KXActionMessageO(0, KX_HERE, GetKXWinInstance(), kWhichDate, &texts, false);
    // Any answer but these two leaves the matter undecided.
    return answer == kKeep     ? DateChoice::kKeepStored
           : answer == kUseNew ? DateChoice::kUseNew
                               : DateChoice::kUndecided;
}

void TellExpirationDatesMissing(int32_t message, int32_t entry, const char* numbers) {
    Util::TString text;
    text.Format(HostText(kTextsWarnings, entry), Util::Excerpt(numbers).c_str());
    ActMsgText texts;
    Util::CopyText(texts.main, text);
    KXActionMessageO(0, KX_HERE, GetKXWinInstance(), message, &texts, false);
}
