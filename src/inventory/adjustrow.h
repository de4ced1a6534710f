#pragma once
// One row of an adjustment while it is being entered: what there is of its item on the day of the adjustment
// once the rows above have had their effect, what the user has typed, and what follows from both. Rows become
// lines only when they are saved.

#include <memory>

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/site.h"
#include "host/documents/postingmodel/inventoryadjust.h"

enum AdjustmentType : int32_t {
    kAdjustQuantity = 0,
    kAdjustValue = 1,
    kAdjustQuantityAndValue = 2,
    kAdjustSerialNumbers = 3,
    kAdjustLots = 4,
};

// What the header of the window means to its rows.
struct AdjustmentHeader {
    int32_t type;
    DateType32 date;
    CSite site;
    bool hasSites, hasBins;
    const TransTag* stored;  // null: the adjustment is new
    // Item and number of its lines, in order: a count has thousands, and each row asks for its own.
    mutable std::vector<std::pair<int32_t, uint32_t>> storedLines = {};

    bool IsAboutValue() const { return type == kAdjustValue || type == kAdjustQuantityAndValue; }
    bool CountsBins() const { return hasBins && type != kAdjustValue; }
    bool IsAboutNumbers() const { return type == kAdjustSerialNumbers || type == kAdjustLots; }
};

struct CInventoryAdjustTableData {
    // --- What is entered ---
    CItem item;
    CSite bin;
    CClass classOfLine;
    BalType newQuantity = refBalEmptyQty(), qtyDifference = refBalEmptyQty();
    BalType newValue = refBalEmptyDollar(), valueDifference = refBalEmptyDollar();
    // Of each pair the one that was typed stays when the stock is another one. A value that nobody typed is
    // that of the quantity; a recorded one is until another quantity is typed.
    bool isNewQuantityEntered = false, isValueEntered = false, isNewValueEntered = false;
    Util::TString numbers, numbersToRemove, numbersToAdd;
    BalType countAdjustment = refBalEmptyQty(), newCount = refBalEmptyQty();  // of a lot
    DateType32 expiry, previousExpiry;
    bool areNumbersUnchecked = false, isExpiryUnchecked = false;
    bool isFoundInBins = false;  // nobody typed it: what a count in bins took of what lay in none

    // --- What is looked up ---
    BalType quantityAbove = BalType(kBalQuantity, 0), valueAbove;  // that the rows above change of its item
    Util::TString description, unit;
    BalType onHand = refBalEmptyQty(), onHandAtSite = refBalEmptyQty();
    BalType onHandThere = refBalEmptyQty();  // in the bin where there are bins, else at the site
    BalType value = refBalEmptyDollar(), averageCost = refBalEmptyQty();
    BalType lotCount = refBalEmptyQty();

    // What others have changed of it since the new quantity, value or lot count was typed: it was meant for
    // what there was then.
    struct Changes {
        BalType there = BalType(kBalQuantity, 0), inAll = there, ofLot = there;
    } changed;

    std::shared_ptr<CItemUpdateItemTarget> line;  // null: it has none yet

    void TakeLine(CItemUpdateItemTarget& stored, const AdjustmentHeader& header);
    void HoldLine(CItemUpdateItemTarget& target);
    void TakeItem(const CItem& other, const AdjustmentHeader& header);  // what was typed for the old one goes

    void RefreshFromItem(const AdjustmentHeader& header);
    void FollowOthers(const AdjustmentHeader& header);  // who have changed the stock
    void StandOn(const BalType& quantity, const BalType& worth,
                 const AdjustmentHeader& header);  // the rows above
    void UpdateLotNumberCount(const AdjustmentHeader& header);
    BalType CountLot(const AdjustmentHeader& header) const;  // that is there without this adjustment
    void FollowQuantity(const AdjustmentHeader& header);     // one of its pair was typed
    void FollowStock(const AdjustmentHeader& header);  // after RefreshFromItem, or when a value was typed

    // What a save makes of it
    BalType GetQuantityToSave(const AdjustmentHeader& header) const;
    BalType GetAmountToSave(const AdjustmentHeader& header) const;
    BalType GetNumberDelta(const AdjustmentHeader& header) const;
    const Util::TString& GetSerialOrLotText(const AdjustmentHeader& header) const;
    bool HasEffect(const AdjustmentHeader& header) const;
    bool DiffersFromLine(const AdjustmentHeader& header) const;
    bool IsOutdated(const AdjustmentHeader& header) const;  // what is typed was meant for another stock
    // Of all at the site; below zero where goods of a bin went without naming it. Without this adjustment.
    BalType GetOnHandInNoBin(const AdjustmentHeader& header) const;
    const BalType& GetOnHandForNumbers(const AdjustmentHeader& header) const {
        return header.hasSites ? onHandAtSite : onHand;
    }

  private:
    std::vector<TargType> ReadStoredLines(const AdjustmentHeader& header) const;
    const BalType& GetCounted(const AdjustmentHeader& header) const;  // of which a new quantity is told
    BalType ValueOf(const BalType& quantity) const;
    BalType WorthOfDifference(const AdjustmentHeader& header) const;
    void FollowPair(const AdjustmentHeader& header);
    void FollowValue();
};
