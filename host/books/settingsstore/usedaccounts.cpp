/*
 * Remembers the last account of a window in up to four named texts: for the user and for the
 * company, with the currency and without. Reading takes the first valid one, and writing goes
 * through the same places in one transaction.
 */
#include "host/books/settingsstore/usedaccounts.h"

#include <cstdlib>
#include <optional>
#include <string>
#include <vector>

#include "host/books/storekernel/companyfile.h"
#include "host/books/storesettings/dbpreferences.h"

namespace {

// Credits are entered in the window of their charges.
std::vector<std::string> KeysOf(TViewType view, const CCurrency& currency) {
    const TViewType window = view == TVIEW_AP_CCREFUND  ? TVIEW_CCARD
                             : view == TVIEW_BILLREFUND ? TVIEW_BILL
                                                        : view;
    const std::string ofAll = "Account used last: " + std::to_string(window);
    if (currency.IsNotValid()) return {ofAll};
    // The order matters to AccountUsedLast: for currency 3, the key ending in "in 3" comes before
    // the one for all currencies.
    return {ofAll + " in " + std::to_string(currency.GetRecNum()), ofAll};
}

constexpr struct {
    Util::Status (*read)(const char* name, Util::TString& value);
    Util::Status (*write)(const char* name, const char* value);
} kWhose[] = {{&DBPreferences::GetUserDBPreference, &DBPreferences::SetUserDBPreference},
              {&DBPreferences::GetCompanyDBPreference, &DBPreferences::SetCompanyDBPreference}};

CAccnt Read(const auto& whose, const std::string& key) {
    Util::TString used;
    whose.read(key.c_str(), used);
    return CAccnt(std::atoi(used));
}

}  // namespace

CAccnt AccountUsedLast(TViewType view, const CCurrency& currency) {
    // The currency weighs more than the person: the company's account in this currency is found
    // before the user's own without one.
    for (const std::string& key : KeysOf(view, currency)) {
        for (const auto& whose : kWhose) {
            if (const CAccnt used = Read(whose, key); used.IsValid()) return used;
        }
    }
    return {};
}

void KeepAccountUsedLast(TViewType view, const CCurrency& currency, const CAccnt& account,
                         const CAccnt& from) {
    // Begun only at the first write, so a call that changes nothing starts no transaction.
    std::optional<WriteTransaction> together;
    for (const std::string& key : KeysOf(view, currency)) {
        for (const auto& whose : kWhose) {
            const CAccnt before = Read(whose, key);
            // When a transaction moves from account 7 to 9, places that hold 7 get 9, while one
            // that holds 12 was set by something else and stays.
            const bool isLatest = from.IsNotValid() || before == from;
            if (!isLatest || before == account) continue;
            if (!together) together.emplace();
            whose.write(key.c_str(), std::to_string(account.GetRecNum()).c_str());
        }
    }
    if (together) together->Commit();
}
