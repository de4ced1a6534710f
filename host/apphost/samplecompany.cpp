/*
 * Creates a company file and fills it with preferences, accounts, classes and a foreign currency
 * inside one write transaction. The first record that cannot be saved ends the filling, so the
 * commit is reached only when all of them were accepted. If the filling fails, the new company is
 * closed and its file removed, and the caller is told that the path is not writable.
 */
#include "host/apphost/samplecompany.h"

#include <filesystem>
#include <string>

#include "host/catalogmodel/classrecord.h"
#include "host/catalogmodel/lists.h"
#include "host/commonkit/datetype.h"
#include "host/hostservices/session.h"
#include "host/settingsstore/prefs.h"

using namespace KxEnumerations;

namespace {

// Parents stand before what is below them.
constexpr struct {
    // A colon parts the levels, so "Inventory:Parts" needs the "Inventory" of an earlier row.
    const char* name;  // qualified
    AccntTypeType type;
} kAccnts[] = {
    {"Checking", kAccntBank},
    {"Savings", kAccntBank},
    {"Petty Cash", kAccntBank},
    {"Inventory", kAccntOtherCurrentAsset},
    {"Inventory:Finished Lamps", kAccntOtherCurrentAsset},
    {"Inventory:Parts", kAccntOtherCurrentAsset},
    {"Prepaid Insurance", kAccntOtherCurrentAsset},
    {"Workshop Equipment", kAccntFixedAsset},
    {"Workshop Equipment:Cost", kAccntFixedAsset},
    {"Workshop Equipment:Depreciation", kAccntFixedAsset},
    {"Delivery Van", kAccntFixedAsset},
    {"Rent Deposit", kAccntOtherAsset},
    {"Company Card", kAccntCreditCard},
    {"Payroll Liabilities", kAccntOtherCurrentLiability},
    {"Van Loan", kAccntLongTermLiability},
    {"Owner's Capital", kAccntEquity},
    {"Owner's Drawings", kAccntEquity},
    {"Retained Earnings", kAccntEquity},
    {"Sales", kAccntIncome},
    {"Sales:Lamps", kAccntIncome},
    {"Sales:Parts", kAccntIncome},
    {"Sales:Repairs", kAccntIncome},
    {"Shipping Charged", kAccntIncome},
    {"Cost of Goods Sold", kAccntCostOfGoodsSold},
    {"Freight In", kAccntCostOfGoodsSold},
    {"Advertising", kAccntExpense},
    {"Bank Charges", kAccntExpense},
    {"Insurance", kAccntExpense},
    {"Office Supplies", kAccntExpense},
    {"Rent", kAccntExpense},
    {"Utilities", kAccntExpense},
    {"Utilities:Electricity", kAccntExpense},
    {"Utilities:Telephone", kAccntExpense},
    {"Van and Travel", kAccntExpense},
    {"Wages", kAccntExpense},
    {"Interest Earned", kAccntOtherIncome},
    {"Interest Paid", kAccntOtherExpense},
    {"Exchange Gain or Loss", kAccntOtherExpense},
};

// Here too a parent comes first: "Workshop" stands before its two subclasses.
constexpr const char* kClasses[] = {"Showroom", "Online Shop", "Workshop", "Workshop:Assembly",
                                    "Workshop:Repairs"};

constexpr float kCanadianRates[] = {0.7318f, 0.7342f, 0.7295f};  // of the last months, the latest first

bool MakeAccnts() {
    for (const auto& row : kAccnts) {
        CAccnt account;
        account.SetQualifiedName(row.name);
        account.SetType(row.type);
        if (!account.Save()) return false;
    }
    return true;
}

bool MakeClasses() {
    for (const char* name : kClasses) {
        CClass record;
        record.SetQualifiedName(name);
        if (!record.Save()) return false;
    }
    return true;
}

// Some customers are across the border and pay in their own money.
bool MakeForeignCurrency() {
    CCurrency dollar;
    dollar.SetName("Canadian Dollar");
    dollar.SetCode("CAD");
    dollar.SetSymbol("$");
    // The rates and the account below refer to the saved currency, so it has to be saved first.
    if (!dollar.Save()) return false;
    // The first rate is kept for today and each further one a month earlier: begun on 15 March,
    // the three fall on 15 March, 15 February and 15 January.
    DateType32 day = GetSystemDate();
    for (float rate : kCanadianRates) {
        if (!KeepExchangeRate(dollar.GetRecNum(), day, rate)) return false;
        day = SameDayLastMonth(day);
    }
    CAccnt account;
    account.SetName("Checking Canada");
    account.SetType(kAccntBank);
    // Without this the account would get the home currency in CAccnt::SetDataBeforeValidate.
    account.SetCurrency(dollar);
    return account.Save();
}

void SetPreferences() {
    PrefsTag* preferences = PrefGetPrefHandle();
    preferences->SetCompanyName("Larkfield Lamps");
    preferences->SetCurrentFileIsSample(true);
    preferences->SetUseClasses(true);
    preferences->SetUseMultiCurrency(true);
}

bool Fill() {
    WriteTransaction sample;
    SetPreferences();
    // The chain stops at the first false, and the transaction then ends without its commit.
    return MakeAccnts() && MakeClasses() && MakeForeignCurrency() && sample.Commit();
}

}  // namespace

CompanyOpenResult MakeSampleCompany(const char* path) {
    CompanyOpenResult result = CreateCompany(path);
    // Any result but kOpened goes back as it is, and nothing is removed then, because no company
    // was opened here.
    if (result != CompanyOpenResult::kOpened || Fill()) return result;
    // The company still has the file open, so it is closed before the file goes.
    CloseCompany();
    std::filesystem::remove(path);
    return CompanyOpenResult::kNotWritable;
}
