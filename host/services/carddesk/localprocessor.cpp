/*
 * Checks requests for charges, refunds, reservations and captures, and records accepted ones as
 * rows of the company file whose ids serve as references. Process writes only what Check has
 * passed. Void marks a row and keeps it, while FindReceipt passes over marked rows; since Check
 * looks up references through FindReceipt, a voided reservation can't be charged again.
 */
#include "host/services/carddesk/localprocessor.h"

#include <algorithm>
#include <string>

#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/cardpaymentdata.h"

namespace LocalProcessor {

namespace {

const CompanySchema kProcessed(
    "CREATE TABLE IF NOT EXISTS abmc_ar_credit_card_payment(id INTEGER PRIMARY KEY, amount INTEGER, "
    "date INTEGER, number TEXT, voided INTEGER NOT NULL DEFAULT 0)");
const CompanySchema kReserved("CREATE TABLE IF NOT EXISTS card_reservation(id INTEGER PRIMARY KEY)");

bool AreDigits(std::string_view text, size_t fewest, size_t most) {
    return text.size() >= fewest && text.size() <= most &&
           std::ranges::all_of(text, [](char c) { return c >= '0' && c <= '9'; });
}

// The last digit of every card checks the others.
bool HasCheckDigit(std::string_view number) {
    int32_t sum = 0;
    for (size_t place = 0; place < number.size(); ++place) {
        // From the right, every second digit is doubled and the digits of the product are added:
        // 4111111111111111 gives 8 + 14 + 8 = 30, which passes.
        const int32_t value = (number[number.size() - 1 - place] - '0') * (place % 2 ? 2 : 1);
        sum += value / 10 + value % 10;
    }
    return sum % 10 == 0;
}

bool IsExpired(const Request& request) {
    constexpr int32_t kCentury = 2000;
    const DateType32 today = GetSystemDate();
    // The remainder makes "30" and "2030" the same year.
    const std::pair<int32_t, int32_t> last{kCentury + std::atoi(request.year.c_str()) % 100,
                                           std::atoi(request.month.c_str())};
    // Year and month are compared as a pair, so a card is good to the end of its last month. An
    // empty month reads as 0 and counts as expired.
    return !last.second || last < std::pair<int32_t, int32_t>{today.GetYear(), today.GetMonth()};
}

Outcome Check(const Request& request) {
    const std::string_view number = request.number.c_str();
    if (IsZero(request.amount)) return kNoAmount;
    if (!request.authorization.IsEmpty()) {
        const std::optional<Receipt> reserved = FindReceipt(request.authorization);
        // A capture may take less than was reserved but not more: 80 of 100 passes, 120 does not.
        return reserved && reserved->isReservation && request.amount <= reserved->amount ? kAccepted
                                                                                         : kNotReserved;
    }
    if (!request.earlier.IsEmpty()) return FindReceipt(request.earlier) ? kAccepted : kDeclined;
    if (!request.routing.IsEmpty()) {
        if (!AreDigits(request.routing.c_str(), 9, 9) || !AreDigits(number, 4, 17)) return kNoSuchAccount;
    } else {
        // A sealed number is masked, so its digits can't be checked; its expiry still is.
        if (request.sealed.IsEmpty() && !(AreDigits(number, 12, 19) && HasCheckDigit(number)))
            return kNoSuchCard;
        if (IsExpired(request)) return kExpired;
    }
    return number.ends_with("0002") ? kDeclined : kAccepted;
}

}  // namespace

// A reservation is charged once; what is not taken of it is free again.
Outcome Process(const Request& request, Util::TString& reference) {
    if (const Outcome refused = Check(request)) return refused;
    const bool captures = !request.authorization.IsEmpty();
    // This has to be read before the reservation is voided below, or its card number could no
    // longer be found for the new row.
    const std::optional<Receipt> earlier = FindReceipt(captures ? request.authorization : request.earlier);
    WriteTransaction write;
    const uint32_t id = NextCompanyNumber("card processor");
    Sql("INSERT INTO abmc_ar_credit_card_payment(id, amount, date, number) VALUES(?, ?, ?, ?)")
        .With(id, request.amount, GetSystemDate().AsULong(),
              earlier ? earlier->number : MaskedNumber(request.number))
        .Run();
    if (request.onlyReserves) Sql("INSERT INTO card_reservation(id) VALUES(?)").With(id).Run();
    if ((captures && !Void(request.authorization)) || !write.Commit()) return kUnreachable;
    // Set only after the commit, because callers take a reference that is not empty for success.
    reference = std::to_string(id).c_str();
    return kAccepted;
}

bool Void(const Util::TString& reference) {
    WriteTransaction write;
    Sql("UPDATE abmc_ar_credit_card_payment SET voided = 1 WHERE id = ?").With(reference).Run();
    return write.Commit();
}

std::optional<Receipt> FindReceipt(const Util::TString& reference) {
    Sql row(
        "SELECT amount, date, number, id IN (SELECT id FROM card_reservation) "
        "FROM abmc_ar_credit_card_payment WHERE id = ? AND NOT voided");
    if (!row.With(reference).Next()) return std::nullopt;
    Receipt receipt{row.Balance(0), {}, row.Text(2), row.Int(3) != 0};
    receipt.date.Set(uint32_t(row.Int(1)));
    return receipt;
}

}  // namespace LocalProcessor
