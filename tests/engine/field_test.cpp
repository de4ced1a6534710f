// Typing into fields, choosing and clicking: what is asked, what is stored, and how values read.

#include <gtest/gtest.h>

#include "host/screen/screenengine/boundvalue.h"
#include "host/screen/screenengine/picklist.h"
#include "tests/engine/windowtest.h"

namespace {

using FieldTest = WindowTest;

TEST_F(FieldTest, IsStoredWhenItIsLeft) {
    Open();
    form.TakeLog();
    user.Type("Amount", "12.5");
    // Each entry is event/field. Focus goes from field 1 to 2 and, after the typing, on to 3: 11/2
    // is the check before storing, and 15/2 tells that the value has changed.
    EXPECT_EQ(form.TakeLog(), "12/1 10/2 106/2 86/2 36/2 11/2 15/2 12/2 10/3 99/3");
    EXPECT_EQ(form.amount.value, BalCreate(0, 12, 50));
    EXPECT_EQ(user.Field("Amount"), "12.50");
    user.Type("Amount", "12.50");  // its owner hears that what stood there was chosen
    EXPECT_EQ(form.amount.stored, 2);
    // The same value is stored a second time, but since nothing has changed the form isn't told of
    // a change.
    EXPECT_EQ(form.TakeLog().find("15/2"), std::string::npos);
}

TEST_F(FieldTest, IsNotEditedWithoutTheFormsLeave) {
    Open();
    // For this question 1 means no, although its name suggests the reverse.
    form.answers[kFormIsEditable] = 1;
    EXPECT_THROW(user.Type("Memo", "rent"), User::Error);
    form.answers[kFormIsLocked] = 1;  // locked already, so it is not asked
    user.Type("Memo", "rent");
    EXPECT_EQ(form.memo.value, "rent");
}

TEST_F(FieldTest, KeepsFocusAndTextWhenItIsRefused) {
    Open();
    user.Type("Memo", "rent");
    // Only puts the text into the field; the attempts to move the focus below are what try to
    // store it.
    ScriptThread::Step([this] { Input::Type(Object(3), "wrong"); });
    form.answers[kFormValidateField] = 1;
    form.TakeLog();
    ScriptThread::Step([this] { Input::Focus(Object(1)); });
    // The form's refusal ends it at the check, and the bound value is never asked.
    EXPECT_EQ(form.TakeLog(), "11/3");
    form.answers.clear();
    form.memo.refusal = kErrBadArgument;
    ScriptThread::Step([this] { Input::Focus(Object(1)); });
    // Now the form agrees and the bound value refuses, which the form hears as 131/3.
    EXPECT_EQ(form.TakeLog(), "11/3 131/3");
    // The button can't take effect while field 3 holds on to the focus, so the window stays open.
    user.Click("51");
    EXPECT_FALSE(form.isDestroyed);
    EXPECT_EQ(FormWinGetCurObj(form.window), 3);
    EXPECT_EQ(user.Field("Memo"), "wrong");
    EXPECT_EQ(form.memo.value, "rent");
}

TEST_F(FieldTest, ShowsTheOldValueAgainWhenTheFormPutsItBack) {
    Open();
    user.Type("Memo", "rent");
    // The form puts the old value back from inside the check, while the field is in the middle of
    // being left.
    form.acts[kFormValidateField] = [this] { Object(3)->procedure(Object(3), kObjMsgRevert, 0, 0); };
    form.TakeLog();
    user.Type("Memo", "wrong");
    // There is no 15/3, because after the revert no change is left to tell of. Unlike after a
    // refusal, the focus moves on to field 4.
    EXPECT_EQ(form.TakeLog(), "12/4 10/3 106/3 86/3 36/3 11/3 12/3 10/4 99/4");
    EXPECT_EQ(user.Field("Memo"), "rent");
}

TEST_F(FieldTest, SaysWhyATextIsNoValue) {
    Open();
    user.Type("Date", "yesterday");
    user.ExpectMessage("\"yesterday\" is not a date");
    user.Answer("OK");
    EXPECT_EQ(FormWinGetCurObj(form.window), 1);
    // The user types the month first, while CreateDate takes the day first.
    user.Type("Date", "2/28/2026");
    EXPECT_EQ(form.date.value, CreateDate(28, 2, 2026));
    // One day on from 28 February 2026 is 1 March, as that year has no leap day.
    ScriptThread::Step([this] { Input::PickDate(Object(1), 1); });
    EXPECT_EQ(user.Field("Date"), DateToString(CreateDate(1, 3, 2026)).c_str());
}

TEST_F(FieldTest, ATextFromTheFormCountsAsTypedButNotForCancel) {
    Open();
    ScriptThread::Step([this] { FormWinSetObjTitle(form.window, 3, "prefilled"); });
    user.Click("Cancel");
    // Cancel drops the text without storing it, although leaving the field would have stored it.
    EXPECT_EQ(form.memo.stored, 0);
    EXPECT_TRUE(form.isDestroyed);
}

TEST_F(FieldTest, ATextFromTheFormNeedsLeaveToBeStoredLikeAnyOther) {
    Open();
    // Sets the text and validates in one step, so both attempts differ only in what the form
    // answers.
    const auto fillIn = [this] {
        FormWinSetObjTitle(form.window, 3, "prefilled");
        FormWinValidateCurObj(form.window);
    };
    form.answers[kFormIsEditable] = 1;
    ScriptThread::Step(fillIn);
    // Without leave the text is not kept waiting in the field either: the field is empty again.
    EXPECT_EQ(user.Field("Memo"), "");
    EXPECT_EQ(form.memo.stored, 0);
    form.answers.clear();
    ScriptThread::Step(fillIn);
    EXPECT_EQ(form.memo.value, "prefilled");
}

TEST_F(FieldTest, ACheckBoxStoresBeforeItsClickIsTold) {
    Open();
    form.TakeLog();
    user.Click("To be printed");
    // The value is checked and stored at 11/4 and 15/4, and only then is the click told at 13/4,
    // so a form that acts on the click finds the new value.
    EXPECT_EQ(form.TakeLog(), "67/4 106/4 86/4 11/4 15/4 13/4 12/1 10/4");
    EXPECT_TRUE(form.toPrint.value);
    form.toPrint.refusal = kErrBadArgument;
    user.Click("To be printed");
    // With the storing refused, 131/4 takes the place of 15/4 and the click isn't told at all; the
    // box goes back to its mark.
    EXPECT_EQ(form.TakeLog(), "67/4 106/4 86/4 11/4 131/4");
    EXPECT_EQ(user.Field("To be printed"), "Yes");
    // Leaves a text in field 2 that can't be stored, so the click on the box has to deal with that
    // first.
    ScriptThread::Step([this] { Input::Type(Object(2), "no amount"); });
    user.Click("To be printed");
    user.Answer("OK");
    EXPECT_EQ(user.Message(), "") << "it complains once";
}

TEST_F(FieldTest, AFormHearsOfKeysAndExplainsItsFields) {
    Open();
    form.TakeLog();
    user.Press('x');
    EXPECT_EQ(form.TakeLog(), "36/1 99/1");
    // Without the form's word that it has a tip, there is no text for the field.
    ScriptThread::Step([this] { EXPECT_TRUE(TipOf(Object(2)).IsEmpty()); });
    form.answers[kFormHasToolTip] = 1;
    form.TakeLog();
    ScriptThread::Step([this] { TipOf(Object(2)); });
    // The form is asked about field 2 in three steps once it has said yes.
    EXPECT_EQ(form.TakeLog(), "155/2 172/2 173/2");
}

TEST_F(FieldTest, ShowsAValueThatItsOwnerChanges) {
    Open();
    // Goes past the field and straight to the bound value, and the field has to follow without
    // being entered.
    ScriptThread::Step([this] { form.memo.Set("from elsewhere", CBFunctor0()); });
    EXPECT_EQ(user.Field("Memo"), "from elsewhere");
}

// --- How values read ---

struct TextCase {
    int16_t kind;
    int32_t format;
    const char* typed;
    const char* shown;  // null: not a value
};

template <class T>
void ExpectTexts(std::initializer_list<TextCase> cases) {
    // Each text is read, stored and shown again, so a case covers the whole way in and out. The
    // type T decides how much room the value has.
    for (const TextCase& each : cases) {
        T variable{};
        BoundValue value(each.kind, &variable);
        FormObjTag field;
        field.kind = each.kind;
        field.format = each.format;
        FieldValue typed;
        bool isRead = value.ReadText(each.typed, field, typed);
        EXPECT_EQ(isRead, each.shown != nullptr) << each.typed;
        // A text that is no value has nothing to store, and a null can't be compared with what is
        // shown.
        if (!isRead || !each.shown) continue;
        value.Store(typed, CBFunctor0());
        EXPECT_STREQ(value.GetText(field), each.shown) << each.typed;
    }
}

TEST(BoundValue, ReadsBackWhatItShows) {
    // An empty text counts as a value and stays blank. A percent sign is refused unless the format
    // allows it, and kFormatPercent adds it to a bare 7.5.
    ExpectTexts<BalType>({
        {kFieldAmount, 0, "1250", "1,250.00"},
        {kFieldAmount, 0, "-3.5", "-3.50"},
        {kFieldAmount, kFormatNoSign, "-3.5", "3.50"},
        {kFieldAmount, kFormatSignReversed, "3.5", "3.50"},
        {kFieldAmount, kFormatZeroBlank, "0", ""},
        {kFieldAmount, 0, "", ""},
        {kFieldAmount, 0, "5%", nullptr},
        {kFieldAmount, kFormatAmountOrPercent, "5%", "5%"},
        {kFieldAmount, kFormatPercent, "7.5", "7.5%"},
        {kFieldAmount, 0, "1x", nullptr},
        {kFieldQuantity, 0, "2.125", "2.125"},
        {kFieldUnitPrice, 0, "0.0125", "0.0125"},
    });
    // Half an hour is 30 minutes, so 8.5 reads as 8:30, while 75 minutes are refused and not
    // carried over into the next hour.
    ExpectTexts<TimeType>({{kFieldHours, 0, "8:30", "8:30"},
                           {kFieldHours, 0, "8.5", "8:30"},
                           {kFieldHours, 0, "8:75", nullptr}});
    ExpectTexts<int32_t>({{kFieldNumber, 0, "1200", "1200"}, {kFieldNumber, 0, "1.5", nullptr}});
    // The size of the variable sets the limit: 255 still fits into one byte, 256 doesn't and is
    // refused.
    ExpectTexts<uint8_t>({{kFieldNumber, 0, "255", "255"}, {kFieldNumber, 0, "256", nullptr}});
    // Five characters hold four letters and the closing zero, so a longer text is cut and not
    // refused.
    ExpectTexts<char[5]>({{kFieldText, 0, "Memo", "Memo"}, {kFieldText, 0, "Memos", "Memo"}});
    ExpectTexts<char[8]>({{kFieldText, 0, "Invoice", "Invoice"}});  // as long as a Util::TString
}

TEST(BoundValue, KnowsWhatItIsTiedTo) {
    // The two numbers lie side by side, so storing a choice with more than two bytes would spoil
    // next and show at once.
    struct {
        int16_t chosen = 1, next = 5;
    } numbers;
    BoundValue choice(kFieldPickList, &numbers.chosen);
    choice.Store(choice.FromNumber(3), CBFunctor0());
    EXPECT_EQ(numbers.chosen, 3);
    EXPECT_EQ(numbers.next, 5);
    EXPECT_TRUE(choice.FitsKind());
    // The type behind the pointer has to suit the kind of field: a small number can't hold a date,
    // and below, a float can't hold an amount.
    EXPECT_FALSE(BoundValue(kFieldDate, &numbers.chosen).FitsKind());
    TestValue<float> rate;
    const std::unique_ptr<FOBinder<float>> binder(rate.NewBinder());
    EXPECT_FALSE(BoundValue(kFieldAmount, binder.get()).FitsKind());
}

TEST(BoundValue, KeepsEveryDigitOfARate) {
    TestValue<float> rate;
    std::unique_ptr<FOBinder<float>> binder(rate.NewBinder());
    BoundValue value(kFieldNumber, binder.get());
    FormObjTag field;
    FieldValue typed;
    // A float keeps about seven significant digits, so these texts must come back exactly as
    // typed, with no places cut off and no stray digits added.
    for (const char* text : {"0.0067431", "1.25", "148.62"}) {
        ASSERT_TRUE(value.ReadText(text, field, typed));
        EXPECT_EQ(value.Store(typed, CBFunctor0()), kOk);
        EXPECT_STREQ(value.GetText(field), text);
    }
    EXPECT_FALSE(value.ReadText("12%", field, typed));
}

}  // namespace
