/*
 * Lists the numbered payments of an account in one pass over a query sorted by number. Each number
 * is compared with the one before it, and a remark is put in ahead of the row wherever a number
 * repeats or some are skipped.
 */
#include "host/services/tabulate/missingchecks.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/datetype.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/storekernel/companyfile.h"
#include "host/screen/hostresources/hosttexts.h"

namespace {

constexpr int16_t kTexts = 31000;
enum Text : int32_t { kTitle = 20, kMissing, kDuplicate, kAmount, kNumber = 11, kDate = 10, kName = 13 };

PlainReport::Row Remark(Text text, const std::string& numbers) {
    // Marked as a total so that it stands out in bold under a line. It has no transaction to open.
    return {{numbers.c_str(), "", HostText(kTexts, text), ""}, {}, true};
}

std::string Range(int64_t first, int64_t last) {
    // A single number is written alone, as 105, and several as 105 - 107.
    return std::to_string(first) + (first == last ? "" : " - " + std::to_string(last));
}

}  // namespace

// A voided check has used its number; a deposit's number is no check's.
PlainReport MissingChecks(int32_t account) {
    PlainReport report{HostText(kTexts, kTitle),
                       CAccnt(account).GetQualifiedName(),
                       {{HostText(kTexts, kNumber), 120},
                        {HostText(kTexts, kDate), 105},
                        {HostText(kTexts, kName), 300},
                        {HostText(kTexts, kAmount), 115, true}},
                       {}};
    // Documents with anything but digits are left out, and the cast sorts the rest as numbers: 9
    // comes before 10, which text order would turn round.
    Sql check(
        "SELECT CAST(document AS INTEGER), master, view, date, name, foreignAmount FROM line "
        "WHERE account = ? AND place = 0 AND amount <= 0 AND view NOT IN (?, ?, ?) AND document <> '' "
        "AND document NOT GLOB '*[^0-9]*' ORDER BY 1, date, master");
    check.With(account, TVIEW_DEPOSIT, TVIEW_GENJRNL, TVIEW_CASHSALE);
    // -1 stands for no number yet, so the first check reports no gap, whatever its number.
    for (int64_t before = -1; check.Next(); before = check.Int(0)) {
        const int64_t number = check.Int(0);
        if (number == before) report.rows.push_back(Remark(kDuplicate, Range(number, number)));
        // After 104, a check 108 gives 105 - 107 as missing; 105 would give nothing.
        if (before >= 0 && number - before > 1)
            report.rows.push_back(Remark(kMissing, Range(before + 1, number - 1)));
        DateType32 date;
        date.Set(uint32_t(check.Int(3)));
        report.rows.push_back(
            {{std::to_string(number).c_str(), DateToString(date),
              CName(int32_t(check.Int(4))).GetQualifiedName(), Money2Str(BalAbs(check.Balance(5)))},
             {uint32_t(check.Int(1)), TViewType(check.Int(2))}});
    }
    return report;
}
