#pragma once
// Home Currency Adjustment: the user names a day, a currency and its rate, has the balances calculated, and
// marks those whose gain or loss is to be recorded. It needs the company for itself.

#include "host/books/hostservices/newday.h"
#include "host/documents/postingmodel/homecurrencyadjustment.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formif.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"

struct CHomeCurrencyAdjTableData {
    bool isSelected = false;
    Util::TString type, name;
    BalType foreignBalance = refBalEmptyDollar(), balance = refBalEmptyDollar(),
            adjustedBalance = refBalEmptyDollar(), gainLoss = refBalEmptyDollar();
};

class CHomeCurrencyAdjForm : public CFormIF,
                             private SmallWindow<CHomeCurrencyAdjForm>,
                             private CNotify<CNotifyNewDay> {
  public:
    static HRESULT InitializeModule();
    HRESULT Create();  // returns when the window has closed

  private:
    friend class SmallWindow<CHomeCurrencyAdjForm>;
    void DoModal();

    using Row = CHomeCurrencyAdjTableData;
    static std::vector<TableField> Columns();
    size_t RowCount() const { return m_adjustment->GetLines().size(); }
    Row RowAt(size_t row) const;
    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);
    static int64_t TableFooterProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);
    TevraTableTag* Table() const;

    void Notify(const CNotifyNewDay*) override;
    bool OnCreate(FormWinTag* window) override;
    int64_t OnEvent(FormWinTag*, FormEventType event, FormObjTag*, int16_t, int64_t d1, int64_t) override;
    void OnDataChanged(int16_t id) override;
    void OnValidateFieldFailed(int16_t id, FormObjTag* object, int32_t code) override;
    FOEditCustomStaticTextStyleTag OnFieldHasCustomStaticText(int16_t id) override;
    bool OnGetFieldCustomStaticText(int16_t id, Util::TString& text) override;
    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t* button) override;
    bool OnIsFormDirty() override { return m_adjustment->IsDirty(); }
    FormQueryCloseActionType OnQueryClose(int16_t button, bool isCancelled) override;
    bool OnPreLockValidate();
    HRESULT OnSave();

    void Calculate();
    void ShowLines();
    void ShowSelection();
    void UpdateExchangeRateField();
    void UpdateColumnTitle();

    CFeatureLock m_lock;
    std::unique_ptr<CHomeCurrencyAdjustment> m_adjustment;
    std::vector<uint32_t> m_reported;  // entries whose report opens when the window has closed
};
