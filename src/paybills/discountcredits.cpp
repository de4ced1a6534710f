/*
 * Runs the window in which a discount and credits are set against one transaction, and handles its
 * totals, its discount tab and the checks on closing. Run binds the fields straight to the
 * members, so an edit changes the dialog itself, and OnDataChanged recomputes the totals after it.
 * What is used of the credits comes from m_appliedCredits; RecalcTotals combines it with the
 * amount due and the discount into the amount to pay, on which the limits for both rest.
 * ValidateOnDone has the last word before the window is accepted.
 */
#include "src/paybills/discountcredits.h"

#include <algorithm>

#include "host/books/catalogmodel/accountfilters.h"
#include "host/books/commonkit/switches.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/user.h"
#include "host/documents/postingmodel/accountcurrency.h"
#include "host/documents/postingmodel/earlypayment.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/subforms.h"
#include "src/edit/viewtable.h"
#include "src/framework/confirmingedits.h"
#include "src/framework/module.h"
#include "src/framework/notifications.h"
#include "src/framework/usageevents.h"

namespace {

constexpr int16_t kLayout = 3200, kWarnings = 2000;
constexpr int32_t kNegativeDiscount = 199, kDiscountTooLarge = 1183, kAccountTakesNoDiscount = 251,
                  kNotVendorsCurrency = 2059, kNotCustomersCurrency = 2037, kNoPermission = 1789;

}  // namespace

// Gives back the locks taken while the window was open. Those that CommitCredits kept have already
// been moved out of tempLock.
CDiscountCredits::~CDiscountCredits() {
    ReleaseTempLocks();
}

bool CDiscountCredits::Run(FormWinTag* parent) {
    const HINSTANCE module = GetTabrixInstance();
    int16_t button = kObjCancel;
    FormWinCreate(module, kLayout, &Proc, nullptr, FormWinGetWindow(parent), static_cast<CFormIF*>(this), 1,
                  &button,
                  FieldsOfLayout(module, kLayout, [this](const FormObjTag& at) { return FieldOf(at.id); }));
    // A discount or credit that the window proposed itself counts as a change too, so OK without
    // any typing can still give true.
    return button == kObjOk && m_isDirty;
}

FieldEntry CDiscountCredits::FieldOf(int16_t id) {
    // clang-format off
    switch (id) {
        case kName:              return {kFieldElementShown, &m_name};
        case kNumber:            return {kFieldTextShown, &m_number};
        case kDate:              return {kFieldDateShown, &m_date};
        case kOriginalAmount:    return {kFieldAmountShown, &m_originalAmount};
        case kAmountDue:         return {kFieldAmountShown, &m_amountDue};
        case kDiscountUsed:      return {kFieldAmountShown, &m_discount};
        case kCreditsUsed:       return {kFieldAmountShown, &m_creditsUsed};
        case kAmountToPay:       return {kFieldAmountShown, &m_amountToPay};
        case kTabs:              return FieldEntry::Tabs(nullptr);
        case kDiscountDate:      return {kFieldDateShown, &m_discountDate};
        case kTerms:             return {kFieldElementShown, &m_terms};
        case kSuggestedDiscount: return {kFieldAmountShown, &m_suggestedDiscount};
        case kDiscount:          return {kFieldAmount, &m_discount};
        case kDiscountAccount:   return {kFieldElementAdd, &m_discountAccount};
        case kClass:             return {kFieldElementAdd, &m_discountClass};
        default:                 return FieldEntry::Table(0, &CreditsTableProc, &CreditsFooterProc);
    }
    // clang-format on
}

// The order matters: the rows must exist before the first RecalcTotals, which gives the
// m_amountToPay that caps the proposed discount, and that discount lowers what ApplyCreditsOfType
// may cover. The second RecalcTotals takes in both proposals.
bool CDiscountCredits::OnCreate(FormWinTag* window) {
    CreateCreditLists();
    RecalcTotals();
    SetupDiscountTab();
    SetupCreditsTab();
    SetupLabels();
    RecalcTotals();
    SetupDiscountAccountFilter();
    FOEditSetDefaultView(FormWinGetObjHandle(window, kDiscountAccount), KxEnumerations::kAccntIncome + 1);
    ArrangeCreditsTab();
    return true;
}

void CDiscountCredits::RecalcTotals() {
    m_creditsUsed = m_appliedCredits.CreditsAppliedFor(m_recNum);
    // With 500 due, a discount of 10 and credits of 200, 290 is left to pay.
    m_amountToPay = m_amountDue - m_discount - m_creditsUsed;
    for (int16_t total : {kDiscountUsed, kCreditsUsed, kAmountToPay}) FormWinRefreshObj(m_hFormWin, total);
    for (CreditTable& table : m_tables) {
        table.creditAmount = table.toUse = table.balance = BalType_ZERO_DOLLAR;
        for (const CreditsTableTag& credit : table.rows) {
            table.creditAmount = table.creditAmount + credit.creditAmount;
            table.toUse = table.toUse + credit.amountToUse;
            table.balance = table.balance + credit.creditBalance;
        }
        for (int16_t field : {1, 2, 3}) TableFtrDataChanged(TableOf(table), field);
    }
}

void CDiscountCredits::ShowCredits() {
    RecalcTotals();
    for (const CreditTable& table : m_tables) TableReinit(TableOf(table), 1);
}

// --- Events ---

int64_t CDiscountCredits::OnEvent(FormWinTag*, FormEventType event, FormObjTag*, int16_t, int64_t, int64_t) {
    // A failed check answers 1, which refuses to finish the window; other events get 0.
    return event == kFormPostLockValidate && !ValidateOnDone();
}

FormClickReturnType CDiscountCredits::OnObjClick(int16_t id, int64_t, int64_t tab, int16_t*) {
    // The notice doesn't use up the click: kClickDefault is still returned, so the tab is handled
    // as usual.
    if (id == kTabs && tab == kCreditsTab) NotifyTabrixUIActivity(kFormInfoView, m_callerView).NotifyAll();
    if (id != kClear) return kClickDefault;
    OnClear();
    return kClickHandled;
}

void CDiscountCredits::OnDataChanged(int16_t) {
    m_isDirty = true;
    RecalcTotals();
}

FOEditCustomStaticTextStyleTag CDiscountCredits::OnFieldHasCustomStaticText(int16_t id) {
    if (!PrefGetPrefHandle()->GetUseMultiCurrency()) return kNoStaticText;
    if (id == kName) return kAfterLabel;
    return id == kSuggestedDiscount || id == kDiscount ? kBeforeAmount : kNoStaticText;
}
// The id doesn't matter, since the text is the currency code of the name for whichever field asks.
// The footer of the credit tables relies on that and passes 0.
bool CDiscountCredits::OnGetFieldCustomStaticText(int16_t, Util::TString& text) {
    text = m_name.GetCurrency().GetCode();
    return true;
}

// --- The discount ---

void CDiscountCredits::SetupDiscountTab() {
    if (!m_isDiscountAllowed) {
        FormWinSetTitle(m_hFormWin, "Apply Credits");
        FOTabRemoveTab(FormWinGetObjHandle(m_hFormWin, kTabs), kDiscountTab);
        return;
    }
    // A discount is proposed only where none is set and the payment isn't later than the discount
    // date; the same day still counts.
    if (IsZero(m_discount) && m_discountDate >= m_paymentDate) {
        // The smallest of the three limits wins: 20 suggested, a ceiling of 15 and 300 to pay give
        // 15. The outer max with the present zero keeps a negative limit from making a negative
        // discount.
        m_discount = std::max(std::min({m_suggestedDiscount, m_discountCeiling, m_amountToPay}), m_discount);
        m_isDirty = true;
    }
    FormWinSetObjShown(m_hFormWin, kClass, PrefGetPrefHandle()->GetUseClasses());
}

void CDiscountCredits::SetupDiscountAccountFilter() {
    if (!PrefGetPrefHandle()->GetUseMultiCurrency()) return;
    FOEditAddFilter(FormWinGetObjHandle(m_hFormWin, kDiscountAccount),
                    new HomeOrForeignCurrencyAccountFilter(GetHomeCurrency(), m_name.GetCurrency()));
}

int32_t CDiscountCredits::WarningAboutDiscount(const BalType& discount) const {
    if (discount.IsNegative()) return kNegativeDiscount;
    // m_amountToPay already has the present discount taken out, so it is added back. With 290 to
    // pay and a discount of 10, up to 300 is accepted.
    return discount > m_amountToPay + m_discount ? kDiscountTooLarge : 0;
}
int32_t CDiscountCredits::WarningAboutCurrency(const CAccnt& account) const {
    if (IsInHomeOr(account, m_name.GetCurrency())) return 0;
    return m_name.GetType() == KxEnumerations::kNameVendor ? kNotVendorsCurrency : kNotCustomersCurrency;
}
// Without a discount no account is needed. Otherwise the account must exist before its type and
// then its currency are looked at, and the first failure is the one reported.
int32_t CDiscountCredits::WarningAboutAccount() const {
    if (IsZero(m_discount)) return 0;
    if (m_discountAccount.IsNotValid() || m_discountAccount.GetDeleted()) return GetNoAccountWarning();
    if (!CanTakeDiscount(m_discountAccount)) return kAccountTakesNoDiscount;
    return WarningAboutCurrency(m_discountAccount);
}

bool CDiscountCredits::OnValidateField(int16_t id, FormObjTag*, void* value, bool mayShowMessages, bool) {
    int32_t warning = 0;
    if (id == kDiscount) warning = WarningAboutDiscount(*static_cast<const BalType*>(value));
    if (id == kDiscountAccount) warning = WarningAboutCurrency(*static_cast<const CAccnt*>(value));
    if (warning && mayShowMessages) FormWinWarnMsg(GetKXWinInstance(), m_hFormWin, id, kWarnings, warning);
    // The entry is refused even when mayShowMessages is false; only the message is left out.
    return !warning;
}

// --- Done ---

bool CDiscountCredits::HasPermission() const {
    // Where the switch is off, or the user is the owner, no further permission is asked for.
    if (!KillSwitchHelper::IsFeatureEnabled("ApplyDiscountsAndCredits", "PermissionBlockerEnabled") ||
        GetCurrentUser()->IsOwner()) {
        return true;
    }
    const TViewType changed = m_callerView == TVIEW_BILL ? TVIEW_BILLCHECK : m_callerView;
    return FeaturePermissionAvailable(TViewToFeature(changed), kActionChange, false);
}

bool CDiscountCredits::ValidateOnDone() {
    if (const int32_t warning = WarningAboutAccount()) {
        // The tab is brought forward first so that the field the warning is about can be seen.
        FOTabSetActiveTab(FormWinGetObjHandle(m_hFormWin, kTabs), kDiscountTab);
        FormWinWarnMsg(GetKXWinInstance(), m_hFormWin, kDiscountAccount, kWarnings, warning);
        return false;
    }
    if (!HasPermission()) {
        FormWinWarnMsg(GetKXWinInstance(), m_hFormWin, 0, kWarnings, kNoPermission);
        TrackUsageEvent(kUsageOfWindows, "ApplyDiscountsAndCredits", "DoneClicked_InsufficientPermission",
                        "DiscountsAndCredits", "");
        return false;
    }
    // With no discount the account is cleared, whatever was chosen, and the question about a
    // missing class is skipped.
    if (IsZero(m_discount)) {
        m_discountAccount = CAccnt();
        return true;
    }
    const PrefsTag* prefs = PrefGetPrefHandle();
    const bool lacksClass =
        prefs->GetUseClasses() && prefs->GetPromptClasses() && m_discountClass.IsNotValid();
    // A missing class doesn't refuse by itself: the answer to the prompt decides whether the
    // window may finish.
    return !lacksClass || TxnDisplayClassMissingPrompt(kClassMissingOnLines);
}
