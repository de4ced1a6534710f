#include "src/printing/billpaymentdetail.h"

#include <map>

#include "host/books/catalogmodel/currency.h"
#include "host/books/postingkernel/appliedamounts.h"
#include "host/books/settingsstore/checkprefs.h"
#include "src/printing/papertexts.h"

namespace {

struct PaidBill {
    BalType payment = BalType_ZERO_DOLLAR, discount = refBalEmptyDollar();
    std::vector<AppliedAmount> credits;
};

// The link's owner can't keep the mark: it says who applied the credit, and the payment's window goes by it.
std::string NameOfMark(const AppliedAmount& credit) {
    return "VoucherOfCredit." + std::to_string(credit.credit) + "." + std::to_string(credit.charge);
}

bool StandsWith(const AppliedAmount& credit, uint32_t payment) {
    const auto marked = uint32_t(std::atoll(CheckPrefs::Read(NameOfMark(credit).c_str())));
    for (const uint32_t owner : {credit.owner, marked}) {
        if (owner && MasterType::GetViewByMasterId(owner) != TVIEW_ANY) return owner == payment;
    }
    return true;
}

// By their lines.
std::map<uint32_t, PaidBill> BillsOf(const TransTag& payment) {
    const uint32_t recNum = payment.GetMaster()->GetRecNum();
    std::map<uint32_t, PaidBill> bills;
    if (!recNum) return bills;
    for (int32_t n = 1; const TargType* line = payment.GetTarget(n); ++n) {
        for (const AppliedAmount& link : ReadAppliedAmounts(line->GetRecNum())) {
            if (link.credit != line->GetRecNum()) continue;
            PaidBill& bill = bills[link.charge];
            BalType& sum = link.type == kLinkVendorDiscount ? bill.discount : bill.payment;
            sum = sum + link.amount;
        }
    }
    for (const AppliedAmount& link : ReadAppliedAmountsOwnedBy(recNum)) bills.try_emplace(link.charge);
    for (auto& [line, bill] : bills) {
        for (const AppliedAmount& link : ReadAppliedAmounts(line)) {
            if (link.type == kLinkVendorCredit && StandsWith(link, recNum)) bill.credits.push_back(link);
        }
    }
    return bills;
}

// Its balance is what was due before this payment.
std::vector<Util::TString> RowOf(const char* type, uint32_t recNum, const BalType& applied,
                                 const BalType& discount) {
    const TargType line(recNum, kFeatureLookOnly);
    const auto money = [&](const BalType& amount) { return MoneyText(amount, line.GetCurrency()); };
    return {DateToString(line.GetMasterDate()),
            type,
            line.GetNonEmptyDocument(),
            money(-line.GetForeignAmount()),
            money(applied + discount - OpenTargetBalance(&line, 1)),
            IsNonZero(discount) ? money(-discount) : Util::TString(),
            money(applied)};
}

}  // namespace

PaperTable BuildBillPaymentDetail(const TransTag& payment) {
    PaperTable table;
    table.columns = {{"Date", 12},
                     {"Type", 8},
                     {"Reference", 20},
                     {"Original Amt.", 15, true},
                     {"Balance Due", 15, true},
                     {"Discount", 13, true},
                     {"Payment", 15, true}};
    std::map<uint32_t, BalType> credits;
    for (const auto& [line, bill] : BillsOf(payment)) {
        BalType applied = bill.payment;
        for (const AppliedAmount& link : bill.credits) {
            applied = applied + link.amount;
            BalType& used = credits.try_emplace(link.credit, BalType_ZERO_DOLLAR).first->second;
            used = used + link.amount;
        }
        table.rows.push_back(RowOf("Bill", line, applied, bill.discount));
    }
    for (const auto& [line, used] : credits)
        table.rows.push_back(RowOf("Credit", line, -used, BalType_ZERO_DOLLAR));
    return table;
}

void MarkBillCreditLinks(const TransTag& payment) {
    const uint32_t recNum = payment.GetMaster()->GetRecNum();
    for (const auto& [line, bill] : BillsOf(payment)) {
        for (const AppliedAmount& link : bill.credits) {
            if (link.owner != recNum)
                PrefGetPrefHandle()->WriteDBPreferences(NameOfMark(link).c_str(),
                                                        std::to_string(recNum).c_str());
        }
    }
}
