#pragma once
// A piece of work for after the present event. Making one queues it; the message loop runs it, also that of a
// modal window, and deletes it. Messages keep their order. One that concerns a window asks whether that still
// exists.
//
//   struct ReloadMsg : AppMsg {
//       void ProcessMsg() override { … }
//   };
//   new ReloadMsg(window);
//
// Another thread makes its messages on this one, so that none runs before it is complete:
//   MessageLoop::Post([=] { new StatusMsg(answer); });

class AppMsg {
  public:
    AppMsg();
    AppMsg(const AppMsg&) = delete;
    AppMsg& operator=(const AppMsg&) = delete;
    virtual ~AppMsg() = default;
    virtual void ProcessMsg() = 0;
};

class SequencedAppMsg : public AppMsg {};  // all messages are in sequence here
