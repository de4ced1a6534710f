/*
 * Runs the window in which a quantity of an assembly is built from its components, from the
 * command that opens it to saving and printing. Events arrive in BuildStyleUIProc, which settles a
 * few itself and passes on the rest, while changed fields reach OnDataChanged, which adapts the
 * build and redraws through UpdateDisplay. The data lies in the CBuildAssembly behind Build(), and
 * the form adds flags for checks and explanations already given. OnPreLockValidate must pass
 * before a save, and a shortage found there may make the build pending. Sub-assemblies of a
 * finished build are generated before recording, those of a pending one after it.
 */
#include "src/inventory/builditem.h"

#include "host/books/catalogmodel/customfields.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/settingsstore/dynamicprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/readonlywindows.h"
#include "host/documents/postingmodel/unitcombobox.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/customfieldcombobox.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/typing.h"
#include "src/edit/editfromcommand.h"
#include "src/edit/initvalues.h"
#include "src/framework/formcommands.h"
#include "src/framework/formopening.h"
#include "src/framework/module.h"
#include "src/framework/resultreporting.h"
#include "src/inventory/stockwindows.h"
#include "src/inventorytools/pickstocklist.h"
#include "src/inventorytools/serialorlotnumbercombobox.h"
#include "src/styleforms/stylecommands.h"
#include "src/styleforms/stylewindows.h"

namespace {

// Hands InitializeModule to the start-up code, since nothing here calls it directly.
const FormsInitialiser kInitialiser(FormsInitialiser::kBuildAssembly, &CBuildAssemblyUI::InitializeModule);

void PrintPickList(CStyleUI& form, const char*) {
    // The list is printed from the transaction as saved, so a save that fails or is refused gives
    // a negative result and prints nothing.
    if (form.SaveBeforePrint() >= 0) PrintPickStockList(form.GetTransaction(), form.GetWindow());
}
using CBuildAssemblyPrintPickListCommand = StyleFormCommand<&PrintPickList>;

// Bins are parts of a site, so the setting for bins counts only together with the one for several
// sites.
bool HasBins() {
    return StockPrefs().GetMultiSite() && StockPrefs().GetRSB();
}

// Of the assembly, in the header; -1: the object is none.
int32_t CustomFieldAt(int16_t objId) {
    // The places are computed and not constants, so they can't be cases of the switch in
    // GetOwnField and are searched instead.
    for (int32_t field = 0; field < kCustomItemFields; ++field) {
        if (objId == AssemblyCustomPlace(field).value) return field;
    }
    return -1;
}

}  // namespace

// --- Opening ---

HRESULT CBuildAssemblyUI::InitializeModule() {
    return KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), "buildassembly", &EditCommand))
               ? kOk
               : kErrFailure;
}

int32_t CBuildAssemblyUI::EditCommand(const CArguments& args, const KXCommandMap* map) {
    constexpr int32_t kMenuBuild = 1645;
    // Filled through the reference parameter, and zero if the call leaves it alone.
    int32_t result = 0;
    EditTransWithArgs(TVIEW_BUILDASSEMBLY, kMenuBuild, args, map, result);
    return result;
}

// Gives null if there is no transaction to show. Otherwise the new form goes to ShowStyleForm,
// which takes over its ownership with the unique_ptr.
HWND EditBuildAssembly(TEditTag* edit, uint32_t recNum) {
    auto* build = TransactionForWindow<CBuildAssembly>(edit, recNum);
    if (!build) return nullptr;
    return ShowStyleForm(std::make_unique<CBuildAssemblyUI>(build), recNum);
}

// The numbers of the assembly use the purchase list because building brings the assembly into
// stock, as a purchase does. SetRSBSiteDropDown picks its bin on the same ground.
CBuildAssemblyUI::CBuildAssemblyUI(CBuildAssembly* build)
    : CStyleUI(build),
      m_assemblyNumbers(std::make_unique<SerialOrLotNumberComboBox>(SerialOrLotNumberComboBox::eForPurchase)),
      m_perItemUnits(std::make_unique<UOMQtyComboBox>()) {}
// Defined here, where the included headers give the complete types that the unique_ptr members
// need to delete their objects.
CBuildAssemblyUI::~CBuildAssemblyUI() = default;

int32_t CBuildAssemblyUI::GetRectResID(bool) {
    // The layout depends on sites alone. Whether its bin fields appear is settled later by
    // ShowSiteAndBin.
    return StockPrefs().GetMultiSite() ? 30587 : 30500;
}

// Ties each object of the header to the binder of its value in the build. Objects not known here
// go to the base class, so a new field needs a case of its own or a place among the custom fields.
FieldEntry CBuildAssemblyUI::GetOwnField(int16_t objId) {
    CBuildAssembly& build = Build();
    if (const int32_t field = CustomFieldAt(objId); field >= 0) {
        return {kFieldCustom, build.CustFldDataAtBinder(field),
                FieldEntry::Extra(GetNameCustomFieldCombo(field, CustomFieldComboBox::kItems))};
    }
    switch (objId) {
        case kAssembly:
            return {kFieldElementAdd, build.AssemblyItemBinder(), 1 + KxEnumerations::kItemAssembly};
        case kQuantity:
            return {kFieldQuantity, build.QuantityToBuildBinder()};
        case kSite:
            return {kFieldElement, build.SiteBinder()};
        case kBin:
            return {kFieldElementAdd, build.RSBSiteBinder()};
        case kNumbers:
            return {kFieldComboText, build.SerialNumberBinder(), m_assemblyNumbers.get()};
        case kExpiry:
            return {kFieldDate, build.ExpirationDateBinder()};
        case kSubAssemblies:
            return {kFieldCheck, build.BuildSubAssembliesBinder()};
        default:
            return CStyleUI::GetOwnField(objId);
    }
}

// Receives the window's events and finds the form from the window. The order matters: its own
// clicks and menu commands return early, whereas a released key is noted and then still passed on.
int64_t CBuildAssemblyUI::BuildStyleUIProc(FormWinTag* window, FormEventType event, FormObjTag* object,
                                           int16_t objId, int64_t d1, int64_t d2) {
    auto* form = dynamic_cast<CBuildAssemblyUI*>(FormOfWindow(window));
    if (!form || event == kFormBarcode) return 0;  // a scan adds nothing to what the assembly takes
    if (event == kFormObjClick && (objId == kRemovePending || objId == kShowShortage)) {
        if (objId == kRemovePending) form->SetPendingState(false);
        if (objId == kShowShortage) DoShortageReport(form->Build(), form->Build().GetQuantityToBuild());
        return kClickHandled;
    }
    if (event == kFormMenuCommand && (d1 == kMenuMakePending || d1 == kMenuRemovePending)) {
        // Both menu commands share this branch, and comparing with the first tells which way to
        // go.
        form->SetPendingState(d1 == kMenuMakePending);
        return 0;
    }
    if (event == kFormTipMayShow) {
        *reinterpret_cast<uint8_t*>(d2) = UIGetMainFrame()->m_superMaxMode == 0;
        return 0;
    }
    if (event == kFormKeyUp) form->OnKeyUp();
    // Validation goes to FormProc directly and so bypasses StyleUIProc.
    if (event == kFormValidateField) return FormProc(window, event, object, objId, d1, d2);
    return StyleUIProc(window, event, object, objId, d1, d2);
}

// The base class goes first because the handles, formats and lists set below need the window and
// its objects to exist.
bool CBuildAssemblyUI::OnCreate() {
    const bool isMade = CStyleUI::OnCreate();
    FormWinAddObjFormat(GetHFormWin(), kQuantity, kFormatQuantity);
    FormWinAddObjFormat(GetHFormWin(), kBin, kFormatOwnName);
    OfferSitesOnly(GetFormObjHandle(kSite));
    OfferItems(TableGetObjHandle(GetLineTable(), kColumnItem), &CanBeComponent);
    for (UOMQtyComboBox* units : {m_perItemUnits.get(), GetUnitQtyComboBox()})
        units->SetVisitor(this, "SetLabels");
    ShowHideBuildSubAssembliesCheckBox();
    FormWinAcceptBarcodes(GetHFormWin());
    UpdateDisplay(false);
    return isMade;
}

// Fills in the assembly that the window was opened for. It does so once the fields have been read,
// if an item was given and the build isn't recorded yet, so a stored build keeps its own assembly.
void CBuildAssemblyUI::OnSetInitValues(SetInitValueStateType state) {
    auto* values = dynamic_cast<const CustomizableTEditInitValueInfo*>(Build().GetInitValues());
    if (!values || state != kAfterFieldsRead || !values->itemRecNum || Build().GetRecNum()) return;
    // After the item is set, OnDataChanged runs as if the user had chosen it, which brings in
    // bins, components and the one-time message.
    if (SUCCEEDED(Build().SetAssemblyItem(CItem(values->itemRecNum)))) OnDataChanged(kAssembly);
}

// --- What it shows ---

void CBuildAssemblyUI::SetCustomStyle(const CCustomStyle& style) {
    Build().SetCustomStyle(style);
    UpdateDisplay(true);
}

// Redraws everything from the state of the build. The template is followed first, since it decides
// what the later steps find in the window.
void CBuildAssemblyUI::UpdateDisplay(bool templateChanged) {
    FollowTemplate(templateChanged);
    CTransactionForm::UpdateDisplay();
    ShowSiteAndBin();
    // False renews the list of bins without choosing one, so a mere redraw doesn't alter the
    // build.
    SetRSBSiteDropDown(false);
    ShowNumberFields();
    ShowColumns();
    ShowStock();
    for (int32_t field = 0; field < kCustomItemFields; ++field)
        FormWinRefreshObj(GetHFormWin(), AssemblyCustomPlace(field).value);
    // Comes last because the steps above enable fields, which would undo the read-only state of
    // the window.
    CheckAndSetReadOnlyTransactionWindow(GetHFormWin(), GetTransaction());
}

void CBuildAssemblyUI::ShowSiteAndBin() {
    FormWinTag* window = GetHFormWin();
    for (int16_t object : {kSiteLabel, kSite})
        FormWinSetObjShown(window, object, StockPrefs().GetMultiSite());
    for (int16_t object : {kBinLabel, kBin}) FormWinSetObjShown(window, object, HasBins());
    // The fields open one after the other: the site once there is an assembly, and the bin once
    // there is a site.
    FormWinSetObjEnabled(window, kSite, Build().GetAssemblyItem().IsValid());
    FormWinSetObjEnabled(window, kBin, Build().GetSite().IsValid());
}

// Offers the bins of the chosen site and, when asked and when the build allows it, fills in one
// for the assembly. It then goes through the components as well. Without bins or a site it does
// nothing.
void CBuildAssemblyUI::SetRSBSiteDropDown(bool fillsBin) {
    const CItem& item = Build().GetAssemblyItem();
    const CSite site = Build().GetSite();
    if (!HasBins() || site.IsNotValid()) return;
    OfferBinsOf(GetFormObjHandle(kBin), site);
    BinMap bins = OfferBinsHolding(GetFormObjHandle(kBin), item, site, "");
    if (!fillsBin || !Build().AutoFillsBin()) return;
    Build().SetRSBSite(
        CSite(SerialNumberQueries::GetAutoFillRecNumForPurchase(item.GetRecNum(), site.GetRecNum(), bins)));
    // Runs until GetComponent gives null. A component that already has a bin gets a new list but
    // keeps its bin, and one without gets a bin filled in.
    for (int32_t row = 0; Component* line = Build().GetComponent(row); ++row)
        SetRSBDropDownForComponent(*line, line->GetRSBSite().IsNotValid());
}

void CBuildAssemblyUI::ShowHideBuildSubAssembliesCheckBox() {
    // Can be ticked as long as the build proposes sub-assemblies, so this must be asked again
    // whenever the assembly changes or a save has gone through.
    FormWinSetObjEnabled(GetHFormWin(), kSubAssemblies, Build().ProposeBuildSubAssemblies());
}

void CBuildAssemblyUI::ShowStock() {
    UpdatePendingButton();
    SetLabels();
    FormWinInvalObj(GetHFormWin(), kTable, 1, 0);
}

// --- Fields ---

void CBuildAssemblyUI::OnDataChanged(int16_t objId) {
    CBuildAssembly& build = Build();
    // Read before the base class handles the change, so that the earlier state can be restored at
    // the end.
    const bool wasModified = build.GetUserHasModified();
    CStyleUI::OnDataChanged(objId);
    if (objId == kAssembly) OnAssembyItemChanged();
    if (objId == kAssembly || objId == kSite) SetRSBSiteDropDown(true);
    if (objId == kNumbers) TakeExpiryOfLot();
    // The tick is also stored as a preference, so it outlasts this build.
    if (objId == kSubAssemblies) StockPrefs().SetBuildSubAssemblies(build.GetBuildSubAssemblies());
    if (objId == kExpiry && FAILED(build.ValidateExpirationDate()))
        HandleExpirationDateForExistingSerialOrLotError();
    // Once set, the flag stays set: a later change to another field doesn't clear it.
    m_isTemplateChanged |= objId == kTemplate;
    UpdateDisplay(objId == kTemplate);
    if (objId == kQuantity || objId == kSite || objId == kDate) FormWinRefreshObj(GetHFormWin(), kTable);
    // The warning about the site comes after the redraw, so the window already shows the new
    // figures when it appears.
    if (objId == kQuantity) HandleQtyExceededForSiteWarning(build.ValidateQuantityForSite(), true);
    const bool onlyBegins = !build.GetRecNum() && (objId == kDate || objId == kTemplate);
    // Choosing a date or template for a build not yet recorded isn't counted as work to be saved.
    // If something else had been entered before, the flag was true and stays true.
    if (onlyBegins) build.SetUserHasModified(wasModified);
}

void CBuildAssemblyUI::OnKeyUp() {
    // Typing in these fields or in a custom field marks a new build as modified while the key is
    // released, before the field is left and OnDataChanged is called.
    constexpr int16_t kTypedIn[] = {kNumber, kMemo, kTable, kQuantity};
    const int16_t current = FormWinGetCurObj(GetHFormWin());
    const bool isContent = std::ranges::count(kTypedIn, current) || CustomFieldAt(current) >= 0;
    if (!Build().GetRecNum() && isContent && IsUserTyping(GetHFormWin())) Build().SetUserHasModified(true);
}

void CBuildAssemblyUI::HandleCustomFieldFill(HRESULT code) {
    // If the code isn't the one the assembly's own fields give, the missing field belongs
    // elsewhere, and the base class leads the user there.
    if (code != Build().GetBuildSourceTarget()->ValidateRequiredCustFld())
        return CStyleUI::HandleCustomFieldFill(code);
    const int16_t empty = AssemblyCustomPlace(CustomFieldsDataType::ComputeItemFieldId(code)).value;
    // A custom field that the layout hides can't take the cursor, so it is selected only if
    // visible.
    if (FormWinObjIsVisible(GetHFormWin(), empty)) FormMgrSelectObj(GetFormMgr(), empty, 0, 2);
}

void CBuildAssemblyUI::OnAssembyItemChanged() {
    constexpr int32_t kNoExpenseAccount = 2268;
    // The rows belonged to the components of the previous assembly, so the table is set up anew.
    TableReinit(GetLineTable(), 1);
    ShowHideBuildSubAssembliesCheckBox();
    if (CBuildAssembly::HasSubItemsWOExpenseAccount(Build().GetAssemblyItem()))
        OneTimeMessage(nullptr, kNoExpenseAccount, nullptr, nullptr, nullptr);
}

bool CBuildAssemblyUI::OnValidateField(int16_t objId, FormObjTag*, const void* value, bool mayTell, bool) {
    // Other fields pass, and so does the quantity when no message may be shown, because the check
    // may have to ask a question.
    if (objId != kQuantity || !mayTell) return true;
    // The cast relies on the test above: the value is a BalType because the quantity field is
    // bound as one.
    const BalType assemblies = *static_cast<const BalType*>(value);
    return MayBeShort(Build().ValidateQuantityToBuild(assemblies), assemblies);
}

void CBuildAssemblyUI::OnValidateFieldFailed(int16_t objId, FormObjTag*, HRESULT code) {
    static const std::map<HRESULT, int32_t> kWarnings = {
        {kErrBuildNegative, 1369}, {kErrBuildTooLarge, 1364},    {kErrBuildFraction, 2101},
        {kErrNoAssembly, 1380},    {kErrAssemblyNotSaved, 1365}, {kErrItemNotAllowed, 1366},
        {kErrNoComponents, 1368}};
    // These codes have their own wording for the quantity and the assembly. From another field,
    // the same code goes to the general handler.
    if ((objId == kQuantity || objId == kAssembly) && kWarnings.contains(code)) {
        KXWarnMsgO(0, KX_HERE, kWarnings.at(code));
    } else {
        TxnHandleValidateReturn(code, GetTransaction(), GetHFormWin(), objId);
    }
}

void CBuildAssemblyUI::HandleQtyExceededForSiteWarning(HRESULT result, bool isFromQuantity) {
    constexpr int32_t kShortAtSite = 2650, kExplained = 2651;
    if (result != kErrStockShort) return;
    // The first shortage noticed from the quantity field brings the longer explanation, later ones
    // the short warning. For a call from elsewhere the exchange isn't evaluated, so the
    // explanation is still kept for the first entry of a quantity.
    KXWarnMsgO3(0, KX_HERE,
                isFromQuantity && !std::exchange(m_isSiteExplained, true) ? kExplained : kShortAtSite);
}

// --- Pending builds ---

bool CBuildAssemblyUI::MayBeFinished() const {
    // A pending build can be finished once its components suffice. The button and the menu item
    // share this test, so they agree.
    return Build().GetPending() && Build().HasEnoughComponents();
}

void CBuildAssemblyUI::UpdatePendingButton() {
    for (int16_t object : {kPendingStamp, kRemovePending, kShowShortage})
        FormWinSetObjShown(GetHFormWin(), object, Build().GetPending());
    FormWinSetObjEnabled(GetHFormWin(), kRemovePending, MayBeFinished());
}

// Button, menu and shortage question all change the state through here. A refusal is reported, and
// the button is then set from what the build really holds, not from what was asked for.
void CBuildAssemblyUI::SetPendingState(bool isPending) {
    if (!OnIsEditable()) return;
    const HRESULT result = Build().SetPending(isPending);
    if (FAILED(result)) TxnHandleValidateReturn(result, GetTransaction(), GetHFormWin(), 0);
    UpdatePendingButton();
}

// Asked before the quantity is stored, so that the click on Build & New which has brought it up goes on.
bool CBuildAssemblyUI::MayBeShort(HRESULT result, const BalType& assemblies) {
    // The question is asked for a shortage of components and nothing else. Any other result lets
    // the quantity through at this point.
    return result != kErrComponentsShort || HandleQtyExceededError(assemblies);
}

bool CBuildAssemblyUI::HandleQtyExceededError(const BalType& assemblies) {
    constexpr int32_t kQuestion = 15056, kNotEnough = 15, kWhatToDo = 16, kUndoesBuild = 31103,
                      kMakePending = 40, kShortage = 73;
    Util::TString text;
    text.Format(HostText(kTextsWarnings, kNotEnough), Util::TString(Money2Str(assemblies)).c_str());
    ActMsgText texts;
    Util::CopyText(texts.main, text);
    // A build that had been completed before gets another explanation, because making it pending
    // undoes what was built.
    Util::CopyText(texts.second, HostText(kTextsWarnings, Build().WasBuilt() ? kUndoesBuild : kWhatToDo));
    const int32_t answer = KXActionMessageO(0, KX_HERE, GetKXWinInstance(), kQuestion, &texts, false);
    if (answer == kMakePending) SetPendingState(true);
    if (answer == kShortage) DoShortageReport(Build(), assemblies);
    // The answer alone doesn't decide, since SetPendingState may have been refused. The caller may
    // go on if the build is in fact pending. After the shortage report, a build that isn't pending
    // stops here.
    return Build().GetPending();
}

// --- Saving and moving on ---

bool CBuildAssemblyUI::OnPreLockValidate() {
    constexpr int32_t kNoQuantity = 1370;
    CBuildAssembly& build = Build();
    if (build.IsVoid()) return CStyleUI::OnPreLockValidate();
    const BalType quantity = build.GetQuantityToBuild();
    if (!IsNonZero(quantity)) {
        KXWarnMsgO(0, KX_HERE, kNoQuantity);
        return false;
    }
    if (build.ValidateQuantityToBuild(quantity) == kErrComponentsShort && !HandleQtyExceededError(quantity))
        return false;
    // Each of these two checks runs once until ShowAnew resets its flag. If the numbers stop the
    // first attempt, the expiry flag is still untouched. The second attempt then passes over the
    // numbers and checks the date.
    if (!std::exchange(m_areNumbersChecked, true) && !ValidateSerialOrLotNumberQty()) return false;
    if (!std::exchange(m_isExpiryChecked, true) && !ValidateAssemblyExpirationDate()) return false;
    // A finished build needs its sub-assemblies now, and failing to generate them stops the save.
    // A pending one gets them in PostRecordAdditionalWrites.
    return CStyleUI::OnPreLockValidate() && (build.GetPending() || SUCCEEDED(GenerateSubAssembliesToBuild()));
}

FormSaveReturnType CBuildAssemblyUI::OnSave(int16_t button) {
    // Saving can itself cause notices about changed items. While the flag is set, OnEdlistChanged
    // ignores them, so they can't undo or redraw the build halfway through.
    m_isSaving = true;
    const FormSaveReturnType result = CStyleUI::OnSave(button);
    m_isSaving = false;
    if (SUCCEEDED(result)) ShowHideBuildSubAssembliesCheckBox();  // what was built needs them no second time
    // Done after a failed save as well, because the attempt may have made the build pending.
    ShowStock();
    return result;
}

int32_t CBuildAssemblyUI::SaveChangesAndContinueEdit(bool, FormQueryCloseActionType* answer, bool, bool,
                                                     bool) {
    // Saving before the window closes or moves on takes the same path as the button, whatever the
    // other arguments say.
    return SaveInPlaceAsByButton(*this, answer);
}

// Those that waited with it do so until it is recorded: one that was refused is left as it was.
void CBuildAssemblyUI::PostRecordAdditionalWrites() {
    // The old ones must go before new ones are generated, or the deletion could take those as
    // well.
    Build().DeleteOldSubAssemblies();
    if (Build().GetPending()) GenerateSubAssembliesToBuild();
    GetPDynPrefs()->SetLastBuildAssemblyDocNo(Build().GetDocNum());
}

void CBuildAssemblyUI::OnRestarted() {
    // A restarted form shows another build, so the expiry date kept from the previous one no
    // longer applies.
    m_writtenExpiry.reset();
    ShowAnew();
}

void CBuildAssemblyUI::ShowAnew() {
    // The numbers and the expiry date are to be checked again on the next save.
    m_areNumbersChecked = m_isExpiryChecked = false;
    ShowHideBuildSubAssembliesCheckBox();
    UpdateDisplay(false);
    // Follows the redraw, so that setting up the window doesn't leave the build looking changed by
    // the user.
    Build().SetUserHasModified(false);
    if (Build().GetInitValues() && Build().GetAssemblyItem().IsValid()) Build().MarkAsProposed();
}

int32_t CBuildAssemblyUI::OnUndo() {
    const int32_t result = CStyleUI::OnUndo();
    // Zero or less means that nothing was undone, so the window stays as it is.
    if (result <= 0) return result;
    // Undoing empties a new build, so the assembly it was opened with is filled in again. A
    // recorded build isn't touched by this call.
    OnSetInitValues(kAfterFieldsRead);
    ShowAnew();
    KeepWrittenExpiry();
    return result;
}

// --- Menus and commands ---

void CBuildAssemblyUI::OnSetMenuState(SetMenuStateTag* state) {
    CStyleUI::OnSetMenuState(state);
    // The base class has set the menu up already. A build can be made pending when it has an
    // assembly and isn't pending yet.
    if (Build().GetAssemblyItem().IsValid() && !Build().GetPending())
        GlueEnableMenuItem(state->menu, kMenuMakePending);
    if (MayBeFinished()) GlueEnableMenuItem(state->menu, kMenuRemovePending);
}

void CBuildAssemblyUI::OnSetCommandContext(KXCommandMap* commands) {
    HINSTANCE module = GetTabrixInstance();
    AddStyleCommands(commands, "build_");
    commands->Add(new StylePrintBatchCommand(module, "build_batchprint"));
    commands->Add(new CBuildAssemblyPrintPickListCommand(module, "build_printsortedpicklist"));
}

bool CBuildAssemblyUI::OnFillNavBar(CKXNavBar* bar) {
    constexpr int16_t kBar = 27;
    const int32_t result = bar->LoadFromResource(GetTabrixInstance(), kBar);
    // Brought up to date whether or not the bar could be loaded. The result reports just the
    // loading, where a negative number means failure.
    UpdateAttachmentButton();
    return result >= 0;
}

void CBuildAssemblyUI::OnNavBarDropDown(const Util::TString& command, CKXNavBar* bar) {
    constexpr int32_t kBehindPrint = 2;
    // The entry is added as the print menu drops down, so the setting for bins is read afresh each
    // time.
    if (command == "kxw:print" && StockPrefs().GetRSB())
        bar->InsertSubMenuItem("kxw:printpicklist", "Print Sorted Pick List...", kBehindPrint);
}

void CBuildAssemblyUI::OnPreviewPrint(bool preview, TemplatePrintout printout) {
    // The print kind is build for the length of this call and goes back to form afterwards, so
    // later printing through the same style isn't taken for a build.
    GetFormStyle()->SetPrintKind(kPrintBuild);
    CStyleUI::OnPreviewPrint(preview, printout);
    GetFormStyle()->SetPrintKind(kPrintForm);
}

// Tells where a tip about the sub-assemblies box should point. The rectangle is written through
// place, and the return value is zero in each case.
int64_t CBuildAssemblyUI::OnGetFTURect(FormWinTag*, FormEventType, FormObjTag*, int16_t, int64_t tip,
                                       int64_t place) {
    constexpr int32_t kTipAboutSubAssemblies = 1031;
    if (!place || tip != kTipAboutSubAssemblies) return 0;
    const RECT box = FormMgrGetObjRect(GetFormMgr(), kSubAssemblies);
    // Leaves one pixel around the box: from 10, 20, 110, 40 it becomes 9, 19, 111, 41. The corners
    // are then turned from window into screen coordinates.
    POINT from{box.left - 1, box.top - 1}, to{box.right + 1, box.bottom + 1};
    for (POINT* corner : {&from, &to}) ClientToScreen(GetWindow(), corner);
    *reinterpret_cast<RECT*>(place) = {from.x, from.y, to.x, to.y};
    return 0;
}

// --- What the program tells ---

void CBuildAssemblyUI::OnTransChanged(const CNotifyDataTransChanged* data) {
    // Another transaction may have used or supplied components, so the stock shown and the pending
    // button are renewed.
    ShowStock();
    CStyleUI::OnTransChanged(data);
}

void CBuildAssemblyUI::OnEdlistChanged(const CNotifyDataEdListElementForUI* data) {
    if (m_isSaving) return;
    if (data->listType == kItemList && data->element) {
        // If the assembly itself was deleted from the item list, the build can't keep it and is
        // undone. For any change in the item list that names an element, the stock is shown again.
        const bool isAssembly = data->element->GetRecNum() == Build().GetAssemblyItem().GetRecNum();
        if (isAssembly && data->kind == kEdListDeleted) OnUndo();
        ShowStock();
    }
    CStyleUI::OnEdlistChanged(data);
}
