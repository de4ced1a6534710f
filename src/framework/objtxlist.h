#pragma once
// A live list of stored lines with an object for each row. `Row` is a CTxlObject with Init and UpdateItem;
// the list makes one when a line comes and releases it when the line goes. While the list is closed it has no
// rows.

#include <utility>

#include "host/books/postingkernel/txlist.h"

template <class Row>
class CObjTxList {
  public:
    CObjTxList() = default;
    CObjTxList(const CObjTxList&) = delete;
    CObjTxList& operator=(const CObjTxList&) = delete;
    virtual ~CObjTxList() { Close(); }

    HRESULT Open(TCritType& criteria) {
        Close();
        return CreateTxList(&criteria, &TxListProc, nullptr, nullptr, this, sizeof(ObjTxlItemTag), 0, &m_list,
                            nullptr);
    }
    void Close() { CloseTxList(std::exchange(m_list, nullptr)); }
    bool IsOpen() const { return m_list != nullptr; }
    TxListTag* GetHandle() const { return m_list; }

    int32_t GetCount() const { return m_list ? m_list->GetCount() : 0; }
    ObjTxlItemTag* GetItem(int32_t index) const {
        return m_list ? static_cast<ObjTxlItemTag*>(m_list->GetRow(index)) : nullptr;
    }
    Row* GetRow(int32_t index) const {  // null: there is none
        const ObjTxlItemTag* item = GetItem(index);
        return item ? static_cast<Row*>(item->object) : nullptr;
    }
    int32_t IndexOf(uint32_t line) const { return m_list ? m_list->IndexOf(line) : -1; }
    Row* Find(uint32_t line) const { return GetRow(IndexOf(line)); }

    // for (Row& row : list)
    struct Iterator {
        const CObjTxList& list;
        int32_t index;
        Row& operator*() const { return *list.GetRow(index); }
        void operator++() { ++index; }
        bool operator!=(const Iterator&) const { return index < list.GetCount(); }
    };
    Iterator begin() const { return {*this, 0}; }
    Iterator end() const { return {*this, 0}; }

  protected:
    virtual Row* OnTxlItemAlloc() = 0;
    // What happens after the list was filled.
    virtual void OnTxlItemAdd(Row& row) = 0;
    virtual void OnTxlItemUpdate(Row& row, TxUpdateTag* update) = 0;
    virtual void OnTxlItemDelete(uint32_t line) = 0;

  private:
    static int64_t TxListProc(TxListTag* handle, TxListProcMsgTag message, int64_t a, int64_t b) {
        static_cast<CObjTxList*>(TxListGetRefCon(handle))->Hear(message, a, b);
        return 0;
    }
    void Hear(TxListProcMsgTag message, int64_t a, int64_t b) {
        auto* update = reinterpret_cast<TxUpdateTag*>(a);
        auto* item = reinterpret_cast<ObjTxlItemTag*>(b);
        if (message == kTxListNewRow) item->object = OnTxlItemAlloc();
        if (message == kTxListFilled || message == kTxListAdded) RowOf(*update).Init(update);
        if (message == kTxListAdded) OnTxlItemAdd(RowOf(*update));
        if (message == kTxListChanged) OnTxlItemUpdate(RowOf(*update), update);
        if (message == kTxListRemoved) OnTxlItemDelete(update->recNum);
        if (message == kTxListFreeRow) Free(static_cast<Row*>(item->object));
    }
    Row& RowOf(const TxUpdateTag& update) const { return *GetRow(int32_t(update.index)); }
    static void Free(Row* row) {
        row->Unlock();  // a table may hold it a little longer
        row->Release();
    }

    TxListTag* m_list = nullptr;
};
