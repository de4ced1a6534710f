#pragma once
// What a user may do with the transaction of an edit record as a whole. A refusal was told.

#include "host/ground/base/editrecord.h"

class CAccnt;

// About a payment that was made online.
bool TEditCanSendInquiry(TEditTag* edit);
bool CanSendInquiry(TViewType view, int32_t onlineState, const CAccnt& source);
bool TEditHasInBoundLinks(TEditTag* edit, bool show, bool copy);  // a copy of it would be linked to others
