/*
 * Turns the result codes of work on a transaction into messages for the user. TxnHandleLockReturn
 * explains locks and TxnHandleValidateReturn explains problems with payees and document numbers;
 * both also use TxnHandleReturn, which covers stock and the transaction's own error texts. True
 * means that the code is dealt with, false leaves it to the caller. Some messages are shown at
 * once, others are objects made with new, to which no pointer is kept here.
 */
#include "src/framework/resultreporting.h"

#include <algorithm>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/commonkit/locks.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/commonkit/switches.h"
#include "host/books/postingkernel/naming.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/postingmodel/transactionview.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/screenengine/delayedmessages.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/banklink/banklink.h"
#include "host/services/wageonline/wageonline.h"
#include "src/edit/tedit.h"
#include "src/edit/teditdeleterestart.h"
#include "src/framework/usageevents.h"
#include "src/inventorytools/negativeinventory.h"

namespace {

constexpr size_t kTextSize = 2048;

bool IsHtml(HRESULT code) {
    // Both ends belong to the range.
    return code >= kErrFirstHtml && code <= kErrLastHtml;
}

// --- Stock ---

Util::TString SiteQuantityLine(const SiteQuantityRecord& record) {
    constexpr int16_t kItemSiteQuantities = 2919;
    Util::TString line;
    line.Format(HostText(kTextsWarnings, kItemSiteQuantities), CItem(record.item).GetQualifiedName().c_str(),
                CSite(record.site).GetQualifiedName().c_str(), Money2Str(record.first).c_str(),
                Money2Str(record.second).c_str());
    return line;
}

void WarnOfSiteQuantities(const std::vector<SiteQuantityRecord>& records) {
    constexpr size_t kShown = 5;
    Util::TString text;
    // At most five lines are shown: of eight records the last three are left out, with no hint
    // that there are more.
    for (size_t n = 0; n < std::min(records.size(), kShown); ++n) {
        if (n > 0) text += "\n";
        text += SiteQuantityLine(records[n]);
    }
    new DelayedWarnMsg(text);
}

// --- The transaction's own texts ---

void ShowText(HRESULT code, const char* text, FormWinTag* window, int16_t object) {
    // The order of the tests matters. A given object decides first, then an empty text ends the
    // function before a message without words is made. Without a window the text is shown
    // directly; with one, a message object is made, as HTML or plain according to the code.
    if (object != 0) {
        FormWinWarnMsg(GetKXWinInstance(), window, object, kTextsWarnings, text);
    } else if (*text == 0) {
        return;
    } else if (!window) {
        KXWarnMsgO(0, KX_HERE, text, IsHtml(code));
    } else if (IsHtml(code)) {
        new DelayedWarnMsgHTML(text);
    } else {
        new DelayedWarnMsg(text);
    }
}

// --- Document numbers ---

void TrackUsedNumber(TViewType view) {
    constexpr int32_t kEvent = 242;
    // Only cash sales are tracked, and only while the feature is switched on.
    if (view != TVIEW_CASHSALE || !KillSwitchHelper::IsFeatureEnabled("DUP_SALES_RECEIPT", "Enabled")) return;
    TrackUsage([] {
        CKXPersistentHeader* header = CKXPersistentHeader::GetInstance();
        Util::TString text;
        text.Format(
            "Feature=Tracking duplicate document number check for sales receipt in MU mode, "
            "Company_Guid=%s",
            header ? header->GetKXCompanyFileGUID().c_str() : "");
        text += "MessageBox=WarningForDuplicateDocNumber";
        if (UsageTracker* tracker = UsageEventsGetTracker()) tracker->RecordText(kEvent, text, 0);
    });
}

void TellUsedNumber(CTransaction* transaction) {
    constexpr int16_t kNumberUsed = 24, kGiveAnother = 25;
    constexpr int32_t kMessage = 15135;
    char kind[64] = "";
    transaction->GetView()->GetViewName(kind, sizeof kind);
    ActMsgText texts;
    Util::CopyText(texts.main, FilledText(kTextsWarnings, kNumberUsed, kind, transaction->GetDocNum()));
    // The name of the view is folded here because it is used a second time, in another text, while
    // the first text takes it as it is.
    Util::CopyText(texts.second, FilledText(kTextsWarnings, kGiveAnother, Util::FoldCase(kind).c_str()));
    KXActionMessageO(0, KX_HERE, GetKXWinInstance(), kMessage, &texts, false);
    TrackUsedNumber(transaction->GetTViewType());
}

// --- Locks ---

// The window shows the stored transaction at once; the user hears why when it does.
void TakeUpChanged(CTransaction* transaction, FormWinTag* window) {
    TEditTag* edit = transaction->GetTEditHandle();
    // Without an edit record there is nothing to describe or to clear, so a general message has to
    // do and the window is not restarted from here.
    if (!edit) {
        new TEditChangedRestartGeneralAppMsg(window);
        return;
    }
    // The description is read from oldT, so the message is made before the buffer is cleared and
    // the window restarts.
    new TEditChangedRestartAppMsg(window, edit->view, DescribeTransaction(*edit->oldT));
    TEditClearBuffer(edit);
    if (window) FormWinRestart(window);
}

void TellLock(const LockReturnInfoType& lock, CTransaction* transaction, FormWinTag* window,
              bool restartLater) {
    TViewType view = transaction->GetTViewType();
    const TEditTag* edit = transaction->GetTEditHandle();
    // Only a stored transaction is described; for a new one, or without an edit record, the
    // description stays empty.
    const Util::TString what = edit && transaction->GetRecNum() ? DescribeTransaction(*edit->oldT) : "";
    if (lock.state == kLockInUse) {
        MU_TransInUseMsg(WhoHasTheLock(lock), view, what).ShowMessage();
    } else if (lock.state == kLockChanged) {
        // With restartLater the window takes up the stored version; without it the user only gets
        // the message, and the window is left to the caller.
        restartLater ? TakeUpChanged(transaction, window) : MU_TransChangedMsg(view, what).ShowMessage();
    } else if (lock.state == kLockDeleted && restartLater) {
        new TEditDeletedAppMsg(window, transaction->GetTEditHandle(), view);
    } else if (lock.state == kLockDeleted) {
        MU_TransDeletedMsg(view, kDeletedWindowMovesOn, what).ShowMessage();
    }
}

}  // namespace

bool TxnHandleReturn(HRESULT code, CTransaction* transaction, FormWinTag* window, int16_t object) {
    if (!transaction) return false;
    // The two stock codes have their own messages, built from records in the transaction, and so
    // never reach GetErrorText.
    if (code == kErrNegativeInventory) {
        new NegativeInventoryDelayedMessage(transaction->GetNegativeInventoryTargets());
        return true;
    }
    if (code == kErrSiteQuantities) {
        WarnOfSiteQuantities(transaction->GetSiteQuantityRecords());
        return true;
    }
    char text[kTextSize] = "";
    // False here means that the transaction has no text for the code, and the caller has to deal
    // with it. An empty text that was found still counts as dealt with, though ShowText may show
    // nothing.
    if (!transaction->GetErrorText(code, text)) return false;
    ShowText(code, text, window, object);
    return true;
}

bool TxnHandleValidateReturn(HRESULT code, CTransaction* transaction, FormWinTag* window, int16_t object) {
    // The transaction's own texts go first; the payroll service is asked only if they did not
    // settle the code. It is asked even without a transaction, which is why the null test comes
    // after.
    if (TxnHandleReturn(code, transaction, window, object) || HandlePayrollServiceErrors(code)) return true;
    if (!transaction) return false;
    switch (code) {
        case kErrPayeeAddress:
            PayeeAddrIsISC(transaction->GetName(), nullptr, true);
            return true;
        case kErrPayeeIncomplete:
        case kErrPayeeNotPayable:
            MakePayeeValid(window, transaction->GetName(), true);
            return true;
        case kErrNumberUsed:
            TellUsedNumber(transaction);
            return false;  // all the same: some callers then let another number be tried
        default:
            return false;
    }
}

bool TxnHandleLockReturn(HRESULT code, CTransaction* transaction, FormWinTag* window, int16_t object,
                         const LockReturnInfoType* lock, bool restartLater) {
    // For these two codes the user has been told already, so a second message is avoided and the
    // code counts as dealt with.
    if (code == kErrTold || code == kErrToldBefore) return true;
    bool isLock = code == kErrLockFailed || code == kErrSaveLockFailed;
    // The states kLockFailed and kLockGranted do not say who or what stood in the way. So
    // kErrSaveLockFailed with kLockInUse goes to TellLock, but with kLockFailed it goes to
    // TxnHandleReturn for a general text.
    bool hasReason = lock && lock->state != kLockFailed && lock->state != kLockGranted;
    if (!isLock || !hasReason || !transaction) return TxnHandleReturn(code, transaction, window, object);
    TellLock(*lock, transaction, window, restartLater);
    return true;
}
