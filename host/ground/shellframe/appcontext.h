#pragma once
// Facts about the program by name, such as "FinanceCharge.HasFinanceChargeItem". Whoever knows some registers
// with the manager, a system object, if the program has one.

#include "host/ground/base/status.h"
#include "host/ground/baseruntime/registries.h"
#include "host/ground/baseruntime/variant.h"

namespace ACM {

struct IContextDataSource {
    virtual ~IContextDataSource() = default;
    virtual Util::Status GetValue(const Util::TString& key, Util::Variant& value) = 0;
};

struct IAppContextManager : Util::ISystemObject {
    static constexpr const char* kName = "ACM::IAppContextManager";
    static IAppContextManager* Find() {
        return dynamic_cast<IAppContextManager*>(Util::SystemObjectRegistrar::instance().GetObject(kName));
    }

    virtual void Register(const char* keys, IContextDataSource* source) = 0;  // "FinanceCharge.*"
    virtual void Withdraw(const char* keys) = 0;
};

}  // namespace ACM
