// What is done with a sales order from its window: invoices and purchase orders are made from it, it is paid
// in advance, and printed for the warehouse.

#include <algorithm>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/hostservices/approvals.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/listwindows/edlistmenus.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/addonfunctions/inventorymode.h"
#include "src/edit/editfromcommand.h"
#include "src/framework/module.h"
#include "src/framework/recordingneeded.h"
#include "src/framework/usageevents.h"
#include "src/inventorytools/pickstocklist.h"
#include "src/sales/prepaymentlog.h"
#include "src/sales/sales2purchaseorder.h"
#include "src/sales/salesforms.h"
#include "src/sales/salesorder.h"
#include "src/sales/salesorder2invoice.h"
#include "src/styleforms/stylecommands.h"
#include "src/styleforms/stylewindows.h"

// --- The commands ---

namespace {

int32_t EditCommand(const CArguments& arguments, const KXCommandMap* map) {
    constexpr int32_t kMenuSalesOrder = 1565;
    int32_t result = kOk;
    EditTransWithArgs(TVIEW_SALESORDER, kMenuSalesOrder, arguments, map, result);
    return result;
}

class SalesOrderEdListMenuStateMgr : public EdListMenuStateMgr {
    void SetMenuState(uint16_t menuId, MenuInfo* menu) override {
        constexpr int32_t kEntries = 2003;
        // In the customer list, the list menu and context menus qualify; in the price level list,
        // context menus alone. Other lists do not get the entries.
        const bool isOfCustomers = GetListKind() == kNameList && GetMode() == kEdListModeCustomers;
        const bool isWanted = isOfCustomers ? menuId == kEdListMenu || menu->isContextMenu
                                            : GetListKind() == kPriceLevelList && menu->isContextMenu;
        if (!isWanted || !SalesPrefs().GetSalesOrderEnableFlag()) return;
        std::vector<MenuLine>& lines = menu->GetMenu()->lines;
        MenuInfo own(kEntries, GetKXWinInstance(), false, false);
        for (const MenuLine& entry : own.GetMenu()->lines) {
            // Entries already present are passed over, so a menu that comes by again does not get
            // them twice.
            if (std::ranges::count(lines, entry.item, &MenuLine::item) == 0) lines.push_back(entry);
        }
    }
};

// The constructor of this static object hands over the callback when the module starts, so nothing
// else here calls InitializeModule.
const FormsInitialiser kModule(FormsInitialiser::kInvoice, [] { CSalesOrderUI::InitializeModule(); });

using CreateInvoiceFromSalesOrderCommand =
    SalesFormCommand<CSalesOrderUI, &CSalesOrderUI::CreateInvoiceFromSalesOrder>;
using CreatePurchaseOrderFromSalesOrderCommand =
    SalesFormCommand<CSalesOrderUI, &CSalesOrderUI::CreatePurchaseOrderFromSalesOrder>;
using StylePrintPickListCommand = SalesFormCommand<CSalesOrderUI, &CSalesOrderUI::OnPrintPickList>;
using CSalesOrderPrintSortedPickListCommand =
    SalesFormCommand<CSalesOrderUI, &CSalesOrderUI::OnPrintSortedPickList>;

}  // namespace

int32_t CSalesOrderUI::InitializeModule() {
    static SalesOrderEdListMenuStateMgr listMenus;
    // Both names lead to EditCommand, so they open the order in the same way.
    for (const char* name : {"salesorder", "salesordermenu"})
        KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), name, &EditCommand));
    return kOk;
}

void CSalesOrderUI::OnSetCommandContext(KXCommandMap* commands) {
    HINSTANCE module = GetTabrixInstance();
    // The payment command keeps a plain pointer to this form, so it must not be run after the form
    // is gone.
    KXCommand* const own[] = {
        new StylePrintPackingSlipCommand(module, "so_print_packing_slip"),
        new StylePrintPickListCommand(module, "so_print_pick_list"),
        new CSalesOrderPrintSortedPickListCommand(module, "so_print_sorted_pick_list"),
        new StylePrintEnvelopeCommand(module, "so_print_envelope"),
        new CreateInvoiceFromSalesOrderCommand(module, "so_createinv"),
        new CreatePurchaseOrderFromSalesOrderCommand(module, "so_createpo"),
        new ReceivePaymentSOChainCommand(this),
        new PasteShippingCommand(module, "paste_shipping"),
    };
    AddCommandsOfSentForm(commands, "so_");
    for (KXCommand* command : own) commands->Add(command);
    CSalesTxnUI::OnSetCommandContext(commands);
}

bool CSalesOrderUI::OnFillNavBar(CKXNavBar* bar) {
    constexpr int16_t kWithoutStock = 22, kWithStock = 23;
    return LoadNavBar(bar, StockPrefs().GetInventory() ? kWithStock : kWithoutStock);
}

void CSalesOrderUI::OnNavBarDropDown(const Util::TString& command, CKXNavBar* bar) {
    if (!(command == "kxw:print")) return;
    const bool isToPick = !Order().GetInvoiced();
    // Moves on only when an entry is inserted, so an omitted one leaves no gap. For an order not
    // yet invoiced and with GetRSB on, the separator goes to 3 and the entries to 4 through 8; for
    // an invoiced one both pick lists drop out and the envelope stands at 6.
    int32_t position = 3;
    bar->InsertSubMenuSeparator(position++);
    bar->InsertSubMenuItem("kxw:print_packing_slip", "Print Packing Slip...", position++);
    if (isToPick) bar->InsertSubMenuItem("kxw:so_print_pick_list", "Print Pick List...", position++);
    if (isToPick && StockPrefs().GetRSB())
        bar->InsertSubMenuItem("kxw:so_print_sorted_pick_list", "Print Sorted Pick List...", position++);
    bar->InsertSubMenuItem("kxw:print_shipping_label", "Print Shipping Label...", position++);
    bar->InsertSubMenuItem("kxw:print_envelope", "Print Envelope...", position);
}

MenuInfo* CSalesOrderUI::OnGetContextMenu(int16_t) {
    constexpr int32_t kMenu = 175;
    return new MenuInfo(kMenu, GetTabrixInstance(), false, true);
}

void CSalesOrderUI::OnSetMenuState(SetMenuStateTag* state) {
    CStyleUI::OnSetMenuState(state);
    EnableMenuItems(state, {753, 5207});
    // Runs last, so it can still change the two entries enabled above. CStyleUI and
    // CTransactionForm are called by name here, and CSalesTxnUI is not.
    CTransactionForm::OnSetMenuState(state);
}

// --- Invoices and purchase orders ---

bool CSalesOrderUI::MayCreateFromIt(int16_t launch, int16_t feature) {
    constexpr int32_t kNoCustomer = 1309;
    if (ApproveLaunchFeature(launch).ApproveAll().Failed() ||
        !FeaturePermissionAvailable(feature, kActionCreate, true))
        return false;
    if (Order().GetName().IsNotValid()) KXWarnMsgO(0, KX_HERE, kNoCustomer);
    return Order().GetName().IsValid();
}

// One without changes is only read, which it may be while its other invoices are open.
bool CSalesOrderUI::SaveForCreating() {
    if (Order().GetRecNum() && !Order().HasChanged()) return true;
    if (!OnIsEditable() || !ConfirmMissingClasses()) return false;
    const RecordingNeeded needed(*this);
    FormQueryCloseActionType answer = kNotAsked;
    // Saving can succeed as a call and still end with the user choosing to stay, so both results
    // are tested.
    if (FAILED(SaveChangesAndContinueEdit(false, &answer, false, false, false)) || answer == kStay)
        return false;
    return Order().GetRecNum() != 0;
}

void CSalesOrderUI::CreateInvoiceFromSalesOrder() {
    constexpr int16_t kLaunch = 1021;
    // Rights are checked before saving, so a refused command leaves the order's changes
    // unrecorded.
    if (!MayCreateFromIt(kLaunch, kInvoices) || !SaveForCreating()) return;
    // The first route gets the order by its record number, so it relies on the save above. The
    // second passes no invoice and no link, which makes it ask how much to take and open the new
    // invoice in its window.
    const int32_t result = ZurudereDuvovidov::IdArezevavIridiza()
                               ? VelocityInventory::VelocitySalesOrderMsg(
                                     ZazedaraVodedavid::UraZorAz(Order().GetRecNum(), GetView()))
                               : SalesOrder2InvoiceCreate(&Order(), nullptr, false, GetHFormWin(), false);
    // The order's window closes on kOk alone and stays after a cancelled or failed attempt.
    // SaveForCreating has recorded the changes by then, so closing loses none.
    if (result == kOk) OnCancel();
}

namespace {

// False: the user goes to switch it on first.
bool OfferLinking(FormWinTag* parent) {
    constexpr int32_t kAboutLinking = 2676;
    constexpr int16_t kLayout = 32190, kEnable = 32192, kSkip = 32193, kAbout = 32194, kNotAgain = 32191;
    // No offer is made when it was waved off earlier, when linking is on, or when
    // IsSOPOLinkFeatureEnabledSorvel is false. In these cases the purchase order goes ahead.
    if (OneTimeMessageAsked(kAboutLinking) || SalesPrefs().IsSOPOLinkFeatureEnabledPref() ||
        !SalesPrefs().IsSOPOLinkFeatureEnabledSorvel())
        return true;
    const FormProc procedure = [](FormWinTag*, FormEventType event, FormObjTag*, int16_t object, int64_t,
                                  int64_t) -> int64_t {
        return event == kFormObjClick && (object == kEnable || object == kSkip) ? kClickRecordAndClose
                                                                                : kClickDefault;
    };
    uint8_t isLastTime = 0;
    // Skip is preset, so a window that reports no button does not hold up the purchase order.
    int16_t button = kSkip;
    FormWinCreate(GetTabrixInstance(), kLayout, procedure, nullptr, FormWinGetWindow(parent), nullptr, 1,
                  &button, {{kAbout, FieldEntry::Html(nullptr)}, {kNotAgain, kFieldCheck, &isLastTime}});
    // The tick counts whichever button was pressed, even together with the one that leads to the
    // preferences.
    if (isLastTime) SetOneTimeMessageAsked(kAboutLinking);
    if (button == kEnable) ExecuteCommand("kxw:preferences?tab=inventory");
    // After a visit to the preferences the user has to give the command again.
    return button != kEnable;
}

}  // namespace

void CSalesOrderUI::CreatePurchaseOrderFromSalesOrder() {
    constexpr int16_t kLaunch = 1020;
    if (!MayCreateFromIt(kLaunch, kPurchaseOrders) || !OfferLinking(GetHFormWin())) return;
    TrackLinking("CLICK_ON_CREATE_PURCHASE_ORDER");
    // Saving comes last, so a user who leaves for the preferences has not had the order recorded
    // on the way.
    if (SaveForCreating()) NPSalesTrans2PurchaseOrderCreate(&Order(), GetHFormWin());
}

// --- Paying in advance ---

int32_t ReceivePaymentSOChainCommand::Execute(const CArguments& arguments, const KXCommandMap* map) const {
    const PrepaymentCheckpoint checkpoint("ReceivePaymentSOChainCommand::Execute");
    Util::TString source;
    arguments.GetString("source", source);
    if (source == "SalesOrderScreen") return ReceiveForOrder(arguments, map);
    // The ordinary command runs when advance payments are on, or when their feature is not enabled
    // at all. Between the two, with the feature available but switched off, the user gets the
    // offer to set it up, and kOk is returned although no payment window opened.
    if (SalesPrefs().GetPrePaymentEnabled("PREPAYMENT_ALL") ||
        !SalesPrefs().IsPrePaymentFeatureEnabled("RECV_PMT_ENABLE_UI"))
        return KXChainCommand::Execute(arguments, map);
    SetupPrePayments();
    return kOk;
}

int32_t ReceivePaymentSOChainCommand::ReceiveForOrder(const CArguments& arguments,
                                                      const KXCommandMap* map) const {
    constexpr int32_t kNotInCopy = 3068, kNotInCopyTitle = 3072;
    const PrefsTag* prefs = PrefGetPrefHandle();
    if (prefs->GetIsAccntntCopy()) {
        Util::TString text;
        text.FormatParams(HostText(kTextsWarnings, kNotInCopy), "sales orders");
        MessageContextContainer(__FILE__, __LINE__, __func__)
            .InfoMsgO(GetKXWinInstance(), kTextsWarnings, kNotInCopyTitle, text);
        return kErrFailure;
    }
    // The payment refers to the order by record number, so the order is saved first, and a failure
    // ends the command with its code.
    if (const HRESULT refused = m_form->OnSaveBeforeReceivePayment(); FAILED(refused)) return refused;
    TrackUsageEvent(kUsageOfWindows, "PREPAYMENTS", "RECVPMTS_CLICKED", "SALES_ORDER", "");
    const CSalesOrder& order = m_form->Order();
    const bool hasCustomer =
        order.GetName().IsValid() && order.GetName().GetType() == KxEnumerations::kNameCustomer;
    if (!hasCustomer)
        KX_LOG(3, 5)("PRPAY_WARNING::Sales Order does not have a valid name or type in %s", __func__);
    bool isCustomerOnly = false;
    // A declined question is the user's choice and no failure, hence kOk.
    if (hasCustomer && !HandlePaidandMarkedAsPending(&isCustomerOnly)) return kOk;
    // This test follows the save and the question, so they take place even if the outcome is just
    // the offer to switch advance payments on.
    if (!SalesPrefs().GetPrePaymentEnabled("PREPAYMENT_ALL")) {
        SetupPrePayments();
        return kOk;
    }
    if (!hasCustomer) return KXChainCommand::Execute(arguments, map);
    CArguments payment;
    payment.PutEdListElem("Name", order.GetName());
    // The payment gets a fresh set of arguments, so `source` and whatever else came in are not
    // passed on. The order and its account are added if something is to be paid on it; otherwise
    // the payment starts from the customer alone.
    if (!isCustomerOnly) {
        payment.PutLong("TxnRecNum", int32_t(order.GetRecNum()));
        payment.PutEdListElem("Account", order.GetAccount());
    }
    return KXChainCommand::Execute(payment, map);
}

bool ReceivePaymentSOChainCommand::HandlePaidandMarkedAsPending(bool* asked) const {
    constexpr int32_t kIsPaid = 187, kIsClosed = 266, kIsInvoiced = 267;
    constexpr int16_t kMessages = 4700, kNothingLeft = 185;
    const PrepaymentCheckpoint checkpoint("ReceivePaymentSOChainCommand::HandlePaidandMarkedAsPending");
    const CSalesOrder& order = m_form->Order();
    *asked = false;
    // OnSaveBeforeReceivePayment ran before this, so an order that still counts as new was not
    // saved, and no payment is taken for it.
    if (order.GetEditState() == kEditNew) {
        KX_LOG(4, 5)
        ("PRPAY_ERROR::Unexptected scenario, taking prepayment without saving SO in %s", __func__);
        return false;
    }
    *asked = !IsGTZero(order.GetOpenBalance()) || order.GetClosingState() != OrderState::kOpen;
    if (!*asked) return true;
    const Util::TString question =
        FilledText(kMessages, kNothingLeft, DescribeTransaction(*order.GetTEditHandle()->t));
    // Closed goes before paid, and paid before invoiced. A balance of 0 on an order neither closed
    // nor invoiced gives kIsPaid, the same balance on an invoiced one gives kIsInvoiced, and a
    // closed one gives kIsClosed whatever its balance.
    const bool isPaid = IsZero(order.GetOpenBalance()) && !order.GetInvoiced();
    // A yes returns true while `asked` stays true, so the payment opens for the customer without
    // the order.
    return KXConfirmMsgO(0, KX_HERE, question,
                         order.GetClosed() ? kIsClosed
                         : isPaid          ? kIsPaid
                                           : kIsInvoiced);
}

void ReceivePaymentSOChainCommand::SetupPrePayments() {
    constexpr int16_t kOffer = 14723, kTitle = 1, kText = 2, kAskTitle = 3062, kAskAdministrator = 3063;
    const PrepaymentCheckpoint checkpoint("ReceivePaymentSOChainCommand::SetupPrePayments");
    MessageContextContainer message(__FILE__, __LINE__, __func__);
    // A user who may not use the company preferences is sent to an administrator instead of
    // getting an offer that leads there.
    if (!FeaturePermissionAvailable(kCompanyPreferences, kActionUse, false)) {
        message.InfoMsgO(GetKXWinInstance(), kTextsWarnings, kAskTitle, kAskAdministrator);
        return TrackUsageEvent(kUsageOfWindows, "PREPAYMENT", "REQUEST_ADMIN_ACCESS", "SALESORDER", "");
    }
    Util::TString text;
    text.FormatParams(HostText(kOffer, kText), "sales orders");
    const int32_t answer = message.KXMSG_MessageOHTML(GetKXWinInstance(), nullptr, kIconInformation,
                                                      kButtonsYesNo, kOffer, kTitle, text);
    TrackUsageEvent(kUsageOfWindows, "PREPAYMENT", "PREF_POPUP_SHOWN", "SALESORDER", "");
    // The answer 0 accepts the offer; the preference itself is left for the user to set on the
    // page that opens.
    if (answer == 0) ExecuteCommand("kxw:preferences?tab=Payments");
}

// --- Printing ---

void CSalesOrderUI::PrintForWarehouse(TemplatePrintout printout) {
    // ForceSaveOnPrint reads the flag while OnPreviewPrint runs. The old value is put back instead
    // of false, so a print started within another does not end the outer one's state.
    const bool wasPrinting = std::exchange(m_isPrintingForWarehouse, true);
    OnPreviewPrint(false, printout);
    m_isPrintingForWarehouse = wasPrinting;
}

bool CSalesOrderUI::ForceSaveOnPrint() {
    // Papers for the warehouse do not force a save; for the rest the base class decides.
    return !m_isPrintingForWarehouse && CSalesTxnUI::ForceSaveOnPrint();
}

// Pick list and packing slip have templates of their own.
bool CSalesOrderUI::HandlePrintForm(bool preview, TemplatePrintout printout) {
    constexpr int32_t kNoPackingSlip = 15185, kNoPickList = 15187, kForWarehouse = 32;
    const bool isPickList = printout == kPrintoutPickList;
    if (!isPickList && printout != kPrintoutPackingSlip)
        return PrintAs(*GetFormStyle(), kPrintOrder, preview);
    CCustomStyle record =
        isPickList ? SalesPrefs().GetSOPickListStyle() : SalesPrefs().GetSOPackingSlipStyle();
    if (record.IsNotValid()) {
        KXActionMessageO(0, KX_HERE, GetKXWinInstance(), isPickList ? kNoPickList : kNoPackingSlip, nullptr,
                         false);
        return false;
    }
    // `style` is given the address of `record`, so both have to live until PrintAs returns.
    SalesOrderStyle style(&record);
    style.SetStyleKind(kForWarehouse);
    return PrintAs(style, isPickList ? kPrintPickList : kPrintPackingSlip, preview);
}

void CSalesOrderUI::OnPrintSortedPickList() {
    // Goes past PrintForWarehouse, because this list has the order saved first and is printed by a
    // function of its own. A negative result stops it; 0 already lets it print.
    if (SaveBeforePrint() >= 0) PrintPickStockList(GetTransaction(), GetWindow());
}
