/*
 * Supplies what a field can drop down and turns a chosen entry or a typed name into a value.
 * DropDownOf picks one of four sources: a combo, a pick list, rows of the form's own, or the
 * records of a list. EntriesOf gives the texts and ChooseEntry takes an index into them; the
 * entries are worked out anew for the choice, so both functions of a source must count in the same
 * order. For typed text, NameBeginningWith completes a name, FindOffered looks for a whole one,
 * and ResolveTypedName asks, adds or warns about one that can't simply be taken.
 */
#include "host/screen/screenengine/listentries.h"

#include <algorithm>
#include <cctype>
#include <cstring>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/accntkinds.h"
#include "host/books/commonkit/filters.h"
#include "host/books/recordelements/edlist.h"
#include "host/books/recordelements/leftout.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/listwindows/edlistwindows.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/combobox.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/enginetexts.h"
#include "host/screen/screenengine/iscell.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/picklist.h"
#include "host/screen/screenengine/proposalfilter.h"
#include "host/screen/screenengine/tablerows.h"

namespace {

using ElementPointer = std::shared_ptr<CAbstractEdListElement>;

// Leaves out the proposal filters, which IsProposed asks. Those only thin out what is offered,
// while a record that fails one here doesn't suit the field even when its name is typed in full.
// Without filters both answer true.
bool PassesFilters(const FormObjTag& field, const CAbstractEdListElement& element) {
    return std::all_of(field.filters.begin(), field.filters.end(), [&](const auto& filter) {
        return filter->GetKind() == ProposalFilter::kKind || filter->ElementIn(element);
    });
}

bool IsProposed(const FormObjTag& field, const CAbstractEdListElement& element) {
    return std::ranges::all_of(field.filters, [&](const auto& filter) {
        return filter->GetKind() != ProposalFilter::kKind || filter->ElementIn(element);
    });
}

bool IsOfFieldsType(const FormObjTag& field, EdListTag* list, const CAbstractEdListElement& element) {
    std::shared_ptr<const EdListRow> row = list->Row(element.GetRecNum());
    // A record without a row in the list is of no type. A view of 0 takes records of all types.
    return row && (field.view == 0 || list->IsInView(*row, field.view));
}

// Without regard to whether it is active.
bool SuitsField(const FormObjTag& field, EdListTag* list, const CAbstractEdListElement& element) {
    return element.IsValid() && IsOfFieldsType(field, list, element) && PassesFilters(field, element);
}

ElementPointer NewElement(EdListTag* list, int32_t recNum) {
    return ElementPointer(EdListInstantiateClass(list, recNum));
}

// Stricter than FindOffered: a record that the proposal filters hold back isn't listed, yet can be
// typed.
bool IsOffered(const FormObjTag& field, EdListTag* list, const CAbstractEdListElement& element) {
    return !IsLeftOut(element) && SuitsField(field, list, element) && IsProposed(field, element);
}

std::vector<int32_t> OfferedRecords(const FormObjTag& field, EdListTag* list) {
    std::vector<int32_t> offered;
    // One element is moved from record to record instead of making one for each. Record 0 is only
    // its starting point.
    ElementPointer element = NewElement(list, 0);
    if (!element) return offered;
    // The list's own order decides the index of an entry, which ListEntry counts on.
    for (int32_t recNum : list->Order()) {
        element->SetRecNum(recNum);
        if (IsOffered(field, list, *element)) offered.push_back(recNum);
    }
    return offered;
}

bool MayAddRecords(const FormObjTag& field) {
    return (field.flags & kObjIsListField) && !(field.format & kFormatChoicesOnly);
}

// Of all that the field offers, as the site of its bins; null: they have none in common.
ElementPointer ParentOfOffered(const FormObjTag& field, EdListTag* list) {
    for (const auto& filter : field.filters) {
        // The first filter of this kind decides.
        if (filter->GetKind() == kParentFilter)
            return NewElement(list, static_cast<const ParentFilter&>(*filter).GetParent());
    }
    return nullptr;
}

// Several sites may have a bin of that name.
ElementPointer FindNamed(const FormObjTag& field, EdListTag* list, const char* name) {
    // A name with a colon already says what it stands below. Otherwise "Bin 3" is looked up as
    // "Main:Bin 3" if the field offers only what belongs to "Main".
    const ElementPointer parent = std::strchr(name, ':') ? nullptr : ParentOfOffered(field, list);
    const int32_t recNum = list->FindByName(parent ? Util::TString(parent->GetQualifiedName()) + ":" + name
                                                   : Util::TString(name));
    // Record number 0 means that there is none of that name.
    return recNum ? NewElement(list, recNum) : nullptr;
}

int16_t ViewOfNew(const FormObjTag& field) {
    // A field that asks for the type, or names none for new records, falls back on its own view.
    return field.viewOfNew && !(field.format & kFormatAsksType) ? field.viewOfNew : field.view;
}

void TellQuickAdded(FormObjTag* field, const CAbstractEdListElement& element) {
    SendEvent(field, kFormQuickAdded, element.GetRecNum(), element.GetEdListType());
}

FieldValue AddTypedName(FormObjTag* field, EdListTag* list, const char* name) {
    EdListAddNewMiscData group;
    HWND window = field->manager->window ? field->manager->window->handle : nullptr;
    const ElementPointer parent = ParentOfOffered(*field, list);
    // Only the answer 1 means that a record was added. Otherwise the field gets an empty value.
    if (EdListMaybeAddNewItem(field, list, 0, ViewOfNew(*field), window, name, parent.get(), group) != 1)
        return {};
    // The name may have been changed in the window that adds it, and stands in the field now.
    ElementPointer added = FindOffered(*field, list, field->isTyping ? field->typed.c_str() : name);
    // The new record may still not suit the field, for instance by its type. Then the value is
    // empty and the form isn't told.
    if (!added) return {};
    TellQuickAdded(field, *added);
    return added;
}

FieldValue AddNewRecord(FormObjTag* field, EdListTag* list) {
    ElementPointer element = NewElement(list, 0);
    HWND window = field->manager->window ? field->manager->window->handle : nullptr;
    bool isAdded = element && EdListSetupItem(*element, list, ViewOfNew(*field), window, "", nullptr, {});
    if (!isAdded) return {};
    TellQuickAdded(field, *element);
    // ChooseEntry compares this text with the one shown to decide whether there is something to
    // store.
    field->typed = NameIn(*field, *element);
    return element;
}

// --- The entries of each sort of drop-down. Choosing one puts its text into the field and answers its value.
// ---

// Items of a table whose form takes many of them at once.
bool MayAddSeveral(const FormObjTag& field, EdListTag* list) {
    if (!IsCell(field)) return false;
    // An element is made only to learn which list this is.
    ElementPointer element = NewElement(list, 0);
    return element && element->GetEdListType() == kItemList &&
           SendEvent(field.table->object, kFormMayAddItems) == 1;
}
bool IsAddSeveral(const FormObjTag& field, int32_t entry) {
    // This entry stands right behind the one for a new record: index 1 if the field has that one,
    // index 0 if not.
    EdListTag* list = ListOf(field);
    return list && entry == int32_t(MayAddRecords(field)) && MayAddSeveral(field, list);
}

std::vector<Util::TString> ListEntries(FormObjTag* field) {
    std::vector<Util::TString> entries;
    EdListTag* list = ListOf(*field);
    if (!list) return entries;
    const char* addEntry = list->Definition().addEntry;
    // ListEntry takes these leading entries off again under the same conditions. A change to one
    // of the two functions needs the same change in the other.
    if (MayAddRecords(*field))
        entries.push_back(addEntry ? Util::TString(addEntry) : EngineText(kTextAddNew));
    if (MayAddSeveral(*field, list)) entries.push_back(EngineText(kTextAddSeveral));
    ElementPointer element = NewElement(list, 0);
    // OfferedRecords is empty when no element can be made, so `element` isn't null inside the
    // loop.
    for (int32_t recNum : OfferedRecords(*field, list)) {
        element->SetRecNum(recNum);
        entries.push_back(NameIn(*field, *element));
    }
    return entries;
}
FieldValue ListEntry(FormObjTag* field, int32_t entry) {
    EdListTag* list = ListOf(*field);
    if (!list) return {};
    // The count goes down also when the entry isn't 0. With both leading entries, entry 4 becomes
    // 3 here and 2 below, the third record offered.
    if (MayAddRecords(*field) && entry-- == 0) return AddNewRecord(field, list);
    if (MayAddSeveral(*field, list)) --entry;  // ChooseEntry has dealt with that one
    // Worked out again, as the index alone doesn't name a record. One beyond the end gives an
    // empty value.
    std::vector<int32_t> offered = OfferedRecords(*field, list);
    if (entry < 0 || size_t(entry) >= offered.size()) return {};
    ElementPointer element = NewElement(list, offered[size_t(entry)]);
    field->typed = NameIn(*field, *element);
    return element;
}

std::vector<Util::TString> ChoiceEntries(FormObjTag* field) {
    std::vector<Util::TString> entries;
    for (const PickListTag::Item& item : field->pickList->items) entries.push_back(item.text);
    return entries;
}
FieldValue ChoiceEntry(FormObjTag* field, int32_t entry) {
    FieldValue value;
    const auto& items = field->pickList->items;
    if (entry < 0 || size_t(entry) >= items.size()) return value;
    field->typed = items[size_t(entry)].text;
    // The text is read as if it had been typed, so that the field's own value type makes the value
    // of it.
    field->value->ReadText(field->typed, *field, value);
    return value;
}

int64_t CountFormEntries(FormObjTag* cell) {
    return Send(cell->table, kTableEntryCount, cell->columnId);
}
Util::TString ReadFormEntry(FormObjTag* cell, PopMsgTag message, int32_t entry) {
    // Starts empty, so a form that doesn't answer yields an empty text.
    char text[512] = "";
    Send(cell->table, message, entry, reinterpret_cast<int64_t>(text));
    return text;
}

std::vector<Util::TString> ComboEntries(FormObjTag* field) {
    // A negative count is taken as no entries, since size_t would make a huge number of it.
    std::vector<Util::TString> entries(size_t(std::max(field->combo->GetItemCount(), 0)));
    for (size_t n = 0; n < entries.size(); ++n) field->combo->OnGetNthItemDisplayText(int32_t(n), entries[n]);
    return entries;
}
FieldValue ComboEntry(FormObjTag* field, int32_t entry) {
    FieldValue value;
    if (entry < 0 || entry >= field->combo->GetItemCount()) return value;
    if (field->combo->IsAddNew(entry)) {
        Util::TString name;
        // When nothing was added the value stays empty, and ChooseEntry leaves the field as it is.
        if (!field->combo->AddNew(name)) return value;
        field->typed = name;
    } else if (!field->combo->OnSelListElementChosen(entry, field)) {
        field->combo->OnGetNthItemText(entry, field->typed);
    } else if (!field->isTyping) {
        field->typed = field->shown;
    }
    field->value->ReadText(field->typed, *field, value);
    return value;
}

// The rows that the form itself has for the current cell, as the price levels of an item.
std::vector<Util::TString> FormEntries(FormObjTag* cell) {
    constexpr int64_t kKeepsClosed = 1;
    if (Send(cell->table, kTableMayDrop, cell->columnId) == kKeepsClosed) return {};
    std::vector<Util::TString> entries(size_t(std::max<int64_t>(0, CountFormEntries(cell))));
    for (size_t n = 0; n < entries.size(); ++n) entries[n] = ReadFormEntry(cell, kTableEntryText, int32_t(n));
    return entries;
}
FieldValue FormEntry(FormObjTag* cell, int32_t entry) {
    FieldValue value;
    if (entry < 0 || entry >= CountFormEntries(cell)) return value;
    // Asks for the value, not for the text that FormEntries lists: a row may show more than what
    // goes into the cell.
    const Util::TString text = ReadFormEntry(cell, kTableEntryValue, entry);
    if (text.IsEmpty()) return value;
    cell->typed = text;
    cell->value->ReadText(text, *cell, value);
    return value;
}

// The two halves of one source. `value` takes an index into what `entries` gives, also sets the
// field's typed text, and answers an empty value when nothing came of the choice.
struct DropDown {
    std::vector<Util::TString> (*entries)(FormObjTag* field);
    FieldValue (*value)(FormObjTag* field, int32_t entry);
};
const DropDown* DropDownOf(const FormObjTag* field) {
    static constexpr DropDown kCombo{&ComboEntries, &ComboEntry}, kChoices{&ChoiceEntries, &ChoiceEntry},
        kList{&ListEntries, &ListEntry}, kOfForm{&FormEntries, &FormEntry};
    if (!field || !field->value) return nullptr;
    // The order matters where several apply: a combo goes before a pick list, and a cell whose
    // button drops a list shows the form's rows even if it is a list field.
    if (field->combo) return &kCombo;
    if (field->pickList) return &kChoices;
    if (field->button.dropsList && IsCell(*field)) return &kOfForm;
    return (field->flags & kObjIsListField) ? &kList : nullptr;
}

}  // namespace

EdListTag* ListOf(const FormObjTag& field) {
    EdListTag* list = nullptr;
    if ((field.flags & kObjIsListField) && field.value) {
        // The cast holds because a field with kObjIsListField has a list element as its value.
        // Other fields get null, which callers take as having no list.
        field.value->Use(
            [&](const void* value) { list = static_cast<const CAbstractEdListElement*>(value)->GetList(); });
    }
    return list;
}

Util::TString NameIn(const FormObjTag& field, const CAbstractEdListElement& element) {
    // For a job "Kitchen" of "Smith" that is "Kitchen" by its own name and "Smith:Kitchen" by the
    // qualified one.
    return field.format & kFormatOwnName ? Util::TString(element.GetName()) : element.GetQualifiedName();
}

ElementPointer FindOffered(const FormObjTag& field, EdListTag* list, const char* name) {
    ElementPointer element = FindNamed(field, list, name);
    // The proposal filters aren't asked, so a name typed in full is accepted even if the drop-down
    // doesn't list it.
    bool isOffered = element && !IsLeftOut(*element) && SuitsField(field, list, *element);
    return isOffered ? element : nullptr;
}

static void TellNotUsable(const FormObjTag& field, const CAbstractEdListElement& element, const char* name) {
    for (const auto& filter : field.filters) {
        // A filter that has its own words for refusing goes before the general texts, and the
        // first such filter that turns the record down ends the search.
        if (filter->GetRefusal() && !filter->ElementIn(element))
            return KXWarnMsgO(0, KX_HERE, filter->GetRefusal());
    }
    const bool isName = element.GetEdListType() == kNameList;
    WarnEngine(IsOfFieldsType(field, ListOf(field), element) ? kTextNotUsableHere
               : isName                                      ? kTextNameOfAnotherType
                                                             : kTextOfAnotherType,
               name);
}

FieldValue ResolveTypedName(FormObjTag* field, const char* name, StoreMode mode) {
    EdListTag* list = ListOf(*field);
    // Without messages nothing can be asked or added, so the name just remains unresolved.
    if (!list || !mode.mayShowMessages) return {};
    const ElementPointer known = FindNamed(*field, list, name);
    if (known && known->IsValid()) {
        if (SuitsField(*field, list, *known)) {
            // Meant for names that FindOffered has turned down. A record that suits the field can
            // then only have failed for being left out, hence the question whether to use it all
            // the same.
            return AskEngine(kTextUseInactive, name) ? FieldValue(known) : FieldValue();
        }
        TellNotUsable(*field, *known, name);
        return {};
    }
    // Only a name that the list doesn't know gets here, so a record of the wrong type isn't added
    // a second time.
    if (MayAddRecords(*field)) return AddTypedName(field, list, name);
    WarnEngine(kTextNotInList, name);
    return {};
}

// A field for accounts of several kinds is meant for one of them.
static bool IsMeantFor(const FormObjTag& field, const CAbstractEdListElement& account) {
    // Views of accounts are numbered one above their types, hence the - 1 on both sides. A
    // viewOfNew of 0 names no kind, and then all accounts are meant.
    return !field.viewOfNew || AreAccntTypesAlike(account.GetView() - 1, field.viewOfNew - 1);
}

// What a company begins with is entered in all windows, always against this account.
static bool IsOpeningBalances(const CAbstractEdListElement& account) {
    return static_cast<const CAccnt&>(account).IsSpecial(KxEnumerations::kSpecialOpeningBalances);
}

static bool BeginsWith(const Util::TString& name, const char* text) {
    // FindString looks through the whole name, so the place found must also be its very start.
    return Util::FindString(name, text, 0, Util::kIgnoreCase) == name.c_str();
}

// "Cash O" is only a part of a name. "Sales" may be all of it.
static bool EndsInsideWord(const Util::TString& name, const char* text) {
    const size_t length = std::strlen(text);
    // The cast keeps letters beyond ASCII from reaching isalnum as negative numbers, for which it
    // isn't defined.
    const auto isLetter = [&](size_t place) { return std::isalnum(uint8_t(name.c_str()[place])) != 0; };
    // `name` must begin with `text`. When they are equally long, the place behind the text holds
    // the closing zero, which is no letter, so the whole name doesn't count as broken off.
    return length > 0 && isLetter(length - 1) && isLetter(length);
}

// Every company has "Sales Tax Payable" from its first day. Who types "Sales" means his income, also where
// all accounts are offered.
static bool IsMistakenForIncome(const CAbstractEdListElement& account, const char* text) {
    // For "Sales Tax Payable", "Sales" is mistaken, as it ends with a word. "Sal" breaks off
    // inside one and "Sales T" has a blank, so both may still lead to the account.
    return static_cast<const CAccnt&>(account).IsSalesTaxAccount() && !std::strchr(text, ' ') &&
           !EndsInsideWord(account.GetQualifiedName(), text);
}

// One that is there as it was typed; one of those that the field is for; another one only where a word of it
// was broken off: nobody who looks for income slips into a liability that begins alike. But of "Loan" and
// "Loan Interest" it is the former: who wants the latter types more.
static Util::TString AccountBeginningWith(const FormObjTag& field, EdListTag* list, const char* text) {
    if (FindOffered(field, list, text)) return text;
    Util::TString meant, opening, other, owed;
    const ElementPointer account = NewElement(list, 0);
    for (const int32_t recNum : OfferedRecords(field, list)) {
        account->SetRecNum(recNum);
        const Util::TString name = NameIn(field, *account);
        if (!BeginsWith(name, text) || IsMistakenForIncome(*account, text)) continue;
        const auto take = [&](Util::TString& found) {
            // Of names that begin alike the shortest stays: "Loan" replaces "Loan Interest", but
            // not the other way round. A name that doesn't fit this pattern leaves the first one
            // found in place.
            if (found.IsEmpty() || BeginsWith(found, name.c_str())) found = name;
        };
        if (IsMeantFor(field, *account)) {
            take(meant);
        } else if (IsOpeningBalances(*account)) {
            opening = name;
        } else if (EndsInsideWord(name, text)) {
            take(other);
            // Kept apart from `other`, for the comparison with `meant` after the loop.
            if (AreAccntTypesAlike(account->GetView() - 1, KxEnumerations::kAccntLongTermLiability))
                take(owed);
        }
    }
    // With "Lo" typed into a field for expenses, `meant` may be "Loan Interest" and `owed` "Loan".
    // The shorter one wins here although it is of another kind.
    if (!owed.IsEmpty() && BeginsWith(meant, owed.c_str())) return owed;
    if (!meant.IsEmpty()) return meant;
    return opening.IsEmpty() ? other : opening;
}

static Util::TString WholeNameBeginningWith(const FormObjTag& field, EdListTag* list, const char* text) {
    if (list->Definition().number == kAccntList) return AccountBeginningWith(field, list, text);
    const ElementPointer element = NewElement(list, 0);
    // The search moves `element` along, so it has to be set to the record found at the end. That
    // is 0 if none was, which NameBeginningWith expects to have an empty name.
    element->SetRecNum(list->FindBeginningWith(text, [&](int32_t recNum) {
        element->SetRecNum(recNum);
        return IsOffered(field, list, *element);
    }));
    return NameIn(field, *element);
}

// Nobody who looks for his income means the account of the sales tax.
static bool IsMeantByOwnName(const FormObjTag& field, const CAbstractEdListElement& element) {
    if (element.GetEdListType() != kAccntList) return true;
    // The cast to CAccnt relies on the test for the account list before it.
    return IsMeantFor(field, element) && !static_cast<const CAccnt&>(element).IsSalesTaxAccount();
}

// A job is known without its customer, too, and so is whatever else stands below another: the only one that
// begins so.
static Util::TString OwnNameBeginningWith(const FormObjTag& field, EdListTag* list, const char* text) {
    const ElementPointer element = NewElement(list, 0);
    // Finds "Kitchen" for "Kit" if just one offered record has such a name of its own, whatever it
    // stands below.
    const int32_t found = list->FindOnlyOneNamed(text, [&](int32_t recNum) {
        element->SetRecNum(recNum);
        return IsOffered(field, list, *element) && IsMeantByOwnName(field, *element);
    });
    element->SetRecNum(found);
    const Util::TString name = element->GetName();
    // The completed text will be looked up by name later, and has to lead back to this same
    // record.
    return list->FindByName(name) == found ? name : Util::TString();  // unless it stands for another one
}

// "Smith", of two of them. What stands below a name is no other one. Thousands may begin with a letter:
// looked at are only those where a word ends behind the text.
bool IsNameOfSeveral(FormObjTag* object, const char* text) {
    constexpr std::string_view kBetweenWords = " ,.-/&(";
    EdListTag* list = DropDownOf(object) && !object->combo && !object->pickList ? ListOf(*object) : nullptr;
    // A name that exists just as typed is settled, however many others begin with it. The test for
    // an empty text also keeps `typed.back()` below from reading an empty string.
    if (!list || list->Definition().number != kNameList || !*text || FindOffered(*object, list, text))
        return false;
    const ElementPointer element = NewElement(list, 0);
    const std::string typed = text;
    std::string first;
    // Remembers the first name it is given and answers true at the first different one, which ends
    // the search. `first` is shared by all searches below, so "Smith, Ann" and "Smith & Co" count
    // as two although different characters follow the text.
    const auto isAnother = [&](int32_t recNum) {
        element->SetRecNum(recNum);
        if (!IsOffered(*object, list, *element)) return false;
        const std::string name = element->GetQualifiedName().c_str();
        // Cuts off what stands below: for "Smith", "Smith, Ann:Kitchen" becomes "Smith, Ann". The
        // search for the colon starts behind the typed text, so one that was typed stays in the
        // name.
        const std::string top = name.substr(0, name.find(':', typed.size()));
        if (first.empty()) first = top;
        return top != first;
    };
    // The text already ends with a word, so one search is enough.
    if (typed.back() == ':' || kBetweenWords.find(typed.back()) != kBetweenWords.npos)
        return list->FindBeginningWith(text, isAnother) != 0;
    return std::ranges::any_of(kBetweenWords, [&](char next) {
        return list->FindBeginningWith((typed + next).c_str(), isAnother) != 0;
    });
}

// Three answers: no value where names aren't completed from the list, an empty text where nothing
// is to be proposed, as for a name of several, or else the name. Whole names go before own names.
std::optional<Util::TString> NameBeginningWith(FormObjTag* object, const char* text) {
    EdListTag* list = DropDownOf(object) ? ListOf(*object) : nullptr;
    if (!list || object->combo || object->pickList) return std::nullopt;
    const bool isOfEntries = list->Definition().code || (object->format & kFormatOwnName);
    // Accounts are completed even if their list has codes or the field shows own names, because
    // AccountBeginningWith goes through NameIn.
    if (isOfEntries && list->Definition().number != kAccntList) return std::nullopt;
    if (IsNameOfSeveral(object, text)) return Util::TString();
    const Util::TString name = WholeNameBeginningWith(*object, list, text);
    return name.IsEmpty() ? OwnNameBeginningWith(*object, list, text) : name;
}

std::vector<Util::TString> EntriesOf(FormObjTag* object) {
    const DropDown* dropDown = DropDownOf(object);
    return dropDown ? dropDown->entries(object) : std::vector<Util::TString>();
}

DropShape ShapeOfEntries(FormObjTag* object) {
    DropShape shape;
    if (!IsCell(*object)) {
        shape.width = int32_t(SendEvent(object, kFormDropWidth));
        return shape;
    }
    constexpr int64_t kRight = 3, kFirstEntry = 0;
    shape.width = int32_t(Send(object->table, kTableDropWidth, object->columnId));
    Send(object->table, kTableDropTabs, reinterpret_cast<int64_t>(shape.stops), object->columnId);
    for (int32_t column = 0; column < DropShape::kColumns; ++column) {
        // The entry goes into the upper bits and the column into the lower 16, so column 2 of
        // entry 0 is sent as 2. Only the first entry is asked, and its answer holds for the whole
        // column.
        shape.isRight[column] =
            Send(object->table, kTableEntryJustify, object->columnId, kFirstEntry << 16 | column) == kRight;
    }
    return shape;
}

bool ChooseEntry(FormObjTag* object, int32_t entry) {
    const DropDown* dropDown = DropDownOf(object);
    // Dealt with before BeginEdit, since the form adds the items itself and no value goes into
    // this cell. What was typed there is dropped first.
    if (dropDown && IsAddSeveral(*object, entry)) {
        const WindowAtWork atWork(object->manager->window);
        DropTyped(object);
        return SendEvent(object->table->object, kFormAddItems) != 0;
    }
    if (!dropDown || !BeginEdit(object)) return false;
    WindowAtWork atWork(object->manager->window);
    // A form can take the choice upon itself by answering other than 0. Cells don't ask, as their
    // entries are the table's affair.
    if (!IsCell(*object) && SendEvent(object, kFormEntryChosen, 0, entry) != 0) return false;
    FieldValue value = dropDown->value(object, entry);
    // Nothing was chosen in the end, for instance because the window for a new record was
    // cancelled.
    if (value.IsEmpty()) return false;
    object->isTyping = true;
    // Choosing the entry that the field already shows changes nothing, so it is only confirmed and
    // the typing ended. Case counts: "rent" over "Rent" is stored.
    if (object->typed.Compare(object->shown, Util::kExactCase) != Util::kEqual)
        return StoreValue(object, value);
    object->value->Confirm();
    DropTyped(object);
    return true;
}
