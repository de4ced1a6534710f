// What the Edit menu and the strip do with a whole transaction, in the window of every kind.

#include "host/screen/screenengine/input.h"
#include "src/edit/menucommands.h"
#include "tests/support/bookrules.h"
#include "tests/support/everyform.h"

namespace {

struct Whole : EveryFormTest {
    void Say(const std::string& what) { printf("@@ %s: %s\n", GetParam().name, what.c_str()); }
    void Drain() {
        for (int n = 0; n < 4 && FrontMessageBox(); ++n) {
            Say("msg " + user.Message().substr(0,110));
            ScriptThread::Step([] { AnswerMessageBox(FrontMessageBox(), 0); });
        }
    }
    void Do(const std::string& what) {
        try { user.Click(what); } catch (User::Error& e) { Say(std::string("ERR ") + std::string(e.what()).substr(0,100)); }
        Drain();
    }
    void State(const char* at) {
        Say(std::string(at) + " [" + (FrontFormWindow() ? FrontFormWindow()->title.c_str() : "none") + "] rec " + (FrontFormWindow() ? std::to_string(RecNum()):"") + " n=" + std::to_string(Stored().size()) + " " + Balances());
        Audit(at);
    }
};
TEST_P(Whole, Paste) { StoreOne(); State("stored"); Do("393"); Do("127"); State("pasted"); Do("Previous"); State("prev"); Do("Next"); State("next");}
TEST_P(Whole, Delete) { StoreOne(); Do("135"); State("deleted"); }
TEST_P(Whole, Void) { StoreOne(); Do("329"); Do("Save & Close"); State("voided"); }
TEST_P(Whole, New) { StoreOne(); Do("133"); State("new"); Do("Previous"); State("prev"); }
TEST_P(Whole, History) { StoreOne(); Do("143"); State("history"); }
TEST_P(Whole, Find) { StoreOne(); Do("311"); State("find"); if (GetParam().view == TVIEW_BILL) Say(user.Window()); Do("Open"); State("found"); }
TEST_P(Whole, Memorize) { StoreOne(); Do("137"); State("memo");
  if (!FrontFormWindow()->isModal) return;
  user.Type("Name", "Again"); Do("Save"); user.Close(); Drain(); user.Open("memorized_list"); Do("Again"); Do("Use"); State("used"); Do("Save"); State("saved"); }
ON_EVERY_FORM(Whole);
ON_FORMS_OF_RECORDS(Whole);
}  // namespace
