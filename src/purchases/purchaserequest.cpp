/*
 * Turns the XML text of a purchase into charges, and makes copies of such a text without its card
 * numbers. Parse finds the purchase in the tree and hands it down through the Read functions,
 * where ReadElements copies simple elements by tables of member pointers, and numbers and dates
 * are converted on the way. The two Without functions for cards work on the raw text instead, and
 * the second takes out the hashes that the first put in.
 */
#include "src/purchases/purchaserequest.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <span>
#include <sstream>

#include "host/ground/baseruntime/text.h"
#include "host/services/requests/hoststore.h"
#include "host/services/requests/xmlnode.h"

// --- Dates, numbers, cards ---

namespace {

constexpr const char* kBlanks = " \t\r\n";

std::string_view WithoutLeadingBlanks(std::string_view text) {
    return text.substr(std::min(text.find_first_not_of(kBlanks), text.size()));
}

std::string AsDate(std::string_view month, std::string_view day, std::string_view year) {
    return std::string(month) + "/" + std::string(day) + "/" + std::string(year);
}

// "Mon Jan 05 10:15:00 2004". The first row that the name of the month fits says which it is.
std::string DateOfWords(std::string_view text) {
    // The order counts, with narrow patterns before wide ones: "jul" misses "ja" and "j?n" and
    // lands on "j", "may" misses "m?r" and lands on "m". The empty pattern fits anything, so the
    // search always finds a row.
    constexpr std::pair<std::string_view, const char*> kMonths[] = {
        {"ja", "01"}, {"j?n", "06"}, {"j", "07"}, {"f", "02"}, {"m?r", "03"}, {"m", "05"},
        {"ap", "04"}, {"a", "08"},   {"s", "09"}, {"o", "10"}, {"n", "11"},   {"", "12"}};
    std::istringstream words{std::string(text)};
    std::string weekday, month, day, rest;
    if (!(words >> weekday >> month >> day >> rest)) return "";
    // The padding keeps a three-letter pattern from reading past the end of a shorter month.
    month = Util::FoldCase(month.c_str()) + "  ";
    const auto fits = [&](const auto& row) {
        return std::equal(row.first.begin(), row.first.end(), month.begin(),
                          [](char wanted, char letter) { return wanted == '?' || wanted == letter; });
    };
    text = text.substr(0, text.find_last_not_of(kBlanks) + 1);
    // Four words with blanks between them are at least seven characters, so the start of the year
    // can't fall before the text.
    return AsDate(std::ranges::find_if(kMonths, fits)->second, day.substr(0, 2),
                  text.substr(text.size() - 4));
}

// "1,234.56": a comma that three digits follow only groups them.
std::string WithoutGrouping(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        // Four characters are enough to tell three digits from more. After the comma in "1,234.56"
        // comes "234." and the comma goes; in "1,2345" all four are digits and it stays.
        const std::string_view next = text.substr(i + 1, 4);
        const size_t digits = std::min(next.find_first_not_of("0123456789"), next.size());
        if (text[i] != ',' || digits != 3) plain += text[i];
    }
    return plain;
}

double NumberOf(std::string_view whole) {
    const std::string plain = WithoutGrouping(WithoutLeadingBlanks(whole));
    std::string_view text = plain;
    const bool isNegative = text.starts_with('-');
    if (isNegative || text.starts_with('+')) text.remove_prefix(1);
    // from_chars accepts no plus sign, so the sign is taken off above. This test then turns away
    // words such as "inf", and a second sign. What follows the number is ignored: "12 pcs" gives
    // 12.
    if (text.find_first_of("0123456789.") != 0) return 0;
    double number = 0;
    if (std::from_chars(text.begin(), text.end(), number).ec == std::errc::result_out_of_range)
        number = HUGE_VAL;
    return isNegative ? -number : number;
}

}  // namespace

// The places of the marks tell the forms apart, and a text that fits none of them but begins with
// a letter goes to DateOfWords. Both "2004-01-05" and "20040105T101500" become 01/05/2004.
void CCreditCardTransaction::SetChargeDate(std::string_view whole) {
    const std::string_view text = WithoutLeadingBlanks(whole);
    const auto hasAt = [&](size_t place, char mark) { return text.size() > place && text[place] == mark; };
    if (hasAt(1, '/') || hasAt(2, '/')) {
        ChargeDate = whole;
    } else if (hasAt(2, '-') && hasAt(5, '-') && text.size() >= 10) {
        ChargeDate = AsDate(text.substr(0, 2), text.substr(3, 2), text.substr(6, 4));
    } else if (hasAt(8, 'T')) {
        ChargeDate = AsDate(text.substr(4, 2), text.substr(6, 2), text.substr(0, 4));
    } else if (hasAt(4, '-') && hasAt(7, '-') && text.size() >= 10) {
        ChargeDate = AsDate(text.substr(5, 2), text.substr(8, 2), text.substr(0, 4));
    } else {
        ChargeDate =
            !text.empty() && std::isalpha(static_cast<unsigned char>(text[0])) ? DateOfWords(text) : "";
    }
}

BalType CCreditCardTransaction::GetAmount() const {
    return Qnty2Bal(Double2Bal(ChargeAmount));
}

const char* CCreditCardTransaction::CardTypeFromNumber() const {
    constexpr const char* kTypes[] = {"American Express", "Visa", "MasterCard", "Discover"};
    // The cast to size_t lets one comparison guard both ends: '4' gives 1, which is Visa, while
    // '2' gives -1 and so a huge number, as does the terminator of an empty string.
    const size_t type = size_t(CreditCardNumber.c_str()[0] - '3');
    return type < std::size(kTypes) ? kTypes[type] : "Unknown";
}

// It goes by the letters, for a text that isn't well-formed is kept too.
std::string WithoutCardNumbers(std::string text) {
    constexpr std::string_view kStart = "<CreditCardNumber";
    for (size_t tag = 0; (tag = text.find(kStart, tag)) != text.npos; tag += kStart.size()) {
        const size_t close = text.find('>', tag);
        if (close == text.npos || text[close - 1] == '/') continue;
        const size_t length = std::min(text.find("</", close), text.size()) - close - 1;
        std::string digits = text.substr(close + 1, length);
        // Only the digits are hashed, so blanks or dashes within a number don't change its hash.
        // Content without a digit stays as it is.
        std::erase_if(digits, [](char letter) { return letter < '0' || letter > '9'; });
        if (!digits.empty()) text.replace(close + 1, length, digits.substr(0, 1) + "#" + KeyedHash(digits));
    }
    return text;
}

std::string WithoutCardHashes(std::string text) {
    constexpr size_t kHash = 64;
    for (size_t mark = 0; (mark = text.find('#', mark)) != text.npos; ++mark) {
        // Only a run of exactly 64 such characters counts as a hash, so a "#12" in a comment
        // stays. The mark itself and the digit before it remain.
        const size_t end = std::min(text.find_first_not_of("0123456789abcdef", mark + 1), text.size());
        if (end == mark + 1 + kHash) text.erase(mark + 1, kHash);
    }
    return text;
}

// --- The elements ---

namespace {

// Ties the name of an element to the member it fills. Each row of the tables below sets one of the
// two member pointers, and ReadElements skips the null one.
template <class Owner>
struct Element {
    const char* name;
    std::string Owner::*text = nullptr;
    double Owner::*number = nullptr;
};

using Charge = CCreditCardTransaction;
constexpr Element<Charge> kOfCharge[] = {{"TransactionID", &Charge::TransactionID},
                                         {"CreditCardNumber", &Charge::CreditCardNumber},
                                         {"ChargeAmount", nullptr, &Charge::ChargeAmount},
                                         {"ShippingAmount", nullptr, &Charge::ShippingAmount},
                                         {"Comment", &Charge::Comment}};
constexpr Element<CTax> kOfTax[] = {{"Jurisdiction", &CTax::Jurisdiction},
                                    {"Amount", nullptr, &CTax::Amount}};
constexpr Element<CPurchasedItem> kOfItem[] = {{"ItemName", &CPurchasedItem::ItemName},
                                               {"Quantity", nullptr, &CPurchasedItem::Quantity},
                                               {"Rate", nullptr, &CPurchasedItem::Rate},
                                               {"PartNumber", &CPurchasedItem::PartNumber}};
constexpr Element<CVendor> kOfVendor[] = {{"VendorName", &CVendor::VendorName}, {"Note", &CVendor::Note}};
constexpr Element<CVendor> kOfAddress[] = {
    {"Addr1", &CVendor::Addr1},           {"Addr2", &CVendor::Addr2},    {"Addr3", &CVendor::Addr3},
    {"Addr4", &CVendor::Addr4},           {"City", &CVendor::City},      {"State", &CVendor::State},
    {"PostalCode", &CVendor::PostalCode}, {"Country", &CVendor::Country}};

// Unknown names and children without text change nothing, and of a repeated element the last one
// counts. An owner that is passed in is filled further, which is how ReadVendor adds the address
// without losing name and note.
template <class Owner, size_t count>
Owner ReadElements(const XmlNode& parent, const Element<Owner> (&elements)[count], Owner owner = {}) {
    for (const XmlNode& child : parent.children) {
        for (const Element<Owner>& element : elements) {
            if (!child.text || child.name != element.name) continue;
            if (element.text) owner.*element.text = *child.text;
            if (element.number) owner.*element.number = NumberOf(*child.text);
        }
    }
    return owner;
}

CVendor ReadVendor(const XmlNode& node) {
    CVendor vendor = ReadElements(node, kOfVendor);
    for (const XmlNode& child : node.children) {
        if (child.name == "Address") vendor = ReadElements(child, kOfAddress, vendor);
    }
    return vendor;
}

Charge ReadCreditCardCharge(const XmlNode& node) {
    Charge charge = ReadElements(node, kOfCharge);
    // These need more than a copy, so kOfCharge doesn't have them: the date is converted, taxes
    // and items collect in lists, and a second vendor would replace the first.
    for (const XmlNode& child : node.children) {
        if (child.name == "ChargeDate" && child.text) charge.SetChargeDate(*child.text);
        if (child.name == "Tax") charge.taxes.push_back(ReadElements(child, kOfTax));
        if (child.name == "PurchaseItem") charge.items.push_back(ReadElements(child, kOfItem));
        if (child.name == "Vendor") charge.vendor = ReadVendor(child);
    }
    return charge;
}

std::string AttributeOf(const XmlNode& node, const char* name) {
    const auto found = node.attributes.find(name);
    return found == node.attributes.end() ? "" : found->second;
}

// One that came without a message around it has the same content.
void ReadPurchaseTxRq(const XmlNode& node, CProcessedRequest& request) {
    // Charges are appended and earlier ones aren't cleared, so the request has to come in without
    // any.
    request.trnUID = AttributeOf(node, "trnUID");
    for (const XmlNode& child : node.children) {
        if (child.name == "CreditCardCharge") request.charges.push_back(ReadCreditCardCharge(child));
    }
}

}  // namespace

HRESULT CPurchaseXMLParser::Parse(const std::string& text, CProcessedRequest& request) {
    const std::optional<XmlNode> root = XmlNode::Read(text);
    if (!root) return kErrFailure;
    const XmlNode* message = root->FindFirst("PurchasingMsgsRq");
    if (message) request.version = AttributeOf(*message, "version");
    // Within a message only PurchaseTxRq is looked for, and without one only PurchaseSyncItem. A
    // purchase with no charges still parses; FirstCharge then gives null.
    const XmlNode* purchase = root->FindFirst(message ? "PurchaseTxRq" : "PurchaseSyncItem");
    if (!purchase) return kErrFailure;
    ReadPurchaseTxRq(*purchase, request);
    return kOk;
}
