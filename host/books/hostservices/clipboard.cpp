/*
 * Holds one copied transaction for the whole run and empties it when the company closes; the
 * pointer given out stays valid throughout.
 */
#include "host/books/hostservices/clipboard.h"

#include "host/books/hostservices/notifications.h"

namespace {

struct Clipboard : CNotify<CNotifyDataCloseSystem> {
    IHAScrapType scrap;
    void Notify(const CNotifyDataCloseSystem*) override { scrap = {}; }
};

}  // namespace

IHAScrapType* GetIHAScrap() {
    static auto* clipboard = new Clipboard;
    return &clipboard->scrap;
}
