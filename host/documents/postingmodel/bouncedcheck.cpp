/*
 * SaveBounceCheck records a returned check within one write transaction: it takes the payment off
 * its charges, noting in two tables what it had paid and discounted, posts a journal entry against
 * the bank, links the payment's credit to that entry, and then adds the bank's fee and an invoice
 * for the customer's fee. The way back is the recording follow-up: once an entry's bounce link is
 * gone, the tables are read again and the payment pays what it can of its former charges. Both
 * ways meet in the link from the entry's bank line to the payment's own line.
 */
#include "host/documents/postingmodel/bouncedcheck.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <set>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/hostservices/keptdate.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/clearedstates.h"
#include "host/books/postingkernel/endeddifferences.h"
#include "host/books/postingkernel/followup.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/generaljournal.h"
#include "host/documents/postingmodel/invoice.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/refunds.h"
#include "host/documents/postingmodel/transferofcredits.h"
#include "host/screen/confirmprompts/txnconfirm.h"

using namespace KxEnumerations;

namespace {

// Owns a transaction for one scope: Create fills the pointer and the destructor destroys what it
// points to. Copying is barred, so that two owners can't destroy the same transaction. Look at
// `result` before using the arrow.
template <class Kind>
struct Made {
    explicit Made(uint32_t recNum = 0) : result(Kind::Create(recNum, new TXNConfirm, &transaction)) {}
    Made(const Made&) = delete;
    // Must stay declared before `result`. Members are initialised in order of declaration, so a
    // pointer declared later would be set to null again after Create had filled it.
    Kind* transaction = nullptr;
    const HRESULT result;
    ~Made() {
        if (transaction) transaction->Destroy();
    }
    Kind* operator->() const { return transaction; }
};

// What the payments of bounced checks had paid, for those that turn out not to have bounced.
const CompanySchema kFormerUses(
    "CREATE TABLE IF NOT EXISTS bounced_use(payment INTEGER NOT NULL, charge INTEGER NOT NULL, "
    "amount INTEGER NOT NULL, PRIMARY KEY(payment, charge)) WITHOUT ROWID;"
    "CREATE TABLE IF NOT EXISTS bounced_discount(payment INTEGER NOT NULL, charge INTEGER NOT NULL, "
    "amount INTEGER NOT NULL, account INTEGER NOT NULL, class INTEGER NOT NULL, "
    "PRIMARY KEY(payment, charge)) WITHOUT ROWID");
// An older program takes a bounce back without its discount.
const CompanyUpgrade kBouncedDiscounts("discounts of bounced checks", [] {});

// The table has one row per payment and charge: a second call for the same pair replaces the
// amount and does not add to it.
void KeepUse(const CReceivedPayment& payment, uint32_t charge, const BalType& amount) {
    Sql("INSERT OR REPLACE INTO bounced_use VALUES(?, ?, ?)").With(payment.GetRecNum(), charge, amount).Run();
}

// Reads the rows as they stand, so it has to run before ClearPayments empties them. Money and
// discount go to separate tables: a row with just a discount leaves nothing in bounced_use.
void KeepUses(const CReceivedPayment& payment) {
    for (const auto& row : payment.GetInvoiceList()->Rows()) {
        if (IsNonZero(row->payment)) KeepUse(payment, row->lineRecNum, row->payment);
        if (IsZero(row->discount)) continue;
        Sql("INSERT OR REPLACE INTO bounced_discount VALUES(?, ?, ?, ?, ?)")
            .With(payment.GetRecNum(), row->lineRecNum, row->discount, row->discountAccount.GetRecNum(),
                  row->discountClass.GetRecNum())
            .Run();
    }
}

// The credit is left 0 in these results, because the table knows just payment and charge.
// UseAdvanceAsBefore supplies the credit line itself.
std::vector<AppliedAmount> KeptUses(uint32_t payment) {
    Sql use("SELECT charge, amount FROM bounced_use WHERE payment = ?");
    std::vector<AppliedAmount> uses;
    for (use.With(payment); use.Next();) uses.push_back({0, uint32_t(use.Int(0)), use.Balance(1)});
    return uses;
}

void TakeUpUses(CReceivedPayment& payment) {
    for (const AppliedAmount& use : KeptUses(payment.GetRecNum())) {
        for (const auto& row : payment.GetInvoiceList()->Rows()) {
            if (row->lineRecNum != use.charge) continue;
            // Asked anew for each row, as the rows before it have used up some of the money. With
            // 100 kept, 80 unapplied and 60 left to pay on the charge, the row gets 60.
            const BalType left = std::min(payment.GetUnappliedPayment(), row->GetLeftToPay());
            row->SetPayment(std::min(left, use.amount));
        }
    }
}

// Money comes before discounts.
void TakeUpDiscounts(CReceivedPayment& payment) {
    Sql kept("SELECT charge, amount, account, class FROM bounced_discount WHERE payment = ?");
    for (kept.With(payment.GetRecNum()); kept.Next();) {
        for (const auto& row : payment.GetInvoiceList()->Rows()) {
            if (row->lineRecNum != uint32_t(kept.Int(0))) continue;
            row->discountAccount = CAccnt(int32_t(kept.Int(2)));
            row->discountClass = CClass(int32_t(kept.Int(3)));
            // What is left to pay still includes this payment's own money, so that is subtracted
            // first. With 100 left, 95 paid and a kept discount of 10, the discount becomes 5.
            row->SetLineDiscount(std::min(kept.Balance(1), row->GetLeftToPay() - row->payment));
        }
    }
}

// An advance reaches the invoices by journal entries.
bool UseAdvanceAsBefore(uint32_t creditLine, const std::vector<AppliedAmount>& uses) {
    const TargType credit(creditLine, kFeatureLookOnly);
    std::vector<AppliedAmount> links;
    for (AppliedAmount use : uses) {
        const TargType charge(use.charge, kFeatureLookOnly);
        // These charges need no transfer and are skipped. The others get at most what is still
        // open on them: with 70 kept and 50 open, 50 is transferred.
        const bool isPaidDirectly =
            charge.GetAccnt() == credit.GetAccnt() || charge.GetView() == TVIEW_SALESORDER;
        use.amount = std::min(use.amount, OpenTargetBalance(&charge, 1));
        if (!isPaidDirectly && IsGTZero(use.amount) && !TransferCredit(credit, charge, use, {}, links))
            return false;
    }
    // The transfers have merely gathered their links so far; they are stored together, after the
    // last transfer has succeeded.
    return StoreAppliedAmounts(links);
}

// As far as nobody else has paid it since.
bool PayAsBefore(uint32_t recNum) {
    // Read ahead of the deletions below, because an advance needs the list after the payment has
    // been stored and the kept rows are gone.
    const std::vector<AppliedAmount> uses = KeptUses(recNum);
    uint32_t advance = 0;
    const bool isDone = CReceivedPayment::ChangeStored(recNum, [&advance](CReceivedPayment& payment) {
        // Carried out of the callback for the step after storing. It stays 0 for a payment that is
        // not an advance, and the journal entries are then skipped.
        if (payment.GetIsNonInvPayment()) advance = payment.GetCreditLine();
        const HRESULT result = payment.SetBounced(false);
        if (SUCCEEDED(result)) TakeUpUses(payment);
        if (SUCCEEDED(result)) TakeUpDiscounts(payment);
        return result;
    });
    Sql("DELETE FROM bounced_use WHERE payment = ?").With(recNum).Run();
    Sql("DELETE FROM bounced_discount WHERE payment = ?").With(recNum).Run();
    return isDone && (!advance || UseAdvanceAsBefore(advance, uses));
}

// Those that an entry has brought to an invoice. What was refunded of it is gone.
HRESULT TakeBackCredits(CReceivedPayment& payment) {
    std::vector<uint32_t> entries;
    std::vector<AppliedAmount> used;
    for (int32_t n = 1; const TargType* line = payment.GetTEditHandle()->oldT->GetTarget(n); ++n)
        std::ranges::copy(ReadAppliedAmounts(line->GetRecNum()), std::back_inserter(used));
    for (const AppliedAmount& link : used) {
        if (link.type != kLinkCreditTransfer) continue;
        TransTag entry;
        TransTag* read = &entry;
        // Noted before the entry is read, so that one that can't be read is still handed over for
        // deletion.
        entries.push_back(TargType(link.charge, kFeatureLookOnly).GetMasterRecNum());
        if (!TransTag::ReadTrans(entries.back(), &read)) continue;
        for (int32_t n = 0; const TargType* line = entry.GetTarget(n); ++n) {
            for (const AppliedAmount& use : ReadAppliedAmounts(line->GetRecNum())) {
                // The line can also stand as the charge in a link, which is where the payment's
                // credit came in. What counts here is what the line has paid on as a credit.
                if (use.credit == line->GetRecNum()) KeepUse(payment, use.charge, use.amount);
            }
        }
    }
    return CReceivedPayment::DeletePRPAYGJEs(entries);
}

// Discounts and write-offs were for money that never came.
HRESULT UnapplyBouncedPayment(CReceivedPayment& payment) {
    // The transfer entries go first and leave their uses in bounced_use; KeepUses then adds what
    // the rows pay directly. The rows are emptied after that, discounts included.
    if (HRESULT failed = TakeBackCredits(payment); FAILED(failed)) return failed;
    payment.SetIsAutoCalculateAmount(false);
    if (HRESULT failed = payment.SetBounced(true); FAILED(failed)) return failed;
    KeepUses(payment);
    payment.GetInvoiceList()->ClearPayments();
    for (const auto& row : payment.GetInvoiceList()->Rows()) {
        if (IsNonZero(row->discount)) row->SetLineDiscount(BalType_ZERO_DOLLAR);
    }
    // If something is still applied after the clearing, the payment is not saved and the failure
    // keeps SaveBounceCheck from committing.
    return IsZero(payment.GetAppliedPayment()) ? payment.SaveKeepEditing(true) : kErrChargeInUse;
}

// What has brought its money to the bank: a deposit, a transfer, or the payment itself. As long as a part of
// it waits, or was spent before, it is where it was.
TargType BankLineOf(const CReceivedPayment& payment) {
    const uint32_t source = payment.GetSourceTargRecNum();
    const TargType taken(FindDepositOf(source), kFeatureLookOnly);
    // Looks in the transaction that took the money for its first line on another account. In a
    // general journal entry that account must be a bank account; other kinds of transaction may
    // name any.
    Sql bank(
        "SELECT line.id FROM line JOIN account ON account.id = account WHERE master = ? AND place >= 0 AND "
        "account <> ? AND (view <> ? OR account.type = ?) ORDER BY place");
    bank.With(taken.GetMasterRecNum(), taken.GetAccnt().GetRecNum(), TVIEW_GENJRNL, kAccntBank);
    // The money counts as banked when a deposit is found, nothing of the source line is open any
    // more, and the query finds a line. Otherwise the payment's own source line is the answer.
    const bool isInBank = taken.GetRecNum() && IsZero(StoredOpenAmount(source)) && bank.Next();
    return TargType(isInBank ? uint32_t(bank.Int(0)) : source, kFeatureLookOnly);
}

// What one journal entry books against the bank. `feeOf` also decides the kind of entry: 0 makes
// the one that takes the check back, anything else a fee linked to that one.
struct Debit {
    CAccnt account;
    CName name;
    BalType amount;
    const char* memo;
    uint32_t feeOf = 0;  // the entry that took the check back. Without one it is that entry
};

// Whoever takes the bounce back hears of its fees.
void LinkFee(const CTransaction& fee, uint32_t entry) {
    TargType& line = *fee.GetTEditHandle()->t->GetTarget(0);
    line.SetTargToLink(entry, nullptr, TVIEW_GENJRNL);
    line.SetLinkType(kLinkBounceFee);
}

// Against the bank. `line` receives the number of the debit's.
HRESULT AddJournalEntry(const Debit& debit, const CReceivedPayment& payment, const BouncedCheck& bounce,
                        uint32_t* line = nullptr) {
    Made<CGeneralJournal> entry;
    HRESULT result = entry.result;
    CJournalTarget* lines[2] = {};
    if (SUCCEEDED(result)) result = entry->SetDate(bounce.date);
    if (SUCCEEDED(result) && !debit.feeOf)
        result = entry->GetCurrencyHelper()->ChooseCurrency(payment.GetCurrencyHelper()->GetCurrency());
    if (SUCCEEDED(result)) result = entry->AddLine(debit.account, debit.amount, debit.name, &lines[0]);
    if (SUCCEEDED(result)) result = entry->AddLine(bounce.bank, -debit.amount, payment.GetName(), &lines[1]);
    if (FAILED(result)) return result;
    for (CJournalTarget* each : lines) {
        each->SetMemo(debit.memo);
        if (bounce.bounceClass.IsValid()) each->SetClass(bounce.bounceClass);
    }
    TakeRateIfUnknown(*entry.transaction, payment);
    if (debit.feeOf) {
        LinkFee(*entry.transaction, debit.feeOf);
    } else {  // the bank takes the check back at the rate at which it was credited
        entry->GetCurrencyHelper()->SetExchangeRate(BankLineOf(payment).GetMaster().GetExchangeRate());
        // This link is what IsTakenBack, HasBroughtBouncedCheck and BounceIn look for. It must be
        // set before the save for them to find it in the stored entry.
        TargType& bankLine = *entry->GetTEditHandle()->t->GetTarget(1);
        bankLine.SetTargToLink(payment.GetSourceTargRecNum(), nullptr, TVIEW_APPPAY);
        bankLine.SetLinkType(kLinkBounce);
    }
    result = entry->SaveKeepEditing(true);
    // Read after the save, when the lines have their numbers. On a failed save the caller goes by
    // the result and drops the number.
    if (line) *line = entry->GetSourceTargRecNum();
    return result;
}

// What was refunded of it stays owed.
HRESULT ApplyBouncedCredit(const TargType& credit, uint32_t charge) {
    // An open credit is negative, hence the sign. If 100 of a payment of 500 was refunded, 400 is
    // left to link, and the entry's charge of 500 keeps 100 open. With nothing left no link is
    // stored, and that is a success.
    const BalType left = -OpenTargetBalance(&credit, 1);
    return IsZero(left) || StoreAppliedAmounts({{credit.GetRecNum(), charge, left, kLinkPayment}})
               ? kOk
               : kErrNotStored;
}

// Debits the receivables account of the payment's credit with the full amount, then uses the
// credit up against that debit. `charge` receives the number of the debit line, to which the fees
// are linked later.
HRESULT AddARJournalEntry(const CReceivedPayment& payment, const BouncedCheck& bounce,
                          const EndedDifferences& ended, uint32_t& charge) {
    const TargType credit(payment.GetCreditLine(), kFeatureLookOnly);
    const HRESULT result = AddJournalEntry(
        {credit.GetAccnt(), payment.GetName(), payment.GetAmount(), bounce.memo}, payment, bounce, &charge);
    if (FAILED(result)) return result;
    ended.Post(TargType(charge, kFeatureLookOnly).GetMasterRecNum());
    return ApplyBouncedCredit(credit, charge);
}

HRESULT AddBnkSrvcChrgJournalEntry(const CReceivedPayment& payment, const BouncedCheck& bounce,
                                   uint32_t entry) {
    return AddJournalEntry({bounce.expenseAccount, CName(), bounce.bankFee, bounce.bankFeeMemo, entry},
                           payment, bounce);
}

// An existing item of that name is taken as it is, whatever its type or account. A new one is an
// untaxed other charge; if it can't be saved, an invalid item is returned.
CItem FeeItem(const BouncedCheck& bounce) {
    constexpr int32_t kFirstIncomeNumber = 47'900;
    CItem item(GetItemListPtr()->FindByName(bounce.feeItem));
    if (item.IsValid()) return item;
    item.SetName(bounce.feeItem);
    item.SetType(kItemOtherCharge);
    item.SetPostAccnt(FindOrMakeAccount(bounce.feeAccount, kAccntIncome, kFirstIncomeNumber));
    item.SetSalesTaxCode(SalesPrefs().GetDefaultNontaxableCode());
    return item.Save() ? item : CItem();
}

HRESULT AddFeeInvoice(const CReceivedPayment& payment, const BouncedCheck& bounce, uint32_t entry) {
    Made<CInvoice> invoice;
    CTarget* line = nullptr;
    HRESULT result = invoice.result;
    if (SUCCEEDED(result)) result = invoice->SetName(payment.GetName());
    if (SUCCEEDED(result)) result = invoice->SetAccount(payment.GetReceivables());
    if (SUCCEEDED(result)) result = invoice->SetDate(bounce.date);
    if (SUCCEEDED(result)) TakeRateIfUnknown(*invoice.transaction, payment);
    if (SUCCEEDED(result)) result = invoice->AddTarget(&line);
    if (SUCCEEDED(result)) result = static_cast<CItemTarget*>(line)->SetItem(FeeItem(bounce));
    // The item line carries the fee with a negative sign: a fee of 25 is entered as -25.
    if (SUCCEEDED(result)) result = line->SetAmount(-bounce.customerFee);
    if (FAILED(result)) return result;
    invoice->SetMemo(bounce.memo);
    LinkFee(*invoice.transaction, entry);
    if (bounce.bounceClass.IsValid()) {
        invoice->SetClass(bounce.bounceClass);
        line->SetClass(bounce.bounceClass);
    }
    return invoice->SaveKeepEditing(true);
}

}  // namespace

HRESULT SaveBounceCheck(CReceivedPayment& payment, const BouncedCheck& bounce, bool& isEntryAtFault) {
    const KeptNewTransDate date;
    WriteTransaction all;
    // Set up before the payment is touched, and posted by AddARJournalEntry once the entry has a
    // master number.
    const EndedDifferences ended(payment.GetRecNum());
    HRESULT result = all.IsOpen() ? UnapplyBouncedPayment(payment) : kErrNotStored;
    const bool isUnapplied = SUCCEEDED(result);
    uint32_t entry = 0;
    if (isUnapplied) result = AddARJournalEntry(payment, bounce, ended, entry);
    if (SUCCEEDED(result) && IsGTZero(bounce.bankFee))
        result = AddBnkSrvcChrgJournalEntry(payment, bounce, entry);
    // Decided before the invoice is tried: neither a failure to unapply the payment nor one of the
    // fee invoice is blamed on a journal entry.
    isEntryAtFault = isUnapplied && FAILED(result);
    if (SUCCEEDED(result) && IsGTZero(bounce.customerFee)) result = AddFeeInvoice(payment, bounce, entry);
    if (FAILED(result)) return result;
    return all.Commit() ? kOk : kErrNotStored;
}

bool IsTakenBack(uint32_t paymentLine) {
    Sql entry("SELECT 1 FROM line WHERE linkedLine = ? AND linkedLine > 0 AND linkType = ?");
    return entry.With(paymentLine, kLinkBounce).Next();
}

bool HasBroughtBouncedCheck(uint32_t master) {
    // A payment can be tied to its deposit in two ways: by a link on a line of that transaction,
    // or by an applied amount whose credit is such a line. Both are gathered before a bounce link
    // to one of them is sought.
    Sql bounce(
        "WITH brought AS (SELECT linkedLine AS payment FROM line WHERE master = ?1 AND linkedLine > 0 AND "
        "linkType = ?2 UNION ALL "
        "SELECT charge FROM line JOIN applied ON credit = line.id WHERE master = ?1 AND type = ?2) "
        "SELECT 1 FROM brought JOIN line bounce ON bounce.linkedLine = payment AND bounce.linkedLine > 0 AND "
        "bounce.linkType = ?3");
    return bounce.With(master, kLinkDeposit, kLinkBounce).Next();
}

namespace {

// Accepts null and then finds nothing. The line returned belongs to `entry` and lives no longer
// than it.
const TargType* BounceIn(const TransTag* entry) {
    for (int32_t n = 0; const TargType* line = entry ? entry->GetTarget(n) : nullptr; ++n) {
        if (line->GetLinkType() == kLinkBounce) return line;
    }
    return nullptr;
}

// Without its entry it hasn't bounced after all.
bool TakeBackBounces(const TransTag* previous, const TransTag* saved) {
    // The earlier version tells which payment was concerned, as the new one may have lost the link
    // or be gone. If the store still holds a bounce link to that payment, at most the date has to
    // be followed.
    const TargType* bounce = BounceIn(previous);
    if (!bounce) return true;
    const uint32_t entry = previous->GetMaster()->GetRecNum();
    if (IsTakenBack(bounce->GetLinkedLine())) {
        if (saved->GetMaster()->GetDate() != previous->GetMaster()->GetDate()) MoveEndedDifferences(entry);
        return true;
    }
    if (saved) ForgetEndedDifferences(entry);
    const uint32_t recNum = TargType(bounce->GetLinkedLine(), kFeatureLookOnly).GetMasterRecNum();
    if (PayAsBefore(recNum)) return true;
    // The former uses could not be restored, so the payment is at least marked as not bounced,
    // with its money left unapplied. If the payment itself can't be read, there is nothing to
    // mark.
    TransTag payment;
    TransTag* read = &payment;
    if (!TransTag::ReadTrans(recNum, &read)) return true;
    payment.GetMaster()->SetIsBounced(false);
    return payment.Record(nullptr) != 0;
}

// What the payment had gained or lost goes with the entry, perhaps out of the closed year.
bool MayTakeBackBounce(const TransTag* previous, const TransTag* changed) {
    // Asks ahead of the change that TakeBackBounces follows up. An entry that keeps its bounce
    // line with an amount passes; one that is deleted, loses the line or sets it to zero must be
    // allowed to change the date of the first difference.
    const TargType* bounce = BounceIn(previous);
    const TargType* now = bounce && changed ? BounceIn(changed) : nullptr;
    if (!bounce || (now && IsNonZero(now->GetAmount()))) return true;
    const DateType32 first = FirstEndedDifference(previous->GetMaster()->GetRecNum());
    return SUCCEEDED(PasswordDateTransAvailable(0, first, first));
}
const FollowUpOfRecording kTakesBackBounces(&TakeBackBounces, &MayTakeBackBounce);

}  // namespace

CAccnt BankAccountOf(const CReceivedPayment& payment) {
    return BankLineOf(payment).GetAccnt();
}

CAccnt FindOrMakeAccount(const char* name, AccntTypeType type, int32_t firstNumber) {
    constexpr int32_t kStep = 10, kLargest = 9'999'999;
    CAccnt account(GetAccntListPtr()->FindByName(name));
    if (account.IsValid()) return account;
    std::set<int64_t> taken;
    int64_t largest = 0;
    for (int32_t recNum : GetAccntListPtr()->Order()) {
        const CAccnt other(recNum);
        const int64_t number = std::atoll(other.GetAccountNumber());
        taken.insert(number);
        if (other.GetType() == type) largest = std::max(largest, number);
    }
    // With 47,900 as the largest number of the type, the new account gets 47,910, or 47,920 if an
    // account of another type has that one. A type without numbers, or one too near the upper
    // limit, starts at `firstNumber`.
    int64_t number = largest > 0 && largest + kStep <= kLargest ? largest + kStep : firstNumber;
    while (taken.contains(number)) number = number + kStep <= kLargest ? number + kStep : firstNumber;
    account.SetName(name);
    account.SetType(type);
    account.SetAccountNumber(std::to_string(number).c_str());
    return account.Save() ? account : CAccnt();
}
