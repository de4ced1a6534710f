#pragma once
// A live list of stored lines as an object: the library that keeps the list tells what happens to it, and
// each message becomes one operation. A form derives a class for its list, hands the two procedures over when
// it opens the list, with the object as reference value, and overrides what it needs. `Item` is a row.
//
// The messages have no names in that library, so the operations carry their numbers. A word is a pointer to
// what the library sends along with a line.

#include <algorithm>
#include <cstdint>

#include "host/postingkernel/txlist.h"

template <class Item>
class CTxList {
  public:
    CTxList() = default;
    CTxList(const CTxList&) = delete;
    CTxList& operator=(const CTxList&) = delete;
    virtual ~CTxList() = default;

    static int64_t TxListProc(TxListTag* handle, TxListProcMsgTag message, int64_t a, int64_t b) {
        return Serve(kMessages, handle, message, a, b);
    }
    // Only for lists that ask to be heard a second time.
    static int64_t TxListAuxProc(TxListTag* handle, TxListProcMsgTag message, int64_t a, int64_t b) {
        return Serve(kAuxMessages, handle, message, a, b);
    }

  protected:
    virtual void OnItemInit(Item** /*row*/) {}  // it was just made
    virtual void OnItemFree(Item* /*row*/) {}
    virtual void OnListMsg1() {}  // the list begins to fill
    virtual void OnListMsg2() {}
    virtual void OnListMsg3() {}
    virtual bool OnListMsg4() { return true; }  // its owner must build it anew
    virtual void OnListSetup268(TxListTag*) {}
    virtual void OnListSetup270(TxListTag*) {}
    virtual void OnItemMsg257(int64_t) {}  // a line was added
    virtual void OnItemMsg258(int64_t) {}  // removed
    virtual void OnItemMsg259(int64_t) {}  // changed
    virtual void OnItemMsg260(int64_t) {}
    virtual void OnItemMsg261(int64_t) {}  // one line while the list fills
    virtual void OnItemMsg262(int64_t) {}
    virtual bool OnItemQuery265(int64_t) { return true; }
    virtual bool OnItemQuery266(int64_t) { return true; }

    virtual bool AuxItemFilter(int64_t) { return true; }
    virtual bool AuxItemMsg260(int64_t) { return true; }
    virtual bool AuxListSetup268(TxListTag*) { return true; }
    virtual bool AuxListSetup270(TxListTag*) { return true; }

  private:
    struct Message {
        TxListTag* handle;
        int64_t a, b;
    };
    struct Row {
        int32_t number;
        int64_t (*serve)(CTxList& list, Message& m);
    };
    template <size_t rows>
    static int64_t Serve(const Row (&table)[rows], TxListTag* handle, int32_t message, int64_t a, int64_t b) {
        auto* list = static_cast<CTxList*>(TxListGetRefCon(handle));
        auto row = std::ranges::find(table, message, &Row::number);
        Message sent{handle, a, b};
        return list && row != std::end(table) ? row->serve(*list, sent) : 0;
    }

    // clang-format off
    static constexpr Row kMessages[] = {
        {1,   [](CTxList& list, Message&) { return list.OnListMsg1(), int64_t(0); }},
        {2,   [](CTxList& list, Message&) { return list.OnListMsg2(), int64_t(0); }},
        {3,   [](CTxList& list, Message&) { return list.OnListMsg3(), int64_t(0); }},
        {4,   [](CTxList& list, Message&) { return int64_t(list.OnListMsg4()); }},
        {257, [](CTxList& list, Message& m) { return list.OnItemMsg257(m.a), int64_t(0); }},
        {258, [](CTxList& list, Message& m) { return list.OnItemMsg258(m.a), int64_t(0); }},
        {259, [](CTxList& list, Message& m) { return list.OnItemMsg259(m.a), int64_t(0); }},
        {260, [](CTxList& list, Message& m) { return list.OnItemMsg260(m.a), int64_t(0); }},
        {261, [](CTxList& list, Message& m) { return list.OnItemMsg261(m.a), int64_t(0); }},
        {262, [](CTxList& list, Message& m) { return list.OnItemMsg262(m.a), int64_t(0); }},
        {263, [](CTxList& list, Message& m) { return list.OnItemFree(reinterpret_cast<Item*>(m.b)), int64_t(0); }},
        {264, [](CTxList& list, Message& m) { return list.OnItemInit(reinterpret_cast<Item**>(&m.b)), int64_t(0); }},
        {265, [](CTxList& list, Message& m) { return int64_t(list.OnItemQuery265(m.a)); }},
        {266, [](CTxList& list, Message& m) { return int64_t(list.OnItemQuery266(m.a)); }},
        {268, [](CTxList& list, Message& m) { return list.OnListSetup268(m.handle), int64_t(0); }},
        {270, [](CTxList& list, Message& m) { return list.OnListSetup270(m.handle), int64_t(0); }},
    };
    static constexpr Row kAuxMessages[] = {
        {257, [](CTxList& list, Message& m) { return int64_t(list.AuxItemFilter(m.a)); }},
        {260, [](CTxList& list, Message& m) { return int64_t(list.AuxItemMsg260(m.a)); }},
        {261, [](CTxList& list, Message& m) { return int64_t(list.AuxItemFilter(m.a)); }},
        {268, [](CTxList& list, Message& m) { return int64_t(list.AuxListSetup268(m.handle)); }},
        {270, [](CTxList& list, Message& m) { return int64_t(list.AuxListSetup270(m.handle)); }},
    };
    // clang-format on
};
