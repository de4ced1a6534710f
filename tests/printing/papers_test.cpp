// No paper loses a word or shortens a figure, whatever prints it.

#include <gmock/gmock.h>

#include "host/books/settingsstore/prefs.h"
#include "host/documents/pageoutput/pagejob.h"
#include "host/documents/pageoutput/pdfoutput.h"
#include "host/screen/screenengine/view.h"
#include "tests/billing/newbooks.h"
#include "tests/paybills/owing.h"
#include "tests/support/printedtext.h"

namespace {

// The figure is long enough to be cut in a narrow column, and the name long enough to be wrapped.
// Neither ends with a space, so one has to be added before MissingOn gets them.
constexpr char kFigure[] = "1,234,567.89", kCompany[] = "Lanterns Candelabra Chandeliers Girandoles Sconces";

// Each word of it is found by itself, on whatever line it came to stand.
std::string LongText() {
    // Thirty words, "w100" to "w129", all of one length, so that none is found inside another.
    // Each has a space after it, the last one too, as MissingOn needs it.
    std::string text;
    for (int word = 100; word < 130; ++word) text += "w" + std::to_string(word) + " ";
    return text;
}

// Answers the words that aren't on the paper, so that a failed test shows them; empty means that
// all are there. A word ends with its space, and what comes after the last space isn't looked for:
// of "a b" only "a" would be.
std::string MissingOn(const std::string& paper, const std::string& texts) {
    std::string missing;
    for (size_t from = 0, end; (end = texts.find(' ', from)) != std::string::npos; from = end + 1) {
        const std::string word = texts.substr(from, end - from + 1);
        // The space is left off for the search, because on paper the word may be the last of its
        // line.
        if (paper.find(word.substr(0, word.size() - 1)) == std::string::npos) missing += word;
    }
    return missing;
}

struct Papers : BillingTest {
    void SetUp() override {
        BillingTest::SetUp();
        constexpr int32_t kTipAboutShippingLabels = 2193, kTipAboutLinesWithoutJob = 2250;
        for (const int32_t tip : {kTipAboutShippingLabels, kTipAboutLinesWithoutJob})
            SetOneTimeMessageAsked(tip);
        PrefGetPrefHandle()->SetCompanyName(kCompany);
        // The accounts and names that the tests type into the windows have to be there first, or
        // the windows would not know them.
        AccountNamed("Checking", KxEnumerations::kAccntBank);
        AccountNamed("Supplies");
        Customer("Ash");
        VendorNamed("Birch");
    }

    // Prints a form made by hand, without a window or a record. The file has the same name each
    // time, so a second call replaces the first paper.
    std::string Printed(const FormContent& content) {
        const std::string file = PathOf("paper.pdf");
        ScriptThread::Step([&] {
            PageJob job(PrintJob("Paper", QString::fromStdString(file)));
            job.Print({&content, 1});
            // The job has to be ended before the file is read.
            EXPECT_TRUE(job.End());
        });
        return PrintedText(file);
    }
};

TEST_F(Papers, AFormWithASlashInItsNumberIsSavedUnderTheNameThatIsProposed) {
    user.Open("invoice");
    user.Type("Customer:Job", "Ash");
    user.Type("Invoice #", "2026/101");
    user.Cell(1, "Item", "Service");
    user.Cell(1, "Amount", "10");
    user.Click("Save as PDF…");
    const std::string proposed = FrontMessageBox()->typed.c_str();
    // A slash would part a folder from a file, so the name goes without it: 2026/101 becomes
    // 2026101. The paper keeps the number as it was typed.
    EXPECT_EQ(proposed, "Invoice 2026101.pdf");
    user.Answer(PathOf(proposed.c_str()));
    EXPECT_THAT(PrintedText(PathOf(proposed.c_str())), testing::HasSubstr("2026/101"));
}

TEST_F(Papers, EachKindHasItsTextsAndFiguresWhole) {
    using Texts = std::vector<std::pair<const char*, const char*>>;
    // The fields are typed by their labels, the cells go into the first line, and the clicks lead
    // from the filled window to the finished paper, through whatever questions come between.
    struct Kind {
        const char* window;
        Texts fields, cells;  // of the first line
        const char* memo;     // where its long text goes
        std::vector<const char*> clicks;
    };
    const Texts kAsh{{"Customer:Job", "Ash"}}, kBirch{{"Vendor", "Birch"}};
    const Texts kOrder{{"Vendor", "Birch"}, {"Message", "Ring"}};
    const Texts kItem{{"Item", "Service"}, {"Amount", kFigure}},
        kAccount{{"Account", "Supplies"}, {"Amount", kFigure}};
    const Kind kKinds[] = {
        {"deposit",
         {},
         {{"Received From", "Ash"}, {"From Account", "Fees"}, {"Amount", kFigure}},
         "Memo",
         {"Print", "Deposit summary only", "OK"}},
        {"invoice", kAsh, kItem, "Description", {"Save", "Print"}},
        {"cashsale", kAsh, kItem, "Description", {"Save", "Print"}},
        {"creditmemo", kAsh, kItem, "Description", {"Save", "OK", "Print"}},
        {"purchord", kOrder, kItem, "Description", {"Save", "Print"}},
        {"check", {{"Pay to the Order of", "Birch"}}, kAccount, "Memo", {"Save", "Print", "OK", "OK"}},
        {"bill", kBirch, kAccount, "Memo", {"Save", "Print"}},
    };
    for (const Kind& kind : kKinds) {
        SCOPED_TRACE(kind.window);
        user.Open(kind.window);
        for (const auto& [field, text] : kind.fields) user.Type(field, text);
        for (const auto& [column, text] : kind.cells) user.Cell(1, column, text);
        user.Cell(1, kind.memo, LongText());
        for (const char* button : kind.clicks) user.Click(button);
        const std::string paper = PrintedText(PdfOutput::GetLastFile());
        // The parts are joined with spaces and looked for word by word, since a long text or the
        // company's name may be wrapped anywhere.
        EXPECT_EQ(MissingOn(paper, LongText() + kCompany + " " + kFigure + " "), "");
        for (const auto& [field, text] : kind.fields) EXPECT_THAT(paper, testing::HasSubstr(text));
        user.Close();
    }
}

TEST_F(Papers, ALongAddressForDeliveriesGoesOnInItsNextLine) {
    PrefGetPrefHandle()->SetCompanyAddress("2700 Foundry Lane at the corner of Harbourmaster Street");
    user.Open("purchord");
    // Both the name and the address are broken between words, and no word is lost. The first line
    // has 31 characters and would have 42 with "Girandoles"; the address breaks after 34, as
    // "Harbourmaster" would make it 48.
    user.Expect("622",
                "Lanterns Candelabra Chandeliers\nGirandoles Sconces\n"
                "2700 Foundry Lane at the corner of\nHarbourmaster Street");
}

TEST_F(Papers, AShortRemarkIsNeverAloneOnItsPage) {
    FormContent content;
    content.columns = {{"Item"}};
    content.remarks = {{"", "Thank you"}};
    ScriptThread::Step([&] {
        // Adds lines until the form no longer goes on one page, so it has just one line more than
        // fits together with the remark.
        do content.lines.emplace_back().cells = {"Lamp"};
        while (FormPages({&content, 1}, FormPages::RoomOn(PaperSize())).Count() == 1);
    });
    const std::string text = Printed(content);
    // What follows the first form feed is the second page. A lamp has to be there, so the remark
    // took a line along with it.
    EXPECT_THAT(text.substr(text.find('\f')), testing::HasSubstr("Lamp"));
}

// Five columns of texts and four of figures, more terms than a row takes, a total with a long name.
TEST_F(Papers, ACrowdedOneWrapsAndGoesOnOverleaf) {
    // Words and figures share one count, and everything handed out is also put into the text that
    // is looked for at the end.
    int count = 0;
    std::string all;
    const auto words = [&](int many) {
        QString text;
        // Counting from 1000 keeps all words at four digits, so none is the beginning of another.
        for (; many > 0; --many) text += QString("w%1 ").arg(1000 + count++);
        all += text.toStdString();
        // The form gets its text without the last space, while the list of all words keeps it.
        return text.trimmed();
    };
    const auto figure = [&] {
        // The cents always have two digits, from 10 to 99: a count of 95 gives 10 + 5, so the
        // figure ends with .15.
        const QString text = QString("-1,234,567.%1").arg(10 + count++ % 90);
        all += text.toStdString() + " ";
        return text;
    };
    FormContent content;
    content.company = words(12);
    content.title = words(6);
    content.identity = {{"Number", words(8)}};
    for (int n = 0; n < 9; ++n) content.terms.push_back({words(1), words(n == 4 ? 40 : 3)});
    // The last four columns are for figures. The cells below are filled by the same condition, and
    // the two have to agree.
    for (int n = 0; n < 9; ++n) content.columns.push_back({words(2), FormContent::Column::kFits, n > 4});
    for (int row = 0; row < 40; ++row) {
        FormContent::Line& line = content.lines.emplace_back();
        // From one to seven words, so the rows wrap to different heights.
        for (int n = 0; n < 9; ++n) line.cells.push_back(n > 4 ? figure() : words(row % 7 + 1));
    }
    content.totals = {{words(20), figure()}, {words(10), figure(), true}};
    content.remarks = {{words(1), words(60)}};
    const std::string text = Printed(content);
    EXPECT_GT(Count(text, "\f"), 1u);
    EXPECT_EQ(MissingOn(text, all), "");
}

TEST_F(Papers, WhatIsTooWideForTheSheetIsPrintedSmaller) {
    FormContent content;
    FormContent::Line& line = content.lines.emplace_back();
    std::string all;
    // Twelve columns whose cents go from 10 to 21, so that each figure can be missed by itself.
    for (int n = 10; n < 22; ++n) {
        content.columns.push_back({"Amount", FormContent::Column::kFits, true});
        line.cells.push_back(QString("-1,234,567.%1").arg(n));
        all += line.cells.back().toStdString() + " ";
    }
    EXPECT_EQ(MissingOn(Printed(content), all), "");
}

// However small the form has to be printed.
TEST_F(Papers, TheFirstAddressStaysWhereTheWindowOfAnEnvelopeShowsIt) {
    // Prints a form with that many columns of figures and answers how far below the top of the
    // page the word "Ash" begins, in whole points.
    const auto heightOf = [&](size_t figures) {
        FormContent content;
        content.addresses = {{"Bill to", "Ash"}};
        content.lines.emplace_back().cells.assign(figures, "-1,234,567.89");
        content.columns.assign(figures, {"Amount", FormContent::Column::kFits, true});
        Printed(content);
        const std::string places = PathOf("places"),
                          find = "pdftotext -bbox '" + PathOf("paper.pdf") +
                                 "' - | sed -n 's/.*yMin=\"\\([0-9]*\\).*>Ash<.*/\\1/p' > '" + places + "'";
        // The shell answers for the last command, sed, which also succeeds when it finds nothing.
        // Then the file is empty and the height is 0, which is why the usual one has to be more
        // than 0.
        EXPECT_EQ(std::system(find.c_str()), 0);
        return std::atoi(Bytes(places).c_str());
    };
    const int usual = heightOf(1);
    EXPECT_GT(usual, 0);
    // Sixteen columns need smaller print than one, and yet the address may move by no more than 10
    // points.
    EXPECT_NEAR(heightOf(16), usual, 10);  // its letters are smaller
}

}  // namespace
