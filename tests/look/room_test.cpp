// People come for the lines. Each window that has some shows enough of them on a laptop, and on a large
// screen on which everything is drawn half as large again.

#include <gmock/gmock.h>

#include <QApplication>
#include <algorithm>
#include <cstring>
#include <memory>
#include <sstream>

#include "host/documents/templatedesigns/formstyle.h"
#include "host/program/desktop/desktopview.h"
#include "host/program/desktop/formframe.h"
#include "host/program/desktop/formpainter.h"
#include "host/program/desktop/inputevents.h"
#include "host/program/desktop/mainwindow.h"
#include "host/program/desktop/misfits.h"
#include "host/program/desktop/objectview.h"
#include "host/program/desktop/openwindowsstrip.h"
#include "host/program/desktop/spots.h"
#include "host/program/desktop/tablelayout.h"
#include "host/program/desktop/windowplaces.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/screentext.h"
#include "tests/look/looktest.h"

namespace {

constexpr const char* kForms[] = {
    "Create Invoices",  "Create Sales Orders",       "Enter Sales Receipts", "Create Credit Memos",
    "Receive Payments", "Create Purchase Orders",    "Enter Bills",          "Receive Items",
    "Write Checks",     "Enter Credit Card Charges", "Liability Check",      "Make Journal Entries"};

struct RoomTest : LookTest {
    void SetUp() override {
        LookTest::SetUp();
        OpenWholeSample();
    }

    static DesktopView& View() { return static_cast<DesktopView&>(GetEngineView()); }
    static void SizeProgram(const QSize& size) {
        ScriptThread::Step([=] { View().Main().resize(size); });
    }
    void Open(const char* what) {
        user.Open(what);
        DismissMessages();
        InputEvents::Settle();
    }
    static std::vector<int> EdgesOfColumns() {
        InputEvents::Settle();
        return ScriptThread::StepFor([] {
            std::vector<int> found;
            for (const Spot& spot : ShownSpots(*FrontFormWindow()->manager)) {
                if (!spot.object->table) continue;
                const TableLayout layout(*spot.object->table, spot.rect);
                for (const TableLayout::Column& column : layout.Columns()) found.push_back(column.left);
            }
            return found;
        });
    }
    // "643: 84 420 300 26" for each thing in sight.
    static std::vector<std::string> Places() {
        InputEvents::Settle();
        return ScriptThread::StepFor([] {
            std::vector<std::string> found;
            for (const auto& [object, rect] : ShownSpots(*FrontFormWindow()->manager)) {
                std::ostringstream place;
                place << object->id << ": " << rect.x() << ' ' << rect.y() << ' ' << rect.width() << ' '
                      << rect.height();
                found.push_back(place.str());
            }
            return found;
        });
    }
    static QRect PlaceOf(const char* field) {
        InputEvents::Settle();
        return ScriptThread::StepFor([=] {
            for (const auto& [object, rect] : ShownSpots(*FrontFormWindow()->manager)) {
                if (object->IsField() && ScreenText::IsSame(ScreenText::LabelOf(object), field)) return rect;
            }
            ADD_FAILURE() << "no " << field;
            return QRect();
        });
    }
    static void MakeBareTemplate(int32_t type, const std::string& name) {
        ScriptThread::Step([&] {
            const std::unique_ptr<CFormStyle> design(StyleNew(type, nullptr, 1));
            for (FormField& field : design->GetFieldManager()->fields) field.SetScreenOn(false);
            design->m_Write(name.c_str());
        });
    }
    static int LinesInSight() {
        int lines = 0;
        ScriptThread::Step([&] {
            for (const Spot& spot : ShownSpots(*FrontFormWindow()->manager)) {
                if (ScrollingOf(*spot.object))
                    lines = std::max(lines, RowsLayout(*spot.object, spot.rect).WholeRows());
            }
        });
        return lines;
    }
};

TEST_F(RoomTest, EveryWindowShowsEnoughLines) {
    constexpr struct {
        int width, height;  // what the system's frame leaves of the screen
        int lines, linesOfForms;
    } kScreens[] = {{1366, 734, 8, 11}, {1280, 686, 6, 9}, {1093, 590, 3, 6}};
    constexpr const char* kWindows[] = {"Make Deposits",
                                        "Enter Bill for Received Items",
                                        "Pay Bills",
                                        "Pay Liabilities",
                                        "Pay Sales Tax",
                                        "Previous Reconciliation",
                                        "Home Currency Adjustment",
                                        "Adjust Quantity or Value",
                                        "Transfer Inventory",
                                        "Build Assemblies",
                                        "Change Item Prices",
                                        "Reorder List",
                                        "Items",
                                        "Names",
                                        "Chart of Accounts"};
    for (const auto& screen : kScreens) {
        SizeProgram({screen.width, screen.height});
        const auto expectLines = [&](const char* window, int lines) {
            Open(window);
            EXPECT_GE(LinesInSight(), lines) << window << " at " << screen.width;
            ScriptThread::Step([] { FormWinAbort(FrontFormWindow()); });
        };
        for (const char* window : kForms) expectLines(window, screen.linesOfForms);
        for (const char* window : kWindows) expectLines(window, screen.lines);
    }
}

TEST_F(RoomTest, WhatOnlyCardsNeedTakesNoRoomFromOtherPayments) {
    Open("Receive Payments");
    const int lines = LinesInSight();
    user.Type("Pmt. method", "Visa");
    EXPECT_LT(LinesInSight(), lines);
    user.Type("Pmt. method", "Cash");
    EXPECT_EQ(LinesInSight(), lines);
}

TEST_F(RoomTest, ATransactionFillsTheDeskUntilItsUserWantsItSmaller) {
    SizeProgram({1920, 1046});
    Open("Items");
    const FormFrame* items = View().FrameOf(FrontFormWindow());
    const QRect place = items->geometry();
    for (const bool fills : {true, false, false}) {
        Open("Create Invoices");
        FormWinTag* window = FrontFormWindow();
        FormFrame* frame = View().FrameOf(window);
        EXPECT_EQ(frame->FillsDesk(), fills);
        EXPECT_EQ(frame->geometry() == frame->parentWidget()->rect(), fills);
        OpenWindowsStrip& strip = View().Main().Strip();
        if (fills) InputEvents::Click(&strip, strip.Signs().Rect(WindowSigns::kFill).center());
        EXPECT_FALSE(frame->FillsDesk());
        user.Close();
        EXPECT_EQ(items->geometry(), place) << "the list behind stays as it was";
    }
}

TEST_F(RoomTest, HelpEndsAboveTheEdgeOfASmallScreen) {
    constexpr QSize kLaptop(1093, 590);  // 1366x768 at 125 %, less the frame of the system
    for (const char* window : {"Create Invoices", "Names"}) {
        Open(window);
        user.Press(kKeyHelp);
        const QSize help = ScriptThread::StepFor([] { return QApplication::activeModalWidget()->size(); });
        EXPECT_EQ(help.boundedTo(kLaptop), help) << window << ": " << help.width() << " x " << help.height();
        DismissMessages();
    }
}

TEST_F(RoomTest, ColumnsStayWhereTheyAreWhileOnePages) {
    constexpr int kInvoices = 12;
    SizeProgram({1280, 686});
    Open("Create Invoices");
    std::vector<int> before;
    for (int invoice = 0; invoice < kInvoices; ++invoice) {
        user.Click("Previous");
        const std::vector<int> edges = EdgesOfColumns();
        if (invoice) {
            EXPECT_EQ(edges, before) << invoice;
        }
        before = edges;
    }
}

TEST_F(RoomTest, ColumnsStayWhereTheyAreWhileALineIsTyped) {
    SizeProgram({1280, 686});
    for (const char* window : {"Create Invoices", "Create Sales Orders", "Make Journal Entries"}) {
        Open(window);
        const std::vector<int> edges = EdgesOfColumns();
        FormWinTag* form = FrontFormWindow();
        TevraTableTag* lines = ScriptThread::StepFor([=] { return Input::LinesOf(form); });
        for (const TevraTableFieldType& column : lines->fields) {
            if (!column.visible) continue;
            ScriptThread::Step([&] { Input::EnterCell(lines, 0, column.id); });
            EXPECT_EQ(EdgesOfColumns(), edges) << window << ": in " << column.title.c_str();
        }
        ScriptThread::Step([=] { FormWinAbort(form); });
    }
}

TEST_F(RoomTest, TextsAreNotCutBesideEmptyRoom) {
    SizeProgram({1366, 734});
    for (const char* number : {"RE-2026/000417-A", "RE-2026/000418-A"}) {
        Open("Enter Bills");
        user.Type("Vendor", "Inkwell Stationers");
        user.Type("Ref. No.", number);
        user.Click("Expenses");
        user.Cell(1, "Account", "Rent");
        user.Cell(1, "Amount (USD)", "25.00");
        user.Click("Save & Close");
        if (!user.Message().empty()) user.Answer("Save");  // without a job
    }
    Open("Pay Bills");
    ScriptThread::Step([] {
        TevraTableTag* bills = FrontFormWindow()->manager->current->table;
        const TableLayout layout(*bills, SpotOf(bills->object).rect);
        int ours = 0;
        for (int64_t row = 0; row < TableGetTotRows(bills); ++row) {
            for (const TevraTableFieldType& column : bills->fields) {
                ours += TableGetFieldText(bills, row, TableGetColumnPosition(bills, column.id)) ==
                        "RE-2026/000417-A";
                if (column.visible) EXPECT_EQ(layout.CutText(row, column.id).toStdString(), "");
            }
        }
        EXPECT_EQ(ours, 1);
    });
}

TEST_F(RoomTest, TextsAreNotCutWhereTheTransactionBeforeHadNone) {
    constexpr const char *kSite = "Warehouse", *kNone = "";
    SizeProgram({1280, 686});
    Open("Create Purchase Orders");
    for (const char* site : {kSite, kNone}) {
        user.Type("Vendor", "Harbour Metalworks");
        user.Cell(1, "Item", "Desk Lamp");
        user.Cell(1, "Quantity", "2");
        user.Cell(1, "Site", site);
        user.Click("Save & New");
    }
    user.Close();
    Open("Create Purchase Orders");
    for (const char* site : {kNone, kSite}) {
        user.Click("Previous");
        InputEvents::Settle();
        user.ExpectCell(1, "Site", site);
        ScriptThread::Step([] {
            const TevraTableTag& lines = *Input::LinesOf(FrontFormWindow());
            const TableLayout layout(lines, SpotOf(lines.object).rect);
            for (const TevraTableFieldType& column : lines.fields) {
                if (column.visible) EXPECT_EQ(layout.CutText(0, column.id).toStdString(), "");
            }
        });
    }
}

TEST_F(RoomTest, ADialogKeepsTheSizeThatItsUserGaveIt) {
    for (const int higher : {0, 40}) {
        Open("Items");
        user.Click("Workshop Lamp");
        user.Click("Edit");
        ScriptThread::Step([=] {
            FormFrame* dialog = View().FrameOf(FrontFormWindow());
            // As a window manager does it.
            dialog->setGeometry(dialog->geometry().translated(7, 9).adjusted(0, 0, 0, higher));
        });
        const QString name = WindowPlaces::NameOf(*FrontFormWindow());
        user.Click("Cancel");
        EXPECT_EQ(WindowPlaces::Find(name).isValid(), higher != 0) << name.toStdString();
    }
}

TEST_F(RoomTest, DescriptionsCanBeReadBesideManyColumns) {
    SizeProgram({1093, 590});
    for (const char* window : {"Create Sales Orders", "Create Purchase Orders"}) {
        Open(window);
        user.Click("Previous");
        InputEvents::Settle();
        int read = 0;
        ScriptThread::Step([&] {
            for (const Spot& spot : ShownSpots(*FrontFormWindow()->manager)) {
                if (!spot.object->table) continue;
                const TevraTableTag& lines = *spot.object->table;
                const TableLayout layout(lines, spot.rect);
                for (const TevraTableFieldType& column : lines.fields) {
                    if (std::strcmp(column.title.c_str(), "Description") != 0) continue;
                    for (int64_t row = 0; row < TableGetTotRows(&lines); ++row, ++read)
                        EXPECT_EQ(layout.CutText(row, column.id).toStdString(), "") << window;
                }
            }
        });
        EXPECT_GT(read, 0) << window;
    }
}

TEST_F(RoomTest, NoFigureAndNoAddressIsCut) {
    constexpr const char* kAddress =
        "Cooper Interiors\nAccounts Payable Department\nc/o Harbor Property Management Inc.\n"
        "1200 North Mill Lane, Building 14\nBay City, CA 94002-1234";
    constexpr struct {
        const char *window, *field, *name;
    } kWindows[] = {{"Create Sales Orders", "Customer:Job", "Cooper Interiors"},
                    {"Enter Sales Receipts", "Customer:Job", "Cooper Interiors"},
                    {"Create Credit Memos", "Customer:Job", "Cooper Interiors"},
                    {"Create Purchase Orders", "Vendor", "Coastline Telephone"},
                    {"Enter Bills", "Vendor", "Coastline Telephone"},
                    {"Write Checks", "Pay to the order of", "Coastline Telephone"},
                    {"Create Invoices", "Customer:Job", "Cooper Interiors"}};
    SizeProgram({1280, 686});
    const auto misfits = [] {
        InputEvents::Settle();
        return ScriptThread::StepFor([] { return MisfitsOf(*FrontFormWindow()); });
    };
    Open("Names");
    for (const char* name : {"Cooper Interiors", "Coastline Telephone"}) {
        user.Click(name);
        user.Click("Edit");
        user.Type("Address", kAddress);
        EXPECT_THAT(misfits(), testing::IsEmpty()) << name;
        user.Click("Save");
    }
    for (const auto& [window, field, name] : kWindows) {
        Open(window);
        user.Type(field, name);
        EXPECT_THAT(user.Window(), testing::HasSubstr(kAddress)) << window;
        EXPECT_THAT(misfits(), testing::IsEmpty()) << window;
    }
    user.Cell(1, "Item", "Delivery");
    user.Cell(1, "Amount", "1,234,567,890.00");
    EXPECT_THAT(misfits(), testing::IsEmpty());
    user.Click("Save");
    DismissMessages();
    Open("Receive Payments");
    user.Type("Received from", "Cooper Interiors");
    EXPECT_THAT(misfits(), testing::IsEmpty()) << "totals are as wide as their columns";
}

// Whichever transaction the window has shown before.
TEST_F(RoomTest, WhatATemplateHidesLeavesItsRoomToTheLines) {
    constexpr struct {
        const char *window, *field, *name;
        int32_t type;
        int lines;  // more, at least
    } kKinds[] = {
        {"Create Invoices", "Customer:Job", "Cooper Interiors", 0, 2},
        {"Create Credit Memos", "Customer:Job", "Cooper Interiors", 1, 0},
        {"Enter Sales Receipts", "Customer:Job", "Cooper Interiors", 2, 4},
        {"Create Purchase Orders", "Vendor", "Coastline Telephone", 3, 4},
        {"Create Sales Orders", "Customer:Job", "Cooper Interiors", 6, 3},
    };
    SizeProgram({1093, 590});
    for (const auto& [window, field, name, type, lines] : kKinds) {
        SCOPED_TRACE(window);
        const std::string bareForm = std::string("Bare ") + window;
        MakeBareTemplate(type, bareForm);
        Open(window);
        user.Click("Previous");
        const std::vector<std::string> usual = Places();
        const int before = LinesInSight();
        user.Type("Template", bareForm);
        EXPECT_GE(LinesInSight(), before + lines);
        user.Click("Revert");
        EXPECT_EQ(Places(), usual);

        user.Click("Next");
        user.Type("Template", bareForm);
        user.Type(field, name);
        user.Cell(1, "Item", "Delivery");
        user.Click("Save");
        DismissMessages();
        if (FrontFormWindow()->isModal) user.Click("OK");  // a credit is retained
        const std::vector<std::string> bare = Places();
        user.Click("Previous");
        EXPECT_EQ(Places(), usual);
        user.Click("Next");
        EXPECT_EQ(Places(), bare);
        ScriptThread::Step([] { FormWinAbort(FrontFormWindow()); });

        Open(window);
        user.Click("Previous");
        EXPECT_EQ(Places(), bare) << "in a fresh window";
        user.Click("Previous");
        EXPECT_EQ(Places(), usual);
        ScriptThread::Step([] { FormWinAbort(FrontFormWindow()); });
    }
}

TEST_F(RoomTest, NamesGetTheRoomOfAWideScreenAsColumnsOfOneGrid) {
    constexpr QSize kLaptop(1093, 590), kLarge(1920, 1046);
    for (const char* window : {"Create Invoices", "Create Credit Memos"}) {
        SCOPED_TRACE(window);
        SizeProgram(kLaptop);
        Open(window);
        const int before = PlaceOf("Customer:Job").width();
        SizeProgram(kLarge);
        const QRect name = PlaceOf("Customer:Job"), form = PlaceOf("Template"), account = PlaceOf("Account");
        EXPECT_GT(name.width(), before + 100);
        EXPECT_EQ(name.right(), PlaceOf("Date").right());
        EXPECT_EQ(form.left(), account.left());
        EXPECT_EQ(form.right(), account.right());
        ScriptThread::Step([] { FormWinAbort(FrontFormWindow()); });
    }
    for (const QSize& screen : {kLaptop, kLarge}) {
        SizeProgram(screen);
        for (const char* window : kForms) {
            Open(window);
            int titles = 0;
            ScriptThread::Step([&] {
                for (const Spot& spot : ShownSpots(*FrontFormWindow()->manager)) {
                    if (RoleOf(*spot.object) != Role::kTitle) continue;
                    ++titles;
                    EXPECT_FALSE(LabelWraps(*spot.object)) << window;
                }
                FormWinAbort(FrontFormWindow());
            });
            EXPECT_EQ(titles, 1) << window;
        }
    }
}

TEST_F(RoomTest, FieldsThatGrowComeBackToTheirPlaces) {
    constexpr QSize kLaptop(1366, 734), kLarge(1920, 1046);
    for (const char* window : {"Create Invoices", "Enter Bills", "Write Checks"}) {
        SizeProgram(kLaptop);
        Open(window);
        const std::vector<std::string> before = Places();
        SizeProgram(kLarge);
        EXPECT_NE(Places(), before) << window;
        SizeProgram(kLaptop);
        EXPECT_EQ(Places(), before) << window;
        ScriptThread::Step([] { FormWinAbort(FrontFormWindow()); });
    }
    SizeProgram(kLarge);
    Open("Create Invoices");
    for (const char* form : {"Invoice Packing Slip", "Invoice"}) {
        user.Type("Template", form);
        constexpr int16_t kBillTo = 615, kTermsLabel = 629;
        const auto place = [](int16_t id) { return FormWinGetObjHandle(FrontFormWindow(), id)->rect; };
        EXPECT_GT(place(kTermsLabel).top, place(kBillTo).bottom) << form;
    }
}

}  // namespace
