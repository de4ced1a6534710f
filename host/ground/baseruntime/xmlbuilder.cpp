/*
 * Appends a line to the document for each call, indented by two spaces for each open element.
 * OpenElement puts the name on the stack after writing its tag and CloseElement takes it off
 * before, so both tags stand equally deep. CloseElement needs an element that is still open.
 */
#include "host/ground/baseruntime/xmlbuilder.h"

#include "host/ground/baseruntime/text.h"

namespace {

// XML has no way of writing control characters.
std::string Escaped(std::string text) {
    // Carriage returns go too. As unsigned char, the UTF-8 bytes from 0x80 on don't count as less
    // than a space.
    std::erase_if(text, [](unsigned char c) { return c < ' ' && c != '\n' && c != '\t'; });
    return Util::XMLEncode(text.c_str()).c_str();
}

}  // namespace

void CKXXMLBuilder::AddLine(const std::string& line) {
    m_document += std::string(2 * m_open.size(), ' ') + line + "\n";
}

void CKXXMLBuilder::OpenElement(const char* name, const std::map<std::string, std::string>& attributes) {
    std::string tag = std::string("<") + name;
    for (const auto& [key, value] : attributes) tag += " " + key + "=\"" + Escaped(value) + "\"";
    AddLine(tag + ">");
    m_open.push_back(name);
}

void CKXXMLBuilder::CloseElement() {
    const std::string name = m_open.back();
    m_open.pop_back();
    AddLine("</" + name + ">");
}

void CKXXMLBuilder::AddText(const char* name, const char* value) {
    AddLine(std::string("<") + name + ">" + Escaped(value) + "</" + name + ">");
}
