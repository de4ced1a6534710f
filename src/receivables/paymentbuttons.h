#pragma once
// The row of buttons by which a received payment and a sales receipt take their money: cash, check, card,
// e-check, and any other method behind "More". A press sets the transaction's method; for a card it also
// notes the card, or has it charged.
//
// The layout has each button twice in the same place: six plain ones from the first id on, then six with
// `role chosen`. The form derives from PaymentButtons::Owner, keeps one PaymentButtons, and hands it clicks,
// keys and tool tips; after each load, undo and change of method it calls EnableDefaultPaymentButton.

#include <utility>

#include "host/books/catalogmodel/paymeth.h"
#include "src/receivables/overlay.h"

class CMASParentFormUI;
class CTransaction;
class CTransactionForm;
struct KeyEvenInfoTag;

class PaymentButtons {
  public:
    static constexpr int16_t kFirstOfPayment = 14349, kFirstOfSale = 14362;
    static constexpr int16_t kNumberOfPayment = 5613, kNumberOfSale = 628;
    enum Button : int16_t { kCash, kCheck, kCard, kECheck, kMore, kArrow, kCount, kNone = -1 };

    class Owner {
      public:
        virtual CMASParentFormUI& GetCardUI() = 0;
        virtual bool ValidateProcessPaymentRequest() = 0;  // what a save would check, before money moves
        // The processor has accepted it: the form records it now, while IsSending spares the user its
        // questions.
        virtual void OnPaymentSent(bool byMore) = 0;
        virtual void OnPaymentMethodChosen() {}  // by a button, the chooser or the card window

      protected:
        ~Owner() = default;
    };
    // After a check its number is typed.
    PaymentButtons(CTransactionForm& form, Owner& owner, int16_t firstId, int16_t numberId)
        : m_form(form), m_owner(owner), m_first(firstId), m_number(numberId) {}

    // --- What the form hands on; false: it is none of the row's ---
    bool IsPaymentButton(int objId) const { return objId >= m_first && objId < m_first + 2 * kCount; }
    bool OnObjClick(int16_t objId);
    bool HandleKeyEventsOnPaymentButtons(KeyEvenInfoTag* key);
    bool GetToolTip(int16_t objId, Util::TString& text) const;

    // --- Which one is lit ---
    void EnableDefaultPaymentButton();  // that of the transaction's method
    void RefreshPaymentButtons(Button lit);
    void ForgetCustomMethod();  // More asks again

    // --- Sending ---
    HRESULT Send();  // under the lit button; for the form's own check before a save
    bool IsSentBySave();
    bool IsSending() const { return m_paymentInProgress; }
    bool TakeSending() {
        return std::exchange(m_paymentInProgress, false);
    }  // the next query-close uses it up
    // False, and told: the user wants it processed, but has not given the card yet.
    bool IsReadyToBeSaved();
    COverlayWnd& GetOverlay() { return m_overlay; }

    // The settings file may want cards charged by the save as well.
    static bool EnablePaymentProcessingOnFormSave();

  private:
    int16_t Plain(Button button) const { return int16_t(m_first + button); }
    int16_t Lit(Button button) const { return int16_t(m_first + kCount + button); }
    int16_t Shown(Button button) const;
    Button ButtonOf(int objId) const { return Button((objId - m_first) % kCount); }
    CTransaction& Transaction() const;
    void Label(Button button, const CPayMeth& method);

    bool RefusesAllButCards();  // and tells so
    bool CanProcessPaymentRequest();
    CPayMeth MethodOf(Button button) const;
    bool SetMethod(const CPayMeth& method);
    bool ChooseMethod();
    void ProcessPaymentRequest(Button button);
    void ProcessOnline(Button button);
    void ShowNativeCreditcardSaveWindow(Button button);
    void TrackMode(const char* mode, Button button) const;
    int16_t GetControlIDToFocus(bool backwards) const;
    int16_t WhereKeyLeads(int16_t key, int16_t focused) const;  // -1: it is not the row's business

    CTransactionForm& m_form;
    Owner& m_owner;
    const int16_t m_first, m_number;
    Button m_highlightedPaymentButton = kNone;
    CPayMeth m_card, m_custom;  // for which those two buttons stand; not valid: none yet
    COverlayWnd m_overlay;
    bool m_paymentInProgress = false;
};
