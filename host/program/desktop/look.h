#pragma once
// How everything looks: colours, faces, measures and the few shapes that windows are made of. Nothing else in
// the program names a colour or a size of type.

#include <QColor>
#include <QFont>
#include <QPainter>
#include <QRect>
#include <QString>

#include "host/books/commonkit/palette.h"

class QLineEdit;
class QPlainTextEdit;
class QWidget;

namespace Look {

// --- Colours: host/books/commonkit/palette.h ---
QRgb TextColour(int index, QRgb otherwise);  // an index of GetTevraColor; -1: `otherwise`

// --- Measures, at 96 dots per inch ---
constexpr int kFieldHeight = 26, kStripHeight = 40, kTextInset = 9, kCellInset = 6, kLabelGap = 15,
              kLabelHeight = 20, kCheckSize = 14, kCheckGap = 5, kArrowWidth = 20, kSortMarkWidth = 8,
              kUnderline = 7;

// --- Faces ---
enum Face {
    kFaceText,
    kFaceHeading,
    kFaceStrong,
    kFaceLabel,
    kFaceTitle,
    kFaceLongTitle,
    kFaceTotal,
    kFaceStamp,
    kFaceSmall
};
const QFont& Font(Face face);
QString WithoutKey(QString title);      // as one reads it, without the "&" that marks its key
QString Calm(const QString& title);     // "SHIP DATE" as "Ship date"
QString AsLabel(const QString& title);  // beside a field also "Ship Date:"
bool HasKey(QString title, QChar letter);
int TextWidth(Face face, const QString& text);

// --- Shapes ---
enum State { kPlain = 0, kFocused = 1, kDisabled = 2, kHovered = 4, kPressed = 8 };

void DrawBox(QPainter& painter, const QRect& rect,
             int state);                                 // of a field: paper, hair-thin line, focus ring
void DrawCellBox(QPainter& painter, const QRect& cell);  // of a table, while it is being edited
void DrawButton(QPainter& painter, const QRect& rect, const QString& title, bool isMain, int state,
                bool showKey);
void DrawCheck(QPainter& painter, const QRect& box, bool isOn, int state);
void DrawRadio(QPainter& painter, const QRect& box, bool isOn, int state);
void DrawStamp(QPainter& painter, const QRect& rect, const QString& text, QRgb colour);  // PAST DUE
void DrawGround(QPainter& painter, const QRect& rect, QRgb colour);       // behind words in white
void DrawPanel(QPainter& painter, const QRect& rect);                     // a white ground beside the form
void DrawThumb(QPainter& painter, const QRect& bar, const QRect& thumb);  // of a scroll bar
void DrawDownArrow(QPainter& painter, const QRect& room, int state);
void DrawDots(QPainter& painter, const QRect& room, int state);  // there is more to see
void DrawSortMark(QPainter& painter, const QRect& room, bool isDescending);
void DrawSideArrow(QPainter& painter, const QRect& room, bool isForward);
void DrawClip(QPainter& painter, const QRect& room);  // documents are attached
void DrawCalendarSign(QPainter& painter, const QRect& room, int state);
void DrawMessageSign(QPainter& painter, const QRect& room, int icon);  // the numbers of OpenMessageBox
void DrawCloseSign(QPainter& painter, const QRect& room, bool isHovered);
// To let a window fill the desk, or to take it back to its own size.
void DrawFillSign(QPainter& painter, const QRect& room, bool isFilling, bool isHovered);
void DrawShadow(QPainter& painter, const QRect& window, int reach);  // around it, a little lower

// One line of text, cut with an ellipsis when the room is too small. The flags are Qt's alignments.
void DrawLine(QPainter& painter, const QRect& room, int flags, Face face, QRgb colour, const QString& text);

// --- Qt's own widgets, where they are used as they are ---
constexpr Qt::WindowFlags kDialogFlags =
    Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowCloseButtonHint;
void Apply();                               // to the application: menus, tool tips, scroll bars
void MakeBare(QLineEdit& editor);           // without a frame, over a painted field
QLineEdit* NewLineEditor(QWidget* parent);  // a bare one
QPlainTextEdit* NewTextEditor(QWidget* parent);

}  // namespace Look
