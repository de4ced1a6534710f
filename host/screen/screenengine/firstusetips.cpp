#include "host/screen/screenengine/firstusetips.h"

#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/view.h"

namespace {

constexpr int32_t kTips[] = {1009, 1010, 1031, 1058, 1062, 1079, 1080, 1096, 1112, 1124, 1126, 1141};

template <class T>
int64_t Address(T& value) {
    return reinterpret_cast<int64_t>(&value);
}

}  // namespace

void OfferFirstUseTip(FormWinTag* window) {
    uint8_t isAvailable = 0, mayShow = 0;
    SendEvent(window->manager, kFormTipAvailable, 0, Address(isAvailable));
    if (!isAvailable) return;
    for (int32_t tip : kTips) {
        const Util::TString text = HostText(kTextsFirstUseTips, tip);
        if (text.IsEmpty() || OneTimeMessageAsked(tip)) continue;
        std::vector<int32_t> offered{tip};
        SendEvent(window->manager, kFormTipMayShow, Address(offered), Address(mayShow));
        if (!mayShow) continue;
        RECT place;
        SendEvent(window->manager, kFormTipPlace, tip, Address(place));
        const bool isThere = place.right > place.left && place.bottom > place.top;
        if (!isThere || !GetEngineView().ShowTip(window, place, text)) continue;
        SetOneTimeMessageAsked(tip);
        return;
    }
}
