#pragma once
// Customers in a list object. In one with ticks a click ticks a row, or takes its tick off; its columns are
// the tick, the name, his balance and his terms, of which a list may leave the last ones out.

#include <set>
#include <vector>

#include "host/books/catalogmodel/name.h"
#include "host/screen/screenengine/tablist.h"

class NameRows : public CTabList {
  public:
    enum Kind { kPlain, kWithTicks };
    explicit NameRows(Kind kind) : m_kind(kind) {}

    void SetNames(std::vector<CName> names);   // without ticks
    void ShowNames(std::vector<CName> names);  // who is ticked stays so, also while he isn't among them
    const std::vector<CName>& GetNames() const { return m_names; }

    void SetHierarchical(bool isOn);  // jobs are indented, in place of their full names

    // The next name that begins with it, going round; without one the choice stays. False: it is no letter.
    bool ChooseByLetter(int16_t key);
    bool ChooseByName(int16_t key);  // the same with all that is typed without a pause
    bool IsNameTyped() const;        // the chosen one's, and no blank after it

    void TickAll(bool isTicked);                               // all that are shown; or nobody at all
    void Tick(const std::set<int32_t>& names, bool isTicked);  // by their numbers
    void TickChosen();                                         // the row that was opened
    bool IsTicked(const CName& name) const { return m_ticked.contains(name.GetRecNum()); }
    std::vector<CName> GetTicked() const;  // of those that are shown

  private:
    Util::TString GetColText(int32_t row, int32_t column) const override;
    bool IsColChecked(int32_t row, int32_t) const override { return IsTicked(m_names[size_t(row)]); }
    bool Click(int32_t row) override;
    bool BeginsWith(int32_t row, const std::string& text) const;
    int32_t CountWith(const std::string& text) const;  // that begin so
    void ChooseNext(const std::string& text, int32_t firstStep);

    Kind m_kind;
    bool m_isHierarchical = false;
    std::vector<CName> m_names;
    std::set<int32_t> m_ticked;  // their numbers
};

Util::TString IndentedName(const CName& name, const char* mark = "");  // a job further than its customer
