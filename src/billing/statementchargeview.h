#pragma once
// Statement charges are entered in the register of a customer, not in a window of their own. This object
// answers for them wherever a kind of transaction is asked something.

#include "host/books/postingkernel/transview.h"

class StatementChargeView : public TransView {
  public:
    TViewType GetView() override { return TVIEW_STMTCHG; }
    void GetViewBitset(TViewBitset& views) override { views = TViewBitset(TVIEW_STMTCHG); }
    void GetFormResource(uint16_t* id, HINSTANCE* module) override;
    void GetViewName(char* text, int16_t length) override;
    void GetViewTitle(char* text, const TargType* line, int32_t which) override;
    int64_t OpenTransaction(TEditTag* edit, uint32_t recNum) override;
    bool GetDefaultAccount(SourceAccntOffer* offer, uint32_t* accntType, CAccnt* account) override;
    bool IsAccountAllowed(const CAccnt& account) override;
    bool OpensInRegister() override { return true; }
    bool AcceptsSign(const BalType&) override { return true; }
};
