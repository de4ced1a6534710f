#pragma once
// What other transactions must do when one is changed or deleted. It is stored with that change or not at
// all. One that cannot be done refuses the save with RefuseSave (storekernel/refusal.h).

class TransTag;

// `previous` is what was stored before, null for a new one; `saved` is null after a deletion. False refuses.
using FollowUp = bool (*)(const TransTag* previous, const TransTag* saved);

struct FollowUpOfRecording {
    // `isAllowed` is asked before anything is stored. It may ask the user, and tells him why it refuses.
    // Either may be null.
    explicit FollowUpOfRecording(FollowUp followUp, FollowUp isAllowed = nullptr);
};

bool MayOthersFollow(const TransTag* previous, const TransTag* changed);  // false: the user knows why
