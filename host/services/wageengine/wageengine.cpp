#include "host/services/wageengine/wageengine.h"

namespace {

constexpr int16_t kNoLayout = -1;

}  // namespace

int16_t BeginBalsGetFormNum() {
    return kNoLayout;
}
HWND EditBeginBals(TEditTag*, uint32_t) {
    return nullptr;
}
TEditTag* BeginBalsGetTEdit(FormWinTag*) {
    return nullptr;
}
bool SaveBeginBalTransactionBeforeChat(FormWinTag*) {
    return false;
}
CTransaction* GetBeginBalTransactionPointer(FormWinTag*) {
    return nullptr;
}

int16_t LiabAdjustGetFormNum(const TargType*, TViewType) {
    return kNoLayout;
}
bool IsLiabAdjustFormNum(int16_t) {
    return false;
}
HWND EditLiabAdjust(TEditTag*, uint32_t, TViewType) {
    return nullptr;
}
TEditTag* LiabAdjustGetTEdit(FormWinTag*) {
    return nullptr;
}
bool LiabAdjSaveBeforeAccntChat(FormWinTag*) {
    return false;
}
CTransaction* LiabAdjGetTransactionPointer(FormWinTag*) {
    return nullptr;
}
