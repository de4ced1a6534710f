#include "host/books/catalogmodel/balances.h"

#include "host/books/recordelements/edlist.h"
#include "host/books/storekernel/companyfile.h"

namespace {

constexpr char kAmountOfRecord[] = "SELECT amount FROM balance WHERE kind = ? AND record = ?";

BalType BalanceOfRecords(BalanceOf kind, const std::vector<int32_t>& records) {
    BalType sum = BalType_ZERO_DOLLAR;
    Sql balance(kAmountOfRecord);
    for (int32_t recNum : records) {
        if (balance.With(kind, recNum).Next()) sum = sum + balance.Balance(0);
    }
    return sum;
}

}  // namespace

BalType BalanceAlone(BalanceOf kind, const CAbstractEdListElement& element) {
    return BalanceOfRecords(kind, {element.GetRecNum()});
}

BalType BalanceWithDescendants(BalanceOf kind, const CAbstractEdListElement& element) {
    return BalanceOfRecords(kind, element.GetList()->WithDescendants(element.GetRecNum()));
}

bool WasPostedTo(BalanceOf kind, const CAbstractEdListElement& element) {
    return Sql(kAmountOfRecord).With(kind, element.GetRecNum()).Next();
}
