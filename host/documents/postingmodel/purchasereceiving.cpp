// Item lines that come from open purchase orders, and their links.

#include <algorithm>
#include <map>
#include <set>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/commonkit/locks.h"
#include "host/books/postingkernel/claims.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/enhancedreceiving.h"
#include "host/documents/postingmodel/orderlines.h"
#include "host/documents/postingmodel/orderparts.h"
#include "host/documents/postingmodel/postedpurchase.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/hosttexts.h"

// --- Links ---

std::vector<PurchaseLink> CPurchaseLinkHelper::GetLinks() const {
    // Rows come out in ascending order, with one entry for each linked line, so an order that gave
    // three lines is listed three times. UpdatePurchaseTargets needs that row order when it walks
    // them from the end.
    std::vector<PurchaseLink> links;
    for (int32_t row = 0; const CPurchaseItemTarget* line = m_purchase.GetPurchaseItemTarget(row); ++row) {
        if (line->GetIsReceipt())
            links.push_back({row, TargNumToMasterNum(line->GetTargetToLink(), TVIEW_ANY)});
    }
    return links;
}

OwnedSet CPurchaseLinkHelper::GetLinkedMasters() const {
    OwnedSet masters;
    masters = SetCreate(0, 0);
    m_purchase.GetLinkedMasters(masters);
    return masters;
}

void CPurchaseLinkHelper::PostSave() {
    // While there are unsaved changes the locks stay, since links made with those changes are not
    // stored yet.
    if (!m_purchase.HasChanged()) m_purchase.Trans().ReleaseTargToLinkLocks();
}

bool CPurchaseTransaction::HasPurchaseOrderLinks() const {
    for (int32_t row = 0; const CPurchaseItemTarget* line = GetPurchaseItemTarget(row); ++row) {
        if (line->GetIsReceipt()) return true;
    }
    return false;
}

HRESULT CPurchaseTransaction::GetLinkedMasters(SetTag* out) const {
    for (const PurchaseLink& link : m_links.GetLinks()) SetAddElem(out, link.master);
    return kOk;
}

HRESULT CPurchaseTransaction::UpdatePurchaseTargets(SetTag* newMasters, SetTag*) {
    const std::vector<PurchaseLink> links = m_links.GetLinks();
    // MayChange is asked only when there are links to touch. A purchase without links gets kOk,
    // whatever was chosen.
    if (HRESULT refused = links.empty() ? kOk : MayChange(); FAILED(refused)) return refused;
    const LinesEdit edit(this);
    // Backwards, because deleting a row moves up those behind it. With links in rows 1 and 3,
    // deleting 3 first leaves 1 where it was; deleting 1 first would turn 3 into 2.
    for (auto link = links.rbegin(); link != links.rend(); ++link) {
        if (!newMasters || !SetGetCount(newMasters)) {
            GetPurchaseItemTarget(link->row)->Unlink();
        } else if (!SetContains(newMasters, link->master)) {
            DeleteTargetsAt(link->row, 1);
        }
    }
    return kOk;
}

namespace {

// The save refuses it: without the link, its order would be received or billed once more.
bool HasLostOtherHalf(const TargType& line, const TargType& linked) {
    // No record number means that the linked line is not there any more. Such a link to an order
    // may be let go, but one between receipt and bill stays on the line while it is held.
    return !linked.GetRecNum() && line.GetLinkType() == kLinkReceiptBill && MomentOfLink(line).isHeld;
}

}  // namespace

// The order may have been changed in another window of this program since its lines were taken.
void CPurchaseTransaction::DropStaleLinks() {
    constexpr int32_t kOrderIsGone = 15;
    bool isOrderGone = false;
    for (int32_t row = 0; CPurchaseItemTarget* line = GetPurchaseItemTarget(row); ++row) {
        if (!line->GetIsReceipt() || line->IsOfItsOrder()) continue;
        const TargType linked(line->GetTargetToLink(), kFeatureLookOnly);
        if (HasLostOtherHalf(ItemLine(row), linked)) continue;
        // Only a linked line that is gone leads to the message, told once after the loop however
        // many there are. Where it still exists but the line is not of it any more, the link goes
        // silently.
        isOrderGone |= !linked.GetRecNum();
        line->Unlink();
    }
    if (isOrderGone) GetConfirm()->Tell(HostText(kTextsTransactionQuestions, kOrderIsGone));
}

void CPurchaseTransaction::LinkAgain() {
    const LinesEdit edit(this);
    for (int32_t row = 0; CPurchaseItemTarget* line = GetPurchaseItemTarget(row); ++row) line->LinkAgain();
}

// --- Taking the lines of orders ---

// The members of a group come as lines of their own, each with what is left of it.
class CPurchaseTransaction::Receiving {
  public:
    // m_linked starts with what the item lines here are linked to, and TakeLine adds what it
    // takes. So choosing an order a second time, or reaching a receipt both directly and through
    // its order, gives no second line.
    Receiving(CPurchaseTransaction& purchase, bool scanning) : m_purchase(purchase), m_isScanning(scanning) {
        for (int32_t row = 0; const CTarget* line = purchase.GetItemTarget(row); ++row)
            m_linked.insert(line->GetTargetToLink());
    }

    // Before the first is taken: what returns goes to the line that is most like it.
    void Expect(uint32_t master) {
        TransTag source;
        TransTag* read = &source;
        // For a new purchase, or one that keeps its vendor, m_expected stays empty: there are no
        // lines of a former vendor to match.
        if (!m_purchase.WasOfOtherVendor() || !TransTag::ReadTrans(master, &read)) return;
        // Target 0 is the source line and the expense lines follow it, so item lines begin behind
        // both: with 2 expense lines, at index 3.
        for (int32_t n = 1 + source.GetNumExpenseTargs(); const TargType* line = source.GetTarget(n); ++n) {
            if (IsGTZero(LeftOf(*line))) m_expected.emplace_back(line->GetRecNum(), kFeatureLookOnly);
        }
    }

    // A transaction that cannot be read gives no lines and counts as no error. A refusal ends the
    // work at once, and lines taken before it stay on the purchase.
    HRESULT Take(uint32_t master, TransLock* lock) {
        TransTag source;
        TransTag* read = &source;
        if (!TransTag::ReadTrans(master, &read)) return kOk;
        // Rate and tax are settled before the first line goes in, so that no amount is entered
        // under the former ones.
        TakeRate(source);
        TakeTax(source);
        for (int32_t index = 1 + source.GetNumExpenseTargs(); const TargType* line = source.GetTarget(index);
             ++index) {
            if (HRESULT refused = TakeOtherHalves(*line); FAILED(refused)) return refused;
            if (HRESULT refused = TakeLine(*line, lock); FAILED(refused)) return refused;
        }
        return kOk;
    }

  private:
    // One to one is what a currency gets of which the company knows no rate.
    void TakeRate(const TransTag& source) {
        CCurrencyHelper& currency = *m_purchase.GetCurrencyHelper();
        if (m_purchase.GetRecNum() || currency.GetCurrency().IsHomeCurrency()) return;
        // A rate that is not 1 is kept, whether the user or an earlier order set it. Of two orders
        // at 1.25 and 1.30, the first sets 1.25 and the second changes nothing.
        if (currency.GetExchangeRate() != 1.0f) return;
        currency.SetExchangeRate(source.GetMaster()->GetExchangeRate());
    }

    // The costs of an order are without their tax. A receipt that only counts has that of its own order.
    void TakeTax(const TransTag& source) {
        if (m_purchase.SuppressesTax() || m_purchase.UsesTaxTargets()) return;
        const TargType* tax = source.GetTarget(FindFirstTaxTarg(&source));
        const TargType* first = source.GetTarget(1 + source.GetNumExpenseTargs());
        // Only the first item line is asked for its order. The call for that order sets the tax,
        // and this one then returns because the receipt has no tax line itself.
        if (!tax && first && first->GetLinkType() == kLinkOrderReceipt) {
            TransTag order;
            TransTag* read = &order;
            if (TransTag::ReadTrans(TargNumToMasterNum(first->GetLinkedLine(), TVIEW_ANY), &read))
                TakeTax(order);
        }
        if (!tax) return;
        // GetTaxItemOfName tries this one before those of the tax code, the payee and the
        // preferences. It is forgotten when the payee changes or another transaction is begun.
        m_purchase.m_taxOfOrder = tax->GetItem();
        m_purchase.SetAmountsIncludeTax(source.GetMaster()->GetAmountsIncludeTax());
    }

    // The result is a size without a sign, also for a negative line. Append puts the sign back.
    BalType LeftOf(const TargType& line) const {
        return LeftFor(m_purchase.GetTViewType(), line.GetRecNum(), m_purchase.GetRecNum());
    }

    HRESULT TakeLine(const TargType& line, TransLock* lock) {
        const BalType left = LeftOf(line);
        // The insertion comes second on purpose: a line with nothing left is not noted as taken.
        // If the number was in the set already, second is false and the line is skipped.
        if (!IsGTZero(left) || !m_linked.insert(line.GetRecNum()).second) return kOk;
        if (TargType* sameGoods = FindReturnedFor(line)) return Link(*sameGoods, line, lock), kOk;
        return Append(line, ReadOrderProgress(line.GetRecNum(), m_purchase.GetRecNum()), left, lock);
    }

    // They have left their order with another vendor, and would stand here twice.
    TargType* FindReturnedFor(const TargType& line) const {
        if (!m_purchase.WasOfOtherVendor()) return nullptr;
        std::vector<const TargType*> ordered = {&line};
        for (const TargType& other : m_expected) {
            // TakeLine has put the line itself into m_linked by now, so it is not listed as its
            // own rival, although Expect may have stored it. Lines taken earlier drop out in the
            // same way.
            const bool isRival = other.GetView() == line.GetView() && !m_linked.contains(other.GetRecNum());
            if (isRival) ordered.push_back(&other);
        }
        return FindReturned(ordered, m_purchase.Trans()).front();
    }

    // An order brings along its receipts that wait for this bill, or its bills that wait for these goods.
    HRESULT TakeOtherHalves(const TargType& ordered) {
        for (uint32_t half : EnhancedReceiving::WaitingFor(m_purchase.GetTViewType(), ordered.GetRecNum(),
                                                           m_purchase.GetRecNum())) {
            if (m_linked.contains(half)) continue;
            const uint32_t master = TargNumToMasterNum(half, TVIEW_ANY);
            LockReturnInfoType refusal;
            // These were not chosen by the user, so no lock came with them. If one cannot be had,
            // the whole filling stops with an error.
            TransLock* lock =
                TransLock::AcquireLock(&refusal, {master, MasterType::GetViewByMasterId(master)});
            if (!lock) return kErrOtherHalfInUse;
            const HRESULT result = TakeLine(TargType(half, kFeatureLookOnly), lock);
            // Gives back this function's own reference, before the result is looked at, so that a
            // failure does not keep the lock. If a line was linked, Link has added a reference for
            // it.
            lock->Release();
            if (FAILED(result)) return result;
        }
        return kOk;
    }

    LinkTypeType LinkTo(TViewType source) const {
        if (source != TVIEW_PURCHORD) return kLinkReceiptBill;
        // Only a bill, and only with that preference on, is linked as billing apart from the
        // goods. A check, or a bill without the preference, is linked to the order as its receipt.
        const bool isBilledApart =
            m_purchase.GetTViewType() == TVIEW_BILL && StockPrefs().GetEnhancedInventoryReceiving();
        return isBilledApart ? kLinkOrderBill : kLinkOrderReceipt;
    }

    void Link(TargType& line, const TargType& to, TransLock* lock) const {
        // The line keeps the lock for as long as it needs it, so it gets a reference of its own;
        // the caller's stays the caller's. One lock may serve many lines of an order.
        if (lock) lock->AddReference();
        line.SetTargToLink(to.GetRecNum(), lock, to.GetView());
        line.SetLinkType(LinkTo(to.GetView()));
        // Without this mark the link would go unnoticed: GetLinks, HasPurchaseOrderLinks and
        // DropStaleLinks look at it and not at the linked number.
        line.SetIsReceipt(true);
    }

    HRESULT Append(const TargType& from, const OrderProgress& progress, const BalType& left,
                   TransLock* lock) {
        const int32_t row = m_purchase.GetItemTargetCount();
        if (HRESULT refused = m_purchase.InsertTargetAt(row); FAILED(refused)) return refused;
        TargType& stored = m_purchase.ItemLine(row);
        // The copy brings everything from the order line, so what differs on a purchase has to be
        // set after it. The account is replaced only if the item names a valid one for purchases.
        stored.CopyContent(from);
        stored.SetView(m_purchase.GetTViewType());
        if (const CAccnt account = from.GetItem().GetAccntForPurchases(); account.IsValid())
            stored.SetAccnt(account);
        stored.SetIsPurchase(from.GetItem().IsValid());
        stored.SetUserOverideUnitPrice(true);
        if (!progress.isByAmount) CountWhatIsLeft(stored, left);
        // The copied figures are those of the whole source line. They are emptied here, and the
        // setters below enter what is left.
        stored.SetQuantity(refBalEmptyQty());
        stored.SetNetAmount(refBalEmptyDollar());
        Link(stored, from, lock);

        CItemTarget& line = *m_purchase.GetItemTarget(row);
        line.CompletePlace();
        const BalType taken = from.GetForeignAmount().IsNegative() ? -left : left;
        // Comes before the test for scanning, so a line ordered by amount is filled in either way.
        // With -500 ordered and 200 left, it gets -200.
        if (progress.isByAmount) return line.SetAmount(taken);
        if (m_isScanning) return kOk;
        return line.SetQuantity(from.GetQuantity().IsNegative() ? -left : left);
    }

    CPurchaseTransaction& m_purchase;
    const bool m_isScanning;
    std::set<uint32_t> m_linked;  // lines that are here already
    std::vector<TargType> m_expected;
};

// Receipts and bills come before the orders behind them, which then give only the rest.
HRESULT CPurchaseTransaction::FillFromPOs(const CName&, SetTag* masters, UListType* locks, bool scanning) {
    std::map<uint32_t, TransLock*> locked;
    for (int32_t n = 0; locks && n < locks->GetCount(); ++n) {
        TransLock* lock = *static_cast<TransLock**>(locks->GetItem(n));
        locked[lock->GetRecNum()] = lock;
    }
    const LinesEdit edit(this);
    // Empty lines at the end go first, so that the taken ones follow directly on what was entered.
    while (GetItemTargetCount() && GetItemTarget(GetItemTargetCount() - 1)->IsBlank()) {
        if (HRESULT refused = DeleteTargetsAt(GetItemTargetCount() - 1, 1); FAILED(refused)) return refused;
    }
    Receiving receiving(*this, scanning);
    // A loop of its own, because a returned line is matched against the open lines of all chosen
    // transactions. Taking the first before the others are known could give it goods that fit a
    // later one better.
    for (const auto& [master, lock] : locked) {
        if (masters && SetContains(masters, master)) receiving.Expect(master);
    }
    // The first pass takes what is no order, the second the orders. If order 7 and its receipt 9
    // are chosen, 9 is taken before 7, whatever their place in the set.
    for (const bool orders : {false, true}) {
        for (int32_t n = 0; masters && n < SetGetCount(masters); ++n) {
            const uint32_t master = SetGetNth(masters, n);
            if ((MasterType::GetViewByMasterId(master) == TVIEW_PURCHORD) != orders) continue;
            // What is chosen but came without a lock is passed over without an error.
            if (!locked.contains(master)) continue;
            if (HRESULT refused = receiving.Take(master, locked[master]); FAILED(refused)) return refused;
        }
    }
    return kOk;
}
