/*
 * Declares the form behind that window: Create is the way in, the overrides hook into the events
 * of CTransactionForm, and the sub form takes the part that concerns the card.
 */
#pragma once
// The window of a recorded refund to a card. New ones come from a credit memo or a payment (giverefund.h).

#include <memory>

#include "src/framework/transactionform.h"

class ARCreditCardRefundSubForm;
class CARCreditCardRefund;

class ARCreditCardRefundForm : public CTransactionForm {
  public:
    static HWND Create(TEditTag* edit, uint32_t recNum);
    explicit ARCreditCardRefundForm(CARCreditCardRefund* refund);
    ~ARCreditCardRefundForm() override;

    bool OnCreate(FormWinTag* window, int64_t data) override;
    bool OnGetData() override;
    FormQueryCloseActionType OnQueryClose(int16_t button, bool force) override;
    FormQueryCloseActionType ConfirmOkToEdit(bool movingOn, bool force) override;
    using CTransactionForm::OnBeforeKey;
    // This overload would hide the base class's version that takes the key alone, hence the using
    // line before it.
    bool OnBeforeKey(KeyEvenInfoTag* key, int16_t objId) override;
    void OnSetCommandContext(KXCommandMap* commands) override;
    // Public because the toolbar's next command calls it from outside the class.
    void GoToNext();
    bool OnFillNavBar(CKXNavBar* bar) override;
    MenuInfo* OnGetContextMenu(int16_t objId) override;
    void OnSetMenuState(SetMenuStateTag* state) override;
    bool OnDoMenuCommand(int16_t command) override;

    ARCreditCardRefundSubForm& GetSubForm() { return *m_subForm; }

  private:
    void ShowOrClose(uint32_t recNum);

    std::unique_ptr<ARCreditCardRefundSubForm> m_subForm;
};
