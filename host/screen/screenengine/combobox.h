#pragma once
// The entries of an editable drop-down, in a field or in a cell. The text is what the field stores; ids name
// the entries for the form. A form derives its own class where the entries depend on the line or are added by
// typing.

#include <vector>

#include "host/ground/base/tstring.h"

class ComboBox;
struct FormObjTag;

// Hears of the user's choices.
class ComboBoxVisitor {
  public:
    virtual ~ComboBoxVisitor() = default;
    virtual void OnSelListElementChosen(ComboBox* combo) = 0;
};

class ComboBox {
  public:
    explicit ComboBox(int addNew);  // 1: "< Add New >" and a separator come first and count as entries
    ComboBox(const ComboBox&) = delete;
    ComboBox& operator=(const ComboBox&) = delete;
    virtual ~ComboBox() = default;

    // The user chose an entry. True: the field holds its text already; false: the engine puts the text in.
    virtual bool OnSelListElementChosen(int32_t index, FormObjTag* field);

    virtual int32_t GetNthItemID(int32_t n);
    virtual int32_t IDToItem(int32_t id);                   // -1 none
    virtual int32_t GetItemCount();                         // asked each time the list opens
    virtual int32_t OnSearch(const char* text, int exact);  // id of the first match, -1 none
    virtual bool OnAddNewItem(
        char* text);  // typed text matches none; 256 bytes, in and out; false: nothing added
    virtual bool OnSetCurrentSelectionId(int32_t id);  // -1 none
    virtual void OnGetNthItemText(int32_t n, Util::TString& text);
    virtual void OnGetNthItemDisplayText(int32_t n, Util::TString& text);  // tabs separate columns
    virtual Util::TString OnHandleText(Util::TString typed, int32_t);
    virtual bool OnWantsButton() { return true; }
    virtual bool OnIsQuantity() { return false; }
    virtual bool IsButtonEnabled() { return true; }
    virtual bool AllowDirtyText() { return true; }  // text that matches no entry may stay
    virtual void SetVisitor(ComboBoxVisitor* visitor, const char* operation);
    virtual ComboBoxVisitor* GetVisitor() { return m_visitor; }

    void AddItem(int32_t id, const Util::TString& text);  // "-" draws a separator
    void DeleteItem(int32_t id);
    void Clear();
    void SortAlphabetically(int descending);

    bool GetItemText(int32_t id, Util::TString& text);
    int32_t GetCurrentSelectionId() const { return m_selectedId; }
    Util::TString GetCurrentSelectionText() const { return m_selectedText; }
    Util::TString GetPreviousSelectionText() const { return m_previousText; }
    void SetCurrentSelectionText(const char* text);
    void SetInitialState();  // no selection, no text

    // For the engine: what becomes of a typed text. It is the entry of that name or a new one; `text` is then
    // as the form settled it. False: the box takes no such text.
    bool TakeTypedText(Util::TString& text);
    bool IsAddNew(int32_t n) const { return m_hasAddNew && n == 0; }
    bool AddNew(Util::TString& text);  // no text: the form asks for one

  private:
    struct Item {
        int32_t id;
        Util::TString text;
    };
    int32_t GetFreeId() const;
    int32_t FirstOwnItem() const;  // after "< Add New >" and its separator

    std::vector<Item> m_items;
    bool m_hasAddNew;
    int32_t m_selectedId = -1;
    Util::TString m_selectedText, m_previousText;
    ComboBoxVisitor* m_visitor = nullptr;
};
