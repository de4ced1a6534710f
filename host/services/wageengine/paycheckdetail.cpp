/*
 * Lets the user edit a working copy of a paycheck's detail and writes it back in one step. The
 * plain fields are bound directly to members of the copy, while table edits arrive through
 * AnswerTable, which also keeps the net up to date. Both ways set m_hasChanged, which the escape
 * question and Store consult.
 */
#include "host/services/wageengine/paycheckdetail.h"

#include "host/books/catalogmodel/name.h"
#include "host/documents/postingmodel/paycheck.h"
#include "host/screen/listwindows/itemtable.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/escapequestion.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"
#include "host/services/wageonline/wageonline.h"
#include "host/services/wagestrings/wagestrings.h"

namespace {

class DetailWindow : public SmallWindow<DetailWindow> {
  public:
    // A line count that differs from the paycheck's own marks the detail as proposed, so that
    // Store writes it even if the user touches nothing: 0 lines in the paycheck and 3 proposed
    // give true.
    explicit DetailWindow(CPaycheck& paycheck) : m_paycheck(paycheck), m_detail(paycheck.ProposeDetail()) {
        m_isProposed = m_detail.lines.size() != paycheck.GetDetail().lines.size();
    }

    void Run(FormWinTag* parent) {
        // The window is given the addresses of members, so this object has to outlive it.
        FormWinCreate(GetKXPInstance(), kLayout, &Procedure, nullptr, FormWinGetWindow(parent), this, 1,
                      nullptr,
                      {{kPeriodFrom, kFieldDate, &m_detail.periodBegin},
                       {kPeriodThrough, kFieldDate, &m_detail.periodEnd},
                       {kHours, kFieldHours, &m_detail.hours},
                       {kTable, FieldEntry::Table(0, &TableProcedure)},
                       {kNet, kFieldAmountShown, &m_net}});
    }

    int64_t Answer(FormWinTag* window, FormEventType event, int16_t object) {
        // The escape question sees each event first; only what it leaves unanswered reaches the
        // switch.
        const auto answer = m_escape.Answer(
            window, event, [this] { return m_hasChanged; }, [this] { return Store(); });
        if (answer) return *answer;
        switch (event) {
            case kFormCreate:
                FormWinSetObjTitle(window, kEmployee, m_paycheck.GetName().GetName());
                return 0;
            case kFormIsEditable:
                return PSRestrictPaycheck(m_paycheck.GetTEditHandle());
            case kFormDataChanged:
                m_hasChanged = true;
                return 0;
            case kFormObjClick:
                // After a failed Store the click counts as handled, so that the default action of
                // OK does not follow.
                return object == kObjOk && !Store() ? kClickHandled : kClickDefault;
            default:
                return 0;
        }
    }

    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
        if (message == kTableDescribe)
            return TableSetOffsets(
                table, {{kFieldElement, &CellAt<&Row::item>}, {kFieldAmount, &CellAt<&Row::amount>}});
        // The edited row is put back before the rest runs, because both AnswerRows and the net
        // work on m_detail.lines. An amount without a figure stays without one.
        if (message == kTableCellChanged) {
            Row& row = *static_cast<Row*>(table->rowBuffer);
            if (row.amount.HasFigure()) row.amount = Qnty2Bal(row.amount);  // in cents, as it will be paid
            m_detail.lines[size_t(w)] = row;
        }
        const int64_t answer = AnswerRows<Row>(m_detail.lines, table, message, w, l);
        // The net comes after AnswerRows, since deleted rows leave the lines only there. A
        // deletion answered with 0 touches neither the net nor the flag.
        if (message == kTableCellChanged || (message == kTableDeleteRows && answer)) {
            m_hasChanged = true;
            m_net = m_detail.Net();
            FormWinRefreshObj(FormWinGetHandleFromTable(table), kNet);
        }
        return answer;
    }

  private:
    using Row = PaycheckDetail::Line;
    static constexpr int16_t kLayout = 31500, kEmployee = 1, kNet = 6, kPeriodFrom = 2, kPeriodThrough = 3,
                             kHours = 4, kTable = 5;

    // With nothing proposed and nothing changed, this succeeds without writing. After a failure,
    // HandlePayrollServiceErrors gets the first chance to tell the user, and the plain warning
    // follows only if it declined and the paycheck has a text for the code.
    bool Store() {
        const HRESULT result = m_isProposed || m_hasChanged ? m_paycheck.SetDetail(m_detail) : kOk;
        char text[CTransaction::kErrorTextSize];
        if (FAILED(result) && !HandlePayrollServiceErrors(result) && m_paycheck.GetErrorText(result, text))
            KXWarnMsgO(0, KX_HERE, text);
        return SUCCEEDED(result);
    }

    CPaycheck& m_paycheck;
    PaycheckDetail m_detail;
    // Computed from m_detail, so it must stay declared after it.
    BalType m_net = m_detail.Net();
    bool m_isProposed = false;  // its lines are those of the last one
    bool m_hasChanged = false;
    EscapeQuestion m_escape;
};

}  // namespace

void KXPReviewPaycheck(FormWinTag* window, CPaycheck* paycheck) {
    // The temporary lives until Run returns, so Run may not return while the window is still open.
    DetailWindow(*paycheck).Run(window);
}
