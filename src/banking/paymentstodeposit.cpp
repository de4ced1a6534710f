/*
 * Lets the user tick payments that wait in Undeposited Funds and puts them on a deposit.
 * ChoosePaymentsToDeposit finds the currencies in which payments wait, settles on one and opens
 * PaymentsWindow, or tells that there are none. Each filling of the window reads payments by the
 * deposit's criteria, filters them by type and merchant, and then ticks those on the deposit and
 * those remembered from before. Ticks go with locks on the payments. The deposit's lines change
 * only on OK, when PutOnDeposit compares them with the ticks. View, sort order and chosen types
 * sit in one state that outlives the window.
 */
#include "src/banking/paymentstodeposit.h"

#include <set>

#include "host/books/catalogmodel/banknumber.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/paymeth.h"
#include "host/books/commonkit/filters.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/storesettings/dbpreferences.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/deposit.h"
#include "host/documents/postingmodel/reconciliation.h"
#include "host/ground/base/messageloop.h"
#include "host/ground/baseruntime/inifiles.h"
#include "host/ground/baseruntime/ops.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/delayedmessages.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formif.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/listobject.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/picklist.h"
#include "host/screen/screenengine/transactionlist.h"
#include "host/screen/screenengine/waitcursor.h"
#include "host/services/carddesk/cardbatches.h"
#include "src/banking/batchreview.h"
#include "src/banking/deposit.h"
#include "src/banking/depositobjects.h"
#include "src/edit/sourceaccount.h"
#include "src/framework/approvals.h"
#include "src/framework/module.h"

using namespace KxEnumerations;
using DepositObjects::DepositText;

// --- Types and currencies of payments ---

PaymentsToDepositState& PaymentsToDeposit() {
    // Made at the first call and kept until the program ends, so the next window opens with the
    // view and sort order of the last one. Every caller shares this one object.
    static PaymentsToDepositState state;
    return state;
}

// Kept in the shared state and not in the window, so that code run by a command can read what
// GetFundingStatus set just before.
bool GetDontFilterByDateInGetFundingStatus() {
    return PaymentsToDeposit().dontFilterByDate;
}
void SetDontFilterByDateInGetFundingStatus(bool on) {
    PaymentsToDeposit().dontFilterByDate = on;
}

// Takes effect at the next filling: the window's view field is bound to this same value.
void CDepositForm::setDepositCCPaymentViewType(PaymentViewType view) {
    PaymentsToDeposit().viewType = view;
}

// The result has one bit for each type, at the position of the type's number. Shows tests a
// payment by looking up its bit.
PaymentTypes PaymentsToDepositState::ShownTypes() const {
    constexpr std::pair<PaymentViewType, uint32_t> kViews[] = {
        {kViewCashAndCheck, 1 << kPayCash | 1 << kPayCheck},
        {kViewAmericanExpress, 1 << kPayAmericanExpress},
        {kViewBankCards, 1 << kPayMasterCard | 1 << kPayDiscover | 1 << kPayVisa},
        {kViewOtherCard, 1 << kPayOtherCard},
        {kViewDebitCard, 1 << kPayDebitCard},
        {kViewECheck, 1 << kPayECheck},
    };
    for (const auto& [view, types] : kViews) {
        if (view == viewType) return types;
    }
    // A view that is not in the table, kViewAllTypes among them, lets every type through.
    return viewType == kViewSelectedTypes ? selectedTypes : PaymentTypes().set();
}

// Gift cards share their row of Select Payment Types with payments that name no method.
PayMethTypeType TypeOfPayment(const TargType& payment) {
    // Gives each payment a type, so that the filter has a bit to look up even when no method was
    // entered.
    return payment.GetPayMeth().IsValid() ? payment.GetPayMeth().GetType() : kPayGiftCard;
}

CCurrency CurrencyOfPayment(const TargType& payment) {
    // A payment that names no currency counts as one in the home currency. Comparing record
    // numbers of currencies works only after this step.
    return payment.GetCurrency().IsValid() ? payment.GetCurrency() : GetHomeCurrency();
}

void SetDepositToCurrency(CDeposit& deposit, const CCurrency& currency) {
    // The usual account for deposits in this currency is found first and handed over together with
    // the currency, so that the two change in one step.
    CAccnt usual;
    GetNewSourceAccnt(usual, TVIEW_DEPOSIT, currency);
    deposit.TakeUpCurrency(currency, usual);
}

namespace {

std::vector<OpenLine> WaitingPayments() {
    // Both sides are asked for, so payments with an open amount below zero come along.
    // DepositFormShowsSomeUndepositedFunds can leave those out.
    return OpenLines(CAccnt(kSpecialUndepositedFunds, kOnlyLook, 0, kFeatureOrdinary), 0, OpenSide::kBoth);
}

// Of those that wait or are on the deposit; the latest comes last.
std::vector<int32_t> CurrenciesOfPayments(const CDeposit& deposit) {
    // May hold the same currency many times, in the order of the payments. An empty result means
    // that nothing waits and the deposit has nothing to show.
    std::vector<int32_t> currencies;
    // The deposit's own currency goes in even if no payment waits. Otherwise the window would not
    // open for a deposit whose payments are to be taken off again.
    if (deposit.GetRecNum() || DepositHasPayments(deposit.GetTEditHandle()))
        currencies.push_back(deposit.GetCurrencyHelper()->GetCurrency().GetRecNum());
    for (const OpenLine& waiting : WaitingPayments()) {
        // With one currency in use the first waiting payment settles the matter, and the others
        // need not be opened.
        if (!PrefGetPrefHandle()->GetUseMultiCurrency()) return {GetHomeCurrency().GetRecNum()};
        currencies.push_back(CurrencyOfPayment(TargType(waiting.line, kFeatureLookOnly)).GetRecNum());
    }
    return currencies;
}

void NoPaymentsToDeposit(bool areInOtherCurrencies) {
    constexpr int32_t kNone = 15140, kNoneInCurrency = 15142, kReceivePayment = 35, kEnterReceipt = 36;
    const int32_t answer = KXActionMessageO(0, KX_HERE, GetKXWinInstance(),
                                            areInOtherCurrencies ? kNoneInCurrency : kNone, nullptr, false);
    // The two commands belong to two answers of the message. Any other answer just closes it.
    if (answer == kReceivePayment) ExecuteCommandDelayed("kxw:recvpmts");
    if (answer == kEnterReceipt) ExecuteCommandDelayed("kxw:cashsale");
}

// False: none was chosen, and they are as they were.
bool SelectPaymentTypes(HWND parent, PaymentTypes& types) {
    constexpr int16_t kLayout = 8850, kFirstBox = 8851;  // each has the number of its type from here on
    // The boxes write into these bytes and not into the caller's set, because a single bit of a
    // bitset has no address to bind to. It also lets a cancel leave the set untouched.
    uint8_t isOn[PaymentTypes().size()];
    // Called for the boxes of the layout to bind each to its type: box 8853 is type 2. The byte
    // gets the present choice before the dialog shows it.
    auto bind = [&](const FormObjTag& box) {
        const size_t type = size_t(box.id - kFirstBox);
        isOn[type] = types[type];
        return FieldEntry(kFieldCheck, &isOn[type]);
    };
    int16_t button = kObjCancel;
    CFormIF dialog;
    FormWinCreate(GetTabrixInstance(), kLayout, &CFormIF::Proc, nullptr, parent, &dialog, 1, &button,
                  FieldsOfLayout(GetTabrixInstance(), kLayout, bind));
    // OK with no box ticked is treated like a cancel, since an empty set would hide every payment.
    if (button != kObjOk || std::ranges::count(isOn, 1) == 0) return false;
    for (size_t type = 0; type < types.size(); ++type) types[type] = isOn[type];
    return true;
}

// Into the log, for whoever looks into a batch that doesn't match.
void DumpPaymentsToDepositList(FOTxlTag* list) {
    constexpr int kEvent = 7;
    // Off unless the entry in the debug settings begins with Y or y. It is read at each filling,
    // so it can be switched on while the program runs.
    const Util::TString wanted =
        _UtilGetPrivateProfileString("Debugging", "DumpP2DList", "N", GetKXDebugIniFileName());
    if (*wanted.c_str() != 'Y' && *wanted.c_str() != 'y') return;
    // An empty list gets a line of its own, so the log tells it apart from a dump that is switched
    // off.
    if (!FOTxlGetCount(list)) {
        KX_LOG(0, kEvent)("No transactions in Payments to Deposit list to dump out.");
        return;
    }
    KX_LOG(0, kEvent)("Date:      View:     Doc:  Amt:  Rec#: Batch ID:");
    KX_LOG(0, kEvent)("_____      _____     ____  ____  _____ _________");
    for (int32_t row = 0; row < FOTxlGetCount(list); ++row) {
        const uint32_t line = FOTxlGetRecNum(list, row);
        const TargType payment(line, kFeatureLookOnly);
        Util::TString text;
        // The batch id stands between > and <, so that an empty one, or one with blanks around it,
        // can be seen in the log.
        text.Format("%s %-9s %4s %6s %5d >%s<", DateToString(payment.GetDate()).c_str(),
                    HostText(kTextsShortNames, payment.GetView()).c_str(),
                    payment.GetNonEmptyDocument().c_str(),
                    Money2Str(FOTxlGetForeignAmount(list, row)).c_str(), int(line),
                    CardBatches::Of(payment).id.c_str());
        KX_LOG(0, kEvent)("%s", text.c_str());
    }
}

// Of a payment that a transfer has taken to the bank in part, the rest.
struct LeftToDepositRules : TxListFormattingRules {
    explicit LeftToDepositRules(const CDeposit& of) : deposit(of) {}
    Util::TString Format(FOTxDictFieldType, const TargType& line) const override {
        // Recount sums with the same call, so the column and the subtotal agree. Change one and
        // the other must follow.
        return Money2Str(deposit.LeftToDeposit(line, 1));
    }
    // Only a reference: the deposit has to live as long as the list that uses these rules.
    const CDeposit& deposit;
};

// --- The window ---

constexpr int16_t kLayout = 8800, kList = 8801, kSelectAll = 8802, kSelectNone = 8803, kCount = 8809,
                  kSubtotal = 8810, kView = 8811, kFundingStatus = 8818, kMerchant = 8824, kCurrency = 8828,
                  kSort = 8830, kServiceHint = 8816, kFeesHint = 8825, kOnlineHint = 8826, kViewsHelp = 8814,
                  kMatchingHelp = 8815;
constexpr int16_t kTableOfPayments = 7;
constexpr auto kPaymentsToDeposit = ApproveUITransChangedFields(21);

int16_t GetSortBy(int32_t sortType) {
    constexpr int16_t kSorts[] = {TCritType::kByDate, TCritType::kByPayMeth, TCritType::kByNumber,
                                  TCritType::kByName, TCritType::kByAmount};
    // The cast turns a negative choice into a huge number, so one comparison catches both ends. A
    // choice outside the table is logged and sorted by payment method.
    if (size_t(sortType) < std::size(kSorts)) return kSorts[sortType];
    KX_LOG(4, 5)("Unsupported sort type used on Payments To Deposit form");
    return TCritType::kByPayMeth;
}

// "Shop...4711": of its number only what follows the twelfth digit is shown.
Util::TString MerchantText(const CAccnt& account) {
    constexpr size_t kHiddenDigits = 12, kShownDigits = 4;
    const std::string number = GetBankNum(account).c_str();
    // The start is held to the length of the number, because substr throws when it begins past the
    // end. A number of 14 digits shows its last two, and one of ten shows none after the dots.
    return Util::TString(account.GetName()) + "..." +
           number.substr(std::min(kHiddenDigits, number.size()), kShownDigits).c_str();
}

// The window for one choosing of payments: built, run once and dropped. It works on the caller's
// deposit by reference and on the shared state, so what the user sets in the view fields stays
// even after a cancel.
class PaymentsWindow : public CFormIF {
  public:
    PaymentsWindow(CDeposit& deposit, std::vector<int32_t> currencies, const CCurrency& shown)
        : m_deposit(deposit), m_currencies(std::move(currencies)), m_currency(shown) {
        // Must be done before Run, which binds the merchant list to its field, and before
        // OnCreate, which counts the entries.
        SetupP2DMerchantAccountList();
    }
    ~PaymentsWindow() override { FOTxlDestroy(m_list); }

    bool Run(HWND parent) {
        int16_t button = kObjCancel;
        FormWinCreate(
            GetTabrixInstance(), kLayout, &Proc, nullptr, parent, this, 1, &button,
            {{kView, kFieldLayoutChoice, &m_state.viewType},
             {kCurrency, kFieldElementAdd,
              MakeBinder<CCurrency>(this, &PaymentsWindow::GetCurrency, &PaymentsWindow::SetCurrency)},
             {kMerchant, kFieldPickList, &m_state.merchantChoice, &m_merchants},
             {kSort, kFieldLayoutChoice, &m_state.sortType},
             {kList, kFieldList, &m_row}});
        // Runs after a cancel too. HasContent is asked only now, when OK may have put payments on
        // the deposit or taken the last one off.
        if (!m_deposit.HasContent()) SetDepositToHomeCurrency();
        return button == kObjOk;
    }

  private:
    // --- Setting up ---

    // The online service goes by the company's name, each terminal by its sub-account of Undeposited Funds.
    void SetupP2DMerchantAccountList() {
        // Back to all merchants at each opening, because the values of the terminals are given out
        // afresh below and an old one could now mean another terminal.
        m_state.merchantChoice = 0;
        m_merchants.items = {{0, DepositText(DepositObjects::kTextAllMerchants)}, {kPickSeparator, "-"}};
        if (CardBatches::HasOnlineService())
            m_merchants.items.push_back({kOnlineMerchant, PrefGetPrefHandle()->GetCompanyName()});
        if (!CardBatches::UserHasPOSMS()) return;
        const CAccnt funds(kSpecialUndepositedFunds, kOnlyLook, 0, kFeatureOrdinary);
        for (int32_t account : GetAccntListPtr()->WithDescendants(funds.GetRecNum())) {
            if (!CardBatches::IsValidPOSMerchantAccount(CAccnt(account))) continue;
            // The value is counted from the entries so far: without the online service the
            // terminals get 4, 5 and so on, with it 5, 6 and so on. They thus stay clear of 0 for
            // all merchants and 2 for the online service.
            const auto choice = int16_t(kOnlineMerchant + m_merchants.items.size());
            m_merchants.items.push_back({choice, MerchantText(CAccnt(account))});
            // Stored under the same value as the entry, which is how Shows gets from the choice to
            // the number that batches carry.
            m_merchantNumbers[choice] = GetBankNum(CAccnt(account));
        }
    }

    bool OnCreate(FormWinTag* window) override {
        // The entry for all merchants and the separator. The merchant field is shown only from two
        // merchants on, that is from four entries.
        constexpr size_t kFixedEntries = 2;
        constexpr int16_t kWidthOfNumber = 150;
        // The window itself goes along as the list's reference value; the static procedures below
        // get back to it from there.
        m_list = FOTxlCreate(
            FormWinGetObjHandle(window, kList), kTxlAlways | kTxlLocksTicked | kTxlTellsRefusals, this,
            &SelectPaymentsTxListProc,
            {kTxlTick, kTxlDate, kTxlTime, kTxlType, kTxlNumber, kTxlPayMeth, kTxlName, kTxlForeignAmount});
        FOTxlSetColTitle(m_list, kTxlNumber, "No.");
        FOTxlSetColWidth(m_list, kTxlNumber, kWidthOfNumber);
        // The amount column shows what is left to deposit and not the full payment. These rules
        // are handed to the list, and the window keeps no pointer to them.
        FOTxlSetFormattingRules(m_list, kTxlForeignAmount, new LeftToDepositRules(m_deposit));
        FOTxlSetClientFilterProc(m_list, &paymentViewFilterProc);
        // Without a merchant service the list has no groups, so no titles that OnRowClick would
        // have to tell from payments.
        if (CardBatches::HasMerchantService()) FOTxlSetGroup(m_list, &BatchOf);
        FormWinSetObjShown(window, kViewsHelp, !CardBatches::HasMerchantService());
        FormWinSetObjShown(window, kMatchingHelp, CardBatches::HasMerchantService());
        FormWinSetObjShown(window, kFundingStatus, CardBatches::HasOnlineService());
        FormWinSetObjShown(window, kSort, !CardBatches::HasOnlineService());
        FormWinSetObjShown(window, kMerchant, m_merchants.items.size() > kFixedEntries + 1);
        FormWinSetObjShown(window, kCurrency, PrefGetPrefHandle()->GetUseMultiCurrency());
        FillPickListWithCurrencies();
        return true;
    }

    void FillPickListWithCurrencies() {
        auto* filter = new CurrencySelectionFilter;
        filter->SetFilterType(kOnlyListed);
        // The set drops repeated currencies. m_currencies itself keeps them.
        for (int32_t currency : std::set(m_currencies.begin(), m_currencies.end()))
            filter->AddRecNumToList(currency);
        SetStdCurrencyDropdownBehavior(m_hFormWin, kCurrency);
        FOEditAddFilter(FormWinGetObjHandle(m_hFormWin, kCurrency), filter);
    }

    static FOTxlGroup BatchOf(const TargType& payment) {
        const CardBatch batch = CardBatches::Of(payment);
        // Payments outside any batch share the empty id and so gather under one title.
        // ToggleBatchGroup knows them by that empty id.
        if (batch.origin == CardBatch::kNone) return {"", DepositText(DepositObjects::kTextNoBatch)};
        return {batch.id, DepositText(DepositObjects::kTextBatchOf, DateToString(batch.date), batch.id)};
    }

    // --- Filling ---

    static int64_t paymentViewFilterProc(TxListTag* lines, TxListProcMsgTag, int64_t, int64_t line) {
        // The way back takes two steps: from the inner lines to the list, and from the list to the
        // window that made it.
        auto* list = static_cast<FOTxlTag*>(TxListGetRefCon(lines));
        return static_cast<PaymentsWindow*>(FOTxlGetRefCon(list))->Shows(uint32_t(line));
    }

    bool Shows(uint32_t line) const {
        // With no filter set each line passes without its payment being opened, which spares the
        // work in the most common long list.
        if (m_state.viewType == kViewAllTypes && !m_state.merchantChoice) return true;
        const TargType payment(line, kFeatureLookOnly);
        if (!m_state.ShownTypes()[size_t(TypeOfPayment(payment))]) return false;
        const CardBatch batch = CardBatches::Of(payment);
        // Has to come before the comparison of numbers: the online service has no entry in
        // m_merchantNumbers, and at() would throw for it.
        if (m_state.merchantChoice == kOnlineMerchant) return batch.origin == CardBatch::kOnline;
        if (!m_state.merchantChoice) return true;
        return batch.origin != CardBatch::kNone &&
               Util::FoldCase(batch.merchantAccount.c_str()) ==
                   Util::FoldCase(m_merchantNumbers.at(m_state.merchantChoice).c_str());
    }

    void UpdateColumnNameWithCurrency() {
        FOTxlSetColTitle(m_list, kTxlForeignAmount,
                         DepositText(DepositObjects::kTextAmountIn, m_currency.GetCode()));
    }

    void ReadPayments() {
        // The window owns the criteria and lends them to the list for the filling below; they are
        // gone when this method returns.
        const std::unique_ptr<TCritType> criteria(
            m_deposit.GetPaymentsToDepositTCrit(GetSortBy(m_state.sortType)));
        if (PrefGetPrefHandle()->GetUseMultiCurrency()) {
            criteria->currency = m_currency.GetRecNum();
            UpdateColumnNameWithCurrency();
        }
        // The batches are read before the list is filled, since the filter and the grouping ask
        // for the batch of a payment while the rows come in.
        CardBatches::Read();
        FOTxlMsgHandler(m_list, nullptr, kFormListFill, int64_t(criteria.get()), 0);
        DumpPaymentsToDepositList(m_list);
    }

    void Fill() {
        ReadPayments();
        // Only an empty list under a filter is left. With all types and all merchants an empty
        // list simply stays, and that also ends the repeated filling from LeaveEmptyView.
        if (!FOTxlGetCount(m_list) && (m_state.viewType != kViewAllTypes || m_state.merchantChoice))
            return LeaveEmptyView();
        // Reached only by a view that can be kept, so this is the view to go back to when a later
        // one is empty or its choice is cancelled.
        m_state.previousViewType = m_state.viewType;
        // Ticks don't outlast a filling by themselves. The deposit's lines are ticked first, then
        // the remembered ones; Recount follows, as it counts both.
        TickLinesOfDeposit();
        ReselectRememberedPayments();
        Recount();
        ReviewMerchantBatches(m_list);
        ShowMerchantServiceLinks();
        // OnCreate shows this button when there is an online service. It goes away as soon as the
        // list has payments and does not come back with a later filling.
        if (FOTxlGetCount(m_list)) FormWinHideObj(m_hFormWin, kFundingStatus);
    }

    // With several currencies the view stays, for another currency may have such payments.
    void LeaveEmptyView() {
        constexpr int32_t kNoneOfType = 1414, kNoneOfTypeAndCurrency = 2031;
        const bool hasMany = PrefGetPrefHandle()->GetUseMultiCurrency();
        // Fill below may end up here again, and the flag keeps that second pass from warning once
        // more.
        if (!std::exchange(m_isLeavingView, true))
            new DelayedWarnMsg(hasMany ? kNoneOfTypeAndCurrency : kNoneOfType);
        m_state.merchantChoice = 0;
        if (!hasMany) {
            // If bank cards are empty and cash and checks came before, the latter are tried next.
            // If they are empty too, the view equals the previous one and all types are shown.
            // There the filling ends, so at most two steps are taken.
            m_state.viewType =
                m_state.viewType == m_state.previousViewType ? kViewAllTypes : m_state.previousViewType;
            Fill();
        }
        m_isLeavingView = false;
        for (int16_t object : {kView, kMerchant}) FormWinRefreshObj(m_hFormWin, object);
        // With several currencies Fill is not repeated, and without this the count and the buttons
        // would still be those of the former list.
        Recount();
    }

    void TickLinesOfDeposit() {
        for (int32_t n = 0; const CDepositTarget* line = m_deposit.GetLine(n); ++n) {
            // The lock comes from the deposit's line and is not acquired anew as in Tick. After
            // the list has been given it, this method lets go of its own hold.
            TransLock* lock = nullptr;
            const int32_t row = FOTxlGetTxListHandle(m_list)->IndexOf(line->GetTargetToLink(&lock));
            FOTxlSetTransLock(m_list, row, lock);
            FOTxlSetCheck(m_list, row, true, false);
            if (lock) lock->Release();
        }
    }

    // --- Ticking ---

    static int64_t SelectPaymentsTxListProc(FOTxlTag* list, TxListTag*, TxListProcMsgTag message, int64_t,
                                            int64_t) {
        if (message < kTxListAdded || message > kTxListChanged) return 0;
        // The recount is posted, not done on the spot, and may run when the window is already
        // closed. It therefore carries the window's handle instead of a pointer to this object,
        // and does nothing if no form belongs to that handle any more.
        MessageLoop::Post(
            [handle = FormWinGetWindow(static_cast<PaymentsWindow*>(FOTxlGetRefCon(list))->m_hFormWin)] {
                if (FormWinTag* window = FormWinHandleFromWindow(handle)) {
                    static_cast<PaymentsWindow*>(static_cast<CFormIF*>(FormWinGetRefCon(window)))->Recount();
                }
            });
        return 0;
    }

    void Tick(int32_t row) {
        LockReturnInfoType info;
        // A negative row is a payment that is not in the list, as happens with a remembered one
        // after a new filling. A row that is ticked already has its lock and must not ask for a
        // second.
        if (row < 0 || FOTxlGetCheck(m_list, row)) return;
        // The lock comes before the tick, so a payment that someone else is using stays unticked.
        // The reason is noted in m_refusals for TickRows to tell.
        if (!FOTxlAcquireTransLock(m_list, row, 0, &info, false))
            return ProcessTransLockFailure(info.state, m_refusals);
        FOTxlSetCheck(m_list, row, true, false);
    }

    void Untick(int32_t row) {
        FOTxlReleaseTransLock(m_list, row);
        FOTxlSetCheck(m_list, row, false, false);
    }

    void TickRows(const std::vector<int32_t>& rows, bool on) {
        const WaitCursor busy;
        // Refusals are gathered over all rows and told in one message at the end. If 3 of 40
        // payments are locked, 37 are ticked and one message covers the 3.
        m_refusals = {};
        for (int32_t row : rows) {
            on ? Tick(row) : Untick(row);
        }
        Recount();
        if (!m_refusals.IsAny()) return;
        MU_TxInTblMultipleMsg(kTableOfPayments, m_refusals.deleted, m_refusals.changed, m_refusals.inUse)
            .ShowMessage();
    }

    template <class Test>
    std::vector<int32_t> RowsWhere(Test test) const {
        // The rows are collected before anything is ticked, so changes made by TickRows can't
        // affect the test. The numbers hold only until the next filling.
        std::vector<int32_t> rows;
        for (int32_t row = 0; row < FOTxlGetCount(m_list); ++row) {
            if (test(row)) rows.push_back(row);
        }
        return rows;
    }

    // A click on the title of a batch is one on all its payments.
    int64_t OnRowClick(int32_t rowOfObject) {
        // The row of the object counts titles as well. The call turns it into the number of a
        // payment, or into kTxlGroupTitle; the row after a title is the first payment of its
        // batch.
        const int32_t row = FOTxlGetItemFromRow(m_list, rowOfObject);
        if (row == kTxlGroupTitle) return ToggleBatchGroup(FOTxlGetItemFromRow(m_list, rowOfObject + 1));
        FOTxlToggle(m_list, row);
        Recount();
        return 1;
    }

    // All follow the batch's first payment. False: these payments are in no batch.
    bool ToggleBatchGroup(int32_t first) {
        auto batchAt = [this](int32_t at) {
            return CardBatches::Of(*FOTxlGetTxListHandle(m_list)->GetLine(at)).id;
        };
        if (batchAt(first).IsEmpty()) return false;
        // Each row of the batch gets the opposite of the first one's state, whatever its own was.
        // If the first is ticked and the second is not, both end up unticked.
        TickRows(RowsWhere([&](int32_t each) { return batchAt(each) == batchAt(first); }),
                 !FOTxlGetCheck(m_list, first));
        return true;
    }

    void Recount() {
        const int32_t listed = FOTxlGetCount(m_list), ticked = FOTxlGetSelectedCount(m_list);
        BalType subtotal = BalType_ZERO_DOLLAR;
        for (int32_t row = 0; row < listed; ++row) {
            const TargType* payment = FOTxlGetTxListHandle(m_list)->GetLine(row);
            if (FOTxlGetCheck(m_list, row)) subtotal = subtotal + m_deposit.LeftToDeposit(*payment, 1);
        }
        m_state.somePaymentsLeft = ticked < listed;
        // Changed only while all types are shown. In a narrower view it keeps the last answer for
        // the whole list, whereas somePaymentsLeft speaks of the present view.
        if (m_state.viewType == kViewAllTypes) m_state.leftoverInAllTypes = ticked < listed;
        FormWinSetObjEnabled(m_hFormWin, kSelectAll, ticked < listed);
        FormWinSetObjEnabled(m_hFormWin, kSelectNone, ticked > 0);
        FormWinSetObjTitle(m_hFormWin, kCount,
                           DepositText(DepositObjects::kTextSelected, std::to_string(ticked).c_str(),
                                       std::to_string(listed).c_str()));
        const Util::TString code =
            PrefGetPrefHandle()->GetUseMultiCurrency() ? Util::TString(m_currency.GetCode()) + "  " : "";
        FormWinSetObjTitle(m_hFormWin, kSubtotal, code + Money2Str(subtotal));
        FormWinInvalObj(m_hFormWin, kList, 1, 0);
    }

    // --- Events ---

    int64_t OnEvent(FormWinTag*, FormEventType event, FormObjTag* object, int16_t id, int64_t d1,
                    int64_t d2) override {
        switch (event) {
            case kFormListFill:
                // ReadPayments passes this same event straight to the list's own handler. Sent
                // through here, it would start Fill again without end.
                return Fill(), 0;
            case kFormListRowClick:
                return OnRowClick(int32_t(d1));
            case kFormListOpen:
                return d1 ? kClickDefault : kClickHandled;  // Enter is OK, a double click only ticks
            case kFormLinkTexts:
                return OnGetLinkInfo(id, *reinterpret_cast<LinkMsgTag*>(d1));
            case kFormSave:
                // Turned round: success answers zero, and a refusal by PutOnDeposit answers one.
                return !PutOnDeposit();
            default:
                return id == kList ? FOTxlMsgHandler(m_list, object, event, d1, d2) : 0;
        }
    }

    void ShowMerchantServiceLinks() {
        constexpr uint32_t kCards = 1 << kPayAmericanExpress | 1 << kPayMasterCard | 1 << kPayDiscover |
                                    1 << kPayVisa | 1 << kPayOtherCard;
        // All types would contain the cards too, but the hint is meant for a view narrowed to
        // types with at least one card among them.
        const bool showsCards =
            m_state.viewType != kViewAllTypes && (m_state.ShownTypes() & PaymentTypes(kCards)).any();
        const bool isOnline = CardBatches::HasOnlineService();
        FormWinSetObjShown(m_hFormWin, kOnlineHint, isOnline);
        FormWinSetObjShown(m_hFormWin, kFeesHint, !isOnline && CardBatches::UserHasPOSMS());
        FormWinSetObjShown(m_hFormWin, kServiceHint, showsCards && !CardBatches::HasMerchantService());
    }
    static bool OnGetLinkInfo(int16_t id, LinkMsgTag& link) {
        constexpr std::pair<int16_t, const char*> kTopics[] = {
            {kServiceHint, "HAP_MERCHANT_SVC_MATCH_PMT_WITH_DEPOSITS"},
            {kFeesHint, "HAP_FEES_CALCULATOR"},
            {kOnlineHint, "HAP_LEARN_MATCH_CC_PMT"},
            {kViewsHelp, "HAP_PAYMENT_METHOD_TYPE_VIEWS"},
            {kMatchingHelp, "HAP_MERCHANT_SVC_USE_VIEWS_TO_MATCH_DEPOSITS"},
        };
        for (const auto& [object, topic] : kTopics) {
            // An object that is not in the table leaves the command as it came.
            if (object == id) link.command = Util::TString("kxw:kxhelp?action=show&hapid=") + topic;
        }
        return true;
    }

    void OnDataChanged(int16_t id) override {
        // A change of currency is dealt with in SetCurrency, which fills the list itself. Going on
        // here would fill it twice.
        if (id == kList || id == kCurrency) return;
        const bool selectsTypes = id == kView && m_state.viewType == kViewSelectedTypes;
        if (selectsTypes && !SelectPaymentTypes(FormWinGetWindow(m_hFormWin), m_state.selectedTypes)) {
            // The list still shows the previous view, so putting the field back is enough and no
            // filling is needed.
            m_state.viewType = m_state.previousViewType;
            return FormWinRefreshObj(m_hFormWin, kView);
        }
        // Only a new order keeps the ticks made by hand. After a change of view or merchant the
        // payments on the deposit are ticked again and the others are not.
        if (id == kSort) RememberSelectedPayments();
        Fill();
    }

    const CCurrency& GetCurrency() const { return m_currency; }
    HRESULT SetCurrency(const CCurrency& currency, CBFunctor0) {
        constexpr int32_t kDropsTicks = 219;
        const bool isOther = currency.IsValid() && !(currency == m_currency);
        // The question comes up only if there are ticks to lose. After a No the currency stays and
        // the list is not touched.
        if (isOther && (!FOTxlGetSelectedCount(m_list) || KXConfirmMsgO(0, KX_HERE, kDropsTicks, 0, false))) {
            m_currency = currency;
            Fill();
        }
        return kOk;
    }

    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override {
        if (id == kSelectAll || id == kSelectNone)
            TickRows(RowsWhere([](int32_t) { return true; }), id == kSelectAll);
        if (id == kFundingStatus) GetFundingStatus();
        // OK passes three gates in turn: something is chosen, the approvals succeed, and the user
        // accepts a warning about batches, if there is one. The first that fails keeps the window
        // open, and the later ones are not tried.
        if (id != kObjOk) return kClickDefault;
        if (!IsAnyChosen()) return kClickHandled;
        if (ApproveUITransChanged(kPaymentsToDeposit, m_list).ApproveAll().Failed()) return kClickHandled;
        const int32_t warning = ReviewMerchantBatches(m_list);
        const bool goesOn =
            !warning || KXActionMessageO(0, KX_HERE, GetKXWinInstance(), warning, nullptr, false) != 0;
        return goesOn ? kClickDefault : kClickHandled;
    }

    // Payments may be taken off the deposit again.
    bool IsAnyChosen() {
        constexpr int32_t kNothingTicked = 2912;
        // Passes with nothing ticked if the deposit has payments, or if the list is empty and
        // there is nothing to tick.
        if (DepositHasPayments(m_deposit.GetTEditHandle()) || !FOTxlGetCount(m_list)) return true;
        if (FOTxlGetSelectedCount(m_list)) return true;
        KXWarnMsgO(0, KX_HERE, kNothingTicked);
        return false;
    }

    void RememberSelectedPayments() {
        for (int32_t row : RowsWhere([this](int32_t each) { return FOTxlGetCheck(m_list, each); })) {
            // The record number is kept and not the row, because rows shift when the list is
            // filled anew.
            m_remembered.push_back(FOTxlGetRecNum(m_list, row));
        }
    }

    void ReselectRememberedPayments() {
        // The store is emptied before the ticking, so a payment is tried once and then forgotten.
        // Those missing from the new list give a negative row, which Tick passes over.
        for (uint32_t line : std::exchange(m_remembered, {}))
            Tick(FOTxlGetTxListHandle(m_list)->IndexOf(line));
    }

    // The service is asked at most once in a quarter of an hour, and by one program at a time.
    void GetFundingStatus() {
        constexpr char kLastAsked[] = "Corvane:KXMS:Recon:FundingStatus/LastFundingStatusTime";
        constexpr int64_t kPause = 900;
        if (!FeaturePermissionAvailable(kDeposits, kActionChange, true)) return;
        Util::TString last;
        DBPreferences::GetCompanyDBPreference(kLastAsked, last);
        const int64_t now = GetKXRealSystemTime();
        CFeatureLock asking;
        LockReturnInfoType info;
        // Tried before the time is compared, so a request under way elsewhere is reported as such
        // and not as one made too soon.
        const bool isInUse = !asking.AcquireLock(&info, GetKXWinInstance(), kDeposits);
        // Asked at 1000, the service is refused at 1899 and free again at 1900. An empty
        // preference reads as 0, which is long past, so the first request goes through.
        if (isInUse || now - std::atoll(last) < kPause) {
            using namespace DepositObjects;
            MessageContextContainer(__FILE__, __LINE__, __func__)
                .InfoMsgO(GetKXWinInstance(), 0, "Brennick Merchant Service Message",
                          DepositText(isInUse ? kTextFundingInUse : kTextFundingTooSoon));
            return;
        }
        // Written before the request, so that one that fails also starts the pause.
        DBPreferences::SetCompanyDBPreference(kLastAsked, std::to_string(now).c_str());
        // Fill below drops the ticks made by hand, so they are noted first.
        RememberSelectedPayments();
        SetDontFilterByDateInGetFundingStatus(true);
        ExecuteCommandInCurrentContext("kxw:GetOnlineReconData");
        Fill();
    }

    // --- OK ---

    // Lines of the deposit that the view does not show stay.
    bool PutOnDeposit() {
        constexpr int32_t kTwoCurrencies = 30800;
        TxListTag* lines = FOTxlGetTxListHandle(m_list);
        // A different currency matters only if something is ticked. A deposit with content refuses
        // it before any line is changed; an empty one takes the currency over first, so that the
        // payments are inserted into a deposit of their own currency.
        if (!(m_currency == m_deposit.GetCurrencyHelper()->GetCurrency()) && FOTxlGetSelectedCount(m_list)) {
            if (m_deposit.HasContent())
                return FormWinWarnMsg(GetKXWinInstance(), m_hFormWin, kCurrency, kTextsWarnings,
                                      kTwoCurrencies),
                       false;
            SetDepositToCurrency(m_deposit, m_currency);
        }
        std::set<int32_t> onDeposit;
        // Runs from the end, because deleting a line moves up those behind it.
        for (int32_t n = m_deposit.GetRowCount() - 1; n >= 0; --n) {
            const CDepositTarget* line = m_deposit.GetLine(n);
            const int32_t row = lines->IndexOf(line->GetTargetToLink());
            const bool isUnticked = row >= 0 && !FOTxlGetCheck(m_list, row);
            if (isUnticked || line->IsEmpty()) m_deposit.DeleteTargetsAt(n, 1);
            onDeposit.insert(row);
        }
        for (int32_t row = 0; row < lines->GetCount(); ++row) {
            if (!FOTxlGetCheck(m_list, row) || onDeposit.contains(row)) continue;
            // New payments go to the end, each with the lock that its tick obtained, so the
            // deposit gets the lock along with the payment.
            m_deposit.InsertPayment(m_deposit.GetRowCount(), FOTxlGetRecNum(m_list, row),
                                    FOTxlGetTransLock(m_list, row));
        }
        return true;
    }

    // A deposit that is left with nothing begins anew.
    void SetDepositToHomeCurrency() {
        if (!m_deposit.GetCurrencyHelper()->GetCurrency().IsHomeCurrency())
            SetDepositToCurrency(m_deposit, GetHomeCurrency());
    }

    // Must differ from 0, which stands for all merchants, and from the values that
    // SetupP2DMerchantAccountList counts out to the terminals.
    static constexpr int16_t kOnlineMerchant = 2;

    CDeposit& m_deposit;
    PaymentsToDepositState& m_state = PaymentsToDeposit();
    // In the order in which CurrenciesOfPayments found them, repeats included.
    const std::vector<int32_t> m_currencies;
    CCurrency m_currency;  // of the payments that are shown
    PickListTag m_merchants;
    std::map<int32_t, Util::TString> m_merchantNumbers;  // of the terminals, by their value in that list
    // Null until OnCreate makes the list; the destructor gives it back.
    FOTxlTag* m_list = nullptr;
    int32_t m_row = -1;
    std::vector<uint32_t> m_remembered;  // ticked again after the next filling
    // Cleared at the start of each TickRows and read at its end.
    TransLockErrorFlags m_refusals;
    bool m_isLeavingView = false;
};

}  // namespace

bool ChoosePaymentsToDeposit(CDeposit& deposit, HWND parent, bool isAskedFor) {
    const std::vector<int32_t> currencies = CurrenciesOfPayments(deposit);
    CCurrency shown = deposit.GetCurrencyHelper()->GetCurrency();
    auto isWaiting = [&currencies](const CCurrency& currency) {
        return std::ranges::count(currencies, currency.GetRecNum()) > 0;
    };
    // A new deposit may stand on a foreign account that nobody has chosen.
    const bool isHomeMeant = !isAskedFor && isWaiting(GetHomeCurrency());
    // Another currency is tried only for a deposit without content. The home currency is
    // preferred; failing that, the currency of the last payment is taken. If payments wait in
    // euros and then in pounds, and neither is the home currency, pounds are shown.
    if ((isHomeMeant || !isWaiting(shown)) && !currencies.empty() && !deposit.HasContent()) {
        shown = isWaiting(GetHomeCurrency()) ? GetHomeCurrency() : CCurrency(currencies.back());
    }
    if (isWaiting(shown)) return PaymentsWindow(deposit, currencies, shown).Run(parent);
    // A choosing that the user did not ask for ends silently. The message differs when payments do
    // wait, but in currencies other than the deposit's.
    if (isAskedFor) NoPaymentsToDeposit(!currencies.empty());
    return false;
}

bool DepositFormShowsSomeUndepositedFunds(bool onlyPositive, bool onlyCards) {
    // The search stops at the first payment that fits, and the payment itself is opened only if
    // cards are asked for. An open amount of zero passes as positive; with nothing waiting the
    // answer is false.
    return std::ranges::any_of(WaitingPayments(), [=](const OpenLine& waiting) {
        return !(onlyPositive && waiting.open.IsNegative()) &&
               (!onlyCards || IsCreditCard(TargType(waiting.line, kFeatureLookOnly).GetPayMeth()));
    });
}
