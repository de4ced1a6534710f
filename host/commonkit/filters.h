#pragma once
// What a list field offers. A filter is made with new and given to the field, which owns it; an element shows
// when all filters of the field let it in. Filters are taken away by their kind.

#include <cstdint>
#include <vector>

class CAbstractEdListElement;

struct CFilter {
    virtual ~CFilter() = default;
    virtual bool ElementIn(const CAbstractEdListElement& element) const = 0;
    virtual bool ElementInHeader(const CAbstractEdListElement& element) const { return ElementIn(element); }
    virtual int16_t GetKind() const { return 0; }
};

constexpr int16_t kCurrencyFilter = 36;

enum SelectionFilterType : int32_t { kAllButListed = 0, kOnlyListed = 1 };

class CurrencySelectionFilter : public CFilter {
  public:
    void SetFilterType(int32_t type) { m_type = type; }
    void AddRecNumToList(int32_t recNum) { m_listed.push_back(recNum); }

    bool ElementIn(const CAbstractEdListElement& element) const override;
    int16_t GetKind() const override { return kCurrencyFilter; }

  private:
    int32_t m_type = kAllButListed;
    std::vector<int32_t> m_listed;
};
