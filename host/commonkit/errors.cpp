/*
 * Reports failures to the user in plain words; an internal error is also sent to the message
 * functor with its place in the source. Two of the handlers return to their caller, while the
 * memory abort ends the process.
 */
#include "host/commonkit/errors.h"

#include <cstdlib>

#include "host/commonkit/usercontact.h"

void ErrorHandler(int32_t error, const Util::SourceContext& source, int32_t detail, int32_t value, int32_t,
                  int32_t) {
    Util::Ops::MessageFunctor(Util::GetOps(), 6, 5, source.file, source.line, source.function,
                              source.signature)("Internal error %d %d %d", error, detail, value);
    Util::TString text;
    text.Format("Something went wrong in the program (code %d %d). Your last step may not have been done.",
                error, detail);
    TellUser(text);
}

void MemFailContinue() {
    TellUser("There is not enough memory to do this. Close some windows and try again.");
}

void MemFailAbort() {
    TellUser("There is no memory left, and the program has to end. What was saved is safe.");
    // Ends without destructors or exit handlers, which could ask for memory again.
    std::_Exit(1);
}
