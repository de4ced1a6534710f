#pragma once
// The panel beside a transaction that tells the story of its customer or vendor. It is not built yet, and
// shows nothing.

class CTransactionForm;
struct FormMgrTag;

class NameHistorySubform {
  public:
    explicit NameHistorySubform(CTransactionForm*) {}
    virtual ~NameHistorySubform() = default;
    void OnCreate(FormMgrTag*) {}
    void SetTransactionChange() {}  // the window shows other data now
};
