/*
 * Lists what a bill payment settled: a row for each bill, then the credits used on them. The links
 * of the payment's lines give payments and discounts by bill, and the links of those bills give
 * the credits. For a payment in a window, the amounts shown there replace the stored ones. A
 * credit whose owner is gone can be tied to its payment by a mark in the preferences, which later
 * listings read.
 */
#include "host/documents/postingmodel/paidbills.h"

#include <map>

#include "host/books/postingkernel/appliedamounts.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/checkprefs.h"
#include "host/documents/postingmodel/billpayment.h"
#include "host/ground/base/editrecord.h"

namespace {

struct PaidBill {
    BalType payment = BalType_ZERO_DOLLAR, discount = refBalEmptyDollar();
    std::vector<AppliedAmount> credits;
    BalType settled = BalType_ZERO_DOLLAR;  // of its balance, by the stored payment and discount
};

// The link's owner can't keep the mark: it says who applied the credit, and the payment's window goes by it.
std::string NameOfMark(const AppliedAmount& credit) {
    // Credit 12 applied to charge 34 has the mark "VoucherOfCredit.12.34".
    return "VoucherOfCredit." + std::to_string(credit.credit) + "." + std::to_string(credit.charge);
}

bool StandsWith(const AppliedAmount& credit, uint32_t payment) {
    const auto marked = uint32_t(std::atoll(CheckPrefs::Read(NameOfMark(credit).c_str())));
    // The owner is asked before the mark, and the first of them that still exists as a transaction
    // decides. If neither does, the credit goes with whichever payment asks.
    for (const uint32_t owner : {credit.owner, marked}) {
        if (owner && MasterType::GetViewByMasterId(owner) != TVIEW_ANY) return owner == payment;
    }
    return true;
}

// By their lines.
std::map<uint32_t, PaidBill> BillsOf(const TransTag& payment) {
    const uint32_t recNum = payment.GetMaster()->GetRecNum();
    std::map<uint32_t, PaidBill> bills;
    // A payment that isn't stored has no links yet.
    if (!recNum) return bills;
    for (int32_t n = 1; const TargType* line = payment.GetTarget(n); ++n) {
        for (const AppliedAmount& link : ReadAppliedAmounts(line->GetRecNum())) {
            // The payment's line can be on either side of a link; here it has to be the one that
            // pays.
            if (link.credit != line->GetRecNum()) continue;
            PaidBill& bill = bills[link.charge];
            BalType& sum = link.type == kLinkVendorDiscount ? bill.discount : bill.payment;
            sum = sum + link.amount;
            bill.settled = bill.settled + link.amount;
        }
    }
    // Bills settled by credits alone have no link to a line of the payment. Those found above keep
    // their sums.
    for (const AppliedAmount& link : ReadAppliedAmountsOwnedBy(recNum)) bills.try_emplace(link.charge);
    for (auto& [line, bill] : bills) {
        for (const AppliedAmount& link : ReadAppliedAmounts(line)) {
            if (link.type == kLinkVendorCredit && StandsWith(link, recNum)) bill.credits.push_back(link);
        }
    }
    return bills;
}

BillDetailTag RowOf(const char* type, uint32_t recNum, const BalType& settled, const BalType& discount,
                    const BalType& payment) {
    const TargType line(recNum, kFeatureLookOnly);
    return {line.GetMasterDate(),
            type,
            line.GetNonEmptyDocument(),
            -line.GetForeignAmount(),
            settled - OpenTargetBalance(&line, 1),
            discount,
            payment};
}

std::vector<BillDetailTag> RowsOf(const std::map<uint32_t, PaidBill>& bills) {
    std::vector<BillDetailTag> rows, credits;
    for (const auto& [line, bill] : bills) {
        BalType credited = BalType_ZERO_DOLLAR;
        for (const AppliedAmount& link : bill.credits) {
            credited = credited + link.amount;
            credits.push_back(RowOf("Credit", link.credit, -link.amount, refBalEmptyDollar(), -link.amount));
        }
        // The credit counts as paid on the bill's row and is taken off again on its own: a bill of
        // 100 with 70 paid and a credit of 30 shows 100 and -30, together 70.
        rows.push_back(RowOf("Bill", line, bill.settled + credited, bill.discount, bill.payment + credited));
    }
    rows.insert(rows.end(), credits.begin(), credits.end());
    return rows;
}

}  // namespace

std::vector<BillDetailTag> RowsOfBillPayment(const TransTag& payment, ToldCredits* told) {
    std::map<uint32_t, PaidBill> bills = BillsOf(payment);
    const uint32_t recNum = payment.GetMaster()->GetRecNum();
    const auto wasTold = [&](const AppliedAmount& link) {
        // Credits this payment owns are kept and not entered in `told`. Others go to the first
        // payment that lists them, so the order of calls matters when one set is shared. Without a
        // set nothing is dropped.
        return told && link.owner != recNum && !told->emplace(link.credit, link.charge).second;
    };
    for (auto& [line, bill] : bills) std::erase_if(bill.credits, wasTold);
    return RowsOf(bills);
}

std::vector<BillDetailTag> RowsOfBillPayment(const CBillPmtCheck& payment) {
    std::map<uint32_t, PaidBill> bills = BillsOf(*payment.GetTEditHandle()->oldT);
    for (int32_t row = 0; const CBillTxlItem* shown = payment.GetBill(row); ++row) {
        // A bill the stored payment didn't have gets an empty entry, whose settled amount of zero
        // is right, as its balance hasn't changed yet.
        PaidBill& bill = bills[shown->GetRecNum()];
        bill.payment = BalType_ZERO_DOLLAR - shown->GetPayment();
        bill.discount = shown->GetDiscount();
        // A bill no longer ticked disappears, unless credits still stand with it.
        if (!shown->GetPaid() && bill.credits.empty()) bills.erase(shown->GetRecNum());
    }
    return RowsOf(bills);
}

void MarkBillCreditLinks(const TransTag& payment) {
    const uint32_t recNum = payment.GetMaster()->GetRecNum();
    for (const auto& [line, bill] : BillsOf(payment)) {
        for (const AppliedAmount& link : bill.credits) {
            // Credits with another owner got into the list only because that owner no longer
            // exists, so they need the mark. Once written, it keeps other payments from listing
            // them while this one exists.
            if (link.owner != recNum)
                PrefGetPrefHandle()->WriteDBPreferences(NameOfMark(link).c_str(),
                                                        std::to_string(recNum).c_str());
        }
    }
}
