#pragma once
// What the host calls in the forms library. The library fills this table when it is loaded: each of its
// folders hands in its own entries from a static initialiser. An entry that nobody filled is null, and its
// caller goes on without it.
//
//   const FormsInitialiser kTransfer(FormsInitialiser::kTransferForm, &CTransferForm::InitializeModule);

#include "host/ground/base/editrecord.h"
#include "host/ground/base/system.h"
#include "host/ground/baseruntime/baltype.h"

class CAccnt;
class CItem;
class CTransaction;
class CWinApp;
class TargType;
struct FormWinTag;
struct LockReturnInfoType;

struct FormsLibrary {
    CWinApp* application = nullptr;
    HINSTANCE module = nullptr;  // its resources

    // The edit record (src/edit)
    TEditTag* (*AllocTEdit)(FeatureType feature) = nullptr;
    void (*FreeTEdit)(TEditTag* edit) = nullptr;
    bool (*FillTEditBuffer)(uint32_t recNum, TEditTag* edit, TEditTypeType type, uint8_t isNew,
                            CAccnt* source, TViewType view, int32_t readOption) = nullptr;
    void (*TEditReleaseAllLocks)(TEditTag* edit) = nullptr;
    void (*TEditResetOldT)(TEditTag* edit) = nullptr;
    void (*TEditFreeInitValues)(TEditTag* edit) = nullptr;
    bool (*TEditHasChanged)(TEditTag* edit) = nullptr;
    HRESULT (*TEditTransAvailable)(TEditTag* edit, int16_t action) = nullptr;
    bool (*TargIsReceivable)(const TargType* line) = nullptr;
    int32_t (*IncrementDoc)(char* document, bool up) = nullptr;
    void (*CalcBillTxDates)(TEditTag* bill) = nullptr;  // when it is due
    // The nearest one of the same kind by date that the user may see; the one before a new one is the last.
    bool (*FindNextTransaction)(TxnRecordIDType* out, TEditTag* edit) = nullptr;
    bool (*FindPreviousTransaction)(TxnRecordIDType* out, TEditTag* edit) = nullptr;

    // Actions that are stored together with a transaction
    bool (*PostEditAcquireWriteLocks)(TEditTag* edit) = nullptr;
    bool (*PostEditAcquireInternalLocks)(TEditTag* edit) = nullptr;
    void (*PostEditReleaseWriteLocks)(TEditTag* edit) = nullptr;
    void (*PostEditReleaseInternalLocks)(TEditTag* edit) = nullptr;
    void (*PostEditRecord)(TEditTag* edit) = nullptr;

    // Is there enough stock for the line of a sale? 0: no, and the user has been told, now or before. The
    // quantity is in base units, negative out of stock.
    uint8_t (*InvoiceCheckInventory)(TEditTag* edit, int32_t line, BalType quantity) = nullptr;
    bool (*EditMarkup)(CItem& item) = nullptr;  // true: it has what the user chose, not saved yet

    // Opening windows: the program feature of a view, a stored transaction, a new one from the menu
    int16_t (*TViewToFeature)(TViewType view) = nullptr;
    HWND (*EditTransaction)(uint32_t recNum, TViewType view) = nullptr;
    HWND (*EditTransFromMenu)(TViewType view, int32_t menuNumber) = nullptr;
    TEditTag* (*TEditOfWindow)(FormWinTag* window) = nullptr;  // what it shows
    // Copy and Paste of a transaction window
    void (*CopyTransaction)(HWND window) = nullptr;
    void (*PasteTransaction)() = nullptr;
    // A new transaction that begins with the record's content: EditTrans with it as template. It stays the
    // caller's.
    HWND (*EditTemplate)(TEditTag* content) = nullptr;

    // Online invoicing (src/einvoice). Before an invoice is e-mailed it goes online and gets its link; after
    // that its PDF follows, a file that is deleted in the end.
    void (*RefreshOnlineInvoice)(CTransaction* invoice) = nullptr;
    void (*UploadInvoicePDF)(CTransaction* invoice, const char* file) = nullptr;
    void (*ApplyOnlinePayOptionToAllCustomer)(int32_t option) = nullptr;
};
FormsLibrary& GetFormsLibrary();

// A module initialiser. StartApplication runs them once, in this order, whatever order they were handed in.
struct FormsInitialiser {
    enum Order {
        kTEdit,
        kInvoice,
        kPrint,
        kPurchase,
        kRecon,
        kStatements,
        kFinanceCharges,
        kSalesTax,
        kItemUpdate,
        kAdjustQuantity,
        kBillStack,
        kCheckStack,
        kCreditCardStack,
        kReceivePayments,
        kPayBills,
        kDepositForm,
        kTransferForm,
        kGeneralJournal,
        kHomeCurrencyAdjustment,
        kBuildAssembly,
        kPriceRuleButton,
    };
    FormsInitialiser(Order order, void (*initialise)(), void (*terminate)() = nullptr);
    FormsInitialiser(Order order, HRESULT (*initialise)());  // 0 or more is success
};
