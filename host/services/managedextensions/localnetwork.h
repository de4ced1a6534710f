#pragma once
// What stands in for the commerce network: a file beside the company with the last payload, PDF and state of
// each invoice by its domain id, and the merchant's consent. Any thread and any program may open it, each for
// itself. The bridge's entries that lead here: onlineinvoicing.cpp.

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

struct sqlite3;

class LocalNetwork {
  public:
    struct Invoice {
        std::string domainId, link, state, payload, pdf;  // the state is "open", "void" or "deleted"
        std::string number, amount, balance, means;       // out of the payload; "card bank", "card", …
    };

    static std::string FileOfCompany();  // of the open one; empty: none is
    explicit LocalNetwork(const std::string& file = FileOfCompany());
    LocalNetwork(const LocalNetwork&) = delete;
    LocalNetwork& operator=(const LocalNetwork&) = delete;
    ~LocalNetwork();

    // Refused are an empty id, a payload that is no JSON object and, but by Publish, an id that is unknown.
    // An id has one link for ever; empty: refused.
    std::string Publish(const std::string& id, const std::string& payload);
    std::string Update(const std::string& id, const std::string& payload);
    bool Void(const std::string& id, const std::string& payload);
    bool Delete(const std::string& id);
    bool Attach(const std::string& id, const std::string& pdf);

    std::string GetConsent(const std::string& company);  // "None" until there is an answer
    bool SetConsent(const std::string& company, const std::string& answer);

    std::vector<Invoice> Invoices();  // in the order in which they came

  private:
    using Row = std::vector<std::string>;
    std::vector<Row> Run(const char* statement, std::initializer_list<std::string_view> values);
    std::string Ask(const char* statement, std::initializer_list<std::string_view> values);  // first value
    bool IsPayload(const std::string& text);

    sqlite3* m_file = nullptr;
};
