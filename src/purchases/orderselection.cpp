/*
 * Lets the user tick purchase transactions of one vendor in a list and puts the result into the
 * OrderChoice that the caller passed in. The two functions at the end pick a Selection by the kind
 * of the receiving transaction and run the dialog. When the list is filled, the form procedure
 * ticks what was chosen before, with a lock on each such row where one can be had, and then the
 * transaction at hand. HandOver writes to the choice once the window was accepted, and adds
 * references to the locks that the destructor of OrderChoice gives back.
 */
#include "src/purchases/orderselection.h"

#include "host/books/commonkit/locks.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/settingsstore/prefs.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/barcodereader.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/delayedmessages.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/listobject.h"
#include "host/services/addonfunctions/multiuseractivity.h"
#include "host/services/signoff/approvals.h"
#include "src/edit/txlistselectdlg.h"
#include "src/framework/module.h"

OrderChoice::~OrderChoice() {
    // Each item of the list is a slot that holds a pointer, so GetItem gives the address of the
    // slot. The Release pairs with the AddReference in HandOver.
    for (int32_t n = 0; n < locks.GetCount(); ++n) (*static_cast<TransLock**>(locks.GetItem(n)))->Release();
}

namespace {

enum Object : int16_t { kApprovalNote = 594, kList = 21201, kVendor = 21202, kScanning = 21203 };
constexpr int32_t kMostTicks = 512;

// Which dialog a kind of transaction gets, and what it lists.
struct Selection {
    int16_t layout, scanningLayout;  // the second, if not 0, where the company scans barcodes
    int16_t feature;                 // that is locked for the vendor meanwhile
    TViewType alsoListed;            // beside orders
    uint8_t receiveFor;
};
constexpr int16_t kOrderToBill = 11, kPurchaseToPurchase = 44;
constexpr Selection kOrders{3750, 0, kOrderToBill, TVIEW_PURCHORD, 0};
constexpr Selection kOrdersToScan{3750, 3775, kOrderToBill, TVIEW_PURCHORD, 0};
constexpr Selection kForBill{3800, 0, kPurchaseToPurchase, TVIEW_ITEMRECEIPT, TCritType::kForBill};
constexpr Selection kForReceipt{3850, 3875, kPurchaseToPurchase, TVIEW_BILL, TCritType::kForReceipt};
constexpr Selection kForCheck{3750, 0, kPurchaseToPurchase, TVIEW_PURCHORD, TCritType::kForCheck};

// Drafts, and what waits for its approval or was refused it, can't be received.
int64_t PoSelApprovalFilterProc(TxListTag*, TxListProcMsgTag message, int64_t, int64_t line) {
    // Starts as a status that passes, so a row stays listed if the call leaves it untouched.
    ApprovalsStatus status = kNotUnderApproval;
    if (message != kTxListFilled) return 1;
    // The filter gets the number of a line, while approvals are kept by transaction, hence the
    // conversion.
    ApprovalsDataLayerAdapter::GetTxnApprovalStatus(TargNumToMasterNum(uint32_t(line), TVIEW_ANY), status);
    return status == kApproved || status == kApprovedByRule || status == kNotUnderApproval ||
           status == kApprovalDeleted;
}

class OrderSelectionDlg : public TxListSelectDlg {
  public:
    // Keeps references to both arguments, so they must live as long as the dialog. The choice is
    // written to at the end.
    OrderSelectionDlg(const Selection& selection, OrderChoice& choice)
        : TxListSelectDlg(GetTabrixInstance(), selection.layout, kList, kPickSeveral, choice.vendor),
          m_selection(selection),
          m_choice(choice) {
        if (selection.scanningLayout && BarcodeReader::GetInstance()->GetBarcodesAreOnPreference())
            m_form = selection.scanningLayout;
    }

    bool Run() {
        if (m_selection.feature == kOrderToBill) TrackFeatureLock("FeatureOpened", "PO2Bill");
        // If the vendor can't be locked, the dialog still opens, but without a vendor, and the
        // user picks one there.
        if (m_name.IsValid() && !AcquireFeatureLock(m_name, true)) m_name = CName();
        // Both ways out come before HandOver, which is why the caller finds the choice unchanged
        // after a false.
        if (FormWinCreate() == kObjCancel || FOTxlGetCount(m_list) == 0) return false;
        HandOver();
        return true;
    }

  private:
    uint32_t GetFOListStyleForForm() override { return 0; }
    uint32_t GetFOListStyleForList() override { return kTxlAlways | kTxlLocksTicked | kTxlTellsRefusals; }
    int16_t GetFeatureLockId() override { return m_selection.feature; }
    // The locked feature also tells the two modes apart: kPurchaseToPurchase lists a second kind
    // of transaction and needs a column for the type, kOrderToBill lists orders alone.
    bool ListsOtherKinds() const { return m_selection.feature == kPurchaseToPurchase; }
    bool HidesUnapproved() const { return !ListsOtherKinds() && Approvals::IsApprovalApplicable(); }

    void GetFOListColumnsForList(std::vector<FOTxListColumn>& columns) override {
        columns = {kTxlTick, kTxlDate, kTxlDocument, kTxlMemo};
        // Position 2 puts the type between date and document: tick, date, type, document, memo.
        if (ListsOtherKinds()) columns.insert(columns.begin() + 2, kTxlType);
    }

    // Those that the transaction has taken already are listed too, though it has left nothing of them.
    void InitCrit(TCritType& criteria) override {
        TViewBitset views(TVIEW_PURCHORD);
        // For kOrders, kOrdersToScan and kForCheck this is TVIEW_PURCHORD once more, which adds no
        // further kind.
        views.Add(m_selection.alsoListed);
        criteria.SetView(views);
        criteria.flags = TCritType::kPosting | TCritType::kNonPosting;
        criteria.openOnly = TCritType::kOpenDocuments;
        criteria.receiveFor = m_selection.receiveFor;
        criteria.linked = m_choice.receiver;
    }

    int16_t FormWinCreate() override {
        // Begins as cancelled, so a window that never sets a result counts as a refusal in Run.
        int16_t result = kObjCancel;
        auto bind = [this](const FormObjTag& object) -> FieldEntry {
            if (object.id == kScanning) return {kFieldCheck, &m_isScanning};
            if (object.id == kList) return {kFieldList, &m_selectedRow, int32_t(GetFOListStyleForForm())};
            return {kFieldElement,
                    MakeBinder<CName>(this, &OrderSelectionDlg::GetName, &OrderSelectionDlg::SetVendor),
                    KxEnumerations::kNameVendor + 1};
        };
        ::FormWinCreate(m_module, m_form, &PoSelFormProc, static_cast<TxListSelectDlg*>(this), nullptr, this,
                        1, &result, FieldsOfLayout(m_module, m_form, bind));
        m_window = nullptr;
        return result;
    }

    bool InitFoList(FormWinTag* window) override {
        constexpr int16_t kTexts = 14351, kReference = 273, kOrderNumber = 274;
        // The base has to set up the list first: the title, the tick check and the filter below
        // are all attached to m_list.
        if (!TxListSelectDlg::InitFoList(window)) return false;
        FOTxlSetColTitle(m_list, kTxlDocument,
                         HostText(kTexts, ListsOtherKinds() ? kReference : kOrderNumber));
        FOTxlSetClientProc(m_list, &MayTick);
        if (HidesUnapproved()) FOTxlSetClientFilterProc(m_list, &PoSelApprovalFilterProc);
        FormWinSetObjShown(window, kApprovalNote, HidesUnapproved());
        return true;
    }

    static int64_t PoSelFormProc(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t field,
                                 int64_t d1, int64_t d2) {
        auto* dialog = static_cast<OrderSelectionDlg*>(FormWinGetRefCon(window));
        // The base procedure goes first, since the rows must be in the list before they can be
        // ticked.
        const int64_t answer = FormProc(window, event, object, field, d1, d2);
        if (event == kFormListFill) dialog->TickEarlierChoice();
        return answer;
    }

    void OnFirstTimeSetup() override {
        if (m_name.IsValid()) FormWinSelectObj(m_window, kList, 2);
    }

    // --- The vendor ---

    HRESULT SetVendor(const CName& vendor, CBFunctor0) { return m_name = vendor, kOk; }
    bool OnValidateField(int16_t field, FormObjTag*, const void* value, bool, bool) override {
        const auto* vendor = static_cast<const CName*>(value);
        // An empty vendor passes without a check; another one must get through ValidateNameChange
        // before SetVendor stores it.
        return field != kVendor || vendor->IsNotValid() || ValidateNameChange(*vendor);
    }
    void OnDataChanged(int16_t field) override {
        if (field != kVendor) return;
        // The new rows come without the earlier ticks, so these are set again after the refill,
        // and m_tickedBefore is counted anew for this vendor.
        RefreshList(kFormListFill, true);
        TickEarlierChoice();
    }
    FOEditCustomStaticTextStyleTag OnFieldHasCustomStaticText(int16_t field) override {
        return field == kVendor && PrefGetPrefHandle()->GetUseMultiCurrency() ? kAfterLabel : kNoStaticText;
    }

    // --- Ticks ---

    bool MayChooseNone() override { return m_tickedBefore || m_isScanning; }

    // One that another user holds stays ticked: the transaction has its lines already.
    void TickEarlierChoice() {
        constexpr int16_t kForLinking = 2;
        for (int32_t row = 0; row < FOTxlGetCount(m_list); ++row) {
            if (!SetContains(m_choice.masters, FOTxlGetMasterRecNum(m_list, row))) continue;
            LockReturnInfoType refusal;
            // Asks for a lock only where the row has none yet. A failure is just logged, and the
            // row is ticked below all the same.
            if (!FOTxlGetTransLock(m_list, row) &&
                !FOTxlAcquireTransLock(m_list, row, kForLinking, &refusal, false))
                KX_LOG(0, 6)("Getting translock failed.  Why?\n");
            FOTxlSetCheck(m_list, row, true, true);
        }
        // Counted before the transaction at hand is ticked, so that one counts as a new tick
        // towards the limit in MayTick. A count above 0 also lets the user accept with no ticks,
        // which is how he takes back an earlier choice.
        m_tickedBefore = FOTxlGetSelectedCount(m_list);
        TickWhatIsAtHand();
    }

    // As its user would.
    void TickWhatIsAtHand() {
        for (int32_t row = 0; row < FOTxlGetCount(m_list); ++row) {
            if (FOTxlGetMasterRecNum(m_list, row) != m_choice.atHand) continue;
            FOTxlChoose(m_list, row);
            // Toggling a row that is ticked already, as one of the earlier choice may be, would
            // take its tick away.
            if (!FOTxlGetCheck(m_list, row)) FOTxlToggle(m_list, row);
        }
    }

    static int64_t MayTick(FOTxlTag* list, int16_t message, int32_t) {
        constexpr int32_t kTooMany = 1656;
        auto* dialog = static_cast<OrderSelectionDlg*>(static_cast<TxListSelectDlg*>(FOTxlGetRefCon(list)));
        // The limit is on ticks beyond the earlier ones. With 3 ticked at the start, the next is
        // refused once 515 are ticked, as 515 - 3 reaches 512.
        const bool isRefused =
            message == kTxlChecks && FOTxlGetSelectedCount(list) - dialog->m_tickedBefore >= kMostTicks;
        if (isRefused) new DelayedWarnMsg(kTooMany);
        return isRefused;
    }

    void HandOver() {
        // The earlier transactions belong to the former vendor and have no rows in this list, so
        // the loop below would never remove them.
        if (m_name != m_choice.vendor) SetClear(m_choice.masters);
        for (int32_t row = 0; row < FOTxlGetCount(m_list); ++row) {
            const uint32_t master = FOTxlGetMasterRecNum(m_list, row);
            if (!FOTxlGetCheck(m_list, row)) {
                // Works row by row: a transaction of the same vendor that isn't listed keeps its
                // place in the set.
                SetRemoveElem(m_choice.masters, master);
                continue;
            }
            SetAddElem(m_choice.masters, master);
            if (TransLock* lock = FOTxlGetTransLock(m_list, row)) {
                // The choice needs a reference of its own, because it is used after the dialog and
                // its list are gone. Rows ticked without a lock add nothing to `locks`, so it can
                // be shorter than `masters`.
                lock->AddReference();
                *static_cast<TransLock**>(m_choice.locks.GetItem(m_choice.locks.AddItem())) = lock;
            }
        }
        m_choice.vendor = m_name;
        m_choice.isScanning = m_isScanning;
    }

    const Selection& m_selection;
    OrderChoice& m_choice;
    int32_t m_tickedBefore = 0;
    uint8_t m_isScanning = 0;
};

}  // namespace

bool SelectOpenPurchaseOrders(OrderChoice& choice, TViewType view) {
    // Goods can be counted by barcode just for a bill or a receipt; for other kinds the layout
    // without scanning is used.
    return OrderSelectionDlg(view == TVIEW_BILL || view == TVIEW_ITEMRECEIPT ? kOrdersToScan : kOrders,
                             choice)
        .Run();
}

bool SelectPurchaseTransactions(OrderChoice& choice, TViewType view) {
    // Whatever is neither a bill nor a receipt is treated as a check.
    return OrderSelectionDlg(view == TVIEW_BILL          ? kForBill
                             : view == TVIEW_ITEMRECEIPT ? kForReceipt
                                                         : kForCheck,
                             choice)
        .Run();
}
