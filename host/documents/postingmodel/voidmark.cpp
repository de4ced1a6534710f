/*
 * Puts a text from the resources before a memo to mark it as void, finds it there and takes it off
 * again. BeginsWithMark decides each time, so marking twice leaves one mark. The online mark is
 * separate: it is added at the end and found anywhere.
 */
#include "host/documents/postingmodel/voidmark.h"

#include <algorithm>
#include <string_view>

#include "host/books/postingkernel/targtype.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/hostresources/hosttexts.h"

namespace {

Util::TString Mark() {
    constexpr int16_t kMarks = 600, kVoidMark = 3;
    return HostText(kMarks, kVoidMark);
}

// The last character of the mark is not compared.
bool BeginsWithMark(const Util::TString& memo) {
    const Util::TString mark = Mark();
    // A mark of one character or none is never found, since nothing would be left to compare.
    const int32_t length = mark.GetLength() - 1;
    return length > 0 && memo.Mid(0, length) == mark.Mid(0, length);
}

}  // namespace

bool HasVoidMark(const TargType& source) {
    return BeginsWithMark(source.GetStrMemo());
}

Util::TString WithVoidMark(const Util::TString& memo) {
    return BeginsWithMark(memo) ? memo : Mark() + " " + memo;
}

Util::TString WithoutVoidMark(const Util::TString& memo) {
    if (!BeginsWithMark(memo)) return memo;
    // The space behind the mark goes too. A memo that is nothing but the mark has none, and
    // becomes empty.
    const int32_t mark = std::min(Mark().GetLength() + 1, memo.GetLength());
    return memo.Mid(mark, memo.GetLength() - mark);
}

static Util::TString OnlineMark() {
    constexpr int16_t kCardService = 30500, kVoidedOnline = 13;
    return HostText(kCardService, kVoidedOnline);
}
bool IsVoidedOnline(const Util::TString& memo) {
    return std::string_view(memo).find(OnlineMark()) != std::string_view::npos;
}
Util::TString WithOnlineMark(const Util::TString& memo) {
    return memo + " " + OnlineMark();
}

Util::TString MemoFor(const TargType& line, const Util::TString& typed) {
    return CTransaction::IsVoid(line) ? WithVoidMark(typed) : typed;
}
