#pragma once
// The commands of the icon bar. No bar is shown, so they are only kept.

#include <memory>
#include <vector>

#include "host/screen/commandshell/batchcommand.h"

// Runs an item of the main menu in the front window.
class MenuItemBatchCommand : public BatchCommand {
  public:
    MenuItemBatchCommand(int16_t type, int32_t menuItem) : BatchCommand(type), m_menuItem(menuItem) {}
    void Execute() override;
    BatchCommand* NewAndCopy() const override { return new MenuItemBatchCommand(*this); }

  private:
    int32_t m_menuItem;
};

// Both take the command over. One that is there already is not added again; removing takes the equal one.
void AddToPowerBar(BatchCommand* command);
void RemoveFromPowerBar(BatchCommand* command);
