// Saving an adjustment: its rows become lines, in one pass just before it is locked.

#include <algorithm>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/proposals.h"
#include "host/books/postingkernel/serialnumbers.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/storesettings/dbpreferences.h"
#include "host/documents/postingmodel/serialnumberqueries.h"
#include "host/screen/hostresources/filledtext.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/approvals.h"
#include "src/framework/confirmingedits.h"
#include "src/framework/notifications.h"
#include "src/framework/resultreporting.h"
#include "src/inventory/itemupd.h"
#include "src/inventory/stockwindows.h"

namespace {

constexpr int16_t kTexts = 6450, kLineMemo = 1, kSignsDiffer = 3, kNoneIsLeft = 4, kWithoutBin = 5;

// Of those numbers the ones that lie at the site in no bin. A line names one lot, so of several it is none.
Util::TString NumbersInNoBin(const CItem& item, const CSite& site, const Util::TString& numbers) {
    std::vector<SNForSale> there;
    SerialNumberQueries::GetAvailableSNList(std::to_string(item.GetRecNum()).c_str(),
                                            std::to_string(site.GetRecNum()).c_str(), "0", "%", there);
    // A set, so that a number counted in two bins is named once.
    std::set<Util::TString> found;
    for (const Util::TString& number : SplitNumbers(numbers)) {
        if (std::ranges::find(there, number, &SNForSale::number) != there.end()) found.insert(number);
    }
    Util::TString text;
    // With lots A and B found, the text stays empty; where lots are not tracked it becomes "A, B".
    if (found.size() > 1 && NumberPrefs().GetLotNumberTracking()) return text;
    for (const Util::TString& number : found) text += Util::TString(text.IsEmpty() ? "" : ", ") + number;
    return text;
}

}  // namespace

// The differences that he is asked about are recorded, whatever others sell while he reads the question.
bool CInventoryAdjustForm::OnPreLockValidate() {
    m_doNotUpdate = true;
    // The order matters: the rows are checked and confirmed first, then written to lines, and only
    // then does the base class judge the transaction. The first refusal stops the rest.
    const bool isAccepted =
        PreLockValidateForm() && PreLockBuildTransaction() && CTransactionForm::OnPreLockValidate();
    m_doNotUpdate = false;
    // Only a refused save catches up with the stock. After an accepted one the row figures must
    // stay as they were confirmed.
    if (!isAccepted && MultiUserMode()) FollowOthers();
    return isAccepted;
}

// --- Checks ---

bool CInventoryAdjustForm::PreLockValidateForm() {
    if (!ValidateHeader() || !ConfirmChangedStock()) return false;
    // Comes after the confirmation, so the rows added here are not among the confirmed ones, but
    // before ValidateRows, which checks them like the others.
    TakeUpWhatLayInNoBin();
    return ValidateRows() && OnIsEditable(nullptr);
}

bool CInventoryAdjustForm::ValidateHeader() {
    constexpr auto kWholeAdjustment = ApproveUITransChangedFields(11);
    constexpr int16_t kNoAccount = 27;
    // The adjustment as a whole is approved before its account and date are read, and a failure
    // ends the check there.
    if (ApproveUITransChanged(kWholeAdjustment).ApproveAll().Failed()) return false;
    if (Adjustment().GetAccount().IsNotValid()) {
        FormWinWarnMsg(GetKXWinInstance(), GetHFormWin(), kAccount, kTextsWarnings, kNoAccount);
        return false;
    }
    DateType32 date = Adjustment().GetDate();
    NotifyTabrixUIActivity(kFormInfoDate, &date).NotifyAll();
    return true;
}

// The differences were worked out from what the rows show, and a new value was meant for what there was then.
bool CInventoryAdjustForm::ConfirmChangedStock() {
    constexpr int16_t kQuestions = 2100, kTitle = 151, kText = 152;
    const AdjustmentHeader header = Header();
    Util::TString names;
    m_confirmed.clear();
    for (const auto& row : m_tableRows) {
        const bool isOutdated = row->IsOutdated(header);
        // Rows that would change nothing in their line need no answer, unless a typed figure was
        // meant for another stock.
        if (row->item.IsNotValid() || !(isOutdated || row->DiffersFromLine(header))) continue;
        row->changed = {};  // he is asked once
        // The stock is looked up again in a copy, so the row goes on showing what the differences
        // were worked out from until the user has answered.
        Row now = *row;
        now.RefreshFromItem(header);
        // This copy carries the stock that the user agrees to, and ProposalOfConfirmed later hands
        // it to the save. With a single user the list stays empty.
        if (MultiUserMode()) m_confirmed.push_back(now);
        if (isOutdated || now.onHand != row->onHand || now.onHandThere != row->onHandThere ||
            now.value != row->value)
            AddName(names, row->item.GetName());
    }
    if (names.IsEmpty()) return true;
    Util::TString text;
    text.FormatParams(HostText(kQuestions, kText), names);
    // Yes keeps the differences. If 7 was typed when 10 were there, -3 is recorded even though
    // only 8 are left, which makes 5. No brings the table up to date and stops the save, so that
    // the user can look at it again.
    if (MessageContextContainer(__FILE__, __LINE__, __func__)
            .YesNoMsgO(GetKXWinInstance(), kQuestions, kTitle, text, 0))
        return true;
    UpdateTableQuantities();
    return false;
}

Proposal CInventoryAdjustForm::ProposalOfConfirmed() const {
    std::vector<ProposedAmount> amounts;
    for (const Row& row : m_confirmed) {
        // Two figures for each row, on hand and then value. The function below has to return them
        // in the same order and number, or they no longer belong together.
        for (const BalType& there : {row.onHand, row.value})
            amounts.push_back({row.item.GetName(), there, there, true});
    }
    // Reads the list of confirmed rows when it is called, so the form has to outlive the proposal.
    // It refreshes copies, so the list keeps the figures that were agreed to.
    return {amounts, [this] {
                std::vector<BalType> there;
                for (Row row : m_confirmed) {
                    row.RefreshFromItem(Header());
                    there.insert(there.end(), {row.onHand, row.value});
                }
                return there;
            }};
}

// Goods that came without a bin lie in one all the same, and those that were sold without one are missing in
// one. When a count in bins finds or lacks just them, a row without a bin and with the opposite sign says so,
// and only the rest is more or less than there was.
void CInventoryAdjustForm::TakeUpWhatLayInNoBin() {
    constexpr int32_t kTitle = 1;
    struct Count {
        const Row* last = nullptr;  // null: none of its bins was counted
        BalType found = BalType(kBalQuantity, 0), withoutBin = BalType(kBalQuantity, 0);
        Util::TString numbers;
    };
    const AdjustmentHeader header = Header();
    if (!header.CountsBins() || header.IsAboutNumbers() || Adjustment().IsVoid()) return;
    // Rows added by an earlier attempt to save go first, or each attempt would count them again
    // among those without a bin.
    std::erase_if(m_tableRows, [](const auto& row) { return row->isFoundInBins; });
    std::map<int32_t, Count> counts;
    for (const auto& row : m_tableRows) {
        if (row->item.IsNotValid()) continue;
        // All rows of an item share one entry, however many bins were counted.
        Count& count = counts[row->item.GetRecNum()];
        const BalType quantity = row->GetQuantityToSave(header);
        if (row->bin.IsNotValid()) count.withoutBin = count.withoutBin + quantity;
        // Only a typed new quantity is a count of a bin. A typed difference says nothing about
        // goods that were found there.
        if (row->bin.IsNotValid() || !row->isNewQuantityEntered) continue;
        count.found = count.found + quantity;
        count.numbers += Util::TString(count.numbers.IsEmpty() ? "" : ", ") + row->numbers;
        // The pointer stays good because the table owns the row and nothing is removed from it
        // before the loop below is done. New rows wait in a vector of their own.
        count.last = row.get();
    }
    Util::TString names;
    std::vector<std::shared_ptr<Row>> added;
    for (const auto& [item, count] : counts) {
        if (!count.last) continue;
        // The stored lines of this adjustment are left out of the first figure, so what its rows
        // without a bin change now is added by hand.
        const BalType there = count.last->GetOnHandInNoBin(header) + count.withoutBin, &found = count.found;
        // Goods in no bin can explain only a surplus, and a shortage there only a lack. With 5 in
        // no bin and 2 missing from the counted bins there is nothing to match.
        if (IsZero(there) || IsZero(found) || there.IsNegative() != found.IsNegative()) continue;
        AddName(names, count.last->item.GetName());
        Row& row = *added.emplace_back(std::make_shared<Row>());
        // Replaces the whole row, so every other field has to be set after it.
        row.TakeItem(count.last->item, header);
        row.classOfLine = count.last->classOfLine;
        row.numbers = NumbersInNoBin(row.item, header.site, count.numbers);
        if (!row.numbers.IsEmpty()) row.expiry = count.last->expiry;
        // TakeItem marked the numbers as unchecked, but these have just been read from the stock.
        row.areNumbersUnchecked = false;
        row.isFoundInBins = true;
        // The smaller of the two amounts is moved, with the opposite sign. If 5 lie in no bin and
        // the count finds 3 more, the row takes -3; if 4 are missing there and the count lacks 6,
        // it takes +4.
        row.qtyDifference = there.IsNegative() ? -std::max(there, found) : -std::min(there, found);
        // A new value was said of what was counted.
        row.isValueEntered = header.IsAboutValue() && count.last->isValueEntered;
        // Zero and marked as entered, so that FollowStock does not work out a worth for the
        // quantity.
        if (row.isValueEntered) row.valueDifference = BalType_ZERO_DOLLAR;
        row.FollowStock(header);
    }
    const bool isExplained =
        !added.empty() && MessageContextContainer(__FILE__, __LINE__, __func__)
                              .YesNoMsgO(GetKXWinInstance(), kTexts, kTitle,
                                         FilledText(kTexts, kWithoutBin, header.site.GetName(), names));
    // If the user says no, the new rows are dropped with the vector, and the count stands as a
    // real difference.
    if (isExplained) m_tableRows.insert(m_tableRows.end(), added.begin(), added.end());
    // Needed even when nothing was added, because rows of an earlier attempt may have been removed
    // above.
    ShowRows();
}

bool CInventoryAdjustForm::ValidateRows() {
    constexpr int32_t kNothingToRecord = 34, kTitle = 1;
    const PrefsTag* prefs = PrefGetPrefHandle();
    const AdjustmentHeader header = Header();
    bool hasEffect = false, lacksClass = false;
    for (const auto& row : m_tableRows) {
        // Rows without effect will have no line, so neither their class nor their value matters.
        if (!row->HasEffect(header)) continue;
        hasEffect = true;
        lacksClass |= row->classOfLine.IsNotValid();
        // The quantity on hand already includes the rows above, so this is what is left once this
        // row is recorded.
        const BalType quantity = row->onHand + row->GetQuantityToSave(header);
        // Nothing left that still has a value, such as 0 pieces worth 12, or a pure value
        // adjustment of a quantity below zero.
        const bool hasNone = IsZero(quantity) ? IsNonZero(row->newValue)
                                              : header.type == kAdjustValue && quantity.IsNegative();
        // A value of zero goes with any quantity. Otherwise 4 pieces worth -12 lead to the
        // question.
        const bool fits = IsZero(row->newValue) || quantity.GetSign() == row->newValue.GetSign();
        // A row that matches its stored line is not asked about again.
        if ((fits && !hasNone) || !row->DiffersFromLine(header)) continue;
        const Util::TString text =
            HostText(kTexts, hasNone ? kNoneIsLeft : kSignsDiffer) + row->item.GetQualifiedName() + "?";
        if (!MessageContextContainer(__FILE__, __LINE__, __func__)
                 .YesNoMsgO(GetKXWinInstance(), kTextsQuestions, kTitle, text))
            return false;
    }
    // A void adjustment is allowed to have no effect.
    if (!hasEffect && !Adjustment().IsVoid()) {
        KXWarnMsgO(0, KX_HERE, kNothingToRecord);
        return false;
    }
    // Asked last and once for all the rows, and only if the preferences both use classes and
    // prompt for them.
    return !lacksClass || !prefs->GetUseClasses() || !prefs->GetPromptClasses() ||
           TxnDisplayClassMissingPrompt(kClassMissingOnLines);
}

// --- From rows to lines ---

bool CInventoryAdjustForm::PreLockBuildTransaction() {
    constexpr int32_t kNotWritten = 2788;
    if (Adjustment().IsVoid()) return true;  // its lines stay, to tell what it was about
    const AdjustmentHeader header = Header();
    const LinesEdit edit(&Adjustment());
    if (header.type == kAdjustValue) Adjustment().SetSite(CSite());
    for (const auto& row : m_tableRows) {
        const bool isKept = row->HasEffect(header);
        // Letting go of the line is what marks it for deletion, since DropUnusedLines removes
        // every line that no row holds.
        if (!isKept) row->line.reset();
        const char* field = "";
        const HRESULT result = isKept ? WriteLine(*row, field) : kOk;
        if (SUCCEEDED(result)) continue;
        // The general handler gets the error first. Only if it does not deal with it does the
        // warning name the item and the field.
        if (!TxnHandleReturn(result, GetTransaction(), GetHFormWin(), 0))
            KXWarnMsgO(0, KX_HERE, FilledText(kTextsWarnings, kNotWritten, row->item.GetName(), field));
        // Lines already added stay with their rows, so the next attempt writes to them again
        // instead of adding more.
        return false;
    }
    DropUnusedLines();
    return true;
}

HRESULT CInventoryAdjustForm::WriteLine(Row& row, const char*& failedField) {
    // Held as soon as it is added, so that a refusal in a later step does not lose track of it.
    if (!row.line) {
        CTarget* added = nullptr;
        if (HRESULT refused = Adjustment().AddTarget(&added); FAILED(refused)) return refused;
        row.HoldLine(static_cast<CItemUpdateItemTarget&>(*added));
    }
    const AdjustmentHeader header = Header();
    CItemUpdateItemTarget& line = *row.line;
    // Has to be read before the item is written below, after which the two would agree. A row
    // whose item was changed counts as new too and gets a new memo.
    const bool isNew = !(line.GetItem() == row.item);
    // A save that was refused has written its change already.
    const TargType* stored = Adjustment().FindStored(line);
    const bool isAsStored =
        stored && stored->GetItem() == row.item && stored->GetQuantity() == row.GetQuantityToSave(header);
    // Asked before the steps below run, because they make the line agree with the row and the
    // difference would be gone.
    if (!isAsStored || row.DiffersFromLine(header)) {
        // A new value is said of all that is there then, the average cost of what is found.
        header.IsAboutValue() ? line.NoteValued(row.onHand + row.GetQuantityToSave(header), row.newValue)
                              : line.NoteValued(row.GetQuantityToSave(header), row.GetAmountToSave(header));
    }
    const Util::TString memo = Util::TString(row.item.GetName()) + " " + HostText(kTexts, kLineMemo);
    // Each step has the name that the warning shows if it is refused. The bin is cleared when the
    // header has no valid site, since a bin belongs to one.
    const std::pair<const char*, std::function<HRESULT()>> steps[] = {
        {"item", [&] { return line.SetItem(row.item); }},
        {"quantity", [&] { return line.SetQuantity(row.GetQuantityToSave(header)); }},
        {"amount", [&] { return line.SetAmount(row.GetAmountToSave(header)); }},
        {"value", [&] { return line.SetIsValueAdjustment(header.IsAboutValue()); }},
        {"site", [&] { return line.SetSite(header.site); }},
        {"bin", [&] { return line.SetRSBSite(header.site.IsValid() ? row.bin : CSite()); }},
        {"serial or lot number", [&] { return line.SetSerialNumber(row.GetSerialOrLotText(header)); }},
        {"expiration date", [&] { return line.SetExpirationDate(row.expiry); }},
        {"class", [&] { return line.SetClass(row.classOfLine); }},
        {"quantity", [&] { return line.SetQntySnLotDelta(row.GetNumberDelta(header)); }},
        {"memo", [&] { return isNew ? line.SetMemo(memo) : kOk; }},
    };
    for (const auto& [field, write] : steps) {
        // Set before the write, so that it names the refused step. It points to a literal and
        // stays good after the table is gone. Steps before the refused one remain written.
        failedField = field;
        if (HRESULT refused = write(); FAILED(refused)) return refused;
    }
    return kOk;
}

void CInventoryAdjustForm::DropUnusedLines() {
    std::set<const CItemTarget*> used;
    for (const auto& row : m_tableRows) used.insert(row->line.get());
    // Goes from the last line to the first, so that a deletion does not shift lines still to be
    // visited: with 1 and 2 unused out of 0 to 3, it deletes 2 and then 1.
    for (int32_t row = Adjustment().GetItemTargetCount(); row-- > 0;) {
        if (!used.contains(Adjustment().GetItemTarget(row))) Adjustment().DeleteTargetsAt(row, 1);
    }
}

// --- The save ---

FormSaveReturnType CInventoryAdjustForm::OnSave(int16_t button) {
    m_doNotUpdate = true;
    // Numbers have an account of their own, which takes nothing else.
    const CAccnt& account = Adjustment().GetAccount();
    // Remembered before the save and whatever its result.
    if (!Header().IsAboutNumbers() && IsOfUsualCounts(account))
        DBPreferences::SetUserDBPreference(kLastAccount, std::to_string(account.GetRecNum()).c_str());
    // Named locals, so that both last until the base class has finished saving.
    const Proposal proposal = ProposalOfConfirmed();
    const ProposalOfSave proposed(proposal);
    const FormSaveReturnType result = CTransactionForm::OnSave(button);
    m_doNotUpdate = false;
    if (FAILED(result)) FollowOthers();  // their sales weren't heard of meanwhile, and the next save asks
    return result;
}
