#pragma once
// Whoever finds inside a save that it must not be stored says why, in a sentence that helps the user: what
// happened, to what, and what is left. It reaches him in the message of the window that saves, which keeps
// all that he typed. A check may stand in a FollowUpOfRecording, in CTransaction::StoreWithSave or in
// whatever they call:
//
//   if (left < wanted) return RefuseSave("Check 12 has received 10 of these since.");

#include <string>

// Nothing of the running WriteTransaction is stored, and CompanyFile::WhyNotStored answers the sentence. The
// first reason counts. Always false.
bool RefuseSave(std::string why);

// At the beginning of a save: what has refused an earlier one is no reason for it.
void ForgetRefusal();
