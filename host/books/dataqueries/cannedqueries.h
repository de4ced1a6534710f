#pragma once
// Prepared questions by their name. Each gives the open lines of a vendor's purchase orders
// ("paramVendorID"): order, line, and whether something of it is still to come, or, for bills, to be billed.

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "host/ground/base/status.h"

namespace DQE {

class DQECannedObject {
  public:
    using Row = std::vector<int32_t>;

    explicit DQECannedObject(const char* statement) : m_statement(statement) {}
    void SetParameter(const char* name, const char* decimal) { m_parameters[name] = decimal; }
    Util::Status ExecuteQuery();  // fails without the vendor
    const std::vector<Row>& GetResultSet() const { return m_rows; }

  private:
    const char* m_statement;
    std::map<std::string, std::string> m_parameters;
    std::vector<Row> m_rows;
};

struct DQEFactory {
    static std::unique_ptr<DQECannedObject> GetDQECannedObject(const char* name);  // null: there is none
};

}  // namespace DQE
