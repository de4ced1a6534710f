#pragma once
// Documents attached to transactions.

class DocManUtil {
  public:
    static void ShowOneTimeMessage() {
    }  // a hint before a new transaction window; there is nothing to advertise
};
