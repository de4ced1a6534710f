/*
 * Lets a credit pay a charge by way of a two-line journal entry, and keeps such entries in step
 * with both. TransferCredit records the entry and hands back two links: from the credit to the
 * entry's first line, and from its second line to the charge. The caller has to store them. When a
 * credit or a charge is recorded again, the entry is resized or deleted, and what a deleted one
 * paid is kept in the table taken_back. BringAgain makes new entries from those rows once both
 * sides have open amounts again. The state is shared through the company file's tables line,
 * applied and taken_back.
 */
#include "host/documents/postingmodel/transferofcredits.h"

#include <algorithm>
#include <set>

#include "host/books/commonkit/switches.h"
#include "host/books/postingkernel/followup.h"
#include "host/books/postingkernel/formerlinks.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/arcredits.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/multiusermessages.h"

bool CTransferOfCredits::IsTransferOfCreditsApplicable() {
    return KillSwitchHelper::IsFeatureEnabled("TransferOfCredits", "Enabled");
}

// Looks at both ends of such a link, so it is true for the credit's transaction and for the entry
// that took from it. The paid charge alone doesn't count, as TransferCredit gives its link another
// type.
bool CTransferOfCreditsCaller::IsTransferOfCreditsApplied(uint32_t recNum) {
    Sql linked(
        "SELECT 1 FROM line WHERE master = ?1 AND "
        "(EXISTS(SELECT 1 FROM applied WHERE credit = line.id AND type = ?2) OR "
        "EXISTS(SELECT 1 FROM applied WHERE charge = line.id AND type = ?2))");
    return linked.With(recNum, kLinkCreditTransfer).Next();
}

// Locks each credit in use and stops at the first that can't be locked, after telling the user.
// Locks taken before that one aren't released here. With no credit in use it succeeds.
bool CTransferOfCreditsCaller::Apply(ARCreditsList& credits, CTransaction* transaction) {
    for (int32_t i = 0; ARCreditItem* credit = credits.GetCredit(i); ++i) {
        LockReturnInfoType info;
        if (!credit->inUse || credits.LockCredit(*credit, &info)) continue;
        transaction->GetConfirm()->Tell(MU_TxInTblInUseMsg(kTableOfCredits).GetText());
        return false;
    }
    return true;
}

namespace {

// What entries had paid that are gone, as they had nothing to bring any more.
const CompanySchema kFormerEntries(
    "CREATE TABLE IF NOT EXISTS taken_back(credit INTEGER NOT NULL, charge INTEGER NOT NULL, "
    "type INTEGER NOT NULL, amount INTEGER NOT NULL, PRIMARY KEY(credit, charge)) WITHOUT ROWID");

}  // namespace

// At the credit's own rate: what that differs from the invoice's, their link posts.
bool TransferCredit(const TargType& credit, const TargType& charge, const AppliedAmount& wanted,
                    DateType32 date, std::vector<AppliedAmount>& links) {
    constexpr int16_t kTexts = 30501, kOfOtherJob = 1, kOfPrepayment = 2;
    TransTag entry;
    TransTag* lines = &entry;
    // Both lines must be stored already, since the links name them by record number. The 1 is the
    // highest line index and makes two lines.
    if (!credit.GetRecNum() || !charge.GetRecNum() || !SetTotTargets(&lines, 1)) return false;
    MasterType& master = *entry.GetMaster();
    master.SetView(TVIEW_GENJRNL);
    // Without a date the entry takes the later of the two, so it comes before neither the credit
    // nor the charge.
    master.SetDate(date.AsULong() ? date : std::max(credit.GetDate(), charge.GetDate()));
    master.SetCurrency(credit.GetMaster().GetCurrency());
    master.SetExchangeRate(credit.GetMaster().GetExchangeRate());
    const bool isPrepaid = credit.GetAccnt().IsSpecial(KxEnumerations::kSpecialCustomerPrepayments);
    Util::TString memo;
    memo.FormatParams(HostText(kTexts, isPrepaid ? kOfPrepayment : kOfOtherJob),
                      TitleOfTransaction(charge.GetMasterRecNum()),
                      credit.GetName().GetQualifiedName().c_str());
    for (const TargType* side : {&credit, &charge}) {
        TargType& line = *entry.GetTarget(side == &credit ? 0 : 1);
        line.SetAccnt(side->GetAccnt());
        line.SetName(side->GetName());
        line.SetStrMemo(memo);
        // The signs are the reverse of the lines they settle. For 30, the credit's side gets 30
        // and uses up the credit, and the charge's side gets -30 and pays the charge.
        line.SetAllAmounts(side == &credit ? wanted.amount : -wanted.amount);
    }
    if (!entry.Record(nullptr)) return false;
    // The pair is in force again, so its kept row must go, or BringAgain could use it a second
    // time.
    Sql("DELETE FROM taken_back WHERE credit = ? AND charge = ?")
        .With(credit.GetRecNum(), charge.GetRecNum())
        .Run();
    // Only after Record do the entry's lines have the record numbers that the links need.
    links.push_back(
        {credit.GetRecNum(), entry.GetTarget(0)->GetRecNum(), wanted.amount, kLinkCreditTransfer});
    // Must stay the last one added: BringAgain changes the type of links.back() and means this
    // link.
    links.push_back(
        {entry.GetTarget(1)->GetRecNum(), charge.GetRecNum(), wanted.amount, kLinkPayment, wanted.owner});
    return true;
}

// Goes from the entry's line that took the credit, through the other lines of the same
// transaction, to a charge that they pay. Gives the first one found, or 0 if the line took no
// credit or nothing is paid.
uint32_t PaidByEntryOf(uint32_t line) {
    Sql paid(
        "SELECT used.charge FROM line taken JOIN line given ON given.master = taken.master "
        "JOIN applied used ON used.credit = given.id WHERE taken.id = ?1 AND "
        "EXISTS(SELECT 1 FROM applied WHERE charge = ?1 AND type = ?2)");
    return paid.With(line, kLinkCreditTransfer).Next() ? uint32_t(paid.Int(0)) : 0;
}

// --- Entries follow the credits that they have brought, and what they have paid ---

namespace {

// Their lines that have, or had, some of it.
std::set<uint32_t> EntriesThatTook(uint32_t credit) {
    std::set<uint32_t> lines;
    // The former links are needed too: an entry whose link to the credit has just been lost
    // wouldn't appear among the present ones. The set keeps a line found in both from being
    // followed twice.
    for (const auto& links : {ReadAppliedAmounts(credit), FormerLinksOf({credit})}) {
        for (const AppliedAmount& link : links) {
            if (link.credit == credit && link.type == kLinkCreditTransfer) lines.insert(link.charge);
        }
    }
    return lines;
}

// What the credit has for the entry again.
BalType RoomIn(uint32_t creditLine, const TargType& taken) {
    const TargType credit(creditLine, kFeatureLookOnly);
    // The credit must still be stored, posted and of the same name and account as the entry's
    // line; otherwise it has nothing for the entry. An open credit is negative, so -25 gives room
    // for 25.
    const bool isSame = credit.GetRecNum() && credit.GetIsPosted() && credit.GetName() == taken.GetName() &&
                        credit.GetAccnt() == taken.GetAccnt();
    return isSame ? std::max(-OpenTargetBalance(&credit, 1), BalType_ZERO_DOLLAR) : BalType_ZERO_DOLLAR;
}

// What the entry would pay again of what it paid.
BalType MissingIn(const TargType& given) {
    BalType missing = BalType_ZERO_DOLLAR;
    for (const AppliedAmount& link : FormerLinksOf({given.GetRecNum()})) {
        const TargType charge(link.charge, kFeatureLookOnly);
        if (link.credit != given.GetRecNum() || !(charge.GetName() == given.GetName())) continue;
        // If the link was 50 and 20 is still applied, 30 was lost; with only 10 open on the
        // charge, 10 counts as missing. A link that has grown gives a negative loss, which becomes
        // zero.
        const BalType lost = link.amount - AppliedBetween(link.credit, link.charge);
        missing = missing + std::max(std::min(lost, OpenTargetBalance(&charge, 1)), BalType_ZERO_DOLLAR);
    }
    return missing;
}

// There is one row for a credit and a charge, so a later amount replaces the earlier one instead
// of adding to it.
void KeepFormerEntry(uint32_t credit, const std::vector<AppliedAmount>& paid) {
    for (const AppliedAmount& link : paid)
        Sql("INSERT OR REPLACE INTO taken_back VALUES(?, ?, ?, ?)")
            .With(credit, link.charge, link.type, link.amount)
            .Run();
}

}  // namespace

// As the line stands now, perhaps unsaved.
std::vector<AppliedAmount> WhatEntriesBringAgain(const TargType& line) {
    const uint32_t own = line.GetRecNum();
    std::vector<AppliedAmount> uses;
    // What the line itself has open is shared among all rows: with 70 open and rows of 50 and 40,
    // the first brings 50 and the second 20.
    BalType left = BalAbs(OpenTargetBalance(&line, 1));
    Sql kept("SELECT credit, charge, amount, type FROM taken_back WHERE credit = ?1 OR charge = ?1");
    for (kept.With(own); kept.Next();) {
        AppliedAmount use{uint32_t(kept.Int(0)), uint32_t(kept.Int(1)), kept.Balance(2),
                          LinkTypeType(kept.Int(3))};
        const TargType other(use.credit == own ? use.charge : use.credit, kFeatureLookOnly);
        // The line handed in stands for its own side and only the other is read from the file, so
        // amounts not saved yet count.
        const TargType &credit = use.credit == own ? line : other, &charge = use.credit == own ? other : line;
        use.amount =
            std::min({use.amount, left, -OpenTargetBalance(&credit, 1), OpenTargetBalance(&charge, 1)});
        if (!IsGTZero(use.amount) || !MayPayFor(credit.GetName().GetRecNum(), charge.GetName())) continue;
        left = left - use.amount;
        uses.push_back(use);
    }
    return uses;
}

namespace {

// The two are there again, and that customer's. The credit's own transaction may pay the charge meanwhile.
bool BringAgain(const TargType& line) {
    // Rows go whose charge is already paid by a line of the credit's own transaction; a new entry
    // would pay beside that direct link. This has to happen before the rows are read below.
    Sql("DELETE FROM taken_back WHERE ?1 IN (credit, charge) AND EXISTS("
        "SELECT 1 FROM applied JOIN line ON id = applied.credit WHERE applied.charge = taken_back.charge "
        "AND master = (SELECT master FROM line WHERE id = taken_back.credit))")
        .With(line.GetRecNum())
        .Run();
    std::vector<AppliedAmount> links;
    for (const AppliedAmount& use : WhatEntriesBringAgain(line)) {
        const TargType credit(use.credit, kFeatureLookOnly), charge(use.charge, kFeatureLookOnly);
        if (!TransferCredit(credit, charge, use, {}, links)) return false;
        // TransferCredit marks the link to the charge as a plain payment; the type that the former
        // link had is put back.
        links.back().type = use.type;
    }
    return StoreAppliedAmounts(links);
}

// An entry that has nothing to bring any more, or pays nothing, goes: the credit is there again.
bool FollowCredit(uint32_t credit, uint32_t entryLine) {
    constexpr int32_t kLines = 2;
    TransTag entry;
    TransTag* read = &entry;
    const TargType stored(entryLine, kFeatureLookOnly);
    // True means that nothing failed, not that something was changed: an entry that is gone needs
    // no following.
    if (!stored.GetRecNum() || !TransTag::ReadTrans(stored.GetMasterRecNum(), &read)) return true;
    if (entry.GetNumTargets() + 1 != kLines) return true;  // somebody has made another entry of it
    // The two lines are told apart by record number, so their order in the entry doesn't matter.
    const bool isFirst = entry.GetTarget(0)->GetRecNum() == entryLine;
    TargType &taken = *entry.GetTarget(isFirst ? 0 : 1), &given = *entry.GetTarget(isFirst ? 1 : 0);
    const std::vector<AppliedAmount> paid = ReadAppliedAmounts(given.GetRecNum());
    // What is still covered stays, and it grows by what the credit can give and the charges can
    // take. With 100 on the line and 40 of it open, 60 is covered; room for 25 and 30 missing make
    // 85.
    const BalType covered = taken.GetForeignAmount() - OpenTargetBalance(&taken, 1),
                  amount = covered + std::min(RoomIn(credit, taken), MissingIn(given));
    if (paid.empty() || IsZero(amount)) {
        // Kept before the entry is deleted, while its links can still be read. If it pays nothing
        // now, the former links tell what it paid.
        KeepFormerEntry(credit, paid.empty() ? FormerLinksOf({given.GetRecNum()}) : paid);
        return entry.Delete(nullptr);
    }
    // An unchanged amount isn't recorded again.
    if (amount == taken.GetForeignAmount()) return true;
    taken.SetAllAmounts(amount);
    given.SetAllAmounts(-amount);
    return entry.Record(nullptr) != 0;
}

// Goes through the lines as they were before, so removed ones are followed too; a new transaction
// has no previous one and passes at once.
bool LetEntriesFollow(const TransTag* previous, const TransTag* saved) {
    for (int32_t n = 0; const TargType* line = previous ? previous->GetTarget(n) : nullptr; ++n) {
        if (!KeepsOpenLines(line->GetAccnt())) continue;
        for (const uint32_t entryLine : EntriesThatTook(line->GetRecNum())) {
            if (!FollowCredit(line->GetRecNum(), entryLine)) return false;
        }
        // Comes after the entries were followed, since FollowCredit may just have written rows for
        // this line. A line that no longer exists can't be brought back.
        if (!FindLine(saved, line->GetRecNum()))
            Sql("DELETE FROM taken_back WHERE ? IN (credit, charge)").With(line->GetRecNum()).Run();
    }
    return true;
}

// Nothing in this file calls LetEntriesFollow directly; this static object carries it to the
// recording.
const FollowUpOfRecording kEntriesFollow(&LetEntriesFollow);

}  // namespace

// Acts only if the entry's paying line has no link left, and then FollowCredit keeps its former
// links and deletes it. An entry that still pays something is left alone, with true.
bool EndIdleEntry(uint32_t creditLine) {
    Sql idle(
        "SELECT applied.credit, taken.id FROM line given JOIN line taken ON taken.master = given.master "
        "JOIN applied ON applied.charge = taken.id WHERE given.id = ?1 AND applied.type = ?2 AND "
        "NOT EXISTS(SELECT 1 FROM applied WHERE credit = ?1)");
    if (!idle.With(creditLine, kLinkCreditTransfer).Next()) return true;
    return FollowCredit(uint32_t(idle.Int(0)), uint32_t(idle.Int(1)));
}

// Idle entries are ended first, because that writes the rows BringAgain reads: a charge that is
// still open can get a new entry within the same call. A charge missing from the saved transaction
// gets none.
bool LetEntriesFollowCharges(const TransTag& previous, const TransTag* saved) {
    for (int32_t n = 0; const TargType* line = previous.GetTarget(n); ++n) {
        if (!KeepsOpenLines(line->GetAccnt())) continue;
        for (const AppliedAmount& link : FormerLinksOf({line->GetRecNum()})) {
            if (link.charge == line->GetRecNum() && !EndIdleEntry(link.credit)) return false;
        }
        const TargType* now = FindLine(saved, line->GetRecNum());
        if (now && !BringAgain(*now)) return false;
    }
    return true;
}
