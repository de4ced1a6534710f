#include "host/documents/postingmodel/buildassembly.h"

#include <algorithm>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/customfields.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/followup.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/postingkernel/stockroles.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/unitconversion.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/books/storekernel/refusal.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/inwindow.h"
#include "host/documents/postingmodel/subassemblies.h"
#include "host/ground/base/choices.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/screenengine/picklist.h"

using namespace KxEnumerations;

namespace {

const TransactionKind kBuildAssembly = TransactionKind::Of<CBuildAssembly>({TVIEW_BUILDASSEMBLY});

// Serves both as the key under which the choice is remembered and as the name that listeners are
// told.
constexpr char kBuildsSubAssemblies[] = "GetBuildSubAssemblies";
// Figures count the smallest step of a quantity; BalType_ONE_QUANTITY.Figure() of them make one
// unit.
constexpr BalType kNoUnits(kBalQuantity, 0), kMostToBuild(kBalQuantity, 99'999'999'00000);

// The numbers are collected first, so that the query is finished before a caller starts deleting
// what it found. A main build numbered 0, not stored yet, has none.
std::vector<uint32_t> PendingSubBuildsOf(uint32_t mainBuild) {
    std::vector<uint32_t> builds;
    Sql row("SELECT id FROM master WHERE finalAssembly = ? AND finalAssembly > 0 AND pending");
    for (row.With(mainBuild); row.Next();) builds.push_back(uint32_t(row.Int(0)));
    return builds;
}

// Without a valid `ofItem` all pending sub-builds go, otherwise those that build this item. One
// that can't be read or locked is passed over and stays.
void DeleteSubBuildsOf(uint32_t mainBuild, const CItem& ofItem = {}) {
    for (uint32_t recNum : PendingSubBuildsOf(mainBuild)) {
        TransTag build;
        TransTag* read = &build;
        LockReturnInfoType info;
        if (!TransTag::ReadTrans(recNum, &read)) continue;
        if (ofItem.IsValid() && build.GetTarget(0)->GetItem() != ofItem) continue;
        if (build.AcquireTransLock(&info, false)) build.Delete(nullptr);
    }
}

// Listens for deleted builds wherever they are deleted. A sub-build reported here takes its own
// pending sub-builds along, level by level.
struct DeletedBuilds : CNotify<CNotifyDataTransChanged> {
    void Notify(const CNotifyDataTransChanged* data) override {
        if (data->kind == kTransDeleted && data->view == TVIEW_BUILDASSEMBLY) DeleteSubBuildsOf(data->recNum);
    }
} g_deletedBuilds;

// A component with a cost below zero takes something off the others. What their worth is, the save finds out.
bool IsWorthSomething(const TransTag*, const TransTag* saved) {
    const bool isBuilt = saved && saved->GetMaster()->GetView() == TVIEW_BUILDASSEMBLY;
    if (!isBuilt || !saved->GetMaster()->Posts() || !saved->GetTarget(0)->GetAmount().IsNegative())
        return true;
    // Component amounts are normally negative, so a positive one marks a cost below zero. The loop
    // stops at the first such line, or at the last line if there is none, and the message names
    // its item.
    int32_t n = 1;
    while (saved->GetTarget(n + 1) && !IsGTZero(saved->GetTarget(n)->GetAmount())) ++n;
    return RefuseSave(std::string("The cost of ") + saved->GetTarget(n)->GetItem().GetName() +
                      " is below zero, and takes off more than the other components are worth.");
}

const FollowUpOfRecording kIsWorthSomething(&IsWorthSomething);

}  // namespace

// An assembly without components can't be built, so it counts as ordinary stock.
bool IsSubAssembly(const CItem& item) {
    return item.GetType() == kItemAssembly && item.GetSubCount() > 0;
}

// Relies on the order of the item types: those up to other charges qualify, apart from fixed
// assets.
bool CanBeComponent(const CItem& item) {
    return item.GetType() <= kItemOtherCharge && item.GetType() != kItemFixedAsset;
}

// --- A component ---

const BalType& CBuildAssemblyItemTarget::GetBasePerItemQty() const {
    return Line().GetPerItemQty();
}

CBuildAssembly& CBuildAssemblyItemTarget::Build() const {
    return *static_cast<CBuildAssembly*>(m_transaction);
}

// The share of one assembly is stored in the item's base unit and converted for the unit of the
// line, in both directions.
BalType CBuildAssemblyItemTarget::GetPerItemQty() const {
    return ConvertQtyFromBaseUnitToRelatedUnit(GetBasePerItemQty(), GetUnit());
}
HRESULT CBuildAssemblyItemTarget::ValidatePerItemQty(const BalType& quantity) const {
    if (!m_transaction) return kOk;
    const BalType each = ConvertQtyFromRelatedUnitToBaseUnit(quantity, GetUnit());
    // Components are used up, so a share above zero is refused. A share of -2 with 10 assemblies
    // is checked as a need of -20.
    return IsGTZero(each) ? kErrBuildNegative
                          : ValidateNeed(BalMultiplyQnty(each, Build().GetQuantityToBuild()));
}
HRESULT CBuildAssemblyItemTarget::SetPerItemQty(const BalType& quantity, CBFunctor0 except) {
    auto store = [&] { PutPerItemQty(ConvertQtyFromRelatedUnitToBaseUnit(quantity, GetUnit())); };
    return Put("GetPerItemQty", except, GetPerItemQty(), quantity, store, ValidatePerItemQty(quantity));
}
HRESULT CBuildAssemblyItemTarget::ValidateUOMQuantity(const BalType& quantity) const {
    return m_transaction ? ValidateNeed(ConvertQtyFromRelatedUnitToBaseUnit(quantity, GetUnit())) : kOk;
}

// Less than before is always taken, so that a shortage can be mended line by line.
HRESULT CBuildAssemblyItemTarget::ValidateNeed(const BalType& baseQuantity) const {
    if (baseQuantity.IsError()) return kErrAmountTooLarge;
    if (IsGTZero(baseQuantity)) return kErrBuildNegative;
    const CBuildAssembly& build = Build();
    // Both figures are negative, so going from -4 to -10 asks for 6 more. Those are added to what
    // all lines of the item need now: with another line of 3, that is 7 + 6 = 13.
    const BalType more = GetQuantity() - baseQuantity;
    if (build.GetPending() || !build.IsLimitedBy(GetItem()) || !IsGTZero(more)) return kOk;
    const int32_t item = GetItem().GetRecNum();
    const BalType need = build.GetNeeds(build.GetQuantityToBuild())[item] + more;
    return build.Covers({{item, need}}) ? kOk : kErrComponentsShort;
}

// Compares what all lines of this item need at this line's site with the stock there, while
// ValidateNeed looks at all sites together. A line without a site has nothing to compare.
HRESULT CBuildAssemblyItemTarget::ValidatePerItemQtyForSite() const {
    const CBuildAssembly& build = Build();
    const int32_t item = GetItem().GetRecNum(), site = GetSite().GetRecNum();
    if (build.GetPending() || !site || !build.IsLimitedBy(GetItem())) return kOk;
    const BalType need = build.GetNeeds(build.GetQuantityToBuild(), site)[item];
    return build.Covers({{item, need}}, site) ? kOk : kErrStockShort;
}

// Stores without checking; SetPerItemQty checks beforehand. The line's quantity is worked out
// again at once, so that share and quantity agree.
void CBuildAssemblyItemTarget::PutPerItemQty(const BalType& baseQuantity) {
    m_line->SetPerItemQty(baseQuantity);
    FollowQuantityToBuild();
}

void CBuildAssemblyItemTarget::FollowQuantityToBuild() {
    if (GetItem().IsNotValid()) return;
    const BalType& assemblies = Build().GetQuantityToBuild();
    // Tells Stored that this quantity comes from the share. Without the flag the share would be
    // divided out of the product again and could drift by rounding.
    m_isFollowing = true;
    SetQuantity(assemblies.HasFigure()
                    ? BalType(kBalQuantity, BalMultiplyQnty(GetBasePerItemQty(), assemblies).Figure())
                    : refBalEmptyQty());
    m_isFollowing = false;
}

void CBuildAssemblyItemTarget::Stored(const char* getter) {
    if (Line().GetIsSource()) return CTarget::Stored(getter);
    // Taken before the base class handles the change, which may switch the line to the new item's
    // unit.
    const BalType shown = GetPerItemQty();  // another item keeps the figure: one roll is not fifty pieces
    CItemTarget::Stored(getter);
    const std::string_view stored = getter;
    const BalType& assemblies = Build().GetQuantityToBuild();
    if (stored == "GetItem") {
        SetSite(GetItem().IsInventoryOrAssembly() ? Build().GetSite() : CSite());
        if (GetItem().IsNotValid()) SetQuantity(refBalEmptyQty());
        // Without an item the share is empty. An item on a line that had a share keeps the number
        // shown, and one on a fresh line starts with one unit per assembly, as -1.
        PutPerItemQty(GetItem().IsNotValid()            ? refBalEmptyQty()
                      : GetBasePerItemQty().HasFigure() ? shown
                                                        : -BalType_ONE_QUANTITY);
    } else if ((stored == "GetUOMQuantity" || stored == "GetUnitString") && !m_isFollowing &&
               IsNonZero(assemblies) && GetItem().IsValid()) {
        if (!GetQuantity().HasFigure()) SetQuantity(kNoUnits);  // nothing is not one unit here
        // The way back from a typed quantity: -20 for 10 assemblies makes a share of -2. With no
        // assemblies the condition above keeps this from dividing by zero.
        m_line->SetPerItemQty(GetQuantity() / assemblies);
    }
}

// Stock items are valued at their cost on the build's date, others at the unit cost of the item.
// Both are per base unit and converted to the line's unit.
BalType CBuildAssemblyItemTarget::GetProposedPrice() const {
    const BalType cost = GetItem().IsInventoryOrAssembly()
                             ? UnitCostOn(GetItem().GetRecNum(), m_transaction->GetDate())
                             : GetItem().GetUnitCost();
    return ConvertRateFromBaseUnitToRelatedUnit(cost, GetUnit());
}

// What this line used up when the build was last stored. It is zero for a build that was pending,
// for a new line, and when the line now has another item.
BalType CBuildAssemblyItemTarget::GetOldQuantity() const {
    const TargType* stored = m_transaction && Build().WasBuilt() ? m_transaction->FindStored(*this) : nullptr;
    return stored && stored->GetItem() == GetItem() ? stored->GetQuantity() : kNoUnits;
}

BalType CBuildAssemblyItemTarget::GetQtyOnHand() const {
    if (!m_transaction || !GetItem().IsInventoryOrAssembly()) return refBalEmptyQty();
    const BalType there =
        QuantityAt(GetItem().GetRecNum(), GetSite().GetRecNum(), 0, m_transaction->GetDate());
    return ConvertQtyFromBaseUnitToRelatedUnit(there, GetUnit());
}

Util::TString CBuildAssemblyItemTarget::GetItemType() const {
    constexpr int16_t kItemTypes = 5003;
    // Loaded on first use and shared by all lines from then on.
    static const std::unique_ptr<PickListTag> types(PickListIDLoadResource(GetKXWinInstance(), kItemTypes));
    return PickListGetText(types.get(), int16_t(GetItem().GetType()));
}

// --- The assembly ---

void CBuildAssembly::SetFinalAssemblyTransactionId(uint32_t mainBuild) {
    GetMaster()->SetFinalAssembly(mainBuild);
}

CTarget* CBuildAssembly::NewTarget(TargType* line, LineGroup) {
    return new CBuildAssemblyItemTarget(this, line);
}
CBuildAssemblyItemTarget* CBuildAssembly::GetBuildSourceTarget() const {
    return static_cast<CBuildAssemblyItemTarget*>(GetSourceTarget());
}
CBuildAssemblyItemTarget* CBuildAssembly::GetComponent(int32_t row) const {
    return static_cast<CBuildAssemblyItemTarget*>(GetItemTarget(row));
}

void CBuildAssembly::SetDefaults() {
    CCustomStyle usual;
    ELStyleGetDefaultForView(&usual, TVIEW_BUILDASSEMBLY, 0);
    GetMaster()->SetCustomStyle(usual);
    // Stays empty until TakeUpAssembly sets the account of the chosen assembly.
    Source().SetAccnt(CAccnt());
}

const CItem& CBuildAssembly::GetAssemblyItem() const {
    return Source().GetItem();
}
HRESULT CBuildAssembly::ValidateAssemblyItem(const CItem& item) const {
    // A new build may be without an assembly while it is filled in; a stored one can't have it
    // removed.
    if (item.IsNotValid()) return GetRecNum() ? kErrNoAssembly : kOk;
    if (item.IsNew()) return kErrAssemblyNotSaved;
    if (item.GetType() != kItemAssembly) return kErrItemNotAllowed;
    return item.GetSubCount() ? kOk : kErrNoComponents;
}
HRESULT CBuildAssembly::SetAssemblyItem(const CItem& item, CBFunctor0 except) {
    auto store = [&] {
        Source().SetItem(item);
        TakeUpAssembly();
    };
    return Put("GetAssemblyItem", except, GetAssemblyItem(), item, store, ValidateAssemblyItem(item));
}

// Replaces whatever depended on the former assembly: the account, serial numbers, expiration date,
// custom fields and all component lines, including any changed by hand.
void CBuildAssembly::TakeUpAssembly() {
    const LinesEdit edit(this);
    SetAccount(GetAssemblyItem().GetInvAccnt());
    SetSerialNumber("");
    SetExpirationDate({});
    for (int32_t i = 0; i < kCustomItemFields; ++i)
        SetCustFldDataAt(i, GetAssemblyItem().GetCustFieldData(i));
    DeleteAllItemTargets();
    for (const CItem::Member& member : GetAssemblyItem().GetMembers()) {
        CTarget* added = nullptr;
        if (FAILED(AddTarget(&added))) return;
        auto& line = static_cast<CBuildAssemblyItemTarget&>(*added);
        // The item comes first, because FollowQuantityToBuild does nothing on a line without one.
        // The member's quantity then replaces the default that setting the item gave: 3 per
        // assembly becomes -3, and a member without a figure counts as 1.
        if (SUCCEEDED(line.SetItem(CItem(member.item))))
            line.PutPerItemQty(member.quantity.HasFigure() ? -member.quantity : -BalType_ONE_QUANTITY);
    }
}

bool CBuildAssembly::HasSubItemsWOExpenseAccount(const CItem& assembly) {
    return std::ranges::any_of(assembly.GetMembers(), [](const CItem::Member& member) {
        const CItem item(member.item);
        return !item.IsInventoryOrAssembly() && item.GetPurchAccnt().IsNotValid();
    });
}

const BalType& CBuildAssembly::GetQuantityToBuild() const {
    return Source().GetQuantity();
}
// Zero passes here, so that the field can be emptied; Validate refuses it at the save. Items with
// serial numbers are built in whole units: 2.5 leaves a remainder and is refused.
HRESULT CBuildAssembly::ValidateQuantityToBuild(const BalType& quantity) const {
    if (quantity.IsNegative()) return kErrBuildNegative;
    if (quantity.IsError() || quantity > kMostToBuild) return kErrBuildTooLarge;
    const bool hasSerials =
        NumberPrefs().GetSerialNumberTracking() && NumberPrefs().GetSerialNumberTracking(GetAssemblyItem());
    if (hasSerials && quantity.Figure() % BalType_ONE_QUANTITY.Figure()) return kErrBuildFraction;
    // Validate passes the quantity that is already set, which makes the comparison below equal,
    // and the subassemblies then stay in the needs.
    Needs needs = GetWholeNeeds(quantity);
    // Whether the subassemblies that lack are to be built is ticked after the quantity; the save asks for
    // all.
    if (!(quantity == GetQuantityToBuild()) && !WasBuilt())
        std::erase_if(needs, [](const auto& need) { return IsSubAssembly(CItem(need.first)); });
    return GetPending() || Covers(needs) ? kOk : kErrComponentsShort;
}
// The shares per assembly stay and the lines are multiplied anew: a share of -2 turns from -20
// into -30 when 15 are built instead of 10.
HRESULT CBuildAssembly::SetQuantityToBuild(const BalType& quantity, CBFunctor0 except) {
    auto store = [&] {
        const LinesEdit edit(this);
        Source().SetQuantity(quantity);
        for (int32_t row = 0; CBuildAssemblyItemTarget* line = GetComponent(row); ++row)
            line->FollowQuantityToBuild();
    };
    return Put("GetQuantityToBuild", except, GetQuantityToBuild(), quantity, store,
               ValidateQuantityToBuild(quantity));
}

// Components are taken where the assembly is built, unless they were given another site.
void CBuildAssembly::TakeUpSite() {
    // The source line still holds the former site here. It has to be read before it is
    // overwritten, as it tells which components had followed the build and which were given a site
    // of their own.
    const CSite before = Source().GetSite();
    Source().SetSite(GetSite());
    SetRSBSite(CSite());
    for (int32_t row = 0; CBuildAssemblyItemTarget* line = GetComponent(row); ++row) {
        const bool follows = line->GetSite().IsNotValid() || line->GetSite() == before;
        if (follows && line->GetItem().IsInventoryOrAssembly()) line->SetSite(GetSite());
    }
}

const CSite& CBuildAssembly::GetRSBSite() const {
    return Source().GetBin();
}
HRESULT CBuildAssembly::ValidateRSBSite(const CSite& bin) const {
    return GetBuildSourceTarget()->ValidateRSBSite(bin);
}
HRESULT CBuildAssembly::SetRSBSite(const CSite& bin, CBFunctor0 except) {
    return Put(
        "GetRSBSite", except, GetRSBSite(), bin, [&] { Source().SetBin(bin); }, ValidateRSBSite(bin));
}

const Util::TString& CBuildAssembly::GetSerialNumber() const {
    return Source().GetSerialNumbers();
}
HRESULT CBuildAssembly::SetSerialNumber(const Util::TString& numbers, CBFunctor0 except) {
    return Put(
        "GetSerialNumber", except, GetSerialNumber(), numbers, [&] { Source().SetSerialNumbers(numbers); },
        GetBuildSourceTarget()->ValidateSerialNumber(numbers));
}

const DateType32& CBuildAssembly::GetExpirationDate() const {
    return Source().GetExpirationDate();
}
HRESULT CBuildAssembly::SetExpirationDate(const DateType32& date, CBFunctor0 except) {
    return Put("GetExpirationDate", except, GetExpirationDate(), date,
               [&] { Source().SetExpirationDate(date); });
}
HRESULT CBuildAssembly::ValidateExpirationDate() const {
    auto hasOther = [this](const Util::TString& number) {
        // A number without a known date passes. The save of a single number that is known with
        // another date is enough to refuse the whole list.
        const DateType32 known = GetExpirationDateOf(GetAssemblyItem().GetRecNum(), number);
        return !known.IsZero() && known != GetExpirationDate();
    };
    return std::ranges::any_of(SplitNumbers(GetSerialNumber()), hasOther) ? kErrOtherExpirationDate : kOk;
}

const char* CBuildAssembly::GetCustFldDataAt(int32_t i) const {
    return Source().GetCustFieldDataAt(i);
}
HRESULT CBuildAssembly::SetCustFldDataAt(int32_t i, const char* text, CBFunctor0 except) {
    return GetBuildSourceTarget()->SetCustFldDataAt(i, text, except);
}
// Not that of line 0, which is another object in every build that a window shows.
FOBinderVoidStar* CBuildAssembly::CustFldDataAtBinder(int32_t i) {
    return new FOIndexedBinder<char[31]>(i, {this, &CBuildAssembly::SetCustFldDataAt},
                                         {this, &CBuildAssembly::GetCustFldDataAt}, {}, {});
}

// Adds the two figures that are kept on the source line to what the base class regards as content.
bool CBuildAssembly::IsContent(const char* getter) const {
    const std::string_view name = getter;
    return name == "GetAssemblyItem" || name == "GetQuantityToBuild" || KindOf::IsContent(getter);
}
void CBuildAssembly::Stored(const char* getter) {
    KindOf::Stored(getter);
    if (getter == std::string_view("GetSite")) TakeUpSite();
}

// --- How many can be built ---

bool CBuildAssembly::WasBuilt() const {
    // Goes by the stored version, not by the present state: a build that was pending when it was
    // stored has used up nothing yet.
    return GetRecNum() && m_edit->oldT->GetMaster()->Posts();
}

bool CBuildAssembly::IsLimitedBy(const CItem& item) const {
    return item.IsInventoryOrAssembly() && !(m_buildsSubAssemblies && IsSubAssembly(item));
}

// For as many as it is about, each line needs what stands there: that may not be a whole multiple.
BalType CBuildAssembly::GetNeedOf(const CBuildAssemblyItemTarget& line, const BalType& assemblies) const {
    const bool isAsEntered = assemblies == GetQuantityToBuild();
    return -(isAsEntered ? line.GetQuantity() : BalMultiplyQnty(line.GetBasePerItemQty(), assemblies));
}

// Adds up lines of the same item, so that two lines can't each claim the same stock. A `site` of 0
// takes in all sites.
CBuildAssembly::Needs CBuildAssembly::GetNeeds(const BalType& assemblies, int32_t site) const {
    Needs needs;
    for (int32_t row = 0; const CBuildAssemblyItemTarget* line = GetComponent(row); ++row) {
        if (!IsLimitedBy(line->GetItem()) || (site && line->GetSite().GetRecNum() != site)) continue;
        BalType& need = needs.try_emplace(line->GetItem().GetRecNum(), kNoUnits).first->second;
        need = need + GetNeedOf(*line, assemblies);
    }
    return needs;
}

// With what the subassemblies take that are built along, out of the same stock.
CBuildAssembly::Needs CBuildAssembly::GetWholeNeeds(const BalType& assemblies) const {
    return m_buildsSubAssemblies && HasSubAssemblies() ? NeedsWithSubBuilds(*this, assemblies)
                                                       : GetNeeds(assemblies);
}

// What it took as it was stored is there for it, even if the bill for it now says that it came later.
BalType CBuildAssembly::GetAvailable(int32_t item, int32_t site) const {
    const BalType onHand = QuantityAt(item, site, 0, GetDate());
    // If the stored build is dated later than this one now is, the stock on this date doesn't show
    // its use yet; adding it back would count it twice.
    if (!WasBuilt() || m_edit->oldT->GetMaster()->GetDate() > GetDate()) return onHand;
    BalType taken = kNoUnits;
    for (int32_t index = 0; const TargType* stored = m_edit->oldT->GetTarget(index); ++index) {
        if (stored->GetItem().GetRecNum() == item && (!site || stored->GetSite().GetRecNum() == site))
            taken = taken - MovedQuantity(*stored);
    }
    // With 6 used by the stored build and 4 on hand, 10 are available. Stock below zero counts as
    // none here, so that the build can still keep its 6.
    return taken + std::max(onHand, kNoUnits);
}

// Empty needs are covered, and an item whose need is zero or less is not looked up.
bool CBuildAssembly::Covers(const Needs& needs, int32_t site) const {
    return std::ranges::all_of(needs, [&](const auto& need) {
        return !IsGTZero(need.second) || need.second <= GetAvailable(need.first, site);
    });
}

bool CBuildAssembly::HasEnoughComponents() const {
    return Covers(GetWholeNeeds(GetQuantityToBuild()));
}

HRESULT CBuildAssembly::GetAssemblyMaxQtyCanBeBuilt(BalType& max, uint8_t& isNotLimited) const {
    isNotLimited = true;
    max = kNoUnits;
    for (const auto& [item, each] : GetNeeds(BalType_ONE_QUANTITY)) {
        if (!IsGTZero(each)) continue;
        // Whole assemblies count: 17 on hand at 5 each make 3. The cap on the next line keeps the
        // multiplication back to a figure from overflowing.
        const int64_t whole = GetAvailable(item, 0).Figure() / each.Figure();
        const BalType most(kBalQuantity, std::min<int64_t>(whole, INT32_MAX) * BalType_ONE_QUANTITY.Figure());
        // The first component that limits replaces the starting zero, and the later ones can just
        // lower the result. If none limits, `max` stays zero and `isNotLimited` true, so callers
        // must look at the flag first.
        max = std::exchange(isNotLimited, false) ? most : std::min(max, most);
    }
    if (m_buildsSubAssemblies && HasSubAssemblies()) LimitBySubAssemblies(max, isNotLimited);
    return kOk;
}

// The largest number is found by halving.
void CBuildAssembly::LimitBySubAssemblies(BalType& max, uint8_t& isNotLimited) const {
    const auto canBuild = [this](int64_t assemblies) {
        return Covers(GetWholeNeeds({kBalQuantity, assemblies * BalType_ONE_QUANTITY.Figure()}));
    };
    int64_t enough = 0,
            tooMany = 1 + (isNotLimited ? kMostToBuild : max).Figure() / BalType_ONE_QUANTITY.Figure();
    if (tooMany <= 1 || canBuild(tooMany - 1)) return;
    // `enough` can be built and `tooMany` can't, until they are neighbours. This assumes that
    // whatever is enough for a number is enough for fewer. If 10 fails and 6 is the most, 5
    // passes, 8 fails, 6 passes and 7 fails.
    while (tooMany - enough > 1) {
        const int64_t middle = enough + (tooMany - enough) / 2;
        (canBuild(middle) ? enough : tooMany) = middle;
    }
    isNotLimited = false;
    max = {kBalQuantity, enough * BalType_ONE_QUANTITY.Figure()};
}

// Reports the first line that its site can't supply.
HRESULT CBuildAssembly::ValidateQuantityForSite() const {
    for (int32_t row = 0; const CBuildAssemblyItemTarget* line = GetComponent(row); ++row) {
        if (HRESULT refused = line->ValidatePerItemQtyForSite(); FAILED(refused)) return refused;
    }
    return kOk;
}

// --- Checking ---

HRESULT CBuildAssembly::ValidateItem(const CItem& item) const {
    if (item == GetAssemblyItem()) return kErrAssemblyInItself;
    return CanBeComponent(item) ? kOk : kErrItemNotAllowed;
}

// The full check for a save, cheapest questions first. It ends with ValidateQuantityToBuild, which
// checks the stock for the quantity as it stands.
HRESULT CBuildAssembly::Validate() const {
    if (GetAssemblyItem().IsNotValid()) return kErrNoAssembly;
    if (!IsGTZero(GetQuantityToBuild())) return kErrBuildNegative;
    const HRESULT lacking = IsInWindow(*this) ? GetBuildSourceTarget()->ValidateRequiredCustFld() : kOk;
    if (FAILED(lacking)) return lacking;
    const bool needsSites = StockPrefs().GetMultiSite() && !GetPending();
    bool hasComponents = false;
    for (int32_t index = 0; const TargType* line = Trans().GetTarget(index); ++index) {
        if (needsSites && MovesStock(*line) && line->GetSite().IsNotValid()) return kErrStockNeedsSite;
        hasComponents |= index > 0 && line->GetItem().IsValid();
    }
    return hasComponents ? ValidateQuantityToBuild(GetQuantityToBuild()) : kErrNoComponents;
}

// --- Components that are built for it ---

bool CBuildAssembly::GetBuildSubAssemblies() const {
    return m_buildsSubAssemblies;
}
// A way of working, not a part of what is stored.
HRESULT CBuildAssembly::SetBuildSubAssemblies(bool builds, CBFunctor0 except) {
    // Recorded even if the value stays the same, because confirming it is a choice too. Listeners
    // are told of real changes alone.
    GetChoices().HasPut(kBuildsSubAssemblies);
    if (std::exchange(m_buildsSubAssemblies, builds) != builds) Tell(kBuildsSubAssemblies, except);
    return kOk;
}

// As usual. What waits together with this one stays with it until somebody says otherwise here.
bool CBuildAssembly::ProposeBuildSubAssemblies() {
    const bool isOffered = HasSubAssemblies() && !WasBuilt();
    // Has to be asked before the proposal below is put. Pending sub-builds count as a sign of the
    // earlier wish as long as no choice was made on this build.
    const bool haveWaited =
        GetRecNum() && !GetChoices().Has(kBuildsSubAssemblies) && !PendingSubBuildsOf(GetRecNum()).empty();
    // While this lives, what is put counts as a proposal and not as somebody's choice.
    const Choices::Putting proposals(GetChoices(), Choices::kProposals);
    SetBuildSubAssemblies(isOffered && (StockPrefs().GetBuildSubAssemblies() || haveWaited));
    return isOffered;
}

bool CBuildAssembly::HasSubAssemblies() const {
    for (int32_t row = 0; const CBuildAssemblyItemTarget* line = GetComponent(row); ++row) {
        if (IsSubAssembly(line->GetItem())) return true;
    }
    return false;
}

// A build that was never stored has no number and so no sub-builds to delete.
void CBuildAssembly::DeleteOldSubAssemblies(const CItem& ofItem) {
    if (GetRecNum()) DeleteSubBuildsOf(GetRecNum(), ofItem);
}
