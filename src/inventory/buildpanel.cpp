// What there is of an assembly, at all sites and at that of the build, and how many can be built.

#include "host/books/catalogmodel/itemsite.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/orderprogress.h"
#include "host/books/settingsstore/prefs.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/inventory/builditem.h"
#include "src/inventory/stockwindows.h"

namespace {

constexpr int16_t kLabels = 4500, kMostToBuild = 40, kComponentsOf = 41, kMostOfSaved = 42;
constexpr int16_t kComponentsHeading = 30519, kMost = 30556, kAllSitesHeading = 30574, kSiteHeading = 30575;
constexpr int16_t kRuleOfAllSites = 30567, kRuleOfSite = 30579;  // above what is available

enum Figure { kOnHand, kOnOrder, kReserved, kAvailable, kBuildPoint, kFigures };
constexpr struct {
    int16_t label, all, site;
} kRows[kFigures] = {{30515, 30564, 30581},
                     {30516, 30565, 30582},
                     {30562, 30563, 30580},
                     {30517, 30566, 30583},
                     {30518, 30584, 30585}};

bool IsShown(Figure figure) {
    const PrefsTag* prefs = PrefGetPrefHandle();
    if (figure == kOnOrder) return prefs->GetSalesOrderEnableFlag() && prefs->GetAvailIsOnHandMinusOnSO();
    if (figure == kReserved) return prefs->GetIncludeBuildsInQtyAvail();
    return figure != kAvailable || IsShown(kOnOrder) || IsShown(kReserved);
}

// Site 0: at all of them.
std::array<BalType, kFigures> FiguresOf(const CItem& item, int32_t site, DateType32 date) {
    const BalType none(kBalQuantity, 0), onHand = QuantityAt(item.GetRecNum(), site, 0, date);
    const BalType ordered =
        IsShown(kOnOrder) ? QuantityOnOrder(TVIEW_SALESORDER, item.GetRecNum(), site) : none;
    const BalType reserved = IsShown(kReserved) ? ReservedForBuilds(item.GetRecNum(), site, 0, date) : none;
    return {onHand, ordered, reserved, onHand - ordered - reserved,
            site ? CItemSite(item.GetRecNum(), CSite(site), date).GetAssemblyBuildPoint()
                 : item.GetAssemblyBuildPoint()};
}

}  // namespace

void CBuildAssemblyUI::SetLabels() {
    FormWinTag* window = GetHFormWin();
    const CBuildAssembly& build = Build();
    const CItem& item = build.GetAssemblyItem();
    const CSite site = build.GetSite();
    const Util::TString unit = PrefGetPrefHandle()->GetUoMFeature() ? build.GetUnit().GetAbbv() : "";
    auto textOf = [&](const BalType& quantity) {
        if (item.IsNotValid() || !quantity.HasFigure()) return Util::TString();
        const Util::TString figure =
            IsZero(quantity) ? Util::TString("0") : Money2Str(BalType(kBalQuantity, quantity.Figure()));
        return unit.IsEmpty() ? figure : figure + " " + unit;
    };

    const bool hasSite = PrefGetPrefHandle()->GetMultiSite() && item.IsValid() && site.IsValid();
    auto all = FiguresOf(item, 0, build.GetDate());
    const auto there = FiguresOf(item, site.GetRecNum(), build.GetDate());
    if (hasSite && !all[kBuildPoint].HasFigure()) all[kBuildPoint] = BalType(kBalQuantity, 0);
    const int32_t top = FormMgrGetObjRect(GetFormMgr(), kRows[0].label).top;
    const int32_t pitch = FormMgrGetObjRect(GetFormMgr(), kRows[0].label).bottom - top;
    for (int32_t figure = 0, shown = 0; figure < kFigures; ++figure) {
        const auto& row = kRows[figure];
        const int32_t move = top + shown * pitch - FormMgrGetObjRect(GetFormMgr(), row.label).top;
        for (int16_t object : {row.label, row.all, row.site}) {
            if (move) FMOffsetObjRect(GetFormMgr(), object, 0, move, 1);
            FormWinSetObjShown(window, object, IsShown(Figure(figure)) && (object != row.site || hasSite));
        }
        for (int16_t rule : {kRuleOfAllSites, kRuleOfSite}) {
            if (figure == kAvailable && move) FMOffsetObjRect(GetFormMgr(), rule, 0, move, 1);
        }
        FormWinSetObjTitle(window, row.all, textOf(all[size_t(figure)]));
        FormWinSetObjTitle(window, row.site, textOf(there[size_t(figure)]));
        shown += IsShown(Figure(figure));
    }
    FormWinSetObjShown(window, kRuleOfAllSites, IsShown(kAvailable) && item.IsValid());
    FormWinSetObjShown(window, kRuleOfSite, IsShown(kAvailable) && hasSite);
    for (int16_t heading : {kAllSitesHeading, kSiteHeading}) FormWinSetObjShown(window, heading, hasSite);
    FormWinSetObjTitle(window, kSiteHeading, AsLabel(site.GetName()));
    FormWinSetObjTitle(window, kComponentsHeading,
                       HostText(kLabels, kComponentsOf) + " " + AsLabel(item.GetName()));

    BalType most;
    uint8_t isNotLimited = false;
    build.GetAssemblyMaxQtyCanBeBuilt(most, isNotLimited);
    const Util::TString figure = item.IsNotValid() ? Util::TString("0")
                                 : isNotLimited    ? Util::TString()
                                                : textOf(most.IsNegative() ? BalType(kBalQuantity, 0) : most);
    FormWinSetObjTitle(window, kMost,
                       HostText(kLabels, build.WasBuilt() ? kMostOfSaved : kMostToBuild) + " " + figure);
}
