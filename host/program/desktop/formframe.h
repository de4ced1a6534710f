#pragma once
// A form window with what surrounds it: inside the main frame a title bar and edges to move and size it by,
// and nothing as long as it fills the desk; a modal window stands free on the screen and has the system's.

#include <QScrollArea>
#include <QWidget>

#include "host/program/desktop/formcanvas.h"
#include "host/program/desktop/windowsigns.h"

class FormFrame : public QWidget {
  public:
    FormFrame(QWidget* desk, FormWinTag* window);

    FormCanvas& Canvas() { return *m_canvas; }
    FormWinTag* Window() const { return m_canvas->Window(); }
    void Forget();  // the window has gone
    void Follow();  // place, size, title, hidden or shown, as the engine's record says now
    void KeepLow();
    bool FillsDesk() const { return m_fillsDesk; }
    bool IsFree() const { return isWindow(); }
    const WindowSigns& Signs() const { return m_signs; }
    void Use(WindowSigns::Sign sign);

  protected:
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void closeEvent(QCloseEvent* event) override;
    bool eventFilter(QObject* desk, QEvent* event) override;

  private:
    bool IsFloating() const { return windowFlags().testFlag(Qt::FramelessWindowHint); }
    bool HasOwnFrame() const { return !IsFree() || IsFloating(); }  // else the system's
    bool IsMaximised() const;
    bool WantsDesk() const { return IsMaximised() || m_opensFilling; }
    QMargins Surround() const;  // title bar and edges
    void PlaceSigns();
    Qt::Edges EdgesAt(const QPoint& point) const;
    QRect Room() const;
    QSize SizeAtHeight(int ofForm) const;  // as narrow as it can be
    QSize LeastSize() const;
    QSize WithBar(QSize size) const;
    QRect FirstPlace();
    QRect WantedPlace() const;
    void PutAt(const QRect& place);
    bool TakeAtRim(const QMouseEvent& event);
    void StayOnDesk();
    void TellSize();
    void ToggleFilling();
    void MaximiseLater();

    QScrollArea* m_view;
    FormCanvas* m_canvas;
    QSize m_formSize;       // when the engine was told last; not valid while it is being told
    int m_leastHeight = 0;  // then, of a form that is lower than its layout or scrolls; else 0
    bool m_isPlaced = false;
    bool m_isFollowing = false;  // the engine leads; it need not be told
    bool m_opensFilling;         // as most transactions do, whose user never wanted them smaller
    bool m_fillsDesk = false;    // since the last Follow
    WindowSigns m_signs;
    Qt::Edges m_edges;
    bool m_isMoving = false;
    QPoint m_grip;
    QRect m_firstPlace, m_placeBefore;  // when it opened; before it was moved or maximised
    QSize m_wantedSize;                 // on the desk, which may have no room for it just now
    QSize m_grown{0, 0};                // by what the form has taken since it opened
};
