#pragma once
// One customer's statement as a PDF file, to be attached to a message. The file lies in a folder of its own,
// open to nobody else, and goes with the object. Statements are listed from Create until they are deleted, at
// the latest with the statements window, whose lock keeps other users from writing any.

#include <filesystem>
#include <list>
#include <memory>
#include <optional>

#include "host/documents/templatedesigns/statementstyle.h"
#include "src/billing/stmtcriteria.h"

class CStatement {
  public:
    static constexpr HRESULT kErrNoPDFDriver = HRESULT(0x80042307), kErrNoCustomer = HRESULT(0x80042308),
                             kErrSuppressed = HRESULT(0x80042309), kErrNoFolder = HRESULT(0x8004231F);

    static CStatement* Create(const CStatementCriteria& criteria);  // the listed one, if it has the same
    static void Delete(CStatement* statement);
    static void DeleteAll() { s_statements.clear(); }
    static size_t NumStatements() { return s_statements.size(); }

    CStatement(const CStatement&) = delete;
    ~CStatement();

    static bool InitPDFDriver();  // false: no file can be written
    // Done once; after that they answer kOk and touch nothing.
    HRESULT GeneratePDF();
    HRESULT GenerateBatchPDF(CStatementStyle* style);  // prepared by the caller, who has the driver too
    const std::filesystem::path& GetPDFFileName() const { return m_file; }  // empty until then
    void SetPDFFileName(const std::filesystem::path& file) { m_file = file; }
    void RelinquishPDF();        // the file stays where it is
    void UpdateTxDates() const;  // it has gone out

    const CStatementCriteria& GetCriteria() const { return m_criteria; }
    const CName& GetCustomer() const { return m_criteria.GetCustJob(); }
    BalType GetAmountDue() const { return m_printInfo ? m_printInfo->ageing.amountDue : refBalEmptyDollar(); }
    DateType32 GetDueDate() const;  // by the customer's terms, from the statement's date

  private:
    explicit CStatement(const CStatementCriteria& criteria) : m_criteria(criteria) {}
    static CStatement* Find(const CStatementCriteria& criteria);
    static bool CreateTempDirectoryWithUniqueGUIDName(
        std::filesystem::path& file);  // puts it before the name
    HRESULT WritePDF(CStatementStyle& style, const std::filesystem::path& file);
    HRESULT RenamePDF(const std::filesystem::path& written);

    static std::list<std::unique_ptr<CStatement>> s_statements;

    const CStatementCriteria m_criteria;
    std::optional<StmtPrintInfoTag> m_printInfo;
    std::filesystem::path m_file;
};
