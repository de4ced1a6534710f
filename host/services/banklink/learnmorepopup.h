#pragma once
// The offer to hear about paying online when a window is closed. No such service is sold here, so it never
// shows.

struct FormWinTag;

class LearnMoreWhenDonePopup {
  public:
    bool CanShow() const { return false; }
    void Show(FormWinTag*) {}
    bool WantsToLearnMore() const { return false; }
};
