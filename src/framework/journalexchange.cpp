// Journal entries from and to other programs: the program's own commands exchange them.

#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/ops.h"
#include "host/screen/commandshell/commandmap.h"
#include "src/framework/transactionform.h"

int32_t CTransactionForm::OnSendGJE() {
    CTransaction* pTrans = GetTransaction();
    if (!KX_VERIFY(pTrans)) return kOk;
    CArguments arguments;
    arguments.PutLong("RecNum", int32_t(pTrans->GetRecNum()));
    ExecuteCommandInCurrentContext("kxw:exportGJE", arguments);
    return kOk;
}

int32_t CTransactionForm::OnImportGJE() {
    ExecuteCommandInCurrentContext("kxw:importGJE");
    return kOk;
}
