#pragma once
// What is done with the program, as events. They stay on this machine: each becomes a line of the local log,
// with its number only, never with a name, an identifier or an amount. Numbers and texts belong to whoever
// reports them.

#include <string>

#include "host/ground/base/ids.h"

class UsageTracker {
  public:
    virtual ~UsageTracker() = default;
    virtual void RecordNumber(int32_t event, int32_t value, int32_t zero) = 0;
    virtual void RecordText(int32_t event, const char* text, int32_t zero) = 0;
};

class FormUsageTracker {
  public:
    virtual ~FormUsageTracker() = default;
    virtual void FormOpened(std::string name, int32_t one) = 0;
    virtual void FormClosed(std::string name) = 0;
    virtual std::string GetFormName(TViewType view) = 0;
};

constexpr char kUsageEventsFactory[] = "UsageEvents_Functions::CTOR()::80be2cd9-2de3-42ad-ac54-cc6b9970df17";

class UsageEvents_FunctionsInterface {
  public:
    virtual ~UsageEvents_FunctionsInterface() = default;
    // Null: skip the event. Ask at each use, never keep or delete them.
    virtual UsageTracker* GetTracker() = 0;
    virtual FormUsageTracker* GetFormTracker() = 0;
};
