/*
 * Narrows what fields and cells offer by hanging filters on them, and gathers small steps that
 * stock windows share: showing and enabling columns, sizing the number list, telling of a failed
 * lock, saving in place. Nothing is kept here between calls; what is set lives in the field, table
 * or form passed in. The functions for sites and bins remove a filter by its kind before adding
 * another, so that a parent filter and a proposal can narrow the same field together.
 */
#include "src/inventory/stockwindows.h"

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/filters.h"
#include "host/books/commonkit/locks.h"
#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/delayedmessages.h"
#include "host/screen/screenengine/enginetexts.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/proposalfilter.h"
#include "src/framework/resultreporting.h"
#include "src/framework/transactionform.h"

// --- Sites and bins ---

void OfferSitesOnly(FormObjTag* field) {
    if (!field) return;
    FOEditRemoveFilter(field, kSubLevelFilter);
    FOEditAddFilter(field, new SubLevelFilter(GetSiteListPtr(), 0));
}

void OfferBinsOf(FormObjTag* field, const CSite& site) {
    if (!field || site.IsNotValid()) return;
    FOEditRemoveFilter(field, kParentFilter);
    FOEditAddFilter(field, new ParentFilter(GetSiteListPtr(), site.GetRecNum()));
}

// As long as no bin holds any, all of them are offered. Another one can always be typed.
BinMap OfferBinsHolding(FormObjTag* field, const CItem& item, const CSite& site,
                        const Util::TString& numbers) {
    BinMap bins;
    if (site.IsValid()) SerialNumberQueries::GetRSBList(item, site, numbers, bins);
    // Without a field the bins are still answered, so a caller can ask for them alone.
    if (!field) return bins;
    // Goes before the test for empty: otherwise a field would keep the bins of the item it was
    // last narrowed to.
    FOEditRemoveFilter(field, ProposalFilter::kKind);
    if (bins.empty()) return bins;
    auto* filter = new ProposalFilter;
    for (const auto& [bin, quantity] : bins) filter->AddRecNumToList(bin);
    FOEditAddFilter(field, filter);
    return bins;
}

// --- Labels and columns ---

Util::TString AsLabel(Util::TString name) {
    // A single & marks the next character as a key, so R&D is handed on as R&&D to show as R&D.
    name.Replace("&", "&&", Util::kExactCase);
    return name;
}

// The test is a plain function pointer, so a lambda passed here can't capture anything. It runs
// whenever the filter is asked about an element, not once beforehand.
void OfferItems(FormObjTag* cell, bool (*isOffered)(const CItem& item)) {
    struct Offered : ProposalFilter {
        bool (*test)(const CItem&) = nullptr;
        bool ElementIn(const CAbstractEdListElement& element) const override {
            return test(CItem(element.GetRecNum()));
        }
    };
    auto* filter = new Offered;
    filter->test = isOffered;
    FOEditAddFilter(cell, filter);
}
void OfferStockItems(FormObjTag* cell) {
    OfferItems(cell, [](const CItem& item) { return item.IsInventoryOrAssembly(); });
}

CClass DealWithInactiveElements(const CClass& given) {
    const bool isInactive = given.IsValid() && given.GetIsHidden();
    // The question is put only for a valid, hidden class. An active or an empty one comes back as
    // given, and a no answers an empty class.
    return !isInactive || AskEngine(kTextUseInactive, given.GetName()) ? given : CClass();
}

void ShowColumn(TevraTableTag* table, int16_t column, bool isShown) {
    isShown ? TableShowColumn(table, column, 0) : TableHideColumn(table, column, 0);
}
void EnableColumn(TevraTableTag* table, int16_t column, bool isEnabled) {
    isEnabled ? TableEnableColumn(table, column) : TableDisableColumn(table, column, 0);
}

bool TracksNumbers() {
    return NumberPrefs().GetSerialNumberTracking() || NumberPrefs().GetLotNumberTracking();
}

int16_t WidthOfNumberList(bool hasDates) {
    // Lots are asked about first, as they need the wider list: 500 with dates, 350 without. Serial
    // numbers alone take 350 or 250, and with neither tracked the width is 0.
    if (NumberPrefs().GetLotNumberTracking()) return hasDates ? 500 : 350;
    return !TracksNumbers() ? 0 : hasDates ? 350 : 250;
}
// The caller's array needs room for at least two stops.
void PutTabStopsOfNumberList(int16_t* stops) {
    constexpr int16_t kSecondColumn = 180, kThirdColumn = 290;
    stops[0] = kSecondColumn;
    stops[1] = kThirdColumn;
}

// --- Locks ---

void TellItemNotLocked(const CItem& item, const LockReturnInfoType& info) {
    // A refused lock ends here without a message. One in use names its holder, and other states
    // get the general text with the item's name.
    if (info.state == kLockRefused) return;
    if (info.state == kLockInUse) {
        new DelayedEdListInUseMsg(WhoHasTheLock(info), kItemList, 0);
        return;
    }
    Util::TString text;
    text.FormatParams(HostText(kTextsMultiUser, kMuElementNotLocked), item.GetQualifiedName());
    new DelayedWarnMsg(text);
}

// --- Checking and saving ---

HRESULT SaveInPlaceAsByButton(CTransactionForm& form, FormQueryCloseActionType* answer) {
    constexpr int32_t kRefused = -1, kDropped = 0;
    *answer = kNotAsked;
    // Comes before the question whether the form is dirty, so that a change still in the current
    // field is counted.
    if (!FormWinValidateCurObj(form.GetHFormWin())) return kErrFailure;
    if (!form.OnIsFormDirty()) return kOk;
    const int32_t outcome = FormMgrSaveNStay(form.GetFormMgr());
    *answer = outcome == kRefused ? kStay : outcome == kDropped ? kLeaveWithoutRecording : kGoAhead;
    // A dropped save is still a success for a transaction that has a record number. One that was
    // never recorded fails, though its answer is to leave without recording.
    return outcome != kRefused && form.GetTransaction()->GetRecNum() ? kOk : kErrFailure;
}

TargType* StoredLineOfRow(CTransaction& transaction, int64_t row) {
    const TransTag* stored = transaction.GetTEditHandle()->oldT;
    // Rows count from 0 and stored targets from 1, so row 0 is target 1.
    return transaction.GetRecNum() && stored ? stored->GetTarget(int32_t(row) + 1) : nullptr;
}
