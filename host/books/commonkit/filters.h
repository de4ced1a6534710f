#pragma once
// What a list field offers. A filter is made with new and given to the field, which owns it; an element shows
// when all filters of the field let it in. Filters are taken away by their kind.

#include <cstdint>
#include <vector>

class CAbstractEdListElement;
class EdListTag;

struct CFilter {
    virtual ~CFilter() = default;
    virtual bool ElementIn(const CAbstractEdListElement& element) const = 0;
    virtual int16_t GetKind() const { return 0; }
    virtual int32_t GetRefusal() const {
        return 0;
    }  // the warning that says why one is out; 0: a general one
};

constexpr int16_t kCurrencyFilter = 36, kSubLevelFilter = 40, kParentFilter = 41, kSiteFilter = 42;

// --- Records that its owner lists, or all but those ---

enum SelectionFilterType : int32_t { kAllButListed = 0, kOnlyListed = 1 };

class SelectionFilter : public CFilter {
  public:
    void SetFilterType(int32_t type) { m_type = type; }
    void AddRecNumToList(int32_t recNum) { m_listed.push_back(recNum); }
    bool ElementIn(const CAbstractEdListElement& element) const override;

  private:
    int32_t m_type = kAllButListed;
    std::vector<int32_t> m_listed;
};
class CurrencySelectionFilter : public SelectionFilter {
  public:
    int16_t GetKind() const override { return kCurrencyFilter; }
};
class SiteSelectionFilterWithStorage : public SelectionFilter {  // sites or bins
  public:
    int16_t GetKind() const override { return kSiteFilter; }
};

// --- Records by their place among the others ---

// Down to that level; 0: only those without a parent, as sites without their bins.
class SubLevelFilter : public CFilter {
  public:
    SubLevelFilter(EdListTag*, int32_t level) : m_level(level) {}
    bool ElementIn(const CAbstractEdListElement& element) const override;
    int16_t GetKind() const override { return kSubLevelFilter; }

  private:
    int32_t m_level;
};
// The children of one record, as the bins of a site.
class ParentFilter : public CFilter {
  public:
    ParentFilter(EdListTag*, int32_t parent) : m_parent(parent) {}
    bool ElementIn(const CAbstractEdListElement& element) const override;
    int16_t GetKind() const override { return kParentFilter; }
    int32_t GetParent() const { return m_parent; }

  private:
    int32_t m_parent;
};
