/*
 * Ties what a window shows to the stored fields of a record. ShownFields::Find reads from a layout
 * object which field it names and chooses the kind of control; IsFieldUsed says whether the
 * company's settings call for the field at all. RecordBinder then hands the value out and takes a
 * new one in, and AddressBinder does the same for several lines as one text. Values pass as
 * untyped pointers, so reading and writing must agree on the type for each kind of field.
 */
#include "host/screen/listwindows/recordbinder.h"

#include <algorithm>
#include <string_view>

#include "host/books/catalogmodel/customfields.h"
#include "host/books/commonkit/switches.h"
#include "host/books/postingkernel/addresstext.h"
#include "host/books/recordelements/namelength.h"
#include "host/books/settingsstore/numberprefs.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/customfieldcombobox.h"
#include "host/screen/screenengine/messages.h"

namespace {

// The usual control for each kind of value. Find may replace it by what the layout object asks
// for.
constexpr struct {
    EdListValue value;
    FieldKind kind;
} kKinds[] = {
    {EdListValue::kText, kFieldText},         {EdListValue::kNumber, kFieldNumber},
    {EdListValue::kFlag, kFieldCheck},        {EdListValue::kMoney, kFieldAmount},
    {EdListValue::kQuantity, kFieldQuantity}, {EdListValue::kPercent, kFieldAmount},
    {EdListValue::kDate, kFieldDate},         {EdListValue::kRecord, kFieldElementAdd},
};

}  // namespace

// A field counts as used unless a row below names it and its condition fails, so a field without a
// row is always shown. The conditions are functions, so that the settings are read at each call
// and a change shows without a restart.
bool IsFieldUsed(const EdListTag& list, const EdListField& field) {
    using Condition = bool (*)();
    constexpr Condition kTaxes = [] {
        return PrefGetPrefHandle()->GetSalesTaxEnabled() || ACECachedValues::AllowTaxOnPurchases();
    };
    constexpr Condition kNumbers = [] {
        return NumberPrefs().GetSerialNumberTracking() || NumberPrefs().GetLotNumberTracking();
    };
    static constexpr struct {
        int16_t list;
        std::string_view column;
        Condition isUsed;
    } kConditions[] = {
        {kAccntList, "number", [] { return PrefGetPrefHandle()->GetUseANumbers(); }},
        {kNameList, "price_level", [] { return SalesPrefs().GetPriceLevelActive(); }},
        {kNameList, "tax_item", kTaxes},
        {kNameList, "tax_code", kTaxes},
        {kItemList, "tax_code", kTaxes},
        {kItemList, "unit_set", [] { return StockPrefs().GetUoMFeature() != 0; }},
        {kItemList, "has_numbers", kNumbers},
        {kItemList, "needs_numbers", kNumbers},
        {kItemList, "expires", kNumbers},
        {kSiteList, "parent", [] { return StockPrefs().GetWasRSBOn(); }},
    };
    // This looks at the list to which the field refers, not the one it belongs to, so it holds for
    // a currency field in any list.
    if (field.list == kCurrencyList) return PrefGetPrefHandle()->GetUseMultiCurrency();
    return std::ranges::none_of(kConditions, [&](const auto& row) {
        return row.list == list.Definition().number && row.column == field.column && !row.isUsed();
    });
}

ShownFields::Shown ShownFields::Find(const EdListFields& fields, const ResourceNode& object) {
    Shown shown;
    const std::string column = object.Text("column");
    // An address is stored line by line, and its first line stands for the whole: the column "x"
    // is looked up as "x1".
    if (object.Number("address")) return {fields.Find((column + "1").c_str()), kFieldAddress, {}};
    shown.field = fields.Find(column.c_str());
    // Returned without a field; the list windows take such a column for the balance.
    if (!shown.field) return shown;
    if (int32_t choices = object.Number("choices")) {
        m_choices.emplace_back(PickListIDLoadResource(GetKXWinInstance(), int16_t(choices)));
        // `extra` is a plain pointer into what m_choices owns, so this ShownFields has to live as
        // long as the control. The same goes for m_ownFields below.
        shown.kind = kFieldPickList;
        shown.extra = m_choices.back().get();
        return shown;
    }
    for (const auto& row : kKinds) {
        if (row.value == shown.field->kind) shown.kind = row.kind;
    }
    // Places count from 1 in the layout, so that 0 can mean none: place 1 becomes field 0.
    if (const int32_t place = object.Number("own")) {
        m_ownFields.push_back(std::make_unique<CustomFieldComboBox>(place - 1, CustomFieldComboBox::kItems));
        shown.kind = kFieldCustom;
        shown.extra = m_ownFields.back().get();
        return shown;
    }
    // These come after the loop because they replace the kind that it set. With both given,
    // "unchanged" wins over "price".
    if (object.Number("price")) shown.kind = kFieldUnitPrice;
    if (int32_t view = object.Number("view")) shown.extra = view;
    if (object.Number("unchanged")) shown.kind = kFieldTextShown;
    return shown;
}

// Climbs from the parent to the record that has no parent itself. Null if the record has no parent
// row, and then the caller uses the record's own values.
std::shared_ptr<const EdListRow> RecordBinder::TopRow() const {
    const EdListTag& list = *m_record.GetList();
    std::shared_ptr<const EdListRow> row = list.Row(m_record.GetParentRecNum());
    while (row && row->Number(list.Definition().fields.parent))
        row = list.Row(int32_t(row->Number(list.Definition().fields.parent)));
    return row;
}

// The value is a local made for this call, so `use` must do its work or copy it before returning;
// the pointer is not valid afterwards.
void RecordBinder::GetVoidStar(const std::function<void(const void*)>& use) const {
    // A field that is read-only shows the value of the topmost record in place of its own.
    const std::shared_ptr<const EdListRow> top = IsReadOnly() ? TopRow() : nullptr;
    const EdListRow& row = top ? *top : m_record.Values();
    switch (m_field.kind) {
        case EdListValue::kText: {
            Util::TString text = row.Text(m_field);
            return use(&text);
        }
        case EdListValue::kMoney:
        case EdListValue::kQuantity:
        case EdListValue::kPercent: {
            BalType value = row.Balance(m_field);
            return use(&value);
        }
        case EdListValue::kRecord: {
            // A field that names no list refers to records of its own list, as a parent does.
            EdListTag* list = m_field.list ? EdListTypeToList(m_field.list) : m_record.GetList();
            std::unique_ptr<CAbstractEdListElement> element(
                EdListInstantiateClass(list, int32_t(row.Number(m_field))));
            return use(element.get());
        }
        default: {  // dates too are their numbers
            int32_t number = int32_t(row.Number(m_field));
            return use(&number);
        }
    }
}

int32_t RecordBinder::GetValueSize() const {
    switch (m_field.kind) {
        case EdListValue::kText:
            return sizeof(Util::TString);
        case EdListValue::kMoney:
        case EdListValue::kQuantity:
        case EdListValue::kPercent:
            return sizeof(BalType);
        default:
            return sizeof(int32_t);
    }
}

// Transactions take over a name as a line of an address.
int32_t RecordBinder::GetMostCharacters() const {
    constexpr const char* kLines[] = {"name", "company", "print_as"};
    const std::string_view column = m_field.column;
    // Compared by the beginning, so columns that continue one of these words are limited too.
    const bool isLine =
        std::ranges::any_of(kLines, [=](const char* line) { return column.starts_with(line); });
    if (!isLine || m_field.kind != EdListValue::kText) return 0;
    // One less than the array, for the zero that ends the text.
    constexpr int32_t kTitle = sizeof CustItemFieldDfnTag::name - 1;  // of a field that the company defined
    return m_record.GetEdListType() == kItemFieldList ? kTitle : kNameCharacters;
}

BoundType RecordBinder::GetValueType() const {
    switch (m_field.kind) {
        case EdListValue::kText:
            return BoundType::kString;
        case EdListValue::kMoney:
        case EdListValue::kQuantity:
        case EdListValue::kPercent:
            return BoundType::kAmount;
        case EdListValue::kDate:
            return BoundType::kDate;
        case EdListValue::kRecord:
            return BoundType::kRecord;
        default:
            return BoundType::kWhole;
    }
}

// `value` must point to the type that GetVoidStar hands out for this kind. Of a record only its
// number is stored; flags, dates and whole numbers all go through the last case.
HRESULT RecordBinder::SetVoidStar(const void* value, CBFunctor0) {
    switch (m_field.kind) {
        case EdListValue::kText:
            m_record.PutText(m_field, *static_cast<const Util::TString*>(value));
            break;
        case EdListValue::kMoney:
        case EdListValue::kQuantity:
        case EdListValue::kPercent:
            m_record.PutBalance(m_field, *static_cast<const BalType*>(value));
            break;
        case EdListValue::kRecord:
            m_record.PutNumber(m_field, static_cast<const CAbstractEdListElement*>(value)->GetRecNum());
            break;
        default:
            m_record.PutNumber(m_field, *static_cast<const int32_t*>(value));
    }
    return kOk;
}

// --- An address ---

std::vector<const EdListField*> LinesOfAddress(const EdListFields& fields, const std::string& column) {
    // Looks up column1, column2 and so on. The list must have every one of them, for AddressBinder
    // reads and writes through each pointer.
    std::vector<const EdListField*> lines;
    for (int32_t line = 1; line <= AddressLines::kCount; ++line)
        lines.push_back(fields.Find((column + std::to_string(line)).c_str()));
    return lines;
}

void AddressBinder::GetVoidStar(const std::function<void(const void*)>& use) const {
    AddressLines address;
    for (int32_t line = 0; line < AddressLines::kCount; ++line)
        address.Set(line, m_record.Values().Text(*m_lines[size_t(line)]));
    const Util::TString text = JoinAddress(address);
    use(&text);
}

HRESULT AddressBinder::SetVoidStar(const void* value, CBFunctor0) {
    const AddressLines address = SplitAddress(*static_cast<const Util::TString*>(value));
    // All lines are written, not just as many as were typed, so that a shorter address also
    // replaces the later lines of the old one.
    for (int32_t line = 0; line < AddressLines::kCount; ++line)
        m_record.PutText(*m_lines[size_t(line)], address.Get(line));
    return kOk;
}

void TellAddressTooLong(HRESULT refusal) {
    constexpr int16_t kTexts = 2095, kTextAddressTooLong = 34;
    // Other refusals pass without a message from here.
    if (refusal == kErrAddressTooLong) KXWarnMsgO(0, KX_HERE, HostText(kTexts, kTextAddressTooLong));
}

// To be asked before SetVoidStar, which splits the text without a test of its own.
HRESULT AddressBinder::ValidateVoidStar(const void* value) {
    return ValidateTypedAddress(*static_cast<const Util::TString*>(value));
}
