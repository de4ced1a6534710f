#pragma once
// The print library.

#include "host/pageoutput/pageoutput_functionsinterface.h"
#include "src/framework/deferredfactory.h"

using PageOutput_Functions = Util::BasicProxyWithDeferredFactory<PageOutput_FunctionsInterface>;
PageOutput_Functions& GetPageOutputFunctions();
