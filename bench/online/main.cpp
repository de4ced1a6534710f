// What online invoicing costs a person, through the real windows:
//
//   not set up, a change is saved                 without loading the bridge, and at most 1.1 times as slowly
//                                                 as where it is set up and the invoice is not online
//   typing while an upload takes two seconds      at most a frame of a screen that shows 60 a second
//   the payload of an invoice of 1,000 lines      at most 2 times that of one of 10

#include "bench/support/desk.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/services/managedextensions/localnetwork.h"
#include "tests/support/onlinesettings.h"

namespace {

constexpr int kRuns = 31;

void FillCompany() {
    constexpr int32_t kTips[] = {2053, 2196, 2197, 2246, 2251, 2396, 9100};
    for (const int32_t tip : kTips) SetOneTimeMessageAsked(tip);
    PrefsTag& prefs = *PrefGetPrefHandle();
    prefs.SetCompanyName("Hill Joinery");
    prefs.SetCompanyEmail("office@hill.example");
    SalesPrefs().SetEInvoicePaymentCCard(true);
    prefs.SetWarnOnEdit(false);
    CItem item;
    item.SetName("Service");
    item.SetPostAccnt(CAccnt(KxEnumerations::kSpecialUncategorisedIncome, kMakeMissing, 0, kFeatureOrdinary));
    item.SetSalesPrice(String2Bal("100"));
    item.Save();
    CName customer;
    customer.SetName("Ann");
    customer.SetEmail("ann@example.com");
    customer.Save();
}

OwnedInvoice Saved(int lines) {
    OwnedInvoice invoice = NewInvoice();
    invoice->SetName(CName(GetNameListPtr()->FindByName("Ann")));
    for (int n = 0; n < lines; ++n) {
        CTarget* line = nullptr;
        invoice->AddTarget(&line);
        static_cast<CItemTarget*>(line)->SetItem(CItem(GetItemListPtr()->FindByName("Service")));
    }
    SaveWithNextNumber(*invoice);
    return invoice;
}

void ChangeQuantity(int run) {
    g_user.Cell(1, "Quantity", std::to_string(run + 2));
    Paint();
}

double TimeSave() {
    return MedianTime(kRuns, &ChangeQuantity, [](int) { Click("Save"); });
}

double TimePayload(int lines) {
    double time = 0;
    ScriptThread::Step([&] {
        const OwnedInvoice invoice = Saved(lines);
        Util::TString payload;
        time = MedianTime(kRuns,
                          [&](int) { CEInvoiceManager::GetJasonStringForInvoice(invoice.get(), payload); });
        if (payload.IsEmpty()) std::abort();
    });
    return time;
}

bool Measure() {
    ScriptThread::Step([] { FillCompany(), Saved(3); });
    g_user.Open("invoice", "1");
    const double without = TimeSave();
    bool isFast = Report("not set up: bridges loaded", CEInvoiceManager::m_hmodManagedExtension ? 1 : 0, 0);
    g_user.Close();
    const OnlineSettings settings("DelayUpload=2");
    g_user.Open("invoice", "1");
    isFast &= Report("not set up: saving, against set up", without, TimeSave(), 1.1);

    LocalNetwork().SetConsent("4711", "Accepted");
    Click("E-mail Invoice");
    Click("Send");
    const double typing = MedianTime(kRuns, &ChangeQuantity);
    const bool wasUploading = LocalNetwork().Invoices().at(0).pdf.empty();
    isFast &= Report("typing during an upload, in frames", typing, kFrame, 1) && wasUploading;
    if (!wasUploading) std::puts("  but the upload had ended");
    Click("Revert");
    if (!g_user.Message().empty()) g_user.Answer("Yes");
    g_user.Close();

    const double small = TimePayload(10);
    isFast &= Report("payload of 1,000 lines, against 10", TimePayload(1000), small, 2);
    return isFast;
}

}  // namespace

int main() {
    return MeasureAtDesk(&Measure);
}
