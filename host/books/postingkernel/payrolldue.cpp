#include "host/books/postingkernel/payrolldue.h"

#include "host/books/catalogmodel/payitem.h"
#include "host/books/postingkernel/followup.h"
#include "host/books/postingkernel/transtag.h"

namespace {

const CompanySchema kDue(
    "CREATE TABLE IF NOT EXISTS payroll_due(item INTEGER PRIMARY KEY, "
    "amount INTEGER NOT NULL CHECK(typeof(amount) = 'integer'));"
    "CREATE TABLE IF NOT EXISTS payroll_day(item INTEGER, paid INTEGER, date INTEGER, "
    "amount INTEGER NOT NULL, PRIMARY KEY(item, paid, date)) WITHOUT ROWID");

DateType32 CountedFrom(const MasterType& master) {
    const bool hasPeriod = master.GetView() == TVIEW_LIABCHECK && !master.GetPeriodEnd().IsZero();
    return hasPeriod ? std::min(master.GetDate(), master.GetPeriodEnd()) : master.GetDate();
}

void Count(const TransTag* check, int sign) {
    const TViewType view = check ? check->GetMaster()->GetView() : TVIEW_ANY;
    if (view != TVIEW_PAYCHECK && view != TVIEW_LIABCHECK) return;
    const bool isPayment = view == TVIEW_LIABCHECK;
    const uint32_t date = CountedFrom(*check->GetMaster()).AsULong();
    for (int32_t n = 1; const TargType* line = check->GetTarget(n); ++n) {
        if (!IsPayrollLiabilityLine(*line)) continue;
        const int32_t item = line->GetPayItem().GetRecNum();
        const int64_t owed = -sign * line->GetAmount().Figure();
        Sql("INSERT INTO payroll_due VALUES(?, ?) ON CONFLICT DO UPDATE SET amount = amount + "
            "excluded.amount")
            .With(item, owed)
            .Run();
        Sql("INSERT INTO payroll_day VALUES(?, ?, ?, ?) "
            "ON CONFLICT DO UPDATE SET amount = amount + excluded.amount")
            .With(item, isPayment, date, owed)
            .Run();
        Sql("DELETE FROM payroll_day WHERE item = ? AND paid = ? AND date = ? AND amount = 0")
            .With(item, isPayment, date)
            .Run();
    }
}

const FollowUpOfRecording kKeepsSums([](const TransTag* previous, const TransTag* saved) {
    Count(previous, -1);
    Count(saved, 1);
    return true;
});

}  // namespace

bool IsPayrollLiabilityLine(const TargType& line) {
    const CCPayItem& item = line.GetPayItem();
    return item.IsValid() && item.IsLiability() && line.GetAccnt() == item.GetLiabilityAccount();
}

BalType GetPayrollDue(const CCPayItem& item, DateType32 through) {
    Sql due(
        "SELECT amount - (SELECT coalesce(sum(amount), 0) FROM payroll_day "
        "WHERE item = ?1 AND paid IN (0, 1) AND date > ?2) FROM payroll_due WHERE item = ?1");
    return due.With(item.GetRecNum(), through.AsULong()).Next() ? due.Balance(0) : BalType_ZERO_DOLLAR;
}

DateType32 GetPayrollDueSince(const CCPayItem& item) {
    Sql first(
        "SELECT min(date) FROM payroll_day WHERE item = ?1 AND paid = 0 AND date > "
        "(SELECT coalesce(max(date), 0) FROM payroll_day WHERE item = ?1 AND paid = 1)");
    DateType32 date;
    if (first.With(item.GetRecNum()).Next()) date.Set(uint32_t(first.Int(0)));
    return date;
}
