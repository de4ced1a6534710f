// What a receipt says, by its template.

#include "host/documents/templatedesigns/formprinting.h"
#include "host/documents/templatedesigns/paymentreceipt.h"
#include "src/receivables/recvpmts.h"
#include "tests/payments/paymentstest.h"
#include "tests/support/printedtext.h"

namespace {

// Stores a receipt template with its own title and with one column switched off, then prints a
// payment with it and reads the PDF back as text, to show that the template chosen at the first
// print also counts afterwards.
TEST_F(Payments, TheFirstReceiptOffersTheTemplatesAndTheChosenOneCounts) {
    ScriptThread::Step([] {
        CPaymentReceiptStyle style(nullptr);
        style.GetFieldManager()->GetFieldByID(STYLE_TITLE)->SetTitle("Thank You");
        style.GetFieldManager()->GetColumnFieldByID(1)->SetPrintOn(false);
        style.m_Write("Friendly");
    });
    PayByCheck("290");
    const auto& form = *static_cast<CReceivePaymentsForm*>(FormWinGetRefCon(FrontFormWindow()));
    user.Click("Print");
    user.Answer("Choose a Template");
    user.Type("Template", "Friendly");
    user.Click("OK");

    ScriptThread::Step([&] { EXPECT_TRUE(WriteFormPDF(form.Payment(), PathOf("receipt.pdf").c_str())); });
    const std::string text = PrintedText(PathOf("receipt.pdf"));
    EXPECT_THAT(text, testing::ContainsRegex("Thank You|THANK YOU"));
    // Of the 290 paid, 100 went to the first charge, so the second gets 190. With column 1 not
    // printed, the line starts with the 2.
    EXPECT_THAT(text, testing::ContainsRegex("\n *2 +190.00"));
    user.Click("Preview");
    EXPECT_EQ(user.Message(), "");
    user.Close();
}

}  // namespace
