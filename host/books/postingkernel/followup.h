#pragma once
// What other transactions must do when one is changed or deleted. It is stored with that change or not at
// all.

class TransTag;

// `previous` is what was stored before, null for a new one; `saved` is null after a deletion. False refuses.
using FollowUp = bool (*)(const TransTag* previous, const TransTag* saved);

struct FollowUpOfRecording {
    explicit FollowUpOfRecording(FollowUp followUp);
};
