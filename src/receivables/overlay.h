#pragma once
// Where a small window that belongs to a payment button is to stand, and the arrow that joins the two while
// it is open.

#include "host/ground/base/window.h"

struct FormWinTag;

// While a payment is being sent: where its window is wanted, and which button began it. Else 0.
extern uint32_t gOverlayXCoOrdinates, gOverlayYCoOrdinates;
extern int gOverlayControlId;

class COverlayWnd {
  public:
    int CreateOverlayEffect(int objId, HWND window, FormWinTag* form, int wide);
    int ClearOverlayEffect();
    POINT GetPopupPlace() const { return m_popup; }  // on the screen

  private:
    POINT m_popup;
    CWnd m_hanger;
};
