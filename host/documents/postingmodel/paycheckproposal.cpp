// What the window of a new paycheck begins with, and what a save asks about the days that it pays for.

#include <algorithm>
#include <map>
#include <optional>

#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/paycheck.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/hosttexts.h"

namespace {

// What is left of the employee's advances on the account. One that was entered without a name is his who has
// paid back of it. None: he never had any, and something else is held back there.
std::optional<BalType> LeftOfAdvances(const CAccnt& account, const CName& employee) {
    Sql his(
        "SELECT coalesce(sum(amount), 0), max(amount) FROM (SELECT line.amount FROM line source CROSS JOIN "
        "line ON "
        "line.master = source.master WHERE source.place = 0 AND source.name = ?1 AND line.name IS NULL AND "
        "line.account = ?2 AND line.posted UNION ALL "
        "SELECT amount FROM line WHERE name = ?1 AND account = ?2 AND posted)");
    Sql nobodys(
        "SELECT coalesce(sum(line.amount), 0), max(line.amount) FROM line JOIN line source ON source.master "
        "= "
        "line.master AND source.place = 0 WHERE line.account = ? AND line.posted AND line.name IS NULL AND "
        "source.name IS NULL");
    his.With(employee.GetRecNum(), account.GetRecNum()).Next();
    if (his.Int(1) > 0 && his.Int(0) >= 0) return his.Balance(0);
    nobodys.With(account.GetRecNum()).Next();
    if (his.Int(1) <= 0 && nobodys.Int(1) <= 0) return std::nullopt;
    return his.Balance(0) + nobodys.Balance(0);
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

}  // namespace

PaycheckDetail CPaycheck::ProposeDetail() const {
    PaycheckDetail detail = GetDetail();
    if (GetRecNum() || !detail.lines.empty()) return detail;
    detail.periodBegin = CreateDate(1, GetDate().GetMonth(), GetDate().GetYear());
    detail.periodEnd = GetDate();
    if (GetName().IsNotValid()) return detail;
    Sql paid(
        "SELECT master FROM line WHERE place = 0 AND name = ? AND view = ? ORDER BY date DESC, master DESC");
    TransTag earlier;
    TransTag* read = &earlier;
    for (paid.With(GetName().GetRecNum(), TVIEW_PAYCHECK); paid.Next();) {
        if (!TransTag::ReadTrans(uint32_t(paid.Int(0)), &read) || IsVoid(*earlier.GetTarget(0))) continue;
        const PaycheckDetail last = PaycheckDetail::Of(earlier);
        detail.lines = last.lines;
        EndDeductions(detail.lines, GetName());
        detail.hours = last.hours;
        if (last.periodEnd >= detail.periodBegin && last.periodEnd < GetDate())
            detail.periodBegin = DateAdd(last.periodEnd, 1);
        break;
    }
    return detail;
}

HRESULT CPaycheck::AskBeforeSave() {
    constexpr int32_t kAskPaidTwice = 71;
    const MasterType &stored = *m_edit->oldT->GetMaster(), &now = *GetMaster();
    const bool isAsStored = GetRecNum() && m_edit->oldT->GetTarget(0)->GetName() == GetName() &&
                            stored.GetPeriodBegin() == now.GetPeriodBegin() &&
                            stored.GetPeriodEnd() == now.GetPeriodEnd();
    Sql other(
        "SELECT master.id FROM line JOIN master ON master.id = line.master WHERE place = 0 AND line.name = ? "
        "AND line.view = ? AND master.id <> ? AND line.amount <> 0 AND periodBegin <= ? AND periodEnd >= ? "
        "ORDER BY line.date DESC, master.id DESC");
    other.With(GetName().GetRecNum(), TVIEW_PAYCHECK, GetRecNum(), now.GetPeriodEnd().AsULong(),
               now.GetPeriodBegin().AsULong());
    if (isAsStored || IsVoid() || !other.Next()) return KindOf::AskBeforeSave();
    Util::TString question;
    question.FormatParams(HostText(kTextsTransactionQuestions, kAskPaidTwice + 1),
                          DescribeTransaction(uint32_t(other.Int(0))));
    return GetConfirm()->Ask(kAskPaidTwice, question) == kConfirmYes ? KindOf::AskBeforeSave() : kErrTold;
}
