#pragma once
// Asks for what a customer or vendor lacks before something can be sent to him.

#include "host/books/postingkernel/sendforms.h"

class CName;

class CSendFieldsView {
  public:
    // True: everything is there, or the user has filled it in; it is stored with the name.
    bool GetMissingFields(QUORELMessageType type, const CName& name);
    // The same for the company's own address, from which e-mail is sent.
    bool GetMissingSender();
};
