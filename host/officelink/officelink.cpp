#include <filesystem>
#include <fstream>

#include "host/apphost/companions.h"
#include "host/baseruntime/files.h"
#include "host/commonkit/moneytext.h"
#include "host/officelink/officelink_functionsinterface.h"
#include "host/postingmodel/transaction.h"
#include "host/screenengine/messages.h"
#include "host/storekernel/companyfile.h"
#include "host/templatedesigns/formprinting.h"

namespace {

std::string AddressOn(const CTransaction& transaction) {
    std::string lines;
    for (int32_t line = 0; line < kAddressLines; ++line) {
        const std::string address = transaction.GetMaster()->GetAddr(line);
        if (!address.empty()) lines += address + "\n";
    }
    return lines;
}

// A letter that reminds the customer of his invoice, as a text beside the company that any program opens.
std::string LetterAbout(const CTransaction& invoice) {
    std::string text = DateToString(invoice.GetDate()).c_str() + std::string("\n\n") + AddressOn(invoice);
    text += std::string("\nInvoice ") + invoice.GetDocNum() + "\n\nThis invoice amounts to " +
            Money2Str(invoice.GetAmount()).c_str() + " and is due on " +
            DateToString(invoice.GetDueDate()).c_str() + ".\n\nThank you for your business.\n";
    return text;
}

struct OfficeLink : OfficeLink_FunctionsInterface {
    void PrintInvoiceLetters(CTransaction* invoice) override {
        constexpr int32_t kWritten = 9027, kNotWritten = 9028;
        const std::string name = std::string("Letter for Invoice ") + invoice->GetDocNum();
        const std::filesystem::path path =
            std::filesystem::path(CompanyFile::Current()->Path()).parent_path() /
            (std::string(FileSystem::SanitizePDFFileName(name.c_str()).c_str()) + ".txt");
        std::ofstream file(path);
        file << LetterAbout(*invoice);
        file.close();
        if (file) {
            KXInfoMsgO(0, KX_HERE, kWritten, false, path.c_str());
        } else {
            KXWarnMsgO(0, KX_HERE, kNotWritten, false, path.c_str());
        }
    }
    void PrintEnvelope(CTransaction* transaction) override {
        ::PrintEnvelope(AddressOn(*transaction).c_str());
    }
};

const Companion<OfficeLink_FunctionsInterface, OfficeLink> kRegistered(kOfficeLinkFactory);

}  // namespace
