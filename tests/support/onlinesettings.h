#pragma once
// Online invoicing is set up while this lives. Further lines of its section come first, and so count.

#include <cstdlib>
#include <fstream>
#include <string>

#include "host/ground/baseruntime/files.h"
#include "src/einvoice/einvoicemgr.h"

struct OnlineSettings {
    explicit OnlineSettings(const std::string& lines = "") { Set(lines); }
    ~OnlineSettings() {
        unsetenv("BRENNICK_REMOTE");
        CEInvoiceManager::ForgetEnabledState();
    }

    static void Set(const std::string& lines) {
        static int count = 0;
        const std::string path = UserTemporaryFolder() + "online" + std::to_string(++count) + ".ini";
        std::ofstream(path) << "[OnlineInvoicing]\n"
                            << lines << "\n[OnlineInvoicing]\nEnabled=1\nCompanyID=4711\nPaymentsAccount=1\n";
        setenv("BRENNICK_REMOTE", path.c_str(), 1);
        CEInvoiceManager::ForgetEnabledState();
    }
};
