/*
 * Answers both questions about company groups with no, whatever is passed.
 */
#include "host/companygroupdriver/multientitydriver.h"

bool MultiEntityDriver::IsFeatureEnabled(int32_t, int32_t) {
    return false;
}
bool MultiEntityDriver::BlockUserIfRealmReset(const Util::TString&) {
    return false;
}
