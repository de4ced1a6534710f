#include "host/books/hostservices/clipboard.h"

#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/recordelements/edlist.h"
#include "host/books/recordelements/edlistnotify.h"

namespace {

struct Clipboard : CNotify<CNotifyDataCloseSystem>, CNotify<CNotifyDataEdListElementForUI> {
    IHAScrapType scrap;
    void Notify(const CNotifyDataCloseSystem*) override { scrap = {}; }
    // The original may be gone, and then nobody else holds on to the list records that the copy names.
    void Notify(const CNotifyDataEdListElementForUI* data) override {
        if (!scrap.content || !data->element) return;
        if (data->kind == kEdListDeleted && scrap.content->Names(*data->element))
            return scrap.content.reset();
        const CAbstractEdListElement& now = data->replacement ? *data->replacement : *data->element;
        scrap.content->ReplaceElement(*data->element, now.GetRecNum());
    }
};

}  // namespace

IHAScrapType* GetIHAScrap() {
    static auto* clipboard = new Clipboard;
    return &clipboard->scrap;
}
