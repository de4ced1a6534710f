/*
 * Translates between the values behind fields and the texts in them. Each kind of field has a
 * Conversion, found in kConversions, with a function for either direction, the types of values
 * that it can hold and the complaint for a text that can't be read. BoundValue knows where the
 * value lies, in a plain variable or behind a binder, and hands it to the conversion as a Source.
 * Typed text becomes a FieldValue first, which Validate can check before Store writes it, so
 * reading a text changes nothing yet.
 */
#include "host/screen/screenengine/boundvalue.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <map>

#include "host/books/commonkit/datetype.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/recordelements/edlist.h"
#include "host/ground/baseruntime/characters.h"
#include "host/ground/baseruntime/numbertext.h"
#include "host/ground/baseruntime/regional.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/screenengine/customfieldcombobox.h"
#include "host/screen/screenengine/enginetexts.h"
#include "host/screen/screenengine/listentries.h"
#include "host/screen/screenengine/picklist.h"
#include "host/screen/screenengine/records.h"

namespace {

// Where a value lies and how large it is.
struct Source {
    const void* value;
    int32_t size;
    BoundType type;
};

// Types of values that a kind of field can hold.
template <BoundType... types>
constexpr uint32_t kTypes = ((1u << int(types)) | ...);

// How one kind of field shows and reads its value. Both functions are plain pointers without
// state; what they need to know comes with the source and the field.
struct Conversion {
    Util::TString (*toText)(const Source& source, const FormObjTag& field);
    // The size and type are those of the value that is wanted.
    bool (*fromText)(const char* text, const Source& wanted, const FormObjTag& field, FieldValue& value);
    // One bit for each BoundType, as kTypes sets them; FitsKind tests the bit of the bound value's
    // type.
    uint32_t types;
    int32_t complaint;  // engine text for a typed text that is no such value
    // Such a kind has a fromText all the same; IsReadOnly is what reports that it isn't to be
    // typed in.
    bool isShownOnly = false;
};

// --- Texts: a Util::TString, or characters of fixed size ---

Util::TString TextToText(const Source& source, const FormObjTag&) {
    if (source.type == BoundType::kCharacters) return Util::TString(static_cast<const char*>(source.value));
    return *static_cast<const Util::TString*>(source.value);
}
// A link is a block of texts that begins with the one to be shown.
Util::TString LinkToText(const Source& source, const FormObjTag&) {
    return *static_cast<const Util::TString*>(source.value);
}
bool TextFromText(const char* text, const Source& wanted, const FormObjTag&, FieldValue& value) {
    if (wanted.type != BoundType::kCharacters) {
        value = FieldValue(Util::TString(text));
        return true;
    }
    // Exactly as many bytes as the variable has, because Store copies its whole size. The vector
    // starts out as zeros, so what lies behind a short text is defined.
    std::vector<char> field(size_t(wanted.size));
    Util::CopyText(field.data(), field.size(), text);
    value = FieldValue::Bytes(field.data(), field.size());
    return true;
}

// What the company defined as a number or a date takes nothing else.
bool CustomFromText(const char* text, const Source& wanted, const FormObjTag& field, FieldValue& value) {
    const auto* defined = dynamic_cast<const CustomFieldComboBox*>(field.combo);
    // A field without a custom combo box has no definition to keep to and takes what a text field
    // takes.
    return (!defined || defined->Takes(text)) && TextFromText(text, wanted, field, value);
}

// --- Amounts, quantities, prices, percentages ---

constexpr bool IsQuantityKind(int16_t kind) {
    return kind == kFieldQuantity || kind == kFieldQuantityShown || kind == kFieldQuantityUnit;
}

Util::TString BalanceToText(const Source& source, const FormObjTag& field) {
    const auto& balance = *static_cast<const BalType*>(source.value);
    // The whole format is compared here, not one bit of it as in the next line: a blank cell hides
    // amounts other than zero too.
    if (field.format == kFormatBlankCell) return Util::TString();
    if ((field.format & kFormatZeroBlank) && IsZero(balance)) return Util::TString();
    // A unit price asks for the price format by its kind, so a layout needn't set the flag.
    return Money2Str(balance, field.format | (field.kind == kFieldUnitPrice ? kFormatPrice : 0));
}

// What is typed without a sign is positive; a field that shows the sign reversed stores it so.
BalType WithStoredSign(const BalType& typed, int32_t format) {
    // The sign is dropped before it is reversed. With both flags a typed -5 becomes 5 and is
    // stored as -5; with the reversing alone a typed 5 is stored as -5.
    BalType stored = (format & kFormatNoSign) ? BalAbs(typed) : typed;
    return (format & kFormatSignReversed) ? BalNegate(stored) : stored;
}

// An amount of money has no fractions of a cent, wherever it is typed; prices and percentages may.
bool IsMoney(const BalType& typed, const FormObjTag& field) {
    constexpr int32_t kFiner = kFormatPrice | kFormatQuantity | kFormatPercent | kFormatMarkup;
    // A percentage typed into an amount field isn't money either and keeps its fractions.
    return field.kind == kFieldAmount && typed.HasFigure() && !typed.IsPercent() && !(field.format & kFiner);
}

bool BalanceFromText(const char* text, const Source&, const FormObjTag& field, FieldValue& value) {
    NumberText number = ReadNumberText(text);
    // A percent sign is accepted where the format speaks of percentages or markups; elsewhere "5%"
    // is refused rather than stored as 5.
    bool takesPercent = (field.format & (kFormatAmountOrPercent | kFormatPercent | kFormatMarkup)) != 0;
    if (number.kind == NumberText::kUnreadable || (number.isPercent && !takesPercent)) return false;
    // A percentage with grouped thousands is refused, though other amounts may have them.
    if (number.isGrouped && (field.format & kFormatPercent)) return false;
    BalType balance = IsQuantityKind(field.kind) ? String2Qnty(text) : String2Bal(text);
    // In a percentage field "5" and "5%" mean the same, so the bare number is made a percentage
    // here.
    if ((field.format & kFormatPercent) && balance.HasFigure() && !balance.IsPercent()) {
        balance = Bal2Percent(balance);
    }
    // Comes after the conversion to a percentage, since IsMoney must see what the value finally
    // is.
    if (IsMoney(balance, field)) balance = Qnty2Bal(balance);
    // A balance without a figure is stored as it is; there is no sign to take off or turn round.
    value = FieldValue::Of(balance.HasFigure() ? WithStoredSign(balance, field.format) : balance);
    return true;
}

// --- Dates and hours ---

Util::TString DateToText(const Source& source, const FormObjTag&) {
    return DateToString(*static_cast<const DateType32*>(source.value));
}
// Whoever enters what has lain for some months, as old books, works in the days of the date that stands
// there.
bool DateFromText(const char* text, const Source& present, const FormObjTag&, FieldValue& value) {
    const DateType32 today = GetSystemDate(), before = *static_cast<const DateType32*>(present.value);
    // A field that stands three months back passes both tests and its date helps to complete what
    // is typed. One from two years ago, or one in the future, fails, and today serves instead.
    const bool isBacklog = before < today && before > SameDayLastYear(today);
    DateType32 date;
    // An emptied field skips the parsing and gives the date as it is constructed.
    if (*text && !StringToDate(text, &date, isBacklog ? before : today)) return false;
    value = FieldValue::Of(date);
    return true;
}

constexpr int32_t kMinutesPerHour = 60;

Util::TString HoursToText(const Source& source, const FormObjTag&) {
    int32_t minutes = static_cast<const TimeType*>(source.value)->minutes;
    if (minutes == 0) return Util::TString();
    Util::TString text;
    // The sign is written apart from the hours, because -30 minutes have 0 whole hours and would
    // lose it: they become "-0:30", and -90 become "-1:30".
    text.Format("%s%d:%02d", minutes < 0 ? "-" : "", std::abs(minutes) / kMinutesPerHour,
                std::abs(minutes) % kMinutesPerHour);
    return text;
}
// "8:30", "8.5" or "8"
bool HoursFromText(const char* text, const Source&, const FormObjTag&, FieldValue& value) {
    TimeType time;
    if (const char* colon = std::strchr(text, ':')) {
        int32_t hours = 0, minutes = 0;
        const char* end = text + std::strlen(text);
        // Both numbers must end where their part of the text ends, so "8:3x" is refused, and so is
        // "8:75". An empty part leaves its 0: ":30" is half an hour.
        bool isRead = std::from_chars(text, colon, hours).ptr == colon &&
                      std::from_chars(colon + 1, end, minutes).ptr == end && minutes < kMinutesPerHour;
        // from_chars reads a minus sign, so "-1:30" gets this far and has to be refused here.
        if (!isRead || hours < 0 || minutes < 0) return false;
        time.minutes = hours * kMinutesPerHour + minutes;
    } else {
        NumberText number = ReadNumberText(text);
        if (number.kind == NumberText::kUnreadable || number.isPercent) return false;
        // The raw number counts hundred-thousandths: "8.5" is 850,000, times 60 and divided by
        // 100,000 gives 510 minutes. It is rounded to the minute, so "0.33", which is 19.8,
        // becomes 20.
        time.minutes = int32_t(std::llround(double(number.raw) * kMinutesPerHour / 100'000));
    }
    value = FieldValue::Of(time);
    return true;
}

// --- Numbers ---

int32_t ReadInteger(const void* value, int32_t size) {
    // One byte is read without a sign, two and four with one. Whatever isn't of size 1 or 2 is
    // read as four bytes.
    switch (size) {
        case 1:
            return *static_cast<const uint8_t*>(value);
        case 2:
            return *static_cast<const int16_t*>(value);
        default:
            return *static_cast<const int32_t*>(value);
    }
}
FieldValue IntegerOfSize(int32_t number, int32_t size) {
    // The counterpart of ReadInteger. The value must be as wide as its variable, since Store
    // copies by the variable's size. The casts cut silently, so a typed number has its range
    // checked before it comes here.
    switch (size) {
        case 1:
            return FieldValue::Of(uint8_t(number));
        case 2:
            return FieldValue::Of(int16_t(number));
        default:
            return FieldValue::Of(number);
    }
}

// A rate keeps every digit that was typed: its text is the shortest that reads back to it. It has thousands
// only with a point behind them: "1,125" is the rate of somebody who writes the point so.
Util::TString RateToText(float rate) {
    // Large enough for a float without an exponent, whose longest texts stay below 50 characters;
    // one byte is kept back for the zero at the end.
    char text[64];
    char* end = std::to_chars(text, text + sizeof text - 1, rate, std::chars_format::fixed).ptr;
    *end = 0;
    // to_chars writes a point whatever the region, so it is exchanged afterwards.
    std::replace(text, end, '.', GetRegionalFormat().decimalSeparator);
    return Util::TString(text);
}
bool RateFromText(std::string text, float& rate) {
    const RegionalFormat& format = GetRegionalFormat();
    std::erase(text, ' ');
    // With a point for decimals and a comma for thousands, "1,125.5" loses its comma and reads as
    // 1125.5. "1,125" keeps it, from_chars stops there, and the text is refused instead of
    // becoming 1125.
    if (text.find(format.decimalSeparator) != std::string::npos) std::erase(text, format.groupingSeparator);
    // from_chars knows the point alone, so the region's separator is exchanged before it reads.
    std::replace(text.begin(), text.end(), format.decimalSeparator, '.');
    const char* end = text.data() + text.size();
    auto [last, error] = std::from_chars(text.data(), end, rate);
    // from_chars also accepts words such as "inf" and "nan", which are no rates; the last test
    // refuses them.
    return error == std::errc() && last == end && std::isfinite(rate);
}

Util::TString NumberToText(const Source& source, const FormObjTag& field) {
    // A rate goes its own way before the blank for zero is considered, so a rate of 0 is shown as
    // "0".
    if (source.type == BoundType::kFloat) return RateToText(*static_cast<const float*>(source.value));
    int32_t number = ReadInteger(source.value, source.size);
    if (number == 0 && (field.format & kFormatZeroBlank)) return Util::TString();
    return Util::TString(std::to_string(number).c_str());
}
bool NumberFromText(const char* text, const Source& wanted, const FormObjTag&, FieldValue& value) {
    NumberText number = ReadNumberText(text);
    if (number.kind == NumberText::kUnreadable || number.isPercent) return false;
    if (wanted.type == BoundType::kFloat) {
        float rate = 0;
        // An emptied field gives the rate 0.
        if (*text && !RateFromText(text, rate)) return false;
        value = FieldValue::Of(rate);
        return true;
    }
    constexpr int64_t kOne = 100'000;
    // The largest number that the variable can hold: 255 for one byte, 32,767 for two, and
    // otherwise that of four bytes.
    int64_t whole = number.raw / kOne, most = wanted.size == 1   ? UINT8_MAX
                                              : wanted.size == 2 ? INT16_MAX
                                                                 : INT32_MAX;
    // A remainder means decimals: "2.5" is 250,000 and leaves 50,000, so it is refused and not
    // rounded. 300 is refused for a variable of one byte.
    if (number.raw % kOne != 0 || std::abs(whole) > most) return false;
    value = IntegerOfSize(int32_t(whole), wanted.size);
    return true;
}

// A tick is no text; "Yes" and "No" serve those who cannot see it.
Util::TString CheckToText(const Source& source, const FormObjTag&) {
    return Util::TString(ReadInteger(source.value, source.size) ? "Yes" : "No");
}
bool CheckFromText(const char* text, const Source& wanted, const FormObjTag&, FieldValue& value) {
    bool isYes = Util::CompareStrings(text, "Yes") == Util::kEqual;
    // An empty text is neither of the two and is refused, so an emptied field doesn't turn into
    // "No".
    if (!isYes && Util::CompareStrings(text, "No") != Util::kEqual) return false;
    value = IntegerOfSize(isYes, wanted.size);
    return true;
}

// --- Records of the company's lists ---

const CAbstractEdListElement& ElementOf(const Source& source) {
    return *static_cast<const CAbstractEdListElement*>(source.value);
}

Util::TString ElementToText(const Source& source, const FormObjTag& field) {
    const CAbstractEdListElement& element = ElementOf(source);
    // An element that stands for no record shows as an empty field.
    return element.IsValid() ? NameIn(field, element) : Util::TString();
}
bool ElementFromText(const char* text, const Source& wanted, const FormObjTag& field, FieldValue& value) {
    // The list is known from the element that is bound now. Without one there is nowhere to look,
    // and the text can't be read.
    EdListTag* list = wanted.value ? ElementOf(wanted).GetList() : nullptr;
    if (!list) return false;
    std::shared_ptr<CAbstractEdListElement> element;
    // strspn counts the leading blanks; if the end of the text follows them, nothing was named and
    // the field gets an element with the number 0.
    if (!text[std::strspn(text, " ")]) {  // blanks name nobody
        element.reset(EdListInstantiateClass(list, 0));
    } else {
        element = FindOffered(field, list, text);
    }
    // A name that isn't found leaves a null element in the value; the false below tells the caller
    // not to use it.
    value = FieldValue(element);
    return element != nullptr;
}

// --- Choices: a number with a text; or a list record by its number ---

int32_t ChosenNumber(const Source& source) {
    // A choice can be bound to a plain number or to a list record; for the latter the record's
    // number is compared with the entries.
    return source.type == BoundType::kRecord ? ElementOf(source).GetRecNum()
                                             : ReadInteger(source.value, source.size);
}
Util::TString ChoiceToText(const Source& source, const FormObjTag& field) {
    return field.pickList ? PickListGetText(field.pickList, int16_t(ChosenNumber(source))) : Util::TString();
}
bool ChoiceFromText(const char* text, const Source& wanted, const FormObjTag& field, FieldValue& value) {
    if (!field.pickList) return false;
    for (const PickListTag::Item& item : field.pickList->items) {
        // An emptied field means the entry that the list names in ifEmptied, if it has one;
        // otherwise the text must be that of an entry.
        const bool isMeant = item.text == text || (!*text && item.value == field.pickList->ifEmptied);
        // A separator line is no choice, even if its text is what was typed.
        if (!isMeant || item.value == kPickSeparator) continue;
        // For a bound record the entry's number is a record number, and the new value is an
        // element of the same list with that number.
        if (wanted.type == BoundType::kRecord) {
            EdListTag* list = ElementOf(wanted).GetList();
            value =
                FieldValue(std::shared_ptr<CAbstractEdListElement>(EdListInstantiateClass(list, item.value)));
        } else {
            value = IntegerOfSize(item.value, wanted.size);
        }
        return true;
    }
    return false;
}

constexpr uint32_t kTexts = kTypes<BoundType::kString, BoundType::kCharacters>,
                   kAmounts = kTypes<BoundType::kAmount>, kDates = kTypes<BoundType::kDate>,
                   kWholes = kTypes<BoundType::kWhole>, kRecords = kTypes<BoundType::kRecord>,
                   kNumbers = kTypes<BoundType::kWhole, BoundType::kFloat>;

// The last flag marks the kinds that are shown and not typed. They share their functions with the
// typed ones, so a value looks the same in both.
constexpr Conversion kText{&TextToText, &TextFromText, kTexts, kTextNotUsableHere},
    kCustom{&TextToText, &CustomFromText, kTexts, kTextNotAsDefined},
    kTextShown{&TextToText, &TextFromText, kTexts, kTextNotUsableHere, true},
    kLink{&LinkToText, &TextFromText, kTypes<BoundType::kOther>, kTextNotUsableHere, true},
    kBalance{&BalanceToText, &BalanceFromText, kAmounts, kTextNoAmount},
    kQuantity{&BalanceToText, &BalanceFromText, kAmounts, kTextNoQuantity},
    kBalanceShown{&BalanceToText, &BalanceFromText, kAmounts, kTextNoAmount, true},
    kDate{&DateToText, &DateFromText, kDates, kTextNoDate},
    kDateShown{&DateToText, &DateFromText, kDates, kTextNoDate, true},
    kNumber{&NumberToText, &NumberFromText, kNumbers, kTextNoNumber},
    kCountShown{&NumberToText, &NumberFromText, kNumbers, kTextNoNumber, true},
    kCheck{&CheckToText, &CheckFromText, kWholes, kTextNotInList},
    kHours{&HoursToText, &HoursFromText, kTypes<BoundType::kHours>, kTextNoHours},
    kElement{&ElementToText, &ElementFromText, kRecords, kTextNotInList},
    kElementShown{&ElementToText, &ElementFromText, kRecords, kTextNotInList, true},
    kChoice{&ChoiceToText, &ChoiceFromText, kWholes | kRecords, kTextNotInList},
    kRadio{&NumberToText, &NumberFromText, kWholes, kTextNotInList},
    kChosenRow{&NumberToText, &NumberFromText, kWholes, kTextNotInList};

// A kind that is missing here has no conversion: its text is empty, typed text is refused, and
// FitsKind fails as soon as a value is bound to it. A new kind of field that has a value therefore
// needs a row.
const std::map<int16_t, Conversion> kConversions{
    {kFieldText, kText},
    {kFieldString, kText},
    {kFieldCheck, kCheck},
    {kFieldDate, kDate},
    {kFieldNumber, kNumber},
    {kFieldTable, kTextShown},  // in a footer
    {kFieldAmount, kBalance},
    {kFieldAmountShown, kBalanceShown},
    {kFieldCountShown, kCountShown},
    {kFieldQuantity, kQuantity},
    {kFieldQuantityShown, kBalanceShown},
    {kFieldList, kChosenRow},
    {kFieldDateShown, kDateShown},
    {kFieldRadio, kRadio},
    {kFieldMessage, kText},
    {kFieldPickList, kChoice},
    {kFieldLayoutChoice, kChoice},
    {kFieldDocNumShown, kTextShown},
    {kFieldCheckColumn, kCheck},
    {kFieldHours, kHours},
    {kFieldLongText, kText},
    {kFieldCellText, kText},
    {kFieldAddress, kText},
    {kFieldTextShown, kTextShown},
    {kFieldElement, kElement},
    {kFieldElementShown, kElementShown},
    {kFieldUnitPrice, kBalance},
    {kFieldDocNum, kText},
    {kFieldDocNumShown2, kTextShown},
    {kFieldAddress2, kText},
    {kFieldCustom, kCustom},
    {kFieldComboText, kText},
    {kFieldElementAdd, kElement},
    {kFieldQuantityUnit, kQuantity},
    {kFieldMessageLine, kTextShown},
    {kFieldLink, kLink},
};

const Conversion* ConversionOf(int16_t kind) {
    auto row = kConversions.find(kind);
    return row == kConversions.end() ? nullptr : &row->second;
}

}  // namespace

// --- A new value ---

FieldValue FieldValue::Bytes(const void* value, size_t size) {
    // Copies the bytes, so the value doesn't depend on the source after the call.
    auto* bytes = static_cast<const unsigned char*>(value);
    FieldValue result;
    result.m_value = std::vector<unsigned char>(bytes, bytes + size);
    return result;
}

const void* FieldValue::Address() const {
    // The address of the text object and not of its characters, since Store casts it back to a
    // Util::TString.
    if (auto* text = std::get_if<Util::TString>(&m_value)) return text;
    if (auto* bytes = std::get_if<std::vector<unsigned char>>(&m_value)) return bytes->data();
    // A binder takes a record of its own class, whose address this is.
    return GetElement() ? dynamic_cast<const void*>(GetElement()) : nullptr;
}

CAbstractEdListElement* FieldValue::GetElement() const {
    auto* element = std::get_if<std::shared_ptr<CAbstractEdListElement>>(&m_value);
    return element ? element->get() : nullptr;
}

// --- The value behind a field ---

int32_t BoundValue::GetSize() const {
    // A binder, where there is one, goes before the variable, here as in the other methods.
    return m_place.binder ? m_place.binder->GetValueSize() : m_place.size;
}
BoundType BoundValue::GetType() const {
    return m_place.binder ? m_place.binder->GetValueType() : m_place.type;
}

bool BoundValue::FitsKind() const {
    const Conversion* conversion = ConversionOf(m_kind);
    // A field without a value fits any kind, even one without a conversion.
    return !IsBound() || (conversion && (conversion->types & (1u << int(GetType()))));
}

void BoundValue::Use(const std::function<void(const void*)>& use) const {
    // The value is lent for the length of the call, so callers copy out what they need. With
    // neither binder nor variable `use` isn't called, and whatever the caller set beforehand
    // stands.
    if (m_place.binder) {
        m_place.binder->GetVoidStar(use);
    } else if (m_place.variable) {
        use(m_place.variable);
    }
}

bool IsShownKind(int16_t kind) {
    const Conversion* conversion = ConversionOf(kind);
    return conversion && conversion->isShownOnly;
}
bool IsTextKind(int16_t kind) {
    const Conversion* conversion = ConversionOf(kind);
    // Asks for exactly the two text types, which leaves out links, as their values are of another
    // type.
    return conversion && conversion->types == kTexts && !conversion->isShownOnly;
}
bool IsFigureKind(int16_t kind) {
    const Conversion* conversion = ConversionOf(kind);
    // Quantities and prices count as figures too, because their conversions also hold amounts.
    return conversion && conversion->types == kAmounts && !conversion->isShownOnly;
}
bool BoundValue::IsReadOnly() const {
    return IsShownKind(m_kind) || (m_place.binder && m_place.binder->IsReadOnly());
}

Util::TString BoundValue::GetText(const FormObjTag& field) const {
    Util::TString text;
    const Conversion* conversion = ConversionOf(m_kind);
    if (!conversion) return text;
    // An unbound field never gets into this call and shows an empty text.
    Use([&](const void* value) { text = conversion->toText({value, GetSize(), GetType()}, field); });
    return text;
}

int32_t BoundValue::GetMostCharacters() const {
    const Conversion* conversion = ConversionOf(m_kind);
    // Comparing the function picks out the kinds with plain texts; a link has one of its own. 0
    // stands for no limit.
    if (!conversion || conversion->toText != &TextToText) return 0;
    // One byte belongs to the zero at the end: 21 bytes hold 20 characters.
    if (GetType() == BoundType::kCharacters) return std::max(GetSize() - 1, 0);
    // A binder sets a limit by being a LimitedText as well; for a plain variable the pointer is
    // null and so is the result of the cast.
    const auto* limited = dynamic_cast<const LimitedText*>(m_place.binder);
    return limited ? limited->GetMostCharacters() : 0;
}

Util::TString BoundValue::Keep(const char* typed) const {
    const int32_t most = GetMostCharacters();
    if (most == 0) return typed;
    // Cut by characters first and by bytes after that. With a limit of 20, twenty letters of two
    // bytes each pass the first cut with 40 bytes, and a field of fixed size needs the second.
    const std::string kept = FirstCharacters(typed, size_t(most));
    // What has a fixed size counts bytes.
    const size_t bytes = GetType() == BoundType::kCharacters ? size_t(most) : kept.size();
    return kept.substr(0, Util::LengthWithin(kept.c_str(), bytes)).c_str();
}

int32_t BoundValue::GetComplaint() const {
    const Conversion* conversion = ConversionOf(m_kind);
    return conversion ? conversion->complaint : kTextNotUsableHere;
}

bool BoundValue::ReadText(const char* text, const FormObjTag& field, FieldValue& value) const {
    const Conversion* conversion = ConversionOf(m_kind);
    if (!conversion) return false;
    bool isRead = false;
    auto read = [&](const void* present) {
        isRead = conversion->fromText(text, {present, GetSize(), GetType()}, field, value);
    };
    // Text can be read without a bound value too; the conversion then gets a null address with the
    // size and type of the empty place.
    if (IsBound()) {
        Use(read);
    } else {
        read(nullptr);
    }
    return isRead;
}

int32_t BoundValue::GetNumber() const {
    // Stays 0 when nothing is bound.
    int32_t number = 0;
    Use([&](const void* value) { number = ChosenNumber({value, GetSize(), GetType()}); });
    return number;
}
FieldValue BoundValue::FromNumber(int32_t number) const {
    return IntegerOfSize(number, GetSize());
}

HRESULT BoundValue::Validate(const FieldValue& value) const {
    // A plain variable has no rules of its own; what its kind demands was tested when the text was
    // read.
    return m_place.binder ? m_place.binder->ValidateVoidStar(value.Address()) : kOk;
}

HRESULT BoundValue::Store(const FieldValue& value, CBFunctor0 except) const {
    if (m_place.binder) return m_place.binder->SetVoidStar(value.Address(), except);
    if (!m_place.variable) return kOk;
    // A record is assigned as an object, because copying its bytes would go past its own
    // bookkeeping. The value must hold an element, as it does after ReadText has answered true.
    if (GetType() == BoundType::kRecord) {
        // The assignment of the base takes over the record of the same list.
        *static_cast<CAbstractEdListElement*>(m_place.variable) = *value.GetElement();
    } else if (GetType() == BoundType::kString) {
        *static_cast<Util::TString*>(m_place.variable) = *static_cast<const Util::TString*>(value.Address());
    } else {
        // Relies on the value being as large as the variable, which IntegerOfSize and TextFromText
        // see to.
        std::memcpy(m_place.variable, value.Address(), size_t(GetSize()));
    }
    return kOk;
}

void BoundValue::Confirm() const {
    if (!m_place.binder || m_place.binder->IsReadOnly()) return;
    // Writes the present value back unchanged, so that the binder's setter runs as if it had been
    // entered. A binder that is read-only was turned away above.
    m_place.binder->GetVoidStar([this](const void* value) { m_place.binder->SetVoidStar(value, {}); });
}

void BoundValue::Advise(CBFunctor0 changed) const {
    // A plain variable can't tell of its changes; whoever changes one has to see to the field
    // himself.
    if (m_place.binder) m_place.binder->Advise(changed);
}
void BoundValue::Unadvise(CBFunctor0 changed) const {
    // Takes the functor that was given to Advise, by which the binder can tell whom to drop.
    if (m_place.binder) m_place.binder->Unadvise(changed);
}
