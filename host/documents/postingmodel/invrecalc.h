#pragma once
// Works out the lines of a transaction in one pass, line after line: what percentages, discounts, subtotals,
// groups, payments and taxes among them come to, each by the lines above it. Whoever wants the amounts of a
// transaction makes one of these, feeds it every line in order, and reads the totals from its fields.
//
//   InvRecalcType pass(true, false, false, false);
//   for (…) pass.AddTarg(transaction, line, index);
//   total = pass.document[kNetTotal];

#include <array>

#include "host/books/catalogmodel/customfields.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/subtotalfields.h"
#include "host/books/postingkernel/linestates.h"
#include "host/documents/postingmodel/markupshares.h"

class CItemTarget;
class TargType;
class TransTag;

enum IR_TOTALS : int32_t {
    kNetTotal = 0,
    kMarkupTotal = 1,
    kNominalTotal = 2,
    kTaxableTotal = 3,  // after discounts
    kPaymentTotal = 4,
    kTaxLineTotal = 5,
    kDiscountTotal = 6,
    kTaxableDiscountTotal = 7,
    kRunningDiscounts = 8,  // those that follow each other up to this line
    kRunningTaxableDiscounts = 9,
    kTaxTotal = 10,
    kTotalCount = 11,
};

// What a subtotal can sum up.
enum SubtotalField : int32_t {
    kSubtotalAmount = 0,
    kSubtotalQuantity = 1,
    kSubtotalPrice = 2,
    kSubtotalCost = 3,
    kSubtotalFirstCustom = 4,
    kSubtotalFieldCount = kSubtotalFirstCustom + kCustomItemFields,
};
enum SumLevel : int32_t {
    kWholeDocument = 0,
    kDocumentSinceSubtotal = 1,
    kWholeGroup = 2,
    kGroupSinceSubtotal = 3,
    kWholeOrder = 4,
    kSumLevels = 5,
};

struct InvRecalcType {
    using Totals = std::array<BalType, kTotalCount>;
    using FieldFlags = std::array<bool, kSubtotalFieldCount>;
    using FieldSums = std::array<std::array<BalType, kSumLevels>, kSubtotalFieldCount>;

    // Payments that are percentages are worked out; nominal totals go to the lines; costs stay alone; nothing
    // at all goes to the lines.
    InvRecalcType(uint8_t percentPayments, uint8_t nominalTotals, uint8_t noCost, uint8_t noWriteBack);

    // Whether the amount of the line changed. `index` is its place in the transaction.
    uint8_t AddTarg(TransTag* transaction, TargType* line, int32_t index);
    // What a percentage on the next line applies to.
    BalType DerivePreviousAmount(IR_TOTALS total, uint8_t notOfDiscounts) const;
    BalType GetBaseFor(const TargType& percentage) const;       // that is the next line
    const BalType& GetLineAmount() const { return m_now.net; }  // of the line added last

    Totals group, groupSinceSubtotal, document, sinceSubtotal;
    Totals order;  // of the lines that came from the sales order that this one came from
    // Of the last line that is neither a percentage nor a discount, as the customer sees it
    BalType lastAmount;
    BalType quantityTotal;
    BalType salesTotal;  // items and discounts

    bool inGroup = false;
    // Of the line above, by what a subtotal sums up
    FieldFlags lastWasSubtotal{}, isSubtotalOfSubtotals{};
    bool lastWasTaxable = false, lastWasGroupEnd = false, lastWasDiscount = false, lastWasPayment = false,
         lastWasTaxLine = false;
    bool discountAfterSubtotal = false, discountAfterGroupEnd = false, discountAfterDoubleSubtotal = false;
    // A subtotal has used these sums: the next ordinary line begins them anew.
    FieldFlags documentSubtotalTaken{}, groupSubtotalTaken{};

    bool percentPayments, nominalTotals, noCost, noWriteBack;
    bool keepsPercentages = false;  // their amounts stand as they are

    // Sums of quantities, prices, costs and custom fields; and each value by the quantity of its line.
    FieldSums sums, sumsByQuantity;

  private:
    struct Line {  // the one being added
        TransTag* transaction = nullptr;
        TargType* line = nullptr;
        int32_t index = 0;
        KxEnumerations::ItemTypeType type = KxEnumerations::kItemNone;
        BalType rate, net, tax, nominal;
    };
    enum ClearMask { kClearDocument = 1, kClearSinceSubtotal = 2, kClearGroup = 4, kClearGroupSubtotal = 8 };

    // --- By kind of line ---
    void HandleNormalItem();
    void HandleSaleItems();
    void HandleDiscount();
    void HandlePayment() { CountAside(kPaymentTotal); }
    void HandleTaxLine() { CountAside(kTaxLineTotal); }
    void HandleSubtotal();
    void HandleGroupBegin();
    void HandleGroupEnd();

    // --- Percentages ---
    void CalculatePercentItem();
    void PutComputed(const BalType& net, const BalType& nominal, const CItem& taxItem);
    BalType BaseFor(IR_TOTALS total, const BalType& otherwise) const;
    BalType BaseOfTaxLine() const;
    BalType ShareOfAmountAbove() const;
    BalType HandlePercentDiscountTaxes();
    BalType HandleFlatRateDiscountTaxes();

    // --- Sums ---
    void CalcAmount();
    void BeginOrder();
    void Count(IR_TOTALS total, const BalType& value);  // in the document
    void CountInGroup(IR_TOTALS total, const BalType& value);
    void CountAside(IR_TOTALS total);
    void CountQuantity();
    void CountColumns();
    void CountColumn(int32_t field, const BalType& value, const BalType& quantity);
    void UpdateRunningDiscounts();
    void ClearTotals(int32_t mask);
    void ClearColumns(SumLevel level, const FieldFlags& which);
    void RememberLine();  // for the next one
    void RememberAmount();
    void ForgetLine();

    // --- Where a subtotal or percentage takes its base from ---
    bool FollowsSubtotal() const { return lastWasSubtotal[kSubtotalAmount] || discountAfterSubtotal; }
    bool FollowsGroupEnd() const { return lastWasGroupEnd || discountAfterGroupEnd; }
    const Totals& CurrentTotals() const;
    SumLevel GetSubTotalIndexBaseOnFlags(int32_t field) const;

    // --- What a subtotal shows ---
    void TurnOnLastWasSubFlag(int32_t field);
    void TakeSubtotal(int32_t field);
    bool IsPriceSummed() const;
    void SubtotalColumn(int32_t field, bool byQuantity);  // a cost or custom field
    template <class Visit>
    void VisitPrevTargets(
        Visit visit) const;  // lines with items above, the nearest first, until it answers false
    BalType GetTotalOnPrevTargets(int32_t field, bool passesSubtotal) const;
    void UpdateOnPrevTargets(int32_t field, bool byQuantity) const;
    bool PrevTargetWasGroupEnd(int32_t field) const;

    // --- To the line: through its object, which tells whoever shows it, when it has one ---
    void PutAmount(const BalType& amount);
    void PutCombinedAmount(const BalType& amount) const;
    void PutGrossAmount(const BalType& amount) const;
    void PutTaxAmount(const BalType& tax);
    void PutNominalTotals(const BalType& total, const BalType& gross);
    void PutUnitPrice(const BalType& price) const;
    void PutQuantity(const BalType& quantity) const;
    void PutColumn(TargType& line, int32_t field, const BalType& value) const;
    void PutCustomText(TargType& line, int32_t i, const Util::TString& text, bool asEntered) const;
    Util::TString CustomTextOf(int32_t i, const BalType& value) const;
    BalType EnteredIn(const TargType& line, int32_t field) const;  // for one unit of the line
    BalType ShownIn(const TargType& line, int32_t field) const;
    bool IsNumericCustomField(int32_t i) const {
        return m_customFields[size_t(i)].inUse && m_customFields[size_t(i)].type.IsNumber();
    }

    Line m_now;
    uint32_t m_order = 0;      // whose lines are being added
    int32_t m_orderBegin = 1;  // its first line
    bool m_sumsOrder = false;  // the last subtotal was made for its order alone
    BalType m_taxLineBase;
    MarkupShares m_markups;
    BalType m_lastTaxable;             // of the last amount
    int32_t m_lastAmountAt = 0;        // which line has it
    bool m_isPrintedTogether = false;  // the line above, with its neighbours of the same mark
    CSubTotalFieldsMgr m_subtotalFields;
    std::array<CustItemFieldDfnTag, kCustomItemFields> m_customFields;
};
