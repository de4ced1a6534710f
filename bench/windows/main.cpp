// What opening the transfer window costs in the sample company, until it is painted, against building the
// same widgets bare and painting them (at most 3). A ratio within one run, so that it means the same on every
// machine.

#include <QCheckBox>
#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QTableWidget>
#include <algorithm>
#include <chrono>
#include <cstdio>

#include "bench/support/desk.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/program/desktop/fieldtraits.h"
#include "host/program/desktop/objectview.h"
#include "host/screen/screenengine/formwindow.h"

namespace {

// Odd, so that the median is one measured run, the 51st in order.
constexpr int kRuns = 101;

// The median, in microseconds.
template <class Work>
double Time(Work work) {
    // The work returns an owner of what it opened, and Close is called on it after the clock has
    // stopped. So closing costs nothing in the figure, and each run starts without the window of
    // the run before.
    std::vector<double> times;
    for (int run = 0; run < kRuns; ++run) {
        auto start = std::chrono::steady_clock::now();
        auto leftOver = work();
        auto end = std::chrono::steady_clock::now();
        times.push_back(std::chrono::duration<double, std::micro>(end - start).count());
        leftOver->Close();
    }
    std::nth_element(times.begin(), times.begin() + kRuns / 2, times.end());
    return times[kRuns / 2];
}

// What the engine's record of an object would be in widgets.
struct BareObject {
    // Holds copies, not pointers into the window, because the window is closed long before the
    // bare widgets are built.
    ObjectType type;
    FieldTraits traits;
    QRect rect;
    QString title, text;
};

QWidget* MakeTable(QWidget* parent) {
    auto* table = new QTableWidget(5, 7, parent);
    // Row by row: cell 8 is row 1, column 1. The table owns its items.
    for (int cell = 0; cell < 35; ++cell) table->setItem(cell / 7, cell % 7, new QTableWidgetItem("Lamp"));
    return table;
}

QWidget* MakeField(const BareObject& object, QWidget* parent) {
    // The title is a widget of its own beside the field. Only the field is returned, so only that
    // is placed by the caller. The tests below go in order: a field that is only shown becomes a
    // label even if it has lines or a list.
    new QLabel(object.title, parent);
    if (object.traits.isShownOnly) return new QLabel(object.text, parent);
    if (object.traits.hasLines) return new QPlainTextEdit(object.text, parent);
    if (!object.traits.dropsList) return new QLineEdit(object.text, parent);
    auto* combo = new QComboBox(parent);
    combo->setEditable(true);
    combo->setEditText(object.text);
    return combo;
}

QWidget* MakeWidget(const BareObject& object, QWidget* parent) {
    switch (object.type) {
        case ObjectType::kField:
            return MakeField(object, parent);
        case ObjectType::kCheck:
            return new QCheckBox(object.title, parent);
        case ObjectType::kButton:
            return new QPushButton(object.title, parent);
        case ObjectType::kTable:
            return MakeTable(parent);
        default:
            return new QLabel(object.title, parent);
    }
}

struct BareWindow {
    std::unique_ptr<QWidget> window = std::make_unique<QWidget>();
    // Deletes the children too, as Qt's parent owns them.
    void Close() { window.reset(); }
};

struct OpenWindow {
    FormWinTag* window = nullptr;
    void Close() { FormWinAbort(window); }
};

std::vector<BareObject> ObjectsOf(const FormWinTag* window) {
    std::vector<BareObject> objects;
    for (const auto& object : window->manager->objects) {
        // Hidden objects are left out, so that the bare window isn't charged for widgets nobody
        // sees.
        if (!object->IsShown()) continue;
        objects.push_back({object->type, TraitsOf(*object), RectOf(object->rect), TextOf(object->title),
                           TextOf(object->shown)});
    }
    return objects;
}

}  // namespace

int main() {
    const Desk desk;
    if (!Desk::OpenSample()) return 1;
    auto& view = static_cast<DesktopView&>(GetEngineView());

    std::vector<BareObject> objects;
    double opened = Time([&] {
        auto opened = std::make_unique<OpenWindow>();
        GetFormsLibrary().EditTransFromMenu(TVIEW_TRANSFER, 0);
        // Painting belongs to the measured time, so the waiting events are handled before the
        // clock stops.
        view.Wait(0);
        QCoreApplication::processEvents();
        opened->window = FrontFormWindow();
        // Taken once, in the first run. That makes one run of 101 longer, which hardly moves the
        // median.
        if (objects.empty()) objects = ObjectsOf(opened->window);
        return opened;
    });
    // Has to come after the first measurement, which fills `objects`; without them an empty window
    // would be timed.
    double bare = Time([&] {
        auto made = std::make_unique<BareWindow>();
        made->window->resize(720, 454);
        for (const BareObject& object : objects)
            MakeWidget(object, made->window.get())->setGeometry(object.rect);
        made->window->show();
        QCoreApplication::processEvents();
        return made;
    });
    std::printf("opening a window %.0f us, the same widgets bare %.0f us: ratio %.2f (at most 3)\n", opened,
                bare, opened / bare);
    // For example, 900 us against 300 us is exactly 3 and still passes.
    return opened / bare <= 3 ? 0 : 1;
}
