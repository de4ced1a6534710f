#pragma once
// The text type of the whole system: one pointer to NUL-terminated UTF-8 characters in a counted block.
// Copying shares the block, the first change through a copy makes that copy's block its own. All empty
// strings share one block that is never freed. A string and those that share its block belong to one thread.

#include <compare>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <vector>

#include "host/ground/base/system.h"

namespace Util {

enum CaseSensitivity : int32_t { kIgnoreCase = 0, kExactCase = 1 };
enum StringCompareResult : int32_t { kLess = -1, kEqual = 0, kGreater = 1 };

class TString {
  public:
    TString();
    TString(const char* text);
    TString(const wchar_t* text);
    TString(const char* text, size_t count);  // at most count characters; 0 means all
    TString(const TString& other);
    TString(TString&& other) noexcept;
    TString(HINSTANCE module, int16_t list, int16_t index);
    ~TString();
    void Empty();

    TString& operator=(const TString& other);
    TString& operator=(TString&& other) noexcept;
    TString& operator=(const char* text);
    void AssignN(const char* text, size_t count);

    TString& operator+=(const TString& other);
    TString& operator+=(char c);
    TString& operator+=(const char* text);
    TString operator+(const TString& other) const;

    int32_t GetLength() const;
    bool IsEmpty() const { return GetLength() == 0; }
    operator const char*() const { return m_text; }
    const char* c_str() const { return m_text; }
    // Letter case does not count; Compare can be told otherwise.
    bool operator==(const TString& other) const { return Compare(other.m_text, kIgnoreCase) == kEqual; }
    bool operator==(const char* text) const { return Compare(text, kIgnoreCase) == kEqual; }
    bool operator<(const TString& other) const { return Compare(other.m_text, kIgnoreCase) == kLess; }
    // Without these, tuples and the other comparisons would compare the pointers.
    bool operator>(const TString& other) const { return other < *this; }
    std::weak_ordering operator<=>(const TString& other) const {
        return Compare(other.m_text, kIgnoreCase) <=> kEqual;
    }
    StringCompareResult Compare(const char* text, CaseSensitivity cs) const;
    char* GetBuffer();  // the characters for writing, never more than were there

    void Clear();
    int32_t Delete(int32_t index, int32_t count);          // answers the new length
    TString Mid(int32_t index, int32_t count = -1) const;  // -1: to the end
    void Trim();
    int32_t Replace(const char* find, const char* replacement, CaseSensitivity cs);  // answers the matches

    // printf-style; `l` means 32 bits, `I64` and `ll` 64.
    void Format(TString format, ...);

    // Puts the arguments in place of %1 to %9. A null argument, and a number beyond them, stay in the text.
    template <class... Texts>
    void FormatParams(TString format, const Texts&... texts) {
        FormatParamsList(format, {static_cast<const char*>(texts)...});
    }
    void FormatParamsList(const TString& format, std::initializer_list<const char*> texts);

    int32_t Tokenize(const char* delimiters, std::vector<TString>& out) const;

    // Entry of an indexed string list of a module; keeps the old text when there is none.
    void LoadStringA(HINSTANCE module, int16_t list, int16_t index);

  private:
    struct Block;
    enum class Write { kKeep, kDiscard };

    static char* GetEmptyStringData();
    static char* NewBlock(size_t characters);
    static void Release(char* text);
    Block* GetBlock() const;
    void Share(const TString& other);
    void PrepareWrite(Write mode, size_t characters);
    void SetLength(size_t length);
    void Append(const char* text, size_t length);
    void ReplaceRange(size_t start, size_t removed, const char* text, size_t length);

    char* m_text;
};

}  // namespace Util
