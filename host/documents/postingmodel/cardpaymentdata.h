#pragma once
// The card or e-check with which a payment, sale or refund was made. It is part of its transaction: saved,
// undone and loaded with it, and left out of a copy.
//
// Of a card's number only the last four digits reach the company file. The whole of it is known to this
// object alone, from being typed until its window closes; a later refund goes by the processor's reference.

#include "host/documents/postingmodel/property.h"
#include "host/ground/base/tstring.h"

class CTransaction;
class MasterType;

constexpr HRESULT kErrCardNumber = HRESULT(0x80041F50), kErrCardMonth = HRESULT(0x80041F51),
                  kErrCardYear = HRESULT(0x80041F52);
constexpr HRESULT kErrProcessed = HRESULT(0x80041F53);  // what went through the processor stays as it is

class CARCreditCardPmtData : public PropertyOwner {
  public:
    explicit CARCreditCardPmtData(CTransaction* transaction) : m_transaction(transaction) {}

    // "xxxxxxxxxxxx1111"; empty: none.
    COMPUTED_PROPERTY(Util::TString, GetCreditCardNumber, SetCreditCardNumber, ValidateCreditCardNumber,
                      AdviseCreditCardNumber, UnadviseCreditCardNumber, CreditCardNumberBinder);
    COMPUTED_PROPERTY(Util::TString, GetExpirationMon, SetExpirationMon, ValidateExpirationMon,
                      AdviseExpirationMon, UnadviseExpirationMon, ExpirationMonBinder);
    COMPUTED_PROPERTY(Util::TString, GetExpirationYear, SetExpirationYear, ValidateExpirationYear,
                      AdviseExpirationYear, UnadviseExpirationYear, ExpirationYearBinder);
    Util::TString GetWholeNumber() const;  // empty unless it was typed for this transaction

    // --- What the processor has answered ---
    Util::TString GetReference() const { return Text(kReference); }
    bool IsProcessed() const { return *Text(kReference) != 0 && !IsBeingCaptured(); }
    bool IsUnsaved() const;       // processed or voided there, and the books don't know yet
    bool HasOtherAmount() const;  // than the processor has taken
    void SetProcessed(const char* reference, const char* eCheckAccount = "");  // empty: taken back
    const char* GetECheckText() const { return Text(kECheckAccount); }

    // The card is only reserved, or is to be, and waits to be charged.
    static bool IsOpenAuthorization(const MasterType& master);
    void SetIsOpenAuthorization(bool isOpen) { PutText(kAuthorization, isOpen ? "1" : ""); }
    // The next save charges what is reserved. The reference is the reservation's until then.
    bool IsBeingCaptured() const { return *Text(kCapture) != 0; }
    void BeginCapture();

    // --- Of a refund: the card of the payment that it gives back ---
    void TakeCardOf(const CARCreditCardPmtData& refunded);
    Util::TString GetRefundedReference() const { return Text(kRefundedReference); }
    void ForgetCard();

    void SetEntryType(int32_t type);

  protected:
    HRESULT MayChange() const override;
    void Stored(const char*) override;

  private:
    // Places among the stored texts.
    enum Place {
        kNumber,
        kMonth,
        kYear,
        kReference,
        kECheckAccount,
        kEntryType,
        kRefundedReference,
        kAuthorization,
        kCapture
    };
    const char* Text(Place place) const;
    void PutText(Place place, const char* text);

    CTransaction* const m_transaction;
    Util::TString m_wholeNumber;
    BalType m_taken;  // by the processor, until it is saved
};

Util::TString MaskedNumber(const Util::TString& digits);
