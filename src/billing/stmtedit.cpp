/*
 * Works out the default period, reads and stores the choices of a run, and lists the customers
 * whom they cover. Covers judges one name by the chosen mode. CStatementCustJobIter puts that
 * question for the names of the customer list once, in its constructor, and then hands out its own
 * list, so later changes to the choices do not reach it.
 */
#include "src/billing/stmtedit.h"

#include <algorithm>
#include <map>

#include "host/books/catalogmodel/lists.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/books/settingsstore/billingprefs.h"
#include "host/books/storekernel/companyfile.h"

using namespace BillingPrefs;

// After a month's last day comes the last day of the next; as long as that is still to come, the same day
// there, or the 28th where that is to come, too.
static DateType32 EndAfter(DateType32 end, DateType32 today) {
    constexpr int32_t kInEachMonth = 28;
    for (const DateType32 next : {MonthAfter(end), SameDayNextMonth(end)})
        if (next <= today) return next;
    // Day 28 exists in every month, so the date stays valid: an end on the 31st becomes the 28th,
    // one on the 15th stays the 15th.
    return MonthToDate(DateToMonth(MonthAfter(end)), std::min(end.GetDay(), kInEachMonth));
}

// It goes on from the last statements, in whole months.
void StmtEditTag::SetDefaultPeriod(DateType32 lastStatement, DateType32 today) {
    // With no valid last date, today takes its place. On 15 June the next end is still to come, so
    // the period becomes 16 May to 15 June.
    const DateType32 last = lastStatement.ValidDate() ? lastStatement : today;
    endDate = EndAfter(last, today);
    startDate = DateAdd(last, 1);
    // No whole month has passed since the last statements, so the month that ended with them is
    // offered again.
    if (endDate > today) {
        startDate = DateAdd(SameDayLastMonth(last), 1);
        endDate = last;
    }
    while (EndAfter(endDate, today) <= today) endDate = EndAfter(endDate, today);
    statementDate = endDate;
}

void StmtEditTag::ReadChoices() {
    style = GetStatementStyle();
    // The stored style may have been deleted since, or never chosen.
    if (style.IsNotValid() || style.GetDeleted()) ELStyleGetDefaultForView(&style, TVIEW_STMTCHG, 0);
    mode = GetStmtForCustomers();
    isPerJob = GetStmtPrintOne();
    suppressesZero = GetStmtSuppressZeroBals();
    printsDueDate = GetStmtPrintDueDate();
    kind = GetStmtBalForwardOrOpenTxn();
    onlyPastDue = GetStmtIncludeTxnPastDue();
    daysPastDue = GetStmtDaysPastDue();
    showsInvoiceDetail = GetStmtShowInvoiceDetail();
    isInZipOrder = GetStmtPrintInOrderByZip();
    suppressesBelow = GetStmtSuppressBalLessThan();
    threshold = GetStmtBalLessThan();
    suppressesNoActivity = GetStmtSuppressNoAcctActivity();
    suppressesInactive = GetStmtSuppressInactiveCusts();
}

void StmtEditTag::StoreChoices() const {
    // Every setter belongs between this and Commit, and needs its counterpart in ReadChoices.
    WriteTransaction save;
    SetStatementStyle(style);
    SetStmtForCustomers(mode);
    SetStmtPrintOne(isPerJob);
    SetStmtSuppressZeroBals(suppressesZero);
    SetStmtPrintDueDate(printsDueDate);
    SetStmtBalForwardOrOpenTxn(kind);
    SetStmtIncludeTxnPastDue(onlyPastDue);
    SetStmtDaysPastDue(daysPastDue);
    SetStmtShowInvoiceDetail(showsInvoiceDetail);
    SetStmtPrintInOrderByZip(isInZipOrder);
    SetStmtSuppressBalLessThan(suppressesBelow);
    SetStmtBalLessThan(threshold);
    SetStmtSuppressNoAcctActivity(suppressesNoActivity);
    SetStmtSuppressInactiveCusts(suppressesInactive);
    save.Commit();
}

// --- Who gets one ---

bool StmtEditTag::Covers(const CName& name) const {
    // Unless each job gets its own, only customers count. Names picked by hand, in kSeveral and
    // kOne, are covered without this test, even when they are jobs.
    const bool hasOwn = isPerJob || !name.IsJob();
    switch (mode) {
        case kAll:
            return hasOwn;
        case kSeveral:
            // Per job, this climbs through the parents: with customer 12 selected, a job under one
            // of its jobs is covered, too.
            return selection.contains(name.GetRecNum()) ||
                   (isPerJob && name.IsJob() && Covers(name.GetParent()));
        case kOne:
            return name == custJob || (isPerJob && name.IsDescendant(custJob));
        case kOfType:
            return hasOwn && custType.IsValid() && CCustType::Of(name) == custType;
        case kBySendMethod:
            return hasOwn && name.GetPreferredSendMethod() == sendMethod;
        default:
            return false;
    }
}

CStatementCustJobIter::CStatementCustJobIter(const StmtEditTag* edit) {
    // Equal keys keep the order in which they came in. Without ZIP order all keys are empty, so
    // the list's own order stays; with it, names that have no ZIP code come first.
    std::multimap<std::string, CName> byZip;
    CName name;
    EdListViewIter customers(GetNameListPtr(), KxEnumerations::kNameCustomer + 1,
                             edit->suppressesInactive ? kLeaveHiddenOut : kWithHidden);
    for (bool more = customers.First(name); more; more = customers.Next(name)) {
        if (edit->Covers(name)) byZip.emplace(edit->isInZipOrder ? GetZip(name) : "", name);
    }
    for (const auto& [zip, covered] : byZip) m_names.push_back(covered);
}

bool CStatementCustJobIter::First(CName& name) {
    m_position = 0;
    return Next(name);
}

bool CStatementCustJobIter::Next(CName& name) {
    if (m_position == m_names.size()) return false;
    name = m_names[m_position++];
    return true;
}

std::string GetZip(const CName& name) {
    for (int32_t n = kAddressLines - 1; n >= 0; --n) {
        const std::string line = name.GetAddr(n);
        if (line.empty()) continue;
        // Adding 1 to npos wraps round to 0.
        const size_t place = line.rfind(',') + 1;  // 0 without a comma
        const size_t digit = line.find_first_of("0123456789", place);
        // The larger start keeps a space before the comma from counting: "New York,10001" gives
        // "10001", not "York,10001".
        return digit == std::string::npos ? "" : line.substr(std::max(line.rfind(' ', digit) + 1, place));
    }
    // Reached only when all address lines are empty; a line without a digit has already given "".
    return name.IsJob() ? GetZip(name.GetParent()) : "";
}
