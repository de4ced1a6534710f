// A window that was opened with values and that nobody has touched yet is neither saved by a slip of the
// finger nor left for the next one.

#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/keycodes.h"
#include "src/edit/initvalues.h"
#include "src/framework/transactionkeys.h"
#include "tests/framework/transferwindow.h"

namespace {

// Asks the reset and key handlers the same questions of one window three times: empty, with preset
// values, and after the user has typed. Only the middle state changes the answers. The second test
// sends key codes to the form and watches which transfer it shows.
TEST_F(FormTest, AnUntouchedPrefilledWindowTakesPreviousAsReset) {
    TransferWindow* form = Open(0);
    CTransaction* transaction = form->GetTransaction();
    auto answers = [transaction] {
        std::string text;
        // Four digits for the buttons come first, then four for the commands, in the order of the
        // two lists.
        for (int16_t object : {kObjRevert, kObjNext, kObjPrevious, kObjOk})
            text += std::to_string(TxnHandleResetObj(transaction, object, kResetSilent));
        for (const char* command : {"kxw:clear", "kxw:next", "kxw:prev", "kxw:save"})
            text += std::to_string(TxnHandleNavBarResetObj(transaction, command, kResetSilent));
        return text;
    };
    int16_t enter = kKeyEnter;
    KeyEvenInfoTag key{&enter};
    EXPECT_EQ(answers(), "10001000");
    EXPECT_FALSE(TxnHandleKey(form->GetHFormWin(), transaction, &key));

    transaction->SetInitValues(new TEditInitValueInfo(CName(), checking));
    // Against 10001000, the previous button and kxw:prev now answer 1 like the reset, and the next
    // button answers 2. OK and kxw:save stay at 0, while Enter is now taken by the handler.
    EXPECT_EQ(answers(), "12101010");
    EXPECT_TRUE(TxnHandleKey(form->GetHFormWin(), transaction, &key));

    // One typed value makes the window the user's own, and all answers return to those of an
    // ordinary one.
    user.Type("Amount", "5.00");
    EXPECT_EQ(answers(), "10001000");
    EXPECT_FALSE(TxnHandleKey(form->GetHFormWin(), transaction, &key));
}

TEST_F(FormTest, KeysRunTheCommandsOfTheWindow) {
    Store("10.00");
    TransferWindow* form = Open(0);
    auto press = [form](int16_t code) {
        bool isUsed = false;
        ScriptThread::Step([&] {
            KeyEvenInfoTag key{&code};
            isUsed = form->OnBeforeKey(&key);
        });
        return isUsed;
    };
    // The first key goes back to the stored transfer, the second forward to the empty one.
    EXPECT_TRUE(press(338));
    EXPECT_EQ(user.Field("Amount"), "10.00");
    EXPECT_TRUE(press(336));
    EXPECT_EQ(user.Field("Amount"), "");
    EXPECT_FALSE(press(326)) << "a transfer is not printed later";
    EXPECT_FALSE(press(327));
}

}  // namespace
