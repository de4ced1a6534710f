#pragma once
// The fields in the window of a record. They follow its type: which of them are there, what they offer, and
// what a record that becomes another takes over from the type that it is now.
//
// Each object for data in the layout names its column. It may also say:
//
//   types "1 2"       the types of records that have it; without, all
//   below 1           only records that stand below another one have it; below 0: only the others
//   top 1             records below another one show what the one at the top has
//   needs has_numbers grey while that box is off
//   switch GROUP      there while that group of the settings file is enabled
//   offers "10 13"    of a field of records: only these types
//   percent COLUMN    a figure that may be typed as "10%", where that column is shown, which is then ticked;
//                     `always`: in any case
//   joins 1           of a long text that two change at the same time stays what each of them wrote
//   asks 39           a new record isn't saved without it; the number of the text that says so
//
// A button that `runs` a command, with the record's number at its end, is there for stored records of its
// types.

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "host/screen/listwindows/itemmarkup.h"
#include "host/screen/listwindows/itemtable.h"
#include "host/screen/listwindows/recordbinder.h"

// "1 2": of these types; empty: of any.
bool IsOfTypes(const CAbstractEdListElement& record, const std::string& types);

class RecordFields {
  public:
    RecordFields(CAbstractEdListElement& record, bool isNew) : m_record(record), m_isNew(isNew) {}

    // Before the window is there. `tables` hands on to AnswerTable.
    std::vector<FieldEntry> ListEntries(int16_t layout, TableProc tables);
    int64_t AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);

    void SetUp(FormWinTag* window);
    void Follow(FormWinTag* window);  // the record as it is now
    // By the user, which the rest of the record follows, too.
    void TakeUpChange(FormWinTag* window, const FormObjTag& changed);
    void NoteTyped(const FormObjTag& left);  // also where that is what stood there already
    void NotePercentage(const FormObjTag* figure, const void* typed);
    void TakeBarcode(FormWinTag* window, const char* code);
    void Click(FormWinTag* window, const FormObjTag& button);

    int16_t Name() const;  // 0: the layout hasn't got it
    // The name. Above it stands the type, where a letter would make something else of the record; only who
    // has given a new one its name already begins there.
    int16_t First() const;

    // Around the save
    const FormObjTag* FindMissing(FormWinTag* window) const;  // that `asks` for something; null: none
    void ForgetThoseOfOtherTypes();
    bool HaveTablesChanged() const;
    bool StoreTables();  // in the database transaction that stores the record

    // When somebody else has stored the record, which is read again: what the user has changed stays. Answers
    // what the other has put where both have changed the same, a line a field.
    std::string KeepChanges(FormWinTag* window, const EdListRow& mine, const EdListRow& before);
    // The same for a field in which he was typing meanwhile, when that is stored.
    std::string KeepTyped(const FormObjTag& object, const Util::TString& before, const Util::TString& theirs);
    void TakeUpTableNews();
    bool ShowsSame(FormWinTag* window, const EdListRow& a, const EdListRow& b) const;
    std::string WhatOthersPutIntoTables(
        FormWinTag* window) const;  // before that, where both have changed a cell

  private:
    struct Shown {
        int16_t id;
        const EdListField* field;
        std::string types;
        bool isOffered;     // the company uses it
        std::string below;  // "1": only those below another one, "0" only others; empty: all
    };

    const EdListDefinition& List() const { return m_record.GetList()->Definition(); }
    bool IsOffered(const ResourceNode& object, const EdListField& field) const;
    bool Applies(const Shown& object) const;
    bool IsShown(const EdListField* field) const;
    std::vector<const EdListField*> FieldsOf(const Shown& object, const ResourceNode& look) const;
    std::string WhatOthersPut(FormWinTag* window, const EdListRow& mine, const EdListRow& before) const;
    const EdListField* PercentMarkOf(const FormObjTag& figure) const;
    void NameOwnFields(FormWinTag* window);
    void ShowThoseOfType(FormWinTag* window);

    void TakeTypeOfParent();
    void FitToType(FormWinTag* window);
    void FollowName();

    CAbstractEdListElement& m_record;
    const bool m_isNew;
    int16_t m_view = m_record.GetView();      // before the last change
    std::string m_name = m_record.GetName();  // the same
    std::vector<Shown> m_objects;
    ShownFields m_choices;
    std::unique_ptr<ItemMarkup> m_markup;  // of an item
    // Of an item, each with its object, in the order of the layout.
    std::vector<std::pair<int16_t, std::unique_ptr<ItemTable>>> m_tables;
};
