// Shipping labels and envelopes: the company small in the corner, the address large where the eye looks for
// it.

#include <QPageLayout>
#include <QPainter>

#include "host/books/settingsstore/prefs.h"
#include "host/documents/pageoutput/placedtext.h"
#include "host/documents/pageoutput/printjob.h"
#include "host/documents/templatedesigns/formprinting.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"

namespace {

constexpr int kPointsPerInch = 72;
constexpr double kMargin = 24, kAddressTop = 0.45;  // of the height between the margins
constexpr PlacedFace kSender{9, false, Look::kLabel}, kAddress{17};

// `left`: where the address begins, as a part of the width.
bool PrintAddress(const char* title, PrintFormKind kind, QPageLayout paper, double left,
                  const char* address) {
    PrintJob job(title, kind);
    if (!job.IsOpen()) return false;
    paper.setUnits(QPageLayout::Point);
    paper.setMargins(QMarginsF() + kMargin);
    job.Device().setPageLayout(paper);
    QPainter painter;
    if (painter.begin(&job.Device())) {
        const double scale = double(job.DotsPerInch()) / kPointsPerInch;
        painter.scale(scale, scale);
        painter.translate(job.Shift());
        const QRectF room(QPointF(), paper.paintRect().size());
        const PrefsTag& company = *PrefGetPrefHandle();
        const Util::TString sender = company.GetCompanyName() + "\n" + company.GetCompanyAddress();
        PutInPlace(painter, room, QString::fromUtf8(sender.c_str()), kSender);
        const QPointF corner(room.width() * left, room.height() * kAddressTop);
        PutInPlace(painter, {corner, room.bottomRight()}, QString::fromUtf8(address), kAddress);
        if (painter.end() && job.End()) return true;
    }
    constexpr int16_t kTexts = 2105, kTextAddressNotPrinted = 4;
    KXWarnMsgO(0, KX_HERE, HostText(kTexts, kTextAddressNotPrinted));
    return false;
}

}  // namespace

bool PrintShippingLabel(const char* address) {
    const QPageSize label(QSizeF(4, 6), QPageSize::Inch);
    return PrintAddress("Shipping Label", kFormOfNoKind, {label, QPageLayout::Landscape, {}}, 0.25, address);
}

bool PrintEnvelope(const char* address) {
    const bool isAmerican = PaperSize().id() == QPageSize::Letter;
    const QPageSize envelope(isAmerican ? QPageSize::Envelope10 : QPageSize::EnvelopeDL);
    return PrintAddress("Envelope", kFormOfEnvelopes, {envelope, QPageLayout::Landscape, {}}, 0.45, address);
}
