/*
 * Answers each permission question with yes and finds no transaction in a closed period.
 * PasswordAvailable still asks for the feature first and the dates second, so a refusal in either
 * function would reach its callers.
 */
#include "host/hostservices/permissions.h"

bool FeaturePermissionAvailable(int16_t, int16_t, bool) {
    return true;
}
bool PasswordShowBalances(const CAccnt&) {
    return true;
}

HRESULT PasswordAvailable(int16_t feature, int16_t action, uint32_t masterRecNum, DateType32 loaded,
                          DateType32 edited, bool tellUser, void*, int32_t, int32_t, bool isOrder) {
    if (!FeaturePermissionAvailable(feature, action, tellUser)) return kErrFailure;
    return PasswordDateTransAvailable(masterRecNum, loaded, edited, tellUser, isOrder);
}
HRESULT PasswordDateTransAvailable(uint32_t, DateType32, DateType32, bool, bool) {
    return kOk;
}
bool TxnAffectClosedPeriod(bool, DateType32, DateType32) {
    return false;
}
void PasswordDisable() {}
void PasswordEnable() {}
