#pragma once
// Moments at which a service could be offered to the user. Nothing is advertised.

#include <cstdint>

inline void HandleOLBankingMarketing() {}                                       // after a reconciliation
inline void HandleSendFormsPrintMarketing(int32_t /*offer*/, int32_t, bool) {}  // after forms were printed
