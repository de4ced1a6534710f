#pragma once
// The recalculation of lines, for the tables of purchase forms that work out their amounts by themselves:
//
//   InvRecalcType pass(1, 0, 1, 0);

#include "host/documents/postingmodel/invrecalc.h"
