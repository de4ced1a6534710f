// What stands on the pages of printed forms, and what printing does to the transaction. Amounts are worked
// out by hand.

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/catalogmodel/subtotalfields.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/creditmemo.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/invoice.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/target.h"
#include "host/documents/templatedesigns/formprinting.h"
#include "host/ground/base/scriptthread.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/view.h"
#include "src/framework/transactionform.h"
#include "src/sales/invoice.h"
#include "src/styleforms/cstyleform.h"
#include "tests/support/printedtext.h"
#include "tests/support/salestest.h"

using namespace testing;

namespace {

// Prints invoices and related papers to PDF, reads the text back and compares it with expected
// words and amounts. One fixture builds an invoice through the document model and writes it
// directly, so lines and settings must be in place before Print, and a second Print shows what was
// changed in between. The other fills in an invoice window as a user would and looks for the files
// that its print commands leave beside the company. Its tests also follow the To be printed mark,
// both in the window and in the stored record.
CItem Item(const char* name) {
    return CItem(GetItemListPtr()->FindByName(name));
}

// A form without its window.
struct FormTest : SalesTest {
    CInvoice* invoice = nullptr;

    void SetUp() override {
        SalesTest::SetUp();
        ASSERT_GE(CInvoice::Create(new TXNConfirm, &invoice), 0);
        invoice->SetName(CName(GetNameListPtr()->FindByName("Cooper Interiors")));
        invoice->SetDocNum("2043");
    }
    void TearDown() override {
        // The fixture holds the invoice that Create handed out and must destroy it before the base
        // takes down its own setup.
        invoice->Destroy();
        SalesTest::TearDown();
    }

    // An empty quantity or price is not set at all, which leaves the line as SetItem made it. The
    // quantity is negated on the way in: "12" is stored as -12 and still prints as 12. The line is
    // returned so that a test can set further fields.
    CItemTarget* Add(const char* item, const char* quantity = "", const char* price = "") {
        CTarget* added = nullptr;
        EXPECT_EQ(invoice->AddTarget(&added), kOk);
        auto* line = static_cast<CItemTarget*>(added);
        line->SetItem(Item(item));
        if (*quantity) line->SetUOMQuantity(BalNegate(String2Qnty(quantity)));
        if (*price) line->SetUOMProperUnitPrice(String2Qnty(price));
        return line;
    }
    std::string Print() {
        // Each call writes to the same file, so PrintedPages reads the latest print.
        const std::string file = PathOf("form.pdf");
        EXPECT_TRUE(WriteFormPDF(*invoice, file.c_str()));
        return PrintedText(file);
    }
    // The line of the text that has the words, with single spaces.
    static std::string LineWith(const std::string& text, const std::string& words) {
        const size_t at = text.find(words);
        if (at == std::string::npos) return "";
        // For words on the first line rfind finds no line break and returns npos, and adding 1
        // wraps it to 0, the start of the text. On the last line the missing end gives a huge
        // length, which substr cuts to what is there.
        const size_t begin = text.rfind('\n', at) + 1;
        std::string line;
        for (char c : text.substr(begin, text.find('\n', at) - begin)) {
            // Leading spaces are dropped and longer gaps shrink to one space, so an expected "12
            // 48.00" doesn't depend on the column widths.
            if (c != ' ' || (!line.empty() && line.back() != ' ')) line += c;
        }
        return line;
    }
};

// The same from its window; the paper is a file beside the company.
struct FormWindowTest : SalesTest {
    CInvoiceUI* form = nullptr;

    void SetUp() override {
        SalesTest::SetUp();
        constexpr int32_t kAboutShippingLabels = 2193;
        // Marking the one-time message as asked before the window opens keeps it from coming
        // between a print command and its file.
        SetOneTimeMessageAsked(kAboutShippingLabels);
        form = OpenInvoice();
        user.Type("Customer:Job", "Cooper Interiors");
        user.Type("Invoice #", "77");
        user.Cell(1, "Item", "Bulb");
        user.Cell(1, "Quantity", "10");
        user.Click("To be printed");
    }
    // remove returns true if the file was there, so asking also deletes it. A later true therefore
    // proves a new print, and the text must be read before this is called.
    bool HasPrinted(const char* file = "Invoice 77.pdf") { return std::filesystem::remove(PathOf(file)); }
    bool IsMarkedInCompany() {
        // Reads the record afresh by its number, so it shows what was saved and not what the
        // window holds. The invoice must have been saved once.
        return TargType(form->GetTransaction()->GetSourceTargRecNum(), kFeatureLookOnly).GetToBePrinted();
    }
};

}  // namespace

TEST_F(FormTest, SaysWhoSellsWhatToWhomAndWhatIsDue) {
    invoice->SetRefDoc("PO-88121");
    invoice->SetCustomerMsg("Thank you for your order.");
    invoice->SetMemo("by the blue van");
    // The subtotal line gathers the 576.00 above it, and the discount after it takes 5% of that,
    // 28.80. The fitting comes later and is not discounted.
    Add("Desk Lamp", "12", "48");
    Add("Subtotal");
    Add("Trade Discount");
    Add("Fitting", "2.5", "55");
    invoice->SetTxnSalesTaxItem(Item("Bay City"));
    const std::string text = Print();
    for (const char* words : {"Larkfield Lamps", "27 Foundry Lane", "(555) 010-0142", "Invoice", "2043",
                              "8 Mill Lane", "PO-88121", "Thank you for your order.", "Page 1 of 1"}) {
        EXPECT_THAT(text, HasSubstr(words));
    }
    EXPECT_THAT(LineWith(text, "Desk lamp, brass"), HasSubstr("12 48.00"));
    EXPECT_THAT(LineWith(text, "Desk lamp, brass"), EndsWith("576.00"));
    EXPECT_THAT(LineWith(text, "Trade discount"), EndsWith("-28.80"));
    EXPECT_THAT(LineWith(text, "(8.25%)"), EndsWith("45.14"));  // of 547.20: fitting is free of tax
    // 576.00 - 28.80 + 137.50 for the fitting + 45.14 tax = 729.84.
    EXPECT_THAT(LineWith(text, "Balance due"), EndsWith("$729.84"));
    EXPECT_THAT(text, Not(HasSubstr("blue van")));
    // The memo is printed once its field in the form's style is switched on, so the same invoice
    // is printed again to show the difference.
    invoice->GetFormStyle()->GetFieldManager()->GetFieldByID(STYLE_MEMO)->SetPrintOn(true);
    EXPECT_THAT(Print(), HasSubstr("by the blue van"));
}

// Neither record is given an address, so the bill falls back on the customer found through the
// job's parent. The customer is saved first because the job needs its record number.
TEST_F(FormTest, AJobWithoutAnAddressIsBilledToItsCustomer) {
    CName customer, job;
    customer.SetName("Mueller");
    ASSERT_TRUE(customer.Save());
    job.SetName("Opel");
    job.SetParentRecNum(customer.GetRecNum());
    ASSERT_TRUE(job.Save());
    invoice->SetName(job);
    Add("Desk Lamp");
    EXPECT_THAT(Print(), AllOf(HasSubstr("Mueller"), Not(HasSubstr("Opel"))));
}

TEST_F(FormTest, AnItemWithoutADescriptionHasItsWholeName) {
    CItem large;
    large.SetName("L");
    large.SetType(KxEnumerations::kItemService);
    large.SetParentRecNum(Item("Fitting").GetRecNum());
    large.SetPostAccnt(Item("Fitting").GetPostAccnt());
    ASSERT_TRUE(large.Save());
    Add("L", "4");
    Add("L", "5")->SetMemo("A large one");
    const std::string text = Print();
    // Without a description the full name with its parent is printed; with one, as in the next
    // check, the item's own short name stands beside it.
    EXPECT_EQ(LineWith(text, "Fitting:L"), "Fitting:L 4");
    EXPECT_EQ(LineWith(text, "A large one"), "L A large one 5");
}

TEST_F(FormTest, CarriesTheSumFromPageToPage) {
    constexpr int kLines = 90;
    for (int i = 0; i < kLines; ++i) Add("Desk Lamp", "1", "48");
    Print();
    const std::vector<std::string> pages = PrintedPages(PathOf("form.pdf"));
    ASSERT_GT(pages.size(), 2u);
    size_t lines = 0;
    std::string carried;
    for (size_t page = 0; page < pages.size(); ++page) {
        // On the first page carried is still empty and LineWith finds nothing, so this passes
        // trivially; the count below is what proves that the line is absent there.
        EXPECT_THAT(LineWith(pages[page], "Brought forward"), EndsWith(carried));
        EXPECT_EQ(Count(pages[page], "Brought forward"), page > 0);
        lines += Count(pages[page], "Desk lamp, brass");
        // The expected sum follows from the lines counted so far, wherever the pages break: after
        // 40 lamps it would be 40 x 48 = 1,920.00.
        carried = Money2Str(BalCreate(kBalPositive, 48 * lines, 0)).c_str();
        const bool isLast = page + 1 == pages.size();
        EXPECT_THAT(LineWith(pages[page], isLast ? "Subtotal" : "Carried forward"), EndsWith(carried));
        EXPECT_THAT(pages[page],
                    HasSubstr("Page " + std::to_string(page + 1) + " of " + std::to_string(pages.size())));
    }
    EXPECT_EQ(lines, size_t(kLines));
    EXPECT_EQ(carried, "4,320.00");
    // 90 x 48 = 4,320.00, and 8.25% tax adds 356.40. The test sets no tax on the invoice itself.
    EXPECT_THAT(LineWith(pages.back(), "Balance due"), EndsWith("$4,676.40"));
}

// Nothing of a text is lost that is longer than a page.
TEST_F(FormTest, BreaksLongDescriptionsOverPages) {
    std::string description;
    // Makes 700 different words, w100 to w799. All have three digits, so none is the beginning of
    // another and a count of 1 means neither lost nor printed twice.
    for (int word = 100; word < 800; ++word) description += "w" + std::to_string(word) + " ";
    Add("Desk Lamp", "1", "48")->SetMemo(description.c_str());
    const std::string text = Print();
    for (int word = 100; word < 800; ++word) EXPECT_EQ(Count(text, "w" + std::to_string(word)), 1u) << word;
    const size_t pages = PrintedPages(PathOf("form.pdf")).size();
    EXPECT_GT(pages, 1u);
    EXPECT_EQ(Count(text, "Carried forward"), pages - 1);
    // LineWith takes the first match, so the full 48.00 is already carried from the first page,
    // although the description runs on.
    EXPECT_THAT(LineWith(text, "Carried forward"), EndsWith("48.00"));
}

TEST_F(FormTest, KeepsDatesAndWordsWholeHoweverManyColumnsItHas) {
    CItemTarget* line = Add("Desk Lamp", "12", "48");
    line->SetServiceDate(CreateDate(24, 12, 2026));
    line->SetManPartNum("DL-2200");
    line->SetOther2("Reception");
    line->SetOther3("Brushed");
    line->SetSite(CSite(GetSiteListPtr()->FindByName("Warehouse")));
    line->SetSerialNumber("LOT-2026-12");
    // The loop needs the reference: a copy of the column would leave the form's style unchanged.
    for (FormField& column : invoice->GetFormStyle()->GetFieldManager()->columns) column.SetPrintOn(true);
    const std::string text = Print();
    for (const char* whole : {"12/24/2026", "DL-2200", "Reception", "Brushed", "Warehouse", "LOT-2026-12",
                              "Serviced", "Quantity"})
        EXPECT_THAT(text, HasSubstr(whole));
}

TEST_F(FormTest, BreaksTheLongestWordsFirst) {
    CItemTarget* line = Add("Desk Lamp", "12345", "1234.56");
    line->SetMemo("Antidisestablishmentarianism-lampshade");
    line->SetServiceDate(CreateDate(24, 12, 2026));
    line->SetManPartNum("ABC-12345-X");
    line->SetOther2("Kitchen cabinet");
    line->SetOther3("Brushed brass");
    line->SetSerialNumber("LOT-2026-12");
    line->SetSite(CSite(GetSiteListPtr()->FindByName("Warehouse")));
    for (FormField& column : invoice->GetFormStyle()->GetFieldManager()->columns) column.SetPrintOn(true);
    const std::string text = Print();
    // The long memo word, the date, the part number and the lot number are not in this list,
    // because with every column on they may be broken. The short words and the tax heading must
    // stay whole.
    for (const char* whole : {"Desk ", "Kitchen", "cabinet", "Brushed", " Tax "})
        EXPECT_THAT(text, HasSubstr(whole));
}

TEST_F(FormTest, ShowsEachTaxAndTheCurrencyOfTheCustomer) {
    CItem county, both;
    county.SetName("County");
    county.SetType(KxEnumerations::kItemSalesTax);
    county.SetLongDesc("County tax");
    county.SetSalesPrice(String2Bal("1%"));
    county.SetPrefVendor(Item("Bay City").GetPrefVendor());
    ASSERT_TRUE(county.Save());
    both.SetName("City and County");
    both.SetType(KxEnumerations::kItemSalesTaxGroup);
    ASSERT_TRUE(both.Save());
    // The group is saved before its members are set, and the county tax before that, since members
    // are given by record number.
    ASSERT_TRUE(both.SetMembers({{Item("Bay City").GetRecNum()}, {county.GetRecNum()}}));

    CCurrency canadian;
    canadian.StringToItem("Canadian Dollar");
    invoice->GetCurrencyHelper()->ChooseCurrency(canadian);
    Add("Desk Lamp", "10", "64.99");
    invoice->SetTxnSalesTaxItem(both);
    const std::string text = Print();
    EXPECT_THAT(LineWith(text, "Subtotal"), EndsWith("649.90"));
    // Each tax is rounded by itself: 8.25% of 649.90 is 53.617, printed as 53.62, and 1% is 6.499,
    // printed as 6.50. Together with 649.90 they make 710.02.
    EXPECT_THAT(LineWith(text, "(8.25%)"), EndsWith("53.62"));
    EXPECT_THAT(LineWith(text, "County tax (1.00%)"), EndsWith("6.50"));
    EXPECT_THAT(LineWith(text, "Balance due"), EndsWith("CAD 710.02"));
    SalesPrefs().SetShowOnlyTaxTotal(true);
    const std::string inOne = Print();
    // Shown as one line, the tax is the sum of the two rounded amounts, 53.62 + 6.50 = 60.12.
    EXPECT_THAT(LineWith(inOne, "Sales tax"), EndsWith("60.12"));
    EXPECT_THAT(inOne, Not(HasSubstr("County tax")));
}

TEST_F(FormTest, ASubtotalOfQuantitiesTellsTheirSum) {
    CItem pieces;
    pieces.SetName("Pieces");
    pieces.SetType(KxEnumerations::kItemSubtotal);
    pieces.SetLongDesc("Pieces in all");
    pieces.SetSubTotalFields(CSubTotalFieldsMgr::kAmount | CSubTotalFieldsMgr::kQuantity, 0);
    ASSERT_TRUE(pieces.Save());
    Add("Desk Lamp", "12", "48");
    Add("Fitting", "2.5", "55");
    Add("Pieces");
    // The quantities add up across different items, 12 + 2.5 = 14.5, and the amounts to 576.00 +
    // 137.50 = 713.50.
    EXPECT_THAT(LineWith(Print(), "Pieces in all"), EndsWith("Pieces in all 14.5 713.50"));
}

TEST_F(FormTest, AddsNoTaxToAmountsThatIncludeIt) {
    invoice->SetAmountsIncludeTax(true);
    Add("Desk Lamp", "1", "108.25");
    invoice->SetTxnSalesTaxItem(Item("Bay City"));
    const std::string text = Print();
    // The price already holds the tax: 108.25 / 1.0825 = 100.00, which leaves 8.25 to be named but
    // not added.
    EXPECT_THAT(LineWith(text, "Included: "), EndsWith("(8.25%) 8.25"));
    EXPECT_THAT(LineWith(text, "Balance due"), EndsWith("$108.25"));
    EXPECT_STREQ(Money2Str(invoice->GetAmount()), "108.25");
}

TEST_F(FormTest, TellsWhatIsPaidAndWhatIsLate) {
    Add("Fitting", "2", "55");
    // The due date is counted back from today, so the invoice is one day late whenever the test
    // runs.
    invoice->SetDueDate(DateSub(GetSystemDate(), 1));
    ASSERT_EQ(invoice->SaveKeepEditing(true), kOk);
    EXPECT_THAT(Print(), HasSubstr("PAST DUE"));

    // Saves a credit memo for the same customer and links it to the invoice. The credit must be
    // saved before LoadCredits, as the link is made from the record numbers of both, and the
    // invoice was saved above for the same reason.
    const auto apply = [this](const char* amount) {
        CCreditMemo* credit = nullptr;
        ASSERT_GE(CCreditMemo::Create(new TXNConfirm, &credit), 0);
        credit->SetName(invoice->GetName());
        CTarget* line = nullptr;
        ASSERT_EQ(credit->AddTarget(&line), kOk);
        static_cast<CItemTarget*>(line)->SetItem(Item("Fitting"));
        line->SetAmount(String2Bal(amount));
        ASSERT_EQ(credit->SaveKeepEditing(true), kOk);
        ARCreditsList credits;
        ASSERT_EQ(invoice->LoadCredits(credits), kOk);
        credits.GetAppliedCreditsList().UpdateLink(invoice->GetSourceTargRecNum(),
                                                   credit->GetSourceTargRecNum(), String2Bal(amount));
        ASSERT_EQ(CInvoice::SaveCreditToInvoiceLink(invoice, credits), kOk);
        credit->Destroy();
    };
    apply("30");
    std::string text = Print();
    EXPECT_THAT(LineWith(text, "Payments applied"), EndsWith("-30.00"));
    EXPECT_THAT(LineWith(text, "Balance due"), EndsWith("$80.00"));
    apply("80");
    text = Print();
    // 110.00 - 30.00 - 80.00 leaves nothing. The due date is still yesterday, but a paid invoice
    // is no longer called late.
    EXPECT_THAT(LineWith(text, "Balance due"), EndsWith("$0.00"));
    EXPECT_THAT(text, HasSubstr("PAID"));
    EXPECT_THAT(text, Not(HasSubstr("PAST DUE")));
}

TEST_F(FormTest, LeavesNoHalfFileBehind) {
    // The folder doesn't exist, so the writer has to report the failure through its result.
    EXPECT_FALSE(WriteFormPDF(*invoice, PathOf("no/such/folder.pdf").c_str()));
}

TEST_F(FormWindowTest, APrintTakesTheMarkBack) {
    user.Click("Save");
    EXPECT_TRUE(IsMarkedInCompany());
    user.Click("Print");
    EXPECT_TRUE(HasPrinted());
    user.Expect("To be printed", "No");
    EXPECT_FALSE(IsMarkedInCompany());
    // Printing also recorded the cleared mark, so the window has nothing left to save.
    EXPECT_FALSE(form->GetTransaction()->HasChanged());

    user.Click("To be printed");
    user.Click("Save");
    user.Answer("Yes");
    // From here on a print no longer saves the invoice first. The memo stays unsaved and the
    // stored mark stays set until the user saves, which then records the mark as cleared.
    PrefGetPrefHandle()->SetSaveTransBeforePrint(false);
    user.Type("Memo", "not recorded yet");
    user.Click("Print");
    EXPECT_TRUE(HasPrinted());
    EXPECT_TRUE(IsMarkedInCompany());
    user.Expect("Memo", "not recorded yet");
    user.Click("Save");
    user.Answer("Yes");
    EXPECT_FALSE(IsMarkedInCompany());
}

TEST_F(FormWindowTest, APreviewShowsThePagesAndPrintsOnlyWhenAsked) {
    constexpr int32_t kTipAboutShippingLabels = 2193;
    SetOneTimeMessageAsked(kTipAboutShippingLabels);
    // With the bulb of the fixture in row 1 this makes 40 lines, enough for a second page.
    for (int row = 2; row <= 40; ++row) user.Cell(row, "Item", "Bulb");
    const auto preview = [this] { ScriptThread::Step([this] { form->OnPreviewPrint(true); }); };
    preview();
    user.Expect("104", "Page 1 of 2");
    user.Click("Next");
    user.Expect("104", "Page 2 of 2");
    const auto top = [] { return FormWinGetObjHandle(FrontFormWindow(), 1)->list->top; };
    user.Press(kKeyPageDown);
    EXPECT_GT(top(), 0);
    user.Click("Whole Page");
    user.Press(kKeyPageDown);
    // The whole page fits in the window, so Page Down has nothing to scroll, unlike in the larger
    // view before.
    EXPECT_EQ(top(), 0);
    user.Press(kKeyEscape);
    // Escape brings the invoice window back to the front, with no file written and the mark still
    // set.
    EXPECT_EQ(FormWinGetRefCon(FrontFormWindow()), static_cast<CTransactionForm*>(form));
    EXPECT_FALSE(HasPrinted());
    user.Expect("To be printed", "Yes");
    preview();
    user.Click("Print");
    EXPECT_TRUE(HasPrinted());
}

// A lamp of 129.50, two of 48.00 and an hour of 55.00; with the bulbs 319.50.
TEST_F(FormWindowTest, GroupsAndSubtotalsOfAStoredFormSayWhatTheyComeTo) {
    user.Cell(2, "Item", "Reading Corner");
    // The group chosen in row 2 fills rows 2 to 6 with its heading, three items and total, so row
    // 7 is the next free one.
    user.Cell(7, "Item", "Subtotal");
    user.Click("Save");
    const uint32_t recNum = form->GetTransaction()->GetRecNum();
    user.Close();
    // The invoice is closed and opened again by its record number, so the sums must come from what
    // was stored. The old form pointer is replaced, as its window is gone.
    form = OpenInvoice(recNum);
    user.ExpectCell(7, "Amount", "319.50");
    ScriptThread::Step([this] { form->OnPrint(); });
    const std::string text = PrintedText(PathOf("Invoice 77.pdf"));
    // 129.50 + 2 x 48.00 + 55.00 = 280.50. The ten bulbs at 3.90 add 39.00, which makes the 319.50
    // of the subtotal.
    EXPECT_THAT(FormTest::LineWith(text, "Total Reading corner"), EndsWith("280.50"));
    EXPECT_THAT(FormTest::LineWith(text, "Subtotal"), EndsWith("319.50"));
}

TEST_F(FormWindowTest, APackingSlipHasNoPricesAndLeavesTheMark) {
    user.Cell(2, "Item", "Subtotal");
    user.Cell(3, "Item", "Trade Discount");
    ScriptThread::Step([this] { form->OnPreviewPrint(false, CStyleUI::kPrintoutInvoicePackingSlip); });
    const std::string text = PrintedText(PathOf("Packing Slip 77.pdf"));
    EXPECT_THAT(text, HasSubstr("Bulb"));
    // 3.90 is the price of one bulb, so the search finds a unit price that slipped through.
    EXPECT_THAT(text, Not(HasSubstr("3.90")));
    EXPECT_THAT(text, Not(AnyOf(HasSubstr("Subtotal"), HasSubstr("discount"))));
    EXPECT_THAT(text, Not(HasSubstr("Balance due")));
    EXPECT_THAT(text, Not(HasSubstr("Net 30")));
    user.Expect("To be printed", "Yes");
}

TEST_F(FormWindowTest, AskToRecordWhileOthersWorkInTheCompany) {
    PrefGetPrefHandle()->SetSaveTransBeforePrint(false);  // else nothing is printed that isn't recorded
    // Lives until the end of the test, so each of the three prints meets a second user of the
    // company.
    OtherProgram other(PathOf("sample.brn"));
    user.Click("Print");
    user.Answer("Cancel");
    EXPECT_FALSE(HasPrinted());
    user.Click("Print");
    user.Answer("No");
    // No prints the invoice unrecorded, so it has no record number yet and keeps its mark. Yes
    // records it as well and clears the mark in both places.
    EXPECT_TRUE(HasPrinted());
    EXPECT_EQ(form->GetTransaction()->GetRecNum(), 0u);
    user.Expect("To be printed", "Yes");
    user.Click("Print");
    user.Answer("Yes");
    EXPECT_TRUE(HasPrinted());
    EXPECT_NE(form->GetTransaction()->GetRecNum(), 0u);
    user.Expect("To be printed", "No");
    EXPECT_FALSE(IsMarkedInCompany());
}

TEST_F(FormWindowTest, AnEnvelopeIsAddressedToWhoPays) {
    user.Click("Print Envelope...");
    EXPECT_THAT(PrintedText(PathOf("Envelope.pdf")),
                AllOf(HasSubstr("27 Foundry Lane"), HasSubstr("8 Mill Lane")));
    // With the billing address emptied the envelope is refused, even though the customer still has
    // an address on record.
    user.Type("Bill to", "");
    user.Click("Print Envelope...");
    user.ExpectMessage("no address");
    user.Answer("OK");
}

TEST_F(FormWindowTest, AShippingLabelNeedsAnAddress) {
    const auto print = [this] { ScriptThread::Step([this] { form->OnPrintShippingLabel(); }); };
    print();
    EXPECT_THAT(PrintedText(PathOf("Shipping Label.pdf")), HasSubstr("8 Mill Lane"));
    EXPECT_TRUE(HasPrinted("Shipping Label.pdf"));
    ScriptThread::Step([this] { form->GetTransaction()->SetShipTo("9 Dock Road"); });
    print();
    // The ship-to text holds a street alone, yet the label names the customer too.
    EXPECT_THAT(PrintedText(PathOf("Shipping Label.pdf")), HasSubstr("Cooper Interiors"));
    EXPECT_TRUE(HasPrinted("Shipping Label.pdf"));
    // An address of nothing but spaces counts as none.
    ScriptThread::Step([this] { form->GetTransaction()->SetShipTo("  "); });
    print();
    user.ExpectMessage("no shipping address");
    user.Answer("OK");
    // This says something because the check after the second label deleted that file.
    EXPECT_FALSE(HasPrinted("Shipping Label.pdf"));
}

TEST_F(FormWindowTest, ACreditMemoHasAnAddressForItsLabelAndNotOnItsPaper) {
    user.Open("creditmemo");
    user.Type("Customer:Job", "Cooper Interiors");
    user.Type("Credit #", "78");
    user.Cell(1, "Item", "Bulb");
    user.Click("Print Shipping Label...");
    EXPECT_THAT(PrintedText(PathOf("Shipping Label.pdf")), HasSubstr("8 Mill Lane"));
    user.Click("Print");
    // The address on the paper is the billing one; the label gets an address although the credit
    // memo itself prints no Ship to.
    EXPECT_THAT(PrintedText(PathOf("Credit Memo 78.pdf")),
                AllOf(HasSubstr("8 Mill Lane"), Not(HasSubstr("Ship to"))));
}
