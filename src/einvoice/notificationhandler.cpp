// Keeps online invoicing in step with the program: an online copy follows its invoice, whoever has changed or
// paid it, and nothing of one company is left for the next.

#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/storekernel/companyfile.h"
#include "src/einvoice/bridge.h"
#include "src/einvoice/einvoicemgr.h"

namespace {

class CEInvoiceNotificationHandler : CNotify<CNotifyDataTransChanged>,
                                     CNotify<CNotifyDataCloseSystem>,
                                     CNotify<CNotifyDataPrefsChanged>,
                                     CNotify<CNotifyDataOpenSystem> {
    // The network hears only of what is in the books for good.
    void Notify(const CNotifyDataTransChanged* data) override {
        if (!data || data->view != TVIEW_INVOICE || data->kind != kTransChangedToo || !data->trans) return;
        const MasterType& master = *data->trans->GetMaster();
        if (master.GetEInvoiceLink().IsEmpty()) return;
        CompanyFile::AfterCommit(
            [recNum = master.GetRecNum()] { CEInvoiceManager::ProcessUpdateInvoiceRequest(recNum); });
    }

    void Notify(const CNotifyDataCloseSystem*) override { CEInvoiceManager::UnInitalizeEInvoiceAPI(); }

    void Notify(const CNotifyDataPrefsChanged* data) override {
        if (!data || !data->before || !data->after) return;
        const bool logsOn = SalesPrefs(*data->after).GetAutoLogonToServices();
        if (logsOn == SalesPrefs(*data->before).GetAutoLogonToServices()) return;
        if (CEInvoiceManager::IsEInvoiceSupported(nullptr, false) != kEInvoiceDone) return;
        const LoadedLibrary bridge;
        if (auto* tell = bridge.Find<void(bool)>("UpdatePaymentsCacheOnPreferenceChange")) tell(logsOn);
    }

    void Notify(const CNotifyDataOpenSystem*) override { CEInvoiceManager::ForgetEnabledState(); }
};
CEInvoiceNotificationHandler g_handler;

}  // namespace
