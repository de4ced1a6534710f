#include "host/screen/screenengine/combobox.h"

#include <algorithm>

#include "host/ground/baseruntime/text.h"

namespace {
constexpr const char* kAddNewText = "< Add New >";
constexpr const char* kSeparatorText = "-";
constexpr int32_t kNoId = -1, kAddNewId = -2;  // of the entries that the box itself puts first
constexpr size_t kLongestName = 256;
constexpr int32_t kOwnEntries = 2;  // "< Add New >" and its separator

bool StartsWith(const char* text, const char* start) {
    return *start && Util::FindString(text, start, 0, Util::kIgnoreCase) == text;
}
}  // namespace

ComboBox::ComboBox(int addNew) : m_hasAddNew(addNew != 0) {}

bool ComboBox::OnSelListElementChosen(int32_t index, FormObjTag*) {
    OnSetCurrentSelectionId(GetNthItemID(index));
    if (ComboBoxVisitor* visitor = GetVisitor()) visitor->OnSelListElementChosen(this);
    return false;
}

int32_t ComboBox::FirstOwnItem() const {
    return m_hasAddNew ? kOwnEntries : 0;
}

int32_t ComboBox::GetNthItemID(int32_t n) {
    if (m_hasAddNew && n == 0) return kAddNewId;
    n -= FirstOwnItem();
    return n < 0 || n >= int32_t(m_items.size()) ? kNoId : m_items[size_t(n)].id;
}

int32_t ComboBox::IDToItem(int32_t id) {
    auto item =
        std::find_if(m_items.begin(), m_items.end(), [id](const Item& each) { return each.id == id; });
    return item == m_items.end() ? -1 : int32_t(item - m_items.begin()) + FirstOwnItem();
}

int32_t ComboBox::GetItemCount() {
    return int32_t(m_items.size()) + FirstOwnItem();
}

int32_t ComboBox::OnSearch(const char* text, int exact) {
    for (const Item& item : m_items) {
        if (item.text == kSeparatorText) continue;
        if (exact ? item.text == text : StartsWith(item.text, text)) return item.id;
    }
    return kNoId;
}

bool ComboBox::OnAddNewItem(char*) {
    return false;
}

bool ComboBox::OnSetCurrentSelectionId(int32_t id) {
    Util::TString text;
    if (id != kNoId && !GetItemText(id, text)) return false;
    SetCurrentSelectionText(text);
    m_selectedId = id;
    return true;
}

void ComboBox::OnGetNthItemText(int32_t n, Util::TString& text) {
    if (m_hasAddNew && n < kOwnEntries) {
        text = n == 0 ? kAddNewText : kSeparatorText;
        return;
    }
    n -= FirstOwnItem();
    if (n >= 0 && n < int32_t(m_items.size())) text = m_items[size_t(n)].text;
}

void ComboBox::OnGetNthItemDisplayText(int32_t n, Util::TString& text) {
    OnGetNthItemText(n, text);
}

Util::TString ComboBox::OnHandleText(Util::TString typed, int32_t) {
    return typed;
}

void ComboBox::SetVisitor(ComboBoxVisitor* visitor, const char*) {
    m_visitor = visitor;
}

void ComboBox::AddItem(int32_t id, const Util::TString& text) {
    m_items.push_back({id, text});
}

void ComboBox::DeleteItem(int32_t id) {
    std::erase_if(m_items, [id](const Item& item) { return item.id == id; });
}

void ComboBox::Clear() {
    m_items.clear();
}

void ComboBox::SortAlphabetically(int descending) {
    std::stable_sort(m_items.begin(), m_items.end(), [descending](const Item& a, const Item& b) {
        const int order = Util::CompareStrings(a.text, b.text);
        return descending ? order > 0 : order < 0;
    });
}

bool ComboBox::GetItemText(int32_t id, Util::TString& text) {
    for (const Item& item : m_items) {
        if (item.id != id) continue;
        text = item.text;
        return true;
    }
    return false;
}

void ComboBox::SetCurrentSelectionText(const char* text) {
    m_previousText = m_selectedText;
    m_selectedText = text;
    m_selectedId = OnSearch(text, 1);
}

void ComboBox::SetInitialState() {
    m_selectedId = kNoId;
    m_selectedText.Clear();
    m_previousText.Clear();
}

bool ComboBox::TakeTypedText(Util::TString& text) {
    text = OnHandleText(text, 0);
    const int32_t known = OnSearch(text, 1);
    if (known != kNoId) return GetItemText(known, text) && OnSetCurrentSelectionId(known);
    if (!text.IsEmpty() && AddNew(text)) return true;
    SetCurrentSelectionText(text);
    return text.IsEmpty() || AllowDirtyText();
}

bool ComboBox::AddNew(Util::TString& text) {
    char name[kLongestName];
    Util::CopyText(name, text);
    const bool isMine = OnAddNewItem(name);
    if (isMine && OnSearch(name, 1) == kNoId) AddItem(GetFreeId(), name);
    const int32_t added = OnSearch(name, 1);  // else the form has added it, or nobody
    if (added == kNoId || !*name) return false;
    text = name;
    return OnSetCurrentSelectionId(added);
}

int32_t ComboBox::GetFreeId() const {
    int32_t free = 0;
    for (const Item& item : m_items) free = std::max(free, item.id + 1);
    return free;
}
