/*
 * Gives customers their credit back, by check, card charge or refund to a card, and links the
 * refund with the credit it uses up. FillRefund prepares one from the open rest of a credit and
 * leaves the link to be written at the save, when the refund has its line number. For checks and
 * card charges, SpendRefundedCredits looks for open credits of the name on each receivables line
 * and spends them. A third way records and deletes the card refund that belongs to a credit memo.
 * In the refunds built here target 0 is the money and target 1 the receivables line.
 */
#include "host/documents/postingmodel/refunds.h"

#include <algorithm>

#include "host/books/postingkernel/followup.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/storedfields.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/accountprefs.h"
#include "host/documents/postingmodel/accountcurrency.h"
#include "host/documents/postingmodel/arcredits.h"
#include "host/documents/postingmodel/cardpaymentdata.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/receivedpayment.h"
#include "host/documents/postingmodel/target.h"
#include "host/documents/postingmodel/transferofcredits.h"
#include "host/screen/confirmprompts/txnconfirm.h"

using namespace KxEnumerations;

namespace {

const TransactionKind kCardRefund = TransactionKind::Of<CARCreditCardRefund>({TVIEW_AR_CCREFUND});

// A payment has its credit on target 1; the other kinds have it on target 0.
const TargType& CreditLineOf(const CTransaction& refunded) {
    return *refunded.GetTEditHandle()->t->GetTarget(refunded.GetTViewType() == TVIEW_APPPAY ? 1 : 0);
}

// Both ends decide the type: a check for a payment gives kLinkPaymentRefund, a card refund for a
// credit memo kLinkCardRefundCredit.
LinkTypeType LinkOf(TViewType refund, TViewType refunded) {
    if (refund == TVIEW_AR_CCREFUND)
        return refunded == TVIEW_APPPAY ? kLinkCardRefundPayment : kLinkCardRefundCredit;
    return refunded == TVIEW_APPPAY ? kLinkPaymentRefund : kLinkCreditRefund;
}

CAccnt UndepositedFunds() {
    return CAccnt(kSpecialUndepositedFunds, kMakeMissing, 0, kFeatureOrdinary);
}

// Everything but the account that the money leaves. Answers the receivables line.
TargType& FillLines(TransTag& refund, const TargType& credit, const BalType& amount) {
    TransTag* lines = &refund;
    SetTotTargets(&lines, 1);
    // Target 1 has to be there before it is referred to, hence SetTotTargets first.
    TargType &source = *refund.GetTarget(0), &line = *refund.GetTarget(1);
    source.SetName(credit.GetName());
    // The two lines cancel out: for a credit of 40 the money gets -40 and the receivables 40, on
    // the same account, name and class as the credit.
    source.SetAllAmounts(-amount);
    line.SetAccnt(credit.GetAccnt());
    line.SetName(credit.GetName());
    line.SetClass(credit.GetClass());
    line.SetAllAmounts(amount);
    for (int32_t n = 0; n < AddressLines::kCount; ++n)
        refund.GetMaster()->SetAddr(n, credit.GetName().GetAddrOnForms(n));
    return line;
}

}  // namespace

// A rate of exactly 1 counts as not set. With 1.25 known, a rate of 1 becomes 1.25 while one of
// 1.3 stays; between different currencies nothing is taken over.
void TakeRateIfUnknown(CTransaction& following, const CTransaction& from) {
    CCurrencyHelper &own = *following.GetCurrencyHelper(), &known = *from.GetCurrencyHelper();
    if (own.GetCurrency() == known.GetCurrency() && own.GetExchangeRate() == 1.0f)
        own.SetExchangeRate(known.GetExchangeRate());
}

// The link is for the whole refund: when somebody has used the credit meanwhile, the save is refused.
HRESULT FillRefund(CTransaction& refund, const CTransaction& refunded) {
    const TargType& credit = CreditLineOf(refunded);
    // A credit is open with a negative balance, so -40 means that 40 can be refunded. One that was
    // never saved has no record number and counts as nothing left.
    const BalType left = credit.GetRecNum() ? -OpenTargetBalance(&credit, 1) : BalType();
    if (!IsGTZero(left) || refunded.IsNoPost()) return kErrNothingToRefund;
    TransTag& trans = *refund.GetTEditHandle()->t;
    // The refund never comes before the credit it pays back: the later of the two dates wins.
    trans.MoveToDate(std::max(refund.GetDate(), refunded.GetDate()));
    // Before the rate, because TakeRateIfUnknown does nothing while the currencies differ.
    refund.GetCurrencyHelper()->SetCurrency(refunded.GetCurrencyHelper()->GetCurrency(), true, false, false);
    TakeRateIfUnknown(refund, refunded);
    CTransaction::DetachAllClasses(refund.GetTEditHandle(), true);
    FillLines(trans, credit, left);
    if (refund.GetTViewType() == TVIEW_CHECK) trans.SetNumExpenseTargs(1);
    // The charge is still 0, as the line of the refund gets its number only when it is saved.
    const AppliedAmount link{credit.GetRecNum(), 0, left,
                             LinkOf(refund.GetTViewType(), refunded.GetTViewType())};
    // Runs with the save and so takes number and amount from the line as it is then. The link is
    // captured by value because the local one is gone by that time.
    refund.SetLinksOfSave([&trans, link] {
        const TargType& line = *trans.GetTarget(1);
        return StoreAppliedAmounts({{link.credit, line.GetRecNum(), line.GetForeignAmount(), link.type}});
    });
    return kOk;
}

// --- By an ordinary check or card charge ---

namespace {

// A journal entry only says who owes what.
bool PaysOut(const TransTag& trans) {
    const CAccnt& source = trans.GetTarget(0)->GetAccnt();
    return (source.GetType() == kAccntBank || source.GetType() == kAccntCreditCard) &&
           trans.GetTarget(0)->GetAmount().IsNegative() && trans.GetMaster()->GetView() != TVIEW_GENJRNL;
}

// Who has got that much before keeps a credit that came later.
bool GivesMore(const TransTag* previous, const TargType& refund) {
    // A refund that went from 50 to 70 gives more, one from 70 to 50 does not. With another
    // account or name, or if it was not posted before, it counts as new whatever its amount.
    const TargType* before = FindLine(previous, refund.GetRecNum());
    const bool isSame = before && before->GetAccnt() == refund.GetAccnt() &&
                        before->GetName() == refund.GetName() && before->GetIsPosted();
    return !isSame || refund.GetForeignAmount() > before->GetForeignAmount();
}

// His own first, and the oldest of them. What stands under another name, as that of his job, an entry brings.
bool SpendCredits(const TargType& refund) {
    std::vector<AppliedAmount> links;
    // Starts from what is still open on the refund, so amounts linked at an earlier save are not
    // spent again.
    BalType left = OpenTargetBalance(&refund, 1);
    for (const OpenLine& credit : OpenCreditsFor(refund.GetName(), refund.GetAccnt())) {
        // The credit's open amount is negative, hence the minus. A refund of 100 against credits
        // of 60 and 70 takes 60 and then 40; the next credit gets zero, which ends the loop.
        AppliedAmount link{credit.line, refund.GetRecNum(), std::min(left, -credit.open),
                           LinkOf(TVIEW_CHECK, credit.view)};
        if (!IsGTZero(link.amount)) break;
        left = left - link.amount;
        if (credit.name != refund.GetName().GetRecNum()) {
            const TargType line(credit.line, kFeatureLookOnly);
            // TransferCredit adds its links to the list, and the one to the refund has to be the
            // last of them, since its type is set right after.
            if (!TransferCredit(line, refund, link, {}, links)) return false;
            links.back().type = link.type;
            continue;
        }
        // A link is stored with the whole amount between its two lines. If 20 were applied before
        // and 40 come now, it must say 60.
        for (const AppliedAmount& before : ReadAppliedAmounts(credit.line)) {
            if (before.charge == link.charge) link.amount = link.amount + before.amount;
        }
        links.push_back(link);
    }
    return StoreAppliedAmounts(links);
}

// Whoever gets money back has used his credit up with it.
bool SpendRefundedCredits(const TransTag* previous, const TransTag* saved) {
    // Starts at 1 to pass over the money line. Without a saved transaction, or with one that pays
    // nothing out, the loop ends at once and the answer is true.
    for (int32_t n = 1; const TargType* line = saved && PaysOut(*saved) ? saved->GetTarget(n) : nullptr;
         ++n) {
        const CAccnt& account = line->GetAccnt();
        const bool isHis =
            account.IsValid() && line->GetName().IsValid() &&
            (account.GetType() == kAccntReceivable || account.IsSpecial(kSpecialCustomerPrepayments));
        // Negative lines are no refund. The cheap checks come first, so credits are searched only
        // for a line that gives more than before.
        if (isHis && IsGTZero(line->GetForeignAmount()) && GivesMore(previous, *line) && !SpendCredits(*line))
            return false;
    }
    return true;
}

const FollowUpOfRecording kSpendsRefundedCredits(&SpendRefundedCredits);

}  // namespace

// --- To a card ---

HRESULT CARCreditCardRefund::CreateFrom(const CTransaction& refunded, TXNConfirm* confirm,
                                        CARCreditCardRefund** out) {
    HRESULT result = Create(confirm, out);
    if (FAILED(result)) return result;
    result = FillRefund(**out, refunded);
    if (FAILED(result)) {
        (*out)->SetConfirm(nullptr);  // it stays the caller's
        // Clears the caller's pointer while destroying the refund, so that no dangling one is left
        // after a failure.
        std::exchange(*out, nullptr)->Destroy();
        return result;
    }
    (*out)->GetCardData()->TakeCardOf(*refunded.GetCardData());
    // Only a payment shows which account the money went to; for other credits, or when undeposited
    // funds are the default, the account is left as it is.
    const bool isFromWhereItWent =
        !AccountPrefs().GetUseUndepositedFundsAsDefault() && refunded.GetTViewType() == TVIEW_APPPAY;
    if (isFromWhereItWent) (*out)->SetAccount(refunded.GetSourceTarget()->GetAccnt());
    return kOk;
}

// Creates the second line when it is missing, so even a getter may add it to the transaction.
TargType& CARCreditCardRefund::CustomerLine() const {
    TransTag* trans = GetTEditHandle()->t;
    if (!trans->GetTarget(1)) SetTotTargets(&trans, 1);
    return *trans->GetTarget(1);
}

void CARCreditCardRefund::SetDefaults() {
    CustomerLine().SetAccnt(CAccnt(kSpecialReceivables, kMakeMissing, 0, kFeatureOrdinary));
    // Without that preference the account starts empty, and Validate refuses the refund until one
    // is chosen.
    Source().SetAccnt(AccountPrefs().GetUseUndepositedFundsAsDefault() ? UndepositedFunds() : CAccnt());
}

const CAccnt& CARCreditCardRefund::GetARAccount() const {
    return CustomerLine().GetAccnt();
}
HRESULT CARCreditCardRefund::ValidateARAccount(const CAccnt& account) const {
    // The currency must be that of the present receivables account, so this way cannot change the
    // currency of the refund.
    const bool fits = account.IsValid() && account.GetType() == kAccntReceivable &&
                      account.GetCurrency() == GetARAccount().GetCurrency();
    return fits ? kOk : kErrNotReceivables;
}
HRESULT CARCreditCardRefund::SetARAccount(const CAccnt& account, CBFunctor0 except) {
    return Put(
        "GetARAccount", except, GetARAccount(), account, [&] { CustomerLine().SetAccnt(account); },
        ValidateARAccount(account));
}

HRESULT CARCreditCardRefund::ValidateAccount(const CAccnt& account) const {
    return ValidateMoneyAccount(account);
}
HRESULT CARCreditCardRefund::ValidateName(const CName& name) const {
    // An empty name is accepted while editing; Validate refuses it in the end.
    if (name.IsNotValid()) return kOk;
    if (name.GetType() != kNameCustomer) return kErrNotCustomer;
    return name.GetCurrency() == GetARAccount().GetCurrency() ? ValidateElement(name) : kErrNotReceivables;
}
HRESULT CARCreditCardRefund::SetAmount(const BalType& amount, CBFunctor0 except) {
    // Once the card has been processed the size of the amount is fixed, though entering the same
    // figure again is no error.
    if (GetCardData()->IsProcessed() && BalAbs(amount) != BalAbs(GetAmount())) return kErrProcessed;
    // The sign that is entered does not matter: 25 and -25 both become -25, as money leaves the
    // account.
    return KindOf::SetAmount(-BalAbs(amount), except);
}

void CARCreditCardRefund::SetRefundKind(RefundKind kind) {
    // Other kinds leave the card data alone, and a processed card is kept in any case.
    if (kind == kOtherCard && !GetCardData()->IsProcessed()) GetCardData()->ForgetCard();
}

// Carries name and amount over to the receivables line after each stored change: an amount of -25
// puts 25 there, which keeps the two lines balanced.
void CARCreditCardRefund::Stored(const char* getter) {
    KindOf::Stored(getter);
    CustomerLine().SetName(GetName());
    CustomerLine().SetAllAmounts(-GetAmount());
}

HRESULT CARCreditCardRefund::Validate() const {
    // The first check that fails names the error, so the order decides what the user hears about
    // first.
    if (GetName().IsNotValid()) return kErrNoName;
    if (GetAccount().IsNotValid()) return kErrNoRefundAccount;
    if (!IsInHomeOr(GetAccount(), GetCurrencyHelper()->GetCurrency())) return kErrNotForMoney;
    if (!GetAmount().IsNegative()) return kErrNoRefundAmount;
    return GetCurrencyHelper()->ValidateExchangeRate(GetCurrencyHelper()->GetExchangeRate());
}

// --- Of a credit memo that was processed online ---

bool RecordCardRefundOf(const CTransaction& memo) {
    const TargType& credit = CreditLineOf(memo);
    // The whole amount of the memo, not its open rest as in FillRefund.
    const BalType amount = -credit.GetForeignAmount();
    TransTag refund;
    MasterType& master = *refund.GetMaster();
    master.SetView(TVIEW_AR_CCREFUND);
    master.SetDate(memo.GetDate());
    master.SetCurrency(memo.GetMaster()->GetCurrency());
    master.SetCardTexts(memo.GetMaster()->GetCardTexts());
    const TargType& line = FillLines(refund, credit, amount);
    refund.GetTarget(0)->SetAccnt(UndepositedFunds());
    refund.GetTarget(0)->SetPayMeth(memo.GetPaymentMethod());
    // Record comes first, because the link needs the number that the refund's line gets there. The
    // link type is the mark by which DeleteCardRefundOf finds this refund again.
    return refund.Record(nullptr) &&
           StoreAppliedAmounts({{credit.GetRecNum(), line.GetRecNum(), amount, kLinkCardRefundOther}});
}

bool DeleteCardRefundOf(const CTransaction& transaction) {
    // Other kinds of transaction have no such refund, which counts as success.
    if (transaction.GetTViewType() != TVIEW_CREDMEMO) return true;
    for (const AppliedAmount& link : ReadAppliedAmounts(transaction.GetSourceTargRecNum())) {
        if (link.type != kLinkCardRefundOther) continue;
        TransTag refund;
        TransTag* read = &refund;
        // The link names only the line of the refund, so its transaction is looked up from there.
        // A refund that cannot be read or deleted ends the loop with false.
        if (!TransTag::ReadTrans(TargType(link.charge, kFeatureLookOnly).GetMasterRecNum(), &read) ||
            !refund.Delete(nullptr))
            return false;
    }
    return true;
}
