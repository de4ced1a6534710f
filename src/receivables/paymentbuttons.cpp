/*
 * Runs the row of payment buttons: it lights the one that fits the transaction's method, and turns
 * a press into a method and then, where needed, into a payment. OnObjClick settles the method
 * through MethodOf or ChooseMethod, stores it with SetMethod, relights the row and hands over to
 * ProcessPaymentRequest, which sends online or opens the card window. The transaction holds the
 * method; the row remembers only the last card and the last custom one. m_paymentInProgress tells
 * the owner's checks and saves that a send is under way.
 */
#include "src/receivables/paymentbuttons.h"

#include <algorithm>

#include "host/books/hostservices/permissions.h"
#include "host/books/hostservices/session.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/inifiles.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/carddesk/onlinepayment.h"
#include "src/framework/transactionform.h"
#include "src/framework/usageevents.h"
#include "src/sales/paymentpopups.h"

using namespace KxEnumerations;

namespace {

struct StandardButton {
    PayMethTypeType type;
    const char *method, *toolTip;
};
// Indexed by Button, so the order must stay that of kCash, kCheck, kCard and kECheck. kMore and
// kArrow have no entry here.
constexpr StandardButton kStandard[] = {{kPayCash, "Cash", "CASH"},
                                        {kPayCheck, "Check", "CHECK"},
                                        {kPayVisa, "Visa", "CREDIT \\ DEBIT"},
                                        {kPayECheck, "E-Check", "e-CHECK"}};

bool IsStandard(const CPayMeth& method, PaymentButtons::Button button) {
    return method.GetType() == kStandard[button].type &&
           Util::CompareStrings(method.GetName(), kStandard[button].method) == Util::kEqual;
}

// Name and type must both fit: a method of cash type that is called "Petty Cash" lands on More,
// and so does a card whose name isn't a standard one.
PaymentButtons::Button ButtonFor(const CPayMeth& method) {
    if (method.IsNotValid()) return PaymentButtons::kNone;
    if (IsCardMethod(method) && IsStandardPaymentMethod(method.GetName())) return PaymentButtons::kCard;
    for (auto button : {PaymentButtons::kCash, PaymentButtons::kCheck, PaymentButtons::kECheck}) {
        if (IsStandard(method, button)) return button;
    }
    return PaymentButtons::kMore;
}

// Seven letters fit on a button.
Util::TString Shortened(std::string_view name) {
    constexpr int32_t kLetters = 7;
    std::string label;
    int32_t letters = 0;
    for (char c : name) {
        // In UTF-8 the bytes after the first of a letter begin with the bits 10, so only first
        // bytes are counted and no letter is cut in two. "Gift Card" becomes "Gift Ca...", while a
        // name of exactly seven letters stays whole.
        const bool beginsLetter = (c & 0xC0) != 0x80;
        if (beginsLetter && ++letters > kLetters) return (label + "...").c_str();
        // Doubled because in a Windows caption a single & marks the next letter as a shortcut
        // instead of being shown.
        label.append(c == '&' ? 2 : 1, c);
    }
    return label.c_str();
}

// Up for as long as it lives, on every way out.
class Overlaid {
  public:
    Overlaid(COverlayWnd& overlay, int objId, const CTransactionForm& form, int wide) : m_overlay(overlay) {
        overlay.CreateOverlayEffect(objId, form.GetWindow(), form.GetHFormWin(), wide);
    }
    ~Overlaid() { m_overlay.ClearOverlayEffect(); }
    POINT Place() const { return m_overlay.GetPopupPlace(); }

  private:
    COverlayWnd& m_overlay;
};

}  // namespace

CTransaction& PaymentButtons::Transaction() const {
    return *m_form.GetTransaction();
}

// --- Which one is lit ---

void PaymentButtons::EnableDefaultPaymentButton() {
    RefreshPaymentButtons(ButtonFor(Transaction().GetPaymentMethod()));
}

// The card and More buttons keep the name of the last method that they stood for.
void PaymentButtons::RefreshPaymentButtons(Button lit) {
    FormWinTag* window = m_form.GetHFormWin();
    const CPayMeth& method = Transaction().GetPaymentMethod();
    // A name is taken over only if the method really belongs to the lit button, as the caller may
    // light a button that doesn't fit the method.
    if (lit == kCard && ButtonFor(method) == kCard) Label(kCard, m_card = method);
    if (lit == kMore && ButtonFor(method) == kMore) Label(kMore, m_custom = method);
    // Asked before the loop, which may hide the very button that has the focus; the focus then
    // moves to the visible twin.
    const int16_t focused = FormWinGetCurObj(window);
    m_highlightedPaymentButton = lit;
    for (int16_t n = 0; n < kCount; ++n) {
        // With Check lit in a payment, 14356 is shown and 14350 hidden; for Cash it is the other
        // way round, 14349 shown and 14355 hidden. So one twin of each pair is visible.
        const bool isLit = Shown(Button(n)) == Lit(Button(n));
        FormWinSetObjShown(window, Lit(Button(n)), isLit);
        FormWinSetObjShown(window, Plain(Button(n)), !isLit);
    }
    if (IsPaymentButton(focused)) FormWinSelectObj(window, Shown(ButtonOf(focused)), 2);
}

void PaymentButtons::ForgetCustomMethod() {
    m_custom = CPayMeth();
    for (int16_t objId : {Plain(kMore), Lit(kMore)}) FormWinSetObjTitle(m_form.GetHFormWin(), objId, "MORE");
}

int16_t PaymentButtons::Shown(Button button) const {
    // The arrow has no lit state of its own: it is lit together with More.
    return (button == kArrow ? kMore : button) == m_highlightedPaymentButton ? Lit(button) : Plain(button);
}

void PaymentButtons::Label(Button button, const CPayMeth& method) {
    for (int16_t objId : {Plain(button), Lit(button)})
        FormWinSetObjTitle(m_form.GetHFormWin(), objId, Shortened(method.GetName()).c_str());
}

bool PaymentButtons::GetToolTip(int16_t objId, Util::TString& text) const {
    if (!IsPaymentButton(objId) || ButtonOf(objId) == kArrow) return false;
    const Button button = ButtonOf(objId);
    // More has to be caught here, since kStandard ends with the e-check.
    text = button == kMore ? "More" : kStandard[button].toolTip;
    if (button == kCard && m_card.IsValid()) text = m_card.GetName();
    if (button == kMore && m_custom.IsValid()) text = m_custom.GetName();
    return true;
}

// --- A press ---

bool PaymentButtons::OnObjClick(int16_t objId) {
    if (!IsPaymentButton(objId)) return false;
    const Button button = ButtonOf(objId);
    const bool isNoCard = button == kCash || button == kCheck || button == kECheck;
    // A refused press still counts as handled. More and the arrow can't be judged yet, as their
    // method may be unknown; SetMethod checks it later.
    if ((isNoCard && RefusesAllButCards()) || !CanProcessPaymentRequest()) return true;
    // The arrow opens the chooser each time, More only until it stands for a method.
    const bool asks = button == kArrow || (button == kMore && m_custom.IsNotValid());
    const bool isSet = asks ? ChooseMethod() : SetMethod(MethodOf(button));
    // Done even if no method was set, so that the row shows what the transaction really has.
    EnableDefaultPaymentButton();
    // What is typed next isn't meant for the field or button on which somebody was before he clicked.
    FormWinTag* window = m_form.GetHFormWin();
    FormWinSelectObj(window, Shown(button), 2);
    if (isSet) ProcessPaymentRequest(button);
    // Read again after the processing, because the card window may have led to another method.
    const CPayMeth& method = Transaction().GetPaymentMethod();
    if (method.IsValid() && method.GetType() == kPayCheck) FormWinSelectObj(window, m_number, 2);
    return true;
}

bool PaymentButtons::RefusesAllButCards() {
    if (m_owner.GetCardUI().GetProcessPaymentDisplayType() != kDisplayAuthorization) return false;
    KXWarnMsgO(0, KX_HERE, "An authorization must have a credit card payment method.");
    return true;
}

// What has gone through the processor keeps its method.
bool PaymentButtons::CanProcessPaymentRequest() {
    return !CCheckParentFormUI::IsProcessedCheck(&Transaction()) && !m_owner.GetCardUI().IsWithProcessor();
}

CPayMeth PaymentButtons::MethodOf(Button button) const {
    if (button == kMore) return m_custom;
    if (button == kCard && m_card.IsValid()) return m_card;
    // For cash, check and e-check only the standard method will do; without one the result isn't
    // valid and SetMethod turns it down. The card button goes on: the transaction's present card,
    // then the first method of the Visa type, then any card.
    const CPayMeth standard =
        FindPaymentMethod([button](const CPayMeth& method) { return IsStandard(method, button); });
    if (standard.IsValid() || button != kCard) return standard;
    const CPayMeth& present = Transaction().GetPaymentMethod();
    if (IsCardMethod(present)) return present;
    const CPayMeth renamed = CreditCardPayment::GetFirstPaymentMethodOfType(kStandard[kCard].type);
    return renamed.IsValid() ? renamed : FindPaymentMethod(&IsCardMethod);
}

bool PaymentButtons::SetMethod(const CPayMeth& method) {
    // Each way out with false leaves the transaction's method alone, and the owner is told only of
    // a method that was accepted.
    if (method.IsNotValid() || (!IsCardMethod(method) && RefusesAllButCards())) return false;
    if (!FormWinIsEditable(m_form.GetHFormWin())) return false;
    if (FAILED(Transaction().SetPaymentMethod(method))) return false;
    m_owner.OnPaymentMethodChosen();
    return true;
}

bool PaymentButtons::ChooseMethod() {
    {
        // The inner block ends the overlay before SetMethod runs, so a warning from there doesn't
        // appear with the arrow still up.
        const Overlaid overlay(m_overlay, Lit(kArrow), m_form, 0);
        PaymentPopupState state;
        state.amount = Transaction().GetAmount();
        SetPaymentPopupCustomTypeMode(1);
        ShowPaymentMethodChooser(&state, overlay.Place().x, overlay.Place().y);
    }
    // A negative index is raised to 0 before a method is made of it; SetMethod then refuses the
    // method if it isn't valid.
    return SetMethod(CPayMeth(std::max(GetChosenPaymentMethodIndex(), 0)));
}

void PaymentButtons::ProcessPaymentRequest(Button button) {
    const CPayMeth& method = Transaction().GetPaymentMethod();
    // Sending comes first and isn't limited to cards. Without it a card is only noted in its
    // window, and any other method needs nothing more.
    if (m_owner.GetCardUI().SendRequired()) return ProcessOnline(button);
    if (!IsCardMethod(method)) return;
    ShowNativeCreditcardSaveWindow(button);
    TrackMode("OfflinePayment", button);
}

void PaymentButtons::ShowNativeCreditcardSaveWindow(Button button) {
    const Overlaid overlay(m_overlay, Shown(button), m_form, 0);
    PaymentPopupState state;
    state.amount = Transaction().GetAmount();
    state.cardForm = &m_owner.GetCardUI();
    SetPaymentPopupCustomTypeMode(button != kCard);
    if (m_first == kFirstOfSale) {
        state.cashSale = &Transaction();
        ShowCardSavePopupForCashSale(&state, overlay.Place().x, overlay.Place().y);
    } else {
        state.receivedPayment = &Transaction();
        ShowCardSavePopupForReceivedPayment(&state, overlay.Place().x, overlay.Place().y);
    }
    // The window works on the transaction itself, so the owner and the row are brought up to date
    // afterwards.
    m_owner.OnPaymentMethodChosen();
    EnableDefaultPaymentButton();
}

// --- Sending ---

void PaymentButtons::ProcessOnline(Button button) {
    // Set before the owner validates, so that IsSending already holds during the checks. It is
    // cleared at the end whether the payment was sent, refused or not permitted.
    m_paymentInProgress = true;
    if (FeaturePermissionAvailable(kCardCharging, kActionUse, true) &&
        m_owner.ValidateProcessPaymentRequest()) {
        const HRESULT result = Send();
        TrackMode("OnlinePayment", button);
        m_paymentInProgress = true;  // the owner's checks may have used it up
        // True for More and also for the arrow, which follows it in the enum.
        if (SUCCEEDED(result)) m_owner.OnPaymentSent(button >= kMore);
    }
    m_paymentInProgress = false;
}

// There is one overlay for all windows: a send that begins during another goes without.
HRESULT PaymentButtons::Send() {
    // kNone is -1, cash 0 and check 1, so with one of these lit there is nothing to send. Card,
    // e-check and More go on.
    if (m_highlightedPaymentButton < kCard) return kErrFailure;
    // The outer send still owns the shared place and id, so they are neither overwritten nor
    // cleared here.
    if (gOverlayControlId) return m_owner.GetCardUI().Send(m_form.GetWindow());
    const int16_t objId = Shown(m_highlightedPaymentButton);
    const Overlaid overlay(m_overlay, objId, m_form, 1);
    gOverlayXCoOrdinates = uint32_t(overlay.Place().x);
    gOverlayYCoOrdinates = uint32_t(overlay.Place().y);
    gOverlayControlId = objId;
    const HRESULT result = m_owner.GetCardUI().Send(m_form.GetWindow());
    // Cleared once the send is over; an id left behind would make later sends go without an
    // overlay.
    gOverlayXCoOrdinates = gOverlayYCoOrdinates = 0;
    gOverlayControlId = 0;
    return result;
}

bool PaymentButtons::IsSentBySave() {
    return m_owner.GetCardUI().GetProcessPaymentDisplayType() == kDisplayProcessOnSave ||
           EnablePaymentProcessingOnFormSave();
}

bool PaymentButtons::IsReadyToBeSaved() {
    // Nothing stands in the way if no sending is needed, or if the save will do it. Otherwise the
    // user is warned and the save should wait.
    if (!m_owner.GetCardUI().SendRequired() || IsSentBySave()) return true;
    KXWarnMsgO(
        0, KX_HERE,
        "To process this payment, select a payment method and fill in the required information.If you don't "
        "want to process the payment at this time, select the payment method and be sure to uncheck the "
        "Process Payment box.");
    return false;
}

bool PaymentButtons::EnablePaymentProcessingOnFormSave() {
    return _UtilGetPrivateProfileInt("PAYMENTS", "ENABLEPAYMENTFLOWONSAVE", 0, GetKXDataIniFileName()) != 0;
}

void PaymentButtons::TrackMode(const char* mode, Button button) const {
    constexpr int32_t kUsageOfPayments = 241;
    Util::TString text;
    // The plain id is reported whether or not the button is lit: card in a received payment is
    // 14349 + 2 = 14351 both times.
    text.Format("Feature=PaymentsTracking, Mode=%s, PaymentsEnabled=%s, ButtonId=%d", mode,
                CreditCardPayment::UserHasMAS() ? "TRUE" : "FALSE", Plain(button));
    TrackUsage([&] {
        if (UsageTracker* tracker = UsageEventsGetTracker())
            tracker->RecordText(kUsageOfPayments, text.c_str(), 0);
    });
}

// --- Keys: the row is one stop of the Tab key, and the arrows move inside it ---

namespace {

bool TakesFocus(const FormObjTag& object) {
    // Fields that merely show an amount or text are passed over, and so are labels and sub-forms.
    const bool isInput = object.IsField()
                             ? object.kind != kFieldAmountShown && object.kind != kFieldTextShown
                             : !(object.flags & kObjIsLabel) && object.type != ObjectType::kSubForm;
    return isInput && object.IsShown() && object.IsEnabled();
}

}  // namespace

// The nearest object before or after the row; -1 none.
int16_t PaymentButtons::GetControlIDToFocus(bool backwards) const {
    int16_t before = -1;
    bool isPassed = false;
    // Relies on the order of the form's objects. With A, B, the row and then C, backwards gives B
    // and forwards C; if nothing usable follows the row, backwards still gives B and forwards -1.
    for (const auto& object : m_form.GetFormMgr()->objects) {
        isPassed |= IsPaymentButton(object->id);
        if (IsPaymentButton(object->id) || !TakesFocus(*object)) continue;
        if (isPassed) return backwards ? before : object->id;
        before = object->id;
    }
    return backwards ? before : -1;
}

// Who comes from behind, or goes back inside the row, lands on the lit button.
int16_t PaymentButtons::WhereKeyLeads(int16_t key, int16_t focused) const {
    const int16_t lit = Shown(m_highlightedPaymentButton == kNone ? kCash : m_highlightedPaymentButton);
    const bool backwards = key == kKeyUp || key == kKeyLeft;
    if (!IsPaymentButton(focused)) {
        // From outside only a step back from the object right behind the row is taken up. Left is
        // an exception while the user is typing, where it has to move the cursor in the text.
        const bool goesBack = key == kKeyBackTab || backwards;
        if (!goesBack || focused != GetControlIDToFocus(false)) return -1;
        return key == kKeyLeft && m_form.GetFormObjHandle(focused)->isTyping ? -1 : lit;
    }
    if (key == kKeyTab) return focused == Plain(kArrow) ? -1 : GetControlIDToFocus(false);
    // From the lit button or from cash it leaves the row; from any other it goes to the lit button
    // first.
    if (key == kKeyBackTab)
        return focused == lit || ButtonOf(focused) == kCash ? GetControlIDToFocus(true) : lit;
    if (key < kKeyUp || key > kKeyDown) return -1;
    // Right from check, 1, leads to card, 2. Left from cash gives -1 and right from the arrow
    // gives 6, and both leave the row.
    const int place = ButtonOf(focused) + (backwards ? -1 : 1);
    return place >= 0 && place < kCount ? Shown(Button(place)) : GetControlIDToFocus(backwards);
}

bool PaymentButtons::HandleKeyEventsOnPaymentButtons(KeyEvenInfoTag* key) {
    if (!m_form.GetFormObjHandle(Shown(kCash))->IsShown()) return false;  // the template leaves the row out
    // With -1 nothing is selected and the answer is false, which leaves the key to the form.
    const int16_t next = WhereKeyLeads(*key->key, FormMgrGetCurObj(m_form.GetFormMgr()));
    if (next > 0) FormMgrSelectObj(m_form.GetFormMgr(), next, 1, 2);
    return next > 0;
}
