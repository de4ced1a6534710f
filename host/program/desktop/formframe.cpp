#include "host/program/desktop/formframe.h"

#include <QCloseEvent>
#include <QMouseEvent>
#include <QPainter>
#include <QPointer>
#include <QScreen>
#include <QScrollBar>
#include <algorithm>

#include "host/ground/base/messageloop.h"
#include "host/ground/base/window.h"
#include "host/program/desktop/commandstrip.h"
#include "host/program/desktop/look.h"
#include "host/program/desktop/objectview.h"
#include "host/program/desktop/windowplaces.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/sidepane.h"
#include "host/screen/screenengine/view.h"

namespace {

constexpr int kTitleHeight = 30, kEdge = 1, kGrip = 5, kSignWidth = 34, kCascade = 28, kCascadeSteps = 8,
              kLeastShown = 60;

// A floating window belongs to a place on another one and can't be moved: its layout says `floats 1`.
Qt::WindowFlags FlagsOf(const FormWinTag& window) {
    const ResourceNode* layout = FindResource(window.module, kResLayouts, window.layout);
    if (layout && layout->Number("floats")) return Qt::Dialog | Qt::FramelessWindowHint;
    return window.isModal ? Look::kDialogFlags : Qt::Widget;
}

// One that is read beside another says `beside right`.
bool OpensAtRightEdge(const FormWinTag& window) {
    const ResourceNode* layout = FindResource(window.module, kResLayouts, window.layout);
    return layout && layout->Text("beside") == "right";
}

}  // namespace

FormFrame::FormFrame(QWidget* desk, FormWinTag* window)
    : QWidget(desk, FlagsOf(*window)), m_view(new QScrollArea(this)), m_canvas(new FormCanvas(window)) {
    m_view->setFrameShape(QFrame::NoFrame);
    m_view->setFocusPolicy(Qt::NoFocus);
    m_view->setWidget(m_canvas);
    setMouseTracking(true);
    if (window->isModal) setWindowModality(Qt::ApplicationModal);
    if (!IsFree()) desk->installEventFilter(this);
    m_canvas->installEventFilter(this);
}

void FormFrame::Forget() {
    const QRect place = WantedPlace();
    if (place != m_firstPlace && !IsFloating()) WindowPlaces::Keep(WindowPlaces::NameOf(*Window()), place);
    hide();
    m_canvas->Forget();
}

QMargins FormFrame::Surround() const {
    return HasOwnFrame() ? QMargins(kEdge, kTitleHeight, kEdge, kEdge) : QMargins();
}

bool FormFrame::IsMaximised() const {
    return !IsFree() && GetShowState(Window()->handle) == kShowMaximise;
}

// --- Place and size ---

// Where all of it can be seen; the system's title bar stands above it.
QRect FormFrame::Room() const {
    if (!IsFree()) return parentWidget()->rect();
    return parentWidget()->screen()->availableGeometry().marginsRemoved({0, kTitleHeight, 0, 0});
}

static QRect Within(const QRect& room, QRect place) {
    place.setSize(place.size().boundedTo(room.size()));
    place.moveLeft(std::clamp(place.left(), room.left(), room.right() + 1 - place.width()));
    place.moveTop(std::clamp(place.top(), room.top(), room.bottom() + 1 - place.height()));
    return place;
}

// Where its user had it last, else a step away from the window before. All of it is on the screen.
QRect FormFrame::FirstPlace() {
    QRect kept = WindowPlaces::Find(WindowPlaces::NameOf(*Window()));
    QSize size = kept.isValid() && UsesRoom(*Window()->manager) ? kept.size()
                                                                : WindowSize(*Window()).grownBy(Surround());
    if (IsFree()) {
        QRect place({}, size.boundedTo(Room().size()));
        place.moveCenter(parentWidget()->window()->frameGeometry().center());
        return Within(Room(), place);
    }
    QRect desk = parentWidget()->rect();
    const int least = Window()->manager->minHeight + CommandStrip::Height(*Window());
    if (least > desk.marginsRemoved(Surround()).height())  // it will scroll
        size.rwidth() += m_view->verticalScrollBar()->sizeHint().width();
    m_wantedSize = size;
    QRect place(kept.topLeft(), size.boundedTo(desk.size()));
    if (!kept.isValid() && OpensAtRightEdge(*Window())) place.moveRight(desk.right());
    auto isTaken = [&](const QObject* child) {
        auto* other = dynamic_cast<const FormFrame*>(child);
        return other && other != this && other->isVisible() && other->pos() == place.topLeft();
    };
    const QObjectList& children = parentWidget()->children();
    for (int step = 0; step < kCascadeSteps && std::any_of(children.begin(), children.end(), isTaken);
         ++step) {
        place.translate(kCascade, kCascade);
    }
    place.moveRight(std::min(place.right(), desk.right()));
    place.moveBottom(std::min(place.bottom(), desk.bottom()));
    return place;
}

// As its user will want to find it again, without what the form has taken by itself.
QRect FormFrame::WantedPlace() const {
    QRect place = m_fillsDesk ? m_placeBefore : geometry();
    if (!IsFree()) place.setSize(m_wantedSize);
    place.setSize(place.size() - m_grown);
    return place;
}

void FormFrame::Follow() {
    FormWinTag* window = Window();
    if (!window) return;
    m_isFollowing = true;
    setWindowTitle(TextOf(window->title));
    if (!m_isPlaced) {
        m_isPlaced = true;
        PutAt(FirstPlace());
        m_firstPlace = WantedPlace();
    } else if (m_fillsDesk != IsMaximised()) {
        m_fillsDesk = IsMaximised();
        if (m_fillsDesk) m_placeBefore = geometry();
        PutAt(m_fillsDesk ? parentWidget()->rect() : m_placeBefore);
    } else if (m_fillsDesk) {
        setGeometry(parentWidget()->rect());
    } else if (m_formSize.isValid() && WindowSize(*window) != m_formSize) {
        const QSize before = WantedPlace().size();
        m_wantedSize = WindowSize(*window).grownBy(Surround());
        PutAt(Within(Room(), {geometry().topLeft(), m_wantedSize}));
        m_grown += WantedPlace().size() - before;
    }
    if (RECT wanted; IsFloating() && GetWindowRect(window->handle, &wanted)) move(wanted.left, wanted.top);
    bool isShown = !window->IsHidden();
    // Also one that was only kept hidden comes back as its user left it.
    if (isShown && isHidden() && !IsFree() && WindowPlaces::WasMaximised(WindowPlaces::NameOf(*window)))
        MaximiseLater();
    if (isShown != isVisible()) setVisible(isShown);
    m_canvas->Changed();
    update();
    m_isFollowing = false;
}

void FormFrame::MaximiseLater() {
    MessageLoop::Post([frame = QPointer<FormFrame>(this)] {
        if (frame && frame->Window() && !frame->Window()->IsHidden() && !frame->IsMaximised())
            frame->ToggleMaximised();
    });
}

// The frame is a hairline: the rim of the form serves as its grip too.
bool FormFrame::TakeAtRim(const QMouseEvent& event) {
    if (!HasOwnFrame() || !Window() || IsMaximised()) return false;
    const QPointF point = mapFromGlobal(event.globalPosition());
    const bool isDragOfForm = event.type() != QEvent::MouseButtonPress && (event.buttons() || event.button());
    if (!m_edges && (isDragOfForm || !EdgesAt(point.toPoint()))) return false;
    m_canvas->unsetCursor();
    QMouseEvent own(event.type(), point, event.globalPosition(), event.button(), event.buttons(),
                    event.modifiers());
    return this->event(&own);
}

bool FormFrame::eventFilter(QObject* watched, QEvent* event) {
    if (watched == m_canvas) {
        const auto* mouse = dynamic_cast<QMouseEvent*>(event);
        return mouse && TakeAtRim(*mouse);
    }
    if (event->type() == QEvent::Resize && Window() && m_isPlaced) StayOnDesk();
    return false;
}

// When the program's window gets smaller, nothing of this one goes out of reach; it grows again with it.
void FormFrame::StayOnDesk() {
    const QRect desk = parentWidget()->rect();
    if (IsMaximised()) return setGeometry(desk);
    setGeometry(Within(desk, {pos(), m_wantedSize}));
}

void FormFrame::PutAt(const QRect& place) {
    setGeometry(place);
    m_isFollowing = false;
    TellSize();
    m_isFollowing = true;
}

void FormFrame::resizeEvent(QResizeEvent*) {
    m_view->setGeometry(rect().marginsRemoved(Surround()));
    if (!m_isFollowing) TellSize();
}

// A form that can't be made as small as its window scrolls in it.
void FormFrame::TellSize() {
    if (!Window()) return;
    m_view->setGeometry(rect().marginsRemoved(Surround()));
    const int strip = CommandStrip::Height(*Window()), bar = m_view->verticalScrollBar()->sizeHint().width();
    const FormMgrTag& form = *Window()->manager;
    QSize room = m_view->size();
    if (room.height() < form.minHeight + strip) room.rwidth() -= bar;
    if (room.width() < form.minWidth + SidePaneWidth(form)) room.rheight() -= bar;
    m_formSize = {};
    Input::Resize(Window(), room.width() - SidePaneWidth(form), room.height() - strip);
    if (!Window()) return;
    m_formSize = WindowSize(*Window());
    m_canvas->resize(m_formSize.expandedTo(room));
}

void FormFrame::ToggleMaximised() {
    WindowPlaces::KeepMaximised(WindowPlaces::NameOf(*Window()), !IsMaximised());
    ShowWindow(Window()->handle, IsMaximised() ? kShowRestore : kShowMaximise);
}

// --- Title bar and edges ---

QRect FormFrame::SignRect(Sign sign) const {
    int fromRight = sign == kCloseBox ? 1 : 2;
    return {width() - kEdge - fromRight * kSignWidth, kEdge, kSignWidth, kTitleHeight - kEdge};
}

FormFrame::Sign FormFrame::SignAt(const QPoint& point) const {
    if (SignRect(kCloseBox).contains(point)) return kCloseBox;
    return !IsFloating() && SignRect(kMaximise).contains(point) ? kMaximise : kNoSign;
}

Qt::Edges FormFrame::EdgesAt(const QPoint& point) const {
    Qt::Edges edges;
    if (IsFloating()) return edges;
    if (point.x() < kGrip) edges |= Qt::LeftEdge;
    if (point.x() >= width() - kGrip) edges |= Qt::RightEdge;
    if (point.y() < kGrip) edges |= Qt::TopEdge;
    if (point.y() >= height() - kGrip) edges |= Qt::BottomEdge;
    return edges;
}

void FormFrame::paintEvent(QPaintEvent*) {
    if (!HasOwnFrame() || !Window()) return;
    QPainter painter(this);
    bool isFront = FrontFormWindow() == Window();
    painter.fillRect(rect(), QColor(isFront ? Look::kPaper : Look::kGround));
    painter.setPen(QColor(isFront ? Look::kButtonLine : Look::kFieldLine));
    painter.drawRect(rect().adjusted(0, 0, -1, -1));
    painter.fillRect(kEdge, kTitleHeight - 1, width() - 2 * kEdge, 1, QColor(Look::kPanelLine));
    Look::DrawLine(painter, {12, 0, width() - 24 - 2 * kSignWidth, kTitleHeight}, Qt::AlignVCenter,
                   Look::kFaceHeading, isFront ? Look::kText : Look::kLabel, windowTitle());
    if (!IsFloating()) Look::DrawMaximiseSign(painter, SignRect(kMaximise), m_hovered == kMaximise);
    Look::DrawCloseSign(painter, SignRect(kCloseBox), m_hovered == kCloseBox);
}

void FormFrame::mousePressEvent(QMouseEvent* event) {
    if (!HasOwnFrame() || !Window() || event->button() != Qt::LeftButton) return;
    if (FrontFormWindow() != Window()) Input::Activate(Window());
    QPoint point = event->position().toPoint();
    m_pressed = SignAt(point);
    m_edges = m_pressed ? Qt::Edges() : EdgesAt(point);
    m_isMoving = !m_pressed && !m_edges && !IsFloating();
    m_grip = event->globalPosition().toPoint();
    m_placeBefore = IsMaximised() ? m_placeBefore : geometry();
}

void FormFrame::mouseMoveEvent(QMouseEvent* event) {
    if (!HasOwnFrame() || !Window()) return;
    QPoint point = event->position().toPoint();
    if (Sign hovered = SignAt(point); hovered != m_hovered) {
        m_hovered = hovered;
        update();
    }
    bool canMove = (event->buttons() & Qt::LeftButton) && !IsMaximised();
    QPoint by = event->globalPosition().toPoint() - m_grip;
    if (canMove && m_isMoving) {
        QPoint to = m_placeBefore.topLeft() + by;
        QSize desk = parentWidget()->size();
        move(std::clamp(to.x(), kLeastShown - width(), desk.width() - kLeastShown),
             std::clamp(to.y(), 0, std::max(0, desk.height() - kTitleHeight)));
    } else if (canMove && m_edges) {
        QRect place = m_placeBefore;
        QSize least = QSize(Window()->manager->minWidth + SidePaneWidth(*Window()->manager),
                            Window()->manager->minHeight)
                          .grownBy(Surround());
        if (m_edges & Qt::LeftEdge)
            place.setLeft(std::min(place.left() + by.x(), place.right() - least.width()));
        if (m_edges & Qt::TopEdge)
            place.setTop(std::min(place.top() + by.y(), place.bottom() - least.height()));
        if (m_edges & Qt::RightEdge) place.setWidth(std::max(place.width() + by.x(), least.width()));
        if (m_edges & Qt::BottomEdge) place.setHeight(std::max(place.height() + by.y(), least.height()));
        setGeometry(place);
        m_wantedSize = place.size();
    }
    Qt::Edges edges = IsMaximised() || SignAt(point) ? Qt::Edges() : EdgesAt(point);
    bool isUpright = !(edges & (Qt::LeftEdge | Qt::RightEdge)),
         isLevel = !(edges & (Qt::TopEdge | Qt::BottomEdge));
    bool falls = edges == (Qt::LeftEdge | Qt::TopEdge) || edges == (Qt::RightEdge | Qt::BottomEdge);
    setCursor(!edges      ? Qt::ArrowCursor
              : isUpright ? Qt::SizeVerCursor
              : isLevel   ? Qt::SizeHorCursor
              : falls     ? Qt::SizeFDiagCursor
                          : Qt::SizeBDiagCursor);
}

void FormFrame::mouseReleaseEvent(QMouseEvent* event) {
    Sign pressed = std::exchange(m_pressed, kNoSign);
    m_isMoving = false;
    m_edges = {};
    if (!HasOwnFrame() || !Window()) return;
    if (pressed != kNoSign && SignAt(event->position().toPoint()) == pressed) {
        pressed == kMaximise ? ToggleMaximised() : Input::CloseBox(Window());
    }
}

void FormFrame::mouseDoubleClickEvent(QMouseEvent* event) {
    if (!IsFree() && Window() && SignAt(event->position().toPoint()) == kNoSign) ToggleMaximised();
}

// The engine decides whether the window goes.
void FormFrame::closeEvent(QCloseEvent* event) {
    event->ignore();
    if (Window()) Input::CloseBox(Window());
}
