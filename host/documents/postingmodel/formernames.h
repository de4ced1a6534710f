#pragma once
// What somebody has chosen in the header of a transaction for each name that it was for before, so that
// whoever returns to one of them finds it as it was.

#include <array>
#include <map>

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/customfields.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/salesrep.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/commonkit/datetype.h"
#include "host/ground/base/choices.h"

class CTransaction;

class FormerNames {
  public:
    void Keep(const CTransaction& transaction, const Choices& chosen);  // with its present name
    bool BringBack(CTransaction& transaction) const;                    // false: its name never stood there
    void Forget() { m_headers.clear(); }

  private:
    struct Header {
        Choices chosen;
        Util::TString address, shipTo;
        int32_t shipToId = 0, currency = 0;
        CTerm terms;
        DateType32 dueDate;
        CSalesRep rep;
        CClass ofClass;
        CSalesTaxCode taxCode;
        CItem tax;
        std::array<Util::TString, kCustomNameFields> customTexts;
        float rate = 1.0f;
        bool isRateTyped = false;
    };
    std::map<int32_t, Header> m_headers;
};
