#include "src/purchases/vendaro.h"

#include <algorithm>
#include <filesystem>
#include <set>
#include <sstream>

#include "host/books/storekernel/companyfile.h"
#include "host/ground/baseruntime/outsidetext.h"
#include "host/ground/baseruntime/text.h"
#include "host/services/requests/hostrequestmanager.h"
#include "host/services/requests/xmlnode.h"

namespace fs = std::filesystem;

namespace {

HostRequestManager Queue() {
    return HostRequestManager("PurchaseSyncItem");
}

std::set<fs::path> WaitingFiles() {
    std::set<fs::path> files;
    std::error_code error;
    fs::directory_iterator entry(fs::path(CompanyFile::Current()->Path()).parent_path() / "Purchases", error);
    for (; !error && entry != fs::directory_iterator(); entry.increment(error)) {
        std::error_code gone;
        if (entry->is_regular_file(gone) && Util::FoldCase(entry->path().extension().c_str()) == ".xml")
            files.insert(entry->path());
    }
    return files;
}

// Up to the first thing that is no number, or no comma behind one.
std::vector<int32_t> IdsIn(const char* text) {
    std::vector<int32_t> ids;
    std::istringstream numbers(text);
    for (int32_t id = 0; numbers >> id;) {
        ids.push_back(id);
        if (numbers.peek() == ',') numbers.get();
    }
    return ids;
}

}  // namespace

// A file goes only when its text is stored. If it is still there after a crash, or another program has read
// it too, its text waits already.
bool CVendaro::TakeInFiles() {
    std::set<fs::path> files = WaitingFiles();
    if (files.empty()) return true;
    WriteTransaction write;
    std::set<std::string> waiting;
    for (int32_t id : Queue().RequestIdList()) waiting.insert(Queue().Read(id).text);
    const size_t unread = std::erase_if(files, [&](const fs::path& path) {
        const std::optional<std::string> content = ReadOutsideFile(path);
        if (!content) return true;
        std::string text = WithoutCardNumbers(XmlFileAsUtf8(*content));
        if (text.empty()) text = " ";  // unreadable; an empty request would be dropped without a word
        if (waiting.insert(text).second) Queue().AddRequest(text);
        return false;
    });
    if (!write.Commit()) return false;
    bool areGone = true;
    for (std::error_code error; const fs::path& path : files) areGone &= fs::remove(path, error) || !error;
    return areGone && unread == 0;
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
        CProcessedRequest& request = m_requests.emplace_back();
        request.id = id;
        request.chargesTaken = stored.partsTaken;
        CPurchaseXMLParser::Parse(stored.text, request);
    }
}

bool CVendaro::TakeFirstCharge(const CProcessedRequest& request) {
    return Queue().TakePart(request.id, request.chargesTaken, !request.HasLaterCharges());
}

bool CVendaro::IsUnchanged(const CProcessedRequest& request) {
    const HostRequestManager::Request stored = Queue().Read(request.id);
    return !stored.text.empty() && stored.partsTaken == request.chargesTaken;
}

void CVendaro::ReadAgain(size_t row) {
    const HostRequestManager::Request stored = Queue().Read(m_requests[row].id);
    m_requests[row].chargesTaken = stored.partsTaken;
    if (stored.text.empty()) m_requests.erase(m_requests.begin() + ptrdiff_t(row));
}
