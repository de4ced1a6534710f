#include "host/documents/postingmodel/paidtime.h"

#include <algorithm>
#include <tuple>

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

// Recorded time has no number of its own.
struct Work {
    uint32_t day;
    int32_t customer, item;
    auto operator<=>(const Work&) const = default;
};

struct PaidWork {
    Work work;
    uint32_t master;
};

Work WorkOf(const TimeActivity& activity) {
    const CItem item(activity.item);
    const bool hasItem = item.IsValid() && !item.GetIsGroup();
    return {activity.date.AsULong(), activity.customer, hasItem ? activity.item : 0};
}
Work WorkOf(const TargType& line) {
    return {line.GetServiceDate().AsULong(), line.GetName().GetRecNum(), line.GetItem().GetRecNum()};
}

// What the activity leaves open was chosen on the line that pays it.
bool CanBe(const TimeActivity& activity, const Work& paid) {
    const Work work = WorkOf(activity);
    return work.day == paid.day && (!work.customer || work.customer == paid.customer) &&
           (!work.item || work.item == paid.item);
}
bool IsExactly(const TimeActivity& activity, const Work& paid) {
    return WorkOf(activity) == paid;
}

bool PaysTime(const TargType& line) {
    return line.GetBasedOnTact() && IsNonZero(line.GetQuantity());
}

std::vector<PaidWork> PaidTo(int32_t payee, uint32_t butBy = 0) {
    Sql row(
        "SELECT part.serviceDate, coalesce(part.name, 0), coalesce(part.item, 0), part.master "
        "FROM line part CROSS JOIN line source ON source.master = part.master AND source.place = 0 "
        "WHERE source.name = ? AND part.fromTime = 1 AND part.quantity <> 0 "
        "AND part.master <> ?");
    std::vector<PaidWork> paid;
    for (row.With(payee, butBy); row.Next();)
        paid.push_back(
            {{uint32_t(row.Int(0)), int32_t(row.Int(1)), int32_t(row.Int(2))}, uint32_t(row.Int(3))});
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
        const TargType* now = isSamePayee ? FindLine(saved, line->GetRecNum()) : nullptr;
        const bool isFree = PaysTime(*line) && !(now && PaysTime(*now));
        if (isFree && (first.IsZero() || line->GetServiceDate() < first)) first = line->GetServiceDate();
    }
    if (first.IsZero()) return true;
    CompanyFile::AfterCommit([payee = payee.GetRecNum(), first] {
        CName name(payee);
        LockReturnInfoType info;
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
    std::vector<PaidWork> paid = PaidTo(criteria.nameRecNum);
    for (auto* isOf : {&IsExactly, &CanBe}) {
        std::erase_if(list->activities, [&](const TimeActivity& activity) {
            const auto found =
                std::ranges::find_if(paid, [&](const PaidWork& each) { return isOf(activity, each.work); });
            if (found == paid.end()) return false;
            paid.erase(found);
            return true;
        });
    }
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
        if (!worked.GetCount() && !TActListCreate(&worked, {payee, TActCriteria::kByName, {}, {}})) return;
        line->SetBasedOnTact(std::ranges::any_of(worked.activities, [&](const TimeActivity& activity) {
            return CanBe(activity, WorkOf(*line)) && activity.hours == line->GetQuantity();
        }));
    }
}

bool IsTimeStillUnpaid(const TransTag& purchase, const TransTag& before) {
    const int32_t payee = purchase.GetTarget(0)->GetName().GetRecNum();
    const bool isSamePayee = HasSamePayee(purchase, before);
    const auto isNew = [&](const TargType& line) {
        const TargType* stored = FindLine(&before, line.GetRecNum());
        return PaysTime(line) && !(isSamePayee && stored && PaysTime(*stored));  // a void has let go of it
    };
    TActList worked;
    std::vector<PaidWork> paid;
    for (int32_t n = 1; const TargType* line = purchase.GetTarget(n); ++n) {
        if (!isNew(*line)) continue;
        if (!worked.GetCount()) {
            paid = PaidTo(payee, purchase.GetMaster()->GetRecNum());
            if (!TActListCreate(&worked, {payee, TActCriteria::kByName, {}, {}})) return true;
        }
        const Work work = WorkOf(*line);
        const auto isSame = [&](const TimeActivity& activity) { return CanBe(activity, work); };
        const auto isPaidBy = [&](const PaidWork& other) {
            return std::ranges::any_of(worked.activities, [&](const TimeActivity& activity) {
                return isSame(activity) && CanBe(activity, other.work);
            });
        };
        const auto byOthers = std::ranges::count_if(paid, isPaidBy);
        int64_t above = 0;  // it was added to this one twice
        for (int32_t m = 1; m < n; ++m) {
            const TargType& other = *purchase.GetTarget(m);
            above += PaysTime(other) && isPaidBy({WorkOf(other), 0});
        }
        if (!(byOthers + above) || byOthers + above < std::ranges::count_if(worked.activities, isSame))
            continue;
        Util::TString why;
        if (!byOthers) {
            why.FormatParams("The time of %1 stands here twice. Take one of these lines out.",
                             DateToString(line->GetServiceDate()));
            return RefuseSave(why.c_str());
        }
        why.FormatParams("%1 has paid the time of %2 meanwhile. Take that line out.",
                         TitleOfTransaction(std::ranges::find_if(paid, isPaidBy)->master),
                         DateToString(line->GetServiceDate()));
        return RefuseSave(why.c_str());
    }
    return true;
}
