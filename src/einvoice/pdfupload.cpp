// The PDF of an invoice follows it online: at once, as a task of the machine's queue, or on a thread of its
// own that no window waits for.

#include <pwd.h>

#include <chrono>
#include <condition_variable>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <mutex>
#include <thread>

#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/ops.h"
#include "host/services/jobqueue/taskqueue.h"
#include "src/einvoice/bridge.h"
#include "src/einvoice/einvoicemgr.h"
#include "src/framework/pageoutput.h"

using Util::TString;
using Queue = DBTaskQueue::DBTaskQueueManagement;

namespace {

void UploadInvoicePDF(CTransaction* invoice, const char* file) {
    if (CEInvoiceManager::ProcessSendPDFToZELNETRequestInThread(dynamic_cast<CInvoice*>(invoice), file) !=
        kEInvoiceDone)
        std::remove(file);
}
const bool kIsHandedIn = (GetFormsLibrary().UploadInvoicePDF = &UploadInvoicePDF);

bool UploadAndDelete(CEInvoiceManager::Upload* upload, const char* domainId, const char* path) {
    const char* refusal = upload(domainId, path);
    const bool isUploaded = !refusal || !*refusal;
    std::remove(path);
    return isUploaded;
}

// --- On a thread ---

// The program's end waits a while for those that are still running, since it takes their files away.
class RunningUploads {
  public:
    ~RunningUploads() {
        constexpr std::chrono::seconds kPatience{30};
        std::unique_lock lock(m_guard);
        m_changed.wait_for(lock, kPatience, [this] { return m_count == 0; });
    }
    void Count(int change) {
        const std::lock_guard lock(m_guard);
        m_count += change;
        m_changed.notify_all();
    }

  private:
    std::mutex m_guard;
    std::condition_variable m_changed;
    int m_count = 0;
};

RunningUploads& Running() {
    static RunningUploads uploads;
    return uploads;
}

// It shares nothing with the windows: the texts and the hold on the bridge are its own.
void SendPDFToInvoiceInThread(LoadedLibrary, CEInvoiceManager::Upload* upload, std::string domainId,
                              std::string path) {
    if (!path.empty()) UploadAndDelete(upload, domainId.c_str(), path.c_str());
    Running().Count(-1);
}

EINVOICE_RET_VALUE StartThread(const char* domainId, const char* path) {
    Running().Count(1);
    try {
        std::thread(&SendPDFToInvoiceInThread, LoadedLibrary(),
                    CEInvoiceManager::m_funptrUploadInvoiceToZELNET, std::string(domainId), std::string(path))
            .detach();
        return kEInvoiceDone;
    } catch (const std::system_error&) {
        Running().Count(-1);
        KX_LOG(4, 5)("Exception in ProcessSendPDFToZELNETRequestInThread");
        return kEInvoiceNoPdf;
    }
}

// --- In the queue ---

TString UtcText(std::time_t time) {
    std::tm parts{};
    char text[50];
    std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", gmtime_r(&time, &parts));
    return text;
}

EINVOICE_RET_VALUE AddTask(uint32_t recNum, const TString& domainId, const TString& path) {
    constexpr int32_t kUploadTask = 3, kOfInvoice = 1, kRetries = 8;
    constexpr std::time_t kLife = 45 * 24 * 60 * 60;
    const passwd* account = getpwuid(geteuid());
    const TString user = account ? account->pw_name : "";
    if (std::error_code none; !std::filesystem::exists(path.c_str(), none)) {
        KX_LOG(4, 5)
        ("PDF File not found before Adding to Task Queue. (SendPDFToZELNET) InvoiceID: %s, Current System "
         "User: %s, MachineID: %s, File Path: %s",
         domainId.c_str(), user.c_str(), Queue::GetMachineID().c_str(), path.c_str());
        return kEInvoiceNoPdf;
    }
    const TString data =
        MakeJsonObject("", {MakeJsonPair("systemuser", user), MakeJsonPair("domainid", domainId),
                            MakeJsonPair("pdfpath", path)});
    const std::time_t now = std::time(nullptr);
    const Util::Status added =
        Queue::AddMachineSpecificTask({kUploadTask, data, std::to_string(recNum).c_str(), kOfInvoice,
                                       UtcText(now), kRetries, UtcText(now + kLife)});
    return added.Succeeded() ? kEInvoiceDone : kEInvoiceNoPdf;
}

}  // namespace

EINVOICE_RET_VALUE CEInvoiceManager::ProcessSendPDFToZELNETRequest(CInvoice* invoice, TString path,
                                                                   bool inThread) {
    TString domainId;
    if (GetDomainID(invoice, domainId) != kEInvoiceDone ||
        ValidatePaymentLogin(invoice, false) != kEInvoiceDone)
        return kEInvoiceNoPdf;
    RemovePortalLinkToMap(invoice->GetRecNum());
    if (!inThread)
        return UploadAndDelete(m_funptrUploadInvoiceToZELNET, domainId, path) ? kEInvoiceDone
                                                                              : kEInvoiceNoPdf;
    try {
        if (Queue::IsTaskQueueFeatureEnabled()) return AddTask(invoice->GetRecNum(), domainId, path);
    } catch (const DBTaskQueue::CTaskQueueException&) {
        KX_LOG(4, 5)("Unable to add task of PDF upload for Domain ID %s", domainId.c_str());
    }
    return StartThread(domainId, path);
}

EINVOICE_RET_VALUE CEInvoiceManager::ProcessSendPDFToZELNETRequestInThread(CInvoice* invoice, TString path) {
    return ProcessSendPDFToZELNETRequest(invoice, path, true);
}

EINVOICE_RET_VALUE CEInvoiceManager::GetInvoicePDFFilePath(TString& path) {
    char folder[1040] = "", file[260] = "";
    path.Empty();
    if (!PageOutputGetInvoicePDFFilePath(folder, file)) return kEInvoiceNoPdf;
    path = TString(folder) + file;
    return kEInvoiceDone;
}
