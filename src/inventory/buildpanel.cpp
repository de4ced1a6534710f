// What there is of an assembly, at all sites and at that of the build, and how many can be built.

#include "host/books/catalogmodel/itemsite.h"
#include "host/books/catalogmodel/stock.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/orderprogress.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/inventory/builditem.h"
#include "src/inventory/stockwindows.h"

namespace {

constexpr int16_t kLabels = 4500, kMostToBuild = 40, kComponentsOf = 41, kMostOfSaved = 42;
constexpr int16_t kComponentsHeading = 30519, kMost = 30556, kAllSitesHeading = 30574, kSiteHeading = 30575;
constexpr int16_t kRuleOfAllSites = 30567, kRuleOfSite = 30579;  // above what is available

// The order matters in three places: these values index kRows, index the array that FiguresOf
// returns, and set the order of the rows from top to bottom. A new figure goes before kFigures,
// which is the count, and needs an entry in each.
enum Figure { kOnHand, kOnOrder, kReserved, kAvailable, kBuildPoint, kFigures };
constexpr struct {
    int16_t label, all, site;
} kRows[kFigures] = {{30515, 30564, 30581},
                     {30516, 30565, 30582},
                     {30562, 30563, 30580},
                     {30517, 30566, 30583},
                     {30518, 30584, 30585}};

// On hand and the build point are always shown. What is available is shown only if something is
// subtracted from it, as it would otherwise repeat the quantity on hand.
bool IsShown(Figure figure) {
    if (figure == kOnOrder)
        return SalesPrefs().GetSalesOrderEnableFlag() && StockPrefs().GetAvailIsOnHandMinusOnSO();
    if (figure == kReserved) return StockPrefs().GetIncludeBuildsInQtyAvail();
    return figure != kAvailable || IsShown(kOnOrder) || IsShown(kReserved);
}

// Site 0: at all of them.
std::array<BalType, kFigures> FiguresOf(const CItem& item, int32_t site, DateType32 date) {
    const BalType none(kBalQuantity, 0), onHand = QuantityAt(item.GetRecNum(), site, 0, date);
    // A figure that isn't shown isn't looked up either and counts as zero below. With 10 on hand,
    // 3 ordered and 2 reserved, 5 are available; if reservations are switched off, it is 7.
    const BalType ordered =
        IsShown(kOnOrder) ? QuantityOnOrder(TVIEW_SALESORDER, item.GetRecNum(), site) : none;
    const BalType reserved = IsShown(kReserved) ? ReservedForBuilds(item.GetRecNum(), site, 0, date) : none;
    // The values must stand in the order of Figure. The build point is the one quantity with two
    // sources: the item's record for the site, or the item itself.
    return {onHand, ordered, reserved, onHand - ordered - reserved,
            site ? CItemSite(item.GetRecNum(), CSite(site), date).GetAssemblyBuildPoint()
                 : item.GetAssemblyBuildPoint()};
}

Util::TString TextOf(const CBuildAssembly& build, const BalType& quantity) {
    // No figure and zero are different things: the first leaves the label blank, the second shows
    // "0".
    if (build.GetAssemblyItem().IsNotValid() || !quantity.HasFigure()) return {};
    const Util::TString unit = StockPrefs().GetUoMFeature() ? build.GetUnit().GetAbbv() : "";
    const Util::TString figure =
        IsZero(quantity) ? Util::TString("0") : Money2Str(BalType(kBalQuantity, quantity.Figure()));
    return unit.IsEmpty() ? figure : figure + " " + unit;
}

}  // namespace

void CBuildAssemblyUI::SetLabels() {
    // A site that is set isn't enough: without several sites in use, or without an assembly, the
    // column for the site stays hidden. The answer is worked out once, so that the three steps
    // below agree.
    const bool hasSite =
        StockPrefs().GetMultiSite() && Build().GetAssemblyItem().IsValid() && Build().GetSite().IsValid();
    ConfigureAvailabilityLabels(hasSite);
    SetGlobalLabels(hasSite);
    SetSiteLabels(hasSite);
    UpdateMaxBuildQty();
}

// The rows that are shown close up.
void CBuildAssemblyUI::ConfigureAvailabilityLabels(bool hasSite) {
    // The first row is the fixed point. It is always shown and never moved, so its position and
    // height give the same grid at each call.
    const int32_t top = FormMgrGetObjRect(GetFormMgr(), kRows[0].label).top;
    const int32_t pitch = FormMgrGetObjRect(GetFormMgr(), kRows[0].label).bottom - top;
    for (int32_t figure = 0, shown = 0; figure < kFigures; ++figure) {
        const auto& row = kRows[figure];
        // With top 100 and a pitch of 20, the build point goes to 180 if all rows are shown, but
        // to 120 if only it and the first are. The distance is measured from where the label is
        // now, so a second call with the same preferences moves nothing.
        const int32_t move = top + shown * pitch - FormMgrGetObjRect(GetFormMgr(), row.label).top;
        for (int16_t object : {row.label, row.all, row.site}) {
            // Hidden rows are moved too, to the place the next shown row will take. All three
            // objects of a row shift by the same distance and stay level.
            if (move) FMOffsetObjRect(GetFormMgr(), object, 0, move, 1);
            FormWinSetObjShown(GetHFormWin(), object,
                               IsShown(Figure(figure)) && (object != row.site || hasSite));
        }
        // The rules follow the row of what is available. They use the distance measured before
        // that row moved; measured again here, it would be zero.
        for (int16_t rule : {kRuleOfAllSites, kRuleOfSite}) {
            if (figure == kAvailable && move) FMOffsetObjRect(GetFormMgr(), rule, 0, move, 1);
        }
        // Only a shown row uses up a place, so the next one closes the gap left by a hidden one.
        shown += IsShown(Figure(figure));
    }
}

void CBuildAssemblyUI::SetGlobalLabels(bool hasSite) {
    FormWinTag* window = GetHFormWin();
    const CItem& item = Build().GetAssemblyItem();
    auto figures = FiguresOf(item, 0, Build().GetDate());
    // While the column for the site is shown, an item without a build point of its own shows 0
    // here instead of a blank.
    if (hasSite && !figures[kBuildPoint].HasFigure()) figures[kBuildPoint] = BalType(kBalQuantity, 0);
    for (size_t figure = 0; figure < kFigures; ++figure)
        FormWinSetObjTitle(window, kRows[figure].all, TextOf(Build(), figures[figure]));
    FormWinSetObjShown(window, kRuleOfAllSites, IsShown(kAvailable) && item.IsValid());
    FormWinSetObjTitle(window, kComponentsHeading,
                       HostText(kLabels, kComponentsOf) + " " + AsLabel(item.GetName()));
}

void CBuildAssemblyUI::SetSiteLabels(bool hasSite) {
    FormWinTag* window = GetHFormWin();
    const CSite site = Build().GetSite();
    // The titles are set even if hasSite is false. That does no harm to the display, because
    // ConfigureAvailabilityLabels has hidden these objects by then.
    const auto figures = FiguresOf(Build().GetAssemblyItem(), site.GetRecNum(), Build().GetDate());
    for (size_t figure = 0; figure < kFigures; ++figure)
        FormWinSetObjTitle(window, kRows[figure].site, TextOf(Build(), figures[figure]));
    FormWinSetObjShown(window, kRuleOfSite, IsShown(kAvailable) && hasSite);
    for (int16_t heading : {kAllSitesHeading, kSiteHeading}) FormWinSetObjShown(window, heading, hasSite);
    FormWinSetObjTitle(window, kSiteHeading, AsLabel(site.GetName()));
}

void CBuildAssemblyUI::UpdateMaxBuildQty() {
    const CBuildAssembly& build = Build();
    BalType most;
    uint8_t isNotLimited = false;
    build.GetAssemblyMaxQtyCanBeBuilt(most, isNotLimited);
    // A shortage can bring the result below zero, but one can't build fewer than none: -4 is shown
    // as 0.
    if (most.IsNegative()) most = BalType(kBalQuantity, 0);
    // The missing assembly has to be tested first, because TextOf would give a blank for it, and a
    // blank here stands for a quantity without a limit.
    const Util::TString figure = build.GetAssemblyItem().IsNotValid() ? Util::TString("0")
                                 : isNotLimited                       ? Util::TString()
                                                                      : TextOf(build, most);
    // The words before the figure depend on whether the build was already built; the figure itself
    // is worked out the same way for both.
    FormWinSetObjTitle(GetHFormWin(), kMost,
                       HostText(kLabels, build.WasBuilt() ? kMostOfSaved : kMostToBuild) + " " + figure);
}
