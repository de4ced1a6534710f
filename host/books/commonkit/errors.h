#pragma once
// Faults that are nobody's fault: a broken promise inside the program, or memory that is short.

#include <cstdint>

#include "host/ground/baseruntime/ops.h"

// Logs the error and tells it, then returns: the caller goes on the safe way.
void ErrorHandler(int32_t error, const Util::SourceContext& source, int32_t detail, int32_t value,
                  int32_t abortKind, int32_t showKind);
void MemFailContinue();
