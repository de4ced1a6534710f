// The next transaction in a window is like one in a fresh window: nothing of what was there before stays
// behind, be it a text, a column, or a command that may be used.

#include <set>

#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/term.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/hands.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/screentext.h"
#include "src/framework/transactionform.h"
#include "tests/framework/eurofirm.h"

namespace {

struct NextOne : EuroFirmTest {
    void SetUp() override {
        EuroFirmTest::SetUp();
        for (CName* name : {&timber, &miller}) {
            name->SetEmail("office@example.com");
            ASSERT_TRUE(name->Save());
        }
        AddForeigner("Zermatt", KxEnumerations::kNameCustomer);  // the last ones of the lists
        AddForeigner("Zurich", KxEnumerations::kNameVendor);
    }

    // --- What a window shows and offers ---

    std::ostringstream seen;
    void SeeObject(const FormObjTag& object) {
        const auto& [left, top, right, bottom] = object.rect;
        seen << object.id << " " << ScreenText::LabelOf(&object) << ": " << ScreenText::ValueOf(&object)
             << (object.IsEnabled() ? "" : " disabled") << " at " << left << " " << top << " " << right << " "
             << bottom << "\n";
        if (!object.table) return;
        for (const TevraTableFieldType& column : object.table->fields) {
            if (column.visible)
                seen << "column " << column.title << (column.isEnabled ? "" : " disabled") << "\n";
        }
    }
    void SeeCommands(const CKXNavBar& strip) {
        for (const CKXNavBar::Button& button : strip.GetOfferedButtons())
            seen << "button " << button.label << button.isEnabled << button.isChecked << "\n";
        for (HMENU menu : GetMenuBar()) {
            PrepareMenu(menu);
            for (const MenuLine& line : menu->lines) {
                if (line.isEnabled) seen << "menu " << line.text << "\n";
            }
        }
    }
    std::string Look() {
        return ScriptThread::StepFor([&] {
            FormWinTag* window = FrontFormWindow();
            seen.str("");
            seen << window->title << "\n";
            // A transfer begins with its date, and the next one with its account.
            if (GetParam().view != TVIEW_TRANSFER) seen << FormMgrGetCurObj(window->manager) << "\n";
            for (const FormObjTag* object : ScreenText::ObjectsInSight(window)) {
                if (object->type != ObjectType::kContainer) SeeObject(*object);
            }
            SeeCommands(*window->bar);
            return seen.str();
        });
    }
    void ExpectLikeAFreshOne(const char* after) {
        EXPECT_EQ(RecNum(), 0u) << after;
        const std::string next = Look();
        const TViewType view = Front()->GetView();  // after a liability check comes a plain one
        user.Close();
        ScriptThread::Step(&CTransactionForm::PerfCloseAllHidenTabrixs);  // most come back as they were
        Open(view);
        EXPECT_EQ(next, Look()) << after;
    }

    // --- One that differs in all that can be ticked and chosen ---

    void PutAside(const FormWinTag* window) {
        while (FrontMessageBox() || FrontFormWindow() != window) {
            OpenMessageBox* message = FrontMessageBox();
            message ? GetHands().Answer(message, 0) : user.Close();
        }
    }
    static constexpr int16_t kBillReceived = 354;
    // False: all of them are.
    bool ChangeOneMore(std::set<int16_t>& changed) {
        for (FormObjTag* object : ScreenText::ObjectsInSight(FrontFormWindow())) {
            if (object->id == kBillReceived) continue;  // it makes another kind of document
            const bool isCheck = object->type == ObjectType::kCheck;
            const int32_t entries =
                object->IsField() && object->IsEnabled() ? int32_t(Input::EntryTexts(object).size()) : 0;
            if (!object->IsEnabled() || (!isCheck && !entries) || !changed.insert(object->id).second)
                continue;
            isCheck ? GetHands().Click(object) : void(GetHands().Choose(object, entries - 1));
            return true;
        }
        return false;
    }
    void ChangeEverything() {
        const FormWinTag* window = FrontFormWindow();
        for (std::set<int16_t> changed; ChangeOneMore(changed);) PutAside(window);
    }
};

TEST_P(NextOne, IsLikeOneInAFreshWindow) {
    OpenForm();
    for (const char* after : {"a plain one", "one with other choices"}) {
        if (after[0] == 'o') ChangeEverything();
        Fill();
        TypeMemo("for the fair");
        const FormWinTag* window = FrontFormWindow();
        user.Click(std::to_string(kObjSaveNew));
        PutAside(window);
        ExpectLikeAFreshOne(after);
    }
    ChangeEverything();
    user.Click("Revert");
    ExpectLikeAFreshOne("one that was dropped");
    user.Click("Previous");
    user.Click("Next");
    ExpectLikeAFreshOne("an older one");
}

ON_EVERY_FORM(NextOne);

}  // namespace
