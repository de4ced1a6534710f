/*
 * Turns key presses in a transaction window into named host commands, and decides whether a click
 * or command resets the form. TxnHandleKey deals first with the keys that matter only inside a
 * field, then looks the key up in a table of shortcuts. It shares one test with the reset
 * functions: a transaction with initial values and no changes counts as untouched.
 */
#include "src/framework/transactionkeys.h"

#include <algorithm>

#include "host/books/commonkit/usercontact.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/keycodes.h"

namespace {

// A null transaction is not untouched, so callers need no test of their own.
bool IsUntouched(const CTransaction* transaction) {
    return transaction && transaction->GetInitValues() && !transaction->HasChanged();
}

bool IsInField(FormWinTag* window) {
    const FormObjTag* current = FormMgrGetCurObjHandle(FormWinGetMgrHandle(window));
    return current && current->type != ObjectType::kButton;
}

struct Shortcut {
    int16_t key;
    const char* command;
    std::initializer_list<TViewType> views;
    bool isOnlyForThese;  // else for all others
};
const Shortcut kShortcuts[] = {
    {326,
     "kxw:toggleprintlater",
     {TVIEW_CHECK, TVIEW_INVOICE, TVIEW_CASHSALE, TVIEW_CREDMEMO, TVIEW_PURCHORD, TVIEW_PAYCHECK,
      TVIEW_LIABCHECK, TVIEW_SALESORDER},
     true},
    {329, "kxw:spelling", {}, false},
    {331, "kxw:txnhistory", {TVIEW_PAYCHECK}, false},
    {336, "kxw:next", {}, false},
    {338, "kxw:prev", {}, false},
    {342, "kxw:print", {TVIEW_ITEMADJ}, false},
};

bool UseShortcut(int16_t key, TViewType view) {
    auto shortcut = std::ranges::find(kShortcuts, key, &Shortcut::key);
    if (shortcut == std::end(kShortcuts)) return false;
    bool isNamed = std::ranges::find(shortcut->views, view) != shortcut->views.end();
    // Key 331 in a paycheck is named but its flag is false, so it is left alone; an empty list
    // with false admits every view.
    if (isNamed != shortcut->isOnlyForThese) return false;
    int32_t result = ExecuteCommandInCurrentContext(shortcut->command);
    // The window of liability checks has no next one to offer and uses the key itself.
    return result >= 0 || view != TVIEW_LIABCHECK || shortcut->command != std::string_view("kxw:next");
}

}  // namespace

bool TxnHandleKey(FormWinTag* window, CTransaction* transaction, KeyEvenInfoTag* key) {
    constexpr int16_t kKeyDump = 290;
    if (IsInField(window)) {
        // Enter would save what nobody has looked at yet.
        if (*key->key == kKeyEnter && IsUntouched(transaction) && !PrefGetPrefHandle()->GetCrIsTab()) {
            KXeep(kBeepRefused);
            return true;
        }
        // The key is not consumed here. It goes on to the table, which has no row for 290, and so
        // comes back as false.
        if (*key->key == kKeyDump && transaction) transaction->DumpTransaction();
    }
    // Without a transaction the view is TVIEW_ANY, which no row names: 326 is refused, the other
    // shortcuts run.
    return UseShortcut(*key->key, transaction ? transaction->GetTViewType() : TVIEW_ANY);
}

ResetObjType ResetActionOf(int16_t objId, ResetActionStateType state, bool isUntouched) {
    // Stands before the untouched test because Revert must work after changes too.
    if (objId == kObjRevert) return kReset;
    if (!isUntouched) return kNoReset;
    if (objId == kObjPrevious) return kReset;
    if (objId != kObjNext) return kNoReset;
    if (state < kResetSilent) KXeep(kBeepRefused);
    return kResetRefused;
}

ResetObjType TxnHandleResetObj(CTransaction* transaction, int16_t objId, ResetActionStateType state) {
    return ResetActionOf(objId, state, IsUntouched(transaction));
}

ResetObjType TxnHandleNavBarResetObj(CTransaction* transaction, const char* command,
                                     ResetActionStateType state) {
    // A string_view must not be built from a null pointer.
    const std::string_view name = command ? command : "";
    if (name == "kxw:clear") return kReset;
    if (!IsUntouched(transaction)) return kNoReset;
    if (name == "kxw:prev") return kReset;
    if (name == "kxw:next" && state < kResetSilent) KXeep(kBeepRefused);
    return kNoReset;
}
