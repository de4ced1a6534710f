// Each choice of each dialog that prints, alone, in a company that deals in dollars and euros: what is on
// paper is what the books have, and what isn't on paper still waits for it.

#include <map>

#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/pageoutput/pdfoutput.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/services/addonfunctions/outgoingmessage.h"
#include "tests/framework/eurofirm.h"
#include "tests/printing/printdialog.h"
#include "tests/support/printedtext.h"

namespace {

using testing::ContainsRegex;
using testing::HasSubstr;

// Of each kind four wait: two in dollars and two in euros. Employees are paid in dollars.
constexpr size_t kPapers = 4;
// The four tables run side by side: index n gives the amount and the payee of one paper, and 0 and
// 1 are in dollars, 2 and 3 in euros. The amounts all differ, so a paper that bears the figure of
// another one is noticed.
constexpr const char* kAmounts[kPapers] = {"110.00", "40.00", "60.00", "25.00"};
// ExpectWaiting takes any occurrence of a name in the dialog for a listed paper, so no name here
// may be a part of other words that the window shows.
constexpr const char* kCustomers[kPapers] = {"Miller", "Baker", "Zermatt", "Zug"};
// FillACheck tells a vendor paid in euros by the initial Z. One with another initial would be paid
// from "Checking".
constexpr const char* kVendors[kPapers] = {"Ashford Timber", "Birch", "Zurich", "Zollikon"};
constexpr const char* kEmployees[kPapers] = {"Ada", "Bert", "Cleo", "Dora"};

struct PaperKind {
    const char* name;
    TViewType view;
    const char* dialog;
    void (*fill)(User& user, const char* payee, const char* amount);
    // Without accounts both stay null, and the dialog has a single list with all four papers in
    // it.
    const char* accounts[2] = {};  // each has a list of its own: dollars, and euros
    int Lists() const { return accounts[1] ? 2 : 1; }
    bool IsOfVendors() const { return view == TVIEW_CHECK || view == TVIEW_PURCHORD; }
    bool IsPaycheck() const { return view == TVIEW_PAYCHECK; }
    bool IsCheck() const { return view == TVIEW_CHECK || IsPaycheck(); }
    const char* Payee(size_t n) const {
        return (IsPaycheck() ? kEmployees : IsOfVendors() ? kVendors : kCustomers)[n];
    }
    // What is in dollars stands bare, the rest after its currency: for n = 2 an invoice is listed
    // as "EUR 60.00", a paycheck as "60.00".
    std::string Listed(size_t n) const {
        return (n < 2 || IsPaycheck() ? "" : "EUR ") + std::string(kAmounts[n]);
    }
    // This is a regular expression, hence the brackets around the asterisk and the dollar sign.
    // For n = 0 a check has to match "[*][*]110.00" and an invoice "Total +[$]110.00", where the
    // plus allows for any number of spaces. For n = 2 an invoice has to match "Total +EUR 60.00".
    std::string Printed(size_t n) const {
        return (IsCheck() ? "[*][*]" : n < 2 ? "Total +[$]" : "Total +") + Listed(n);
    }
};

void FillASale(User& user, const char* payee, const char* amount) {
    user.Type("Customer:Job", payee);
    user.Cell(1, "Item", "Delivery");
    user.Cell(1, "Amount", amount);
}

void FillACheck(User& user, const char* payee, const char* amount) {
    // The account has to be in the currency of the payee: "Giro" is the one in euros that SetUp
    // makes.
    user.Type("Bank account", payee[0] == 'Z' ? "Giro" : "Checking");
    user.Type("Pay to the order of", payee);
    user.Cell(1, "Account", "Rent");
    user.Cell(1, std::to_string(ExpenseColumn::kAmount), amount);
}

void FillAnOrder(User& user, const char* payee, const char* amount) {
    user.Type("Vendor", payee);
    user.Cell(1, "Item", "Delivery");
    user.Cell(1, "Amount", amount);
}

void FillAPaycheck(User& user, const char* payee, const char* amount) {
    user.Type("Pay to the order of", payee);
    user.Click("Paycheck Detail");
    user.Cell(1, "Payroll Item", "Salary");
    user.Cell(1, "Amount", amount);
    user.Click("OK");
}

// EveryForm begins after that many entries of kKinds. Another kind of check has to be put among
// the first ones, and this number raised with it.
constexpr size_t kKindsOfChecks = 2;  // the first ones
// The name becomes the end of a test's name, so it has to be unique and made of letters, digits
// and underscores alone: "CreditMemos" has no space, though its dialog has one.
const PaperKind kKinds[] = {
    {"Paychecks", TVIEW_PAYCHECK, "Print Paychecks", &FillAPaycheck},
    {"Checks", TVIEW_CHECK, "Print Forms: Checks", &FillACheck, {"Checking", "Giro"}},
    {"Invoices",
     TVIEW_INVOICE,
     "Print Forms: Invoices",
     &FillASale,
     {"Accounts Receivable", "Accounts Receivable - EUR"}},
    {"CreditMemos",
     TVIEW_CREDMEMO,
     "Print Forms: Credit Memos",
     &FillASale,
     {"Accounts Receivable", "Accounts Receivable - EUR"}},
    {"SalesReceipts", TVIEW_CASHSALE, "Print Forms: Sales Receipts", &FillASale},
    {"SalesOrders", TVIEW_SALESORDER, "Print Forms: Sales Orders", &FillASale},
    {"PurchaseOrders", TVIEW_PURCHORD, "Print Forms: Purchase Orders", &FillAnOrder},
};

// Blank checks are made for dollars.
void Print(User& user) {
    user.Click("OK");
    // The question doesn't come for every list, so it is answered only when it is there. Left
    // open, it would stand before the window that the next clicks are meant for.
    if (!user.Message().empty()) user.Answer("Yes");
}

// What somebody chooses in the dialogs, and which of the listed papers are on paper then, and wait still.
enum Which { kNone, kFirst, kOthers, kAll };

// The two results are kept apart because a spoiled paper is in both: it was printed, and it waits
// again.
struct PrintChoice {
    const char* name;
    void (*act)(User& user);
    Which printed, waiting;
};

// A dialog opens with all its rows ticked, while the question that follows the printing opens with
// none. There a tick means that the paper is spoiled, and to close the question counts as if all
// had come out well.
const PrintChoice kChoices[] = {
    {"as it is offered", [](User& user) { Print(user), user.Click("OK"); }, kAll, kNone},
    {"one row alone",
     [](User& user) {
         // The ticks have to go first: a click on a row turns its tick over, so on the untouched
         // list it would leave out the very row that is wanted.
         user.Click("Select None");
         user.Click("1");
         Print(user);
         user.Click("OK");
     },
     kFirst, kOthers},
    {"all but one",
     [](User& user) {
         // The row was ticked already, so this click takes it out.
         user.Click("1");
         Print(user);
         user.Click("OK");
     },
     kOthers, kFirst},
    {"nothing after all", [](User& user) { user.Click("Cancel"); }, kNone, kAll},
    {"the first comes out spoiled",
     [](User& user) {
         Print(user);
         // Now the same click marks a paper as spoiled, since the printing is over.
         user.Click("1");
         user.Click("OK");
     },
     kAll, kFirst},
    {"all come out spoiled",
     [](User& user) {
         Print(user);
         user.Click("Select All");
         user.Click("OK");
     },
     kAll, kAll},
    {"spoiled, and taken back",
     [](User& user) {
         Print(user);
         user.Click("Select All");
         user.Click("Select None");
         user.Click("OK");
     },
     kAll, kNone},
    {"the question is closed", [](User& user) { Print(user), user.Click("Cancel"); }, kAll, kNone},
};

// Each is marked as asked before any window of the test opens. One that came up in between would
// take the clicks meant for the form or the dialog.
constexpr int32_t kTips[] = {2082, 2183, kTipAboutShippingLabels, 9100, 9101};

struct EveryPaper : WithEuros<BillTest>, testing::WithParamInterface<PaperKind> {
    // The record numbers, in the order of the tables above.
    uint32_t papers[kPapers] = {};

    void SetUp() override {
        WithEuros::SetUp();
        for (const int32_t tip : kTips) SetOneTimeMessageAsked(tip);
        CAccnt giro;
        giro.SetName("Giro");
        giro.SetType(KxEnumerations::kAccntBank);
        giro.SetCurrency(euro);
        ASSERT_TRUE(giro.Save());
        // The payees at 0 aren't made here, only those from 1 on.
        for (size_t n = 1; n < kPapers; ++n) {
            for (const auto& [name, type] : {std::pair(kCustomers[n], KxEnumerations::kNameCustomer),
                                             {kVendors[n], KxEnumerations::kNameVendor},
                                             {kEmployees[n], KxEnumerations::kNameEmployee}}) {
                CName payee;
                payee.SetName(name);
                payee.SetType(type);
                payee.SetEmail("office@example.com");
                // Employees keep the home currency, which is why Listed gives no "EUR" for a
                // paycheck.
                if (n >= 2 && type != KxEnumerations::kNameEmployee) payee.SetCurrency(euro);
                ASSERT_TRUE(payee.Save());
            }
        }
        // It comes after the employees are saved and before the first paycheck is entered.
        if (GetParam().IsPaycheck()) SetUpPayroll();
        for (size_t n = 0; n < kPapers; ++n) papers[n] = Enter(n);
    }

    // Enters the paper by way of its window, as a user does, and answers the record number that it
    // got.
    uint32_t Enter(size_t n) {
        Open(GetParam().view);
        GetParam().fill(user, GetParam().Payee(n), kAmounts[n]);
        // The click turns the mark over, so it is made only when the mark is off. Otherwise it
        // would take the paper from the list.
        if (user.Field("To be printed") == "No") user.Click("To be printed");
        user.Click("Save");
        if (GetParam().view == TVIEW_CREDMEMO) user.Click("OK");  // it stays a credit
        // The number is asked for between saving and closing: before that the form has no record,
        // and after that it is no longer the window in front.
        const uint32_t recNum = FormWinGetRecNo(FrontFormWindow());
        user.Close();
        EXPECT_NE(recNum, 0u);
        return recNum;
    }
    // Puts the mark back on the stored papers themselves, without a window, so that each choice or
    // output starts with all four waiting, whatever the one before has printed.
    void LetAllWait() {
        ScriptThread::Step([&] {
            for (const uint32_t paper : papers) {
                const StoredTransaction stored = LoadTransaction(paper);
                EXPECT_EQ(stored->CheckEditable(nullptr), kOk);
                if (!stored->GetToPrintFlag()) EXPECT_EQ(stored->SetToPrintFlag(true), kOk);
                EXPECT_EQ(stored->SaveKeepEditing(false), kOk);
            }
        });
    }

    // --- The list that the dialog has, of one account or of all ---

    size_t FirstOf(int list) const { return list ? 2 : 0; }
    // FirstOf and EndOf bound the papers of a list, the end not included. With accounts, list 0
    // has papers 0 and 1, and list 1 has 2 and 3. Without them, list 0 goes from 0 to 3.
    size_t EndOf(int list) const { return list || !GetParam().accounts[0] ? kPapers : 2; }
    void OpenDialog(int list) {
        constexpr const char* kAccount = "4501";
        user.Open(GetParam().dialog);
        if (GetParam().accounts[0]) user.Type(kAccount, GetParam().accounts[list]);
    }

    // --- What came of it ---

    // By the files themselves: a clock may be set while they are written.
    using WrittenFiles = std::map<std::filesystem::path, std::filesystem::file_time_type>;
    // Notes when each mail and PDF below the folder was written. A test takes this before it acts,
    // and NewestText compares with it afterwards.
    WrittenFiles FindWritten() const {
        WrittenFiles found;
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
            const auto kind = file.path().extension();
            if (kind == ".eml" || kind == ".pdf") found[file.path()] = file.last_write_time();
        }
        return found;
    }
    // Of the form that was written since; empty: there is none.
    std::string NewestText(const WrittenFiles& before) const {
        std::string text;
        for (const auto& [path, time] : FindWritten()) {
            const auto known = before.find(path);
            // A file is new when its path wasn't there or its time is another one. It needn't be a
            // later one, so a clock that was set back does no harm, and a file written over under
            // its old name is found too.
            if (known != before.end() && known->second == time) continue;
            text += path.extension() == ".eml" ? MailedText(path) : PrintedText(path);
        }
        return text;
    }

    // First means first in its own list: in the list of euros that is paper 2. So kOthers holds
    // for paper 3 there, and for paper 1 in the list of dollars.
    static bool Holds(Which which, bool isFirst) {
        return which == kAll || (which != kNone && isFirst == (which == kFirst));
    }
    void ExpectOnPaper(int list, Which which) {
        const std::vector<std::string> pages =
            which == kNone ? std::vector<std::string>() : PrintedPages(PdfOutput::GetLastFile());
        // The test removes the last file before it acts, so one that exists now comes from this
        // choice.
        EXPECT_EQ(which != kNone, std::filesystem::exists(PdfOutput::GetLastFile()));
        size_t printed = 0;
        for (size_t n = FirstOf(list); n < EndOf(list); ++n) {
            if (!Holds(which, n == FirstOf(list))) continue;
            // This leaves the function when a page is missing, before the next line would read
            // past the end.
            ASSERT_LT(printed, pages.size());
            const std::string& page = pages[printed++];
            const TargType stored(papers[n], kFeatureLookOnly);
            EXPECT_THAT(page, HasSubstr(GetParam().Payee(n)));
            EXPECT_THAT(page, ContainsRegex(GetParam().Printed(n)));
            if (*stored.GetDocument())  // a spoiled check waits for another one
                EXPECT_THAT(page, ContainsRegex(std::string(" ") + stored.GetDocument() + "\n"));
        }
        // Each paper has one page, in the order of the list, and there is no page besides.
        EXPECT_EQ(pages.size(), printed);
        // Spoiled ones count as well, since their numbers are used up.
        m_printed[list] += printed;
    }
    // Opens the dialog anew to see what it lists, compares that with the mark in the books, and
    // cancels, so that nothing is printed by looking.
    void ExpectWaiting(int list, Which which) {
        OpenDialog(list);
        const std::string shown = user.Window();
        // The count goes on from choice to choice. Of the checks from "Checking", "as it is
        // offered" prints two and "one row alone" a third, so the number offered then is 4.
        if (GetParam().IsCheck()) user.Expect("First Check Number", std::to_string(m_printed[list] + 1));
        for (size_t n = FirstOf(list); n < EndOf(list); ++n) {
            const bool waits = Holds(which, n == FirstOf(list));
            // The spaces around the amount see to it that the whole figure is there, not the end
            // of a longer one.
            const std::string row = GetParam().Payee(n) + std::string(" .* ") + GetParam().Listed(n) + " ";
            EXPECT_EQ(TargType(papers[n], kFeatureLookOnly).GetToBePrinted(), waits) << n;
            if (waits) EXPECT_THAT(shown, ContainsRegex(row));
            if (!waits) EXPECT_THAT(shown, testing::Not(HasSubstr(GetParam().Payee(n))));
        }
        user.Click("Cancel");
    }

  private:
    // One count for each list, since each bank account numbers its checks by itself.
    size_t m_printed[2] = {};
};

TEST_P(EveryPaper, IsPrintedAsItIsInTheBooksAndWaitsUntilThen) {
    for (const PrintChoice& choice : kChoices) {
        // Once for both lists, not before each: the papers of the second list have to wait still
        // when those of the first are printed.
        LetAllWait();
        for (int list = 0; list < GetParam().Lists(); ++list) {
            SCOPED_TRACE(std::string(choice.name) + ", list " + std::to_string(list));
            std::filesystem::remove(PdfOutput::GetLastFile());
            OpenDialog(list);
            choice.act(user);
            ExpectOnPaper(list, choice.printed);
            // It comes after ExpectOnPaper, which adds to the count that the next check number is
            // taken from.
            ExpectWaiting(list, choice.waiting);
        }
    }
}

// --- Those that have a template: all but checks, which go on the blanks of one account ---

struct EveryForm : EveryPaper {};

TEST_P(EveryForm, IsListedAtOnceWhereverItWaits) {
    LetAllWait();
    std::string all;
    for (int list = 0; list < GetParam().Lists(); ++list) {
        // No account is chosen here, so the dialog has to open by itself with one where papers
        // wait. Once the first list is printed, it has to come up with the other.
        user.Open(GetParam().dialog);
        all += user.Window();
        user.Click("OK");
        // The first click prints, and this one says that all came out well.
        user.Click("OK");
    }
    for (size_t n = 0; n < kPapers; ++n) EXPECT_THAT(all, HasSubstr(GetParam().Payee(n)));
    user.Open(GetParam().dialog);
    EXPECT_THAT(user.Field("4513"), HasSubstr("There are no"));
}

// What a window offers to do with its form, what it writes, and whether the form waits on.
enum class Written { kNothing, kWithoutAmount, kWithAmount };

// Only what prints the form itself may take its mark away. A packing slip or a pick list names the
// customer, shows no amount and leaves the form waiting, and so does a form that is mailed, faxed
// or saved.
struct Output {
    const char* name;
    std::vector<TViewType> views;  // none: all whose forms have a template
    void (*act)(User& user, const std::string& file);
    Written written;
    bool isPrinted = false;
};

// The command goes to whatever window is current, so the form has to be open and in front.
void RunHere(const char* command) {
    ScriptThread::Step([command] { ExecuteCommandInCurrentContext(command); });
}

const Output kOutputs[] = {
    {"looked at",
     {},
     [](User& user, auto&) { user.Click("Preview"), user.Click("Close"); },
     Written::kNothing},
    {"packing slip",
     {TVIEW_INVOICE, TVIEW_SALESORDER},
     [](User&, auto&) { RunHere("kxw:print_packing_slip"); },
     Written::kWithoutAmount},
    {"pick list",
     {TVIEW_SALESORDER},
     [](User&, auto&) { RunHere("kxw:so_print_pick_list"); },
     Written::kWithoutAmount},
    {"saved as a file",
     {},
     [](User& user, const std::string& file) {
         user.Click("Save as PDF…");
         user.Answer(file);
     },
     Written::kWithAmount},
    {"faxed",
     {TVIEW_INVOICE, TVIEW_SALESORDER},
     [](User& user, auto&) {
         RunHere("fax_form_now");
         user.Type("To", "555 0100");
         user.Click("Send");
     },
     Written::kWithAmount},
    {"e-mailed",
     {},
     [](User& user, auto&) {
         RunHere("email_form_now");
         user.Type("To", "a@b.example");
         user.Click("Send");
     },
     Written::kWithAmount},
    {"printed when looked at",
     {},
     [](User& user, auto&) { user.Click("Preview"), user.Click("Print"); },
     Written::kWithAmount,
     true},
    {"printed", {}, [](User&, auto&) { RunHere("kxw:print"); }, Written::kWithAmount, true},
};

TEST_P(EveryForm, GoesOutOfItsWindowAsItIsInTheBooks) {
    constexpr size_t kOne = 2;  // in euros
    for (const Output& output : kOutputs) {
        if (!output.views.empty() && !std::ranges::count(output.views, GetParam().view)) continue;
        SCOPED_TRACE(output.name);
        LetAllWait();
        // Taken before the window opens, so that whatever it writes from then on counts as new.
        const WrittenFiles before = FindWritten();
        Open(GetParam().view, papers[kOne]);
        output.act(user, PathOf("form.pdf"));
        const std::string text = NewestText(before);
        EXPECT_EQ(text.empty(), output.written == Written::kNothing);
        if (!text.empty()) EXPECT_THAT(text, HasSubstr(GetParam().Payee(kOne)));
        // The bare figure is looked for, so that it is noticed anywhere on a slip that should have
        // none. Where it belongs, the total has to have its currency too.
        const bool hasAmount = text.find("60.00") != std::string::npos;
        EXPECT_EQ(hasAmount, output.written == Written::kWithAmount);
        if (hasAmount) EXPECT_THAT(text, ContainsRegex(GetParam().Printed(kOne)));
        EXPECT_EQ(user.Field("To be printed"), output.isPrinted ? "No" : "Yes");
        user.Close();
        // The window was asked before it closed, and now the books are: both have to say the same.
        EXPECT_EQ(TargType(papers[kOne], kFeatureLookOnly).GetToBePrinted(), !output.isPrinted);
    }
}

// Its window isn't saved yet when something else takes the number.
TEST_P(EveryForm, KeepsTheNumberThatIsOnPaper) {
    // With this off the form can be printed before it is saved, so its number is on paper while
    // the books don't have it yet.
    PrefGetPrefHandle()->SetSaveTransBeforePrint(false);
    Open(GetParam().view);
    GetParam().fill(user, GetParam().Payee(0), "15.00");
    RunHere("kxw:print");
    // The four papers of SetUp have taken the numbers before it.
    EXPECT_THAT(PrintedText(PdfOutput::GetLastFile()), ContainsRegex("# +5\n"));
    // Another paper takes the 5 behind the back of the open window.
    ScriptThread::Step([&] {
        const StoredTransaction other = LoadTransaction(papers[0]);
        EXPECT_EQ(other->CheckEditable(nullptr), kOk);
        other->SetDocNum("5");
        EXPECT_EQ(other->SaveKeepEditing(false), kOk);
    });
    // To give the form a new number silently would contradict the paper, so saving has to come up
    // with a message about the 5.
    user.Click("Save");
    user.ExpectMessage(" 5 of ");
}

constexpr auto kNameOf = [](const auto& info) { return info.param.name; };
INSTANTIATE_TEST_SUITE_P(, EveryPaper, testing::ValuesIn(kKinds), kNameOf);
INSTANTIATE_TEST_SUITE_P(, EveryForm, testing::ValuesIn(kKinds + kKindsOfChecks, std::end(kKinds)), kNameOf);

}  // namespace
