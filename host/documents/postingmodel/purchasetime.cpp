// Paying somebody who is no employee for recorded time.

#include <algorithm>
#include <regex>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/timeactivities.h"
#include "host/books/postingkernel/targtype.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/purchasetransaction.h"

bool CPurchaseTransaction::TimeActivitiesApply() const {
    return IsTimeTracked() && (GetTViewType() == TVIEW_BILL || GetTViewType() == TVIEW_CHECK);
}

HRESULT CPurchaseTransaction::ImportTimeActivities(const TActList* activities, uint32_t firstRow) {
    if (!activities) return kErrBadArgument;
    const LinesEdit edit(this);
    // A row past the end becomes the end: with 5 item lines, 99 gives 5.
    int32_t row = int32_t(std::min(firstRow, uint32_t(GetItemTargetCount())));
    bool lacksItem = false, lacksCost = false;
    for (const TimeActivity& activity : activities->activities) {
        if (HRESULT refused = InsertTargetAt(row); FAILED(refused)) return refused;
        CItemTarget* line = GetItemTarget(row);
        const CItem item(activity.item);
        // Without an item, with a group, or if the line refuses the item, the line is still made.
        // It has the hours, customer and date, and the result tells that an item is lacking.
        const bool hasItem = item.IsValid() && !item.GetIsGroup() && SUCCEEDED(line->SetItem(item));
        line->SetQuantity(activity.hours);
        line->SetName(CName(activity.customer));
        if (!activity.note.IsEmpty()) line->SetMemo(activity.note);
        line->SetServiceDate(activity.date);
        // Moving on by one keeps the activities in their order, in front of the lines that stood
        // at that row.
        ItemLine(row++).SetBasedOnTact(true);
        lacksItem |= !hasItem;
        // A missing cost is noted only where there is an item, so a line is not counted for both
        // reasons.
        lacksCost |= hasItem && IsZero(item.GetUnitCost());
    }
    if (lacksItem) return lacksCost ? kTimeWithoutBoth : kTimeWithoutItem;
    return lacksCost ? kTimeWithoutCost : kOk;
}

void CPurchaseTransaction::DropAddedTime() {
    const LinesEdit edit(this);
    // From the last row up, so that a deletion does not shift rows still to be looked at. Lines
    // with a record number were saved before and stay.
    for (int32_t row = GetItemTargetCount() - 1; row >= 0; --row) {
        const TargType& line = ItemLine(row);
        if (!line.GetRecNum() && !line.GetServiceDate().IsZero()) DeleteTargetsAt(row, 1);
    }
    // "(10/01/2026 - 10/15/2026)"; what else stands in brackets was typed.
    static const std::regex kPeriod(R"(\(\d+\D\d+\D\d+ - \d+\D\d+\D\d+\))");
    // Every period in the memo goes, but the blank before it stays: "Work (10/01/2026 -
    // 10/15/2026)" becomes "Work ".
    SetMemo(std::regex_replace(GetMemo().c_str(), kPeriod, "").c_str());
}
