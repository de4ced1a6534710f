#pragma once
// A purchase as the shopping service tells of it: an XML text with the charges to a card. What is missing in
// it is empty or zero, and what isn't known is passed over.

#include <string>
#include <vector>

#include "host/ground/base/system.h"
#include "host/ground/baseruntime/baltype.h"

struct CVendor {
    std::string VendorName, Addr1, Addr2, Addr3, Addr4, City, State, PostalCode, Country, Note;
};

struct CPurchasedItem {
    std::string ItemName, PartNumber;
    double Quantity = 0, Rate = 0;
};

struct CTax {
    std::string Jurisdiction;
    double Amount = 0;
};

struct CCreditCardTransaction {
    void SetChargeDate(std::string_view text);  // as MM/DD/YYYY; empty when it can't be read
    BalType GetAmount() const;                  // to the cent; an error when it is too large
    const char* CardTypeFromNumber() const;     // by the first digit of the number

    std::string TransactionID, ChargeDate, CreditCardNumber, Comment;
    double ChargeAmount = 0, ShippingAmount = 0;
    std::vector<CTax> taxes;
    std::vector<CPurchasedItem> items;
    CVendor vendor;
};

struct CProcessedRequest {
    std::vector<CCreditCardTransaction> charges;
    std::string version, trnUID;
    int32_t id = 0;            // in the queue
    int32_t chargesTaken = 0;  // from the front: they are recorded or removed

    // Null: there is none, so the request can only be removed.
    const CCreditCardTransaction* FirstCharge() const {
        return size_t(chargesTaken) < charges.size() ? &charges[size_t(chargesTaken)] : nullptr;
    }
    bool HasLaterCharges() const { return size_t(chargesTaken) + 1 < charges.size(); }
};

class CPurchaseXMLParser {
  public:
    static HRESULT Parse(const std::string& text, CProcessedRequest& request);
};

// The text as it may be kept: of each card number the first digit, and a hash in place of the rest.
std::string WithoutCardNumbers(std::string text);
// Each login has hashes of its own, so of one purchase only the rest of that text is always the same.
std::string WithoutCardHashes(std::string text);
