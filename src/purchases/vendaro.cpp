/*
 * Keeps a queue of purchases in step with the XML files in a folder, and hands the queued ones out
 * as parsed requests. TakeInFiles settles the queue against the folder and then adds what is new;
 * LoadRequests parses queue entries into m_requests. TakeFirstCharge takes a charge off the queue
 * and removes the file once the save is committed. The queue and the folder can change at any time
 * after loading, so the later calls read the stored entry again instead of relying on m_requests.
 */
#include "src/purchases/vendaro.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <filesystem>
#include <set>
#include <sstream>

#include "host/books/storekernel/companyfile.h"
#include "host/books/storekernel/refusal.h"
#include "host/ground/baseruntime/outsidetext.h"
#include "host/ground/baseruntime/text.h"
#include "host/services/requests/hostrequestmanager.h"
#include "host/services/requests/xmlnode.h"

namespace fs = std::filesystem;

namespace {

HostRequestManager Queue() {
    return HostRequestManager("PurchaseSyncItem");
}

fs::path Folder() {
    return fs::path(CompanyFile::Current()->Path()).parent_path() / "Purchases";
}

std::set<fs::path> WaitingFiles() {
    // Being sorted, the set makes the files enter the queue in order of path, whatever order the
    // directory gives them in.
    std::set<fs::path> files;
    std::error_code error;
    // With an error code, a missing folder gives an empty set rather than an exception.
    fs::directory_iterator entry(Folder(), error);
    for (; !error && entry != fs::directory_iterator(); entry.increment(error)) {
        // Kept apart from the loop's own error, so a file that vanishes meanwhile is skipped
        // without ending the walk.
        std::error_code gone;
        if (entry->is_regular_file(gone) && Util::FoldCase(entry->path().extension().c_str()) == ".xml")
            files.insert(entry->path());
    }
    return files;
}

// As it waits in the queue. None: it can't be read just now.
std::optional<std::string> TextOf(const fs::path& file) {
    const std::optional<std::string> content = ReadOutsideFile(file);
    if (!content) return std::nullopt;
    const std::string text = WithoutCardNumbers(XmlFileAsUtf8(*content));
    return text.empty() ? " " : text;  // unreadable; an empty request would be dropped without a word
}

// Texts that differ only in their card hashes count as the same purchase.
bool IsSame(const std::string& purchase, const std::string& other) {
    return WithoutCardHashes(purchase) == WithoutCardHashes(other);
}

bool IsInFolder(const HostRequestManager::Request& request) {
    // A file that can't be read counts as not being there, so it is not removed. IsOverwritten
    // falls back on the request's own text instead, so a failed reading doesn't make it look
    // overwritten.
    return !request.file.empty() && IsSame(TextOf(Folder() / request.file).value_or(""), request.text);
}

// One that others see too. With its first charge its file goes.
bool IsShared(const HostRequestManager::Request& request) {
    return !request.file.empty() && request.partsTaken == 0;
}

// Its file is gone, and not by us. Without the folder the company lies in another place by now, and nobody
// else has taken anything.
bool IsTakenByOthers(const HostRequestManager::Request& request) {
    std::error_code none;
    return IsShared(request) && fs::exists(Folder(), none) && !fs::exists(Folder() / request.file, none);
}

// Its file's name has been used for the next purchase.
bool IsOverwritten(const HostRequestManager::Request& request) {
    return IsShared(request) && !IsSame(TextOf(Folder() / request.file).value_or(request.text), request.text);
}

// Asks with the effective user's rights. A path that doesn't exist is not forbidden: there is
// nothing left to remove.
bool IsForbidden(const fs::path& path, int use) {
    return faccessat(AT_FDCWD, path.c_str(), use, AT_EACCESS) != 0 && errno != ENOENT;
}

// Up to the first thing that is no number, or no comma behind one.
std::vector<int32_t> IdsIn(const char* text) {
    std::vector<int32_t> ids;
    std::istringstream numbers(text);
    // "12,7" gives 12 and 7. "12;7" gives 12 alone, because the semicolon stays in the stream and
    // the next reading fails on it.
    for (int32_t id = 0; numbers >> id;) {
        ids.push_back(id);
        if (numbers.peek() == ',') numbers.get();
    }
    return ids;
}

}  // namespace

bool CVendaro::TakeInFiles() {
    WriteTransaction write;
    std::set<std::string> waiting;
    for (int32_t id : Queue().RequestIdList()) {
        const HostRequestManager::Request request = Queue().Read(id);
        if (IsTakenByOthers(request)) {
            // Not noted in waiting, so the same purchase under another file name is taken in again
            // below.
            Queue().DeleteRequest(id);
            continue;
        }
        waiting.insert(WithoutCardHashes(request.text));
        if (IsOverwritten(request)) {  // from now on it waits here alone
            Queue().DeleteRequest(id);
            // Added without a file name, which makes IsShared false: whatever happens to the new
            // file of that name no longer touches this request.
            Queue().AddRequest(request.text);
        }
    }
    bool areRead = true;
    for (const fs::path& file : WaitingFiles()) {
        const std::optional<std::string> text = TextOf(file);
        areRead &= text.has_value();
        // The insertion fails for a purchase that is queued already, and also for a second file
        // with the same purchase, so each is added once.
        if (text && waiting.insert(WithoutCardHashes(*text)).second)
            Queue().AddRequest(*text, file.filename());
    }
    // Commit stands first so that it runs even if a file could not be read; the other way round,
    // one unreadable file would keep the rest from being stored.
    return write.Commit() && areRead;
}

bool CVendaro::IsAnyWaiting() {
    return !Queue().RequestIdList().empty();
}

void CVendaro::LoadRequests(const char* ids) {
    for (int32_t id : *ids ? IdsIn(ids) : Queue().RequestIdList()) {
        const HostRequestManager::Request stored = Queue().Read(id);
        if (stored.text.empty()) {
            Queue().DeleteRequest(id);
            continue;
        }
        // The reference holds only until the next emplace_back, so the request is filled within
        // this round.
        CProcessedRequest& request = m_requests.emplace_back();
        request.id = id;
        // What was taken at loading. IsUnchanged and TakeFirstCharge hold it against the queue to
        // notice that somebody else was quicker.
        request.chargesTaken = stored.partsTaken;
        CPurchaseXMLParser::Parse(stored.text, request);
    }
}

bool CVendaro::TakeFirstCharge(const CProcessedRequest& request) {
    const HostRequestManager::Request stored = Queue().Read(request.id);
    // Checked before anything is taken. Reading is needed because IsInFolder compares the contents
    // before the removal, and writing to the folder because removing a file changes its directory.
    if (IsShared(stored) && (IsForbidden(Folder() / stored.file, R_OK) || IsForbidden(Folder(), W_OK)))
        return RefuseSave("The file " + stored.file + " can't be removed from the folder " +
                          Folder().string() +
                          ", so this purchase would wait there again. You need the right to read the file "
                          "and to write to the folder.");
    if (IsTakenByOthers(stored) ||
        !Queue().TakePart(request.id, request.chargesTaken, !request.HasLaterCharges()))
        return false;
    // Waits for the commit, so a save that fails leaves the file in place. The request is captured
    // by copy because this function has ended by then, and the file is compared once more, since
    // its name may by now belong to another purchase.
    CompanyFile::AfterCommit([stored] {
        std::error_code none;
        if (IsInFolder(stored)) fs::remove(Folder() / stored.file, none);
    });
    return true;
}

bool CVendaro::IsUnchanged(const CProcessedRequest& request) {
    const HostRequestManager::Request stored = Queue().Read(request.id);
    return !stored.text.empty() && stored.partsTaken == request.chargesTaken && !IsTakenByOthers(stored);
}

void CVendaro::ReadAgain(size_t row) {
    const int32_t id = m_requests[row].id;
    if (IsTakenByOthers(Queue().Read(id))) Queue().DeleteRequest(id);
    // Read a second time on purpose: after the deletion above the text is empty, and that is what
    // takes the row off the list. Rows behind it move up by one, so row 3 becomes row 2 when row 2
    // goes.
    const HostRequestManager::Request stored = Queue().Read(id);
    m_requests[row].chargesTaken = stored.partsTaken;
    if (stored.text.empty()) m_requests.erase(m_requests.begin() + ptrdiff_t(row));
}
