#pragma once
// Notes in the log where a step of taking a prepayment begins and ends, whichever way it is left.

#include "host/ground/baseruntime/ops.h"

class PrepaymentCheckpoint {
  public:
    explicit PrepaymentCheckpoint(const char* step) : m_step(step) {
        KX_LOG(0, 6)("PRPAY_CHECKPOINT::Entering %s", m_step);
    }
    PrepaymentCheckpoint(const PrepaymentCheckpoint&) = delete;
    PrepaymentCheckpoint& operator=(const PrepaymentCheckpoint&) = delete;
    ~PrepaymentCheckpoint() { KX_LOG(0, 6)("PRPAY_CHECKPOINT::Exiting %s", m_step); }

  private:
    const char* m_step;
};
