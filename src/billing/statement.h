#pragma once
// One customer's statement as a PDF file, to be attached to a message. The file lies in a folder of its own,
// open to nobody else, and goes with the object.

#include <filesystem>

#include "src/billing/stmtcriteria.h"

class CStatementStyle;

class CStatement {
  public:
    static constexpr HRESULT kErrNoPDFDriver = HRESULT(0x80042307), kErrSuppressed = HRESULT(0x80042309),
                             kErrNoFolder = HRESULT(0x8004231F);

    explicit CStatement(const CStatementCriteria& criteria)
        : m_criteria(criteria), m_content(criteria, criteria.custJob) {}
    CStatement(const CStatement&) = delete;
    ~CStatement();

    static bool InitPDFDriver();  // false: no file can be written
    HRESULT GeneratePDF(CStatementStyle& style);
    const std::filesystem::path& GetPDFFileName() const { return m_file; }  // empty until then

    const CName& GetCustomer() const { return m_content.name; }
    const BalType& GetAmountDue() const { return m_content.ageing.amountDue; }

  private:
    bool CreateTempDirectory();
    HRESULT RenamePDF(const std::filesystem::path& written);

    const CStatementCriteria m_criteria;
    const CustomerStatement m_content;
    std::filesystem::path m_folder, m_file;
};
