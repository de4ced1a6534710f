#include "src/framework/pageoutput.h"

PageOutput_Functions& GetPageOutputFunctions() {
    static PageOutput_Functions functions(
        {"PageOutput_FunctionsInterface", kPageOutputFactory, "PageOutput.dll"},
        new Util::ArgumentPacket0P<void>);
    return functions;
}
