// The lines and links that a received payment is stored as. They follow from its rows at each save.

#include <algorithm>
#include <map>

#include "host/books/postingkernel/formerlinks.h"
#include "host/books/postingkernel/takeup.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/documents/postingmodel/earlypayment.h"
#include "host/documents/postingmodel/receivedpayment.h"

// A line that is the same thing as before keeps its number, and with it its cleared mark.
TargType& CReceivedPayment::PlaceLine(int32_t index, const CAccnt& account, const CName& name,
                                      bool isDiscount) {
    TransTag& trans = Trans();
    const TargType* present = trans.GetTarget(index);
    const bool isSame = present && present->GetAccnt() == account && present->GetName() == name &&
                        present->GetIsDiscount() == isDiscount;
    if (!isSame) trans.InsertTargs(index, 1);
    TargType& line = *trans.GetTarget(index);
    line.SetAccnt(account);
    line.SetName(name);
    line.SetIsDiscount(isDiscount);
    return line;
}

// From the third on, they follow from the rows.
void CReceivedPayment::TakeUp(const TransTag& stored) {
    constexpr int32_t kFirst = 2;
    const int32_t last = stored.GetNumTargets();
    for (TransTag* version : {m_edit->t, m_edit->oldT}) {
        version->DeleteTargs(kFirst, version->GetNumTargets() + 1 - kFirst);
        version->InsertTargs(kFirst, last + 1 - kFirst);
        for (int32_t n = kFirst; n <= last; ++n) *version->GetTarget(n) = *stored.GetTarget(n);
    }
    TakeUpStored(*m_edit->t, *m_edit->oldT, stored);
}

void CReceivedPayment::CompleteLines() {
    DetachAllClasses(m_edit, true);
    m_settlings.clear();
    Source().SetAllAmounts(IsZero(GetAmount()) ? BalType_ZERO_DOLLAR : GetAmount());
    LinkToOrder();
    TransTag* trans = &Trans();
    const int32_t end =
        KeepWaitingDiscounts(*trans, PutDiscountLines(PutPaymentLines()), [this](uint32_t charge) {
            return IsVoid() || std::ranges::any_of(m_rows.Rows(), [=](const auto& row) {
                       return row->lineRecNum == charge && (row->IsTouched() || IsNonZero(row->discount));
                   });
        });
    for (int32_t n = 1; n < end; ++n) trans->GetTarget(n)->SetStrMemo(GetMemo());
    LinesHaveChanged();
}

// Answers the index after them. The money is rounded once, on line 0: the last line with an amount evens that
// out.
int32_t CReceivedPayment::PutPaymentLines() {
    TargType& own = CustomerLine();
    own.SetName(GetName());
    std::map<int32_t, std::vector<const CInvoiceTxItem*>> paidOf;
    for (const auto& row : m_rows.Rows()) {
        if (IsNonZero(row->payment) && !row->IsOrder()) paidOf[row->job.GetRecNum()].push_back(row.get());
    }
    int32_t index = 2;
    BalType left = GetAmount(), homeOfJobs = BalType_ZERO_DOLLAR;
    for (const auto& [name, rows] : paidOf) {
        TargType& line =
            name == GetName().GetRecNum() ? own : PlaceLine(index++, GetAccount(), CName(name), false);
        BalType paid = BalType_ZERO_DOLLAR;
        for (const CInvoiceTxItem* row : rows) {
            m_settlings.push_back({&line, {0, row->lineRecNum, row->payment, kLinkPayment}});
            paid = paid + row->payment;
        }
        if (&line == &own) continue;
        line.SetAllAmounts(-paid);
        left = left - paid;
        homeOfJobs = homeOfJobs + line.GetAmount();
    }
    own.SetAllAmounts(-left);
    TargType& last = IsZero(left) ? *Trans().GetTarget(index - 1) : own;
    last.SetAmount(last.GetAmount() - (Source().GetAmount() + own.GetAmount() + homeOfJobs));
    return index;
}

// What was never received is given up at the rate at which it was owed.
int32_t CReceivedPayment::PutDiscountLines(int32_t index) {
    for (const auto& row : m_rows.Rows()) {
        if (IsZero(row->discount)) continue;
        const BalType home = BalTimesRate(row->discount, row->exchangeRate);
        TargType& bearing = PlaceLine(index++, row->discountAccount, row->job, true);
        TargType& credit = PlaceLine(index++, GetAccount(), row->job, true);
        for (TargType* line : {&bearing, &credit}) {
            line->SetClass(row->discountClass);
            line->SetForeignAmount(line == &bearing ? row->discount : -row->discount);
            line->SetAmount(line == &bearing ? home : -home);
        }
        m_settlings.push_back({&credit, {0, row->lineRecNum, row->discount, kLinkCustomerDiscount}});
    }
    return index;
}

void CReceivedPayment::LinkToOrder() {
    TargType& line = CustomerLine();
    line.SetTargToLink(0, nullptr, TVIEW_ANY);
    line.SetLinkType(kNoLink);
    for (const auto& row : m_rows.Rows()) {
        if (!row->IsOrder() || !row->applied) continue;
        line.SetTargToLink(row->lineRecNum, nullptr, row->txnType);
        line.SetLinkType(kLinkPayment);
    }
}

// That it has used on charges which none of its rows shows any more: it is another customer's now.
std::vector<AppliedAmount> CReceivedPayment::CreditsOfOthers() const {
    std::vector<AppliedAmount> credits = ReadAppliedAmountsOwnedBy(IsVoid() ? 0 : GetRecNum());
    std::erase_if(credits, [this](const AppliedAmount& link) {
        return std::ranges::any_of(m_rows.Rows(),
                                   [&link](const auto& row) { return row->lineRecNum == link.charge; });
    });
    return credits;
}

HRESULT CReceivedPayment::AskBeforeSave() {
    const bool mayChange = std::ranges::all_of(CreditsOfOthers(), [](const AppliedAmount& link) {
        return MayChangeLink({link.credit, link.charge, BalType_ZERO_DOLLAR});
    });
    return mayChange && GetCreditsList()->MayStoreLinks() ? kOk : kErrTold;
}

// A link that stays keeps its kind and who made it: a refund's, or that of a credit used in another window.
bool CReceivedPayment::StoreWithSave() {
    if (IsVoid()) return true;
    for (const auto& row : m_rows.Rows()) {
        if (row->IsTouched()) EndFormerLinks(GetRecNum(), row->lineRecNum);
    }
    const std::vector<AppliedAmount> former = FormerLinksOfPayer(GetRecNum());
    std::map<std::pair<uint32_t, uint32_t>, AppliedAmount> stored;
    for (int32_t n = 1; const TargType* line = Trans().GetTarget(n); ++n) {
        for (const AppliedAmount& link : ReadAppliedAmounts(line->GetRecNum()))
            stored[{link.credit, link.charge}] = link;
    }
    std::vector<AppliedAmount> changed, now;
    for (auto [line, link] : m_settlings) {
        link.credit = line->GetRecNum();
        now.push_back(link);
        const auto before = stored.extract({link.credit, link.charge});
        if (before && before.mapped().amount == link.amount) continue;
        if (before) link.type = before.mapped().type;
        changed.push_back(link);
    }
    // What is left still covers what its customer got back, unless his check has bounced.
    const bool coversRefunds = IsGTZero(GetUnappliedPayment()) && !GetBounced();
    for (const auto& [lines, link] : stored) {
        const bool comesBack = coversRefunds && DoesLink(link.type, kRefund);
        changed.insert(changed.begin(),
                       {link.credit, link.charge, BalType_ZERO_DOLLAR, comesBack ? link.type : kLinkPayment});
    }
    for (const AppliedAmount& link : CreditsOfOthers()) changed.push_back({link.credit, link.charge, {}});
    if (!GetCreditsList()->StoreLinks(GetRecNum(), GetDate(), changed)) return false;
    KeepFormerLinks(former, now);
    return true;
}
