#pragma once
// The Payment Summary: which bills a run of Pay Bills has paid, where it stopped if it did, and what the user
// may do next. It copies all that it tells, for the Pay Bills window is gone by the time that it is shown.

#include <memory>
#include <vector>

#include "host/screen/screenengine/formif.h"
#include "host/screen/screenengine/tablist.h"
#include "src/paybills/paybills.h"

struct PaidBillsRowTag {
    uint32_t masterRecNum;
    Util::TString checkNumber;
    DateType32 dueDate;
    CName vendor;
    BalType amount;  // zero: paid by discount and credits alone
};

class CPaidBillsList : public CTabList {
  public:
    explicit CPaidBillsList(const std::vector<PaidBillsRowTag>& rows) : m_rows(rows) {}

  private:
    Util::TString GetColText(int32_t row, int32_t column) const override;
    bool IsBold(int32_t row) const override { return IsZero(m_rows[size_t(row)].amount); }

    const std::vector<PaidBillsRowTag>& m_rows;
};

class CPayBillsConfirmationDialog : public CFormIF {
  public:
    // `recorded` are those of the form's marked bills that are paid.
    CPayBillsConfirmationDialog(const CPayBillsForm& form, const std::vector<PayBillsTxlItem*>& recorded);
    // The partner has the last word on what is paid, and from which account. False: he has done nothing.
    bool TakeUpPartnersRun();

    // Shows it and does what the user chooses there. Null: there was no run.
    static void ShowAfterEvent(std::unique_ptr<CPayBillsConfirmationDialog> dialog);

  private:
    enum ActionType { kPrintChecks, kPayMoreBills, kPrintStubs, kSendDeposits, kDone, kEmailStubs };

    void PrepareDisplayInfo(const std::vector<PayBillsTxlItem*>& recorded, const CAssignCheckList& checks);
    ActionType DisplayForm();
    void DisplayPaymentErrorMessage() const;
    void FollowUp(ActionType action) const;
    void EmailStubs() const;
    static void ShowDoneCampaign(int32_t form, int32_t object);
    void Choose(ActionType action);
    BalType Total() const;

    FieldEntry FieldOf(int16_t id);
    bool OnCreate(FormWinTag* window) override;
    void SetupDetails();
    void SetupListTitle();
    void SetupHelpfulText();
    void SetupErrorUI();
    void LayoutButtons();
    int64_t OnEvent(FormWinTag*, FormEventType event, FormObjTag*, int16_t id, int64_t d1,
                    int64_t d2) override;
    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override;
    void OnDataChanged(int16_t id) override;
    FOEditCustomStaticTextStyleTag OnFieldHasCustomStaticText(int16_t id) override;
    bool OnGetFieldCustomStaticText(int16_t id, Util::TString& text) override;
    bool OnGetFieldCurrencyInfo(int16_t id, int32_t& currency) override;

    // The run
    int16_t m_paymentType;
    bool m_printsChecks;
    int32_t m_dateModel;
    DateType32 m_checkDate, m_processDate;
    CAccnt m_paymentAccount;
    Util::TString m_accountText, m_paymentMethod;
    CPayBillsForm::Filter m_filter;
    float m_exchangeRate;
    int32_t m_markedCount;
    CName m_stopVendor;    // not valid: it went through
    CName m_failedVendor;  // one whom the partner has not paid
    std::vector<PaidBillsRowTag> m_rows;
    std::vector<TxnRecordIDType> m_payments;

    // The window
    BalType m_total, m_homeTotal;
    CPaidBillsList m_list{m_rows};
    int32_t m_chosenRow = -1, m_stubChoice;
    ActionType m_action = kDone;
};
