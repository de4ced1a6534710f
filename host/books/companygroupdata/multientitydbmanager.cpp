#include "host/books/companygroupdata/multientitydbmanager.h"

#include "host/books/companygroupdriver/multientitydriver.h"

Util::Status MultiEntityDBManager::MultiEntityDBManager::GetTransactionWithTargets(
    uint32_t recNum, std::vector<DMMultiEntityTransaction::DBMultiEntityTransaction>& out) {
    out.clear();
    auto* ask = GetCompanyGroup().getTransaction;
    return ask ? ask(recNum, out) : Util::Status::GetFailed();
}
