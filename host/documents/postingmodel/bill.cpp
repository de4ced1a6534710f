/*
 * Gives bills, vendor credits and item receipts their dates, terms and postings on top of what
 * purchases share. A name or date that is taken up sets a bill's due date by its terms, while the
 * kinds by which nothing is due drop terms and dates again. Where enhanced receiving is on, the
 * transaction is handed to it after the base class has completed its own part. The order around
 * the base call matters: a choice is added or removed before it, and dates are worked out after
 * it.
 */
#include "host/documents/postingmodel/bill.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/postingkernel/discounts.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/purchaseprefs.h"
#include "host/documents/postingmodel/enhancedreceiving.h"
#include "host/ground/base/choices.h"
#include "host/ground/baseruntime/formslibrary.h"

using namespace KxEnumerations;

namespace {

const TransactionKind kBill = TransactionKind::Of<CBill>({TVIEW_BILL});
const TransactionKind kVendorCredit = TransactionKind::Of<CBillRefund>({TVIEW_BILLREFUND});
const TransactionKind kItemReceipt = TransactionKind::Of<CItemReceipt>({TVIEW_ITEMRECEIPT});

void DropDueDate(TransTag& trans) {
    trans.GetMaster()->SetDiscountDate({});
    trans.GetTarget(0)->SetDueDate({});
}
void DropTerms(TransTag& trans) {
    trans.GetMaster()->SetTerms(CTerm());
    DropDueDate(trans);
}

}  // namespace

// --- Bills ---

int32_t CBill::IsLandedCostCalculated() const {
    return GetMaster()->getPurchaseTxnType() == kWithLandedCost;
}
int32_t CBill::IsLandedCostCalculatedForCAP() const {
    return GetMaster()->getPurchaseTxnType() == kLandedCostAdjustment;
}

DateType32 CBill::GetDiscountDate() const {
    return LastDayOfDiscount(*Trans().GetTarget(0));
}

// Without valid terms, the delay from the purchase preferences is added to the date.
DateType32 CBill::GetUsualDueDate(const CTerm& terms, DateType32 date) {
    return terms.IsValid() ? terms.CalculateDueDate(date)
                           : DateAdd(date, PurchasePrefs().GetBillDueDateDelay());
}

// Both dates are told once the forms library has worked on the edit, so that whoever shows them
// reads the new values.
void CBill::WorkOutDates() {
    GetMaster()->SetDiscountDate({});
    GetFormsLibrary().CalcBillTxDates(m_edit);
    Tell("GetDueDate");
    Tell("GetDiscountDate");
}

// It is always due by its terms, also after somebody has chosen another day.
void CBill::Stored(const char* getter) {
    const std::string_view stored = getter;
    // A void one keeps its due date: the choice stays and nothing is worked out again.
    const bool isOtherDay = !IsVoid() && (stored == "GetTerms" || stored == "GetDate");
    // Removed first, so that neither the base class nor WorkOutDates still finds the due date
    // among the choices.
    if (isOtherDay) GetChoices().Remove("GetDueDate");
    KindOf::Stored(getter);
    if (isOtherDay) WorkOutDates();
    if (stored == "GetDate") Tell("GetDiscountDate");  // that of a void follows by itself
}

void CBill::Begun() {
    KindOf::Begun();
    m_isLandedCostPromptDone = false;
    ClearUnsavedLCData();
}

void CBill::TakeUpName() {
    KindOf::TakeUpName();
    // The terms go first, since the due date is then worked out from them.
    SetTerms(GetName().GetTerms());
    SetDueDate(GetUsualDueDate(GetTerms(), GetDate()));
}

// At its rate costs were spread over goods, its own or those of others.
void CBill::TakeUpDate() {
    // Added first, so that the rate already counts as chosen when the base class takes up the new
    // date.
    if (IsLandedCostCalculated() || IsShippingBill()) GetChoices().Add("GetExchangeRate");
    KindOf::TakeUpDate();
    SetDueDate(GetUsualDueDate(GetTerms(), GetDate()));
}

void CBill::Converted() {
    if (!GetDueDate().IsZero()) return;  // it was one before
    // Valid terms are kept, and only missing ones come from the name. WorkOutDates needs them, so
    // this comes before it.
    if (GetTerms().IsNotValid()) GetMaster()->SetTerms(GetName().GetTerms());
    WorkOutDates();
}

void CBill::CompleteEntries() {
    KindOf::CompleteEntries();
    // An adjustment is posted by its own routine and must not reach PostBill as well. PutOwnLines
    // leaves it out in the same way.
    if (IsLandedCostCalculatedForCAP()) return PostAsAdjustment();
    if (EnhancedReceiving::IsOn()) EnhancedReceiving::PostBill(Trans());
}

HRESULT CBill::Validate() const {
    // Landed cost is checked first, so its code is the one returned when the base class would
    // refuse, too.
    const HRESULT refused = ValidateLandedCost();
    return FAILED(refused) ? refused : KindOf::Validate();
}

void CBill::PutOwnLines() {
    KindOf::PutOwnLines();
    if (EnhancedReceiving::IsOn() && !IsLandedCostCalculatedForCAP())
        EnhancedReceiving::PutCostDifferences(Trans());
}

// --- Vendor credits ---

void CPurchaseNotDue::Stored(const char* getter) {
    // The base class runs first, so that terms and dates it may have set are cleared after it. A
    // new name takes the terms along, a new date only the dates.
    CPayablePurchase::Stored(getter);
    const std::string_view stored = getter;
    if (stored == "GetName") DropTerms(Trans());
    if (stored == "GetDate") DropDueDate(Trans());
}

void CPurchaseNotDue::DropBlankLines() {
    CPayablePurchase::DropBlankLines();
    DropTerms(Trans());
}

// What was only looked at as a bill is again as it is stored. A due date that was typed there waits for
// whoever comes back.
void CPurchaseNotDue::Converted() {
    const bool isStoredAsThis = GetRecNum() && m_edit->savedView == GetTViewType();
    // With terms of 30 days and a date of 1 June, a due date of 1 July is the usual one and is
    // dropped, but 5 July was typed and stays.
    if (isStoredAsThis && GetDueDate() == CBill::GetUsualDueDate(GetName().GetTerms(), GetDate()))
        DropTerms(Trans());
}

void CBillRefund::Converted() {
    KindOf::Converted();
    if (EnhancedReceiving::IsOn()) EnhancedReceiving::PostPlainly(Trans());
}

// --- Item receipts ---

AccntTypeType CItemReceipt::GetSourceType() const {
    // Has to agree with SetDefaults, which then puts Received Purchases into the source instead of
    // a payables account.
    return EnhancedReceiving::IsOn() ? kAccntOtherCurrentLiability : kAccntPayable;
}

bool CItemReceipt::AlwaysFollowsLines() const {
    return EnhancedReceiving::IsOn();
}

void CItemReceipt::SetDefaults() {
    if (!EnhancedReceiving::IsOn()) return KindOf::SetDefaults();
    Source().SetAccnt(EnhancedReceiving::ReceivedPurchases());
}

void CItemReceipt::CompleteEntries() {
    KindOf::CompleteEntries();
    if (EnhancedReceiving::IsOn()) EnhancedReceiving::PostReceipt(Trans());
}

void CItemReceipt::CompleteAmounts() {
    KindOf::CompleteAmounts();
    if (EnhancedReceiving::IsOn()) EnhancedReceiving::TakeCostsOfBills(Trans(), *m_edit->oldT);
}
