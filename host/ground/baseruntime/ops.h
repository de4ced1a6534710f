#pragma once
// Assertions and log lines. A failed check is logged and the program goes on: the caller takes its safe way
// out. Write them with the macros, which fill in where they stand:
//
//   if (!KX_VERIFY(transaction != nullptr)) return nullptr;
//   KX_LOG(4, 5)("Invalid BillStack handle");

#include <cstdarg>
#include <cstdint>
#include <functional>
#include <string>

#include "host/ground/base/status.h"

namespace Util {

struct SourceContext {
    const char* file;
    int32_t line;
    const char* function;
    const char* signature;
    SourceContext(const char* sourceFile, int32_t sourceLine, const char* functionName,
                  const char* functionSignature = "")
        : file(sourceFile), line(sourceLine), function(functionName), signature(functionSignature) {}
};

class Ops {
  public:
    // Logs a false condition as "Cannot Continue--check for … failed." and answers it.
    bool Verify(bool condition, const char* text, const char* file, int32_t line, const char* function,
                const char* signature);

    // One log line. Level and event type in use: (4, 5) diagnostics, (6, 5) errors, (0, 6) checkpoints.
    class MessageFunctor {
      public:
        MessageFunctor(Ops* ops, int32_t level, int32_t eventType, const char* file, int32_t line,
                       const char* function, const char* signature);
        void operator()(const char* format, ...);

      private:
        Ops* m_ops;
        int32_t m_level, m_eventType;
        SourceContext m_source;
    };

    // Where the lines go: a file of this user, or what a test puts here. Null: back to the file.
    void SetSink(std::function<void(const std::string& line)> sink);

  private:
    void Write(int32_t level, int32_t eventType, const SourceContext& source, const char* message);
};

Ops* GetOps();

class LocalOps {
  public:
    explicit LocalOps(const SourceContext& source) : m_source(source) {}
    void ReportStatus(const Status& status);  // logs a failed one

  private:
    SourceContext m_source;
};

}  // namespace Util

#define KX_HERE Util::SourceContext(__FILE__, __LINE__, __func__, __PRETTY_FUNCTION__)
#define KX_VERIFY(condition) KX_VERIFY_AS(condition, #condition)
// The log names the check by this text.
#define KX_VERIFY_AS(condition, text)                                                        \
    Util::GetOps()->Verify(static_cast<bool>(condition), text, __FILE__, __LINE__, __func__, \
                           __PRETTY_FUNCTION__)
#define KX_LOG(level, eventType)                                                              \
    Util::Ops::MessageFunctor(Util::GetOps(), level, eventType, __FILE__, __LINE__, __func__, \
                              __PRETTY_FUNCTION__)
