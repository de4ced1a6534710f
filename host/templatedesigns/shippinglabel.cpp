/*
 * Prints one label of six by four inches with the company as sender and the given address below
 * it. PrintShippingLabel opens the job, sets page and scale, and lets PutLines draw both texts in
 * units of a tenth of a point. Failures after the job is open end in one warning and false.
 */
#include <QFontMetrics>
#include <QPageLayout>
#include <QPainter>

#include "host/apphost/application.h"
#include "host/commonkit/palette.h"
#include "host/hostresources/hosttexts.h"
#include "host/pageoutput/printjob.h"
#include "host/screenengine/messages.h"
#include "host/settingsstore/prefs.h"
#include "host/templatedesigns/formprinting.h"

namespace {

// In tenths of a point, so that the letters keep their distances.
constexpr int kPoint = 10, kPointsPerInch = 72;
constexpr int kWidth = 6 * kPointsPerInch, kHeight = 4 * kPointsPerInch, kMargin = 24;
constexpr int kSenderSize = 9, kAddressSize = 17, kAddressLeft = 96, kAddressTop = 110;

// The letters are as large as the longest line allows: nothing of an address may be missing.
void PutLines(QPainter& painter, int left, int top, int size, QRgb colour, const QString& lines) {
    QFont font("Noto Sans");
    font.setPixelSize(size * kPoint);
    font.setHintingPreference(QFont::PreferNoHinting);
    // For the address the room is (432 - 48 - 96) * 10 = 2880 units wide.
    const QRect room(left * kPoint, top * kPoint, (kWidth - 2 * kMargin - left) * kPoint, kHeight * kPoint);
    const int width = QFontMetrics(font).size(0, lines).width();
    // Shrinks in proportion to the widest line: at 170 units high and 3600 wide, the address gets
    // 170 * 2880 / 3600 = 136. Text that fits keeps its size.
    if (width > room.width()) font.setPixelSize(font.pixelSize() * room.width() / width);
    painter.setFont(font);
    painter.setPen(QColor(colour));
    painter.drawText(room, Qt::AlignTop | Qt::TextDontClip, lines);
}

}  // namespace

bool PrintShippingLabel(const char* address) {
    PrintJob job("Shipping Label");
    // No warning is given here, unlike for the failures further down.
    if (!job.IsOpen()) return false;
    job.Device().setPageSize(QPageSize(QSizeF(kWidth, kHeight), QPageSize::Point));
    job.Device().setPageMargins(QMarginsF() + kMargin, QPageLayout::Point);
    QPainter painter;
    if (painter.begin(&job.Device())) {
        // Device dots for one drawing unit: at 600 dots per inch, 600 / 72 / 10, about 0.83.
        const double scale = double(job.DotsPerInch()) / kPointsPerInch / kPoint;
        painter.scale(scale, scale);
        const PrefsTag& company = *PrefGetPrefHandle();
        const Util::TString sender = company.GetCompanyName() + "\n" + company.GetCompanyAddress();
        PutLines(painter, 0, 0, kSenderSize, Look::kLabel, QString::fromUtf8(sender.c_str()));
        PutLines(painter, kAddressLeft, kAddressTop, kAddressSize, Look::kText, QString::fromUtf8(address));
        // The painter must finish before the job ends; if either fails, control falls through to
        // the warning.
        if (painter.end() && job.End()) return true;
    }
    constexpr int16_t kTexts = 2105, kTextLabelNotPrinted = 4;
    KXWarnMsgO(0, KX_HERE, HostText(kTexts, kTextLabelNotPrinted));
    return false;
}
