// What checking the serial numbers of every line costs, against each other and the stock, in a transaction of
// 1,000 lines against one of 100 (at most 15). A ratio within one run, so that it means the same on every
// machine.

#include <stdlib.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <functional>

#include "bench/support/unattended.h"
#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/hostservices/session.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/program/apphost/application.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "src/framework/transactionform.h"

namespace {

// The fill function runs after the name is set and before the one save, so a type or account that
// it sets is stored with the record. A failed save ends the program with status 1, so callers need
// not test what they get.
template <class Record>
Record Made(const char* name, const std::function<void(Record&)>& fill) {
    Record record;
    record.SetName(name);
    fill(record);
    if (!record.Save()) std::exit(1);
    return record;
}

// The transaction comes back filled but unsaved, and the caller has to destroy it.
CTransaction* Enter(TViewType view, const CItem& item, int32_t lines) {
    CTransaction* transaction = nullptr;
    if (FAILED(CTransaction::Create(0, new TXNConfirm, &transaction, kFeatureOrdinary, view))) std::exit(1);
    for (int32_t n = 0; n < lines; ++n) {
        CTarget* added = nullptr;
        transaction->AddTarget(&added);
        auto& line = static_cast<CItemTarget&>(*added);
        line.SetItem(item);
        // Goods that leave have a negative quantity: an invoice line gets minus one, a bill line
        // plus one.
        line.SetQuantity(view == TVIEW_INVOICE ? -BalType_ONE_QUANTITY : BalType_ONE_QUANTITY);
        // Numbers restart at SN-0 in each transaction and do not repeat within it. A bill and an
        // invoice of 100 lines therefore both hold SN-0 to SN-99, and each piece sold is one that
        // was bought.
        line.SetSerialNumber(("SN-" + std::to_string(n)).c_str());
    }
    return transaction;
}

// An invoice over all that there is of an item.
CTransaction* BuyAndSell(const CName& vendor, const CAccnt& account, const char* name, int32_t pieces) {
    const CItem item = Made<CItem>(name, [&](CItem& made) {
        made.SetType(KxEnumerations::kItemInventory);
        made.SetInvAccnt(account);
        made.SetCogsAccnt(account);
        made.SetPostAccnt(account);
        made.SetHasSerialOrLotNumbers(true);
    });
    CTransaction* bill = Enter(TVIEW_BILL, item, pieces);
    bill->SetName(vendor);
    // The bill has to be saved before the invoice is filled, for it brings in the numbers that the
    // invoice sells.
    if (FAILED(bill->SaveKeepEditing(true))) std::exit(1);
    bill->Destroy();
    return Enter(TVIEW_INVOICE, item, pieces);
}

// Of all lines, in microseconds; the best of many runs, for this machine has other work too.
double Check(CTransaction& transaction) {
    double best = 1e12;
    for (int run = 0; run < 20; ++run) {
        // Each run follows a change to another line, made before the clock starts. Runs touch rows
        // 0 to 19, so the transaction needs at least 20 lines.
        transaction.GetItemTarget(run)->SetMemo(run % 2 ? "a" : "b");
        const auto start = std::chrono::steady_clock::now();
        // Past the last row GetItemTarget gives null, which ends the loop.
        for (int32_t row = 0; CItemTarget* line = transaction.GetItemTarget(row); ++row) {
            // The outgoing check runs only if the general one passes. A refusal by either stops
            // the benchmark, since these numbers are meant to be valid.
            if (!CTransactionForm::GeneralSerialOrLotNumberValidation(line, 1, nullptr, nullptr) ||
                !CTransactionForm::OutgoingSerialOrLotNumberValidation(line, nullptr, 1, nullptr))
                std::exit(1);
        }
        const std::chrono::duration<double, std::micro> taken = std::chrono::steady_clock::now() - start;
        best = std::min(best, taken.count());
    }
    return best;
}

}  // namespace

int main() {
    // mkdtemp writes the real name over the X's, so the same array serves for the removal at the
    // end.
    char folder[] = "/tmp/bench-XXXXXX";
    const std::filesystem::path company = std::filesystem::path(mkdtemp(folder)) / "company.brn";
    StartApplication();
    if (CreateCompany(company.c_str()) != CompanyOpenResult::kOpened) return 1;
    NumberPrefs().SetSerialNumberTracking(true);
    NumberPrefs().SetSerialNumberDuplicateWarn(true);
    NumberPrefs().SetSerialNumberNotExistWarn(true);
    const auto stock = Made<CAccnt>(
        "Stock", [](CAccnt& account) { account.SetType(KxEnumerations::kAccntOtherCurrentAsset); });
    const auto vendor =
        Made<CName>("Ashford Timber", [](CName& name) { name.SetType(KxEnumerations::kNameVendor); });

    // Both invoices exist before either is timed, so both are checked beside the same stored
    // bills.
    CTransaction* small = BuyAndSell(vendor, stock, "Drill", 100);
    CTransaction* large = BuyAndSell(vendor, stock, "Saw", 1000);
    const double few = Check(*small), many = Check(*large);
    std::printf("checking the numbers of 1,000 lines %.0f us, of 100 %.0f us: ratio %.1f (at most 15)\n",
                many, few, many / few);
    small->Destroy();
    large->Destroy();
    EndApplication();
    std::filesystem::remove_all(folder);
    // Cost in proportion to the lines gives a ratio near 10, and comparing each line with every
    // other would tend towards 100. So 100 us against 1,500 us just passes.
    return many / few <= 15 ? 0 : 1;
}
