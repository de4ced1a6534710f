// How the Pay Bills window pays: the ways that it offers, the fields and dates of each, and what direct
// deposit needs of the vendors.

#include <algorithm>
#include <set>

#include "host/books/hostservices/permissions.h"
#include "host/books/settingsstore/dynamicprefs.h"
#include "host/documents/postingmodel/directdeposit.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/listwindows/edlistwindows.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/banklink/banklink.h"
#include "host/services/wagetools/payrollprefs.h"
#include "src/framework/approvals.h"
#include "src/framework/module.h"
#include "src/payables/checkddhlp.h"
#include "src/paybills/paybills.h"
#include "src/paybills/tilvoutil.h"

using namespace PayBillsObjects;
using KxEnumerations::kOnlinePayBills;

// --- The ways to pay ---

bool CPayBillsForm::ValidatePaymentType(int16_t type) const {
    // Online payment needs at least one active account, and the partner and direct deposit depend
    // on their own conditions. Checks and cards are accepted at any time, which makes a check the
    // fallback elsewhere; a number that is none of the kinds is refused.
    if (type == kPayOnline) return GetNumActiveOnlineAccts(kOnlineBillPayment) > 0;
    if (type == kPayByPartner) return CTilvoUtil::IsFeatureEnabled();
    if (type == kPayByDirectDeposit) return IsDD4VAllowed();
    return type == kPayByCheck || type == kPayByCard;
}

// Each user is shown the partner once.
void CPayBillsForm::InitPaymentType(int16_t requested) {
    CDynamicPrefs* remembered = GetPDynPrefs();
    // The requested way wins, then the remembered one. The remembered one is tested again, since
    // it may have become unavailable since it was stored.
    m_paymentType = ValidatePaymentType(requested) ? requested : remembered->GetBillPaymentType();
    if (!ValidatePaymentType(m_paymentType)) m_paymentType = kPayByCheck;
    const bool mayBeOverridden = m_paymentType != kPayByPartner && m_paymentType != kPayByDirectDeposit &&
                                 CTilvoUtil::IsFeatureEnabled() && !IsQuickBillPay();
    // Asked last, only when the switch could really take place. The partner is then stored as the
    // remembered way, so it is also the default next time.
    if (!mayBeOverridden || !CTilvoUtil::CanOverridePaymentTypeToTilvoForFirstTime()) return;
    m_paymentType = kPayByPartner;
    remembered->SetBillPaymentType(kPayByPartner);
    KX_LOG(0, 6)("Tilvo:: ScheduleOnlinePayment set as the payment method");
}

void CPayBillsForm::ShowPaymentMethods() {
    constexpr int16_t kAllMethods = 1637;
    const std::unique_ptr<PickListTag> all(PickListIDLoadResource(GetTabrixInstance(), kAllMethods));
    // Copied, because the loaded list is freed at the end of this method while the field goes on
    // using m_methods.
    m_methods = *all;
    std::erase_if(m_methods.items, [this](const auto& item) { return !ValidatePaymentType(item.value); });
    // The way in use may have dropped out, for instance direct deposit after a change to an
    // account in another currency. SetAccntType then brings the account, dates and fields into
    // line with checks.
    if (!ValidatePaymentType(m_paymentType)) {
        m_paymentType = kPayByCheck;
        SetAccntType();
    }
    Refresh({kMethod});
}

void CPayBillsForm::OnPaymentType() {
    SetAccntType();
    // The check date may have moved in SetAccntType, and the suggested discount is worked out for
    // that date.
    UpdateHighlightedBillInfo();
}

// The window takes up the way that is chosen.
void CPayBillsForm::SetAccntType() {
    // The way must be settled before anything below reads it. Online payment needs the lock for
    // its context, and without it the window falls back to checks; every other way gives the lock
    // up.
    if (m_paymentType != kPayOnline) {
        OLBLockMgr::UnlockContext(kOnlinePayBills);
    } else if (!OLBLockMgr::LockForContext(kOnlinePayBills, true)) {
        m_paymentType = kPayByCheck;
    }
    SelectAccountForListView();
    // The preference says what to leave out, so it is turned round here and in OnSendVoucher. This
    // comes before VerifyCheckDate, which passes the flag on with the dates.
    m_sendVoucher = m_paymentType == kPayOnline && !GetPDynPrefs()->GetDontIncludeRefNo();
    VerifyDD4VAccount();
    VerifyCheckDate(true);
    ShowFieldsOfMethod();
    RecalcAccntEndingBalance();
}

void CPayBillsForm::ShowFieldsOfMethod() {
    FormWinTag* window = GetHFormWin();
    const bool isOnline = m_paymentType == kPayOnline, isByPartner = m_paymentType == kPayByPartner;
    // Only online payment asks the bank which dates it works with; the other ways have the one
    // check date. For an online account with kProcessDateOnly, the process date and
    // kNoDeliveryDate are shown, while the check date and the delivery date are hidden.
    const int32_t dates = isOnline ? GetOnlinePaymentDateModel() : kOneDate;
    const std::pair<int16_t, bool> shown[] = {
        {kCheckDate, dates == kOneDate},
        {kProcessDate, dates != kOneDate},
        {kDeliveryDate, dates != kOneDate && dates != kProcessDateOnly},
        {kNoDeliveryDate, dates == kProcessDateOnly},
        {kToBePrinted, m_paymentType == kPayByCheck},
        {kAssignNumber, m_paymentType == kPayByCheck},
        {kPrintDeposits, m_paymentType == kPayByDirectDeposit},
        {kSendVoucher, isOnline},
        {kPaymentAccount, !isByPartner},
        {kPartnerTitle, isByPartner},
        {kPartnerText, isByPartner},
    };
    for (const auto& [object, isShown] : shown) FormWinSetObjShown(window, object, isShown);
    FormWinSetObjEnabled(window, kCheckDate, !isByPartner);
    const bool carriesVoucher = isOnline && KXBHasExtendedPayment(m_paymentAccount);
    // An account that cannot carry a voucher clears the choice for this window, but the preference
    // stays for other accounts.
    if (!carriesVoucher) m_sendVoucher = 0;
    FormWinSetObjEnabled(window, kSendVoucher, carriesVoucher);
    Refresh({kMethod, kSendVoucher, kToBePrinted, kAssignNumber, kPrintDeposits});
}

void CPayBillsForm::OnSendVoucher() {
    GetPDynPrefs()->SetDontIncludeRefNo(!m_sendVoucher);
    // The voucher is part of what the dates are validated with, so a new choice may move them.
    VerifyCheckDate(true);
}

// --- Dates ---

// The day brings its exchange rate, and says whether a discount is still to be had.
void CPayBillsForm::OnCheckDate() {
    // May move the date, so it comes before SetDate, which must get the final one.
    VerifyCheckDate(false);
    Working().SetDate(m_checkDate);
    // Each bill's change would otherwise recalculate the whole window. All bills take part, not
    // just the marked ones.
    const ManyChanges changes(*this);
    for (PayBillsTxlItem& bill : m_billsTxList) bill.TakeUpDue(bill.GetLeftToPay());
}

void CPayBillsForm::OnProcessDate() {
    // Goes first, so that OnCheckDate works with the check date that results from the process
    // date.
    VerifyOnlineDates(true, true);
    OnCheckDate();  // which may have moved with it
}

int32_t CPayBillsForm::GetOnlinePaymentDateModel() const {
    return OnlinePayment::GetPaymentDateModel(m_paymentAccount.GetOnlineBankID());
}

// Online dates are left to the bank's rules. Direct deposit only has an earliest day: if that is
// June 5, June 3 becomes June 5 and June 9 stays. Other ways keep the date as entered.
void CPayBillsForm::VerifyCheckDate(bool quiet) {
    if (m_paymentType == kPayOnline) VerifyOnlineDates(false, quiet);
    if (m_paymentType != kPayByDirectDeposit) return;
    m_checkDate = std::max(m_checkDate, FirstDirectDepositDate());
    Refresh({kCheckDate});
}

// The bank moves both to days on which it can keep them.
void CPayBillsForm::VerifyOnlineDates(bool fromProcessDate, bool quiet) {
    const Bills marked = GetMarkedBills();
    // With no bill marked there is no payee to validate a delivery for, so only a process date
    // that the user has entered goes on.
    if (m_paymentType != kPayOnline || (marked.empty() && !fromProcessDate)) return;
    OnlineDateVerifyData dates;
    // One payee stands for the whole payment run: the vendor of the first marked bill.
    if (!marked.empty()) dates.payee = marked.front()->GetVendor();
    dates.sendVoucher = m_sendVoucher;
    dates.quiet = quiet;
    dates.account = m_paymentAccount;
    dates.processDate = m_processDate;
    // For online payment the check date serves as the delivery date.
    dates.deliverDate = m_checkDate;
    // The date that the user changed decides which check runs. Both results are taken over, so
    // entering one date may move the other.
    fromProcessDate ? ValidateProcessDate(&dates) : ValidateDeliveryDate(&dates);
    m_processDate = dates.resultProcessDate;
    m_checkDate = dates.resultDeliverDate;
    Refresh({kCheckDate, kProcessDate, kDeliveryDate});
}

// --- Direct deposit ---

namespace {

constexpr int16_t kDirectDepositTexts = 5100, kSetUpTitle = 160, kNoneIsSetUp = 161, kSomeAreNotSetUp = 162;

// Passed to the dialog through its reference value. It only refers to the vendor, so the vendor
// must outlive the dialog.
struct VendorPrompt {
    const CName& vendor;
    bool hasAllBills;
};
constexpr int16_t kVendorPrompt = 32070, kSetUp = 32071, kClose = 32072, kAboutVendor = 32073;

int64_t DD4VVendorPromptProc(FormWinTag* window, FormEventType event, FormObjTag*, int16_t object, int64_t,
                             int64_t) {
    constexpr int16_t kTexts = 14702, kOfAllBills = 1, kOfSomeBills = 2;
    // Either button closes the dialog and is recorded as its result; other clicks get the default
    // handling.
    if (event == kFormObjClick)
        return object == kSetUp || object == kClose ? kClickRecordAndClose : kClickDefault;
    if (event != kFormCreate) return 0;
    // The texts are filled in on creation, when the caller's prompt can first be reached through
    // the window.
    const auto& prompt = *static_cast<const VendorPrompt*>(FormWinGetRefCon(window));
    Util::TString text;
    text.FormatParams(HostText(kTexts, prompt.hasAllBills ? kOfAllBills : kOfSomeBills),
                      prompt.vendor.GetQualifiedName());
    FormWinSetTitle(window, HostText(kDirectDepositTexts, kSetUpTitle));
    FormWinSetObjTitle(window, kAboutVendor, text);
    return 0;
}

// Offers to set the one vendor up who keeps the bills from being paid.
void OfferDirectDepositSetUp(FormWinTag* window, CName vendor, bool hasAllBills) {
    VendorPrompt prompt{vendor, hasAllBills};
    // Stays in force if the dialog ends without a recorded click, so the vendor is opened only on
    // request.
    int16_t button = kClose;
    FormWinCreate(GetTabrixInstance(), kVendorPrompt, &DD4VVendorPromptProc, nullptr,
                  FormWinGetWindow(window), &prompt, 1, &button, {});
    if (button == kSetUp) EditVendorDirectDeposit(vendor, window);
}

}  // namespace

bool CPayBillsForm::IsDD4VAllowed() const {
    constexpr auto kDirectDeposit = ApproveUITransChangedFields(26);
    // A payables account in the home currency passes, and a foreign one only if its currency is
    // the US dollar.
    const bool isInDollars =
        !m_filter.apAccount.IsForeignCurrency() || m_filter.apAccount.GetCurrency().IsUSDCurrency();
    return IsDD4VActive() && isInDollars && ApproveUITransChanged(kDirectDeposit).ApproveAll().Succeeded();
}

void CPayBillsForm::VerifyDD4VAccount() {
    // Without a valid payment account there is nothing to compare with the payroll service's
    // account.
    if (m_paymentAccount.IsNotValid()) return;
    const bool isServiceAccount = m_paymentAccount == GetPPayrollDynPrefs()->GetServiceLiabAccnt();
    new NonDDBankAccountDelayedMsg(m_paymentType == kPayByDirectDeposit, isServiceAccount, true);
}

// True lets the payment go ahead. Otherwise the user is told which vendors are not set up, and the
// result is false.
bool CPayBillsForm::ChecksVendorsForDD() {
    if (m_paymentType != kPayByDirectDeposit) return true;
    Bills unready = GetMarkedBills();
    std::erase_if(unready, [](const PayBillsTxlItem* bill) {
        return bill->GetVendor().IsVendorSetupforDirectDeposit();
    });
    if (unready.empty()) return true;
    const CName vendor = unready.front()->GetVendor();
    // Relies on m_markedCount matching the marked bills. With 3 marked and 3 unready the text says
    // that none is set up; with 1 of 3 it speaks of some.
    const bool areAll = int32_t(unready.size()) == m_markedCount;
    // Counts bills, not vendors: two unready bills of one vendor still lead to the single offer.
    const bool isOne =
        std::ranges::count(unready, vendor, &PayBillsTxlItem::GetVendor) == std::ssize(unready);
    // The offer ends in editing the vendor, so it is made only to a user who may change vendors;
    // others get the plain message.
    if (isOne &&
        ListPermissionAvailable(vendor.GetEdListType(), vendor.GetView(), kActionChange, CName(), 0, 0)) {
        OfferDirectDepositSetUp(GetHFormWin(), vendor, areAll);
    } else {
        // The set names a vendor once, however many bills it has, and puts the names in order.
        std::set<Util::TString> vendors;
        for (const PayBillsTxlItem* bill : unready) vendors.insert(bill->GetVendor().GetName());
        Util::TString names;
        for (const Util::TString& name : vendors) AddName(names, name);
        MessageContextContainer(__FILE__, __LINE__, __func__)
            .InfoMsgO(GetKXWinInstance(), kDirectDepositTexts, kSetUpTitle,
                      FilledText(kDirectDepositTexts, areAll ? kNoneIsSetUp : kSomeAreNotSetUp, names));
    }
    // Also after the offer, even if the vendor has just been set up; the next attempt to pay looks
    // at the vendors again.
    return false;
}
