#pragma once
// A template at work: it builds the window of a form, decides which of its fields show, and lays the form out
// on paper. Each transaction that is printed through templates has its own (GetFormStyle), made for its
// template record.
//
//   FormWinTag* window = invoice->GetFormStyle()->m_Show(recNum, invoice, form);   null: refused, the form
//                                                                                   is still the caller's

#include <memory>
#include <vector>

#include "host/books/catalogmodel/customstyle.h"
#include "host/documents/templatedesigns/formfields.h"
#include "host/ground/base/ids.h"

enum FormEventType : int32_t;
class CTransaction;
class TemplateWindow;
struct FormObjTag;
struct FormWinTag;
struct TEditTag;

// What is being printed; set before a print and back to kPrintForm after it.
enum PrintKind : int32_t {
    kPrintForm = 0,
    kPrintInvoice = 1,
    kPrintInvoicePackingSlip = 2,
    kPrintInvoices = 3,
    kPrintCreditMemos = 4,
    kPrintReceipts = 5,
    kPrintReceipt = 6,
    kPrintPickList = 8,
    kPrintPackingSlip = 9,
    kPrintOrder = 10,
    kPrintOrders = 11,
    kPrintPurchaseOrder = 12,
    kPrintPurchaseOrders = 13,
    kPrintBuild = 14,
    kPrintBuilds = 15,
};

class CFormStyle {
  public:
    // Null: the standard one, which shows everything as usual.
    explicit CFormStyle(CCustomStyle* record, FeatureType feature = kFeatureOrdinary,
                        int32_t templateType = 0);
    CFormStyle(const CFormStyle&) = delete;
    CFormStyle& operator=(const CFormStyle&) = delete;
    virtual ~CFormStyle() = default;

    // --- The record ---
    const CCustomStyle& m_GetCustomStyle() const { return m_record; }
    int32_t GetStyleView() const { return m_type; }        // template type
    const char* m_GetTitle(char* buffer = nullptr) const;  // as printed, up to 40 characters
    bool IsOutdated() const;  // somebody has changed the template since, or defined fields
    // Takes over what the template of that name says; of an unknown name the usual fields.
    bool m_Read(const char* name, bool one, bool two = true);
    int32_t m_LockStyle(LockReturnInfoType* info);  // 0 refused
    void m_Write(const char* name);                 // makes the record when there is none of that name
    void m_ReleaseStyleLock() { m_record.ReleaseWriteLock(); }

    // --- The window ---
    FormWinTag* m_Show(uint32_t recNum, CTransaction* transaction, TemplateWindow* form);
    // The form passes on when its window was created, restarted, resized, laid out anew or activated.
    int64_t m_StyleInvoiceProc(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                               int64_t d1, int64_t d2);

    // --- Fields ---
    FormFieldManager* GetFieldManager() { return &m_fields; }
    int32_t GetNameCustomFieldID(int32_t index) const;  // of the field manager; index 0 to 11
    int32_t GetItemCustomFieldID(int32_t index) const;  // 0 to 14
    bool GetPastDueStampTemplateSetting() const;        // it prints that an invoice is past due

    // --- Printing ---
    uint8_t PrintForm(FormWinTag* window, TEditTag* edit, bool preview, bool pickList = false);  // 1 done
    void SetPrintKind(int32_t kind) { m_printKind = kind; }
    void SetStyleKind(int32_t kind) { m_styleKind = kind; }
    void SetAutoUpload(bool on) { m_uploadsAlone = on; }  // the upload follows the print without asking

  private:
    const int32_t m_type;
    CCustomStyle m_record;
    FormFieldManager m_fields;
    Util::TString m_design;         // as it was read
    const int32_t m_definedFields;  // the state of those that the company defines
    int32_t m_printKind = kPrintForm, m_styleKind = 0;
    bool m_uploadsAlone = false;
};

// The template object of a transaction, made anew when it names another record or that was changed. Those before
// live as long as the transaction: a print that is asking something still works with the one that it began with.
class FormStyleKeeper {
  public:
    CFormStyle* For(const CTransaction& transaction) const;

  private:
    mutable std::vector<std::unique_ptr<CFormStyle>> m_styles;  // the last one is in use
};

template <int32_t templateType>
class FormStyleOf : public CFormStyle {
  public:
    explicit FormStyleOf(CCustomStyle* record, FeatureType feature = kFeatureOrdinary)
        : CFormStyle(record, feature, templateType) {}
};
using InvoiceStyle = FormStyleOf<0>;
using CreditMemoStyle = FormStyleOf<1>;
using CashSaleStyle = FormStyleOf<2>;
using PurchaseOrderStyle = FormStyleOf<3>;
using SalesOrderStyle = FormStyleOf<6>;
using BuildStyle = FormStyleOf<7>;

CFormStyle* StyleNew(int32_t templateType, CCustomStyle* record, int32_t one);  // the caller's
int32_t TemplateTypeOfView(TViewType view);                                     // -1: it has no templates
