// A check that came back: the wizard that asks what it has cost, and the command of Receive Payments.

#include "host/books/commonkit/locks.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/hostservices/session.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/bouncedcheck.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/multiusermessages.h"
#include "host/screen/screenengine/wizard.h"
#include "src/framework/helplink.h"
#include "src/framework/module.h"
#include "src/framework/resultreporting.h"
#include "src/framework/usageevents.h"
#include "src/receivables/recvpmts.h"

namespace {

constexpr int16_t kWizard = 5756, kFeesPane = 5755, kSummaryPane = 5757, kTexts = 5753;
constexpr int16_t kBankFeeField = 5736, kCustomerFeeField = 5741, kDate = 5748, kClass = 5749,
                  kExpenseAccount = 5751, kUnpaidTitle = 5760, kUnpaid = 5774, kCheck = 5769, kBankFee = 5770,
                  kFeeTitle = 5764, kFeeInvoice = 5771;
// These values go to LoadString as entry numbers of the text list kTexts, so they must match that
// list and cannot be renumbered freely.
enum Text : int16_t {
    kTitle = 1,
    kBankCharges = 2,
    kMemo = 3,
    kBankFeeMemo = 4,
    kFeeAccount = 5,
    kFeeItem = 6,
    kNotRecorded = 7,
    kNoEntry = 9,
    kChanged = 8
};

// Loads one entry and puts the argument into it. The same string is source and target of the
// formatting, and entries that take no argument are called with an empty one.
Util::TString TextOf(Text entry, const char* argument = "") {
    Util::TString text;
    Util::GetResourceManager()->LoadString(GetTabrixInstance(), kTexts, entry, text);
    text.FormatParams(text, argument);
    return text;
}

// One line of the summary: its texts with room between them.
std::string Line(std::initializer_list<Util::TString> texts) {
    std::string line;
    for (const Util::TString& text : texts) {
        // The gap is added only when the line already has content, so three texts get two gaps and
        // an empty first text leaves none at the start.
        if (!line.empty()) line += " &nbsp;&nbsp;&nbsp;&nbsp;&nbsp;&nbsp;&nbsp;&nbsp; ";
        // The line is shown as HTML, so a customer called "A & B" must be encoded or its ampersand
        // would be read as markup. The gap is markup itself and is therefore added unencoded.
        line += Util::XMLEncode(text).c_str();
    }
    return line;
}

// It writes nothing but the account of the bank's charges.
class BounceCheckWizard : public CWizardIF {
  public:
    // Fills in the defaults that the first pane shows. The payment is kept by reference, so it
    // must outlive the wizard.
    explicit BounceCheckWizard(const CReceivedPayment& payment) : m_payment(payment) {
        constexpr int32_t kFirstExpenseNumber = 60'600;
        m_bounce.bank = BankAccountOf(payment);
        m_bounce.date = GetSystemDate();
        // The account is found or made already here, before the user has answered anything.
        m_bounce.expenseAccount =
            FindOrMakeAccount(TextOf(kBankCharges), KxEnumerations::kAccntExpense, kFirstExpenseNumber);
        m_bounce.memo = TextOf(kMemo, payment.GetDocNum());
        m_bounce.bankFeeMemo = TextOf(kBankFeeMemo, payment.GetDocNum());
        m_bounce.feeItem = TextOf(kFeeItem);
        m_bounce.feeAccount = TextOf(kFeeAccount);
    }

    // The fee fields are bound straight to m_bounce, so the entries land there without copying.
    // The summary fields are bound to no value; FillSummaryPane writes their text. True means that
    // the wizard was finished and GetBounce can be used.
    bool RunWizard() {
        const FieldEntry html = FieldEntry::Html(nullptr);
        return Wizard(GetTabrixInstance(), kWizard, nullptr, this,
                      {{{kBankFeeField, kFieldAmount, &m_bounce.bankFee},
                        {kDate, kFieldDate, &m_bounce.date},
                        {kExpenseAccount, kFieldElementAdd, &m_bounce.expenseAccount},
                        {kClass, kFieldElementAdd, &m_bounce.bounceClass},
                        {kCustomerFeeField, kFieldAmount, &m_bounce.customerFee}},
                       {{kUnpaid, html}, {kCheck, html}, {kBankFee, html}, {kFeeInvoice, html}}}) != 0;
    }
    const BouncedCheck& GetBounce() const { return m_bounce; }

  private:
    void OnInitPane(FormMgrTag* manager, int16_t pane) override {
        SetTitle(pane == kFeesPane ? "Manage Bounced Check" : "Bounced Check Summary");
        if (pane == kSummaryPane) {
            FillSummaryPane();
        } else {
            // Without the preference for classes the field is hidden, and OnNext does not ask for
            // a class either.
            FormWinSetObjShown(GetWindow(), kClass, PrefGetPrefHandle()->GetUseClasses());
            // The view number is the account type plus one, so that the list opens on expense
            // accounts.
            FOEditSetDefaultView(FormWinGetObjHandle(GetWindow(), kExpenseAccount),
                                 KxEnumerations::kAccntExpense + 1);
        }
        FormMgrCloseUp(manager);
    }

    // Checks and tidies the entries when the fees pane is left; false keeps the user there. The
    // summary pane has nothing to check. The order matters: the date must be filled in before it
    // is tested against the closed period.
    bool OnNext(int16_t pane, int16_t*) override {
        constexpr int32_t kNoExpenseAccount = 2865, kStay = 1;
        if (pane != kFeesPane) return true;
        // A fee typed as -12.00 becomes 12.00. The summary shows a fee only when it is above zero,
        // so a negative one would otherwise vanish from it.
        m_bounce.bankFee = BalAbs(m_bounce.bankFee);
        m_bounce.customerFee = BalAbs(m_bounce.customerFee);
        if (m_bounce.date.IsZero()) m_bounce.date = GetSystemDate();
        const CAccnt& expenses = m_bounce.expenseAccount;
        // The account is required even when the bank's fee is zero, and a non-posting account is
        // refused like a missing one.
        if (expenses.IsNotValid() || expenses.GetType() == KxEnumerations::kAccntNonPosting) {
            FormWinWarnMsg(GetKXWinInstance(), GetWindow(), kExpenseAccount, kTextsWarnings,
                           kNoExpenseAccount);
            return false;
        }
        // The closing date password is settled here, while the user can still change the date;
        // OnBounceCheck later saves with password questions switched off.
        if (FAILED(PasswordDateTransAvailable(0, m_bounce.date, m_bounce.date))) return false;
        const PrefsTag& prefs = *PrefGetPrefHandle();
        // A missing class matters only when classes are in use and their prompt is on. It is a
        // question and not a refusal: any answer but kStay goes on.
        if (!prefs.GetUseClasses() || !prefs.GetPromptClasses() || m_bounce.bounceClass.IsValid())
            return true;
        return MessageContextContainer(__FILE__, __LINE__, __func__)
                   .KXMSG_MessageO(GetKXWinInstance(), nullptr, kIconQuestion, kButtonsGiven, kTextsWarnings,
                                   "Class not assigned",
                                   "Class is not selected for the transaction being marked, this will make "
                                   "the amount unclassified.",
                                   {"&Continue Anyway", "Cancel"}) != kStay;
    }

    // The bank takes its fee in the account's currency, and the customer is charged in his.
    CCurrency CurrencyOf(int16_t field) const {
        return field == kBankFeeField ? m_bounce.bank.GetCurrency()
                                      : m_payment.GetCurrencyHelper()->GetCurrency();
    }
    // Puts the currency code before the two fee amounts. The form first asks whether and where
    // there is such a text, then asks for the text itself, which goes into the string that d2
    // points to. Zero leaves an event to the default handling.
    int64_t UserSubFormProc(FormMgrTag*, FormEventType event, FormObjTag*, int16_t objId, int64_t d1,
                            int64_t d2) override {
        // Help links come before the test for fee fields, since they are answered for whatever
        // object sends them.
        if (event == kFormLinkTexts) return LinkToHelp(d1, "HAP_CHECK_BOUNCED");
        const bool isFee = objId == kBankFeeField || objId == kCustomerFeeField;
        if (!isFee || !PrefGetPrefHandle()->GetUseMultiCurrency()) return 0;
        if (event == kFormHasStaticText) return kBeforeAmount;
        if (event != kFormStaticText) return 0;
        *reinterpret_cast<Util::TString*>(d2) = CurrencyOf(objId).GetCode();
        return 1;
    }
    // The field only selects the currency here, it need not be the one shown. With several
    // currencies 12.00 becomes something like "EUR 12.00", otherwise it stays "12.00".
    Util::TString Money(const BalType& amount, int16_t field) const {
        const bool hasSeveral = PrefGetPrefHandle()->GetUseMultiCurrency();
        return (hasSeveral ? Util::TString(CurrencyOf(field).GetCode()) + " " : "") + Money2Str(amount);
    }

    bool GetHasCustomFinishBtnTitle(int16_t, char* title, int16_t& width) const override {
        Util::CopyText(title, kButtonTitleSize, "Record Bounced Check");
        width = 180;
        return true;
    }

    std::vector<std::string> UnpaidLines() const {
        constexpr size_t kMostLines = 10;
        std::vector<std::string> lines;
        for (const auto& row : m_payment.GetInvoiceList()->Rows()) {
            // A row counts when it is applied or carries a discount, since a discount alone also
            // has settled part of the invoice. After ten lines further rows are passed over
            // without a notice, so twelve paid invoices show as ten.
            if ((!row->applied && IsZero(row->discount)) || lines.size() == kMostLines) continue;
            const Util::TString kind = row->IsOrder() ? "Sales Order " : "Invoice ";
            // Payment and discount are added, as both become open again: 95.00 paid with a
            // discount of 5.00 is listed as 100.00 unpaid.
            lines.push_back(Line({kind + row->docNum, m_payment.GetName().GetName(), "Unpaid",
                                  Money(row->payment + row->discount, kCustomerFeeField)}));
        }
        return lines;
    }
    // The rest of the summary stands right below them.
    void ShowUnpaid() const {
        constexpr int32_t kLineHeight = 18;
        std::string text;
        const std::vector<std::string> lines = UnpaidLines();
        for (const std::string& line : lines) text += line + "<br>";
        FormObjTag* object = FormWinGetObjHandle(GetWindow(), kUnpaid);
        RECT place = object->rect;
        // The object's height follows the number of lines: three lines make 54, and none makes it
        // 0. This holds only while each entry fits on one line.
        place.bottom = place.top + kLineHeight * int32_t(lines.size());
        FormObjPosition(object, place);
        FormWinSetObjTitle(GetWindow(), kUnpaid, text.c_str());
    }

    void FillSummaryPane() const {
        // Sets the text even when the object is hidden, so no earlier amount can be left in it.
        const auto show = [this](int16_t object, bool isShown, const std::string& line) {
            FormWinSetObjTitle(GetWindow(), object, line.c_str());
            FormWinSetObjShown(GetWindow(), object, isShown);
        };
        // Only a payment without invoices gets a new heading here; otherwise the layout's own
        // heading stays. A locked prepayment has been used on an invoice, hence the other wording.
        if (m_payment.GetIsNonInvPayment()) {
            show(kUnpaidTitle, true,
                 m_payment.IsPrepaymentLocked()
                     ? "1. Invoice is marked unpaid and prepayment is removed."
                     : "1. Prepayment on the following Sales Order will be removed :");
        }
        const Util::TString bank = m_bounce.bank.GetName();
        ShowUnpaid();
        // The check itself is listed in every case. kCustomerFeeField is passed for its currency,
        // as the payment is in the customer's currency and not in the bank account's.
        show(kCheck, true,
             Line({bank, Util::TString("Check ") + m_payment.GetDocNum(),
                   Money(m_payment.GetAmount(), kCustomerFeeField)}));
        show(kBankFee, IsGTZero(m_bounce.bankFee),
             Line({bank, "Service Fee", Money(m_bounce.bankFee, kBankFeeField)}));
        show(
            kFeeInvoice, IsGTZero(m_bounce.customerFee),
            Line({"Invoice", m_payment.GetName().GetName(), Money(m_bounce.customerFee, kCustomerFeeField)}));
        // The heading follows the same condition as the fee invoice line, so neither appears
        // without the other.
        FormWinSetObjShown(GetWindow(), kFeeTitle, IsGTZero(m_bounce.customerFee));
    }

    const CReceivedPayment& m_payment;
    BouncedCheck m_bounce;
};

// A refusal is told.
bool MayBounce(const CReceivedPayment& payment) {
    constexpr int32_t kBouncing = 84, kNotInTheBank = 2845;
    if (ASingleUserOnlyFeature alone; !alone.AcquireLock(kBouncing)) return false;
    if (!FeaturePermissionAvailable(kReceivedPayments, kActionChange, true)) return false;
    // A payment still in undeposited funds has not reached a bank account, so no bank can have
    // returned it.
    const bool isInBank = !BankAccountOf(payment).IsSpecial(KxEnumerations::kSpecialUndepositedFunds);
    // Unsaved changes are refused because OnBounceCheck later reverts the payment and loads it
    // again, which would lose them.
    if (isInBank && !payment.HasChanged()) return true;
    // When both reasons apply, the one about the bank is told, as it is tested first in the choice
    // of text.
    MessageContextContainer(__FILE__, __LINE__, __func__)
        .KXMSG_MessageO(GetKXWinInstance(), nullptr, kIconWarning, kButtonsGiven, kTextsWarnings,
                        TextOf(kTitle), isInBank ? TextOf(kChanged) : HostText(kTextsWarnings, kNotInTheBank),
                        {"OK"});
    return false;
}

}  // namespace

// Its own day stays as it was, so it may lie in a closed year. Journal entries that have used a prepayment
// go.
bool CReceivePaymentsForm::IsEditableForBounce() {
    // A payment without invoices goes through the ordinary check, password included.
    if (Payment().GetIsNonInvPayment()) return OnIsEditable();
    // Password questions are off only during this one check. The result is kept in a variable so
    // that they are on again before the method returns.
    PasswordDisable();
    const bool isEditable = OnIsEditable();
    PasswordEnable();
    return isEditable;
}

// Runs the whole command: checks, wizard, saving, and showing the stored payment again. The wizard
// only gathers answers; SaveBounceCheck does the posting.
FormClickReturnType CReceivePaymentsForm::OnBounceCheck() {
    constexpr int32_t kUsageOfBounces = 59;
    CReceivedPayment& payment = Payment();
    const ClosedPeriodVisit visit;
    // The tests run from left to right and stop at the first refusal, so CanBounce comes before
    // the ones that may show a message.
    if (!CanBounce() || !MayBounce(payment) || !IsEditableForBounce()) return kClickDefault;
    // Taken before Revert, because showStored needs the number to load the payment again.
    const uint32_t recNum = payment.GetRecNum();
    // Drops what is in memory, reads the payment from the books and restarts the form on it. It
    // runs after a cancel, a success and a failure alike, so the form shows what is really stored.
    const auto showStored = [&] {
        payment.Revert();
        payment.Load(recNum);
        FormWinSetRecNoAndTxnView(GetHFormWin(), recNum, TVIEW_APPPAY);
        FormMgrRestart(GetFormMgr(), kButtonKeepSaved);
    };
    BounceCheckWizard wizard(payment);
    if (!wizard.RunWizard()) return showStored(), kClickDefault;
    // Counted once the wizard is finished and before saving, so a bounce that then fails is
    // counted too.
    TrackUsage([] {
        if (UsageTracker* tracker = UsageEventsGetTracker()) tracker->RecordText(kUsageOfBounces, "1", 0);
    });
    PasswordDisable();  // both dates are agreed to, and nothing may be asked while the books are being
                        // written
    bool isEntryAtFault = false;
    const HRESULT result = SaveBounceCheck(payment, wizard.GetBounce(), isEntryAtFault);
    // Must run whatever the result, so the failure is looked at only afterwards. A return placed
    // between the two calls would leave the password check off.
    PasswordEnable();
    showStored();
    if (FAILED(result)) {
        // Starts as an empty string, so the message can still be built if no error text is
        // written.
        char why[CTransaction::kErrorTextSize] = "";
        payment.GetErrorText(result, why);
        Util::TString fault;
        // When the fault lies with the entry, this is said first and the general message with the
        // reason follows after a blank line.
        if (isEntryAtFault) fault = TextOf(kNoEntry) + "\n\n";
        KXWarnMsgO(0, KX_HERE, fault + TextOf(kNotRecorded, why));
    }
    return kClickDefault;
}
