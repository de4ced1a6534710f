// What only the card service brings about: a sign-up under way, and open authorisations.

#include "host/books/commonkit/moneytext.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/cardpaymentdata.h"
#include "host/documents/postingmodel/receivedpayment.h"
#include "host/ground/base/scriptthread.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/view.h"
#include "src/receivables/availableauthorizations.h"
#include "tests/support/salestest.h"

namespace {

// Drives the payment window and the authorisation dialog through the simulated user, and makes the
// customers and payments they need directly in the posting model. The helpers save what they make,
// so a test can look for it in a window opened afterwards. Pay reads the record number before
// Destroy, since the payment is not to be touched after that.
struct CardService : SalesTest {
    static bool IsShown(int16_t objId) {
        const FormObjTag* object = FormWinGetObjHandle(FrontFormWindow(), objId);
        return object && object->IsShown();
    }
    static CName NewCustomer(const char* name) {
        CName customer;
        customer.SetName(name);
        customer.SetType(KxEnumerations::kNameCustomer);
        EXPECT_TRUE(customer.Save());
        return customer;
    }
    static uint32_t Pay(const CName& customer, bool isAuthorization) {
        CReceivedPayment* payment = nullptr;
        CReceivedPayment::Create(new TXNConfirm, &payment);
        payment->SetName(customer);
        payment->SetAmount(String2Bal("40"));
        payment->GetCardData()->SetIsOpenAuthorization(isAuthorization);
        EXPECT_EQ(payment->SaveKeepEditing(true), kOk);
        const uint32_t recNum = payment->GetRecNum();
        payment->Destroy();
        return recNum;
    }
};

TEST_F(CardService, TheSignUpBarStaysAwayOnceItIsDeclined) {
    constexpr int16_t kBoarded = 1, kTurnOn = 14316, kFinishSetup = 14335;
    PrefGetPrefHandle()->SetNuvekStatus(kBoarded);
    user.Open("Receive Payments");
    EXPECT_TRUE(IsShown(kTurnOn));
    EXPECT_FALSE(IsShown(kFinishSetup));
    // These two clicks decline the sign-up. The bar goes at once, and the second opening below
    // shows that the answer outlives the window.
    user.Click("14329");
    user.Click("14331");
    EXPECT_FALSE(IsShown(kTurnOn));
    user.Close();

    user.Open("Receive Payments");
    EXPECT_FALSE(IsShown(kTurnOn));
}

TEST_F(CardService, OnlyTheCustomersOpenAuthorizationsAreOffered) {
    const CName zoe = NewCustomer("Zoe"), yan = NewCustomer("Yan");
    uint32_t open = 0, picked = 0;
    // Zoe gets an ordinary payment besides the authorisation and Yan only an ordinary one, so a
    // check that counted ordinary payments would say yes for Yan too.
    ScriptThread::Step([&] {
        Pay(yan, false);
        Pay(zoe, false);
        open = Pay(zoe, true);
        EXPECT_TRUE(AvailableAuthorizationsDialog::CustomerHasOpenAuthorizations(zoe));
        EXPECT_FALSE(AvailableAuthorizationsDialog::CustomerHasOpenAuthorizations(yan));
    });
    // Execute waits for the dialog's answer, so the clicks come after this step and not inside it.
    // picked is written once OK is clicked, and stays 0 on another answer.
    ScriptThread::Step([&] {
        AvailableAuthorizationsDialog dialog(zoe);
        if (dialog.Execute() == kObjOk) picked = dialog.GetFirstSelectedTxn();
    });
    user.Click("Zoe");
    user.Click("OK");
    EXPECT_EQ(picked, open);
}

}  // namespace
