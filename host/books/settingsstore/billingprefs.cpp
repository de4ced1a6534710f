/*
 * Reads and stores the preferences for finance charges and statements as texts, through getters
 * and setters generated from one table. Nothing is cached: each getter reads its setting again,
 * and a stored change is announced to listeners. The rate and account of finance charges are no
 * settings of their own but belong to an item, which StoreItem makes or changes before the
 * preference is pointed at it.
 */
#include "host/books/settingsstore/billingprefs.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/commonkit/usercontact.h"
#include "host/books/settingsstore/preftypes.h"
#include "host/books/storekernel/changelog.h"
#include "host/books/storekernel/companyfile.h"
#include "host/books/storekernel/settings.h"
#include "host/ground/base/notify.h"

namespace {

constexpr char kArea[] = "preferences";

void TellChange() {
    const CNotifyBillingPrefsChanged change;
    CNotify<CNotifyBillingPrefsChanged>::NotifyAll(&change);
}
// Preference changes that arrive through the change log are announced with the same message as
// those made here.
const ForeignChangeReader kReader(ChangeOf::kPreference, [](const CompanyChange&) { TellChange(); });

void TellNotChanged(const char* why) {
    TellUser((std::string("The preference was not changed. ") + why).c_str());
}

template <class T>
T Read(const char* name, const Util::TString& first) {
    // The default from the table goes in first and remains if ReadSetting puts nothing in its
    // place.
    Util::TString text = first;
    ReadSetting(kArea, name, text);
    if constexpr (std::is_same_v<T, BalType>) {
        return String2Bal(text);
    } else {
        return FromPrefText<T>(text);
    }
}

template <class T>
void Store(const char* name, const T& value) {
    WriteTransaction save;
    if constexpr (std::is_same_v<T, BalType>) {
        StoreSetting(kArea, name, Money2Str(value, kMoneyPlain));
    } else {
        StoreSetting(kArea, name, ToPrefText(value));
    }
    NoteChange({ChangeOf::kPreference});
    // Registered before the commit but meant to run after it, because listeners that call a getter
    // read the stored text again.
    CompanyFile::AfterCommit(&TellChange);
    if (!save.Commit()) TellNotChanged(CompanyFile::WhyNotStored());
}

// "Finance Charge", or "Finance Charge 2" where that is something else already.
std::string FreeName(const EdListTag* list, const std::string& wanted) {
    std::string name = wanted;
    // With "Finance Charge" and "Finance Charge 2" both taken, n goes on to 3 and the result is
    // "Finance Charge 3".
    for (int n = 2; list->FindByName(name.c_str()); ++n) name = wanted + " " + std::to_string(n);
    return name;
}

CAccnt MakeIncomeAccnt() {
    CAccnt account;
    account.SetName(FreeName(GetAccntListPtr(), "Finance Charge Income").c_str());
    account.SetType(KxEnumerations::kAccntOtherIncome);
    return account.Save() ? account : CAccnt();
}

// Writes rate and account together. An item that was deleted counts as none, so a new one is made
// in its place.
void StoreItem(const BalType& rate, const CAccnt& account) {
    const bool isNew = !BillingPrefs::HasFinChrgItem();
    CItem item = isNew ? CItem() : BillingPrefs::GetFinChrgItem();
    if (isNew) {
        item.SetName(FreeName(GetItemListPtr(), "Finance Charge").c_str());
        item.SetType(KxEnumerations::kItemOtherCharge);
        item.SetLongDesc("Finance charges on overdue balance");
        item.SetSalesTaxCode(SalesPrefs().GetDefaultNontaxableCode());
    } else if (LockReturnInfoType info; !item.AcquireWriteLock(&info)) {
        // Without the lock nothing has been written yet, so leaving here keeps the old rate and
        // account.
        return TellNotChanged("Somebody else is changing the item of finance charges.");
    }
    item.SetSalesPrice(rate);
    item.SetPostAccnt(account.IsValid() ? account : MakeIncomeAccnt());
    if (!item.Save()) return TellNotChanged(CompanyFile::WhyNotStored());
    // Comes last, so that the preference is not pointed at an item whose save failed.
    BillingPrefs::SetFinChrgItem(item);
}

// The sign is dropped, so a rate of -18% becomes 18%. Zero skips the conversion and is given as
// zero percent.
BalType AsPercent(const BalType& rate) {
    return IsZero(rate) ? BalType_ZERO_PCT : BalAbs(rate.IsPercent() ? rate : Bal2Percent(rate));
}

}  // namespace

// The name in the table is also the key in the company file: the line GracePeriod yields
// GetGracePeriod and SetGracePeriod, both using "GracePeriod". Renaming a line would cut it off
// from values already stored.
#define PREF(type, name, ...)                                 \
    type BillingPrefs::Get##name() {                          \
        return Read<type>(#name, Util::TString(__VA_ARGS__)); \
    }                                                         \
    void BillingPrefs::Set##name(const type& value) {         \
        Store(#name, value);                                  \
    }
BILLING_PREFERENCES(PREF)
#undef PREF

bool BillingPrefs::HasFinChrgItem() {
    const CItem item = GetFinChrgItem();
    return item.IsValid() && !item.GetDeleted();
}
BalType BillingPrefs::GetPercentageRate() {
    return AsPercent(GetFinChrgItem().GetSalesPrice());
}
CAccnt BillingPrefs::GetFinChrgAccnt() {
    return GetFinChrgItem().GetPostAccnt();
}

void BillingPrefs::MakeFinChrgItem() {
    if (!HasFinChrgItem()) StoreItem(BalType_ZERO_PCT, CAccnt());
}
void BillingPrefs::SetPercentageRate(const BalType& rate) {
    // StoreItem sets both values, so each setter reads the other one first and passes it on
    // unchanged.
    StoreItem(AsPercent(rate), GetFinChrgAccnt());
}
void BillingPrefs::SetFinChrgAccnt(const CAccnt& account) {
    // An invalid account is ignored, since StoreItem would take it as a request to make a new
    // income account.
    if (account.IsValid()) StoreItem(GetPercentageRate(), account);
}
