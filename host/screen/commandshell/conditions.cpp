/*
 * Keeps named conditions in one manager that lives as long as the program. The id given out at
 * creation is needed to set a value, and setting alone does not tell the view; RefreshDomain does.
 */
#include "host/screen/commandshell/conditions.h"

#include "host/ground/baseruntime/ops.h"
#include "host/screen/commandshell/mainframe.h"

void AConstrictorManager::CreateConstrictor(const char* name, const char* textTrue, const char* textFalse,
                                            int32_t* ownerId) {
    Condition& condition = m_conditions[name];
    // The entry is already counted, so the first id is 1; creating a name again keeps its id and
    // value.
    if (condition.ownerId == 0) condition.ownerId = int32_t(m_conditions.size());
    condition.textTrue = textTrue;
    condition.textFalse = textFalse;
    if (ownerId) *ownerId = condition.ownerId;
}

void AConstrictorManager::SetConstrictor(const char* name, int32_t ownerId, bool value) {
    auto found = m_conditions.find(name);
    if (!KX_VERIFY(found != m_conditions.end() && found->second.ownerId == ownerId)) return;
    found->second.value = value;
}

void AConstrictorManager::RefreshDomain(const char*) {
    TellShellView();
}

bool AConstrictorManager::IsSet(const char* name) const {
    auto found = m_conditions.find(name);
    return found != m_conditions.end() && found->second.value;
}

AConstrictorManager* GetKXConstrictorManager() {
    static auto* manager = new AConstrictorManager;
    return manager;
}
