#include "host/services/mailclientlink/outbox.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <fstream>
#include <sstream>

#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/books/storekernel/companymark.h"
#include "host/ground/baseruntime/files.h"

namespace fs = std::filesystem;

namespace {

bool Sync(const fs::path& path) {
    const int handle = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (handle < 0) return false;
    const bool isDone = fsync(handle) == 0;
    close(handle);
    return isDone;
}

constexpr const char* kEndOfForm = "%%EOF";                      // after it a line with "%" is nobody's
constexpr const char* kKinds[] = {"", "reminder", "statement"};  // of matters
constexpr char kOfCompany[] = "company ";                        // its mark stands in front of them

// Also on the disk when it answers true: what counts as sent must not go with the power.
bool WriteWhole(const fs::path& path, std::string_view content) {
    std::FILE* file = std::fopen(path.c_str(), "wb");
    if (!file) return false;
    const bool isWritten = std::fwrite(content.data(), 1, content.size(), file) == content.size();
    return std::fclose(file) == 0 && isWritten && Sync(path);
}

// Not every file system can refuse a name that is taken; there a look before has to do.
bool MoveToFreeName(const fs::path& from, const fs::path& to) {
    if (renameat2(AT_FDCWD, from.c_str(), AT_FDCWD, to.c_str(), RENAME_NOREPLACE) == 0) return true;
    if (errno != EINVAL) return false;
    std::error_code error;
    const bool isTaken = fs::exists(to, error);
    errno = isTaken ? EEXIST : 0;
    return !isTaken && std::rename(from.c_str(), to.c_str()) == 0;
}

bool IsForm(const fs::path& file) {
    return file.extension() == ".pdf";
}

// Without their folds. A form has them behind its last page.
std::vector<std::string> HeadersOf(const fs::path& message) {
    std::ifstream file(message, std::ios::binary);
    std::stringstream behindForm;
    if (IsForm(message)) {
        constexpr std::streamoff kMostBehindForm = 20000;
        file.seekg(0, std::ios::end);
        file.seekg(std::max<std::streamoff>(file.tellg() - kMostBehindForm, 0));
        const std::string end{std::istreambuf_iterator<char>(file), {}};
        const size_t at = end.find("\n%", std::min(end.rfind(kEndOfForm), end.size()));
        if (at != end.npos) behindForm.str(end.substr(at + 1));
    }
    std::istream& lines = IsForm(message) ? static_cast<std::istream&>(behindForm) : file;
    std::vector<std::string> headers;
    for (std::string line; std::getline(lines, line) && line.size() > 1;) {
        if (line.back() == '\r') line.pop_back();
        if (IsForm(message)) line.erase(0, 1);
        line.starts_with(" ") && !headers.empty() ? void(headers.back() += line) : headers.push_back(line);
    }
    return headers;
}

// "Invoice 7 (2)" has it with its brothers.
std::string NameWithoutNumber(const fs::path& file) {
    const std::string name = file.stem();
    const size_t number = name.ends_with(")") ? name.rfind(" (") : name.npos;
    return name.substr(0, number);
}

}  // namespace

fs::path OutBox::Folder() {
    const CompanyFile* company = CompanyFile::Current();
    const PrefsTag* prefs = PrefGetPrefHandle();
    if (!company || !prefs) return {};
    const std::string chosen = PlainPath(SalesPrefs().GetOutBoxFolder());
    return fs::path(company->Path()).parent_path() / (chosen.empty() ? "Out Box" : chosen);
}

fs::path OutBox::Put(const std::string& name, const std::string& ending, std::string_view content) {
    const fs::path folder = Folder();
    if (folder.empty()) return {};
    std::error_code error;
    fs::create_directories(folder, error);
    const std::string clean = FileSystem::SanitizePDFFileName(name.c_str()).c_str();
    const fs::path draft = folder / ("." + clean + "-new" + std::to_string(getpid()));
    bool isThere = false;
    fs::path file;
    if (WriteWhole(draft, content)) {
        errno = EEXIST;
        for (int number = 1; !isThere && errno == EEXIST; ++number) {
            file = folder / (clean + (number == 1 ? "" : " (" + std::to_string(number) + ")") + ending);
            isThere = MoveToFreeName(draft, file);
        }
    }
    if (isThere && Sync(folder)) return file;
    fs::remove(isThere ? file : draft, error);
    return {};
}

std::vector<fs::path> OutBox::List() {
    std::vector<fs::path> files;
    std::error_code error;
    for (fs::directory_iterator entry(Folder(), error), end; !error && entry != end; entry.increment(error)) {
        const bool isDraft = entry->path().filename().string().front() == '.';
        if (!isDraft && entry->is_regular_file(error)) files.push_back(entry->path());
    }
    std::ranges::sort(files);
    return files;
}

fs::path OutBox::NoteOf(fs::path form) {
    return IsForm(form) ? form.replace_extension(".txt") : fs::path();
}

bool OutBox::Remove(const fs::path& message) {
    std::error_code error, none;
    fs::remove(message, error);
    if (!error && IsForm(message)) fs::remove(NoteOf(message), none);
    return !error;
}

bool OutBox::Matter::IsSameAs(const Matter& other) const {
    return kind == other.kind && customer == other.customer &&
           (kind == kStatement || transactions == other.transactions);
}

std::string OutBox::Matter::Text() const {
    constexpr size_t kNumbersInLine = 8;
    if (transactions.empty()) return "";
    std::string text = kOfCompany + CompanyMark();
    if (kind != kForms) text += std::string(" ") + kKinds[kind];
    if (kind == kStatement) text += " " + std::to_string(customer);
    for (size_t n = 0; n < transactions.size(); ++n) {
        if (n && n % kNumbersInLine == 0) text += "\r\n";
        text += " " + std::to_string(transactions[n]);
    }
    return text;
}

// What another company speaks of is nothing here. Messages from before there were marks count as ours.
OutBox::Matter OutBox::Matter::Read(const std::string& written) {
    Matter matter;
    std::string text = written;
    if (text.starts_with(kOfCompany)) {
        text.erase(0, std::strlen(kOfCompany));
        const size_t end = std::min(text.find(' '), text.size());
        if (text.substr(0, end) != CompanyMark()) return matter;
        text.erase(0, end + 1);
    }
    std::istringstream words(text);
    for (const Kind kind : {kReminder, kStatement}) {
        if (text.starts_with(kKinds[kind])) words.ignore(std::strlen(kKinds[matter.kind = kind]));
    }
    if (matter.kind == kStatement) words >> matter.customer;
    for (uint32_t transaction; words >> transaction;) matter.transactions.push_back(transaction);
    return matter;
}

std::string OutBox::BehindForm(const Matter& matter, std::string to) {
    if (matter.transactions.empty()) return "";
    std::ranges::replace(to, '\n', ' ');
    std::string lines = "\nTo: " + to + "\n" + kAbout + ": " + matter.Text() + "\n";
    std::erase(lines, '\r');
    for (size_t end = 0; (end = lines.find('\n', end) + 1) < lines.size();) lines.insert(end, "%");
    return lines;
}

OutBox::Message OutBox::Read(const fs::path& file) {
    const std::string about = std::string(kAbout) + ": ", to = "To: ";
    Message message{file, "", {}};
    for (const std::string& header : HeadersOf(file)) {
        if (header.starts_with(to)) message.to = header.substr(to.size());
        if (header.starts_with(about)) message.matter = Matter::Read(header.substr(about.size()));
    }
    return message;
}

std::vector<OutBox::Message> OutBox::Messages() {
    std::vector<Message> messages;
    for (const fs::path& file : List()) {
        Message message = Read(file);
        if (!message.matter.transactions.empty()) messages.push_back(std::move(message));
    }
    return messages;
}

void OutBox::Replace(const fs::path& message) {
    const Message newer = Read(message);
    if (newer.matter.transactions.empty()) return;
    fs::path place;
    for (const Message& other : Messages()) {
        if (other.file == message || other.to != newer.to || !other.matter.IsSameAs(newer.matter)) continue;
        if (Remove(other.file) && NameWithoutNumber(other.file) == NameWithoutNumber(message))
            place = other.file;
    }
    std::error_code error;
    if (place.empty()) return;
    if (IsForm(message)) fs::rename(NoteOf(message), NoteOf(place), error);
    fs::rename(message, place, error);
}
