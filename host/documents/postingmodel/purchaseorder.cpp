/*
 * Compares what the receipts, bills and checks have taken of an order with its lines as they stand
 * in the window, and draws from that the status, the closing and what may still be changed.
 * StoredProgress reads the taken part of a line once and keeps it in m_progress; GetProgress lays
 * the present quantity, amount and closing mark over a copy. Begun and Notify empty that store,
 * while the checks that refuse a change ask the company file afresh. Header fields go through Put
 * and then Stored, which carries a new receiver or site on to the address or the lines.
 */
#include "host/documents/postingmodel/purchaseorder.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/addressonforms.h"
#include "host/books/catalogmodel/customfields.h"
#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/addresstext.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/storedfields.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/unitconversion.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/codes.h"
#include "host/documents/postingmodel/currencyhelper.h"
#include "host/documents/postingmodel/orderlines.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/ground/base/choices.h"
#include "host/screen/hostresources/hosttexts.h"

using namespace KxEnumerations;

namespace {

const TransactionKind kPurchaseOrder = TransactionKind::Of<CPurchaseOrder>({TVIEW_PURCHORD});

// As the company file has it at this moment.
bool IsTakenOver(const TargType& line) {
    // Does not use m_progress, so a refusal rests on the file and not on what was read earlier.
    // Either a receipt or a bill is enough.
    const OrderProgress progress = ReadOrderProgress(line.GetRecNum());
    return IsNonZero(progress.received) || IsNonZero(progress.billed);
}

}  // namespace

// --- Its lines ---

OrderProgress CPOItemTarget::GetProgress() const {
    // A line that was never saved can have nothing linked to it and starts from an empty progress.
    // The transaction of such a line has to be a purchase order, as the cast does not check it.
    auto* order = static_cast<const CPurchaseOrder*>(m_transaction);
    OrderProgress progress = order && GetRecNum() ? order->StoredProgress(GetRecNum()) : OrderProgress();
    // Sums, groups and percentages order nothing themselves: their ordered stays empty, which the
    // getters below show as blank. A line without a quantity is measured by its amount. The
    // absolute value makes -5 count as 5 ordered.
    const bool counts = !Line().IsSum() && !GetItem().GetIsGroup() && !GetUOMProperUnitPrice().IsPercent();
    progress.isByAmount = IsZero(GetQuantity());
    progress.ordered = !counts ? BalType() : BalAbs(progress.isByAmount ? GetAmount() : GetQuantity());
    progress.isClosed = GetManuallyClosed();
    return progress;
}

// In base units, unlike the two getters below: GetUOMReceivedQty of the base class calls this
// override and converts the result itself.
BalType CPOItemTarget::GetReceivedQuantity() const {
    const OrderProgress progress = GetProgress();
    return progress.isByAmount || IsZero(progress.ordered) ? refBalEmptyQty()
                                                           : progress.received + BalType(kBalQuantity, 0);
}

// Takes base units and gives the line's unit: 24 billed pieces show as 2 in a unit of 12.
BalType CPOItemTarget::Shown(const OrderProgress& progress, const BalType& quantity) const {
    if (progress.isByAmount || IsZero(progress.ordered)) return refBalEmptyQty();
    return ConvertQtyFromBaseUnitToRelatedUnit(BalType(kBalQuantity, quantity.Figure()), GetUnit());
}
BalType CPOItemTarget::GetBilledQty() const {
    const OrderProgress progress = GetProgress();
    return Shown(progress, progress.billed);
}
BalType CPOItemTarget::GetBackorderedQty() const {
    const OrderProgress progress = GetProgress();
    return Shown(progress, progress.Left());
}

Util::TString CPOItemTarget::GetReceivedStatus() const {
    constexpr int16_t kTexts = 30200, kNotReceived = 1, kInPart = 2, kInFull = 3;
    // The order of the tests matters: a line that orders nothing has no status, and being in full
    // is asked before looking for a part.
    const OrderProgress progress = GetProgress();
    if (IsZero(progress.ordered)) return "";
    return HostText(kTexts, progress.IsInFull()         ? kInFull
                            : IsZero(progress.received) ? kNotReceived
                                                        : kInPart);
}

bool CPOItemTarget::GetManuallyClosed() const {
    return Line().GetIsClosed();
}
// Put goes on to Stored, which tells the backordered quantity and, for a saved order, its closing.
HRESULT CPOItemTarget::SetManuallyClosed(bool closed, CBFunctor0 except) {
    return Put("GetManuallyClosed", except, GetManuallyClosed(), closed,
               [&] { m_line->SetIsClosed(closed); });
}

HRESULT CPOItemTarget::ValidateItem(const CItem& item) const {
    // An unsaved line does not ask the file about itself, but its group may still hold it.
    // Choosing the same item again is not refused here.
    const bool isReceived =
        (GetRecNum() && IsTakenOver(Line())) || (m_transaction && IsGroupTakenOver(*m_transaction, *this));
    return isReceived && item != GetItem() ? kErrLineReceived : CPurchaseItemTarget::ValidateItem(item);
}

// Needs a transaction. Only stocked items take the order's site; for others the site is emptied.
void CPOItemTarget::Stored(const char* getter) {
    CPurchaseItemTarget::Stored(getter);
    auto* order = static_cast<CPurchaseOrder*>(m_transaction);
    if (getter == std::string_view("GetItem")) {
        SetSite(GetItem().IsInventoryOrAssembly() ? order->GetSite() : CSite());
        SetManPartNum(GetItem().GetManPartNum());
    }
    // Told after any property, because quantity, amount, item and closing mark all enter into
    // GetProgress.
    Tell("GetBackorderedQty");
    if (order->GetRecNum()) order->Tell("GetClosed");
}

// GetOrderLine casts item lines to CPOItemTarget without a check and relies on this being the
// class made for them.
CTarget* CPurchaseOrder::NewTarget(TargType* line, LineGroup group) {
    return group == LineGroup::kItems ? new CPOItemTarget(this, line) : KindOf::NewTarget(line, group);
}

// --- How far it has come ---

const OrderProgress& CPurchaseOrder::StoredProgress(uint32_t line) const {
    // The entry is made and filled in one go, so the file is read once for each line. The
    // reference lasts only until m_progress is cleared; GetProgress copies it.
    auto [known, isNew] = m_progress.try_emplace(line);
    if (isNew) known->second = ReadOrderProgress(line);
    return known->second;
}

void CPurchaseOrder::Begun() {
    KindOf::Begun();
    m_progress.clear();
}

void CPurchaseOrder::Notify(const CNotifyDataTransChanged* data) {
    const bool isChange = data->kind == kTransChanged || data->kind == kTransChangedToo;
    // An unsaved order has number 0 and must not answer to a message without a number.
    if (!isChange || !data->recNum || data->recNum != GetRecNum()) return;
    // Cleared before telling, since subscribers ask GetClosed at once and would otherwise get the
    // old figures. During a recording the store is still emptied, but nobody is told.
    m_progress.clear();
    if (!RecordingTransaction()) Tell("GetClosed");
}

OrderState CPurchaseOrder::GetClosingState() const {
    return StateOfOrderLines([this](int32_t row) { return GetOrderLine(row); });
}

bool CPurchaseOrder::GetClosed() const {
    return GetClosingState() != OrderState::kOpen;
}

// The order tells once, when all its lines are as wanted.
HRESULT CPurchaseOrder::SetClosed(bool closed, CBFunctor0) {
    // The except of the caller is ignored, so the caller hears of the change too.
    return Put("GetClosed", CBFunctor0(), GetClosed(), closed, [&] {
        for (int32_t row = 0; CPOItemTarget* line = GetOrderLine(row); ++row) {
            // The mark is written straight to the stored line, as SetManuallyClosed would tell for
            // each one. Item lines come after the account lines: with two of those, row 0 is
            // target 3. Lines in full are left as they are.
            if (!line->GetProgress().IsInFull())
                Trans().GetTarget(1 + GetNumAccntOnlyTargets() + row)->SetIsClosed(closed);
        }
        LinesHaveChanged();
    });
}

int32_t CPurchaseOrderStatus::GetOrderFulfillmentStatus(const CPurchaseOrder* order) {
    // The order must not be null. Being in full is settled first; after that a single line with
    // something received is enough, so lines with 0 and 3 received give kReceivedPartially.
    if (!order->GetRecNum() || order->IsVoid()) return kNoStamp;
    if (order->GetClosingState() == OrderState::kInFull) return kReceivedInFull;
    for (int32_t row = 0; const CPOItemTarget* line = order->GetOrderLine(row); ++row) {
        if (IsNonZero(line->GetProgress().received)) return kReceivedPartially;
    }
    return kNotReceived;
}

// --- What stays once something has come ---

HRESULT CPurchaseOrder::ValidateName(const CName& name) const {
    // The name is compared first, so the file is asked only about a real change. An empty name
    // passes the vendor test and is left to the base.
    if (name != GetName() && IsTakenOver()) return kErrOrderReceived;
    return name.IsValid() && name.GetType() != kNameVendor ? kErrNoVendor : KindOf::ValidateName(name);
}

HRESULT CPurchaseOrder::MayDelete(const TargType& line) const {
    // The :: is needed because the member IsTakenOver, which asks about the whole order, hides the
    // function for one line. An unsaved line can go.
    return line.GetRecNum() && ::IsTakenOver(line) ? kErrLineReceived : kOk;
}

HRESULT CPurchaseOrder::ValidateItem(const CItem& item) const {
    return item.GetSalesPrice().IsPercent() && item.GetType() != kItemSalesTax ? kErrOrderPercentage
                                                                               : KindOf::ValidateItem(item);
}

HRESULT CPurchaseOrder::Validate() const {
    if (HRESULT refused = KindOf::Validate(); FAILED(refused)) return refused;
    return IsGTZero(GetAmount()) ? kErrOrderBelowZero : kOk;
}

// --- Its header ---

void CPurchaseOrder::SetDefaults() {
    // The account is made if the company file does not have it yet.
    Source().SetAccnt(CAccnt(kSpecialPurchaseOrders, kMakeMissing, 0, kFeatureOrdinary));
    CCustomStyle style;
    ELStyleGetDefaultForView(&style, TVIEW_PURCHORD, 0);
    GetMaster()->SetCustomStyle(style);
    // As long as no receiver is chosen, this fills in the company's own name and address.
    TakeUpShipTo();
    AmountsChanged();  // to nothing yet, which shows as 0.00
}

void CPurchaseOrder::Stored(const char* getter) {
    const std::string_view stored = getter;
    // Worked out before the base runs, so that what follows from the date there no longer finds
    // the old choice. If delivery was chosen for the 5th and the order moves to the 10th, that
    // choice is dropped; one for the 12th stays.
    const bool cantCome = stored == "GetDate" && GetShipDate() < GetDate();  // on the day that was chosen
    if (cantCome) GetChoices().Remove("GetShipDate");
    KindOf::Stored(getter);
    if (stored == "GetDropShipName") TakeUpShipTo();
    if (stored == "GetSite") TakeUpSite();
}

// A vendor without a currency gets the home currency. The terms are set before the due date is
// taken up. The custom fields are all overwritten, also with empty ones.
void CPurchaseOrder::TakeUpName() {
    KindOf::TakeUpName();
    const CName vendor = GetName();
    const CCurrency own = vendor.GetCurrency();
    GetCurrencyHelper()->ChooseCurrency(own.IsValid() ? own : GetHomeCurrency());
    SetTerms(vendor.GetTerms());
    TakeUpDueDate();
    for (int32_t i = 0; i < kCustomNameFields; ++i) SetNameCustFldDataAt(i, vendor.GetCustFieldData(i));
}

void CPurchaseOrder::TakeUpDate() {
    KindOf::TakeUpDate();
    SetShipDate(GetDate());
    TakeUpDueDate();
}

// Who has no address for deliveries gets them where he gets his mail.
void CPurchaseOrder::TakeUpShipTo() {
    const CName receiver = GetDropShipName();
    SetShipToAddressId(receiver.GetDefaultShipToAddress());
    if (receiver.IsNotValid()) {
        const PrefsTag* prefs = PrefGetPrefHandle();
        const Util::TString name = prefs->GetCompanyName(), address = prefs->GetCompanyAddress();
        const Util::TString whole = name + "\n" + address;
        // A name that would make the address too long is left out whole, not cut.
        SetShipTo(name.IsEmpty() || !FitsAddress(whole) ? address : whole);  // the driver needs the street
        return;
    }
    // Climbs until a name has a first line in either address, or has no parent; the topmost one is
    // used even if it has neither.
    CName there = receiver;  // a job without an address is where its customer is
    while (there.HasAParent() && !*there.GetShipAddr(0) && !*there.GetAddr(0)) there = there.GetParent();
    const Address address = ShipToOnForms(there);
    // The first delivery line decides for the whole address, so delivery and mail lines are never
    // mixed. Every line is written, which also removes what a longer former address left behind.
    for (int32_t line = 0; line < AddressLines::kCount; ++line)
        SetShipToLine(line, *address.line[0] ? address.line[line] : there.GetAddrOnForms(line));
}

// Lines for services and the like keep the site they have; GetItemTarget ends the loop with null.
void CPurchaseOrder::TakeUpSite() {
    for (int32_t row = 0; CItemTarget* line = GetItemTarget(row); ++row) {
        if (line->GetItem().IsInventoryOrAssembly()) line->SetSite(GetSite());
    }
}

const CName& CPurchaseOrder::GetDropShipName() const {
    return GetMaster()->GetShipToName();
}
HRESULT CPurchaseOrder::ValidateDropShipName(const CName& name) const {
    return ValidateElement(name);
}
// The validator is worked out before Put starts, but Put looks at it only when the name differs,
// so the present name is accepted again even if it would now be refused.
HRESULT CPurchaseOrder::SetDropShipName(const CName& name, CBFunctor0 except) {
    return Put(
        "GetDropShipName", except, GetDropShipName(), name, [&] { GetMaster()->SetShipToName(name); },
        ValidateDropShipName(name));
}

// The text for the vendor is kept in the master's customer message field, so whatever writes that
// field changes this too.
const Util::TString& CPurchaseOrder::GetVendorMsg() const {
    return GetMaster()->GetCustomerMsg();
}
HRESULT CPurchaseOrder::SetVendorMsg(const Util::TString& message, CBFunctor0 except) {
    return Put("GetVendorMsg", except, GetVendorMsg(), message,
               [&] { GetMaster()->SetCustomerMsg(message); });
}
