/*
 * Spreads each markup over the costs it belongs to, by feeding the lines of the sale in order to
 * MarkupShares and booking what it returns.
 */
#include "host/documents/templatedesigns/printedmarkup.h"

#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/markupshares.h"
#include "host/documents/postingmodel/transaction.h"

std::vector<BalType> SharesOfMarkup(const CTransaction& sale) {
    std::vector<BalType> shares(size_t(sale.GetItemTargetCount()), BalType_ZERO_DOLLAR);
    const TransTag& lines = *sale.GetTEditHandle()->t;
    // Rows count items from 0, but in the transaction one target and those with only accounts come
    // before them.
    const int32_t first = 1 + sale.GetNumAccntOnlyTargets();
    MarkupShares markups;
    for (int32_t row = 0; row < sale.GetItemTargetCount(); ++row) {
        const TargType& line = *lines.GetTarget(first + row);
        // Called before the line can be skipped, so that MarkupShares sees every row.
        const std::vector<MarkupShares::Share> added = markups.Add(row, line);
        if (line.GetDontPrintTarg()) continue;  // costs that are printed as one line have their markup in it
        for (const auto& [cost, share] : added) {
            shares[size_t(cost)] = share;
            // Shares of 10 and 5 leave the markup's row at -15, so the sum stays the same.
            shares[size_t(row)] = shares[size_t(row)] - share;
        }
    }
    return shares;
}
