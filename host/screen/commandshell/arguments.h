#pragma once
// What a command is run with: named values in order. Letter case of names doesn't count, a name put twice
// keeps the later value. Getters convert, answer whether the name is there, and leave `value` alone when it
// is not.

#include <vector>

#include "host/ground/base/tstring.h"

class BalType;
class CAbstractEdListElement;

class CArguments {
  public:
    CArguments() = default;
    explicit CArguments(const char* text);  // "name=value&name=value", values percent-encoded

    Util::TString GetText() const;  // the same text again

    void PutString(const char* name, const char* value);
    void PutBool(const char* name, bool value);
    void PutShort(const char* name, int16_t value);
    void PutLong(const char* name, int32_t value);
    void PutEdListElem(const char* name, const CAbstractEdListElement& element);
    // Only code hands over an address: no text gives one, and it is in none.
    void PutKXLong_Ptr(const char* name, void* address);
    void* GetKXLong_Ptr(const char* name) const;  // null: it is not there

    bool GetString(const char* name, Util::TString& value) const;
    bool GetBool(const char* name, bool& value) const;
    bool GetInt(const char* name, int32_t& value) const;
    bool GetAmount(const char* name, BalType& value) const;
    // In their order, for commands whose names say whom it is about. False: there are no more.
    bool GetArgument(int32_t index, Util::TString& name, Util::TString& value) const;
    // Fills a record of the caller's type; one of another list counts as not there.
    bool GetEdListElem(const char* name, CAbstractEdListElement& value) const;

  private:
    struct Argument {
        Util::TString name, value;
        int16_t list = 0;  // of a list record, whose number is the value
        void* address = nullptr;
    };
    const Argument* Find(const char* name) const;
    void Put(const char* name, const Util::TString& value, int16_t list = 0);

    std::vector<Argument> m_arguments;
};

// A command as callers write it, with its arguments: "kxw:name?arg=value&arg=value".
class CCommandAndArgs {
  public:
    CCommandAndArgs(const char* text);
    CCommandAndArgs(const char* text, const CArguments& arguments);

    const Util::TString& GetCommand() const { return m_command; }
    const CArguments& GetArguments() const { return m_arguments; }

  private:
    Util::TString m_command;
    CArguments m_arguments;
};
