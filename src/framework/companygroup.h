#pragma once
// Bills and checks between the companies of a group: who may save them, and what is saved in the other
// company.

#include "host/ground/base/system.h"

class CTransaction;

bool CompanyGroupAllowsSave(CTransaction& transaction);  // false: told or logged
HRESULT SaveInCompanyGroup(CTransaction& transaction);   // after it was saved here; 0 for all others

// Does the user who is signed in belong to the group?
bool MayUserSaveInCompanyGroup();
