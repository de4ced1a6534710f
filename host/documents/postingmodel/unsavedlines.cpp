// List records that stand on transactions which nobody has saved yet.

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/locks.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/recordelements/unsaveduse.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/hostresources/filledtext.h"

namespace {

// A tax has lines that nobody has entered, and an assembly is all that its build is about.
bool HasItOnlyInTable(const CTransaction& transaction, const CAbstractEdListElement& element) {
    int32_t places = 0;
    for (int32_t n = 0; const TargType* line = transaction.GetTEditHandle()->t->GetTarget(n); ++n)
        places += line->GetItem() == element;
    for (int32_t row = 0; const CItemTarget* line = transaction.GetItemTarget(row); ++row)
        places -= line->GetItem() == element && !line->GetIsTransTax();
    return element.GetList() == GetItemListPtr() && places == 0;
}

const UnsavedUse kUse([](const CAbstractEdListElement& element, UnsavedPlaces& places) {
    for (const TEditTag* edit : RecordsInEdit()) {
        const bool isUnsaved = edit->transaction && edit->transaction->HasChanged();
        if (!isUnsaved || !edit->t->Names(element)) continue;
        AddName(places.names, DescribeTransaction(*edit->t));
        places.haveOnlyLines = places.haveOnlyLines && HasItOnlyInTable(*edit->transaction, element);
    }
});

}  // namespace
