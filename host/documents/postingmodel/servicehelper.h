#pragma once
// What a service on the network would have to be told about a transaction. The local stand-ins keep all that
// they know in the transaction itself, so none has one.

class CServiceHelper {
  public:
    virtual ~CServiceHelper() = default;
    virtual void ConfirmPendingVoid() = 0;  // once after a voided paycheck was saved
};
