#pragma once
// The transactions before and after one, as a user walks through them: within an account, or by date. A step
// takes as long in a company of a million transactions as in a new one, however rare the wanted kind is.
//
//   PrevNextByDateAdapter walk(trans.GetTarget(0), false, TVIEW_INVOICE);
//   for (PrevNextEntry each; walk.GetPrev(&each);) …

#include <compare>
#include <optional>
#include <string>
#include <vector>

#include "host/books/commonkit/datetype.h"
#include "host/ground/base/ids.h"

class Sql;
class TargType;

struct PrevNextEntry {
    uint32_t masterRecNum = 0, lineRecNum = 0;  // the transaction and its source line
    TViewType view = TVIEW_ANY;
    int32_t accntRecNum = 0;
    DateType32 date;
    char document[21] = "";
};

// Begins at a stored source line, without one beyond both ends. Each step goes on from the one before.
class PrevNextAdapter {
  public:
    bool GetNext(PrevNextEntry* entry) { return Step(entry, true); }
    bool GetPrev(PrevNextEntry* entry) { return Step(entry, false); }
    void ExcludePayroll();  // from now on

  protected:
    struct Place {
        uint32_t date;
        std::string document;  // in its order; empty where documents do not count
        uint32_t transaction;
        auto operator<=>(const Place&) const = default;
    };
    PrevNextAdapter(const TargType* from, bool byDocument, const TViewBitset& views);  // no views: all
    ~PrevNextAdapter() = default;

    // The nearest one of the kind after the place, or before it.
    virtual std::optional<Place> Find(TViewType view, const Place& from, bool forward) const = 0;
    static std::optional<Place> PlaceIn(Sql& row);

  private:
    bool Step(PrevNextEntry* entry, bool forward);

    TViewBitset m_views;
    std::optional<Place> m_place;
};

// By date, those of one day in the order of entry.
class PrevNextByAccountAdapter : public PrevNextAdapter {
  public:
    enum Reach { kWithSubAccounts, kAccountAlone };
    PrevNextByAccountAdapter(int32_t accntRecNum, const TargType* from, const TViewBitset& views = {},
                             Reach reach = kWithSubAccounts);

  private:
    std::optional<Place> Find(TViewType view, const Place& from, bool forward) const override;

    std::vector<int32_t> m_accounts;
};

// The same of all accounts. `byDocument`: within a day by document number, those without one first.
class PrevNextByDateAdapter : public PrevNextAdapter {
  public:
    PrevNextByDateAdapter(const TargType* from, bool byDocument, const TViewBitset& views = {});

  private:
    std::optional<Place> Find(TViewType view, const Place& from, bool forward) const override;

    bool m_byDocument;
};
