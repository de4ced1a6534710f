#pragma once
// Lets a test or a script read straight down although its steps open message boxes and modal windows. The
// body runs on a thread of its own, but never beside the user-interface thread: one of the two always waits.
// A step is handed to the message loop, and the body goes on when that loop is idle again, which may be the
// loop of a message box that the step has opened.

#include <functional>
#include <memory>

namespace ScriptThread {

// From the user-interface thread: runs the message loop until `body` has returned.
void Run(std::function<void()> body);

// From the body: does one step on the user-interface thread; what it throws is thrown here. Elsewhere it is
// simply called. When the step opens a message box, this returns before the step has ended, so what it refers
// to must outlive the answer.
void Step(const std::function<void()>& step);

// A step and its result; `whileAsking` when it has not ended because it has opened a message box.
template <class Work, class Result = std::invoke_result_t<Work>>
Result StepFor(Work work, std::type_identity_t<Result> whileAsking = {}) {
    const auto result = std::make_shared<Result>(std::move(whileAsking));
    Step([=] { *result = work(); });
    return *result;
}

bool IsInside();  // on the thread of a running body

}  // namespace ScriptThread
