/*
 * Reports internal errors and memory shortage to the user; an internal error first goes to the
 * message functor with its place in the source.
 */
#include "host/books/commonkit/errors.h"

#include <cstdlib>
#include <string>

#include "host/books/commonkit/usercontact.h"

void ErrorHandler(int32_t error, const Util::SourceContext& source, int32_t detail, int32_t value, int32_t,
                  int32_t) {
    Util::Ops::MessageFunctor(Util::GetOps(), 6, 5, source.file, source.line, source.function,
                              source.signature)("Internal error %d %d %d", error, detail, value);
    Util::TString text;
    // The user sees the error and the detail; the value goes only into the message above.
    text.FormatParams(GetUserText(kTextInternalError), std::to_string(error).c_str(),
                      std::to_string(detail).c_str());
    TellUser(text);
}

void MemFailContinue() {
    TellUser(GetUserText(kTextMemoryShort));
}
