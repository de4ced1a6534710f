/*
 * Lets the user mark items of one type, work out new sales prices from the present price or the
 * cost, or type them, and save them together. Each listed item has an entry that outlives refills
 * of the list; the table shows copies of it as rows, and edits are written back to it. The fields
 * feed the wanted markup, which is applied to the marked entries on request and remembered by
 * each, so that a price can be worked out again when its item changes. Saving refreshes the
 * entries, tells of prices changed by others, locks the changed items and writes them in one
 * transaction. The window object belongs to the form once that is open and is deleted with it.
 */
#include "src/inventory/changeprices.h"

#include <algorithm>
#include <map>

#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/markup.h"
#include "host/books/commonkit/baltyperounder.h"
#include "host/books/commonkit/progress.h"
#include "host/books/hostservices/approvals.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/hostservices/session.h"
#include "host/books/recordelements/edlist.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/books/recordelements/edlistnotify.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/books/storekernel/changelog.h"
#include "host/books/storekernel/companyfile.h"
#include "host/books/storesettings/dbpreferences.h"
#include "host/ground/base/choices.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/commandshell/batchcommand.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/multiusermessages.h"
#include "host/screen/screenengine/picklist.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"
#include "host/screen/screenengine/waitcursor.h"
#include "src/framework/module.h"
#include "src/inventory/invtransfer.h"
#include "src/inventory/stockwindows.h"

using namespace KxEnumerations;

namespace {

const FormsInitialiser kInitialiser(FormsInitialiser::kItemUpdate, &ItemUpdInitMod);

// The batch number also goes into the window's restore info on kFormSaveDesktop, so the handler
// below and that call must keep using the same one.
constexpr int16_t kLayout = 12770, kBatchChangePrices = 13;
// Key of a user preference holding "T" or "F"; any value other than "T" reads as off.
constexpr char kListsInactive[] = "SETPRICES_INCLUDEINACTIVE";

// Has no state of its own, so a copy is simply a new command. It opens the window on service
// items, without the look at the inventory setting that the menu command takes.
struct AdjPriceBatchCommand : BatchCommand {
    AdjPriceBatchCommand() : BatchCommand(kBatchChangePrices) {}
    void Execute() override { DoAdjustPrices(kItemService); }
    BatchCommand* NewAndCopy() const override { return new AdjPriceBatchCommand; }
};
struct AdjPriceBatchHandler : BatchHandler {
    AdjPriceBatchHandler() : BatchHandler(kBatchChangePrices) {}
    BatchCommand* CreateCommand(int16_t) override { return new AdjPriceBatchCommand; }
};

// --- The ways of rounding that have a name ---

constexpr int32_t kNoRounding = 0, kUserDefined = 16;
// Indexed by the number of the choice in the rounding field, so the order counts. The pair {100,
// 11} stands for steps of 1.00 with 0.11 taken off.
constexpr struct {
    int32_t step, less;  // in cents
} kRoundings[] = {{1, 0},  {1, 0},  {2, 0},  {5, 0},   {10, 0},  {25, 0},  {50, 0},  {100, 0},
                  {10, 1}, {50, 1}, {50, 5}, {100, 1}, {100, 2}, {100, 5}, {100, 11}};

// A method that the rounder refuses, such as an unknown number from the settings, becomes rounding
// up; step and offset are set either way.
BalTypeRounder RounderOf(int32_t method, const BalType& step, const BalType& offset) {
    BalTypeRounder rounder;
    if (FAILED(rounder.SetMethod(method))) rounder.SetMethod(BalTypeRounder::kUp);
    rounder.SetRoundToAmount(step);
    rounder.SetOffset(offset);
    return rounder;
}
// The choice must have a row in kRoundings, so callers deal with kUserDefined first. A figure of
// 1000 is one cent: choice 10, the pair {50, 5}, gives a step of 50000 and an offset of -5000.
BalTypeRounder ChoiceToRounder(int32_t choice) {
    constexpr int64_t kCent = 1000;
    return RounderOf(choice == kNoRounding ? BalTypeRounder::kNone : BalTypeRounder::kUp,
                     {0, kRoundings[choice].step * kCent}, {0, -kRoundings[choice].less * kCent});
}
// Finds the name by building each named rounder and comparing. Without a method, step and offset
// don't matter. The named ones past 0 all round up, so a rounder with another method ends as
// user-defined.
int32_t RounderToChoice(const BalTypeRounder& rounder) {
    if (rounder.GetMethod() == BalTypeRounder::kNone) return kNoRounding;
    for (int32_t choice = 1; choice < int32_t(std::size(kRoundings)); ++choice) {
        if (ChoiceToRounder(choice) == rounder) return choice;
    }
    return kUserDefined;
}
// The settings keep bare figures, with the sign of the offset included, just as AdjustItemSave
// writes them.
BalTypeRounder RounderOfCompany() {
    const StockPrefs prefs;
    return RounderOf(prefs.GetRoundingMethod(), {0, prefs.GetRoundTo()}, {0, prefs.GetRoundingOffset()});
}

// --- The window ---

class ChangePricesWindow : SmallWindow<ChangePricesWindow>,
                           CNotify<CNotifyDataEdListElementForUI>,
                           CNotify<CNotifyDataPrefsChanged> {
    // The base reaches the private table members, such as RowAt and AnswerTable, through its
    // template argument.
    friend class SmallWindow<ChangePricesWindow>;

  public:
    explicit ChangePricesWindow(ItemTypeType type) : m_type(type) {}
    bool Open();  // true: it is the window's now

  private:
    // clang-format off
    enum Object : int16_t {
        kType = 100, kTable = 103, kMarkAll = 104, kAmount = 106, kBasis = 108, kAdjust = 109, kRounding = 110,
        kMethod = 111, kFixedLabel = 112, kOwnLabel = 113, kStep = 114, kPlus = 115, kMinus = 116,
        kOffset = 117, kStepSign = 118, kOffsetSign = 119, kInactive = 120,
    };
    // clang-format on
    enum Column : int16_t { kColMark = 0, kColUnit = 3, kColPrice = 4, kColNewPrice = 5 };
    enum Basis : int32_t { kOfPrice, kOfCost };

    // One complete request for new prices. It is kept three times over: as the fields have it now,
    // as last applied, and in each entry whose price came from it.
    struct Markup {
        BalType amount = refBalEmptyQty();
        int32_t basis = kOfPrice;
        BalTypeRounder rounder;
    };
    // What the window knows of one listed item. An empty newPrice means that none is proposed.
    struct AdjustItemDataTag {
        CItem item;
        BalType newPrice = refBalEmptyQty();
        Choices chosen;     // a new price that was typed. Else it follows what it was worked out from:
        Markup markup;      // by this
        BalType seenPrice;  // the present one, as he last saw it
        // wasAdjusted tells whether the entry was marked when prices were last worked out; OnOk
        // uses it to find marks that came later.
        bool isMarked = false, wasAdjusted = false;

        // A new price equal to the present one is no change, so it is neither locked nor saved.
        bool IsChanged() const {
            return newPrice.HasFigure() && !IsSamePrice(newPrice, item.GetSalesPrice());
        }
    };
    // A copy of the entry's values for the table. Edits arrive in the table's row buffer and reach
    // the entry only through AnswerTable.
    struct Row {
        uint8_t isMarked = 0;
        Util::TString item, description, unit;
        BalType price = refBalEmptyQty(), newPrice = refBalEmptyQty();
    };

    // The kind counts as well as the figure: 10 and 10% are different prices.
    static bool IsSamePrice(const BalType& a, const BalType& b) {
        return a == b && a.IsPercent() == b.IsPercent();
    }
    // Goes by the type that is listed, not by the type field, which may already hold a new choice
    // while the old rows are still being saved.
    bool IsStock() const { return m_listedType == kItemInventory || m_listedType == kItemAssembly; }
    TevraTableTag* Table() const { return FormWinGetObjRefHandle(m_window, kTable); }

    static int64_t AdjustItemFormProc(FormWinTag* window, FormEventType event, FormObjTag*, int16_t objId,
                                      int64_t d1, int64_t d2);
    void OnCreate();
    void OnDataChanged(int16_t objId);
    FormClickReturnType OnClick(int16_t objId);
    FormClickReturnType OnOk();
    void Notify(const CNotifyDataEdListElementForUI* data) override;
    void AdjustItemFillRows();
    void Notify(const CNotifyDataPrefsChanged*) override { AdjustItemSetupTable(); }
    void AdjustItemSetupTable();
    bool MayDropPrices();
    void OnTypeChanged();
    void OnInactiveChanged();
    void AdjustItemEnableControls();

    BalTypeRounder Rounder() const;
    void InitRounding();
    void TakeRounder(const BalTypeRounder& rounder);
    void ShowRoundingObjects();
    bool ValidateRounding();
    void MarkAllItems();
    void Mark(AdjustItemDataTag& entry, bool isMarked);
    BalType NewPriceOf(const CItem& item, const Markup& markup) const;
    bool WorkOutPrice(AdjustItemDataTag& entry, const Markup& markup) const;
    void TakeUp(AdjustItemDataTag& entry, int32_t item) const;
    void MarkupPrices();
    bool HasNewPrices() const;
    bool AdjustItemHasChanged() const { return HasNewPrices() || Rounder() != RounderOfCompany(); }
    bool TellsOfOthersPrices();
    bool LockChangedItems();
    void UnlockItems();
    bool AdjustItemSave();

    static std::vector<TableField> Columns();
    size_t RowCount() const { return m_entries.size(); }
    Row RowAt(size_t row) const;
    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);
    bool ValidatePrice(const CItem& item, const BalType& price, bool mayAsk) const;

    // Null until the form sends its first event; the rows are read before that.
    FormWinTag* m_window = nullptr;
    std::vector<std::unique_ptr<AdjustItemDataTag>> m_entries;
    // Must equal the number of entries with isMarked set. Mark keeps it in step, and
    // AdjustItemFillRows counts afresh.
    size_t m_marked = 0;
    // m_type belongs to the field, m_listedType to the rows; they differ while a change of type is
    // being decided. m_type must stay declared first, as the other is initialised from it.
    int32_t m_type, m_listedType = m_type;
    uint8_t m_marksAll = false, m_listsInactive = false;
    // Set while items are locked or written, so that the news this causes doesn't refill m_entries
    // during a loop over it.
    bool m_isSaving = false;
    Markup m_wanted, m_applied;
    // These feed the rounding fields. m_offset is kept without its sign, which m_offsetSign holds:
    // 0 for plus, 1 for minus.
    int32_t m_rounding = kNoRounding, m_method = BalTypeRounder::kUp, m_offsetSign = 0;
    BalType m_step, m_offset;
};

bool ChangePricesWindow::Open() {
    Util::TString listsInactive;
    DBPreferences::GetUserDBPreference(kListsInactive, listsInactive);
    m_listsInactive = listsInactive == "T";
    // Needs m_listsInactive from the lines above, and goes before the form is created so that the
    // table has its rows from the start.
    AdjustItemFillRows();
    // The form gets pointers to members, so the object must not move or die while the window is
    // open. Both radio buttons share one variable.
    const std::map<int16_t, FieldEntry> fields = {{kType, {kFieldLayoutChoice, &m_type}},
                                                  {kTable, FieldEntry::Table(0, &RowsProcedure)},
                                                  {kMarkAll, {kFieldCheck, &m_marksAll}},
                                                  {kInactive, {kFieldCheck, &m_listsInactive}},
                                                  {kAmount, {kFieldUnitPrice, &m_wanted.amount}},
                                                  {kBasis, {kFieldLayoutChoice, &m_wanted.basis}},
                                                  {kRounding, {kFieldLayoutChoice, &m_rounding}},
                                                  {kMethod, {kFieldLayoutChoice, &m_method}},
                                                  {kStep, {kFieldAmount, &m_step}},
                                                  {kOffset, {kFieldAmount, &m_offset}},
                                                  {kPlus, {kFieldRadio, &m_offsetSign}},
                                                  {kMinus, {kFieldRadio, &m_offsetSign}}};
    // An object that is asked for must have an entry above, as at() throws otherwise.
    auto bind = [&](const FormObjTag& object) { return fields.at(object.id); };
    return FormWinCreate(GetTabrixInstance(), kLayout, &AdjustItemFormProc, nullptr, nullptr, this, 0,
                         nullptr, FieldsOfLayout(GetTabrixInstance(), kLayout, bind));
}

// Takes the form's events to the object that was passed as its reference. A result of 0 from
// kFormSave means saved, hence the negation.
int64_t ChangePricesWindow::AdjustItemFormProc(FormWinTag* window, FormEventType event, FormObjTag* object,
                                               int16_t objId, int64_t, int64_t d2) {
    constexpr int32_t kClosingTitle = 39, kSaveThem = 6, kEverything = 7;
    auto& self = *static_cast<ChangePricesWindow*>(FormWinGetRefCon(window));
    // Set on each event, as OnCreate needs the handle while FormWinCreate is still running.
    self.m_window = window;

    if (event == kFormCreate) self.OnCreate();
    if (event == kFormDataChanged) self.OnDataChanged(objId);
    // While the amount is being typed its field has no new value yet, so the button follows the
    // typed text.
    if (event == kFormKeyUp && object && objId == kAmount && object->isTyping)
        FormWinSetObjEnabled(window, kAdjust, !object->typed.IsEmpty());
    if (event == kFormObjClick) return self.OnClick(objId);
    if (event == kFormIsDirty) return self.AdjustItemHasChanged();
    if (event == kFormSave) return !self.AdjustItemSave();
    if (event == kFormQueryClose) {
        // The question comes only if d2 is set and something would be lost; its answer is handed
        // straight to the form.
        if (!d2 || !self.AdjustItemHasChanged()) return kGoAhead;
        return MessageContextContainer(__FILE__, __LINE__, __func__)
            .YesNoCancelMsgO(GetKXWinInstance(), kTextsQuestions, kClosingTitle, kSaveThem);
    }
    if (event == kFormSaveDesktop)
        SaveWindowRestoreInfo(FormWinGetWindow(window), kBatchChangePrices, nullptr);
    if (event == kFormMayRefresh) return 1;
    if (event == kFormRefresh && MultiUserMode()) EdListRefreshList(GetItemListPtr(), kEverything);
    // The object ends here. Nothing after this may touch self.
    if (event == kFormDestroy) delete &self;
    return 0;
}

void ChangePricesWindow::OnCreate() {
    FormWinSetObjFormat(m_window, kAmount, kFormatPrice | kFormatAmountOrPercent);
    FormWinAcceptBarcodes(m_window);  // else they would be typed, and become prices
    // The rounding comes last, as it ends by showing and enabling the fields.
    AdjustItemSetupTable();
    InitRounding();
}

void ChangePricesWindow::AdjustItemSetupTable() {
    // A change of settings can call this before there is a window.
    if (m_window) ShowColumn(Table(), kColUnit, StockPrefs().GetUoMFeature() != 0);
}

// --- Which items ---

// Those that are listed already keep their marks and prices.
void ChangePricesWindow::AdjustItemFillRows() {
    // The old entries are parked by record number and taken back as the list is read. What is left
    // over at the end, being no longer listed, is freed with the map.
    std::map<int32_t, std::unique_ptr<AdjustItemDataTag>> known;
    for (auto& entry : m_entries) known[entry->item.GetRecNum()] = std::move(entry);
    m_entries.clear();
    m_marked = 0;
    CItem item;
    EdListViewIter items(GetItemListPtr(), int16_t(1 + m_listedType), m_listsInactive ? 0 : kLeaveHiddenOut);
    DoWorking(GetKXWinInstance(), GetItemListPtr()->GetFileCount(), kTextsOfLongWork, kReadingItems, 1);
    for (bool isThere = items.First(item); isThere; isThere = items.Next(item), Percent(1)) {
        // For a record not seen before, the lookup adds an empty pointer, which the next line
        // fills.
        std::unique_ptr<AdjustItemDataTag>& entry = known[item.GetRecNum()];
        if (!entry) entry = std::make_unique<AdjustItemDataTag>();
        // Kept entries are taken up again too, as a changed price or cost may alter the price
        // worked out from it.
        TakeUp(*entry, item.GetRecNum());
        m_marked += entry->isMarked;
        m_entries.push_back(std::move(entry));
    }
    EndWorking();
    if (!m_window) return;
    TableReinit(Table(), 1);
    AdjustItemEnableControls();
}

// Before other items are listed.
bool ChangePricesWindow::MayDropPrices() {
    // Yes goes on only if the save succeeds, No gives the new prices up, and Cancel stays with the
    // present list. A changed rounding alone raises no question, as another list doesn't lose it.
    constexpr int32_t kTitle = 41, kSaveThem = 6;
    if (!HasNewPrices()) return true;
    const YNC_Tag answer = MessageContextContainer(__FILE__, __LINE__, __func__)
                               .YesNoCancelMsgO(GetKXWinInstance(), kTextsQuestions, kTitle, kSaveThem);
    return answer == kAnswerNo || (answer == kAnswerYes && AdjustItemSave());
}

void ChangePricesWindow::OnTypeChanged() {
    // On refusal the field has already changed, so it is set back to the listed type and redrawn.
    if (!MayDropPrices()) {
        m_type = m_listedType;
        return FormWinRefreshObj(m_window, kType);
    }
    // Only now, as a save within MayDropPrices still needs the old type to judge the old rows.
    m_listedType = m_type;
    // Emptied first, so that the refill finds no entries whose marks and prices it would keep.
    m_entries.clear();
    AdjustItemFillRows();
}

// The check box has already flipped the flag, so a refusal flips it back. Marks are asked about
// before prices, and the preference is stored only when both may go.
void ChangePricesWindow::OnInactiveChanged() {
    constexpr int32_t kTitle = 333, kDropMarks = 334;
    const bool mayDropMarks =
        !m_marked || MessageContextContainer(__FILE__, __LINE__, __func__)
                         .YesNoMsgO(GetKXWinInstance(), kTextsQuestions, kTitle, kDropMarks);
    if (!mayDropMarks || !MayDropPrices()) {
        m_listsInactive = !m_listsInactive;
        return FormWinRefreshObj(m_window, kInactive);
    }
    DBPreferences::SetUserDBPreference(kListsInactive, m_listsInactive ? "T" : "F");
    m_entries.clear();
    AdjustItemFillRows();
}

void ChangePricesWindow::Notify(const CNotifyDataEdListElementForUI* data) {
    // Silent news and news of other lists are passed over, as is what comes during a save, whose
    // loops a refill would upset.
    if (m_window && !m_isSaving && data->listType == kItemList && !data->silent) AdjustItemFillRows();
}

// --- Fields and buttons ---

void ChangePricesWindow::OnDataChanged(int16_t objId) {
    if (objId == kType && m_type != m_listedType) OnTypeChanged();
    if (objId == kInactive) OnInactiveChanged();
    if (objId == kMarkAll) MarkAllItems();
    if (objId == kAmount) AdjustItemEnableControls();
    // A user-defined rounding starts from the one in force. Going there from choice 10 shows a
    // step of 0.50 and an offset of 0.05 with minus.
    if (objId == kRounding)
        TakeRounder(m_rounding == kUserDefined ? m_wanted.rounder : ChoiceToRounder(m_rounding));
    // A step of zero or less gives way to the last good one. This must come before the rounder is
    // rebuilt from the fields below.
    if (objId == kStep && !IsGTZero(m_step)) m_step = m_wanted.rounder.GetRoundToAmount();
    if (objId == kStep || objId == kOffset || objId == kMethod || objId == kPlus || objId == kMinus)
        TakeRounder(Rounder());
}

FormClickReturnType ChangePricesWindow::OnClick(int16_t objId) {
    if (objId != kAdjust && objId != kObjOk) return kClickDefault;
    // The field still being edited has to pass first, as both buttons work with the values of the
    // fields.
    if (!FormWinValidateCurObj(m_window)) return kClickHandled;
    if (objId == kObjOk) return OnOk();
    if (ValidateRounding()) MarkupPrices();
    return kClickHandled;
}

FormClickReturnType ChangePricesWindow::OnOk() {
    constexpr int32_t kTitle = 236, kAdjustFirst = 237;
    // True if the prices rest on what the fields say now and no marked item was left out. If 10%
    // was applied to three items and a fourth is then marked, this is false and the question
    // follows.
    const bool isApplied =
        m_wanted.basis == m_applied.basis && IsSamePrice(m_wanted.amount, m_applied.amount) &&
        m_wanted.rounder == m_applied.rounder &&
        std::ranges::all_of(m_entries, [](const auto& each) { return !each->isMarked || each->wasAdjusted; });
    if (!m_marked || isApplied || !m_wanted.amount.HasFigure()) return kClickDefault;
    const YNC_Tag answer = MessageContextContainer(__FILE__, __LINE__, __func__)
                               .YesNoCancelMsgO(GetKXWinInstance(), kTextsQuestions, kTitle, kAdjustFirst);
    // Cancel, or Yes with a bad offset, keeps the window open. No goes on to record the prices as
    // they stand, without applying the fields.
    if (answer == kAnswerCancel || (answer == kAnswerYes && !ValidateRounding())) return kClickHandled;
    if (answer == kAnswerYes) MarkupPrices();
    return kClickRecordAndClose;
}

void ChangePricesWindow::AdjustItemEnableControls() {
    // The first test keeps the box clear for an empty list, where 0 marks would equal 0 entries.
    m_marksAll = m_marked && m_marked == m_entries.size();
    FormWinRefreshObj(m_window, kMarkAll);
    for (int16_t object : {kAmount, kBasis, kRounding, kMethod, kStep, kPlus, kMinus, kOffset})
        FormWinSetObjEnabled(m_window, object, m_marked > 0);
    FormWinSetObjEnabled(m_window, kAdjust, m_marked > 0 && m_wanted.amount.HasFigure());
}

// --- Rounding ---

BalTypeRounder ChangePricesWindow::Rounder() const {
    if (m_rounding != kUserDefined) return ChoiceToRounder(m_rounding);
    // The sign comes from the radio buttons alone, even if a negative offset was typed.
    return RounderOf(m_method, m_step, m_offsetSign ? -BalAbs(m_offset) : BalAbs(m_offset));
}

void ChangePricesWindow::InitRounding() {
    // The choice has to be set before TakeRounder, which reads it through Rounder().
    m_rounding = RounderToChoice(RounderOfCompany());
    TakeRounder(RounderOfCompany());
}

void ChangePricesWindow::TakeRounder(const BalTypeRounder& rounder) {
    // A rounder without a method leaves rounding up in the method field, ready for a user-defined
    // rounding.
    m_method = rounder.GetMethod() == BalTypeRounder::kNone ? BalTypeRounder::kUp : rounder.GetMethod();
    m_step = rounder.GetRoundToAmount();
    m_offset = BalAbs(rounder.GetOffset());
    // Zero has no sign to read, so the button keeps its state. Otherwise a minus chosen before the
    // offset is typed would be lost.
    if (IsNonZero(m_offset)) m_offsetSign = rounder.GetOffset().IsNegative();
    // Built from the fields just set, so it must follow them; with a named choice it comes from
    // the table instead.
    m_wanted.rounder = Rounder();
    ShowRoundingObjects();
}

void ChangePricesWindow::ShowRoundingObjects() {
    const bool isOwn = m_rounding == kUserDefined;
    FormWinSetObjShown(m_window, kFixedLabel, !isOwn);
    for (int16_t object : {kOwnLabel, kMethod, kStepSign, kStep, kPlus, kMinus, kOffsetSign, kOffset}) {
        FormWinSetObjShown(m_window, object, isOwn);
        FormWinRefreshObj(m_window, object);
    }
    AdjustItemEnableControls();
}

bool ChangePricesWindow::ValidateRounding() {
    constexpr int16_t kOffsetTooLarge = 1631;
    // Both are amounts without sign here, as TakeRounder has stripped the offset. A step of 0.50
    // admits offsets up to 0.50.
    if (m_offset <= m_step) return true;
    FormWinWarnMsg(GetKXWinInstance(), m_window, kOffset, kTextsWarnings, kOffsetTooLarge);
    return false;
}

// --- Marks and new prices ---

void ChangePricesWindow::Mark(AdjustItemDataTag& entry, bool isMarked) {
    // Without this, marking an entry twice would count it twice.
    if (entry.isMarked == isMarked) return;
    entry.isMarked = isMarked;
    isMarked ? ++m_marked : --m_marked;
}

void ChangePricesWindow::MarkAllItems() {
    // m_marksAll is bound to the check box, so it already holds the new state.
    for (const auto& entry : m_entries) Mark(*entry, m_marksAll);
    TableReinit(Table(), 1);
    AdjustItemEnableControls();
}

// Adds the markup to the cost or the present price, then rounds. An item that isn't stock or
// passed through and has a cost of zero is worked out from its price even if cost was asked for.
// The figures are treated as quantities in between, so that amounts and percentages go through the
// same sums.
BalType ChangePricesWindow::NewPriceOf(const CItem& item, const Markup& markup) const {
    const bool hasCost = item.GetIsPassedThru() || IsStock() || IsNonZero(item.GetUnitCost());
    const BalType from = markup.basis == kOfCost && hasCost ? item.GetUnitCost() : item.GetSalesPrice();
    const BalType base(kBalQuantity, from.Figure()), amount(kBalQuantity, markup.amount.Figure());
    const BalType more = markup.amount.IsPercent() ? BalMultiplyQnty(base, Bal2Qnty(markup.amount)) : amount;
    // Whether a percentage's share is turned from a quantity into a balance before it is added. A
    // base of 12.34 has the figure 1234000 and qualifies, unless the result is cheap; 12.345 has
    // 1234500, which leaves 500, so its finer digits are kept.
    const bool isInCents =
        base.Figure() % 1000 == 0 && markup.amount.IsPercent() && !MarkupHelper::IsCheap(base + more);
    const BalType price = markup.rounder.Round(base + (isInCents ? Qnty2Bal(more) : more));
    // A price that was a percentage stays one.
    return from.IsPercent() ? Bal2Percent(price) : price;
}

// False: there can't be such a price, and the entry stays as it was.
bool ChangePricesWindow::WorkOutPrice(AdjustItemDataTag& entry, const Markup& markup) const {
    const BalType price = NewPriceOf(entry.item, markup);
    // Only stock is refused a price below zero: 5.00 less 6.00 fails for an inventory item but
    // gives -1.00 for a service.
    if (price.IsError() || (IsStock() && price.IsNegative())) return false;
    entry.newPrice = price;
    // Remembered so that TakeUp can repeat the sum. Clearing chosen turns a typed price into a
    // worked-out one.
    entry.markup = markup;
    entry.chosen.Clear();
    return true;
}

// Others may have changed its price or its cost.
void ChangePricesWindow::TakeUp(AdjustItemDataTag& entry, int32_t item) const {
    entry.item.SetRecNum(item);
    // Typed prices stay as they are. With 10% more and no rounding, a price raised elsewhere from
    // 10.00 to 12.00 moves the new one from 11.00 to 13.20. If the sum is refused, the earlier new
    // price stands.
    if (entry.chosen.IsEmpty() && entry.newPrice.HasFigure()) WorkOutPrice(entry, entry.markup);
}

void ChangePricesWindow::MarkupPrices() {
    constexpr int32_t kSomeBelowZero = 980;
    // OnOk compares this with the fields later to see whether they have changed since.
    m_applied = m_wanted;
    bool isAnyRefused = false;
    for (const auto& entry : m_entries) {
        // Set before the price is tried, so an item whose price is refused still counts as
        // adjusted and OnOk doesn't ask about it again.
        entry->wasAdjusted = entry->isMarked;
        if (!entry->isMarked) continue;
        isAnyRefused |= !WorkOutPrice(*entry, m_wanted);
        // The user is shown the present price along with the new one, so later changes by others
        // are measured from here.
        entry->seenPrice = entry->item.GetSalesPrice();
    }
    TableReinit(Table(), 1);
    if (isAnyRefused) KXWarnMsgO(0, KX_HERE, kSomeBelowZero);
}

bool ChangePricesWindow::HasNewPrices() const {
    return std::ranges::any_of(m_entries, &AdjustItemDataTag::IsChanged);
}

// No new price goes over another's before its user knows of that: both may have raised the same one.
bool ChangePricesWindow::TellsOfOthersPrices() {
    std::map<std::string, std::string> changed;  // by whom
    for (const auto& entry : m_entries) {
        const BalType price = entry->item.GetSalesPrice();
        // Only matters where a new price would replace one that has moved since it was last seen.
        if (!entry->IsChanged() || IsSamePrice(entry->seenPrice, price)) continue;
        // Noted as seen at once, so the same change stops only one save; the next attempt can go
        // through.
        entry->seenPrice = price;
        const std::string who = WhoElseNoted(
            {ChangeOf::kListRecord, kEdListChanged, kItemList, uint32_t(entry->item.GetRecNum())});
        std::string& items = changed[who];
        items += (items.empty() ? "" : ", ") + std::string(entry->item.GetQualifiedName());
    }
    changed.erase("");  // it was done here
    if (!changed.empty()) TableReinit(Table(), 1);
    for (const auto& [who, items] : changed)
        MU_RecordChangedMsg(items.c_str(), who.c_str(), "").ShowMessage();
    // True stops the save, so that the user can look at the renewed rows first.
    return !changed.empty();
}

// Only for the save: a sale of each would wait for whoever has marked it.
bool ChangePricesWindow::LockChangedItems() {
    GetItemListPtr()->Refresh();
    for (const auto& entry : m_entries) TakeUp(*entry, entry->item.GetRecNum());
    if (TellsOfOthersPrices()) return false;
    LockReturnInfoType info;
    m_isSaving = true;  // each lock may bring news
    // Stops at the first item that can't be locked. Those before it are locked by then, which is
    // why a refusal releases them.
    const auto refused = std::ranges::find_if(m_entries, [&info](const auto& entry) {
        return entry->IsChanged() && !entry->item.AcquireWriteLock(&info);
    });
    m_isSaving = false;
    if (refused == m_entries.end()) return true;
    UnlockItems();
    // The item changed between the refresh and the lock, so the whole round starts again and
    // others' prices are compared once more.
    if (info.state == kLockChanged) return LockChangedItems();  // just now
    TellItemNotLocked((*refused)->item, info);
    return false;
}

void ChangePricesWindow::UnlockItems() {
    // Goes through the unchanged entries too, which were not locked by LockChangedItems.
    for (const auto& entry : m_entries) entry->item.ReleaseWriteLock();
}

// All prices or none; after a refusal the rows are as they were.
bool ChangePricesWindow::AdjustItemSave() {
    constexpr int32_t kNotSaved = 31101;
    const WaitCursor waiting;
    if (!LockChangedItems()) return false;
    // The entries touched with their old prices: the way back after a failure, and the list of
    // what to clear after success.
    std::vector<std::pair<AdjustItemDataTag*, BalType>> before;
    m_isSaving = true;
    bool isSaved;
    DoWorking(GetKXWinInstance(), int32_t(m_entries.size()), kTextsOfLongWork, kSavingPrices, 1);
    {
        // The block ends the transaction before the locks are released, so that nobody else gets
        // an item while its price is still being written.
        WriteTransaction writing;
        EdListBeginChanges(GetItemListPtr());
        isSaved = writing.IsOpen();
        for (const auto& entry : m_entries) {
            Percent(1);
            // After a failure the loop runs on only to move the progress display.
            if (!isSaved || !entry->IsChanged()) continue;
            CItem& item = entry->item;
            const BalType old = item.GetSalesPrice();
            // Noted before the price is set, so that an item whose own write fails is put back as
            // well.
            before.emplace_back(entry.get(), old);
            isSaved = SUCCEEDED(item.SetSalesPrice(entry->newPrice)) && item.WriteToDisk(3);
            // Level prices don't survive a change between amount and percentage; ValidatePrice
            // asks about this when such a price is typed.
            if (isSaved && old.IsPercent() != entry->newPrice.IsPercent()) item.ClearPriceLevelPrices();
        }
        EdListEndChanges(GetItemListPtr());
        isSaved = isSaved && writing.Commit();
    }
    EndWorking();
    UnlockItems();
    m_isSaving = false;
    if (!isSaved) {
        // Without a commit the file keeps the old prices, but the items in memory already have the
        // new ones and must be set back.
        for (const auto& [entry, price] : before) entry->item.SetSalesPrice(price);
        KXWarnMsgO(0, KX_HERE, kNotSaved);
        return false;
    }
    // The new prices are now the present ones, so the entries no longer count as changed.
    for (const auto& [entry, price] : before) entry->newPrice = refBalEmptyQty();
    // Reached also when no price changed, as a different rounding alone makes the window dirty. It
    // becomes the one that RounderOfCompany reads.
    StockPrefs prefs;
    prefs.SetRoundingMethod(m_wanted.rounder.GetMethod());
    prefs.SetRoundTo(m_wanted.rounder.GetRoundToAmount().Figure());
    prefs.SetRoundingOffset(m_wanted.rounder.GetOffset().Figure());
    return true;
}

// --- The table ---

std::vector<TableField> ChangePricesWindow::Columns() {
    return {{kFieldCheckColumn, &CellAt<&Row::isMarked>},  {kFieldTextShown, &CellAt<&Row::item>},
            {kFieldTextShown, &CellAt<&Row::description>}, {kFieldAmountShown, &CellAt<&Row::price>},
            {kFieldTextShown, &CellAt<&Row::unit>},        {kFieldUnitPrice, &CellAt<&Row::newPrice>}};
}

ChangePricesWindow::Row ChangePricesWindow::RowAt(size_t row) const {
    const AdjustItemDataTag& entry = *m_entries[row];
    // The values must follow the order of Row's members, as nothing names them here.
    return {entry.isMarked,
            entry.item.GetQualifiedName(),
            entry.item.GetLongDesc(),
            CUnit(entry.item.GetUnitSet().GetBaseRecNum()).GetAbbv(),
            entry.item.GetSalesPrice(),
            entry.newPrice};
}

int64_t ChangePricesWindow::AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    if (message == kTableCellFormat)
        return l == kColPrice || l == kColNewPrice ? kFormatPrice | kFormatAmountOrPercent : 0;
    // The message about editing brings its row along; the others concern the current one. A
    // negative row turns into a huge size_t and so fails the bounds check below as well.
    const auto row = size_t(message == kTableIsEditable ? w : table->currentRow);
    if (row >= m_entries.size()) return message == kTableIsEditable;
    AdjustItemDataTag& entry = *m_entries[row];
    if (message == kTableIsEditable) return 0;
    if (message == kTableValidateCell) {
        const auto& info = *reinterpret_cast<const PopValidateInfo*>(w);
        // Nonzero refuses the value, hence the negation; other columns pass.
        return info.column == kColNewPrice &&
               !ValidatePrice(entry.item, *reinterpret_cast<const BalType*>(l), info.mayShowMessages);
    }
    if (message == kTableCellChanged || message == kTableCheckClicked) {
        const Row& cells = *static_cast<const Row*>(table->rowBuffer);
        if (message == kTableCellChanged && l == kColNewPrice) {
            // Marks the price as typed, so that TakeUp leaves it alone when the item changes.
            entry.chosen.Add("newPrice");
            entry.seenPrice = entry.item.GetSalesPrice();
        }
        entry.newPrice = cells.newPrice;
        // Goes through Mark so that the count stays right, which the controls enabled next depend
        // on.
        Mark(entry, cells.isMarked);
        AdjustItemEnableControls();
    }
    return 0;
}

// mayAsk governs the messages, not the rule for stock: a percentage or a price below zero is
// refused silently without it. The later checks only ask or inform, so they are skipped then.
bool ChangePricesWindow::ValidatePrice(const CItem& item, const BalType& price, bool mayAsk) const {
    constexpr int32_t kNoPercentage = 31102, kBelowZero = 979, kLevelsStay = 1422, kTitle = 196,
                      kDropLevels = 197;
    if (IsStock() && (price.IsPercent() || price.IsNegative())) {
        if (mayAsk) KXWarnMsgO(0, KX_HERE, price.IsPercent() ? kNoPercentage : kBelowZero);
        return false;
    }
    if (!mayAsk || !price.HasFigure() || IsSamePrice(price, item.GetSalesPrice()) ||
        !SalesPrefs().GetPriceLevelActive() || !item.HasPriceLevelPrices())
        return true;
    // Going from 10.00 to 5% would clear the item's level prices on saving, so the user may
    // decline. Within the same kind they stay, and a notice is enough.
    if (price.IsPercent() != item.GetSalesPrice().IsPercent()) {
        return MessageContextContainer(__FILE__, __LINE__, __func__)
            .YesNoMsgO(GetKXWinInstance(), kTextsQuestions, kTitle, kDropLevels, 0);
    }
    KXWarnMsgO3(0, KX_HERE, kLevelsStay);
    return true;
}

}  // namespace

void ItemUpdInitMod() {
    // Static, so the handler lives on after this function returns.
    static AdjPriceBatchHandler handler;
    auto changePrices = [](const CArguments&, const KXCommandMap*) -> int32_t {
        DoAdjustPrices(StockPrefs().GetInventory() ? kItemInventory : kItemService);
        return kOk;
    };
    // The plus turns the lambda, which captures nothing, into a plain function pointer.
    KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), "change_item_prices", +changePrices));
    KXCommands.Add(
        new KXGenericCommand(GetTabrixInstance(), "transferinventory", &CInventoryTransferForm::EditCommand));
}

void DoAdjustPrices(ItemTypeType type) {
    constexpr int16_t kChangePrices = 63, kFormWindows = 10;
    if (ApproveLaunchFeature(kChangePrices).ApproveAll().Failed() ||
        !FeaturePermissionAvailable(kChangePrices, 0, true))
        return;
    // Only one such window is open at a time. An open one is brought up as it is, and the type
    // asked for is not applied to it.
    if (HWND open = FindOurWindow(kFormWindows, kLayout, GetTabrixInstance())) return ChooseWindow(open);
    auto window = std::make_unique<ChangePricesWindow>(type);
    // Once open, the window deletes itself on kFormDestroy, so the pointer must let go. If opening
    // fails, the pointer frees it.
    if (window->Open()) window.release();
}
