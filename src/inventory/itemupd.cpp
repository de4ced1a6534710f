/*
 * Runs the form that corrects quantities, values, serial numbers and lots of stock. It works on
 * its own rows: InitData makes them from the transaction's lines, the user edits them, and
 * OnIsFormDirty compares the two. The type of adjustment, found by TypeOfLines or picked by the
 * user, governs the columns and the account, and Header passes it to the rows along with date and
 * site. When date, site or stock changes, the rows are brought up to date and ShowRows displays
 * them; m_doNotUpdate holds back notices from the rest of the program.
 */
#include "src/inventory/itemupd.h"

#include <algorithm>
#include <boost/property_tree/ptree.hpp>
#include <set>

#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/progress.h"
#include "host/books/hostservices/clipboard.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/recordelements/edlist.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/books/storesettings/dbpreferences.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/readonlywindows.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/outsidetext.h"
#include "host/ground/baseruntime/remotevalues.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/picklist.h"
#include "host/services/addonfunctions/finditemsdlg.h"
#include "src/edit/editfromcommand.h"
#include "src/edit/menucommands.h"
#include "src/framework/approvals.h"
#include "src/framework/formcommands.h"
#include "src/framework/formopening.h"
#include "src/framework/formsubscribers.h"
#include "src/framework/module.h"
#include "src/framework/notifications.h"
#include "src/framework/recordingneeded.h"
#include "src/framework/transactionmenu.h"
#include "src/framework/windowcommands.h"
#include "src/inventory/stockwindows.h"
#include "src/inventorytools/serialorlotnumbercombobox.h"

using namespace KxEnumerations;

namespace {

// Constructed when the module is loaded, which registers InitializeModule without a call from
// elsewhere in this code.
const FormsInitialiser kInitialiser(FormsInitialiser::kAdjustQuantity,
                                    &CInventoryAdjustForm::InitializeModule);

constexpr int16_t kLayout = 12800, kBar = 18;
constexpr int16_t kTexts = 14581, kNewGlobalValue = 1, kTitle = 2, kReadOnlyTitle = 3, kOnHandAt = 4,
                  kBin = 5;
constexpr int32_t kAlreadyListed = 182;

Util::TString Text(int16_t entry) {
    return Util::TString(GetTabrixInstance(), kTexts, entry);
}

}  // namespace

// --- Opening ---

HRESULT CInventoryAdjustForm::InitializeModule() {
    return KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), "adjust_qoh", &EditCommand))
               ? kOk
               : kErrFailure;
}

int32_t CInventoryAdjustForm::EditCommand(const CArguments& args, const KXCommandMap* map) {
    constexpr int32_t kMenuAdjustQuantity = 415;
    int32_t result = 0;
    // The arguments are laid out for the window to take, so this has to come before it is opened.
    SetArgsAdjustQOH(args);
    EditTransWithArgs(TVIEW_ITEMADJ, kMenuAdjustQuantity, args, map, result);
    SetArgsAdjustQOH(CArguments());  // counts that no window took are not for the next one
    return result;
}

HWND CInventoryAdjustForm::Create(TEditTag* edit, uint32_t recNum) {
    auto* adjustment = TransactionForWindow<CInventoryAdjust>(edit, recNum);
    return adjustment ? Show(std::make_unique<CInventoryAdjustForm>(adjustment), kLayout, recNum) : nullptr;
}

// Takes the layout as a parameter, so code that differs by layout has to ask the window, as
// InitFormData does for the title. The form stays owned here until HandToWindow, and bind must not
// be used after that.
HWND CInventoryAdjustForm::Show(std::unique_ptr<CInventoryAdjustForm> form, int16_t layout, uint32_t recNum) {
    auto bind = [&](const FormObjTag& object) { return form->BindField(object); };
    FormWinTag* window =
        FormWinCreateWithTxnView(GetTabrixInstance(), layout, &FormProc, nullptr, recNum, TVIEW_ITEMADJ,
                                 nullptr, form.get(), FieldsOfLayout(GetTabrixInstance(), layout, bind));
    return HandToWindow(std::move(form), window);
}

int64_t CInventoryAdjustForm::FormProc(FormWinTag* window, FormEventType event, FormObjTag* object,
                                       int16_t objId, int64_t d1, int64_t d2) {
    // The cast gives null if the window has no form of this class; the event then goes to the base
    // class alone. A key that is released reaches both.
    auto* form = dynamic_cast<CInventoryAdjustForm*>(FormOfWindow(window));
    if (form && event == kFormKeyUp) form->OnKeyUp();
    return CTransactionForm::FormProc(window, event, object, objId, d1, d2);
}

CInventoryAdjustForm::CInventoryAdjustForm(CInventoryAdjust* adjustment)
    : CTransactionForm(adjustment), m_isMultiSite(StockPrefs().GetMultiSite()), m_types(PickListNew()) {}
CInventoryAdjustForm::~CInventoryAdjustForm() = default;

FieldEntry CInventoryAdjustForm::BindField(const FormObjTag& object) {
    using Self = CInventoryAdjustForm;
    constexpr int16_t kMemo = 12803, kNumber = 12804;
    CInventoryAdjust& adjustment = Adjustment();
    // Figures that are shown but not entered, each by the address of a member. Both cost objects
    // share m_averageCost, so the cost at the site and the overall cost are always the same
    // figure.
    const std::map<int16_t, BalType*> figures = {{kTotal, &m_total},
                                                 {kCount, &m_count},
                                                 {kQuantityAfter, &m_qohAfterAdj},
                                                 {kCostAfter, &m_averageCost},
                                                 {kValueAfter, &m_valAfterAdj},
                                                 {kSiteQuantityAfter, &m_siteQohAfterAdj},
                                                 {kSiteCostAfter, &m_averageCost},
                                                 {kSiteValueAfter, &m_siteValAfterAdj}};
    switch (object.id) {
        case kType:
            // Goes through functions and not straight to the member, because a change may be
            // refused and the account of the old type has to be remembered.
            return {kFieldPickList,
                    MakeBinder<int32_t>(this, &Self::GetAdjustmentType, &Self::SetAdjustmentType,
                                        &Self::ValidateAdjustmentType),
                    m_types.get()};
        case kDate:
            return {kFieldDate, adjustment.DateBinder()};
        case kAccount:
            return {kFieldElementAdd, adjustment.AccountBinder()};
        case kSite:
            return {kFieldElementAdd, adjustment.SiteBinder()};
        case kNumber:
            return {kFieldDocNum, adjustment.DocNumBinder()};
        case kName:
            return {kFieldElement, adjustment.NameBinder(), 1 + kNameCustomer};
        case kClass:
            return {kFieldElement, adjustment.ClassBinder()};
        case kMemo:
            return {kFieldLongText, adjustment.MemoBinder()};
        case kTable:
            return FieldEntry::Table(0, &TableProc);
        default:
            // An object that has neither a case nor an entry in figures makes at() throw, so
            // anything new that gets bound must be added to one of them.
            return {kFieldAmountShown, figures.at(object.id)};
    }
}

bool CInventoryAdjustForm::OnCreate(FormWinTag* window, int64_t data) {
    CTransactionForm::OnCreate(window, data);
    FOEditSetDefaultView(GetFormObjHandle(kAccount), 1 + kAccntExpense);  // which is not warned of
    OfferSitesOnly(GetFormObjHandle(kSite));
    OfferStockItems(TableGetObjHandle(Table(), kColItem));
    for (int16_t object : {kCostAfter, kSiteCostAfter}) FormWinAddObjFormat(window, object, kFormatPrice);
    for (int16_t object : {kQuantityAfter, kSiteQuantityAfter, kCount})
        FormWinAddObjFormat(window, object, kFormatQuantity);
    FormWinAcceptBarcodes(window);
    // Called with its class name, which bypasses any override of UpdateDisplay.
    CTransactionForm::UpdateDisplay();
    return true;
}

// --- Loading ---

AdjustmentHeader CInventoryAdjustForm::Header() const {
    // Put together afresh on each call, so a header taken before a change of type, date or site is
    // out of date afterwards. Bins count only if multiple sites and the bin preference are both
    // on. A stored adjustment also passes its earlier state, a new one null.
    return {m_adjustmentType,
            Adjustment().GetDate(),
            Adjustment().GetSite(),
            m_isMultiSite,
            m_isMultiSite && StockPrefs().GetRSB(),
            IsStored() ? Adjustment().GetTEditHandle()->oldT : nullptr};
}

bool CInventoryAdjustForm::OnGetData() {
    const bool isRead = CTransactionForm::OnGetData();
    if (isRead) InitFormData();
    // Runs even if reading failed; the rows are built only after success.
    CheckAndSetReadOnlyTransactionWindow(GetHFormWin(), GetTransaction());
    return isRead;
}

int32_t CInventoryAdjustForm::OnUndo() {
    const int32_t result = CTransactionForm::OnUndo();
    // After a failed undo the rows stay as the user left them, since rebuilding would discard what
    // was entered.
    if (result < 0) return result;
    InitFormData();
    FormWinRefresh(GetHFormWin());
    return result;
}

// Rebuilds everything that is derived from the transaction, in a fixed order: the type is found
// before the rows are made and the list of types is offered, because both depend on it, and the
// controls come last.
void CInventoryAdjustForm::InitFormData() {
    DateType32 date = Adjustment().GetDate();
    NotifyTabrixUIActivity(kFormInfoDate, &date).NotifyAll();
    // An adjustment that already has lines keeps its account, even if it is not stored yet.
    if (!IsStored() && !Adjustment().GetItemTargetCount()) PresetHeader();
    // A site put aside belongs to the data shown before and must not be brought back into these.
    m_origSite = CSite();
    m_adjustmentType = TypeOfLines();
    InitData();
    OfferTypes();
    ShowTotals();
    ItemAdjSetFormSpecifics();
    // Other layouts keep the title they come with.
    if (GetHFormWin()->layout == kLayout)
        FormWinSetTitle(GetHFormWin(), Text(AreNumbersSwitchedOff() ? kReadOnlyTitle : kTitle));
}

void CInventoryAdjustForm::PresetHeader() {
    Util::TString last;
    DBPreferences::GetUserDBPreference(kLastAccount, last);
    // The setting is text, and atoi would read 12 from "12a". Demanding digits throughout turns
    // such a value into record number 0. The cast to uint8_t is needed because isdigit is
    // undefined for negative characters.
    const bool isNumber =
        std::ranges::all_of(std::string_view(last), [](char c) { return std::isdigit(uint8_t(c)); });
    const CAccnt account(isNumber ? std::atoi(last) : 0);
    // An account that is hidden or holds opening balances is not proposed; the field then starts
    // out empty.
    Adjustment().SetAccount(IsOfUsualCounts(account) ? account : CAccnt());
}

// What the company began with was counted against another one, and what is missing later is a cost.
bool CInventoryAdjustForm::IsOfUsualCounts(const CAccnt& account) {
    return !account.GetIsHidden() && !account.IsSpecial(KxEnumerations::kSpecialOpeningBalances);
}

// Works the type out from the lines. The first line with a difference in numbers decides at once,
// and lot tracking tells which of the two number types it is. Otherwise the transaction's value
// flag counts: if unset, it is a quantity adjustment, also with no lines at all; if set, one line
// with a quantity makes it quantity and value, and none makes it value alone.
int32_t CInventoryAdjustForm::TypeOfLines() const {
    bool hasQuantities = false;
    for (int32_t row = 0; const CItemUpdateItemTarget* line = Adjustment().GetLine(row); ++row) {
        if (IsNonZero(line->GetQntySnLotDelta()))
            return NumberPrefs().GetLotNumberTracking() ? kAdjustLots : kAdjustSerialNumbers;
        hasQuantities |= IsNonZero(line->GetQuantity());
    }
    if (!Adjustment().GetIsValueAdjustment()) return kAdjustQuantity;
    return hasQuantities ? kAdjustQuantityAndValue : kAdjustValue;
}

void CInventoryAdjustForm::InitData() {
    // Taken once for all lines, as nothing in the loop changes the type, date or site.
    const AdjustmentHeader header = Header();
    m_tableRows.clear();
    DoWorking(GetKXWinInstance(), Adjustment().GetItemTargetCount(), kTextsOfLongWork, kReadingItems, 1);
    for (int32_t row = 0; CItemUpdateItemTarget* line = Adjustment().GetLine(row); ++row, Percent(1)) {
        // Lines for other kinds of item get no row, but they still move the progress display on by
        // one, as that is done in the loop header.
        if (line->GetItem().IsInventoryOrAssembly())
            m_tableRows.emplace_back(std::make_shared<Row>())->TakeLine(*line, header);
    }
    EndWorking();
}

// --- Counts that another window hands over ---

HRESULT CInventoryAdjustForm::OnInitFillFormData(HWND window, CArguments& arguments, int32_t site) {
    constexpr HRESULT kUnexpected = HRESULT(0x8000FFFF);
    constexpr int32_t kNotValid = 1986;
    // The window comes from outside and may belong to another form, in which case nothing is
    // touched.
    auto* form = dynamic_cast<CInventoryAdjustForm*>(FormOfWindow(FormWinHandleFromWindow(window)));
    if (!form) return kUnexpected;
    // The site has to be set before the counts are read, because FillCounts checks each bin
    // against it.
    form->Adjustment().SetSite(CSite(site));
    if (form->m_isMultiSite && form->Adjustment().GetSite().IsNotValid()) {
        KXWarnMsgO(0, KX_HERE, kNotValid);
        KX_LOG(4, 5)("itemupd: Site is not valid");
        return kUnexpected;
    }
    form->OnSiteChanged();
    Util::TString counts;
    arguments.GetString("AdjustQtyParams", counts);
    // Stands as the result if reading the counts throws, since the assignment in the try block is
    // then never reached.
    HRESULT result = kErrFailure;
    try {
        result = form->FillCounts(counts);
    } catch (const boost::property_tree::ptree_error&) {
        KX_LOG(4, 5)("itemupd: Error while parsing the JSON string");
    }
    // Counts are taken over completely or not at all: one bad entry empties the list, including
    // rows that stood there before.
    if (FAILED(result)) form->m_tableRows.clear();
    form->ShowRows();
    return FAILED(result) ? kUnexpected : kOk;
}

HRESULT CInventoryAdjustForm::FillCounts(const Util::TString& json) {
    constexpr int32_t kNotValid = 1986, kSomeAreHidden = 2635;
    boost::property_tree::ptree counts;
    ReadJson(json.c_str(), counts);
    std::set<std::pair<int32_t, int32_t>> listed;
    bool isHiddenTold = false, isListedTold = false;
    // Each entry needs an item, a bin and a count; get throws if one is missing or can't be
    // converted, which the caller catches.
    for (const auto& [key, count] : counts) {
        const int32_t binNumber = count.get<int32_t>("BinID");
        const CItem item(count.get<int32_t>("RecNum"));
        const CSite bin(binNumber);
        const BalType counted = Bal2Qnty(Double2Bal(count.get<double>("CountedQty")));
        // Bin 0 means that no bin is given and passes. Any other must lie directly under the site
        // of the adjustment; the first entry that fails ends the whole run.
        if (!item.IsInventoryOrAssembly() || (binNumber && !(bin.GetParent() == Adjustment().GetSite()))) {
            KXWarnMsgO(0, KX_HERE, kNotValid);
            KX_LOG(4, 5)(item.IsValid() ? "itemupd: Bin ID is not valid" : "itemupd: Item ID is not valid");
            return kErrFailure;
        }
        // exchange returns the old value, so the message comes with the first hidden item or bin
        // and not again. The entry is still taken.
        if ((item.GetIsHidden() || bin.GetIsHidden()) && !std::exchange(isHiddenTold, true))
            OneTimeMessage(nullptr, kSomeAreHidden, nullptr, nullptr, nullptr);
        // An entry is a duplicate if item and bin are both the same. Item 7 in bin 3 given twice
        // loses the second entry; so does item 7 without a bin, unless bins are in use, when both
        // are kept for a bin to be chosen. emplace stands first so that each entry is recorded.
        if (!listed.emplace(item.GetRecNum(), binNumber).second && (binNumber || !Header().hasBins)) {
            if (!std::exchange(isListedTold, true)) KXInfoMsgO(0, KX_HERE, kAlreadyListed);
            continue;
        }
        Row& row = CreateTableRowItem(item);
        // Bin and count go in before the refresh, and FollowQuantity comes last, when the row
        // holds both the count and the refreshed item.
        row.bin = bin;
        row.newQuantity = counted;
        row.isNewQuantityEntered = true;
        row.RefreshFromItem(Header());
        row.FollowQuantity(Header());
    }
    return kOk;
}

// --- What each type shows ---

void CInventoryAdjustForm::OfferTypes() {
    // Starts from the full list each time, so a type removed earlier can return when preferences
    // change. The content is copied into m_types and the object kept, because the field was given
    // its address in BindField.
    const std::unique_ptr<PickListTag> all(PickListIDLoadResource(GetTabrixInstance(), kType));
    *m_types = *all;
    if (!NumberPrefs().GetLotNumberTracking()) PickListDeleteItemID(m_types.get(), kAdjustLots);
    const bool hasSerials =
        NumberPrefs().GetSerialNumberTracking() && NumberPrefs().GetSerialNumberInvAdjust();
    // The type in use stays in the list even with the feature off, or the field could not show
    // what the adjustment is.
    if (!hasSerials && m_adjustmentType != kAdjustSerialNumbers)
        PickListDeleteItemID(m_types.get(), kAdjustSerialNumbers);
    FormWinRefreshObj(GetHFormWin(), kType);
}

void CInventoryAdjustForm::ItemAdjSetFormSpecifics() {
    constexpr auto kTypeOfAdjustment = ApproveUITransChangedFields(1);
    // Comes first because everything below depends on the type. If a listener objects to the
    // change in a new adjustment, it falls back to a quantity adjustment.
    if (!IsStored() && ApproveUITransChanged(kTypeOfAdjustment).ApproveAll().Failed())
        m_adjustmentType = kAdjustQuantity;
    // Has to precede the header, title and bins, which read the site.
    PutSiteAside();
    ShowHeaderFields();
    ShowColumns();
    UpdateQOHTitle();
    SetRSBColumn();
    HideUnhideResetButton();
    EnableResetButton();
    UpdateItemSiteInfoBox();
    FormWinInvalObj(GetHFormWin(), kTable, 1, 0);
}

// A value belongs to all sites together.
void CInventoryAdjustForm::PutSiteAside() {
    // With site Main chosen, a change to value moves Main to m_origSite and empties the field; a
    // change back restores it and empties m_origSite. Repeated calls do no harm, since each branch
    // asks for a valid site that it then clears.
    if (!m_isMultiSite || IsStored()) return;
    if (m_adjustmentType == kAdjustValue && Adjustment().GetSite().IsValid()) {
        m_origSite = Adjustment().GetSite();
        Adjustment().SetSite(CSite());
    } else if (m_adjustmentType != kAdjustValue && m_origSite.IsValid()) {
        Adjustment().SetSite(std::exchange(m_origSite, CSite()));
    }
}

void CInventoryAdjustForm::ShowHeaderFields() {
    const PrefsTag* prefs = PrefGetPrefHandle();
    FormWinTag* window = GetHFormWin();
    for (int16_t object : {kNameLabel, kName})
        FormWinSetObjShown(window, object, prefs->IsCustJobTrackingActive());
    for (int16_t object : {kClassLabel, kClass}) FormWinSetObjShown(window, object, prefs->GetUseClasses());
    for (int16_t object : {kSiteLabel, kSite, kAllSitesTitle})
        FormWinSetObjShown(window, object, m_isMultiSite);
    // For serial numbers and lots OnDataChanged sets the account itself, so the user can't choose
    // one.
    for (int16_t object : {kAccountLabel, kAccount})
        FormWinSetObjEnabled(window, object, !Header().IsAboutNumbers());
    FormWinSetObjEnabled(window, kSite, m_adjustmentType != kAdjustValue);
    FormWinSetObjShown(window, kOnlyNumbers, Header().IsAboutNumbers());
}

// A new adjustment is entered by what there is to be, a stored one by its differences.
void CInventoryAdjustForm::ShowColumns() {
    const PrefsTag* prefs = PrefGetPrefHandle();
    const AdjustmentHeader header = Header();
    const int32_t type = header.type;
    // Decides between the two on-hand columns, of which a new adjustment shows exactly one.
    const bool isNew = !IsStored(), isOfSite = m_isMultiSite && type != kAdjustValue;
    const bool hasQuantities = type == kAdjustQuantity || type == kAdjustQuantityAndValue;
    // Lots always need the numbers column. For serial numbers the columns to remove and to add
    // take its place.
    const bool hasNumbers =
        type == kAdjustLots || (hasQuantities && TracksNumbers() && NumberPrefs().GetSerialNumberInvAdjust());
    const bool hasDates = NumberPrefs().GetLotNumberTracking() && NumberPrefs().GetExpirationDateTracking() &&
                          NumberPrefs().GetExpirationDateInvAdjust();
    // One condition for each column that varies. A new quantity adjustment with multiple sites
    // shows the stock there, the new quantity and the difference; once stored, only the difference
    // of these three remains.
    const std::pair<Column, bool> columns[] = {
        {kColBin, header.CountsBins()},
        {kColOnHandThere, isNew && isOfSite},
        {kColOnHand, isNew && !isOfSite},
        {kColNewQuantity, isNew && hasQuantities},
        {kColQtyDifference, hasQuantities},
        {kColValue, isNew && type == kAdjustValue},
        {kColNewValue, isNew && header.IsAboutValue()},
        {kColValueDifference, !isNew && header.IsAboutValue()},
        {kColNumbers, hasNumbers},
        {kColExpiry, hasDates && type != kAdjustValue},
        {kColRemove, type == kAdjustSerialNumbers},
        {kColAdd, type == kAdjustSerialNumbers},
        {kColLotCount, isNew && type == kAdjustLots},
        {kColCountAdjustment, !isNew && type == kAdjustLots},
        {kColNewCount, isNew && type == kAdjustLots},
        {kColUnit, StockPrefs().GetUoMFeature() != 0},
        {kColClass, prefs->GetUseClasses()},
    };
    for (const auto& [column, isShown] : columns) ShowColumn(Table(), column, isShown);
    TableSetColumnTitle(Table(), kColNumbers, NumberPrefs().GetSerialOrLotNumberStr(), 0);
    if (m_isMultiSite) TableSetColumnTitle(Table(), kColNewValue, Text(kNewGlobalValue), 1);
}

void CInventoryAdjustForm::UpdateQOHTitle() {
    // With bins the general word for a bin stands in the title, because each row may have its own;
    // otherwise it is the site's name, and without a site the title has no addition.
    const Util::TString place = Header().hasBins ? Text(kBin) : Adjustment().GetSite().GetQualifiedName();
    TableSetColumnTitle(Table(), kColOnHandThere,
                        place.IsEmpty() ? Text(kOnHandAt) : Text(kOnHandAt) + ": " + place, 1);
}

void CInventoryAdjustForm::SetRSBColumn() {
    OfferBinsOf(TableGetObjHandle(Table(), kColBin), Adjustment().GetSite());
}

// --- The header ---

// Rows that were entered for numbers mean nothing as quantities, nor the other way round.
HRESULT CInventoryAdjustForm::ValidateAdjustmentType(const int32_t& type) const {
    if (type != m_adjustmentType && Adjustment().IsVoid()) return kErrVoid;
    // Relies on the order of the types: those about numbers lie at kAdjustSerialNumbers or above,
    // so the larger of the two tells whether either is one.
    const bool involvesNumbers = std::max(type, m_adjustmentType) >= kAdjustSerialNumbers;
    // Changing from quantity to value always passes here. Changing from quantity to serial numbers
    // passes only in a new adjustment without rows.
    if (type == m_adjustmentType || !involvesNumbers || (!IsStored() && m_tableRows.empty())) return kOk;
    // Draws the field again, so that it shows the type that still holds.
    FormWinRefreshObj(GetHFormWin(), kType);
    return kErrTypeFixed;
}
HRESULT CInventoryAdjustForm::SetAdjustmentType(const int32_t& type, CBFunctor0) {
    // Must run before the type is replaced, as Header reads the old one. Going from serial numbers
    // to lots leaves the remembered account alone, so the special account never takes its place.
    if (!Header().IsAboutNumbers()) m_accountOfQuantities = Adjustment().GetAccount();
    m_adjustmentType = type;
    return kOk;
}

void CInventoryAdjustForm::OnDataChanged(int16_t objId) {
    constexpr int32_t kUnusualAccount = 2078;
    const int32_t accountType = Adjustment().GetAccount().GetType();
    if (objId == kDate) UpdateTableQuantities();
    if (objId == kSite) OnSiteChanged();
    // Only a message; the account that was chosen stays.
    if (objId == kAccount && Adjustment().GetAccount().IsValid() &&
        (accountType < kAccntIncome || accountType == kAccntCostOfGoodsSold ||
         accountType == kAccntNonPosting))
        OneTimeMessage(nullptr, kUnusualAccount, nullptr, nullptr, nullptr);
    if (objId != kType) return;
    // May itself change the type back and move the site, so the quantities and the account are
    // worked out after it.
    ItemAdjSetFormSpecifics();
    UpdateTableQuantities();
    // The special account is created if it is missing. Any other type gets back the account that
    // SetAdjustmentType remembered.
    Adjustment().SetAccount(Header().IsAboutNumbers()
                                ? CAccnt(kSpecialSerialAdjustments, kMakeMissing, 0, kFeatureOrdinary)
                                : m_accountOfQuantities);
}

void CInventoryAdjustForm::OnSiteChanged() {
    UpdateQOHTitle();
    SetRSBColumn();
    for (const auto& row : m_tableRows) {
        // Numbers and bins were chosen for the old site: the numbers are marked for checking and
        // the bins dropped.
        row->areNumbersUnchecked = true;
        row->bin = CSite();
    }
    // A separate pass, so that no row still holds a bin of the old site when the first one gets
    // its new choice.
    for (const auto& row : m_tableRows) SetRSBDropDown(*row, true);
    UpdateTableQuantities();
    // Activates the current row again, as what was set up for it belonged to the old site. A
    // position without a row is passed over.
    if (const int64_t active = TableGetLastActiveRow(Table()); RowAt(active))
        OnTableActivateRow(Table(), active);
}

// Used when the adjustment's own date, site or type changes: each row first reads its item again
// and then adapts to the stock.
void CInventoryAdjustForm::UpdateTableQuantities() {
    const AdjustmentHeader header = Header();
    for (const auto& row : m_tableRows) {
        row->RefreshFromItem(header);
        row->FollowStock(header);
    }
    ShowRows();
}

// The counterpart for changes made outside this adjustment; the rows are not refreshed from the
// item here.
void CInventoryAdjustForm::FollowOthers() {
    const AdjustmentHeader header = Header();
    for (const auto& row : m_tableRows) row->FollowOthers(header);
    ShowRows();
}

// An adjustment of numbers may be opened after their tracking was turned off. It can then be
// looked at but not edited, and the title says so.
bool CInventoryAdjustForm::AreNumbersSwitchedOff() const {
    return Header().IsAboutNumbers() && !TracksNumbers();
}

bool CInventoryAdjustForm::OnIsEditable(uint8_t* unused) {
    constexpr int32_t kNumbersAreOff = 2820;
    // The warning comes with each question whether the form is editable, so callers need no
    // message of their own.
    if (!AreNumbersSwitchedOff()) return CTransactionForm::OnIsEditable(unused);
    KXWarnMsgO(0, KX_HERE, kNumbersAreOff);
    return false;
}

// --- Buttons, commands and menus ---

FormClickReturnType CInventoryAdjustForm::OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) {
    const bool isOwn = objId == kFindItems || objId == kResetQuantities || objId == kResetNumbers;
    if (!isOwn) return CTransactionForm::OnObjClick(objId, d1, d2, button);
    // The field being edited is validated first, as the buttons work on the rows. If either check
    // fails nothing happens, yet the click counts as handled.
    if (FormWinValidateCurObj(GetHFormWin()) && OnIsEditable(nullptr))
        objId == kFindItems ? OnFindItems() : OnResetClicked();
    return kClickHandled;
}

void CInventoryAdjustForm::OnFindItems() {
    CFindItemsDlg finder;
    finder.SetDate(Adjustment().GetDate());
    // A value adjustment has no site, so the search is not limited to one.
    if (m_adjustmentType != kAdjustValue) finder.SetSite(Adjustment().GetSite().GetRecNum());
    if (finder.DoModal(TVIEW_ITEMADJ) != kObjOk) return;
    std::set<int32_t> listed;
    // Only here is an item allowed just once. With numbers or bins it may need several rows, so
    // the set stays empty and nothing is dropped below.
    if (!Header().IsAboutNumbers() && !Header().CountsBins()) {
        for (const auto& row : m_tableRows) listed.insert(row->item.GetRecNum());
    }
    std::vector<int32_t> items = finder.GetSelectedItemsList();
    // With 4 and 6 listed and 6 and 8 picked, 6 is removed and 8 stays. However many are removed,
    // there is one message.
    if (std::erase_if(items, [&](int32_t item) { return listed.contains(item); }))
        KXInfoMsgO(0, KX_HERE, kAlreadyListed);
    // Left alone if nothing is to be added, so that a search without result doesn't disturb the
    // rows.
    if (!items.empty()) DeleteTableTrailingBlankLines();
    for (int32_t item : items) SetRSBDropDown(CreateTableRowItem(CItem(item)), true);
    ShowRows();
}

void CInventoryAdjustForm::OnSetCommandContext(KXCommandMap* commands) {
    HINSTANCE module = GetTabrixInstance();
    AddWindowCommands(commands, "adjustqoh_");
    commands->Add(new CTransactionFormCancelCommand(module, "adjustqoh_clear"));
    CTransactionForm::OnSetCommandContext(commands);
}

bool CInventoryAdjustForm::OnFillNavBar(CKXNavBar* bar) {
    const int32_t result = bar->LoadFromResource(GetTabrixInstance(), kBar);
    UpdateAttachmentButton();
    return result >= 0;
}

// What stands in its rows is no transaction yet that could be copied.
void CInventoryAdjustForm::OnSetMenuState(SetMenuStateTag* state) {
    TxnEnableTransCommands(GetTransaction(), state);
    if (!state->skip) {
        // Pasting is ruled out only while the clipboard holds a transaction; other content may
        // still go into a field.
        if (GetIHAScrap()->GetListType() == IHAScrapType::kTransaction)
            GlueDisableMenuItem(state->menu, kMenuPaste);
        GlueDisableMenuItem(state->menu, kMenuCopy);
    }
    GlueDisableMenuItem(state->menu, kMenuOtherSide);
    CTransactionForm::OnSetMenuState(state);
}

bool CInventoryAdjustForm::OnDoMenuCommand(int16_t command) {
    const bool isDone = CTransactionForm::OnDoMenuCommand(command);
    // The base class has done the voiding by now, so the rows are rebuilt from the changed
    // transaction. If it is not void after all, they stay.
    if (command == kMenuVoid && Adjustment().IsVoid()) {
        InitFormData();
        ShowRows();
    }
    return isDone;
}

int64_t CInventoryAdjustForm::OnCanShowFtu(FormWinTag* window, FormEventType event, FormObjTag* object,
                                           int16_t objId, int64_t d1, int64_t d2) {
    CTransactionForm::OnCanShowFtu(window, event, object, objId, d1, d2);
    Util::TString isOff;
    FileSystem::SORVEL::GetValue2("CycleCount", "KillAdvInventoryCycleCount", isOff);
    // The answer goes back through d2, which carries the address of a byte, or null if none is
    // wanted. It is written after the base class has run and so has the last word; any setting but
    // "1" permits the display.
    if (auto* mayShow = reinterpret_cast<uint8_t*>(d2)) *mayShow = !(isOff == "1");
    return 0;
}

// --- Leaving ---

bool CInventoryAdjustForm::OnIsFormDirty() {
    // An adjustment deleted elsewhere has nothing left to save, so leaving it raises no question.
    if (Adjustment().GetEditState() == kEditDeletedElsewhere) return false;
    const AdjustmentHeader header = Header();
    // Rows that came from a line are counted because a deleted row leaves no trace in the others:
    // three lines in the transaction but two such rows mean a change.
    const auto lines = std::ranges::count_if(m_tableRows, [](const auto& row) { return bool(row->line); });
    const bool isDirty =
        CTransactionForm::OnIsFormDirty() || HasUnsavedItems() ||
        lines != Adjustment().GetItemTargetCount() ||
        std::ranges::any_of(m_tableRows, [&](const auto& row) { return row->DiffersFromLine(header); });
    // Asking has a side effect: the result is also recorded for the base class.
    SetSignficantTxnChange(isDirty);
    return isDirty;
}

// In a new adjustment one chosen item is enough to count as unsaved, even before a quantity is
// entered.
bool CInventoryAdjustForm::HasUnsavedItems() const {
    return !IsStored() &&
           std::ranges::any_of(m_tableRows, [](const auto& row) { return row->item.IsValid(); });
}

// The transaction knows nothing of what stands in the rows, but its questions depend on it.
FormQueryCloseActionType CInventoryAdjustForm::OnQueryClose(int16_t button, bool force) {
    // Sets the mark but never clears it, so a change already noted in the transaction is not lost.
    if (OnIsFormDirty()) Adjustment().SetUserHasModified(true);
    return CTransactionForm::OnQueryClose(button, force);
}

// A stored one is asked about by its save. Goods that a new one takes out of the books don't go by a click on
// Attach.
int32_t CInventoryAdjustForm::OnSaveBeforeAttaching() {
    // The field being edited must be valid before the rows are judged, or its text would be
    // missing from the question.
    if (!FormWinValidateCurObj(GetHFormWin())) return kErrFailure;
    const RecordingNeeded needed(*this);
    bool isAsked = false;
    // Any answer but yes stops the attaching and leaves the adjustment unsaved.
    if (!IsStored() && OnIsFormDirty() && ShowOkToRecordMessage(&isAsked) != kAnswerYes) return kErrFailure;
    return CTransactionForm::OnSaveBeforeAttaching();
}

// --- What the program tells ---

void CInventoryAdjustForm::OnAddNotification() {
    CTransactionForm::OnAddNotification();
    // It is given a pointer to this form and must not outlive it; OnRemoveNotification lets it go.
    m_pItemHistoryHandler = std::make_unique<CTransactionFormItemHistoryChanged>(this);
}
void CInventoryAdjustForm::OnRemoveNotification() {
    CTransactionForm::OnRemoveNotification();
    m_pItemHistoryHandler.reset();
}

void CInventoryAdjustForm::OnNotifyItemHistoryChanged(const CNotifyDataItemHistTargChanged* data) {
    if (m_doNotUpdate || !data->line) return;
    bool isListed = false;
    // Goes through to the end, since with bins or numbers the same item may stand in several rows.
    for (const auto& row : m_tableRows) {
        if (!(row->item == data->line->GetItem())) continue;
        row->FollowOthers(Header());
        isListed = true;
    }
    if (isListed) ShowRows();
}

// It may change what lies at the site, though not the item's history.
void CInventoryAdjustForm::OnNotifyTransChanged(const CNotifyDataTransChanged* data) {
    if (m_doNotUpdate) return;
    // Relies on the order of the kinds, where those up to kTransDeleted come first.
    const bool isDone = data->kind <= kTransDeleted || data->kind == kTransChangedToo;
    // The adjustment's own changes are left out here, but the base class hears of them below.
    if (isDone && data->recNum != Adjustment().GetRecNum()) FollowOthers();
    CTransactionForm::OnNotifyTransChanged(data);
}

void CInventoryAdjustForm::OnNotifyEdListChanged(const CNotifyDataEdListElementForUI* data) {
    if (m_doNotUpdate) return;
    CTransactionForm::OnNotifyEdListChanged(data);
    if (data->listType != kItemList || !data->element || data->silent) return;
    const int32_t recNum = data->element->GetRecNum();
    auto isOfIt = [recNum](const auto& row) { return row->item.GetRecNum() == recNum; };
    if (std::ranges::none_of(m_tableRows, isOfIt)) return;
    // Takes out each row of the item, so the loop below then finds none.
    if (data->kind == kEdListDeleted || data->kind == kEdListItemOutOfUse) std::erase_if(m_tableRows, isOfIt);
    for (const auto& row : m_tableRows) {
        if (isOfIt(row)) row->item.SetRecNum(recNum);  // with its new name
    }
    // Rows are put in the order of the item list, but not while the table has the cursor, where a
    // row could move away under the user's hands. The stable sort keeps rows of the same item in
    // their order.
    if (data->kind == kEdListChanged && data->oldView == data->newView &&
        FormWinGetCurObj(GetHFormWin()) != kTable)
        std::ranges::stable_sort(m_tableRows, {},
                                 [](const auto& row) { return uint32_t(row->item.GetIndexPosition()); });
    FollowOthers();
}

void CInventoryAdjustForm::OnNotifyPrefsChanged(const CNotifyDataPrefsChanged*) {
    if (m_doNotUpdate) return;
    // Both are needed: the first offers the types that the preferences now allow, the second fits
    // the fields and columns.
    OfferTypes();
    ItemAdjSetFormSpecifics();
}

void CInventoryAdjustForm::OnMultiUserRefresh() {
    constexpr int32_t kEverything = 7;
    // With a single user nobody else can have changed the item list, so it is read again only in
    // multi-user mode.
    if (MultiUserMode()) EdListRefreshList(GetItemListPtr(), kEverything);
}
