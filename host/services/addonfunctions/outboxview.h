#pragma once
// The window of what waits to go out: forms that are marked to be sent later, and messages in the out box.

class CMessageOutBoxView {
  public:
    static void Show();  // the open one comes to the front
};
