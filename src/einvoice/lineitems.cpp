// The details of an invoice for the commerce network: its first lines, its tax and its discounts. They go
// only with the merchant's consent (payload.cpp).

#include <algorithm>
#include <cstdlib>

#include "host/books/catalogmodel/item.h"
#include "host/books/commonkit/switches.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/ground/baseruntime/remotevalues.h"
#include "host/ground/baseruntime/text.h"
#include "src/einvoice/einvoicemgr.h"
#include "src/einvoice/payloadvalues.h"

using namespace KxEnumerations;
using Util::TString;

namespace {

constexpr char kSettings[] = "KXDT_EINVOICE";

TString Member(const char* key, const TString& text) {
    // The text is quoted here and passed on as finished JSON, so it isn't escaped twice. A slash
    // stays as it is, where EscapeJsonString would put a backslash before it.
    return MakeJsonPair(key, QuoteJsonText(text), false);
}
TString Object(const char* key, const JsonMembers& members) {
    return MakeJsonPair(key, MakeJsonObject("", members), false);
}

int32_t LineLimit() {
    constexpr int32_t kUsual = 10;
    TString value;
    FileSystem::SORVEL::GetValue2(kSettings, "NoOfLineItems", value);
    char* end = nullptr;
    const long long number = std::strtoll(value, &end, 10);
    // Falls back to 10 when the setting has no leading number or one that does not fit 32 bits.
    // "25" gives 25, "" gives 10, and 5000000000 gives 10 because the narrowed number differs.
    return end == value.c_str() || number != int32_t(number) ? kUsual : int32_t(number);
}

bool IsTax(ItemTypeType type) {
    constexpr int32_t kOtherTax = 17;
    return type == kItemSalesTax || type == kItemSalesTaxGroup || type == kOtherTax;
}

// The network takes it with double quotes of its own around it.
TString Description(const CItemTarget& line) {
    char ofItem[242];
    Util::CopyText(ofItem, line.GetItem().GetLongDesc());
    // The text is quoted here and once more by MakeJsonPair, so Blue arrives as a string whose
    // content is "Blue" with its quotes. The line's memo wins over the item's own description.
    return MakeJsonPair("Description",
                        QuoteJsonText(line.GetMemo().IsEmpty() ? ofItem : line.GetMemo().c_str()));
}

// Charges, goods that are not kept in stock and payments may have no price, only an amount.
TString SalesDetail(const CItemTarget& line) {
    const CItem& item = line.GetItem();
    const ItemTypeType type = item.GetType();
    const BalType quantity = line.GetUOMQuantity(), rate = line.GetUOMProperUnitPrice();
    const bool mayLackPrice = type == kItemNonInventory || type == kItemOtherCharge || type == kItemPayment;
    // For these types a percentage or a zero rate is no usable price, so unitPrice carries the
    // line amount with two decimals instead. The value inside itemRef still shows the rate.
    const bool lacksPrice = mayLackPrice && (rate.IsPercent() || IsZero(rate));
    TString code;
    code.Format("%ld-%ld", item.GetRecNum(), item.GetTimeStamp());
    return Object(
        "salesLineItemDetail",
        {Member("Qty", FormatBalance4(IsZero(quantity) ? BalType_ONE_QUANTITY : quantity)),
         Member("unitPrice", lacksPrice ? FormatBalance2(line.GetAmount()) : FormatBalance4(rate)),
         Object("itemRef", {Member("productCode", code), Member("itemCode", item.GetName()),
                            Member("name", item.GetName()), Member("value", FormatBalance4(rate))})});
}

// Gathers everything in the constructor and writes it in AppendTo. One pass over the rows builds
// the line texts and adds up discounts and taxes, so the totals are ready once the object exists.
class Details {
  public:
    explicit Details(const CInvoice& invoice)
        : m_currency(CodeOf(invoice.GetCurrencyHelper()->GetCurrency())) {
        // Must precede the loop, because AddRates writes this rate into taxable lines.
        invoice.GetSalesTaxRate(m_taxRate);
        // The limit counts rows read, not lines written: with a limit of 10 and two subtotals
        // among the first ten rows, eight lines go out. A limit of zero or less gives none.
        const int32_t rows = std::min(LineLimit(), invoice.GetItemTargetCount());  // not its own taxes
        for (int32_t row = 0; row < rows; ++row) {
            const CItemTarget* line = invoice.GetItemTarget(row);
            const ItemTypeType type = line->GetItem().GetType();
            const bool onlySumsUp = type == kItemSubtotal || type == kItemGroup || type == kItemGroupEnd;
            if (!onlySumsUp) AddLine(*line, type);
        }
    }

    void AppendTo(JsonMembers& members) const {
        members.insert(members.end(),
                       {Member("transactionType", "INVOICE"), Money("freight", {}), Money("duty", {})});
        // Without lines the member is left out altogether, since MakeJsonArray would return an
        // empty text and leave a stray comma.
        if (!m_lines.empty()) members.push_back(MakeJsonArray("\"lineItem\"", m_lines));
        if (m_tellsRates && IsNonZero(m_discount)) members.push_back(Member("applyTaxAfterDiscount", "true"));
        JsonMembers tax;
        if (m_tellsRates) tax.push_back(Member("taxRate", FormatBalance2(m_taxRate)));
        tax.push_back(Member("totalTax", FormatBalance2(m_tax)));
        // The sums keep their signs until they are formatted, which drops them: discounts of -5.00
        // and -3.00 are sent as 8.00.
        members.insert(members.end(), {Object("salesTermRef", {Money("tax", m_tax)}),
                                       Object("txnTaxDetail", tax), Money("discount", m_discount)});
    }

  private:
    TString Money(const char* key, const BalType& amount) const {
        return Object(key, {Member("value", FormatBalance2(amount)), Member("currency", m_currency)});
    }

    void AddLine(const CItemTarget& line, ItemTypeType type) {
        const bool isDiscount = type == kItemDiscount, isPayment = type == kItemPayment;
        const BalType amount = line.GetAmount();
        JsonMembers members;
        if (m_tellsRates && !IsTax(type) && !isPayment)
            members.push_back(Member("lineItemDetailIndicator", isDiscount ? "CREDIT" : "NORMAL"));
        // LineNum follows the lines already written, so skipped rows leave no gaps. Amounts go
        // without a sign, except that a payment of 50.00 becomes -50.00 when rates are told.
        members.insert(
            members.end(),
            {Member("DetailType", IsTax(type)  ? "GroupLineDetail"
                                  : isDiscount ? "DiscountLineDetail"
                                               : "SalesItemLineDetail"),
             Member("LineNum", std::to_string(m_lines.size() + 1).c_str()), Description(line),
             Member("unitOfMeasure", "NMB"), SalesDetail(line),
             Member("Amount", FormatSigned(m_tellsRates && isPayment ? -BalAbs(amount) : BalAbs(amount)))});
        if (m_tellsRates) AddRates(line, members);
        m_lines.push_back(MakeJsonObject("", members));
        if (isDiscount) m_discount = m_discount + amount;
        if (type == kItemSalesTax) m_tax = m_tax + amount;
    }

    void AddRates(const CItemTarget& line, JsonMembers& members) const {
        // A line that isn't taxable states a rate of zero rather than leaving the member out.
        members.push_back(Member("itemTaxRate", FormatBalance2(line.GetTaxable() ? m_taxRate : BalType())));
        // Only a discount given as a percentage, with an amount other than zero, gets a treatment
        // code; a fixed sum off gets none.
        const bool takesPercentOff = line.GetItem().GetType() == kItemDiscount &&
                                     IsNonZero(line.GetAmount()) && line.GetUnitPrice().IsPercent();
        if (takesPercentOff)
            members.push_back(
                Member("itemDiscountTreatmentCode", line.GetTaxable() ? "POST_DISCOUNT" : "PRE_DISCOUNT"));
    }

    // Set before the constructor body runs, so all lines and the totals follow the same answer
    // from the switch.
    const bool m_tellsRates = KillSwitchHelper::IsFeatureEnabled(kSettings, "IsTaxRateEnabled");
    const TString m_currency;
    BalType m_taxRate = BalType_ZERO_PCT, m_discount = BalType_ZERO_DOLLAR;
    BalType m_tax = BalType_ZERO_DOLLAR;  // that was entered as lines
    JsonMembers m_lines;
};

}  // namespace

void CEInvoiceManager::GetLineItems(const CInvoice* invoice, JsonMembers& members) {
    // Without an invoice the members stay as they were.
    if (invoice) Details(*invoice).AppendTo(members);
}
