#pragma once
// Paints a window as the engine's state tells: objects where they lie, with what they show. One painter
// serves the desktop and pictures alike, so that a picture is what a person sees.

#include <QPainter>

#include "host/program/desktop/look.h"
#include "host/screen/screenengine/records.h"

class RowsLayout;
class TableLayout;

// What the state does not tell: where pointer and keyboard are.
struct Touch {
    const FormObjTag* focused = nullptr;
    const FormObjTag* hovered = nullptr;
    FormObjTag* pressed = nullptr;
    const FormObjTag* edited = nullptr;  // an editor on top shows its text
    bool showsKeys = false;              // underlines the access keys
    bool isBehind = false;               // another window or a message is in front
};

// The whole inside of a window: strip of commands and form.
void PaintWindow(QPainter& painter, const FormWinTag& window, const QSize& size, const Touch& touch,
                 const QPoint& pointer);
QSize WindowSize(const FormWinTag& window);  // the engine's size of the form, with the strip
int LabelWidth(const FormObjTag& label);     // of its text, in its face
bool LabelWraps(const FormObjTag& label);    // it is high enough for several lines, and a title needs them
int WrappedHeight(const FormObjTag& label);  // of its text, in the label's width

class FormPainter {
  public:
    FormPainter(QPainter& painter, const Touch& touch) : m_painter(painter), m_touch(touch) {}

    // The objects of a window, a sub-form or a footer, from the painter's origin.
    void PaintObjects(const FormMgrTag& manager);

  private:
    void PaintObject(const FormObjTag& object);
    void PaintGround(const FormObjTag& object);
    void PaintLabel(const FormObjTag& object);
    void PaintField(const FormObjTag& object);
    void PaintCheck(const FormObjTag& object);
    void PaintButton(const FormObjTag& object);
    void PaintTable(const FormObjTag& object);
    void PaintList(const FormObjTag& object);
    void PaintThumb(const RowsLayout& layout);
    void PaintRowsFrame(const FormObjTag& object, const RowsLayout& layout);
    void PaintNoRows(const RowsLayout& layout);
    void PaintSubForm(const FormObjTag& object);
    void PaintTabs(const FormObjTag& object);
    void PaintRule(const FormObjTag& object);
    void PaintPicture(const FormObjTag& object);
    void PaintHtml(const FormObjTag& object);
    void PaintLink(const FormObjTag& object);
    void PaintHosted(const FormObjTag& object);
    void LetFormPaint(const FormObjTag& object);

    void PaintFieldTitle(const FormObjTag& object);
    void PaintCurrency(const FormObjTag& object);
    void PaintTitles(const TevraTableTag& table, const TableLayout& layout);
    void PaintRow(const TevraTableTag& table, const TableLayout& layout, int64_t row, QRgb lines);
    void PaintWholeText(const TevraTableTag& table, const TableLayout& layout);
    void PaintEnteredCell(const TevraTableFieldType& field, const QRect& cell);
    void PaintCell(const struct ShownCell& shown, const QString& text, const QRect& room, int side,
                   QRgb colour);
    bool IsAskedFor(const QRect& place) const;  // part of it lies where is painted now
    int StateOf(const FormObjTag& object) const;
    int KeyFlag() const { return m_touch.showsKeys ? Qt::TextShowMnemonic : Qt::TextHideMnemonic; }

    QPainter& m_painter;
    const Touch& m_touch;
};
