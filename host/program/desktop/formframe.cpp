#include "host/program/desktop/formframe.h"

#include <QCloseEvent>
#include <QMouseEvent>
#include <QPainter>
#include <QPointer>
#include <QScreen>
#include <QScrollBar>
#include <algorithm>
#include <cmath>

#include "host/ground/base/messageloop.h"
#include "host/ground/base/window.h"
#include "host/program/desktop/commandstrip.h"
#include "host/program/desktop/look.h"
#include "host/program/desktop/objectview.h"
#include "host/program/desktop/spots.h"
#include "host/program/desktop/tablelayout.h"
#include "host/program/desktop/windowplaces.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/sidepane.h"
#include "host/screen/screenengine/view.h"

namespace {

constexpr int kTitleHeight = 30, kEdge = 1, kGrip = 5, kCascade = 28, kCascadeSteps = 8, kLeastShown = 60;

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

// People come for the lines of a transaction, and of the windows whose layout says `opens desk`. Who has once
// moved, sized or restored one gets it as he left it.
bool FillsDeskAtFirst(const FormWinTag& window) {
    const auto hasLines = [](const auto& object) {
        return object->type == ObjectType::kTable || object->type == ObjectType::kSubTabs;
    };
    const ResourceNode* layout = FindResource(window.module, kResLayouts, window.layout);
    const bool wantsDesk = window.hasTxnView ? std::ranges::any_of(window.manager->objects, hasLines)
                                             : layout && layout->Text("opens") == "desk";
    const QString name = WindowPlaces::NameOf(window);
    return wantsDesk && !window.isModal && !WindowPlaces::Find(name).isValid() &&
           WindowPlaces::WasMaximised(name, true);
}

// What the window lacks to show a fair number of its rows: a list as many as the desk allows, a dialog those
// that a glance takes in. A transaction that doesn't fill the desk is as its user wants it.
int HeightForRows(const FormWinTag& window, int room) {
    constexpr int kLeastRows = 8;
    int most = 0;
    bool grows = false;
    for (const Spot& spot : ShownSpots(*window.manager)) {
        if (!ScrollingOf(*spot.object)) continue;
        most = std::max(most, RowsLayout(*spot.object, spot.rect).WholeRows());
        grows = grows || (FollowsEdge(*spot.object, "top") && FollowsEdge(*spot.object, "bottom"));
    }
    if (!grows || window.hasTxnView) return 0;
    const int height = WindowSize(window).height();
    return window.isModal ? std::max(0, kLeastRows - most) * kTableRowHeight : std::max(0, room - height);
}

}  // namespace

FormFrame::FormFrame(QWidget* desk, FormWinTag* window)
    : QWidget(desk, FlagsOf(*window)),
      m_view(new QScrollArea(this)),
      m_canvas(new FormCanvas(window)),
      m_opensFilling(FillsDeskAtFirst(*window)) {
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
    // Where a free window stands is the window manager's.
    const bool isWish = IsFree() ? place.size() != m_firstPlace.size() : place != m_firstPlace;
    if (isWish && !IsFloating()) WindowPlaces::Keep(WindowPlaces::NameOf(*Window()), place);
    hide();
    m_canvas->Forget();
}

QMargins FormFrame::Surround() const {
    return HasOwnFrame() && !m_fillsDesk ? QMargins(kEdge, kTitleHeight, kEdge, kEdge) : QMargins();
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

// At 125 or 150 % a window manager gives less than an uneven size, and the form would scroll in it: it sizes
// windows in steps of the scale, rounded.
static QSize InWholeSteps(QSize size, double scale) {
    const auto whole = [scale](int length) {
        constexpr int kMostMore = 8;
        for (int more = 0; more < kMostMore; ++more) {
            if (std::fmod((length + more) * scale, std::round(scale)) == 0) return length + more;
        }
        return length;
    };
    return {whole(size.width()), whole(size.height())};
}

static QRect Within(const QRect& room, QRect place) {
    place.setSize(place.size().boundedTo(room.size()));
    place.moveLeft(std::clamp(place.left(), room.left(), room.right() + 1 - place.width()));
    place.moveTop(std::clamp(place.top(), room.top(), room.bottom() + 1 - place.height()));
    return place;
}

QSize FormFrame::SizeAtHeight(int ofForm) const {
    const int width = Window()->manager->minWidth + SidePaneWidth(*Window()->manager);
    return QSize(width, ofForm + CommandStrip::Height(*Window())).grownBy(Surround());
}

QSize FormFrame::LeastSize() const {
    return SizeAtHeight(LeastHeight(*Window()->manager));
}

// Where it will scroll, the bar has its own room, or else the form would scroll sideways too.
QSize FormFrame::WithBar(QSize size) const {
    if (LeastSize().height() > Room().height())
        size.rwidth() += m_view->verticalScrollBar()->sizeHint().width();
    return size;
}

// Where its user had it last, else a step away from the window before.
QRect FormFrame::FirstPlace() {
    QRect kept = WindowPlaces::Find(WindowPlaces::NameOf(*Window()));
    QSize size = kept.size();
    if (!kept.isValid() || !UsesRoom(*Window()->manager)) {
        size = WindowSize(*Window()).grownBy(Surround());
        size.rheight() += HeightForRows(*Window(), Room().marginsRemoved(Surround()).height());
    }
    size = WithBar(size);
    if (IsFree()) {
        QRect place({}, InWholeSteps(size, devicePixelRatioF()));
        place.moveCenter(parentWidget()->window()->frameGeometry().center());
        return place;
    }
    QRect desk = parentWidget()->rect();
    // Restored, it is smaller than the desk, or else nobody would see a difference.
    if (m_opensFilling)
        size = size.boundedTo(desk.size() * 0.9).expandedTo(SizeAtHeight(Window()->manager->minHeight));
    m_wantedSize = size;
    QRect place(kept.topLeft(), size);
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
        m_placeBefore = Within(Room(), FirstPlace());
        m_fillsDesk = WantsDesk();
        PutAt(m_fillsDesk ? parentWidget()->rect() : m_placeBefore);
        m_firstPlace = WantedPlace();
    } else if (m_fillsDesk != WantsDesk()) {
        m_fillsDesk = WantsDesk();
        if (m_fillsDesk) m_placeBefore = geometry();
        PutAt(m_fillsDesk ? parentWidget()->rect() : m_placeBefore);
    } else if (m_fillsDesk) {
        // The form may have changed its size: a panel came or went.
        if (m_formSize.isValid() && WindowSize(*window) != m_formSize) PutAt(parentWidget()->rect());
    } else if (m_formSize.isValid() && WindowSize(*window) != m_formSize) {
        const QSize before = WantedPlace().size();
        m_wantedSize = WithBar(WindowSize(*window).grownBy(Surround()));
        if (IsFree()) m_wantedSize = InWholeSteps(m_wantedSize, devicePixelRatioF());
        PutAt({geometry().topLeft(), m_wantedSize});
        m_grown += WantedPlace().size() - before;
    }
    if (RECT wanted; IsFloating() && GetWindowRect(window->handle, &wanted)) move(wanted.left, wanted.top);
    bool isShown = !window->IsHidden();
    // Also one that was only kept hidden comes back as its user left it.
    if (isShown && isHidden() && !IsFree() &&
        WindowPlaces::WasMaximised(WindowPlaces::NameOf(*window), false))
        MaximiseLater();
    if (isShown != isVisible() && !(isShown && IsFree())) setVisible(isShown);
    m_canvas->Changed();
    update();
    m_isFollowing = false;
}

void FormFrame::MaximiseLater() {
    MessageLoop::Post([frame = QPointer<FormFrame>(this)] {
        if (frame && frame->Window() && !frame->Window()->IsHidden() && !frame->IsMaximised())
            ShowWindow(frame->Window()->handle, kShowMaximise);
    });
}

// The frame is a hairline: the rim of the form serves as its grip too.
bool FormFrame::TakeAtRim(const QMouseEvent& event) {
    if (!HasOwnFrame() || !Window() || m_fillsDesk) return false;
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
    setGeometry(m_fillsDesk ? desk : Within(desk, {pos(), m_wantedSize}));
    if (isHidden()) TellSize();  // no event comes before it is shown, and the form is read before that
}

// All of it can be seen there.
void FormFrame::PutAt(const QRect& place) {
    setGeometry(Within(Room(), place));
    PlaceSigns();
    m_isFollowing = false;
    TellSize();
    m_isFollowing = true;
}

void FormFrame::resizeEvent(QResizeEvent*) {
    PlaceSigns();
    m_view->setGeometry(rect().marginsRemoved(Surround()));
    if (!m_isFollowing) TellSize();
}

// Tabs and rows of fields come and go, and with them the room that a low window finds in its lines.
void FormFrame::KeepLow() {
    if (Window() && m_leastHeight && LeastHeight(*Window()->manager) != m_leastHeight) TellSize();
}

// A form that can't be made as small as its window scrolls in it.
void FormFrame::TellSize() {
    if (!Window()) return;
    m_view->setGeometry(rect().marginsRemoved(Surround()));
    const int strip = CommandStrip::Height(*Window()), bar = m_view->verticalScrollBar()->sizeHint().width();
    const FormMgrTag& form = *Window()->manager;
    QSize room = m_view->size();
    if (room.height() < LeastHeight(form) + strip) room.rwidth() -= bar;
    m_formSize = {};
    OfferSidePane(form, Room().marginsRemoved(Surround()).width() - (m_view->width() - room.width()));
    if (room.width() < form.minWidth + SidePaneWidth(form)) room.rheight() -= bar;
    Input::Resize(Window(), room.width() - SidePaneWidth(form), room.height() - strip);
    if (!Window()) return;
    m_formSize = WindowSize(*Window());
    m_canvas->resize(m_formSize.expandedTo(room));
    m_canvas->Changed();
    m_leastHeight =
        form.height < form.minHeight || m_formSize.height() > room.height() ? LeastHeight(form) : 0;
}

void FormFrame::ToggleFilling() {
    WindowPlaces::KeepMaximised(WindowPlaces::NameOf(*Window()), !m_fillsDesk);
    m_opensFilling = false;
    ShowWindow(Window()->handle, m_fillsDesk ? kShowRestore : kShowMaximise);
}

// --- Title bar and edges ---

void FormFrame::PlaceSigns() {
    const bool hasTitle = HasOwnFrame() && !m_fillsDesk;
    const QRect bar(kEdge, kEdge, width() - 2 * kEdge, kTitleHeight - kEdge);
    m_signs.Place(hasTitle ? bar : QRect(), !IsFloating());
}

void FormFrame::Use(WindowSigns::Sign sign) {
    if (!Window()) return;
    if (sign == WindowSigns::kFill) ToggleFilling();
    if (sign == WindowSigns::kClose) Input::CloseBox(Window());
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
    if (!HasOwnFrame() || !Window() || m_fillsDesk) return;
    QPainter painter(this);
    bool isFront = FrontFormWindow() == Window();
    painter.fillRect(rect(), QColor(isFront ? Look::kPaper : Look::kGround));
    painter.setPen(QColor(isFront ? Look::kButtonLine : Look::kFieldLine));
    painter.drawRect(rect().adjusted(0, 0, -1, -1));
    painter.fillRect(kEdge, kTitleHeight - 1, width() - 2 * kEdge, 1, QColor(Look::kPanelLine));
    Look::DrawLine(painter, {12, 0, width() - 24 - m_signs.Width(), kTitleHeight}, Qt::AlignVCenter,
                   Look::kFaceHeading, isFront ? Look::kText : Look::kLabel, windowTitle());
    m_signs.Paint(painter, false);
}

void FormFrame::mousePressEvent(QMouseEvent* event) {
    if (!HasOwnFrame() || !Window() || event->button() != Qt::LeftButton) return;
    if (FrontFormWindow() != Window()) Input::Activate(Window());
    QPoint point = event->position().toPoint();
    const bool isOnSign = m_signs.Press(point) != WindowSigns::kNone;
    m_edges = isOnSign ? Qt::Edges() : EdgesAt(point);
    m_isMoving = !isOnSign && !m_edges && !IsFloating();
    m_grip = event->globalPosition().toPoint();
    if (!m_fillsDesk) m_placeBefore = geometry();
}

void FormFrame::mouseMoveEvent(QMouseEvent* event) {
    if (!HasOwnFrame() || !Window()) return;
    QPoint point = event->position().toPoint();
    if (m_signs.Hover(point)) update();
    bool canMove = (event->buttons() & Qt::LeftButton) && !m_fillsDesk;
    QPoint by = event->globalPosition().toPoint() - m_grip;
    if (canMove && m_isMoving) {
        QPoint to = m_placeBefore.topLeft() + by;
        QSize desk = parentWidget()->size();
        move(std::clamp(to.x(), kLeastShown - width(), desk.width() - kLeastShown),
             std::clamp(to.y(), 0, std::max(0, desk.height() - kTitleHeight)));
    } else if (canMove && m_edges) {
        QRect place = m_placeBefore;
        const QSize least = LeastSize();
        if (m_edges & Qt::LeftEdge)
            place.setLeft(std::min(place.left() + by.x(), place.right() - least.width()));
        if (m_edges & Qt::TopEdge)
            place.setTop(std::min(place.top() + by.y(), place.bottom() - least.height()));
        if (m_edges & Qt::RightEdge) place.setWidth(std::max(place.width() + by.x(), least.width()));
        if (m_edges & Qt::BottomEdge) place.setHeight(std::max(place.height() + by.y(), least.height()));
        setGeometry(place);
        m_wantedSize = place.size();
    }
    Qt::Edges edges = m_fillsDesk || m_signs.At(point) ? Qt::Edges() : EdgesAt(point);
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
    m_isMoving = false;
    m_edges = {};
    Use(m_signs.Release(event->position().toPoint()));
}

void FormFrame::mouseDoubleClickEvent(QMouseEvent* event) {
    if (!IsFree() && m_signs.At(event->position().toPoint()) == WindowSigns::kNone) Use(WindowSigns::kFill);
}

// The engine decides whether the window goes.
void FormFrame::closeEvent(QCloseEvent* event) {
    event->ignore();
    if (Window()) Input::CloseBox(Window());
}
