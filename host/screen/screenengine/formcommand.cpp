#include "host/screen/screenengine/formcommand.h"

#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/formwindow.h"

int32_t FormCommand::Execute(const CArguments& arguments, const KXCommandMap* map) const {
    FormWinTag* window = map ? FormWinHandleFromWindow(map->GetHWND()) : nullptr;
    if (!window) return kErrFailure;
    WindowAtWork atWork(window);
    return Execute(arguments.GetText(), map, window);
}
