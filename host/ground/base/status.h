#pragma once
// Result of data-layer and service calls: 0 and above succeeded, below 0 failed.

#include <cstdint>

#include "host/ground/base/tstring.h"

namespace Util {

class Status {
  public:
    Status() = default;
    explicit Status(int32_t code) : m_code(code) {}
    bool Succeeded() const { return m_code >= 0; }
    bool Failed() const { return m_code < 0; }
    int32_t GetStatusCode() const { return m_code; }
    TString GetFormatStr() const;  // for log lines; exactly "Succeeded" on success

    static Status GetSucceeded() { return Status(0); }
    static Status GetFailed() { return Status(-1); }

  private:
    int32_t m_code = 0;
};

}  // namespace Util
