/*
 * Works out which sub-assemblies must be built before an assembly can be, and what parts that
 * consumes. PlanSubBuilds goes down the component tree level by level, and NeedsWithSubBuilds adds
 * the parts of the planned builds to those of the main one.
 */
#include "host/documents/postingmodel/subassemblies.h"

#include <algorithm>
#include <map>

#include "host/books/catalogmodel/stock.h"

namespace {

BalType EachOf(const CItem::Member& member) {
    return member.quantity.HasFigure() ? member.quantity : BalType_ONE_QUANTITY;
}

}  // namespace

std::optional<std::vector<SubBuild>> PlanSubBuilds(const CBuildAssembly& build, const BalType& assemblies,
                                                   CItem& repeated) {
    std::vector<SubBuild> level, plan;
    std::map<int32_t, BalType> onHand;
    for (int32_t row = 0; const CBuildAssemblyItemTarget* line = build.GetComponent(row); ++row) {
        if (!IsSubAssembly(line->GetItem())) continue;
        const int32_t item = line->GetItem().GetRecNum();
        level.push_back(
            {line->GetItem(), build.GetNeedOf(*line, assemblies), {build.GetAssemblyItem().GetRecNum()}});
        // Just the direct components get a stock entry. Items that first turn up deeper have none
        // and are planned in full.
        onHand.try_emplace(item, QuantityAt(item, 0, 0, build.GetDate()));
    }
    while (!level.empty()) {
        std::vector<SubBuild> next;
        for (SubBuild& need : level) {
            const int32_t item = need.item.GetRecNum();
            // An item above itself would go round for ever. The test comes before the stock is
            // used, so such a loop is reported even where stock would cover the need.
            if (std::ranges::count(need.above, item)) return repeated = need.item, std::nullopt;
            if (auto there = onHand.find(item); there != onHand.end()) {
                // With 2 on hand and 5 needed, 3 remain to be built and the entry drops to 0, so
                // the same stock is not used twice.
                const BalType taken = std::min(there->second, need.quantity);
                there->second = there->second - taken;
                need.quantity = need.quantity - taken;
            }
            if (!IsGTZero(need.quantity)) continue;
            // Builds run from the end of the plan to its start. Earlier entries of this item
            // therefore move to the end beside the new one, ahead of whatever needs them.
            std::stable_partition(plan.begin(), plan.end(),
                                  [&](const SubBuild& other) { return !(other.item == need.item); });
            need.above.push_back(item);
            plan.push_back(need);
            for (const CItem::Member& member : need.item.GetMembers()) {
                if (IsSubAssembly(CItem(member.item)))
                    next.push_back(
                        {CItem(member.item), BalMultiplyQnty(EachOf(member), need.quantity), need.above});
            }
        }
        level = std::move(next);
    }
    return plan;
}

CBuildAssembly::Needs NeedsWithSubBuilds(const CBuildAssembly& build, const BalType& assemblies) {
    CItem repeated;
    CBuildAssembly::Needs needs = build.GetNeeds(assemblies);
    const std::optional<std::vector<SubBuild>> plan = PlanSubBuilds(build, assemblies, repeated);
    for (const SubBuild& sub : plan.value_or(std::vector<SubBuild>())) {
        for (const CItem::Member& member : sub.item.GetMembers()) {
            const CItem item(member.item);
            // Sub-assemblies are skipped because their own plan entries bring in their parts.
            // Without a plan, the build's own needs are returned.
            if (!item.IsInventoryOrAssembly() || IsSubAssembly(item)) continue;
            BalType& need = needs.try_emplace(member.item, BalType(kBalQuantity, 0)).first->second;
            need = need + BalMultiplyQnty(EachOf(member), sub.quantity);
        }
    }
    return needs;
}
