#pragma once
// Sales Tax Adjustment: raises or lowers what is owed to one agency. It is a journal entry of two lines, the
// first on Sales Tax Payable with the vendor, the second on an account that the user chooses.

#include "host/books/catalogmodel/name.h"
#include "host/documents/postingmodel/generaljournal.h"
#include "host/screen/screenengine/formif.h"

class CAdjustSalesTaxForm : public CFormIF {
  public:
    // Runs the dialog, which begins with that vendor, or with none for 0. True: an adjustment was recorded.
    static bool Execute(int32_t vendor);

  private:
    explicit CAdjustSalesTaxForm(CGeneralJournal* journal) : m_journal(journal) {}  // takes it over
    ~CAdjustSalesTaxForm() override { m_journal->Destroy(); }

    bool BeginEntry(const CName& vendor);
    std::vector<FieldEntry> SetUpBinders();
    CJournalTarget& TaxLine() const { return *m_journal->GetLine(0); }
    CJournalTarget& OtherLine() const { return *m_journal->GetLine(1); }

    bool OnCreate(FormWinTag* window) override;
    int64_t OnEvent(FormWinTag*, FormEventType event, FormObjTag*, int16_t, int64_t, int64_t) override;
    void OnDataChanged(int16_t id) override;
    void OnValidateFieldFailed(int16_t id, FormObjTag* object, int32_t code) override;
    void OfferItemsOfVendor();
    bool OnPreLockValidate();
    bool OnLock();
    bool IsAccepted(HRESULT result) const;  // else the user is told
    bool Refuse(int16_t field, int32_t warning) const;

    const BalType& GetAmount() const { return m_amount; }
    HRESULT SetAmount(const BalType& amount, CBFunctor0 except);
    int32_t GetReduce() const { return m_reduces; }
    HRESULT SetReduce(int32_t reduces, CBFunctor0 except);
    HRESULT UpdateAmounts(const BalType& amount, bool reduces);
    const CAccnt& GetAccnt() const;
    HRESULT SetAccnt(const CAccnt& account, CBFunctor0);
    HRESULT ValidateAccnt(const CAccnt& account) const;

    CGeneralJournal* const m_journal;
    BalType m_amount = refBalEmptyDollar();  // never negative
    bool m_reduces = false;
};
