/*
 * Writes a customer's statement to a PDF file and keeps both until the statement is deleted or
 * gives the file up. Create lists one object for each set of criteria. Generating prepares a
 * style, makes a folder, lets the style write there under a working name and then renames the
 * file. Only that last step fills m_file, so a path there means that the work is done, and the
 * destructor cleans up by it.
 */
#include "src/billing/statement.h"

#include <fcntl.h>
#include <stdio.h>
#include <stdlib.h>
#include <unistd.h>

#include <algorithm>

#include "host/books/catalogmodel/term.h"
#include "host/books/settingsstore/prefs.h"
#include "host/ground/baseruntime/files.h"
#include "host/ground/baseruntime/ops.h"
#include "host/screen/screenengine/waitcursor.h"
#include "host/services/addonfunctions/statementmessage.h"

// --- The list ---

std::list<std::unique_ptr<CStatement>> CStatement::s_statements;

CStatement* CStatement::Find(const CStatementCriteria& criteria) {
    const int32_t customer = criteria.GetCustJob().GetRecNum();  // tells most of them apart, and quickly
    for (const auto& statement : s_statements) {
        if (statement->GetCustomer().GetRecNum() == customer && statement->m_criteria == criteria)
            return statement.get();
    }
    return nullptr;
}

CStatement* CStatement::Create(const CStatementCriteria& criteria) {
    CStatement* listed = Find(criteria);
    // The list owns the object. Its address stays good while others are added or deleted, until
    // Delete or DeleteAll removes it.
    return listed ? listed : s_statements.emplace_back(new CStatement(criteria)).get();
}

void CStatement::Delete(CStatement* statement) {
    s_statements.remove_if([statement](const auto& listed) { return listed.get() == statement; });
}

CStatement::~CStatement() {
    if (!m_file.empty()) CStatementMessage::DoTempCleanup(m_file);
}

// --- Its file ---

bool CStatement::InitPDFDriver() {
    return access(UserTemporaryFolder().c_str(), W_OK) == 0;
}

HRESULT CStatement::GeneratePDF() {
    if (!m_file.empty()) return kOk;
    if (!InitPDFDriver()) return kErrNoPDFDriver;
    const WaitCursor waiting;
    // The style is given the address of this record, so the record has to outlive it.
    CCustomStyle record(m_criteria.styleRecNum);
    CStatementStyle style(&record);
    return style.PreparePrintStatements(m_criteria) ? GenerateBatchPDF(&style) : kErrFailure;
}

HRESULT CStatement::GenerateBatchPDF(CStatementStyle* style) {
    if (!style) return kErrFailure;
    if (!m_file.empty()) return kOk;
    std::filesystem::path written = "Corvane_Internal.pdf";
    // Goes in as a bare file name and comes back with the new folder before it.
    if (!CreateTempDirectoryWithUniqueGUIDName(written)) return kErrNoFolder;
    const HRESULT result = WritePDF(*style, written);
    // m_file is still empty after a failure, so a later call tries again from the start.
    if (FAILED(result)) CStatementMessage::DoTempCleanup(written);
    return result;
}

HRESULT CStatement::WritePDF(CStatementStyle& style, const std::filesystem::path& file) {
    switch (style.WritePDF(m_criteria, GetCustomer(), file.c_str(), m_printInfo.emplace())) {
        case CStatementStyle::kPrinted:
            return RenamePDF(file);
        case CStatementStyle::kNoCustomers:
            return kErrNoCustomer;
        case CStatementStyle::kAllSuppressed:
            return kErrSuppressed;
        default:
            return kErrNoPDFDriver;
    }
}

bool CStatement::CreateTempDirectoryWithUniqueGUIDName(std::filesystem::path& file) {
    // mkdtemp writes its six characters over the X's in this very string, and makes a folder that
    // only this user can enter.
    std::string folder = UserTemporaryFolder() + CStatementMessage::kFolderPrefix + "XXXXXX";
    if (!mkdtemp(folder.data())) {
        // Copied at once, as logging could change errno.
        const int error = errno;
        KX_LOG(4, 5)
        ("PDFEmail_statement_issue: Unable to create GUID folder %s with error: %d ", folder.c_str(), error);
        return false;
    }
    file = folder / file;
    return true;
}

// The customer reads this name. No file is ever replaced.
HRESULT CStatement::RenamePDF(const std::filesystem::path& written) {
    const Util::TString company = PrefGetPrefHandle()->GetCompanyName();
    for (int number = 1;; ++number) {
        Util::TString name;
        name.Format("Statement%d from %s%s.pdf", number, company.c_str(), std::to_string(getpid()).c_str());
        const std::filesystem::path file =
            written.parent_path() / FileSystem::SanitizePDFFileName(name.c_str()).c_str();
        // Testing for the name and taking it are one step here. If "Statement1 from ..." exists,
        // the error is EEXIST and number 2 is tried; any other error ends the loop, which would
        // otherwise never stop.
        if (renameat2(AT_FDCWD, written.c_str(), AT_FDCWD, file.c_str(), RENAME_NOREPLACE) == 0) {
            m_file = file;
            return kOk;
        }
        if (errno != EEXIST) return kErrFailure;
    }
}

void CStatement::RelinquishPDF() {
    m_file.clear();
}

// --- Its dates ---

void CStatement::UpdateTxDates() const {
    // The print info is there only once a PDF has been attempted.
    if (KX_VERIFY(m_printInfo.has_value())) CStatementStyle::UpdateTxDates(*m_printInfo);
}

DateType32 CStatement::GetDueDate() const {
    // A job has no say here: the terms are those of the customer at its root. Without a valid root
    // the date is null.
    const CName root(GetCustomer().GetParentRoot().GetRecNum());
    return root.IsValid() ? root.GetTerms().CalculateDueDate(m_criteria.statementDate) : NullDate();
}
