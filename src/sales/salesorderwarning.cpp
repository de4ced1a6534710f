/*
 * Warns that a sales order line asks for more than is available. InitializeSOWarningType fills the
 * record, SetInventorySiteDataOnSOWarning may add the figures of one site or bin, and
 * SalesOrderWarnNotEnoughQty then picks a plain message for a bin or the NotEnoughQuantity window
 * otherwise. The second call relies on the item and unit that the first one stored. Quantities
 * arrive in base units and are kept converted, so the window shows the record as it stands and its
 * tool tips have to convert back.
 */
#include "src/sales/salesorderwarning.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/catalogmodel/unit.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/unitconversion.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/ground/baseruntime/inifiles.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/listwindows/itemavailability.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formif.h"
#include "host/screen/screenengine/messagecount.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/module.h"

namespace {

using Figures = SOWarningTag::Figures;

// Not valid: the figures stay in base units.
CUnit UnitOf(const SOWarningTag& record) {
    // With any other setting the unit is 0, even if the record names one, so the conversions and
    // the tool tips treat the record as having no unit.
    constexpr int32_t kSeveralUnits = 2;
    return CUnit(StockPrefs().GetUoMFeature() == kSeveralUnits ? record.unit : 0);
}

// Subtracts in base units and converts last, so that the four figures go through the same unit.
// With 10 on hand, 4 on sales orders and 3 reserved, available is 3 if both settings are on, 6 if
// just the first is, and 10 if neither is.
Figures FiguresOf(const CUnit& unit, const BalType& onHand, const BalType& onSalesOrders,
                  const BalType& reserved) {
    Figures figures{onHand, onSalesOrders, reserved, onHand};
    if (StockPrefs().GetAvailIsOnHandMinusOnSO()) figures.available = figures.available - onSalesOrders;
    if (StockPrefs().GetIncludeBuildsInQtyAvail()) figures.available = figures.available - reserved;
    for (BalType* figure : {&figures.onHand, &figures.onSalesOrders, &figures.reserved, &figures.available})
        *figure = ConvertQtyFromBaseUnitToRelatedUnit(*figure, unit);
    return figures;
}

// The fields of the window point into the record and into m_line, so both must stay alive and in
// place while it is open.
class NotEnoughQuantity : public CFormIF {
  public:
    static constexpr int16_t kDetails = 30632;

    explicit NotEnoughQuantity(SOWarningTag& record) : m_record(record), m_line(MessageLine()) {}

    int16_t Show() {
        constexpr int16_t kInAll = 30600, kWithSite = 30620, kLineText = 30603, kSite = 30622;
        std::vector<FieldEntry> fields{{kLineText, kFieldTextShown, &m_line}};
        if (m_record.site) fields.push_back({kSite, kFieldTextShown, &m_record.siteName});
        for (const Line& line : kLines) {
            fields.push_back({line.inAll, kFieldQuantityShown, &(m_record.inAll.*line.figure)});
            if (m_record.site)
                fields.push_back({line.atSite, kFieldQuantityShown, &(m_record.atSite.*line.figure)});
        }
        // Starts as OK, so a window that reports no button counts as simply closed.
        int16_t button = kObjOk;
        NoteWarning();
        FormWinCreate(GetTabrixInstance(), m_record.site ? kWithSite : kInAll, &Proc, nullptr, nullptr,
                      static_cast<CFormIF*>(this), 1, &button, fields);
        return button;
    }

  private:
    struct Line {
        int16_t label, inAll, atSite;
        BalType Figures::*figure;
        bool (StockPrefs::*counts)() const;  // null: always
    };
    // Show, OnCreate and OnEvent all walk these rows. The settings in the last column are the ones
    // FiguresOf asks before it subtracts, so the two places must change together.
    static constexpr Line kLines[] = {
        {30604, 30605, 30623, &Figures::onHand, nullptr},
        {30606, 30607, 30624, &Figures::onSalesOrders, &StockPrefs::GetAvailIsOnHandMinusOnSO},
        {30608, 30609, 30625, &Figures::reserved, &StockPrefs::GetIncludeBuildsInQtyAvail},
        {30611, 30610, 30626, &Figures::available, nullptr},
    };

    // "12 ea Lamp"
    Util::TString MessageLine() const {
        constexpr int16_t kTexts = 14555, kInAll = 1, kAtSite = 3;
        const Util::TString quantity = Money2Str(m_record.quantity);
        // Without a unit the blank before it goes too, which gives "12 Lamp" and not two blanks in
        // a row.
        const Util::TString unit =
            StockPrefs().GetUoMFeature() && m_record.unit ? CUnit(m_record.unit).GetAbbv() : "";
        const char* between = unit.IsEmpty() ? "" : " ";
        Util::TString line;
        // The two texts take their arguments in different orders of need: the one for a site wants
        // the site name first. The order here must match the placeholders of the host texts.
        if (m_record.site) {
            line.Format(HostText(kTexts, kAtSite), m_record.siteName.c_str(), quantity.c_str(), between,
                        unit.c_str(), m_record.itemName.c_str());
        } else {
            line.Format(HostText(kTexts, kInAll), quantity.c_str(), between, unit.c_str(),
                        m_record.itemName.c_str());
        }
        return line;
    }

    bool OnCreate(FormWinTag* window) override {
        for (const Line& line : kLines) {
            for (int16_t field : {line.inAll, line.atSite})
                FormWinSetObjFormat(window, field, kFormatQuantity);
            // A figure that the settings leave out of the subtraction stays visible but is
            // disabled together with its label, so the enabled rows add up to the available
            // quantity.
            if (!line.counts || (StockPrefs().*line.counts)()) continue;
            for (int16_t object : {line.label, line.inAll, line.atSite}) FormWinDisableObj(window, object);
        }
        return true;
    }

    // Closing through this button makes Show return something other than OK, which is what leads
    // the caller on to the availability list.
    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override {
        return id == kDetails ? kClickRecordAndClose : kClickDefault;
    }

    // The tool tip of a figure tells it in the other units of the set.
    int64_t OnEvent(FormWinTag*, FormEventType event, FormObjTag* object, int16_t, int64_t d1,
                    int64_t) override {
        // Read once and kept for the life of the program, so a changed INI entry takes effect
        // after a restart.
        static const bool hasToolTips =
            _UtilGetPrivateProfileInt("INVENTORY", "TOOLTIPS", 1, GetKXDataIniFileName()) != 0;
        if ((event != kFormHasToolTip && event != kFormToolTip) || !hasToolTips || !object) return 0;
        const CUnit unit = UnitOf(m_record);
        const auto* line = std::ranges::find_if(kLines, [object](const Line& each) {
            return object->id == each.inAll || object->id == each.atSite;
        });
        if (unit.IsNotValid() || line == std::end(kLines)) return 0;
        auto* pTooltipText = reinterpret_cast<Util::TString*>(d1);
        // The first event just asks whether there is a tip and is answered with 1 here; d1 is used
        // as a text pointer for the second one alone.
        if (event == kFormHasToolTip || !KX_VERIFY(pTooltipText != NULL)) return event == kFormHasToolTip;
        const BalType& figure = (object->id == line->inAll ? m_record.inAll : m_record.atSite).*line->figure;
        // The record holds converted figures, while the unit set is given base units, so the
        // conversion is undone first.
        CItem(m_record.item)
            .GetUnitSet()
            .GetToolTipText(ConvertQtyFromRelatedUnitToBaseUnit(figure, unit), *pTooltipText);
        return 1;
    }

    SOWarningTag& m_record;
    // A member and not a local of Show, because a field points to it. It must be declared after
    // m_record, which MessageLine reads during construction.
    Util::TString m_line;
};

}  // namespace

void InitializeSOWarningType(SOWarningTag* record, int item, int unit, const DateType32& date,
                             const BalType& quantity, const BalType& onHand, const BalType& onSalesOrders,
                             const BalType& reserved) {
    if (!record) return;
    record->item = item;
    // Must be stored before the conversions below, since UnitOf reads it from the record.
    record->unit = unit;
    // Clears the place, so a record that is used again does not pass for one of a site. The old
    // atSite figures stay but are not shown while site is 0.
    record->site = record->location = 0;
    record->itemName = CItem(item).GetName();
    record->date = date;
    record->quantity = ConvertQtyFromBaseUnitToRelatedUnit(quantity, UnitOf(*record));
    record->inAll = FiguresOf(UnitOf(*record), onHand, onSalesOrders, reserved);
}

void SetInventorySiteDataOnSOWarning(SOWarningTag* record, int site, int location, const BalType& onHand,
                                     const BalType& onSalesOrders, const BalType& reserved) {
    // Needs an item, so InitializeSOWarningType has to run first. With both settings off the
    // record stays one for the whole company.
    if (!record || !record->item || !(StockPrefs().GetMultiSite() || StockPrefs().GetWarnPerLocation()))
        return;
    record->site = site;
    record->location = location;
    // A bin takes precedence: siteName then holds the name of the bin, not of the site around it.
    record->siteName = CSite(location ? location : site).GetName();
    record->atSite = FiguresOf(UnitOf(*record), onHand, onSalesOrders, reserved);
}

void SalesOrderWarnNotEnoughQty(SOWarningTag* record) {
    constexpr int32_t kNotInBin = 2854, kCanBePrevented = 2610;
    if (!record) return;
    const bool isOfPlace = record->site || record->location;
    // With onlyWithStock set, a shortage at a place is passed over when the whole company has zero
    // or less on hand.
    if (isOfPlace && record->onlyWithStock && !IsGTZero(record->inAll.onHand)) return;
    if (record->location) {
        // A bin gets a plain message and ends here, so neither the window nor the one-time hint
        // follows.
        Util::TString text;
        text.FormatParams(HostText(kTextsWarnings, kNotInBin), record->itemName, record->siteName);
        return KXWarnMsgO(0, KX_HERE, text);
    }
    if (NotEnoughQuantity(*record).Show() != kObjOk && record->site)
        ItemAvailability::ExecuteAvailabilityCommand(record->item, record->unit, record->site, record->date);
    // The hint is given only while neither setting that blocks negative quantities is on.
    if (!StockPrefs().GetPreventNegativeQOH() && !StockPrefs().GetBlockIfSiteQtyNegative())
        OneTimeMessage(nullptr, kCanBePrevented, nullptr, nullptr, nullptr);
}
