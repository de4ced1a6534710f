// The fields that a company defines for its items: in their list, and as cells of a line.

#include "host/books/catalogmodel/customfields.h"

#include "host/books/catalogmodel/lists.h"
#include "host/books/postingkernel/memorised.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/linetable.h"
#include "src/edit/menucommands.h"
#include "src/framework/transactionform.h"
#include "src/purchases/purchaseobjects.h"
#include "tests/support/billtest.h"

// Each field of a line has two texts: what is shown, and the original that somebody entered. The
// tests prepare a line where they differ, put the cursor into the cell, which swaps the original
// in, and check that recording, memorising, printing and leaving still find the computed text.
struct CustomFieldTest : BillTest {
    // Points into the transaction of the open form. It has to be fetched again once the window was
    // closed or the line is another one.
    CItemTarget* line = nullptr;

    // A stored bill with one line: what stands in its field was computed from what somebody has entered.
    CTransactionForm* OpenWithComputed(const char* entered, const char* shown) {
        Open();
        user.Type("Vendor", "Ashford Timber");
        user.Type("Ref. No.", "C-1");
        user.Click("Items");
        user.Cell(1, "Item", "Lamp");
        ScriptThread::Step([=] {
            CItemTarget* computed = FrontForm()->GetTransaction()->GetItemTarget(0);
            // Set in the ordinary way, a text becomes both shown and original. Set during an
            // internal update, it changes what is shown and leaves the original. So "3" and then
            // "30" give "30|3" in Texts.
            computed->SetCustFldDataAt(0, entered);
            computed->SetInternalUpdate(true);
            computed->SetCustFldDataAt(0, shown);
            computed->SetInternalUpdate(false);
        });
        user.Click("Save & Close");
        user.Open("bill", "C-1");
        CTransactionForm* form = FrontForm();
        // The column of the first custom field has to be visible before the cursor can be put into
        // its cell.
        ScriptThread::Step([form] { TableShowColumn(ItemsOf(form), ItemColumn::kFirstCustomField, 1); });
        line = form->GetTransaction()->GetItemTarget(0);
        return form;
    }
    // Shown text, a bar, original text.
    std::string Texts() const {
        return line->GetCustFldDataAt(0) + std::string("|") + line->GetCustFldDataOriginalAt(0);
    }
    // Rows count from 0 here but from 1 in user.Cell, so this enters what user.Cell calls row 1.
    static void Enter(CTransactionForm* form, int16_t column) {
        ScriptThread::Step([=] { EXPECT_TRUE(Input::EnterCell(ItemsOf(form), 0, column)); });
    }
};

TEST_F(CustomFieldTest, TheCellShowsWhatWasEnteredWhileTheCursorIsInIt) {
    CTransactionForm* form = OpenWithComputed("3", "30");
    EXPECT_EQ(Texts(), "30|3");
    Enter(form, ItemColumn::kFirstCustomField);
    // Entering swaps "30" for the original "3" so that people edit what they typed; leaving puts
    // "30" back. Neither may lock the transaction or count as a change.
    EXPECT_EQ(Texts(), "3|3");
    EXPECT_FALSE(form->GetTransaction()->IsLocked()) << "looking is no change";
    Enter(form, ItemColumn::kDescription);
    EXPECT_EQ(Texts(), "30|3");

    // Whoever closes the window with the cursor in the cell is not asked to save.
    Enter(form, ItemColumn::kFirstCustomField);
    user.Close();
    EXPECT_EQ(user.Message(), "");
}

// Some commands record what is there while the cursor stays where it is.
TEST_F(CustomFieldTest, RecordingWithTheCursorInTheCellStoresWhatWasComputed) {
    CTransactionForm* form = OpenWithComputed("3", "30");
    // The step takes the form by value, since it may still be waiting at the question to save when
    // this lambda has returned.
    const auto record = [form] {
        ScriptThread::Step([form] {
            FormQueryCloseActionType answer;
            EXPECT_EQ(form->SaveChangesAndContinueEdit(false, &answer, false, false, false), kOk);
        });
    };
    // The cell shows "3" at this moment while "30" is stored. If recording compared the two, it
    // would ask about a change nobody made.
    Enter(form, ItemColumn::kFirstCustomField);
    record();
    EXPECT_EQ(user.Message(), "") << "nothing has changed";

    // Now there is a real change in another cell. The cursor returns to the custom field before
    // recording, so a save that took the cell as it stands would store "3" in place of "30".
    user.Cell(1, "Description", "for the shop");
    Enter(form, ItemColumn::kFirstCustomField);
    record();
    user.Answer("Yes");
    user.Close();
    EXPECT_EQ(user.Message(), "") << "all is recorded";
    user.Open("bill", "C-1");
    // The old pointer belonged to the closed window; this line is read from what was stored.
    line = FrontForm()->GetTransaction()->GetItemTarget(0);
    EXPECT_STREQ(line->GetMemo(), "for the shop");
    EXPECT_EQ(Texts(), "30|3");
}

TEST_F(CustomFieldTest, MemorisingWithTheCursorInTheCellKeepsWhatWasComputed) {
    CTransactionForm* form = OpenWithComputed("3", "30");
    for (const bool isFromMenu : {false, true}) {
        Enter(form, ItemColumn::kFirstCustomField);
        // The casts give both branches the type void, whatever the two methods return.
        ScriptThread::Step(
            [=] { isFromMenu ? void(form->OnDoMenuCommand(kMenuMemorize)) : void(form->OnMemorize()); });
        const char* name = isFromMenu ? "By menu" : "By command";
        user.Type("Name", name);
        user.Click("Save");
        TransTag content;
        ASSERT_TRUE(ReadMemorised(GetMTransListPtr()->FindByName(name), content));
        // The targets of the whole transaction count differently from its item lines: the lamp is
        // item target 0 but target 1 here.
        EXPECT_STREQ(content.GetTarget(1)->GetCustomTexts().at(0).c_str(), "30") << name;
        // Leaves the cell, so that the second round enters it afresh.
        Enter(form, ItemColumn::kDescription);
    }
}

TEST_F(CustomFieldTest, PrintingUnsavedShowsWhatWasComputed) {
    // With this off, printing goes ahead without saving, so the computed text has to come back by
    // another way than through a save.
    PrefGetPrefHandle()->SetSaveTransBeforePrint(false);
    CTransactionForm* form = OpenWithComputed("3", "30");
    Enter(form, ItemColumn::kFirstCustomField);
    ScriptThread::Step([form] { EXPECT_EQ(form->SaveBeforePrint(), kOk); });
    EXPECT_EQ(Texts(), "30|3");
}

TEST_F(CustomFieldTest, ATextOfANewTransactionStays) {
    CTransactionForm* form = Open();
    user.Type("Vendor", "Ashford Timber");
    user.Click("Items");
    user.Cell(1, "Item", "Lamp");
    ScriptThread::Step([form] { TableShowColumn(ItemsOf(form), ItemColumn::kFirstCustomField, 1); });
    user.Cell(1, "Field 1", "7");
    Enter(form, ItemColumn::kDescription);
    line = form->GetTransaction()->GetItemTarget(0);
    // Nothing was computed for this line, so the typed text is both shown and original, and
    // leaving the cell must not put the earlier empty text back.
    EXPECT_EQ(Texts(), "7|7");

    // Copied onto the line with the cursor.
    user.Cell(2, "Item", "Drill");
    Enter(form, ItemColumn::kDescription);
    // The line is overwritten while the cursor is in its cell. What was remembered of the drill on
    // entering no longer belongs to it; put back on leaving, it would wipe out the copied 7.
    ScriptThread::Step([=, this] {
        EXPECT_TRUE(Input::EnterCell(ItemsOf(form), 1, ItemColumn::kFirstCustomField));
        form->GetTransaction()->GetItemTarget(1)->CopyDataFrom(line);
    });
    Enter(form, ItemColumn::kDescription);
    line = form->GetTransaction()->GetItemTarget(1);
    EXPECT_STREQ(line->GetItem().GetName(), "Lamp");
    EXPECT_EQ(Texts(), "7|7");
}

TEST_F(CustomFieldTest, ANewTextStays) {
    CTransactionForm* form = OpenWithComputed("3", "30");
    // Typing over a computed text replaces both: "30|3" becomes "7|7", and the 30 does not return
    // when the cell is left.
    user.Cell(1, "Field 1", "7");
    EXPECT_EQ(Texts(), "7|7");
    EXPECT_TRUE(form->GetTransaction()->HasChanged());
    // Rows that go take nothing of theirs to others.
    user.Cell(2, "Item", "Drill");
    Enter(form, ItemColumn::kFirstCustomField);
    // With the lamp's row gone, the drill moves up to row 0. Its texts are empty, so "|" shows
    // that nothing remembered for the deleted row was written into the one that took its place.
    ScriptThread::Step([form] { EXPECT_TRUE(Input::DeleteRow(ItemsOf(form))); });
    Enter(form, ItemColumn::kDescription);
    line = form->GetTransaction()->GetItemTarget(0);
    EXPECT_EQ(Texts(), "|");
}

TEST_F(CustomFieldTest, ACompanyHasUpToFifteenAndTheyKeepTheirPlaces) {
    // Fields take their places in the order they are saved, from 0 up. Deleting is refused, so a
    // place once given keeps its meaning for the lines that use it.
    for (int n = 0; n < kCustomItemFields; ++n) {
        CCustomField field;
        field.SetName(("Field " + std::to_string(n)).c_str());
        ASSERT_TRUE(field.Save());
        EXPECT_EQ(field.GetPlace(), n);
        EXPECT_FALSE(field.Delete());
    }
    // With the places full, saving fails and the reason can be read from the record.
    CCustomField tooMany;
    tooMany.SetName("One More");
    EXPECT_FALSE(tooMany.Save());
    EXPECT_EQ(tooMany.GetSaveResult(), kErrElementNoRoom);

    // People define them in a list like all others.
    user.Open("custom_field_list");
    user.Click("Edit");
    user.Type("Name", "Colour");
    user.Choose("Holds", "Date dd/mm/yyyy");
    user.Click("Save");
    // Filled by place, so it needs room for all of them. The edited field is at 0 and keeps that
    // place under its new name.
    CustItemFieldDfnTag fields[kCustomItemFields];
    GetCustomItemFields(fields);
    EXPECT_STREQ(fields[0].name, "Colour");
    EXPECT_TRUE(fields[0].inUse && fields[0].type.IsDate() && fields[0].type.IsDayFirst());
}

TEST(CustomFieldTypes, AFieldTakesWhatItIsFor) {
    // Empty text is taken by a number or date field too. Digits behind the point are counted, not
    // rounded: 2.50 fits two decimals, 2.505 does not. "1-2-27" is a date in either order, while
    // 12/31/2026 fails with the day first because there is no month 31.
    const struct {
        int32_t type;
        std::vector<const char*> taken, refused;
    } cases[] = {
        {kCustomText, {"", "blue", "1/2"}, {}},
        {kCustomWholeNumber, {"", "12", "-3", "1,200"}, {"2.5", "heavy", "5%"}},
        {kCustomTwoDecimals, {"", "2.5", "2.50", "12"}, {"2.505", "2 kg"}},
        {kCustomFiveDecimals, {"0.00125"}, {"0.001251"}},
        {kCustomDateMonthFirst, {"", "12/31/2026", "1-2-27"}, {"31/12/2026", "soon", "12/31"}},
        {kCustomDateDayFirst, {"31/12/2026", "1-2-27"}, {"12/31/2026", "31/12/2026x"}},
    };
    for (const auto& row : cases) {
        const CustomFieldsDataType type(row.type);
        for (const char* text : row.taken) EXPECT_TRUE(type.Takes(text)) << row.type << " " << text;
        for (const char* text : row.refused) EXPECT_FALSE(type.Takes(text)) << row.type << " " << text;
    }
}
