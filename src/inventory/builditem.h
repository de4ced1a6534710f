/*
 * Declares the form window in which a build transaction is edited, with two functions that other
 * code can call without knowing the class. CBuildAssemblyUI answers the hooks of CStyleUI: they
 * reach the transaction through Build(), and the private helpers bring fields, labels and
 * drop-downs in line with it. Objects on the form and columns of the table are told apart by the
 * ids in Object and Column. The data members hold only what the window itself must remember
 * between hooks, such as what the user was already told and which expiry date was already written.
 */
#pragma once
// The window that builds an assembly from its components.
//
//   builditem.cpp       opening, the header, pending builds, saving
//   buildtable.cpp      the components
//   buildpanel.cpp      what there is of the assembly, and how many can be built
//   buildnumbers.cpp    serial numbers, lots and expiry dates
//   subassemblies.cpp   components that are built first; what is short

#include <optional>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/site.h"
#include "host/documents/postingmodel/buildassembly.h"
#include "host/screen/screenengine/combobox.h"
#include "src/edit/tedit.h"
#include "src/styleforms/cstyleform.h"

// Declaring it is enough for the unique_ptr member below, and keeps its header out of this one.
class UOMQtyComboBox;

HWND EditBuildAssembly(TEditTag* edit, uint32_t recNum);
void DoShortageReport(const CBuildAssembly& build, const BalType& assemblies);

// ComboBoxVisitor has no access word before it, so it is a private base: outside code can't treat
// this window as a visitor, while its own members can pass it on as one.
class CBuildAssemblyUI : public CStyleUI, ComboBoxVisitor {
  public:
    static HRESULT InitializeModule();
    static int32_t EditCommand(const CArguments& args, const KXCommandMap* map);

    explicit CBuildAssemblyUI(CBuildAssembly* build);
    // Must be defined where UOMQtyComboBox is a complete type, because destroying m_perItemUnits
    // deletes one. The same holds for the constructor, which may have to destroy members already
    // made. Defaulting either of them here would break files that include only this header.
    ~CBuildAssemblyUI() override;

    // --- For the template ---
    int32_t GetRectResID(bool = false) override;
    // Both procedures are static members and so have no window object of their own; they must find
    // it from the window or table they are given.
    Procedures GetProcedures() const override { return {&BuildStyleUIProc, &LinesProc, nullptr}; }
    FieldEntry GetOwnField(int16_t objId) override;
    CFormStyle* GetFormStyle() override { return Build().GetFormStyle(); }
    const CCustomStyle& GetCustomStyle() override { return Build().GetCustomStyle(); }
    void SetCustomStyle(const CCustomStyle& style) override;
    int16_t GetStyleID() override { return kTemplate; }
    int16_t GetRibbonWPFContainerID() override { return 0; }
    // The answer is an id from Column, not one from Object, although both are plain int16_t and
    // the compiler won't notice a mix-up.
    int16_t GetSerialOrLotColumnObjID() override { return kColumnNumbers; }
    int16_t OnGetFirstObj() override { return kAssembly; }
    int32_t OnInitFooterTable(TevraTableTag*, int16_t) override { return 0; }
    void SetupTaxFields(bool) override {}

    // --- The window (builditem.cpp) ---
    bool OnCreate() override;
    void OnSetInitValues(SetInitValueStateType state) override;
    void UpdateDisplay(bool templateChanged) override;
    void OnDataChanged(int16_t objId) override;
    bool OnValidateField(int16_t objId, FormObjTag*, const void* value, bool mayTell, bool) override;
    void OnValidateFieldFailed(int16_t objId, FormObjTag*, HRESULT code) override;
    int32_t OnDropListWidth(int16_t objId) override { return objId == kNumbers ? 200 : 0; }
    bool OnPreLockValidate() override;
    FormSaveReturnType OnSave(int16_t button) override;
    int32_t SaveChangesAndContinueEdit(bool, FormQueryCloseActionType* answer, bool, bool, bool) override;
    void PostRecordAdditionalWrites() override;
    void OnRestarted() override;
    void HandleCustomFieldFill(HRESULT code) override;
    FormCloseActionType OnClose() override {
        return kCloseDestroy;
    }  // it is not kept hidden for the next time
    int32_t OnUndo() override;
    void OnSetMenuState(SetMenuStateTag* state) override;
    void OnSetCommandContext(KXCommandMap* commands) override;
    bool OnFillNavBar(CKXNavBar* bar) override;
    void OnNavBarDropDown(const Util::TString& command, CKXNavBar* bar) override;
    using CStyleUI::OnPreviewPrint;
    // An override hides the base's other functions of the same name; the using line before it
    // keeps them callable on this class.
    void OnPreviewPrint(bool preview, TemplatePrintout printout) override;
    int64_t OnGetFTURect(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                         int64_t tip, int64_t place) override;
    void OnTransChanged(const CNotifyDataTransChanged* data) override;
    // Which preferences differ isn't looked at. They decide which number fields and availability
    // rows exist for the user, so any change is handled like a change of template.
    void OnPrefsChanged(bool, PrefsTag*, PrefsTag*) override { UpdateDisplay(true); }
    void OnEdlistChanged(const CNotifyDataEdListElementForUI* data) override;

    // --- The components (buildtable.cpp) ---
    StyleTableData* AllocTableBuffer() override;
    // Component is an alias from the private part further down. It can be used here because the
    // bodies of member functions are compiled as if they stood after the whole class.
    CItemTarget* AllocDummyTarget(TargType* line) override { return new Component(nullptr, line); }
    bool InvertAmountAndQuantity() override { return true; }
    void EnableDisableColumns(TevraTableTag* table, int64_t row) override;
    void OnTableActivateRow(TevraTableTag* table, int64_t row) override;
    bool OnTableDeleteRow(TevraTableTag* table, int64_t row, int32_t count) override;
    void OnTableDataChanged(TevraTableTag* table, int64_t row, int16_t column) override;
    bool OnTableValidateField(TevraTableTag* table, PopValidateInfo* info, const void* value) override;
    int32_t OnTableGetFormattingInfo(TevraTableTag* table, int64_t row, int16_t column) override;
    void OnTableGetSelectionListTabStops(TevraTableTag* table, int64_t row, int16_t column,
                                         int16_t* stops) override;
    bool OnTableValidateRow(TevraTableTag* table, PopValidateRowInfo* info, int32_t) override;

  private:
    using Component = CBuildAssemblyItemTarget;
    // clang-format off
    enum Object : int16_t {
        // The underlying type is that of the objId the hooks receive, so ids compare and pass
        // without casts. The ids of the availability labels aren't here but in buildpanel.cpp, the
        // only place that uses them.
        kPendingStamp = 30078, kDate = 30504, kNumber = 30506, kMemo = 30508, kTable = 30509,
        kAssembly = 30514, kQuantity = 30521,
        kTemplate = 30523, kRemovePending = 30558, kSiteLabel = 30572, kSite = 30573, kNumbersLabel = 30588,
        kNumbers = 30589, kBinLabel = 30590, kBin = 30591, kSubAssemblies = 30595, kShowShortage = 30598,
        kExpiryLabel = 30630, kExpiry = 30631,
    };
    enum Column : int16_t {
        // The values have gaps, so a column can't be reached by adding one to the column before
        // it.
        kColumnItem = 0, kColumnNeeded = 2, kColumnPerItem = 3, kColumnType = 5, kColumnUnit = 6,
        kColumnSite = 22, kColumnNumbers = 23, kColumnBin = 24, kColumnExpiry = 25,
    };
    // clang-format on
    static constexpr int32_t kMenuMakePending = 1723, kMenuRemovePending = 1739;

    // The cast is unchecked and the pointer is dereferenced, so the transaction must exist and be
    // a CBuildAssembly. The reference isn't const although the method is: a const member can still
    // change the build through it.
    CBuildAssembly& Build() const { return static_cast<CBuildAssembly&>(*GetTransaction()); }

    // builditem.cpp
    static int64_t BuildStyleUIProc(FormWinTag* window, FormEventType event, FormObjTag* object,
                                    int16_t objId, int64_t d1, int64_t d2);
    void OnKeyUp();
    void OnAssembyItemChanged();
    void ShowAnew();
    void ShowSiteAndBin();
    void SetRSBSiteDropDown(bool fillsBin);
    void ShowHideBuildSubAssembliesCheckBox();
    void ShowStock();  // all that follows from the stock of the components
    bool MayBeFinished() const;
    void UpdatePendingButton();
    void SetPendingState(bool isPending);
    bool MayBeShort(HRESULT result, const BalType& assemblies);
    bool HandleQtyExceededError(const BalType& assemblies);  // true: it is pending now
    void HandleQtyExceededForSiteWarning(HRESULT result, bool isFromQuantity);

    // buildtable.cpp
    static int64_t LinesProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);
    void ShowColumns();
    using CStyleUI::OnSelListElementChosen;
    void OnSelListElementChosen(ComboBox*) override { SetLabels(); }  // a unit, beside a quantity
    void SetRSBDropDownForComponent(Component& line, bool fills);

    // buildpanel.cpp
    void SetLabels();
    void ConfigureAvailabilityLabels(bool hasSite);
    void SetGlobalLabels(bool hasSite);
    void SetSiteLabels(bool hasSite);
    void UpdateMaxBuildQty();

    // buildnumbers.cpp
    void ShowNumberFields();
    void PopulateSerialQuickView();
    void TakeExpiryOfLot();
    void KeepWrittenExpiry();
    void HandleExpirationDateForExistingSerialOrLotError();
    // This and the next check return true also when the feature they look after is switched off.
    // On false the user has already been told why, so the caller needn't add a message.
    bool ValidateAssemblyExpirationDate() const;
    bool ValidateSerialOrLotNumberQty() const;

    // subassemblies.cpp
    HRESULT GenerateSubAssembliesToBuild();
    CSite SelectInventorySiteForSubAssembliesDialog() const;

    bool m_isSaving = false;
    bool m_isSiteExplained = false;
    bool m_areNumbersChecked = false, m_isExpiryChecked = false;  // the user is told only once
    // PopulateSerialQuickView uses it without a test for null, so it has to be set before
    // ShowNumberFields is first called with numbers switched on.
    std::unique_ptr<SerialOrLotNumberComboBox> m_assemblyNumbers;
    std::unique_ptr<UOMQtyComboBox> m_perItemUnits;
    // Empty means there is nothing to put back. HandleExpirationDateForExistingSerialOrLotError
    // fills it, and KeepWrittenExpiry reads it.
    std::optional<DateType32>
        m_writtenExpiry;  // the company has it for the numbers, whatever becomes of the build
};
