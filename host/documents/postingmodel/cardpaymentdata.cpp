/*
 * Keeps the card details of a payment as fields of one text on the transaction's master entry,
 * each field found by its place. Setters check what is typed, mask card numbers and write through
 * PutText; getters read the same text back. The number in full stays only in a member of the
 * object, for use until the payment is processed. A reference in the text marks the payment as
 * processed, and from then on MayChange refuses. SetProcessed and BeginCapture record how the
 * charge went, and the last two methods carry a card over to a refund or clear it.
 */
#include "host/documents/postingmodel/cardpaymentdata.h"

#include <algorithm>
#include <string>

#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/documents/postingmodel/transactionwork.h"

namespace {

constexpr size_t kDigitsKept = 4, kShortestCard = 12, kLongestCard = 19;
constexpr char kMask = 'x';

// Cards print their numbers in groups.
std::string WithoutGaps(const Util::TString& typed) {
    std::string digits = typed.c_str();
    std::erase_if(digits, [](char c) { return c == ' ' || c == '-'; });
    return digits;
}

bool AreDigits(std::string_view text) {
    // True for an empty text as well, so callers test for that themselves.
    return std::ranges::all_of(text, [](char c) { return c >= '0' && c <= '9'; });
}

bool IsBetween(const Util::TString& text, int32_t lowest, int32_t highest) {
    constexpr int32_t kLongest = 4;
    // The limit on the length keeps atoi from overflowing, and the digit test refuses signs and
    // blanks.
    if (int32_t(text.GetLength()) > kLongest || !AreDigits(text.c_str())) return false;
    const int32_t number = std::atoi(text.c_str());
    return number >= lowest && number <= highest;
}

}  // namespace

Util::TString MaskedNumber(const Util::TString& digits) {
    std::string masked = WithoutGaps(digits);
    // With 16 digits the first 12 become x and the last 4 stay; a text of 4 or fewer is left as it
    // is. Masking a masked number again changes nothing.
    std::fill_n(masked.begin(), masked.size() - std::min(masked.size(), kDigitsKept), kMask);
    return masked.c_str();
}

CARCreditCardPmtData* CTransaction::GetCardData() const {
    // Made on first use, even from a const getter, and then owned by the work data of the
    // transaction.
    if (!m_work->cardData)
        m_work->cardData = std::make_unique<CARCreditCardPmtData>(const_cast<CTransaction*>(this));
    return m_work->cardData.get();
}
const char* CTransaction::GetECheckText() const {
    return GetCardData()->GetECheckText();
}
void CTransaction::SetPaymentEntryType(int32_t type) {
    GetCardData()->SetEntryType(type);
}

const char* CARCreditCardPmtData::Text(Place place) const {
    return CustomTextAt(m_transaction->GetMaster()->GetCardTexts(), place);
}
void CARCreditCardPmtData::PutText(Place place, const char* text) {
    // An equal text leaves the master untouched. There is no check of MayChange here, so the
    // processor's methods can still write once a reference is set.
    if (IsSameValue(Text(place), text)) return;
    MasterType& master = *m_transaction->GetMaster();
    master.SetCardTexts(WithCustomText(master.GetCardTexts(), place, text));
}

HRESULT CARCreditCardPmtData::MayChange() const {
    return *Text(kReference) ? kErrProcessed : m_transaction->MayChange();
}
void CARCreditCardPmtData::Stored(const char*) {
    m_transaction->SetUserHasModified(true);
}

// --- The card ---

Util::TString CARCreditCardPmtData::GetCreditCardNumber() const {
    return Text(kNumber);
}
HRESULT CARCreditCardPmtData::ValidateCreditCardNumber(const Util::TString& typed) const {
    const std::string digits = WithoutGaps(typed);
    if (digits.empty() || IsSameValue(typed, GetCreditCardNumber())) return kOk;
    const bool fits = digits.size() >= kShortestCard && digits.size() <= kLongestCard;
    // Leading mask characters count towards the length but need not be digits: xxxxxxxxxxxx1234
    // passes with 16. If nothing but the mask is found, npos is cut to the size, as substr would
    // throw beyond it.
    const size_t masked = std::min(digits.find_first_not_of(kMask), digits.size());  // by a chip reader
    return fits && AreDigits(digits.substr(masked)) ? kOk : kErrCardNumber;
}
HRESULT CARCreditCardPmtData::SetCreditCardNumber(const Util::TString& typed, CBFunctor0) {
    auto store = [&] {
        const std::string digits = WithoutGaps(typed);
        // A number that arrives masked has no full form to keep.
        m_wholeNumber = AreDigits(digits) ? digits.c_str() : "";
        PutText(kNumber, MaskedNumber(typed).c_str());
        // Another card is no longer the one that the refunded payment was made with.
        PutText(kRefundedReference, "");
    };
    // Whoever typed it is told as well: his field shows the mask from now on.
    return Put("GetCreditCardNumber", {}, GetCreditCardNumber(), typed, store,
               ValidateCreditCardNumber(typed));
}
Util::TString CARCreditCardPmtData::GetWholeNumber() const {
    // The kept number counts only while its mask equals the stored one, so it is not handed out
    // after the card was replaced by a different one or cleared.
    const bool isOfThisOne =
        MaskedNumber(m_wholeNumber) == GetCreditCardNumber() && m_transaction->HasChanged();
    return isOfThisOne ? m_wholeNumber : Util::TString();
}

Util::TString CARCreditCardPmtData::GetExpirationMon() const {
    return Text(kMonth);
}
HRESULT CARCreditCardPmtData::ValidateExpirationMon(const Util::TString& month) const {
    return month.IsEmpty() || IsBetween(month, 1, 12) ? kOk : kErrCardMonth;
}
HRESULT CARCreditCardPmtData::SetExpirationMon(const Util::TString& month, CBFunctor0 except) {
    return Put(
        "GetExpirationMon", except, GetExpirationMon(), month, [&] { PutText(kMonth, month.c_str()); },
        ValidateExpirationMon(month));
}

Util::TString CARCreditCardPmtData::GetExpirationYear() const {
    return Text(kYear);
}
HRESULT CARCreditCardPmtData::ValidateExpirationYear(const Util::TString& year) const {
    // Two digits or four: 27 and 2027 pass, 127 and 1999 do not.
    return year.IsEmpty() || IsBetween(year, 0, 99) || IsBetween(year, 2000, 2099) ? kOk : kErrCardYear;
}
HRESULT CARCreditCardPmtData::SetExpirationYear(const Util::TString& year, CBFunctor0 except) {
    return Put(
        "GetExpirationYear", except, GetExpirationYear(), year, [&] { PutText(kYear, year.c_str()); },
        ValidateExpirationYear(year));
}

void CARCreditCardPmtData::SetEntryType(int32_t type) {
    PutText(kEntryType, type ? std::to_string(type).c_str() : "");
}

// --- The processor ---

bool CARCreditCardPmtData::IsUnsaved() const {
    const MasterType& stored = *m_transaction->GetTEditHandle()->oldT->GetMaster();
    // Compares with the reference as last stored, so a removed one counts as unsaved too.
    return !IsSameValue(Text(kReference), CustomTextAt(stored.GetCardTexts(), kReference));
}

bool CARCreditCardPmtData::HasOtherAmount() const {
    if (!IsProcessed()) return false;
    return m_transaction->GetAmount() !=
           (IsUnsaved() ? m_taken : m_transaction->GetTEditHandle()->oldT->GetTarget(0)->GetForeignAmount());
}

// An empty reference takes the processed state back, and the open authorization with it. Neither
// pointer may be null.
void CARCreditCardPmtData::SetProcessed(const char* reference, const char* eCheckAccount) {
    m_taken = m_transaction->GetAmount();
    PutText(kReference, reference);
    PutText(kCapture, "");
    if (!*reference) SetIsOpenAuthorization(false);
    PutText(kECheckAccount, MaskedNumber(eCheckAccount).c_str());
    // An e-check has a reference too, but its line is not marked as a card payment.
    m_transaction->GetTEditHandle()->t->GetTarget(0)->SetIsCardPayment(*reference && !*eCheckAccount);
    m_wholeNumber = "";
    m_transaction->SetUserHasModified(true);
}

bool CARCreditCardPmtData::IsOpenAuthorization(const MasterType& master) {
    return *CustomTextAt(master.GetCardTexts(), kAuthorization) != 0;
}

void CARCreditCardPmtData::BeginCapture() {
    // The authorization stops being open before the capture is marked; SetProcessed clears that
    // mark again.
    SetIsOpenAuthorization(false);
    PutText(kCapture, "1");
}

// --- Refunds ---

// An e-check is no card that anything could go back to.
void CARCreditCardPmtData::TakeCardOf(const CARCreditCardPmtData& refunded) {
    // Only the masked number comes along, so the refund relies on the reference to reach the card.
    for (Place place : {kNumber, kMonth, kYear}) PutText(place, refunded.Text(place));
    PutText(kRefundedReference, *refunded.GetECheckText() ? "" : refunded.Text(kReference));
}

void CARCreditCardPmtData::ForgetCard() {
    // All places are emptied before anyone is told, so a listener that reads another field finds
    // it cleared too.
    for (Place place : {kNumber, kMonth, kYear, kRefundedReference}) PutText(place, "");
    for (const char* getter : {"GetCreditCardNumber", "GetExpirationMon", "GetExpirationYear"}) Tell(getter);
}
