#pragma once
// The lines of bills, checks and card charges: what was bought for an account, and items.

#include "host/documents/postingmodel/itemtarget.h"

class CPurchaseAccntTarget : public CTarget {
  public:
    using CTarget::CTarget;
};

class CPurchaseItemTarget : public CItemTarget {
  public:
    using CItemTarget::CItemTarget;
};
