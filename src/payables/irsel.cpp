/*
 * Lets the user pick a vendor's item receipt and turns it into a bill. ReceiveBillForItems
 * allocates two edit records; ItemRcptSelect runs the chooser and loads the chosen receipt into
 * the first, and the second becomes the bill by conversion. The chooser holds a lock on the
 * receipt, so it has to live until the receipt has been loaded and locked for editing. A converted
 * bill is opened for the user, and a failed conversion is reported.
 */
#include "src/payables/irsel.h"

#include "host/books/catalogmodel/name.h"
#include "host/books/hostservices/approvals.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/purchaseprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/bill.h"
#include "host/documents/postingmodel/codes.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formif.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/transactionlist.h"
#include "src/edit/tedit.h"
#include "src/framework/module.h"
#include "src/framework/resultreporting.h"
#include "src/payables/presetpurchase.h"

// --- Choosing the receipt ---

namespace {

class ReceiptChooser : public CFormIF {
  public:
    explicit ReceiptChooser(const CName& vendor) : m_vendor(vendor) {}
    ~ReceiptChooser() override { FOTxlDestroy(m_list); }

    // The transaction that was chosen, locked for as long as this lives; 0: none.
    uint32_t Run() {
        constexpr int32_t kVendors = 2;
        // The fields are bound to the members by address, so m_vendor and m_keepsDate hold the
        // user's entries when the dialog is over.
        FormWinCreate(GetTabrixInstance(), kLayout, &Proc, nullptr, nullptr, static_cast<CFormIF*>(this), 1,
                      nullptr,
                      {{kVendor, kFieldElement, &m_vendor, kVendors},
                       {kKeepsDate, kFieldCheck, &m_keepsDate},
                       {kReceipts, kFieldList, &m_row}});
        // The preference is stored only with a chosen receipt, so a cancelled dialog leaves it as
        // it was.
        if (m_chosen) PurchasePrefs().SetItemReceiptDateOnBill(m_keepsDate);
        return m_chosen;
    }

  private:
    static constexpr int16_t kLayout = 12750, kVendor = 12751, kReceipts = 21701, kKeepsDate = 12752;

    bool OnCreate(FormWinTag* window) override {
        constexpr int16_t kColumnTitles = 3150, kReferenceNumber = 4;
        m_list = FOTxlCreate(FormWinGetObjHandle(window, kReceipts), kTxlAlways, this, nullptr,
                             {kTxlDate, kTxlNumber, kTxlMemo});
        FOTxlSetColTitle(m_list, kTxlNumber, HostText(kColumnTitles, kReferenceNumber).c_str());
        return m_list != nullptr;
    }

    void Fill() {
        const std::unique_ptr<TCritType> criteria(GetTCrit());
        criteria->name = m_vendor.GetRecNum();
        // Without a valid vendor the criteria ask for nothing, instead of relying on that vendor's
        // record number.
        if (m_vendor.IsNotValid()) criteria->flags |= TCritType::kNothing;
        criteria->SetView(TVIEW_ITEMRECEIPT);
        criteria->status = StockPrefs().GetEnhancedInventoryReceiving() ? TCritType::kReceiptsToBillApart
                                                                        : TCritType::kReceiptsToBill;
        // The criteria travel as a pointer inside an integer and are freed when Fill returns, so
        // they serve this one call only.
        FOTxlMsgHandler(m_list, FormWinGetObjHandle(m_hFormWin, kReceipts), kFormListFill,
                        int64_t(criteria.get()), 0);
        // A single receipt is chosen at once, so that OK works without a click in the list. With
        // none or several, the choice is left to the user.
        if (FOTxlGetCount(m_list) == 1) FOTxlChoose(m_list, 0);
    }

    void OnDataChanged(int16_t id) override {
        if (id != kVendor) return;
        Fill();
        // The list has new rows for the new vendor and must be drawn again.
        FormWinInvalObj(m_hFormWin, kReceipts, 1, 1);
    }

    // The dialog stays while there is none, or somebody else has it.
    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override {
        constexpr int32_t kChooseOne = 30301;
        constexpr int16_t kInUse = 1;
        if (id != kObjOk) return kClickDefault;
        const int32_t row = FOTxlGetChosenRow(m_list);
        LockReturnInfoType info;
        // A negative row means that nothing is chosen. The user is warned, m_chosen stays 0, and
        // the click ends as handled.
        if (row < 0) {
            KXWarnMsgO(0, KX_HERE, kChooseOne);
        } else if (FOTxlAcquireTransLock(m_list, row, kInUse, &info, true)) {
            // This is set only after the lock was obtained, so a nonzero m_chosen means a receipt
            // that is both chosen and locked.
            m_chosen = FOTxlGetMasterRecNum(m_list, row);
        }
        return m_chosen ? kClickDefault : kClickHandled;
    }

    FOEditCustomStaticTextStyleTag OnFieldHasCustomStaticText(int16_t id) override {
        return id == kVendor && PrefGetPrefHandle()->GetUseMultiCurrency() ? kAfterLabel : kNoStaticText;
    }

    int64_t OnEvent(FormWinTag*, FormEventType event, FormObjTag* object, int16_t id, int64_t d1,
                    int64_t d2) override {
        if (id != kReceipts || event == kFormListOpen) return 0;
        // The fill event goes to Fill, which calls the list's handler itself with the criteria of
        // the current vendor. Other events of the list, except its opening, go straight to that
        // handler.
        if (event == kFormListFill) return Fill(), 0;
        return FOTxlMsgHandler(m_list, object, event, d1, d2);
    }

    CName m_vendor;
    // The check box starts from the stored preference, read when the chooser is built.
    uint8_t m_keepsDate = PurchasePrefs().GetItemReceiptDateOnBill();
    int32_t m_row = -1;
    FOTxlTag* m_list = nullptr;
    uint32_t m_chosen = 0;
};

}  // namespace

bool ItemRcptSelect(const CName& vendor, TEditTag* edit) {
    constexpr int16_t kBillingReceipts = 1032;
    ReceiptChooser chooser(vendor);
    const uint32_t receipt = chooser.Run();
    // The order matters: approval comes before the receipt is loaded, and loading before the lock
    // for editing. The first step that fails ends the chain with false. As a local, the chooser
    // keeps its own lock until all of them are done.
    return receipt && ApproveLaunchFeature(kBillingReceipts).ApproveAll().Succeeded() &&
           FillTEditBuffer(receipt, edit, kEditStored, 0, nullptr, TVIEW_ITEMRECEIPT, 0) &&
           LockTEditForEditing(edit, nullptr);
}

// --- Its bill ---

void ReceiveBillForItems(const CName& vendor, int32_t) {
    using Record = std::unique_ptr<TEditTag, decltype(&FreeTEdit)>;  // with its transaction and its lock
    if (!FeaturePermissionAvailable(kBillsForItems, kActionUse, true)) return;
    // Both records are freed on every way out, the early returns included.
    const Record receipt(AllocTEdit(kFeatureOrdinary), &FreeTEdit),
        billed(AllocTEdit(kFeatureOrdinary), &FreeTEdit);
    if (!receipt || !billed || !ItemRcptSelect(vendor, receipt.get())) return;
    // The view has to be set before the transaction is asked for, because the cast below needs a
    // CBill. Any other kind gives null, which ends as kErrNotEditable.
    billed->SetView(TVIEW_BILL);
    auto* bill = dynamic_cast<CBill*>(TEditGetTransaction(billed.get(), std::make_unique<TXNConfirmUI>()));
    const HRESULT result = bill ? bill->ConvertFromItemReceipt(receipt->transaction) : kErrNotEditable;
    if (SUCCEEDED(result)) {
        EditPresetPurchase(billed.get());
    } else {
        // The failure is reported on the receipt's transaction, since there may be no bill at this
        // point.
        TxnHandleReturn(result, receipt->transaction, nullptr, 0);
    }
}
