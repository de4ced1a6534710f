// The fields below the lines of a sale, and its sales tax: the rate beside the tax item, which taxes may be
// chosen, and whether amounts include it.

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/catalogmodel/taxfilters.h"
#include "host/books/commonkit/switches.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/saleslines.h"
#include "host/documents/postingmodel/salestaxlines.h"
#include "host/ground/remoteconfig/aceaccess.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/tablefields.h"
#include "src/sales/salestabrix.h"

using namespace KxEnumerations;

// --- The fields below the lines ---

void CSalesTxnUI::AddObjectFormats() {
    constexpr int16_t kServiceDate = 0, kSalesTaxItems = 18;
    constexpr int32_t kFormat = 1;
    CStyleUI::AddObjectFormats();
    // The base class has set up its own formats before the line table gets those of a sale; the
    // service date column has its format fixed here because AddLineFormats is called without being
    // told of it.
    TableSetFieldFormat(GetLineTable(), OwnColumn(kServiceDate), kFormat, false);
    AddLineFormats();
    TableFtrChangeFieldView(GetLineTable(), GetTaxItemFieldID(), kSalesTaxItems);
}

// Nothing is paid later: what is due is the whole amount.
int32_t CSalesTxnUI::OnInitFooterTable(TevraTableTag* table, int16_t footer) {
    CSalesTransaction& sale = Sale();
    // The braces fill Payments by position: received, due, dueAtHome. For a sale of 100.00 the
    // first two fields show 100.00 and the third the same amount in home currency.
    return InitFooter(table, footer, {sale.AmountBinder(), sale.AmountBinder(), sale.HomeAmountBinder()});
}

int32_t CSalesTxnUI::InitFooter(TevraTableTag* table, int16_t footer, const Payments& payments) {
    constexpr int16_t kMessage = 1, kMessageShown = 2, kHomeTotal = 16, kRate = 18;
    CSalesTransaction& sale = Sale();
    // Each row ties a field to a binder of the sale, so two fields with one binder show one value:
    // the tax 1 total has a field to read and one to edit, and so has tax 2. Only the last three
    // rows depend on the caller, which is why a window with payments can pass its own binders and
    // keep the rest.
    return TableInitFooter(
        table, nullptr, footer,
        {{OwnFooterField(kMessage), kFieldMessage, sale.CustomerMsgBinder()},
         {OwnFooterField(kMessageShown), kFieldTextShown, sale.CustomerMsgBinder()},
         {GetTaxItemFieldID(), kFieldElement, sale.TxnSalesTaxItemBinder()},
         {GetTaxAmountID(), kFieldAmountShown, sale.TxnSalesTaxTotalBinder()},
         {GetTax1NonEditFieldID(), kFieldAmountShown, sale.Tax1TotalBinder()},
         {GetTax1EditableFieldID(), kFieldAmount, sale.Tax1TotalBinder()},
         {GetTax2NonEditFieldID(), kFieldAmountShown, sale.Tax2TotalBinder()},
         {GetTax2EditableFieldID(), kFieldAmount, sale.Tax2TotalBinder()},
         {GetTotalFieldID(), kFieldAmountShown, sale.AmountBinder()},
         {OwnFooterField(kHomeTotal), kFieldAmountShown, sale.HomeAmountBinder()},
         {OwnFooterField(kRate), kFieldNumber, sale.GetCurrencyHelper()->ExchangeRateBinder()},
         {GetExtPmtsFieldID(), kFieldAmountShown, payments.received},
         {GetOpenBalanceFieldID(), kFieldAmountShown, payments.due},
         {GetOpenBalanceHomeFieldID(), kFieldAmountShown, payments.dueAtHome}});
}

void CSalesTxnUI::SetupTableFooterFields() {
    // The -1 closes each list, so a new number goes before it. No number stands in two lists,
    // otherwise the later call would style the field again.
    constexpr int16_t kLabels[] = {24, 0, 17, 3, 14, 19, 21, -1}, kValues[] = {6, 15, 20, 23, -1},
                      kTaxes[] = {5, -1}, kStandout[] = {22, -1};
    SetFontWithColorTableFooterFieldLabels(kLabels);
    SetFontWithColorTableFooterFieldValues(kValues);
    SetFontWithColorTableFooterTaxFields(kTaxes);
    SetFontWithColorTableFooterStandoutFields(kStandout);
}

// Where purchases are taxed too, a sale offers only what is for sales.
void CSalesTxnUI::AddTaxFilters() {
    // Without a line table only the tax code field below the lines gets its filter. Each field
    // receives a filter object of its own, and nothing here keeps the pointer.
    if (TevraTableTag* table = GetLineTable()) {
        FOEditAddFilter(TableGetObjHandle(table, GetItemColumnObjID()),
                        new ExcludePurchaseTaxItemsCustomFilter);
        FOEditAddFilter(TableGetObjHandle(table, GetSalesTaxCodeColumnObjID()),
                        new TaxCodeForSalesCustomFilter);
    }
    FOEditAddFilter(GetFormObjHandle(GetTaxCodeFieldID()), new TaxCodeForSalesCustomFilter);
}

// --- Whether there is tax, and how much ---

bool CSalesTxnUI::ShouldShowTax() {
    // The sale's own answer goes first: if it says yes, tax is shown even with the preference off.
    // Otherwise the preference decides, except for an opening balance, which then shows none.
    if (Sale().ShouldShowTax()) return true;
    return PrefGetPrefHandle()->GetSalesTaxEnabled() && !Sale().GetIsOpeningBalance();
}
void CSalesTxnUI::SetupTaxFields(bool flag) {
    CStyleUI::SetupTaxFields(flag);
    // Only after the base class has arranged the fields is the rate written beside them, and not
    // at all where tax stays hidden.
    if (ShouldShowTax()) DrawTaxPercentString();
}

BalType CSalesTxnUI::GetTaxRate() const {
    // Preset because the result of the call is not looked at: a sale without a tax item leaves the
    // rate at 0 %.
    BalType rate = BalType_ZERO_PCT;
    Sale().GetSalesTaxRate(rate);
    return rate;
}
void CSalesTxnUI::DrawTaxPercentString() {
    char text[kTaxPercentSize];
    // The rate is put in as the title of a footer field and has no binder in InitFooter. It has to
    // be drawn again whenever the rate may have changed.
    TableSetFtrFieldTitle(GetLineTable(), GetTaxPercentColumnObjID(),
                          GetTaxPercentString(text, GetTransaction()->GetTEditHandle()), 1);
}

void CSalesTxnUI::UpdateSalesTaxOnPrefsChanged(bool full, PrefsTag* before, PrefsTag* after) {
    // With full set, everything is redone even if the preference is the same before and after.
    if (!full && before->GetSalesTaxEnabled() == after->GetSalesTaxEnabled()) return;
    // Tax was turned on while the sale stood open, so the sale takes it up now if it can. This
    // comes before SetupTaxFields, which reads the rate from the sale.
    if (PrefGetPrefHandle()->GetSalesTaxEnabled() && SalesTaxLines(Sale()).CanTakeUpLate())
        SalesTaxLines(Sale()).TakeUpLate();
    SetupTaxFields(true);
    RefreshTableInPlace();
}

// --- Amounts with their tax: a new sale begins as the last one was recorded ---

void CSalesTxnUI::SetAmntInclTaxOnPrefs() {
    // A sale that shows no tax must not overwrite the remembered choice with its own.
    if (ACE::ACEAccess::GetFeatureParamAsBool("UTM", "UTM_AllowAmountsIncludeTax") && ShouldShowTax())
        SalesPrefs().SetOnLastSaleTxnAmountsIncludedTax(Sale().GetAmountsIncludeTax());
}
void CSalesTxnUI::SetAmntInclTaxOnTxn() {
    const bool isNew = Sale().GetEditState() == kEditNew;
    // A recorded sale keeps what it was recorded with. For a new one the remembered choice can
    // only turn the setting on; a remembered no leaves the sale as it is.
    if (isNew && CanUseAmountsIncludeTax() && SalesPrefs().GetOnLastSaleTxnAmountsIncludedTax())
        Sale().SetAmountsIncludeTax(true);
}

// --- Hints about the tax of a line ---

// Once while the program runs: the customer's tax code stands in the line, the item has another one.
bool CSalesTxnUI::TellOtherTaxCode(int64_t row, int16_t column) {
    constexpr int32_t kCodeDiffers = 2163;
    static bool isPending = true;
    // One flag serves all sales windows, and it is cleared only when the hint is really given, so
    // lines whose codes agree do not use it up. The line is looked up only if the item column
    // changed and tax is shown.
    const bool isAsked = isPending && column == GetItemColumnObjID() && ShouldShowTax();
    const CSalesItemTarget* line = isAsked ? GetSalesLine(row) : nullptr;
    if (!line || line->GetSalesTaxCode() == line->GetItem().GetSalesTaxCode()) return false;
    isPending = false;
    const Util::TString text =
        FilledText(kTextsOneTimeMessages, kCodeDiffers, line->GetItem().GetName(),
                   line->GetItem().GetSalesTaxCode().GetName(), line->GetSalesTaxCode().GetName());
    OneTimeMessage(nullptr, kCodeDiffers, nullptr, text, nullptr);
    return true;
}

void CSalesTxnUI::OnItemChanged(int64_t row) const {
    constexpr int32_t kTaxOnLine = 2272;
    const CSalesItemTarget* line = GetSalesLine(row);
    if (!line || line->GetItem().GetType() != kItemSalesTax) return;
    if (ACECachedValues::UsingExtendedTaxModel()) {
        OneTimeMessage(nullptr, kTaxOnLine, nullptr, nullptr, nullptr);
    } else if (CountTaxesOnLines() == 1) {
        TellTaxedTwice();
    }
}

int CSalesTxnUI::CountTaxesOnLines() const {
    int count = 0;
    // The first row without a line ends the loop, so no row count is needed; a comparison that
    // holds adds 1.
    for (int64_t row = 0; const CSalesItemTarget* line = GetSalesLine(row); ++row)
        count += line->GetItem().GetType() == kItemSalesTax;
    return count;
}

// The taxes of several rates stand under their goods, and the usual one below all lines was forgotten.
void CSalesTxnUI::TellTaxedTwice() const {
    constexpr int32_t kTaxedTwice = 9170;
    // Both must be there: a tax line with a rate of 8 % below the lines is told, the same line
    // with 0 % is not.
    if (CountTaxesOnLines() && IsNonZero(GetTaxRate()))
        OneTimeMessage(nullptr, kTaxedTwice, nullptr, nullptr, nullptr);
}

void CSalesTxnUI::OnAmountChanged(int64_t row) {
    constexpr int32_t kEditsTaxByHand = 2277, kTaxChanged = 382;
    CSalesItemTarget* line = GetSalesLine(row);
    if (!line) return;
    const ItemTypeType type = line->GetItem().GetType();
    if (type == kItemFixedAsset) {
        KeepAssetPrice(*line);
    } else if (type == kItemSalesTax && ACECachedValues::UsingExtendedTaxModel()) {
        // Not changed after all, it follows the lines again.
        if (OneTimeMessage(nullptr, kEditsTaxByHand, nullptr, nullptr, nullptr) != kOneTimeYes)
            line->SetUnitPrice(line->GetItem().GetSalesPrice());
    } else if (type == kItemSalesTax) {
        // Without the extended model the user is only warned, and the amount he typed remains.
        KXWarnMsgO(0, KX_HERE, kTaxChanged);
    }
}
