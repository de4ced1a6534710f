/*
 * Looks up a prepared statement by its exact name and runs it for one vendor. The factory gives an
 * object bound to its statement; the vendor must be set before the query is executed, and the rows
 * are read afterwards. Several names share a statement, since they differ only in whether
 * receiving or billing counts.
 */
#include "host/books/dataqueries/cannedqueries.h"

#include <string_view>

#include "host/books/storekernel/companyfile.h"
#include "host/ground/base/ids.h"

namespace {

constexpr char kToReceive[] = "SELECT master, line, toReceive > 0 FROM open_part WHERE name = ? AND view = ?";
constexpr char kToBill[] = "SELECT master, line, toBill > 0 FROM open_part WHERE name = ? AND view = ?";

constexpr std::pair<std::string_view, const char*> kQueries[] = {
    {"FindOpenPOsForChecksAndCreditCardCharges", kToReceive},
    {"FindOpenPOsForBills", kToBill},
    {"FindOpenPOsForBillEnhancement", kToBill},
    {"FindOpenPOsForItemReceipts", kToReceive},
    {"FindOpenPOsForIREnhancement", kToReceive},
};

}  // namespace

std::unique_ptr<DQE::DQECannedObject> DQE::DQEFactory::GetDQECannedObject(const char* name) {
    for (const auto& [known, statement] : kQueries) {
        if (known == name) return std::make_unique<DQECannedObject>(statement);
    }
    return nullptr;
}

Util::Status DQE::DQECannedObject::ExecuteQuery() {
    m_rows.clear();
    // A parameter that was never set reads as empty text and becomes 0, as does text that is no
    // number; both fail. The rows were emptied before, so no earlier result remains.
    const int64_t vendor = std::atoll(m_parameters["paramVendorID"].c_str());
    if (!vendor) return Util::Status::GetFailed();
    Sql row(m_statement);
    // The third value of a row is the comparison's result, 1 for open and 0 for done; finished
    // lines come too.
    for (row.With(vendor, TVIEW_PURCHORD); row.Next();)
        m_rows.push_back({int32_t(row.Int(0)), int32_t(row.Int(1)), int32_t(row.Int(2))});
    return Util::Status::GetSucceeded();
}
