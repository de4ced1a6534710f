// The older adjustment window: a row for every inventory item, and a check box in place of the types. It
// knows neither sites nor numbers.

#include <algorithm>
#include <set>

#include "host/books/catalogmodel/lists.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/approvals.h"
#include "src/framework/formopening.h"
#include "src/framework/notifications.h"
#include "src/inventory/itemupd.h"
#include "src/inventory/stockwindows.h"

namespace {

constexpr int16_t kLayout = 12820, kValueAdjustment = 12810;

// Swaps the base window's choice of types for one check box and keeps a row for each listed item.
// On loading, InitData takes the box's state from the header, lets the base make rows from the
// lines and then adds the items that have none. On a click the path runs the other way:
// OnDataChanged turns the box into m_adjustmentType, then has the columns and rows follow.
// Validation and saving first ask or tell other parts of the program, then go on to the base.
class OlderAdjustForm : public CInventoryAdjustForm {
  public:
    using CInventoryAdjustForm::CInventoryAdjustForm;
    using CInventoryAdjustForm::Show;

    void OnDataChanged(int16_t objId) override {
        if (objId != kValueAdjustment) return CInventoryAdjustForm::OnDataChanged(objId);
        // Unticking would drop values the adjustment already holds, so the user is asked first. On
        // a no the flag goes back to true, and the steps below run with quantity and value as
        // before.
        if (!m_adjustsValue && Adjustment().GetIsValueAdjustment() && !ConfirmDroppingValues())
            m_adjustsValue = true;
        m_adjustmentType = m_adjustsValue ? kAdjustQuantityAndValue : kAdjustQuantity;
        // The flag may just have been set back in code, so the box has to be drawn again to match
        // it.
        FormWinRefreshObj(GetHFormWin(), kValueAdjustment);
        ItemAdjSetFormSpecifics();
        UpdateTableQuantities();
    }

    // Other parts of the program have a say in its date, and in the whole before it is recorded.
    bool OnValidateField(int16_t objId, FormObjTag* object, const void* value, bool mayTell,
                         bool byUser) override {
        constexpr auto kNewDate = ApproveUITransChangedFields(10);
        // Only the date field's value may be read as a date; for a null value the approvers get a
        // default one.
        DateType32 date = objId == kDate && value ? *static_cast<const DateType32*>(value) : DateType32();
        if (objId == kDate && ApproveUITransChanged(kNewDate, &date).ApproveAll().Failed()) return false;
        return CInventoryAdjustForm::OnValidateField(objId, object, value, mayTell, byUser);
    }
    FormSaveReturnType OnSave(int16_t button) override {
        NotifyTabrixUIActivity(kFormInfoEdit, Adjustment().GetTEditHandle()).NotifyAll();
        // Has to come before the base's OnSave, so that the master already carries the
        // adjustment's date when it is saved.
        Adjustment().GetTEditHandle()->t->GetMaster()->SetShipDate(Adjustment().GetDate());
        return CInventoryAdjustForm::OnSave(button);
    }
    bool OnPreLockValidate() override {
        constexpr auto kRecording = ApproveUITransChangedFields(9);
        constexpr int32_t kCondensed = 1202;
        if (ApproveUITransChanged(kRecording, Adjustment().GetTEditHandle()).ApproveAll().Failed())
            return false;
        const DateType32 condensed = StockPrefs().GetLatestInvCondenseDate();
        // The condense date itself is still refused: if it is 31 December, an adjustment of that
        // day gets the warning and one of 1 January goes on to the base's checks.
        if (Adjustment().GetDate() > condensed) return CInventoryAdjustForm::OnPreLockValidate();
        const Util::TString day = DateToString(condensed);
        Util::TString text;
        text.Format(HostText(kTextsWarnings, kCondensed), day.c_str(), day.c_str());
        FormWinWarnMsg(GetKXWinInstance(), GetHFormWin(), kDate, kTextsWarnings, text);
        return false;
    }

    // The rows are the list of items.
    bool HasUnsavedItems() const override { return false; }
    bool OnTableAddRow(TevraTableTag*, int64_t, int32_t) override { return false; }
    bool OnTableDeleteRow(TevraTableTag*, int64_t, int32_t) override { return false; }
    void OnTableActivateRow(TevraTableTag* table, int64_t row) override {
        CInventoryAdjustForm::OnTableActivateRow(table, row);
        // Comes after the base, whose activation could otherwise have the last word on this
        // column. A row must keep its item here.
        EnableColumn(table, kColItem, false);
    }
    void OnNotifyEdListChanged(const CNotifyDataEdListElementForUI* data) override {
        CInventoryAdjustForm::OnNotifyEdListChanged(data);
        if (data->listType != kItemList || data->kind != kEdListChanged || data->oldView == data->newView)
            return;
        ListAllItems();
        ShowRows();
    }

  private:
    FieldEntry BindField(const FormObjTag& object) override {
        if (object.id == kValueAdjustment) return {kFieldCheck, &m_adjustsValue};
        return CInventoryAdjustForm::BindField(object);
    }

    void InitData() override {
        // The check box has no state for value alone, so such an adjustment is shown as one of
        // quantity and value. This must happen before the header is read and the rows are made.
        if (m_adjustmentType == kAdjustValue) m_adjustmentType = kAdjustQuantityAndValue;
        m_adjustsValue = Header().IsAboutValue();
        CInventoryAdjustForm::InitData();
        ListAllItems();
    }

    // Only adds and sorts, never removes, so it can run again on a filled table without losing
    // entries. With rows for items 4 and 9 and a list of 4, 7 and 9, it creates just the row for
    // 7. A hidden item that already has a row keeps it.
    void ListAllItems() {
        std::set<int32_t> listed;
        for (const auto& row : m_tableRows) listed.insert(row->item.GetRecNum());
        CItem item;
        EdListViewIter items(GetItemListPtr(), 1 + KxEnumerations::kItemInventory, kLeaveHiddenOut);
        for (bool isThere = items.First(item); isThere; isThere = items.Next(item)) {
            if (!listed.contains(item.GetRecNum())) CreateTableRowItem(item);
        }
        // New rows were added after the existing ones, so all are put in list order; rows of equal
        // position keep their order.
        std::ranges::stable_sort(m_tableRows, {},
                                 [](const auto& row) { return row->item.GetIndexPosition(); });
    }

    void ShowColumns() override {
        const bool isNew = !IsStored();
        for (int16_t column : {kColOnHand, kColNewQuantity}) ShowColumn(Table(), column, isNew);
        for (int16_t column : {kColValue, kColNewValue}) ShowColumn(Table(), column, isNew && m_adjustsValue);
        // A new adjustment with values shows old and new figures without differences; one without
        // values shows the quantity difference too. A stored one shows differences only, that of
        // value just when the box is ticked.
        ShowColumn(Table(), kColQtyDifference, !isNew || !m_adjustsValue);
        ShowColumn(Table(), kColValueDifference, !isNew && m_adjustsValue);
        ShowColumn(Table(), kColUnit, StockPrefs().GetUoMFeature() != 0);
    }

    static bool ConfirmDroppingValues() {
        constexpr int32_t kTitle = 47, kText = 48;
        return MessageContextContainer(__FILE__, __LINE__, __func__)
            .YesNoMsgO(GetKXWinInstance(), kTextsQuestions, kTitle, kText);
    }

    uint8_t m_adjustsValue = false;
};

}  // namespace

HWND EditItemAdj(TEditTag* edit, uint32_t recNum) {
    auto* adjustment = TransactionForWindow<CInventoryAdjust>(edit, recNum);
    // The form is handed over to Show, and no window is opened when there is no adjustment to
    // edit.
    return adjustment ? OlderAdjustForm::Show(std::make_unique<OlderAdjustForm>(adjustment), kLayout, recNum)
                      : nullptr;
}
