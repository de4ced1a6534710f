#pragma once
// Lets forms paint on what the desktop paints: lines, shapes, texts and pictures of their own.

#include <QImage>
#include <QPainter>

#include "host/books/commonkit/drawing.h"
#include "host/program/desktop/look.h"

class DrawDevice : public GDrawDeviceType {
  public:
    // `ground` is what Erase brings back.
    explicit DrawDevice(QPainter& painter, Look::Face face = Look::kFaceText, QRgb ground = Look::kGround);
    ~DrawDevice() override;  // leaves the painter as it was

    int16_t SetFG(int16_t pen) override;
    void MoveTo(int32_t x, int32_t y) override;
    void LineTo(int32_t x, int32_t y) override;
    void DottedLine(int32_t x1, int32_t y1, int32_t x2, int32_t y2, const GlueColorTag& colour) override;
    void DrawBitmap(const RECT& place, HBITMAP bitmap, int32_t zero, int32_t zero2) override;
    void Erase(const RECT& place) override;
    void FillRect(const RECT& place) override;
    void Tick(const RECT& place, bool isOn) override;
    void FrameRoundRect(const RECT& place, double radius) override;
    void SetBold(bool isBold) override { m_isBold = isBold; }
    void TextInBox(const RECT& place, const char* text, int16_t justification) override;

  private:
    QPainter& m_painter;
    Look::Face m_face;
    bool m_isBold = false;
    QColor m_ground;
    int16_t m_pen = kColourText;
    QColor m_colour;
    QPoint m_at;
};

QImage ImageOf(const HostBitmap& bitmap);
