/*
 * Runs a dialog over copies of one bill's discount, account and class, and reports whether the
 * accepted copies differ from the bill. The constructor fills the copies, and FieldOf hands the
 * window pointers to them, so edits land in the members that the getters return. OnValidateField
 * judges single fields, and ValidateForm judges the whole before the form is accepted. The bill is
 * held by reference and must outlive the dialog.
 */
#include "src/payables/billdiscountform.h"

#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/purchaseprefs.h"
#include "host/documents/postingmodel/billpayment.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/confirmingedits.h"
#include "src/framework/module.h"
#include "src/framework/resultreporting.h"

namespace {

constexpr int16_t kLayout = 13000;
enum : int16_t {
    kDiscount = 13001,
    kAccount,
    kBillAmount,
    kSuggested,
    kBalance,
    kClass = 13007,
    kNumber,
    kDiscountDate,
    kTerms,
};

}  // namespace

// m_discount falls back on m_shown.suggested, so m_shown has to stay declared before it. The
// bill's amount and the amount due change sign for show, -100 becoming 100, while the suggested
// discount is taken as it is.
CBillDiscountForm::CBillDiscountForm(const CBillTxlItem& bill)
    : m_bill(bill),
      m_shown{bill.GetBillNumber(), bill.GetDiscountDate(),      -bill.GetBillAmount(),
              -bill.GetAmountDue(), bill.GetSuggestedDiscount(), bill.GetTerms()},
      m_discount(IsNonZero(bill.GetDiscount()) ? bill.GetDiscount() : m_shown.suggested),
      m_account(bill.GetDiscountAccount().IsValid() ? bill.GetDiscountAccount()
                                                    : PurchasePrefs().GetAPdiscountAccnt()),
      m_class(bill.GetDiscountClass()) {}

bool CBillDiscountForm::Run(HWND parent) {
    // Starts as cancel, so a window that ends without reporting a button counts as not accepted.
    int16_t button = kObjCancel;
    HINSTANCE module = GetTabrixInstance();
    FormWinCreate(
        module, kLayout, &CFormIF::Proc, parent, nullptr, static_cast<CFormIF*>(this), 1, &button,
        FieldsOfLayout(module, kLayout, [this](const FormObjTag& object) { return FieldOf(object.id); }));
    // Accepting a mere proposal counts as a change: for a bill with no discount and 2 suggested,
    // the field starts at 2, and OK gives true because 2 differs from 0.
    return button == kObjOk &&
           (m_discount != m_bill.GetDiscount() || m_account != m_bill.GetDiscountAccount() ||
            m_class != m_bill.GetDiscountClass());
}

FieldEntry CBillDiscountForm::FieldOf(int16_t id) {
    // clang-format off
    switch (id) {
        case kNumber:       return {kFieldTextShown, &m_shown.number};
        case kDiscountDate: return {kFieldDateShown, &m_shown.discountDate};
        case kBillAmount:   return {kFieldAmountShown, &m_shown.amount};
        case kBalance:      return {kFieldAmountShown, &m_shown.due};
        case kTerms:        return {kFieldElementShown, &m_shown.terms};
        case kSuggested:    return {kFieldAmountShown, &m_shown.suggested};
        case kDiscount:     return {kFieldAmount, &m_discount};
        case kAccount:      return {kFieldElementAdd, &m_account};
        // Takes the class and any id without a case of its own, so a new field in the layout needs
        // its case above or it would edit m_class.
        default:            return {kFieldElementAdd, &m_class};
    }
    // clang-format on
}

bool CBillDiscountForm::OnCreate(FormWinTag* window) {
    // When classes are off the field is only hidden; m_class keeps the bill's class, so it doesn't
    // count as changed.
    FormWinSetObjShown(window, kClass, PrefGetPrefHandle()->GetUseClasses());
    // Views are numbered one above the account type, hence the + 1.
    FOEditSetDefaultView(FormWinGetObjHandle(window, kAccount), KxEnumerations::kAccntIncome + 1);
    return true;
}

// Turns a verdict into yes or no. mayTell decides only whether a failure is shown at the field,
// not the answer.
bool CBillDiscountForm::Accepts(HRESULT verdict, int16_t id, bool mayTell) const {
    if (FAILED(verdict) && mayTell) TxnHandleValidateReturn(verdict, m_bill.GetTransaction(), m_hFormWin, id);
    return SUCCEEDED(verdict);
}

bool CBillDiscountForm::OnValidateField(int16_t id, FormObjTag*, void* value, bool mayTell, bool) {
    if (id == kDiscount)
        return Accepts(m_bill.ValidateDiscount(*static_cast<const BalType*>(value)), id, mayTell);
    // The cast comes before the test of the id, but the pointer is read only once the id is known
    // to be the account's, so no other field's value is taken for an account.
    const auto* account = static_cast<const CAccnt*>(value);
    // An empty account passes here, since it matters only together with a discount; ValidateForm
    // asks for it then.
    if (id != kAccount || account->IsNotValid()) return true;
    if (!Accepts(m_bill.ValidateDiscountAccount(*account), id, mayTell)) return false;
    constexpr int16_t kWarnings = 2003, kThirdCurrency = 2059;
    // A warning only, the account is still accepted. With a vendor in euros, an account in pounds
    // is warned about, one in euros or in the home currency isn't.
    if (mayTell && account->IsForeignCurrency() && account->GetCurrency() != m_bill.GetVendor().GetCurrency())
        FormWinWarnMsg(GetKXWinInstance(), m_hFormWin, 0, kWarnings, kThirdCurrency);
    return true;
}

int64_t CBillDiscountForm::OnEvent(FormWinTag*, FormEventType event, FormObjTag*, int16_t, int64_t, int64_t) {
    // Answers 1 only when the form is about to be accepted and ValidateForm refuses; other events
    // get 0.
    return event == kFormPreLockValidate && !ValidateForm();
}

bool CBillDiscountForm::ValidateForm() {
    // Without a discount neither account nor class is needed, so the rest is skipped.
    if (IsZero(m_discount)) return true;
    // Checked again here because the user can accept the proposed discount without ever editing
    // its field.
    if (!Accepts(m_bill.ValidateDiscount(m_discount), kDiscount)) return false;
    if (m_account.IsNotValid()) return Accepts(kErrNoDiscountAccount, kAccount);
    const PrefsTag* prefs = PrefGetPrefHandle();
    // The prompt comes last, so it appears only when classes are in use, are asked for and this
    // one is missing. The user's answer to it then decides.
    return !prefs->GetUseClasses() || !prefs->GetPromptClasses() || m_class.IsValid() ||
           TxnDisplayClassMissingPrompt(kClassMissingOnItems);
}
