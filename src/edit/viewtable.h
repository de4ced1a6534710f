#pragma once
// Which window shows a transaction of a kind, which right it takes, and how the window opens: one table of
// the kinds that are built in. Other libraries add theirs by registering an object that answers for the kind;
// it goes before the table.

#include "host/books/hostservices/permissions.h"
#include "host/ground/base/ids.h"
#include "host/ground/base/system.h"

class TargType;
class TEditInitValueInfo;
class TransactionFormDataSource;
class TransView;
struct TEditTag;

ProgramFeature TViewToFeature(TViewType view);  // 0: none
// `line` of the transaction, if there is one: some kinds have several layouts.
void TViewToForm(TViewType view, uint16_t* layout, HINSTANCE* module, const TargType* line = nullptr);
void TViewToName(char* text, int16_t length, TViewType view);

bool TransViewRegister(TViewType view, TransView* pTransView);  // takes the object over
TransView* GetPTransView(int16_t view);                         // null: none is registered
void FreeTransViews();

// Makes the window of a new opening. The record is handed over, whether a window results or not.
struct ViewOpening {
    TEditTag* edit;
    uint32_t recNum;  // 0: a new transaction
    TViewType view;
    int32_t extra;                         // of the command that asked for it
    const TEditInitValueInfo* initValues;  // null: none
    TransactionFormDataSource* source;     // null: none
};
HWND OpenViewWindow(const ViewOpening& opening);
