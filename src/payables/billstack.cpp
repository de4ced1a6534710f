/*
 * Runs the window in which bills, vendor credits and item receipts are entered, stepped through
 * and printed. Whether enhanced receiving is on decides if receipts share it with bills or have a
 * look of their own; ShowsOnlyReceipts repeats that test for the ribbon, the menus and the
 * stepping. Landed cost commands go through free functions that fetch the bill from the window
 * after checking the current field. Printing saves changes first, and printing without landed cost
 * is the same route with a flag set meanwhile.
 */
#include "src/payables/billstack.h"

#include <cstring>

#include "host/books/catalogmodel/lists.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/settingsstore/landedcost.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/bill.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/contextlines.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "src/edit/editfromcommand.h"
#include "src/framework/chaincommands.h"
#include "src/framework/formcommands.h"
#include "src/framework/module.h"
#include "src/inventorytools/landedcostutil.h"
#include "src/inventorytools/landedcostwindow.h"
#include "src/payables/billbase.h"
#include "src/payables/billprint.h"
#include "src/payables/payableobjects.h"
#include "src/paybills/discounts.h"
#include "src/printing/kxprint.h"

using namespace PayableObjects;

// --- Opening ---

namespace {

const FormsInitialiser kInitialiser(FormsInitialiser::kBillStack, &CBillStack::InitializeModule);
// Exists for its side effect: the comma expression stores the function in the forms library and
// then yields true. The function supplies kTxDueDate itself, so callers pass just the bill.
const bool kHandedIn = (
    GetFormsLibrary().CalcBillTxDates = [](TEditTag* bill) { CalcBillTxDates(bill, kTxDueDate); }, true);

bool IsEnhanced() {
    return StockPrefs().GetEnhancedInventoryReceiving();
}

constexpr int16_t kBillsStrip = 731, kReceiptsStrip = 733;

}  // namespace

HRESULT CBillStack::InitializeModule() {
    // The && stops at the first command that can't be added, and those after it aren't tried.
    const bool areAdded = AddOpeningCommand<TVIEW_BILL, kMenuEnterBills>("bill") &&
                          AddOpeningCommand<TVIEW_ITEMRECEIPT, kMenuReceiveItems>("itemreceipt") &&
                          AddOpeningCommand<TVIEW_BILLREFUND, 0>("billcr");
    return areAdded ? kOk : kErrFailure;
}

// Tests the view parameter because the look is needed by the base constructor, before the window
// can be asked for its view.
CBillStack::CBillStack(TEditTag* edit, uint32_t recNum, TViewType view)
    : CPurchaseStack(view == TVIEW_ITEMRECEIPT && IsEnhanced()
                         ? Look{.layout = 912, .strip = kReceiptsStrip, .bar = 9, .contextMenu = 146}
                         : Look{.layout = 910, .strip = kBillsStrip, .bar = 9, .contextMenu = 146},
                     edit, recNum, view) {
    CreateNameHistorySubform();
}

CBillStack::~CBillStack() {
    ForgetUpload();
}

HWND CBillStack::Create(TEditTag* edit, uint32_t recNum, TViewType view, uint8_t itemsTab) {
    // Marked before the stack is built, because the stack takes the edit over in its constructor
    // call. Without an edit, itemsTab has no effect.
    if (edit && itemsTab) edit->bits.word1 |= kBeginsOnItems;
    return Open(std::make_unique<CBillStack>(edit, recNum, view));
}

bool CBillStack::ShowsOnlyReceipts() const {
    return GetView() == TVIEW_ITEMRECEIPT && IsEnhanced();
}

// --- From one transaction to the next ---

// An uploaded bill stays as long as the window does on it.
void CBillStack::OnRestart(int16_t button) {
    const bool stays =
        button == kButtonSaveReload || button == kButtonKeepSaved || button == kButtonPlainRestart;
    HideThumbnail();
    // Comes after the thumbnail is hidden and before the base class moves on, so another
    // transaction doesn't begin with the former one's document.
    if (!stays) ForgetUpload();
    CPurchaseStack::OnRestart(button);
}

void CBillStack::OnRestarted() {
    TellRibbon("enterBill=%d", ShowsOnlyReceipts());
    CPurchaseStack::OnRestarted();
    // A document still held here was kept by OnRestart, which hid its thumbnail; this brings it
    // back.
    if (!m_upload.document.IsEmpty()) InitPreviewThumbnail();
}

TViewBitset CBillStack::GetSteppedViews() const {
    // A window for receipts steps through receipts alone. Otherwise they join the bills while
    // enhanced receiving is off, and bills and credits need the permission to change bills. With
    // enhanced receiving on and no such permission, the set is empty.
    if (ShowsOnlyReceipts()) return TVIEW_ITEMRECEIPT;
    TViewBitset views;
    if (!IsEnhanced()) views.Add(TVIEW_ITEMRECEIPT);
    if (FeaturePermissionAvailable(kBills, kActionChange, false)) {
        views.Add(TVIEW_BILL);
        views.Add(TVIEW_BILLREFUND);
    }
    return views;
}

bool CBillStack::TitleNamesAccount() const {
    return AccntTypeHasMult(KxEnumerations::kAccntPayable, KxEnumerations::kSpecialPayables);
}

// --- Printing ---

int32_t CBillStack::OnPrint() {
    constexpr int32_t kNoBillYet = 1899, kNoReceiptYet = 1977;
    return Print({GetActiveTab() == kReceiptTab ? kNoReceiptYet : kNoBillYet, nullptr,
                  [this] { return PrintBillSlip(); }, "PrintBill returned failure result", true});
}

int32_t CBillStack::OnPrintWithoutLandedCost() {
    // OnPrint reaches PrintBillSlip through a callback without arguments, so the wish travels in
    // this member. It is cleared afterwards, or the next ordinary print would leave out landed
    // cost too.
    m_printsWithoutLandedCost = true;
    const int32_t result = OnPrint();
    m_printsWithoutLandedCost = false;
    return result;
}

int32_t CBillStack::PrintBillSlip() {
    constexpr int32_t kPrintsLandedCost = 2642;
    CTransaction* transaction = GetTransaction();
    // Changes are recorded before printing; if that fails, nothing is printed and the caller gets
    // a code of its own for it.
    if (OnIsFormDirty() && FAILED(transaction->Record(0, 1))) return kErrNotSavedForPrint;
    // Null for a transaction that isn't a CBill. That just skips the message; the printing goes
    // on.
    const auto* bill = dynamic_cast<CBill*>(transaction);
    if (bill && CLandedCostLauncher::IsLandedCostFeatureEnabled() && bill->IsLandedCostCalculated() == 1 &&
        !m_printsWithoutLandedCost) {
        OneTimeMessage(nullptr, kPrintsLandedCost, nullptr, nullptr, nullptr);
    }
    return BillPrintSlip().PrintSlip(transaction->GetTEditHandle(), false, m_printsWithoutLandedCost)
               ? kOk
               : kErrFailure;
}

// --- Landed cost ---

namespace {

// With what is being typed. Null: it shows no bill, or that is refused.
CBill* BillForLandedCost(CTransactionForm& form) {
    // The feature is tested first, so while it is off the field being typed isn't validated.
    const bool mayGoOn =
        CLandedCostLauncher::IsLandedCostFeatureEnabled() && FormWinValidateCurObj(form.GetHFormWin());
    return mayGoOn ? dynamic_cast<CBill*>(form.GetTransaction()) : nullptr;
}

int32_t OfferLandedCost(CTransactionForm& form) {
    if (CBill* bill = BillForLandedCost(form)) SpreadLandedCost(*bill);
    return kOk;
}

int32_t RemoveLandedCost(CTransactionForm& form) {
    CBill* bill = BillForLandedCost(form);
    // Having no bill to work on isn't reported as an error.
    if (!bill) return kOk;
    const HRESULT result = CLandedCostUtil().UnApplyLandedCost(bill);
    auto* shown = dynamic_cast<CBillBaseForm*>(static_cast<CBillStack&>(form).GetTransactionSubForm());
    // The bill was changed behind the form, so the form is filled again, whatever the result was.
    if (shown) shown->InitForm();
    return result;
}

int32_t PrintWithoutLandedCost(CTransactionForm& form) {
    // The cast is unchecked; it holds because CBillStack itself adds this command to its windows.
    return static_cast<CBillStack&>(form).OnPrintWithoutLandedCost();
}

}  // namespace

// --- Menus, commands and the strip ---

void CBillStack::OnSetMenuState(SetMenuStateTag* state) {
    CPurchaseStack::OnSetMenuState(state);
    if (!state->info) return;
    const auto offer = [state](int32_t item, bool applies) {
        // A line that doesn't apply is taken out of the menu, not greyed.
        applies ? GlueEnableMenuItem(state->menu, item) : RemoveContextLine(*state, item);
    };
    offer(kMenuPurchaseOrder, StockPrefs().GetInventory());
    // With enhanced receiving on, a bill offers the way to receipts and a receipt the way to
    // bills. With it off, both lines go, since one window holds both kinds.
    offer(kMenuReceiveItems, IsEnhanced() && GetView() == TVIEW_BILL);
    offer(kMenuEnterBills, ShowsOnlyReceipts());
    if (ShowsOnlyReceipts()) {
        for (int32_t item : {kMenuRecalculate, kMenuClearSplits}) RemoveContextLine(*state, item);
    }
}

void CBillStack::OnSetCommandContext(KXCommandMap* commands) {
    HINSTANCE module = GetTabrixInstance();
    const TViewType view = GetView();
    AddStackCommands(commands, view == TVIEW_BILL         ? "bill_"
                               : view == TVIEW_BILLREFUND ? "billcr_"
                                                          : "itemreceipt_");
    // A credit is printed by the same command as a bill, though its stack commands have a prefix
    // of their own.
    commands->Add(new CTransactionFormPrintCommand(
        module, view == TVIEW_ITEMRECEIPT ? "itemreceipt_print" : "bill_print"));
    commands->Add(new TransactionFormCommand<&OfferLandedCost>(module, "bill_landedcost"));
    commands->Add(new TransactionFormCommand<&RemoveLandedCost>(module, "bill_unapplylandedcost"));
    commands->Add(new TransactionFormCommand<&PrintWithoutLandedCost>(module, "bill_printwithoutlandedcost"));
    CPurchaseStack::OnSetCommandContext(commands);
}

void CBillStack::Getpreferenceforforms(char* text) {
    // A receipt brings in stock in either mode, a bill just while enhanced receiving is off. A
    // receipt window of its own thus gives RECVITEMS;stocklist=1; if GetRSB is true.
    const bool bringsStock = GetView() == TVIEW_ITEMRECEIPT || (GetView() == TVIEW_BILL && !IsEnhanced());
    Util::TString context;
    context.Format("%s%sstocklist=%d;", ShowsOnlyReceipts() ? "RECVITEMS;" : "BILL;",
                   ShowsOnlyReceipts() ? "" : DescribeLineButtons().c_str(),
                   bringsStock && StockPrefs().GetRSB());
    std::strcpy(text, context.c_str());
}
