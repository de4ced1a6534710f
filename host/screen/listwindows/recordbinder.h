#pragma once
// A stored field of a record, as the form engine reads and writes it.

#include "host/books/recordelements/edlist.h"
#include "host/ground/base/fobinder.h"
#include "host/screen/screenengine/boundvalue.h"
#include "host/screen/screenengine/combobox.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/picklist.h"

class RecordBinder : public FOBinderVoidStar, public LimitedText {
  public:
    // The record outlives the binder. With `isOfTop` one that stands below others has what the one at the top
    // has, and takes nothing else: the terms of a job are its customer's.
    RecordBinder(CAbstractEdListElement& record, const EdListField& field, bool isOfTop = false)
        : m_record(record), m_field(field), m_isOfTop(isOfTop) {}

    void GetVoidStar(const std::function<void(const void*)>& use) const override;
    int32_t GetValueSize() const override;
    BoundType GetValueType() const override;
    int32_t GetMostCharacters() const override;
    HRESULT SetVoidStar(const void* value, CBFunctor0 except) override;
    HRESULT ValidateVoidStar(const void*) override { return kOk; }
    bool IsReadOnly() const override { return m_isOfTop && m_record.HasAParent(); }
    void Advise(CBFunctor0) override {}  // the window reads all fields again after each change
    void Unadvise(CBFunctor0) override {}

  private:
    std::shared_ptr<const EdListRow> TopRow() const;

    CAbstractEdListElement& m_record;
    const EdListField& m_field;
    const bool m_isOfTop;
};

// "address": the fields of its lines, "address1" to "address5".
std::vector<const EdListField*> LinesOfAddress(const EdListFields& fields, const std::string& column);

// An address: one box for all its lines.
class AddressBinder : public FOBinderVoidStar {
  public:
    AddressBinder(CAbstractEdListElement& record, const std::string& column)
        : m_record(record), m_lines(LinesOfAddress(record.GetList()->Definition().fields, column)) {}

    void GetVoidStar(const std::function<void(const void*)>& use) const override;
    int32_t GetValueSize() const override { return sizeof(Util::TString); }
    BoundType GetValueType() const override { return BoundType::kString; }
    HRESULT SetVoidStar(const void* value, CBFunctor0 except) override;
    HRESULT ValidateVoidStar(const void* value) override;
    bool IsReadOnly() const override { return false; }
    void Advise(CBFunctor0) override {}
    void Unadvise(CBFunctor0) override {}

  private:
    CAbstractEdListElement& m_record;
    std::vector<const EdListField*> m_lines;
};

void TellAddressTooLong(HRESULT refusal);  // of another refusal nothing

// What belongs to currencies, account numbers, taxes, units and the like is there when the company uses them.
bool IsFieldUsed(const EdListTag& list, const EdListField& field);

// What the stored fields that a resource names are for the form engine. It keeps their choices.
//
//   object { id 1  type field  title "Type"  column type  choices 5001 }
//
// One with `address 1` takes the fields of all lines. One with `unchanged 1` is a text that can't be edited
// there; `view 2` limits a field of records to that view; `price 1` shows a quantity as a price; `own 1` is
// the first field that the company defined for its items.
class ShownFields {
  public:
    struct Shown {
        const EdListField* field = nullptr;  // null: the resource names none
        FieldKind kind = kFieldTextShown;
        FieldEntry::Extra extra;
    };
    Shown Find(const EdListFields& fields, const ResourceNode& object);

  private:
    struct FreePickList {
        void operator()(PickListTag* list) const { PickListDelete(list); }
    };
    std::vector<std::unique_ptr<PickListTag, FreePickList>> m_choices;
    std::vector<std::unique_ptr<ComboBox>> m_ownFields;
};
