#include "host/services/wageonline/wageonline.h"

#include "host/ground/baseruntime/text.h"

bool HandlePayrollServiceErrors(HRESULT) {
    return false;
}
Util::TString URLEncode(const Util::TString& text, bool) {
    return Util::EncodeURIComponent(text);
}
