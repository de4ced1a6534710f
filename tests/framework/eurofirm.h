/*
 * Adds a second currency, classes, units and terms to whatever company the base fixture sets up.
 * SetUp lets the base build its firm, switches the preferences on and then saves the euro before
 * anything refers to it: the exchange rate needs its record number, and the special accounts and
 * foreign names need the currency itself.
 */
#pragma once
// Every form in a company that deals in euros too, with classes, units and terms.

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "tests/support/everyform.h"

template <class Firm>
struct WithEuros : Firm {
    CCurrency euro;
    CTerm month;

    void SetUp() override {
        Firm::SetUp();
        PrefGetPrefHandle()->SetUseMultiCurrency(true);
        PrefGetPrefHandle()->SetUseClasses(true);
        StockPrefs().SetUoMFeature(2);
        euro.SetName("Euro");
        euro.SetCode("EUR");
        ASSERT_TRUE(euro.Save());
        // Kept under today's date, the system date of the run.
        ASSERT_TRUE(KeepExchangeRate(euro.GetRecNum(), GetSystemDate(), 1.25f));
        for (const auto special : {KxEnumerations::kSpecialPayables, KxEnumerations::kSpecialReceivables})
            CAccnt().FindSpecial(special, kMakeMissing, 0, &euro);  // windows show which account from now on
        month.SetName("Net 30");
        month.SetDays(30);
        ASSERT_TRUE(month.Save());
    }

    // Who is paid in euros.
    CName AddForeigner(const char* text, KxEnumerations::NameTypeType type) const {
        CName name;
        name.SetName(text);
        name.SetType(type);
        name.SetCurrency(euro);
        name.SetTerms(month);
        name.SetClassField(this->showroom);
        EXPECT_TRUE(name.Save());
        return name;
    }
};
using EuroFirmTest = WithEuros<EveryFormTest>;
