#pragma once
// What people do to the company file with a file manager, as the session has to know it.

// When they have renamed or moved the open file, it gets all that was saved; who copies it lacks what was
// saved in the last minute at most. And damage that was found beside the work is told. To be called every
// second.
void LookAfterCompanyFile();
// False: what CompanyFile::OnDamage told of is no damage; the disk was pulled, or doesn't wake up.
bool DoesDiskAnswer();
// The open file was copied without the log that held its latest saves.
bool CompanyLacksLatestSaves();
