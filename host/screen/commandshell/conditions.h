#pragma once
// Named yes/no values that switch commands and menu items on and off: a window tells that it supports
// something, whoever offers it asks here.

#include <cstdint>
#include <map>

#include "host/ground/base/tstring.h"

enum AConstrictorDomain : int32_t { kConstrictorDefault = 3 };

class AConstrictorManager {
  public:
    virtual ~AConstrictorManager() = default;
    // Writes the id with which its maker sets it. A condition begins as false.
    virtual void CreateConstrictor(const char* name, const char* textTrue, const char* textFalse,
                                   int32_t* ownerId);
    virtual void SetConstrictor(const char* name, int32_t ownerId, bool value);
    virtual void RefreshDomain(const char* domain);  // menus and bars are asked anew

    bool IsSet(const char* name) const;

  private:
    struct Condition {
        int32_t ownerId = 0;
        bool value = false;
        Util::TString textTrue, textFalse;
    };
    std::map<std::string, Condition> m_conditions;
};
AConstrictorManager* GetKXConstrictorManager();  // never null
