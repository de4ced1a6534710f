// Storing and deleting a transaction: one database transaction, told to every window before and after.

#include <algorithm>
#include <unordered_map>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/accountamounts.h"
#include "host/books/postingkernel/balancechanges.h"
#include "host/books/postingkernel/claims.h"
#include "host/books/postingkernel/documentorder.h"
#include "host/books/postingkernel/followup.h"
#include "host/books/postingkernel/formerlinks.h"
#include "host/books/postingkernel/hiddenlines.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/namestory.h"
#include "host/books/postingkernel/numbermoves.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/proposals.h"
#include "host/books/postingkernel/revaluations.h"
#include "host/books/postingkernel/settlement.h"
#include "host/books/postingkernel/stockmoves.h"
#include "host/books/postingkernel/storedtable.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/storekernel/changelog.h"
#include "host/books/storekernel/refusal.h"

namespace {

// Never freed, since the schemas below are handed a bare pointer into it; the characters of a
// temporary string would be gone at the end of that statement.
const char* Keep(std::string text) {
    return (new std::string(std::move(text)))->c_str();
}

// The columns after the id come from MasterTable(), which StoreMaster writes the row with too. The
// indexes with a WHERE hold just the rows that satisfy it and so stay small.
const CompanySchema kMasters(
    Keep("CREATE TABLE IF NOT EXISTS master(id INTEGER PRIMARY KEY" + MasterTable().Declarations() + ")"),
    MasterTable().SchemaColumns(),
    "CREATE INDEX IF NOT EXISTS master_view ON master(view, date, id);"
    "CREATE INDEX IF NOT EXISTS master_document ON master(view, date, documentOrder, id);"
    "CREATE INDEX IF NOT EXISTS master_sub_build ON master(finalAssembly) WHERE finalAssembly > 0;"
    "CREATE INDEX IF NOT EXISTS master_credited ON master(creditedInvoice) WHERE creditedInvoice > 0;"
    "CREATE INDEX IF NOT EXISTS master_to_send ON master(date, id) WHERE toBeSent = 1 OR toBeMailed = 1");

// The lines of a transaction lie together, so that it is read in one go. Before line 0 stand
// the hidden ones (hiddenlines.h).
const CompanySchema kLines(
    Keep("CREATE TABLE IF NOT EXISTS line(id INTEGER NOT NULL, "
         "master INTEGER NOT NULL REFERENCES master(id) ON DELETE CASCADE, place INTEGER NOT NULL" +
         LineTable().Declarations() + ", PRIMARY KEY(master, place)) WITHOUT ROWID"),
    LineTable().SchemaColumns(),
    "CREATE UNIQUE INDEX IF NOT EXISTS line_id ON line(id);"
    "DROP INDEX IF EXISTS line_account;"
    "DROP INDEX IF EXISTS line_posted;"
    "CREATE INDEX IF NOT EXISTS line_on_account ON line(account, date, cleared, amount, posted) "
    "WHERE posted;"
    "CREATE INDEX IF NOT EXISTS line_unreconciled ON line(account, date) WHERE posted AND cleared <> 2;"
    "CREATE INDEX IF NOT EXISTS line_finance_charge ON line(name, account, date) WHERE financeCharge = 1;"
    "CREATE INDEX IF NOT EXISTS line_item ON line(item, date) WHERE item IS NOT NULL;"
    "CREATE INDEX IF NOT EXISTS line_landed ON line(item, date) WHERE landedCost > 0;"
    "CREATE INDEX IF NOT EXISTS line_reserved ON line(item, date) WHERE view = 29 AND NOT posted;"
    "CREATE INDEX IF NOT EXISTS line_source ON line(account, view, date, master) WHERE place = 0;"
    "CREATE INDEX IF NOT EXISTS line_to_print ON line(view, date) WHERE place = 0 AND toBePrinted;"
    "CREATE INDEX IF NOT EXISTS line_linked ON line(linkedLine) WHERE linkedLine > 0;"
    "CREATE INDEX IF NOT EXISTS line_billable ON line(name, date) WHERE billable = 0;"
    "CREATE INDEX IF NOT EXISTS line_billed_cost ON line(billedCost) WHERE billedCost > 0;"
    "CREATE INDEX IF NOT EXISTS line_paid_time ON line(master) WHERE fromTime = 1;"
    "CREATE INDEX IF NOT EXISTS line_document ON line(document) WHERE place = 0 AND document IS NOT NULL;"
    "CREATE INDEX IF NOT EXISTS line_date ON line(date) WHERE place = 0;"
    "CREATE INDEX IF NOT EXISTS line_kind ON line(view, date) WHERE place = 0;"
    "CREATE INDEX IF NOT EXISTS line_of_name ON line(name, account, date) WHERE posted AND name IS NOT NULL;"
    "CREATE INDEX IF NOT EXISTS line_name ON line(name, date) WHERE place = 0;"
    "CREATE INDEX IF NOT EXISTS line_named_later ON line(name, date) WHERE place > 0 AND name IS NOT NULL "
    "AND view NOT IN (4, 5, 6, 27) AND (view <> 2 OR linkedLine = 0);"  // namestory.cpp says why
    "CREATE INDEX IF NOT EXISTS line_amount ON line(foreignAmount) WHERE place = 0");

// A static inside a function is made on first use, so a FollowUpOfRecording that is a global of
// another file can register before the globals of this one are made.
std::vector<FollowUp>& FollowUps() {
    static std::vector<FollowUp> all;
    return all;
}

std::vector<FollowUp>& QuestionsOfFollowUps() {
    static std::vector<FollowUp> all;
    return all;
}

}  // namespace

// Either may be null and is then left out, so that those who run through the lists can call what
// they find without a test.
FollowUpOfRecording::FollowUpOfRecording(FollowUp followUp, FollowUp isAllowed) {
    if (followUp) FollowUps().push_back(followUp);
    if (isAllowed) QuestionsOfFollowUps().push_back(isAllowed);
}

// Stops at the first that says no; yes when nobody has registered a question. As in RunFollowUps,
// a null `previous` stands for a new transaction and a null `changed` for a deletion.
bool MayOthersFollow(const TransTag* previous, const TransTag* changed) {
    return std::ranges::all_of(QuestionsOfFollowUps(), [&](FollowUp ask) { return ask(previous, changed); });
}

// One save or deletion, step by step.
class Recording {
  public:
    // Keeps references. Where a caller passes `{}`, that empty function is a temporary, so the
    // Recording must not outlive the statement that makes it.
    Recording(TransTag& trans, TEditTag* edit, const std::function<void()>& alongside)
        : m_trans(trans), m_edit(edit), m_alongside(alongside) {}

    // The checks come before any window hears of the save. kTransRecorded is told even when
    // storing failed, to close what kTransRecording opened; the figures are told only after a
    // store that went through.
    bool Save() {
        if (!IsBalanced() || !ReadPrevious()) return false;
        if (m_previous) Tell(kTransChanging);
        Tell(kTransRecording);
        bool isStored = StoreOrTakeBack();
        if (isStored && m_previous) {
            Tell(kTransChanged);
            Tell(kTransChangedToo);
        } else if (isStored) {
            Tell(kTransStored);
        }
        if (isStored) m_links.TellLines(RecNum());
        Tell(kTransRecorded);
        if (isStored) TellFigures();
        return isStored;
    }

    // A transaction without a number passes ReadPrevious but has nothing stored, hence the second
    // question.
    bool Delete() {
        if (!ReadPrevious() || !m_previous) return false;
        Tell(kTransChanging);
        Tell(kTransDeleting);
        if (!Erase()) return false;
        m_edit = nullptr;  // so that the window that deleted it moves on like every other
        Tell(kTransDeleted);
        m_links.TellLines(RecNum());
        TellFigures();
        return true;
    }

    // As if it were saved, or deleted; nothing of it stays.
    uint32_t FindFirstCostChanged(bool isDeletion) {
        // Never committed, so its end undoes what was written. In memory the transaction keeps the
        // numbers drawn here, which is why FirstCostChangedBy hands over a copy.
        const WriteTransaction trial;
        if (!trial.IsOpen() || !ReadPrevious()) return UINT32_MAX;
        if (m_previous) Count(*m_previous, -1);
        if (isDeletion) {
            Sql("DELETE FROM master WHERE id = ?").With(RecNum()).Run();
        } else if (!StoreWithStock()) {
            return UINT32_MAX;
        }
        m_stock.Store(isDeletion ? nullptr : &m_trans, m_balances);
        return m_stock.GetFirstFollowed();
    }

  private:
    MasterType& Master() { return *m_trans.m_master; }
    uint32_t RecNum() { return Master().GetRecNum(); }

    // The number is read at the moment of telling: for a new transaction kTransRecording still
    // carries 0, kTransStored the number it got. `previous` belongs to this Recording, so a
    // listener must not keep the pointer.
    void Tell(TransChangeKind kind) {
        CNotifyDataTransChanged data;
        data.kind = kind;
        data.edit = m_edit;
        data.trans = &m_trans;
        if (kind == kTransChanged || kind == kTransChangedToo) data.previous = m_previous.get();
        data.recNum = RecNum();
        data.view = Master().GetView();
        CNotify<CNotifyDataTransChanged>::NotifyAll(&data);
    }

    void TellFigures() {
        m_stock.Tell(m_trans);
        m_balances.Tell();
        m_links.TellBalances();
    }

    // Debits equal credits, and all of it is on an account.
    bool IsBalanced() {
        // Debits and credits carry opposite signs: 100, -60 and -40 add up to 0 and pass. A line
        // of no amount may do without an account.
        BalType sum = BalType_ZERO_DOLLAR;
        for (auto& line : m_trans.m_lines) {
            if (IsNonZero(line->GetAmount()) && line->GetAccnt().IsNotValid())
                return RefuseSave("One of its amounts has no account.");
            sum = sum + line->GetAmount();
        }
        return (IsZero(sum) && !sum.IsError()) || RefuseSave("Its debits and credits are not equal.");
    }

    // Refuses when the transaction is not there any more, or somebody has stored it since it was read.
    bool ReadPrevious() {
        // A new one has nothing stored: m_previous stays null, which the later steps take as the
        // sign that it is new.
        if (!RecNum()) return true;
        auto previous = std::make_unique<TransTag>();
        TransTag* read = previous.get();
        if (!TransTag::ReadTrans(RecNum(), &read)) return RefuseSave("Somebody has deleted it meanwhile.");
        m_previous = std::move(previous);
        // m_dropped points into m_previous, so both are renewed together. Store reads a second
        // time, and that frees the lines of the first reading.
        m_dropped.clear();
        for (auto& line : m_previous->m_lines) m_dropped[line->m_recNum] = line.get();
        return m_previous->GetTarget(0)->GetWriteCount() == m_trans.GetTarget(0)->GetWriteCount() ||
               RefuseSave("It was changed meanwhile, in another window or by another user.");
    }

    // When the company file refuses, the transaction gets back the numbers that it had.
    bool StoreOrTakeBack() {
        struct Numbers {
            uint32_t recNum;
            int32_t writeCount, number;
        };
        std::vector<Numbers> before;
        for (auto& line : m_trans.m_lines) {
            before.push_back({line->m_recNum, line->GetWriteCount(), line->GetTargNum()});
        }
        uint32_t recNum = RecNum();
        if (Store()) {
            // What was just stored now counts as read. Otherwise a second save of this object
            // would take the mark set in the first for a new wish of the user, and overwrite what
            // a reconciliation marked in between.
            for (auto& line : m_trans.m_lines) line->m_clearedAsRead = line->GetCleared();
            return true;
        }
        // A new transaction goes back to 0, so that another try stores it as new. The lines below
        // are restored by position, so nothing within Store may add, remove or reorder them.
        Master().SetRecNum(recNum);
        for (size_t n = 0; n < before.size(); ++n) {
            m_trans.m_lines[n]->m_recNum = before[n].recNum;
            m_trans.m_lines[n]->SetWriteCount(before[n].writeCount);
            m_trans.m_lines[n]->SetTargNum(before[n].number);
        }
        return false;
    }

    // Another program may have counted the stock anew meanwhile, and with it the costs on these lines: what
    // is taken back must be what the balances hold now.
    bool ReadPreviousAgain() { return !m_previous || ReadPrevious(); }

    bool Store() {
        // Asked before this save opens its own write, so that it tells of an outer one. A save
        // within another write doesn't depend on the proposal.
        const bool isFollowUp = CompanyFile::Current()->IsWriting();
        WriteTransaction write;
        if (!ReadPreviousAgain() || (!isFollowUp && !ProposalOfSave::IsLeft())) return false;
        // The old figures come off here and the new ones are added later, so that balances move by
        // the difference: from 100 to 120 is -100 and +120, thus 20.
        if (m_previous) Count(*m_previous, -1);
        if (!StoreWithStock()) return false;
        // Sums up stored lines, so the new ones must be in the table by now; and it adds hidden
        // lines to m_balances, which therefore are stored further down.
        TakeBackOnNextDay(m_previous.get(), m_trans, m_balances);
        Note(m_previous ? kTransChanged : kTransStored);
        StoreStock(&m_trans);
        m_balances.Store();
        m_links.Store(RecNum());
        if (m_alongside) m_links.RunAlongside(m_alongside);
        // Before the commit, so that a follow-up that refuses takes the whole save back with it,
        // including what was written alongside.
        return RunFollowUps(&m_trans) && write.Commit();
    }

    // Shared by a real save and the trial. The master goes first because the lines refer to it,
    // and the lines get their numbers and dates before they are stored. After false the write is
    // half done, and the caller must not commit it.
    bool StoreWithStock() {
        TakeNumbers();
        StoreMaster();
        NoteImpliedQuantities(m_trans);
        CompleteLines();
        if (!AreOrdersStillLeft(m_previous.get(), m_trans)) return false;
        m_stock.Add(m_trans, 1);
        if (!m_previous) m_stock.StoreNew(m_trans);
        StoreLines();
        return true;
    }

    bool Erase() {
        WriteTransaction write;
        if (!ReadPreviousAgain()) return false;
        for (int32_t n = 0; n <= m_previous->GetNumTargets(); ++n)
            m_links.LineIsDropped(*m_previous->GetTarget(n));
        // Reads the hidden lines of this transaction, so it must run before the next step removes
        // them. That step is needed besides the delete, because their amounts must come off the
        // balances too.
        KeepWorthOfMoney(*m_previous, m_balances);
        RemoveHiddenLines(RecNum(), m_balances);
        Sql("DELETE FROM master WHERE id = ?").With(RecNum()).Run();
        // Sums up what is left in the table, so the deleted lines must be gone from it first.
        FitOtherRevaluations(*m_previous, m_balances);
        Note(kTransDeleted);
        Count(*m_previous, -1);
        StoreStock(nullptr);
        m_balances.Store();
        m_links.Store(RecNum());
        if (!RunFollowUps(nullptr)) return false;
        DropFormerLinks(RecNum());
        return write.Commit();
    }

    // Discounts are fitted first, and the first refusal ends it. `saved` is null after a deletion,
    // m_previous for a new transaction.
    bool RunFollowUps(const TransTag* saved) {
        return m_links.FitDiscounts(RecNum()) &&
               std::ranges::all_of(FollowUps(), [&](FollowUp run) { return run(m_previous.get(), saved); });
    }

    // Takes off, with -1, what was stored before. The +1 of a save is spread out instead: the
    // stock gets it in StoreWithStock, the numbers and balances in StoreStock.
    void Count(const TransTag& trans, int sign) {
        m_balances.Add(trans, sign);
        m_stock.Add(trans, sign);
        m_numbers.Add(trans, sign);
    }

    // The costs of goods sold have their final amounts only when the stock was counted anew.
    void StoreStock(TransTag* saved) {
        if (saved) m_numbers.Add(*saved, 1);
        m_stock.Store(saved, m_balances);
        m_numbers.Store();
        if (saved) m_balances.Add(*saved, 1);
    }

    void Note(TransChangeKind kind) {
        NoteChange({ChangeOf::kTransaction, kind, Master().GetView(), RecNum()});
    }

    // Transactions and lines draw their numbers from one counter, so that either can be handed over where the
    // other is read.
    void TakeNumbers() {
        uint32_t wanted = RecNum() ? 0 : 1;
        for (auto& line : m_trans.m_lines) wanted += m_dropped.contains(line->m_recNum) ? 0 : 1;
        if (wanted) m_nextNumber = NextCompanyNumber("transaction", wanted);
    }

    void StoreMaster() {
        uint32_t now = GetKXRealSystemTime();
        // Settled before the number is drawn; afterwards RecNum() can't tell a new transaction
        // from a changed one.
        const bool isNew = !RecNum();
        if (isNew) {
            Master().SetRecNum(m_nextNumber++);
            Master().SetTimestamp(now);
        }
        Master().SetModTime(now);
        if (m_previous) KeepVersion(*m_previous);
        Master().SetDocumentOrder(DocumentOrder(m_trans.m_lines[0]->GetDocument()).c_str());
        // Documents may have come or gone since the transaction was read.
        if (m_previous) Master().SetHasAttachments(m_previous->GetMaster()->GetHasAttachments());
        Sql store(MasterTable().Store());
        store.With(RecNum());
        MasterTable().Write(Master(), store);
        if (store.Run()) StoreAuthor(RecNum(), isNew);
    }

    void CompleteLines() {
        // Stands in for the stored line where there is none. The tests below compare its address,
        // not its content.
        const TargType none;
        for (int32_t place = 0; place <= m_trans.GetNumTargets(); ++place) {
            TargType& line = *m_trans.m_lines[place];
            // What is found is struck from m_dropped at the end of the round. If 11, 12 and 13
            // were stored and 11 and 13 come back, 12 is left, and StoreLines reports it as
            // dropped.
            auto found = m_dropped.find(line.m_recNum);
            const TargType& stored = found == m_dropped.end() ? none : *found->second;
            if (&stored == &none) line.m_recNum = m_nextNumber++;
            CompleteLine(line);
            line.SetAccntAmount(AmountOnAccount(line, stored));
            if (&stored != &none) KeepClearedState(stored, line);
            // The source line counts every save: by it others see that the transaction was changed.
            if (place == 0 || line != stored) line.SetWriteCount(line.GetWriteCount() + 1);
            m_links.LineIsSaved(stored, line);
            if (&stored != &none) m_dropped.erase(found);
        }
    }

    // A reconciliation may have marked the line since it was read. On another account it has never been seen.
    static void KeepClearedState(const TargType& stored, TargType& line) {
        // A mark that wasn't touched since reading yields to the stored one; a changed mark
        // stands. The move to another account is looked at last, so that it overrides both.
        if (line.GetCleared() == line.m_clearedAsRead) line.SetCleared(stored.GetCleared());
        if (line.GetAccnt() != stored.GetAccnt() && IsNonZero(line.GetAmount())) line.SetCleared(kNotCleared);
    }

    // Answers the place after them.
    int32_t AddLines(const char* statement, int32_t first, int32_t count) {
        // Fills one statement with `count` rows, so it must have places for exactly that many.
        // Each row starts with number, master and place, then come the columns of LineTable().
        Sql store(statement);
        store.Restart();
        for (int32_t n = 0; n < count; ++n) {
            int position = LineTable().GetFirstPosition(n);
            store.Bind(position++, m_trans.m_lines[first + n]->m_recNum);
            store.Bind(position++, RecNum());
            store.Bind(position, first + n);
            LineTable().Write(*m_trans.m_lines[first + n], store, n);
        }
        store.Run();
        return first + count;
    }

    void StoreLines() {
        // Hidden lines, at places below 0, stay. The others go before any is added, since the
        // place is part of the primary key and may have shifted.
        if (m_previous) Sql("DELETE FROM line WHERE master = ? AND place >= 0").With(RecNum()).Run();
        const int32_t count = m_trans.GetNumTargets() + 1;
        int32_t place = 0;
        while (count - place >= LineTable().kSome)
            place = AddLines(LineTable().AddSome(), place, LineTable().kSome);
        while (place < count) place = AddLines(LineTable().Add(), place, 1);
        for (const auto& [recNum, line] : m_dropped) m_links.LineIsDropped(*line);
    }

    // View, date and posting are copied from the master onto each line, where the indexes of
    // `line` can use them without a look at `master`.
    void CompleteLine(TargType& line) {
        line.m_masterRecNum = RecNum();
        line.SetView(Master().GetView());
        line.SetDate(Master().GetDate());
        line.SetIsPosted(Master().Posts());
        line.SetIsLot(m_hasLots);
        if (!line.GetTargNum()) line.SetTargNum(int32_t(line.m_recNum - RecNum()));
    }

    TransTag& m_trans;
    TEditTag* m_edit;
    const std::function<void()>& m_alongside;
    std::unique_ptr<TransTag> m_previous;  // as stored before this save; null for a new transaction
    // Lines of m_previous, by number; after storing only those that are not there any more.
    std::unordered_map<uint32_t, const TargType*> m_dropped;
    uint32_t m_nextNumber = 0;
    // These three gather differences through the whole operation, so a Recording is good for one
    // save or deletion; a second would count them again.
    BalanceChanges m_balances;
    StockMoves m_stock;
    NumberMoves m_numbers;
    const bool m_hasLots = PrefGetPrefHandle() && NumberPrefs().GetLotNumberTracking();
    Settlement m_links;
};

// At least one of the two must be given. With `changed` null, a copy of `previous` is deleted on
// trial; otherwise a copy of `changed` is saved on trial.
uint32_t FirstCostChangedBy(const TransTag* previous, const TransTag* changed) {
    TransTag trans;
    trans.CopyFrom(changed ? changed : previous);
    return Recording(trans, nullptr, {}).FindFirstCostChanged(!changed);
}

int32_t TransTag::Record(TEditTag* edit, int32_t, void*) {
    return RecordWith(edit, {});
}
// Answers 1 when stored, else 0. `alongside` may be empty; otherwise it runs within the same write
// and is committed or undone with the transaction.
int32_t TransTag::RecordWith(TEditTag* edit, const std::function<void()>& alongside) {
    return Recording(*this, edit, alongside).Save() ? 1 : 0;
}
bool TransTag::Delete(TEditTag* edit) {
    return Recording(*this, edit, {}).Delete();
}
