// The commands and menus of the purchase order window, and how it is printed and sent.

#include "host/books/commonkit/moneytext.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/contextlines.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formcommand.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/chaincommands.h"
#include "src/framework/formcommands.h"
#include "src/framework/module.h"
#include "src/inventorytools/reviewpurchaseorder.h"
#include "src/purchases/purchorder.h"
#include "src/styleforms/stylecommands.h"
#include "src/styleforms/stylewindows.h"

namespace {

// Shows what other vendors take for the items of the order.
class GetVendorPriceCommand : public FormCommand {
  public:
    using FormCommand::Execute;
    using FormCommand::FormCommand;

    int32_t Execute(const char*, const KXCommandMap*, FormWinTag* window) const override {
        // The command is given no form when it is made, so it finds one through the window. A
        // window of another kind gives null, and the command then ends quietly with kOk.
        auto* form = dynamic_cast<CPurchOrderUI*>(FormOfWindow(window));
        if (!form) return kOk;
        // Keyed by row number, so gaps stay: with items on rows 0 and 2 and none on row 1, the map
        // holds 0 and 2.
        std::map<int32_t, ReviewPurchaseOrder::ItemRowDataType> rows;
        for (int32_t row = 0; const CItemTarget* line = form->Order().GetItemTarget(row); ++row) {
            if (line->GetItem().IsValid()) rows[row] = RowOf(*line);
        }
        ReviewPurchaseOrder::ReviewPODialog::ShowReviewPODialog(form->Order().GetName(), rows);
        return kOk;
    }

  private:
    // The quantity goes over as text counted in the line's own unit, so the unit's name and record
    // must come from the same line.
    static ReviewPurchaseOrder::ItemRowDataType RowOf(const CItemTarget& line) {
        return {.itemName = line.GetItem().GetName(),
                .quantity = Money2Str(line.GetUOMQuantity()),
                .unitName = line.GetUnitString(),
                .item = line.GetItem().GetRecNum(),
                .unit = line.GetUnit().GetRecNum()};
    }
};

// Receives what was ordered here.
class ReceiveOrderCommand : public DoCommandForContextName {
  public:
    ReceiveOrderCommand(const char* command, CPurchOrderUI* form)
        : DoCommandForContextName(command, form), m_form(form) {}

    // There are three cases. An order without a record number but with changes gets a warning, and
    // the command still goes on. A stored order with changes is saved first. Otherwise the base
    // command runs at once.
    int32_t Execute(const CArguments& arguments, const KXCommandMap* map) const override {
        constexpr int32_t kNotSavedYet = 2913;
        const uint32_t order = m_form->Order().GetRecNum();
        if (!order && m_form->Order().HasChanged()) KXWarnMsgO(0, KX_HERE, kNotSavedYet);
        // Goods come on the stored order, which nobody can tick while its window changes it.
        FormQueryCloseActionType answer;
        // The record number is tested first, so an order not yet stored is not saved from here. A
        // failed save ends the command before the base is reached, and the result is still kOk.
        if (order && m_form->OnIsFormDirty() &&
            FAILED(m_form->SaveChangesAndContinueEdit(false, &answer, true, true, false)))
            return kOk;
        return DoCommandForContextName::Execute(arguments, map);
    }

  private:
    // Not owned: the form must live at least as long as the command, which it puts into the
    // command map itself.
    CPurchOrderUI* m_form;
};

}  // namespace

void CPurchOrderUI::OnSetCommandContext(KXCommandMap* commands) {
    HINSTANCE module = GetTabrixInstance();
    // The array only gathers the pointers; the loop below hands each to the map, and nothing here
    // deletes them. The two receiving commands need the class that saves first, because they work
    // on the stored order.
    KXCommand* const own[] = {
        new DoCommandForContextName("kxw:bill", this),  // perhaps one that has nothing to do with the order
        new ReceiveOrderCommand("kxw:itemreceipt", this),
        new ReceiveOrderCommand("kxw:bill_items_tab", this),
        new DoCommandForContextName("kxw:bill_for_itemreceipts", this),
        new StyleVoidCommand(module, "po_void"),
        new StylePrintBatchCommand(module, "po_batchprint"),
        new StylePrintEnvelopeCommand(module, "po_print_envelope"),
        new GetVendorPriceCommand(module, "GetVendorPrice"),
    };
    for (KXCommand* command : own) commands->Add(command);
    AddCommandsOfSentForm(commands, "po_");
    // Names CTransactionForm directly and so goes past CStyleUI: whatever CStyleUI would do in an
    // override of its own is not run for this window.
    CTransactionForm::OnSetCommandContext(commands);
}

// --- The strip and the menus ---

bool CPurchOrderUI::OnFillNavBar(CKXNavBar* bar) {
    constexpr int16_t kBar = 4;
    const int32_t result = bar->LoadFromResource(GetTabrixInstance(), kBar);
    // Comes after the load, so that it meets the bar as filled. It runs even when the load failed;
    // only the return value tells the caller.
    UpdateAttachmentButton();
    return result >= 0;
}

void CPurchOrderUI::OnNavBarDropDown(const Util::TString& command, CKXNavBar* bar) {
    if (command != "kxw:print") return;
    // The label goes in before the envelope, so position 4 is counted in a menu that already holds
    // the new entry at 3.
    bar->InsertSubMenuItem("kxw:print_shipping_label", "Print Shipping Label...", 3);
    bar->InsertSubMenuItem("kxw:print_envelope", "Print Envelope...", 4);
}

MenuInfo* CPurchOrderUI::OnGetContextMenu(int16_t) {
    constexpr int32_t kMenu = 103;
    return new MenuInfo(kMenu, GetKXWinInstance(), false, true);
}

// An order stands in no register, and is closed rather than voided.
void CPurchOrderUI::OnSetMenuState(SetMenuStateTag* state) {
    constexpr int32_t kNotOfOrders[] = {387, 185, 329}, kOfContextMenu[] = {417, 413, 409, 173, 5207},
                      kSaveAsPdf = 1805;
    // Runs first, so that the states set below have the last word over those of the base.
    CStyleUI::OnSetMenuState(state);
    for (int32_t item : kNotOfOrders) GlueDisableMenuItem(state->menu, item);
    if (state->info && state->info->isContextMenu) {
        for (int32_t item : kOfContextMenu) GlueEnableMenuItem(state->menu, item);
    }
    constexpr int32_t kEnterBill = 173, kBillsThatReceive[] = {413, 409};
    // Leaves one set of bill lines: with enhanced receiving 413 and 409 go and 173 stays, without
    // it 173 goes and the other two stay. It must follow the loop above, which enables all three
    // in a context menu.
    if (StockPrefs().GetEnhancedInventoryReceiving()) {
        for (int32_t item : kBillsThatReceive) RemoveContextLine(*state, item);
    } else {
        RemoveContextLine(*state, kEnterBill);
    }
    // A null menu passes too; otherwise the item is touched only while the File menu is the one
    // being set up.
    if (!state->menu || state->menuOffset == MenuGetFileOffset()) GlueEnableMenuItem(nullptr, kSaveAsPdf);
}

// --- Printing and sending ---

int32_t CPurchOrderUI::OnPrint() {
    OnPreviewPrint(false);
    return 0;
}

void CPurchOrderUI::OnPreviewPrint(bool preview) {
    // The print kind sits on the order's form style and outlasts this call, so it is set just
    // before the base prints and changed back right after. It returns to kPrintForm, not to
    // whatever it was before.
    GetFormStyle()->SetPrintKind(kPrintPurchaseOrder);
    CStyleUI::OnPreviewPrint(preview);
    GetFormStyle()->SetPrintKind(kPrintForm);
}

void CPurchOrderUI::ShowErrorMsgForSendRequirements(HRESULT code) {
    constexpr int16_t kNoVendor = 1619;
    // Only the missing name is answered here, with a warning tied to the vendor field; other codes
    // are left to the base.
    if (code != kErrNoName) return CStyleUI::ShowErrorMsgForSendRequirements(code);
    FormWinWarnMsg(GetKXWinInstance(), GetHFormWin(), kVendor, kTextsWarnings, kNoVendor);
}
