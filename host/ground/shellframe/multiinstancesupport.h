#pragma once
// A program that another one has started beside itself may offer less. Ours are all whole.

class MultiInstanceSupport {
  public:
    static bool IsMyInstanceRestricted() { return false; }
};
