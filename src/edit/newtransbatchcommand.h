#pragma once
// "Open a new transaction of this kind" as a command that the host keeps in the company file and runs again.

#include "host/ground/base/ids.h"
#include "host/screen/commandshell/batchcommand.h"

class NewTransBatchCommand : public BatchCommand {
  public:
    // The kind becomes that whose window also serves it: a bill payment by check is written as a check.
    explicit NewTransBatchCommand(TViewType view = TVIEW_ANY);

    void Execute() override;
    void GetReadWriteInfo(void*& data, int32_t& size) override;
    BatchCommand* NewAndCopy() const override { return new NewTransBatchCommand(*this); }

    TViewType GetView() const { return m_view; }

  private:
    TViewType m_view;
};

NewTransBatchCommand* NewTransCreateBatchCommand(TViewType view);  // for other libraries of the product

class NewTransBatchHandler : public BatchHandler {
  public:
    NewTransBatchHandler() : BatchHandler(kBatchNewTransaction) {}
    BatchCommand* CreateCommand(int16_t view) override { return new NewTransBatchCommand(TViewType(view)); }
};
