#include "host/services/banklink/bankstatements.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/ground/baseruntime/remotevalues.h"

bool IsAccntBOL(const CAccnt& account) {
    Util::TString name;
    return FileSystem::SORVEL::GetValue2("ONLINE_BANKING", "STATEMENT_ACCOUNT", name) && account.IsValid() &&
           name == account.GetQualifiedName();
}
