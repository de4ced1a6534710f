#pragma once
// What serves which event, as a table. A row has the number that the engine sends and a lambda that calls an
// operation; what that answers becomes the engine's word, and nothing becomes 0. Other numbers are answered
// 0.
//
//   constexpr EventRow<WindowEvent> kRows[] = {
//       {kFormLock,    [](const WindowEvent& e) { return !e.form.OnLock(); }},
//       {kFormDestroy, [](const WindowEvent& e) { e.form.OnDestroy(); }},
//   };
//   constexpr EventTable kWindowEvents(kRows);

#include <array>
#include <cstdint>
#include <type_traits>

#include "host/ground/baseruntime/ops.h"

// What a data word points to.
template <class T>
T* To(int64_t word) {
    return reinterpret_cast<T*>(word);
}
// What the operation fills. Null is a fault of the caller.
template <class Value>
Value* ToFill(int64_t word) {
    auto* lData2 = To<Value>(word);
    return KX_VERIFY(lData2 != NULL) ? lData2 : nullptr;
}

template <class Event>
struct EventRow {
    int32_t number;
    int64_t (*serve)(Event& event);

    template <class Call>
    constexpr EventRow(int32_t eventNumber, Call) : number(eventNumber), serve(&Serve<Call>) {}

  private:
    template <class Call>
    static int64_t Serve(Event& event) {
        using Answer = std::invoke_result_t<Call, Event&>;
        if constexpr (std::is_void_v<Answer>) {
            Call()(event);
            return 0;
        } else if constexpr (std::is_pointer_v<Answer>) {
            return reinterpret_cast<int64_t>(Call()(event));
        } else {
            return int64_t(Call()(event));
        }
    }
};

template <class Event>
class EventTable {
  public:
    template <size_t rows>
    explicit constexpr EventTable(const EventRow<Event> (&table)[rows]) {
        for (const EventRow<Event>& row : table) m_serve[size_t(row.number)] = row.serve;
    }
    bool Serves(int32_t number) const { return size_t(number) < m_serve.size() && m_serve[size_t(number)]; }
    int64_t Serve(int32_t number, Event event) const {
        return Serves(number) ? m_serve[size_t(number)](event) : 0;
    }

  private:
    static constexpr size_t kNumbers = 202;  // the engine's end before
    std::array<int64_t (*)(Event&), kNumbers> m_serve{};
};
