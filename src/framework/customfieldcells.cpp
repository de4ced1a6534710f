/*
 * Swaps the text of a custom field while the cursor is in its cell. Entering a cell creates an
 * EnteredCustomField, which shows the entered text. Leaving the cell or entering another destroys
 * it, and the destructor either marks the transaction as modified or puts both texts back. The
 * form holds one at a time, in m_enteredField.
 */
#include "src/framework/customfieldcells.h"

#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/ops.h"
#include "src/framework/transactionform.h"

namespace {

// What the form puts there meanwhile is no change of the transaction.
class ChangeByForm {
  public:
    // The former flag is remembered, not assumed to be false, so a bracket inside another does not
    // end the outer one early.
    explicit ChangeByForm(CTarget& line) : m_line(line), m_before(line.GetInternalUpdate()) {
        line.SetInternalUpdate(true);
    }
    ChangeByForm(const ChangeByForm&) = delete;
    ChangeByForm& operator=(const ChangeByForm&) = delete;
    ~ChangeByForm() { m_line.SetInternalUpdate(m_before); }

  private:
    CTarget& m_line;
    const bool m_before;
};

}  // namespace

EnteredCustomField::EnteredCustomField(CTarget* line, int32_t field)
    : m_line(line),
      m_field(field),
      m_shown(line->GetCustFldDataAt(field)),
      m_entered(line->GetCustFldDataOriginalAt(field)) {
    // This reference keeps the line alive until the destructor has written to it, even if its row
    // goes meanwhile.
    m_line->AddRef();
    ChangeByForm change(*m_line);
    m_line->SetCustFldDataAt(m_field, m_entered);
}

// What nobody has recorded yet, as the pattern of a batch, is locked for nobody.
bool EnteredCustomField::IsNewlyEntered() const {
    const CTransaction* transaction = m_line->GetTransaction();
    return transaction && (!transaction->GetRecNum() || transaction->IsLocked()) &&
           m_entered.Compare(m_line->GetCustFldDataOriginalAt(m_field), Util::kExactCase) != Util::kEqual;
}

EnteredCustomField::~EnteredCustomField() {
    if (IsNewlyEntered()) {
        m_line->GetTransaction()->SetUserHasModified(true);
    } else {
        ChangeByForm change(*m_line);
        m_line->SetCustFldDataAt(m_field, m_shown);
        // Writing this one back as well undoes an entry that does not count, as in a recorded
        // transaction that is not locked.
        m_line->SetCustFldDataOriginalAt(m_field, m_entered);
    }
    // Released last: the bracket above has ended with its block and no longer needs the line.
    m_line->Release();
}

void CTransactionForm::OnEnterTableField(TevraTableTag*, int64_t row, int16_t column) {
    const int32_t field = WhichCustomFieldIsThisTableColumn(column);
    if (field < 0) return;
    CTarget* pTarg = GetTransaction()->GetTargetAt(int32_t(row));
    if (!KX_VERIFY(pTarg) || (m_enteredField && m_enteredField->Is(pTarg, field))) return;
    // Assigning alone would construct the new object before the old one is destroyed; this way the
    // old cell is settled first.
    m_enteredField.reset();
    m_enteredField = std::make_unique<EnteredCustomField>(pTarg, field);
}

void CTransactionForm::OnExitTableField(TevraTableTag*, int64_t, int16_t column) {
    if (WhichCustomFieldIsThisTableColumn(column) >= 0) m_enteredField.reset();
}
