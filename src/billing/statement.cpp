#include "src/billing/statement.h"

#include <fcntl.h>
#include <stdio.h>
#include <stdlib.h>
#include <unistd.h>

#include "host/books/settingsstore/prefs.h"
#include "host/documents/templatedesigns/statementstyle.h"
#include "host/ground/baseruntime/files.h"

CStatement::~CStatement() {
    std::error_code none;
    if (!m_folder.empty()) std::filesystem::remove_all(m_folder, none);
}

bool CStatement::InitPDFDriver() {
    return access(UserTemporaryFolder().c_str(), W_OK) == 0;
}

HRESULT CStatement::GeneratePDF(CStatementStyle& style) {
    if (!m_file.empty()) return kOk;
    if (m_content.IsSuppressed(m_criteria)) return kErrSuppressed;
    if (m_folder.empty() && !CreateTempDirectory()) return kErrNoFolder;
    const std::filesystem::path written = m_folder / "Corvane_Internal.pdf";
    return style.WritePDF(m_criteria, m_content, written.c_str()) ? RenamePDF(written) : kErrFailure;
}

bool CStatement::CreateTempDirectory() {
    std::string folder = UserTemporaryFolder() + "KXDT_Email_XXXXXX";
    if (mkdtemp(folder.data())) m_folder = folder;
    return !m_folder.empty();
}

// The customer reads this name. No file is ever replaced.
HRESULT CStatement::RenamePDF(const std::filesystem::path& written) {
    const std::string company = PrefGetPrefHandle()->GetCompanyName().c_str();
    for (int number = 1;; ++number) {
        const std::string name = "Statement" + std::to_string(number) + " from " + company + ".pdf";
        const std::filesystem::path file = m_folder / FileSystem::SanitizePDFFileName(name.c_str()).c_str();
        if (renameat2(AT_FDCWD, written.c_str(), AT_FDCWD, file.c_str(), RENAME_NOREPLACE) == 0) {
            m_file = file;
            return kOk;
        }
        if (errno != EEXIST) return kErrFailure;
    }
}
