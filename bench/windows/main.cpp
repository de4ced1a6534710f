// What opening a window costs, until it is painted, against building the same widgets bare and painting them
// (at most 3). A ratio within one run, so that it means the same on every machine.

#include <QApplication>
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
#include <sstream>

#include "host/apphost/application.h"
#include "host/desktop/desktop.h"
#include "host/desktop/desktopview.h"
#include "host/desktop/fieldtraits.h"
#include "host/screenengine/linetable.h"
#include "tests/desktop/invoiceform.h"

namespace {

constexpr int kRuns = 101;

// The median, in microseconds.
template <class Work>
double Time(Work work) {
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
    ObjectType type;
    FieldTraits traits;
    QRect rect;
    QString title, text;
};

QWidget* MakeTable(QWidget* parent) {
    auto* table = new QTableWidget(5, 7, parent);
    for (int cell = 0; cell < 35; ++cell) table->setItem(cell / 7, cell % 7, new QTableWidgetItem("Lamp"));
    return table;
}

QWidget* MakeField(const BareObject& object, QWidget* parent) {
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
    void Close() { window.reset(); }
};

}  // namespace

int main() {
    setenv("QT_QPA_PLATFORM", "offscreen", 1);
    Desktop::Start();
    StartApplication();
    auto& view = static_cast<DesktopView&>(GetEngineView());

    std::vector<BareObject> objects;
    double opened = Time([&] {
        auto form = std::make_unique<InvoiceForm>();
        form->Open();
        view.Wait(0);
        QCoreApplication::processEvents();
        if (objects.empty()) {
            for (const auto& object : form->window->manager->objects) {
                QRect rect(object->rect.left, object->rect.top, object->rect.right - object->rect.left,
                           object->rect.bottom - object->rect.top);
                objects.push_back(
                    {object->type, TraitsOf(*object), rect, object->title.c_str(), object->shown.c_str()});
            }
        }
        return form;
    });
    double bare = Time([&] {
        auto made = std::make_unique<BareWindow>();
        made->window->resize(1180, 760);
        for (const BareObject& object : objects)
            MakeWidget(object, made->window.get())->setGeometry(object.rect);
        made->window->show();
        QCoreApplication::processEvents();
        return made;
    });
    std::printf("opening a window %.0f us, the same widgets bare %.0f us: ratio %.2f (at most 3)\n", opened,
                bare, opened / bare);
    EndApplication();
    Desktop::Stop();
    return opened / bare <= 3 ? 0 : 1;
}
