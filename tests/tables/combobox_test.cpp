// Drop-downs whose text may be typed as well as chosen.
#include "host/screen/screenengine/combobox.h"

#include <gtest/gtest.h>

#include "host/ground/baseruntime/text.h"
#include "host/screen/screenengine/input.h"
#include "tests/tables/purchaseform.h"

namespace {

// Adds what is typed, cleaned up; takes nothing called "No".
struct Groups : ComboBox {
    Groups() : ComboBox(1) {
        AddItem(4, "Retail");
        AddItem(7, "Wholesale");
    }
    // The text is cleaned in the caller's buffer, so what stands there on return is what gets
    // stored, and false refuses it. An empty text, as it comes from < Add New >, becomes "Asked
    // for".
    bool OnAddNewItem(char* text) override {
        if (!*text) Util::CopyText(text, 256, "Asked for");
        Util::TrimRight(text);
        return Util::CompareStrings(text, "No") != Util::kEqual;
    }
    bool AllowDirtyText() override { return false; }
};

}  // namespace

TEST(ComboBoxes, FindTheirEntries) {
    Groups groups;
    EXPECT_EQ(groups.GetItemCount(), 4) << "< Add New > and its separator count";
    // Two items stand before the entries, so id 4 is found at position 2 and id 7 at position 3.
    EXPECT_EQ(groups.GetNthItemID(2), 4);
    EXPECT_EQ(groups.IDToItem(7), 3);
    EXPECT_EQ(groups.OnSearch("whole", 0), 7);
    // With 0 a beginning in another case is enough; with 1 it is not.
    EXPECT_EQ(groups.OnSearch("whole", 1), -1);
    EXPECT_TRUE(groups.OnSetCurrentSelectionId(7));
    EXPECT_FALSE(groups.OnSetCurrentSelectionId(5));
    EXPECT_EQ(groups.GetCurrentSelectionText(), "Wholesale");
    groups.SortAlphabetically(1);
    EXPECT_EQ(groups.GetNthItemID(2), 7);
}

TEST(ComboBoxes, TypedTextIsAnEntryOrANewOne) {
    PurchaseForm form;
    Groups groups;
    form.AddLine("Lamp");
    form.Do([&] { TableShowColumn(form.table, kUnit, 1); });
    FormObjTag* editor = TableGetObjHandle(form.table, kUnit);
    editor->combo = &groups;
    // The text is checked when its cell is left, so the result of entering kItem tells whether it
    // was taken.
    const auto type = [&](const char* text) {
        form.Enter(0, kUnit);
        form.Type(text);
        return form.Enter(0, kItem);
    };
    EXPECT_TRUE(type("retail"));
    EXPECT_EQ(form.lines[0]->unit.Compare("Retail", Util::kExactCase), Util::kEqual);
    EXPECT_TRUE(type("Export  "));
    EXPECT_EQ(form.lines[0]->unit, "Export");
    EXPECT_EQ(groups.GetCurrentSelectionText(), "Export");
    EXPECT_FALSE(type("No"));
    EXPECT_TRUE(type("")) << "an empty field is no new entry";

    form.Enter(0, kUnit);
    form.Do([&] { Input::Choose(editor, 0); });
    EXPECT_EQ(form.lines[0]->unit, "Asked for");
    // groups is destroyed before form, whose destructor still closes the window, so the editor
    // must get the form's own list back first.
    editor->combo = &form.units;
}
