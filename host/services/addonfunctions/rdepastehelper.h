#pragma once
// Text that was copied from a spreadsheet or a list, as lines of cells.

#include <functional>
#include <vector>

#include "host/ground/base/tstring.h"

class RDEPasteHelper {
  public:
    // Lines without any text are left out. Answers how many cells the widest line has.
    static int32_t ParseClipBoardData(std::vector<std::vector<Util::TString>>& lines);
    // The desktop view knows the system's clipboard; without it that is empty.
    static void SetClipboardReader(std::function<Util::TString()> read);
};
