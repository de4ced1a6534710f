/*
 * Lets the user choose an account, tick the checks that wait in it and give the first number, or
 * asks for the number of a single check. The account is locked for printing as soon as it is
 * taken, and its next number is proposed from the stored record. On OK the numbers that the ticked
 * checks would get are compared with those in use, and the ones the user allows a second time are
 * kept for the printing that follows.
 */
#include "src/printing/checkselection.h"

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/checknumbers.h"
#include "host/documents/postingmodel/directdeposit.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/addonfunctions/preferenceswindow.h"
#include "src/framework/module.h"
#include "src/printing/kxprint.h"
#include "src/printing/papertexts.h"

namespace {

constexpr int16_t kLayoutOfChecks = 4500, kLayoutOfOne = 4700, kNumber = 4502;
constexpr int16_t kLayoutOfPaychecks = 4550, kLayoutOfOnePaycheck = 4725, kStubMessage = 4529;

template <bool isWanted>
int64_t FilterDirectDeposits(TxListTag*, TxListProcMsgTag, int64_t, int64_t line) {
    // The list passes the record number of a line as a wide integer. As a template this gives two
    // plain functions, which can serve as the filter callback without carrying any state.
    return TargType(uint32_t(line), kFeatureLookOnly).GetMaster().GetIsDirectDepositPaymentMethod() ==
           isWanted;
}

// Another program may have printed from it a moment ago.
CAccnt AsStored(int32_t account) {
    GetAccntListPtr()->Refresh();
    return CAccnt(account);
}

// The one after that which was printed last, or the next that no check but `printed` was written with by
// hand.
void ProposeNumber(const CAccnt& account, char (&number)[21], uint32_t printed = 0) {
    account.GetLastPrintDoc(number);
    // After the highest number the search starts from "0" again, so 1 is the first candidate, just
    // as CheckNumberAfter wraps.
    if (std::atoll(number) == kHighestCheckNumber) std::strcpy(number, "0");
    GoToNextCheckNumber(account, number, printed);
}

// Of so many checks, from `first`.
std::set<int64_t> FindUsedNumbers(const CAccnt& account, int64_t first, int32_t count, uint32_t except = 0) {
    std::set<int64_t> used;
    // Wraps like the printing itself: from 99,999,999,999 a count of 2 looks at that number and
    // then at 1. A count of 0 gives an empty set.
    for (int64_t number = first; count > 0; --count, number = CheckNumberAfter(number)) {
        if (IsCheckNumberUsed(account, std::to_string(number).c_str(), except)) used.insert(number);
    }
    return used;
}

bool AllowsUsedNumbers(const CAccnt& account, const std::set<int64_t>& used) {
    if (used.empty()) return true;
    std::string numbers;
    for (const int64_t number : used) numbers += (numbers.empty() ? "" : ", ") + std::to_string(number);
    Util::TString question;
    question.FormatParams(TextOf(used.size() == 1 ? kTextNumberUsed : kTextNumbersUsed), account.GetName(),
                          numbers.c_str());
    return KXConfirmMsgO(0, KX_HERE, question, 0, false);
}

struct NumberQuestion : CFormIF {
    NumberQuestion(const CAccnt& bank, uint32_t printed) : account(bank), check(printed) {}
    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override {
        // The field is validated before `number` is read, since the user may still be typing in
        // it. The check's own record is excepted, so keeping the number it already has raises no
        // question. A refusal leaves the window open.
        const bool mayClose =
            id != kObjOk ||
            (FormWinValidateCurObj(m_hFormWin) && IsCheckNumber(number) &&
             AllowsUsedNumbers(account, FindUsedNumbers(account, std::atoll(number), 1, check)));
        return mayClose ? kClickDefault : kClickHandled;
    }
    const CAccnt account;
    const uint32_t check;
    char number[21] = "";
};

}  // namespace

bool IsCheckNumber(const char* text) {
    constexpr int32_t kNoCheckNumber = 1688;
    constexpr size_t kMostDigits = 11;
    // Leading zeros do not count: "0012" is judged as "12", while "000" leaves nothing and is
    // refused. Eleven digits reach just up to kHighestCheckNumber, so a number that passes fits
    // every later conversion.
    const std::string_view digits = text + std::strspn(text, "0");
    if (!digits.empty() && digits.size() <= kMostDigits &&
        digits.find_first_not_of("0123456789") == digits.npos)
        return true;
    KXWarnMsgO3(0, KX_HERE, kNoCheckNumber);
    return false;
}

int64_t AskForCheckNumber(const CAccnt& account, TViewType view, uint32_t check) {
    NumberQuestion question(AsStored(account.GetRecNum()), check);
    ProposeNumber(question.account, question.number, check);
    // Stays at Cancel unless the window sets it. The 0 returned then cannot be mistaken for a
    // number, because IsCheckNumber refuses zero.
    int16_t button = kObjCancel;
    FormWinCreate(GetTabrixInstance(), view == TVIEW_PAYCHECK ? kLayoutOfOnePaycheck : kLayoutOfOne,
                  &CFormIF::Proc, nullptr, nullptr, static_cast<CFormIF*>(&question), 1, &button,
                  {{kNumber, kFieldText, question.number}});
    return button == kObjOk ? std::atoll(question.number) : 0;
}

CheckSelection::CheckSelection(TViewType view, const CAccnt& account)
    : DocumentSelection(view == TVIEW_PAYCHECK ? kLayoutOfPaychecks : kLayoutOfChecks, view, account) {
    TakeAccount(false);
}

// One from which somebody else is printing is given up. At first it was nobody's choice, so nobody is told.
void CheckSelection::TakeAccount(bool tell) {
    // The lock comes before the account is read again, so that the last printed number cannot be
    // moved on by another user in between. The holder's name must be fetched while m_account still
    // names the account, as a refusal sets it to none below.
    m_printing = m_account.IsValid() ? FeatureLockAccountForPrinting(m_account, tell) : CFeatureLock();
    m_holder = m_account.IsValid() && m_printing.IsNotLocked() ? WhoPrintsFrom(m_account) : "";
    m_account = AsStored(m_printing.IsNotLocked() ? 0 : m_account.GetRecNum());
    ProposeNumber(m_account, m_firstNumber);
}

std::vector<FieldEntry> CheckSelection::Fields() {
    constexpr int16_t kBoth = 4510, kPrinted = 4511, kDepositsOfChecks = 4530, kDepositsOfPaychecks = 4512;
    const bool isOfPaychecks = m_view == TVIEW_PAYCHECK;
    // The three radio buttons share one variable. Inside this method kBoth and kPrinted are ids of
    // buttons; the local kBoth hides the member of Shown with that name.
    const FieldEntry shown{kFieldRadio, &m_shown};
    std::vector<FieldEntry> fields{{kAccount, kFieldElement, &m_account, KxEnumerations::kAccntBank + 1},
                                   {kNumber, kFieldText, m_firstNumber},
                                   {kBoth, shown},
                                   {kPrinted, shown},
                                   {isOfPaychecks ? kDepositsOfPaychecks : kDepositsOfChecks, shown}};
    if (isOfPaychecks) fields.push_back({kStubMessage, kFieldText, m_stubMessage});
    return fields;
}

bool CheckSelection::OnCreate(FormWinTag* window) {
    constexpr int16_t kChoiceOfShown[] = {4531, 4510, 4511, 4530};
    for (const int16_t object : kChoiceOfShown)
        FormWinSetObjShown(window, object, m_view == TVIEW_PAYCHECK || IsDD4VActive());
    // The list is created in here, so the column can be titled only afterwards.
    if (!DocumentSelection::OnCreate(window)) return false;
    TitleColumn(kTxlName, m_view == TVIEW_PAYCHECK ? kEmployee : kPayee);
    return true;
}

void CheckSelection::Narrow(TCritType& criteria) {
    if (m_view == TVIEW_CHECK) {
        // Payments of bills, sales tax and payroll liabilities are printed on the same checks, so
        // they wait in the same list.
        for (const TViewType view : {TVIEW_BILLCHECK, TVIEW_SALESTAXPMT, TVIEW_LIABCHECK})
            criteria.views.Add(view);
    }
    criteria.sourceAccount = m_account.GetRecNum();
    criteria.printState = TCritType::kToBePrinted;
    // Without an account the list must stay empty instead of offering the checks of no account in
    // particular.
    if (m_account.IsNotValid()) criteria.flags |= TCritType::kNothing;
    FOTxlSetClientFilterProc(m_list, m_shown == kBoth     ? nullptr
                                     : m_shown == kChecks ? &FilterDirectDeposits<false>
                                                          : &FilterDirectDeposits<true>);
}

void CheckSelection::OnDataChanged(int16_t id) {
    if (id == kAccount) {
        // Changes both the account, which may be given up, and the proposed number, so both fields
        // are drawn anew.
        TakeAccount(true);
        for (const int16_t object : {int16_t(kAccount), kNumber}) FormWinRefreshObj(m_hFormWin, object);
    }
    // A new number or stub message leaves the choice alone; filling again would tick every row
    // that can be had and lose what the user has unticked.
    if (id != kNumber && id != kStubMessage) DocumentSelection::OnDataChanged(id);
}

FormClickReturnType CheckSelection::OnObjClick(int16_t id, int64_t d1, int64_t d2, int16_t* button) {
    constexpr int16_t kOrderChecks = 4527, kPreferences = 4514;
    if (id == kPreferences) EditPreferences("Payroll");
    if (id == kOrderChecks) ExecuteCommand("kxw:WENDAXOrderChecks");
    return DocumentSelection::OnObjClick(id, d1, d2, button);
}

bool CheckSelection::Accept() {
    constexpr int32_t kNotInDollars = 222, kNotInDollarsTitle = 221;
    const bool isUsual = !PrefGetPrefHandle()->GetUseMultiCurrency() ||
                         m_account.GetCurrency().IsUSDCurrency();  // what blank checks are made for
    if (!IsCheckNumber(m_firstNumber)) return false;
    // With 500 as first number and three ticks, 500, 501 and 502 are looked up. The first number
    // has to be valid by now, and the set is built anew at each attempt.
    m_numbersUsedTwice = FindUsedNumbers(m_account, GetFirstNumber(), FOTxlGetSelectedCount(m_list));
    // The questions come first and the write lock last, so a user who says no has not taken it.
    return AllowsUsedNumbers(m_account, m_numbersUsedTwice) &&
           (isUsual || KXConfirmMsgO(0, KX_HERE, kNotInDollars, kNotInDollarsTitle, true)) &&
           WriteLockAccountForPrinting(&m_account, true);
}
