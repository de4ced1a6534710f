#pragma once
// The window "Discount and Credits", for a vendor's bill and a customer's invoice alike: a tab for the
// discount (discountcredits.cpp) and one for the credits (credittables.cpp). It works on its own copy of the
// caller's links, from which all amounts in its tables follow. Each of the two kinds fills it from its caller
// and writes back what the user has chosen; callers go through applydiscountcredits.h.

#include <array>
#include <vector>

#include "host/documents/postingmodel/creditstable.h"
#include "host/screen/screenengine/formif.h"
#include "src/framework/approvals.h"
#include "src/paybills/applydiscountcredits.h"

enum CreditType : int32_t { kPrepaymentCredits = 0, kAvailableCredits = 1, kPreviousCredits = 2 };

constexpr auto kCreditsToApply = ApproveUITransChangedFields(8),
               kCreditsAppliedBefore = ApproveUITransChangedFields(27);

class CDiscountCredits : public CFormIF {
  public:
    ~CDiscountCredits() override;

    bool Run(FormWinTag* parent);  // true: something was changed, and the user is done

  protected:
    // clang-format off
    enum Object : int16_t {
        kClear = 64,
        kHeading = 3201, kName = 3203, kAmountDue = 3205, kNumber = 3207, kDiscountUsed = 3209, kDate = 3211,
        kCreditsUsed = 3213, kOriginalAmount = 3215, kAmountToPay = 3217,
        kTabs = 3231, kDiscountTab = 3218, kCreditsTab = 3229,
        kDiscountDate = 3220, kTerms = 3222, kSuggestedDiscount = 3224, kDiscount = 3226,
        kDiscountAccount = 3228, kClass = 3234,
        kPrepaymentTable = 3245, kAvailableTable = 3230, kPreviousTable = 3235,
        kPrepaymentLabel = 3246, kAvailableLabel = 3236, kPreviousLabel = 3237, kPreviousText = 3232,
    };
    enum Column : int16_t {
        kUseColumn = 0, kNumberColumn = 2, kToUseColumn = 4, kJobColumn = 6, kTypeColumn = 7,
    };
    // clang-format on
    struct CreditTable {
        int16_t object, label;
        bool isShown = false;
        std::vector<CreditsTableTag> rows{};
        BalType creditAmount{}, toUse{}, balance{};  // totals
    };

    CDiscountCredits(const CAppliedCreditsList& links, EDiscountCreditsOption option, TViewType callerView)
        : m_appliedCredits(links), m_option(option), m_callerView(callerView) {}

    // --- What a kind adds ---
    virtual void CreateCreditLists() = 0;  // with AddCredit
    virtual void StoreCredit(const CreditsTableTag& credit) = 0;
    virtual void SetupLabels() {}
    virtual void AutoApplyCredits() { ApplyCreditsOfType(kAvailableCredits); }
    virtual void OnCreditCleared() {}
    virtual int32_t GetNoAccountWarning() const = 0;

    bool OnCreate(FormWinTag* window) override;
    bool OnGetHapID(Util::TString*) override { return false; }
    CreditsTableTag& AddCredit(CreditType type, uint32_t recNum, const BalType& openAmount, TransLock* lock);
    void OnCreditsListChanged();  // the caller's list has other rows now
    bool ApplyCreditsOfType(CreditType type);
    bool LockCredit(CreditsTableTag& credit) { return credit.AcquireTempLock() == kLockGranted; }
    void UseCredit(CreditsTableTag& credit, const BalType& amount);
    void CommitCredits();
    void ShowCredits();
    bool MayChangeCredits() const;
    TevraTableTag* TableOf(const CreditTable& table) const;

    // --- The bill or invoice; its amounts are positive ---
    uint32_t m_recNum = 0;  // its line
    Util::TString m_number;
    CName m_name;
    CTerm m_terms;
    DateType32 m_date, m_discountDate, m_paymentDate;
    BalType m_originalAmount;
    BalType m_amountDue;        // without the discount and the credits of this window
    BalType m_openAmount;       // what proposed credits and the discount may pay together
    BalType m_discountCeiling;  // of the proposed one
    BalType m_suggestedDiscount;
    bool m_isDiscountAllowed = false;

    // --- What the user chooses ---
    BalType m_discount, m_creditsUsed, m_amountToPay;
    CAccnt m_discountAccount;
    CClass m_discountClass;
    CAppliedCreditsList m_appliedCredits;
    std::array<CreditTable, 3> m_tables{{{kPrepaymentTable, kPrepaymentLabel},
                                         {kAvailableTable, kAvailableLabel, true},
                                         {kPreviousTable, kPreviousLabel}}};  // by CreditType
    bool m_isDirty = false;

    const EDiscountCreditsOption m_option;
    const TViewType m_callerView;

  private:
    // --- The window and its discount ---
    FieldEntry FieldOf(int16_t id);
    int64_t OnEvent(FormWinTag*, FormEventType event, FormObjTag*, int16_t, int64_t, int64_t) override;
    bool OnIsFormDirty() override { return m_isDirty; }
    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t tab, int16_t*) override;
    void OnDataChanged(int16_t) override;
    bool OnValidateField(int16_t id, FormObjTag*, void* value, bool mayShowMessages, bool) override;
    FOEditCustomStaticTextStyleTag OnFieldHasCustomStaticText(int16_t id) override;
    bool OnGetFieldCustomStaticText(int16_t id, Util::TString& text) override;
    void OnClear();
    void SetupDiscountTab();
    void SetupDiscountAccountFilter();
    void RecalcTotals();
    int32_t WarningAboutDiscount(const BalType& discount) const;  // 0: none
    int32_t WarningAboutCurrency(const CAccnt& account) const;
    int32_t WarningAboutAccount() const;
    bool HasPermission() const;
    bool ValidateOnDone();

    // --- The credits ---
    static int64_t CreditsTableProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);
    static int64_t CreditsFooterProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);
    CreditTable& CreditsOf(const TevraTableTag* table);
    int64_t AnswerAboutCredit(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);
    void LoadCredit(CreditsTableTag& credit);
    void ReleaseTempLocks();
    void SetupCreditsTab();
    void ArrangeCreditsTab();
    bool MayUse(const CreditsTableTag& credit, const BalType& amount, bool tells);
    bool OnCheckMark(CreditsTableTag& credit);
};
