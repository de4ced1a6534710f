/*
 * Implements a string whose copies share one counted block until one of them is changed. m_text
 * points at the characters, and the block's header lies directly before them. Code that changes
 * characters first calls PrepareWrite, which provides an unshared block with enough room, and then
 * records the new length with SetLength. Empty strings start on one static block that is neither
 * counted nor freed. The counts are plain integers, so strings that share a block must not be
 * copied, changed or destroyed on several threads at once.
 */
#include "host/ground/base/tstring.h"

#include <algorithm>
#include <cctype>
#include <cstdarg>
#include <cstring>
#include <limits>
#include <utility>

#include "host/ground/baseruntime/memory.h"
#include "host/ground/baseruntime/ops.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"

namespace Util {

namespace {

constexpr uint8_t kFlagMade = 0x01;       // in every block, carried along in copies
constexpr uint8_t kFlagHandedOut = 0x04;  // its characters were handed out for writing
constexpr uint8_t kFlagStatic = 0x08;     // never counted and never freed
constexpr uint8_t kOverhead = 36;         // bytes of a block that are no characters
constexpr size_t kHeader = 32;
constexpr uint32_t kGuard = 0xFDFDFDFD;

// Takes the characters with their NUL and adds the overhead of 36, rounded up to an even size: 5
// and 6 characters both give 42 bytes.
size_t ExactSize(size_t characters) {
    return (std::max<size_t>(characters, 1) + 37) & ~size_t{1};
}

// A text that is kept and grows does so in steps, so that appending seldom copies.
size_t GrowthCapacity(size_t required) {
    // Above 4096 the step is a whole 4096 more: 5000 gives 8192, and exactly 8192 gives 12288.
    // Below, capacities double from 32, so 100 gives 128.
    if (required > 4096) return (required & ~size_t{0xFFF}) + 4096;
    size_t capacity = 32;
    while (capacity < required) capacity *= 2;
    return capacity;
}

void WriteEndGuard(void* block, size_t size) {
    // Copied bytewise because the place need not be aligned: a block of 42 bytes has its guard at
    // offset 38.
    std::memcpy(static_cast<char*>(block) + size - sizeof kGuard, &kGuard, sizeof kGuard);
}

}  // namespace

// The header before the characters. Its size must stay equal to kHeader, since every step between
// m_text and the block relies on that distance.
struct TString::Block {
    uint16_t sharers;
    uint8_t flags;
    uint8_t overhead;
    uint32_t unused;
    uint64_t lengthWithNul;
    // All bytes of the block, header and end guard included; Capacity() is what remains for
    // characters and their NUL.
    uint64_t size;
    uint32_t guard;
    uint32_t unused2;

    bool IsStatic() const { return (flags & kFlagStatic) != 0; }
    size_t Capacity() const { return size - overhead; }
};

TString::Block* TString::GetBlock() const {
    return reinterpret_cast<Block*>(m_text - kHeader);
}

// `characters` includes the NUL. The new block holds an empty text and already counts one sharer,
// so the caller must put it in a string or release it.
char* TString::NewBlock(size_t characters) {
    static_assert(sizeof(Block) == kHeader);
    size_t size = ExactSize(characters);
    auto* block = static_cast<Block*>(TStringAllocatorMemAllocate(size));
    *block = {1, kFlagMade, kOverhead, 0, 1, size, kGuard, 0};
    WriteEndGuard(block, size);
    char* text = reinterpret_cast<char*>(block) + kHeader;
    text[0] = 0;
    return text;
}

char* TString::GetEmptyStringData() {
    static char* const empty = [] {
        char* text = NewBlock(1);
        // Marked static so that Share and Release leave its count alone and PrepareWrite replaces
        // it before any change.
        reinterpret_cast<Block*>(text - kHeader)->flags |= kFlagStatic;
        return text;
    }();
    return empty;
}

void TString::Release(char* text) {
    auto* block = reinterpret_cast<Block*>(text - kHeader);
    if (block->IsStatic()) return;
    if (block->sharers < 2) {
        TStringAllocatorMemRelease(block, block->size);
    } else {
        --block->sharers;
    }
}

// The count has 16 bits: the sharer after the last that it can count gets a copy of its own.
void TString::Share(const TString& other) {
    // Overwrites m_text without releasing it; an assignment must keep the old pointer and release
    // that itself.
    Block* block = other.GetBlock();
    if (block->IsStatic()) {
        m_text = other.m_text;
    } else if (block->sharers == std::numeric_limits<uint16_t>::max()) {
        m_text = NewBlock(block->lengthWithNul);
        std::memcpy(m_text, other.m_text, block->lengthWithNul);
        GetBlock()->lengthWithNul = block->lengthWithNul;
    } else {
        ++block->sharers;
        m_text = other.m_text;
    }
}

TString::TString() : m_text(GetEmptyStringData()) {}
TString::TString(const char* text) : TString() {
    *this = text;
}
TString::TString(const wchar_t* text) : TString() {
    if (text) *this = Narrow(text).c_str();
}
TString::TString(const char* text, size_t count) : TString() {
    if (!text || !*text) return;
    // Here a count of 0 means the whole text, unlike in AssignN, where it clears the string.
    Append(text, count == 0 ? std::strlen(text) : LengthWithin(text, count));
}
TString::TString(const TString& other) {
    Share(other);
}
TString::TString(TString&& other) noexcept : m_text(std::exchange(other.m_text, GetEmptyStringData())) {}
TString::TString(HINSTANCE module, int16_t list, int16_t index) : TString() {
    LoadStringA(module, list, index);
}
TString::~TString() {
    Release(m_text);
}

void TString::Empty() {
    // Gives the block up, whereas Clear keeps an unshared one for reuse.
    Release(std::exchange(m_text, GetEmptyStringData()));
}

TString& TString::operator=(const TString& other) {
    // Equal pointers mean the same string or the same shared block, so there is nothing to do in
    // either case.
    if (m_text != other.m_text) {
        char* old = m_text;
        Share(other);
        Release(old);
    }
    return *this;
}

TString& TString::operator=(TString&& other) noexcept {
    // The former text of this string lives on in `other` until that is changed or destroyed.
    std::swap(m_text, other.m_text);
    return *this;
}

TString& TString::operator=(const char* text) {
    if (text == m_text) return *this;
    if (!text || !*text) {
        Empty();
        return *this;
    }
    AssignN(text, std::strlen(text));
    return *this;
}

void TString::AssignN(const char* text, size_t count) {
    // The cast also turns counts from 2^31 upwards negative, so they clear the string too.
    if (!text || !*text || int32_t(count) < 1) {
        Clear();
        return;
    }
    size_t length = LengthWithin(text, count);
    // Such a part is copied out first, because PrepareWrite may release or move the block that
    // `text` points into.
    if (text >= m_text && text <= m_text + GetLength()) {  // a part of this very string
        *this = TString(text, length);
        return;
    }
    PrepareWrite(Write::kDiscard, length + 1);
    std::memcpy(m_text, text, length);
    SetLength(length);
}

// The block must be unshared and have room for length + 1 characters; nothing is checked here.
void TString::SetLength(size_t length) {
    m_text[length] = 0;
    GetBlock()->lengthWithNul = length + 1;
}

void TString::Append(const char* text, size_t length) {
    size_t own = size_t(GetLength());
    // Also catches s += s. The copy has a block of its own, so the inner call does not come back
    // here.
    if (text >= m_text && text <= m_text + own) {
        TString copy(text, length);
        Append(copy.m_text, length);
        return;
    }
    PrepareWrite(own == 0 ? Write::kDiscard : Write::kKeep, own + length + 1);
    std::memcpy(m_text + own, text, length);
    SetLength(own + length);
}

TString& TString::operator+=(const TString& other) {
    if (other.IsEmpty()) return *this;
    // Shares the other's block instead of copying its characters.
    if (IsEmpty()) return *this = other;
    Append(other.m_text, size_t(other.GetLength()));
    return *this;
}

TString& TString::operator+=(char c) {
    // A NUL is ignored: it would end the text for strlen while the stored length went on.
    if (c != 0) Append(&c, 1);
    return *this;
}

TString& TString::operator+=(const char* text) {
    if (text && *text) Append(text, std::strlen(text));
    return *this;
}

TString TString::operator+(const TString& other) const {
    TString sum(*this);
    sum += other;
    return sum;
}

int32_t TString::GetLength() const {
    uint64_t length = GetBlock()->lengthWithNul;
    return length == 0 ? 0 : int32_t(length - 1);
}

StringCompareResult TString::Compare(const char* text, CaseSensitivity cs) const {
    return CompareStrings(m_text, text, cs);
}

// Makes the block unshared but adds no room beyond its capacity, and the stored length stays as it
// was. Use the pointer before the string is next copied or changed.
char* TString::GetBuffer() {
    PrepareWrite(Write::kKeep, 1);
    GetBlock()->flags |= kFlagHandedOut;
    return m_text;
}

void TString::Clear() {
    if (IsEmpty()) return;
    PrepareWrite(Write::kDiscard, 1);
    SetLength(0);
}

int32_t TString::Delete(int32_t index, int32_t count) {
    int32_t length = GetLength();
    if (index < 0 || index > length || count == 0) return length;
    PrepareWrite(Write::kKeep, 1);
    // A negative count becomes a huge one and so cuts everything from index on. In 64 bits the sum
    // cannot overflow.
    int64_t behind = int64_t(index) + uint32_t(count);
    if (behind <= length) {
        // The extra character is the NUL: "abcde" without 2 characters at 1 moves 3 bytes and
        // leaves "ade".
        std::memmove(m_text + index, m_text + behind, size_t(length - behind + 1));
        SetLength(size_t(length) - uint32_t(count));
    } else {
        SetLength(size_t(index));
    }
    return GetLength();
}

TString TString::Mid(int32_t index, int32_t count) const {
    int32_t length = GetLength();
    if (index < 0 || index >= length || (count < 1 && count != -1)) return TString();
    int32_t rest = length - index;
    // At least 1 in both cases, so the constructor never takes it as "whole text". Mid(3, 10) of
    // "abcde" has a rest of 2 and gives "de".
    return TString(m_text + index, size_t(count == -1 ? rest : std::min(rest, count)));
}

void TString::Trim() {
    auto isSpace = [](char c) { return std::isspace(static_cast<unsigned char>(c)) != 0; };
    if (IsEmpty()) return;
    // Tested before PrepareWrite, so a text with nothing to trim keeps sharing its block.
    if (isSpace(m_text[GetLength() - 1])) {
        PrepareWrite(Write::kKeep, 1);
        TrimRight(m_text);
        SetLength(std::strlen(m_text));
    }
    if (isSpace(m_text[0])) {
        PrepareWrite(Write::kKeep, 1);
        TrimLeft(m_text);
        SetLength(std::strlen(m_text));
    }
}

// `text` must not lie in this string, because the block may move and its characters are shifted;
// both callers see to that. start + removed must not exceed the length.
void TString::ReplaceRange(size_t start, size_t removed, const char* text, size_t length) {
    size_t old = size_t(GetLength());
    size_t tail = old - start - removed;
    PrepareWrite(Write::kKeep, std::max(old, old - removed + length) + 1);
    // The tail moves before the new text is written over its old place. Putting "xyz" for the 2
    // characters at 1 in "a%1b" moves "b" from 3 to 4 and gives "axyzb".
    std::memmove(m_text + start + length, m_text + start + removed, tail);
    std::memcpy(m_text + start, text, length);
    SetLength(old - removed + length);
}

int32_t TString::Replace(const char* find, const char* replacement, CaseSensitivity cs) {
    const TString with(replacement);  // may be a part of this string
    size_t findLength = find ? std::strlen(find) : 0;
    if (findLength == 0) return 0;
    int32_t matches = 0;
    int64_t from = 0;
    while (const char* match = FindString(m_text, find, from, cs)) {
        size_t start = size_t(match - m_text);
        ReplaceRange(start, findLength, with.m_text, size_t(with.GetLength()));
        // The search goes on behind the inserted text, so replacing "a" by "aa" comes to an end.
        from = int64_t(start) + with.GetLength();
        ++matches;
    }
    return matches;
}

// The format is taken by value, since va_start may not follow a reference; the copy also lets a
// string be its own format.
void TString::Format(TString format, ...) {
    va_list arguments;
    va_start(arguments, format);
    char* text = FormatStringV(format.m_text, arguments);
    va_end(arguments);
    // Without a result the string keeps its old text.
    if (!text) return;
    *this = text;
    GetMemoryManager()->Free(text);
}

void TString::FormatParamsList(const TString& format, std::initializer_list<const char*> texts) {
    TString filled(format);  // the texts may be parts of this string
    int64_t from = 0;
    while (const char* percent = FindString(filled.m_text, "%", from, kExactCase)) {
        size_t at = size_t(percent - filled.m_text);
        // Anything below '1', the closing NUL included, wraps to a huge number and fails the test
        // below.
        size_t number = size_t(percent[1] - '1');
        const char* text = number < texts.size() && number < 9 ? texts.begin()[number] : nullptr;
        if (!text) {
            // A placeholder without a text stays as it is: with two texts, "%3" remains.
            from = int64_t(at) + 1;
            continue;
        }
        size_t length = std::strlen(text);
        filled.ReplaceRange(at, 2, text, length);
        // Inserted texts are not searched, so a "%2" inside the first text is not filled.
        // Positions are kept instead of pointers because ReplaceRange may move the block.
        from = int64_t(at + length);
    }
    *this = filled;
}

// Runs of delimiters count as one and give no empty parts: ",a,,b," cut at "," gives "a" and "b".
// `out` must not contain this very string, as it is cleared first.
int32_t TString::Tokenize(const char* delimiters, std::vector<TString>& out) const {
    out.clear();
    const char* at = m_text + std::strspn(m_text, delimiters);
    while (*at) {
        size_t length = std::strcspn(at, delimiters);
        out.emplace_back(at, length);
        at += length;
        at += std::strspn(at, delimiters);
    }
    return int32_t(out.size());
}

void TString::LoadStringA(HINSTANCE module, int16_t list, int16_t index) {
    LocalOps ops(SourceContext("tstring", __LINE__, "LoadStringA"));
    TString loaded;
    Status status = GetResourceManager()->LoadString(module, list, index, loaded);
    // On failure the old text stays, and the status is still reported.
    if (status.Succeeded()) *this = loaded;
    ops.ReportStatus(status);
}

// Afterwards this string alone owns its block, with room for `characters`, the NUL included. kKeep
// preserves the text; after kDiscard the caller must write it anew and set the length.
void TString::PrepareWrite(Write mode, size_t characters) {
    Block* old = GetBlock();
    if (old->sharers > 1 || old->IsStatic()) {
        char* text = nullptr;
        if (mode == Write::kKeep && !old->IsStatic()) {
            // Never less than the old length needs, because callers such as GetBuffer and Delete
            // ask for just 1.
            size_t capacity = GrowthCapacity(std::max<size_t>(characters, old->lengthWithNul));
            text = NewBlock(std::max<size_t>(capacity, old->Capacity()));
            std::memcpy(text, m_text, old->lengthWithNul);
            auto* copy = reinterpret_cast<Block*>(text - kHeader);
            copy->lengthWithNul = old->lengthWithNul;
            copy->flags = old->flags;
        } else {
            text = NewBlock(characters);
        }
        Release(std::exchange(m_text, text));
    } else if (characters > old->Capacity()) {
        // An unshared "abc" in a block for 4 that grows by 3 characters needs 7, gets 32 and so
        // takes 68 bytes.
        size_t size = kOverhead + GrowthCapacity(characters);
        void* block = old;
        if (!GetMemoryManager()->Reallocate(&block, size)) throw std::bad_alloc();
        // The block may have moved. Its header came along, so only the size and the end guard are
        // written anew.
        m_text = static_cast<char*>(block) + kHeader;
        GetBlock()->size = size;
        WriteEndGuard(block, size);
    }
}

}  // namespace Util
