/*
 * Matches the lines of bills and checks with recorded time, to tell which of it is still unpaid.
 * The worked activities of a payee and the lines that pay him are read afresh for each question,
 * and one matching routine crosses them off against each other. The list that is offered keeps
 * what is left over; the check inside a save uses the same matching to find added lines whose time
 * is already used up. After a transaction was changed or deleted, a follow-up moves the payee's
 * pay period back, so that freed days come up again.
 */
#include "host/documents/postingmodel/paidtime.h"

#include <algorithm>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/followup.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/storekernel/companyfile.h"
#include "host/books/storekernel/refusal.h"

namespace {

// Recorded time has no number of its own, and the line that pays for it may get another item, customer and
// quantity. So each line uses up one activity of its day: the one most like it.
struct PaidWork {
    uint32_t day;
    int32_t customer, item;
    BalType hours;
    // Plays no part in the matching. RefuseTime reads it to name the transaction that has paid.
    uint32_t master;
};

// As recorded: in item, customer and hours, where the activity doesn't leave them open. Alike: in two of
// them. The hours count most, so that those that are left are the ones still owed.
constexpr int kWholly = 13, kAsRecorded = 11, kAlike = 6;

int Likeness(const TimeActivity& activity, const PaidWork& paid) {
    if (activity.date.AsULong() != paid.day) return -1;
    // An equal value gives 4, one that the activity leaves open 3, a different one 0. With 5 for
    // equal hours, full agreement makes 4 + 4 + 5 = 13, and two open values with equal hours 3 + 3
    // + 5 = 11. If customer and item both differ, equal hours alone give 5, which is below kAlike.
    const auto compare = [](int32_t worked, int32_t chosen) { return worked == chosen ? 4 : worked ? 0 : 3; };
    const CItem item(activity.item);
    const bool hasItem = item.IsValid() && !item.GetIsGroup();
    return compare(activity.customer, paid.customer) + compare(hasItem ? activity.item : 0, paid.item) +
           (activity.hours == paid.hours ? 5 : 0);
}

using Activities = std::vector<TimeActivity>;

// Takes out of `activities` what is paid for, and answers the lines for which nothing is left.
std::vector<PaidWork> UseUp(Activities& activities, std::vector<PaidWork> paid, int atLeast = 0) {
    // The best matches go first, over all lines, so that a changed line can't take the activity
    // that another one fits exactly. With 8 and 3 hours worked for one customer and item, and
    // lines of 5 and 3 hours, the 3 is matched at 13, and the 5 then gets the 8 at a likeness of
    // 8. Another day gives -1, which is below the default limit of 0, and so never matches.
    for (int likeness = kWholly; likeness >= atLeast; --likeness) {
        std::erase_if(paid, [&](const PaidWork& each) {
            const auto found = std::ranges::find_if(
                activities, [&](const auto& activity) { return Likeness(activity, each) == likeness; });
            if (found == activities.end()) return false;
            activities.erase(found);
            return true;
        });
    }
    return paid;
}

// A credit takes money back, and pays for nothing.
bool PaysTime(const TargType& line) {
    return line.GetBasedOnTact() && line.GetQuantity() > refBalEmptyQty();
}

PaidWork WorkOf(const TargType& line) {
    return {line.GetServiceDate().AsULong(), line.GetName().GetRecNum(), line.GetItem().GetRecNum(),
            line.GetQuantity(), line.GetMasterRecNum()};
}

std::vector<PaidWork> PaidTo(int32_t payee, uint32_t butBy = 0) {
    // The payee stands on the line at place 0, the work on the others. The conditions on fromTime
    // and quantity are those of PaysTime and have to change together with it, or stored lines and
    // those in memory would be judged differently.
    Sql row(
        "SELECT part.serviceDate, coalesce(part.name, 0), coalesce(part.item, 0), part.quantity, part.master "
        "FROM line part CROSS JOIN line source ON source.master = part.master AND source.place = 0 "
        "WHERE source.name = ? AND part.fromTime = 1 AND part.quantity > 0 AND part.master <> ?");
    std::vector<PaidWork> paid;
    for (row.With(payee, butBy); row.Next();)
        paid.push_back({uint32_t(row.Int(0)), int32_t(row.Int(1)), int32_t(row.Int(2)),
                        row.Balance(3, kBalQuantity), uint32_t(row.Int(4))});
    return paid;
}

bool HasSamePayee(const TransTag& a, const TransTag& b) {
    return a.GetTarget(0)->GetName() == b.GetTarget(0)->GetName();
}

// From the first day that is unpaid again, the payee's time is offered once more.
bool OfferTimeAgain(const TransTag* previous, const TransTag* saved) {
    DateType32 first;
    const CName payee = previous ? previous->GetTarget(0)->GetName() : CName();
    const bool isSamePayee = saved && previous && HasSamePayee(*saved, *previous);
    for (int32_t n = 1; const TargType* line = previous ? previous->GetTarget(n) : nullptr; ++n) {
        // With another payee, or after a deletion, no line counts as still there, so each one that
        // paid for time sets its day free.
        const TargType* now = isSamePayee ? FindLine(saved, line->GetRecNum()) : nullptr;
        const bool isFree = PaysTime(*line) && !(now && PaysTime(*now));
        if (isFree && (first.IsZero() || line->GetServiceDate() < first)) first = line->GetServiceDate();
    }
    if (first.IsZero()) return true;
    // The lambda holds the number and the day by value, because it runs after the commit, when
    // `previous` may be gone.
    CompanyFile::AfterCommit([payee = payee.GetRecNum(), first] {
        CName name(payee);
        LockReturnInfoType info;
        // The date only ever moves back. If lines of May 5 and May 3 were freed and the period
        // ended on May 31, it now ends on May 2; if it ended before May 3, those days are still
        // ahead and nothing is written.
        if (name.GetNonEmployeePayPeriodEndDate() < first || !name.AcquireWriteLock(&info)) return;
        name.SetNonEmployeePayPeriodEndDate(DateAdd(first, -1));
        name.Save();
        name.ReleaseWriteLock();
    });
    return true;
}
const FollowUpOfRecording kFollowUp(&OfferTimeAgain);

}  // namespace

bool ListUnpaidTime(TActList* list, const TActCriteria& criteria) {
    if (!TActListCreate(list, criteria)) return false;
    // The lines of all days are passed, whatever the criteria. Those that find no activity are
    // handed back and ignored here.
    UseUp(list->activities, PaidTo(criteria.nameRecNum));
    return true;
}

// Lines that were made from recorded time have its day.
void LetGoOfOthersTime(TransTag& purchase, const TransTag& before) {
    const bool isSamePayee = HasSamePayee(purchase, before);
    TActList worked;
    for (int32_t n = 1; TargType* line = purchase.GetTarget(n); ++n) {
        if (line->GetServiceDate().IsZero()) continue;
        if (const TargType* stored = isSamePayee ? FindLine(&before, line->GetRecNum()) : nullptr) {
            line->SetBasedOnTact(stored->GetBasedOnTact());
            continue;
        }
        const int32_t payee = purchase.GetTarget(0)->GetName().GetRecNum();
        // The activities are read when the first line needs them, and kept for the following ones.
        if (!worked.GetCount() && !TActListCreate(&worked, {payee, TActCriteria::kByName, {}, {}})) return;
        // Nothing is used up here, so two lines may both match one activity. IsTimeStillUnpaid
        // counts them against each other.
        line->SetBasedOnTact(std::ranges::any_of(worked.activities, [&](const TimeActivity& activity) {
            return Likeness(activity, WorkOf(*line)) >= kAsRecorded;
        }));
    }
}

namespace {

bool RefuseTime(const PaidWork& work, const std::vector<PaidWork>& here,
                const std::vector<PaidWork>& elsewhere) {
    const auto isOfDay = [&](const PaidWork& other) { return other.day == work.day; };
    const auto isSame = [&](const PaidWork& other) {
        return isOfDay(other) && other.customer == work.customer && other.item == work.item;
    };
    auto other = std::ranges::find_if(elsewhere, isSame);
    // `here` includes the line itself, so a count below 2 means that it has no double. Only then
    // is a payment of the same day for another customer or item named as the cause.
    if (other == elsewhere.end() && std::ranges::count_if(here, isSame) < 2)
        other = std::ranges::find_if(elsewhere, isOfDay);
    DateType32 day;
    day.Set(work.day);
    Util::TString why;
    if (other == elsewhere.end()) {
        why.FormatParams("The time of %1 stands here twice. Take one of these lines out.", DateToString(day));
    } else {
        why.FormatParams("%1 has paid the time of %2 meanwhile. Take that line out.",
                         TitleOfTransaction(other->master), DateToString(day));
    }
    return RefuseSave(why.c_str());
}

}  // namespace

bool IsTimeStillUnpaid(const TransTag& purchase, const TransTag& before) {
    const bool isSamePayee = HasSamePayee(purchase, before);
    std::vector<PaidWork> here, kept, added;
    for (int32_t n = 1; const TargType* line = purchase.GetTarget(n); ++n) {
        if (!PaysTime(*line)) continue;
        // A line that already paid this payee when it was stored is kept, even if its hours were
        // changed since. The others have to find time of their own.
        const TargType* stored = isSamePayee ? FindLine(&before, line->GetRecNum()) : nullptr;
        here.push_back(WorkOf(*line));
        const bool isKept = stored && PaysTime(*stored);
        (isKept ? kept : added).push_back(here.back());
    }
    const int32_t payee = purchase.GetTarget(0)->GetName().GetRecNum();
    TActList worked;
    if (added.empty() || !TActListCreate(&worked, {payee, TActCriteria::kByName, {}, {}})) return true;

    Activities left = worked.activities;
    // This purchase is left out, since its stored lines would otherwise use up the time that its
    // present lines need.
    const std::vector<PaidWork> elsewhere = PaidTo(payee, purchase.GetMaster()->GetRecNum());
    UseUp(left, elsewhere);
    // Kept lines choose before added ones, so that a new line can't take their time.
    UseUp(left, kept);
    for (const PaidWork& work : UseUp(left, added, kAlike)) {
        // Stays at -1 if nothing was recorded on that day, and such a line is let through. The
        // comparison is with all the time worked, used up or not.
        int most = -1;
        for (const TimeActivity& activity : worked.activities)
            most = std::max(most, Likeness(activity, work));
        // What the user has changed may be any other time of that day.
        const bool isPaid = most >= kAsRecorded || (most >= 0 && !UseUp(left, {work}).empty());
        // With 8 hours worked and paid elsewhere, an added line of 5 hours for the same customer
        // and item has a likeness of 8, finds nothing left on that day and is refused. If other
        // time of the day is left, UseUp takes it out of `left`, so the next line can't claim it
        // as well.
        if (isPaid) return RefuseTime(work, here, elsewhere);
    }
    return true;
}
