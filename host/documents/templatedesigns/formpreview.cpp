/*
 * Shows forms page by page in a window and reports whether the user chose to print them. The pages
 * of all forms become painting functions in one list, so paging runs on from one form into the
 * next. Window events reach a static procedure, which finds the object behind the window and has
 * it page, scroll or draw. The sheet is a list object whose row count only stands for the height
 * of the paper; its top row tells how far the picture is shifted up.
 */
#include "host/documents/templatedesigns/formpreview.h"

#include <QGuiApplication>
#include <QImage>
#include <climits>
#include <cmath>
#include <map>

#include "host/books/commonkit/drawing.h"
#include "host/books/commonkit/palette.h"
#include "host/documents/pageoutput/bitmaps.h"
#include "host/documents/pageoutput/formpages.h"
#include "host/documents/pageoutput/printjob.h"
#include "host/documents/pageoutput/slipcontent.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/listobject.h"

namespace {

constexpr int16_t kLayout = 5218;
enum ObjectId : int16_t {
    kSheet = 1,
    kPrint = 101,
    kPrevious = 102,
    kNext = 103,
    kPageNumber = 104,
    kWholePage = 105,
};

class PreviewWindow {
  public:
    explicit PreviewWindow(std::span<const FormContent> forms) {
        for (const FormContent& content : forms) {
            const auto form =
                std::make_shared<FormPages>(std::span(&content, 1), FormPages::RoomOn(PaperSize()));
            for (int page = 0; page < form->Count(); ++page) {
                // The function shares ownership of its form, since nothing else holds the layout
                // once the constructor is done. A form of two pages followed by one of three gives
                // five entries, numbered 0 to 4.
                m_pages.push_back([form, page](QPainter& painter) {
                    painter.translate(FormPages::kMargin, FormPages::kMargin);
                    form->Paint(painter, page);
                });
            }
        }
    }
    bool Run() {
        // The window keeps a bare pointer to this object, so the object has to outlive it. The
        // answer is read straight afterwards, which relies on the call coming back only when the
        // window is closed.
        FormWinCreate(GetKXWinInstance(), kLayout, &Procedure, nullptr, nullptr, this, 1, nullptr,
                      {{kSheet, kFieldList, nullptr}});
        return m_isToBePrinted;
    }

  private:
    static int64_t Procedure(FormWinTag* window, FormEventType event, FormObjTag*, int16_t object, int64_t d1,
                             int64_t d2) {
        auto* preview = static_cast<PreviewWindow*>(FormWinGetRefCon(window));
        switch (event) {
            case kFormGetData:
                preview->ShowPage(window, 0);
                return 0;
            case kFormResize:
                FormWinRefreshObj(window, kSheet);
                return 0;
            case kFormKey:
                return preview->Scroll(window, *reinterpret_cast<KeyEvenInfoTag*>(d1)->key);
            case kFormListCount:
                // Tells the list how many rows it can scroll through; Draw turns the list's top
                // row back into pixels.
                return preview->RowsOf(RoomIn(window));
            case kFormObjClick:
                return preview->Click(window, object) ? kClickHandled : kClickDefault;
            case kFormBackground:
                if (object == kSheet)
                    preview->Draw(*reinterpret_cast<GDrawDeviceType*>(d1), *reinterpret_cast<RECT*>(d2),
                                  FormWinGetObjHandle(window, kSheet)->list->top);
                return 0;
            default:
                return 0;
        }
    }

    bool Click(FormWinTag* window, int16_t button) {
        if (button == kPrint) {
            // The only place that sets the flag, so closing the window in another way means "don't
            // print".
            m_isToBePrinted = true;
            FormWinAbort(window);
        } else if (button == kPrevious || button == kNext) {
            ShowPage(window, m_page + (button == kNext ? 1 : -1));
        } else if (button == kWholePage) {
            m_isWhole = !m_isWhole;
            // The button names the view that the next click leads to, not the one on show.
            FormWinSetObjTitle(window, kWholePage, m_isWhole ? "Page &Width" : "&Whole Page");
            // The same page again: the other view has another height, so the sheet has to start
            // from its top.
            ShowPage(window, m_page);
        } else {
            return false;
        }
        return true;
    }

    // Takes a page counted from 0 and doesn't check it. The two buttons are disabled at the ends
    // of the list, and that keeps m_page within m_pages.
    void ShowPage(FormWinTag* window, int page) {
        m_page = page;
        const QString number = QString("Page %1 of %2").arg(page + 1).arg(m_pages.size());
        FormWinSetObjTitle(window, kPageNumber, number.toUtf8());
        FormWinSetObjEnabled(window, kPrevious, page > 0);
        FormWinSetObjEnabled(window, kNext, size_t(page) + 1 < m_pages.size());
        FormWinRefreshObj(window, kSheet);
        ScrollList(FormWinGetObjHandle(window, kSheet), 0);
    }

    // --- The sheet: whole, or as wide as the window. It is scrolled by rows, as lists are. ---

    static constexpr int kAround = 20;

    // The width of the scroll bar is taken off in either view. Draw does the same with its
    // rectangle, so that row count and picture are worked out for the same room.
    static QSize RoomIn(FormWinTag* window) {
        const RECT& room = FormWinGetObjHandle(window, kSheet)->rect;
        return {room.right - room.left - kListBarWidth, room.bottom - room.top};
    }

    // The largest sheet that fits, with kAround left free on each side, but no more than 2 pixels
    // a point (96 / 72 * 1.5). Letter paper, 612 by 792 points, in a room of 1000 by 700 becomes
    // 960 by 1242 at page width, where the height is no limit, and 510 by 660 as a whole page.
    QSize SizeIn(const QSize& room) const {
        constexpr double kPixelsAPoint = 96.0 / 72, kLargest = 1.5;
        const QSizeF paper = PaperSize().size(QPageSize::Point), largest = paper * kPixelsAPoint * kLargest;
        const QSizeF sheet(room.width() - 2 * kAround, m_isWhole ? room.height() - 2 * kAround : INT_MAX);
        return paper.scaled(sheet.boundedTo(largest), Qt::KeepAspectRatio).toSize();
    }

    // Rounded up, so that the lower margin can be reached too. A sheet 1242 high needs 1282 pixels
    // with its margins; if a row were 20 high, that would be 65 rows. A whole page has nothing to
    // scroll.
    int RowsOf(const QSize& room) const {
        const double height = SizeIn(room).height() + 2 * kAround;
        return m_isWhole ? 0 : int(std::ceil(height / kTableRowHeight));
    }

    bool Scroll(FormWinTag* window, int16_t key) {
        FormObjTag* sheet = FormWinGetObjHandle(window, kSheet);
        const QSize room = RoomIn(window);
        const int rows = RowsOf(room), shown = room.height() / kTableRowHeight;
        // A page up or down moves one row less than the room shows, so one row stays in sight.
        // Home and End move by the full row count, which reaches the end from anywhere.
        const std::map<int16_t, int> steps{
            {kKeyUp, -1},      {kKeyDown, 1},  {kKeyPageUp, 1 - shown}, {kKeyPageDown, shown - 1},
            {kKeyHome, -rows}, {kKeyEnd, rows}};
        const auto step = steps.find(key);
        if (step == steps.end()) return false;
        // Only the lower end is limited here: with 65 rows and 35 shown, the top row goes no
        // further than 30. A value below 0 is handed to ScrollList as it is.
        ScrollList(sheet, std::min(sheet->list->top + step->second, rows - shown));
        return true;
    }

    void Draw(GDrawDeviceType& device, const RECT& place, int top) {
        const QSize room(place.right - place.left - kListBarWidth, place.bottom - place.top);
        const double scale = qGuiApp->devicePixelRatio();
        const auto wanted = std::tuple(m_page, top, room, m_isWhole, scale);
        // Painting a page is the costly part, so the picture is made again only when page, scroll
        // position, room, view or screen scale differ. Whatever else comes to influence PictureOf
        // has to join this tuple, or an old picture stays on the screen.
        if (m_drawn != wanted) TakeImage(PictureOf(room, top, scale), m_picture);
        m_picture.scale = scale;
        m_drawn = wanted;
        device.DrawBitmap(place, &m_picture, 0, 0);
    }

    // Works through three units: the image is in device pixels, the first scaling lets the sheet
    // be placed in window pixels, and the last one lets the page paint in points.
    QImage PictureOf(const QSize& room, int top, double scale) const {
        const QSizeF paper = PaperSize().size(QPageSize::Point);
        const QSize size = SizeIn(room);
        // Centred across, and moved up by the rows scrolled past. With rows of 20 pixels and top
        // row 3, the sheet would begin at 20 - 60 = -40, above the visible room.
        const QRect sheet({(room.width() - size.width()) / 2, kAround - top * kTableRowHeight}, size);
        QImage image((QSizeF(room) * scale).toSize(), QImage::Format_RGB32);
        image.fill(Look::kGround);
        QPainter painter(&image);
        painter.setRenderHints(QPainter::Antialiasing | QPainter::TextAntialiasing);
        painter.scale(scale, scale);
        // One pixel larger than the paper on each side; what the paper doesn't cover remains as
        // its outline.
        painter.fillRect(sheet.adjusted(-1, -1, 1, 1), QColor(Look::kFieldLine));
        painter.fillRect(sheet, QColor(Look::kPaper));
        painter.translate(sheet.topLeft());
        painter.scale(sheet.width() / paper.width(), sheet.height() / paper.height());
        m_pages[size_t(m_page)](painter);
        return image;
    }

    std::vector<std::function<void(QPainter&)>> m_pages;  // each paints its sheet, in points
    int m_page = 0;
    bool m_isWhole = false;
    FineBitmap m_picture;
    // The default holds an invalid size and a scale of 0, so the first Draw always paints.
    std::tuple<int, int, QSize, bool, double> m_drawn;  // what it shows
    bool m_isToBePrinted = false;
};

}  // namespace

bool PreviewForm(const FormContent& content) {
    return PreviewForms({&content, 1});
}

bool PreviewForms(std::span<const FormContent> forms) {
    return PreviewWindow(forms).Run();
}

bool PreviewSlips(std::span<const PaperSlip> slips) {
    std::vector<FormContent> forms;
    for (const PaperSlip& slip : slips) forms.push_back(ContentOf(slip));
    // Without slips no window is opened, and the answer is the same as for "don't print".
    return !forms.empty() && PreviewForms(forms);
}
