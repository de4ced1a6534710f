#pragma once
// Start and end of the edit engine; the host runs both.

void TEditInitMod();
void TEditTermMod();
