// Lists, menus and files of a real company, with mouse and keyboard.

#include <qpa/qwindowsysteminterface.h>

#include <QClipboard>
#include <QContextMenuEvent>
#include <QElapsedTimer>
#include <QFileDialog>
#include <QFileSystemModel>
#include <QInputMethodEvent>
#include <QLabel>
#include <QLayout>
#include <QLineEdit>
#include <QListView>
#include <QMenu>
#include <QMessageBox>
#include <QMimeData>
#include <QMouseEvent>
#include <QPointer>
#include <QPushButton>
#include <QRegularExpression>
#include <QThread>
#include <QTimer>
#include <filesystem>
#include <fstream>

#include "app/companycommands.h"
#include "app/lastcompanies.h"
#include "host/books/catalogmodel/customstyle.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/progress.h"
#include "host/books/commonkit/usercontact.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/serialnumbers.h"
#include "host/documents/templatedesigns/formstyle.h"
#include "host/ground/baseruntime/files.h"
#include "host/program/desktop/commandstrip.h"
#include "host/program/desktop/desktop.h"
#include "host/program/desktop/filedialog.h"
#include "host/program/desktop/formframe.h"
#include "host/program/desktop/mainwindow.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/listobject.h"
#include "host/screen/screenengine/messages.h"
#include "tests/support/keys.h"
#include "tests/support/putaway.h"
#include "tests/support/salestest.h"

namespace {

// Fixture for tests that type and click on a running desktop. Queue puts keys into the window
// system's queue, where they wait until events are handled, while Compose hands its text straight
// to the focus and so passes them. TypeAhead queues a string of keys in one step and then lets
// TakeQueued turn the event loop. What touches the desktop is mostly wrapped in
// ScriptThread::Step, and the expectations are checked once the step has returned.
struct Company : SalesTest {
    // The desktop is started once for a suite, not for each test, so a window left open would
    // still be there for the next one. RightClicked inherits this pair, and as a suite of its own
    // it starts and stops the desktop again.
    static void SetUpTestSuite() { ScriptThread::Step(&Desktop::Start); }
    static void TearDownTestSuite() { ScriptThread::Step(&Desktop::Stop); }

    // The cast is not checked at run time, so the view of the engine has to be a DesktopView.
    static DesktopView& View() { return static_cast<DesktopView&>(GetEngineView()); }

    // It waits at the window that has the keyboard until the program looks. Without one it reaches nobody.
    static void Queue(char key, Qt::KeyboardModifiers modifiers = {}, int pause = 5) {
        // A capital is preceded by Shift going down and up, as on a keyboard. The inner call has
        // key 0, which is no capital, so it goes no deeper. It also uses the default pause: 'S'
        // moves the time by 5 for Shift and then by its own pause.
        if (std::isupper(key)) Queue(0, Qt::ShiftModifier);
        // Qt's codes for letters are those of the capitals, so 'a' has to become 'A', which is
        // Qt::Key_A. Figures stay as they are, and 0 stands for Shift, which has no text.
        const int code = key == '\r'     ? Qt::Key_Return
                         : key == '\t'   ? Qt::Key_Tab
                         : key == '\x1b' ? Qt::Key_Escape
                         : key == '+'    ? Qt::Key_Insert
                         : key           ? std::toupper(key)
                                         : int(Qt::Key_Shift);
        // The pause goes by before the key is pressed, and press and release share one time. With
        // a pause of 0 a key therefore goes down in the same millisecond in which the last one
        // came up.
        const auto time = ulong(InputEvents::PassTime(pause));
        for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease}) {
            // The window is looked up again for the release, and delivery is asynchronous: nothing
            // has reacted to the key when Queue returns.
            if (QWindow* window = QGuiApplication::focusWindow())
                QWindowSystemInterface::handleKeyEvent<QWindowSystemInterface::AsynchronousDelivery>(
                    window, time, type, code, modifiers, key ? QString(key) : QString(), false, 1);
        }
    }
    // sendEvent delivers at once, so the letter arrives ahead of keys that were queued before it.
    // Some object must have the focus.
    static void Compose(const QString& letter) {
        QInputMethodEvent composed;
        composed.setCommitString(letter);
        QApplication::sendEvent(QGuiApplication::focusObject(), &composed);
    }
    static void TakeQueued() {
        // A key may open a window or a question that needs several rounds of events itself. The
        // number is fixed: this doesn't wait for a certain result, and a test that needs still
        // longer calls it again.
        constexpr int kEvents = 40;
        for (int n = 0; n < kEvents; ++n) InputEvents::Settle();
    }
    // Nobody pauses between the keys. "&" stands for Alt with the next one, "+" for Ctrl+Insert.
    static void TypeAhead(const std::string& keys) {
        // Queue addresses the window that has the focus at that moment, so whatever went before
        // has to be finished first.
        InputEvents::Settle();
        // One step for the whole string, so that the keys wait together and the program meets them
        // in a row.
        ScriptThread::Step([&] {
            for (size_t n = 0; n < keys.size(); ++n)
                keys[n] == '&'   ? Queue(keys[++n], Qt::AltModifier)
                : keys[n] == '+' ? Queue('+', Qt::ControlModifier)
                                 : Queue(keys[n]);
        });
        TakeQueued();
    }

    TevraTableTag* OpenAccounts() {
        user.Open("Chart of Accounts");
        // Shift types nothing. Pressing it gives the new window a turn before its table is
        // fetched.
        Press(Qt::Key_Shift);
        // Object 1 of this window is the table of the accounts.
        return FormWinGetObjRefHandle(FrontFormWindow(), 1);
    }
    static std::string Chosen(TevraTableTag* table) {
        // Field 1 holds the name. It is trimmed so that it can be compared with the name in the
        // account's own form.
        Util::TString name = TableGetFieldText(table, table->currentRow, 1);
        name.Trim();
        return name.c_str();
    }
};

TEST_F(Company, AListGoesToWhatIsTyped) {
    TevraTableTag* accounts = OpenAccounts();
    Type("und");
    EXPECT_EQ(Chosen(accounts), "Undeposited Funds");
    Press(Qt::Key_Home);
    EXPECT_EQ(accounts->currentRow, 0);
    Press(Qt::Key_End);
    // Rows count from 0, so the last of 80 would be row 79.
    EXPECT_EQ(accounts->currentRow, TableGetTotRows(accounts) - 1);
    ScriptThread::Step([=] { Input::ClickHeader(accounts, 1); });
    // A column of -1 means that no column is sorted by, even after the click on the header.
    EXPECT_EQ(GetSortMark(accounts).column, -1) << "the accounts keep their order";
}

// The disk is slow, and nothing seems to happen: he presses again, or goes on in the invoice behind.
TEST_F(Company, WhoPressesAgainWhatHasClosedAWindowMeansThatOne) {
    struct Case {
        std::string keys, memo;  // empty: recorded
    };
    SetOneTimeMessageAsked(kTipAboutEstimates);
    // In the first case both Alt+A belong to the receipt, and the invoice keeps "Half". In the
    // second the letters after them are for the invoice, whose memo becomes "New". In the third he
    // has already typed in the invoice when he presses Alt+A again, so that one is for the invoice
    // and records it too.
    for (const auto& [keys, memo] : {Case{"&a&a", "Half"}, Case{"&a&aNew\t", "New"}, Case{"&aNew\t&a", ""}}) {
        SCOPED_TRACE(keys);
        user.Open("invoice");
        user.Type("Customer:Job", "Cooper Interiors");
        user.Cell(1, "Item", "Bulb");
        user.Type("Memo", "Half");
        // Back into the memo, so that "New" replaces "Half" once the invoice is in front again.
        Press(Qt::Key_Backtab);
        const FormWinTag* invoice = FrontFormWindow();
        user.Open("Enter Sales Receipts");
        user.Type("Customer:Job", "Cooper Interiors");
        user.Cell(1, "Item", "Bulb");
        TypeAhead(keys);
        EXPECT_EQ(user.Message(), "");
        // The invoice has to be in front exactly where a memo is expected. This is an ASSERT
        // because the memo is read from the front window next.
        ASSERT_EQ(FrontFormWindow() == invoice, !memo.empty());
        if (!memo.empty()) {
            EXPECT_EQ(user.Field("Memo"), memo);
        }
        PutAllAway();
    }
}

// He holds it until it does something.
TEST_F(Company, AKeyThatHasClosedAWindowIsNotForTheOneBehindWhileItIsHeld) {
    user.Open("invoice");
    user.Type("Customer:Job", "Cooper Interiors");
    user.Cell(1, "Item", "Bulb");
    user.Open("Enter Sales Receipts");
    user.Type("Customer:Job", "Cooper Interiors");
    user.Cell(1, "Item", "Bulb");
    TypeAhead("&a");
    // The number shows that the receipt has gone and the invoice is the front window.
    EXPECT_EQ(user.Field("Invoice #"), "1105");
    // Without a pause the same key goes down in the millisecond in which it came up, which is how
    // a key that is held repeats itself.
    ScriptThread::Step([] { Queue('a', Qt::AltModifier, 0); });
    TakeQueued();
    // The customer is still there, so the repeated key has not recorded the invoice.
    EXPECT_EQ(user.Field("Customer:Job"), "Cooper Interiors");
    // This time 5 milliseconds lie between, which makes it a new press, and the invoice is
    // recorded and closed.
    TypeAhead("&a");
    EXPECT_FALSE(FrontFormWindow());
}

// With both hands: a key goes down in the millisecond in which the one that has answered comes up.
TEST_F(Company, TheFirstFigureBehindAnAnswerIsNoKeyThatIsHeld) {
    user.Open("Write Checks");
    TypeAhead("Timber Co\t");
    ASSERT_THAT(user.Message(), testing::HasSubstr("no name called \"Timber Co\""));
    // Long enough for the question to have been read. An Enter that came at once would count as
    // typed on, and would answer nothing.
    InputEvents::PassTime(2000);
    ScriptThread::Step([] {
        Queue('\r');
        // The figure has the same time as the release of Enter. If the time alone told a held key,
        // the 1 would be lost and the amount would be 50.00; the key has to be the same one as
        // well.
        Queue('1', {}, 0);
        for (const char key : {'5', '0', '\t'}) Queue(key);
    });
    TakeQueued();
    EXPECT_EQ(user.Message(), "");
    EXPECT_EQ(user.Field("Amount"), "150.00");
    PutAllAway();
}

// The new class is slow to be stored.
TEST_F(Company, WhoAnswersAQuestionTwiceDoesNotRecordTheInvoiceBehind) {
    user.Open("invoice");
    user.Type("Customer:Job", "Cooper Interiors");
    user.Cell(1, "Item", "Bulb");
    user.Type("Class", "Spring");
    ASSERT_THAT(user.Message(), testing::HasSubstr("no class called"));
    // After this pause the first Enter is an answer. The second one comes 5 milliseconds later,
    // while the class is being stored.
    InputEvents::PassTime(2000);
    TypeAhead("\r\r");
    EXPECT_EQ(user.Message(), "");
    // An invoice that had been recorded would have left an empty form or none, so the customer
    // shows that the second Enter did nothing.
    EXPECT_EQ(user.Field("Customer:Job"), "Cooper Interiors");
    EXPECT_EQ(user.Field("Class"), "Spring");
    PutAllAway();
}

// The machine was busy with the save, and then hands over all at once: the click on the button, the mouse
// that has gone on, the keys, with a letter that was composed.
TEST_F(Company, WhatIsTypedDuringASaveGoesToTheNextOne) {
    user.Open("Transfer Funds");
    user.Type("Transfer Funds From", "Checking");
    user.Type("Transfer Funds To", "Savings");
    user.Type("Transfer Amount", "25");
    FormCanvas* canvas = &View().FrameOf(FrontFormWindow())->Canvas();
    // The spot of a button is measured from below the command strip, while the canvas includes the
    // strip. Without its height the click would land too high.
    const QPoint save = SpotOf(FormWinGetObjHandle(FrontFormWindow(), kObjSaveNew)).rect.center() +
                        QPoint(0, CommandStrip::Height(*FrontFormWindow()));
    // The order matters: S waits in the queue when the composed "a" is delivered directly, and v
    // and Tab come after it. If the "a" were taken on arrival, it would stand before the S, and no
    // account would begin like that.
    const auto type = [=] {
        InputEvents::Click(canvas, save);
        // With a count of 0 the mouse moves there without clicking. It must not take the click on
        // the button with it.
        InputEvents::Click(canvas, {5, 5}, 0);
        Queue('S');
        Compose("a");
        for (const char key : {'v', '\t'}) Queue(key);
    };
    // Posted, so that the click and all that follows it come out of the event loop in one go,
    // before the program gets to the next event.
    ScriptThread::Step([&] { QMetaObject::invokeMethod(qApp, type, Qt::QueuedConnection); });
    constexpr int kEvents = 12;
    for (int n = 0; n <= kEvents; ++n) InputEvents::Settle();
    // "Sav" has been completed to Savings in the first field of the next transfer. That the amount
    // is empty shows that it is the next one.
    EXPECT_EQ(user.Field("Transfer Funds From"), "Savings");
    EXPECT_EQ(user.Field("Transfer Amount"), "");
}

// Who sees nothing happen presses again.
TEST_F(Company, ThePointerSaysThatASaveTakesItsTime) {
    // It is notified in the middle of the save, when the test itself can't look, and keeps the
    // shape that the pointer has at that moment.
    struct Pointer : CNotify<CNotifyDataTransChanged> {
        void Notify(const CNotifyDataTransChanged*) override { duringSave = Shape(); }
        static Qt::CursorShape Shape() {
            // Without an override cursor Qt returns null, which counts here as the plain arrow.
            const QCursor* shown = QApplication::overrideCursor();
            return shown ? shown->shape() : Qt::ArrowCursor;
        }
        // It begins as the arrow, so the test also fails if no notification comes during the save.
        Qt::CursorShape duringSave = Qt::ArrowCursor;
    } pointer;
    user.Open("Transfer Funds");
    user.Type("Transfer Funds From", "Checking");
    user.Type("Transfer Funds To", "Savings");
    user.Type("Transfer Amount", "25");
    user.Click("Save & New");
    EXPECT_EQ(pointer.duringSave, Qt::WaitCursor);
    EXPECT_EQ(Pointer::Shape(), Qt::ArrowCursor);
}

// The program was busy; when it looks, the mouse is long elsewhere. The first click brings all of the lowest
// row into sight, and another one under the pointer.
TEST_F(Company, ADoubleClickOpensTheRowOnWhichItWasMade) {
    TevraTableTag* accounts = OpenAccounts();
    FormCanvas& canvas = View().FrameOf(FrontFormWindow())->Canvas();
    // The layout tells where the rows are on the form, so that the clicks can be aimed at row
    // numbers.
    const TableLayout rows(*accounts, SpotOf(accounts->object).rect);
    const int lowest = rows.ShownRows() - 1;
    // The test needs a row that is cut off at the bottom. With 14 whole rows and 15 shown, the
    // lowest is row 14, and 14 is greater than 13.
    ASSERT_GT(lowest, rows.WholeRows() - 1);
    // Row 7 stands for one that is wholly in sight, the lowest for one that moves at the first
    // click.
    for (const int row : {7, lowest}) {
        // Three pixels below its upper edge, because the lower part of the lowest row may not be
        // in sight. Both points are worked out before the click, while the rows still stand where
        // the user sees them.
        const auto click = [&, at = rows.Row(row).topLeft() + QPoint(50, 3), next = rows.Row(2).center()] {
            InputEvents::Click(&canvas, at, 2);
            // The mouse is over row 2 before the double click has been dealt with. A program that
            // asked where the pointer is now would open that row.
            InputEvents::Click(&canvas, next, 0);
        };
        ScriptThread::Step([&] { QMetaObject::invokeMethod(qApp, click, Qt::QueuedConnection); });
        constexpr int kEvents = 6;
        for (int n = 0; n <= kEvents; ++n) InputEvents::Settle();
        const std::string opened = user.Field("Name");
        user.Click("Cancel");
        // The row that was clicked has to be the chosen one, although the table has moved under
        // the pointer in between.
        EXPECT_EQ(accounts->currentRow, row);
        EXPECT_EQ(opened, Chosen(accounts));
    }
}

// Whoever double-clicks an amount types another one. Some hands click once more, and none is quite still.
TEST_F(Company, ADoubleClickSelectsAllOfAnAmountAndAWordOfAText) {
    user.Open("Write Checks");
    user.Cell(1, "Account", "Rent");
    FormCanvas& canvas = View().FrameOf(FrontFormWindow())->Canvas();
    // Where something has just been entered; below zero `across` counts from the right.
    const auto typeOver = [&](int across, int clicks, const char* typed) {
        // The field has just been left. Going back brings its editor up again, which is where the
        // width and the place on the form come from.
        Press(Qt::Key_Backtab, Qt::ShiftModifier);
        const QWidget* editor = canvas.Editor().Widget();
        // An editor 100 wide and -32 give 68, which is 32 from the right edge.
        const QPoint at(across < 0 ? editor->width() + across : across, editor->height() / 2);
        const QPoint onForm = editor->mapTo(&canvas, at);
        // The field is left again before the click, so that the double click has to open the
        // editor as well as select. The point was mapped to the canvas beforehand, since it has to
        // hold without the editor.
        Press(Qt::Key_Tab);
        InputEvents::Click(&canvas, onForm, clicks);
        // The hand that isn't still: one pixel to the left with the button still down. Taken for a
        // drag, it would replace the selection of the whole amount by a shorter one.
        if (across < 0 && clicks == 2) {
            ScriptThread::Step([&] {
                // The click has opened an editor again, so the point is translated for the one
                // that is there now.
                const QPointF next = canvas.Editor().Widget()->mapFrom(&canvas, onForm - QPoint(1, 0));
                QMouseEvent move(QEvent::MouseMove, next, canvas.mapToGlobal(onForm), Qt::NoButton,
                                 Qt::LeftButton, {});
                QApplication::sendEvent(canvas.Editor().Widget(), &move);
            });
        }
        // It replaces what is selected. If part of 1,250.75 were left unselected, it would remain
        // beside the 980.
        Type(typed);
        Press(Qt::Key_Tab);
    };
    // Distances in pixels: one falls into "Old" at the left of the memo, the other before the
    // point of an amount, which stands at the right.
    constexpr int kInFirstWord = 12, kBeforePoint = -32;
    for (const int clicks : {2, 3}) {
        SCOPED_TRACE(clicks);
        user.Type("Amount", "1,250.75");
        typeOver(kBeforePoint, clicks, "980");
        EXPECT_EQ(user.Field("Amount"), "980.00");
        // A cell of the table has to behave like a field of the head.
        user.Cell(1, "Amount (USD)", "1,250.75");
        typeOver(kBeforePoint, clicks, "980");
        EXPECT_EQ(user.CellText(1, "Amount (USD)"), "980.00");
    }
    user.Type("Memo", "Old lamps");
    typeOver(kInFirstWord, 2, "New");
    // In a text the word under the pointer is replaced, and "lamps" stays.
    EXPECT_EQ(user.Field("Memo"), "New lamps");
    PutAllAway();
}

// All of it was typed before the program looked: Enter opens a window of its own, and the rest is meant for
// it.
TEST_F(Company, WhatIsTypedBeforeAWindowComesUpGoesThere) {
    OpenAccounts();
    TypeAhead("\rXy\t");
    EXPECT_EQ(user.Field("Name"), "Xy");
    user.Click("Cancel");
}

// He types on at a question about the name: that neither answers it nor goes to the fields behind, also when
// he goes on to the save.
TEST_F(Company, WhatIsTypedWhileAQuestionComesUpGoesNowhere) {
    user.Open("Write Checks");
    // Tab raises the question. After it come an amount, the letters c and q of its buttons, Enter,
    // and Alt+S for the save, and none of them may have an effect.
    TypeAhead("Timber Co\t12.50\tcq\r&s");
    ASSERT_THAT(user.Message(), testing::HasSubstr("no name called \"Timber Co\""));
    Press(Qt::Key_C, Qt::AltModifier);
    EXPECT_NE(user.Message(), "") << "that is a menu";
    // With Alt the letter is meant for a button, so Q answers where a plain q has not.
    Press(Qt::Key_Q, Qt::AltModifier);
    EXPECT_EQ(user.Message(), "");
    // Further rounds, in which keys that had merely been put off would still turn up, above all
    // the save.
    TakeQueued();
    EXPECT_EQ(user.Message(), "");
    EXPECT_EQ(user.Field("Pay to the order of"), "Timber Co");
    EXPECT_EQ(user.Field("Amount"), "");
    PutAllAway();
}

// Composed letters come past the keys that wait. One that has come too early would be held again and again.
TEST_F(Company, WhatIsComposedWhileAQuestionComesUpGoesNowhere) {
    user.Open("Write Checks");
    Type("Timber Co");
    // The letter is delivered while Tab still waits. Taken at once, it would become part of the
    // name that Tab then asks about.
    const auto type = [] {
        Queue('\t');
        Compose("\u00e9");
    };
    ScriptThread::Step([&] { QMetaObject::invokeMethod(qApp, type, Qt::QueuedConnection); });
    TakeQueued();
    ASSERT_THAT(user.Message(), testing::HasSubstr("no name called \"Timber Co\""));
    user.Answer("Cancel");
    // If the letter were kept instead of dropped, it would arrive now, in a field of the check.
    TakeQueued();
    EXPECT_EQ(user.Field("Pay to the order of"), "Timber Co");
    EXPECT_EQ(user.Field("Amount"), "");
    PutAllAway();
}

// An input method that shows what it composes hands it over at Tab, and then Tab itself past all that waits.
TEST_F(Company, WhatIsComposedUntilTabIsThereWhenItsFieldIsLeft) {
    user.Open("Write Checks");
    const auto type = [] {
        Compose("Timber Co");
        QKeyEvent tab(QEvent::KeyPress, Qt::Key_Tab, {}, "\t");
        // An event that is made by hand has no time of its own. It gets one a second later, as if
        // he had composed for a while.
        tab.setTimestamp(quint64(InputEvents::PassTime(1000)));
        // Sent and not queued, so Tab is there as directly as the name before it, and must find
        // the name complete in the field.
        QApplication::sendEvent(QGuiApplication::focusObject(), &tab);
    };
    ScriptThread::Step([&] { QMetaObject::invokeMethod(qApp, type, Qt::QueuedConnection); });
    TakeQueued();
    // The question quotes the whole name, so Tab has not overtaken any of it.
    EXPECT_THAT(user.Message(), testing::HasSubstr("no name called \"Timber Co\""));
    PutAllAway();
}

// Its letters are those of the buttons, which a person may press.
TEST_F(Company, AScannerAnswersNoMessageAndIsHeardAfterwards) {
    constexpr char kCode[] = "CS-4001";
    CItem lamp(GetItemListPtr()->FindByName("Desk Lamp"));
    lamp.SetBarcode(kCode);
    ASSERT_TRUE(lamp.Save());
    user.Open("invoice");
    user.Type("Customer:Job", "Cooper Interiors");
    // No item has this code, which raises the message. The codes that follow are scanned while it
    // is up.
    user.Scan("CS-4002");
    // The message is expected again in the second round, after a code that contains a C has gone
    // past it.
    for (int n = 0; n < 2; ++n) {
        user.ExpectMessage("no item called \"CS-4002\"");
        View().GetHands().Scan(FrontFormWindow(), kCode);
    }
    // A single letter might be the beginning of a code, so it doesn't answer at once.
    Press('c');
    ScriptThread::Step([] {  // time goes by, which shows that it was no scanner
        QElapsedTimer waited;
        // An answer below zero means that there is none yet. The wait ends after five seconds at
        // the latest, so a failure can't hang the test.
        for (waited.start(); FrontMessageBox()->answer < 0 && waited.elapsed() < 5000;) View().Wait(10);
    });
    EXPECT_EQ(user.Message(), "");
    user.ExpectCell(1, "Item", "Desk Lamp");
    // Both codes that were scanned at the message have been kept, and the second has raised the
    // quantity of the first one's line.
    user.ExpectCell(1, "Quantity", "2");

    // Nor does another customer pay for what was scanned when he was left.
    user.Open("invoice");
    user.Cell(1, "Item", "Desk Lamp");
    user.Close();
    ASSERT_THAT(user.Message(), testing::HasSubstr("record it now"));
    // Scanned while it is asked whether to record the invoice; the answer then gives that invoice
    // up.
    View().GetHands().Scan(FrontFormWindow(), kCode);
    user.Answer("No");
    TakeQueued();
    user.Open("invoice");
    // An invoice without changes closes without a question. If the code had been carried over,
    // there would be a line, and the question would come.
    user.Close();
    EXPECT_EQ(user.Message(), "");
}

// A letter and Enter answer whether to record it. Whoever was too quick for the question, or presses the
// letter over and over, has answered nothing yet; but neither is a check that lies behind made out to
// somebody else.
TEST_F(Company, TheAnswerToAQuestionIsNotTypedIntoTheCheckBehind) {
    // The pause lies between the Escape that raises the question and the keys.
    struct Case {
        int pause;
        std::string keys;
        bool isAnswered;
    };
    // After two seconds n and Enter answer. Without a pause the same keys are typed on from
    // before. Three n in a row are no answer either, even after a pause.
    for (const auto& [pause, keys, isAnswered] :
         {Case{2000, "n\r", true}, Case{0, "n\r", false}, Case{2000, "nnn", false}}) {
        SCOPED_TRACE(keys + std::to_string(pause));
        user.Open("Write Checks");
        user.Cell(1, "Account", "Rent");
        user.Cell(1, "Amount (USD)", "450");
        user.Type("Pay to the order of", "Cooper Interiors");
        // The cursor goes back to the payee, so that a stray letter would be seen in the name.
        Press(Qt::Key_Backtab);
        user.Open("invoice");
        user.Type("Customer:Job", "Kern Lighting");
        user.Cell(1, "Item", "Bulb");
        user.Type("Memo", "");
        // Escape closes the changed invoice, which is what raises the question.
        TypeAhead("\x1b");
        InputEvents::PassTime(pause);
        TypeAhead(keys);
        EXPECT_EQ(user.Message().empty(), isAnswered);
        // Where the keys have not answered, the question is still up and has to be answered before
        // the check can be looked at.
        if (!isAnswered) user.Answer("No");
        // Several turns, so that a letter that was held back has time to reach the check.
        for (int n = 0; n < 3; ++n) TakeQueued();
        EXPECT_EQ(user.Message(), "");
        EXPECT_EQ(user.Field("Pay to the order of"), "Cooper Interiors");
        PutAllAway();
    }
}

// Over a slow line the letters come at once.
TEST_F(Company, WhatIsTypedRightAfterAnAnswerKeepsItsOrder) {
    user.Open("invoice");
    TypeAhead("Oak Cafe\t");
    ASSERT_THAT(user.Message(), testing::HasSubstr("no name called \"Oak Cafe\""));
    InputEvents::PassTime(2000);
    ScriptThread::Step([] {
        // c is the answer, and the letters of the next name follow 5 milliseconds apart, while the
        // message is still there.
        for (const char key : {'c', 'k', 'e', 'r', 'n', '\t'}) Queue(key);
        QElapsedTimer waited;
        // The answer comes within the same step in which the keys were queued, so the later
        // letters are already waiting when the message goes.
        for (waited.start(); FrontMessageBox()->answer < 0 && waited.elapsed() < 5000;) View().Wait(10);
    });
    TakeQueued();
    EXPECT_EQ(user.Message(), "");
    // "kern" finds this customer. With a letter lost or out of place it would not.
    EXPECT_EQ(user.Field("Customer:Job"), "Kern Lighting");
    PutAllAway();
}

// Who has read how many there are may type that at once.
TEST_F(Company, WhatIsTypedAtAStockWarningIsNoPrice) {
    user.Open("invoice");
    user.Type("Customer:Job", "Kern Lighting");
    user.Cell(1, "Item", "Pendant Lamp");
    // From the description Tab leads to the quantity, so the 12 is typed there and the second Tab
    // raises the warning.
    user.ClickCell(1, "Description");
    TypeAhead("\t12\t");
    ASSERT_THAT(user.Message(), testing::HasSubstr("enough Pendant Lamp in stock"));
    InputEvents::PassTime(2000);
    // This is typed at the warning and is dropped. If it were kept for the field after the
    // quantity, the rate would become 11.00.
    TypeAhead("11\t");
    user.Answer("OK");
    TakeQueued();
    EXPECT_EQ(user.CellText(1, "Rate"), "340.00");
    // The cursor has stayed in the quantity. 10 at 340.00 make the 3,400.00 that is expected
    // below.
    TypeAhead("10\t");
    EXPECT_EQ(user.CellText(1, "Quantity"), "10");
    EXPECT_EQ(user.CellText(1, "Amount"), "3,400.00");
    PutAllAway();
}

TEST_F(Company, ALetterThatIsComposedWhileAPasswordIsAskedForIsNoPartOfIt) {
    user.Open("Write Checks");
    TypeAhead("Ca");
    ScriptThread::Step([] {
        // Posted, because the question blocks until it is answered. The step can return, and the
        // question comes up when the loop gets to it.
        MessageLoop::Post([] {
            Util::TString typed;
            GetUserContact().askPassword("Who are you?", typed);
        });
    });
    // He is still typing the payee of the check while the question comes up.
    TypeAhead("f");
    ScriptThread::Step([] { Compose("\u00e9"); });
    ASSERT_EQ(user.Message(), "Who are you?");
    // Neither the f nor the composed letter may be in the password, where he could not see them.
    EXPECT_STREQ(FrontMessageBox()->typed.c_str(), "");
    user.Answer("Cancel");
    PutAllAway();
}

// The list comes up at the first Tab. He hasn't seen it yet when he types the amount, nor at the next Tab or
// Enter, which would take the first of them.
TEST_F(Company, WhoTypesOnAfterANameOfSeveralStillChoosesHim) {
    // Two names with the same beginning, so that "birch" alone doesn't decide between them.
    for (const std::string name : {"Birch, Ann", "Birch, Bob"}) {
        user.Open("Names");
        user.Click("New");
        user.Type("Name", name);
        user.Click("Save");
        user.Close();
    }
    // Once an amount and Tab follow the name, once Tab and Enter. Either could take the first of
    // the list.
    for (const std::string typed : {"birch\t12.50\t", "birch\t\r"}) {
        user.Open("Write Checks");
        TypeAhead(typed);
        EXPECT_EQ(user.Message(), "");
        // Down leads from Ann to Bob. This works if the list is still open and nothing has been
        // chosen from it.
        Press(Qt::Key_Down);
        Press(Qt::Key_Return);
        EXPECT_EQ(user.Field("Pay to the order of"), "Birch, Bob");
        // The 12.50 was typed before he saw the list and is dropped, not kept for the amount.
        EXPECT_EQ(user.Field("Amount"), "");
        PutAllAway();
    }
}

// It shows the orders of the customer, and Enter would take one.
TEST_F(Company, WhatIsTypedWhileAWindowComesUpThatNobodyHasCalledGoesNowhere) {
    user.Open("Create Sales Orders");
    user.Type("Customer:Job", "Oak Cafe");
    // The customer is new here and is added at the question.
    user.Answer("Quick Add");
    user.Cell(1, "Item", "Bulb");
    // The five that are ordered leave something to be shown when an invoice is made out to this
    // customer.
    user.Cell(1, "Ordered", "5");
    user.Click("Save & Close");
    user.Open("invoice");
    const FormWinTag* invoice = FrontFormWindow();
    // After the name come Alt+D with a date, Ctrl+Insert with an item, Enter and Escape. Enter
    // could take an order, Escape could close the window, and the rest could change the invoice
    // behind.
    TypeAhead("Oak Cafe\t&d7/2\t+Desk Lamp\t\r\x1b");
    // The window with the orders is still in front, so the queued Escape has not closed it.
    EXPECT_NE(FrontFormWindow(), invoice);
    Press(Qt::Key_Escape);
    EXPECT_EQ(FrontFormWindow(), invoice);
    // No line has come from an order or from the typed item, and the date below hasn't been
    // changed either.
    EXPECT_EQ(TableGetTotRows(Input::LinesOf(FrontFormWindow())), 0);
    EXPECT_THAT(user.Field("Date"), testing::Not(testing::StartsWith("07/02/")));
    PutAllAway();
}

// The cursor is led to the empty cell, and the next name would fill it.
TEST_F(Company, WhatIsTypedAfterASaveThatIsRefusedGoesNowhere) {
    user.Open("Custom Fields");
    user.Click("New");
    user.Type("Name", "Colour");
    // With this tick a line without a colour can't be saved, which is what the test needs.
    user.Click("Must be filled in on every line or sale");
    user.Click("Save");
    user.Close();
    user.Open("invoice");
    user.Cell(1, "Item", "Bulb");
    user.Type("Customer:Job", "Cooper Interiors");
    // The first Alt+S is refused. If "Blue" then went into the empty cell, the second Alt+S would
    // save the invoice with it.
    TypeAhead("&sBlue\t&s");
    ASSERT_THAT(user.Message(), testing::HasSubstr("wants Colour on every line"));
    user.Answer("OK");
    TakeQueued();
    EXPECT_EQ(user.Message(), "");
    EXPECT_EQ(user.CellText(1, "Colour"), "");
    PutAllAway();
}

// Somebody else has saved something, and the next Enter was meant for the window.
TEST_F(Company, NewsIsNotClosedByTheEnterOfWhoTypes) {
    user.Open("Write Checks");
    TypeAhead("\t12\t");
    // The message is posted, so it comes from the event loop as news does, not as the result of a
    // key.
    ScriptThread::Step([] { MessageLoop::Post([] { KXWarnMsgO(0, KX_HERE, "Ann has changed Bob."); }); });
    // The Enter follows right after the amount and must not count as an answer.
    TypeAhead("\r");
    EXPECT_EQ(user.Message(), "Ann has changed Bob.");
    user.Answer("OK");
    EXPECT_EQ(user.Message(), "") << "nor is anything saved by it";
    PutAllAway();
}

// Somebody else does it. What can't be stored would hold the keyboard there, and every save back.
TEST_F(Company, AFieldThatItsTemplateHidesWhileItIsTypedIsLeft) {
    constexpr int16_t kShipDate = 634;
    user.Open("invoice");
    FormWinTag* invoice = FrontFormWindow();
    ScriptThread::Step([=] { FormWinSelectObj(invoice, kShipDate, 2); });
    // There is no month 13, so the field can't be stored when it is left.
    Type("13/45");
    // Hiding the field reaches the editor through events, so these are settled first. Then it is
    // asked whether the focus is in a line for typing.
    const auto isTypedInto = [] {
        InputEvents::Settle();
        return ScriptThread::StepFor(
            [] { return bool(qobject_cast<QLineEdit*>(QApplication::focusWidget())); });
    };
    ASSERT_TRUE(isTypedInto());
    ScriptThread::Step([] {
        CCustomStyle style;
        ELStyleGetDefaultForView(&style, TVIEW_INVOICE, 0);
        InvoiceStyle design(&style);
        // The design takes the field off the screen. It is written between taking the lock and
        // releasing it.
        design.GetFieldManager()->GetFieldByID(STYLE_SHIPDATE)->SetScreenOn(false);
        design.m_LockStyle(nullptr);
        design.m_Write(style.GetName());
        design.m_ReleaseStyleLock();
    });
    // The open invoice has followed the changed design at once.
    ASSERT_FALSE(FormWinObjIsVisible(invoice, kShipDate));
    EXPECT_FALSE(isTypedInto());
    // What was typed is still checked although its field can't be seen, so the message comes once.
    Press(Qt::Key_Tab);
    EXPECT_THAT(user.Message(), testing::HasSubstr("is not a date"));
    user.Answer("OK");
    // The second Tab is not held by the bad date, and the keyboard has a field again.
    Press(Qt::Key_Tab);
    EXPECT_EQ(user.Message(), "");
    EXPECT_TRUE(isTypedInto()) << "in the first field";
    PutAllAway();
}

TEST_F(Company, TwoFiguresOfASheetAreNeverPastedAsOne) {
    user.Open("transfer");
    user.Type("Transfer Amount", "5");
    Press(Qt::Key_Backtab, Qt::ShiftModifier);
    // Paste and Tab go to the field that has the cursor, so the caller has to put it there first.
    const auto paste = [](const char16_t* copied) {
        QGuiApplication::clipboard()->setText(QString::fromUtf16(copied));
        Press(Qt::Key_V, Qt::ControlModifier);
        Press(Qt::Key_Tab);
    };
    // Two cells of a row are parted by a tab, two of a column by a line end. If the separators
    // were just dropped, 10 and 200 would become 10200.
    for (const char16_t* copied : {u"10\t200", u"10\n200\n"}) {
        paste(copied);
        EXPECT_THAT(user.Message(), testing::HasSubstr("is not an amount"));
        user.Answer("OK");
    }
    // One cell also ends with a line end, which has to be allowed. The space that doesn't break
    // separates the thousands.
    paste(u"1\u00a0250.50\n");  // over what was refused
    EXPECT_EQ(user.Field("Transfer Amount"), "1,250.50");
    PutAllAway();
}

TEST_F(Company, SerialNumbersAreSeveralAlsoFromTheColumnOfASheet) {
    user.Open("bill");
    user.Type("Vendor", "Bright Wholesale");
    user.Click("Items");
    user.Cell(1, "Item", "Pendant Lamp");
    // Two pieces need two serial numbers. A pasted column that became one number would not be
    // enough.
    user.Cell(1, "Qty", "2");
    // Something is entered first, and then the cursor goes back, so that the paste has a value to
    // replace.
    user.Cell(1, "Serial Number", "L0");
    Press(Qt::Key_Backtab, Qt::ShiftModifier);
    // The rows of the column end with both a carriage return and a line feed; neither may become
    // part of a number.
    QGuiApplication::clipboard()->setText("L1\r\nL2\r\n");
    Press(Qt::Key_V, Qt::ControlModifier);
    Press(Qt::Key_Tab);
    user.Click("Save & Close");
    EXPECT_EQ(user.Message(), "");
    const int32_t lamp = GetItemListPtr()->FindByName("Pendant Lamp");
    EXPECT_TRUE(IsNumberThere(lamp, "L1", 0) && IsNumberThere(lamp, "L2", 0));
}

// Nothing was copied since he has logged in, or its program has gone.
TEST_F(Company, WhoPastesNothingIntoSeveralLinesGoesOn) {
    user.Open("invoice");
    user.Type("Bill to", "Bay");
    Press(Qt::Key_Backtab, Qt::ShiftModifier);
    // The clipboard holds data without any format, so there is no text to ask for. It takes
    // ownership of the object.
    ScriptThread::Step([] { QGuiApplication::clipboard()->setMimeData(new QMimeData); });
    Press(Qt::Key_V, Qt::ControlModifier);
    Press(Qt::Key_Tab);
    // A paste of nothing leaves what was there, and the field can be left.
    EXPECT_EQ(user.Field("Bill to"), "Bay");
    PutAllAway();
}

// The key that began the run is still being dealt with. Another Enter was meant for the window.
TEST_F(Company, CancelEndsARunThatGoesOn) {
    constexpr int kSteps = 2000, kAfterEnter = 50;
    constexpr int16_t kCancellable = 9;
    for (const bool isClicked : {true, false}) {
        // Steps done so far, and the step at which Enter was tapped; 0 means that it has not been
        // tapped yet.
        int done = 0, entered = 0;
        const auto run = [&] {
            // The key that is still being dealt with when the run begins.
            InputEvents::Tap(Qt::Key_Shift);
            DoWorking(nullptr, kSteps, 0, "Working", kCancellable);
            // Percent returns false once the run has been cancelled, which ends the loop before
            // the last step.
            for (; done < kSteps && Percent(1); ++done) {
                QThread::msleep(1);
                QWidget* progress = QApplication::activeModalWidget();
                // The window with the progress isn't there from the first step, and until it is
                // there is nothing to press.
                if (!progress) continue;
                if (!entered) {
                    InputEvents::Tap(Qt::Key_Return);
                    entered = done;
                } else if (done == entered + kAfterEnter) {
                    QWidget* cancel = progress->findChild<QPushButton*>();
                    isClicked ? InputEvents::Click(cancel, cancel->rect().center())
                              : InputEvents::Tap(Qt::Key_Escape);
                }
            }
            EndWorking();
        };
        // The run refers to variables of this round, so the round must not end before the loop
        // below has let it finish.
        ScriptThread::Step([&] { QMetaObject::invokeMethod(qApp, run, Qt::QueuedConnection); });
        constexpr int kEvents = 6;
        for (int n = 0; n <= kEvents; ++n) InputEvents::Settle();
        // With Enter at step 300 the cancel comes at 350: fewer steps mean that Enter has
        // cancelled, 2000 that nothing has.
        EXPECT_GE(done, entered + kAfterEnter);
        EXPECT_LT(done, kSteps);
    }
}

TEST_F(Company, TheKeyboardComesBackWhenAWindowClosesWithItsQuestion) {
    OpenAccounts();
    Press(Qt::Key_Return);
    user.Type("Name", "Other");
    Press(Qt::Key_Escape);
    ASSERT_NE(user.Message(), "");
    // Right moves to the next button, which Enter then presses. The question and the window behind
    // it close together.
    Press(Qt::Key_Right);
    Press(Qt::Key_Return);
    ScriptThread::Step([] {
        QElapsedTimer waited;
        // For a while no window may be active, so this waits, up to five seconds, until one is.
        for (waited.start(); !QApplication::activeWindow() && waited.elapsed() < 5000;) View().Wait(10);
        EXPECT_EQ(QApplication::activeWindow(), &View().Main());
    });
}

// The desktop is busy, and hasn't noticed yet that the question is gone.
TEST_F(Company, WhatIsTypedRightAfterAnAnswerGoesToTheWindowThatItCalls) {
    SetOneTimeMessageAsked(kTipAboutEstimates);
    user.Open("invoice", "1104");
    user.Click("Void Invoice");
    Press(Qt::Key_A, Qt::AltModifier);
    ASSERT_THAT(user.Message(), testing::HasSubstr("record the changes"));
    Press(Qt::Key_Return);
    ScriptThread::Step([] {
        // One round of events, and then the keys follow in the same step, before the desktop has
        // had a further turn.
        QCoreApplication::processEvents();
        Queue('i', Qt::ControlModifier);
        for (const char key : {'N', 'o', 'r', '\t'}) Queue(key);
    });
    TakeQueued();
    EXPECT_EQ(user.Field("Customer:Job"), "Northside School");
    // Another number shows that the letters have not gone into the invoice that was just changed.
    EXPECT_NE(user.Field("Invoice #"), "1104");
}

TEST_F(Company, WhoTypesOnAnswersNoMessageThatCameUpMeanwhile) {
    user.Open("Transfer Funds");
    user.Type("Transfer Funds From", "Nobody");
    // A scan is used as very quick typing. It contains letters of the buttons and ends with Enter,
    // but comes too fast for an answer.
    ScriptThread::Step([] { InputEvents::Scan("cash\n"); });
    EXPECT_THAT(user.Message(), testing::HasSubstr("no account called"));
    Press('X');
    ScriptThread::Step([] { InputEvents::Scan("y z\n"); });
    EXPECT_NE(user.Message(), "") << "he still writes";
    // With this he calls another window, and the letters after it are meant for that one, not for
    // the message.
    Press(Qt::Key_I, Qt::ControlModifier);
    ScriptThread::Step([] { InputEvents::Scan("cash\n"); });
    EXPECT_NE(user.Message(), "") << "that was for the window that he has called";
    Press('C');
    EXPECT_EQ(user.Message(), "") << "after a pause it is the answer";
    EXPECT_EQ(user.Field("Transfer Funds From"), "Nobody");
}

// Of the first table or list of the front window.
struct RightClicked : Company {
    // Null until OpenMenu has found it.
    FormObjTag* rows = nullptr;

    void OpenMenu(int row, int fromLeft) {
        FormWinTag* window = FrontFormWindow();
        // An object that is there but not on the screen is passed over, so the row is one that a
        // user could click.
        const auto hasRows = [](const auto& object) {
            return (object->table || object->list) && IsOnScreen(object.get());
        };
        // The result is used without a check, so the front window must have a table or list in
        // sight.
        rows = std::ranges::find_if(window->manager->objects, hasRows)->get();
        FormCanvas& canvas = View().FrameOf(window)->Canvas();
        // Tables and lists place their rows differently, so each has its own layout.
        const QRect place = rows->table ? TableLayout(*rows->table, SpotOf(rows).rect).Row(row)
                                        : RowsLayout(*rows, SpotOf(rows).rect).Row(row);
        // The row is measured from below the command strip, the canvas from above it.
        const QPoint at(place.left() + fromLeft, place.center().y() + CommandStrip::Height(*window));
        ScriptThread::Step([&] {
            QContextMenuEvent wanted(QContextMenuEvent::Mouse, at, canvas.mapToGlobal(at));
            QApplication::sendEvent(&canvas, &wanted);
        });
        EXPECT_TRUE(qobject_cast<QMenu*>(QApplication::activePopupWidget()));
    }
};

TEST_F(RightClicked, WhoeverIsInTheHeadGetsToTheFreeLine) {
    OpenInvoice();
    user.Type("Customer:Job", "Cooper Interiors");
    user.Cell(1, "Item", "Desk Lamp");
    user.Type("P.O. Number", "7");
    OpenMenu(3, 20);
    // The menu is opened on row 3, but row 0 alone is filled, so the free line is row 1.
    EXPECT_EQ(rows->table->currentRow, 1);
    // The cursor was in a field of the head and has to move to the table, on whose line the menu
    // acts.
    EXPECT_EQ(FrontFormWindow()->manager->current, rows);
    Press(Qt::Key_Escape);
}

TEST_F(RightClicked, NothingIsTicked) {
    // Pixels from the left edge of a row, within the column of the ticks, where a plain click
    // would tick.
    constexpr int kInTicks = 12;
    user.Open("Receive Payments");
    user.Type("Received From", "Kern Lighting");
    OpenMenu(2, kInTicks);
    EXPECT_EQ(rows->table->currentRow, 2);
    Press(Qt::Key_Escape);
    for (const ShownCell& cell : GetShownRow(rows->table, 2).cells) EXPECT_LT(cell.check, 1);
    // The same for a window whose rows are a list and not a table.
    user.Open("Reconcile");
    user.Type("Ending Balance", "100");
    user.Click("Continue");
    OpenMenu(2, kInTicks);
    EXPECT_EQ(ListChosenRow(rows), 2);
    Press(Qt::Key_Escape);
    EXPECT_THAT(ListTexts(rows, kListRow, 2), testing::Not(testing::Contains("✓")));
}

TEST_F(Company, TheMenuOfAListActsOnTheRowUnderThePointer) {
    TevraTableTag* accounts = OpenAccounts();
    FormCanvas& canvas = View().FrameOf(FrontFormWindow())->Canvas();
    // Not the current row, so that the menu has to choose it first.
    const QPoint at = TableLayout(*accounts, SpotOf(accounts->object).rect).Row(2).center();
    ScriptThread::Step([&] {
        QContextMenuEvent wanted(QContextMenuEvent::Mouse, at, canvas.mapToGlobal(at));
        QApplication::sendEvent(&canvas, &wanted);
    });
    const std::string name = Chosen(accounts);
    EXPECT_EQ(accounts->currentRow, 2);
    // E picks the entry that opens the account, and its form has to show the name that was under
    // the pointer.
    Press(Qt::Key_E);
    EXPECT_EQ(user.Field("Name"), name);
}

TEST_F(Company, TheMenuOfAFieldIsThereUntilWhatWasChosenIsDone) {
    constexpr int16_t kNumber = 612, kBillTo = 615;  // of one line, and of several
    // The closing date is today and has a password, so a change to this older invoice raises a
    // question.
    ScriptThread::Step([] { SetClosingDate(GetSystemDate(), "Ledger 25"); });
    for (const int16_t id : {kNumber, kBillTo}) {
        user.Open("invoice", "1104");
        ScriptThread::Step([id] { FormWinSelectObj(FrontFormWindow(), id, 2); });
        InputEvents::Settle();
        ScriptThread::Step([] {
            QWidget* field = QApplication::focusWidget();
            QContextMenuEvent wanted(QContextMenuEvent::Keyboard, {5, 5}, field->mapToGlobal(QPoint(5, 5)));
            QApplication::sendEvent(field, &wanted);
        });
        // A QPointer turns null when its object is destroyed, so it tells whether the menu still
        // exists.
        const QPointer<QWidget> menu = QApplication::activePopupWidget();
        ASSERT_TRUE(menu);
        // T is the letter of Cut in Qt's own menu of a field.
        Press(Qt::Key_T);
        EXPECT_NE(user.Message(), "");
        // The question came up from within the chosen entry, which has not returned yet, so its
        // menu must still exist.
        EXPECT_TRUE(menu);
        PutAllAway();
        EXPECT_FALSE(menu);
    }
}

TEST_F(Company, TheStripAboveBringsAWindowToTheFront) {
    OpenAccounts();
    FormWinTag* accounts = FrontFormWindow();
    user.Open("Items");
    Press(Qt::Key_Shift);
    ASSERT_NE(FrontFormWindow(), accounts);
    // The strip is the first item in the layout of the main window.
    QWidget* strip = View().Main().centralWidget()->layout()->itemAt(0)->widget();
    // This point lies on the first entry, which belongs to the window that was opened first.
    InputEvents::Click(strip, {20, 10});
    EXPECT_EQ(FrontFormWindow(), accounts);
}

// Qt's dialog takes the place of the message on a screen.
TEST_F(Company, AFileIsChosenInADialogOfItsOwn) {
    constexpr auto kSave = BoxInput::kNewFile, kCreate = BoxInput::kUnusedFile;
    struct Case {
        BoxInput input;
        // An empty chosen means that the dialog ends without a file.
        const char *typed, *chosen;
        bool asks;  // whether that file may go
    };
    constexpr char kProposed[] = "Proposed";
    const std::string inner = PathOf("inner");
    std::filesystem::create_directory(inner);
    // The ending is added where it is missing, in "St. Anne" too, where the dot begins none. An
    // ending in capitals is kept, and names another file than sample.brn. The quotation mark is
    // left out of the name. A save over sample.brn asks first, which creating does not do here.
    const Case kCases[] = {{kCreate, "sample", "sample.brn", false},
                           {kSave, "sample", "", true},
                           {kSave, "sample.BRN", "sample.BRN", false},
                           {kSave, "St. Anne", "St. Anne.brn", false},
                           {kSave, "St. Anne.brn", "St. Anne.brn", false},
                           {kSave, "", "", false},
                           {kSave, "Monitor 27\" screen", "Monitor 27 screen.brn", false}};
    for (const Case& each : kCases) {
        OpenMessageBox box;
        box.input = each.input;
        box.typed = kProposed;
        box.fileKind = "Companies (*.brn)";
        box.buttons = {"OK", "Cancel"};
        box.cancelButton = 1;
        ScriptThread::Step([&] { RunMessageBox(box); });
        bool hasAsked = false;
        ScriptThread::Step([&] { OpenFileDialog(&View().Main(), &box); });
        InputEvents::Settle();
        ScriptThread::Step([&] {
            auto* dialog = View().Main().findChild<QFileDialog*>();
            ASSERT_TRUE(dialog);
            const QObject thisStep;  // where nothing is asked, the answer doesn't outlive it
            // accept blocks while it asks whether the file may be replaced, so the answer has to
            // come from a timer that fires within that question.
            QTimer::singleShot(0, &thisStep, [&] {
                auto* question = qobject_cast<QMessageBox*>(QApplication::activeModalWidget());
                hasAsked = question;
                if (question) question->reject();
            });
            // Qt's own dialog gives its parts these names.
            auto* name = dialog->findChild<QLineEdit*>("fileNameEdit");
            ASSERT_TRUE(name->hasFocus());
            const auto enter = [&](const std::string& typed) {
                InputEvents::Type(QString::fromStdString(typed));
                // QFileDialog has accept as protected, while in QDialog it is public, so it is
                // called through the base class.
                static_cast<QDialog*>(dialog)->accept();
            };
            name->selectAll();
            enter(inner);
            // Entering a folder goes into it and chooses nothing. The proposed name comes back
            // selected, so that typing replaces it.
            EXPECT_EQ(name->selectedText(), kProposed);
            // A folder that is chosen in the list leaves the name alone.
            InputEvents::Type("Kept");
            name->clearFocus();
            auto* list = dialog->findChild<QListView*>("listView");
            list->setCurrentIndex(qobject_cast<QFileSystemModel*>(list->model())->index(folder.c_str()));
            static_cast<QDialog*>(dialog)->accept();
            EXPECT_EQ(name->text(), "Kept");
            name->setFocus();
            name->selectAll();
            if (*each.typed) enter(each.typed);
            // Nothing was typed, or the question was declined. The dialog is still open then and
            // has to be cancelled.
            if (!*each.chosen) static_cast<QDialog*>(dialog)->reject();
        });
        EXPECT_EQ(box.answer, *each.chosen ? 0 : 1) << each.typed;
        // A chosen file comes back with its full path. After a cancel the proposal stands
        // unchanged.
        EXPECT_STREQ(box.typed, *each.chosen ? PathOf(each.chosen).c_str() : kProposed);
        EXPECT_EQ(hasAsked, each.asks) << each.typed;
    }
}

// A link of the desk runs a line of the menus, as it was when the link was shown.
TEST_F(Company, AnEmptyDeskLeadsToWindowsAndToTheCompaniesOpenedLast) {
    auto* links = View().Main().Desk()->findChild<QLabel*>();
    const auto commandOf = [&](const QString& text) {
        // Pressing Shift gives the desk a turn to bring its links up to date.
        Press(Qt::Key_Shift);
        EXPECT_FALSE(links->isHidden());
        // The text is looked for within one link, since the pattern stops at the next tag. The
        // captured part is the command of that link.
        const QRegularExpression link("href='([^']+)'[^>]*>[^<]*" + text);
        const QString command = link.match(links->text()).captured(1);
        EXPECT_FALSE(command.isEmpty()) << links->text().toStdString();
        return command;
    };
    const auto follow = [&](const QString& command) {
        // Emitted as the label does it for a click, with a command that may have been read
        // earlier.
        ScriptThread::Step([=] { emit links->linkActivated(command); });
        Press(Qt::Key_Shift);
    };
    ScriptThread::Step(&AddCompanyCommands);
    ScriptThread::Step(&NoteOpenCompany);
    follow(commandOf("Create Invoices"));
    ASSERT_TRUE(FrontFormWindow());
    EXPECT_TRUE(links->isHidden());
    user.Close();
    ScriptThread::Step([] { CloseCompany(); });
    // The command is read now and followed after the list has changed.
    const QString sample = commandOf("sample");
    const std::string other = PathOf("St. Anne & Sons.brn"), list = UserSettingsFolder() + "companies";
    std::filesystem::copy_file(PathOf("sample.brn"), other);
    // The sample moves from the first place to the second. A link that went by its place would
    // open the other company.
    std::ofstream(list) << other << '\n' << PathOf("sample.brn") << '\n';  // by another program
    follow(sample);
    ASSERT_TRUE(SystemIsOpen());
    EXPECT_EQ(CompanyFile::Current()->Path(), PathOf("sample.brn"));
    Press(Qt::Key_Shift);
    EXPECT_FALSE(links->text().contains("sample")) << "it is open already";
    ScriptThread::Step([] { CloseCompany(); });
    // This name contains an ampersand, which has to survive the markup of the link, the path and
    // the title.
    follow(commandOf("St. Anne"));
    EXPECT_EQ(CompanyFile::Current()->Path(), other);
    EXPECT_EQ(View().Main().windowTitle(), "St. Anne & Sons – Brennick");

    // Where the first of two clicks has opened a company, other links stand by then.
    ScriptThread::Step([] { CloseCompany(); });
    // It is called for its checks: the links are shown again, and the sample is among them.
    commandOf("sample");
    constexpr int kIndent = 15;
    // The middle of the second of five lines: 1.5 / 5 is 0.3, so in a label 100 high it is 30 from
    // the top.
    constexpr double kFirstLink = 1.5 / 5;  // below the title, before another company and two commands
    // The point is kept on the screen, because the label may change its place and height once a
    // company is open. The mouse stays where it is.
    const QPoint onScreen = links->mapToGlobal(QPoint(kIndent, int(links->height() * kFirstLink)));
    const int interval = QApplication::doubleClickInterval();
    // A minute, so that the second click belongs to the first one even on a slow machine. It holds
    // for the whole application and is set back below.
    QApplication::setDoubleClickInterval(60'000);
    for (int click = 0; click < 2; ++click) {
        InputEvents::Click(links, links->mapFromGlobal(onScreen));
        Press(Qt::Key_Shift);
        EXPECT_TRUE(SystemIsOpen());
    }
    QApplication::setDoubleClickInterval(interval);
    // The second click has not run the link that stands under the pointer by then.
    EXPECT_FALSE(FrontFormWindow());
}

}  // namespace
