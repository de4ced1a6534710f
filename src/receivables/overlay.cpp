/*
 * Works out where the popup of a payment button goes and hangs an arrow-shaped window below the
 * button. CreateOverlayEffect comes first, then GetPopupPlace can be read, and ClearOverlayEffect
 * takes the arrow down.
 */
#include "src/receivables/overlay.h"

#include "host/ground/base/arrowshape.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/receivables/paymentbuttons.h"

uint32_t gOverlayXCoOrdinates = 0, gOverlayYCoOrdinates = 0;
int gOverlayControlId = 0;

namespace {

constexpr int32_t kNarrow = 300, kWide = 630, kGap = 13;

// The lit arrow of the row, for a button that leads to the chooser; 0 for all others.
int16_t ArrowFor(int objId) {
    // For the plain More button of a payment, 14353, place is 4, so the result is 14349 + 6 + 5 =
    // 14360. Its lit twin 14359 has place 10 and gives the same.
    for (int16_t first : {PaymentButtons::kFirstOfPayment, PaymentButtons::kFirstOfSale}) {
        const int place = objId - first;
        const bool isInRow = place >= 0 && place < 2 * PaymentButtons::kCount;
        if (isInRow && place % PaymentButtons::kCount >= PaymentButtons::kMore)
            return int16_t(first + PaymentButtons::kCount + PaymentButtons::kArrow);
    }
    return 0;
}

}  // namespace

int COverlayWnd::CreateOverlayEffect(int objId, HWND window, FormWinTag* form, int wide) {
    if (objId < 1 || !IsWindow(window) || !form) return 0;
    const int16_t arrow = ArrowFor(objId);
    const FormObjTag* anchor = FormWinGetObjHandle(form, arrow ? arrow : int16_t(objId));
    if (!anchor) return 0;
    const RECT& at = anchor->rect;
    POINT corner{at.left, at.bottom};
    ClientToScreen(window, &corner);
    // Centres the popup on the button: with left 400 and width 100, a narrow one starts at 400 +
    // 50 - 150 = 300 and a wide one at 135. A negative left becomes 1.
    const int32_t width = at.right - at.left,
                  left = corner.x + width / 2 - (arrow && wide != 1 ? kNarrow : kWide) / 2;
    m_popup = {left < 0 ? 1 : left, corner.y + kGap};
    m_hanger.DestroyWindow();
    m_hanger.CreateEx({corner.x, corner.y, corner.x + width, corner.y + at.bottom - at.top}, window);
    SetArrowShape(m_hanger.m_hWnd, {30, 15});
    m_hanger.ShowWindow(kShow);
    return 0;
}

int COverlayWnd::ClearOverlayEffect() {
    m_hanger.ShowWindow(kShowHide);
    m_hanger.DestroyWindow();
    return 0;
}
