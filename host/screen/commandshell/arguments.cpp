#include "host/screen/commandshell/arguments.h"

#include <charconv>

#include "host/books/commonkit/moneytext.h"
#include "host/books/recordelements/edlistelement.h"
#include "host/ground/baseruntime/text.h"

namespace {

int HexDigit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    if (c >= 'A' && c <= 'F') return c - 'A' + 10;
    return -1;
}

std::string PercentDecode(std::string_view text) {
    std::string decoded;
    for (size_t i = 0; i < text.size(); ++i) {
        int high = text[i] == '%' && i + 2 < text.size() ? HexDigit(text[i + 1]) : -1;
        int low = high >= 0 ? HexDigit(text[i + 2]) : -1;
        if (low >= 0) {
            decoded += char(high * 16 + low);
            i += 2;
        } else {
            decoded += text[i];
        }
    }
    return decoded;
}

bool ReadNumber(const char* text, int32_t& value) {
    const char* end = text + std::char_traits<char>::length(text);
    int32_t number = 0;
    auto [stopped, error] = std::from_chars(text, end, number);
    if (error != std::errc() || stopped != end) return false;
    value = number;
    return true;
}

}  // namespace

CArguments::CArguments(const char* text) {
    std::string_view rest = text ? text : "";
    while (!rest.empty()) {
        std::string_view pair = rest.substr(0, rest.find('&'));
        rest.remove_prefix(std::min(pair.size() + 1, rest.size()));
        size_t equals = pair.find('=');
        if (equals == 0 || equals == std::string_view::npos) continue;
        Put(PercentDecode(pair.substr(0, equals)).c_str(), PercentDecode(pair.substr(equals + 1)).c_str());
    }
}

Util::TString CArguments::GetText() const {
    Util::TString text;
    for (const Argument& argument : m_arguments) {
        if (!text.IsEmpty()) text += '&';
        text += Util::EncodeURIComponent(argument.name) + "=" + Util::EncodeURIComponent(argument.value);
    }
    return text;
}

const CArguments::Argument* CArguments::Find(const char* name) const {
    for (const Argument& argument : m_arguments) {
        if (argument.name == name) return &argument;
    }
    return nullptr;
}

void CArguments::Put(const char* name, const Util::TString& value, int16_t list) {
    if (auto* known = const_cast<Argument*>(Find(name))) {
        known->value = value;
        known->list = list;
        known->address = nullptr;
    } else {
        m_arguments.push_back({name, value, list});
    }
}

void CArguments::PutString(const char* name, const char* value) {
    Put(name, value);
}
void CArguments::PutBool(const char* name, bool value) {
    Put(name, value ? "True" : "False");
}
void CArguments::PutShort(const char* name, int16_t value) {
    PutLong(name, value);
}
void CArguments::PutLong(const char* name, int32_t value) {
    Put(name, std::to_string(value).c_str());
}

void CArguments::PutEdListElem(const char* name, const CAbstractEdListElement& element) {
    Put(name, std::to_string(element.GetRecNum()).c_str(), element.GetEdListType());
}

void CArguments::PutKXLong_Ptr(const char* name, void* address) {
    Put(name, "");
    const_cast<Argument*>(Find(name))->address = address;
}

void* CArguments::GetKXLong_Ptr(const char* name) const {
    const Argument* argument = Find(name);
    return argument ? argument->address : nullptr;
}

bool CArguments::GetEdListElem(const char* name, CAbstractEdListElement& value) const {
    const Argument* argument = Find(name);
    int32_t recNum = 0;
    if (!argument || !ReadNumber(argument->value, recNum)) return false;
    if (argument->list != 0 && argument->list != value.GetEdListType()) return false;
    value.SetRecNum(recNum);
    return true;
}

bool CArguments::GetAmount(const char* name, BalType& value) const {
    const Argument* argument = Find(name);
    BalType amount = argument ? String2Bal(argument->value) : refBalEmptyDollar();
    if (!amount.HasFigure()) return false;
    value = amount;
    return true;
}

bool CArguments::GetArgument(int32_t index, Util::TString& name, Util::TString& value) const {
    if (index < 0 || size_t(index) >= m_arguments.size()) return false;
    name = m_arguments[size_t(index)].name;
    value = m_arguments[size_t(index)].value;
    return true;
}
bool CArguments::GetString(const char* name, Util::TString& value) const {
    const Argument* argument = Find(name);
    if (argument) value = argument->value;
    return argument != nullptr;
}

bool CArguments::GetBool(const char* name, bool& value) const {
    const Argument* argument = Find(name);
    if (!argument) return false;
    int32_t number = 0;
    if (argument->value == "True" || argument->value == "False") {
        value = argument->value == "True";
    } else if (ReadNumber(argument->value, number)) {
        value = number != 0;
    } else {
        return false;
    }
    return true;
}

bool CArguments::GetInt(const char* name, int32_t& value) const {
    const Argument* argument = Find(name);
    return argument && ReadNumber(argument->value, value);
}

CCommandAndArgs::CCommandAndArgs(const char* text) {
    std::string_view whole = text ? text : "";
    size_t question = whole.find('?');
    m_command = std::string(whole.substr(0, question)).c_str();
    if (question != std::string_view::npos) m_arguments = CArguments(text + question + 1);
}

CCommandAndArgs::CCommandAndArgs(const char* text, const CArguments& arguments)
    : m_command(text), m_arguments(arguments) {}
