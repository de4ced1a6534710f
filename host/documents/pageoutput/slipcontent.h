#pragma once
// A slip as the layout of all papers takes it.

#include "host/documents/pageoutput/formcontent.h"
#include "host/documents/pageoutput/slips.h"

FormContent ContentOf(const PaperSlip& slip);
