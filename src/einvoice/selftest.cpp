#include "src/einvoice/selftest.h"

#include <fstream>

#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/dqewrapper.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/session.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/addonfunctions/outgoingmessage.h"
#include "src/einvoice/payloadvalues.h"

namespace {

std::vector<uint32_t> GetAllInvoices() {
    constexpr int32_t kDaysBack = 10'000;
    DQEWrapper query;
    query.SetTrans(TVIEW_INVOICE);
    query.SetSelect(kDqeRecNum);
    query.SetStatement(kDqeDate, kDqeAtLeast, DateSub(GetSystemDate(), kDaysBack).AsULong());
    if (query.DoQuery().Failed()) KX_LOG(0, 6)("Error:");
    std::vector<uint32_t> invoices;
    int32_t row = 0;
    for (bool more = query.First(row); more; more = query.Next(row))
        invoices.push_back(query.GetTransPtrType(row, kDqeRecNum));
    return invoices;
}

class KXEInvoicingTestCases : public KXCommand {
  public:
    KXEInvoicingTestCases() : KXCommand("kxw:RuneInvoicingUnitTestCases", "", "") {}
    int32_t Execute(const CArguments& arguments, const KXCommandMap*) const override {
        bool isUnattended = false;
        arguments.GetBool("ExecutingBoostTests", isUnattended);
        if (SystemIsOpen()) CEInvoiceUnitTesting(isUnattended).Execute();
        return kOk;
    }
};

struct KXEInvoicingTestCasesInitMod : CNotify<CNotifyInitMod> {
    void Notify(const CNotifyInitMod*) override { KXCommands.Add(new KXEInvoicingTestCases); }
};
KXEInvoicingTestCasesInitMod g_addCommand;

}  // namespace

void CEInvoiceUnitTesting::Execute() {
    constexpr char kResults[] = "eInvoiceUnitTestResults.xml";
    if (!m_isUnattended) KXWarnMsgO(0, KX_HERE, "Starting the eInvoice test cases.... Hold ur breath");
    OpenElement("EInvoiceUnitTestCases");
    std::ofstream file(kResults, std::ios::binary);
    const std::vector<uint32_t> invoices = GetAllInvoices();
    OpenElement("Company");
    for (const CompanyCase& each : CompanyCases()) {
        BeginCase(each.name);
        each.run(*this);
        CloseElement();
    }
    CloseElement();
    for (uint32_t invoice : invoices) ExecuteInvoiceRelatedCases(invoice);
    CloseElement();
    if (!(file << GetDocument() << std::flush)) KX_LOG(6, 5)("%s could not be written", kResults);
    if (m_isUnattended) return;
    KXWarnMsgO(0, KX_HERE, file ? "Done with eInvoice test cases.... U Rock" : "%1 could not be written.",
               false, kResults);
}

void CEInvoiceUnitTesting::ExecuteInvoiceRelatedCases(uint32_t recNum) {
    const StoredTransaction stored = LoadTransaction(recNum);
    auto* invoice = dynamic_cast<CInvoice*>(stored.get());
    if (!KX_VERIFY_AS(invoice, "SUCCEEDED(CInvoice::Create(recNum, new TXNConfirm(), &pInvoice))")) return;
    OpenElement("Invoice", {{"Amount", FormatSigned(invoice->GetAmount()).c_str()},
                            {"CustomerName", invoice->GetName().GetName()},
                            {"DocNumber", invoice->GetDocNum()}});
    if (!m_isUnattended) ExecuteCommand(("kxw:invoice?MasterRecordNumber=" + std::to_string(recNum)).c_str());
    LockReturnInfoType info;
    if (SUCCEEDED(invoice->CheckEditable(&info))) {
        for (const InvoiceCase& each : InvoiceCases()) {
            BeginCase(each.name);
            each.run(*this, *invoice);
            CloseElement();
        }
    }
    CloseElement();
}

void CEInvoiceUnitTesting::BeginCase(const char* name) {
    OpenElement(name);
    m_began = GetTickCount();
}

void CEInvoiceUnitTesting::AddUnitTestResult(const Util::TString& name, bool hasPassed,
                                             const Util::TString& comment) {
    OpenElement("UnitTest");
    AddUnsigned("ID", m_nextId++);
    AddText("Name", name);
    AddText("Comments", comment);
    AddUnsigned("TimeTaken", GetTickCount() - m_began);
    AddText("Result", hasPassed ? "SUCCESS" : "FAILED");
    CloseElement();
    m_began = GetTickCount();
}
