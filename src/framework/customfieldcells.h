#pragma once
// A cell of a field that the company defined, while the cursor is in it. Such a line keeps two texts: what
// was entered, and what is shown for it, which can be computed. While one lives the line shows what was
// entered; afterwards the other comes back, unless the user has entered something new.

#include "host/documents/postingmodel/target.h"

class EnteredCustomField {
  public:
    EnteredCustomField(CTarget* line, int32_t field);
    EnteredCustomField(const EnteredCustomField&) = delete;
    EnteredCustomField& operator=(const EnteredCustomField&) = delete;
    ~EnteredCustomField();

    bool Is(const CTarget* line, int32_t field) const { return line == m_line && field == m_field; }

  private:
    bool IsNewlyEntered() const;

    CTarget* m_line;
    const int32_t m_field;
    const Util::TString m_shown, m_entered;
};
