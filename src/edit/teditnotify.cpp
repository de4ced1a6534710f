/*
 * Keeps an open edit window in step with notifications about list elements, item accounts and its
 * own transaction. The functions change the lines of the record directly and invalidate what has
 * to be drawn again; when the window can no longer show its transaction, they restart or abort it.
 * A merge and an item's new account are applied to both the present and the old copy, since
 * TEditHasChanged would otherwise take them for edits of the user.
 */
#include "src/edit/teditnotify.h"

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/payitem.h"
#include "host/books/catalogmodel/paymeth.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/transview.h"
#include "host/books/recordelements/edlistnotify.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/edit/tedit.h"
#include "src/edit/teditdeleterestart.h"
#include "src/edit/viewpredicates.h"
#include "src/edit/viewtable.h"

namespace {

void Redraw(FormWinTag* window) {
    FormMgrInval(FormWinGetMgrHandle(window));
    FormWinInvalObj(window, FormWinGetCurObj(window), 0, 0);
}

// --- Merges ---

// The transaction is now with another name, and goes to its address.
void TakeAddresses(MasterType& master, const CName& name, TViewType view) {
    for (int32_t line = 0; line < kAddressLines; ++line) {
        master.SetAddr(line, name.GetAddrOnForms(line));
        // A purchase order keeps the shipping address it has; only its ordinary address follows
        // the name.
        if (view != TVIEW_PURCHORD) master.SetShipAddr(line, name.GetShipAddr(line));
    }
}

bool PutHeir(TransTag* trans, const CAbstractEdListElement& old, const CAbstractEdListElement& heir,
             TViewType view) {
    // Asked before ReplaceElement, after which the first line no longer names the old element.
    bool isPayee = trans->GetTarget(0)->GetName() == old;
    for (int32_t n = 0; TargType* line = trans->GetTarget(n); ++n) {
        // The account of a pay item is also set before the replacement, while the line can still
        // be recognised by the old element. It comes from the heir.
        if (line->GetPayItem() == old) line->SetAccnt(CCPayItem(heir.GetRecNum()).GetLiabilityAccount());
    }
    if (!trans->ReplaceElement(old, heir.GetRecNum())) return false;
    // GetName gives the heir by now, so these are the heir's addresses.
    if (isPayee) TakeAddresses(*trans->GetMaster(), trans->GetTarget(0)->GetName(), view);
    return true;
}

}  // namespace

bool TEditDefEdListOnNotify(FormWinTag* window, TEditTag* edit, const CNotifyDataEdListElementForUI* data) {
    if (data->kind != kEdListMerged || !edit) return false;
    bool isNamed = false;
    if (data->element && data->replacement) {
        // The |= always evaluates its right side. With || the old copy would be skipped as soon as
        // the present one had named the element, and the two would differ.
        isNamed |= PutHeir(edit->t, *data->element, *data->replacement, edit->view);
        isNamed |= PutHeir(edit->oldT, *data->element, *data->replacement, edit->view);
    }
    TransView* registered = GetPTransView(int16_t(edit->view));
    isNamed |= registered && registered->ChangeListElement(edit, data);
    if (isNamed) Redraw(window);
    // True means that the merge was dealt with, even when this transaction does not name the
    // element and nothing was redrawn.
    return true;
}

// --- Another account of an item ---

void TEditDefItemAccntOnNotify(TEditTag* edit, const CNotifyDataItemAccntChanged* data) {
    if (edit->type != kEditStored) return;
    // Both flags may be set at once. With only kIncome set, a sale line of the item takes the new
    // account and a purchase line keeps its own.
    bool ofSales = data->flags & data->kIncome, ofPurchases = data->flags & data->kExpense;
    for (TransTag* trans : {edit->t, edit->oldT}) {
        for (int32_t n = 0; TargType* line = trans->GetTarget(n); ++n) {
            bool follows = (ofSales && line->GetIsSale()) || (ofPurchases && line->GetIsPurchase());
            if (follows && line->GetItem() == *data->item) line->SetAccnt(*data->account);
        }
    }
}

// --- The same transaction, saved or deleted elsewhere ---

namespace {

void ShowChanged(FormWinTag* window, TEditTag* edit, const CNotifyDataTransChanged& data) {
    // Only kTransChanged can close the window here. It must bring the record that was saved, whose
    // view is compared with this one.
    bool isOtherKindNow = data.kind == kTransChanged && data.edit && data.edit->view != edit->view;
    if (isOtherKindNow) {
        FormWinAbort(window);
    } else {
        // Emptied before the restart, so that the outdated lines do not count as the window's
        // content any more.
        TEditClearBuffer(edit);
        FormWinRestart(window);
    }
}

}  // namespace

uint8_t TEditDefTransOnNotify(FormWinTag* window, TEditTag* edit, const CNotifyDataTransChanged* data) {
    // A record that caused the notification itself must not react to it, or it would restart its
    // own window after saving.
    if (data->edit == edit || data->recNum != edit->t->GetMaster()->GetRecNum()) return 0;
    // Handled before the tests below, so a deletion also reaches records that ignore changes or
    // are not of type kEditStored.
    if (data->kind == kTransDeleted) {
        TEditHearDeleted(window, edit);
        return 1;
    }
    bool isChange = data->kind == kTransChanged || data->kind == kTransChangedToo;
    if (!isChange || edit->type != kEditStored || (edit->bits.word2 & TEditBits::kIgnoreChanges)) return 0;
    ShowChanged(window, edit, *data);
    return 1;
}

// --- Line tables ---

namespace {

CAccnt AccountOfItem(const CItem& item, TViewType view, const CAccnt& present) {
    if (TEditViewIsSale(view)) return item.GetPostAccnt();
    // A view that is neither sale nor purchase keeps the account already on the line.
    return TEditViewIsPurchase(view) ? item.GetAccntForPurchases() : present;
}

}  // namespace

bool TEditEdListChanged(FormWinTag* window, int16_t table, TEditTag* edit,
                        const CNotifyDataEdListElementForUI* data) {
    const CAbstractEdListElement* element = data->element;
    // Replaces the element by itself, under the same record number. False means that this
    // transaction does not name it, so there is nothing to update.
    if (!element || !edit->t->ReplaceElement(*element, element->GetRecNum())) return false;
    // Only a new transaction outside multi-user mode takes over the item's account; otherwise the
    // lines keep theirs.
    bool followsItem = edit->type == kEditNew && !MultiUserMode();
    for (int32_t n = 0; TargType* line = edit->t->GetTarget(n); ++n) {
        if (followsItem && line->GetItem() == *element)
            line->SetAccnt(AccountOfItem(line->GetItem(), edit->view, line->GetAccnt()));
    }
    FormWinInvalObj(window, table, 0, 0);
    return true;
}

namespace {

// The members of a group were shown by its own line, and now stand for themselves.
void FreeGroupMembers(TransTag* trans, int32_t group) {
    for (int32_t n = group + 1; TargType* line = trans->GetTarget(n); ++n) {
        if (line->GetItem().GetType() == KxEnumerations::kItemGroupEnd) {
            line->SetItem(CItem());
            line->SetAllAmounts(BalType_ZERO_DOLLAR);
            line->SetStrMemo("");
            return;
        }
        line->SetDontPrintTarg(false);
    }
}

}  // namespace

void TEditEdListDeleted(FormWinTag* window, int16_t table, TEditTag* edit,
                        const CNotifyDataEdListElementForUI* data) {
    if (!data->element) return;
    const CAbstractEdListElement& element = *data->element;
    // Without its source account the transaction cannot go on, so the window closes before any
    // line is touched.
    if (edit->t->GetTarget(0)->GetAccnt() == element) return FormWinAbort(window);
    // The old view is compared with the item type plus one, not with the type itself.
    bool isGroup = data->listType == kItemList && data->oldView == KxEnumerations::kItemGroup + 1;
    // This loop must run before ReplaceElement, which takes the element out of the lines by which
    // it finds them.
    for (int32_t n = 0; TargType* line = edit->t->GetTarget(n); ++n) {
        if (!(line->GetItem() == element)) continue;
        line->SetAccnt(CAccnt());
        if (isGroup) FreeGroupMembers(edit->t, n);
    }
    // Record number 0 leaves the lines without an element. The table is redrawn only if one of
    // them named it.
    if (edit->t->ReplaceElement(element, 0)) FormWinInvalObj(window, table, 0, 0);
}
