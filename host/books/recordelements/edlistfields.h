#pragma once
// What the records of a list store. Each record type says its fields in one table, a line a field; the
// columns in the company file, reading, writing and the host's edit window all follow from that line.
//
//   struct TermFields : EdListFields {
//       Number dueDays{this, "due_days"};
//       Percent discount{this, "discount"};
//       Record account{this, "account", kAccntList};
//   };

#include <cstdint>
#include <vector>

#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/baltype.h"

// The numbers of the company's lists.
enum EdListNumber : int16_t {
    kNoList = 0,
    kAccntList = 1,
    kNameList = 2,
    kItemList = 3,
    kClassList = 4,
    kTermList = 6,
    kPayMethList = 11,
    kTemplateList = 17,
    kSalesRepList = 21,
    kPriceLevelList = 23,
    kSalesTaxCodeList = 24,
    kCurrencyList = 40,
    kExchangeRateList = 41,
    kSiteList = 42,
    kUnitList = 43,
    kMTransList = 44,
    kPayItemList = 45,
    kItemFieldList = 46,  // fields that the company defined for its items
    kPriceRuleList = 47,
};

enum class EdListValue : uint8_t { kText, kNumber, kFlag, kMoney, kQuantity, kPercent, kDate, kRecord };

// Windows need not redraw a record of which only fields of kNoWindow have changed.
enum class EdListFieldUse : uint8_t { kWindows, kNoWindow };

class EdListFields;

struct EdListField {
    EdListField(EdListFields* table, const char* columnName, EdListValue valueKind, int16_t listNumber,
                EdListFieldUse fieldUse);
    const char* column;
    EdListValue kind;
    int16_t list;  // kRecord: the list that the number stands in
    EdListFieldUse use;
    uint16_t slot;  // place among the texts or among the numbers of a row
};

template <EdListValue Kind>
struct EdListFieldOf : EdListField {
    EdListFieldOf(EdListFields* table, const char* columnName, EdListFieldUse use = EdListFieldUse::kWindows)
        : EdListField(table, columnName, Kind, kNoList, use) {}
};

class EdListFields {
  public:
    using Text = EdListFieldOf<EdListValue::kText>;
    using Number = EdListFieldOf<EdListValue::kNumber>;
    using Flag = EdListFieldOf<EdListValue::kFlag>;
    using Money = EdListFieldOf<EdListValue::kMoney>;
    using Quantity = EdListFieldOf<EdListValue::kQuantity>;
    using Percent = EdListFieldOf<EdListValue::kPercent>;
    using Date = EdListFieldOf<EdListValue::kDate>;
    struct Record : EdListField {
        Record(EdListFields* table, const char* columnName, int16_t listNumber)
            : EdListField(table, columnName, EdListValue::kRecord, listNumber, EdListFieldUse::kWindows) {}
    };

    EdListFields() = default;
    EdListFields(const EdListFields&) = delete;
    EdListFields& operator=(const EdListFields&) = delete;

    const std::vector<const EdListField*>& All() const { return m_fields; }
    const EdListField* Find(const char* column) const;  // null when there is none
    uint16_t TextCount() const { return m_texts; }
    uint16_t NumberCount() const { return m_numbers; }

  private:
    friend struct EdListField;
    // Above the fields, which enrol themselves here when they are made.
    std::vector<const EdListField*> m_fields;
    uint16_t m_texts = 0, m_numbers = 0;

  public:
    // What every record has.
    Text name{this, "name"};
    Record parent{this, "parent", kNoList};  // of the same list
    Flag hidden{this, "hidden"};             // inactive
    Flag deleted{this, "deleted"};
};

// The values of one record. A stored row never changes: every object of the record shares it, and a save puts
// a new one in its place.
struct EdListRow {
    explicit EdListRow(const EdListFields& fields);
    const char* Text(const EdListField& field) const { return texts[field.slot]; }
    int64_t Number(const EdListField& field) const { return numbers[field.slot]; }
    BalType Balance(const EdListField& field) const;

    static constexpr int64_t kNoFigure = INT64_MIN;  // an amount that was never entered

    int32_t recNum = 0;
    int64_t change = 0;             // number of the write that stored it; later writes have higher ones
    bool changedElsewhere = false;  // that write was another program's
    std::vector<Util::TString> texts;
    std::vector<int64_t> numbers;  // amounts in 1/100,000, dates and records as their numbers
};
