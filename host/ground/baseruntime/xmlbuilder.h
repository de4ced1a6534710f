#pragma once
// Builds an XML document in memory, in the order of the calls: indented UTF-8, with all texts escaped.

#include <cstdint>
#include <map>
#include <string>
#include <vector>

class CKXXMLBuilder {
  public:
    void OpenElement(const char* name, const std::map<std::string, std::string>& attributes = {});
    void CloseElement();  // the one that was opened last

    // A value is an element that holds it as text.
    void AddText(const char* name, const char* value);
    void AddUnsigned(const char* name, uint32_t value) { AddText(name, std::to_string(value).c_str()); }

    const std::string& GetDocument() const { return m_document; }  // whole once all elements are closed

  private:
    void AddLine(const std::string& line);

    std::string m_document = "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n";
    std::vector<std::string> m_open;
};
