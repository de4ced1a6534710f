// What leaves the screen: pictures and paper.

#include <unistd.h>

#include <QImage>
#include <filesystem>

#include "host/documents/pageoutput/pdfoutput.h"
#include "host/program/desktop/look.h"
#include "host/screen/commandshell/printlists.h"
#include "src/framework/module.h"
#include "src/framework/pageoutput.h"
#include "tests/desktop/desktoptest.h"
#include "tests/support/printedtext.h"

namespace {

// Saves a form window as a PNG and as a PDF, prints a report through the PDF driver, and checks
// the files that result. Saving runs on the script thread and reports success as a bool, so a path
// that cannot be written has to give false. The files carry the process number in their names and
// are removed once they have been read.
class Picture : public DesktopTest {};

// The same tests may run in another checkout at the same time.
static std::string OwnFile(const char* ending) {
    return testing::TempDir() + "window-" + std::to_string(getpid()) + ending;
}

TEST_F(Picture, ShowsTheWindowAtItsSizeOnTheDesktop) {
    std::string file = OwnFile(".png");
    bool isSaved = false;
    ScriptThread::Step([&] { isSaved = Desktop::SavePicture(form.window, file.c_str()); });
    ASSERT_TRUE(isSaved);
    QImage picture(file.c_str());
    std::remove(file.c_str());
    // The window's own 1180 by 720 with the strip above it. The point below is moved down by the
    // same strip.
    EXPECT_EQ(picture.size(), QSize(1180, 720 + Look::kStripHeight));
    QPoint mainButton(825, 676 + Look::kStripHeight + 4);
    EXPECT_EQ(picture.pixel(mainButton), Look::kAccent);
    ScriptThread::Step([&] { isSaved = Desktop::SavePicture(form.window, "/no/such/folder/window.png"); });
    EXPECT_FALSE(isSaved);
}

TEST_F(Picture, PaperHoldsEveryRowAndTheTitlesOnEachPage) {
    constexpr int kRows = 110;
    form.Close();
    for (int row = 0; row < kRows; ++row)
        form.lines.emplace_back().item = ("Part" + std::to_string(row) + ".").c_str();
    form.Open();
    std::string file = OwnFile(".pdf");
    bool isSaved = false;
    ScriptThread::Step([&] { isSaved = Desktop::SavePaper(form.window, file.c_str()); });
    ASSERT_TRUE(isSaved);
    std::string text = PrintedText(file);
    std::remove(file.c_str());
    // The text has a form feed for each page, so their number is the number of pages.
    size_t pages = Count(text, "\f");
    EXPECT_GT(pages, 2u);
    EXPECT_EQ(Count(text, "Description"), pages);
    // The dot after the number keeps the names apart: without it, "Part1" would also be found in
    // "Part10".
    for (int row = 0; row < kRows; ++row)
        EXPECT_EQ(Count(text, "Part" + std::to_string(row) + "."), 1u) << row;
    EXPECT_EQ(Count(text, "1,192.88"), 1u);  // the balance due, not the panel at the side
    // Buttons belong to the screen and have no place on paper.
    EXPECT_EQ(Count(text, "Save"), 0u);
}

// Whatever prints while the PDF driver runs becomes the file that was asked for.
TEST_F(Picture, PrintedPagesGoToThePathThatIsSet) {
    const std::string folder = testing::TempDir() + "papers-" + std::to_string(getpid()),
                      file = folder + "/statement.pdf";
    std::filesystem::create_directories(folder);
    constexpr int32_t kHistoryOfInvoice = 15540;
    // The callback supplies no texts, because only the file and the result of printing matter
    // here.
    const auto print = [] {
        bool isPrinted = false;
        ScriptThread::Step([&] {
            isPrinted = PListResPrint(
                GetTabrixInstance(), kHistoryOfInvoice, nullptr,
                [](void*, PListMsgTag, int32_t, int64_t) -> char* { return nullptr; }, 0, nullptr, nullptr);
        });
        return isPrinted;
    };
    char writtenFolder[1040], writtenFile[260];
    // The path is set after Begin and before printing, and can be changed before End for the next
    // print.
    PdfOutput::Begin();
    PdfOutput::SetPath(file.c_str());
    EXPECT_TRUE(print());
    EXPECT_GT(std::filesystem::file_size(file), 0u);
    ASSERT_NE(PageOutputGetInvoicePDFFilePath(writtenFolder, writtenFile), 0);
    // The path comes back in two parts. The folder keeps its closing slash, so joining them gives
    // the whole path again.
    EXPECT_EQ(std::string(writtenFolder) + writtenFile, file);

    PdfOutput::SetPath("/no/such/folder/statement.pdf");
    // The folder does not exist, so the failure to write has to come back as the result of
    // printing.
    EXPECT_FALSE(print());
    PdfOutput::End();
    std::filesystem::remove_all(folder);
}

}  // namespace
