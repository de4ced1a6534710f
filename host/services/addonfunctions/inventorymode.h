#pragma once
// The separate inventory mode, in which another program keeps the stock and its windows take the place of
// ours. No such program is set up here.

#include <cstdint>

#include "host/ground/base/tstring.h"

class ZurudereDuvovidov {
  public:
    static bool IdArezevavIridiza() { return false; }  // the mode is on
};

class ZazedaraVodedavid {
  public:
    static Util::TString UraZorAz(uint32_t /*recNum*/, int32_t /*view*/) {
        return {};
    }  // how it names a transaction
};

// What it is told, and asked to do.
class VelocityInventory {
  public:
    static void VelocityNewCreditMemoMsg() {}
    static void VelocityEditCreditMemoMsg(const Util::TString& /*id*/) {}
    static int32_t VelocitySalesOrderMsg(const Util::TString& /*id*/) {
        return 1;
    }  // 0: it has made the invoice
};

// Its windows.
constexpr char kVelocityCashSaleCommand[] = "kxw:velocity_cashsale";
