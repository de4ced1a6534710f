// What a build lacks: the assemblies that are built for it first, and the list of what is short.

#include "host/documents/postingmodel/subassemblies.h"

#include <algorithm>
#include <map>
#include <optional>

#include "host/books/catalogmodel/stock.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/commonkit/progress.h"
#include "host/books/hostservices/appmsg.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/tabulate/plainreport.h"
#include "src/framework/formopening.h"
#include "src/framework/module.h"
#include "src/framework/resultreporting.h"
#include "src/inventory/builditem.h"
#include "src/inventory/stockwindows.h"

namespace {

constexpr int16_t kTexts = 32180, kSavingNested = 32184;
constexpr BalType kNoUnits(kBalQuantity, 0);

// Falls back on the special bin of the site when the automatic choice finds none. The flag is
// raised but never cleared here, so that one flag can gather over several builds.
CSite BinForAssembly(const CItem& item, const CSite& site, bool& isMissing) {
    BinMap bins;
    const CSite bin(
        SerialNumberQueries::GetAutoFillRecNumForPurchase(item.GetRecNum(), site.GetRecNum(), bins));
    isMissing |= bin.IsNotValid();
    return bin.IsValid() ? bin : CSite::FindSpecialRSBForSite(site);
}

// Components that have no bin yet are taken where they lie; false: some lie in none.
bool FillBins(CBuildAssembly& build, bool (*isOfThem)(const CItem&)) {
    bool haveAll = true;
    for (int32_t row = 0; CBuildAssemblyItemTarget* line = build.GetComponent(row); ++row) {
        // Lines without a site, with a bin already or of another kind are passed over and don't
        // count as lacking one.
        if (line->GetSite().IsNotValid() || line->GetRSBSite().IsValid() || !isOfThem(line->GetItem()))
            continue;
        BinMap bins;
        line->SetRSBSite(CSite(SerialNumberQueries::GetAutoFillRecNumForSales(
            line->GetItem().GetRecNum(), line->GetSite().GetRecNum(), bins)));
        // Goes on after a line without a bin, so that the lines behind it still get theirs.
        haveAll &= line->GetRSBSite().IsValid();
    }
    return haveAll;
}

void Warn(int32_t warning, const Util::TString& argument) {
    Util::TString text;
    text.Format(HostText(kTextsWarnings, warning), argument.c_str());
    KXWarnMsgO(0, KX_HERE, text);
}

HRESULT SaveBuild(CBuildAssembly& build, const SubBuild& need, const CBuildAssembly& main, const CSite& site,
                  bool& lacksBin) {
    constexpr int32_t kShortAtSite = 9670;
    if (HRESULT refused = build.SetAssemblyItem(need.item); FAILED(refused)) return refused;
    build.SetDate(main.GetDate());
    build.SetPending(main.GetPending());
    if (main.GetPending()) build.SetFinalAssemblyTransactionId(main.GetRecNum());
    // A pending main build comes with an empty site, so the bins below are left alone for it.
    build.SetSite(site);
    if (site.IsValid() && StockPrefs().GetRSB()) {
        build.SetRSBSite(BinForAssembly(need.item, site, lacksBin));
        lacksBin |= !FillBins(build, &CanBeComponent);
    }
    if (HRESULT refused = build.SetQuantityToBuild(need.quantity); FAILED(refused)) return refused;
    // Being short at the site doesn't stop the save. It is noted now and told only once the save
    // has succeeded, so a failed build doesn't bring this warning as well.
    const bool isSiteShort = FAILED(build.ValidateQuantityForSite());
    const HRESULT result = build.SaveKeepEditing(true);
    if (isSiteShort && SUCCEEDED(result)) Warn(kShortAtSite, need.item.GetQualifiedName());
    return result;
}

// Subassemblies that the site of their line lacks are used up where they lie, also those just built.
void TakeWhereTheyLie(CBuildAssembly& main) {
    // Counts down what earlier lines have taken, since the lines themselves aren't asked again.
    // With 10 at a place, a line that wants 6 gets 6 and the next one that wants 7 gets the 4
    // left.
    std::map<std::pair<int32_t, int32_t>, BalType> left;  // by item and site
    const auto take = [&](const CItem& item, int32_t site, const BalType& most) {
        const std::pair place(item.GetRecNum(), site);
        // Stock below zero counts as none; otherwise the smaller of the two would be negative and
        // raise what the line lacks.
        const BalType there = std::max(main.GetAvailable(place.first, place.second), kNoUnits);
        // An entry that exists is kept as it is, so the figure just read matters only the first
        // time a place comes up.
        BalType& rest = left.try_emplace(place, there).first->second;
        const BalType taken = std::min(rest, most);
        rest = rest - taken;
        return taken;
    };
    const LinesEdit edit(&main);
    // The count is taken once, so that the loop doesn't grow with the lines that splitting adds.
    for (int32_t row = 0, rows = main.GetItemTargetCount(); row < rows; ++row) {
        CBuildAssemblyItemTarget& line = *main.GetComponent(row);
        if (!IsSubAssembly(line.GetItem())) continue;
        // Components carry negative quantities, as they leave stock; the sums here are done with
        // positive ones.
        BalType lacking = -line.GetQuantity();
        // The line's own site is used first, and only the rest is looked for elsewhere. Should
        // that site come up again below, it gives nothing: either it is used up or nothing is
        // lacking.
        lacking = lacking - take(line.GetItem(), line.GetSite().GetRecNum(), lacking);
        for (int32_t site : SitesHolding(line.GetItem().GetRecNum(), main.GetDate())) {
            // A line of 10 finds 4 at its own site and lacks 6. A site with 5 gives all of them: a
            // new line of 5 goes there, 5 stay and 1 is lacking. A further site with 3 gives 1,
            // which leaves the line at 4, just what its own site has.
            const BalType moved = take(line.GetItem(), site, lacking), kept = -line.GetQuantity() - moved;
            if (!IsGTZero(moved)) continue;
            lacking = lacking - moved;
            CBuildAssemblyItemTarget* taken = &line;
            // When nothing would stay behind, the line itself moves to the other site instead of
            // leaving an empty one.
            if (IsGTZero(kept)) {
                CTarget* added = nullptr;
                if (FAILED(main.AddTarget(&added))) return;
                taken = static_cast<CBuildAssemblyItemTarget*>(added);
                taken->CopyDataFrom(&line);
                // The copy would otherwise name the same serial numbers as the line it was split
                // from.
                taken->SetSerialNumber("");
                taken->SetQuantity(-moved);
                line.SetQuantity(-kept);
            }
            taken->SetSite(CSite(site));
        }
    }
    // Bins come last because they are chosen by the site of each line, which the loop may have
    // changed.
    if (StockPrefs().GetRSB()) FillBins(main, &IsSubAssembly);
}

}  // namespace

HRESULT CBuildAssemblyUI::GenerateSubAssembliesToBuild() {
    constexpr int32_t kNotEnough = 15, kInItself = 31100, kNoBin = 2597, kNoSerials = 2598, kNoLots = 2599;
    CBuildAssembly& main = Build();
    if (!main.GetBuildSubAssemblies()) return kOk;
    CItem repeated;
    // No plan at all means that an assembly contains itself, and repeated then names it. An empty
    // plan means only that nothing has to be built first.
    const std::optional<std::vector<SubBuild>> plan =
        PlanSubBuilds(main, main.GetQuantityToBuild(), repeated);
    if (!plan) return Warn(kInItself, repeated.GetQualifiedName()), kErrAssemblyInItself;
    const auto takeThem = [&] {
        // A pending build leaves its lines at their sites. Otherwise the table is loaded anew
        // afterwards, as lines may have been split or moved.
        if (main.GetPending()) return;
        TakeWhereTheyLie(main);
        TableReinit(GetLineTable(), 1);
    };
    // With nothing to build, the lines may still have to draw on subassemblies at other sites.
    if (plan->empty()) return takeThem(), kOk;

    if (!main.GetPending() && TracksNumbers())
        OneTimeMessage(nullptr, NumberPrefs().GetLotNumberTracking() ? kNoLots : kNoSerials, nullptr, nullptr,
                       nullptr);
    // The site is asked for once and serves all the builds of the plan; pending ones get none and
    // no question.
    const CSite site = main.GetPending() ? CSite() : SelectInventorySiteForSubAssembliesDialog();
    HRESULT result = kOk;
    bool lacksBin = false;
    DoWorking(GetTabrixInstance(), int32_t(plan->size()), kTexts, kSavingNested, 17);
    // Takes the plan from its end and stops at the first failure. Builds saved before that stay
    // saved.
    for (auto need = plan->rbegin(); need != plan->rend() && SUCCEEDED(result); ++need, Percent(1)) {
        CBuildAssembly* build = TransactionForWindow<CBuildAssembly>(nullptr, 0);
        result = build ? SaveBuild(*build, *need, main, site, lacksBin) : kErrFailure;
        // What is built now waits no longer, also when the next one is refused.
        if (SUCCEEDED(result) && !main.GetPending()) main.DeleteOldSubAssemblies(need->item);
        // A shortage has its own warning, with the quantity of the main build. Other failures go
        // to the common handler, and only those it leaves unhandled are logged.
        if (result == kErrComponentsShort) {
            Warn(kNotEnough, Money2Str(main.GetQuantityToBuild()));
        } else if (FAILED(result) && build && !TxnHandleValidateReturn(result, build, GetHFormWin(), 0)) {
            KX_LOG(4, 5)("GenerateSubAssembliesToBuild() Error code: %d", result);
        }
        // Comes after the error handling, which still needs the transaction.
        if (build) build->Destroy();
    }
    EndWorking();
    if (SUCCEEDED(result)) takeThem();
    // The flag has gathered over all the builds, so the message about bins comes once at the end
    // and not for each of them.
    if (lacksBin) OneTimeMessage(nullptr, kNoBin, nullptr, nullptr, nullptr);
    if (!main.GetRecNum() && FAILED(main.ValidateDocNum())) main.AssignNextDocNum();  // one of them took it
    return result;
}

CSite CBuildAssemblyUI::SelectInventorySiteForSubAssembliesDialog() const {
    constexpr int16_t kLayout = 30596, kField = 30597;
    CSite site = Build().GetSite();
    // Without several sites there is nothing to choose, and the site of the build is answered
    // without a window.
    if (!StockPrefs().GetMultiSite()) return site;
    auto procedure = [](FormWinTag* window, FormEventType event, FormObjTag*, int16_t, int64_t,
                        int64_t) -> int64_t {
        if (event == kFormCreate) OfferSitesOnly(FormWinGetObjHandle(window, kField));
        return 0;
    };
    int16_t button = kObjCancel;
    FormWinCreate(GetTabrixInstance(), kLayout, procedure, nullptr, nullptr, nullptr, 1, &button,
                  {{kField, kFieldElement, &site}});
    return site;
}

// Shown after the present event, which may be the refusal of a field.
void DoShortageReport(const CBuildAssembly& build, const BalType& assemblies) {
    struct Showing : AppMsg {
        PlainReport report;
        void ProcessMsg() override { ShowReport(std::move(report)); }
    };
    // The entries count on from the title, 32190 to 32194, so a new one in the middle would shift
    // the texts behind it.
    enum Text : int16_t { kTitle = 32190, kComponent, kNeeded, kOnHand, kShort };
    auto text = [](Text entry) { return Util::TString(GetTabrixInstance(), kTexts, entry); };
    auto figure = [](const BalType& value) {
        // Zero is written here, so that the column shows 0 whatever Money2Str makes of it.
        return IsZero(value) ? Util::TString("0") : Util::TString(Money2Str(value));
    };
    // The message exists before its report has any rows; they are filled in through this
    // reference. That works because it is shown only after the present event, when the loop below
    // is done.
    PlainReport& report = (new Showing)->report;
    report.title = text(kTitle);
    report.subtitle = figure(assemblies) + " " + build.GetAssemblyItem().GetQualifiedName();
    report.columns = {
        {text(kComponent), 3}, {text(kNeeded), 1, true}, {text(kOnHand), 1, true}, {text(kShort), 1, true}};
    for (const auto& [item, needed] : build.GetWholeNeeds(assemblies)) {
        // With 10 needed and 4 there, 6 are short. With 12 there the difference is -2, which is
        // shown as 0.
        const BalType there = build.GetAvailable(item, 0);
        report.rows.push_back({{CItem(item).GetQualifiedName(), figure(needed), figure(there),
                                figure(std::max(needed - there, kNoUnits))},
                               {}});
    }
}
