// Where a kind of transaction has its table of items, and what a form says about the fields below it.

#include "host/books/commonkit/colours.h"
#include "host/books/commonkit/drawing.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/purchases/purchaseobjects.h"
#include "tests/framework/bareform.h"

// Opens a bare form for several kinds of transaction to check the table number each reports, then
// changes the font and colour of a total below the table of a complete invoice.
TEST_F(BillTest, PurchasesAndSalesHaveTheirTableUnderTheirOwnNumber) {
    constexpr int32_t kOfPurchases = 344, kOfTemplates = 1;
    // A transfer has no items and reports 0.
    const std::pair<TViewType, int32_t> tables[] = {
        {TVIEW_BILL, kOfPurchases},    {TVIEW_CHECK, kOfPurchases},    {TVIEW_ITEMRECEIPT, kOfPurchases},
        {TVIEW_INVOICE, kOfTemplates}, {TVIEW_CREDMEMO, kOfTemplates}, {TVIEW_TRANSFER, 0},
    };
    for (const auto& [view, table] : tables) {
        CTransactionForm* form = BareForm<>::Open(view);
        EXPECT_EQ(form->GetItemTableObjId(), table) << view;
        // The number comes from the kind of transaction, so it is there even when the window holds
        // no such table.
        EXPECT_EQ(form->GetHTable(form->GetHFormWin()), nullptr) << "its layout has none";
    }
}

TEST_F(BillTest, ATotalBelowTheTableStandsOut) {
    CTransactionForm* form = Open(TVIEW_INVOICE);
    constexpr int16_t kItemTotal = 22;
    form->TxnTableFooterObjSetFontWithColor(form->GetTableObjID(), kItemTotal, GetTevraFontBold(),
                                            kColourError);
    const FormObjTag* total = FormMgrGetObjHandle(ItemsOf(form)->footer, kItemTotal);
    EXPECT_EQ(total->font, GetTevraFontBold());
    // The object keeps a pen number, not a colour, so both sides are turned into real colours
    // before they are compared.
    EXPECT_EQ(GlueColorToColorRef(GetPenColour(total->textColour)),
              GlueColorToColorRef(GetTevraColor(0, kColourError)));
    const int16_t before = total->textColour;
    // The font changes back although the colour does not: the two are set independently.
    form->TxnTableFooterObjSetFontWithColor(form->GetTableObjID(), kItemTotal, GetTevraFontPlain(), 0);
    EXPECT_EQ(total->textColour, before) << "0: its colour stays";
    form->TxnTableFooterObjSetFontWithColor(PurchaseObject::kPayee, 99, GetTevraFontBold(),
                                            0);  // nothing there
}
