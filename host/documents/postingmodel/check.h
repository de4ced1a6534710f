#pragma once
// A check credits its bank account. Each account numbers its own checks, and a number that nobody typed
// follows the account.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "host/documents/postingmodel/postedpurchase.h"

class CCheck : public KindOf<CCheck, CPostedPurchase, TVIEW_CHECK> {
  public:
    explicit CCheck(TEditTag* edit) : KindOf(edit) {}

    bool TakesAutoNumber() const override { return !GetToPrintFlag(); }
    // Voided in a closed period, it is made good by journal entries, and recorded without a question.
    // No company here keeps its closed periods that way.
    bool IsEligibleForJournalEntries() const { return false; }

  protected:
    KxEnumerations::AccntTypeType GetSourceType() const override { return KxEnumerations::kAccntBank; }
    void Stored(const char* getter) override;
    void TakeUpName() override;
};
