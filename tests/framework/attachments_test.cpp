// Documents and notes of a transaction: kept in the company, found again, and never lost to another program.

#include "host/books/commonkit/usercontact.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/services/docvault/documents.h"
#include "src/framework/transactionform.h"
#include "tests/support/everyform.h"

namespace {

using testing::HasSubstr;

// Drives the documents and notes of a transaction through the windows of the forms, and compares
// what the user sees with what the company file holds. The attachment tests write two source files
// first, add them in the documents window and then ask the store, or close and reopen the company.
// The notes tests do likewise with the text of a transaction. In both halves a second program
// works on the same company file, to show that its changes are noticed before anything is written
// over.
struct AttachmentsTest : EveryFormTest {
    const std::string receipt = PathOf("receipt.pdf"), letter = PathOf("letter.txt");

    void SetUp() override {
        EveryFormTest::SetUp();
        // The length is given because the text holds a zero byte, at which a plain C string would
        // end after "%PDF". The line break and the 0xFF would show a copy that was treated as
        // text.
        Write(receipt, std::string("%PDF\0\r\n\xFF", 8));
        Write(letter, "");
    }
    void Add(const std::string& file) {
        user.Click("Add…");
        user.Answer(file);
    }
    void Attach(const std::string& file) {
        OpenDocuments();
        Add(file);
        user.Click("Close");
    }
    // Closes the whole company and not just the window, so that what is seen next was read from
    // the file again.
    void Reopen(uint32_t recNum) {
        ScriptThread::Step([this] {
            EXPECT_TRUE(CloseCompany());
            EXPECT_EQ(OpenCompany(PathOf("books.brn").c_str()), CompanyOpenResult::kOpened);
        });
        OpenForm(recNum);
    }
    // The strip says that there are some: "Attach (2)" in a window with a ribbon, with a sign in the others.
    static const CKXNavBar::Button Button() {
        for (const CKXNavBar::Button& button : FrontFormWindow()->bar->GetOfferedButtons()) {
            if (std::string(button.label.c_str()).starts_with("Attach")) return button;
        }
        return {};
    }
    // By its label, a window with a ribbon passes with exactly one document: "Attach (2)" doesn't
    // match. So the tests ask this with one document or none.
    static bool ShowsSome() { return Button().image == 4463 || Button().label == "Attach (1)"; }
    // The label changes with the number of documents, so the button is looked up anew for each
    // click. The question whether to save is answered here for the item adjustment; any other
    // message is left for the test to check.
    void OpenDocuments() {
        user.Click(Button().label.c_str());
        const bool asksFirst = GetParam().view == TVIEW_ITEMADJ && user.Message().ends_with("changes now?");
        if (asksFirst) user.Answer("Yes");
    }
    // Asks the store, not the window. Each name is followed by a space, the last one too, and no
    // documents give an empty string.
    static std::string Names(uint32_t recNum) {
        std::string names;
        for (const Document& document : Documents::Of(recNum))
            names += document.name.c_str() + std::string(" ");
        return names;
    }
};

TEST_P(AttachmentsTest, ADocumentIsThereAfterReopening) {
    OpenForm();
    Fill();
    Attach(receipt);
    const uint32_t recNum = RecNum();
    EXPECT_NE(recNum, 0u) << "the transaction was saved first";
    EXPECT_TRUE(ShowsSome());
    // With the source gone, the copy that is saved below can come only from the company.
    std::filesystem::remove(receipt);

    Reopen(recNum);
    EXPECT_TRUE(ShowsSome());
    OpenDocuments();
    user.ExpectCell(1, "Document", "receipt.pdf");
    user.Click("Save a Copy…");
    user.Answer(PathOf("copy.pdf"));
    EXPECT_EQ(Bytes(PathOf("copy.pdf")), std::string("%PDF\0\r\n\xFF", 8));

    user.Click("Remove");
    user.Answer("Yes");
    user.Click("Close");
    EXPECT_FALSE(ShowsSome());
    Reopen(recNum);
    EXPECT_FALSE(ShowsSome());
}

// Documents hang on a record number, so the window tries to save first. An empty form has nothing
// to save, and one with a mere memo is refused; in both cases a message comes instead of the
// documents, and the memo stays typed.
TEST_P(AttachmentsTest, OnlyWhatIsRecordedTakesDocuments) {
    OpenForm();
    OpenDocuments();
    EXPECT_THAT(user.Message(), HasSubstr("Save the transaction before you attach"));
    user.Answer("OK");
    EXPECT_EQ(RecNum(), 0u);

    TypeMemo("nothing else");  // refused: no accounts, no vendor
    OpenDocuments();
    EXPECT_NE(user.Message(), "");
    user.Answer("OK");
    EXPECT_EQ(Memo(), "nothing else");
}

TEST_P(AttachmentsTest, WhatCannotBeAttachedIsToldAndChangesNothing) {
    const uint32_t recNum = StoreOne();
    const std::string large = PathOf("large.iso");
    Write(large, "");
    // Gives the file its size without writing its contents. The cast comes before the addition, so
    // that the sum is made in the wide type.
    std::filesystem::resize_file(large, uintmax_t(Documents::kLargest) + 1);
    OpenDocuments();
    for (const auto& [file, why] : {std::pair(PathOf("gone.pdf"), "can't be read"),
                                    {folder.string(), "can't be read"},
                                    {large, "too large"}}) {
        Add(file);
        EXPECT_THAT(user.Message(), testing::AllOf(HasSubstr(file), HasSubstr(why)));
        user.Answer("OK");
    }
    user.Click("Add…");
    user.Answer("Cancel");
    EXPECT_EQ(Names(recNum), "");

    // One byte less is exactly the limit, which is still accepted, and so is the letter with no
    // bytes at all.
    std::filesystem::resize_file(large, uintmax_t(Documents::kLargest));
    Add(large);
    Add(letter);
    EXPECT_EQ(Names(recNum), "large.iso letter.txt ");
    user.ExpectCell(1, "Size", "50.0 MB");
    user.Click("Close");
}

TEST_P(AttachmentsTest, ACopyOpensWithTheDesktopsProgram) {
    // The handler below captures nothing, so the path that it is given has to go to a static
    // variable.
    static std::string opened;
    StoreOne();
    OpenDocuments();
    Add(receipt);
    GetUserContact().openFile = [](const char* path) { return opened = path, true; };
    user.Click("Open");
    // Without a handler the second "Open" must end in a message. It also keeps this handler from
    // staying behind for later tests.
    GetUserContact().openFile = nullptr;
    EXPECT_EQ(user.Message(), "");
    EXPECT_EQ(std::filesystem::path(opened).filename(), "receipt.pdf");
    EXPECT_EQ(Bytes(opened), Bytes(receipt));
    user.Click("Open");
    EXPECT_THAT(user.Message(), HasSubstr("No program on this computer opens receipt.pdf"));
    user.Answer("OK");
    user.Click("Close");
}

TEST_P(AttachmentsTest, AnotherProgramAttachesAndRemovesMeanwhile) {
    const uint32_t recNum = StoreOne();
    const std::string number = std::to_string(recNum);
    OtherProgram other(PathOf("books.brn"));
    // The row and the mark on the transaction are written behind the open window, which therefore
    // saves from a state in which there was no document.
    ASSERT_EQ(other.Ask("sql INSERT INTO document(master, name, size, attached, content) VALUES(" + number +
                        ", 'theirs.pdf', 3, 20260101, x'414243')"),
              "done");
    ASSERT_EQ(other.Ask("sql UPDATE master SET attachments = 1 WHERE id = " + number), "done");
    TypeMemo("mine");
    user.Click("Save");
    user.Answer("Yes");
    EXPECT_TRUE(MasterType(recNum, kFeatureLookOnly, TVIEW_ANY).GetHasAttachments())
        << "a save leaves their document known";

    OpenDocuments();
    user.ExpectCell(1, "Document", "theirs.pdf");
    // The list still shows the row when its document is already gone. Saving a copy must notice
    // this and leave no empty file behind.
    ASSERT_EQ(other.Ask("sql DELETE FROM document"), "done");
    user.Click("Save a Copy…");
    user.Answer(PathOf("copy.pdf"));
    EXPECT_THAT(user.Message(), HasSubstr("Somebody else has removed it"));
    user.Answer("OK");
    EXPECT_FALSE(std::filesystem::exists(PathOf("copy.pdf")));

    // Now it is gone, too, and this program hasn't heard of it: there is no news to come at a wrong moment.
    for (const std::string& step : {std::string("begin"), "delete " + number,
                                    std::string("sql DELETE FROM change_note"), std::string("commit")})
        ASSERT_EQ(other.Ask(step), "done");
    // The window still stands on a transaction that is deleted. Adding must fail as a whole,
    // without a document that belongs to nothing.
    Add(receipt);
    EXPECT_THAT(user.Message(), HasSubstr("wasn't attached"));
    user.Answer("OK");
    user.Click("Close");
    EXPECT_EQ(Names(recNum), "");
}

ON_EVERY_FORM(AttachmentsTest);

// --- Notes ---

struct NotesTest : EveryFormTest {
    void OpenNotes() {
        ScriptThread::Step([form = Front()] { EXPECT_EQ(form->OnShowTxnNotes(), kOk); });
    }
    // Leaves with "Cancel", so that reading never writes.
    std::string Notes() {
        OpenNotes();
        std::string text = user.Field("1");
        user.Click("Cancel");
        return text;
    }
    void WriteNotes(const char* text) {
        OpenNotes();
        user.Type("1", text);
        user.Click("Save");
    }
};

TEST_P(NotesTest, AreKeptChangedAndTakenBack) {
    OpenForm();
    OpenNotes();
    EXPECT_THAT(user.Message(), HasSubstr("Save the transaction before you write notes"));
    user.Answer("OK");
    Fill();
    user.Click("Save");
    const uint32_t recNum = RecNum();
    WriteNotes("Ask for the guarantee.\nCall on Monday.");
    OpenNotes();
    user.Type("1", "no");
    user.Click("Cancel");
    user.Close();
    OpenForm(recNum);
    EXPECT_EQ(Notes(), "Ask for the guarantee.\nCall on Monday.");
    // Saving an empty text removes the row itself, as the count of the table shows below.
    WriteNotes("");
    EXPECT_EQ(Notes(), "");
    EXPECT_EQ(DMDatabase::GetNumberOfRowsInTable("note"), 0);
}

TEST_P(NotesTest, AreNotLostByEscapeOrTheCloseBox) {
    StoreOne();
    // The first round stores "long thoughts"; the second discards its text, so both rounds must
    // end with the same notes.
    for (auto [typed, answer] : {std::pair("long thoughts", "Yes"), {"second thoughts", "No"}}) {
        OpenNotes();
        user.Type("1", typed);
        user.Press(kKeyEscape);
        EXPECT_THAT(user.Message(), HasSubstr("You have changed these notes"));
        // "Cancel" returns to the notes with the typed text intact, and closing the window then
        // asks again.
        user.Answer("Cancel");
        user.Expect("1", typed);
        user.Close();
        user.Answer(answer);
        EXPECT_EQ(Notes(), "long thoughts");
    }
}

// The lock is taken at the first change, not on opening: the other program still gets it while the
// notes are merely shown. From the accepted typing until "Save" it is refused, and afterwards it
// is free again. Reading needs no lock, as the last line reads while the other program holds it.
TEST_P(NotesTest, AreWrittenByOneAtATime) {
    const std::string number = std::to_string(StoreOne());
    WriteNotes("ours");
    OtherProgram other(PathOf("books.brn"));
    OpenNotes();
    ASSERT_EQ(other.Ask("lock 5 5204 " + number), "granted");
    user.Type("1", "ours again");
    EXPECT_THAT(user.Message(), HasSubstr("is writing notes on this transaction"));
    user.Answer("OK");

    // The window was filled with "ours" before this. The next typing finds a different text in the
    // store, drops what was typed and shows "theirs", so that the user goes on from there.
    ASSERT_EQ(other.Ask("sql UPDATE note SET text = 'theirs'"), "done");
    ASSERT_EQ(other.Ask("unlock"), "done");
    user.Type("1", "ours again");
    EXPECT_THAT(user.Message(), HasSubstr("Somebody else has changed these notes"));
    user.Answer("OK");
    user.Expect("1", "theirs");
    user.Type("1", "theirs and ours");
    EXPECT_EQ(other.Ask("lock 5 5204 " + number).substr(0, 6), "in use");
    user.Click("Save");
    EXPECT_EQ(other.Ask("lock 5 5204 " + number), "granted");
    EXPECT_EQ(Notes(), "theirs and ours");
}

ON_EVERY_FORM(NotesTest);

}  // namespace
