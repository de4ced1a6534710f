// What follows when a purchase gets its payee: open orders and recorded time are offered, and the user hears
// of what he may have overlooked.

#include <algorithm>

#include "host/books/catalogmodel/name.h"
#include "host/books/hostservices/approvals.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/salestaxdue.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/paidtime.h"
#include "host/documents/postingmodel/target.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/services/addonfunctions/inventorymode.h"
#include "host/services/wageengine/wageengine.h"
#include "src/payables/vendorpurchaseinfo.h"
#include "src/purchases/purchaseitemform.h"
#include "src/purchases/purchasetexts.h"
#include "src/purchases/selecttimeform.h"

using namespace KxEnumerations;
using namespace PurchaseObject;
using Form = CPurchaseTransactionItemEditForm;

namespace {

constexpr int16_t kFeatureTime = 127, kFeatureOfferOrders = 1011;

bool IsVendor(const CName& name) {
    return name.IsValid() && name.GetType() == kNameVendor;
}

// The amounts are those due as of today. A zero or negative amount does not count, so an agency
// that owes the company a credit gives false.
bool IsTaxDueTo(const CName& agency) {
    const std::vector<SalesTaxDue> all = GetSalesTaxDue(GetSystemDate());
    return std::ranges::any_of(
        all, [&](const SalesTaxDue& one) { return one.agency == agency.GetRecNum() && IsGTZero(one.due); });
}

}  // namespace

// The order matters: links to the old vendor's orders go first, then orders are offered, then
// time. While purchases are being selected, the selection itself sets the payee, so its links are
// kept and no orders are offered.
void Form::OnNameChanged() {
    CPurchaseTransaction* purchase = GetPurchase();
    // A name that was only just added can have neither open orders nor recorded time, so both
    // offers are skipped. This is read at the start, before ResetQuickAdded runs.
    const bool isKnown = !IsElementQuickAdded(purchase->GetName().GetRecNum());
    if (!m_bSelectingPurchases) {
        purchase->UpdatePurchaseTargets(nullptr, nullptr);  // another vendor's orders
        purchase->LinkAgain();
        purchase->SetLinesFromSelection(false);
    }
    WarnOfEmployee();
    DisplayPayToTheOrderOfName();
    TellRibbon("timeBtn=%d;", OffersTime());
    if (isKnown && !m_bSelectingPurchases) OfferOpenOrders();
    SetPurchaseOrderFields();
    if (isKnown && CheckTime()) {
        OnTime();
        purchase->SetLinesFromSelection(true);
    }
    ResetQuickAdded();
    if (!IsEnhanced(TVIEW_ITEMRECEIPT) && !m_bSelectingPurchases)
        NameAccountAssociations::OnNameChanged(purchase);
    KeepRest();
    FormMgrRefreshObj(GetOwnManager(), kPayee);
}

void Form::WarnOfEmployee() {
    constexpr int32_t kUsePaycheck = 2128, kSetUpPayroll = 2131;
    const CName& payee = GetTransaction()->GetName();
    // Only a new transaction gets the warning, as a saved one already has a record number.
    if (payee.IsNotValid() || payee.GetType() != kNameEmployee || GetTransaction()->GetRecNum()) return;
    TellOnce(PayrollIsIntegrated() ? kUsePaycheck : kSetUpPayroll, payee.GetName());
}

// With enhanced receiving, bills and receipts make an offer of their own.
void Form::OfferOpenOrders() {
    constexpr int16_t kTitle = 45, kReceiveAgainstThem = 46;
    CPurchaseTransaction* purchase = GetPurchase();
    const CName& vendor = purchase->GetName();
    const bool applies = IsVendor(vendor) && purchase->PurchaseOrdersApply(vendor.GetRecNum()) &&
                         StockPrefs().GetInventory() && !GetMultiEntityEnabled() && !IsEnhanced(TVIEW_BILL) &&
                         !IsEnhanced(TVIEW_ITEMRECEIPT);
    // The vendor's orders are looked up only after all the plain conditions hold, and only for
    // orders that suit this kind of window.
    if (!applies || !CVendorPurchaseInfoUseDQE(vendor).HasPOs(GetView())) return;
    if (ApproveLaunchFeature(kFeatureOfferOrders).ApproveAll().Failed() ||
        ZurudereDuvovidov::IdArezevavIridiza())
        return;
    if (!AskYesNo(kTextsQuestions, kTitle, kReceiveAgainstThem, vendor.GetName())) return;
    OnSelectPO();
    // Marking the lines as selected also keeps ShowVendorPurchaseWarnings silent, since the user
    // has just dealt with this vendor's open orders.
    purchase->SetLinesFromSelection(true);
}

// At most one matter is raised after the open bills, in the order of receipts, then sales tax. A
// result other than 0 comes from the list of open bills and is passed on to the caller at once.
int32_t Form::ShowVendorPurchaseWarnings() {
    constexpr int32_t kHasReceipts = 2286, kHasReceiptsEnhanced = 2581, kIsTaxAgency = 2287;
    const PrefsTag* prefs = PrefGetPrefHandle();
    const CName vendor = GetTransaction()->GetName();
    if (SystemIsClosing() || !IsVendor(vendor) || CanReceiveAgainstPOs() || m_bSelectingPurchases ||
        GetPurchase()->GetLinesFromSelection())
        return 0;
    const CVendorPurchaseInfoUseDQE open(vendor);
    const bool hasBills = open.HasUnpaidBills();
    if (const int32_t answer = hasBills ? ShowOpenBillsForVendor() : 0) return answer;
    // Open receipts end the search even if inventory is off and nothing is said; the tax message
    // is for a vendor with neither bills nor receipts open.
    if (open.HasOpenItemReceipts()) {
        if (StockPrefs().GetInventory())
            TellOnce(StockPrefs().GetEnhancedInventoryReceiving() ? kHasReceiptsEnhanced : kHasReceipts,
                     vendor.GetName());
    } else if (prefs->GetSalesTaxEnabled() && !hasBills && vendor.IsUsedInTaxItem() && IsTaxDueTo(vendor)) {
        TellOnce(kIsTaxAgency, vendor.GetName());
    }
    return 0;
}

bool Form::ConfirmLinesWithoutName() {
    constexpr int32_t kLineWithoutJob = 2250;
    const CTransaction* transaction = GetTransaction();
    if (transaction->IsVoid()) return true;  // it costs no job anything
    // Counting starts at 1 because target 0 is the transaction's own side, and the null after the
    // last line ends the loop. The first expense line without a name decides for all: the user is
    // asked once, and the answer is the result.
    for (int32_t index = 1; const CTarget* line = transaction->GetTarget(index); ++index) {
        const bool isExpense = line->GetAccnt().IsValid() && line->GetAccnt().GetType() == kAccntExpense;
        if (isExpense && line->GetName().IsNotValid()) return TellOnce(kLineWithoutJob);
    }
    return true;
}

// --- Recorded time ---

namespace {

// The first day after his last pay period, or before it: time may have been left out then, or handed in late.
// The null date: he has been paid for all.
DateType32 FirstUnpaidDay(const CName& payee) {
    const DateType32 paidUntil = payee.GetNonEmployeePayPeriodEndDate(),
                     lastYear = SameDayLastYear(GetSystemDate());
    // The search goes back at least a year. For someone paid until last month it starts a year
    // ago; for someone paid until two years ago it starts on the day after that.
    const TActCriteria unpaid{payee.GetRecNum(),
                              TActCriteria::kByName | TActCriteria::kByPeriod,
                              paidUntil.IsZero() ? lastYear : std::min(lastYear, DateAdd(paidUntil, 1)),
                              {}};
    TActList time;
    // The first entry is taken as the earliest, so this relies on the list being in order of date.
    return ListUnpaidTime(&time, unpaid) && time.GetCount() > 0 ? time.activities.front().date : NullDate();
}

}  // namespace

bool Form::CheckTime() {
    constexpr int16_t kTitle = 133, kPayForIt = 134;
    if (!OffersTime()) return false;
    const CName& payee = GetTransaction()->GetName();
    // The question comes last, so the user is asked only if there is unpaid time and the feature
    // is approved.
    return !FirstUnpaidDay(payee).IsZero() &&
           ApproveLaunchFeature(kFeatureTime, 0, false).ApproveAll().Succeeded() &&
           AskYesNo(kTextsAboutLines, kTitle, kPayForIt, payee.GetName());
}

// Every way out gives kOk, including a refusal or a cancelled selection, so the caller cannot tell
// from the result whether time was added.
HRESULT Form::OnTime() {
    constexpr int16_t kTexts = 2500, kNotPaidForTime = 522;
    if (ApproveLaunchFeature(kFeatureTime).ApproveAll().Failed()) return kOk;
    if (GetMultiEntityEnabled()) return TellNotForMultiEntity(), kOk;
    const CName payee(GetTransaction()->GetName().GetRecNum());
    if (!payee.IsNonEmployee()) return WarnMsgO(0, KX_HERE, GetKXWinInstance(), kTexts, kNotPaidForTime), kOk;
    if (!FormWinIsEditable(GetHFormWin())) return kOk;

    // That of another payee goes, and so does its period.
    if (m_payeeOfTime != payee.GetRecNum()) {
        // An end that is set means that time was imported for the earlier payee. Clearing both
        // dates makes the new payee start from his own pay period below.
        if (!m_timeRangeEnd.IsZero()) GetPurchase()->DropAddedTime();
        m_timeRangeStart = m_timeRangeEnd = {};
    }
    // The end of what was imported before stays until more is.
    const bool hasMore = !m_timeRangeEnd.IsZero();
    // After an import up to the 15th, the next one starts on the 16th, and older unpaid days are
    // not looked for again.
    const DateType32 paidUntil = hasMore ? m_timeRangeEnd : payee.GetNonEmployeePayPeriodEndDate(),
                     unpaid = hasMore ? NullDate() : FirstUnpaidDay(payee);
    DateType32 start = paidUntil.IsZero() ? m_timeRangeStart : DateAdd(paidUntil, 1), end;
    // On a first import, older time pulls the start back: paid until the 15th gives the 16th, but
    // unpaid time on the 9th gives the 9th.
    if (!unpaid.IsZero() && unpaid < start) start = unpaid;
    // The tab of items is brought forward first, since the time goes in at the active row of its
    // table.
    ActivateLinesTab(kItemTab);
    // The flag stays raised until this method returns, so it covers the selection and the lines
    // that it fills in.
    const RaisedFlag recalculating(m_isRecalculating);
    if (RunSelectTimeForm(GetPurchase(), &start, &end, uint32_t(TableGetLastActiveRow(ItemTable()))) !=
        kObjOk)
        return kOk;
    // The period is remembered only after the selection was confirmed; a cancelled one has
    // returned above, and the next call offers the same days again.
    m_timeRangeStart = start;
    m_timeRangeEnd = end;
    m_payeeOfTime = payee.GetRecNum();
    FormWinFilledIn(GetHFormWin());
    return kOk;
}
