// The tab of Write Checks that shows a check to a tax agency, with a line for each tax that it pays. Pay
// Sales Tax writes these checks; here they are corrected, printed and voided.

#include "host/documents/postingmodel/salestaxpmt.h"

#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/taxfilters.h"
#include "host/books/postingkernel/targtype.h"
#include "host/documents/postingmodel/target.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/tablefields.h"
#include "src/framework/ledgerviews.h"
#include "src/framework/transactiontabledata.h"
#include "src/payables/purchasestack.h"
#include "src/purchases/purchaseeditform.h"

using namespace KxEnumerations;
using namespace PurchaseObject;

namespace {

constexpr int16_t kLayout = 468, kAddress = 312;

// Serves the table one row at a time: AllocateBinders points item and amount at the row's line,
// and the cells are read through them. BindLine always leaves both set, as a row without a line
// gets a dummy.
class CSalesTaxPaymentTableData : public CTransactionTableData {
  public:
    CSalesTaxPaymentTableData() { BindLine(nullptr); }
    ~CSalesTaxPaymentTableData() override { DeleteCurrentBinders(); }

    void AllocateBinders(const CTransaction* payment, int64_t row) override {
        // The binders are kept while the row still has the same line. A null line never equals the
        // held dummy, so each such call builds a new one.
        CSalesTaxPmtItemTarget* line = static_cast<const CSalesTaxPmt*>(payment)->GetLine(int32_t(row));
        if (line != m_line) BindLine(line);
    }
    void DeleteCurrentBinders() override {
        // The binders came from the line, so they are deleted before its reference is given back.
        delete item;
        delete amount;
        if (m_line) m_line->Release();
    }

    FOBinderVoidStar *item = nullptr, *amount = nullptr;

  private:
    void BindLine(CSalesTaxPmtItemTarget* line) {
        // The new line gets its reference before the old one loses its own. In the constructor's
        // call all three pointers are still null, so nothing is deleted or released.
        if (line) line->AddRef();
        DeleteCurrentBinders();
        // The dummy gets no AddRef: the code counts on it starting with the one reference that
        // DeleteCurrentBinders later gives back.
        m_line = line ? line : new CSalesTaxPmtItemTarget(nullptr, nullptr);
        item = m_line->ItemBinder();
        amount = m_line->AmountBinder();
    }

    CSalesTaxPmtItemTarget* m_line = nullptr;  // with a reference; a dummy while the row has none
};

class CSalesTaxPmtForm : public CPurchaseTransactionEditForm {
  public:
    using Base = CPurchaseTransactionEditForm;
    using Base::Base;

    // --- Its life ---

    int64_t OnGetOffsets(SubFormTag* subForm) override {
        const int64_t failed = BindLayout(subForm, kLayout);
        FOEditAddFilter(OwnObject(kAccount), new ExcludeForeignAccounts);
        return failed;
    }
    FieldEntry BindObject(int16_t id) override {
        // The address is bound straight to the transaction and never reaches the base. For the
        // account and the payee the base's entry is kept and only narrowed, to bank accounts and
        // vendors; extra holds the enum value plus one, as kItemSalesTax + 1 does in the table.
        if (id == kAddress) return {kFieldAddress, GetTransaction()->WholeAddressBinder()};
        FieldEntry entry = Base::BindObject(id);
        if (id == kAccount) entry.extra = kAccntBank + 1;
        if (id == kPayee) entry.extra = kNameVendor + 1;
        return entry;
    }
    int64_t OnInitSubForm(FormMgrTag* manager) override {
        // A nonzero answer means failure and ends the setup before the button, the amount format
        // or the currency is touched.
        if (const int64_t failed = Base::OnInitSubForm(manager)) return failed;
        SetupOrderButton();
        OwnObject(kAmount)->procedure(OwnObject(kAmount), kObjMsgSetFormat, kFormatSignReversed, 0);
        ShowCurrencyAsOnPaper();
        return 0;
    }
    int64_t OnRefresh() override {
        Base::OnRefresh();
        SetDocField();
        DisplayAccountBalance();
        DisplayAmountInWords();
        SetAccountObjColor();
        return 0;
    }
    // The comma operator first fills in topic, then answers 1.
    int32_t GetHapID(Util::TString& topic) override { return topic = "HAP_CHECK_WRITE_SALES_TAX", 1; }
    int32_t GetWindowTitleResIndex() override { return kWindowTitle; }

    // --- Fields, buttons and the menu ---

    void OnDataChanged(int16_t objId) override {
        Base::OnDataChanged(objId);
        // The words are derived from the amount, so they are written again once the base has dealt
        // with the change. OnTableDataChanged does the same for an edit in a tax line.
        DisplayAmountInWords();
    }
    void OnValidateFieldFailed(int16_t objId, FormObjTag* object, HRESULT code) override {
        Base::OnValidateFieldFailed(objId, object, code);
        FormMgrRefreshObj(GetOwnManager(), objId);
    }
    FormClickReturnType OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) override {
        // Other clicks go to CTransactionSubForm directly, passing over
        // CPurchaseTransactionEditForm; OnDoMenuCommand does likewise.
        if (objId != kOrderChecks && objId != kOrderChecksFromProduct)
            return CTransactionSubForm::OnObjClick(objId, d1, d2, button);
        ExecuteCommand("kxw:WENDAXOrderChecksSalesTax");
        return kClickHandled;
    }
    bool OnDoMenuCommand(int16_t command) override {
        // The register opened is that of the first target's account, at that target. A check
        // without targets has no such account, so the command is left to CTransactionSubForm.
        const CTarget* first = GetTransaction()->GetTargetAt(0);
        if (command != kMenuOtherRegister || !first) return CTransactionSubForm::OnDoMenuCommand(command);
        LedgerViewsGoToRegister(first->GetAccnt(), TargType(first->GetRecNum(), kFeatureOrdinary), 1, 1, 0,
                                0);
        return true;
    }

    // --- The taxes: their amounts can be changed, but no row comes or goes ---

    void* OnTableAllocStringBuffer(TevraTableTag*) override { return new CSalesTaxPaymentTableData; }
    void OnTableFreeStringBuffer(TevraTableTag*, void* buffer) override {
        // The table hands the buffer back untyped. It must be cast to the type that
        // OnTableAllocStringBuffer created, or the destructor that frees the binders and the line
        // would not run.
        delete static_cast<CSalesTaxPaymentTableData*>(buffer);
    }
    bool OnTableGetOffsets(TevraTableTag* table, int16_t) override {
        using Data = CSalesTaxPaymentTableData;
        // TableSetOffsets answers 0 for success, while this method answers true for it.
        return TableSetOffsets(table, {{kFieldElement, &CellAt<&Data::item>, kItemSalesTax + 1},
                                       {kFieldAmount, &CellAt<&Data::amount>}}) == 0;
    }
    int64_t OnTableGetItemCount(TevraTableTag*) override { return GetTransaction()->GetRowCount(); }
    bool OnTableInsertRow(TevraTableTag*, int64_t, int32_t) override { return false; }
    bool OnTableDeleteRow(TevraTableTag*, int64_t, int32_t) override { return false; }
    void OnTableDataChanged(TevraTableTag*, int64_t, int16_t) override { DisplayAmountInWords(); }

  private:
    static constexpr int32_t kWindowTitle = 82;
};

// Nothing here names kTab again; constructing it ties the layout and the view to the function that
// makes the form.
const PurchaseTab kTab(kLayout, TVIEW_SALESTAXPMT, &MakeTabForm<CSalesTaxPmtForm, CSalesTaxPmt>,
                       PurchaseTab::kNextOfFirstTab);

}  // namespace
