/*
 * Shows the transactions linked to one transaction line in a window that depends on its view.
 * DoTransHistory loads a THistInfo, takes the first layout row that fits, binds the fields of that
 * row to members of the info and creates the window. THistFormProc then answers the window's
 * events from the same info, which also feeds the drawing of the list and the printing. Fields and
 * window hold pointers into the info, so it must stay in place while they are in use. What has to
 * happen later is queued as a message with its own copies of the values.
 */
#include "src/edit/thist.h"

#include <algorithm>
#include <array>

#include "host/books/commonkit/stringlists.h"
#include "host/books/hostservices/appmsg.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/arcredits.h"
#include "host/ground/baseruntime/ops.h"
#include "host/ground/remoteconfig/aceaccess.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/multiusermessages.h"
#include "src/edit/edittrans.h"
#include "src/edit/menucommands.h"
#include "src/edit/thistlist.h"
#include "src/edit/thistprint.h"
#include "src/edit/thisttexts.h"
#include "src/framework/module.h"

namespace {

// Reads the preference on each call; the choice of layout, the list titles and the hiding of
// amounts all depend on it.
bool ReceivesByQuantity() {
    return StockPrefs().GetEnhancedInventoryReceiving();
}

// The layouts share these numbers, so one set of field builders and one form procedure can serve
// them all.
enum HistoryObject : int16_t {
    kObjAmountTitle = 47,
    kObjAmountWithLabel = 7701,  // its currency stands after its label
    kObjPaid = 7702,
    kObjAmount = 7704,  // before the amount
    kObjList = 7706,
    kObjGoTo = 7707,
    kObjName = 7708,
    kObjDate = 7709,
    kObjNumber = 7710,
    kObjMemo = 7711,
    kObjOpen = 7712,
    kObjPrint = 7713,
    kObjPayMeth = 7714,
    kObjAccount = 7715,
    kObjDueDate = 7716,
    kObjSentDate = 7717,
    kObjListTitle = 7718,
    kObjNameTitle = 7719,
    kObjSendMethod = 7720,
};

// --- The fields above the list ---

constexpr int32_t kCustomersAndAll = 0, kCustomers = 1, kVendors = 2;  // which names a name field knows

FieldEntry AllNames(THistInfo& info) {
    return {kObjName, kFieldElementShown, &info.name, kCustomersAndAll};
}
FieldEntry Customer(THistInfo& info) {
    return {kObjName, kFieldElementShown, &info.name, kCustomers};
}
FieldEntry Vendor(THistInfo& info) {
    return {kObjName, kFieldElementShown, &info.name, kVendors};
}
// Object, member and kind are template arguments, so every instance has the same plain signature
// and its address fits into a table of Field. The entry points at the member inside the info and
// does not copy it.
template <int16_t object, auto Member, FieldKind kind>
FieldEntry Shown(THistInfo& info) {
    return {object, kind, &(info.*Member)};
}
constexpr auto Date = &Shown<kObjDate, &THistInfo::date, kFieldDateShown>;
constexpr auto DueDate = &Shown<kObjDueDate, &THistInfo::dueDate, kFieldDateShown>;
constexpr auto Number = &Shown<kObjNumber, &THistInfo::number, kFieldDocNumShown>;
constexpr auto Amount = &Shown<kObjAmount, &THistInfo::amount, kFieldAmountShown>;
constexpr auto Paid = &Shown<kObjPaid, &THistInfo::paid, kFieldAmountShown>;
// The open balance sits on the object whose currency follows its label, unlike the amount, which
// has the currency before it.
constexpr auto OpenBalance = &Shown<kObjAmountWithLabel, &THistInfo::openBalance, kFieldAmountShown>;
constexpr auto Memo = &Shown<kObjMemo, &THistInfo::memo, kFieldTextShown>;
constexpr auto SentDate = &Shown<kObjSentDate, &THistInfo::sentDate, kFieldTextShown>;
constexpr auto SendMethod = &Shown<kObjSendMethod, &THistInfo::sendMethod, kFieldTextShown>;
constexpr auto PayMeth = &Shown<kObjPayMeth, &THistInfo::payMeth, kFieldElementShown>;
constexpr auto Account = &Shown<kObjAccount, &THistInfo::account, kFieldElementShown>;

using Field = FieldEntry (*)(THistInfo&);
// The receipt list fills all eight places. Shorter lists end in null pointers, which
// DoTransHistory skips; a list of nine needs a higher number here.
constexpr size_t kMostFields = 8;
using Fields = std::array<Field, kMostFields>;

constexpr Fields kOfCharge{&Customer, Date, Number, Amount, Memo, SentDate, SendMethod},
    kOfReceipt{&Customer, Date, Number, PayMeth, Amount, Memo, SentDate, SendMethod},
    kOfDeposit{Date, Paid, OpenBalance, Amount, Memo}, kOfDiscount{&Customer, Date, Amount, Memo},
    kOfPayment{&Customer, Date, Number, PayMeth, Amount, Memo}, kOfJournal{&AllNames, Date, Number, Memo},
    kOfBill{&Vendor, Date, Number, DueDate, Amount, Memo},
    kOfVendorCredit{&Vendor, Date, Number, Amount, Memo},
    kOfCustomerDebit{&Customer, Date, Number, Amount, Memo},
    kOfBillPayment{&Vendor, Date, Number, Account, Amount, Memo},
    kOfOrder{&Vendor, Date, Number, Memo, SentDate, SendMethod};

// --- One window for each kind; the first row that fits ---

struct Layout {
    TViewType view;
    // Decides between rows of the same view. The answer may depend on the loaded info or on a
    // preference.
    bool (*fits)(const THistInfo& info);
    int16_t layout, printList;
    const Fields& fields;
};
constexpr bool Always(const THistInfo&) {
    return true;
}
constexpr bool IsDiscount(const THistInfo& info) {
    return info.isDiscount;
}
// Cannot be constexpr, since the preference is read at run time; the table stores just its address
// and can stay constexpr.
bool ByQuantity(const THistInfo&) {
    return ReceivesByQuantity();
}
// Order matters: within a view the row with a condition must stand before the one with Always,
// which would otherwise catch every case. An item receipt by quantity gets layout 7770 and print
// list 15576; without that preference it falls through to 7760 and 15546, the same as a bill.
constexpr Layout kLayouts[] = {
    {TVIEW_CCARD, &Always, 7888, 15560, kOfCharge},
    {TVIEW_DEPOSIT, &Always, 7740, 15545, kOfDeposit},
    {TVIEW_CHECK, &Always, 7887, 15559, kOfCharge},
    {TVIEW_LIABCHECK, &Always, 7887, 15559, kOfCharge},
    {TVIEW_INVOICE, &Always, 7700, 15540, kOfCharge},
    {TVIEW_CASHSALE, &Always, 7860, 15541, kOfReceipt},
    {TVIEW_CREDMEMO, &Always, 7800, 15548, kOfCharge},
    {TVIEW_APPPAY, &IsDiscount, 7840, 15543, kOfDiscount},
    {TVIEW_APPPAY, &Always, 7720, 15542, kOfPayment},
    {TVIEW_GENJRNL, &Always, 7880, 15551, kOfJournal},
    {TVIEW_BILL, &ByQuantity, 7760, 15577, kOfBill},
    {TVIEW_BILL, &Always, 7760, 15546, kOfBill},
    {TVIEW_ITEMRECEIPT, &ByQuantity, 7770, 15576, kOfVendorCredit},
    {TVIEW_ITEMRECEIPT, &Always, 7760, 15546, kOfBill},
    {TVIEW_AP_CCREFUND, &Always, 7889, 15561, kOfCharge},
    {TVIEW_BILLREFUND, &Always, 7820, 15549, kOfVendorCredit},
    {TVIEW_AR_CCREFUND, &Always, 1149, 1151, kOfCustomerDebit},
    {TVIEW_BILLCHECK, &IsDiscount, 7850, 15544, kOfDiscount},
    {TVIEW_BILLCHECK, &Always, 7780, 15547, kOfBillPayment},
    {TVIEW_BILLCCARD, &IsDiscount, 7850, 15544, kOfDiscount},
    {TVIEW_BILLCCARD, &Always, 7780, 15547, kOfBillPayment},
    {TVIEW_PURCHORD, &ByQuantity, 7870, 15575, kOfOrder},
    {TVIEW_PURCHORD, &Always, 7870, 15550, kOfOrder},
    {TVIEW_ESTIMATE, &Always, 7886, 15555, kOfCharge},
    {TVIEW_STMTCHG, &Always, 7885, 15554, kOfCustomerDebit},
    {TVIEW_SALESORDER, &Always, 7892, 15562, kOfCharge},
};
const Layout* LayoutOf(const THistInfo& info) {
    auto row = std::ranges::find_if(
        kLayouts, [&](const Layout& each) { return each.view == info.view && each.fits(info); });
    // A view without a row gives null, and the caller then opens no window.
    return row == std::end(kLayouts) ? nullptr : row;
}

// --- What a window begins with ---

struct ListTitle {
    TViewType view;
    int16_t text;
    bool (*fits)(const THistInfo& info);
};
// A view that is not listed, or whose condition fails, keeps the list title of its layout. The
// lambdas capture nothing, which lets them convert to plain function pointers.
constexpr ListTitle kListTitles[] = {
    {TVIEW_INVOICE, kHistoryPayments, &Always},
    {TVIEW_APPPAY, kHistoryAppliedTo,
     [](const THistInfo& info) { return HasPrepayments() && !info.isDiscount; }},
    {TVIEW_BILL, kHistoryPaymentsAndReceipts, &ByQuantity},
    {TVIEW_PURCHORD, kHistoryReceiptsAndBills, &ByQuantity},
    {TVIEW_ESTIMATE, kHistoryInvoicesOfEstimate, [](const THistInfo&) { return HasPrepayments(); }},
    {TVIEW_SALESORDER, kHistoryInvoicesOfOrder, [](const THistInfo&) { return HasPrepayments(); }},
};

// "%customer%" in the layout becomes the company's own word.
void NameTheName(FormWinTag* window) {
    // The cast gives null when the registered object is missing or of another type, and the title
    // then stays as it is.
    auto* words =
        dynamic_cast<ACE::IACEngine*>(Util::SystemObjectRegistrar::instance().GetObject("ACE::IACEngine"));
    const FormObjTag* title = FormWinGetObjHandle(window, kObjNameTitle);
    if (!KX_VERIFY(words != nullptr) || !title) return;
    Util::TString text;
    // The title is replaced only when the lookup succeeds.
    if (words->LookupText(title->title, text)) FormWinSetObjTitle(window, kObjNameTitle, text);
}

void SetTitles(FormWinTag* window, const THistInfo& info) {
    const Util::TString kind = HostText(kTextsViewNames, info.view);
    Util::TString title = HistoryText(kHistoryTitle), open = HistoryText(kHistoryEdit);
    // A discount is named as such in the window title, while the open button is still named after
    // the view.
    ParamString(title, info.isDiscount ? HistoryText(kHistoryDiscount) : kind);
    ParamString(open, HostText(kTextsNamesOnButtons, info.view));
    FormWinSetTitle(window, title);
    FormWinSetObjTitle(window, kObjOpen, open);
    auto list = std::ranges::find_if(
        kListTitles, [&](const ListTitle& each) { return each.view == info.view && each.fits(info); });
    if (list != std::end(kListTitles)) FormWinSetObjTitle(window, kObjListTitle, HistoryText(list->text));
}

void SetUp(FormWinTag* window, THistInfo& info) {
    SetTitles(window, info);
    NameTheName(window);
    THistSetupColumns(info, *FormWinGetObjHandle(window, kObjList));
    // Without links there is nothing to select, print or go to.
    for (int16_t object : {kObjList, kObjPrint, kObjGoTo}) {
        if (info.links.empty()) FormWinDisableObj(window, object);
    }
    // The send method decides for both objects: when it is empty, the sent date is hidden too.
    for (int16_t object : {kObjSentDate, kObjSendMethod}) {
        if (info.sendMethod.IsEmpty()) FormWinHideObj(window, object);
    }
    // Goes with the row for item receipts by quantity in the layout table; both conditions have to
    // change together.
    for (int16_t object : {kObjAmountTitle, kObjAmount}) {
        if (info.view == TVIEW_ITEMRECEIPT && ReceivesByQuantity()) FormWinHideObj(window, object);
    }
    FormWinSetDefButton(window, kObjGoTo);
}

// --- What its buttons do ---

struct DelayedDoTransHistory : AppMsg {
    DelayedDoTransHistory(uint32_t lineNumber, TViewType kind) : line(lineNumber), view(kind) {}
    // Passes no parent, so reopening the history queues no further refresh.
    void ProcessMsg() override { DoTransHistory(line, nullptr, view); }
    // Line and view are copied because the info of the closing window is gone once DoTransHistory
    // returns.
    const uint32_t line;
    const TViewType view;
};

struct DelayedRefreshParent : AppMsg {
    explicit DelayedRefreshParent(HWND parent) : window(parent) {}
    void ProcessMsg() override {
        if (window) KXRefreshWindow(window);
    }
    const HWND window;
};

// A linked transaction that has gone meanwhile makes way for the history as it is now.
FormClickReturnType GoToSelected(const THistInfo& info) {
    // Covers a negative row, an empty list and a row past the end; the click then has its default
    // effect and the window stays usable.
    if (info.selectedRow < 0 || size_t(info.selectedRow) >= info.links.size()) return kClickDefault;
    const THistLink& link = info.links[size_t(info.selectedRow)];
    // The links were read when the window was loaded, so the target may have been deleted since
    // and is looked up again before it is opened.
    if (MasterExists(link.recNum, link.view)) {
        EditTrans(link.recNum, 0, link.view);
    } else {
        MU_TransDeletedMsg(link.view, kDeletedFromList).ShowMessage();
        // Queued and not called directly, so this click can return first. The new message loads
        // the links afresh, without the deleted one.
        new DelayedDoTransHistory(info.line, info.view);
    }
    return kClickCancel;
}

void Print(FormWinTag* window, THistInfo& info) {
    // Three links make four rows.
    const int32_t rows = int32_t(info.links.size()) + 1;  // with the titles
    PListResPrint(GetTabrixInstance(), info.printList, &info, &THistPrintProc, rows, nullptr,
                  FormWinGetWindow(window));
}

// Going to a link and opening the transaction end with kClickCancel. Printing runs on to the next
// test and returns kClickDefault, as any other button does.
FormClickReturnType Click(FormWinTag* window, int16_t button, THistInfo& info) {
    if (button == kObjGoTo) return GoToSelected(info);
    if (button == kObjPrint) Print(window, info);
    if (button != kObjOpen) return kClickDefault;
    // The transaction itself is opened by its line number in the second argument, whereas
    // GoToSelected passes a record number in the first.
    EditTrans(0, info.line, info.view);
    return kClickCancel;
}

// Without a currency no object gets a static text. Otherwise the object alone decides the place,
// and both currency events below ask here, so they cannot disagree.
FOEditCustomStaticTextStyleTag CurrencyStyle(int16_t object, const THistInfo& info) {
    if (info.currency.IsEmpty()) return kNoStaticText;
    return object == kObjAmountWithLabel ? kAfterLabel : object == kObjAmount ? kBeforeAmount : kNoStaticText;
}

int64_t THistFormProc(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId, int64_t d1,
                      int64_t d2) {
    // The window carries the info that DoTransHistory handed to FormWinCreate, so this procedure
    // needs no state of its own.
    THistInfo& info = *static_cast<THistInfo*>(FormWinGetRefCon(window));
    switch (event) {
        case kFormCreate:
            // The comma runs the call and then returns 0, as the call itself gives no value to
            // return.
            return SetUp(window, info), 0;
        case kFormObjClick:
            return Click(window, objId, info);
        case kFormListCount:
            return int64_t(info.links.size());
        case kFormListDraw:
            // For this event d1 carries the address of the drawing data.
            return THistDraw(info, object, *reinterpret_cast<ListObjDrawTag*>(d1)), 0;
        case kFormLaidOut:
            // The columns are fitted when the layout is done, after SetUp has created them.
            return THistFitColumns(info, *FormWinGetObjHandle(window, kObjList)), 0;
        case kFormMenuCommand:
            if (d1 == kMenuJournal) TEditDoTransJournal(info.line, info.view);
            return 0;
        case kFormHasStaticText:
            return CurrencyStyle(objId, info);
        case kFormStaticText:
            // The test relies on kNoStaticText being zero. The text is written through d2, and an
            // object without a currency leaves it untouched.
            if (CurrencyStyle(objId, info)) {
                *reinterpret_cast<Util::TString*>(d2) =
                    objId == kObjAmountWithLabel ? info.currencyLabel : info.currency;
            }
            return 0;
        default:
            return 0;
    }
}

}  // namespace

// False means that there was no line number or that nothing could be loaded. True does not promise
// a window, since a view without a layout also returns it.
bool DoTransHistory(uint32_t line, HWND parent, TViewType view) {
    if (!line) return false;
    // Queued before loading, so the parent is refreshed even if the history cannot be shown.
    if (parent) new DelayedRefreshParent(parent);
    const std::unique_ptr<THistInfo> info = THistLoadInfo(line, view);
    if (!info) return false;
    const Layout* layout = LayoutOf(*info);
    if (!layout) return true;
    // Kept in the info because Print sees the info but not the layout row.
    info->printList = layout->printList;
    std::vector<FieldEntry> fields;
    for (Field field : layout->fields) {
        if (field) fields.push_back(field(*info));
    }
    // The list stores its selected row in the info, where GoToSelected reads it.
    fields.push_back({kObjList, kFieldList, &info->selectedRow});
    int16_t result = 0;
    FormWinCreate(GetTabrixInstance(), layout->layout, &THistFormProc, info.get(), nullptr, info.get(), 1,
                  &result, fields);
    return true;
}
