#pragma once
// Documents that belong to a stored transaction: receipts, contracts, delivery notes. The company file holds
// them whole, so that they go wherever it goes and are as safe as the books. A transaction that is deleted
// takes its documents along.

#include <string>
#include <vector>

#include "host/books/commonkit/datetype.h"
#include "host/ground/base/tstring.h"

struct Document {
    int32_t id = 0;
    Util::TString name;  // of the file that it came from, without its folder
    int64_t size = 0;    // in bytes
    DateType32 attached;
};

enum class DocumentResult {
    kDone,
    kUnreadable,  // the file that is to be attached
    kTooLarge,
    kNotStored,  // CompanyFile::WhyNotStored
    kGone,       // the document was removed, maybe by another user
    kNotWritten,
};

namespace Documents {

constexpr int64_t kLargest = 50'000'000;  // the company is copied and read with all of them in it

std::vector<Document> Of(uint32_t transaction);  // in the order in which they were attached
DocumentResult Attach(uint32_t transaction, const std::string& file);
DocumentResult Remove(const Document& document);
// The copy is there whole or not at all; a file of that name gives way to it.
DocumentResult Copy(const Document& document, const std::string& file);

}  // namespace Documents
