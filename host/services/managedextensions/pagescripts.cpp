// Scripts for the page on which bills are uploaded. There is no such page here: that one was wanted is
// logged, but not its text, which holds names and amounts.

#include <string>

#include "host/ground/baseruntime/libraries.h"
#include "host/ground/baseruntime/ops.h"

namespace {

void ExecuteJS(std::string script) {
    KX_LOG(0, 6)("A script of %d characters has no page to run in", int(script.size()));
}

const LibraryEntry kExecute("ManagedExtensions.dll", "ExecuteJS", &ExecuteJS);

}  // namespace
