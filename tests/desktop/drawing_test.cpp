// Forms paint behind their objects, and the pictures of their module are there.
#include "host/books/commonkit/drawing.h"

#include <gtest/gtest.h>

#include <QImage>
#include <memory>

#include "host/documents/pageoutput/bitmaps.h"
#include "host/documents/pageoutput/qtapplication.h"
#include "host/ground/base/scriptthread.h"
#include "host/program/desktop/drawdevice.h"
#include "host/program/desktop/formpainter.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "tests/support/places.h"

namespace {

// Object of form 610 whose background Proc paints. For other objects Proc draws nothing.
constexpr int16_t kBanner = 7;
// A COLORREF keeps red in its lowest byte, so 0x0000C800 is red 0, green 0xC8 = 200, blue 0, which
// the test reads back as qRgb(0, 200, 0).
const GlueColorTag kGreen = GlueColorRefToColor(0x0000C800);

HINSTANCE Module() {
    static const HINSTANCE module = NewModule("drawing tests", SourcePath("tests/desktop/res"));
    return module;
}

// Set by Proc on kFormCreate, because the test takes the window from the event and not from the
// creating call.
FormWinTag* g_window = nullptr;

// For a background event d1 carries the device and d2 the object's rectangle. SetFG hands back the
// pen it replaces, so putting the old pen back must return the green one, which proves that the
// fill used it. The green pen is released only after it is no longer selected, and the line that
// follows is drawn in the pen the device came with.
int64_t Proc(FormWinTag* window, FormEventType event, FormObjTag*, int16_t objId, int64_t d1, int64_t d2) {
    if (event == kFormCreate) g_window = window;
    if (event != kFormBackground || objId != kBanner) return 0;
    auto* device = reinterpret_cast<GDrawDeviceType*>(d1);
    const RECT place = *reinterpret_cast<RECT*>(d2);
    int16_t pen = CreateTevraColor(kGreen, 0), before = device->SetFG(pen);
    device->FillRect(place);
    EXPECT_EQ(device->SetFG(before), pen);
    ReleaseTevraPen(pen);
    device->MoveTo(place.left, place.top);
    device->LineTo(place.right - 1, place.top);

    // The caller owns the loaded picture. It is drawn 10 to the right of and 10 below the banner's
    // corner. The banner starts at (20, 10) in the test's coordinates, so the picture's first
    // pixel is expected at (30, 20).
    std::unique_ptr<HostBitmap> dot(LoadImageA(Module(), 5));
    device->DrawBitmap({place.left + 10, place.top + 10, place.right, place.bottom}, dot.get(), 0, 0);
    return 0;
}

// The 8 by 8 image with ratio 2 is 4 by 4 in painter units. The bitmap has 2 by 2 pixels at scale
// 2 and so covers one unit. Drawn at (1, 1) it fills device pixels 2 and 3 both ways, and its
// black diagonal must land on exactly (2, 2) and (3, 3). Smoothing or enlarging would leave greys
// or more black pixels.
TEST(Drawing, APictureMadeForAScreenThatEnlargesKeepsItsPixels) {
    constexpr COLORREF kBlack = 0, kWhite = 0xFFFFFF;
    FineBitmap chequered;
    chequered.width = chequered.height = 2;
    chequered.pixels = {kBlack, kWhite, kWhite, kBlack};
    chequered.scale = 2;
    QImage screen(8, 8, QImage::Format_RGB32);
    screen.fill(Qt::white);
    screen.setDevicePixelRatio(2);
    QPainter painter(&screen);
    DrawDevice(painter, Look::kFaceText, qRgb(255, 255, 255)).DrawBitmap({1, 1, 2, 2}, &chequered, 0, 0);
    painter.end();
    for (int y = 0; y < screen.height(); ++y) {
        for (int x = 0; x < screen.width(); ++x) {
            const bool isBlack = x == y && (x == 2 || x == 3);
            EXPECT_EQ(screen.pixelColor(x, y), QColor(isBlack ? Qt::black : Qt::white)) << x << " " << y;
        }
    }
}

TEST(Drawing, AFormPaintsWhereItsObjectLies) {
    ScriptThread::Step(&NeedQtApplication);
    ScriptThread::Step(
        [] { FormWinCreateWithTxnView(Module(), 610, &Proc, nullptr, 0, TVIEW_ANY, nullptr, nullptr, {}); });
    ASSERT_NE(g_window, nullptr);
    ScriptThread::Step([] {
        // Object 9 is the label. Its green background should show only behind its words, which the
        // probes at x = 17 and x = 110 tell apart.
        FormWinSetObjColor(g_window, 9, GetTevraColor(0, kColourText), 0, kGreen, 0);
        QImage picture(WindowSize(*g_window), QImage::Format_RGB32);
        QPainter painter(&picture);
        PaintWindow(painter, *g_window, picture.size(), Touch(), {-1, -1});
        painter.end();
        // Counted from the bottom edge, so the probes do not depend on how high the strip is. at()
        // takes y from this line.
        int top = picture.height() - 100;  // below the strip of commands
        auto at = [&](int x, int y) { return picture.pixel(x, top + y); };
        EXPECT_EQ(at(19, 20), Look::kGround);
        EXPECT_EQ(at(20, 20), qRgb(0, 200, 0));
        EXPECT_EQ(at(30, 10), Look::kText) << "the line in the palette's own pen";
        EXPECT_EQ(at(30, 20), qRgb(10, 20, 30)) << "the picture";
        EXPECT_EQ(at(31, 20), qRgb(0, 200, 0)) << "its clear pixel";
        EXPECT_EQ(at(17, 70), qRgb(0, 200, 0)) << "behind the words of a label";
        EXPECT_EQ(at(110, 70), Look::kGround) << "but not beside them";
        FormWinAbort(g_window);
        EXPECT_EQ(LoadImageA(Module(), 6), nullptr);
    });
}

}  // namespace
