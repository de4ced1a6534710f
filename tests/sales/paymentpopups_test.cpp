// The small windows that ask for payment method and card.
#include "src/sales/paymentpopups.h"

#include "host/books/catalogmodel/paymeth.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/base/scriptthread.h"
#include "host/ground/base/window.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/listobject.h"
#include "host/screen/screenengine/view.h"
#include "host/services/carddesk/onlinepayment.h"
#include "src/sales/invoice.h"
#include "tests/support/salestest.h"

using namespace KxEnumerations;

namespace {

// Shows the payment method chooser and the card window in script steps, then works them as a user
// and reads back what was chosen. The popups get their data through the shared state, which a test
// either initialises or fills with its sale and card form before showing one. The last test needs
// no window and asks directly whether the card tip is due. Merchant services outlive a single
// test, so TearDown resets them before the base cleans up.
struct PaymentPopups : SalesTest {
    PaymentPopupState state;

    static CPayMeth MakeMethod(const char* name, PayMethTypeType type) {
        CPayMeth method;
        method.SetName(name);
        method.SetType(type);
        EXPECT_TRUE(method.Save());
        return method;
    }
    void TearDown() override {
        GetMerchantServices() = {};
        SalesTest::TearDown();
    }
};

TEST_F(PaymentPopups, TheChooserOffersTheCompanysOwnMethods) {
    MakeMethod("Gift Voucher", kPayGiftCard);
    const CPayMeth store = MakeMethod("Store Card", kPayOtherCard);
    ScriptThread::Step([this] { ShowPaymentMethodChooser(InitPaymentPopupState(&state), 40, 60); });
    // Two methods were made, but the one of the gift card type is left out of the list.
    EXPECT_EQ(ListTexts(FormWinGetObjHandle(FrontFormWindow(), 14404), kListRow, 1),
              std::vector<std::string>{"Store Card"});
    user.Click("OK");  // chooses none
    // OK with nothing selected gives -1, which can't be mistaken for a record number.
    EXPECT_EQ(GetChosenPaymentMethodIndex(), -1);

    ScriptThread::Step([this] { ShowPaymentMethodChooser(&state, 40, 60); });
    // A click on the row is enough to choose and close, without OK. The result is the record
    // number of the method, not its place in the list.
    user.Click("Store Card");
    EXPECT_EQ(FrontFormWindow(), nullptr);
    EXPECT_EQ(GetChosenPaymentMethodIndex(), store.GetRecNum());
}

TEST_F(PaymentPopups, TheCardWindowFillsInTheSale) {
    MakeMethod("Store Card", kPayOtherCard);
    CInvoiceUI* form = OpenInvoice();
    CMASParentFormUI card(&form->Sale(), form, 0, 0, 0, 0, 0, 0);
    // The state holds plain addresses, so the sale and the card form must live as long as the
    // popups that use them.
    state.cashSale = &form->Sale();
    state.cardForm = &card;
    for (bool ownTypes : {false, true}) {
        SetPaymentPopupCustomTypeMode(ownTypes);
        ScriptThread::Step([this] { ShowCardSavePopupForCashSale(&state, -5, 60); });
        RECT place;
        ASSERT_TRUE(GetWindowRect(FrontFormWindow()->handle, &place));
        // The window was asked for at -5, which is off the left edge, and is moved in to 0.
        EXPECT_EQ(place.left, 0);
        // With custom types on, the company's own method is offered and Visa is not; with them
        // off, Visa is offered and Cash is not.
        if (ownTypes) {
            EXPECT_THROW(user.Choose("PAYMENT", "Visa"), User::Error);
            user.Choose("PAYMENT", "Store Card");
        } else {
            EXPECT_THROW(user.Choose("PAYMENT", "Cash"), User::Error);
            user.Choose("PAYMENT", "Visa");
            user.Type("CARD NUMBER", "4111 1111 1111 1111");
        }
        user.Click("Done");
    }
    // Both passes write to the same sale, so Store Card from the second replaces Visa from the
    // first.
    EXPECT_STREQ(form->Sale().GetPaymentMethod().GetName(), "Store Card");
}

TEST_F(PaymentPopups, TheTipAboutCardsEndsWithTheFirstPayment) {
    EXPECT_EQ(ShouldShowCardPaymentFtu(), 0);
    GetMerchantServices().paymentsAccount = "approved";
    PrefGetPrefHandle()->WriteDBPreferences("PAYMENTSERVICES.SPATRANSACTIONCOUNT", "0x2");
    // Each pass adds a payment before it asks, so the tip is still due after the first and the
    // second payment and gone after the third.
    for (int expected : {1, 1, 0}) {
        Sql("INSERT INTO abmc_ar_credit_card_payment DEFAULT VALUES").Run();
        EXPECT_EQ(ShouldShowCardPaymentFtu(), expected);
    }
}

}  // namespace
