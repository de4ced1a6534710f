#pragma once
// The host's windows that add and edit a record, modal, one for every list: they show the fields that the
// layout of the record type names. And the question whether a name that was typed into a field should be
// added.

#include "host/books/recordelements/edlist.h"
#include "host/ground/base/system.h"

struct FormObjTag;

// One for a group of look-ups, whose questions belong together.
struct EdListAddNewMiscData {};

// True: saved, and `element` is the record. For accounts the view is the type + 1; `data` of a memorised
// transaction is its edit record.
bool EdListSetupItem(CAbstractEdListElement& element, EdListTag* list, int16_t view, HWND owner,
                     const char* name, void* data, const EdListAddNewMiscData& group);

// Edits the record; null: a new one.
bool EdListDoEdit(EdListTag* list, int16_t view, CAbstractEdListElement* element,
                  CAbstractEdListElement* parent = nullptr, HWND owner = nullptr, int32_t one = 1,
                  int32_t zero = 0, int32_t zero2 = 0, const char* name = nullptr);

// The same from the window of the list, where one may follow the other.
bool EdListEditInList(EdListTag* list, int16_t view, CAbstractEdListElement* element, HWND owner,
                      bool& wantsNext);

// Only what the layout shows of it.
bool EdListEditPart(CAbstractEdListElement& element, int16_t layout, HWND owner);

// Asks whether to add the name that was typed, adds it and puts it into the field. 1: added.
int32_t EdListMaybeAddNewItem(FormObjTag* field, EdListTag* list, int32_t zero, int16_t view, HWND owner,
                              const char* name, CAbstractEdListElement* parent, EdListAddNewMiscData& group);
// The same without a field: for a new item typed into a line, or a name that came from outside.
int32_t EdListMaybeAddNewItem(CAbstractEdListElement& newElement, const char* name, HWND owner,
                              EdListAddNewMiscData& group, int16_t view = 0);

void EdListTellNotSaved(const CAbstractEdListElement& element);  // why its last Save answered false

bool EdListAskAndDelete(CAbstractEdListElement& element);  // tells why not

// Where his direct deposits go. The caller holds the write lock. True: he was saved.
bool EditVendorDirectDeposit(CAbstractEdListElement& vendor, FormWinTag* parent);
