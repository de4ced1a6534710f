// What the Edit menu and the strip do with a whole transaction, in the window of every kind.

#include "host/books/commonkit/today.h"
#include "host/books/hostservices/newday.h"
#include "host/documents/postingmodel/bill.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/ownedtransaction.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/boundvalue.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/listentries.h"
#include "host/screen/screenengine/screentext.h"
#include "src/edit/editfromcommand.h"
#include "src/edit/menucommands.h"
#include "src/framework/transactionform.h"
#include "tests/support/bookrules.h"
#include "tests/support/everyform.h"

namespace {

using testing::HasSubstr;

struct WholeTest : EveryFormTest {
    void TearDown() override {
        Audit("the test");
        EveryFormTest::TearDown();
    }
    static bool IsOneOf(std::initializer_list<TViewType> views) {
        return std::ranges::count(views, GetParam().view) != 0;
    }
    static bool IsOfStock() { return IsOneOf({TVIEW_ITEMADJ, TVIEW_BUILDASSEMBLY, TVIEW_INVENTORYTRANSFER}); }
    static const char* DateField() { return IsOneOf({TVIEW_ITEMADJ}) ? "Adjustment Date" : "Date"; }
    // It settles something, or is worked out for its day.
    static bool IsUnrepeatable() {
        return GetParam().isEnteredElsewhere ||
               IsOneOf({TVIEW_APPPAY, TVIEW_PAYCHECK, TVIEW_ITEMADJ, TVIEW_INVENTORYTRANSFER});
    }
    // False: the menu doesn't offer it.
    static bool Choose(int32_t item) {
        for (HMENU menu : GetMenuBar()) {
            PrepareMenu(menu);
            const auto line = std::ranges::find(menu->lines, item, &MenuLine::item);
            if (line == menu->lines.end() || !line->isEnabled) continue;
            ScriptThread::Step([item] { Input::RunMenuItem(item); });
            return true;
        }
        return false;
    }
    // Accounts and amounts, of all but the lines that are void.
    static std::string Posted(uint32_t recNum) {
        const std::string master = std::to_string(recNum);
        return Rows(("SELECT account, amount FROM line WHERE amount <> 0 AND master = " + master).c_str());
    }
    // A value that the field doesn't have; empty: there is no other.
    static std::string OtherValue(FormObjTag* field) {
        if (field->kind == kFieldDate) return "03/03/2026";
        for (const Util::TString& entry : Input::EntryTexts(field)) {
            const std::string_view text(entry), name = text.substr(0, text.find('\t'));
            if (name.size() > 1 && !name.starts_with("<") && name != field->shown.c_str())
                return std::string(name);
        }
        return ListOf(*field) ? "" : "7";
    }
    // Types into every field that is open, and answers the labels of those that took it. The memo is left
    // out, and what the window shows besides its transaction.
    std::vector<std::string> TypeEverywhere() {
        constexpr int16_t kDatesOfList = 2716;
        struct Field {
            int16_t id;
            std::string label, value;
        };
        std::vector<Field> fields;
        ScriptThread::Step([&] {
            for (FormMgrTag* manager : ActiveManagers(FrontFormWindow()->manager)) {
                for (const auto& object : manager->objects) {
                    const bool isOpen = object->IsField() && object->IsEnabled() && object->IsShown() &&
                                        object->value && !object->value->IsReadOnly();
                    const Util::TString label = ScreenText::LabelOf(object.get()).c_str();
                    if (!isOpen || label == "Memo" || object->id == kDatesOfList) continue;
                    const std::string value = OtherValue(object.get());
                    if (!value.empty()) fields.push_back({object->id, label.c_str(), value});
                }
            }
        });
        std::vector<std::string> taken;
        for (const auto& [id, label, value] : fields) {
            user.Type(std::to_string(id), value);
            if (user.Message().empty()) {
                taken.push_back(label);
            } else {
                const bool asksForAddress = user.Message().find("set it up now?") != std::string::npos;
                user.Answer(asksForAddress ? "No" : "OK");
            }
        }
        return taken;
    }
    void ExpectSecondLikeFirst() {
        EXPECT_EQ(user.Message(), "");
        const std::vector<uint32_t> both = Stored();
        ASSERT_EQ(both.size(), 2u);
        EXPECT_EQ(RecNum(), both[1]);
        EXPECT_EQ(Posted(both[1]), Posted(both[0]));
    }
};

TEST_P(WholeTest, IsPastedAndBothAreSteppedThrough) {
    const uint32_t first = StoreOne();
    const bool isCopied = Choose(kMenuCopy);
    ASSERT_EQ(isCopied, !IsUnrepeatable() && !IsOneOf({TVIEW_GENJRNL, TVIEW_DEPOSIT}));
    ASSERT_EQ(Choose(kMenuPaste), isCopied);
    if (isCopied) {
        ExpectSecondLikeFirst();
    } else {
        user.Close();
        StoreOne();
        if (GetParam().view == TVIEW_PAYCHECK) user.Answer("Yes");  // for the same days once more
    }
    const uint32_t second = RecNum();
    user.Click("Previous");
    EXPECT_EQ(RecNum(), first);
    user.Click("Next");
    EXPECT_EQ(RecNum(), second);
}

// Whoever looks up an earlier one has recorded the one that he was typing, and no empty one.
TEST_P(WholeTest, IsRecordedWhenAnEarlierOneIsLookedUp) {
    if (GetParam().isEnteredElsewhere) return;
    const uint32_t first = StoreOne();
    OpenForm();
    auto goTo = [&](const char* button, uint32_t recNum) {
        user.Click(button);
        EXPECT_EQ(user.Message(), "");
        EXPECT_EQ(RecNum(), recNum);
    };
    for (int times = 0; times < 2; ++times) {
        goTo("Previous", first);
        goTo("Next", 0);
    }
    EXPECT_EQ(Stored().size(), 1u);
    OpenForm();  // after a liability check comes a plain one
    Fill();
    user.Click("Previous");
    if (GetParam().view == TVIEW_PAYCHECK) user.Answer("Yes");  // for the same days once more
    EXPECT_EQ(user.Message(), "");
    EXPECT_EQ(RecNum(), first);
    EXPECT_EQ(Stored().size(), 2u);
}

TEST_P(WholeTest, IsMemorisedAndUsed) {
    StoreOne();
    ASSERT_EQ(Choose(kMenuMemorize), !IsUnrepeatable());
    if (IsUnrepeatable()) return;
    user.Type("Name", "Again");
    user.Click("Save");
    user.Open("memorized_list");
    user.Click("Use");
    EXPECT_EQ(Front()->GetView(), GetParam().view);
    user.Click("Save");
    ExpectSecondLikeFirst();
}

// What it was filled with is there to be recorded, whoever types something and takes it back: each time.
TEST_P(WholeTest, WhatWasFilledInIsRecordedAfterRevert) {
    const uint32_t first = StoreOne();
    if (!Choose(kMenuMemorize)) return;
    user.Type("Name", "Again");
    user.Click("Save");
    user.Close();
    for (size_t times = 1; times <= 3; ++times) {
        user.Open("memorized_list");
        user.Click("Use");
        const std::string filled = user.Window();
        TypeMemo("A slip");
        user.Click("Revert");
        EXPECT_EQ(user.Window(), filled);
        user.Click("Save");
        EXPECT_EQ(user.Message(), "");
        user.Close();
        ASSERT_EQ(Stored().size(), 1 + times);
        EXPECT_EQ(Posted(Stored().back()), Posted(first));
    }
}

TEST_P(WholeTest, IsFoundVoidedAndDeleted) {
    const uint32_t recNum = StoreOne();
    if (!GetParam().isEnteredElsewhere) Choose(kMenuNewTransaction);
    ASSERT_TRUE(Choose(kMenuFind));
    user.Click("Open");
    ASSERT_EQ(RecNum(), recNum);
    if (Choose(kMenuVoid)) {
        user.Click("Save & Close");
        user.Answer("Yes");
        EXPECT_EQ(Posted(recNum), "");
        OpenForm(recNum);
    } else {
        EXPECT_TRUE(IsOneOf({TVIEW_PURCHORD, TVIEW_BUILDASSEMBLY, TVIEW_INVENTORYTRANSFER}));
    }
    ASSERT_TRUE(Choose(kMenuDelete));
    user.Answer("Yes");
    EXPECT_TRUE(Stored().empty());
}

// Whatever is typed in the window of a void, or clicked there, it stays as it is. Only its memo may change,
// and what it is filed under: its date and numbers. Nothing follows from these.
TEST_P(WholeTest, AVoidIsFinal) {
    const uint32_t recNum = StoreOne();
    if (!Choose(kMenuVoid)) return;
    const char* kFiled = "(Adjustment )?(Date|DATE)|.*(#|[Nn][Oo]\\.|P\\.O\\. number)";
    const std::string id = std::to_string(recNum);
    const auto content = [&] {
        return Rows(("SELECT account, amount, foreignAmount, name, item, quantity, class, dueDate, "
                     "linkedLine, "
                     "cleared FROM line WHERE master = " +
                     id + " ORDER BY place")
                        .c_str()) +
               Rows(("SELECT currency, exchangeRate, terms, discountDate, shipDate, periodBegin, periodEnd, "
                     "address, taxChosen FROM master WHERE id = " +
                     id)
                        .c_str());
    };
    std::string before;
    for (const bool isSaved : {false, true}) {
        EXPECT_THAT(TypeEverywhere(), testing::Each(testing::MatchesRegex(kFiled)));
        TypeMemo("By mistake");
        user.Click("Save & Close");
        user.Answer("Yes");
        OpenForm(recNum);
        EXPECT_EQ(Rows(("SELECT date FROM master WHERE id = " + id).c_str()), "20260303 \n");
        if (isSaved) EXPECT_EQ(content(), before);
        before = content();
        EXPECT_EQ(Posted(recNum), "");
        EXPECT_EQ(Memo(), "VOID: By mistake");
    }
}

TEST_P(WholeTest, EachReportThatIsOfferedOpens) {
    StoreOne();
    FormWinTag* window = FrontFormWindow();
    for (int32_t report : {kMenuJournal, kMenuHistoryReport, kMenuQuickReport}) {
        if (!Choose(report)) continue;
        EXPECT_EQ(user.Message(), "") << report;
        ASSERT_NE(FrontFormWindow(), window) << report;
        EXPECT_THAT(user.Window(), HasSubstr(Amount())) << report;
        if (report == kMenuHistoryReport) {
            EXPECT_EQ(user.Window().find("\n  2: ") != std::string::npos, IsUnrepeatable())
                << "what it settles";
        }
        user.Close();
    }
}

TEST_P(WholeTest, EachRegisterThatIsOfferedOpens) {
    StoreOne();
    FormWinTag* window = FrontFormWindow();
    for (int32_t reg : {kMenuRegister, kMenuOtherSide}) {
        if (!Choose(reg)) continue;
        EXPECT_TRUE(FrontMessageBox() || FrontFormWindow() != window) << reg << " does nothing";
        FrontMessageBox() ? user.Answer("OK") : user.Close();
    }
}

TEST_P(WholeTest, ItsLinesAreSearchedWhereItHasItems) {
    StoreOne();
    CKXNavBar& strip = *FrontFormWindow()->bar;
    if (strip.GetSearchLabel().IsEmpty()) {
        EXPECT_TRUE(IsUnrepeatable() ||
                    IsOneOf({TVIEW_TRANSFER, TVIEW_GENJRNL, TVIEW_DEPOSIT, TVIEW_BUILDASSEMBLY}));
        return;
    }
    for (int times = 0; times < 2; ++times) user.Type("Find in Lines", "deliv");  // finds, and goes there
    EXPECT_EQ(user.Message(), "");
    EXPECT_EQ(strip.GetFound(), Lines(*Front()->GetTransaction()).find("Delivery") != std::string::npos);
}

// From what settles to what is settled, and back.
TEST_P(WholeTest, ItsHistoryLeadsToWhatIsLinked) {
    const uint32_t recNum = StoreOne();
    if (!Choose(kMenuHistory)) {
        EXPECT_TRUE(IsOfStock() || IsOneOf({TVIEW_TRANSFER, TVIEW_PAYCHECK, TVIEW_SALESTAXPMT}));
    } else if (!IsUnrepeatable()) {
        user.ExpectMessage("has no history");
    } else {
        EXPECT_THAT(user.Window(), HasSubstr(Amount()));
        user.Click("Go To");
        EXPECT_NE(RecNum(), recNum);
        ASSERT_TRUE(Choose(kMenuHistory));
        user.Click("Go To");
        EXPECT_EQ(RecNum(), recNum);
    }
}

TEST_P(WholeTest, TabLeadsToTheButtonThatSavesAndF1ToHelp) {
    StoreOne();
    user.Press(kKeyHelp);
    EXPECT_NE(user.Message(), "");
    user.Answer("OK");
    const auto isAtButton = [] { return FormMgrGetCurObj(FrontFormWindow()->manager) == kObjOk; };
    for (int presses = 0; !isAtButton(); ++presses) {
        ASSERT_LT(presses, 100) << "it goes in a circle";
        user.Press(kKeyTab);
    }
}

TEST_P(WholeTest, OneWithNothingButADayIsLeftWithoutAQuestion) {
    if (GetParam().isEnteredElsewhere) return;
    const uint32_t recNum = StoreOne();
    user.Close();
    OpenForm();
    user.Type(DateField(), DateToString(DateAdd(GetSystemDate(), -1)).c_str());
    user.Click("Previous");
    EXPECT_EQ(user.Message(), "");
    EXPECT_EQ(RecNum(), recNum);
}

TEST_P(WholeTest, BeginsWithEachNewDayUntilSomethingIsTyped) {
    if (GetParam().isEnteredElsewhere) return;
    OpenForm();
    const auto sleep = [] {
        ScriptThread::Step([] {
            SetToday(DateAdd(GetSystemDate(), 1));
            LookAtCalendar();
        });
    };
    sleep();
    const DateType32 tomorrow = GetSystemDate();
    user.Expect(DateField(), DateToString(tomorrow).c_str());
    Fill();
    sleep();
    user.Expect(DateField(), DateToString(tomorrow).c_str());
}

ON_EVERY_FORM(WholeTest);
ON_FORMS_OF_RECORDS(WholeTest);

// A window stays open from one transaction to the next. What the first left in it, what was refused or taken
// back, and what others do meanwhile, makes no difference to the second.
struct TwiceTest : WholeTest {
    std::vector<uint32_t> own;  // that the window has saved

    static bool IsPaycheck() { return GetParam().view == TVIEW_PAYCHECK; }
    void BeginNext() {
        if (own.empty() || !Choose(kMenuNewTransaction)) {
            EXPECT_TRUE(own.empty() || IsPaycheck());
            if (!own.empty()) user.Close();
            OpenForm();
        }
        if (IsOneOf({TVIEW_LIABCHECK})) user.Click("Expenses");          // the tab that is filled in
        if (IsOneOf({TVIEW_APPPAY}) && own.empty()) user.Click("CASH");  // and for all that follow
    }
    void TakeAllBack() {
        const std::string empty = user.Window();
        Fill();
        EXPECT_NE(user.Window(), empty);
        user.Click("Revert");
        EXPECT_EQ(user.Window(), empty);
    }
    void FillWhileLampsArrive() {
        Fill();
        ScriptThread::Step([&] {
            CBill* bill = nullptr;
            CBill::Create(new TXNConfirm, &bill);
            const OwnedTransaction owned(bill);
            bill->SetName(VendorNamed("Lamps Inc"));
            bill->InsertTargetAt(0);
            CItemTarget& line = *bill->GetItemTarget(0);
            line.SetItem(lamp);
            line.SetQuantity(String2Qnty("3"));
            if (StockPrefs().GetMultiSite()) line.SetSite(store);
            EXPECT_EQ(bill->SaveKeepEditing(true), kOk);
        });
        const std::string followed = user.Window();
        if (IsOneOf({TVIEW_APPPAY})) return;  // whose customer would owe more
        user.Click("Revert");
        Fill();
        EXPECT_EQ(user.Window(), followed) << "as if they had been there before";
    }
    void Save() {
        user.Click("Save");
        if (IsPaycheck() && !own.empty()) user.Answer("Yes");  // for the same days once more
    }
    void SaveAfterARefusal() {
        const size_t before = Stored().size();
        ScriptThread::Step([] {
            Sql("CREATE TRIGGER refuse BEFORE INSERT ON line BEGIN SELECT raise(ABORT, 'no'); END").Run();
        });
        Save();
        user.ExpectMessage("was not saved");
        user.Answer("OK");
        ScriptThread::Step([] { Sql("DROP TRIGGER refuse").Run(); });
        Save();
        ASSERT_EQ(Stored().size(), before + 1);
        own.push_back(RecNum());
    }
    void CorrectIt() {
        const std::string saved = user.Window();
        TypeMemo("A slip");
        user.Click("Revert");
        EXPECT_EQ(user.Window(), saved);
        TypeMemo("Corrected");
        user.Click("Save");
        user.Answer("Yes");
        EXPECT_EQ(Memo(), "Corrected");
    }
};

TEST_P(TwiceTest, TheSecondOneInAWindowGoesAsTheFirst) {
    for (const char* which : {"first", "second"}) {
        SCOPED_TRACE(which);
        BeginNext();
        TakeAllBack();
        FillWhileLampsArrive();
        ASSERT_NO_FATAL_FAILURE(SaveAfterARefusal());
        CorrectIt();
    }
    EXPECT_EQ(Posted(own[1]), Posted(own[0]));
}

ON_EVERY_FORM(TwiceTest);

// Checks and liability checks share a window: one is finished before the other is begun.
TEST_F(BillTest, AWindowThatShowsAnotherKindOfCheckSaysSo) {
    for (auto [shown, asked] : {std::pair(TVIEW_CHECK, TVIEW_LIABCHECK), {TVIEW_LIABCHECK, TVIEW_CHECK}}) {
        Open(shown);
        ScriptThread::Step([asked = asked] { EditTransFromMenu(asked, 0); });
        user.ExpectMessage("check");
        user.Answer("OK");
        EXPECT_EQ(FrontForm()->GetView(), shown);
        user.Close();
        ScriptThread::Step([asked = asked] { EditTransFromMenu(asked, 0); });
        EXPECT_EQ(FrontForm()->GetView(), asked) << "a window that was closed stands in nobody's way";
        user.Close();
    }
}

}  // namespace
