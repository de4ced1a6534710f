// The two commands of sales tax, and their entries in the icon bar while the company charges any.

#include "host/books/hostservices/notifications.h"
#include "host/books/settingsstore/prefs.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/powerbar.h"
#include "host/screen/hostresources/hosttexts.h"
#include "src/accounting/adjustsalestaxform.h"
#include "src/accounting/paytax.h"
#include "src/framework/module.h"

namespace {

const FormsInitialiser kInitialiser(FormsInitialiser::kSalesTax, &SalesTaxInitMod, &SalesTaxTermMod);

struct IconEntry {
    int16_t type, text, icon;
    int32_t menuItem;
};
constexpr IconEntry kPaySalesTax{17, 22, 10110, 395}, kAdjustSalesTax{55, 27, 0, 1095};

class SalesTaxBatchCommand : public MenuItemBatchCommand {
  public:
    explicit SalesTaxBatchCommand(const IconEntry& entry)
        : MenuItemBatchCommand(entry.type, entry.menuItem), m_entry(entry) {}

    BatchCommand* NewAndCopy() const override { return new SalesTaxBatchCommand(*this); }
    bool ShouldIBeDisplayed() const override { return PrefGetPrefHandle()->GetSalesTaxEnabled(); }
    int16_t DefaultIconID() const override { return m_entry.icon; }
    void GetName(char* text) const override {
        constexpr int16_t kIconNames = 11900;
        constexpr size_t kNameSize = 256;
        Util::CopyText(text, kNameSize, HostText(kIconNames, m_entry.text));
    }

  private:
    IconEntry m_entry;
};

// Makes the commands of one entry, and keeps it in the bar in step with the preference.
class SalesTaxBatchHandler : public BatchHandler,
                             private CNotify<CNotifyDataPrefsChanged>,
                             private CNotify<CNotifyDataBuildingKXPBar> {
  public:
    explicit SalesTaxBatchHandler(const IconEntry& entry) : BatchHandler(entry.type), m_entry(entry) {}
    BatchCommand* CreateCommand(int16_t) override { return new SalesTaxBatchCommand(m_entry); }

  private:
    void Notify(const CNotifyDataPrefsChanged*) override { SalesTaxUpdatePowerBar(); }
    void Notify(const CNotifyDataBuildingKXPBar*) override { SalesTaxUpdatePowerBar(); }
    void SalesTaxUpdatePowerBar() {
        const PrefsTag* prefs = PrefGetPrefHandle();
        (prefs && prefs->GetSalesTaxEnabled() ? AddToPowerBar : RemoveFromPowerBar)(CreateCommand(0));
    }

    IconEntry m_entry;
};
std::unique_ptr<SalesTaxBatchHandler> g_payHandler, g_adjustHandler;

int32_t PaySalesTax(const CArguments&, const KXCommandMap*) {
    DoPayTax(NullDate());
    return kOk;
}
int32_t AdjustSalesTax(const CArguments&, const KXCommandMap*) {
    CAdjustSalesTaxForm::Execute(0);
    return kOk;
}

}  // namespace

void SalesTaxInitMod() {
    g_payHandler = std::make_unique<SalesTaxBatchHandler>(kPaySalesTax);
    g_adjustHandler = std::make_unique<SalesTaxBatchHandler>(kAdjustSalesTax);
    KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), "pay_sales_tax", &PaySalesTax));
    KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), "adjust_sales_tax", &AdjustSalesTax));
}

void SalesTaxTermMod() {
    g_payHandler.reset();
    g_adjustHandler.reset();
}
