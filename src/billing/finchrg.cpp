/*
 * Runs the window in which finance charges are worked out, marked and recorded for the customers
 * of a receivables account. The menu command and a restored desktop both come in through
 * AssessFinanceCharges(), which keeps to one window at a time. The fields are bound to m_sheet: an
 * edit changes the sheet, the sheet works out the charges, and ShowRows() displays them. Recording
 * takes the form's steps of validating, locking, saving and unlocking. Most news of changes in the
 * company is gathered into one posted update, and none is acted on while charges are being made.
 */
#include "src/billing/finchrg.h"

#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/locks.h"
#include "host/books/hostservices/newday.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/hostservices/session.h"
#include "host/books/recordelements/edlistnotify.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/templatedesigns/customization.h"
#include "host/ground/base/choices.h"
#include "host/ground/base/messageloop.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/commandshell/batchcommand.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/listwindows/listwindow.h"
#include "host/screen/screenengine/delayedmessages.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/multiusermessages.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/tablefields.h"
#include "host/screen/screenengine/typing.h"
#include "host/screen/screenengine/waitcursor.h"
#include "host/services/addonfunctions/preferenceswindow.h"
#include "host/services/tabulate/collectionsreport.h"
#include "src/billing/finchrgcds.h"
#include "src/billing/finchrginvoices.h"
#include "src/billing/finchrgsheet.h"
#include "src/billing/namerows.h"
#include "src/framework/lockingelements.h"
#include "src/framework/module.h"

using namespace KxEnumerations;

namespace {

constexpr int16_t kLayout = 11800, kFeatureLock = 7, kSettingsLock = 47, kBatchType = 20;
constexpr char kPreferencePage[] = "Finance Charges";

enum ObjectId : int16_t {
    kCustomize = 70,
    kAccount = 11802,
    kDate = 11803,
    kTable = 11804,
    kHistory = 11805,
    kMarkAll = 11806,
    kUnmarkAll = 11807,
    kSettings = 11808,
    kToBePrinted = 11809,
    kTemplate = 11810,
    kRate = 11812,
    kRateCurrencies = 11813,
};
constexpr int32_t kContextMenu = 109;
// One table serves both enabling and running, so an item of the context menu does what its button
// does.
constexpr std::pair<int32_t, ObjectId> kMenuItems[] = {
    {5035, kMarkAll}, {5037, kUnmarkAll}, {5045, kHistory}};
// These are positions in the list that Columns() returns, and have to move with it.
enum ColumnId : int16_t { kMark = 0, kBalance = 3, kCharge = 4 };
enum Warning : int32_t {
    kNoIncomeAccount = 278,
    kNoRowChosen = 333,
    kNoTemplate = 692,
    kNoAccount = 807,
    kMayNotSetUp = 843,
    kSetUpAlone = 956,
    kRateNotPositive = 2014,
};
constexpr int16_t kRowTexts = 9550, kNoOverdueBalance = 4, kZeroCharge = 5;
constexpr int32_t kSetUpTitle = 112, kSetUpNow = 113, kAgainTitle = 116, kAgainToday = 117,
                  kAboutCredits = 2053;

bool Ask(int32_t title, int32_t text) {
    return MessageContextContainer(__FILE__, __LINE__, __func__)
               .YesNoMsgO(GetKXWinInstance(), kTextsQuestions, title, text) == 1;
}

bool MayChangePreferences() {
    return FeaturePermissionAvailable(kCompanyPreferences, kActionUse, false);
}

// The preferences are asked again at the end, so a user who leaves the page without setting the
// item up is still refused. Without permission he gets kMayNotSetUp; with permission but in
// multi-user mode he gets kSetUpAlone, and the page is not offered.
bool EnsureFinChrgItemExists() {
    if (BillingPrefs::HasFinChrgItem()) return true;
    if (!MayChangePreferences() || MultiUserMode()) {
        KXWarnMsgO2(0, KX_HERE, MayChangePreferences() ? kSetUpAlone : kMayNotSetUp);
    } else if (Ask(kSetUpTitle, kSetUpNow)) {
        EditPreferences(kPreferencePage);
    }
    return BillingPrefs::HasFinChrgItem();
}

// Reopens the window on its account.
class FinChrgBatchCommand : public BatchCommand {
  public:
    explicit FinChrgBatchCommand(int32_t account = 0) : BatchCommand(kBatchType), m_account(account) {}
    void Execute() override {
        const CAccnt account(m_account);
        // Number 0 means that no account was stored, and the window then picks the usual one. A
        // stored account that has been deleted since opens nothing.
        if (m_account == 0 || (account.IsValid() && !account.GetDeleted()))
            AssessFinanceCharges(account, kAccntMayChange);
    }
    // Hands out the member itself, so the same few bytes serve for writing and for reading back.
    // It has to stay a plain value of fixed size.
    void GetReadWriteInfo(void*& data, int32_t& size) override {
        data = &m_account;
        size = sizeof m_account;
    }
    BatchCommand* NewAndCopy() const override { return new FinChrgBatchCommand(*this); }

  private:
    int32_t m_account;
};

// Lives on the heap and belongs to its form window, whose end deletes it. It must not be copied or
// moved, since the form's fields and the sheet's callback point into it.
class FinChrgWindow : SmallWindow<FinChrgWindow>,
                      CNotify<CNotifyBillingPrefsChanged>,
                      CNotify<CNotifyNewDay>,
                      CNotify<CNotifyDataEdListElementForUI> {
    friend class SmallWindow<FinChrgWindow>;

  public:
    // The sheet may call back before there is a window; PostReinitForm() ignores that.
    explicit FinChrgWindow(const CAccnt& account) : m_sheet(account, [this] { PostReinitForm(); }) {}

    bool Open(HandleAccntDisplay display) {
        constexpr int32_t kInvoiceTemplates = 1;
        // The lock is a member and so is held as long as the window object lives, not just while
        // it opens.
        if (LockReturnInfoType info; !m_lock.AcquireLock(&info, GetKXWinInstance(), kFeatureLock)) {
            MU_FeatureLockMsg(info, kFeatureLock).ShowMessage();
            return false;
        }
        // Both are set before the form is created, because the template field is bound to the
        // style and Create() looks at the display.
        FinChrgDefaultStyle(&m_sheet.style);
        m_display = display;
        return FormWinCreate(GetTabrixInstance(), kLayout, &FinChrgFormProc, nullptr, nullptr, this, 0,
                             nullptr,
                             {{kDate, kFieldDate, &m_sheet.date},
                              {kTemplate, kFieldElement, &m_sheet.style, kInvoiceTemplates},
                              {kAccount, kFieldElement, &m_sheet.account, kAccntReceivable + 1},
                              {kRate, kFieldNumber,
                               MakeBinder<float>(this, &FinChrgWindow::GetRate, &FinChrgWindow::SetRate)},
                              {kTable, FieldEntry::Table(0, &RowsProcedure)},
                              {kToBePrinted, kFieldCheck, &m_sheet.isToBePrinted}}) != nullptr;
    }

  private:
    // --- The window ---

    static int64_t FinChrgFormProc(FormWinTag* window, FormEventType event, FormObjTag*, int16_t object,
                                   int64_t d1, int64_t d2) {
        // The reference value is the pointer that Open() gave to FormWinCreate().
        auto& self = *static_cast<FinChrgWindow*>(FormWinGetRefCon(window));
        switch (event) {
            case kFormCreate:
                return self.Create(window), 0;
            case kFormGetData:
                return self.FinChrgReload(), 0;
            case kFormShown:
                return self.TellOfCredits(), 0;
            case kFormValidateField:
                // Nonzero refuses the value, and only the rate is checked. Here d2 points to the
                // rate as typed, which has not reached the sheet yet.
                return object == kRate && !IsRateValid(*reinterpret_cast<const float*>(d2));
            case kFormEntryChosen:
                return object == kTemplate && OpensTemplatesPage(d2);
            case kFormDataChanged:
                return self.FieldChanged(object), 0;
            case kFormObjClick:
                return self.Click(object);
            case kFormIsDirty:
                // Marked rows are what could be lost by closing, so they alone make the window
                // dirty.
                return self.m_sheet.HasMarked();
            case kFormQueryClose:
                return d2 ? kLeaveWithoutRecording : kGoAhead;
            case kFormPreLockValidate:
                // In this step and the next two nonzero stands for failure, which is why the
                // results are turned round.
                return !self.MayAssess();
            case kFormLock:
                return !self.FinChrgLockElements();
            case kFormSave:
                return !self.Assess();
            case kFormUnlock:
                // The elements locked for the save are kept up to here and dropped together.
                return self.m_locked.clear(), 0;
            case kFormContextMenu:
                // The menu made here comes back in d1 with kFormFreeContextMenu and is deleted
                // there.
                return reinterpret_cast<int64_t>(new MenuInfo(kContextMenu, GetKXWinInstance(), false, true));
            case kFormFreeContextMenu:
                return delete reinterpret_cast<MenuInfo*>(d1), 0;
            case kFormMenuState:
                return self.EnableMenuItems(*reinterpret_cast<SetMenuStateTag*>(d1)), 0;
            case kFormMenuCommand:
                return self.RunMenuItem(d1);
            case kFormSaveDesktop:
                return self.SaveDesktop(), 0;
            case kFormDestroy:
                // Nothing of the object may be used after this, so the case returns a constant.
                delete &self;
                return 0;
            default:
                return 0;
        }
    }

    void Create(FormWinTag* window) {
        m_window = window;
        CAccnt usual;
        const bool hasSeveral = AccntTypeHasMult(kAccntReceivable, kSpecialReceivables, &usual);
        // Also covers the empty account that the menu command passes in.
        if (m_sheet.account.GetType() != kAccntReceivable) m_sheet.account = usual;
        m_sheet.isToBePrinted = m_prefersPrinting = BillingPrefs::GetPrintFinChrg();
        // With a single receivables account there is nothing to choose, so the field is hidden. A
        // fixed account stays visible but can't be changed.
        FormWinSetObjShown(window, kAccount, hasSeveral);
        FormWinSetObjEnabled(window, kAccount, m_display != kAccntFixed);
        FormWinSetObjShown(window, kSettings, !MultiUserMode() && MayChangePreferences());
        TableSetFieldFormat(Table(), kCharge, kFormatNoSign);
    }

    // Only the account is kept for the next time; date, rate and marks are not.
    void SaveDesktop() const {
        const FinChrgBatchCommand command(m_sheet.account.GetRecNum());
        SaveWindowRestoreInfo(FormWinGetWindow(m_window), kBatchType, &command);
    }

    // One customer with credits is enough, so the search ends at the first. It concerns the rows
    // that RowAt() marks with an asterisk.
    void TellOfCredits() const {
        for (size_t row = 0; row < RowCount(); ++row) {
            if (!m_sheet.GetRow(row).hasCredits) continue;
            OneTimeMessage(nullptr, kAboutCredits, nullptr, nullptr, nullptr);
            return;
        }
    }

    void FieldChanged(int16_t object) {
        // From the first edit on, a new day no longer moves the date by itself.
        m_chosen.Add("fields");
        if (object == kAccount && m_sheet.account.IsNotValid()) KXWarnMsgO(0, KX_HERE, kNoAccount);
        if (object == kAccount) FinChrgReload();
        // A new date may bring another exchange rate, so this comes before the charges are worked
        // out again.
        if (object == kDate) SetupMultiCurrencyFields();
        // A changed account has already been through the full reload, and the template and the
        // print tick have no part in the amounts.
        if (object != kDate && object != kRate) return;
        m_sheet.Recompute();
        ShowRows();
    }

    FormClickReturnType Click(int16_t object) {
        const bool isAgain = object == kObjOk && BillingPrefs::GetLastFinChrgDate() == GetSystemDate();
        // Asks once more if charges were already assessed today, but only when there are marked
        // rows to record. On a no the click counts as handled, so the OK button's usual course is
        // not taken.
        if (isAgain && m_sheet.HasMarked() && !Ask(kAgainTitle, kAgainToday)) return kClickHandled;
        if (object == kMarkAll || object == kUnmarkAll) MarkAll(object == kMarkAll);
        if (object == kHistory) ShowHistory();
        if (object == kCustomize && m_sheet.style.IsValid())
            FormsCustomizationProcess("BasicCustomization", m_sheet.style, m_window);
        // The test of the object stands first, so the lock is tried only for the settings button.
        // It lasts to the end of the statement and so covers the preferences page.
        if (ASingleUserOnlyFeature alone; object == kSettings && alone.AcquireLock(kSettingsLock))
            EditPreferences(kPreferencePage);
        return kClickDefault;
    }

    void EnableMenuItems(const SetMenuStateTag& state) const {
        // With no rows the items stay as they are, in step with the buttons that ShowRows()
        // disables.
        if (state.menuOffset != kContextMenu || RowCount() == 0) return;
        for (const auto& [item, button] : kMenuItems) GlueEnableMenuItem(state.menu, item);
    }

    // Presses the matching button instead of acting itself, so both ways run through Click(). An
    // unknown number gives false.
    bool RunMenuItem(int64_t chosen) const {
        const auto item = std::ranges::find(kMenuItems, chosen, &std::pair<int32_t, ObjectId>::first);
        if (item != std::end(kMenuItems)) FormWinObjClick(m_window, item->second);
        return item != std::end(kMenuItems);
    }

    void ShowHistory() const {
        // Should the table answer with a negative row, it becomes a huge size_t and ends in the
        // same refusal as a row past the end.
        const auto row = size_t(TableGetLastActiveRow(Table()));
        if (row >= RowCount()) return KXWarnMsgO(0, KX_HERE, kNoRowChosen);
        ShowReport(CollectionsReport(m_sheet.account, m_sheet.GetRow(row).customer, m_sheet.date,
                                     m_sheet.GetCutOff(), BillingPrefs::GetAssessFConFC()));
    }

    // --- Currencies ---

    const float& GetRate() const { return m_sheet.exchangeRate; }
    // Remembering the currency along with the rate is what lets SetupMultiCurrencyFields() keep a
    // typed rate.
    HRESULT SetRate(const float& rate, CBFunctor0) {
        m_sheet.exchangeRate = rate;
        m_rateTypedFor = m_sheet.account.GetCurrency();
        return kOk;
    }
    static bool IsRateValid(float rate) {
        // Written as a negation so that a value that is not a number is refused as well, since
        // each comparison with it is false.
        if (!(rate > 0)) KXWarnMsgO(0, KX_HERE, kRateNotPositive);
        return rate > 0;
    }

    // Suppose 1.25 is typed for the account's currency. A new date leaves it alone, because
    // m_rateTypedFor still matches. An account in another currency clears that mark and fetches
    // the latest rate for the date, and going back to the first account fetches again instead of
    // reviving the 1.25.
    void SetupMultiCurrencyFields() {
        const CCurrency currency = m_sheet.account.GetCurrency();
        const bool isForeign = m_sheet.account.IsForeignCurrency();
        // A typed rate stays as long as the currency does.
        if (!(m_rateTypedFor == currency)) {
            m_rateTypedFor = CCurrency();
            m_sheet.exchangeRate =
                GetLatestNumericExchangeRateForCurrency(currency.GetRecNum(), m_sheet.date);
        }
        if (isForeign) FinChrgShowExchangeRate(currency);
        for (const int16_t object : {kRate, kRateCurrencies}) FormWinSetObjShown(m_window, object, isForeign);
        FormWinRefreshObj(m_window, kRate);
    }

    // With USD at home and an account in EUR this reads "USD for 1 EUR", so the rate is the home
    // amount for one foreign unit.
    void FinChrgShowExchangeRate(const CCurrency& currency) const {
        FormWinSetObjTitle(
            m_window, kRateCurrencies,
            Util::TString(PrefGetPrefHandle()->GetHomeCurrency().GetCode()) + " for 1 " + currency.GetCode());
    }

    // For an account in EUR the titles become "Overdue Bal. (EUR)" and "Finance Charge (EUR)".
    // Without multi-currency they stay as the layout has them.
    void FinChrgSetupCurrencyColumns() const {
        const CCurrency currency = m_sheet.account.GetCurrency();
        if (!PrefGetPrefHandle()->GetUseMultiCurrency() || currency.IsNotValid()) return;
        const Util::TString code = Util::TString(" (") + currency.GetCode() + ")";
        TableSetColumnTitle(Table(), kBalance, Util::TString("Overdue Bal.") + code, 1);
        TableSetColumnTitle(Table(), kCharge, Util::TString("Finance Charge") + code, 1);
    }

    // --- Following the company ---

    void FinChrgReload() {
        // The full way round, for when the account itself is new or merged: currency fields and
        // titles first, then the rows. Other changes take the shorter way through Update().
        SetupMultiCurrencyFields();
        FinChrgSetupCurrencyColumns();
        m_sheet.FinChrgLoadLists();
        ShowRows();
    }

    void ShowRows() const {
        // The table has to know the new number of rows before it is drawn again.
        TableSetTotRows(Table(), int64_t(RowCount()));
        TableRefreshInPlace(m_window, kTable);
        for (const int16_t button : {kHistory, kMarkAll, kUnmarkAll})
            FormWinSetObjEnabled(m_window, button, RowCount() > 0);
    }

    void PostReinitForm() {
        // exchange() sets the flag and tells whether it was set already, so ten changes in a row
        // post one update. Without a window the flag is left alone, and a later call can still
        // post.
        if (!m_window || std::exchange(m_isUpdatePosted, true)) return;
        // The window may be closed before the posted call runs. isGone is therefore captured by
        // itself and tested before any member is touched, because this object goes with its
        // window.
        MessageLoop::Post([this, isGone = m_window->isGone] {
            if (*isGone) return;
            // Cleared before updating, so that a change arriving during the update can post the
            // next one. An update that falls due while charges are being made is dropped.
            m_isUpdatePosted = false;
            if (!m_isAssessing) Update();
        });
    }

    void Update() {
        m_sheet.FollowPreferences();
        m_sheet.Update();
        ShowRows();
        if (std::exchange(m_prefersPrinting, BillingPrefs::GetPrintFinChrg()) == m_prefersPrinting) return;
        m_sheet.isToBePrinted = m_prefersPrinting;
        FormWinRefreshObj(m_window, kToBePrinted);
    }

    void Notify(const CNotifyBillingPrefsChanged*) override { PostReinitForm(); }
    void Notify(const CNotifyNewDay*) override {
        // Only an untouched window moves on to the new day. Once a field or a row has been
        // changed, or while the user is typing, the date he sees stays.
        if (m_isAssessing || !m_chosen.IsEmpty() || IsUserTyping(m_window)) return;
        m_sheet.date = GetSystemDate();
        m_sheet.Recompute();
        SetupMultiCurrencyFields();
        FormWinRefresh(m_window);
    }
    void Notify(const CNotifyDataEdListElementForUI* data) override {
        if (!m_window || m_isAssessing) return;
        // The notification may come without an element, so that is tested before it is compared.
        const bool isOfAccount = data->element && *data->element == m_sheet.account;
        const bool isMerged = data->kind == kEdListMerged;
        if (isOfAccount) {
            // After a merge the sheet goes over to the element that replaces its account, if one
            // is named. Otherwise the same account is built again from its record number.
            m_sheet.account =
                CAccnt((isMerged && data->replacement ? data->replacement : data->element)->GetRecNum());
            FormWinRefreshObj(m_window, kAccount);
        }
        // A merge reloads the lists at once; anything else can wait for the posted update.
        isMerged ? FinChrgReload() : PostReinitForm();
    }

    // --- The table ---

    struct Row {
        uint8_t isMarked = 0;
        DateType32 lastCharged;
        Util::TString customer;
        BalType balance = refBalEmptyDollar(), charge = refBalEmptyDollar();
    };
    // The order has to agree with ColumnId. Only the mark and the charge can be edited; the rest
    // is for display.
    static std::vector<TableField> Columns() {
        return {{kFieldCheckColumn, &CellAt<&Row::isMarked>},
                {kFieldDateShown, &CellAt<&Row::lastCharged>},
                {kFieldTextShown, &CellAt<&Row::customer>},
                {kFieldAmountShown, &CellAt<&Row::balance>},
                {kFieldAmount, &CellAt<&Row::charge>}};
    }
    TevraTableTag* Table() const { return FormWinGetObjRefHandle(m_window, kTable); }
    size_t RowCount() const { return m_sheet.GetRowCount(); }
    // Builds what the table shows from the sheet. The charge of an unmarked row is left empty, so
    // an amount in that column means that it will be charged.
    Row RowAt(size_t index) const {
        const FinChrgRow& row = m_sheet.GetRow(index);

        const bool isMarked = m_sheet.IsMarked(row);
        return {isMarked, row.lastCharged, IndentedName(row.customer, row.hasCredits ? "*" : ""),
                BalType_ZERO_DOLLAR + row.balance, isMarked ? m_sheet.GetCharge(row) : refBalEmptyDollar()};
    }

    // Turns an edit into entered and isLeftOut of the sheet's row, then reads the row back, so the
    // table shows what the sheet made of it. Here w is the row and l the column; rows past the end
    // are ignored.
    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
        if (message != kTableCellChanged || size_t(w) >= RowCount()) return 0;
        m_chosen.Add("rows");
        Row& typed = *static_cast<Row*>(table->rowBuffer);
        FinChrgRow& row = m_sheet.GetRow(size_t(w));
        // The edited column decides. Typing 12.50 into an unmarked row marks it with that amount,
        // and typing 0 leaves the customer out. An edit of the tick clears a typed amount,
        // whichever way it goes.
        const bool wantsMark = l == kMark ? typed.isMarked : IsNonZero(typed.charge);
        row.entered = l == kCharge && wantsMark ? typed.charge : refBalEmptyDollar();
        row.isLeftOut = !wantsMark;
        // This overwrites the user's tick with the sheet's verdict, which is why wantsMark was
        // taken beforehand.
        typed = RowAt(size_t(w));
        // The user wanted the row marked but the sheet does not count it as such. The reason given
        // is a missing overdue balance or else a charge of zero.
        if (wantsMark && !typed.isMarked) {
            KXWarnMsgO(0, KX_HERE, HostText(kRowTexts, row.overdue.empty() ? kNoOverdueBalance : kZeroCharge),
                       false, row.customer.GetName());
        }
        return 0;
    }

    void MarkAll(bool isMarked) {
        m_chosen.Add("rows");
        // Only isLeftOut changes, so amounts typed earlier are kept. Whether a row then counts as
        // marked is still up to the sheet, and no message is shown for those that don't.
        for (size_t n = 0; n < RowCount(); ++n) m_sheet.GetRow(n).isLeftOut = !isMarked;
        ShowRows();
    }

    // --- Assessing ---

    bool Refuse(int16_t object, Warning warning) const {
        FormWinWarnMsg(GetKXWinInstance(), m_window, object, kTextsWarnings, int32_t(warning));
        // Always false, so MayAssess() can tell the user and fail in one statement.
        return false;
    }

    bool MayAssess() const {
        // The permission is checked for the date on the sheet, so the answer can change with that
        // field.
        if (FAILED(PasswordAvailable(kFinanceCharges, kActionCreate, 0, NullDate(), m_sheet.date)))
            return false;
        // The income account has no field in this window, so the warning is placed at the Cancel
        // button.
        if (BillingPrefs::GetFinChrgAccnt().IsNotValid()) return Refuse(kObjCancel, kNoIncomeAccount);
        return m_sheet.style.IsValid() || Refuse(kTemplate, kNoTemplate);
    }

    bool FinChrgLockElements() {
        // Locks the account, the finance charge item and the income account together.
        // LockForSave() gets bare pointers, so the objects are held in m_locked, which outlives
        // this call, until the form unlocks.
        m_locked = {std::make_shared<CAccnt>(m_sheet.account),
                    std::make_shared<CItem>(BillingPrefs::GetFinChrgItem()),
                    std::make_shared<CAccnt>(BillingPrefs::GetFinChrgAccnt())};
        std::vector<CAbstractEdListElement*> elements;
        for (const auto& element : m_locked) elements.push_back(element.get());
        return LockForSave(elements);
    }

    // After a run that was broken off the window stays, with the marks of those who are left.
    bool Assess() {
        // While this is set, posted updates, a new day and list changes are ignored, as they would
        // alter the rows that FinChrgCreateCharges() is working through.
        m_isAssessing = true;
        const bool isDone = FinChrgCreateCharges(m_sheet);
        m_isAssessing = false;
        // Needed after a broken run too, because the sheet may have changed for those already
        // charged.
        ShowRows();
        return isDone;
    }

    // Declared first and therefore destroyed last, so the feature stays locked until the sheet is
    // gone.
    CFeatureLock m_lock;
    FinChrgTag m_sheet;
    FormWinTag* m_window = nullptr;
    HandleAccntDisplay m_display = kAccntMayChange;
    std::vector<std::shared_ptr<CAbstractEdListElement>> m_locked;
    bool m_prefersPrinting = false, m_isUpdatePosted = false, m_isAssessing = false;
    // Empty as long as no typed rate is in force.
    CCurrency m_rateTypedFor;
    Choices m_chosen;
};

struct FinChrgBatchHandler : BatchHandler {
    FinChrgBatchHandler() : BatchHandler(kBatchType) {}
    // The command starts with account 0; GetReadWriteInfo() gives the place where the stored
    // number goes.
    BatchCommand* CreateCommand(int16_t) override { return new FinChrgBatchCommand; }
};
// Both are made and destroyed by the two functions named in kInitialiser, so they don't wait for
// the end of the program.
std::unique_ptr<FinChrgBatchHandler> g_handler;
std::unique_ptr<FinanceChrgCDS> g_dataSource;

int32_t OnFinanceChargesCommand(const CArguments&, const KXCommandMap*) {
    AssessFinanceCharges(CAccnt(), kAccntMayChange);
    return kOk;
}

const FormsInitialiser kInitialiser(FormsInitialiser::kFinanceCharges, &FinChrgInitMod, &FinChrgTermMod);

}  // namespace

void AssessFinanceCharges(const CAccnt& account, HandleAccntDisplay display) {
    if (!FeaturePermissionAvailable(kFinanceCharges, kActionUse, true)) return;
    // A window that is already open is only brought forward, and the account asked for here is not
    // applied to it.
    if (HWND open = FindOurWindow(kFormWindow, kLayout, GetTabrixInstance())) return ChooseWindow(open);
    if (!EnsureFinChrgItemExists()) return;
    // If Open() fails, for instance because the feature lock is taken, the pointer still owns the
    // window object and deletes it.
    auto window = std::make_unique<FinChrgWindow>(account);
    if (window->Open(display)) window.release();  // it goes with its form window
}

// Entry 0 opens the page of templates and gives true; a real template gives false and is left to
// the field.
bool OpensTemplatesPage(int64_t entry) {
    constexpr int64_t kManageTemplates = 0;  // stands before the templates
    if (entry == kManageTemplates) ELLaunchTemplatesPage(1);
    return entry == kManageTemplates;
}

void FinChrgInitMod() {
    // An existing data source is kept, while the handler below is replaced.
    if (!g_dataSource) g_dataSource = std::make_unique<FinanceChrgCDS>();
    g_handler = std::make_unique<FinChrgBatchHandler>();
    KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), "finance_charges", &OnFinanceChargesCommand));
}

// reset() on an empty pointer does nothing, so this can also run when FinChrgInitMod() has not.
void FinChrgTermMod() {
    g_dataSource.reset();
    g_handler.reset();
}
