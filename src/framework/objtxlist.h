#pragma once
// A live list of stored lines with an object for each row. `Row` is a CTxlObject with Init and UpdateItem;
// the list makes one when a line comes and releases it when the line goes. While the list is closed it has no
// rows.

#include "src/framework/txlist.h"

template <class Row>
class CObjTxList : public CTxList<ObjTxlItemTag> {
  public:
    ~CObjTxList() override { Close(); }

    HRESULT Open(TCritType& criteria) {
        Close();
        return CreateTxList(&criteria, &TxListProc, nullptr, nullptr, static_cast<CTxList*>(this),
                            sizeof(ObjTxlItemTag), 0, &m_list, nullptr);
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
    virtual void OnTxlItemAdd(Row&) {}
    virtual void OnTxlItemUpdate(Row& row, TxUpdateTag* update) { row.UpdateItem(update); }
    virtual void OnTxlItemDelete(uint32_t /*line*/) {}

  private:
    static TxUpdateTag* UpdateOf(int64_t word) { return reinterpret_cast<TxUpdateTag*>(word); }
    Row& RowOf(int64_t update) const { return *GetRow(int32_t(UpdateOf(update)->index)); }

    void OnItemInit(ObjTxlItemTag** item) override { (*item)->object = OnTxlItemAlloc(); }
    void OnItemFree(ObjTxlItemTag* item) override {
        auto* row = static_cast<Row*>(item->object);
        row->Unlock();  // a table may hold it a little longer
        row->Release();
    }
    void OnItemMsg261(int64_t update) override { RowOf(update).Init(UpdateOf(update)); }
    void OnItemMsg257(int64_t update) override {
        OnItemMsg261(update);
        OnTxlItemAdd(RowOf(update));
    }
    void OnItemMsg259(int64_t update) override { OnTxlItemUpdate(RowOf(update), UpdateOf(update)); }
    void OnItemMsg258(int64_t update) override { OnTxlItemDelete(UpdateOf(update)->recNum); }

    TxListTag* m_list = nullptr;
};
