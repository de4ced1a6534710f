// The fields for sales tax that several kinds of windows share: which of them are there, can be edited, and
// how they are called.

#include <fstream>

#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/purchaseprefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/formwindow.h"
#include "tests/framework/bareform.h"

namespace {

struct TaxForm : CTransactionForm {
    using CTransactionForm::CTransactionForm;
    bool showsTax = true;

    bool ShouldShowTax() override { return showsTax; }
    int16_t GetTaxCodeLabelID() override { return 1; }
    int16_t GetTaxCodeFieldID() override { return 2; }
    int16_t GetEditTaxButtonObjID() override { return 3; }
    int16_t GetTax1TotalLabelID() override { return 4; }
    int16_t GetTax1EditableFieldID() override { return 5; }
    int16_t GetTax1NonEditFieldID() override { return 6; }
    int16_t GetTax2TotalLabelID() override { return 7; }
    int16_t GetTax2EditableFieldID() override { return 8; }
    int16_t GetTax2NonEditFieldID() override { return 9; }
    int16_t GetTaxAmountID() override { return 10; }
};

struct TaxTest : BillTest {
    TaxForm* form = nullptr;
    Util::TString text;

    void SetUp() override {
        BillTest::SetUp();
        setenv("BRENNICK_REMOTE", PathOf("remote.ini").c_str(), 1);
    }
    void Configure(int fields, const char* country = "US") {
        std::ofstream(PathOf("remote.ini"))
            << "CountryCode=" << country << "\n[UTM]\nUTM_ExtendedTaxModel=1\n"
            << "UTM_AllowAmountsIncludeTax=1\nUTM_NumOfEditTaxFieldsOnForms=" << fields << "\n";
    }
    void Open() {
        ScriptThread::Step([this] {
            static const HINSTANCE module = NewModule("tax form", SourcePath("tests/framework/res"));
            CTransaction* bill = nullptr;
            ASSERT_EQ(CTransaction::Create(0, new TXNConfirmUI, &bill, kFeatureOrdinary, TVIEW_BILL), kOk);
            form = new TaxForm(bill);
            auto bind = [this](const FormObjTag&) { return FieldEntry(kFieldString, &text); };
            ASSERT_TRUE(FormWinCreateWithTxnView(module, 9200, &CTransactionForm::FormProc, nullptr, 0,
                                                 TVIEW_BILL, nullptr, form,
                                                 FieldsOfLayout(module, 9200, bind)));
        });
    }
    static CItem Tax(const char* name, const char* rate, KxEnumerations::ItemTypeType type) {
        CItem item;
        if (item.StringToItem(name)) return item;
        item.SetName(name);
        item.SetType(type);
        if (*rate) item.SetSalesPrice(Money(rate));
        EXPECT_TRUE(item.Save());
        return item;
    }
    void SetTaxes(std::initializer_list<CItem> taxes) {
        ScriptThread::Step([&] {
            TransTag& trans = *form->GetTransaction()->GetTEditHandle()->t;
            for (const CItem& tax : taxes) {
                trans.InsertTargs(trans.GetNumTargets() + 1, 1);
                trans.GetTarget(trans.GetNumTargets())->SetIsTransTax(true);
                trans.GetTarget(trans.GetNumTargets())->SetItem(tax);
            }
            form->SetupTaxFields(false);
        });
    }
    // Ids of what is shown, with "-" where it can't be used: the fields and the button, then the two labels.
    std::string Shown() const {
        std::string shown;
        for (int16_t id = 3; id <= 10; ++id) {
            const FormObjTag* object = form->GetFormObjHandle(id);
            if (object->type == ObjectType::kLabel || !object->IsShown()) continue;
            shown += std::to_string(id) + (object->IsEnabled() ? " " : "- ");
        }
        for (int16_t id : {4, 7}) {
            const FormObjTag* label = form->GetFormObjHandle(id);
            if (label->IsShown()) shown += "[" + std::string(label->title.c_str()) + "]";
        }
        return shown;
    }
};

TEST_F(TaxTest, FieldsFollowTheNumberOfTaxes) {
    const CItem group = Tax("Both", "", KxEnumerations::kItemSalesTaxGroup);
    const CItem gst = Tax("Gst", "5%", KxEnumerations::kItemSalesTax);
    const CItem pst = Tax("Pst Süd", "7%", KxEnumerations::kItemSalesTax);
    const struct {
        const char* what;
        int fields;
        std::vector<CItem> taxes;
        const char* shown;
    } cases[] = {
        {"none", 2, {}, "3- 5- 8- [][]"},
        {"one of two", 2, {gst}, "3- 5 8- [GST 5%][]"},
        {"as many as fields", 2, {gst, pst}, "3- 5 8 [GST 5%][PST SÜD 7%]"},
        {"more than fields", 2, {group, gst, pst}, "3 10 [TOTAL TAX]"},
        {"one field for one", 1, {gst}, "3- 5 [TOTAL TAX]"},
        {"one field for two", 1, {gst, pst}, "3 10 [TOTAL TAX]"},
    };
    for (const auto& each : cases) {
        Configure(each.fields);
        Open();
        ScriptThread::Step([this] { form->SetupTaxFields(false); });
        for (const CItem& tax : each.taxes) SetTaxes({tax});
        EXPECT_EQ(Shown(), each.shown) << each.what;
        ScriptThread::Step([this] { FormWinAbort(form->GetHFormWin()); });
    }
}

TEST_F(TaxTest, EditionsAndFormsWithoutTaxHaveNoFields) {
    Configure(2, "CA");
    SalesPrefs().SetShowOnlyTaxTotal(true);
    Open();
    const CItem gst = Tax("Gst", "5%", KxEnumerations::kItemSalesTax);
    SetTaxes({gst, gst});
    EXPECT_EQ(Shown(), "3 10 [TOTAL TAX]") << "a Canadian company that wants one total";

    form->showsTax = false;
    ScriptThread::Step([this] { form->SetupTaxFields(false); });
    EXPECT_EQ(Shown(), "");
    EXPECT_FALSE(FormWinObjIsVisible(form->GetHFormWin(), 2));

    std::ofstream(PathOf("remote.ini")) << "";
    form->showsTax = true;
    ScriptThread::Step([this] { form->SetupTaxFields(false); });
    EXPECT_EQ(Shown(), "10 ") << "one rate on the total: nothing to edit";
}

TEST_F(TaxTest, ANewPurchaseBeginsAsTheLastOneWas) {
    Configure(1);
    Open();
    form->SetAmntInclTaxOnTxn();
    EXPECT_FALSE(form->GetTransaction()->GetAmountsIncludeTax());
    form->GetTransaction()->SetAmountsIncludeTax(true);
    form->SetAmntInclTaxOnPrefs();
    ScriptThread::Step([this] { FormWinAbort(form->GetHFormWin()); });
    Open();
    form->SetAmntInclTaxOnTxn();
    EXPECT_TRUE(form->GetTransaction()->GetAmountsIncludeTax());
    EXPECT_FALSE(form->GetTransaction()->HasChanged()) << "preset, not entered";
    form->showsTax = false;
    form->GetTransaction()->SetAmountsIncludeTax(false);
    form->SetAmntInclTaxOnPrefs();
    EXPECT_TRUE(PurchasePrefs().GetOnLastPurchTxnAmountsIncludedTax());
}

}  // namespace
