// List records that stand on transactions which nobody has saved yet.

#include "host/books/commonkit/locks.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/recordelements/unsaveduse.h"
#include "host/documents/postingmodel/transaction.h"

namespace {

const UnsavedUse kUse([](const CAbstractEdListElement& element) -> Util::TString {
    for (const TEditTag* edit : RecordsInEdit()) {
        const bool isUnsaved = edit->transaction && edit->transaction->HasChanged();
        if (isUnsaved && edit->t->Names(element)) return DescribeTransaction(*edit->t);
    }
    return "";
});

}  // namespace
