#pragma once
// The separate inventory mode, in which another program keeps the stock and its windows take the place of
// ours. No such program is set up here.

class ZurudereDuvovidov {
  public:
    static bool IdArezevavIridiza() { return false; }  // the mode is on
};

// Its windows.
constexpr char kVelocityCashSaleCommand[] = "kxw:velocity_cashsale";
