/*
 * Gives each test a folder of its own and, if wanted, a second program on the same company, so
 * that locks and saves can be tried between real processes. The folder exists from construction
 * on; destruction closes the company before deleting the files. One kind of second program plays a
 * script and is left for the caller to wait for. The other is led through two pipes, one line for
 * each question, so that test and program stay in step.
 */
#pragma once
// A folder for the files of one test, and a second program on its company.

#include <gtest/gtest.h>
#include <spawn.h>
#include <stdlib.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>

#include "host/books/storekernel/companyfile.h"
#include "tests/support/places.h"

struct CompanyTest : testing::Test {
    std::filesystem::path folder;

    // Done here and not in SetUp, because derived fixtures call PathOf while their members are
    // initialised.
    CompanyTest() {
        char name[] = "/tmp/company-XXXXXX";
        folder = mkdtemp(name);
    }
    ~CompanyTest() override {
        // The environment outlives the test and would hand these settings to the next one.
        unsetenv("BRENNICK_REMOTE");
        CompanyFile::Close();
        std::error_code goneMeanwhile;  // the journal of a program that is just ending
        std::filesystem::remove_all(folder, goneMeanwhile);
    }

    std::string PathOf(const char* file) const { return folder / file; }
    size_t FilesInFolder() const {
        // The empty braces are the end iterator. Entries are counted without looking into
        // subfolders.
        return size_t(std::distance(std::filesystem::directory_iterator(folder), {}));
    }
    static std::string Bytes(const std::string& path) {
        std::ifstream file(path, std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }
    static void Write(const std::string& path, const std::string& bytes) {
        std::ofstream(path, std::ios::binary) << bytes;
    }

    // They are the local settings file until the test ends.
    void Settings(const std::string& lines) const {
        Write(PathOf("remote.ini"), lines);
        setenv("BRENNICK_REMOTE", PathOf("remote.ini").c_str(), 1);
    }
    // Another program plays these lines on the company.
    pid_t StartPlaying(const std::string& lines) const {
        // The company's name is fixed, so the test must have created books.brn. The caller has to
        // wait for the process returned.
        const std::string script = PathOf("other.play"), company = PathOf("books.brn");
        Write(script, lines);
        const char* arguments[] = {kBrennickProgram, "play", script.c_str(), company.c_str(), nullptr};
        pid_t player = 0;
        EXPECT_EQ(
            posix_spawn(&player, kBrennickProgram, nullptr, nullptr, const_cast<char**>(arguments), environ),
            0);
        return player;
    }
};

// Answers each line it is asked with one line; what it can do stands in otherprogram/main.cpp.
class OtherProgram {
  public:
    explicit OtherProgram(const std::string& company, uid_t user = geteuid()) {
        int questions[2], answers[2];
        if (pipe(questions) != 0 || pipe(answers) != 0) std::abort();
        m_process = fork();
        if (m_process == 0) {
            dup2(questions[0], 0);
            dup2(answers[1], 1);
            // The originals are closed on both sides. If we kept the writing end of the answers,
            // Answer would wait forever once the program has died.
            for (int end : {questions[0], questions[1], answers[0], answers[1]}) close(end);
            if (setuid(user) != 0) _exit(126);
            execl(kOtherProgram, kOtherProgram, company.c_str(), nullptr);
            // Leaves without the exit handlers and buffers inherited from the test program.
            _exit(127);
        }
        close(questions[0]);
        close(answers[1]);
        m_questions = fdopen(questions[1], "w");
        m_answers = fdopen(answers[0], "r");
        // Waits for the greeting: after construction the other program has the company open.
        EXPECT_EQ(Answer(), "open");
    }
    ~OtherProgram() {
        Kill();
        fclose(m_questions);
        fclose(m_answers);
    }

    std::string Ask(const std::string& question) {
        fprintf(m_questions, "%s\n", question.c_str());
        // Without this the question would stay in our buffer while both sides wait.
        fflush(m_questions);
        return Answer();
    }
    std::string Answer() {  // empty: it has ended
        char line[200] = "";
        if (!fgets(line, sizeof line, m_answers)) return "";
        return std::string(line, strcspn(line, "\n"));
    }
    void Kill() {
        // Lets the destructor follow an explicit Kill, and keeps a failed fork's -1 from kill,
        // where it means every process.
        if (m_process <= 0) return;
        kill(m_process, SIGKILL);
        // Once this returns, the process is gone and the system has dropped its file locks.
        waitpid(m_process, nullptr, 0);
        m_process = 0;
    }

  private:
    pid_t m_process;
    FILE* m_questions;
    FILE* m_answers;
};
