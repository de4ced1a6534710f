#include "src/framework/transactionmenu.h"

#include <algorithm>

#include "host/apphost/application.h"
#include "host/catalogmodel/accnt.h"
#include "host/commandshell/menus.h"
#include "host/postingmodel/transaction.h"
#include "host/screenengine/formwindow.h"
#include "src/edit/edittrans.h"
#include "src/framework/memorising.h"
#include "src/framework/resultreporting.h"

namespace {

constexpr int32_t kRevert = 121, kNew = 133, kDelete = 135, kMemorize = 137;

// --- What each item does ---

struct MenuContext {
    FormWinTag* window;
    CTransaction* transaction;
    const CAccnt& account;
};

// What is paid or charged from another window begins there as an ordinary check or charge.
TViewType ViewOfNew(TViewType view) {
    if (view == TVIEW_BILLCHECK || view == TVIEW_SALESTAXPMT || view == TVIEW_PAYCHECK) return TVIEW_CHECK;
    return view == TVIEW_BILLCCARD ? TVIEW_CCARD : view;
}

bool OpenNew(const MenuContext& context) {
    EditTrans(0, 0, ViewOfNew(context.transaction->GetTViewType()), nullptr, kUseRegister);
    return true;
}

bool Delete(const MenuContext& context) {
    constexpr int32_t kBeforeDeletion = 9;
    CTransaction* transaction = context.transaction;
    if (transaction->GetEditState() == kEditNew) return true;
    if (transaction->GetRecNum() == 0) {
        FormWinUndoChanges(context.window);
        return true;
    }
    LockReturnInfoType info;
    HRESULT result = transaction->Record(kBeforeDeletion);
    if (SUCCEEDED(result)) result = transaction->Delete(&info);
    if (FAILED(result)) TxnHandleLockReturn(result, transaction, context.window, 0, &info, true);
    return true;
}

// It leaves the command to others as well.
bool Memorize(const MenuContext& context) {
    TxnMemorize(context.transaction);
    return false;
}

struct MenuRow {
    int32_t item;
    int16_t text;  // of the host's menu texts, with the kind of transaction
    bool (*isOffered)(const CTransaction& transaction);
    bool (*run)(const MenuContext& context);  // null: the program's own command does
};
bool Always(const CTransaction&) {
    return true;
}
bool WhenNotNew(const CTransaction& transaction) {
    return transaction.GetEditState() != kEditNew;
}
constexpr MenuRow kItems[] = {
    {kRevert, 0, &Always, nullptr},
    {kNew, 208, &Always, &OpenNew},
    {kDelete, 209, &WhenNotNew, &Delete},
    {kMemorize, 211, &Always, &Memorize},
};

}  // namespace

void TxnEnableTransCommands(CTransaction* transaction, SetMenuStateTag* state) {
    if (state->skip) return;
    char kindName[64] = "";
    transaction->GetView()->GetViewName(kindName, sizeof kindName);
    TxnEnableTransCommandsGivenTransName(transaction, state, kindName);
}

void TxnEnableTransCommandsGivenTransName(CTransaction* transaction, SetMenuStateTag* state,
                                          const char* kindName) {
    constexpr int16_t kClear = 262;
    for (const MenuRow& row : kItems) {
        if (row.text) MenuReplaceItem(GetKXWinInstance(), row.item, row.text, state->menu, true, kindName);
        if (row.isOffered(*transaction)) GlueEnableMenuItem(state->menu, row.item);
    }
    if (transaction->GetEditState() == kEditNew)
        MenuReplaceItem(GetKXWinInstance(), kRevert, kClear, state->menu, true, "");
}

bool TxnDoMenuCommand(int16_t command, FormWinTag* window, CTransaction* transaction, const CAccnt& account) {
    auto row = std::ranges::find(kItems, int32_t(command), &MenuRow::item);
    return row != std::end(kItems) && row->run && row->run({window, transaction, account});
}
