#pragma once
// Letters and envelopes for a saved transaction. No office program is connected: a letter becomes a text file
// beside the company, and there are no envelopes.

class CTransaction;

constexpr char kOfficeLinkFactory[] = "OfficeLink_Functions::CTOR()::373c80ff-0399-4262-9e43-50d12953f000";

class OfficeLink_FunctionsInterface {
  public:
    virtual ~OfficeLink_FunctionsInterface() = default;
    virtual void PrintInvoiceLetters(CTransaction* txn) = 0;
    virtual void PrintEnvelope(CTransaction* txn) = 0;
};
