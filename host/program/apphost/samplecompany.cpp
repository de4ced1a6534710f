/*
 * Builds a company file from nothing and fills it with example data. Make creates the file and
 * hands over to Fill, which sets the preferences, saves accounts, classes, a second currency and
 * transfers, and then has the sales and the season entered. The records are joined by name: a
 * later step looks up what an earlier one saved, so the order of the steps matters. A step that
 * saves returns false at its first failure, and one false is enough for Make to close and delete
 * the file. Dates are counted back from today.
 */
#include "host/program/apphost/samplecompany.h"

#include <filesystem>
#include <string>

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/datetype.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/prefs.h"
#include "host/program/apphost/samplesales.h"
#include "host/program/apphost/sampleseason.h"
#include "host/program/apphost/sampleyear.h"

using namespace KxEnumerations;

namespace {

// Parents stand before what is below them.
constexpr struct {
    // Other tables and functions find the accounts by these exact texts, colons included, such as
    // "Workshop Equipment:Depreciation" in kTransfers. An account that gets a new name here needs
    // it there too.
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

// Saved in this order, so "Workshop" has to stay ahead of the two classes below it.
constexpr const char* kClasses[] = {"Showroom", "Online Shop", "Workshop", "Workshop:Assembly",
                                    "Workshop:Repairs"};

// Must stay within the thirteen months that kCanadianRates covers, or the opening transfer to
// "Checking Canada" has no rate for its day.
constexpr int32_t kBeginning = 371;  // days ago; the stock that there was comes with the sales

// What there was at the beginning, and some of what the owners moved since.
constexpr struct {
    // The amount leaves this account and reaches the other. Debts therefore stand on this side:
    // the first row of "Company Card" brings it to -1260.35, and the payment from "Checking" 20
    // days ago brings it back to 0.
    const char* from;
    const char* to;
    const char* amount;
    const char* memo;
    int32_t daysAgo;
} kTransfers[] = {
    {"Opening Balances", "Checking", "18450.75", "Opening balance", kBeginning},
    {"Opening Balances", "Savings", "25000.00", "Opening balance", kBeginning},
    {"Opening Balances", "Petty Cash", "200.00", "Opening balance", kBeginning},
    {"Opening Balances", "Checking Canada", "4000.00", "Opening balance", kBeginning},
    {"Opening Balances", "Workshop Equipment:Cost", "14900.00", "Opening balance", kBeginning},
    {"Workshop Equipment:Depreciation", "Opening Balances", "5960.00", "Opening balance", kBeginning},
    {"Opening Balances", "Delivery Van", "17500.00", "Opening balance", kBeginning},
    {"Opening Balances", "Rent Deposit", "2400.00", "Opening balance", kBeginning},
    {"Company Card", "Opening Balances", "1260.35", "Opening balance", kBeginning},
    {"Van Loan", "Opening Balances", "11200.00", "Opening balance", kBeginning},
    {"Checking", "Savings", "500.00", "Reserve for taxes", 62},
    {"Checking", "Petty Cash", "80.00", "For the showroom", 47},
    {"Checking", "Savings", "500.00", "Reserve for taxes", 31},
    {"Checking", "Company Card", "1260.35", "Last statement", 20},
    {"Checking", "Savings", "500.00", "Reserve for taxes", 1},
};

// A month apart, the latest first.
constexpr float kCanadianRates[] = {0.7318f, 0.7342f, 0.7295f, 0.7277f, 0.7301f, 0.7284f, 0.7266f,
                                    0.7312f, 0.7330f, 0.7291f, 0.7303f, 0.7288f, 0.7277f, 0.7277f};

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
    // Saved before the rest, because the rates are kept under its record number and the account
    // points to it.
    CCurrency dollar;
    dollar.SetName("Canadian Dollar");
    dollar.SetCode("CAD");
    dollar.SetSymbol("$");
    if (!dollar.Save()) return false;
    DateType32 day = GetSystemDate();
    // The first rate is today's and each further one is a month older, so 14 rates reach back
    // thirteen months. The 371 days of kBeginning fall between the last two.
    for (float rate : kCanadianRates) {
        if (!KeepExchangeRate(dollar.GetRecNum(), day, rate)) return false;
        day = SameDayLastMonth(day);
    }
    CAccnt account;
    // Not a row of kAccnts, which has no place for a currency. MakeTransfers looks this account up
    // and so has to run later.
    account.SetName("Checking Canada");
    account.SetType(kAccntBank);
    account.SetCurrency(dollar);
    return account.Save();
}

// In the money of the account that it reaches.
bool MakeTransfers() {
    for (const auto& row : kTransfers) {
        CAccnt from(GetAccntListPtr()->FindByName(row.from)), to(GetAccntListPtr()->FindByName(row.to));
        TransTag transfer;
        TransTag* lines = &transfer;
        // One target besides number 0, which is the side that the money leaves.
        SetTotTargets(&lines, 1);
        MasterType& master = *transfer.GetMaster();
        master.SetView(TVIEW_TRANSFER);
        // The date goes in ahead of the rate, which is looked up for master.GetDate().
        master.SetDate(DateSub(GetSystemDate(), row.daysAgo));
        master.SetCurrency(to.GetCurrency());
        master.SetExchangeRate(
            GetLatestNumericExchangeRateForCurrency(to.GetCurrency().GetRecNum(), master.GetDate()));
        BalType amount = String2Bal(row.amount);
        transfer.GetTarget(0)->SetAccnt(from);
        // The two sides cancel out: for "500.00" from Checking to Savings, target 0 gets -500.00
        // and target 1 gets 500.00.
        transfer.GetTarget(0)->SetAllAmounts(BalNegate(amount));
        transfer.GetTarget(1)->SetAccnt(to);
        transfer.GetTarget(1)->SetAllAmounts(amount);
        for (int32_t side : {0, 1}) transfer.GetTarget(side)->SetStrMemo(row.memo);
        if (!transfer.Record(nullptr)) return false;
    }
    return true;
}

// Classes and currencies are switched on here, before Fill saves the first of them.
void SetPreferences() {
    PrefsTag* preferences = PrefGetPrefHandle();
    preferences->SetCompanyName("Larkfield Lamps");
    preferences->SetCompanyAddress("27 Foundry Lane\nBay City, CA 94003");
    preferences->SetCompanyPhone("(555) 010-0142");
    preferences->SetCompanyEmail("office@larkfieldlamps.example");
    preferences->SetCurrentFileIsSample(true);
    preferences->SetUseClasses(true);
    preferences->SetUseMultiCurrency(true);
}

bool Fill(bool withSeason) {
    WriteTransaction sample;
    SetPreferences();
    if (!MakeAccnts() || !MakeClasses() || !MakeForeignCurrency() || !MakeTransfers()) return false;
    // Read after the transfers and before the first sale. DrawSampleProfit gets this earlier
    // balance when the sales and the season are in, so the line can't move down.
    const BalType inTheBank = SampleBankBalance();
    // Stops at the first false, so Commit is reached only when all the steps before it went well.
    // Without the season, MakeSampleSeason is passed over and that doesn't count as a failure.
    return MakeSampleSales() && (!withSeason || MakeSampleSeason()) && DrawSampleProfit(inTheBank) &&
           sample.Commit();
}

// A result other than kOpened goes back as it is, and nothing is deleted. When Fill fails, the
// company is still open, so it is closed before its file is removed. The caller then gets
// kNotWritable, whichever step it was.
CompanyOpenResult Make(const char* path, bool withSeason) {
    CompanyOpenResult result = CreateCompany(path);
    if (result != CompanyOpenResult::kOpened || Fill(withSeason)) return result;
    CloseCompany();
    std::filesystem::remove(path);
    return CompanyOpenResult::kNotWritable;
}

}  // namespace

CompanyOpenResult MakeSampleCompany(const char* path) {
    return Make(path, true);
}

// Differs by MakeSampleSeason alone: the opening balances, the transfers and DrawSampleProfit are
// the same in both.
CompanyOpenResult MakeSampleOfInvoices(const char* path) {
    return Make(path, false);
}
