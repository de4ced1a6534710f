#pragma once
// Arguments that a command leaves for the window that it asks for: "SiteID" (-1: none) and "AdjustQtyParams"
// of an inventory adjustment.

class CArguments;

CArguments& SharedCommandArguments();
void SetArgsAdjustQOH(const CArguments& arguments);
