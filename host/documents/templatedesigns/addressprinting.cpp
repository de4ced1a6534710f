// Shipping labels and envelopes: the company small in the corner, the address large where the eye looks for
// it.

#include <QPageLayout>
#include <QPainter>

#include "host/books/settingsstore/prefs.h"
#include "host/documents/pageoutput/pagejob.h"
#include "host/documents/pageoutput/placedtext.h"
#include "host/documents/templatedesigns/formprinting.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"

namespace {

constexpr double kMargin = 24, kAddressTop = 0.45;  // of the height between the margins
constexpr PlacedFace kSender{9, false, Look::kLabel}, kAddress{17};

// `left`: where the address begins, as a part of the width. A printer that needs a wider edge than ours
// refuses size, direction and margins together, so it gets them one by one.
bool PrintAddress(const char* title, PrintFormKind kind, const QPageSize& paper, double left,
                  const char* address) {
    PrintJob printer(title, kind);
    if (!printer.IsOpen()) return false;
    printer.Device().setPageSize(paper);
    printer.Device().setPageOrientation(QPageLayout::Landscape);
    PageJob job(std::move(printer), kMargin);
    if (job.IsOpen()) {
        QPainter& painter = job.NextPage();
        const QRectF room(QPointF(), job.Room());
        const PrefsTag& company = *PrefGetPrefHandle();
        const Util::TString sender = company.GetCompanyName() + "\n" + company.GetCompanyAddress();
        PutInPlace(painter, room, QString::fromUtf8(sender.c_str()), kSender);
        const QPointF corner(room.width() * left, room.height() * kAddressTop);
        PutInPlace(painter, {corner, room.bottomRight()}, QString::fromUtf8(address), kAddress);
    }
    if (job.End()) return true;
    constexpr int16_t kTexts = 2105, kTextAddressNotPrinted = 4;
    KXWarnMsgO(0, KX_HERE, HostText(kTexts, kTextAddressNotPrinted));
    return false;
}

}  // namespace

bool PrintShippingLabel(const char* address) {
    const QPageSize label(QSizeF(4, 6), QPageSize::Inch);
    return PrintAddress("Shipping Label", kFormOfNoKind, label, 0.25, address);
}

bool PrintEnvelope(const char* address) {
    const bool isAmerican = PaperSize().id() == QPageSize::Letter;
    const QPageSize envelope(isAmerican ? QPageSize::Envelope10 : QPageSize::EnvelopeDL);
    return PrintAddress("Envelope", kFormOfEnvelopes, envelope, 0.45, address);
}
