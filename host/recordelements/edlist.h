#pragma once
// The lists of the company: finding records by name or number, their order, and changes as a group. A list is
// read from the company file when first asked and then answers from memory; what other programs change comes
// in by itself.

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "host/recordelements/edlistelement.h"

// Says how a record type becomes a list; given once, when the program is loaded.
struct EdListDefinition {
    int16_t number;      // EdListNumber
    const char* table;   // in the company file
    const char* title;   // "Accounts"
    const char* single;  // "account"
    const EdListFields& fields;
    CAbstractEdListElement* (*make)(int32_t recNum, FeatureType feature);

    // What only some lists have.
    const EdListField* type = nullptr;  // the field that gives the view: view = type + 1
    bool (*typeInGroup)(int32_t type,
                        int32_t group) = nullptr;  // also whether a wider view - 1 holds the type
    const EdListField* sortField = nullptr;        // records of one level stand by this, then by name
    std::vector<const char*> indexes = {};         // columns by which the company file is asked
};

class EdListTag {
  public:
    explicit EdListTag(EdListDefinition definition);
    ~EdListTag();
    EdListTag(const EdListTag&) = delete;
    EdListTag& operator=(const EdListTag&) = delete;

    int32_t GetFileCount() const;                   // not below the highest record number
    int16_t GetCustomFieldID(int32_t index) const;  // -1: not defined

    const EdListDefinition& Definition() const { return m_definition; }
    std::shared_ptr<const EdListRow> Row(int32_t recNum) const;  // null for an unknown or deleted record
    int16_t ViewOf(const EdListRow& row) const;
    bool IsInView(const EdListRow& row, int16_t view) const;
    const std::vector<int32_t>& Order() const;   // all records, a parent before its children
    int32_t Position(int32_t recNum) const;      // in that order; -1: not listed
    int32_t FindByName(const char* text) const;  // plain or qualified name; 0 none
    std::vector<int32_t> WithDescendants(int32_t recNum) const;

  private:
    friend class CAbstractEdListElement;
    struct Content;
    Content& Loaded() const;

    EdListDefinition m_definition;
    std::unique_ptr<Content> m_content;
};

EdListTag* EdListTypeToList(int16_t listType);  // null when there is none
const std::vector<EdListTag*>& AllEdLists();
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
