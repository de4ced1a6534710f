/*
 * Answers the register interface without a register window. A valid account goes on to
 * ShowRegister; the other methods that give a HWND tell the user and answer null, and the rest
 * answer null or zero without a message. The constant at the end ties the class to the factory
 * key, under which other code asks for the interface.
 */
#include "host/books/catalogmodel/accnt.h"
#include "host/books/postingkernel/targtype.h"
#include "host/ground/baseruntime/companions.h"
#include "host/ground/baseruntime/ops.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/ledgerviews/ledgerviews_functionsinterface.h"
#include "host/services/tabulate/reports.h"

namespace {

HWND NoRegister() {
    KXInfoMsgO(0, KX_HERE, kInfoNoRegister);
    return nullptr;
}

struct LedgerViews : LedgerViews_FunctionsInterface {
    HWND GoToRegister(const CAccnt& account, const TargType& line, uint8_t, uint8_t, uint16_t,
                      int64_t) override {
        // An account that isn't valid gets the message instead. Of the line just its master number
        // is passed on; the remaining arguments have no effect.
        return account.IsValid() ? ShowRegister(account, line.GetMasterRecNum()) : NoRegister();
    }
    int32_t GetRegisterProc(uint32_t, uint8_t, uint32_t) override { return 0; }
    HWND EditTransCustomerRegister(TViewType, const CName&) override { return NoRegister(); }
    HWND EditStatementCharge(const CAccnt&, int64_t, const TargType&, int64_t, uint32_t) override {
        return NoRegister();
    }
    HWND OpenStatementCharges(TEditTag*) override { return NoRegister(); }

    // Only called for an open register, of which there is none.
    TEditTag* GetExpenseTableState(void*, int64_t) override { return nullptr; }
    FormWinTag* GetExpenseTableOwner(void*) override { return nullptr; }
    uint8_t CheckExpenseRow(TEditTag*, int64_t) override { return 0; }
    int64_t AddExpensesRegister(FormWinTag*) override { return 0; }
};

const Companion<LedgerViews_FunctionsInterface, LedgerViews> kRegistered(kLedgerViewsFactory);

}  // namespace
