#pragma once
// The inside of one form window: it paints the strip of commands and the form, finds what a click means, and
// keeps the editor on the focused field. It holds no state of the form.

#include <QWidget>
#include <vector>

#include "host/program/desktop/fieldeditor.h"
#include "host/program/desktop/formfoot.h"
#include "host/program/desktop/formpainter.h"
#include "host/program/desktop/searchbox.h"
#include "host/program/desktop/spots.h"
#include "host/program/desktop/tablelayout.h"

class FormCanvas : public QWidget {
  public:
    explicit FormCanvas(FormWinTag* window);

    FormWinTag* Window() const { return m_window; }
    void Forget();  // the window has gone; the widget goes when nothing of it runs any more

    // After the engine changed something: the editor goes where the focus is and shows what the engine holds.
    void Changed() { m_isStale = true; }
    void Sync();

    FieldEditor& Editor() { return m_editor; }
    SearchBox& Search() { return m_search; }
    void ShowKeys(bool on);                       // underlines the access keys
    void ShowRow(FormObjTag* rows, int64_t row);  // of a table or list; scrolls as far as needed
    void ShowCurrentRow();                        // if it was scrolled away, or a panel lies over it
    void Scroll(FormObjTag* rows, int64_t top);
    // In a window that is smaller than its form. Both take a place as if all of the form was seen; the second
    // answers where it is painted, and no more of it than that.
    void BringIntoSight(const QRect& place);
    QRect InSight(const QRect& place) const { return Foot().ToSight(place); }

  protected:
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void moveEvent(QMoveEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void leaveEvent(QEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;
    bool event(QEvent* event) override;
    bool eventFilter(QObject* editor, QEvent* event) override;
    bool focusNextPrevChild(bool) override { return false; }  // Tab is the engine's

  private:
    FormFoot Foot() const;
    QPoint FormPoint(const QPoint& point) const;  // from the form's upper left corner
    QPoint FormPoint(const QMouseEvent& event) const { return FormPoint(event.position().toPoint()); }
    QRect BelowStrip(const QRect& onForm) const;
    void PaintFoot(QPainter& painter) const;
    FormObjTag* ExplainedAt(const QPoint& point) const;
    void Press(bool twice);
    void ClickStrip(int button, const QPoint& point);
    void PressField(const Spot& spot, const QPoint& point, bool twice);
    void PressButton(const Spot& spot, const QPoint& point, bool twice);
    void PressList(const Spot& spot, const QPoint& point, bool twice);
    bool EnterRowAt(const Spot& spot, const QPoint& point);
    bool PressBar(const Spot& spot, const QPoint& point);
    void PressTable(const Spot& spot, const QPoint& point, bool twice);
    void DragBorder(int x);
    void PressTabs(const Spot& spot, const QPoint& point, bool twice);
    void PressCell(TevraTableTag* table, const TableLayout::Place& place, const QPoint& point, bool twice);
    bool IsUnderPane(FormObjTag* focus) const;
    QRect BesidePane(const QRect& room) const;
    void ShowFocus(FormObjTag* focus);
    QString CutTextAt(const QPoint& point) const;
    void PlaceEditor(FormObjTag* focus);
    bool EditField(FormObjTag* field);
    bool EditCell(TevraTableTag& table);
    bool GiveToEditor(QEvent* event);

    FormWinTag* m_window;
    FieldEditor m_editor;
    bool m_hasWholeFigure = false;  // selected by a double click; until the next press
    SearchBox m_search;
    Touch m_touch;
    QPoint m_pointer{-1, -1};
    int m_pressedButton = -1;  // of the strip, -1 none
    quint64 m_pressedAt = 0;
    // On the form, where the last click was. It may scroll what it hits into sight: this point moves with the
    // row, for a second click means the same.
    QPoint m_aimedAt;
    FormObjTag* m_draggedBar = nullptr;    // table or list whose scroll bar is being dragged
    FormObjTag* m_draggedTable = nullptr;  // whose columns get another width
    int m_draggedBorder = -1;
    int m_wheeled = 0;  // less than a row, not yet scrolled
    const FormObjTag* m_seenRows = nullptr;
    int64_t m_seenRow = -1;
    bool m_isStale = true;
};
