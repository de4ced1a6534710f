/*
 * Gathers the amounts of a payment run into one check per payee and lets the user number those
 * checks or leave the numbers to the program. CAssignCheckList keeps the checks in the order they
 * were added, with a map from the payee's record number to the position in that vector.
 * AssignCheckNumbers opens the window on the caller's own list, so typed numbers land there at
 * once, found by payee. OK is refused while a hand-numbered list has gaps or used numbers, and
 * cancelling empties the list.
 */
#include "src/paybills/assignchecknumbers.h"

#include <algorithm>
#include <charconv>
#include <cstring>
#include <set>

#include "host/documents/postingmodel/billpayment.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"
#include "src/framework/module.h"

// --- The list ---

void CAssignCheckList::AddCheck(const CName& payee, DateType32 date, const BalType& amount) {
    // The position offered to the map is the one that push_back fills next, so map and vector stay
    // in step. A payee who is already there keeps his check and its first date: 40 and then 60 for
    // him make one check of 100.
    const auto [place, isNew] = m_byPayee.emplace(payee.GetRecNum(), m_checks.size());
    if (isNew) m_checks.push_back({.date = date, .amount = {}, .payee = payee});
    m_checks[place->second].amount = m_checks[place->second].amount + amount;
}

// The pointer leads into m_checks, so don't keep it across AddCheck or Clear, which may move or
// drop the entries.
const AssignCheckEntry* CAssignCheckList::FindCheck(const CName& payee) const {
    const auto place = m_byPayee.find(payee.GetRecNum());
    return place == m_byPayee.end() ? nullptr : &m_checks[place->second];
}

void CAssignCheckList::SetPayeeCheckNumber(const CName& payee, const char* number) {
    const auto place = m_byPayee.find(payee.GetRecNum());
    if (place != m_byPayee.end()) Util::CopyText(m_checks[place->second].number, number);
}

// Replaces the amount where AddCheck would add to it, and creates no check: an unknown payee gives
// false and changes nothing.
bool CAssignCheckList::UpdateCheck(const CName& payee, DateType32 date, const char* number,
                                   const BalType& amount) {
    const auto place = m_byPayee.find(payee.GetRecNum());
    if (place == m_byPayee.end()) return false;
    AssignCheckEntry& check = m_checks[place->second];
    check.date = date;
    check.amount = amount;
    Util::CopyText(check.number, number);
    return true;
}

int64_t CAssignCheckList::GetHighestCheckNumber() const {
    int64_t highest = -1;
    for (const AssignCheckEntry& check : m_checks) {
        const char* end = check.number + std::strlen(check.number);
        int64_t number = -1;
        // A number counts only if parsing reaches the end of the text, so "12A" is passed over. An
        // empty text or one too large for 64 bits also gets to the end, but leaves number at -1,
        // which can't raise highest.
        if (std::from_chars(check.number, end, number).ptr == end) highest = std::max(highest, number);
    }
    return highest;
}

// --- Its window ---

namespace {

constexpr int16_t kLayout = 3300, kByUser = 3303, kTable = 3306, kAccount = 3304, kByProgram = 3302;

class AssignCheckNumbersWindow : SmallWindow<AssignCheckNumbersWindow> {
    friend class SmallWindow<AssignCheckNumbersWindow>;

  public:
    AssignCheckNumbersWindow(CAssignCheckList& checks, const CAccnt& account)
        : m_checks(checks), m_account(account) {}

    bool Run(FormWinTag* parent) {
        int16_t button = kObjCancel;
        FormWinCreate(GetTabrixInstance(), kLayout, &Procedure, nullptr, FormWinGetWindow(parent), this, 1,
                      &button,
                      {{kAccount, kFieldElementShown, &m_account},
                       {kByProgram, kFieldRadio, &m_choice},
                       {kByUser, kFieldRadio, &m_choice},
                       {kTable, FieldEntry::Table(0, &RowsProcedure)}});
        return button == kObjOk;
    }
    // Who leaves all of them empty leaves them to the program.
    bool AreTyped() const {
        return m_choice == kByUser && !std::ranges::all_of(m_checks.GetList(), &HasNoNumber);
    }

  private:
    using Row = AssignCheckEntry;
    static std::vector<TableField> Columns() {
        return {{kFieldText, &CellAt<&Row::number>},
                {kFieldDateShown, &CellAt<&Row::date>},
                {kFieldElementShown, &CellAt<&Row::payee>},
                {kFieldAmountShown, &CellAt<&Row::amount>}};
    }
    static bool HasNoNumber(const Row& check) { return !*check.number; }
    size_t RowCount() const { return m_checks.GetList().size(); }
    Row RowAt(size_t row) const { return m_checks.GetList()[row]; }

    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t, int64_t) {
        if (message == kTableCellChanged) {
            // RowAt hands out copies, so what was typed into the row buffer must be carried into
            // the list, with the payee as the key.
            const auto& typed = *static_cast<const Row*>(table->rowBuffer);
            m_checks.SetPayeeCheckNumber(typed.payee, typed.number);
        }
        return 0;
    }

    int64_t Answer(FormWinTag* window, FormEventType event, int16_t object) {
        if (event == kFormFirstObj) return kTable;
        if (event == kFormDataChanged) FormWinSetObjEnabled(window, kTable, m_choice == kByUser);
        // Numbers are checked only when OK is clicked and at least one was typed by hand.
        const bool isRefused =
            event == kFormObjClick && object == kObjOk && AreTyped() && !ValidateAssignedCheckNumbers(window);
        return isRefused ? kClickHandled : 0;
    }

    // Each check needs a number of its own, or none is written by hand.
    bool ValidateAssignedCheckNumbers(FormWinTag* window) const {
        constexpr int32_t kNumberUsed = 30401, kNoNumber = 30406;
        const std::vector<Row>& rows = m_checks.GetList();
        const auto empty = std::ranges::find_if(rows, &HasNoNumber), used = FindUsedNumber();
        // Both searches return positions in the same list, where end() is the greatest, so the
        // smaller one is the first row to correct. An empty row 1 and a used number in row 2 bring
        // the message about row 1.
        const auto refused = std::min(empty, used);
        if (refused == rows.end()) return true;
        refused == used ? KXWarnMsgO(0, KX_HERE, kNumberUsed, false, used->number)
                        : KXWarnMsgO(0, KX_HERE, kNoNumber, false, empty->payee.GetQualifiedName());
        TableSelectRow(FormWinGetObjRefHandle(window, kTable), refused - rows.begin(), 0, 0, 1);
        return false;
    }

    // A payment that is never saved knows which numbers the account has used.
    std::vector<Row>::const_iterator FindUsedNumber() const {
        const std::vector<Row>& rows = m_checks.GetList();
        CBillPmtCheck* check = nullptr;
        auto confirm = std::make_unique<TXNConfirm>();
        if (FAILED(CBillPmtCheck::Create(confirm.get(), &check))) return rows.end();
        confirm.release();  // the check's from now on
        check->SetAccount(m_account);
        std::set<std::string> typed;
        const auto used = std::ranges::find_if(rows, [&](const Row& row) {
            // Repeats are looked for only in texts with a digit, so one without digits may stand
            // on several rows if the check accepts it. Of two rows with "101" the later is
            // refused, as insert fails there.
            const bool isRepeated =
                std::strpbrk(row.number, "0123456789") && !typed.insert(row.number).second;
            return isRepeated || FAILED(check->SetDocNum(row.number)) || FAILED(check->ValidateDocNum());
        });
        check->Destroy();
        return used;
    }

    CAssignCheckList& m_checks;
    CAccnt m_account;
    int16_t m_choice = kByUser;
};

}  // namespace

bool AssignCheckNumbers(FormWinTag* parent, CAssignCheckList* checks, const CAccnt& account, bool* areTyped) {
    AssignCheckNumbersWindow window(*checks, account);
    const bool isAccepted = window.Run(parent);
    *areTyped = isAccepted && window.AreTyped();
    // The window wrote into the caller's list while it was open, so a cancelled run must empty it.
    // Numbers typed before switching to the program stay in an accepted list; areTyped tells
    // whether they count.
    if (!isAccepted) checks->Clear();
    return isAccepted;
}
