/*
 * Finds out what an edit, a void or a deletion does to the links between a transaction and others,
 * and puts it into words for the user. The collectors compare the stored state, oldT, with the
 * edited one, t, line by line and return sets of record numbers of whole transactions, some with a
 * map of amounts. ConfirmRelink runs all of them and joins their findings into one question.
 * HeldBackBy gives the code of a refusal, and DescribeHindrance turns such a code into the list of
 * those that stand in the way. The code here reads links and asks; it changes none itself.
 */
#include "host/documents/postingmodel/relinking.h"

#include <algorithm>
#include <map>
#include <set>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/claims.h"
#include "host/books/postingkernel/clearedstates.h"
#include "host/books/postingkernel/discounts.h"
#include "host/books/postingkernel/formerlinks.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/orderprogress.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/documents/postingmodel/bouncedcheck.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/deposit.h"
#include "host/documents/postingmodel/orderlines.h"
#include "host/documents/postingmodel/paidjobs.h"
#include "host/documents/postingmodel/postedpurchase.h"
#include "host/documents/postingmodel/rowsbeside.h"
#include "host/documents/postingmodel/salesorder.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/postingmodel/transferofcredits.h"
#include "host/ground/baseruntime/memory.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/screenengine/messages.h"

namespace {

constexpr int32_t kLinkedOnes = 8, kFurtherOnes = 9, kReconciledOne = 32;

// To that line of it; 0: to any.
std::set<uint32_t> LinkedTransactions(uint32_t recNum, uint32_t line = 0, uint32_t types = kAllLinkTypes) {
    // A set, because two transactions can be linked by several lines and should be named once. The
    // callers also rely on it for merging and erasing.
    std::set<uint32_t> linked;
    LTransListTag* links = nullptr;
    ReadLinksTrans2Trans(recNum, &links, 0, types, 0);
    for (int32_t n = 0; links && n < links->count; ++n) {
        const LTransEntry& link = links->entries[n];
        // Hidden link types are left out only when the caller asks for all types. A caller that
        // names its types gets exactly these, hidden or not.
        const bool isWanted = types != kAllLinkTypes || !DoesLink(link.linkType, kAreHidden);
        if (isWanted && (!line || link.firstLine == line)) linked.insert(link.transRecNum);
    }
    // The list belongs to this function once it is read, and it has to go back to the memory
    // manager that is used here, not to delete.
    Util::GetMemoryManager()->Free(links);
    linked.erase(recNum);  // one of its own lines may have used another
    return linked;
}

// That entry of the texts, with the first of them, and how much each is about. Entry 0: only these.
Util::TString DescribeLinks(int32_t entry, const std::set<uint32_t>& linked,
                            const std::map<uint32_t, BalType>& amounts = {}) {
    // Keeps the message short. With 7 linked ones, five are named and the closing line speaks of 7
    // - 5 = 2 more.
    constexpr int32_t kShown = 5;
    Util::TString names;
    int32_t count = 0;
    for (uint32_t other : linked) {
        // The loop goes on after the fifth without naming the rest, because the count has to reach
        // the full number for the closing line. The set is ordered, so the lowest record numbers
        // are the ones shown.
        if (++count > kShown) continue;
        const DateType32 date = TargType(other, kFeatureLookOnly).GetMasterDate();
        names += Util::TString("\n") + TitleOfTransaction(other) + ", " + DateToString(date);
        // Callers without amounts pass an empty map, and then each line ends with the date.
        if (const auto amount = amounts.find(other); amount != amounts.end())
            names += Util::TString(": ") + Money2Str(amount->second);
    }
    if (count > kShown) {
        names += Util::TString("\n") +
                 FilledText(kTextsTransactionQuestions, kFurtherOnes, std::to_string(count - kShown).c_str());
    }
    return entry ? FilledText(kTextsTransactionQuestions, entry, names) : names;
}

}  // namespace

// --- What holds it back ---

namespace {

// Goes one link further: from the payments to the transactions that are tied to them by a bounce.
std::set<uint32_t> EntriesOfBounces(const std::set<uint32_t>& payments) {
    std::set<uint32_t> entries;
    for (uint32_t payment : payments) entries.merge(LinkedTransactions(payment, 0, 1u << kLinkBounce));
    return entries;
}

// The first one that is there says it.
constexpr struct {
    // Used as a bit position in the mask that UsersThatHoldBack returns.
    LinkTypeType type;
    HRESULT refusal;
} kHoldBacks[] = {{kLinkBounce, kErrBounced},
                  {kLinkDeposit, kErrOnDeposit},
                  {kLinkOrderReceipt, kErrOrderReceived},
                  {kLinkOrderBill, kErrOrderReceived},
                  {kLinkReceiptBill, kErrMatched}};

}  // namespace

// Asks from the specific to the general: first the table, then any other user, then a bounced
// check, then a used advance. The first that applies decides the code, and DescribeHindrance can
// explain each of these codes.
HRESULT HeldBackBy(uint32_t recNum, TViewType view) {
    const uint32_t users = UsersThatHoldBack(recNum);
    // The order of the table matters when several bits are set: a payment that is both bounced and
    // on a deposit is refused with kErrBounced.
    for (const auto& row : kHoldBacks) {
        if (users >> row.type & 1) return row.refusal;
    }
    // Bits that have no row in the table still hold the transaction back, only with the general
    // code.
    if (users) return kErrLinked;
    if (HasBroughtBouncedCheck(recNum)) return kErrDepositBounced;
    // The view is compared first, so the prepayments are looked up for no other kind.
    const bool isUsedAdvance =
        view == TVIEW_APPPAY && PrepaymentsDBManager::IsTxnAssociatedWithPrepayment(recNum, view);
    return isUsedAdvance ? kErrPrepaymentUsed : kOk;
}

// Each code is paired with the link types that can have caused it, so that the user sees only the
// transactions that matter for this refusal. A new code needs a row here, or it is shown without a
// list.
Util::TString DescribeHindrance(const CTransaction& transaction, HRESULT code) {
    constexpr int32_t kSeeThese = 62;
    constexpr struct {
        HRESULT code;
        uint32_t types;
    } kHindrances[] = {{kErrLinked, kAllLinkTypes},
                       {kErrPending, kAllLinkTypes},
                       {kErrKindIsPaid, kAllLinkTypes},
                       {kErrPrepaymentUsed, kAllLinkTypes},
                       {kErrOnDeposit, 1u << kLinkDeposit},
                       {kErrBounced, 1u << kLinkBounce},
                       {kErrDepositBounced, 1u << kLinkDeposit},
                       {kErrMatched, LinksThat(kPurchase)},
                       {kErrOrderReceived, LinksThat(kPurchase)},
                       {kErrLineReceived, LinksThat(kPurchase)},
                       {kErrLineInvoiced, LinksThat(kInvoice)},
                       {kErrOrderInvoiced, LinksThat(kInvoice)},
                       {kErrOverApplied, LinksThat(kRefund)}};
    const auto* found = std::ranges::find(kHindrances, code, [](const auto& each) { return each.code; });
    if (found == std::end(kHindrances)) return "";
    std::set<uint32_t> linked = LinkedTransactions(transaction.GetRecNum(), 0, found->types);
    // Two steps away: the links of the deposit lead to its payments, and what the user has to look
    // at are the entries that bounced those.
    if (code == kErrDepositBounced) linked = EntriesOfBounces(linked);
    return linked.empty() ? "" : DescribeLinks(kSeeThese, linked);
}

// --- What gives way ---

Util::TString DescribeLinksOf(const CTransaction& transaction) {
    // Asks for all types, so hidden links are not mentioned.
    const std::set<uint32_t> linked = LinkedTransactions(transaction.GetRecNum());
    return linked.empty() ? "" : DescribeLinks(kLinkedOnes, linked);
}

// That of a credit memo which was processed online goes with it.
Util::TString DescribeRefunds(const CTransaction& transaction) {
    constexpr int32_t kGivenBack = 61;
    constexpr uint32_t kOfItsOwn = LinksThat(kRefund) & ~(1u << kLinkCardRefundOther);
    const std::set<uint32_t> linked = LinkedTransactions(transaction.GetRecNum(), 0, kOfItsOwn);
    return linked.empty() ? "" : DescribeLinks(kGivenBack, linked);
}

namespace {

// Their windows show what they pay, and the user changes it there.
bool IsPayment(TViewType view) {
    return view == TVIEW_APPPAY || view == TVIEW_BILLCHECK || view == TVIEW_BILLCCARD ||
           view == TVIEW_AR_CCREFUND;
}

// Tells whether the changed line can still carry what was settled on the stored one. If 100 had 40
// open, 60 is settled: 70 still covers it, 50 doesn't, and -70 doesn't either, as the sign has
// turned. Another account or name fails whatever the amount.
bool StillCoversItsLinks(const TargType& stored, const TransTag& changed) {
    const BalType settled = stored.GetForeignAmount() - OpenTargetBalance(&stored, 1);
    if (IsZero(settled)) return true;
    // Lines are matched by record number, since their position may have changed in the edit.
    for (int32_t index = 0; const TargType* line = changed.GetTarget(index); ++index) {
        if (line->GetRecNum() != stored.GetRecNum()) continue;
        const BalType& amount = line->GetForeignAmount();
        return line->GetAccnt() == stored.GetAccnt() && line->GetName() == stored.GetName() &&
               amount.IsNegative() == settled.IsNegative() && BalAbsCompare(amount, settled) >= 0;
    }
    // The line was removed, and with it goes everything that was settled on it.
    return false;
}

bool HasNewOwner(const TEditTag& edit) {
    return !(edit.t->GetTarget(0)->GetName() == edit.oldT->GetTarget(0)->GetName());
}

// What is open again on the others; those on which nothing is aren't named. What was only given up is gone,
// and a customer's payment goes along with an invoice that gets another job of his.
void CountWhatGivesWay(const TargType& stored, const TransTag& changed, std::set<uint32_t>& linked,
                       std::map<uint32_t, BalType>& amounts) {
    // Null when the line was removed. Then, as with another name or account, it is no longer the
    // same debt and each link counts with its full amount.
    const TargType* now = FindLine(&changed, stored.GetRecNum());
    const bool isSameDebt = now && now->GetAccnt() == stored.GetAccnt() && now->GetName() == stored.GetName();
    // What the changed line can still hold of each link, by its credit and charge. It stays empty
    // when the debt is no longer the same.
    std::map<std::pair<uint32_t, uint32_t>, BalType> left;
    for (const AppliedAmount& link : isSameDebt ? LinksThatFit(*now) : std::vector<AppliedAmount>())
        left[{link.credit, link.charge}] = link.amount;
    for (const AppliedAmount& link : ReadAppliedAmounts(stored.GetRecNum())) {
        // The stored line may be either side of the link; the other side is a line too, and its
        // transaction is what gets named.
        const uint32_t other =
            TargType(link.charge == stored.GetRecNum() ? link.credit : link.charge, kFeatureLookOnly)
                .GetMasterRecNum();
        // The caller has put every settling transaction into the set. Each is taken out here until
        // an amount has been counted for it, and the insert below brings it back.
        if (!amounts.contains(other)) linked.erase(other);
        if (now && !isSameDebt && GoesAlong(link, stored, *now)) continue;
        const auto fitted = left.find({link.credit, link.charge});
        if (DoesLink(link.type, kDiscount) || (isSameDebt && fitted == left.end())) continue;
        // Only the part that no longer fits is open again: of a link of 80 that can keep 50, it is
        // 30. Several links to one transaction add up. The lookup is dereferenced only for the
        // same debt, where the line above has ruled out a missing entry.
        amounts[other] = amounts[other] + link.amount - (isSameDebt ? fitted->second : BalType_ZERO_DOLLAR);
        linked.insert(other);
    }
}

std::set<uint32_t> LinksThatGiveWay(const TEditTag& edit, uint32_t recNum,
                                    std::map<uint32_t, BalType>& amounts) {
    std::set<uint32_t> linked;
    // For a payment only a new owner matters here, and only its refunds are returned, without
    // amounts.
    if (IsPayment(edit.oldT->GetMaster()->GetView()))
        return HasNewOwner(edit) ? LinkedTransactions(recNum, 0, LinksThat(kRefund)) : linked;
    for (int32_t index = 0; const TargType* stored = edit.oldT->GetTarget(index); ++index) {
        const CAccnt& account = stored->GetAccnt();
        // Settling happens on receivables, payables and customer prepayments; other lines, such as
        // income or items, are passed over.
        const bool isDebt =
            account.IsValid() &&
            (DoAccntTypesMatch(account.GetType(), KxEnumerations::kAccntsReceivableAndPayable) ||
             account.IsSpecial(KxEnumerations::kSpecialCustomerPrepayments));
        if (!isDebt || StillCoversItsLinks(*stored, *edit.t)) continue;
        // Starts with all that settle this line; CountWhatGivesWay then narrows the set, so it has
        // to come second.
        linked.merge(LinkedTransactions(recNum, stored->GetRecNum(), LinksThat(kSettle)));
        CountWhatGivesWay(*stored, *edit.t, linked, amounts);
    }
    return linked;
}

// What somebody had paid, and a change took back, is paid again as soon as it can be.
std::set<uint32_t> LinksThatComeBack(const TEditTag& edit, std::map<uint32_t, BalType>& amounts) {
    std::set<uint32_t> linked;
    if (IsPayment(edit.oldT->GetMaster()->GetView())) return linked;
    for (int32_t index = 0; const TargType* line = edit.t->GetTarget(index); ++index) {
        // Other accounts have no open lines that a link could settle.
        if (!KeepsOpenLines(line->GetAccnt())) continue;
        // Two sources are joined, since links that come back by themselves and those that entries
        // bring again are worded alike.
        std::vector<AppliedAmount> links = WhatComesBack(*line);
        std::ranges::copy(WhatEntriesBringAgain(*line), std::back_inserter(links));
        for (const AppliedAmount& link : links) {
            const uint32_t other = link.charge == line->GetRecNum() ? link.credit : link.charge,
                           master = TargType(other, kFeatureLookOnly).GetMasterRecNum();
            // Added up for each transaction: 20 and 30 on two lines of the same invoice are shown
            // as 50.
            amounts[master] = amounts[master] + link.amount;
            linked.insert(master);
        }
    }
    return linked;
}

// Users of a line depend on its amount, quantity, name and whether it posts. Other edits, such as
// to a memo, leave it as used; a line that was removed does not.
bool IsAsUsed(const TargType& stored, const TransTag& changed) {
    for (int32_t index = 0; const TargType* line = changed.GetTarget(index); ++index) {
        if (line->GetRecNum() == stored.GetRecNum())
            return line->GetForeignAmount() == stored.GetForeignAmount() &&
                   line->GetQuantity() == stored.GetQuantity() && line->GetName() == stored.GetName() &&
                   changed.GetMaster()->Posts() == stored.GetIsPosted();
    }
    return false;
}

std::set<uint32_t> UsersOfChangedLines(const TEditTag& edit) {
    std::set<uint32_t> users;
    // A sales order that goes to another customer counts as changed in every line, even where the
    // lines themselves are the same.
    const bool isForAnother = edit.oldT->GetMaster()->GetView() == TVIEW_SALESORDER && HasNewOwner(edit);
    for (int32_t index = 0; const TargType* stored = edit.oldT->GetTarget(index); ++index) {
        if (!isForAnother && IsAsUsed(*stored, *edit.t)) continue;
        users.merge(UsersToName(*stored));
    }
    return users;
}

// Its lines stay, but have another item or customer now.
std::set<uint32_t> OrdersThatAreLeft(const TEditTag& edit) {
    constexpr uint32_t kOfOrders = LinksThat(kUseOrders) | LinksThat(kPurchase);
    std::set<uint32_t> orders;
    for (int32_t index = 1; const TargType* stored = edit.oldT->GetTarget(index); ++index) {
        // Lines that came from no order, and those that were removed, give null and are not
        // reported; the text is about lines that stay. The shift binds tighter than the mask.
        const TargType* now =
            kOfOrders >> stored->GetLinkType() & 1 ? FindLine(edit.t, stored->GetRecNum()) : nullptr;
        const bool isLeft = now && (now->GetLinkedLine() != stored->GetLinkedLine() ||
                                    IsOfOthersOrder(*now, edit.t->GetTarget(0)->GetName()));
        // The order is found through the stored link, because the present one may already point
        // elsewhere or nowhere.
        if (isLeft) orders.insert(TargNumToMasterNum(stored->GetLinkedLine(), TVIEW_ANY));
    }
    orders.erase(0);  // it was deleted
    return orders;
}

// The line takes more again, or all of it as it returns to its order, and others have taken that since.
bool TakesWhatOthersHave(const TargType& stored, const TargType& now, uint32_t master) {
    // A line that points to another order line now takes its whole quantity there, so it needn't
    // exceed its stored value to count.
    const bool returns = now.GetLinkedLine() != stored.GetLinkedLine();
    const OrderProgress order = ReadOrderProgress(now.GetLinkedLine(), master);
    // Bills that don't come from a receipt are measured against what others have billed, and
    // everything else against what others have received.
    const bool isBilledApart = now.GetView() == TVIEW_BILL && now.GetLinkType() != kLinkOrderReceipt;
    const BalType &others = isBilledApart ? order.billed : order.received,
                  taken = TakenBy(now, order.isByAmount);
    const bool takesMore = returns || taken > TakenBy(stored, order.isByAmount);
    // With 10 ordered and 4 taken by others, a change from 5 to 7 gives 4 + 7 = 11 and is
    // reported, while one to 6 just fits. Where others have taken nothing, nobody is affected and
    // the answer is false.
    return IsNonZero(others) && takesMore && others + taken > order.ordered;
}

std::set<uint32_t> OrdersThatAreExceeded(const TEditTag& edit, uint32_t master) {
    constexpr uint32_t kOfOrders = LinksThat(kInvoice) | LinksThat(kPurchase);
    std::set<uint32_t> orders;
    for (int32_t index = 1; const TargType* stored = edit.oldT->GetTarget(index); ++index) {
        const TargType* now = FindLine(edit.t, stored->GetRecNum());
        const bool isOfOrder = now && now->GetLinkedLine() && kOfOrders >> now->GetLinkType() & 1;
        // Compared first, so that the progress of an order is read only for lines whose link,
        // quantity or amount was edited.
        const bool hasChanged = isOfOrder && (now->GetLinkedLine() != stored->GetLinkedLine() ||
                                              now->GetQuantity() != stored->GetQuantity() ||
                                              now->GetForeignAmount() != stored->GetForeignAmount());
        if (hasChanged && TakesWhatOthersHave(*stored, *now, master))
            orders.insert(TargNumToMasterNum(now->GetLinkedLine(), TVIEW_ANY));
    }
    return orders;
}

// A void lets go of all that a deletion would. Landed cost has a question of its own.
std::set<uint32_t> LinksOfNewVoid(const CTransaction& transaction) {
    const bool isNew =
        transaction.IsVoid() && !CTransaction::IsVoid(*transaction.GetTEditHandle()->oldT->GetTarget(0));
    // Hidden types have to be masked out here, because LinkedTransactions leaves them out by
    // itself only when asked for all types.
    constexpr uint32_t kOthers = ~(LinksThat(kAreHidden) | 1u << kLinkLandedCost);
    return isNew ? LinkedTransactions(transaction.GetRecNum(), 0, kOthers) : std::set<uint32_t>();
}

// More money than before, or money that paid somebody else's debts, or those on another account.
bool HasMoneyToSpread(const TEditTag& edit) {
    const TargType &before = *edit.oldT->GetTarget(0), *debt = edit.oldT->GetTarget(1),
                   *debtNow = edit.t->GetTarget(1);
    // Compared by size without the sign: from -100 to -120 is more money, to -80 is less.
    return BalAbsCompare(edit.t->GetTarget(0)->GetForeignAmount(), before.GetForeignAmount()) > 0 ||
           HasNewOwner(edit) || (debt && debtNow && !(debt->GetAccnt() == debtNow->GetAccnt()));
}

// A payment that was corrected isn't spread anew: what it has more than its ticked ones take pays nothing
// until somebody says what.
Util::TString DescribeMoneyLeft(const CTransaction& transaction) {
    constexpr int32_t kTickThem = 64, kRecalculate = 65, kLeftOver = 66, kDiscountsStay = 67,
                      kDiscountsOfBillsStay = 68;
    const auto* payment = dynamic_cast<const RowsBeside*>(&transaction);
    if (!payment || !HasMoneyToSpread(*transaction.GetTEditHandle())) return "";
    const auto& [amount, open, discounts, followsTicks] = payment->GetMoneyLeft();
    // Kinds that don't override GetMoneyLeft report zero and end here. So does money left over
    // when there is neither an open transaction nor a discount to speak of.
    if (!IsGTZero(amount) || (open.empty() && discounts.empty())) return "";
    const auto describe = [](const std::map<uint32_t, BalType>& amounts) {
        std::set<uint32_t> named;
        for (const auto& [recNum, each] : amounts) named.insert(recNum);
        return DescribeLinks(0, named, amounts);
    };
    // If nothing is open, the discounts alone have brought it here and the text speaks of money
    // left over. Otherwise it depends on whether a tick adds to the amount or uses it.
    const int32_t text = open.empty() ? kLeftOver : followsTicks ? kRecalculate : kTickThem;
    const Util::TString question =
        FilledText(kTextsTransactionQuestions, text, Money2Str(amount), describe(open));
    if (discounts.empty()) return question;
    return question + "\n\n" +
           FilledText(kTextsTransactionQuestions, followsTicks ? kDiscountsOfBillsStay : kDiscountsStay,
                      describe(discounts));
}

}  // namespace

YNC_Tag ConfirmRelink(CTransaction* transaction, bool asking, bool* handled) {
    constexpr int32_t kTitle = 13, kLinksGiveWay = 14, kUsersStay = 38, kRecordChanges = 34,
                      kOrdersAreLeft = 41, kOrdersAreExceeded = 42, kTitleOfMoneyLeft = 63,
                      kLinksComeBack = 9500;
    // Without asking, `handled` stays as the caller set it.
    if (!asking) return kAnswerYes;
    const TEditTag& edit = *transaction->GetTEditHandle();
    std::map<uint32_t, BalType> amounts, amountsBack;
    const std::set<uint32_t> linked = LinksThatGiveWay(edit, transaction->GetRecNum(), amounts),
                             back = LinksThatComeBack(edit, amountsBack), users = UsersOfChangedLines(edit),
                             orders = OrdersThatAreLeft(edit),
                             exceeded = OrdersThatAreExceeded(edit, transaction->GetRecNum());
    std::set<uint32_t> others = LinksOfNewVoid(*transaction);
    // A new void may touch transactions that a more specific paragraph names already. They are
    // taken out so that the general list doesn't repeat them.
    for (const auto* named : {&linked, &users, &orders}) {
        for (const uint32_t each : *named) others.erase(each);
    }
    // Leaves the money question out on purpose: if that is the only finding, the box still appears
    // but gets its own title.
    const bool isAsUsed = linked.empty() && back.empty() && users.empty() && orders.empty() &&
                          exceeded.empty() && others.empty();
    Util::TString question = DescribeMoneyLeft(*transaction);
    if (isAsUsed && question.IsEmpty()) return kAnswerYes;
    if (!question.IsEmpty()) question += "\n\n";
    if (!linked.empty()) question += DescribeLinks(kLinksGiveWay, linked, amounts) + "\n\n";
    if (!back.empty()) question += DescribeLinks(kLinksComeBack, back, amountsBack) + "\n\n";
    if (!users.empty()) question += DescribeLinks(kUsersStay, users) + "\n\n";
    if (!orders.empty()) question += DescribeLinks(kOrdersAreLeft, orders) + "\n\n";
    if (!exceeded.empty()) question += DescribeLinks(kOrdersAreExceeded, exceeded) + "\n\n";
    if (!others.empty()) question += DescribeLinks(kLinkedOnes, others) + "\n\n";
    // Being reconciled raises no question by itself; it is added only when there is something else
    // to ask.
    if (IsReconciled(transaction->GetRecNum()))
        question += FilledText(kTextsTransactionQuestions, kReconciledOne,
                               BeginSentence(DescribeTransaction(*edit.oldT))) +
                    " ";
    question += HostText(kTextsTransactionQuestions, kRecordChanges);
    *handled = true;
    // The answer goes back unchanged, so No and Cancel are for the caller to carry out.
    return MessageContextContainer(__FILE__, __LINE__, __func__)
        .YesNoCancelMsgO(GetKXWinInstance(), kTextsTransactionQuestions,
                         isAsUsed ? kTitleOfMoneyLeft : kTitle, question);
}
