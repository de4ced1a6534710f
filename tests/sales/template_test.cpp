// What a template shows: its editor, and the windows that follow it.

#include "host/books/catalogmodel/customstyle.h"
#include "host/documents/templatedesigns/formstyle.h"
#include "host/ground/base/scriptthread.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/view.h"
#include "tests/support/salestest.h"

TEST_F(SalesTest, AFieldThatATemplateDoesNotShowLeavesItsWindowAndTheNextOneTakesItsPlace) {
    CCustomStyle style;
    ELStyleGetDefaultForView(&style, TVIEW_INVOICE, 0);
    InvoiceStyle design(&style);
    FormFieldManager& fields = *design.GetFieldManager();
    fields.GetFieldByID(STYLE_REFERENCE)->SetScreenOn(false);
    fields.GetFieldByID(STYLE_SHIPVIA)->SetTitle("Carrier, if any");
    fields.GetColumnFieldByID(33)->SetScreenOn(false);
    ASSERT_NE(design.m_LockStyle(nullptr), 0);
    design.m_Write(style.GetName());
    design.m_ReleaseStyleLock();

    OpenInvoice();
    FormWinTag* window = FrontFormWindow();
    EXPECT_FALSE(FormWinObjIsVisible(window, 628));
    EXPECT_EQ(FormWinGetObjHandle(window, 630)->rect.left, FormWinGetObjHandle(window, 628)->layoutRect.left);
    user.Type("Carrier, if any", "Barge");
    TevraTableTag* lines = FormWinGetObjRefHandle(window, 641);
    EXPECT_FALSE(TableColumnIsVisible(lines, 33));
    EXPECT_TRUE(TableColumnIsVisible(lines, 13));
    EXPECT_TRUE(InvoiceStyle(&style).GetFieldManager()->GetFieldByID(STYLE_REFERENCE)->IsOnPrint());
}

TEST_F(SalesTest, AnOpenWindowFollowsItsTemplateWhenItsFieldsAreEdited) {
    OpenInvoice();
    FormWinTag* window = FrontFormWindow();
    user.Type("Customer:Job", "Cooper Interiors");
    user.Click("Customize");
    user.Cell(5, "On screen", "No");
    user.Cell(6, "On screen", "No");
    user.Cell(7, "Title", "To be paid");
    user.Click("Save");
    EXPECT_FALSE(FormWinObjIsVisible(window, 628));
    EXPECT_FALSE(FormWinObjIsVisible(window, 706)) << "there is no ship-to address to choose";
    user.Type("To be paid", "Net 30");
    FormWinUndoChanges(window);
}

TEST_F(SalesTest, ALargerWindowGivesItsRoomToTheLinesAndKeepsTheTotalsAtTheirEdge) {
    OpenInvoice();
    FormWinTag* window = FrontFormWindow();
    const RECT before = FormWinGetObjHandle(window, 641)->rect;
    const int32_t width = window->manager->width, height = window->manager->height;
    ScriptThread::Step([=] { Input::Resize(window, width + 300, height + 100); });
    const FormObjTag* lines = FormWinGetObjHandle(window, 641);
    EXPECT_EQ(lines->rect.right, before.right + 300);
    EXPECT_EQ(lines->rect.bottom, before.bottom + 100);
    EXPECT_EQ(lines->rect.top, before.top);
    EXPECT_EQ(lines->table->footer->width, lines->rect.right - lines->rect.left);
    EXPECT_EQ(FormWinGetObjHandle(window, 622)->rect.right, lines->rect.right);
}
