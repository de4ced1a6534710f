// What the form engine is answered for its events, and with which arguments the operations are called.

#include <gmock/gmock.h>

#include "src/framework/transactionform.h"

namespace {

// A form that does no work: it notes which operation was called with which arguments, and returns
// either the adjustable answer or a fixed, easily recognised number. FormProc and TableProc are
// thus tested for how they unpack a message and pack the result.
struct Form : CTransactionForm {
    Form() : CTransactionForm(nullptr) {}
    bool answer = true;
    std::string heard;

    // The comma operator adds the word to the log and then returns the answer. Other overrides use
    // it the same way to return a number of their own.
    bool Hear(const std::string& what) { return heard += what + " ", answer; }

    bool OnCreate(FormWinTag*, int64_t data) override { return Hear("create " + std::to_string(data)); }
    bool OnLock() override { return answer; }
    bool OnIsEditable(uint8_t*) override { return answer; }
    bool OnIsFormDirty() override { return answer; }
    FormSaveReturnType OnSave(int16_t button) override { return Hear("save " + std::to_string(button)), -5; }
    FormQueryCloseActionType OnQueryClose(int16_t button, bool force) override {
        return Hear("leave " + std::to_string(button) + (force ? " forced" : "")), kStay;
    }
    // Gives back two values, one through the pointer and one as the result, which FormProc has to
    // fit into a single number.
    FormClickReturnType OnObjClick(int16_t object, int64_t, int64_t, int16_t* button) override {
        Hear("click " + std::to_string(object));
        *button = -2;
        return kClickRecordAndRestart;
    }
    bool OnValidateField(int16_t object, FormObjTag*, const void*, bool mayTell, bool byUser) override {
        return Hear("check " + std::to_string(object) + (mayTell ? " aloud" : "") + (byUser ? " typed" : ""));
    }
    bool OnDatePickDateClicked(int16_t, DateType32*) override { return Hear("date"); }
    bool OnGetFieldCustomStaticText(int16_t, Util::TString& text) override { return text = "EUR", answer; }

    bool OnTableIsEditable(TevraTableTag*, int64_t row, int16_t column) override {
        return Hear("edit " + std::to_string(row) + "/" + std::to_string(column));
    }
    int32_t OnTableGetStrings(TevraTableTag*, void* buffer, int64_t row) override {
        return Hear("bind " + std::to_string(row) + " to " + std::to_string(int64_t(buffer))), 7;
    }
    bool OnTableClearStringBuffer(TevraTableTag*, void*) override { return answer; }
    void OnTableFreeStringBuffer(TevraTableTag*, void*) override { Hear("free"); }
    void OnTableValidateFieldFailed(TevraTableTag*, int16_t column, HRESULT code) override {
        Hear("refused " + std::to_string(column) + ":" + std::to_string(code));
    }
    int16_t OnTableGetSelectionListWidth(TevraTableTag*, int64_t row, int16_t column) override {
        return Hear("width " + std::to_string(row) + "/" + std::to_string(column)), -3;
    }
    bool OnTableFooterIsEditable(TevraTableTag*) override { return answer; }
};

struct Events : testing::Test {
    Form form;
    FormWinTag window;
    TevraTableTag table;

    // Wires up what the engine would: the window finds the form through refCon, and the table
    // finds the window through the manager they share. Current row 4 is there for messages that
    // carry no row.
    Events() {
        window.refCon = &form;
        window.manager = new FormMgrTag;  // it goes with the window
        window.manager->window = &window;
        table.manager = window.manager;
        table.currentRow = 4;
    }
    int64_t Send(int32_t event, int16_t object = 0, int64_t d1 = 0, int64_t d2 = 0) {
        return CTransactionForm::FormProc(&window, FormEventType(event), nullptr, object, d1, d2);
    }
    int64_t Tell(int32_t message, int64_t w = 0, int64_t l = 0) {
        return CTransactionForm::TableProc(&table, PopMsgTag(message), w, l);
    }
    // Takes the log and empties it, so each check sees what came since the last one.
    std::string Heard() { return std::exchange(form.heard, ""); }
};

// Both answers are tried, because the sense differs by event: for some a refusal is 1, for 14 and
// 99 an acceptance is. Tell(100) gives 1 and Send(174) gives 0 whatever the form says.
TEST_F(Events, AnswerOneForARefusalWhereTheEngineAsksSo) {
    for (bool isAccepted : {true, false}) {
        form.answer = isAccepted;
        EXPECT_EQ(Send(0), !isAccepted);
        EXPECT_EQ(Send(88), !isAccepted);
        EXPECT_EQ(Send(86), !isAccepted);
        EXPECT_EQ(Send(11), !isAccepted);
        EXPECT_EQ(Tell(95), !isAccepted);
        EXPECT_EQ(CTransactionForm::TableFooterProc(&table, PopMsgTag(95), 0, 0), !isAccepted);
        EXPECT_EQ(Send(14), isAccepted);
        EXPECT_EQ(Tell(99), isAccepted);
        EXPECT_EQ(Tell(100), 1);
        EXPECT_EQ(Send(174), 0);
    }
}

TEST_F(Events, CarryButtonCodesInTheUpperHalf) {
    // The upper 16 bits are a signed button code: 0xFFFB is -5 and 0xFFF4 is -12. Event 3 has it
    // in the second word, event 58 in the first, where the second tells whether closing is forced.
    EXPECT_EQ(Send(3, 0, 0, 0xFFFB0000), -5);
    EXPECT_EQ(Send(58, 0, 0xFFF40000, 0), kStay);
    EXPECT_EQ(Send(58, 0, 0, 1), kStay);
    EXPECT_EQ(Heard(), "save -5 leave -12 leave 0 forced ");
    // The way back is packed alike: 0xFFFE above is the button -2 that OnObjClick wrote, 0xFFFC
    // below is the click result it returned.
    EXPECT_EQ(Send(13, 63), int32_t(0xFFFEFFFC));
    // The two halves are separate flags. 0x10000 sets the upper one, so the form may tell; 1 sets
    // the lower one, so the user has typed.
    Send(11, 3, 0x10000);
    Send(11, 4, 1);
    EXPECT_EQ(Heard(), "click 63 check 3 aloud check 4 typed ");
}

TEST_F(Events, OfTablesArriveWithTheirWordsInPlace) {
    // Row 2 comes in the first word and the buffer in the second; 99 is only a number to recognise
    // and is never used as an address.
    EXPECT_EQ(Tell(13, 2, 99), 7);
    // This message brings the column alone, so the row is the table's current one: "4/8".
    EXPECT_EQ(Tell(69, 8), -3);
    Tell(95, 1, 5);
    // The code comes first and the column second. Read as a signed 32-bit number, 0x80041022 is
    // -2147217374.
    Tell(118, int32_t(0x80041022), 6);
    Tell(100, 99);
    EXPECT_EQ(Heard(), "bind 2 to 99 width 4/8 edit 1/5 refused 6:-2147217374 free ");
}

TEST_F(Events, FillATextOnlyWhenThereIsOne) {
    Util::TString text;
    // The second word is the address of the text to fill. When it is 0 the answer is 0, although
    // the form would have accepted.
    EXPECT_EQ(Send(178, 1, 0, int64_t(&text)), 1);
    EXPECT_STREQ(text, "EUR");
    EXPECT_EQ(Send(178, 1, 0, 0), 0);
}

TEST_F(Events, OfNobodyAndUnknownOnesAreAnsweredZero) {
    // Numbers without a handler give 0 while the form is still attached and would say yes.
    for (int32_t event : {-1, 1, 200, 5000}) EXPECT_EQ(Send(event) + Tell(event), 0) << event;
    // Without a form behind the window even known events give 0, for the table as well, since it
    // finds the form through the same window. The empty log shows that no operation was called.
    window.refCon = nullptr;
    for (int32_t event : {0, 13, 14, 88, 201}) EXPECT_EQ(Send(event), 0) << event;
    for (int32_t message : {95, 100}) EXPECT_EQ(Tell(message), 0) << message;
    EXPECT_EQ(Heard(), "");
}

}  // namespace
