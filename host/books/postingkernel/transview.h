#pragma once
// What the edit engine asks about kinds of transaction that are not built in. Other libraries derive from it
// and hand an object over with TransViewRegister.

#include "host/ground/base/ids.h"
#include "host/ground/base/system.h"

class BalType;
class CAccnt;
class CName;
class TargType;
struct CNotifyDataEdListElementForUI;
struct TEditTag;

struct SourceAccntOffer {
    int16_t messageItem = 0;  // text that offers to make a new account; 0: no offer
    int16_t titleItem = 0;
    bool skipFrontWindow = false;
};

class TransView {
  public:
    virtual ~TransView() = default;

    virtual TViewType GetView() { return TVIEW_ANY; }
    virtual void GetViewBitset(TViewBitset&) {}
    virtual void GetFormResource(uint16_t* id, HINSTANCE* module);
    virtual void GetViewName(char* text, int16_t length);
    virtual void GetViewTitle(char* text, const TargType* line, int32_t which);  // type text of a line
    // Opens the window and takes the edit record over; answers the HWND.
    virtual int64_t OpenTransaction(TEditTag*, uint32_t /*recNum*/) { return 0; }

    // Default account and required type of a new transaction; false: declines.
    virtual bool GetDefaultAccount(SourceAccntOffer*, uint32_t* /*accntType*/, CAccnt*) { return false; }
    virtual bool IsAccountAllowed(const CAccnt&) { return false; }
    virtual bool RequiresSourceAccnt() { return true; }

    virtual bool OpensInRegister() { return false; }  // when the caller leaves it open

    // The transaction menu of its window
    virtual bool AllowsRegister() { return true; }
    virtual bool AllowsGotoTransfer() { return true; }  // to the account on the other side
    virtual bool AllowsNew() { return true; }
    virtual TViewType GetNewView() { return TVIEW_ANY; }  // another kind that opens as the new one
    virtual bool CanPrint() { return false; }
    virtual bool CanMemorize(TEditTag*) { return true; }
    virtual bool CanVoid(bool /*tell*/) { return true; }

    virtual bool AcceptsSign(const BalType&) { return false; }  // keeps the view when it is guessed
    virtual bool ComparesAllLines() { return false; }           // of a new transaction, for changes
    // Changes more when a list element was merged; true: changed something.
    virtual bool ChangeListElement(TEditTag*, const CNotifyDataEdListElementForUI*) { return false; }
    virtual int32_t GetCostOrRevenue(const TargType*, CName*) { return 0; }  // TargCostRevType

    virtual bool IsSale() { return false; }
    virtual bool IsInvoiceLike() { return false; }
    virtual bool IsPurchase() { return false; }
    virtual bool IsBillLike() { return false; }
    virtual bool PropagatesDocToSalesTax() { return false; }
    virtual bool HasPrintDoc() { return false; }
    virtual bool HasSalesTaxCharges() { return false; }
};
