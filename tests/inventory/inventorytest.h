/*
 * Drives the inventory windows as a person at the screen would, and turns what the books then hold
 * into short texts that a test can compare. A test opens a form with BeginCount or BeginBuild,
 * fills in further cells and ends with Finish, while CountLamps and Build do all of that in one
 * call and return the record number. The two assemblies stand one on the other: with lamps at
 * 12.50 a kit costs 2 x 12.50 + 25.00 = 50.00, and a crate 100.00. When a test ends, the books are
 * audited before the base class takes its own things down.
 */
#pragma once
// A company that counts, builds and moves stock, and what its tests ask of it.

#include <gmock/gmock.h>

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/commandshell/printlists.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/view.h"
#include "src/inventorytools/addmultipleserialdlg.h"
#include "tests/items/stocktest.h"
#include "tests/support/bookrules.h"

using testing::HasSubstr;

// A kit is 2 lamps and a delivery at 25.00; a crate is 2 kits.
struct InventoryTest : StockTest {
    CItem kit, crate;

    void SetUp() override {
        StockTest::SetUp();
        // The kit has to be saved before the crate is made, because the crate refers to it by
        // record number.
        kit = MakeAssembly("Kit",
                           {{lamp.GetRecNum(), String2Qnty("2")}, {delivery.GetRecNum(), String2Qnty("1")}});
        crate = MakeAssembly("Crate", {{kit.GetRecNum(), String2Qnty("2")}});
    }
    void TearDown() override {
        Audit("the test");
        // A form still open after a failure shows where the test got stuck, so its message and
        // contents are printed.
        if (HasFailure() && FrontFormWindow())
            std::printf("%s\n%s\n", user.Message().c_str(), user.Window().c_str());
        StockTest::TearDown();
    }
    static PrefsTag& Prefs() { return *PrefGetPrefHandle(); }
    CItem MakeAssembly(const char* name, const std::vector<CItem::Member>& members, bool isNumbered = false) {
        CItem item;
        item.SetHasSerialOrLotNumbers(isNumbered);
        item.SetHasExpirationDates(isNumbered);
        item.SetName(name);
        item.SetType(KxEnumerations::kItemAssembly);
        item.SetPostAccnt(sales);
        item.SetInvAccnt(stock);
        item.SetCogsAccnt(goodsSold);
        // The members follow the save, and a save that fails skips them. EXPECT lets the test go
        // on, so the caller gets the item even then.
        EXPECT_TRUE(item.Save() && item.SetMembers(members));
        return item;
    }
    static std::string March(int day) { return "3/" + std::to_string(day) + "/2026"; }
    static std::string Balance(const CAccnt& account) {
        return Money2Str(account.GetTotalEndingBal()).c_str();
    }
    static std::string Held(const CItem& item) {
        const ItemStock held = StockOn(item.GetRecNum(), HighDate());
        // Both have to be zero: value that stays behind without goods is reported, and so are
        // goods that are worth nothing, as in "9 for 0.00".
        if (IsZero(held.quantity) && IsZero(held.value)) return "none";
        return std::string(Money2Str(held.quantity).c_str()) + " for " + Money2Str(held.value).c_str();
    }
    static std::string At(const CItem& item, const CSite& site, const CSite& bin = CSite()) {
        return Money2Str(QuantityAt(item.GetRecNum(), site.GetRecNum(), bin.GetRecNum(), HighDate())).c_str();
    }
    static std::string Numbers(const CItem& item, const CSite& site = CSite()) {
        std::string text;
        for (const SNForSale& each : FindNumbersOnHand(item, site, CSite(), "%")) {
            if (!IsZero(each.quantity))
                text += std::string(each.number.c_str()) + ":" + Money2Str(each.quantity).c_str() + " ";
        }
        return text;
    }
    static std::string Builds() { return Rows("SELECT count(*) FROM master WHERE view = 29"); }
    // Takes the highest id for the document just saved, so it fits after a new entry; after a
    // change to an older document it would name another one.
    static uint32_t Last(TViewType view) {
        return uint32_t(
            std::stoul(Rows(("SELECT max(id) FROM master WHERE view = " + std::to_string(view)).c_str())));
    }

    void BeginCount(const char* type, int day) {
        Open(TVIEW_ITEMADJ);
        user.Type("Adjustment Type", type);
        user.Type("Adjustment Date", March(day));
        // The types with "Number" in their name get no account typed here; the search minds
        // capitals.
        if (std::string(type).find("Number") == std::string::npos) user.Type("Adjustment Account", "Rent");
    }
    // Quantity and value are the totals after the count, not the differences from what was there.
    uint32_t CountLamps(int day, const char* quantity, const char* value) {
        BeginCount("Quantity and Total Value", day);
        user.Cell(1, "Item", "Lamp");
        user.Cell(1, "New Quantity", quantity);
        user.Cell(1, "New Value", value);
        Finish();
        return Last(TVIEW_ITEMADJ);
    }
    void BeginBuild(int day, const char* assembly) {
        Open(TVIEW_BUILDASSEMBLY);
        user.Type("Date", March(day));
        user.Type("Assembly Item", assembly);
    }
    uint32_t Build(int day, const char* assembly, const char* quantity) {
        BeginBuild(day, assembly);
        user.Type("Quantity to Build", quantity);
        Finish("Build & Close");
        return Last(TVIEW_BUILDASSEMBLY);
    }
    void Finish(const char* button = "Save & Close") {
        user.Click(button);
        // One question about changes is answered with Yes. Whatever is still open after that
        // counts as not saved, and the throw keeps the test from typing into a leftover window.
        if (user.Message().find("changed") != std::string::npos) user.Answer("Yes");
        if (FrontFormWindow() || FrontMessageBox()) throw User::Error("not saved: " + user.Message());
    }
    // Leaves the form itself open with its entries, so the caller still has to close it.
    void GiveUpAtPassword() {
        user.ExpectMessage("closed");
        user.Answer("Cancel");
        if (FrontMessageBox()) user.Answer("OK");
    }
    void Refused(const std::string& text) {
        EXPECT_THAT(user.Message(), HasSubstr(text));
        user.Answer("OK");
    }
    // The list that the button prints: values above it, then a row a line.
    std::string Printed(const char* button) {
        // Static, so that the printer below can fill it without capturing anything; hence it is
        // emptied at each call.
        static std::string printed;
        printed.clear();
        SetListPrinter([](const PrintedList& list) {
            for (const auto& [label, text] : list.values) printed += std::string(text.c_str()) + "|";
            for (const PrintedList::Row& row : list.rows) {
                printed += "\n";
                for (const Util::TString& cell : row.cells) printed += std::string(cell.c_str()) + "|";
            }
            return true;
        });
        user.Click(button);
        SetListPrinter(nullptr);
        return printed;
    }
};
