#pragma once
// The window in which the user chooses the costs that a customer is billed for, and their markup. Statement
// charges have no markup, but an account and dates.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/documents/postingmodel/choosingcosts.h"
#include "host/screen/screenengine/tablefields.h"
#include "src/sales/rowsdialog.h"

class ReimbEditType : public RowsDialog<ReimbEditType> {
  public:
    ReimbEditType(CSalesTransaction& sale, bool isForCharges)
        : m_helper(sale), m_entries(m_helper.GetExpenseList()), m_isForCharges(isForCharges) {}
    bool Choose(FormWinTag* parent);  // true: what was chosen is on the sale

    // --- Its table ---
    static constexpr int16_t kTable = 3701;
    struct Row {
        uint8_t isChosen = 0, isHidden = 0;
        DateType32 date;
        Util::TString payee, memo;
        BalType amount = refBalEmptyDollar();
    };
    static std::vector<TableField> Columns();
    size_t RowCount() const { return m_entries.size(); }
    Row RowAt(size_t row) const;
    bool MayEditRow(size_t row);
    void OnCellChanged(size_t row, int16_t column, const Row& cells);

  private:
    static int64_t FooterProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);
    bool OnCreate(FormWinTag* window) override;
    void OnDataChanged(int16_t id) override;
    void OnValidateFieldFailed(int16_t id, FormObjTag*, int32_t code) override;
    FormQueryCloseActionType OnQueryClose(int16_t button, bool isCancelled) override;
    void ShowFieldsOfCharges();
    void TellRefused(HRESULT code);

    CReimbursableExpenseHelper m_helper;
    std::vector<TeExpTxListType>& m_entries;
    const bool m_isForCharges;
};
