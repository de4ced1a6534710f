/*
 * Shows a list of credits and lets the user set how much of each goes to one invoice. The amounts
 * used are kept as links in the caller's credits list, and table rows are built from them when
 * needed. Changes go through Use, which updates the link and then the totals, so rows and totals
 * must be redrawn after it. A suggestion is made before the window opens.
 */
#include "src/receivables/discountcredits.h"

#include <algorithm>

#include "host/books/postingkernel/targtype.h"
#include "host/documents/postingmodel/invoice.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/smallwindow.h"
#include "src/framework/module.h"

namespace {

constexpr int16_t kLayout = 3200, kCreditsUsed = 3213, kBalance = 3217, kTable = 3230, kClear = 64;
constexpr int16_t kAmountToUse = 4;

class CreditsWindow : SmallWindow<CreditsWindow> {
    friend class SmallWindow<CreditsWindow>;

  public:
    // Members are initialised in the order of their declaration, and m_due is computed from
    // m_links and m_charge, so these two must stay declared ahead of it.
    CreditsWindow(const CInvoice& invoice, ARCreditsList& credits)
        : m_credits(credits),
          m_links(credits.GetAppliedCreditsList()),
          m_charge(invoice.GetSourceTargRecNum()),
          m_customer(invoice.GetName().GetQualifiedName()),
          m_number(invoice.GetDocNum()),
          m_total(invoice.GetAmount()),
          m_due(invoice.GetBalanceDue() + m_links.TotalBeginningCredits(m_charge)) {
        // Must come before Propose, which reads the used amount and the balance that are set here.
        Add();
        Propose();
    }

    bool Choose(HWND owner) {
        int16_t button = kObjCancel;
        FormWinCreate(GetTabrixInstance(), kLayout, &Procedure, nullptr, owner, this, 1, &button,
                      {{kFieldTextShown, 0, &m_customer},
                       {kFieldTextShown, 0, &m_number},
                       {kFieldAmountShown, 0, &m_total},
                       FieldEntry::Table(0, &RowsProcedure),
                       {kFieldAmountShown, 0, &m_used},
                       {kFieldAmountShown, 0, &m_balance}});
        // A suggestion made by Propose also counts as a change, so pressing OK without touching
        // the table can return true.
        return button == kObjOk && m_isChanged;
    }

  private:
    // A copy for the table's buffer. Editing it changes no credit until Change passes the amount
    // on to Use.
    struct Row {
        uint8_t isUsed = 0;
        DateType32 date;
        Util::TString number;
        BalType amount = refBalEmptyDollar(), used = refBalEmptyDollar(), left = refBalEmptyDollar();
    };

    // No link between this invoice and the credit means that nothing of it is used here.
    BalType UsedOf(const ARCreditItem& credit) const {
        const AppliedCreditLink* link = m_links.FindLink(m_charge, credit.lineRecNum);
        return link ? link->amount : BalType_ZERO_DOLLAR;
    }
    BalType LeftOf(const ARCreditItem& credit) const { return credit.available - UsedOf(credit); }

    void Add() {
        m_used = m_links.CreditsAppliedFor(m_charge);
        m_balance = m_due - m_used;
    }
    void Use(const ARCreditItem& credit, const BalType& amount) {
        // The flag is only ever added to, so a later call that changes nothing cannot clear an
        // earlier change.
        m_isChanged |= m_links.UpdateLink(m_charge, credit.lineRecNum, amount);
        Add();
    }

    // The only credit that there is, or the one that pays the invoice to the cent.
    void Propose() {
        // Nothing is suggested when credits are already in use on this invoice or nothing is left
        // to pay.
        if (IsNonZero(m_used) || !IsGTZero(m_balance)) return;
        for (int32_t i = 0; i < m_credits.GetCount(); ++i) {
            const ARCreditItem& credit = *m_credits.GetCredit(i);
            // An exact match must also be untouched: a credit of 100.00 with 40.00 already gone
            // elsewhere does not match a balance of 100.00.
            const bool isExact = credit.total == m_balance && credit.available == credit.total;
            // The first match ends the search. A single credit of 100.00 against a balance of
            // 80.00 is used for 80.00, and one of 50.00 for all its 50.00.
            if (m_credits.GetCount() == 1 || isExact)
                return Use(credit, std::min(m_balance, credit.available));
        }
    }
    void Clear(FormWinTag* window) {
        for (int32_t i = 0; i < m_credits.GetCount(); ++i) {
            const ARCreditItem& credit = *m_credits.GetCredit(i);
            // Credits that are not in use are skipped, so clearing an unused table does not count
            // as a change.
            if (IsNonZero(UsedOf(credit))) Use(credit, BalType_ZERO_DOLLAR);
        }
        TableReinit(FormWinGetObjRefHandle(window, kTable), 1);
        ShowTotals(window);
    }
    static void ShowTotals(FormWinTag* window) {
        FormWinRefreshObj(window, kCreditsUsed);
        FormWinRefreshObj(window, kBalance);
    }

    int64_t Answer(FormWinTag* window, FormEventType event, int16_t object) {
        if (event != kFormObjClick || object != kClear) return 0;
        Clear(window);
        return kClickHandled;
    }

    // --- The table ---

    static std::vector<TableField> Columns() {
        // The positions are counted from zero and kAmountToUse depends on them: the amount to use
        // is column 4. Moving a column means changing that constant too.
        return {
            {kFieldCheckColumn, 0, &CellAt<&Row::isUsed>, 1}, {kFieldDateShown, 0, &CellAt<&Row::date>},
            {kFieldTextShown, 0, &CellAt<&Row::number>},      {kFieldAmountShown, 0, &CellAt<&Row::amount>},
            {kFieldAmount, 0, &CellAt<&Row::used>},           {kFieldAmountShown, 0, &CellAt<&Row::left>}};
    }
    size_t RowCount() const { return size_t(m_credits.GetCount()); }
    Row RowAt(size_t index) const {
        const ARCreditItem& credit = *m_credits.GetCredit(int32_t(index));
        // The credit's line is opened for looking only, to get its date and the number of its
        // document.
        const TargType line(credit.lineRecNum, kFeatureLookOnly);
        Row row;
        row.date = line.GetDate();
        row.number = line.GetMaster().GetSourceDoc();
        row.amount = credit.total;
        row.used = UsedOf(credit);
        row.left = LeftOf(credit);
        row.isUsed = IsNonZero(row.used);
        return row;
    }

    bool MayUse(const ARCreditItem& credit, const BalType& amount, bool tells) const {
        constexpr int32_t kNegative = 1376, kMoreThanLeft = 1170, kMoreThanDue = 1188;
        // Only the increase is tested, since the amount already used is contained in neither
        // LeftOf nor m_balance. Raising 30.00 to 50.00 needs 20.00 more from the credit and from
        // the balance.
        const BalType more = amount - UsedOf(credit);
        const int32_t refusal = amount.IsNegative()     ? kNegative
                                : more > LeftOf(credit) ? kMoreThanLeft
                                : more > m_balance      ? kMoreThanDue
                                                        : 0;
        // With tells false the refusal is returned without a message.
        if (refusal && tells) KXWarnMsgO2(0, KX_HERE, refusal);
        return !refusal;
    }

    void Change(TevraTableTag* table, const ARCreditItem& credit, const BalType& amount) {
        constexpr uint64_t kAllColumns = ~uint64_t{0};
        // The link must be updated first, because RowAt reads it to rebuild the row, including the
        // tick and what is left.
        Use(credit, amount);
        *static_cast<Row*>(table->rowBuffer) = RowAt(size_t(table->currentRow));
        TableRedrawFields(table, kAllColumns, table->currentRow, true);
        ShowTotals(FormWinGetHandleFromTable(table));
    }

    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
        if (message == kTableIsEditable) return w >= m_credits.GetCount();
        const ARCreditItem* credit = m_credits.GetCredit(int32_t(table->currentRow));
        // A row with no credit behind it has nothing to check or change.
        if (!credit) return 0;
        const auto& row = *static_cast<const Row*>(table->rowBuffer);
        switch (message) {
            case kTableValidateCell: {
                const auto& info = *reinterpret_cast<const PopValidateInfo*>(w);
                // Nonzero refuses the value. Columns other than the amount to use are let through.
                return info.column == kAmountToUse &&
                       !MayUse(*credit, *reinterpret_cast<const BalType*>(l), info.mayShowMessages);
            }
            case kTableCellChanged:
                if (l == kAmountToUse) Change(table, *credit, row.used);
                return 0;
            // Ticking takes as much as both sides allow: with 40.00 due and 60.00 left, 40.00 is
            // used. Removing the tick gives the whole amount back.
            case kTableCheckClicked:
                Change(table, *credit,
                       row.isUsed ? std::min(m_balance, LeftOf(*credit)) : BalType_ZERO_DOLLAR);
                return 0;
            default:
                return 0;
        }
    }

    ARCreditsList& m_credits;
    CAppliedCreditsList& m_links;
    uint32_t m_charge;
    Util::TString m_customer, m_number;
    // A balance due of 70.00 with 30.00 of credits at the beginning gives 100.00 here; taking off
    // the 30.00 in use brings m_balance back to 70.00.
    BalType m_total, m_due;  // due without credits
    BalType m_used, m_balance;
    bool m_isChanged = false;
};

}  // namespace

// The credits list is changed in place through its links; true means that OK was pressed and a
// link has changed.
bool ReceivePaymentsDiscountCredits(HWND window, const ARDiscountCreditsInfoFromInvoice& info,
                                    ARCreditsList& credits) {
    return CreditsWindow(*info.GetInvoice(), credits).Choose(window);
}
