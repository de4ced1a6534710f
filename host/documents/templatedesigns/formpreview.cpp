#include "host/documents/templatedesigns/formpreview.h"

#include <QGuiApplication>
#include <QImage>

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

namespace {

constexpr int16_t kLayout = 5218;
enum ObjectId : int16_t { kPage = 1, kPrint = 101, kPrevious = 102, kNext = 103, kPageNumber = 104 };

class PreviewWindow {
  public:
    explicit PreviewWindow(std::span<const FormContent> forms) {
        for (const FormContent& content : forms) {
            const auto form =
                std::make_shared<FormPages>(std::span(&content, 1), FormPages::RoomOn(PaperSize()));
            for (int page = 0; page < form->Count(); ++page) {
                m_pages.push_back([form, page](QPainter& painter) {
                    painter.translate(FormPages::kMargin, FormPages::kMargin);
                    form->Paint(painter, page);
                });
            }
        }
    }
    bool Run() {
        FormWinCreate(GetKXWinInstance(), kLayout, &Procedure, nullptr, nullptr, this, 1, nullptr, {});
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
            case kFormObjClick:
                return preview->Click(window, object) ? kClickHandled : kClickDefault;
            case kFormBackground:
                if (object == kPage)
                    preview->Draw(*reinterpret_cast<GDrawDeviceType*>(d1), *reinterpret_cast<RECT*>(d2));
                return 0;
            default:
                return 0;
        }
    }

    bool Click(FormWinTag* window, int16_t button) {
        if (button == kPrint) {
            m_isToBePrinted = true;
            FormWinAbort(window);
        } else if (button == kPrevious || button == kNext) {
            ShowPage(window, m_page + (button == kNext ? 1 : -1));
        } else {
            return false;
        }
        return true;
    }

    void ShowPage(FormWinTag* window, int page) {
        m_page = page;
        const QString number = QString("Page %1 of %2").arg(page + 1).arg(m_pages.size());
        FormWinSetObjTitle(window, kPageNumber, number.toUtf8());
        FormWinSetObjEnabled(window, kPrevious, page > 0);
        FormWinSetObjEnabled(window, kNext, size_t(page) + 1 < m_pages.size());
        FormWinInvalObj(window, kPage, 1, 0);
    }

    // The whole sheet, as large as the window has room for it.
    void Draw(GDrawDeviceType& device, const RECT& room) {
        const QSizeF sheet = PaperSize().size(QPageSize::Point);
        const QSize size =
            sheet.scaled(room.right - room.left, room.bottom - room.top, Qt::KeepAspectRatio).toSize();
        if (size.isEmpty()) return;
        const double scale = qGuiApp->devicePixelRatio();
        const QSize fine = (QSizeF(size) * scale).toSize();
        if (m_drawnPage != m_page || m_picture.width != fine.width() || m_picture.height != fine.height()) {
            QImage image(fine, QImage::Format_RGB32);
            image.fill(Look::kPaper);
            QPainter painter(&image);
            painter.setRenderHints(QPainter::Antialiasing | QPainter::TextAntialiasing);
            painter.setPen(QColor(Look::kFieldLine));
            painter.drawRect(0, 0, fine.width() - 1, fine.height() - 1);
            painter.scale(fine.width() / sheet.width(), fine.height() / sheet.height());
            m_pages[size_t(m_page)](painter);
            painter.end();
            TakeImage(image, m_picture);
            m_picture.scale = scale;
            m_drawnPage = m_page;
        }
        const int32_t left = (room.left + room.right - size.width()) / 2;
        device.DrawBitmap({left, room.top, left + size.width(), room.top + size.height()}, &m_picture, 0, 0);
    }

    std::vector<std::function<void(QPainter&)>> m_pages;  // each paints its sheet, in points
    int m_page = 0, m_drawnPage = -1;
    FineBitmap m_picture;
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
    return !forms.empty() && PreviewForms(forms);
}
