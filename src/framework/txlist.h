#pragma once
// A live list of stored lines as an object: the library that keeps the list tells what happens to it, and
// each message becomes one operation. A form derives a class for its list, hands the two procedures over
// when it opens the list, with the object as reference value, and overrides what it needs. `Item` is a row.
//
// The messages have no names in that library, so the operations carry their numbers. A word is a pointer to
// what the library sends along with a line.

#include <cstdint>

#include "host/books/postingkernel/txlist.h"
#include "src/framework/eventtable.h"

template <class Item>
class CTxList {
  public:
    CTxList() = default;
    CTxList(const CTxList&) = delete;
    CTxList& operator=(const CTxList&) = delete;
    virtual ~CTxList() = default;

    static int64_t TxListProc(TxListTag* handle, TxListProcMsgTag message, int64_t a, int64_t b) {
        static constexpr EventTable kTable(kMessages);
        return Serve(kTable, handle, message, a, b);
    }
    // Only for lists that ask to be heard a second time.
    static int64_t TxListAuxProc(TxListTag* handle, TxListProcMsgTag message, int64_t a, int64_t b) {
        static constexpr EventTable kTable(kAuxMessages);
        return Serve(kTable, handle, message, a, b);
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
    virtual bool OnItemQuery265(int64_t line) { return OnItemMsg258(line), true; }
    virtual bool OnItemQuery266(int64_t line) { return OnItemMsg259(line), true; }

    virtual bool AuxItemFilter(int64_t) { return true; }
    virtual bool AuxItemMsg260(int64_t) { return true; }
    virtual bool AuxListSetup268(TxListTag*) { return true; }
    virtual bool AuxListSetup270(TxListTag*) { return true; }

  private:
    struct Message {
        CTxList& list;
        TxListTag* handle;
        int64_t a, b;
    };
    static int64_t Serve(const EventTable<Message>& table, TxListTag* handle, int32_t message, int64_t a,
                         int64_t b) {
        auto* list = static_cast<CTxList*>(TxListGetRefCon(handle));
        return list ? table.Serve(message, {*list, handle, a, b}) : 0;
    }

    using M = Message&;
    static constexpr EventRow<Message> kMessages[] = {
        {1, [](M m) { m.list.OnListMsg1(); }},
        {2, [](M m) { m.list.OnListMsg2(); }},
        {3, [](M m) { m.list.OnListMsg3(); }},
        {4, [](M m) { return m.list.OnListMsg4(); }},
        {257, [](M m) { m.list.OnItemMsg257(m.a); }},
        {258, [](M m) { m.list.OnItemMsg258(m.a); }},
        {259, [](M m) { m.list.OnItemMsg259(m.a); }},
        {260, [](M m) { m.list.OnItemMsg260(m.a); }},
        {261, [](M m) { m.list.OnItemMsg261(m.a); }},
        {262, [](M m) { m.list.OnItemMsg262(m.a); }},
        {263, [](M m) { m.list.OnItemFree(reinterpret_cast<Item*>(m.b)); }},
        {264, [](M m) { m.list.OnItemInit(reinterpret_cast<Item**>(&m.b)); }},
        {265, [](M m) { return m.list.OnItemQuery265(m.a); }},
        {266, [](M m) { return m.list.OnItemQuery266(m.a); }},
        {268, [](M m) { m.list.OnListSetup268(m.handle); }},
        {270, [](M m) { m.list.OnListSetup270(m.handle); }},
    };
    static constexpr EventRow<Message> kAuxMessages[] = {
        {257, [](M m) { return m.list.AuxItemFilter(m.a); }},
        {260, [](M m) { return m.list.AuxItemMsg260(m.a); }},
        {261, [](M m) { return m.list.AuxItemFilter(m.a); }},
        {268, [](M m) { m.list.AuxListSetup268(m.handle); }},
        {270, [](M m) { m.list.AuxListSetup270(m.handle); }},
    };
};
