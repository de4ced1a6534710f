#pragma once
// What a transaction remembers while it is edited, and the steps of its operations. Only the transaction's
// own files include this, so that a further step doesn't build everybody who calls a transaction.

#include <functional>
#include <memory>
#include <string>

#include "host/documents/postingmodel/cardpaymentdata.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/formernames.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/base/choices.h"

struct CTransaction::Work {
    explicit Work(CTransaction& owner) : txn(owner), edit(owner.m_edit) {}

    // --- Loading ---
    HRESULT FillRecord(uint32_t recNum);
    void Begin();  // read, saved or taken back, a record begins the same way
    void LeaveRecord();

    // --- What the header follows (headerproposals.cpp) ---
    void Propose(void (CTransaction::*takeUp)());
    void FindChoices(void (CTransaction::*takeUp)());  // those that it would change
    void BeginHeader();
    void CompleteCopiedHeader();
    void LeaveName(const CName& next);
    bool IsAgreedOn() const;
    bool Follows(const CAbstractEdListElement& element) const;
    bool FollowElement(const CNotifyDataEdListElementForUI& data);  // true: it was changed

    // --- What may be done ---
    HRESULT IsOpen() const;         // to somebody who types
    HRESULT WaysOutOfVoid() const;  // the code whose text names them
    bool MayBeChanged();
    bool IsLetIn() const;
    bool IsActionAllowed(int16_t action) const;
    bool IsWithBank() const;
    HRESULT Refuse(HRESULT code, const LockReturnInfoType& info);

    // --- Saving: the steps before its lock, then the rest ---
    HRESULT CheckWhatItNames();
    HRESULT CompleteContent();
    HRESULT CheckClaimsOfOthers();
    HRESULT CheckBalance();
    HRESULT AskAboutSave();
    HRESULT CheckStockAgain(CompanyLock& turn);
    void StoreAlongside();
    void TakeUpSaved(bool wasNew);

    // --- Document numbers ---
    HRESULT AskAboutNumber() const;
    bool IsNumberFree(const char* number) const;
    bool IsNumberRecorded() const;
    void KeepNumberFrom(const char* next);
    void StoreNumberSequence();

    CTransaction& txn;
    TEditTag* const edit;
    CTransaction* (*make)(TEditTag*) = nullptr;    // which kind it is
    TEditInitValueInfo* usedInitValues = nullptr;  // those that were there at the last Load
    DateType32 chosenDate;                         // by somebody, for this one
    DateType32 openedClosingDate;                  // he was let into the period that it closes
    bool isSaveLocked = false, isRecordLockedBySave = false, isProposed = false;
    std::function<bool()> linksOfSave;
    std::unique_ptr<CARCreditCardPmtData> cardData;
    Choices choices;          // in the header
    FormerNames formerNames;  // until it is saved
    std::string ownNumber;    // that somebody gave it, while a word stands in its place
    CAccnt accountOfNumber;
};
