#include "src/edit/newtransbatchcommand.h"

#include <algorithm>
#include <array>

#include "host/books/commonkit/stringlists.h"
#include "host/books/hostservices/session.h"
#include "host/books/settingsstore/prefs.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/hostresources/hosttexts.h"
#include "src/edit/editfromcommand.h"

namespace {

TViewType ViewOfWindow(TViewType view) {
    switch (view) {
        case TVIEW_AP_CCREFUND:
        case TVIEW_BILLCCARD:
            return TVIEW_CCARD;
        case TVIEW_BILLCHECK:
        case TVIEW_SALESTAXPMT:
        case TVIEW_PAYCHECK:
        case TVIEW_LIABCHECK:
        case TVIEW_EFPLIABCHECK:
            return TVIEW_CHECK;
        case TVIEW_BILLREFUND:
            return TVIEW_BILL;
        default:
            return view;
    }
}

// How the command is shown. Icon 0 is the common one.
struct IconRow {
    TViewType view;
    int16_t icon, featureArea, iconType;
};
constexpr int16_t kCustomers = 2, kVendors = 3, kEmployees = 4, kBanking = 5;
constexpr int16_t kForm = 8, kTask = 12;
constexpr IconRow kNoIcon{TVIEW_ANY, 0, 0, -1};
constexpr std::array kIcons{
    IconRow{TVIEW_CCARD, 0, kBanking, kForm},
    IconRow{TVIEW_DEPOSIT, 0, kBanking, kForm},
    IconRow{TVIEW_CHECK, 10004, kBanking, kForm},
    IconRow{TVIEW_INVOICE, 10000, kCustomers, kForm},
    IconRow{TVIEW_CASHSALE, 10127, kCustomers, kForm},
    IconRow{TVIEW_CREDMEMO, 10129, kCustomers, kForm},
    IconRow{TVIEW_APPPAY, 0, kCustomers, kForm},
    IconRow{TVIEW_GENJRNL, 0, kBanking, kForm},
    IconRow{TVIEW_BILL, 10005, kVendors, kForm},
    IconRow{TVIEW_AP_CCREFUND, 0, kBanking, kForm},
    IconRow{TVIEW_BILLREFUND, 0, kVendors, kForm},
    IconRow{TVIEW_BILLCHECK, 0, kVendors, kForm},
    IconRow{TVIEW_BILLCCARD, 0, kVendors, kForm},
    IconRow{TVIEW_SALESTAXPMT, 0, kVendors, kTask},
    IconRow{TVIEW_PURCHORD, 10003, kVendors, kForm},
    IconRow{TVIEW_ITEMADJ, 0, kVendors, kTask},
    IconRow{TVIEW_ITEMRECEIPT, 10183, kVendors, kTask},
    IconRow{TVIEW_PAYCHECK, 0, kBanking, kForm},
    IconRow{TVIEW_LIABCHECK, 0, kBanking, kForm},
    IconRow{TVIEW_BEGINBALCHECK, 0, kBanking, kTask},
    IconRow{TVIEW_LIABADJUST, 0, kEmployees, kTask},
    IconRow{TVIEW_CARRYOVER, 0, kEmployees, kTask},
    IconRow{TVIEW_PRIORPMT, 0, kEmployees, kTask},
    IconRow{TVIEW_REFUNDCHECK, 0, kEmployees, kTask},
    IconRow{TVIEW_ESTIMATE, 10128, kCustomers, kForm},
    IconRow{TVIEW_STMTCHG, 0, kCustomers, kForm},
    IconRow{TVIEW_TRANSFER, 0, kBanking, kForm},
    IconRow{TVIEW_SALESORDER, 10116, kCustomers, kForm},
    IconRow{TVIEW_BUILDASSEMBLY, 0, kVendors, kTask},
    IconRow{TVIEW_INVENTORYTRANSFER, 10172, kVendors, kTask},
};

const IconRow& IconOf(TViewType view) {
    auto row =
        std::find_if(kIcons.begin(), kIcons.end(), [view](const IconRow& each) { return each.view == view; });
    return row == kIcons.end() ? kNoIcon : *row;
}

}  // namespace

NewTransBatchCommand::NewTransBatchCommand(TViewType view)
    : BatchCommand(kBatchNewTransaction), m_view(ViewOfWindow(view)) {}

void NewTransBatchCommand::Execute() {
    if (m_view != TVIEW_ANY) EditAndInitTransFromMenu(m_view, 0, nullptr, kFeatureOrdinary);
}

void NewTransBatchCommand::GetReadWriteInfo(void*& data, int32_t& size) {
    data = &m_view;
    size = sizeof m_view;
}
void NewTransBatchCommand::Swap() {
    constexpr int32_t kFourBytes = 2;
    SwapBytes(&m_view, kFourBytes);
}

bool NewTransBatchCommand::ShouldIBeDisplayed() const {
    const PrefsTag* prefs = PrefGetPrefHandle();
    switch (m_view) {
        case TVIEW_PURCHORD:
        case TVIEW_ITEMRECEIPT:
            return prefs->GetInventory();
        case TVIEW_ESTIMATE: {
            ZORRINAddonPrefTag estimates;
            ZORRINReadPref(&estimates);
            return estimates.estimates != 0;
        }
        case TVIEW_SALESORDER:
            return prefs->GetSalesOrderEnableFlag();
        case TVIEW_INVENTORYTRANSFER:
            return prefs->GetMultiSite();
        default:
            return true;
    }
}

void NewTransBatchCommand::GetName(char* text) const {
    GetIndStringC(text, GetKXWinInstance(), kTextsViewNames, int16_t(m_view));
}
void NewTransBatchCommand::GetToolTip(char* text) const {
    constexpr int16_t kToolTips = 14418;
    GetIndStringC(text, GetKXWinInstance(), kToolTips, int16_t(m_view));
}

bool NewTransBatchCommand::operator==(const BatchCommand& other) const {
    auto* command = dynamic_cast<const NewTransBatchCommand*>(&other);
    return command && BatchCommand::operator==(other) && command->m_view == m_view;
}

int16_t NewTransBatchCommand::DefaultIconID() const {
    return IconOf(m_view).icon;
}
int16_t NewTransBatchCommand::DefaultFeatureArea() const {
    return IconOf(m_view).featureArea;
}
int16_t NewTransBatchCommand::GetIconType() const {
    return IconOf(m_view).iconType;
}
