#pragma once
// How often people who write a check are sent on to Pay Bills is counted, unless the maker has switched that
// off from outside.

bool IsCheckToBillOn();
void CheckToBillTracking(const char* event);
