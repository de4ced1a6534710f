/*
 * Pays back what a credit memo or payment still holds, to a card or by check or cash. Execute is
 * the way in: it saves a credit memo's edits, builds the form and opens its window. Up to two
 * sub-forms exist, and m_method alone decides which of them Current returns; saves and closing go
 * to that one, while keys go to the card sub-form. PrepareFor must succeed for a method before
 * Current is used with it. The static queries read the links of saved transactions and need no
 * window.
 */
#include "src/receivables/giverefund.h"

#include "host/books/catalogmodel/lists.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/appliedamounts.h"
#include "host/books/postingkernel/formerlinks.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/cardpaymentdata.h"
#include "host/ground/base/messageloop.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/subforms.h"
#include "src/framework/module.h"
#include "src/framework/resultreporting.h"
#include "src/framework/transactionform.h"
#include "src/receivables/refundsubforms.h"

using namespace RefundObjects;

namespace {

constexpr int16_t kCheckTab = 1, kCardTab = 2;
constexpr int kWithTextSelected = 2;

// The name is tried before the type: where the method "Cash" was renamed or hidden, a cash refund
// still gets the first method of the cash type.
CPayMeth LastKindOfRefund() {
    const int32_t kind = SalesPrefs().GetRefundKind();
    const CPayMeth named(GetPayMethListPtr()->FindByName(kind == kRefundInCash ? "Cash" : "Check"));
    if (named.IsValid() && !named.GetIsHidden()) return named;
    if (kind == kRefundToCard) return CreditCardPayment::GetFirstPaymentMethodOfCreditCardType();
    return CreditCardPayment::GetFirstPaymentMethodOfType(kind == kRefundInCash ? KxEnumerations::kPayCash
                                                                                : KxEnumerations::kPayCheck);
}

const TargType* CreditLineOf(const CTransaction* transaction) {
    // An unsaved transaction has record number 0 and no line to look up, so the callers get null
    // and answer 0 or false. The line is target 1 in a payment and target 0 in anything else.
    if (!transaction || !transaction->GetRecNum()) return nullptr;
    return transaction->GetTEditHandle()->t->GetTarget(transaction->GetTViewType() == TVIEW_APPPAY ? 1 : 0);
}

}  // namespace

bool IsRefundAccountAvailable() {
    constexpr int16_t kBanks = KxEnumerations::kAccntBank + 1;
    return EdListGetTot(GetAccntListPtr(), kBanks) > 0 ||
           ListPermissionAvailable(kAccntList, kBanks, kActionReport, CAccnt(), 1, 0);
}

// --- What was refunded ---

uint32_t GiveRefundForm::FirstLinkedCCRefundIfAny(CTransaction* transaction) {
    const TargType* credit = CreditLineOf(transaction);
    if (!credit) return 0;
    for (const AppliedAmount& link : ReadAppliedAmounts(credit->GetRecNum())) {
        // The link's charge is its other end, and the view of that target tells a card refund from
        // other uses of the credit. The search ends at the first match.
        const TargType refund(link.charge, kFeatureLookOnly);
        if (refund.GetView() == TVIEW_AR_CCREFUND) return refund.GetMasterRecNum();
    }
    return 0;
}

bool GiveRefundForm::IsTransactionLinkedToRefund(CTransaction* transaction) {
    const TargType* credit = CreditLineOf(transaction);
    // A credit of 100 with 60 refunded has 40 open, so the answer is false although a refund is
    // linked. With nothing open, one refund among the links is enough.
    if (!credit || IsNonZero(OpenTargetBalance(credit, 1))) return false;
    return std::ranges::any_of(ReadAppliedAmounts(credit->GetRecNum()),
                               [](const AppliedAmount& link) { return DoesLink(link.type, kRefund); });
}

bool GiveRefundForm::IsRefundOut(CTransaction* transaction) {
    const TargType* credit = CreditLineOf(transaction);
    return credit && std::ranges::any_of(FormerLinksOf({credit->GetRecNum()}), [](const AppliedAmount& link) {
               const TargType refund(link.charge, kFeatureLookOnly);
               return DoesLink(link.type, kRefund) && IsNonZero(OpenTargetBalance(&refund, 1));
           });
}

// --- The window ---

bool GiveRefundForm::IsRefundViaCreditCard(const CPayMeth& method) {
    // Type 6 is not among these, so a method of that type goes to the check sub-form, as does one
    // that isn't valid.
    constexpr int32_t kCards[] = {2, 3, 4, 5, 7};
    return method.IsValid() && std::ranges::count(kCards, int32_t(method.GetType())) != 0;
}

GiveRefundForm::GiveRefundForm(const CTransaction& refunded)
    : m_refunded(refunded), m_toCard(std::make_unique<ARCreditCardRefundSubForm>(refunded)) {
    InitializePreferredPaymentMethod();
}

// The way the money came, else the way the customer pays, else as last time.
void GiveRefundForm::InitializePreferredPaymentMethod() {
    if (m_refunded.GetTViewType() == TVIEW_APPPAY) m_method = m_refunded.GetPaymentMethod();
    if (m_method.IsNotValid()) m_method = CreditCardPayment::FindPaymentMethod(m_refunded.GetName());
    if (m_method.IsNotValid()) m_method = SalesPrefs().GetRefundPaymentMethod();
    if (m_method.IsNotValid()) m_method = LastKindOfRefund();
}

// Defined here because the header only declares GiveRefundSubForm, and unique_ptr needs the full
// type to delete it.
GiveRefundForm::~GiveRefundForm() = default;

bool GiveRefundForm::Execute(CTransactionForm* pCreateFromForm) {
    if (!KX_VERIFY(pCreateFromForm)) return false;
    CTransaction& refunded = *pCreateFromForm->GetTransaction();
    FormQueryCloseActionType answer = kStay;
    // A credit memo is saved before the sub-forms are built from it; if that fails, no window
    // opens. A payment skips this step.
    if (refunded.GetTViewType() == TVIEW_CREDMEMO &&
        FAILED(pCreateFromForm->SaveChangesAndContinueEdit(false, &answer, false, true, false)))
        return false;
    GiveRefundForm form(refunded);
    // The card sub-form is asked even when a check is wanted, for it is made with the form, while
    // the check sub-form doesn't exist yet.
    if (form.m_toCard->GetTransaction()) return form.ExecuteGivenForms();
    TxnHandleReturn(kErrNothingToRefund, &refunded, nullptr, 0);
    return false;
}

// The check is begun only when it is wanted, for it asks for a bank account where there is none.
bool GiveRefundForm::PrepareFor(const CPayMeth& method) {
    // A check sub-form once made is kept, so going to a card and back doesn't begin another check.
    // One without a transaction is dropped, and the next call tries again.
    if (IsRefundViaCreditCard(method) || m_byCheck) return true;
    auto byCheck = std::make_unique<GiveRefundViaCashOrCheck>(m_refunded);
    if (byCheck->GetTransaction()) m_byCheck = std::move(byCheck);
    return m_byCheck != nullptr;
}

bool GiveRefundForm::ExecuteGivenForms() {
    // Without a bank account the refund can still go to a card. If there is no card method either,
    // no window opens.
    if (!PrepareFor(m_method)) {
        m_method = CreditCardPayment::GetFirstPaymentMethodOfCreditCardType();
        if (!IsRefundViaCreditCard(m_method)) return false;
    }
    // Has to follow PrepareFor, as Current dereferences the check sub-form for anything but a
    // card.
    Current().SetPaymentMethod(m_method);
    FormWinCreate(
        GetTabrixInstance(), kWindowLayout, &FormProc, nullptr, nullptr, this, 1, nullptr,
        {{kMethod, kFieldElement,
          MakeBinder<CPayMeth>(this, &GiveRefundForm::GetPaymentMethod, &GiveRefundForm::SetPaymentMethod)},
         {kArea, FieldEntry::SubTabs(&TabProc)}});
    return Current().GetTransaction()->GetRecNum() != 0;
}

GiveRefundSubForm& GiveRefundForm::Current() const {
    return IsRefundViaCreditCard(m_method) ? *m_toCard : *m_byCheck;
}

// A card that was read brings its own.
CPayMeth GiveRefundForm::GetPaymentMethod() const {
    return IsRefundViaCreditCard(m_method) ? m_toCard->GetTransaction()->GetPaymentMethod() : m_method;
}

// A card may be swiped whatever is shown; the refund goes to it then.
bool GiveRefundForm::OnBeforeKey(KeyEvenInfoTag* key, int16_t objId) {
    const CTransaction& refund = *m_toCard->GetTransaction();
    // Kept from before the key, because a swipe is recognised only by the number having changed.
    const Util::TString before = refund.GetCardData()->GetWholeNumber();
    static_cast<ARCreditCardRefundSubForm&>(*m_toCard).GetCardUI().SetFormWin(m_window);
    if (!m_toCard->OnBeforeKey(key, objId)) return false;
    if (refund.GetCardData()->GetWholeNumber() != before)
        SetPaymentMethod(CPayMeth(refund.GetPaymentMethod()));
    return true;
}

// What the processor has paid back is recorded as that, whatever is chosen afterwards. A method that can't be
// had doesn't stay in the field. Both kinds of refund have the same fields, and the keyboard stays in its
// own.
HRESULT GiveRefundForm::SetPaymentMethod(const CPayMeth& method, CBFunctor0) {
    // A refused method leaves m_method as it was. The refresh posted below then puts the old one
    // back into the field, and the result is kOk all the same.
    if (!m_toCard->GetTransaction()->GetCardData()->IsProcessed() && PrepareFor(method)) {
        m_method = method;
        Current().SetPaymentMethod(method);
    }
    const int16_t tab = IsRefundViaCreditCard(m_method) ? kCardTab : kCheckTab;
    // This runs later, when the window may be gone, so it carries the window's handle instead of
    // m_window and gives up if no form belongs to it any more.
    MessageLoop::Post([handle = FormWinGetWindow(m_window), tab] {
        FormWinTag* window = FormWinHandleFromWindow(handle);
        if (!window) return;
        FormWinRefreshObj(window, kMethod);
        // Read before the tab changes, since the change can leave nothing focused; the focus is
        // put back only in that case.
        const int16_t focused = FormWinGetCurObj(window);
        FOSubTabSetActiveTab(FormWinGetObjHandle(window, kArea)->subTabs, tab, 1);
        if (!FormWinGetCurObj(window)) FormWinSelectObj(window, focused, kWithTextSelected);
    });
    return kOk;
}

int64_t GiveRefundForm::TabProc(SubTabTag* tabs, SubTabMsgType message, int16_t tab, int64_t v1, int64_t) {
    auto& form = *static_cast<GiveRefundForm*>(FOSubGetDataHandle(tabs));
    // For the next two messages v1 is an address: where to write the procedure, or the new
    // sub-form itself. Both tabs share one procedure, and the object attached here tells them
    // apart.
    if (message == kSubTabGetFirst) return IsRefundViaCreditCard(form.m_method) ? kCardTab : kCheckTab;
    if (message == kSubTabGetProcedure) *reinterpret_cast<SubFormProc*>(v1) = &GiveRefundSubForm::SubFormProc;
    if (message == kSubTabMake)
        SubFormSetRefCon(reinterpret_cast<SubFormTag*>(v1),
                         (tab == kCardTab ? form.m_toCard : form.m_byCheck).get());
    return 0;
}

// The save is that of the sub-form that is shown.
int64_t GiveRefundForm::FormProc(FormWinTag* window, FormEventType event, FormObjTag*, int16_t objId,
                                 int64_t d1, int64_t d2) {
    auto& form = *static_cast<GiveRefundForm*>(FormWinGetRefCon(window));
    switch (event) {
        case kFormCreate:
            form.m_window = window;
            return 0;
        case kFormIsDirty:
            return 1;
        case kFormQueryClose:
            return form.Current().OnQueryClose(d2 != 0);
        case kFormObjClick:
            // Swallows the OK click when the current sub-form won't have the refund recorded;
            // other buttons take their default course.
            return objId == kObjOk && !form.Current().MayRecord() ? kClickHandled : kClickDefault;
        case kFormKey:
            return form.OnBeforeKey(reinterpret_cast<KeyEvenInfoTag*>(d1), objId);
        default:
            return form.Current().OnSaveEvent(event);
    }
}
