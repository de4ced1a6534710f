/*
 * Searches customers and their open charges, and lets the user pick one of the hits in a dialog.
 * The dialog's fields write straight into m_wanted, which Search passes to ArFetcher::Query; the
 * query fills m_found, and GetData gives the text of each cell from it. UseSelected leaves the
 * choice in m_customer, m_debit and m_searched and closes the window. A row number is a position
 * in m_found, so it holds only until the next query.
 */
#include "src/receivables/arfetcher.h"

#include <algorithm>
#include <set>

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/openamounts.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/books/settingsstore/user.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/keycodes.h"
#include "src/framework/module.h"

// --- The search ---

namespace {

bool Fits(const OpenLine& open, const ArFetcher::Wanted& wanted) {
    // Fetches the stored line only for the cases that call it; the date searches get by with what
    // the open line carries.
    const auto stored = [&] { return TargType(open.line, kFeatureLookOnly); };
    switch (wanted.searchBy) {
        case ArFetcher::kSearchByDebitNumber:
            // An empty number fits every charge. Otherwise the whole number has to match, without
            // regard to case: "a12" finds "A12" but not "A123".
            return wanted.text.IsEmpty() ||
                   Util::FoldCase(stored().GetDocument()) == Util::FoldCase(wanted.text);
        case ArFetcher::kSearchByDebitAmount:
            return stored().GetForeignAmount() == wanted.amount;
        case ArFetcher::kSearchByDebitAmountRange: {
            const BalType amount = stored().GetForeignAmount();
            // Both ends belong to the range, so 100 to 200 finds charges of exactly 100 and of
            // exactly 200. Without a second amount it finds everything from 100 up.
            return wanted.amount <= amount && (!wanted.upTo.HasFigure() || amount <= wanted.upTo);
        }
        case ArFetcher::kSearchByDebitDate:
            return open.date == wanted.date;
        default:
            // Takes the range of dates, again with both ends included; an empty last date leaves
            // it open.
            return wanted.from <= open.date && (wanted.until.IsZero() || open.date <= wanted.until);
    }
}

// Without an account: on all of receivables.
std::vector<OpenLine> OpenCharges(const CAccnt& account, int32_t customer) {
    if (account.IsValid()) return OpenLines(account, customer, OpenSide::kCharges);
    std::vector<OpenLine> all;
    CAccnt each;
    // Hidden accounts are gone through as well, since charges on them can still be open.
    EdListViewIter accounts(GetAccntListPtr(), KxEnumerations::kAccntReceivable + 1, kWithHidden);
    for (bool more = accounts.First(each); more; more = accounts.Next(each))
        std::ranges::copy(OpenLines(each, customer, OpenSide::kCharges), std::back_inserter(all));
    return all;
}

}  // namespace

int32_t ArFetcher::GetArAccountRecNum(int32_t index) const {
    const uint32_t line = m_found[size_t(index)].line;
    return line ? TargType(line, kFeatureLookOnly).GetAccnt().GetRecNum() : 0;
}

void ArFetcher::Add(int32_t customer, uint32_t line, uint32_t master) {
    // The folded name is stored as the sort key, so that sorting needn't look up the customer for
    // every comparison.
    m_found.push_back({customer, line, master, Util::FoldCase(CName(customer).GetQualifiedName())});
}

// Each with his open charges.
void ArFetcher::FindCustomers(const Wanted& wanted) {
    const std::string text = Util::FoldCase(wanted.text);
    CName customer;
    EdListViewIter customers(GetNameListPtr(), KxEnumerations::kNameCustomer + 1,
                             wanted.withInactive ? kWithHidden : kLeaveHiddenOut);
    for (bool more = customers.First(customer); more; more = customers.Next(customer)) {
        // Account number is what remains when the search is neither by name nor by company.
        const Util::TString own = wanted.searchBy == kSearchByName ? customer.GetQualifiedName()
                                  : wanted.searchBy == kSearchByCompany
                                      ? Util::TString(customer.GetCompanyName())
                                      : Util::TString(customer.GetNoteOrAccNum());
        // A part of the text is enough, and an empty one is found in every customer.
        if (Util::FoldCase(own).find(text) == std::string::npos) continue;
        Add(customer.GetRecNum(), 0, 0);
        for (const OpenLine& open : OpenCharges(wanted.account, customer.GetRecNum())) {
            Add(open.name, open.line, open.master);
            // Set only when a charge stands below a customer; GetData then indents the charges.
            m_isMixed = true;
        }
    }
}

void ArFetcher::Query(const Wanted& wanted) {
    m_found.clear();
    m_isMixed = false;
    // Relies on the order of the SearchBy values: those that look for customers come before
    // kSearchByDebitNumber. A new one has to be put on the right side of it; ShowCriterion
    // compares in the same way.
    if (wanted.searchBy < kSearchByDebitNumber) {
        FindCustomers(wanted);
    } else {
        // Customer 0 stands for no particular one.
        for (const OpenLine& open : OpenCharges(wanted.account, 0)) {
            if (Fits(open, wanted)) Add(open.name, open.line, open.master);
        }
    }
    std::ranges::sort(m_found, {}, [](const Found& found) { return std::tie(found.order, found.line); });
}

Util::TString ArFetcher::GetData(int32_t index, Field field) const {
    const Found& found = m_found[size_t(index)];
    const CName customer(found.customer);
    if (field == kName)
        return Util::TString(m_isMixed && found.line ? "   " : "") + customer.GetQualifiedName();
    if (field == kCompany) return customer.GetCompanyName();
    if (field == kAccountNumber) return customer.GetNoteOrAccNum();
    // A customer's own row has no type, number, date, amount or memo. The fields above need no
    // charge, so they are answered before this.
    if (!found.line) return {};
    const TargType line(found.line, kFeatureLookOnly);
    switch (field) {
        case kType:
            return HostText(kTextsViewNames, line.GetView());
        case kNumber:
            return line.GetDocument();
        case kDate:
            return DateToString(line.GetDate());
        case kAmount:
            return Money2Str(line.GetForeignAmount());
        default:
            return line.GetStrMemo();
    }
}

// --- Its window ---

namespace {

constexpr int16_t kLayout = 28301, kColumns = 28302, kTexts = 14524;
constexpr int16_t kReceivables = 101, kSearchBy = 102, kFirstAmount = 103, kSecondAmount = 105, kDay = 107,
                  kFrom = 109, kUntil = 111, kText = 113, kMatches = 115, kResults = 117, kSearch = 118,
                  kUse = 119, kStatus = 120, kWithInactive = 121;
constexpr int16_t kTextNoMatch = 17;
constexpr char kRemembered[] = "ARFetcher.searchBy";

struct Criterion {
    ArFetcher::SearchBy searchBy;
    int16_t text, caption;  // of the choice, of its first field; 0: the layout's
    int16_t first, second;  // its fields
};
// The constructor builds the choices from this table and ShowCriterion looks up the fields in it,
// so a new way to search needs a row here. A 0 for the second field means that there is only one.
constexpr Criterion kCriteria[] = {
    {ArFetcher::kSearchByDebitNumber, 1, 13, kText, 0},
    {ArFetcher::kSearchByDebitAmount, 2, 14, kFirstAmount, 0},
    {ArFetcher::kSearchByDebitAmountRange, 3, 15, kFirstAmount, kSecondAmount},
    {ArFetcher::kSearchByDebitDate, 4, 0, kDay, 0},
    {ArFetcher::kSearchByDebitDateRange, 5, 0, kFrom, kUntil},
    {ArFetcher::kSearchByName, 6, 10, kText, 0},
    {ArFetcher::kSearchByCompany, 8, 11, kText, 0},
    {ArFetcher::kSearchByAccountNumber, 9, 12, kText, 0},
};

}  // namespace

ArFetcherDlg::ArFetcherDlg(const CAccnt& receivables) : m_searched(receivables) {
    m_wanted.account = receivables;
    // A search by date starts out with today, one by range with the fiscal year up to today.
    m_wanted.date = m_wanted.until = GetSystemDate();
    m_wanted.from = FirstDateOfFisYear();
    for (const Criterion& each : kCriteria)
        PickListAddItem(&m_choices, int16_t(each.searchBy), HostText(kTexts, each.text));
}

int16_t ArFetcherDlg::RunFetcherDialog(HWND owner) {
    constexpr int32_t kReceivablesView = KxEnumerations::kAccntReceivable + 1;
    UserValues& remembered = *GetCurrentUser()->GetUsersAVM();
    // A remembered value counts only if it is still among the choices; ShowCriterion would find no
    // row for any other.
    if (int32_t last = 0;
        SUCCEEDED(remembered.GetValue(kRemembered, last)) && PickListIDToItem(&m_choices, int16_t(last)) >= 0)
        m_wanted.searchBy = last;
    FormWinCreate(GetTabrixInstance(), kLayout, &Proc, nullptr, owner, static_cast<CFormIF*>(this), 1,
                  nullptr,
                  {{kSearchBy, kFieldPickList, &m_wanted.searchBy, &m_choices},
                   {kText, kFieldString, &m_wanted.text},
                   {kFirstAmount, kFieldAmount, &m_wanted.amount},
                   {kSecondAmount, kFieldAmount, &m_wanted.upTo},
                   {kDay, kFieldDate, &m_wanted.date},
                   {kFrom, kFieldDate, &m_wanted.from},
                   {kUntil, kFieldDate, &m_wanted.until},
                   {kWithInactive, kFieldCheck, &m_wanted.withInactive},
                   {kReceivables, kFieldElement, &m_wanted.account, kReceivablesView},
                   {kResults, kFieldList, &m_row}});
    // Stored however the window was closed, so the way of searching is kept after a cancel too.
    remembered.SetValue(kRemembered, m_wanted.searchBy);
    // No button is asked for: only UseSelected sets m_customer, so a valid one means that a row
    // was chosen.
    return m_customer.IsValid() ? kObjOk : kObjCancel;
}

bool ArFetcherDlg::OnCreate(FormWinTag* window) {
    FormWinSetObjShown(
        window, kReceivables,
        AccntTypeHasMult(KxEnumerations::kAccntReceivable, KxEnumerations::kSpecialReceivables));
    m_list.SetFormObj(FormWinGetObjHandle(window, kResults), GetTabrixInstance(), kColumns);
    // There is nothing to use until a search has found something; Search switches the button on.
    FormWinDisableObj(window, kUse);
    FormWinSetDefButton(window, kSearch);
    ShowCriterion();
    return true;
}

void ArFetcherDlg::ShowCriterion() {
    // The result is used without a test for the end, so searchBy must have its row in the table.
    const Criterion& chosen = *std::ranges::find(kCriteria, m_wanted.searchBy, &Criterion::searchBy);
    // For a range of amounts this shows the two amount fields and hides the other four. A second
    // field of 0 matches none of them.
    for (int16_t field : {kText, kFirstAmount, kSecondAmount, kDay, kFrom, kUntil})
        FormWinSetObjShown(m_hFormWin, field, field == chosen.first || field == chosen.second);
    // kText and kFirstAmount serve several criteria and need the fitting caption each time. The
    // date fields belong to one criterion each and keep the layout's.
    if (chosen.caption)
        FormWinGetObjHandle(m_hFormWin, chosen.first)->title = HostText(kTexts, chosen.caption);
    // Only the search for customers looks at withInactive.
    FormWinSetObjEnabled(m_hFormWin, kWithInactive, chosen.searchBy < ArFetcher::kSearchByDebitNumber);
}

void ArFetcherDlg::OnDataChanged(int16_t id) {
    if (id == kSearchBy) ShowCriterion();
}

void ArFetcherDlg::Search() {
    constexpr int kWithTextSelected = 2;
    // Emptied before the query, so the list can't ask for rows of the old result while m_found is
    // being refilled.
    m_list.SetRowCount(0);
    m_list.fetcher.Query(m_wanted);
    // Notes the account that these results belong to, as the field may be changed afterwards
    // without a new search.
    m_searched = m_wanted.account;
    const int32_t count = m_list.fetcher.GetCount();
    m_list.SetRowCount(count);
    FormWinSetObjTitle(m_hFormWin, kMatches, std::to_string(count).c_str());
    FormWinSetObjTitle(m_hFormWin, kStatus, count ? Util::TString() : HostText(kTexts, kTextNoMatch));
    FormWinSetObjEnabled(m_hFormWin, kUse, count > 0);
    if (count == 0) return;
    m_list.SelectRow(0);
    FormWinSelectObj(m_hFormWin, kResults, kWithTextSelected);
}

void ArFetcherDlg::UseSelected() {
    const int32_t row = m_list.GetSelRow();
    // Without a selection, or with a row outside the results, the window simply stays open.
    if (row < 0 || row >= m_list.fetcher.GetCount()) return;
    m_customer = CName(m_list.fetcher.GetCustomerRecNum(row));
    m_debit = m_list.fetcher.GetDebitRecNum(row);
    // A charge brings its own account along, which matters after a search over all of them. For a
    // customer's row the account that was searched stays.
    if (m_debit) m_searched = CAccnt(m_list.fetcher.GetArAccountRecNum(row));
    FormWinAbort(m_hFormWin);
}

FormClickReturnType ArFetcherDlg::OnObjClick(int16_t id, int64_t, int64_t, int16_t*) {
    if (id == kSearch) Search();
    if (id == kUse) UseSelected();
    return id == kSearch || id == kUse ? kClickHandled : kClickDefault;
}

int64_t ArFetcherDlg::OnEvent(FormWinTag*, FormEventType event, FormObjTag*, int16_t id, int64_t d1,
                              int64_t d2) {
    if (id != kResults) return 0;
    // d1 points to a key only in a key event, so the event is tested before the cast.
    const bool isEnter = event == kFormKey && *reinterpret_cast<KeyEvenInfoTag*>(d1)->key == kKeyEnter;
    if (event != kFormListOpen && !isEnter) return m_list.FormMsgHandler(event, d1, d2);
    // Opening a row or pressing Enter on it does the same as the use button, even though kSearch
    // is the window's default button.
    UseSelected();
    return kClickHandled;
}
