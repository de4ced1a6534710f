/*
 * Settles what is left on a credit memo. The command checks that the credit may still be used,
 * asks in a small window whether to retain it, refund it or apply it to an invoice, and hands the
 * answer to the memo's own window to be carried out. The window starts from the last choice, kept
 * in the preferences, but a refund is preselected only when IsRefundDue allows it. The choice is
 * written back only on OK.
 */
#include "src/sales/availablecredit.h"

#include <cstring>

#include "host/books/postingkernel/namestory.h"
#include "host/books/settingsstore/dynamicprefs.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formif.h"
#include "src/framework/approvals.h"
#include "src/framework/formcommands.h"
#include "src/framework/module.h"
#include "src/receivables/giverefund.h"
#include "src/sales/credmemo.h"

namespace {

constexpr int16_t kLayout = 1000, kRetain = 1010, kApply = 1011, kRefund = 1012, kHasBalance = 1013,
                  kJustSaved = 1014, kNotAgain = 1015;
constexpr int32_t kAfterEachSave = 2244;

class CrMemoAvailCreditForm : public CFormIF {
  public:
    CrMemoAvailCreditForm(bool isAfterSave, bool isRefundDue)
        : m_isAfterSave(isAfterSave), m_choice(isRefundDue ? LastChoice() : OtherThanRefund()) {}

    bool Ask() {
        // Starts as Cancel, so unless the window reports OK nothing is remembered and Ask returns
        // false.
        int16_t button = kObjCancel;
        // One entry serves all three radio buttons, so they write to the same m_choice.
        const FieldEntry choice{kFieldRadio, &m_choice};
        FormWinCreate(GetTabrixInstance(), kLayout, &Proc, nullptr, nullptr, static_cast<CFormIF*>(this), 1,
                      &button,
                      {{kRetain, choice},
                       {kRefund, choice},
                       {kApply, choice},
                       {kNotAgain, kFieldCheck, &m_isLastTime}});
        // This counts whichever button closed the window: a user who ticks the box and cancels is
        // not asked again after a save.
        if (m_isLastTime) SetOneTimeMessageAsked(kAfterEachSave);
        if (button == kObjOk) GetPDynPrefs()->SetRefundActionFromCredit(m_choice);
        return button == kObjOk;
    }
    AvailableCreditAction GetChoice() const { return AvailableCreditAction(m_choice); }

  private:
    static int32_t LastChoice() { return GetPDynPrefs()->GetRefundActionFromCredit(); }
    // A remembered refund (1) becomes retain (0), while a remembered apply (2) stays 2.
    static int32_t OtherThanRefund() { return LastChoice() == kGiveRefund ? kRetainCredit : LastChoice(); }

    bool OnCreate(FormWinTag* window) override {
        constexpr auto kApplying = ApproveUITransChangedFields(4);
        FormWinSetObjShown(window, kHasBalance, !m_isAfterSave);
        for (int16_t object : {kJustSaved, kNotAgain}) FormWinSetObjShown(window, object, m_isAfterSave);
        if (ApproveUITransChanged(kApplying).ApproveAll().Succeeded()) return true;
        // The choice must leave kApply along with the button, or a remembered 2 could still be
        // confirmed with OK.
        m_choice = kRetainCredit;
        FormWinDisableObj(window, kApply);
        return true;
    }

    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override {
        // OK is tested as well as the radio button, because a preselected refund can be confirmed
        // without a click on kRefund.
        const bool wantsRefund = id == kRefund || (id == kObjOk && m_choice == kGiveRefund);
        if (!wantsRefund || IsRefundAccountAvailable()) return kClickDefault;
        m_choice = OtherThanRefund();
        // m_choice was changed behind the radio buttons, so they have to be drawn again.
        for (int16_t radio : {kRetain, kRefund, kApply}) FormWinRefreshObj(m_hFormWin, radio);
        return kClickHandled;
    }

    const bool m_isAfterSave;
    int32_t m_choice;
    uint8_t m_isLastTime = 0;
};

// Who owes as much himself, or has his money back already, gets it only when somebody chooses that.
bool IsRefundDue(CCreditMemo& memo) {
    const BalType owed = ReadNameBalance(memo.GetName().GetParentRoot()).open;
    // An open balance of -50 passes the first test; 0 or 20 does not.
    return owed.IsNegative() && !GiveRefundForm::IsRefundOut(&memo);
}

}  // namespace

int32_t AvailableCreditCommand::Execute(const char* arguments, const KXCommandMap*,
                                        FormWinTag* window) const {
    auto* pCreditMemoUI = dynamic_cast<CCreditMemoUI*>(FormOfWindow(window));
    if (!KX_VERIFY(pCreditMemoUI != NULL) || !FormWinValidateCurObj(window)) return kOk;
    const bool isAfterSave = arguments && std::strstr(arguments, "IS_OTM");
    if (pCreditMemoUI->IsProcessedOnline() || pCreditMemoUI->Memo().IsVoid() ||
        !pCreditMemoUI->MayUseCredit())
        return kOk;
    CrMemoAvailCreditForm question(isAfterSave, IsRefundDue(pCreditMemoUI->Memo()));
    // The window opens only in Ask, so a message that was switched off ends here unseen.
    if ((isAfterSave && OneTimeMessageAsked(kAfterEachSave)) || !question.Ask()) return kOk;

    const AvailableCreditAction choice = question.GetChoice();
    pCreditMemoUI->SetFlagReturnZero(true);  // before anything saves it
    // Retaining needs no call: neither test holds and only the flag is set.
    if (choice == kGiveRefund) pCreditMemoUI->OnCreateRefundCheck();
    if (choice == kApplyToInvoice) pCreditMemoUI->ApplyCreditToInvoice();
    pCreditMemoUI->SetFlagReturnZero(true);
    return kOk;
}
