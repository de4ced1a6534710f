// "Create Auto PO's", the command "auto_po": the user ticks the proposals of an inventory report, gives them
// vendor and quantity, and they become purchase orders. There is one such window.

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/filters.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/proposals.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/recordelements/edlistnotify.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/delayedmessages.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"
#include "src/framework/confirmingedits.h"
#include "src/framework/module.h"
#include "src/framework/proposing.h"
#include "src/inventorytools/autoporeportdata.h"

namespace {

constexpr int16_t kLayout = 14950, kDate = 14954, kShowThem = 14961;
enum ObjectId : int16_t {
    kBySiteText = 14951,
    kByVendorText = 14952,
    kTable = 14957,
    kCount = 14958,
    kSelectAll = 14960,
};
enum ColumnId : int16_t {
    kCheck = 1,
    kItem,
    kDescription,
    kClass,
    kVendor,
    kReorderPoint,
    kQuantityUsed,
    kOnOrder,
    kToOrder,
    kSite,
};

using Proposal = CAutoPOReportData::TableDataTag;
using Nodes = std::vector<uint32_t>;

// --- Sorting ---

Util::TString TextIn(const Proposal& row, int16_t column) {
    switch (column) {
        case kItem:
            return row.itemName;
        case kDescription:
            return row.description;
        case kClass:
            return row.itemClass.GetQualifiedName();
        case kVendor:
            return row.vendor.GetName();
        case kSite:
            return row.site.GetName();
        default:
            return "";
    }
}

// Quantities are compared as numbers, anything else as text. For a quantity, the column's distance
// from kReorderPoint picks the member: kOnOrder is 8, and 8 - 6 = 2 gives onOrder. So the array
// and the enumerators have to keep the same order, without gaps.
bool IsBefore(const Proposal& a, const Proposal& b, int16_t column) {
    constexpr BalType Proposal::*kQuantities[] = {&Proposal::reorderPoint, &Proposal::quantityUsed,
                                                  &Proposal::onOrder, &Proposal::toOrder};
    if (column < kReorderPoint || column > kToOrder)
        return Util::CompareStrings(TextIn(a, column), TextIn(b, column)) == Util::kLess;
    return a.*kQuantities[column - kReorderPoint] < b.*kQuantities[column - kReorderPoint];
}

// --- Messages that wait for the end of an event ---

class DelayedAutoPOMessageHandler : public AppMsg {
    void ProcessMsg() override {
        const DateType32 day = CTransaction::GetDefaultTransactionDate();
        DateCritTag dates{kDatesGiven, day, day};
        CreateStdReport(KxEnumerations::kReportPurchaseOrders, &dates, nullptr);
    }
};

class DelayedNothingToOrderMsg : public AppMsg {
    void ProcessMsg() override {
        constexpr int32_t kNothingToOrder = 191;
        KXInfoMsgO(0, KX_HERE, kNothingToOrder);
    }
};

// Reads the lines by index until GetTarget gives null. A null transaction ends the loop before it
// starts and counts as having no stock, so callers may pass one that is absent.
bool HasStock(const TransTag* trans) {
    for (int32_t index = 0; const TargType* line = trans ? trans->GetTarget(index) : nullptr; ++index) {
        if (line->GetItem().IsInventoryOrAssembly()) return true;
    }
    return false;
}

// --- The window, to which it belongs ---

class CAutoPOForm : SmallWindow<CAutoPOForm>,
                    CNotify<CNotifyDataTransChanged>,
                    CNotify<CNotifyDataEdListElementForUI>,
                    CNotify<CNotifyDataPrefsChanged> {
    friend class SmallWindow<CAutoPOForm>;

  public:
    static void Show(ReportDefTag* report, const Nodes& nodes) {
        // An open window is filled anew instead of being joined by a second one. RefreshForm may
        // still keep the old proposals, if the ticked ones among them could not be settled.
        if (HWND open = FindOurWindow(kFormWindow, kLayout, GetTabrixInstance())) {
            ChooseWindow(open);
            return FormOf(FormWinHandleFromWindow(open))->RefreshForm(report, nodes);
        }
        // The window carries the form as its reference value, and FormProc deletes it on
        // kFormDestroy. The date and the check box are bound to members by address, so the form
        // has to live as long as its window.
        auto* form = new CAutoPOForm(report, nodes);
        FormWinCreate(GetTabrixInstance(), kLayout, &FormProc, nullptr, nullptr, form, 0, nullptr,
                      {{kDate, kFieldDate, &form->m_data.GetDate()},
                       {kTable, FieldEntry::Table(0, &RowsProcedure)},
                       {kShowThem, kFieldCheck, &form->m_showsAfterSaving}});
    }

  private:
    CAutoPOForm(const ReportDefTag* report, const Nodes& nodes) : m_data(report, nodes) { Sort(kVendor); }
    static CAutoPOForm* FormOf(FormWinTag* window) {
        return static_cast<CAutoPOForm*>(FormWinGetRefCon(window));
    }

    // Turns window events into calls of the form. The results differ in sense:
    // kFormPreLockValidate answers nonzero to refuse, hence the negation, while kFormSave gives
    // kOk or -1. Ticks alone make the window dirty; a new date does not.
    static int64_t FormProc(FormWinTag* window, FormEventType event, FormObjTag*, int16_t object, int64_t d1,
                            int64_t d2) {
        CAutoPOForm* form = FormOf(window);
        switch (event) {
            case kFormCreate:
                return form->OnCreate(window), 0;
            case kFormIsDirty:
                return form->m_data.IsAnySelected();
            case kFormQueryClose:
                return d2 ? OnQueryClose() : kGoAhead;
            case kFormObjClick:
                return form->OnObjClick(object);
            case kFormPreLockValidate:
                return !form->OnPreLockValidate();
            case kFormSave:
                return form->OnSave();
            case kFormActivate:
                return form->OnWinActivate(d1), 0;
            case kFormHeaderClick:
                return form->OnHeaderClick(int16_t(d1)), 1;
            case kFormDestroy:
                return delete form, 0;
            default:
                return 0;
        }
    }

    // --- What it shows ---

    TevraTableTag* Table() const { return FormWinGetObjRefHandle(m_window, kTable); }

    void OnCreate(FormWinTag* window) {
        m_window = window;
        FOEditAddFilter(TableGetObjHandle(Table(), kSite), new SubLevelFilter(GetSiteListPtr(), 0));
        TableChangeColumnView(Table(), kVendor, KxEnumerations::kNameVendor + 1);
        ShowProposals();
    }

    void UpdateQuantityColumnTitle() {
        const AutoPOText title = m_data.IsReportUsingQOH() ? kTextOnHand : kTextAvailable;
        TableSetColumnTitle(Table(), kQuantityUsed, AutoPOString(title), 1);
    }

    // Expects rows that Sort has just put in vendor order, since it marks that column as the
    // sorted one. The mark's flag is the reverse of m_isAscending.
    void ShowProposals() {
        UpdateQuantityColumnTitle();
        TableSetSortMark(Table(), {kVendor, !m_isAscending});
        ShowColumns();
        ShowSelection();
        if (!m_data.IsThereAnyData()) new DelayedNothingToOrderMsg;
    }

    void ShowColumns() {
        const bool isBySite = m_data.IsBySite();
        (PrefGetPrefHandle()->GetUseClasses() ? TableShowColumn : TableHideColumn)(Table(), kClass, 1);
        (isBySite ? TableShowColumn : TableHideColumn)(Table(), kSite, 1);
        FormWinSetObjShown(m_window, kBySiteText, isBySite);
        FormWinSetObjShown(m_window, kByVendorText, !isBySite);
    }

    void ShowSelection() {
        UpdateLabel();
        UpdateSelectAllButton();
        UpdateCreateButton();
    }

    void UpdateLabel() {
        Util::TString count;
        count.FormatParams(AutoPOString(kTextOrdersToCreate),
                           std::to_string(m_data.GetCountOfUniqueVendors(m_data.IsBySite())).c_str());
        FormWinSetObjTitle(m_window, kCount, count);
    }

    void UpdateSelectAllButton() {
        // Has to use the same test as ToggleChecks, which clears the ticks just when all rows have
        // one, so that the caption tells what the click will do.
        FormWinSetObjTitle(m_window, kSelectAll, m_data.IsAllSelected() ? "Clear All" : "Select All");
    }

    void UpdateCreateButton() { FormWinSetObjEnabled(m_window, kObjOk, m_data.IsAnySelected()); }

    // Being stable, the sort keeps the former order among equal rows: sorted by item and then by
    // vendor, the rows of one vendor stay in item order.
    void Sort(int16_t column) {
        std::ranges::stable_sort(m_data.GetRows(), [&](const Proposal& a, const Proposal& b) {
            return m_isAscending ? IsBefore(a, b, column) : IsBefore(b, a, column);
        });
    }

    void OnHeaderClick(int16_t column) {
        // Finishes the edit in progress first, because OnRowDataChanged writes a row back by its
        // place, and sorting moves the rows. If the cell is refused, nothing is sorted.
        if (!FormWinValidateCurObj(m_window)) return;
        m_isAscending = !m_isAscending;
        Sort(column);
        TableReinit(Table(), 1);
        TableSetSortMark(Table(), {column, !m_isAscending});
    }

    int64_t OnObjClick(int16_t object) {
        if (object != kSelectAll) return kClickDefault;
        m_data.ToggleChecks();
        TableRefreshInPlace(m_window, kTable);
        ShowSelection();
        return kClickHandled;
    }

    // --- The table ---

    using Row = Proposal;
    static std::vector<TableField> Columns() {
        return {{kFieldCheckColumn, &CellAt<&Row::isChecked>},
                {kFieldTextShown, &CellAt<&Row::itemName>},
                {kFieldTextShown, &CellAt<&Row::description>},
                {kFieldElement, &CellAt<&Row::site>},
                {kFieldElement, &CellAt<&Row::itemClass>},
                {kFieldElement, &CellAt<&Row::vendor>},
                {kFieldQuantityShown, &CellAt<&Row::reorderPoint>},
                {kFieldQuantityShown, &CellAt<&Row::quantityUsed>},
                {kFieldQuantityShown, &CellAt<&Row::onOrder>},
                {kFieldQuantity, &CellAt<&Row::toOrder>}};
    }
    size_t RowCount() const { return m_data.GetItemsCount(); }
    const Row& RowAt(size_t row) const { return m_data.GetRows()[row]; }

    // What w and l hold depends on the message: pointers for validation, row and column for a
    // change, a text buffer and a column for a hint. So they are cast only once the message is
    // known.
    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
        if (message == kTableValidateCell)
            return !Accepts(*reinterpret_cast<const PopValidateInfo*>(w), reinterpret_cast<const void*>(l));
        if (message == kTableCellChanged && size_t(w) < RowCount()) OnRowDataChanged(table, w, int16_t(l));
        return message == kTableHint && OnTableGetCellHint(reinterpret_cast<char*>(w), int16_t(l));
    }

    static bool OnTableGetCellHint(char* hint, int16_t column) {
        if (column != kVendor) return false;
        std::strcpy(hint, AutoPOString(kTextVendorAndQuantity).c_str());
        return true;
    }

    // The value is a CSite or a BalType depending on the column, so the column is tested before
    // the cast. Zero passes as a quantity; a negative one is refused, with a warning only where
    // messages are allowed.
    static bool Accepts(const PopValidateInfo& cell, const void* value) {
        if (cell.column == kSite)
            return SUCCEEDED(CAutoPOReportData::ValidateSite(*static_cast<const CSite*>(value)));
        if (cell.column != kToOrder || !static_cast<const BalType*>(value)->IsNegative()) return true;
        if (cell.mayShowMessages) KXWarnMsgO(0, KX_HERE, AutoPOString(kTextNegativeQuantity));
        return false;
    }

    // Who completes a row wants it ordered; none is unticked for him.
    void OnRowDataChanged(TevraTableTag* table, int64_t place, int16_t column) {
        // The edited row lies in the table's own buffer, not yet in m_data.
        Row& row = *static_cast<Row*>(table->rowBuffer);
        if (column == kVendor) CAutoPOReportData::FollowVendor(row);
        if ((column == kVendor || column == kToOrder) && row.IsComplete()) row.isChecked = 1;
        // Copied after the class and the tick are set, so that buffer and stored row agree. Those
        // two columns are drawn again because this method, not the user, may have changed them.
        m_data.GetRows()[size_t(place)] = row;
        for (int16_t follows : {kCheck, kClass})
            TableRefreshCell(table, place, TableGetColumnPosition(table, follows));
        ShowSelection();
    }

    // --- Saving ---

    static FormQueryCloseActionType OnQueryClose() {
        constexpr int16_t kTitle = 1, kRecordIt = 80;
        const YNC_Tag answer = MessageContextContainer(__FILE__, __LINE__, __func__)
                                   .YesNoCancelMsgO(GetKXWinInstance(), kTextsQuestions, kTitle, kRecordIt);
        return answer == kAnswerNo ? kLeaveWithoutRecording : answer == kAnswerYes ? kGoAhead : kStay;
    }

    // The class prompt comes up only if classes are in use, are to be prompted for, and a ticked
    // row lacks one. What the prompt returns is then the result.
    bool OnPreLockValidate() const {
        if (!m_data.IsAllRequiredDataFilled())
            return KXWarnMsgO(0, KX_HERE, AutoPOString(kTextVendorAndQuantity)), false;
        const PrefsTag* prefs = PrefGetPrefHandle();
        return !prefs->GetUseClasses() || !prefs->GetPromptClasses() || m_data.IsClassFilled() ||
               TxnDisplayClassMissingPrompt(kClassMissingOnLines);
    }

    // Its own orders are no news to it.
    FormSaveReturnType OnSave() {
        // The amounts are checked against the present figures before an order is made. If
        // IsAllLeft says no, nothing is saved: the rows are brought up to date, and the user has
        // to save again.
        if (!IsAllLeft(m_data.ProposalOfSelected())) return ShowWhatIsLeft(), -1;
        // Saving can itself reach Notify and set m_haveItemsChanged, so its value is taken
        // beforehand. Success clears the flag; failure puts back the earlier value, so that a
        // change made elsewhere is still reported.
        const bool hadChanged = m_haveItemsChanged, isSaved = SUCCEEDED(m_data.SavePOs(m_data.IsBySite()));
        m_haveItemsChanged = hadChanged && !isSaved;
        // Orders before the failing one are already stored and their rows unticked, so the table
        // and the count have to be shown anew.
        if (!isSaved) {
            TableRefreshInPlace(m_window, kTable);
            ShowSelection();
            KXWarnMsgO(0, KX_HERE, m_data.GetFailure());
        }
        // Depends on the number saved, not on isSaved: if the second of three orders fails, the
        // first is there and the report still comes.
        if (m_data.GetNumOfPOsSaved() && m_showsAfterSaving) new DelayedAutoPOMessageHandler;
        return isSaved ? kOk : -1;
    }

    void ShowWhatIsLeft() {
        m_data.TakeUpWhatIsLeft();
        m_haveItemsChanged = false;
        TableRefreshInPlace(m_window, kTable);
        ShowSelection();
    }

    // False: the proposals stay as they are.
    bool SettleSelection(ReportDefTag* report) {
        constexpr int16_t kSaveTitle = 342, kSaveFirst = 343, kFailedTitle = 344, kGoOn = 345;
        MessageContextContainer ask(__FILE__, __LINE__, __func__);
        if (!m_data.IsAnySelected() ||
            !ask.YesNoMsgO(GetKXWinInstance(), kTextsQuestions, kSaveTitle, kSaveFirst))
            return true;
        if (!OnPreLockValidate()) return false;
        if (FAILED(OnSave()) && !ask.YesNoMsgO(GetKXWinInstance(), kTextsQuestions, kFailedTitle, kGoOn, 0))
            return false;
        // Saved orders change the amounts on order, so the report is generated again before
        // RefreshForm reads its lines. This is also reached after a failed save, which may have
        // stored some orders.
        RptReGen(report);
        return true;
    }

    void RefreshForm(ReportDefTag* report, const Nodes& nodes) {
        // The old rows are needed until SettleSelection is done: an unfinished edit goes into them
        // first, then they are saved or given up, and only then does RefreshData clear them.
        // Sorting precedes TableReinit, so the table is rebuilt over the final order.
        FormWinValidateCurObj(m_window, 0);
        if (!SettleSelection(report)) return;
        m_data.RefreshData(report, nodes);
        m_haveItemsChanged = false;
        Sort(kVendor);
        TableReinit(Table(), 1);
        ShowProposals();
    }

    // --- What changes meanwhile ---

    void Notify(const CNotifyDataTransChanged* data) override {
        const bool isDone =
            data->kind == kTransStored || data->kind == kTransChangedToo || data->kind == kTransDeleted;
        // Once set, the flag stays until a save, a refresh or the warning clears it, so later
        // transactions need no look at their lines. Both trans and previous are searched, as a
        // stock line in either will do.
        if (isDone && !m_haveItemsChanged)
            m_haveItemsChanged = HasStock(data->trans) || HasStock(data->previous);
    }
    void Notify(const CNotifyDataEdListElementForUI* data) override {
        const auto* item = dynamic_cast<const CItem*>(data->element);
        if (item && item->IsInventoryOrAssembly()) m_haveItemsChanged = true;
    }
    void Notify(const CNotifyDataPrefsChanged*) override {
        // The form exists before OnCreate gives it a window, and there is nothing to redraw until
        // then.
        if (!m_window) return;
        ShowColumns();
        ShowSelection();
    }

    void OnWinActivate(bool isActive) {
        // Activation is tested first, so that losing the focus does not use up the flag. The
        // exchange then clears it, and many changes in between bring one warning.
        if (isActive && std::exchange(m_haveItemsChanged, false))
            new DelayedWarnMsg(GetTabrixInstance(), kAutoPOTexts, kTextItemsChanged);
    }

    CAutoPOReportData m_data;
    FormWinTag* m_window = nullptr;
    bool m_haveItemsChanged = false, m_isAscending = true;
    uint8_t m_showsAfterSaving = 1;
};

// --- The command ---

class AutoPOFormCommand : public KXCommand {
  public:
    AutoPOFormCommand() : KXCommand(GetTabrixInstance(), "auto_po") {}

    // Both arguments are pointers passed as numbers; the form reads them during the call and keeps
    // neither. A missing report is a failure, whereas missing nodes open no window and still give
    // kOk.
    int32_t Execute(const CArguments& arguments, const KXCommandMap*) const override {
        auto* report = static_cast<ReportDefTag*>(arguments.GetKXLong_Ptr("ReportDefHandle"));
        if (!report) return KXWarnMsgO(0, KX_HERE, "Report missing"), kErrFailure;
        if (const auto* nodes = static_cast<const Nodes*>(arguments.GetKXLong_Ptr("Nodes")))
            CAutoPOForm::Show(report, *nodes);
        return kOk;
    }
};

// Its one instance, g_initialiser, waits for the notice of initialisation and adds the command
// then, so KXCommands is not touched while static objects are being constructed.
struct AutoPOInitMod : CNotify<CNotifyInitMod> {
    void Notify(const CNotifyInitMod*) override { KXCommands.Add(new AutoPOFormCommand); }
} g_initialiser;

}  // namespace
