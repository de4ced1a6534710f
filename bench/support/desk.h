#pragma once
// A benchmark that works in the real windows of a new company or the sample, and its lines of results.

#include <stdlib.h>
#include <unistd.h>

#include <QApplication>
#include <filesystem>

#include "bench/support/bulk.h"
#include "bench/support/median.h"
#include "host/books/hostservices/session.h"
#include "host/ground/base/scriptthread.h"
#include "host/program/apphost/application.h"
#include "host/program/apphost/samplecompany.h"
#include "host/program/desktop/desktop.h"
#include "host/program/desktop/desktopview.h"
#include "host/screen/screenengine/user.h"

constexpr double kFrame = 1e6 / 60;  // microseconds

inline User g_user;

// Until the screen shows what the last action did.
inline void Paint() {
    ScriptThread::Step([] {
        static_cast<DesktopView&>(GetEngineView()).Wait(0);
        QCoreApplication::processEvents();
    });
}
inline void Click(const char* what) {
    g_user.Click(what);
    Paint();
}

inline Copies Copy(uint32_t recNum, int64_t count, const BulkColumns& columns = {}) {
    TransTag stored;
    TransTag* read = &stored;
    TransTag::ReadTrans(recNum, &read);
    return CopyTransaction(stored, count, columns);
}

inline bool Report(const char* what, double time, double base, double limit) {
    std::printf("%-48s %8.1f ms  %6.2f (at most %.1f)\n", what, time / 1000, time / base, limit);
    std::fflush(stdout);
    return time / base <= limit;
}

inline bool Report(const std::string& what, double figure, double limit) {
    std::printf("%-58s %6.2f (at most %.1f)\n", what.c_str(), figure, limit);
    std::fflush(stdout);
    return figure <= limit;
}

// `measure` runs as a script and says whether all limits were kept. Answers the program's exit code.
inline int MeasureAtDesk(bool (*measure)(), bool inSample = false) {
    setenv("QT_QPA_PLATFORM", "offscreen", 1);
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("bench-" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    setenv("XDG_CONFIG_HOME", folder.c_str(), 1);
    Desktop::Start();
    StartApplication();
    const std::string file = folder / "company.brennick";
    if ((inSample ? MakeSampleCompany(file.c_str()) : CreateCompany(file.c_str())) !=
        CompanyOpenResult::kOpened)
        return 1;
    bool isFast = false;
    ScriptThread::Run([&] { isFast = measure(); });
    EndApplication();
    Desktop::Stop();
    std::filesystem::remove_all(folder);
    return isFast ? 0 : 1;
}
