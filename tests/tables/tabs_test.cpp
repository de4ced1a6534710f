// A window of several transactions, one a tab, and a window with groups of fields on tabs.
#include <gtest/gtest.h>

#include "host/ground/base/scriptthread.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/subforms.h"
#include "host/screen/screenengine/tablefields.h"
#include "host/screen/screenengine/view.h"
#include "tests/tables/purchaseform.h"

namespace {

// Checks two ways to put fields on tabs: sub forms that are made when their tab is first shown,
// and a plain tab set that covers and uncovers fields of one window. Stack opens the window and,
// as its refcon, collects what the callbacks hear. A tab that is made gets a Part, which HearPart
// and HearTable find again through the refcon of the sub form. The tests act inside
// ScriptThread::Step and then compare the text of Heard, which empties itself on reading, or the
// state of the fields.
class Stack;

// What one sub form shows. Its memo and item are bound by address, so a Part must stay where it is
// while its tab exists.
struct Part {
    Stack* stack;
    int16_t tab;
    Util::TString memo, item = "Lamp";
};

class Stack {
  public:
    Stack() {
        ScriptThread::Step([this] {
            window = FormWinCreate(TestModule(), 101, &Hear, nullptr, nullptr, this, 0, nullptr,
                                   {{9, FieldEntry::SubTabs(&HearTabs)}});
            // Set only after FormWinCreate has returned, although the first tab is made and laid
            // out during that call; until then HearPart has to find the tabs another way.
            tabs = FormWinGetObjHandle(window, 9)->subTabs;
        });
    }
    ~Stack() {
        // The window goes while m_parts and m_heard still exist, since kFormDestroy makes HearPart
        // write through its Part.
        ScriptThread::Step([this] { FormWinAbort(window); });
    }
    std::string Heard() { return std::exchange(m_heard, ""); }
    void Show(int16_t tab) {
        ScriptThread::Step([=, this] { Input::ClickTab(tabs->object, tab); });
    }
    Part* Active() { return static_cast<Part*>(SubFormGetRefCon(FOSubTabGetSubFormHandle(tabs))); }

    FormWinTag* window = nullptr;
    SubTabTag* tabs = nullptr;

  private:
    void Write(const std::string& what) { m_heard += (m_heard.empty() ? "" : " ") + what; }

    static int64_t Hear(FormWinTag* window, FormEventType event, FormObjTag*, int16_t, int64_t, int64_t) {
        auto* stack = static_cast<Stack*>(FormWinGetRefCon(window));
        if (event == kFormCreate || event == kFormGetData || event == kFormCommands) {
            stack->Write(std::to_string(event));
        }
        return 0;
    }
    static int64_t HearTabs(SubTabTag* tabs, SubTabMsgType message, int16_t tab, int64_t v1, int64_t) {
        auto* stack = static_cast<Stack*>(FOSubGetDataHandle(tabs));
        stack->Write("tab" + std::to_string(message));
        if (message == kSubTabGetFirst) return 473;
        // What v1 means depends on the message: here it is the address to put the procedure in,
        // for kSubTabMake the new sub form.
        if (message == kSubTabGetProcedure) *reinterpret_cast<SubFormProc*>(v1) = &HearPart;
        if (message != kSubTabMake) return 0;
        // Answering 1 refuses the tab, and the one shown before stays active.
        if (tab == 474) return 1;
        stack->m_parts.push_back(std::make_unique<Part>(Part{stack, tab, {}}));
        // HearPart goes through this pointer from the layout event on, so it must be set before
        // the tab is laid out.
        SubFormSetRefCon(reinterpret_cast<SubFormTag*>(v1), stack->m_parts.back().get());
        return 0;
    }
    static int64_t HearPart(FormMgrTag* manager, FormEventType event, FormObjTag*, int16_t, int64_t,
                            int64_t d2) {
        auto* part = static_cast<Part*>(SubFormGetRefConFromFormMgr(manager));
        // Other events go unwritten, so that the expected texts hold just these five.
        const int told[] = {kFormSubFormLayout, kFormSubFormReady, kFormBeforeRead, kFormAfterRead,
                            kFormDestroy};
        if (std::find(std::begin(told), std::end(told), event) == std::end(told)) return 0;
        part->stack->Write(std::to_string(part->tab) + ":" + std::to_string(event));
        if (event != kFormSubFormLayout) return 0;
        EXPECT_EQ(
            FOSubTabGetActiveTab(part->stack->tabs ? part->stack->tabs : manager->subForm->object->subTabs),
            part->tab);
        return SubFormSetOffsets(
            reinterpret_cast<SubFormTag*>(d2), TestModule(), 102, 0,
            {{10, kFieldString, &part->memo}, {20, FieldEntry::Table(sizeof(Part*), &HearTable)}});
    }
    static int64_t HearTable(TevraTableTag* table, PopMsgTag message, int64_t, int64_t l) {
        auto* part = static_cast<Part*>(SubFormGetRefConFromFormMgr(table->manager));
        if (message == kTableDescribe) {
            constexpr CellSlot::ValueOf kItemOfPart = [](void* row) -> FieldEntry::Place {
                Part* bound = *static_cast<Part**>(row);
                return bound ? FieldEntry::Place(&bound->item) : nullptr;
            };
            TableSetOffsets(table, {{kFieldString, kItemOfPart}});
        }
        // The row buffer holds no more than a pointer to the Part, which kItemOfPart follows; a
        // row with a null there yields no place.
        if (message == kTableBindRow) *reinterpret_cast<Part**>(l) = part;
        return message == kTableCount;
    }

    // Pointers, so that a growing vector moves no Part away from the fields and refcons that hold
    // its address.
    std::vector<std::unique_ptr<Part>> m_parts;
    std::string m_heard;
};

}  // namespace

TEST(SubTabs, TabIsMadeWhenItIsFirstShown) {
    Stack stack;
    // A bare number is an event of the window; behind a tab number and a colon it is one of that
    // tab's part.
    EXPECT_EQ(stack.Heard(), "tab2 tab0 tab4 473:79 0 473:144 132 33 473:50 473:51");
    EXPECT_EQ(SubTabGetOffset(stack.tabs, 473), 1);
    EXPECT_EQ(stack.tabs->subForms[0], nullptr);

    stack.Show(472);
    EXPECT_EQ(stack.Heard(), "tab0 tab4 472:79 472:144 132");
    TevraTableTag* table = FormWinGetObjRefHandle(stack.window, 20);
    Util::TString item;
    ScriptThread::Step([&] { item = TableGetFieldText(table, 0, 0); });
    EXPECT_EQ(item, "Lamp") << "read at once, and found on the active tab";
    EXPECT_EQ(table->manager, stack.tabs->GetActive()->manager.get());

    stack.Show(473);
    EXPECT_EQ(stack.Heard(), "132") << "it is there already";
    stack.Show(474);
    EXPECT_EQ(FOSubTabGetActiveTab(stack.tabs), 473) << "the form has nothing for that tab";
    // Drops what the refused tab has written, so that only the restart is compared.
    stack.Heard();
    ScriptThread::Step([&] { FormWinRestart(stack.window); });
    EXPECT_EQ(stack.Heard(), "33 473:50 473:51") << "only the active tab takes part";
}

TEST(SubTabs, WhatIsTypedIsStoredBeforeTheTabGoes) {
    Stack stack;
    ScriptThread::Step([&] { Input::Type(FormWinGetObjHandle(stack.window, 10), "Net 30"); });
    // Taken before the change of tab, because Active follows the tab that is shown.
    Part* credit = stack.Active();
    stack.Show(472);
    EXPECT_EQ(credit->memo, "Net 30");
    EXPECT_EQ(FormWinGetCurObj(stack.window), 0) << "nothing hidden keeps the focus";
    EXPECT_NE(stack.Active(), credit);
}

TEST(SubTabs, PartsFollowTheWindow) {
    Stack stack;
    ScriptThread::Step([&] { Input::Resize(stack.window, 700, 500); });
    FormObjTag* memo = FormWinGetObjHandle(stack.window, 10);
    EXPECT_EQ(memo->rect.right, 480);
    EXPECT_EQ(OriginOf(memo->manager).y, kTabStripHeight);
}

TEST(TabSet, ShowsOneGroupOfFields) {
    Util::TString texts[4];
    std::vector<int64_t> clicks;
    FormWinTag* window = nullptr;
    // It captures nothing and reaches clicks through the refcon.
    const FormProc hear = [](FormWinTag* asking, FormEventType event, FormObjTag*, int16_t id, int64_t,
                             int64_t d2) {
        if (event == kFormObjClick && id == 349) {
            static_cast<std::vector<int64_t>*>(FormWinGetRefCon(asking))->push_back(d2);
        }
        return int64_t(0);
    };
    ScriptThread::Step([&] {
        window = FormWinCreate(TestModule(), 103, hear, nullptr, nullptr, &clicks, 0, nullptr,
                               {{349, FieldEntry::Tabs(nullptr)},
                                {10, kFieldString, &texts[0]},
                                {11, kFieldString, &texts[1]},
                                {12, kFieldString, &texts[2]},
                                {13, kFieldString, &texts[3]}});
    });
    FormObjTag* set = FormWinGetObjHandle(window, 349);
    const auto isOnScreen = [&](int16_t id) { return IsOnScreen(FormWinGetObjHandle(window, id)); };
    EXPECT_TRUE(isOnScreen(10) && isOnScreen(11) && !isOnScreen(12));
    ScriptThread::Step([&] {
        Input::Type(FormWinGetObjHandle(window, 10), "Rent");
        FOTabSetActiveTab(set, 340);
    });
    EXPECT_EQ(texts[0], "Rent");
    EXPECT_TRUE(!isOnScreen(10) && isOnScreen(12));
    EXPECT_TRUE(FormWinObjIsVisible(window, 10)) << "it keeps its own state while another tab covers it";
    // With the page at index 2 disabled, going on from 340 ends at 339.
    set->tabs->pages[2].isEnabled = false;
    ScriptThread::Step([&] { FoTabActivateNextTab(set); });
    EXPECT_EQ(FOTabGetActiveTab(set), 339);
    // Both changes come from calls, and still each is told as a click with the new tab in d2.
    EXPECT_EQ(clicks, (std::vector<int64_t>{340, 339}));
    // The window holds the addresses of texts and clicks, so it must end before they do.
    ScriptThread::Step([&] { FormWinAbort(window); });
}
