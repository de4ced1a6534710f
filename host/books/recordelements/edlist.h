#pragma once
// The lists of the company: finding records by name or number, their order, and changes as a group. A list is
// read from the company file when first asked and then answers from memory; what other programs change comes
// in by itself.

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "host/books/recordelements/edlistelement.h"

// Says how a record type becomes a list; given once, when the program is loaded.
struct EdListDefinition {
    int16_t number;      // EdListNumber
    const char* table;   // in the company file
    const char* title;   // "Accounts"
    const char* single;  // "account"
    const EdListFields& fields;
    CAbstractEdListElement* (*make)(int32_t recNum, FeatureType feature);

    // What only some lists have.
    const EdListField* type = nullptr;                        // gives the view: type + 1
    int32_t types = 0;                                        // how many there are
    bool (*isTypeIn)(int32_t type, int32_t group) = nullptr;  // for views that hold several types
    bool needsMoreThanName = false;                           // no quick adding
    const EdListField* code = nullptr;      // a text that may stand for the name, and sorts before it
    const EdListField* currency = nullptr;  // fixed once the record is used
    const EdListField* barcode = nullptr;   // by which scanners find it; no two records have the same
    const char* addEntry = nullptr;         // of its drop-downs, in place of "< Add New >"
    void (*use)(CAbstractEdListElement& element) = nullptr;  // what "Use" does in the window of the list
    // Of a field that the company has named itself, or not: then it is empty. Null: the layout names it.
    const char* (*titleOf)(const EdListField& field) = nullptr;
    // What a record that a user adds begins with, by its type.
    void (*begin)(CAbstractEdListElement& element) = nullptr;
    // A new one takes what its name says, as "Net 30" does.
    void (*readName)(CAbstractEdListElement& element) = nullptr;
    // After the windows heard of a changed record: what else follows from the change.
    void (*tellMore)(const CAbstractEdListElement& element, const EdListRow& before) = nullptr;
};

// For EdListDefinition::make.
template <class Element>
CAbstractEdListElement* MakeEdListElement(int32_t recNum, FeatureType feature) {
    return new Element(recNum, feature);
}

// A record as it was, null for a new one, and as it is now.
struct EdListRowChange {
    std::shared_ptr<const EdListRow> before, after;
};

class EdListTag {
  public:
    explicit EdListTag(EdListDefinition definition);
    ~EdListTag();
    EdListTag(const EdListTag&) = delete;
    EdListTag& operator=(const EdListTag&) = delete;

    int32_t GetFileCount() const;  // not below the highest record number

    const EdListDefinition& Definition() const { return m_definition; }
    const EdListRow& EmptyRow() const { return m_empty; }
    std::shared_ptr<const EdListRow> Row(int32_t recNum) const;  // null for an unknown or deleted record
    bool IsDeletedNow(int32_t recNum) const;                     // asks the company file, not the memory
    int16_t ViewOf(const EdListRow& row) const;
    bool IsInView(const EdListRow& row, int16_t view) const;
    bool IsTypeIn(int32_t type, int16_t view) const;
    const std::vector<int32_t>& Order() const;                  // all records, a parent before its children
    int32_t Position(int32_t recNum) const;                     // in that order; -1: not listed
    int32_t ViewOffset(int32_t recNum) const;                   // the same among the records of its view
    int32_t FindByName(const char* text) const;                 // plain or qualified name, or code; 0 none
    int32_t FindChild(int32_t parent, const char* name) const;  // of 0: at the top
    int32_t FindByBarcode(const char* code) const;              // 0 none
    // By the beginning of its qualified name: one of just that name, else the first in that order; 0 none.
    int32_t FindBeginningWith(const char* text, const std::function<bool(int32_t recNum)>& suits) const;
    // By the beginning of its own name, as of a job without its customer; 0 none, or several.
    int32_t FindOnlyOneNamed(const char* text, const std::function<bool(int32_t recNum)>& suits) const;
    std::vector<int32_t> WithDescendants(int32_t recNum) const;

    // Takes in what other programs have stored since the list was last read, and tells the windows.
    void Refresh();
    // Writes a record with the values that differ between `before` and `changed`; those that somebody else
    // changed meanwhile stay. Answers the stored row, null when the company file refused.
    std::shared_ptr<const EdListRow> Write(int32_t recNum, const EdListRow* before, const EdListRow& changed);

  private:
    struct Content;
    Content& Loaded() const;  // the rows, read when that is due
    Content& Sorted() const;  // and their order
    std::vector<EdListRowChange> ReadNewRows(Content& content, bool isFirstTime) const;
    void PutRow(Content& content, int32_t recNum, const std::shared_ptr<const EdListRow>& row) const;
    std::string QualifiedText(const EdListRow& row) const;

    EdListDefinition m_definition;
    std::string m_select, m_insert, m_update;  // statements over all columns
    EdListRow m_empty;                         // what an empty record answers
    std::unique_ptr<Content> m_content;
};

// Whoever keeps numbers of list records says whether he has this one: then it cannot be deleted. The fields
// of the lists themselves are looked through without that.
struct EdListUser {
    explicit EdListUser(bool (*isUsing)(const CAbstractEdListElement& element));
};
bool EdListElementIsUsed(const CAbstractEdListElement& element);

EdListTag* EdListTypeToList(int16_t listType);  // null when there is none
const std::vector<EdListTag*>& AllEdLists();
void EnrolEdList(EdListTag* list);  // a list does it itself
Util::TString EdListGetListName(EdListTag* list);
int32_t EdListGetTot(EdListTag* list, int16_t view);            // active records of the view; 0 all
int32_t EdListStringToItem(EdListTag* list, const char* name);  // 0 not found
bool EdListFindDuplicate(EdListTag* list, const char* name, CAbstractEdListElement& out);
// A new object of the list's class, empty for 0 or an unknown number; the caller deletes it.
CAbstractEdListElement* EdListInstantiateClass(EdListTag* list, int32_t recNum,
                                               FeatureType feature = kFeatureOrdinary);

void EdListRefreshList(EdListTag* list, int32_t mode);  // takes in other programs' changes now
void EdListBeginChanges(EdListTag* list);               // many writes: stored together, told at the end
void EdListEndChanges(EdListTag* list, int32_t zero = 0);
void EdListDisableNotification();  // nested; what happens meanwhile is told afterwards
void EdListEnableNotification();

// Position of a record in a criteria drop-down: the fixed entries ("All …", "Selected …") come first.
int32_t EdListCritHowMany(EdListTag* list, int32_t zero = 0);
struct EdListCritTag {
    int32_t choice = 0;  // position: EdListCritHowMany - 1 + record number
    uint8_t rest[20] = {};
};
static_assert(sizeof(EdListCritTag) == 24);
