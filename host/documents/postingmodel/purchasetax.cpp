// Tax on purchases, in the countries that have it. Lines with a taxable code are taxed as on a sale: by one
// tax, or a group of them, on lines of their own behind all others. These debit the sales-tax account, so
// that the agency is owed that much less; expenses and stock are posted without their tax.

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/commonkit/switches.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/purchasetransaction.h"
#include "host/documents/postingmodel/salestaxlines.h"
#include "host/documents/postingmodel/target.h"

using namespace KxEnumerations;

namespace {

bool HasTaxableLine(const TransTag& trans) {
    for (int32_t index = 1; index <= trans.GetNumExpenseTargs() + trans.GetNumItemTargs(); ++index) {
        if (trans.GetTarget(index)->GetIsTaxable()) return true;
    }
    return false;
}

// Nothing is bought with what only moves money or settles a debt.
bool TakesTaxCode(const CAccnt& account) {
    return account.IsValid() && !account.IsSalesTaxAccount() &&
           !DoAccntTypesMatch(account.GetType(), kAccntsBankAndCard) &&
           !DoAccntTypesMatch(account.GetType(), kAccntsReceivableAndPayable);
}

}  // namespace

// A receipt that stands apart from its bill only counts the goods.
bool CPurchaseTransaction::SuppressesTax() const {
    const PrefsTag* prefs = PrefGetPrefHandle();
    return !prefs->GetSalesTaxEnabled() || !ACECachedValues::AllowTaxOnPurchases() ||
           (GetTViewType() == TVIEW_ITEMRECEIPT && StockPrefs().GetEnhancedInventoryReceiving());
}

// An item that is free of tax stays so, unless the extended model lets the vendor's code decide.
CSalesTaxCode CPurchaseTransaction::GetTaxCodeFor(const CTarget& line) const {
    const CSalesTaxCode& ofVendor = GetSalesTaxCode();
    const CItem& item = line.GetItem();
    if (item.IsNotValid()) {
        if (!TakesTaxCode(line.GetAccnt())) return {};
        const CSalesTaxCode own = ofVendor.IsValid() ? ofVendor : line.GetAccnt().GetSalesTaxCode();
        return own.IsValid() ? own : line.GetSalesTaxCode();
    }
    const bool followsVendor = ofVendor.IsValid() && item.UsesSalesTaxCodes() &&
                               (!ofVendor.GetIsTaxable() || ACECachedValues::UsingExtendedTaxModel());
    return followsVendor ? ofVendor : item.GetSalesTaxCode();
}

CItem CPurchaseTransaction::GetTaxItemOfName() const {
    if (SuppressesTax()) return {};
    for (const CItem& tax : {m_taxOfOrder, GetSalesTaxCode().GetSalesTaxItem(), GetName().GetSalesTaxItem(),
                             CItem(SalesPrefs().GetDefaultSalesTaxItem())}) {
        if (tax.IsValid() && tax.GetTaxUse() != kTaxOnSales) return tax;
    }
    return {};
}

void CPurchaseTransaction::TakeUpTax() {
    if (SuppressesTax()) return;
    SetSalesTaxCode(GetName().GetSalesTaxCode());
    if (UsesTaxTargets() || GetTViewType() == TVIEW_PURCHORD) SetTxnSalesTaxItem(GetTaxItemOfName());
}

// Its items had their codes before purchases were taxed. It stays as it was until it gets a code of its own.
bool CPurchaseTransaction::WasRecordedUntaxed() const {
    const TransTag& stored = *m_edit->oldT;
    return GetRecNum() && HasTaxableLine(stored) && FindFirstTaxTarg(&stored) < 0 &&
           stored.GetMaster()->GetSalesTaxCode() == GetSalesTaxCode();
}

// It has lines of tax as long as another line is taxable. An order's tax is chosen in its window, and stays.
void CPurchaseTransaction::FitTaxLines() {
    const bool isTaxed = UsesTaxTargets();
    if (GetTViewType() == TVIEW_PURCHORD || (!isTaxed && (SuppressesTax() || WasRecordedUntaxed()))) return;
    if (HasTaxableLine(Trans()) == isTaxed) return;
    SalesTaxLines(*this).Put(isTaxed ? CItem() : GetTaxItemOfName());
    for (const char* getter : {"GetTxnSalesTaxItem", "GetTxnSalesTaxTotal", "GetTax1Total", "GetTax2Total"})
        Tell(getter);
}
