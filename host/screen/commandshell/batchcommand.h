#pragma once
// Commands that the program stores in the company file and runs again later, above all to reopen the windows
// that were open when the company was closed. Whoever has such a kind of command enrols a handler that makes
// new ones.

#include "host/ground/base/system.h"

constexpr int16_t kBatchCommandByName = 0, kBatchNewTransaction = 2;

class BatchCommand {
  public:
    explicit BatchCommand(int16_t type) : m_type(type) {}
    virtual ~BatchCommand() = default;

    virtual void Execute() {}
    virtual void GetReadWriteInfo(void*& data,
                                  int32_t& size);  // the bytes to store and to read back; none here
    virtual BatchCommand* NewAndCopy() const { return new BatchCommand(*this); }

    int16_t GetType() const { return m_type; }

  private:
    int16_t m_type;
};

// A command of the program, by its name: "kxw:statements".
class KXCommandBatchCommand : public BatchCommand {
  public:
    explicit KXCommandBatchCommand(const char* command = "");
    void Execute() override;
    void GetReadWriteInfo(void*& data, int32_t& size) override;
    BatchCommand* NewAndCopy() const override { return new KXCommandBatchCommand(*this); }

  private:
    char m_command[64] = "";
};

class BatchHandler {
  public:
    explicit BatchHandler(int16_t type);  // enrolled while it lives
    BatchHandler(const BatchHandler&) = delete;
    BatchHandler& operator=(const BatchHandler&) = delete;
    virtual ~BatchHandler();
    // A new command, to be filled from the stored bytes; detail is the view for type 2, else 0.
    virtual BatchCommand* CreateCommand(int16_t detail) = 0;

    int16_t GetType() const { return m_type; }

  private:
    int16_t m_type;
};

// A window answers event 52 with this: what reopens it. The command is copied; null: a fresh one of the type.
void SaveWindowRestoreInfo(HWND window, int16_t type, const BatchCommand* command);

// For a program that a person uses, right after a company was opened: opens the windows that were open when
// it was closed last, and from then on notes them when it is closed. Scripts and tests begin without windows.
void RestoreDesktop();
bool InRestoreDesktop();
