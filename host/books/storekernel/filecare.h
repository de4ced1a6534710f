#pragma once
// What people do to the company file with a file manager, as the session has to know it.

// When they have renamed or moved the open file, it gets all that was saved. And damage that was found beside
// the work is told. To be called every second.
void LookAfterCompanyFile();
// The open file was copied without the log that held its latest saves.
bool CompanyLacksLatestSaves();
