#pragma once
// Card payments reach the bank in batches. No service here tells which, so remote.ini can name a local file
// that does, and says which services the company has besides the processor:
//
//   [MAS]
//   PointOfSale=1
//   TerminalDownload=1
//   BatchFile=/home/ann/batches.txt
//   OpenBatch=20260312                 the day whose batch is not closed yet
//
// The file has a line for each payment: its number, its batch, "settled" or "online", the batch's day,
// "bankcards" or "other", and the number of its merchant account. A terminal's merchant account is a
// sub-account of Undeposited Funds that has this as its bank number.
//
//   4711 B-17 settled 20260310 bankcards 5247710000004711

#include "host/books/commonkit/datetype.h"
#include "host/ground/base/tstring.h"

class CAccnt;
class TargType;

struct CardBatch {
    enum Origin { kSettled = 0, kOnline = 1, kNone = 2 };

    Origin origin = kNone;
    Util::TString id;  // spelt alike in all its payments
    DateType32 date;
    bool isOfBankCards = false;
    Util::TString merchantAccount;
};

namespace CardBatches {

bool HasOnlineService();
bool UserHasPOSMS();
bool UserHasTerminalDownload();
inline bool HasMerchantService() {
    return HasOnlineService() || UserHasPOSMS();
}

bool IsValidPOSMerchantAccount(const CAccnt& account);

void Read();                            // the file, anew
CardBatch Of(const TargType& payment);  // as last read
DateType32 getPartialBatchIDDate();     // null: there is none

}  // namespace CardBatches
