// The window in which a company says who it is, what sales tax it charges and which features it uses. Others
// hear of each change at once, open windows too.

#include "host/books/catalogmodel/customstyle.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/session.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/smallwindow.h"

namespace {

constexpr int16_t kLayout = 5250, kTexts = 2107;
enum ObjectId : int16_t { kSalesTax = 5, kTaxItem = 6, kCurrencies = 8 };
enum TextNumber : int16_t { kTextNoTaxItem = 1, kTextNotStored = 2 };

struct TextPref {
    Util::TString (PrefsTag::*get)() const;
    void (PrefsTag::*set)(const Util::TString&);
};
constexpr TextPref kTextPrefs[] = {{&PrefsTag::GetCompanyName, &PrefsTag::SetCompanyName},
                                   {&PrefsTag::GetCompanyAddress, &PrefsTag::SetCompanyAddress},
                                   {&PrefsTag::GetCompanyPhone, &PrefsTag::SetCompanyPhone},
                                   {&PrefsTag::GetCompanyEmail, &PrefsTag::SetCompanyEmail}};

struct Switch {
    bool (PrefsTag::*get)() const;
    void (PrefsTag::*set)(const bool&);
};
constexpr Switch kSwitches[] = {{&PrefsTag::GetSalesTaxEnabled, &PrefsTag::SetSalesTaxEnabled},
                                {&PrefsTag::GetUseClasses, &PrefsTag::SetUseClasses},
                                {&PrefsTag::GetUseMultiCurrency, &PrefsTag::SetUseMultiCurrency},
                                {&PrefsTag::GetPriceLevelActive, &PrefsTag::SetPriceLevelActive},
                                {&PrefsTag::GetInventory, &PrefsTag::SetInventory},
                                {&PrefsTag::GetMultiSite, &PrefsTag::SetMultiSite},
                                {&PrefsTag::GetSerialNumberTracking, &PrefsTag::SetSerialNumberTracking}};

class PreferencesWindow : SmallWindow<PreferencesWindow> {
    friend class SmallWindow<PreferencesWindow>;

  public:
    PreferencesWindow() {
        for (size_t i = 0; i < std::size(kTextPrefs); ++i) m_texts[i] = (m_prefs->*kTextPrefs[i].get)();
        for (size_t i = 0; i < std::size(kSwitches); ++i) m_switches[i] = (m_prefs->*kSwitches[i].get)();
    }

    void Run() {
        constexpr int32_t kSalesTaxes = KxEnumerations::kItemsOfSalesTax + 1, kInvoiceTemplates = 1;
        std::vector<FieldEntry> fields;
        for (Util::TString& text : m_texts) fields.push_back({kFieldString, 0, &text});
        for (uint8_t& isOn : m_switches) fields.push_back({kFieldCheck, 0, &isOn});
        fields.insert(fields.begin() + kTaxItem - 1, {kFieldElementAdd, 0, &m_taxItem, kSalesTaxes});
        fields.push_back({kFieldElement, 0, &m_packingSlip, kInvoiceTemplates});
        FormWinCreate(GetKXWinInstance(), kLayout, &Procedure, nullptr, nullptr, this, 1, nullptr, fields);
    }

  private:
    int64_t Answer(FormWinTag* window, FormEventType event, int16_t object) {
        // Amounts in other currencies stay in the books, so these can't be turned off again.
        if (event == kFormCreate && m_prefs->GetUseMultiCurrency()) FormWinDisableObj(window, kCurrencies);
        if (event != kFormObjClick) return 0;
        return object == kObjOk && !Save(window) ? kClickHandled : kClickDefault;
    }

    bool Save(FormWinTag* window) {
        if (!FormWinValidateCurObj(window)) return false;
        const bool chargesTax = m_switches[0] != 0;
        if (chargesTax && m_taxItem.IsNotValid()) {
            FormWinWarnMsg(GetKXWinInstance(), window, kTaxItem, kTexts, int32_t(kTextNoTaxItem));
            return false;
        }
        if (Store()) return true;
        Util::TString text;
        text.FormatParams(HostText(kTexts, kTextNotStored), CompanyFile::WhyNotStored());
        FormWinWarnMsg(GetKXWinInstance(), window, 0, kTexts, text);
        return false;
    }

    bool Store() {
        WriteTransaction save;
        if (!save.IsOpen()) return false;
        m_prefs->SetDefaultSalesTaxItem(m_taxItem);
        m_prefs->SetInvPackingSlipStyle(m_packingSlip);
        for (size_t i = 0; i < std::size(kTextPrefs); ++i) (m_prefs->*kTextPrefs[i].set)(m_texts[i]);
        for (size_t i = 0; i < std::size(kSwitches); ++i) (m_prefs->*kSwitches[i].set)(m_switches[i] != 0);
        // Those who use them enter them wherever goods come in or go out.
        const bool usesNumbers = m_prefs->GetSerialNumberTracking() || m_prefs->GetLotNumberTracking();
        m_prefs->SetSerialNumberSales(usesNumbers);
        m_prefs->SetSerialNumberPurchases(usesNumbers);
        return save.Commit();
    }

    PrefsTag* m_prefs = PrefGetPrefHandle();
    Util::TString m_texts[std::size(kTextPrefs)];
    uint8_t m_switches[std::size(kSwitches)];
    CItem m_taxItem = m_prefs->GetDefaultSalesTaxItem();
    CCustomStyle m_packingSlip = m_prefs->GetInvPackingSlipStyle();
};

int32_t Open(const CArguments&, const KXCommandMap*) {
    if (SystemIsOpen()) PreferencesWindow().Run();
    return kOk;
}

struct AddCommand : CNotify<CNotifyInitMod> {
    void Notify(const CNotifyInitMod*) override {
        KXCommands.Add(new KXGenericCommand(GetKXWinInstance(), "preferences", &Open));
    }
};
AddCommand g_addCommand;

}  // namespace
