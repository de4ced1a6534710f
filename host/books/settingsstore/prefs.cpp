/*
 * Holds the open company's preferences in memory as texts and keeps them in step with its file.
 * Getters parse a text found by its index; a setter of the open company goes through
 * PrefsTag::Store, which writes to the file first and then lets OpenPreferences::Change replace
 * the values and arrange the notification. Remembered preferences take a shorter path without
 * CNotifyDataPrefsChanged. ReadCompanyPreferences has to run before the handles are anything but
 * null, and ForgetCompanyPreferences makes them null again.
 */
#include "host/books/settingsstore/prefs.h"

#include <algorithm>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/customstyle.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/paymeth.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/commonkit/usercontact.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/settingsstore/preftypes.h"
#include "host/books/settingsstore/user.h"
#include "host/books/storekernel/changelog.h"
#include "host/books/storekernel/companyfile.h"
#include "host/books/storekernel/companyusers.h"
#include "host/books/storekernel/settings.h"
#include "host/books/storesettings/dbpreferences.h"
#include "host/ground/remoteconfig/aceaccess.h"

#define PREF(type, name, ...) DEFINE_PREF(PrefsTag, type, name)
COMPANY_PREFERENCES(PREF)
#undef PREF
#define PREF(type, name, ...) DEFINE_PREF(AccountPrefs, type, name)
ACCOUNT_PREFERENCES(PREF)
#undef PREF
#define PREF(type, name, ...) DEFINE_PREF(NumberPrefs, type, name)
NUMBER_PREFERENCES(PREF)
#undef PREF
#define PREF(type, name, ...) DEFINE_PREF(BankingPrefs, type, name)
BANKING_PREFERENCES(PREF)
#undef PREF
#define PREF(type, name, ...) DEFINE_PREF(PurchasePrefs, type, name)
PURCHASE_PREFERENCES(PREF)
#undef PREF
#define PREF(type, name, ...) DEFINE_PREF(SalesPrefs, type, name)
SALES_PREFERENCES(PREF)
#undef PREF
#define PREF(type, name, ...) DEFINE_PREF(StockPrefs, type, name)
STOCK_PREFERENCES(PREF)
#undef PREF
#define PREF(type, name, ...) DEFINE_PREF(CDynamicPrefs, type, name)
REMEMBERED_PREFERENCES(PREF)
#undef PREF

namespace {

struct Entry {
    const char* name;
    Util::TString first;
};
struct Table {
    const char* area;  // of the company's settings
    std::vector<Entry> entries;

    std::vector<Util::TString> Read() const {
        std::vector<Util::TString> values;
        for (const Entry& entry : entries) {
            // The default stands first, for ReadSetting to overwrite.
            values.push_back(entry.first);
            ReadSetting(area, entry.name, values.back());
        }
        return values;
    }
    // False means that the change was not committed and the user has been told, so callers leave
    // their values in memory as they are.
    bool Store(int32_t preference, const Util::TString& value) const {
        WriteTransaction save;
        StoreSetting(area, entries[size_t(preference)].name, value);
        NoteChange({ChangeOf::kPreference});
        if (save.Commit()) return true;
        TellUser((std::string("The preference was not changed. ") + CompanyFile::WhyNotStored()).c_str());
        return false;
    }
};

bool IsSame(const Util::TString& a, const Util::TString& b) {
    return a.Compare(b, Util::kExactCase) == Util::kEqual;
}

// The position of an entry has to equal its enum value in preftypes.h, which holds because both
// expand the same lists. The name is also the key in the file, so renaming a line of a table
// leaves behind what was stored under the old name.
#define PREF(type, name, ...) {#name, Util::TString(__VA_ARGS__)},
const Table kCompany = {"preferences", {ALL_PREFERENCES(PREF)}};
const Table kRemembered = {"remembered", {REMEMBERED_PREFERENCES(PREF)}};
#undef PREF

}  // namespace

struct OpenPreferences {
    bool isOpen = false;
    int64_t generation = 0;
    PrefsTag company;
    CDynamicPrefs remembered;
    CUser user;

    void Read() {
        company.m_values = kCompany.Read();
        remembered.m_values = kRemembered.Read();
        user.m_name = CompanyUsers::Name(CompanyUsers::Self()).c_str();
        generation = CompanyFile::Generation();
        isOpen = true;
    }
    // The file may have been put back.
    bool IsThere() {
        // Another generation means that the values in memory may belong to a different state of
        // the file. They are read again without a notification.
        if (isOpen && generation != CompanyFile::Generation()) Read();
        return isOpen;
    }
    void Change(std::vector<Util::TString> values) {
        PrefsTag before = company;
        // Nothing is announced when the texts are equal, as after a foreign change that touched
        // only remembered values.
        if (std::ranges::equal(company.m_values, values, IsSame)) return;
        company.m_values = std::move(values);
        // A refusal puts the old values back. The notification waits for the commit and carries
        // its own copies, so listeners see this change even if company has moved on by then.
        CompanyFile::AfterRefusal([this, before] { company = before; });
        CompanyFile::AfterCommit([before, after = company]() mutable {
            CNotifyDataPrefsChanged change{&before, &after};
            CNotify<CNotifyDataPrefsChanged>::NotifyAll(&change);
        });
    }
    void ReadForeignChange() {
        // Remembered values are replaced silently; the company's go through Change, so listeners
        // here learn what another program did.
        remembered.m_values = kRemembered.Read();
        Change(kCompany.Read());
    }
};

namespace {

OpenPreferences& Open() {
    static OpenPreferences open;
    return open;
}

const ForeignChangeReader kReader(ChangeOf::kPreference,
                                  [](const CompanyChange&) { Open().ReadForeignChange(); });

}  // namespace

// Copies are for looking at: a setter on one stores nothing.
void PrefsTag::Store(int32_t preference, const Util::TString& value) {
    // Asked before m_values is read, because the call may reload them through IsThere. Without an
    // open company the handle is null, so even the company's own object counts as a copy.
    bool isCopy = this != PrefGetPrefHandle();
    if (IsSame(m_values[size_t(preference)], value)) return;
    // m_values stays untouched until the file has taken the value: Change compares against it and
    // keeps it as the state before.
    std::vector<Util::TString> values = m_values;
    values[size_t(preference)] = value;
    if (isCopy) {
        m_values = std::move(values);
    } else if (kCompany.Store(preference, value)) {
        Open().Change(std::move(values));
    }
}

// Needs an open company, because the handle is null without one.
PrefFamily::PrefFamily() : m_prefs(*PrefGetPrefHandle()) {}
const Util::TString& PrefFamily::Read(int32_t preference) const {
    return m_prefs.Read(preference);
}
void PrefFamily::Store(int32_t preference, const Util::TString& value) {
    m_prefs.Store(preference, value);
}

void CDynamicPrefs::Store(int32_t preference, const Util::TString& value) {
    Util::TString& known = m_values[size_t(preference)];
    if (IsSame(known, value) || !kRemembered.Store(preference, value)) return;
    // The old text is copied here, while known still holds it; after the assignment below, the
    // undo would restore the new one.
    CompanyFile::AfterRefusal([this, preference, before = known] { m_values[size_t(preference)] = before; });
    known = value;
}

// Kept among the company's preferences, so setting it notifies listeners as they do.
Util::TString CDynamicPrefs::GetEmailAddress() const {
    return PrefGetPrefHandle()->GetCompanyEmail();
}
void CDynamicPrefs::SetEmailAddress(const Util::TString& address) {
    PrefGetPrefHandle()->SetCompanyEmail(address);
}

Util::Status PrefsTag::ReadDBPreferences(const char* name, Util::TString& value) const {
    return DBPreferences::GetCompanyDBPreference(name, value);
}
Util::Status PrefsTag::WriteDBPreferences(const char* name, const char* value) {
    return DBPreferences::SetCompanyDBPreference(name, value);
}

PrefsTag* PrefGetPrefHandle() {
    return Open().IsThere() ? &Open().company : nullptr;
}
bool CanUseAmountsIncludeTax() {
    return ACE::ACEAccess::GetFeatureParamAsBool("UTM", "UTM_AllowAmountsIncludeTax");
}
CDynamicPrefs* GetPDynPrefs() {
    return Open().IsThere() ? &Open().remembered : nullptr;
}
CUser* GetCurrentUser() {
    return Open().IsThere() ? &Open().user : nullptr;
}

void ReadCompanyPreferences() {
    Open().Read();
}
void ForgetCompanyPreferences() {
    // The values stay in memory; the flag alone makes the handles null until the next Read.
    Open().isOpen = false;
}
