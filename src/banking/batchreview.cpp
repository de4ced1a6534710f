/*
 * Reads the rows of the payment list into plain records, then judges the ticked ones by the card
 * batch that each belongs to. The findings go into the state shared through PaymentsToDeposit(),
 * where the deposit window picks them up, and the return value names a warning. With nothing
 * ticked the review ends early, after noting which brands the batches hold; a later review with a
 * narrower view needs that record to notice cards that are no longer shown.
 */
#include "src/banking/batchreview.h"

#include <algorithm>

#include "host/books/postingkernel/targtype.h"
#include "host/documents/postingmodel/deposit.h"
#include "host/screen/screenengine/transactionlist.h"
#include "host/services/carddesk/cardbatches.h"
#include "src/banking/paymentstodeposit.h"

using namespace KxEnumerations;

namespace {

// Bit n stands for payment type n, so the set can be indexed by a type and combined with
// ShownTypes().
const PaymentTypes kBrands(1 << kPayMasterCard | 1 << kPayDiscover | 1 << kPayVisa);

struct Payment {
    bool isTicked, isCreditCard;
    PayMethTypeType type;
    CardBatch batch;

    bool IsBatched() const { return batch.origin != CardBatch::kNone; }
    // A card outside the three brands still counts when its batch is one of bank cards, which also
    // keeps it out of IsLikeAmEx.
    bool IsBankCard() const { return kBrands[size_t(type)] || batch.isOfBankCards; }
    bool IsLikeAmEx() const {
        return (type == kPayAmericanExpress || type == kPayOtherCard) && !IsBankCard();
    }
    // The service pays it out with its batch.
    bool IsPaidWithBatch() const {
        // A debit card in a kSettled batch counts; in a kOnline batch it counts only if that batch
        // is of bank cards.
        return IsBatched() &&
               (IsBankCard() || (batch.origin == CardBatch::kSettled && type == kPayDebitCard));
    }
};
using Payments = std::vector<Payment>;

Payments ReadPayments(FOTxlTag* list) {
    Payments payments;
    for (int32_t row = 0; row < FOTxlGetCount(list); ++row) {
        const TargType& line = *FOTxlGetTxListHandle(list)->GetLine(row);
        payments.push_back({FOTxlGetCheck(list, row), IsCreditCard(line.GetPayMeth()), TypeOfPayment(line),
                            CardBatches::Of(line)});
    }
    return payments;
}

template <class Test>
bool IsAnyTicked(const Payments& payments, Test test) {
    // std::invoke lets the test be a lambda or a member function such as
    // &Payment::IsPaidWithBatch.
    return std::ranges::any_of(payments,
                               [&](const Payment& each) { return each.isTicked && std::invoke(test, each); });
}

bool IsAnyTickedFrom(const Payments& payments, CardBatch::Origin origin) {
    return IsAnyTicked(payments, [origin](const Payment& each) { return each.batch.origin == origin; });
}

void RecordBatchCardBrands(const Payments& payments, PaymentsToDepositState& state) {
    state.brandsOfBatches.clear();
    for (const Payment& each : payments) {
        // Another type writes a false bit but still creates the entry: a batch of Visa and
        // American Express is recorded with Visa alone.
        if (each.IsBatched())
            state.brandsOfBatches[each.batch.id.c_str()][size_t(each.type)] = kBrands[size_t(each.type)];
    }
}

bool BatchHasUnselectedBrands(const CardBatch& batch, const PaymentsToDepositState& state) {
    const PaymentTypes shown = state.ShownTypes();
    const auto brands = state.brandsOfBatches.find(batch.id.c_str());
    // If a batch was recorded with Visa and MasterCard and only Visa is shown, the MasterCard bit
    // remains and the answer is true. A batch without a record answers false.
    return (shown & kBrands).any() && brands != state.brandsOfBatches.end() &&
           (brands->second & ~shown).any();
}

// Some bank card of the batch is not ticked, or not even shown.
bool IsBatchSplit(const Payments& payments, const PaymentsToDepositState& state) {
    // The first pass marks batches with an unticked bank card, the second looks for a ticked bank
    // card in a marked batch. Two passes are needed because the unticked row may come after the
    // ticked one.
    std::map<std::string, bool> hasUnticked;
    for (const Payment& each : payments)
        hasUnticked[each.batch.id.c_str()] |= each.IsBankCard() && !each.isTicked;
    return IsAnyTicked(payments, [&](const Payment& each) {
        return each.IsBatched() && each.IsBankCard() &&
               (hasUnticked[each.batch.id.c_str()] || BatchHasUnselectedBrands(each.batch, state));
    });
}

void NoteWhetherOnlyOpenBatchIsLeft(const Payments& payments, PaymentsToDepositState& state) {
    const DateType32 open = CardBatches::getPartialBatchIDDate();
    // True when whatever is unticked belongs to the online batch still open. The leftover flags
    // are then cleared, so MaybeShowPaymentsToDeposit doesn't offer the list again.
    state.openBatchOnlyLeft =
        state.somePaymentsLeft && !open.IsZero() &&
        std::ranges::all_of(payments, [open](const Payment& each) {
            return each.isTicked || (each.batch.origin == CardBatch::kOnline && each.batch.date == open);
        });
    if (state.openBatchOnlyLeft) state.somePaymentsLeft = state.leftoverInAllTypes = false;
}

int32_t WarningAboutBatches(const Payments& payments) {
    constexpr int32_t kOfBothServices = 15232, kOnline = 15230, kOnlineWithAmEx = 15246, kPointOfSale = 15231;
    if (CardBatches::UserHasPOSMS()) return CardBatches::HasOnlineService() ? kOfBothServices : kPointOfSale;
    if (!CardBatches::HasOnlineService()) return 0;
    auto isAmExAmongBankCards = [](const Payment& each) {
        return each.type == kPayAmericanExpress && each.batch.isOfBankCards;
    };
    const bool amexInCardBatch = std::ranges::any_of(payments, isAmExAmongBankCards);
    return amexInCardBatch ? kOnlineWithAmEx : kOnline;
}

}  // namespace

int32_t ReviewMerchantBatches(FOTxlTag* list) {
    constexpr int32_t kTwoServicesMixed = 15229;
    PaymentsToDepositState& state = PaymentsToDeposit();
    CardSelection& cards = state.cards;
    const Payments payments = ReadPayments(list);
    const bool knowsBatches = CardBatches::HasMerchantService() || CardBatches::UserHasTerminalDownload();
    NoteWhetherOnlyOpenBatchIsLeft(payments, state);
    if (!FOTxlGetSelectedCount(list)) {
        // Only the view of all types shows every brand of a batch; recording from a filtered list
        // would lose the hidden ones.
        if (state.viewType == kViewAllTypes) RecordBatchCardBrands(payments, state);
        cards.creditCardSelection = cards.creditCardDeposit;
        cards.bankCardBrandSelection = cards.feeCandidateSelection = false;
        return 0;
    }

    const bool selectedBatchedCard = IsAnyTickedFrom(payments, CardBatch::kSettled);
    const bool selectedOnlineCard = IsAnyTickedFrom(payments, CardBatch::kOnline);
    const bool hasBatchKind = knowsBatches && IsAnyTicked(payments, &Payment::IsPaidWithBatch);
    // Without knowledge of batches every ticked payment is of the other kind, so the selection
    // can't count as mixed.
    const bool hasOtherKind = !knowsBatches || IsAnyTicked(payments, std::not_fn(&Payment::IsPaidWithBatch));
    const bool hasAmEx = knowsBatches && IsAnyTicked(payments, &Payment::IsLikeAmEx);
    const bool areAllCards = !IsAnyTicked(payments, [knowsBatches](const Payment& each) {
        return knowsBatches ? !each.IsBatched() : !each.isCreditCard;
    });
    const bool showsOnlyBrands = (state.ShownTypes() & ~kBrands).none();

    // Ticking only a settled Visa gives false; ticking only a settled American Express outside a
    // bank card batch gives true, through the last alternative.
    cards.creditCardSelection =
        areAllCards && (selectedOnlineCard || !selectedBatchedCard || (hasAmEx && !hasBatchKind));
    cards.bankCardBrandSelection = !hasOtherKind && (showsOnlyBrands || selectedOnlineCard);
    // A settled Visa with a settled American Express passes, as hasAmEx excuses the other kind; a
    // settled Visa with a cheque doesn't.
    cards.feeCandidateSelection = selectedBatchedCard && hasBatchKind && (!hasOtherKind || hasAmEx);

    if (selectedBatchedCard && selectedOnlineCard) return kTwoServicesMixed;
    const bool mixedBatchSelection = hasBatchKind && hasOtherKind;
    return mixedBatchSelection || IsBatchSplit(payments, state) ? WarningAboutBatches(payments) : 0;
}
