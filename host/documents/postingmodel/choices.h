#pragma once
// What of a document, of one of its lines or of a row somebody has chosen himself, by the names of its fields
// ("GetTerms"). All else was proposed, and follows its source.

#include <functional>
#include <set>
#include <string>
#include <string_view>

class Choices {
  public:
    void Add(std::string_view field) { m_fields.emplace(field); }
    void Remove(std::string_view field) {
        std::erase_if(m_fields, [=](const auto& one) { return one == field; });
    }
    void Clear() { m_fields.clear(); }
    bool Has(std::string_view field) const { return m_fields.contains(field); }
    bool IsEmpty() const { return m_fields.empty(); }

  private:
    std::set<std::string, std::less<>> m_fields;
};
