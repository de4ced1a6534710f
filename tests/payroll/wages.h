#pragma once
// Payroll items, paychecks and purchase requests, entered without a window.

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/settingsstore/bankingprefs.h"
#include "host/documents/postingmodel/ownedtransaction.h"
#include "host/documents/postingmodel/paycheck.h"
#include "tests/paybills/owing.h"

inline CCPayItem PayItemNamed(const char* name, PayItemKind kind = PayItemKind::kEarnings,
                              const char* agency = "") {
    CCPayItem item(GetPayItemListPtr()->FindChild(0, name));
    if (item.IsValid()) return item;
    item.SetName(name);
    item.SetKind(kind);
    if (item.IsExpense()) item.SetExpenseAccount(AccountNamed("Payroll Expenses"));
    if (item.IsLiability()) {
        item.SetLiabilityAccount(
            AccountNamed("Payroll Liabilities", KxEnumerations::kAccntOtherCurrentLiability));
        item.SetAgency(VendorNamed(agency));
    }
    item.Save();
    return item;
}

inline CName EmployeeNamed(const char* name) {
    CName employee(GetNameListPtr()->FindChild(0, name));
    if (employee.IsValid()) return employee;
    employee.SetName(name);
    employee.SetType(KxEnumerations::kNameEmployee);
    employee.Save();
    return employee;
}

inline void SetUpPayroll() {
    BankingPrefs().SetPayrollEnabled(true);
    AccountNamed("Checking", KxEnumerations::kAccntBank);
    PayItemNamed("Salary");
    PayItemNamed("Pension", PayItemKind::kDeduction, "Trust");
    PayItemNamed("Income Tax", PayItemKind::kEmployeeTax, "Revenue");
    PayItemNamed("Employer Tax", PayItemKind::kCompanyTax, "Revenue");
    EmployeeNamed("Ada");
}

// 2,400.00 for Ada; Revenue is owed 680.00 for it, and Trust 150.00. 0: it was refused.
inline uint32_t PayAda(DateType32 date = GetSystemDate(), const char* orAnother = "Ada") {
    CPaycheck* paycheck = nullptr;
    CPaycheck::Create(new TXNConfirm, &paycheck);
    const OwnedTransaction owner(paycheck);
    paycheck->SetAccount(AccountNamed("Checking"));
    paycheck->SetName(EmployeeNamed(orAnother));
    paycheck->SetDate(date);
    PaycheckDetail detail = paycheck->GetDetail();
    detail.hours.minutes = 160 * 60;
    for (const auto& [item, amount] :
         {std::pair("Salary", "3000"), {"Income Tax", "450"}, {"Pension", "150"}, {"Employer Tax", "230"}})
        detail.lines.push_back({PayItemNamed(item), String2Bal(amount)});
    paycheck->SetDetail(detail);
    paycheck->SaveKeepEditing(true);
    return paycheck->GetRecNum();
}

inline std::string ChargeXml(const std::string& reference, const char* amount,
                             const char* seller = "Paper Barn", const char* card = "4111111111111111") {
    return "<CreditCardCharge><TransactionID>" + reference +
           "</TransactionID><ChargeDate>01/05/2026</ChargeDate>" + "<ChargeAmount>" + amount +
           "</ChargeAmount><CreditCardNumber>" + card + "</CreditCardNumber><Vendor><VendorName>" + seller +
           "</VendorName></Vendor></CreditCardCharge>";
}
inline std::string RequestXml(const std::string& charges) {
    return "<PurchaseSyncItem>" + charges + "</PurchaseSyncItem>";
}
