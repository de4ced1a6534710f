/*
 * Keeps the text of a command, not the command itself, so that each run looks it up anew, among
 * the global commands only.
 */
#pragma once
// Opens a window again by the text of its command.

#include <string>

#include "host/screen/commandshell/batchcommand.h"
#include "host/screen/commandshell/commandmap.h"

class KXCommandBatchCommand : public BatchCommand {
  public:
    KXCommandBatchCommand(const char* command, int16_t featureArea, int16_t iconType, int16_t type = 0)
        : BatchCommand(type), m_command(command), m_featureArea(featureArea), m_iconType(iconType) {}

    // The result is dropped: whoever executes the batch command does not learn that it failed.
    void Execute() override { ExecuteCommand(m_command.c_str()); }
    BatchCommand* NewAndCopy() const override { return new KXCommandBatchCommand(*this); }
    int16_t DefaultFeatureArea() const { return m_featureArea; }
    int16_t GetIconType() const { return m_iconType; }

  private:
    std::string m_command;
    int16_t m_featureArea, m_iconType;
};
