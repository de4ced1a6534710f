#pragma once
// Requests that wait in the company file, each an XML text of some kind. No service sends any: they are put
// there from files, and name theirs. A request may have several parts, which are taken off it from the first
// on. No id is given twice.

#include <cstdint>
#include <string>
#include <vector>

class HostRequestManager {
  public:
    explicit HostRequestManager(const char* kind) : m_kind(kind) {}

    struct Request {
        std::string text;  // empty: there is none
        int32_t partsTaken = 0;
        std::string file = "";
    };
    std::vector<int32_t> RequestIdList() const;  // the oldest first
    Request Read(int32_t id) const;

    bool AddRequest(const std::string& text, const std::string& file = "");
    bool DeleteRequest(int32_t id);
    // With its last part the request goes. False: that one isn't the first any more, for somebody else has
    // taken it.
    bool TakePart(int32_t id, int32_t part, bool isLast);

  private:
    const char* m_kind;
};
