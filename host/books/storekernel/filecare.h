#pragma once
// What people do to the company file with a file manager, as the session has to know it.

// When they have renamed or moved the open file, it gets all that was saved. Asked for every second.
void FollowCompanyFile();
// The open file was copied without the log that held its latest saves.
bool CompanyLacksLatestSaves();
