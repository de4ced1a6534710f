#include "host/services/carddesk/cardbatches.h"

#include <fstream>
#include <map>
#include <sstream>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/commonkit/switches.h"
#include "host/books/postingkernel/targtype.h"
#include "host/ground/baseruntime/remotevalues.h"
#include "host/ground/baseruntime/text.h"

namespace {

constexpr char kSection[] = "MAS";

std::map<std::string, CardBatch> g_byPayment;

Util::TString Setting(const char* name) {
    Util::TString value;
    FileSystem::SORVEL::GetValue2(kSection, name, value);
    return value;
}

}  // namespace

bool CardBatches::HasOnlineService() {
    return KillSwitchHelper::IsFeatureEnabled(kSection, "LocalProcessor");
}
bool CardBatches::UserHasPOSMS() {
    return KillSwitchHelper::IsFeatureEnabled(kSection, "PointOfSale");
}
bool CardBatches::UserHasTerminalDownload() {
    return KillSwitchHelper::IsFeatureEnabled(kSection, "TerminalDownload");
}

bool CardBatches::IsValidPOSMerchantAccount(const CAccnt& account) {
    const CAccnt funds(KxEnumerations::kSpecialUndepositedFunds, kOnlyLook, 0, kFeatureOrdinary);
    return UserHasPOSMS() && account.IsValid() && account.IsDescendant(funds) && !(account == funds) &&
           !account.GetIsHidden();
}

void CardBatches::Read() {
    g_byPayment.clear();
    std::map<std::string, std::string> spellings;
    std::ifstream file(Setting("BatchFile").c_str());
    for (std::string line; std::getline(file, line);) {
        std::istringstream words(line);
        std::string payment, id, origin, cards, merchant;
        uint32_t day = 0;
        if (!(words >> payment >> id >> origin >> day >> cards)) continue;
        std::getline(words >> std::ws, merchant);
        id = spellings.emplace(Util::FoldCase(id.c_str()), id).first->second;
        CardBatch& batch = g_byPayment[payment];
        batch = {origin == "online" ? CardBatch::kOnline : CardBatch::kSettled,
                 id.c_str(),
                 {},
                 cards == "bankcards",
                 merchant.c_str()};
        batch.date.Set(day);
    }
}

CardBatch CardBatches::Of(const TargType& payment) {
    if (g_byPayment.empty()) return {};
    auto batch = g_byPayment.find(payment.GetNonEmptyDocument().c_str());
    return batch == g_byPayment.end() ? CardBatch() : batch->second;
}

DateType32 CardBatches::getPartialBatchIDDate() {
    DateType32 date;
    date.Set(uint32_t(std::atol(Setting("OpenBatch"))));
    return date;
}
