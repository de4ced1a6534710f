/*
 * Counts, compares and hands out document numbers that are kept as text. Split parts a text into
 * prefix, number and suffix; IncrementDoc changes the number and joins the parts again, while the
 * comparisons bring it to a fixed width, at which the order of the text is that of the numbers.
 */
#include "src/edit/documentnumbers.h"

#include <algorithm>
#include <cstring>
#include <string>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/commonkit/stringlists.h"
#include "host/books/postingkernel/documentorder.h"
#include "host/documents/postingmodel/checknumbers.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "src/edit/tedit.h"

namespace {

constexpr size_t kDocumentLength = 20, kReferenceLength = 25;

struct DocumentParts {
    std::string prefix, number, suffix;  // without digits all is suffix
};

DocumentParts Split(const std::string& document) {
    const std::string_view number = NumberInDocument(document);
    if (number.empty()) return {"", "", document};
    // The prefix is measured by the distance of two pointers, so NumberInDocument must answer a
    // view into this very text.
    const size_t first = size_t(number.data() - document.data());
    return {document.substr(0, first), std::string(number), document.substr(first + number.size())};
}

// Both count in the text itself, so a number may be as long as it likes.
std::string NumberAfter(std::string number) {
    // In "199" the two nines become zeros and the 1 before them a 2: "200". In "99"
    // find_last_not_of finds nothing, npos + 1 wraps to 0, and the number grows to "100".
    size_t nines = number.size() - (number.find_last_not_of('9') + 1);
    std::fill(number.end() - ptrdiff_t(nines), number.end(), '0');
    if (nines == number.size()) return "1" + number;
    ++number[number.size() - nines - 1];
    return number;
}

std::string NumberBefore(std::string number) {
    // "100" becomes "099" and then "99", while "0100" keeps its width as "0099". Zeros alone stay,
    // so nothing goes below 0.
    size_t counted = number.find_last_not_of('0');
    if (counted == std::string::npos) return number;
    bool keepsWidth = number[0] == '0';
    --number[counted];
    std::fill(number.begin() + ptrdiff_t(counted) + 1, number.end(), '9');
    if (!keepsWidth && number[0] == '0' && number.size() > 1) number.erase(0, 1);
    return number;
}

}  // namespace

int32_t IncrementDoc(char* document, bool up) {
    if (IsPureAlpha(document)) return 0;
    DocumentParts parts = Split(document);
    if (parts.number.empty()) {
        // Without digits the whole text is suffix, so the number comes in front: "A-" counted up
        // becomes "1A-".
        parts.number = up ? "1" : "0";
    } else {
        parts.number = up ? NumberAfter(parts.number) : NumberBefore(parts.number);
    }
    std::string changed = parts.prefix + parts.number + parts.suffix;
    // Twenty nines would grow to 21 characters and leave the text empty. The caller's buffer must
    // hold 21 bytes.
    bool fits = changed.size() <= kDocumentLength;
    std::strcpy(document, fits ? changed.c_str() : "");
    return fits;
}

void GetNextDoc(const CAccnt& account, bool handWritten, char* out21) {
    char number[21];
    if (handWritten) {
        account.GetLastHandDoc(number);
    } else {
        account.GetLastPrintDoc(number);
    }
    GoToNextCheckNumber(account, number);
    std::strcpy(out21, number);
}

namespace {

std::string NumberInField(const char* document, size_t width) {
    std::string number = Split(document).number;
    // At width 5, 99 becomes "00099", and 1234567 loses its leading digits and becomes "34567".
    return number.size() < width ? std::string(width - number.size(), '0') + number
                                 : number.substr(number.size() - width);
}

int32_t Compare(const char* a, const char* b, size_t width) {
    bool hasA = a && *a, hasB = b && *b;
    // Null counts as empty, and two empty ones are equal.
    if (!hasA || !hasB) return int32_t(hasA) - int32_t(hasB);
    if (int32_t order = lstrcmpA(NumberInField(a, width).c_str(), NumberInField(b, width).c_str()))
        return order;
    // "X" and "X0" both give zeros only; the one that has digits comes later.
    bool isNumberedA = !Split(a).number.empty(), isNumberedB = !Split(b).number.empty();
    if (isNumberedA != isNumberedB) return isNumberedA ? 1 : -1;
    return lstrcmpA(a, b);
}

}  // namespace

void GetNumericDocNum(const char* document, int32_t width, char* out) {
    // `out` must hold `width` + 1 bytes.
    std::strcpy(out, *document ? NumberInField(document, size_t(width)).c_str() : "");
}

int32_t DocCompare(const char* a, const char* b) {
    return Compare(a, b, kDocumentLength);
}
int32_t RefDocCompare(const char* a, const char* b) {
    return Compare(a, b, kReferenceLength);
}

void MaybeGetNextDoc(TEditTag* edit) {
    CTransaction* transaction = TEditGetTransaction(edit, std::make_unique<TXNConfirmUI>());
    if (transaction && transaction->TakesAutoNumber()) transaction->AssignNextDocNum();
}
