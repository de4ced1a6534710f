#include "src/sales/credmemo.h"

#include "host/documents/postingmodel/saleslines.h"
#include "host/documents/postingmodel/serialnumberqueries.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/linetable.h"
#include "host/services/addonfunctions/inventorymode.h"
#include "src/framework/module.h"
#include "src/inventorytools/serialorlotnumbercombobox.h"
#include "src/receivables/giverefund.h"
#include "src/sales/availablecredit.h"
#include "src/sales/salesforms.h"
#include "src/styleforms/stylecommands.h"
#include "src/styleforms/styleobjects.h"
#include "src/styleforms/stylewindows.h"

using namespace StyleObjects;

namespace {

constexpr int16_t kRefundedStamp = 707, kProcessedMark = 881, kProcessBox = 882, kProcessedText = 883;

}  // namespace

HWND EditCreditMemo(TEditTag* edit, uint32_t recNum) {
    return ShowStyleForm(NewSalesForm<CCreditMemoUI, CCreditMemo>(edit, recNum), recNum);
}

CCreditMemoUI::CCreditMemoUI(CCreditMemo* memo) : CCardSaleUI(memo, kProcessBox) {
    SetOnlinePaymentUI(new CMASCreditMemoUI(memo, this, kProcessBox, kProcessedMark, kProcessedText,
                                            kReceiptLink, kAccount, kKindOfCardPanel));
}

// --- What happens in it ---

void CCreditMemoUI::OnRestarted() {
    PopulatePriceLevelUIField();
    m_availableCreditHandled = false;
}

void CCreditMemoUI::OnDataChanged(int16_t objId) {
    CCardSaleUI::OnDataChanged(objId);
    if (objId != kName && objId != kAccount) return;
    m_availableCreditHandled = false;
    SetupArAccntFields();
}

void CCreditMemoUI::OnEdlistChanged(const CNotifyDataEdListElementForUI* data) {
    CCardSaleUI::OnEdlistChanged(data);
    if (IsAccountChangedOrGone(*data) || HasCustomerOtherCurrency(*data)) SetupArAccntFields();
}

bool CCreditMemoUI::OnBeforeKey(KeyEvenInfoTag* key, int16_t objId) {
    if (CreditCardPayment::UserHasMAS() && GetOnlinePaymentUI()->OnBeforeKey(key, objId)) return true;
    return CTransactionForm::OnBeforeKey(key);
}

// --- What it shows ---

void CCreditMemoUI::UpdateDisplay(bool templateChanged) {
    CCardSaleUI::UpdateDisplay(templateChanged);
    SetupArAccntFields();
    TableHideColumn(GetLineTable(), GetCostPriceColumnObjID(), 0);
    FormWinTag* window = GetHFormWin();
    const bool isRefunded = GiveRefundForm::IsTransactionLinkedToCCRefund(&Memo());
    FormWinSetObjTitle(window, kProcessedText,
                       isRefunded ? "Refunded by credit card" : "Credit has been processed");
    FormWinSetObjTitle(window, kReceiptLink, isRefunded ? "View refund" : "View Credit receipt");
    if (!isRefunded) return;
    FormWinHideObj(window, kProcessBox);
    for (int16_t object : {kProcessedText, kReceiptLink}) FormWinShowObj(window, object);
}

void CCreditMemoUI::UpdateStatusBitmap() {
    CCardSaleUI::UpdateStatusBitmap();
    FormWinSetObjShown(GetHFormWin(), kRefundedStamp, GiveRefundForm::IsTransactionLinkedToRefund(&Memo()));
}

void CCreditMemoUI::Getpreferenceforforms(char* text) {
    Util::CopyText(text, kStripContextSize, "CREDITMEMO");
}

int32_t CCreditMemoUI::OnInitFooterTable(TevraTableTag* table, int16_t footer) {
    CCreditMemo& memo = Memo();
    return InitFooter(
        table, footer,
        {memo.AmountBinder(), memo.RemainingBalanceBinder(), memo.RemainingHomeBalanceBinder()});
}

void CCreditMemoUI::SetupTableFooterFields() {
    constexpr int16_t kLabels = 4500, kRemainingCredit = 63, kHomeAmount = 16;
    CCardSaleUI::SetupTableFooterFields();
    TevraTableTag* table = GetLineTable();
    for (int16_t field : {GetExtPmtsLabelID(), GetExtPmtsFieldID(), GetOpenBalanceHomeFieldID()})
        TableFtrHide(table, field);
    TableSetFtrFieldTitle(table, GetOpenBalanceLabelID(), HostText(kLabels, kRemainingCredit), 0);
    for (int16_t field : {kHomeAmount, GetOpenBalanceFieldID()})
        TableSetFtrFieldFormat(table, field, kFormatSignReversed, 0);
}

// --- Its lines ---

SerialOrLotNumberComboBox* CCreditMemoUI::GetSerialOrLotNumberComboBox() {
    SerialOrLotNumberComboBox* numbers = CCardSaleUI::GetSerialOrLotNumberComboBox();
    numbers->SetComboBoxType(SerialOrLotNumberComboBox::eForRecall, nullptr);
    return numbers;
}
int32_t CCreditMemoUI::GetAutoFillRSB(int32_t item, int32_t site,
                                      std::unordered_map<int32_t, BalType>& bins) {
    return SerialNumberQueries::GetAutoFillRecNumForPurchase(item, site, bins);
}

void CCreditMemoUI::OnTableActivateRow(TevraTableTag* table, int64_t row) {
    CCardSaleUI::OnTableActivateRow(table, row);
    if (const CSalesItemTarget* line = GetSalesLine(row)) TurnOnOffPriceLevelBtn(table, line->GetItem());
}
void CCreditMemoUI::OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) {
    CCardSaleUI::OnTableDataChanged(table, row, column);
    const CSalesItemTarget* line = GetSalesLine(row);
    if (!line || (column != GetItemColumnObjID() && column != GetQuantityColumnObjID())) return;
    if (column == GetItemColumnObjID()) TurnOnOffPriceLevelBtn(table, line->GetItem());
    if (!line->GetItem().IsInventoryOrAssembly()) return;
    const uint32_t stored = Memo().GetRecNum();
    stored ? VelocityInventory::VelocityEditCreditMemoMsg(ZazedaraVodedavid::UraZorAz(stored, GetView()))
           : VelocityInventory::VelocityNewCreditMemoMsg();
}

// --- Commands ---

using CCreditMemoVoidCommand = SalesFormCommand<CCardSaleUI, &CCardSaleUI::OnVoid>;
using CCreditMemoDeleteCommand = SalesFormCommand<CCardSaleUI, &CCardSaleUI::OnDelete>;
using CCreditMemoSwipeCommand = SalesFormCommand<CCardSaleUI, &CCardSaleUI::OnSwipe>;
using RefundCommand = SalesFormCommand<CCreditMemoUI, &CCreditMemoUI::OnCreateRefundCheck>;
using CSetOnlineCreditCommand = SalesFormCommand<CCreditMemoUI, &CCreditMemoUI::OnOnlineCredit>;
using COnlineCreditReceiptCommand = SalesFormCommand<CCreditMemoUI, &CCreditMemoUI::OnOnlineCreditReceipt>;
using ApplyCreditMemoToInvoice = SalesFormCommand<CCreditMemoUI, &CCreditMemoUI::ApplyCreditToInvoice>;

void CCreditMemoUI::OnSetCommandContext(KXCommandMap* commands) {
    HINSTANCE module = GetTabrixInstance();
    KXCommand* const own[] = {
        new CCreditMemoVoidCommand(module, "crmemo_void"),
        new CCreditMemoDeleteCommand(module, "crmemo_delete"),
        new StylePrintBatchCommand(module, "crmemo_batchprint"),
        new RefundCommand(module, "crmemo_refund"),
        new RExpensesCommand(module, "inv_rexpenses"),
        new CSetOnlineCreditCommand(module, "crmemo_online_credit"),
        new COnlineCreditReceiptCommand(module, "crmemo_onlinecreditreceipt"),
        new CCreditMemoSwipeCommand(module, "crmemo_swipe"),
        new ApplyCreditMemoToInvoice(module, "crmemo_applytoinvoice"),
        new AvailableCreditCommand(module, "crmemo_availablecredit"),
    };
    AddCommandsOfSentForm(commands, "crmemo_");
    for (KXCommand* command : own) commands->Add(command);
    CCardSaleUI::OnSetCommandContext(commands);
}

bool CCreditMemoUI::OnFillNavBar(CKXNavBar* bar) {
    constexpr int16_t kBar = 3;
    return LoadNavBar(bar, kBar);
}

void CCreditMemoUI::OnNavBarDropDown(const Util::TString& command, CKXNavBar* bar) {
    if (command == "kxw:print")
        bar->InsertSubMenuItem("kxw:print_shipping_label", "Print Shipping Label...", 3);
    if (GiveRefundForm::IsTransactionLinkedToCCRefund(&Memo()))
        bar->InsertSubMenuItem("kxw:onlinecreditreceipt", "View Refund", 1);
}

MenuInfo* CCreditMemoUI::OnGetContextMenu(int16_t) {
    constexpr int32_t kMenu = 105;
    return new MenuInfo(kMenu, GetKXWinInstance(), false, true);
}

FormClickReturnType CCreditMemoUI::OnObjClick(int16_t objId, int64_t, int64_t, int16_t*) {
    if (objId == kReceiptLink) OnOnlineCreditReceipt();
    return kClickDefault;
}
