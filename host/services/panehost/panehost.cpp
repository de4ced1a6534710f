// The library "PaneHost.dll": a PDF file or a picture, small inside a form or in a window of its own. Every
// window of it closes at kWmClose.

#include "host/books/commonkit/drawing.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/hostedcontrols.h"
#include "host/screen/screenengine/view.h"
#include "host/services/panehost/documentpage.h"

namespace {

// --- Inside a form ---

LRESULT AnswerPane(HWND pane, UINT message, WPARAM, LPARAM) {
    // Closing takes the picture off the form's object, which is found through the pane's parent,
    // the container. Other messages are left unanswered with 0.
    if (message != kWmClose) return 0;
    FormObjTag* object = ObjectOfContainer(GetParentWindow(pane));
    object->picture.reset();
    GetEngineView().ObjectChanged(object);
    return 1;
}

// The kind of file is a template parameter because the library's entry has no argument for it:
// each kind gets a function of its own with the same signature.
template <bool isPdf>
HWND ShowFirstPage(HWND container, const void* path) {
    FormObjTag* object = ObjectOfContainer(container);
    if (!object || !path) return nullptr;
    const RECT& room = object->rect;
    // Drawn once, for the size that the object has now; AnswerPane doesn't draw it again when that
    // changes.
    object->picture = std::make_unique<HostBitmap>(DrawDocumentPage(
        static_cast<const char*>(path), isPdf, 1, room.right - room.left, room.bottom - room.top));
    return NewControl(container, &AnswerPane);
}

// No window here shows pages of the web, so it tells where the page is.
HWND ShowAddress(HWND container, const void* address) {
    constexpr int32_t kPageIsAt = 9021, kNoPage = 9024;
    FormObjTag* object = ObjectOfContainer(container);
    if (!object || !address) return nullptr;
    // Encoded because the address becomes part of a text with markup, where an "&" between
    // parameters would be misread. An empty address selects the other text.
    const Util::TString page = Util::XMLEncode(static_cast<const char*>(address));
    object->shown.FormatParams(HostText(kTextsInformation, page.IsEmpty() ? kNoPage : kPageIsAt),
                               page.c_str());
    return NewControl(container, &AnswerPane);
}

// --- In a window of its own ---

class DocumentWindow {
  public:
    // Until the window exists, the unique_ptr owns the document and deletes it if creation fails.
    // Afterwards Procedure deletes it at kFormDestroy; without the release it would be deleted
    // twice.
    static HWND Open(const char* path, const char* title, bool isPdf) {
        auto document = std::unique_ptr<DocumentWindow>(new DocumentWindow(path, isPdf));
        FormWinTag* window = FormWinCreate(GetKXWinInstance(), kLayout, &Procedure, nullptr, nullptr,
                                           document.get(), 0, nullptr, {});
        if (!window) return nullptr;
        document.release();  // the window's from now on
        FormWinSetTitle(window, title);
        return FormWinGetWindow(window);
    }

  private:
    static constexpr int16_t kLayout = 30301, kPage = 1, kPrevious = 102, kNext = 103, kMissing = 104;

    DocumentWindow(const char* path, bool isPdf) : m_path(path), m_isPdf(isPdf) {}

    static int64_t Procedure(FormWinTag* window, FormEventType event, FormObjTag*, int16_t object, int64_t,
                             int64_t) {
        auto* document = static_cast<DocumentWindow*>(FormWinGetRefCon(window));
        // A resize draws the same page again, since the bitmap was made for the old room.
        if (event == kFormGetData || event == kFormResize) document->Show(window, document->m_page);
        // The document is gone after this. The next line then returns, because the event is no
        // click, and nothing below touches the pointer.
        if (event == kFormDestroy) delete document;
        if (event != kFormObjClick || (object != kPrevious && object != kNext)) return 0;
        document->Show(window, document->m_page + (object == kNext ? 1 : -1));
        return kClickHandled;
    }

    // That a page was the last one shows when the next is asked for.
    void Show(FormWinTag* window, int32_t page) {
        FormObjTag* sheet = FormWinGetObjHandle(window, kPage);
        const RECT& room = sheet->rect;
        HostBitmap picture =
            DrawDocumentPage(m_path, m_isPdf, page, room.right - room.left, room.bottom - room.top);
        const bool isThere = picture.width > 0;
        // Page and picture change only together, and only when something was drawn. In a PDF of
        // three pages, Next on page 3 asks for page 4: m_page stays 3, page 3 stays in view and
        // Next is disabled. Previous then draws page 2 and enables Next again.
        if (isThere) {
            sheet->picture = std::make_unique<HostBitmap>(std::move(picture));
            m_page = page;
        }
        // Depends on the sheet and not on this attempt: once a page has been drawn, going past the
        // end doesn't bring up the notice.
        FormWinSetObjShown(window, kMissing, !sheet->picture);
        // Disabled on page 1, so that a click doesn't ask for page 0.
        FormWinSetObjEnabled(window, kPrevious, m_page > 1);
        FormWinSetObjEnabled(window, kNext, isThere && m_isPdf);
        FormWinInvalObj(window, kPage, 1, 0);
    }

    // A copy, because pages are read from the file long after Open has returned and the caller's
    // text may be gone.
    const std::string m_path;
    const bool m_isPdf;
    int32_t m_page = 1;
};

// Its layout says how large it is, and that it opens at the right edge.
HWND LaunchFloatingWindow(HWND, int32_t, int32_t, int32_t, int32_t, const char* path, const char* title,
                          uint8_t isImage) {
    // The caller's flag says the opposite of isPdf: 0 is a PDF, anything else a picture.
    return DocumentWindow::Open(path, title, !isImage);
}

const LibraryEntry kPdf("PaneHost.dll", "LaunchWPFPdfContainerUI", &ShowFirstPage<true>);
const LibraryEntry kImage("PaneHost.dll", "LaunchWPFImageContainerUI", &ShowFirstPage<false>);
const LibraryEntry kPage("PaneHost.dll", "LaunchWPFWebViewContainerUI", &ShowAddress);
// Both names for a web page lead to the same function, so either way the address is shown as text.
const LibraryEntry kEmbeddedPage("PaneHost.dll", "LaunchWPFWebViewContainerUIWithCEFBrowser", &ShowAddress);
const LibraryEntry kFloating("PaneHost.dll", "LaunchFloatingWindow", &LaunchFloatingWindow);

}  // namespace
