// The currency below the lines of a sale or an order: its rate, the total at home, and the codes beside them.

#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/linetable.h"
#include "src/framework/currencies.h"
#include "src/styleforms/cstyleform.h"

namespace {

// These are the usual numbers shared by the template forms. They must go through OwnFooterField
// before a table call, and numbers coming from the table through UsualFooterField.
constexpr int16_t kTax = 6, kTotal = 15, kHomeTotal = 16, kRateLabel = 17, kRate = 18, kPayments = 20,
                  kBalance = 22, kHomeBalance = 23;
constexpr int16_t kOfMoney[] = {kTax, kTotal, kHomeTotal, kPayments, kBalance, kHomeBalance};

}  // namespace

// Returns whether the transaction is in a foreign currency, which is also when the rate fields are
// visible.
bool CStyleUI::ShowRateFields() {
    TevraTableTag* table = GetLineTable();
    const CCurrency currency = GetTransaction()->GetCurrencyHelper()->GetCurrency();
    const bool isForeign = HasSeveralCurrencies() && currency.IsValid() && !currency.IsHomeCurrency();
    for (int16_t field : {OwnFooterField(kRateLabel), OwnFooterField(kRate)})
        isForeign ? TableFtrEnable(table, field) : TableFtrDisable(table, field);
    // The total at home is shown and hidden here with the rate, but isn't enabled or disabled like
    // it.
    for (int16_t field : {OwnFooterField(kRateLabel), OwnFooterField(kRate), OwnFooterField(kHomeTotal)})
        isForeign ? TableFtrShow(table, field) : TableFtrHide(table, field);
    // Done before the early return, since the codes beside the amounts must also be redrawn on a
    // change back to the home currency.
    for (int16_t field : kOfMoney) TableFtrInvalField(table, OwnFooterField(field), 1, 1);  // with its code
    if (!isForeign) return false;
    TableSetFtrFieldTitle(table, OwnFooterField(kRateLabel), ExchangeRateLabel(currency), 1);
    return true;
}

void CStyleUI::TellThatPricesStay() {
    constexpr int32_t kPricesStay = 2339;
    // Without lines or with an amount of zero there are no prices that the user could expect to
    // change.
    const bool hasAmount =
        IsNonZero(GetTransaction()->GetAmount()) && GetTransaction()->GetItemTargetCount() > 0;
    if (hasAmount && !OneTimeMessageAsked(kPricesStay))
        OneTimeMessage(nullptr, kPricesStay, nullptr, nullptr, nullptr);
}

FOEditCustomStaticTextStyleTag CStyleUI::OnTableFooterFieldHasCustomStaticText(TevraTableTag*,
                                                                               int16_t field) {
    if (!HasSeveralCurrencies()) return kNoStaticText;
    const int16_t usual = UsualFooterField(field);
    // The rate has its text after the label, amounts of money before the amount. Field 17, the
    // label itself, gets none.
    return usual == kRate ? kAfterLabel : std::ranges::count(kOfMoney, usual) ? kBeforeAmount : kNoStaticText;
}

bool CStyleUI::OnTableFooterGetFieldCustomStaticText(TevraTableTag*, int16_t field, Util::TString& text) {
    int32_t currency = 0;
    // On false the text is left untouched.
    if (!OnGetFieldCurrencyInfo(UsualFooterField(field), currency)) return false;
    text = CCurrency(currency).GetCode();
    return true;
}
