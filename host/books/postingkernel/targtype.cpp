/*
 * Keeps one transaction line in memory and fills it from the line table. The list in TARG_FIELDS
 * generates both the accessors and the columns behind LineTable, which copies, compares and reads
 * the fields; the class itself looks after the numbers, worked-out figures and link lock that the
 * list leaves out. A line held by a transaction asks that object about its master and sibling,
 * while one that stands alone queries the store.
 */
#include "host/books/postingkernel/targtype.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/payitem.h"
#include "host/books/catalogmodel/paymeth.h"
#include "host/books/catalogmodel/salesrep.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/catalogmodel/unit.h"
#include "host/books/commonkit/locks.h"
#include "host/books/postingkernel/linequery.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/storedtable.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/unitconversion.h"

#define DEFINE_FIELD(Kind, Getter, Setter, column, use) \
    Kind::Value TargType::Getter() const {              \
        return m_##column.Get();                        \
    }                                                   \
    void TargType::Setter(Kind::Value value) {          \
        m_##column.Set(value);                          \
    }
TARG_FIELDS(DEFINE_FIELD)

struct TargColumns {
    using Record = TargType;
    static std::span<const StoredColumn<TargType>> All() {
        static constexpr StoredColumn<TargType> kColumns[] = {TARG_FIELDS(STORED_COLUMN)};
        return kColumns;
    }
    static void ReadInto(TargType& line, const Sql& row) { line.ReadRow(row); }
};

const StoredTable<TargType>& LineTable() {
    // ReadRow relies on this order: it takes these three from the row by the indexes 0, 1 and 2.
    static const StoredTable<TargType> table("line", {"id", "master", "place"}, TargColumns::All());
    return table;
}

TargType::TargType() = default;
TargType::TargType(const TargType& other) {
    *this = other;
}
TargType::~TargType() {
    HoldLinkLock(nullptr);
}

// The transaction that holds the line and the target set on it are not copied, so a line assigned
// to inside a transaction stays in that one.
TargType& TargType::operator=(const TargType& other) {
    if (this == &other) return *this;
    LineTable().Copy(*this, other);
    m_figures = other.m_figures;
    m_recNum = other.m_recNum;
    m_masterRecNum = other.GetMasterRecNum();
    m_isSource = other.m_isSource;
    m_clearedAsRead = other.m_clearedAsRead;
    // GetTargToLink adds a reference before HoldLinkLock drops the old one, so a lock that both
    // lines share is not let go in between.
    TransLock* lock = nullptr;
    other.GetTargToLink(&lock);
    HoldLinkLock(lock);
    return *this;
}

TargType::TargType(uint32_t recNum, FeatureType, int32_t failSafe, TViewType view) {
    Read(recNum, 0, view, failSafe);
}

// The number is tried as a line's first, then as a transaction's. A row of another view than the
// one asked for ends the search with false; the second question is not asked then.
bool TargType::Read(uint32_t recNum, int32_t, TViewType view, int32_t) {
    Clear();
    // Clear leaves the cached transaction in place, and GetMaster would go on answering for the
    // line read before.
    m_master.reset();
    static const std::string byLine = LineTable().Select("WHERE id = ?");
    static const std::string bySource = LineTable().Select("WHERE master = ? AND place = 0");
    for (const std::string* question : {&byLine, &bySource}) {
        Sql row(question->c_str());
        if (!row.With(recNum).Next()) continue;
        ReadRow(row);
        if (view == TVIEW_ANY || view == TVIEW_GENERIC || GetView() == view) return true;
        Clear();
        return false;
    }
    return false;
}

// The numbers travel as one JSON parameter: 4 and 9 become [4,9]. Rows come in no promised order,
// a repeated number gives one row and an unknown one none, and `next` is called only when there is
// a row to fill.
void ReadLines(const std::vector<uint32_t>& lines, const std::function<TargType&()>& next) {
    static const std::string question = LineTable().Select("WHERE id IN (SELECT value FROM json_each(?))");
    std::string numbers = "[";
    for (uint32_t line : lines) numbers += (numbers.size() > 1 ? "," : "") + std::to_string(line);
    Sql row(question.c_str());
    for (row.With(numbers + "]"); row.Next();) TargColumns::ReadInto(next(), row);
}

void TargType::ReadRow(const Sql& row) {
    m_recNum = uint32_t(row.Int(0));
    m_masterRecNum = uint32_t(row.Int(1));
    m_isSource = row.Int(2) == 0;
    LineTable().Read(*this, row);
    // Kept apart from the field, so the state found in the store is still known after SetCleared.
    m_clearedAsRead = GetCleared();
}

void TargType::Clear() {
    // Assigning a new line resets the numbers, fields, figures and link lock. The source flag goes
    // with the line's place in its transaction, so it is carried over.
    bool isSource = m_isSource;
    *this = TargType();
    m_isSource = isSource;
}

void TargType::CopyContent(const TargType& from) {
    LineTable().CopyContent(*this, from);
    SetIsCopyOfCost(from.IsCostOnSale());
    if (GetIsReimb() == kReimbBilled) SetIsReimb(kReimbBillable);  // that cost was, this one is still to be
    m_figures = from.m_figures;
}

uint32_t TargType::GetMasterRecNum() const {
    return m_transaction ? m_transaction->GetMaster()->GetRecNum() : m_masterRecNum;
}

// A line is blank when nothing tells it from one that was just made; the view comes by itself.
bool TargType::IsBlank() const {
    TargType blank;
    blank.SetView(GetView());
    return *this == blank;
}

bool TargType::operator==(const TargType& other) const {
    return LineTable().IsEqual(*this, other);
}

const MasterType& TargType::GetMaster() const {
    if (m_transaction) return *m_transaction->GetMaster();
    if (!m_master) m_master = std::make_shared<MasterType>(m_masterRecNum, kFeatureLookOnly, TVIEW_ANY);
    return *m_master;
}
DateType32 TargType::GetMasterDate() const {
    return GetMaster().GetDate();
}
CCurrency TargType::GetCurrency() const {
    return GetMaster().GetCurrency();
}

CName TargType::GetSiblingName() const {
    if (m_transaction) {
        TargType* sibling = m_transaction->GetTarget(m_isSource ? 1 : 0);
        return sibling ? sibling->GetName() : CName();
    }
    Sql name("SELECT name FROM line WHERE master = ? AND place = ?");
    return CName(name.With(m_masterRecNum, m_isSource ? 1 : 0).Next() ? int32_t(name.Int(0)) : 0);
}
CName TargType::GetNonEmptyName() const {
    return GetName().IsValid() ? GetName() : GetSiblingName();
}
Util::TString TargType::GetNonEmptyDocument() const {
    if (*GetDocument() || m_isSource) return GetDocument();
    if (m_transaction) return m_transaction->GetTarget(0)->GetDocument();
    Sql document("SELECT document FROM line WHERE master = ? AND place = 0");
    return document.With(m_masterRecNum).Next() ? document.Text(0) : "";
}

CName* TargType::GetWritableCName() {
    return m_name.GetWritable();
}

// 100 at a rate of 1.25 gives a home amount of 125. The account amount is left alone here, unlike
// in SetHomeAmount, which starts from 125 and works back to 100.
void TargType::SetAllAmounts(const BalType& amount, uint8_t) {
    SetForeignAmount(amount);
    SetAmount(BalTimesRate(amount, GetMaster().GetExchangeRate()));
}

void TargType::SetHomeAmount(const BalType& amount) {
    SetAmount(amount);
    SetAccntAmount(amount);
    SetForeignAmount(BalByRate(amount, GetMaster().GetExchangeRate()));
}

BalType TargType::GetQuantityHeuristic(bool) const {
    if (GetQuantity().HasFigure()) return GetQuantity();
    return GetAmount().IsNegative() ? -BalType_ONE_QUANTITY : BalType_ONE_QUANTITY;
}

bool TargType::IsSum() const {
    const KxEnumerations::ItemTypeType type = GetItem().GetType();
    return type == KxEnumerations::kItemSubtotal || type == KxEnumerations::kItemGroupEnd;
}
// A foreign amount of 100 with 7 of included tax gives 107. A sum line posts nothing, so its
// figure is kept outside the amount fields.
BalType TargType::GetNetAmount() const {
    if (IsSum()) return m_figures.sum;
    return GetIncludedTax().HasFigure() ? GetForeignAmount() + GetIncludedTax() : GetForeignAmount();
}
void TargType::SetNetAmount(const BalType& amount) {
    if (IsSum()) {
        m_figures.sum = amount;
    } else {
        // The new amount is already the whole net amount; GetNetAmount would add any included tax
        // left standing on top of it.
        SetIncludedTax(refBalEmptyDollar());
        SetAllAmounts(amount);
    }
}
bool TargType::GetIsTaxable() const {
    return GetSalesTaxCode().GetIsTaxable();
}

// The stored price is for one of the line's own unit: 24 for a dozen reads as 2 here. SetUnitPrice
// converts with the unit set at that moment, so set the unit before the price.
BalType TargType::GetUnitPrice() const {
    return ConvertRateFromRelatedUnitToBaseUnit(GetEnteredPrice(), GetUnit());
}
void TargType::SetUnitPrice(const BalType& price) {
    SetEnteredPrice(ConvertRateFromBaseUnitToRelatedUnit(price, GetUnit()));
}
const BalType& TargType::GetCostPrice() const {
    return m_figures.costPrice.HasFigure() ? m_figures.costPrice : GetOriginalCostPrice();
}

// --- Custom fields ---

const char* TargType::GetCustFieldDataAt(int32_t i) const {
    return CustomTextAt(GetCustomTexts(), i);
}
const char* TargType::GetCustFieldDataOriginalAt(int32_t i) const {
    return CustomTextAt(GetCustomOriginals(), i);
}
void TargType::SetCustFieldDataAt(int32_t i, const char* text) {
    SetCustomTexts(WithCustomText(GetCustomTexts(), i, text));
}
void TargType::SetCustFieldDataOriginalAt(int32_t i, const char* text) {
    SetCustomOriginals(WithCustomText(GetCustomOriginals(), i, text));
}

uint32_t TargType::GetTargToLink(TransLock** lock) const {
    if (lock) *lock = m_linkLock;
    if (lock && m_linkLock) m_linkLock->AddReference();
    return GetLinkedLine();
}

// Takes over the caller's reference to the lock. Number 0 also resets the link type and the
// receipt mark, which mean nothing without a linked line.
void TargType::SetTargToLink(uint32_t lineRecNum, TransLock* lock, TViewType view) {
    SetLinkedLine(lineRecNum);
    SetTargToLinkView(view);
    if (!lineRecNum) SetLinkType(kNoLink);
    if (!lineRecNum) SetIsReceipt(false);
    HoldLinkLock(lock);
}

// Adds no reference: the caller hands over one of its own, even for a lock already held here,
// since the old reference is released first.
void TargType::HoldLinkLock(TransLock* lock) {
    if (m_linkLock) m_linkLock->Release();
    m_linkLock = lock;
}
