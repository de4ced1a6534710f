#pragma once
// What the payroll service and direct deposit have to do with a transaction. None is connected, so no
// transaction has one.

class CServiceHelper {
  public:
    virtual ~CServiceHelper() = default;
    virtual void ConfirmPendingVoid() = 0;  // once after a voided paycheck was saved
};
