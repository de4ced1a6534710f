/*
 * Builds the texts that printed pages share, loads stored transactions for the caller and runs a
 * print job from start to end. Amounts are written in one of two ways, depending on whether their
 * currency is the home one. The job helper opens a job, lets the caller's function fill it, ends
 * it and reports a failed end.
 */
#include "src/printing/papertexts.h"

#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/pageoutput/slips.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/module.h"

Util::TString TextOf(PrintText text) {
    constexpr int16_t kTexts = 30700;
    return MsgText(int32_t(text)).Get(GetTabrixInstance(), kTexts);
}

static bool IsAtHome(const CCurrency& currency) {
    // A currency that isn't valid counts as the home one, so its amounts get neither a code nor a
    // foreign format.
    return currency.IsNotValid() || currency == PrefGetPrefHandle()->GetHomeCurrency();
}

Util::TString FigureText(const BalType& amount, const CCurrency& currency) {
    return IsAtHome(currency) ? Money2Str(amount)
                              : Money2StrWithCurrencyFormat(amount, 0, currency.GetForeignCurrencyFormat());
}

Util::TString MoneyText(const BalType& amount, const CCurrency& currency) {
    const Util::TString figure = FigureText(amount, currency);
    return IsAtHome(currency) ? figure : Util::TString(currency.GetCode()) + " " + figure;
}

Util::TString CompanyBlock() {
    const PrefsTag& prefs = *PrefGetPrefHandle();
    return (std::string(prefs.GetCompanyName()) + "\n" + std::string(prefs.GetCompanyAddress())).c_str();
}

Util::TString AddressBlock(const TransTag& trans) {
    constexpr int32_t kAddressLines = 5;
    const MasterType& master = *trans.GetMaster();
    const CName name = trans.GetTarget(0)->GetName();
    std::string block = name.GetPayToTheOrderOfName();
    for (int32_t line = block == master.GetAddr(0) ? 1 : 0; line < kAddressLines; ++line)
        block += std::string("\n") + master.GetAddr(line);
    return block.c_str();
}

void ForEachStored(const std::vector<uint32_t>& masters, const std::function<void(const TransTag&)>& act) {
    for (const uint32_t master : masters) {
        TransTag stored;
        TransTag* read = &stored;
        // A record that can't be read is skipped without a message. The transaction lives for one
        // turn of the loop, so `act` must not keep a reference to it.
        if (TransTag::ReadTrans(master, &read)) act(stored);
    }
}

bool PrintSlips(const char* title, PrintFormKind kind, const std::function<void(SlipJob&)>& print) {
    SlipJob job(title, kind);
    if (job.IsCancelled()) return false;
    // A job that isn't open prints nothing but is still ended, and the result of that decides
    // whether the user is told.
    if (job.IsOpen()) print(job);
    if (job.End()) return true;
    KXWarnMsgO(0, KX_HERE, TextOf(kTextNotPrinted));
    return false;
}
