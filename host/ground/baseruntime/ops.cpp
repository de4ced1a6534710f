#include "host/ground/baseruntime/ops.h"

#include <sys/stat.h>

#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <mutex>

#include "host/ground/baseruntime/memory.h"
#include "host/ground/baseruntime/text.h"

namespace Util {

namespace {

std::mutex& Guard() {
    static auto* guard = new std::mutex;
    return *guard;
}

std::function<void(const std::string&)>& Sink() {
    static auto* sink = new std::function<void(const std::string&)>;
    return *sink;
}

// The log of this user: $BRENNICK_LOG, or brennick.log in the folder for state.
FILE* LogFile() {
    static FILE* const file = [] {
        std::string path;
        if (const char* given = std::getenv("BRENNICK_LOG")) {
            path = given;
        } else {
            const char* state = std::getenv("XDG_STATE_HOME");
            const char* home = std::getenv("HOME");
            std::string folder =
                state && *state ? state : std::string(home ? home : "/tmp") + "/.local/state";
            folder += "/brennick/";
            for (size_t end = folder.find('/', 1); end != folder.npos; end = folder.find('/', end + 1))
                mkdir(folder.substr(0, end).c_str(), 0700);
            path = folder + "brennick.log";
        }
        return std::fopen(path.c_str(), "a");
    }();
    return file;
}

}  // namespace

TString Status::GetFormatStr() const {
    TString text("Succeeded");
    if (m_code != 0) text.Format(Failed() ? "Failed with code %d" : "Succeeded with code %d", m_code);
    return text;
}

Ops* GetOps() {
    static Ops ops;
    return &ops;
}

bool Ops::Verify(bool condition, const char* text, const char* file, int32_t line, const char* function,
                 const char* signature) {
    if (!condition) {
        MessageFunctor(this, 6, 5, file, line, function, signature)("Cannot Continue--check for %s failed.",
                                                                    text);
    }
    return condition;
}

void Ops::SetSink(std::function<void(const std::string&)> sink) {
    std::lock_guard lock(Guard());
    Sink() = std::move(sink);
}

void Ops::Write(int32_t level, int32_t eventType, const SourceContext& source, const char* message) {
    char time[32];
    std::time_t now = std::time(nullptr);
    std::tm parts{};
    localtime_r(&now, &parts);
    std::strftime(time, sizeof time, "%Y-%m-%d %H:%M:%S", &parts);
    TString line;
    line.Format("%s %d/%d %s:%d %s: %s", time, level, eventType, source.file, source.line, source.function,
                message);
    std::lock_guard lock(Guard());
    if (Sink()) {
        Sink()(line.c_str());
    } else if (FILE* file = LogFile()) {
        std::fprintf(file, "%s\n", line.c_str());
        std::fflush(file);
    }
}

Ops::MessageFunctor::MessageFunctor(Ops* ops, int32_t level, int32_t eventType, const char* file,
                                    int32_t line, const char* function, const char* signature)
    : m_ops(ops), m_level(level), m_eventType(eventType), m_source(file, line, function, signature) {}

void Ops::MessageFunctor::operator()(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    char* message = FormatStringV(format, arguments);
    va_end(arguments);
    m_ops->Write(m_level, m_eventType, m_source, message ? message : format);
    GetMemoryManager()->Free(message);
}

void LocalOps::ReportStatus(const Status& status) {
    if (status.Succeeded()) return;
    Ops::MessageFunctor(GetOps(), 4, 5, m_source.file, m_source.line, m_source.function, m_source.signature)(
        "%s", status.GetFormatStr().c_str());
}

}  // namespace Util
