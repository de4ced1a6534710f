/*
 * Finds the right, layout, name and window opener for a transaction kind, using a constant table
 * indexed by the kind and a parallel array of registered objects. For layout, name and window a
 * registered object is asked first and the table row serves as the fallback; the right comes from
 * the table alone. An opening passes from OpenViewWindow to one opener, which hands the edit
 * record to a form or frees it when none is made. Objects have to be registered before the first
 * lookup that should see them, and pointers to them end with FreeTransViews.
 */
#include "src/edit/viewtable.h"

#include <array>
#include <memory>
#include <type_traits>

#include "host/books/commonkit/locks.h"
#include "host/books/commonkit/stringlists.h"
#include "host/books/hostservices/approvals.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/transview.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/bill.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/inifiles.h"
#include "host/ground/baseruntime/ops.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/arguments.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/services/hoursledger/hoursledger.h"
#include "host/services/wageengine/wageengine.h"
#include "host/services/wagestrings/wagestrings.h"
#include "src/accounting/journal.h"
#include "src/accounting/previewliabilityform.h"
#include "src/banking/deposit.h"
#include "src/banking/transfer.h"
#include "src/edit/editfromcommand.h"
#include "src/edit/initvalues.h"
#include "src/edit/tedit.h"
#include "src/framework/module.h"
#include "src/inventory/builditem.h"
#include "src/inventory/invtransfer.h"
#include "src/inventory/itemupd.h"
#include "src/payables/billstack.h"
#include "src/payables/checkstack.h"
#include "src/payables/creditcardstack.h"
#include "src/purchases/purchorder.h"
#include "src/receivables/arcreditcardrefund.h"
#include "src/receivables/recvpmts.h"
#include "src/sales/cashsale.h"
#include "src/sales/credmemo.h"
#include "src/sales/invoice.h"
#include "src/sales/salesorder.h"

// --- Registered kinds ---

namespace {

// Owns the registered objects, one slot for each kind, with the kind's value as the index. An
// empty slot means that the built-in row applies.
std::array<std::unique_ptr<TransView>, TVIEW_TOTVIEWS> _PTransView;

}  // namespace

// The range is tested before the array is indexed, so callers may pass an unchecked number and get
// null for it. The pointer is borrowed; the slot keeps the object.
TransView* GetPTransView(int16_t view) {
    return view >= TVIEW_ANY && view < TVIEW_TOTVIEWS ? _PTransView[view].get() : nullptr;
}

bool TransViewRegister(TViewType view, TransView* pTransView) {
    // On this refusal the object has not been taken over and still belongs to the caller.
    if (!KX_VERIFY(pTransView != 0) || !KX_VERIFY(view >= TVIEW_ANY && view < TVIEW_TOTVIEWS)) return false;
    // The result is not used: an occupied slot does not stop the registration. The next line then
    // deletes the former object, and pointers to it obtained earlier become invalid.
    KX_VERIFY(_PTransView[view] == 0);
    _PTransView[view].reset(pTransView);
    return true;
}

// Afterwards the built-in rows answer again, and kinds whose row names OpenRegistered open no
// window.
void FreeTransViews() {
    for (auto& registered : _PTransView) registered.reset();
}

namespace {

// --- Layouts that depend on more than the kind ---

struct FormLayout {
    // Stays 0 when nobody supplies a layout, as for an unregistered TVIEW_GENERIC. The id has a
    // meaning only together with the module whose resources hold it.
    uint16_t id = 0;
    HINSTANCE module = GetTabrixInstance();
};

FormLayout RegisteredLayout(TViewType view, const TargType*) {
    FormLayout layout;
    if (TransView* registered = GetPTransView(int16_t(view)))
        registered->GetFormResource(&layout.id, &layout.module);
    // Without a registered object this is still the default: id 0 in the main module.
    return layout;
}
// The open window may be the one with a bar about signing up.
FormLayout PaymentLayout(TViewType, const TargType*) {
    constexpr uint16_t kPlain = 5600, kSigningUp = 5599;
    // Depends on which windows are open at this moment, so the answer should be asked for anew and
    // not kept.
    return {FindOurWindow(kFormWindow, kSigningUp, GetTabrixInstance()) ? kSigningUp : kPlain};
}
FormLayout ReceiptLayout(TViewType, const TargType*) {
    // The cast is needed because both literals are int, and braces do not allow a narrowing from a
    // value chosen at run time. The same holds for the other layouts chosen this way.
    return {uint16_t(StockPrefs().GetEnhancedInventoryReceiving() ? 912 : 910)};
}
FormLayout LiabilityLayout(TViewType, const TargType* line) {
    // Only a line that is present and has record number 0 gives 930. Without a line, or with a
    // stored one, the layout is 900, the same as for ordinary checks.
    return {uint16_t(line && line->GetRecNum() == 0 ? 930 : 900)};
}
FormLayout AssemblyLayout(TViewType, const TargType*) {
    return {uint16_t(StockPrefs().GetMultiSite() ? 30587 : 30500)};
}
FormLayout EstimateLayout(TViewType, const TargType*) {
    return {401, GetZORRINInstance()};
}
FormLayout BeginningBalanceLayout(TViewType, const TargType*) {
    // The number comes from the form family itself and belongs to another module than the default,
    // so both must be given together.
    return {uint16_t(BeginBalsGetFormNum()), GetKXPInstance()};
}
FormLayout AdjustmentLayout(TViewType view, const TargType* line) {
    return {uint16_t(LiabAdjustGetFormNum(line, view)), GetKXPInstance()};
}

// --- Openers ---

// A form family's own create function, called with as much of the opening as it wants to know.
template <auto create>
HWND Open(const ViewOpening& opening) {
    // Decided at compile time, and the branch not chosen is not instantiated, so create functions
    // with two and with three parameters both fit. Default arguments do not count through a
    // function pointer: a function with a defaulted third parameter is called with the kind.
    if constexpr (std::is_invocable_v<decltype(create), TEditTag*, uint32_t>) {
        return create(opening.edit, opening.recNum);
    } else {
        return create(opening.edit, opening.recNum, opening.view);
    }
}

// Of those that leave the record to their caller when no window results.
template <auto create>
HWND OpenOrFree(const ViewOpening& opening) {
    HWND window = Open<create>(opening);
    // Use this wrapper just for create functions that leave the record alone on failure. With one
    // that frees it by itself, the record would be freed twice.
    if (!window) FreeTEdit(opening.edit);
    return window;
}

HWND OpenRegistered(const ViewOpening& opening) {
    if (TransView* registered = GetPTransView(int16_t(opening.view)))
        return HWND(registered->OpenTransaction(opening.edit, opening.recNum));
    // No object means that no form will take the record, so it has to be freed here to keep the
    // promise of ViewOpening.
    FreeTEdit(opening.edit);
    return nullptr;
}

HWND OpenReceivedPayment(const ViewOpening& opening) {
    return CReceivePaymentsForm::Create(opening.edit, opening.recNum, opening.extra);
}

HWND OpenItemReceipt(const ViewOpening& opening) {
    // The last argument is the one that OpenBill derives from the command; an item receipt is
    // opened for items whatever the command was.
    return CBillStack::Create(opening.edit, opening.recNum, opening.view, true);
}

// Imported data goes into the new bill at once.
bool TakeUpImportedBill(HWND window, const Util::TString& data) {
    auto* form = static_cast<CBillStack*>(FormWinGetRefCon(FormWinHandleFromWindow(window)));
    if (!form) {
        KX_LOG(4, 5)("Invalid BillStack handle");
        return false;
    }
    // A failed fill is only logged and still counts as taken up, so the user keeps the window.
    // Just a missing form makes the result false.
    if (!form->FillUploadBillsData(dynamic_cast<CBill*>(form->GetTransaction()), data))
        KX_LOG(4, 5)("Not able to update the native bill form with imported bill data.");
    return true;
}

HWND OpenBill(const ViewOpening& opening) {
    constexpr int32_t kForItems = 413;
    // Null both when no initial values were given and when they are of another type, so one test
    // below covers both.
    auto* values = dynamic_cast<const CustomizableTEditInitValueInfo*>(opening.initValues);
    HWND window = CBillStack::Create(opening.edit, opening.recNum, opening.view, opening.extra == kForItems);
    // TVIEW_BILLREFUND shares this opener but does not take imported data.
    bool isImported = opening.view == TVIEW_BILL && values && !values->uploadBillParams.IsEmpty();
    return isImported && !TakeUpImportedBill(window, values->uploadBillParams) ? nullptr : window;
}

HWND OpenLiabilityCheck(const ViewOpening& opening) {
    // Asked before a form exists, so on a refusal the record is still unowned and must be freed
    // here.
    if (ApproveLaunchFeature(kLiabilityChecks).ApproveAll().Failed()) {
        FreeTEdit(opening.edit);
        return nullptr;
    }
    return opening.source
               ? PreviewLiabilityStack::Create(opening.edit, opening.recNum, opening.view, opening.source)
               : CCheckStack::Create(opening.edit, opening.recNum, opening.view);
}

// The command that asked for the window may have named a site.
HWND OpenAdjustmentForSite(const ViewOpening& opening) {
    int32_t site = TakeSharedSite();
    HWND window = CInventoryAdjustForm::Create(opening.edit, opening.recNum);
    // With no window there is nothing to fill, and with no site named the new form stays as it was
    // created.
    if (!window || site == kNoSite) return window;
    if (CInventoryAdjustForm::OnInitFillFormData(window, SharedCommandArguments(), site) == kOk)
        return window;
    // A form that could not be filled for the site is closed again without a question. The record
    // is not freed here, since it went to the form when the window was made.
    FormWinClose(FormWinHandleFromWindow(window), kCloseWithoutAsking, 0);
    return nullptr;
}

HWND OpenAdjustment(const ViewOpening& opening) {
    constexpr int16_t kAdjustmentFeature = 15;
    constexpr int32_t kShiftKey = 0x10;
    ASingleUserOnlyFeature lock;  // until the window is there
    // The lock is tried only if the feature may not run in multi-user mode as it is. If both fail,
    // the record is freed, as no form has taken it. A lock that was acquired is held by the local
    // object until this function returns.
    if (!ASingleUserOnlyFeature::OkayToPerformSUFeatureinMU(kAdjustmentFeature) &&
        !lock.AcquireLock(kAdjustmentFeature)) {
        FreeTEdit(opening.edit);
        return nullptr;
    }
    if (!_UtilGetPrivateProfileInt("debugging", "newItemAdj", 0, GetKXDebugIniFileName()))
        return OpenAdjustmentForSite(opening);
    // GetAsyncKeyState sets the highest bit while the key is down, which makes the result
    // negative. The older form needs the debug setting, the key and a company without multiple
    // sites, all three.
    const bool isOlder = GetAsyncKeyState(kShiftKey) < 0 && !StockPrefs().GetMultiSite();  // it has no sites
    return isOlder ? EditItemAdj(opening.edit, opening.recNum)
                   : CInventoryAdjustForm::Create(opening.edit, opening.recNum);
}

// --- The table ---

struct ViewLayout {
    // Both constructors are implicit on purpose of the table: a cell may be a plain number such as
    // 920 or a function such as &ReceiptLayout. With a number `find` stays null, and TViewToForm
    // uses that to tell them apart.
    constexpr ViewLayout(uint16_t fixed) : id(fixed) {}
    constexpr ViewLayout(FormLayout (*finder)(TViewType, const TargType*)) : find(finder) {}
    uint16_t id = 0;
    FormLayout (*find)(TViewType view, const TargType* line) = nullptr;
};

// Each row names an opener, and OpenViewWindow calls it without a null test; a new row must do the
// same.
struct ViewRow {
    TViewType view;
    int16_t feature;
    ViewLayout layout;
    HWND (*open)(const ViewOpening& opening);
};

constexpr int16_t kNoFeature = 0;

// clang-format off
constexpr std::array<ViewRow, TVIEW_TOTVIEWS> kViews{{
    {TVIEW_ANY,               kNoFeature,             &RegisteredLayout,       &OpenRegistered},
    {TVIEW_CCARD,             kCardCharges,           920,                     &Open<&CCreditCardStack::Create>},
    {TVIEW_DEPOSIT,           kDeposits,              2300,                    &Open<&CDepositForm::Create>},
    {TVIEW_CHECK,             kChecks,                900,                     &Open<&CCheckStack::Create>},
    {TVIEW_INVOICE,           kInvoices,              600,                     &Open<&EditInvoice>},
    {TVIEW_CASHSALE,          kSalesReceipts,         700,                     &Open<&EditCashSale>},
    {TVIEW_CREDMEMO,          kCreditMemos,           800,                     &Open<&EditCreditMemo>},
    {TVIEW_APPPAY,            kReceivedPayments,      &PaymentLayout,          &OpenReceivedPayment},
    {TVIEW_GENJRNL,           kJournal,               2700,                    &Open<&CGeneralJournalForm::Create>},
    {TVIEW_BILL,              kBills,                 910,                     &OpenBill},
    {TVIEW_GENERIC,           kNoFeature,             &RegisteredLayout,       &OpenRegistered},
    {TVIEW_AP_CCREFUND,       kCardCharges,           920,                     &Open<&CCreditCardStack::Create>},
    {TVIEW_BILLREFUND,        kBills,                 910,                     &OpenBill},
    {TVIEW_AR_CCREFUND,       kCardRefunds,           30520,                   &Open<&ARCreditCardRefundForm::Create>},
    {TVIEW_BILLCHECK,         kBillPayments,          900,                     &Open<&CCheckStack::Create>},
    {TVIEW_BILLCCARD,         kBillPayments,          920,                     &Open<&CCreditCardStack::Create>},
    {TVIEW_SALESTAXPMT,       kSalesTaxPayments,      900,                     &Open<&CCheckStack::Create>},
    {TVIEW_PURCHORD,          kPurchaseOrders,        2600,                    &Open<&EditPurchaseOrder>},
    {TVIEW_ITEMADJ,           kInventoryAdjustments,  12800,                   &OpenAdjustment},
    {TVIEW_ITEMRECEIPT,       kItemReceipts,          &ReceiptLayout,          &OpenItemReceipt},
    {TVIEW_PAYCHECK,          kPaychecks,             900,                     &Open<&CCheckStack::Create>},
    {TVIEW_LIABCHECK,         kLiabilityChecks,       &LiabilityLayout,        &OpenLiabilityCheck},
    {TVIEW_BEGINBALCHECK,     kBeginningBalances,     &BeginningBalanceLayout, &OpenOrFree<&EditBeginBals>},
    {TVIEW_LIABADJUST,        kLiabilityAdjustments,  &AdjustmentLayout,       &OpenOrFree<&EditLiabAdjust>},
    {TVIEW_ESTIMATE,          kEstimates,             &EstimateLayout,         &OpenRegistered},
    {TVIEW_STMTCHG,           kStatementCharges,      &RegisteredLayout,       &OpenRegistered},
    {TVIEW_TRANSFER,          kTransfers,             22600,                   &Open<&CTransferForm::Create>},
    {TVIEW_SALESORDER,        kSalesOrders,           30000,                   &Open<&EditSalesOrder>},
    {TVIEW_CARRYOVER,         kLiabilityAdjustments,  &AdjustmentLayout,       &OpenOrFree<&EditLiabAdjust>},
    {TVIEW_BUILDASSEMBLY,     kAssemblyBuilds,        &AssemblyLayout,         &Open<&EditBuildAssembly>},
    {TVIEW_EFPLIABCHECK,      kNoFeature,             &RegisteredLayout,       &OpenRegistered},
    {TVIEW_PRIORPMT,          kLiabilityAdjustments,  &AdjustmentLayout,       &OpenOrFree<&EditLiabAdjust>},
    {TVIEW_REFUNDCHECK,       kLiabilityAdjustments,  &AdjustmentLayout,       &OpenOrFree<&EditLiabAdjust>},
    {TVIEW_EFT,               kNoFeature,             &RegisteredLayout,       &OpenRegistered},
    {TVIEW_EFT_REFUND,        kNoFeature,             &RegisteredLayout,       &OpenRegistered},
    {TVIEW_EFT_BILLPMT,       kNoFeature,             &RegisteredLayout,       &OpenRegistered},
    {TVIEW_INVENTORYTRANSFER, kInventoryTransfers,    32100,                   &Open<&CInventoryTransferForm::Create>},
    {TViewType(37),           kNoFeature,             &RegisteredLayout,       &OpenRegistered},
}};
// clang-format on

constexpr bool StandsInOrder() {
    // The kind is used directly as the index, so a row's position must equal its value. Swapping
    // the rows of TVIEW_DEPOSIT and TVIEW_CHECK would stop the build at the assertion below.
    for (size_t view = 0; view < kViews.size(); ++view) {
        if (size_t(kViews[view].view) != view) return false;
    }
    return true;
}
static_assert(StandsInOrder());

// A value out of range gets the row of TVIEW_ANY. TVIEW_TOTVIEWS, for example, yields feature 0,
// layout id 0 and, through OpenRegistered, a freed record and no window.
const ViewRow& RowOf(TViewType view) {
    return kViews[view >= TVIEW_ANY && view < TVIEW_TOTVIEWS ? view : TVIEW_ANY];
}

}  // namespace

ProgramFeature TViewToFeature(TViewType view) {
    // Registered objects are not asked: a kind that has one still takes the right in its table
    // row.
    return ProgramFeature(RowOf(view).feature);
}

void TViewToForm(TViewType view, uint16_t* layout, HINSTANCE* module, const TargType* line) {
    const ViewLayout& builtIn = RowOf(view).layout;
    // A registered object replaces the row's layout even for a built-in kind. TVIEW_INVOICE gives
    // 600 in the main module until an object is registered for it, then whatever its
    // GetFormResource fills in.
    const ViewLayout wanted = GetPTransView(int16_t(view)) ? ViewLayout(&RegisteredLayout) : builtIn;
    FormLayout found = wanted.find ? wanted.find(view, line) : FormLayout{wanted.id};
    *layout = found.id;
    *module = found.module;
}

void TViewToName(char* text, int16_t length, TViewType view) {
    if (TransView* registered = GetPTransView(int16_t(view))) return registered->GetViewName(text, length);
    // The kind itself is the index into the text list, so the order of the texts is tied to the
    // values of TViewType. `length` must not be negative, since the cast would turn it into a huge
    // size.
    GetIndStringC(text, GetKXWinInstance(), kTextsViewNames, int16_t(view), size_t(length));
}

HWND OpenViewWindow(const ViewOpening& opening) {
    // Registration wins over the row's opener. TVIEW_ESTIMATE has a right and a layout in the
    // table, but its opener is OpenRegistered, so without an object it ends with null and a freed
    // record.
    const bool isRegistered = GetPTransView(int16_t(opening.view)) != nullptr;
    return isRegistered ? OpenRegistered(opening) : RowOf(opening.view).open(opening);
}
