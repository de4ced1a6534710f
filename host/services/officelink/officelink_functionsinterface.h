#pragma once
// Letters and envelopes for the transaction of a window. No office program is connected: a letter is a text
// in the out box, which any program opens.

class CTransaction;

constexpr char kOfficeLinkFactory[] = "OfficeLink_Functions::CTOR()::373c80ff-0399-4262-9e43-50d12953f000";

class OfficeLink_FunctionsInterface {
  public:
    virtual ~OfficeLink_FunctionsInterface() = default;
    virtual void PrintInvoiceLetters(CTransaction* txn) = 0;
    virtual void PrintEnvelope(CTransaction* txn) = 0;
};
