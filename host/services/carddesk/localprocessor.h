#pragma once
// Stands in for the merchant service, which no machine here can reach. It moves no money: it checks a request
// as a processor would, and keeps what it has accepted in the company file, where receipts are read. A card
// or account whose number ends in 0002 is declined.

#include <optional>

#include "host/books/commonkit/datetype.h"
#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/baltype.h"

// The texts of the card service, in the host's list of that number.
constexpr int16_t kTextsCardService = 30500;

namespace LocalProcessor {

struct Request {
    BalType amount;                     // negative: back to the customer
    Util::TString number, month, year;  // of the card
    Util::TString routing;              // not empty: an e-check, and the number is an account's
    Util::TString earlier;              // in place of a card: reference of the charge that is given back
    Util::TString authorization;        // in place of a card: reference of the reservation that is charged
    Util::TString sealed;               // what a chip reader has read; the number is masked then
    bool onlyReserves = false;          // an authorisation
};

// A refusal is the entry of the text that tells it.
enum Outcome : int16_t {
    kAccepted = 0,
    kNoAmount = 1,
    kNoSuchCard = 2,
    kExpired = 3,
    kNoSuchAccount = 4,
    kDeclined = 5,
    kUnreachable = 6,
    kNotReserved = 7
};
Outcome Process(const Request& request, Util::TString& reference);
bool Void(const Util::TString& reference);

struct Receipt {
    BalType amount;
    DateType32 date;
    Util::TString number;  // its last digits
    bool isReservation = false;
};
std::optional<Receipt> FindReceipt(const Util::TString& reference);  // none for what was voided

}  // namespace LocalProcessor
