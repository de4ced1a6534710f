// Alt and a letter mean the same in all windows of transactions, so that a date that is typed by key never
// lands elsewhere, or does something.

#include "host/screen/screenengine/accesskeys.h"

#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/screentext.h"
#include "tests/support/everyform.h"

namespace {

struct AccessKeysTest : EveryFormTest {
    // What the letter leads to, each with "!" when it acts.
    static std::vector<std::string> Under(char letter) {
        std::vector<std::string> found;
        ScriptThread::Step([&] {
            FormWinTag* window = FrontFormWindow();
            SettleAccessKeys(window);
            for (const auto& button : window->bar->GetButtons()) {
                if (AccessKeyOf(button.label) == letter)
                    found.push_back("!" + ScreenText::Plain(button.label.c_str()));
            }
            for (const FormObjTag* object : ScreenText::ObjectsInSight(window)) {
                if (object->type == ObjectType::kHtml || AccessKeyOf(object->title) != letter) continue;
                const bool acts = object->type == ObjectType::kButton || object->IsSwitch();
                found.push_back((acts ? "!" : "") + ScreenText::Plain(object->title.c_str()));
            }
        });
        return found;
    }
};

TEST_P(AccessKeysTest, DIsTheDate) {
    StoreOne();
    EXPECT_THAT(Under('D'),
                testing::ElementsAre(testing::MatchesRegex("(Adjustment )?D(ate|ATE)|PURCHASED FROM")));
}
ON_EVERY_FORM(AccessKeysTest);
ON_FORMS_OF_RECORDS(AccessKeysTest);

}  // namespace
