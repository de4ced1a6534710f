#pragma once
// While a user chooses the costs that a customer is billed for (billablecosts.h), with what is put on them,
// and how they come to stand on the sale.

#include <span>
#include <vector>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/targtype.h"
#include "host/documents/postingmodel/salestransaction.h"

class CSalesItemTarget;

constexpr HRESULT kErrNoMarkupAccount = HRESULT(0x8004109C), kErrMarkupAccountType = HRESULT(0x8004109D),
                  kErrCostTaken = HRESULT(0x80041FA5);

// A cost, as it is offered.
struct TeExpTxListType {
    enum State : int32_t { kNotChosen = 0, kFixed = 1, kChosen = 2 };  // fixed: it is on the sale already
    TargType cost;  // a copy; once it is claimed it is linked to the stored one
    CName payee;
    BalType amount;  // to be billed
    State state = kNotChosen;
    bool isHidden = false;  // it will not be billed at all

    Util::TString GetText() const;  // its memo, else what was bought
};

class CReimbursableExpenseHelper : public PropertyOwner {
  public:
    explicit CReimbursableExpenseHelper(CSalesTransaction& sale);

    CSalesTransaction& GetTransaction() const { return m_sale; }
    std::vector<TeExpTxListType>& GetExpenseList() { return m_entries; }
    HRESULT Claim(TeExpTxListType& entry);  // against other users; negative: it may not be taken
    static void ReleaseEntry(TeExpTxListType& entry);
    void Recalc();  // after entries or the markup were changed

    // What the user chooses besides.
    enum ServiceDateChoice : int32_t { kDatesOfCosts = 0, kThisDate = 1 };
    struct Choices {
        BalType markup = refBalEmptyDollar();  // an amount, or a percentage of what is chosen
        CAccnt markupAccount;
        uint8_t areTaxable = 0, printAsOneItem = 0;
        int32_t serviceDateChoice = kDatesOfCosts;
        DateType32 serviceDate;
    };
    Choices& GetChoices() { return m_choices; }
    SHOWN_PROPERTY(BalType, GetSubTotal, AdviseSubTotal, UnadviseSubTotal, SubTotalBinder);
    SHOWN_PROPERTY(BalType, GetTotal, AdviseTotal, UnadviseTotal, TotalBinder);  // with the markup

    HRESULT PreAddReimbursablesValidate() const;
    HRESULT AddReimbursablesToTransaction();  // all that is chosen, or nothing

  private:
    BalType GetMarkupAmount() const;
    HRESULT AddLine(CSalesItemTarget** out);
    using Entries = std::span<const TeExpTxListType* const>;
    HRESULT AddCosts(Entries entries, BalType& costs, BalType& markup);
    HRESULT AddCost(const TeExpTxListType& entry);
    HRESULT AddMarkup(const BalType& amount, const CSalesTaxCode& code);
    HRESULT HideCosts();
    CSalesTaxCode TaxCodeOf(const TargType& cost) const;  // that its line gets

    CSalesTransaction& m_sale;
    std::vector<TeExpTxListType> m_entries;
    Choices m_choices;
};
