/*
 * Builds form fields from a layout resource, binds them to one record and carries changes both
 * ways between window and record. ListEntries runs first and fills the list of objects and tables
 * that nearly everything else walks; SetUp then adds filters, formats and titles once the window
 * exists. Each later change by the user goes through TakeUpChange, which corrects the record first
 * and lets Follow adapt the window afterwards. The set of typed columns is shared state: it
 * decides what a new name may overwrite. The last part merges a record that somebody else has
 * stored, comparing three states: before, mine and theirs.
 */
#include "host/screen/listwindows/recordfields.h"

#include <algorithm>
#include <cstring>
#include <sstream>
#include <utility>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/commonkit/filters.h"
#include "host/books/commonkit/switches.h"
#include "host/books/settingsstore/prefs.h"
#include "host/ground/base/choices.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/listwindows/itemmembers.h"
#include "host/screen/listwindows/itemsites.h"
#include "host/screen/listwindows/itemvendors.h"
#include "host/screen/listwindows/jointexts.h"
#include "host/screen/screenengine/boundvalue.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/screentext.h"

namespace {

// Records below which this one may stand.
class PossibleParents : public CFilter {
  public:
    // Leaves out the record itself and its descendants, since choosing one of those would close
    // the tree into a loop.
    explicit PossibleParents(const CAbstractEdListElement& record) : m_record(record) {}
    bool ElementIn(const CAbstractEdListElement& element) const override {
        // View 0 means that the record has no type yet: then parents of any type are offered, and
        // TakeTypeOfParent takes over the type of the chosen one.
        const int16_t view = m_record.GetView();
        return (!view || element.GetView() == view) && !(element == m_record) &&
               !element.IsDescendant(m_record);
    }

  private:
    const CAbstractEdListElement& m_record;
};

// Records of these types, "10 13". One that is added on the way is of the first.
class OfTypes : public CFilter {
  public:
    // The text holds stored type numbers, and a view is one higher: "10 13" becomes the views 11
    // and 14.
    explicit OfTypes(const std::string& types) {
        std::istringstream numbers(types);
        for (int16_t type = 0; numbers >> type;) m_views.push_back(int16_t(type + 1));
    }
    // Needs at least one number in the text, which is why OfferFittingTypes leaves early on an
    // empty one.
    int16_t FirstView() const { return m_views.front(); }
    bool ElementIn(const CAbstractEdListElement& element) const override {
        return std::ranges::count(m_views, element.GetView()) != 0;
    }

  private:
    std::vector<int16_t> m_views;
};

void OfferFittingTypes(FormObjTag* field) {
    const std::string types = field->look->Text("offers");
    if (types.empty()) return;
    auto* filter = new OfTypes(types);
    FOEditSetDefaultView(field, filter->FirstView());
    FOEditAddFilter(field, filter);
}

std::unique_ptr<ItemTable> MakeItemTable(int16_t id, CItem& item) {
    if (id == ItemVendors::kTable) return std::make_unique<ItemVendors>(item);
    if (id == ItemSites::kTable) return std::make_unique<ItemSites>(item);
    return std::make_unique<ItemMembers>(item);
}

}  // namespace

// The blanks on both sides keep type 1 from being found in "10 13". A record without a type, view
// 0, looks for " -1 " and so fits only an empty list.
bool IsOfTypes(const CAbstractEdListElement& record, const std::string& types) {
    const std::string type = " " + std::to_string(record.GetView() - 1) + " ";
    return types.empty() || (" " + types + " ").find(type) != std::string::npos;
}

// --- What the window has ---

std::vector<FieldEntry> RecordFields::ListEntries(int16_t layout, TableProc tables) {
    // Meant to run once for each object of this class: it appends to m_tables and m_objects
    // without clearing them. An unknown layout gives no entries.
    std::vector<FieldEntry> entries;
    const ResourceNode* resource = FindResource(GetKXWinInstance(), kResLayouts, layout);
    if (!resource) return entries;
    for (const ResourceNode& object : resource->children) {
        const int16_t id = int16_t(object.Number("id"));
        // For a record that isn't an item the cast gives null, and no table is made.
        auto* item = object.Text("type") == "table" ? dynamic_cast<CItem*>(&m_record) : nullptr;
        if (item) {
            m_tables.emplace_back(id, MakeItemTable(id, *item));
            entries.emplace_back(id, FieldEntry::Table(0, tables));
        }
        // Objects that name no stored field end here; they get no binder and no place in
        // m_objects, so the later walks don't touch them.
        ShownFields::Shown shown = m_choices.Find(List().fields, object);
        if (!shown.field) continue;
        // Whether the company uses the field is settled here for the life of the window, while
        // types and `below` are kept as text and judged again after each change.
        m_objects.push_back(
            {id, shown.field, object.Text("types"), IsOffered(object, *shown.field), object.Text("below")});
        FOBinderVoidStar* binder = nullptr;
        if (shown.kind == kFieldAddress) {
            binder = new AddressBinder(m_record, object.Text("column"));
        } else {
            // That `top` is there at all counts, not its value; ShowThoseOfType asks in the same
            // way.
            binder = new RecordBinder(m_record, *shown.field, object.Find("top"));
        }
        entries.push_back({id, shown.kind, binder, shown.extra});
    }
    return entries;
}

// Classes too are there when the company uses them; one that is `taxed`, where purchases are.
bool RecordFields::IsOffered(const ResourceNode& object, const EdListField& field) const {
    // A `switch` decides alone: with one, neither the use of the field nor `taxed` is looked at.
    const std::string group = object.Text("switch");
    if (!group.empty()) return KillSwitchHelper::IsFeatureEnabled(group.c_str(), "ENABLED");
    if (!IsFieldUsed(*m_record.GetList(), field)) return false;
    if (object.Find("taxed")) return ACECachedValues::AllowTaxOnPurchases();
    // A class list's own fields that refer to classes, such as a parent, are exempt, so they don't
    // depend on the preference.
    const bool namesClass = field.list == kClassList && m_record.GetEdListType() != kClassList;
    return !namesClass || PrefGetPrefHandle()->GetUseClasses();
}

int64_t RecordFields::AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    // The id of the table's object is the key that ListEntries stored, so only tables from there
    // may be handed in.
    const auto own =
        std::ranges::find(m_tables, table->object->id, [](const auto& each) { return each.first; });
    return own->second->AnswerTable(table, message, w, l);
}

void RecordFields::SetUp(FormWinTag* window) {
    for (const auto& [id, field, types, isOffered, below] : m_objects) {
        // This holds for good: ShowThoseOfType passes over objects without `types` and `below`,
        // and for the others asks isOffered again.
        if (!isOffered) FormWinHideObj(window, id);
        // Fields are told apart by address, as each one stands once in the definition of the list.
        if (field == &List().fields.parent) {
            FOEditAddFilter(FormWinGetObjHandle(window, id), new PossibleParents(m_record));
        }
        OfferFittingTypes(FormWinGetObjHandle(window, id));
        const bool isPercent = field->kind == EdListValue::kPercent ||
                               FormWinGetObjHandle(window, id)->look->Text("percent") == "always";
        if (isPercent) FormWinSetObjFormat(window, id, kFormatPercent);
    }
    // Has to exist before Follow below, which lets it follow the item for the first time.
    if (auto* item = dynamic_cast<CItem*>(&m_record)) m_markup = std::make_unique<ItemMarkup>(*item);
    NameOwnFields(window);
    Follow(window);
}

// They stand beyond the right edge, and the window is as wide as it needs to be for them.
void RecordFields::NameOwnFields(FormWinTag* window) {
    // A list without this function has no fields to name, and the window keeps its size.
    const auto titleOf = List().titleOf;
    if (!titleOf) return;
    constexpr int32_t kMargin = 30;
    int32_t width = window->manager->width;
    for (const auto& [id, field, types, isOffered, below] : m_objects) {
        // Three answers: null is a field that isn't named this way, an empty title hides the
        // field, any other is put on it. A titled field whose right edge is at 600 asks for a
        // width of 630; the window never gets narrower here.
        const char* title = titleOf(*field);
        if (!title) continue;
        FormObjTag* object = FormWinGetObjHandle(window, id);
        object->title = title;
        if (!*title) FormWinHideObj(window, id);
        if (*title) width = std::max(width, object->rect.right + kMargin);
    }
    window->manager->minWidth = width;  // or the size that it had last time hides them
    FormMgrSize(window->manager, width, window->manager->height);
}

int16_t RecordFields::Name() const {
    const auto found = std::ranges::find(m_objects, &List().fields.name, &Shown::field);
    return found == m_objects.end() ? int16_t(0) : found->id;
}

int16_t RecordFields::First() const {
    // Only a new record that has a name already gives 0; a stored one begins at its name.
    const bool isNamed = m_isNew && *m_record.GetName();
    return isNamed ? int16_t(0) : Name();
}

// --- The fields follow the record ---

bool RecordFields::Applies(const Shown& object) const {
    // With `below` "0" and no parent both sides are false, which is equal, so the object applies;
    // with "1" it takes a parent.
    return IsOfTypes(m_record, object.types) &&
           (object.below.empty() || (object.below == "1") == m_record.HasAParent());
}

// The same field may stand in several objects for different types, so one that applies is enough.
// Whether the company uses it isn't asked here.
bool RecordFields::IsShown(const EdListField* field) const {
    return std::ranges::any_of(m_objects,
                               [&](const Shown& each) { return each.field == field && Applies(each); });
}

// Null tells the callers that no flag goes with the figure, as with `always`.
const EdListField* RecordFields::PercentMarkOf(const FormObjTag& figure) const {
    return List().fields.Find(figure.look->Text("percent").c_str());
}

// Visibility comes first and closing up last, so that the gaps of whatever was hidden on the way
// are taken into account.
void RecordFields::Follow(FormWinTag* window) {
    ShowThoseOfType(window);
    if (m_markup) m_markup->FollowItem(window);
    // A list without a barcode field has null here, which equals no field in m_objects, so
    // scanning stays off.
    window->acceptsBarcodes = IsShown(List().barcode);
    for (const Shown& object : m_objects) {
        FormObjTag* field = FormWinGetObjHandle(window, object.id);
        // Whoever stands above it is of the same type, also when he is added here.
        if (object.field == &List().fields.parent) FOEditSetDefaultView(field, m_record.GetView());
        if (!field->look->Find("percent")) continue;
        const EdListField* mark = PercentMarkOf(*field);
        // The bit is cleared first and then set anew, so a figure loses its percent entry when the
        // type changes to one without the flag's column. Without a flag the entry stays allowed.
        const int32_t format =
            (field->format & ~kFormatAmountOrPercent) | (!mark || IsShown(mark) ? kFormatAmountOrPercent : 0);
        if (format != field->format) FormWinSetObjFormat(window, object.id, format);
    }
    FormMgrCloseUp(window->manager);
}

void RecordFields::ShowThoseOfType(FormWinTag* window) {
    for (const Shown& object : m_objects) {
        // These don't depend on the record and stay as SetUp left them.
        if (object.types.empty() && object.below.empty()) continue;
        FormWinSetObjShown(window, object.id, object.isOffered && Applies(object));
    }
    for (const Shown& object : m_objects) {
        const ResourceNode& look = *FormWinGetObjHandle(window, object.id)->look;
        const EdListField* box = List().fields.Find(look.Text("needs").c_str());
        if (box) FormWinSetObjEnabled(window, object.id, m_record.Values().Number(*box) != 0);
        // Comes after `needs`, so for an object with both this one has the last word.
        if (look.Find("top")) FormWinSetObjEnabled(window, object.id, !m_record.HasAParent());
    }
    for (const auto& button : window->manager->objects) {
        // Not every object has a look, hence the test. A new record has no stored number yet that
        // the command could be given.
        if (button->look && button->look->Find("runs"))
            FormWinSetObjShown(window, button->id,
                               !m_isNew && IsOfTypes(m_record, button->look->Text("types")));
    }
    for (const auto& [id, table] : m_tables) table->FollowType(window);
}

// --- The record follows what was entered ---

void RecordFields::NoteTyped(const FormObjTag& left) {
    // The columns noted here are those that FollowName spares when a new name is read. A field
    // that is flagged unchanged doesn't count as typed.
    const auto shown = std::ranges::find(m_objects, left.id, &Shown::id);
    if (shown != m_objects.end() && !(left.flags & kObjUnchanged))
        m_record.GetChoices().Add(shown->field->column);
}

// The order matters: the typed column is noted before FollowName could overwrite it, the type is
// settled before FitToType compares it, and the window follows only when the record is complete.
void RecordFields::TakeUpChange(FormWinTag* window, const FormObjTag& changed) {
    NoteTyped(changed);
    const EdListField* mark = changed.look ? PercentMarkOf(changed) : nullptr;
    // The flag counts as typed along with its figure, or reading a new name could reset it and
    // turn 10% into an amount.
    if (mark) m_record.GetChoices().Add(mark->column);
    if (List().type) TakeTypeOfParent();
    FitToType(window);
    FollowName();
    m_record.SetDataBeforeValidate();  // other fields may follow
    Follow(window);
    FormWinRefresh(window);
}

// What stands below another one is of its type.
void RecordFields::TakeTypeOfParent() {
    const EdListTag& list = *m_record.GetList();
    // A type that is already set is never replaced; only view 0 looks for the parent. A parent of
    // view 4 gives the stored type 3.
    const auto parent = m_record.GetView() ? nullptr : list.Row(m_record.GetParentRecNum());
    if (parent) m_record.PutNumber(*List().type, list.ViewOf(*parent) - 1);
}

// A payment doesn't go to the account of the service that it was: each type begins with its own.
void RecordFields::FitToType(FormWinTag* window) {
    const EdListDefinition& list = List();
    // m_view takes the new view even when nothing else happens, so everything below uses it as the
    // present type and runs once for each change.
    if (m_record.GetView() == std::exchange(m_view, m_record.GetView())) return;
    // A scratch record of the new type, filled with that type's beginnings. It only lends its
    // values and is gone at the end of the method.
    const std::unique_ptr<CAbstractEdListElement> fresh(EdListInstantiateClass(m_record.GetList(), 0));
    fresh->PutNumber(*list.type, m_view - 1);
    if (list.begin) list.begin(*fresh);
    if (m_isNew && list.readName) list.readName(m_record);
    // What was typed for the former type no longer protects a field when the name is read again
    // later.
    m_record.GetChoices().Clear();
    // Has to come before the loop, because Applies asks whether the record has a parent.
    if (!IsShown(&list.fields.parent)) m_record.SetParentRecNum(0);  // a customer's job is a customer
    for (const Shown& object : m_objects) {
        const std::string offered = FormWinGetObjHandle(window, object.id)->look->Text("offers");
        if (offered.empty() || !Applies(object)) continue;  // a text has no number
        const CAccnt account{int32_t(m_record.Values().Number(*object.field))};
        // With `offers "10 13"` an account of type 4 is replaced by what the new type begins with,
        // while one of type 13 stays.
        if (!OfTypes(offered).ElementIn(account))
            m_record.PutNumber(*object.field, fresh->Values().Number(*object.field));
    }
}

// "Net 30" says all that there is to set up, but for what somebody has typed over it.
void RecordFields::FollowName() {
    // The new name is remembered in any case, so the same name isn't read twice.
    const bool isRenamed = std::exchange(m_name, m_record.GetName()) != m_record.GetName();
    if (!m_isNew || !isRenamed || !List().readName) return;
    // A copy, since readName writes into the record. A number typed as 45 that the name sets to 30
    // is put back to 45 below; texts stay as readName leaves them.
    const EdListRow before = m_record.Values();
    List().readName(m_record);
    for (const EdListField* field : List().fields.All()) {
        if (field->kind != EdListValue::kText && m_record.GetChoices().Has(field->column))
            m_record.PutNumber(*field, before.Number(*field));
    }
}

void RecordFields::NotePercentage(const FormObjTag* figure, const void* typed) {
    const EdListField* mark = figure && figure->look ? PercentMarkOf(*figure) : nullptr;
    // Only ever sets the flag: a plain amount typed later doesn't clear it here. The mark is
    // tested before the cast, as only a figure with one is taken to hold a BalType.
    if (mark && typed && static_cast<const BalType*>(typed)->IsPercent()) m_record.PutNumber(*mark, 1);
}

// Wherever the cursor is, a scanned code is that of the record.
void RecordFields::TakeBarcode(FormWinTag* window, const char* code) {
    if (!FormWinIsEditable(window)) return;
    // Relies on the list having a barcode field, which Follow makes sure of by accepting scans
    // only where that field is shown. It is written straight to the record, so the objects showing
    // it must be refreshed by hand.
    m_record.PutText(*List().barcode, code);
    for (const Shown& object : m_objects) {
        if (object.field == List().barcode) FormWinRefreshObj(window, object.id);
    }
}

void RecordFields::Click(FormWinTag* window, const FormObjTag& button) {
    if (m_markup && button.id == ItemMarkup::kButton) m_markup->Edit(window);
    // The number is appended directly to the text, so the resource has to bring any separator
    // itself.
    if (button.look && button.look->Find("runs"))
        ExecuteCommand((button.look->Text("runs") + std::to_string(m_record.GetRecNum())).c_str());
}

// --- Around the save ---

const FormObjTag* RecordFields::FindMissing(FormWinTag* window) const {
    // Gives the first empty one in the order of the layout. Whether the record is new isn't asked
    // here, and objects that don't apply to its type can't hold up the save.
    for (const Shown& object : m_objects) {
        const FormObjTag* field = FormWinGetObjHandle(window, object.id);
        if (field->look->Number("asks") && field->shown.IsEmpty() && Applies(object)) return field;
    }
    return nullptr;
}

// What was chosen before the type changed: a tax must not go to the account of the service it was.
void RecordFields::ForgetThoseOfOtherTypes() {
    for (const Shown& object : m_objects) {
        const bool isChoice =
            object.field->kind == EdListValue::kRecord || object.field->kind == EdListValue::kFlag;
        // Asks for the field rather than the object, so a choice survives when another object
        // still shows it. Texts and figures of other types are left alone.
        if (isChoice && !IsShown(object.field)) m_record.PutNumber(*object.field, 0);
    }
}

bool RecordFields::HaveTablesChanged() const {
    return std::ranges::any_of(m_tables, [](const auto& each) { return each.second->HaveChanged(); });
}

bool RecordFields::StoreTables() {
    // Stops at the first table that fails, so after false the later ones haven't been stored.
    // Without tables it is true.
    return std::ranges::all_of(m_tables, [](const auto& each) { return each.second->Store(); });
}

// --- News ---

static std::string Describe(const FormObjTag& object, const Util::TString& value) {
    // Begins with the line break so that the callers can simply append one field after another.
    return "\n" + ScreenText::LabelOf(&object) + ": " + (value.IsEmpty() ? "(nothing)" : value.c_str());
}

std::vector<const EdListField*> RecordFields::FieldsOf(const Shown& object, const ResourceNode& look) const {
    // An address counts as one field of several columns, so a change in one line is a change of
    // the whole.
    if (look.Number("address")) return LinesOfAddress(List().fields, look.Text("column"));
    return {object.field};
}

static bool AreSame(const EdListField& field, const EdListRow& a, const EdListRow& b) {
    // Texts are compared byte by byte, so a change of case alone is a change.
    return field.kind == EdListValue::kText ? std::strcmp(a.Text(field), b.Text(field)) == 0
                                            : a.Number(field) == b.Number(field);
}

// With a check an account keeps its number, which nobody sees here.
bool RecordFields::ShowsSame(FormWinTag* window, const EdListRow& a, const EdListRow& b) const {
    const auto isSame = [&](const Shown& each) {
        return std::ranges::all_of(FieldsOf(each, *FormWinGetObjHandle(window, each.id)->look),
                                   [&](const EdListField* field) { return AreSame(*field, a, b); });
    };
    // With a table the answer is always false, because the two rows say nothing about its cells.
    // Columns outside the layout may differ unnoticed.
    return m_tables.empty() && std::ranges::all_of(m_objects, isSame);
}

std::string RecordFields::WhatOthersPut(FormWinTag* window, const EdListRow& mine,
                                        const EdListRow& before) const {
    // The record must still hold what the other has stored, so KeepChanges calls this before it
    // writes anything back.
    const EdListRow& theirs = m_record.Values();
    std::string others;
    for (const Shown& each : m_objects) {
        const FormObjTag& object = *FormWinGetObjHandle(window, each.id);
        const auto fields = FieldsOf(each, *object.look);
        auto differ = [&](const EdListRow& a, const EdListRow& b) {
            return !std::ranges::all_of(fields,
                                        [&](const EdListField* field) { return AreSame(*field, a, b); });
        };
        // Only a real conflict counts. Before 5, mine 7, theirs 9 is told; if theirs is 7 too, or
        // still 5, nothing is lost. Joined texts are left out below because both versions survive.
        const bool isReplaced = differ(mine, before) && differ(theirs, before) && differ(mine, theirs);
        if (isReplaced && each.isOffered && Applies(each) && !object.look->Number("joins"))
            others += Describe(object, object.value->GetText(object));
    }
    return others;
}

std::string RecordFields::KeepChanges(FormWinTag* window, const EdListRow& mine, const EdListRow& before) {
    // A copy, as the writes below change the record, and the join at the end still needs the
    // other's text.
    const EdListRow theirs = m_record.Values();
    const std::string others = WhatOthersPut(window, mine, before);
    auto isChanged = [&](const EdListField* field) { return !AreSame(*field, mine, before); };
    auto keep = [&](const EdListField* field) {
        field->kind == EdListValue::kText ? m_record.PutText(*field, mine.Text(*field))
                                          : m_record.PutNumber(*field, mine.Number(*field));
    };
    // Goes through all columns of the list, so changes to fields without an object in the layout
    // are kept as well.
    for (const EdListField* field : List().fields.All()) {
        if (isChanged(field)) keep(field);
    }
    for (const Shown& each : m_objects) {
        const ResourceNode& look = *FormWinGetObjHandle(window, each.id)->look;
        // Of an address that both have changed no line is the other's: the mixture would be nobody's address.
        const auto fields = FieldsOf(each, look);
        if (std::ranges::any_of(fields, isChanged)) std::ranges::for_each(fields, keep);
        // Comes after the writes above and replaces my text with the joined one.
        if (look.Number("joins"))
            m_record.PutText(*each.field, JoinTexts(before.Text(*each.field), mine.Text(*each.field),
                                                    theirs.Text(*each.field))
                                              .c_str());
    }
    return others;
}

std::string RecordFields::KeepTyped(const FormObjTag& object, const Util::TString& before,
                                    const Util::TString& theirs) {
    // Expects the typed text to be in the record already, since it is read through the field's
    // binding.
    const Util::TString mine = object.value->GetText(object);
    if (mine.Compare(theirs, Util::kExactCase) == Util::kEqual) return {};
    // `before` serves only the join: without `joins`, any difference between mine and theirs is
    // told.
    if (!object.look->Number("joins")) return Describe(object, theirs);
    m_record.PutText(*std::ranges::find(m_objects, object.id, &Shown::id)->field,
                     JoinTexts(before.c_str(), mine.c_str(), theirs.c_str()).c_str());
    return {};
}

void RecordFields::TakeUpTableNews() {
    for (const auto& [id, table] : m_tables) table->TakeUpNews();
}

std::string RecordFields::WhatOthersPutIntoTables(FormWinTag* window) const {
    std::string others;
    // Each table is paired with its object in the window by id; the answers are strung together in
    // layout order, and an empty result means that there is nothing to tell.
    for (const auto& [id, table] : m_tables)
        others += table->WhatOthersPut(FormWinGetObjRefHandle(window, id));
    return others;
}
