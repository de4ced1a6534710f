#pragma once
// A benchmark that works in the real windows of a new company or the sample.

#include <stdlib.h>
#include <unistd.h>

#include <QApplication>
#include <filesystem>

#include "bench/support/bulk.h"
#include "bench/support/median.h"
#include "bench/support/report.h"
#include "bench/support/unattended.h"
#include "host/books/hostservices/session.h"
#include "host/ground/base/scriptthread.h"
#include "host/program/apphost/application.h"
#include "host/program/apphost/samplecompany.h"
#include "host/program/desktop/desktop.h"
#include "host/program/desktop/desktopview.h"
#include "host/screen/screenengine/user.h"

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

// The running program, without a company, and with a folder and settings of its own.
class Desk {
  public:
    Desk() {
        setenv("QT_QPA_PLATFORM", "offscreen", 1);
        std::filesystem::create_directories(Folder());
        setenv("XDG_CONFIG_HOME", Folder().c_str(), 1);
        Desktop::Start();
        StartApplication();
    }
    Desk(const Desk&) = delete;
    ~Desk() {
        EndApplication();
        Desktop::Stop();
        std::filesystem::remove_all(Folder());
    }

    static std::filesystem::path Folder() {
        return std::filesystem::temp_directory_path() / ("bench-" + std::to_string(getpid()));
    }
    static bool OpenSample() {
        return MakeSampleOfInvoices(CompanyFile().c_str()) == CompanyOpenResult::kOpened;
    }
    static bool OpenNew() { return CreateCompany(CompanyFile().c_str()) == CompanyOpenResult::kOpened; }

  private:
    static std::string CompanyFile() { return Folder() / "company.brennick"; }
};

// `measure` runs as a script and says whether all limits were kept. Answers the program's exit code.
inline int MeasureAtDesk(bool (*measure)(), bool inSample = false) {
    const Desk desk;
    if (!(inSample ? Desk::OpenSample() : Desk::OpenNew())) return 1;
    bool isFast = false;
    Unattended::Run([&] { isFast = measure(); });
    return isFast ? 0 : 1;
}
