#include "host/program/desktop/scannerkeys.h"

#include <QCoreApplication>
#include <QPointer>
#include <QTimer>
#include <memory>
#include <vector>

#include "host/program/desktop/formcanvas.h"
#include "host/screen/screenengine/barcodereader.h"
#include "host/screen/screenengine/input.h"

namespace ScannerKeys {

namespace {

constexpr quint64 kLongestGap = 30;  // milliseconds between two keys of a scanner
constexpr size_t kShortestCode = 4;

class HeldKeys {
  public:
    HeldKeys() {
        m_timer.setSingleShot(true);
        // After a busy moment the other keys may be there already, but not looked at yet.
        QObject::connect(&m_timer, &QTimer::timeout,
                         [this] { m_timer.interval() > 0 ? m_timer.start(0) : Release(); });
    }

    bool Hold(FormCanvas& canvas, QObject* target, const QKeyEvent& event) {
        if (m_isTyping || !BarcodeReader::GetInstance()->Accepts(canvas.Window())) return false;
        const bool follows = !m_keys.empty() && target == m_target &&
                             event.timestamp() - m_keys.back()->timestamp() <= kLongestGap;
        const bool isEnd =
            event.key() == Qt::Key_Return || event.key() == Qt::Key_Enter || event.key() == Qt::Key_Tab;
        if (isEnd && follows && m_keys.size() >= kShortestCode) {
            Scan();
            return true;
        }
        if (!follows || !IsOfCode(event)) Release();
        if (!IsOfCode(event)) return false;
        m_canvas = &canvas;
        m_target = target;
        m_keys.emplace_back(event.clone());
        m_timer.start(int(kLongestGap));
        return true;
    }

  private:
    static bool IsOfCode(const QKeyEvent& event) {
        const bool hasCommandKey =
            event.modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier);
        return !hasCommandKey && !event.isAutoRepeat() && event.text().size() == 1 &&
               event.text()[0].isPrint();
    }

    // Not every scanner ends a code with a key.
    void Release() {
        m_timer.stop();
        if (m_keys.size() >= kShortestCode) {
            Scan();
            return;
        }
        const std::vector<std::unique_ptr<QKeyEvent>> keys = std::move(m_keys);
        m_keys.clear();
        m_isTyping = true;
        for (const auto& key : keys) {
            if (m_target) QCoreApplication::sendEvent(m_target, key.get());
        }
        m_isTyping = false;
    }

    void Scan() {
        m_timer.stop();
        QString code;
        for (const auto& key : m_keys) code += key->text();
        m_keys.clear();
        QPointer<FormCanvas> canvas = m_canvas;
        if (!canvas || !canvas->Window()) return;
        Input::Scan(canvas->Window(), code.toUtf8());
        if (!canvas || !canvas->Window()) return;
        canvas->Changed();
        canvas->Sync();
    }

    QTimer m_timer;
    std::vector<std::unique_ptr<QKeyEvent>> m_keys;
    QPointer<FormCanvas> m_canvas;
    QPointer<QObject> m_target;
    bool m_isTyping = false;
};

}  // namespace

bool Hold(FormCanvas& canvas, QObject* target, const QKeyEvent& event) {
    static auto* held = new HeldKeys;
    return held->Hold(canvas, target, event);
}

}  // namespace ScannerKeys
