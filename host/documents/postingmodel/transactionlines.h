#pragma once
// The lines of a transaction, as the tables of its window see them; CTransaction stands on this. Line 0 is
// the source line. Behind it come the expense lines, the item lines, what the program adds by itself, and
// the sales tax last.
//
// Rows count from 0 within their table. Whoever inserts or deletes rows hands in the functor by which its
// table would hear of it, and is not told.

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "host/books/commonkit/advisorsite.h"
#include "host/books/commonkit/datetype.h"
#include "host/documents/postingmodel/property.h"
#include "host/ground/base/editrecord.h"

class CCurrency;
class CItem;
class CItemTarget;
class CPurchaseAccntTarget;
class CPurchaseMETarget;
class CSite;
class CTarget;
class TargType;
class TransTag;
class TransactionStock;
struct NegativeInventoryTarget;
struct SiteQuantityRecord;

using RowsSite = AdvisorSite<int32_t, int32_t>;  // first row, count
using RowsFunctor = RowsSite::Functor;
using LineSite = AdvisorSite<CTarget*>;
using LineFunctor = LineSite::Functor;

#define LINE_EVENT(AdviseName, UnadviseName, Site, site) \
  public:                                                \
    void AdviseName(Site::Functor told) {                \
        site.Advise(told);                               \
    }                                                    \
    void UnadviseName(Site::Functor told) {              \
        site.Unadvise(told);                             \
    }                                                    \
                                                         \
  private:                                               \
    Site site;

class TransactionLines;

// While one of these lives, changes of lines are gathered: what follows from them is worked out once, when
// the last one ends.
class LinesEdit {
  public:
    explicit LinesEdit(TransactionLines* lines);  // null: of a dummy
    LinesEdit(const LinesEdit&) = delete;
    LinesEdit& operator=(const LinesEdit&) = delete;
    ~LinesEdit();

  private:
    TransactionLines* m_lines;
};

class TransactionLines : public PropertyOwner {
  public:
    // --- All lines ---
    int32_t GetTargetCount() const;
    CTarget* GetTarget(int32_t index) const;  // null past the end
    CTarget* GetSourceTarget() const { return GetTarget(0); }

    // --- The rows of a table of items; of a kind without one there are none ---
    int32_t GetItemTargetCount() const;
    CItemTarget* GetItemTarget(int32_t row) const;  // null from the count on, where the blank row stands
    // The same with the sales tax behind them; of a kind without items every line but the source.
    virtual int32_t GetRowCount() const;
    virtual CTarget* GetTargetAt(int32_t row) const;
    int32_t GetTargetRow(const CTarget* line) const;  // -1: it is in no such row

    virtual HRESULT AddTarget(CTarget** out);  // the last of its table
    virtual HRESULT InsertTargetAt(int32_t row, RowsFunctor except = RowsFunctor());
    // The members of a group and its end go with its first line.
    virtual HRESULT DeleteTargetsAt(int32_t row, int32_t count, RowsFunctor except = RowsFunctor());
    HRESULT DeleteAllItemTargets();
    int32_t GetNumTargetsToDelete(int32_t row) const;  // that go together

    const TargType* FindStored(const CTarget& line) const;  // as it was loaded; null: it is new

    // Another one after every change of a line, and never that of another transaction: whoever gathers
    // something from all lines knows by it whether they are still the same.
    uint64_t GetLinesVersion() const { return m_linesVersion; }

    // --- Sales tax (salestaxlines.h): a tax item or a group of them has its lines behind all others ---
    PROPERTY(CItem, GetTxnSalesTaxItem, SetTxnSalesTaxItem, AdviseTxnSalesTaxItem, UnadviseTxnSalesTaxItem,
             TxnSalesTaxItemBinder);
    SHOWN_PROPERTY(BalType, GetTxnSalesTaxTotal, AdviseTxnSalesTaxTotal, UnadviseTxnSalesTaxTotal,
                   TxnSalesTaxTotalBinder);  // signed like the lines
    // The first two taxes, signed like the lines. What somebody sets stands in place of the computed tax
    // until the taxable amount changes or the tax is computed anew.
    COMPUTED_PROPERTY(BalType, GetTax1Total, SetTax1Total, ValidateTax1Total, AdviseTax1Total,
                      UnadviseTax1Total, Tax1TotalBinder);
    COMPUTED_PROPERTY(BalType, GetTax2Total, SetTax2Total, ValidateTax2Total, AdviseTax2Total,
                      UnadviseTax2Total, Tax2TotalBinder);
    void GetSalesTaxRate(BalType& rate) const;  // a percentage; without tax item `rate` stays as it is
    void RecalculateTax();                      // also what was typed in its place
    bool ShouldShowTax() const { return UsesTaxTargets(); }       // it has tax, whatever the preference says
    virtual bool SuppressesTax() const { return !SellsItems(); }  // it never has any
    int32_t GetTaxTargetCount() const;
    CItemTarget* GetTaxTarget(int32_t i) const;  // the first may be a group of taxes
    bool UsesTaxTargets() const { return GetTaxTargetCount() > 0; }

    // --- The rows of a table of expenses ---
    int32_t GetNumAccntOnlyTargets() const;
    CPurchaseAccntTarget* GetAccntOnlyTarget(int32_t row) const;
    int32_t GetAccntOnlyIndex(const CTarget* line) const;  // -1 none
    HRESULT InsertAccntOnlyTarget(int32_t row, RowsFunctor except = RowsFunctor());
    HRESULT DeleteAccntOnlyTarget(int32_t first, int32_t count, RowsFunctor except = RowsFunctor());
    HRESULT AddPurchaseAccntOnlyTarget(CPurchaseAccntTarget** out);

    // --- The rows of a table of lines for other companies of the group ---
    int32_t GetNumMETargets() const;
    CPurchaseMETarget* GetMETarget(int32_t row) const;
    int32_t GetMEIndex(const CTarget* line) const;  // -1 none
    HRESULT InsertMETarget(int32_t row, RowsFunctor except = RowsFunctor());
    HRESULT DeleteMETarget(int32_t row, int32_t count, RowsFunctor except = RowsFunctor());
    HRESULT ForceRemoveMETargets();  // all of them

    // --- Totals, signed like the lines ---
    BalType GetItemTotal() const;
    BalType GetAccntOnlyTotal() const;
    BalType GetMETotal() const;

    // The amount of the transaction is that of its lines: of a new one until somebody types an amount. Kinds
    // without an amount to type always follow their lines and answer false.
    bool GetIsAutoCalculateAmount() const;
    HRESULT SetIsAutoCalculateAmount(bool follows, CBFunctor0 except = CBFunctor0());
    HRESULT Recalculate();  // everything that follows from the lines

    // --- Searching the rows for a text (textsearch.cpp): on until another one, or none, is given ---
    bool SearchTargets(const char* text);  // true: some row has it
    bool IsFound(const CTarget& line) const;
    int32_t GetSearchMatchCount() const;
    int32_t GetCurrentMatch() const { return GetNextMatch(-1); }  // the first; -1: there is none
    // These go round at the ends, and answer the given row when there is none.
    int32_t GetNextMatch(int32_t after) const;
    int32_t GetPrevMatch(int32_t before) const;

    // --- Stock (transactionstock.h) ---
    // Expiry dates of serial numbers of an item, as they are being entered; a save stores them.
    using ExpirationDates = std::map<Util::TString, DateType32>;
    ExpirationDates* GetSNExpDateMap(int32_t item);
    void SetSNExpDateMap(const ExpirationDates& dates, int32_t item);
    bool IsSerialLotMandatoryFeatureOn() const;
    // May the line take that much? Negative only where the company lets no stock fall below zero.
    HRESULT ValidateItemQuantity(const CItemTarget* line, const CItem& item, const CSite& site,
                                 const BalType& baseQuantity) const;
    // After kErrNegativeInventory and kErrSiteQuantities.
    const std::vector<NegativeInventoryTarget>& GetNegativeInventoryTargets() const;
    const std::vector<SiteQuantityRecord>& GetSiteQuantityRecords() const;

    // --- Who hears of what happens in the lines ---
    LINE_EVENT(AdviseTargetFieldChange, UnadviseTargetFieldChange, LineSite, m_fieldChanged)
    LINE_EVENT(AdviseTargetAmountChange, UnadviseTargetAmountChange, LineSite, m_amountChanged)
    LINE_EVENT(AdviseTargetItemChange, UnadviseTargetItemChange, LineSite, m_itemChanged)
    LINE_EVENT(AdviseItemTargetInserted, UnadviseItemTargetInserted, RowsSite, m_itemsInserted)
    LINE_EVENT(AdviseItemTargetDeleted, UnadviseItemTargetDeleted, RowsSite, m_itemsDeleted)
    LINE_EVENT(AdviseAccountOnlyTargetInserted, UnadviseAccountOnlyTargetInserted, RowsSite,
               m_expensesInserted)
    LINE_EVENT(AdviseAccountOnlyTargetDeleted, UnadviseAccountOnlyTargetDeleted, RowsSite, m_expensesDeleted)
    LINE_EVENT(AdviseMEOnlyTargetInserted, UnadviseMEOnlyTargetInserted, RowsSite, m_entitiesInserted)
    LINE_EVENT(AdviseMEOnlyTargetDeleted, UnadviseMEOnlyTargetDeleted, RowsSite, m_entitiesDeleted)
    LINE_EVENT(AdviseLinesChanged, UnadviseLinesChanged, CSimpleAdvisorSite, m_rowsChanged)  // came or went
    // A save drops blank lines; told with the number of those that had others behind them.
    LINE_EVENT(AdviseBlankMiddleTargetsRemoved, UnadviseBlankMiddleTargetsRemoved, AdvisorSite<int32_t>,
               m_blanksRemoved)

  protected:
    explicit TransactionLines(TEditTag* edit);
    ~TransactionLines() override;

    // --- What a kind adds ---
    enum class LineGroup { kSource, kExpenses, kItems, kEntities, kOthers, kTax };
    virtual bool HasItemTable() const { return false; }
    virtual bool SellsItems() const { return false; }  // else they are bought, or only moved
    virtual bool OnlyMovesItems() const { return false; }
    virtual int32_t GetLineSign() const { return 1; }  // -1: of quantities and amounts, as stored
    virtual bool AlwaysFollowsLines() const { return false; }
    virtual HRESULT ValidateItem(const CItem&) const { return kOk; }  // may it stand on a line?
    virtual HRESULT MayDelete(const TargType&) const { return kOk; }
    virtual CTarget* NewTarget(TargType* line, LineGroup group);
    virtual CItem GetTaxItemOfName() const;  // which it usually pays
    virtual void FitTaxLines() {}            // to the other lines, before the tax is worked out

    virtual void RecomputeHomeAmounts() = 0;
    virtual void SetModified() = 0;  // there is something to save now
    // Before a save: the lines that only the company file sees are as the others want them.
    virtual void DropBlankLines();
    void PutCostLines();
    void LinesHaveChanged();
    void ForgetFormerItems();  // what stood on the lines before is no longer to be had back
    void AmountsChanged();     // all that follows from the lines is worked out anew
    void TakeUpPrices();       // those that nobody typed follow the exchange rate
    TransTag& Trans() const { return *m_edit->t; }
    TargType& Source() const;
    // The prices that stand there were agreed on, and hold as long as this currency does.
    void KeepAgreedPrices(const CCurrency& currency);
    void BringUpToDate();  // its items are posted where they are by now, and it pays today's taxes
    const TransTag* GetStored() const;  // as it is in the company file; null: it is new

    TEditTag* const m_edit;
    const std::unique_ptr<TransactionStock> m_stock;

  private:
    friend class CTarget;
    friend class CItemTarget;
    friend class LinesEdit;
    friend class SalesTaxLines;
    friend class TransactionStock;

    bool LeaveOutBilledCosts();  // with what was put on them; false: there were none

    // --- One of the tables ---
    struct Rows;
    Rows ItemRows();
    Rows ExpenseRows();
    Rows EntityRows();
    HRESULT Insert(const Rows& rows, int32_t row, int32_t count, RowsFunctor except);
    HRESULT Delete(const Rows& rows, int32_t row, int32_t count, RowsFunctor except);
    int32_t DropBlanks(Rows (TransactionLines::*rowsOf)());  // how many had others behind them
    CTarget* GetLineIn(int32_t first, int32_t count, int32_t row) const;
    int32_t GetRowIn(int32_t first, int32_t count, const CTarget* line) const;  // -1 none
    int32_t FirstItemIndex() const { return 1 + GetNumAccntOnlyTargets(); }
    int32_t FirstEntityIndex() const { return FirstItemIndex() + GetItemTargetCount(); }
    LineGroup GroupOf(int32_t index) const;

    // --- What the lines tell, and what follows from them ---
    void LineChanged(CTarget& line, std::string_view getter);
    BalType RecomputeLines();  // answers what is taxable
    void ShowSums() const;     // what subtotals and groups of a loaded transaction come to
    void SumUp();

    // --- Sales tax ---
    TargType* GetTaxLine(int32_t i) const;  // without the first line of a group; null: there are fewer

    // --- Groups of items: the first line, the members, the end ---
    void FillGroup(CItemTarget& first);
    void EmptyGroup(CItemTarget& first);
    void ScaleGroup(CItemTarget& first);
    bool IsInGroup(const CItemTarget& line) const;  // a member: another group has no place there

    int32_t CountSearchedRows() const;
    int32_t GetMatch(int32_t from, int32_t step) const;

    static inline uint64_t s_lastVersion = 0;
    uint64_t m_linesVersion = ++s_lastVersion;
    int32_t m_openEdits = 0;  // LinesEdit
    bool m_haveAmountsChanged = false, m_isRecomputing = false;
    mutable bool m_areSumsShown = false;
    std::string m_searched;  // without regard to letter case
};
