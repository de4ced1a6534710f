/*
 * Turns a paycheck into a table of its items and prints that table as a pay stub. The table
 * builder takes a limit on rows, so the same code can serve a space of fixed size and a stub that
 * has room for everything. Rows and amounts are filled side by side: the rows carry the text, the
 * amounts what counts towards the net pay.
 */
#include "src/printing/paystub.h"

#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/grandmoney.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/documents/postingmodel/paycheck.h"
#include "src/printing/papertexts.h"

namespace {

// Indexed by the value of PayItemKind, so the order must follow that enum. AddItem also relies on
// the order when it compares kinds with >=.
constexpr const char* kKinds[] = {"Earnings",  "Addition",    "Employee tax",
                                  "Deduction", "Company tax", "Company contribution"};

// For rows that only inform. The zero keeps `amounts` as long as `rows` without changing what they
// add up to.
void AddRow(PaperTable& table, const char* item, const Util::TString& text) {
    table.rows.push_back({item, text, "", ""});
    table.amounts.push_back(BalType_ZERO_DOLLAR);
}

// What the company pays on top stands in a column of its own, so that the last one adds up to the net pay.
void AddItem(PaperTable& table, const char* name, PayItemKind kind, const BalType& amount) {
    const bool isOnTop = kind >= PayItemKind::kCompanyTax;
    // With earnings of 1000, an employee tax of 200 and a company tax of 80, the amounts are 1000,
    // -200 and 0, which make 800. The 80 shows in the third column only.
    const BalType paid = isOnTop ? BalType_ZERO_DOLLAR : kind >= PayItemKind::kEmployeeTax ? -amount : amount;
    table.rows.push_back(
        {name, kKinds[size_t(kind)], isOnTop ? Money2Str(amount) : "", isOnTop ? "" : Money2Str(paid)});
    table.amounts.push_back(paid);
}

}  // namespace

// Where the items find no room, the sums of their kinds do.
PaperTable VoucherOfPaycheck(const TransTag& paycheck, size_t mostRows) {
    const PaycheckDetail detail = PaycheckDetail::Of(paycheck);
    PaperTable table;
    table.columns = {{"Item"}, {""}, {"Paid by company", true}, {"Amount", true}};
    table.money = [](const BalType& amount) { return Money2Str(amount); };
    AddRow(table, "Pay period", DateToString(detail.periodBegin) + " - " + DateToString(detail.periodEnd));
    if (detail.hours.minutes) AddRow(table, "Hours worked", detail.HoursText());
    // With both opening rows and a limit of 10, eight items are listed one by one. A ninth would
    // make 11 rows, so six sums take their place, one for each kind, even where a sum is zero.
    const bool hasRoom = table.rows.size() + detail.lines.size() <= mostRows;
    for (size_t n = 0; n < std::size(kKinds); ++n) {
        const PayItemKind kind = PayItemKind(n);
        if (!hasRoom) AddItem(table, "All items", kind, detail.Sum(kind));
        // Going through the lines once for each kind groups the rows in the order of kKinds, and
        // keeps the order of the lines within a kind.
        for (const auto& [item, amount] : detail.lines) {
            if (hasRoom && item.GetKind() == kind) AddItem(table, item.GetName(), kind, amount);
        }
    }
    table.totals = {{"Net Pay", GrandMoney(detail.Net(), CCurrency()), true}};
    return table;
}

void PrintPayStub(const TransTag& paycheck) {
    if (!FeaturePermissionAvailable(kPaychecks, kActionPrint, true)) return;
    const TargType& source = *paycheck.GetTarget(0);
    PaperSlip stub;
    stub.title = "Pay Stub";
    stub.addresseeLabel = "Employee";
    stub.addressee = AddressBlock(paycheck);
    stub.stamp = CTransaction::IsVoid(source) ? "Void" : "";
    stub.identity = {{"Pay date", DateToString(paycheck.GetMaster()->GetDate())}};
    // While the check still waits to be printed, its document number is left out.
    if (!source.GetToBePrinted()) stub.identity.push_back({"Check no.", source.GetDocument()});
    stub.terms = {{"Memo", source.GetStrMemo()}};
    // No number of items exceeds this limit, so the stub lists them one by one and doesn't fall
    // back to sums.
    stub.table = VoucherOfPaycheck(paycheck, SIZE_MAX);
    PrintSlips(Util::TString("Pay Stub ") + source.GetName().GetName(), kFormOfNoKind, [&](SlipJob& job) {
        job.Print({&stub, 1});
    });
}
