// What the window of a new paycheck begins with, and what a save asks about the days that it pays for.

#include <algorithm>
#include <map>
#include <optional>
#include <string>

#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/paycheck.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/hosttexts.h"

namespace {

// Finds the employee behind a name. Who was in the list as a vendor has a second name for the wages, as the
// list advises: "Nina Berg" and "Nina Berg (2)".
class Employees {
  public:
    Employees() {
        CName employee;
        EdListViewIter all(employee.GetList(), KxEnumerations::kNameEmployee + 1, kWithHidden);
        for (bool more = all.First(employee); more; more = all.Next(employee)) {
            const auto [same, isFirst] = m_byPerson.emplace(PersonOf(employee), employee.GetRecNum());
            if (!isFirst) same->second = 0;  // it may be either
        }
    }
    int32_t Behind(const CName& name) const {  // 0: nobody who is known
        if (name.GetType() == KxEnumerations::kNameEmployee) return name.GetRecNum();
        const auto found = m_byPerson.find(PersonOf(name));
        return found == m_byPerson.end() ? 0 : found->second;
    }

  private:
    static Util::TString PersonOf(const CName& name) {
        const std::string whole = name.GetName();
        return whole.substr(0, whole.find(" (")).c_str();
    }
    std::map<Util::TString, int32_t> m_byPerson;
};

// What is left of the employee's advances on the account, which never has less than that. What stands there
// under no employee may be his, as far as nobody else has paid it back. None: nobody ever had an advance that
// could be his, and something else is held back there.
std::optional<BalType> LeftOfAdvances(const CAccnt& account, const CName& employee) {
    struct Advances {
        BalType left;
        bool wereGiven = false;
    };
    std::map<int32_t, Advances> people;  // by employee; 0: under no employee
    BalType all;
    const Employees employees;
    Sql row(
        "SELECT coalesce(line.name, source.name) AS who, sum(line.amount), max(line.amount) FROM line JOIN "
        "line "
        "source ON source.master = line.master AND source.place = 0 WHERE line.account = ? AND line.posted "
        "GROUP BY who");
    for (row.With(account.GetRecNum()); row.Next();) {
        Advances& one = people[employees.Behind(CName(int32_t(row.Int(0))))];
        one.left = one.left + row.Balance(1);
        one.wereGiven |= row.Int(2) > 0;
        all = all + row.Balance(1);
    }
    const Advances his = people[employee.GetRecNum()];
    if (his.wereGiven && !his.left.IsNegative()) return std::min(his.left, all);
    if (!his.wereGiven && !people[0].wereGiven) return std::nullopt;
    BalType left = his.left;
    for (const auto& [who, one] : people) {
        const bool isPaidBackByAnother = who != employee.GetRecNum() && one.left.IsNegative();
        if (!who || isPaidBackByAnother) left = left + one.left;
    }
    return std::min(left, all);
}

// A deduction ends with what it pays back.
void EndDeductions(std::vector<PaycheckDetail::Line>& lines, const CName& employee) {
    std::map<int32_t, std::optional<BalType>> advances;  // by account
    std::erase_if(lines, [&](PaycheckDetail::Line& line) {
        if (!line.item.IsLiability() || line.item.IsPaidToAgency()) return false;
        const CAccnt account = line.item.GetLiabilityAccount();
        const auto found = advances.try_emplace(account.GetRecNum(), LeftOfAdvances(account, employee)).first;
        if (!found->second) return false;
        BalType& left = *found->second;
        line.amount = std::min(line.amount, left);
        left = left - line.amount;
        return !IsGTZero(line.amount);
    });
}

// Of what he gets for the same days, the usual is what he has got more often and for more days, else for the
// longest time: a salary may follow the bonus that he began with, and one that was deleted is entered anew
// after its bonus. But a commission for a month has more days than the salary of its weeks, and tips come
// more often than that of a month. The rest is paid besides.
bool IsPaidBesides(const CName& employee, uint32_t paycheck) {
#define DAY_OF(date) \
    "(" date " / 10000 * 372 + " date " / 100 % 100 * 31 + " date " % 100)"  // months of 31 days
    Sql usual(
        "WITH his AS (SELECT master.id, periodBegin, periodEnd, first.payItem FROM line "
        "JOIN master ON master.id = line.master JOIN line first ON first.master = master.id AND "
        "first.place = 1 WHERE line.place = 0 AND line.name = ? AND line.view = ? AND line.amount <> 0), "
        "periods AS (SELECT payItem, min(id) AS since, " DAY_OF("periodEnd") " - " DAY_OF("periodBegin")
        " + 1 AS days FROM his GROUP BY payItem, periodBegin, periodEnd), "
        "known AS (SELECT payItem, count(*) AS times, sum(days) AS days, -min(since) AS age FROM periods "
        "GROUP BY payItem) "
        "SELECT 1 FROM his paid JOIN known ON known.payItem = paid.payItem "
        "JOIN his other ON other.periodBegin <= paid.periodEnd AND other.periodEnd >= paid.periodBegin "
        "JOIN known as_other ON as_other.payItem = other.payItem WHERE paid.id = ? AND paid.periodEnd > 0 "
        "AND (sign(as_other.times - known.times) + sign(as_other.days - known.days), as_other.age, -other.id) "
        "> (0, known.age, -paid.id)");
#undef DAY_OF
    return usual.With(employee.GetRecNum(), TVIEW_PAYCHECK, paycheck).Next();
}

// His usual paycheck for some of these days, the latest one; 0 none.
uint32_t FindPaid(const CName& employee, DateType32 begin, DateType32 end, uint32_t except) {
    Sql paid(
        "SELECT master.id FROM line JOIN master ON master.id = line.master WHERE place = 0 AND line.name = ? "
        "AND line.view = ? AND master.id <> ? AND line.amount <> 0 AND periodBegin <= ? AND periodEnd >= ? "
        "ORDER BY line.date DESC, master.id DESC");
    for (paid.With(employee.GetRecNum(), TVIEW_PAYCHECK, except, end.AsULong(), begin.AsULong());
         paid.Next();) {
        if (!IsPaidBesides(employee, uint32_t(paid.Int(0)))) return uint32_t(paid.Int(0));
    }
    return 0;
}

}  // namespace

PaycheckDetail CPaycheck::ProposeDetail() const {
    const PaycheckDetail detail = GetDetail();
    return GetRecNum() || !detail.lines.empty() ? detail : ProposeAnew();
}

PaycheckDetail CPaycheck::ProposeAnew() const {
    PaycheckDetail detail = GetDetail();
    detail.lines.clear();
    detail.periodBegin = CreateDate(1, GetDate().GetMonth(), GetDate().GetYear());
    detail.periodEnd = GetDate();
    if (GetName().IsNotValid()) return detail;
    Sql paid(
        "SELECT master FROM line WHERE place = 0 AND name = ? AND view = ? ORDER BY date DESC, master DESC");
    TransTag earlier;
    TransTag* read = &earlier;
    for (paid.With(GetName().GetRecNum(), TVIEW_PAYCHECK); paid.Next();) {
        if (!TransTag::ReadTrans(uint32_t(paid.Int(0)), &read) || IsVoid(*earlier.GetTarget(0))) continue;
        if (IsPaidBesides(GetName(), uint32_t(paid.Int(0)))) continue;
        const PaycheckDetail last = PaycheckDetail::Of(earlier);
        if (last.periodEnd >= SameDayLastMonth(detail.periodBegin) && last.periodEnd < GetDate())
            detail.periodBegin = DateAdd(last.periodEnd, 1);
        detail.lines = last.lines;
        EndDeductions(detail.lines, GetName());
        detail.hours = last.hours;
        break;
    }
    return detail;
}

HRESULT CPaycheck::SetName(const CName& employee, CBFunctor0 except) {
    const CName before = GetName();
    const auto lines = GetDetail().lines;
    const bool isProposed = !GetRecNum() && !lines.empty() && lines == ProposeAnew().lines;
    const HRESULT result = KindOf::SetName(employee, except);
    if (isProposed && !(before == GetName())) SetDetail({});
    return result;
}

HRESULT CPaycheck::AskBeforeSave() {
    const MasterType &stored = *m_edit->oldT->GetMaster(), &now = *GetMaster();
    const bool isAsStored = GetRecNum() && m_edit->oldT->GetTarget(0)->GetName() == GetName() &&
                            stored.GetPeriodBegin() == now.GetPeriodBegin() &&
                            stored.GetPeriodEnd() == now.GetPeriodEnd();
    const uint32_t other = FindPaid(GetName(), now.GetPeriodBegin(), now.GetPeriodEnd(), GetRecNum());
    if (isAsStored || IsVoid() || !other) return KindOf::AskBeforeSave();
    Util::TString question;
    question.FormatParams(HostText(kTextsTransactionQuestions, kAskPaidTwice + 1),
                          DescribeTransaction(other));
    return GetConfirm()->Ask(kAskPaidTwice, question) == kConfirmYes ? KindOf::AskBeforeSave() : kErrTold;
}
