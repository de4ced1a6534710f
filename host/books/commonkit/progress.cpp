/*
 * Keeps the state of the work in progress and hands its percentage to the display in the user
 * contact table. Starts may be nested, and the display ends only when each DoWorking has had its
 * EndWorking.
 */
#include "host/books/commonkit/progress.h"

#include <algorithm>

#include "host/books/commonkit/usercontact.h"
#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/resources.h"

namespace {

constexpr int kEnded = -1;

struct Work {
    int depth = 0;
    int32_t total = 0, done = 0;
    bool canCancel = false, isCancelled = false;
    Util::TString text;
};
Work g_work;

bool Show(int32_t percent) {
    auto show = GetUserContact().progress;
    return !show || show(g_work.text, percent, g_work.canCancel);
}

}  // namespace

void DoWorking(HINSTANCE module, int32_t total, int16_t list, int16_t entry, int16_t style) {
    Util::TString text;
    Util::GetResourceManager()->LoadString(module, list, entry, text);
    DoWorking(module, total, list, text.c_str(), style);
}

void DoWorking(HINSTANCE, int32_t total, int16_t, const char* text, int16_t style) {
    // Inner work leaves total and text alone, so its steps count towards the outer total.
    if (g_work.depth++ > 0) return;
    bool canCancel = style == 9 || style == 17 || style == 25;
    g_work = {1, total, 0, canCancel, false, text};
    Show(0);
}

bool Percent(int16_t steps, bool) {
    if (g_work.depth == 0) return true;
    g_work.done = std::min(g_work.done + steps, g_work.total);
    // Multiplied in 64 bits, because 100 times 30 million steps no longer fits into 32.
    bool goOn = Show(g_work.total > 0 ? int32_t(int64_t(100) * g_work.done / g_work.total) : 0);
    // Once cancelled, every later call answers false too, until new outermost work starts.
    if (!goOn && g_work.canCancel) g_work.isCancelled = true;
    return !g_work.isCancelled;
}

void EndWorking() {
    if (g_work.depth == 0 || --g_work.depth > 0) return;
    Show(kEnded);
}
