// Scanned codes. A known item gets a line, or one more on the line that it has. A code that nobody carries
// may be a serial or lot number of the line on which the cursor stands, or that of a new item.

#include <algorithm>
#include <string_view>

#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/unitconversion.h"
#include "host/books/recordelements/barcode.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/ops.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/listwindows/edlistwindows.h"
#include "host/screen/screenengine/barcodereader.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/resultreporting.h"
#include "src/framework/transactionform.h"
#include "src/inventorytools/serialorlotnumbercombobox.h"

namespace {

constexpr int16_t kOrderedQuantityColumn = 3, kNumbersColumn = 15;

// One scan in the window of a form whose transaction may be changed.
class BarcodeScan {
  public:
    BarcodeScan(CTransactionForm& form, FormWinTag* window)
        : m_form(form),
          m_transaction(*form.GetTransaction()),
          m_window(window),
          m_table(form.GetHTable(window)) {}

    void AddOrCountItem(int32_t recNum);
    bool HandleUnknownBarcode(const char* text);
    // Stores what is being typed elsewhere than in that row; -1: in any. False: it was refused.
    bool BarcodeMaybeValidateCurrentObject(int64_t row) const;

  private:
    // --- A line for the item ---
    bool IsItemInTheTxnTarget(const CItem& item, int64_t& row) const;
    bool IfTargetEmptyAddItem(const CItem& item);
    void AddPurchase(const CItem& item);
    bool PutItem(CItemTarget* line, const CItem& item);
    bool HandleInactiveItem(CItemTarget* line, const CItem& item);
    void HandleSetItemFailure(HRESULT code) const;

    // --- One more on its line ---
    void CountOneMore(int64_t row);
    bool GetQntyOnUIIfValid(BalType& quantity, int64_t row) const;
    BalType GetOneQntyWithSign() const;

    // --- A code that nobody carries ---
    CItemTarget* LineForNumber(const char* text);
    bool AddNumber(CItemTarget* line, const char* text);
    bool AddNewItem(const char* text);

    void SelectQuantity(int64_t row) const;
    void TellCode(HRESULT code) const;

    CTransactionForm& m_form;
    CTransaction& m_transaction;
    FormWinTag* m_window;
    TevraTableTag* m_table;  // null: the kind has no table of items
};

// --- Quantities ---

BalType BarcodeScan::GetOneQntyWithSign() const {
    const FormObjTag* quantity = TableGetObjHandle(m_table, m_form.GetQuantityColumnObjID());
    const bool isNegative = quantity && (quantity->format & kFormatSignReversed);
    return isNegative ? BalNegate(BalType_ONE_QUANTITY) : BalType_ONE_QUANTITY;
}

// What is being typed there counts already. False: it is no quantity.
bool BarcodeScan::GetQntyOnUIIfValid(BalType& quantity, int64_t row) const {
    const FormObjTag* field = TableGetObjHandle(m_table, m_form.GetQuantityColumnObjID());
    if (!field) return false;
    if (m_table->currentRow != row || !field->isTyping) return true;
    if (LegalAmount(field->typed, field->format) < 0) return false;
    // The sign is the one that the column would store: "-5" over -2 is a return of five.
    quantity = String2Qnty(field->typed);
    if (field->format & kFormatNoSign) quantity = BalAbs(quantity);
    if (IsNonZero(quantity) && (field->format & kFormatSignReversed)) quantity = BalNegate(quantity);
    return true;
}

void BarcodeScan::SelectQuantity(int64_t row) const {
    TableSelectRow(m_table, row, 1, TableGetColumnPosition(m_table, m_form.GetQuantityColumnObjID()), 0);
}

void BarcodeScan::CountOneMore(int64_t row) {
    if (!BarcodeMaybeValidateCurrentObject(row)) return;
    CItemTarget* pTarg = m_transaction.GetItemTarget(int32_t(row));
    if (!KX_VERIFY(pTarg)) return;
    BalType quantity = pTarg->GetUOMQuantity();
    if (GetQntyOnUIIfValid(quantity, row)) {
        const BalType one = quantity.IsNegative() ? BalNegate(BalType_ONE_QUANTITY) : BalType_ONE_QUANTITY;
        quantity = IsNonZero(quantity) ? quantity + one : GetOneQntyWithSign();
        const HRESULT result = m_transaction.ValidateItemQuantity(
            pTarg, pTarg->GetItem(), pTarg->GetSite(),
            ConvertQtyFromRelatedUnitToBaseUnit(quantity, pTarg->GetUnit()));
        if (FAILED(result)) {
            TxnHandleReturn(result, &m_transaction, nullptr, 0);
            return;
        }
        pTarg->SetUOMQuantity(quantity);
        if (m_form.GetView() == TVIEW_INVOICE)
            m_form.OnTableDataChanged(m_table, row, m_form.GetQuantityColumnObjID());
        // It is in the line now, and would be stored again over the new one.
        if (m_form.IsTableRefreshNeeded(m_table)) {
            FormObjTag* field = TableGetObjHandle(m_table, m_form.GetQuantityColumnObjID());
            field->procedure(field, kObjMsgRevert, 0, 0);
            TableRefreshInPlace(m_window, int16_t(m_form.GetItemTableObjId()));
        }
    }
    SelectQuantity(row);
}

// --- A line for the item ---

// Of what was ordered, the line that still waits for some comes first. An item that a sales-tax line stands
// for is counted nowhere.
bool BarcodeScan::IsItemInTheTxnTarget(const CItem& item, int64_t& row) const {
    row = -1;
    const TViewType view = m_form.GetView();
    const bool hasOrders = (view == TVIEW_BILL || view == TVIEW_ITEMRECEIPT) &&
                           TableColumnIsVisible(m_table, kOrderedQuantityColumn);
    for (int32_t n = 0; const CItemTarget* line = m_transaction.GetItemTarget(n); ++n) {
        if (!(line->GetItem() == item)) continue;
        if (row < 0) row = n;
        if (hasOrders && line->GetUOMQuantity() < line->GetPOQuantity()) {
            row = n;
            break;
        }
        if (!hasOrders) break;
    }
    for (int32_t n = 0; !hasOrders && n < m_transaction.GetTaxTargetCount(); ++n) {
        if (m_transaction.GetTaxTarget(n)->GetItem() == item) return false;
    }
    return item.IsValid() && row >= 0;
}

void BarcodeScan::TellCode(HRESULT code) const {
    char text[2048] = "";
    if (m_transaction.GetErrorText(code, text)) KXWarnMsgO3(0, KX_HERE, text);
}

void BarcodeScan::HandleSetItemFailure(HRESULT code) const {
    constexpr int32_t kItemNotUsable = 1975;
    if (code == kErrItemNotAllowed) {
        KXWarnMsgO3(0, KX_HERE, kItemNotUsable);
    } else {
        TellCode(code);
    }
}

// The table asks whether to use it all the same, as if its name had been typed.
bool BarcodeScan::HandleInactiveItem(CItemTarget* line, const CItem& item) {
    const int64_t row = m_transaction.GetTargetRow(line);
    const int16_t column = m_form.GetItemColumnObjID();
    TableSelectRow(m_table, row, 1, TableGetColumnPosition(m_table, column), 0);
    FormObjTag* field = TableGetObjHandle(m_table, column);
    const Util::TString name = item.GetQualifiedName();
    field->procedure(field, kObjMsgSetText, reinterpret_cast<int64_t>(name.c_str()), 0);
    if (TableValidateRow(m_table, 1, 1) && line->GetItem() == item) return true;
    field->procedure(field, kObjMsgRevert, 0, 0);
    return false;
}

bool BarcodeScan::PutItem(CItemTarget* line, const CItem& item) {
    if (item.GetIsHidden()) {
        if (!HandleInactiveItem(line, item)) return false;
    } else if (HRESULT result = line->SetItem(item); FAILED(result)) {
        HandleSetItemFailure(result);
        return false;
    }
    line->CompletePlace();
    line->SetUOMQuantity(GetOneQntyWithSign());
    SelectQuantity(m_transaction.GetTargetRow(line));
    return true;
}

// False: the cursor is in no line that waits for its item.
bool BarcodeScan::IfTargetEmptyAddItem(const CItem& item) {
    CItemTarget* line = m_transaction.GetItemTarget(int32_t(m_table->currentRow));
    if (!line || !line->GetItem().IsEmptyItem()) return false;
    PutItem(line, item);
    return true;
}

void BarcodeScan::AddPurchase(const CItem& item) {
    CTarget* added = nullptr;
    if (HRESULT result = m_transaction.AddTarget(&added); FAILED(result)) return TellCode(result);
    auto* line = static_cast<CItemTarget*>(added);
    if (!PutItem(line, item)) m_transaction.DeleteTargetsAt(m_transaction.GetTargetRow(line), 1);
}

void BarcodeScan::AddOrCountItem(int32_t recNum) {
    TevraTableTag* hTable = m_table;
    if (!KX_VERIFY(hTable != NULL)) return;
    const bool isPurchase = CTransactionForm::IsPurchaseTxn(m_form.GetView());
    if (isPurchase) CTransactionForm::ChangeToItemTab(m_window);
    // An item that is being typed takes its line first. A quantity may wait: the scan counts it in.
    if (!m_form.IsTableRefreshNeeded(m_table) && !BarcodeMaybeValidateCurrentObject(-1)) return;
    const CItem item(recNum);
    int64_t row = -1;
    if (IsItemInTheTxnTarget(item, row)) return CountOneMore(row);
    if (!BarcodeMaybeValidateCurrentObject(m_transaction.GetRowCount() - 1) || IfTargetEmptyAddItem(item))
        return;
    if (isPurchase) return AddPurchase(item);
    SelectQuantity(m_transaction.GetItemTargetCount());  // above the sales tax
    IfTargetEmptyAddItem(item);
}

// --- A code that nobody carries ---

bool BarcodeScan::BarcodeMaybeValidateCurrentObject(int64_t row) const {
    const bool isThere = m_table && row >= 0 && row == m_table->currentRow;
    return isThere || FormMgrValidateCurObj(FormWinGetMgrHandle(m_window), 1, 0);
}

CItemTarget* BarcodeScan::LineForNumber(const char* text) {
    if (!m_table || !(NumberPrefs().GetSerialNumberTracking() || NumberPrefs().GetLotNumberTracking()))
        return nullptr;
    if (CTransactionForm::IsPurchaseTxn(m_form.GetView())) CTransactionForm::ChangeToItemTab(m_window);
    CItemTarget* line = m_transaction.GetItemTarget(int32_t(m_table->currentRow));
    const bool mayBe = line && line->GetItem().IsValid() && BarcodeReader::StringCouldBeASerialNumber(text);
    return mayBe ? line : nullptr;
}

// False: the user says that it is none.
bool BarcodeScan::AddNumber(CItemTarget* line, const char* text) {
    constexpr int32_t kTitle = 346, kAsSerialNumber = 347, kAsLotNumber = 348, kNoMoreNumbers = 2776;
    const bool isSerial = NumberPrefs().GetSerialNumberTracking();
    Util::TString question;
    question.FormatParams(HostText(kTextsQuestions, isSerial ? kAsSerialNumber : kAsLotNumber), text);
    MessageContextContainer ask(__FILE__, __LINE__, __func__);
    if (ask.YesNoMsgO(GetKXWinInstance(), kTextsQuestions, kTitle, question) != 1) return false;

    Util::TString numbers = line->GetSerialNumber();
    if (!numbers.IsEmpty()) numbers += ", ";
    numbers += text;
    if (numbers.GetLength() >= CItemTarget::kLongestNumbers) {
        KXWarnMsgO3(0, KX_HERE, kNoMoreNumbers);
        return true;
    }
    if (HRESULT result = line->SetSerialNumber(numbers); FAILED(result)) {
        TellCode(result);
        return true;
    }
    // As many units as there are numbers, at least.
    const BalType wanted =
        QntyCreate(0, uint64_t(std::ranges::count(std::string_view(numbers), ',') + 1), 0, 0);
    const bool isNegative =
        (IsNonZero(line->GetQuantity()) ? line->GetQuantity() : GetOneQntyWithSign()).IsNegative();
    BalType quantity = BalAbs(line->GetQuantity());
    if (!IsNonZero(quantity)) quantity = BalType_ONE_QUANTITY;
    while (quantity < wanted) quantity = quantity + BalType_ONE_QUANTITY;
    line->SetQuantity(isNegative ? BalNegate(quantity) : quantity);

    const FormObjTag* field = TableGetObjHandle(m_table, kNumbersColumn);
    if (auto* offered = field ? dynamic_cast<SerialOrLotNumberComboBox*>(field->combo) : nullptr)
        offered->PopulateDropdown(line);
    for (int16_t column : {m_form.GetQuantityColumnObjID(), kNumbersColumn})
        TableRefreshCell(m_table, m_table->currentRow, TableGetColumnPosition(m_table, column));
    return true;
}

// The new item has the code, so that scanning it again finds it.
bool BarcodeScan::AddNewItem(const char* text) {
    constexpr int32_t kAdded = 1;
    CItem item;
    EdListAddNewMiscData data;
    FormBarcodes::AssignNewFormBarcode(text);
    BarcodeReader::AllowOneNestedBarcode(true);
    const int32_t answer = EdListMaybeAddNewItem(item, text, FormWinGetWindow(m_window), data);
    BarcodeReader::AllowOneNestedBarcode(false);
    return answer == kAdded && BarcodeAdapter::Lookup(item, text) &&
           m_form.OnBarcodeReceived(m_window, text) != 0;
}

bool BarcodeScan::HandleUnknownBarcode(const char* text) {
    static bool isHandling = false;  // while the new item is being set up
    if (isHandling) return false;
    if (!BarcodeMaybeValidateCurrentObject(-1))
        return true;  // the line's item or numbers may be typed just now
    isHandling = true;
    CItemTarget* line = LineForNumber(text);
    const bool isHandled = (line && AddNumber(line, text)) || AddNewItem(text);
    isHandling = false;
    return isHandled;
}

bool MayBeChanged(CTransaction& transaction, FormWinTag* window) {
    if (transaction.IsLocked()) return true;
    LockReturnInfoType info;
    const HRESULT result = transaction.CheckEditable(&info);
    if (FAILED(result)) TxnHandleLockReturn(result, &transaction, window, 0, &info, true);
    return SUCCEEDED(result);
}

}  // namespace

int32_t CTransactionForm::OnBarcodeReceived(FormWinTag* window, const char* text) {
    constexpr int32_t kTypeIt = 0, kHandled = 1;
    if (!window || !window->manager || !GetTransaction()) return kTypeIt;
    // Who has been told why not would be told again if the code were typed.
    if (!MayBeChanged(*GetTransaction(), window)) return kHandled;
    if (!text) text = "";
    BarcodeScan scan(*this, window);
    BarcodeType found;
    if (!BarcodeAdapter::Lookup(text, found)) return scan.HandleUnknownBarcode(text) ? kHandled : kTypeIt;
    if (!found.IsItemBarcode()) {
        scan.BarcodeMaybeValidateCurrentObject(-1);
        return kTypeIt;
    }
    scan.AddOrCountItem(found.GetRecNum());
    return GetHTable(window) ? kHandled : kTypeIt;
}
