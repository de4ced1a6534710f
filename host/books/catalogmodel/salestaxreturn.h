#pragma once
// The lines of the sales tax return. Brennick brings no return forms; where the extended tax model is used,
// remote.ini can say on which line each tax is reported:
//
//   [TAX_RETURN_LINES]
//   Harbour County=Line 4: county tax

#include "host/books/catalogmodel/item.h"
#include "host/ground/baseruntime/remotevalues.h"

struct SalesTaxReturnCollection {
    static bool FindName(const CItem& tax, Util::TString& name) {
        return tax.IsValid() && FileSystem::SORVEL::GetValue2("TAX_RETURN_LINES", tax.GetName(), name);
    }
};
