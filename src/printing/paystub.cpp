#include "src/printing/paystub.h"

#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/documents/postingmodel/paycheck.h"
#include "src/printing/papertexts.h"

namespace {

constexpr const char* kKinds[] = {"Earnings",  "Addition",    "Employee tax",
                                  "Deduction", "Company tax", "Company contribution"};

// What the company pays on top stands in a column of its own, so that the last one adds up to the net pay.
std::vector<Util::TString> RowOf(const char* name, PayItemKind kind, const BalType& amount) {
    if (kind >= PayItemKind::kCompanyTax) return {name, kKinds[size_t(kind)], Money2Str(amount), ""};
    return {name, kKinds[size_t(kind)], "", Money2Str(kind >= PayItemKind::kEmployeeTax ? -amount : amount)};
}

}  // namespace

// Where the items find no room, the sums of their kinds do.
PaperTable VoucherOfPaycheck(const TransTag& paycheck, size_t mostRows) {
    const PaycheckDetail detail = PaycheckDetail::Of(paycheck);
    PaperTable table;
    table.columns = {{"Item", 36}, {"", 30}, {"Paid by company", 18, true}, {"Amount", 16, true}};
    table.rows.push_back(
        {"Pay period", DateToString(detail.periodBegin) + " - " + DateToString(detail.periodEnd), "", ""});
    if (detail.hours.minutes) table.rows.push_back({"Hours worked", detail.HoursText(), "", ""});
    const bool hasRoom = table.rows.size() + detail.lines.size() <= mostRows;
    for (size_t n = 0; n < std::size(kKinds); ++n) {
        const PayItemKind kind = PayItemKind(n);
        if (!hasRoom) table.rows.push_back(RowOf("All items", kind, detail.Sum(kind)));
        for (const auto& [item, amount] : detail.lines) {
            if (hasRoom && item.GetKind() == kind) table.rows.push_back(RowOf(item.GetName(), kind, amount));
        }
    }
    table.totals = {{"Net Pay", Money2Str(detail.Net())}};
    return table;
}

void PrintPayStub(const TransTag& paycheck) {
    if (!FeaturePermissionAvailable(kPaychecks, kActionPrint, true)) return;
    const TargType& source = *paycheck.GetTarget(0);
    PaperSlip stub;
    stub.title = "Pay Stub";
    stub.company = CompanyBlock();
    stub.addresseeLabel = "Employee";
    stub.addressee = AddressBlock(paycheck);
    stub.memo = source.GetStrMemo();
    stub.stamp = CTransaction::IsVoid(source) ? "VOID" : "";
    stub.facts = {{"Pay date", DateToString(paycheck.GetMaster()->GetDate())}};
    if (!source.GetToBePrinted()) stub.facts.push_back({"Check no.", source.GetDocument()});
    stub.table = VoucherOfPaycheck(paycheck, SIZE_MAX);
    PrintSlips(Util::TString("Pay Stub ") + source.GetName().GetName(), kFormOfNoKind,
               [&](SlipJob& job) { job.Print(stub); });
}
