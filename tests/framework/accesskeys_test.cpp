// Alt and a letter mean the same in all windows of transactions, so that a date that is typed by key never
// lands elsewhere, or does something.

#include "host/screen/screenengine/accesskeys.h"

#include "host/books/settingsstore/billingprefs.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/screentext.h"
#include "tests/support/everyform.h"

namespace {

// What the letter leads to in the front window, each with "!" when it acts.
std::vector<std::string> Under(char letter) {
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

using AccessKeysTest = EveryFormTest;

TEST_P(AccessKeysTest, DIsTheDateOrTheShopOfACard) {
    StoreOne();
    const bool isOfCard = GetParam().view == TVIEW_CCARD || GetParam().view == TVIEW_AP_CCREFUND ||
                          GetParam().view == TVIEW_BILLCCARD;
    const char* const labels = isOfCard ? "PURCHASED FROM" : "(Adjustment )?D(ate|ATE)";
    EXPECT_THAT(Under('D'), testing::ElementsAre(testing::MatchesRegex(labels)));
}
ON_EVERY_FORM(AccessKeysTest);
ON_FORMS_OF_RECORDS(AccessKeysTest);

// Windows that record under a date without showing a transaction.
TEST_F(BillTest, DIsAlsoTheDateOfWhatIsRecordedFromAList) {
    const std::pair<const char*, const char*> dates[] = {{"Pay Bills", "Date"},
                                                         {"pay_sales_tax", "Check Date"},
                                                         {"adjust_sales_tax", "Adjustment Date"},
                                                         {"finance_charges", "Assessment Date"}};
    BillingPrefs::SetPercentageRate(String2Bal("18"));
    for (const auto& [window, date] : dates) {
        user.Open(window);
        ASSERT_EQ(user.Message(), "");
        EXPECT_THAT(Under('D'), testing::ElementsAre(date)) << window;
        ScriptThread::Step([] { FormWinAbort(FrontFormWindow()); });
    }
}

}  // namespace
