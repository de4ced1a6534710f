// Shipping labels and envelopes: the company small in the corner, the address large where the eye looks for
// it.

#include <QFontMetrics>
#include <QPageLayout>
#include <QPainter>

#include "host/books/commonkit/palette.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/pageoutput/printjob.h"
#include "host/documents/templatedesigns/formprinting.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"

namespace {

// In tenths of a point, so that the letters keep their distances.
constexpr int kPoint = 10, kPointsPerInch = 72;
constexpr double kMargin = 24, kAddressTop = 0.45;  // of the height between the margins
constexpr int kSenderSize = 9, kAddressSize = 17;

// The letters are as large as the longest line allows: nothing of an address may be missing.
void PutLines(QPainter& painter, const QRect& room, int size, QRgb colour, const QString& lines) {
    QFont font("Noto Sans");
    font.setPixelSize(size * kPoint);
    font.setHintingPreference(QFont::PreferNoHinting);
    const int width = QFontMetrics(font).size(0, lines).width();
    if (width > room.width()) font.setPixelSize(font.pixelSize() * room.width() / width);
    painter.setFont(font);
    painter.setPen(QColor(colour));
    painter.drawText(room, Qt::AlignTop | Qt::TextDontClip, lines);
}

// `left`: where the address begins, as a part of the width.
bool PrintAddress(const char* title, QPageLayout paper, double left, const char* address) {
    PrintJob job(title);
    if (!job.IsOpen()) return false;
    paper.setUnits(QPageLayout::Point);
    paper.setMargins(QMarginsF() + kMargin);
    job.Device().setPageLayout(paper);
    QPainter painter;
    if (painter.begin(&job.Device())) {
        const double scale = double(job.DotsPerInch()) / kPointsPerInch / kPoint;
        painter.scale(scale, scale);
        const QRect room(QPoint(), (paper.paintRect().size() * kPoint).toSize());
        const PrefsTag& company = *PrefGetPrefHandle();
        const Util::TString sender = company.GetCompanyName() + "\n" + company.GetCompanyAddress();
        PutLines(painter, room, kSenderSize, Look::kLabel, QString::fromUtf8(sender.c_str()));
        const QPoint corner(int(room.width() * left), int(room.height() * kAddressTop));
        PutLines(painter, {corner, room.bottomRight()}, kAddressSize, Look::kText,
                 QString::fromUtf8(address));
        if (painter.end() && job.End()) return true;
    }
    constexpr int16_t kTexts = 2105, kTextAddressNotPrinted = 4;
    KXWarnMsgO(0, KX_HERE, HostText(kTexts, kTextAddressNotPrinted));
    return false;
}

}  // namespace

bool PrintShippingLabel(const char* address) {
    const QPageSize label(QSizeF(4, 6), QPageSize::Inch);
    return PrintAddress("Shipping Label", {label, QPageLayout::Landscape, {}}, 0.25, address);
}

bool PrintEnvelope(const char* address) {
    const bool isAmerican = PaperSize().id() == QPageSize::Letter;
    const QPageSize envelope(isAmerican ? QPageSize::Envelope10 : QPageSize::EnvelopeDL);
    return PrintAddress("Envelope", {envelope, QPageLayout::Landscape, {}}, 0.45, address);
}
