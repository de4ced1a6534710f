// All of a window from the keyboard.

#include <QClipboard>
#include <QGuiApplication>
#include <QMenu>

#include "host/program/desktop/droplist.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/view.h"
#include "tests/desktop/desktoptest.h"

namespace {

// Drives an invoice form by key events and compares what reaches its data, its table cells and its
// window. The form stands open as `form` when a test begins. Press and Type send the keys, and
// most checks wait for a key that leaves the field, since leaving is what stores a typed text.
// Calls into the engine, such as Input::EnterCell, go through ScriptThread::Step. The last tests
// turn to a menu and a message box, which hold their step open until they are answered or closed.
class Keyboard : public DesktopTest {};

TEST_F(Keyboard, FillsFieldsFromTabToTab) {
    Type("Coo");  // completed from the list
    Press(Qt::Key_Tab);
    EXPECT_STREQ(form.customer, "Cooper Interiors");
    Press(Qt::Key_D, Qt::AltModifier);
    // In the date field the signs step the day instead of being typed. Two forward and one back
    // make one day, so the 16th follows from a form dated the 15th.
    Press('+');
    Press('+');
    Press('-');
    Press(Qt::Key_Tab);
    EXPECT_EQ(form.date, CreateDate(16, 12, 2026));
    Type("1044");
    // Going back must store the number just as going forward does. It also returns to the date for
    // the next lines.
    Press(Qt::Key_Backtab, Qt::ShiftModifier);
    EXPECT_STREQ(form.number, "1044");
    Type("1-2-2027");  // the signs stand between the parts of the date
    Press(Qt::Key_Tab);
    // The month is typed first, while CreateDate takes the day first: 1-2-2027 is 2 January. Had
    // the hyphens stepped the day as above, this text could not have been entered.
    EXPECT_EQ(form.date, CreateDate(2, 1, 2027));
}

TEST_F(Keyboard, TakesTheNameThatIsTypedBeforeALongerOne) {
    QStringList accounts{"Rent Income", "Rent", "Rental"};
    // Case is ignored, and all three names begin with "ren", so the first in the list wins.
    EXPECT_EQ(EntryBeginningWith(accounts, "ren"), 0);
    // "Rent Income" at 0 begins with it too, but the name that is typed in full, at 1, goes before
    // it.
    EXPECT_EQ(EntryBeginningWith(accounts, "rent"), 1);
    EXPECT_EQ(EntryBeginningWith(accounts, "rents"), -1);
}

TEST_F(Keyboard, CompletesTheLetterWithWhichTheOldTextBegan) {
    // The field already holds a name with this first letter. A bare "K" in the form would show
    // that completion was skipped because the letter looked unchanged.
    Type("K");
    Press(Qt::Key_Tab);
    EXPECT_TRUE(std::string_view(form.customer).starts_with("Kern Lighting")) << form.customer;
}

TEST_F(Keyboard, ChoosesFromTheListThatDropsDown) {
    Press(Qt::Key_Down);  // marks what the field holds
    Press(Qt::Key_Down);
    Press(Qt::Key_Return);
    Press(Qt::Key_Tab);
    EXPECT_STREQ(form.customer, "Kern Lighting:Warehouse");
    Press(Qt::Key_C, Qt::AltModifier);
    Press(Qt::Key_F4);
    // Moves the mark to another entry. Escape must drop that mark, so the customer chosen above
    // stays.
    Press(Qt::Key_Up);
    Press(Qt::Key_Escape);  // only the list
    Press(Qt::Key_Tab);
    EXPECT_STREQ(form.customer, "Kern Lighting:Warehouse");
    EXPECT_TRUE(form.window);
}

TEST_F(Keyboard, KeepsLinesInTextsOfSeveralLines) {
    form.Focus(8);
    Type("Bay");
    // In this field Return belongs to the text. Elsewhere it can save the form, which is why the
    // saves are counted too.
    Press(Qt::Key_Return);
    Type("City");
    Press(Qt::Key_Tab);
    EXPECT_STREQ(form.billTo, "Bay\nCity");
    EXPECT_EQ(form.saves, 0);
}

TEST_F(Keyboard, BreaksALineInACell) {
    // Enters row 0, field 2 of the table that is object 20. The checks below show that field 2 is
    // the description.
    ScriptThread::Step([&] { Input::EnterCell(FormWinGetObjRefHandle(form.window, 20), 0, 2); });
    Type("Desk lamp");
    Press(Qt::Key_Return, Qt::ShiftModifier);
    Type("brass");
    Press(Qt::Key_Return);
    EXPECT_STREQ(form.lines[0].description, "Desk lamp\nbrass");
    // Return without Shift ends the cell and goes on to the next, from field 2 to field 3.
    EXPECT_EQ(form.window->manager->current->table->currentField, 3);
}

TEST_F(Keyboard, EscapeGivesACellBackWhatItHadAndThenLeaves) {
    // A copy of the characters, since the line itself may change while the cell is edited.
    const std::string before = form.lines[0].item.c_str();
    ScriptThread::Step([&] { Input::EnterCell(FormWinGetObjRefHandle(form.window, 20), 0, 1); });
    Type("Wooden Spoon");
    Press(Qt::Key_Escape);
    ASSERT_TRUE(form.window);
    // Leaving the cell stores what the editor holds, so this shows that Escape restored the
    // editor's text as well.
    Press(Qt::Key_Tab);
    EXPECT_EQ(form.lines[0].item.c_str(), before);
    Press(Qt::Key_Escape);
    EXPECT_FALSE(form.window);
}

TEST_F(Keyboard, PastesAsItWouldHaveBeenTyped) {
    // The first text loses its line break. The second loses the direction marks and the break at
    // its end, its e and combining accent become one letter, and the no-break space and the tab
    // become plain spaces.
    for (const auto& [copied, pasted] :
         {std::pair(u"1044\n", "1044"),
          {u"\u202aJose\u0301\u00a0Garc\u00eda\u202c\t7\r\n", "José García 7"}}) {
        QGuiApplication::clipboard()->setText(QString::fromUtf16(copied));
        // Goes to the date and on to the number, so that the number is entered afresh and the
        // paste replaces it. Otherwise the second round would add to the 1044 of the first.
        Press(Qt::Key_D, Qt::AltModifier);
        Press(Qt::Key_Tab);
        Press(Qt::Key_V, Qt::ControlModifier);
        Press(Qt::Key_Tab);
        EXPECT_STREQ(form.number, pasted);
    }
}

TEST_F(Keyboard, GrowsTheTableAndSavesWithEnter) {
    size_t before = form.lines.size();
    ScriptThread::Step([&] { Input::EnterCell(FormWinGetObjRefHandle(form.window, 20), 0, 1); });
    // From row 0, as many steps down as there are lines lead one row past the last: with 3 lines,
    // the third step goes from row 2 to a new row 3.
    for (size_t row = 0; row < before; ++row) Press(Qt::Key_Down);
    Type("Cable:5m");
    Press(Qt::Key_Tab);
    Type("Long one");
    Press(Qt::Key_Tab);
    Type("3");
    // Leaving the row stores the quantity, which no Tab has done yet.
    Press(Qt::Key_Up);
    ASSERT_EQ(form.lines.size(), before + 1);
    EXPECT_STREQ(form.lines.back().item, "Cable:5m");
    EXPECT_STREQ(form.lines.back().description, "Long one");
    EXPECT_EQ(form.lines.back().quantity, String2Qnty("3"));
    Press(Qt::Key_Delete, Qt::ControlModifier);
    EXPECT_EQ(form.lines.size(), before);
    // In a cell Return only goes on to the next one, so the focus leaves the table before Return
    // is to save.
    form.Focus(22);
    Press(Qt::Key_Return);
    EXPECT_EQ(form.saves, 1);
    EXPECT_FALSE(form.window);
}

TEST_F(Keyboard, TypesOverWhatStandsInTheOtherRow) {
    constexpr int16_t kQuantity = 3;
    form.lines[1].quantity = form.lines[2].quantity = String2Qnty("12");
    ScriptThread::Step([&] { Input::EnterCell(FormWinGetObjRefHandle(form.window, 20), 0, kQuantity); });
    Press(Qt::Key_Down);
    Press(Qt::Key_Delete, Qt::ControlModifier);  // the next line comes up to this cell, with the same text
    // Must replace the "12" of the line that came up, not add to it, although the editor's text
    // never changed.
    Type("7");
    Press(Qt::Key_Up);
    Type("5");
    Press(Qt::Key_Down);
    EXPECT_EQ(form.lines[0].quantity, String2Qnty("5"));
    EXPECT_EQ(form.lines[1].quantity, String2Qnty("7"));
}

TEST_F(Keyboard, SearchesInTheStripAndComesBack) {
    Press(Qt::Key_I, Qt::AltModifier);
    Type("lamp");
    Press(Qt::Key_Return);
    EXPECT_STREQ(form.window->bar->searched, "lamp");
    // Leaves the search and hands the keys back to the form, without closing it as Escape in the
    // form would.
    Press(Qt::Key_Escape);
    Press(Qt::Key_Tab);
    ASSERT_TRUE(form.window) << "neither key was meant for the form";
    EXPECT_EQ(form.saves, 0);
    EXPECT_TRUE(form.window->manager->current);
}

TEST_F(Keyboard, TypesOverWhatTabHasRefused) {
    Press(Qt::Key_D, Qt::AltModifier);
    Type("soon");
    Press(Qt::Key_Tab);
    // With the message gone, the refused "soon" has to be selected again, or the new date would be
    // added to it.
    Press(Qt::Key_Return);  // the message
    Type("3/4/2026");
    Press(Qt::Key_Tab);
    EXPECT_EQ(form.date, CreateDate(4, 3, 2026));
}

TEST_F(Keyboard, ReachesLinksAndCommandsInAMenu) {
    Press(Qt::Key_Shift);
    ScriptThread::Step([] {  // ends only when the menu has gone
        QKeyEvent key(QEvent::KeyPress, Qt::Key_F6, Qt::NoModifier);
        QApplication::sendEvent(QApplication::focusWidget(), &key);
    });
    // Runs while the step before is still inside the menu's own event loop, and ends that step by
    // closing the menu.
    ScriptThread::Step([] {
        auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
        ASSERT_TRUE(menu);
        QStringList offered;
        // The ampersands mark the access keys and are taken out, so that the names compare
        // plainly.
        for (const QAction* action : menu->actions()) offered.append(action->text().remove('&'));
        for (const char* text : {"Directions", "Save"}) EXPECT_TRUE(offered.contains(text)) << text;
        menu->close();
    });
}

TEST_F(Keyboard, AnswersMessagesByTheirLettersAndWithAltWhereWorkCouldBeLost) {
    int32_t answer = -1;
    // The call returns when the box is answered, so `answer` keeps its -1 until then.
    ScriptThread::Step([&] {
        answer =
            MessageContextContainer(__FILE__, __LINE__, __func__)
                .KXMSG_MessageO(nullptr, nullptr, kIconQuestion, kButtonsYesNoCancel, 0, "Title", "Text?");
    });
    ASSERT_TRUE(FrontMessageBox());
    Press(Qt::Key_Tab);
    // The letter alone is not enough in this box, which stays open. Only with Alt does it answer
    // No, which is 1.
    Press('N');
    ASSERT_TRUE(FrontMessageBox());
    Press(Qt::Key_N, Qt::AltModifier);
    EXPECT_FALSE(FrontMessageBox());
    EXPECT_EQ(answer, 1);
}

}  // namespace
