/*
 * Offers the lines of a sale for linking, each with its progress and a link back to the line it
 * came from. Counted lines are cut down to the quantity that is left.
 */
#include "host/documents/postingmodel/nonpostingsales.h"

#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/orderlines.h"
#include "host/documents/postingmodel/orderparts.h"

void CNonPostingSalesItemTarget::SetNomTotal(const BalType& total, CBFunctor0) {
    m_line->SetNomTotal(total);
}

HRESULT CNonPostingSalesTransaction::OfferLines(std::vector<OfferedLine>& offered, LinkTypeType type,
                                                uint32_t taker, LockReturnInfoType* info) const {
    TransLock* lock = TransLock::AcquireLock(info, {.master = GetRecNum(),
                                                    .view = GetTViewType(),
                                                    .writeCount = Source().GetWriteCount(),
                                                    .edit = m_edit});
    // Nothing has been appended yet, so the caller's list is as it was.
    if (!lock) return kErrLockFailed;
    // A void sale offers no lines, but still succeeds.
    const int32_t lines = IsVoid() ? 0 : GetItemTargetCount();
    offered.reserve(offered.size() + size_t(lines));
    for (int32_t index = 1; index <= lines; ++index) {
        const TargType& line = *Trans().GetTarget(index);
        OfferedLine& offer =
            offered.emplace_back(OfferedLine{line, ReadOrderProgress(line.GetRecNum(), taker)});
        // Each offered line holds its own reference to the lock. The one taken at the start is
        // given back after the loop, so the lock lasts as long as a line needs it.
        lock->AddReference();
        offer.line.SetTargToLink(line.GetRecNum(), lock, GetTViewType());
        offer.line.SetLinkType(type);
        // Lines that aren't counted are offered as they stand, without a quantity that is left.
        if (!offer.IsCounted()) continue;
        offer.quantity = offer.progress.Left();
        CountWhatIsLeft(offer.line, offer.quantity);
    }
    lock->Release();
    return kOk;
}
