#pragma once
// What of a document, of one of its lines or of a row somebody has chosen himself, by the names of its fields
// ("GetTerms"). All else was proposed, and follows its source.
//
// A setter asks MayPut before it stores a value, and tells HasPut afterwards. What it puts there counts as
// chosen, unless the caller says otherwise:
//
//   const Choices::Putting proposals(choices, Choices::kProposals);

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

    enum What {
        kChosen,
        kProposals,  // go where nothing was chosen
        kCompared,   // change nothing: what they would change, was chosen
    };
    class Putting {
      public:
        Putting(Choices& choices, What what) : m_choices(choices), m_before(choices.m_put) {
            choices.m_put = what;
        }
        ~Putting() { m_choices.m_put = m_before; }
        Putting(const Putting&) = delete;
        Putting& operator=(const Putting&) = delete;

      private:
        Choices& m_choices;
        const What m_before;
    };
    bool IsComparing() const { return m_put == kCompared; }
    bool MayPut(std::string_view field) {
        if (m_put == kCompared) Add(field);
        return m_put == kChosen || !Has(field);
    }
    bool HasPut(std::string_view field) {  // true: it was chosen
        if (m_put == kChosen) Add(field);
        return m_put == kChosen;
    }

  private:
    std::set<std::string, std::less<>> m_fields;
    What m_put = kChosen;
};
