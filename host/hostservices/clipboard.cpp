/*
 * Keeps one scrap that all callers share and change in place, until the notice of closing empties
 * it.
 */
#include "host/hostservices/clipboard.h"

#include "host/hostservices/notifications.h"

namespace {

struct Clipboard : CNotify<CNotifyDataCloseSystem> {
    IHAScrapType scrap;
    void Notify(const CNotifyDataCloseSystem*) override { scrap = {}; }
};

}  // namespace

IHAScrapType* GetIHAScrap() {
    // Never deleted, so the pointer handed out stays valid.
    static auto* clipboard = new Clipboard;
    return &clipboard->scrap;
}
