// A layout's objects: made from the resource, tied to the field list of the form, and moved when the window
// grows.

#include <algorithm>
#include <cstring>
#include <map>
#include <sstream>

#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/picklist.h"
#include "host/screen/screenengine/sidepane.h"
#include "host/screen/screenengine/view.h"

namespace {

// What a type name of the resource means for building. An object with hasEntry must have an entry
// in the form's field list, the others must not count there. The anchor names the edges that the
// object follows when its resource names none.
struct TypeRow {
    ObjectType type;
    bool hasEntry;  // in the field list
    uint32_t flags;
    const char* anchor;
};
// Tables, lists and both kinds of tabs are tied to all four edges and grow with the window. The
// rest keep place and size unless their own anchor says otherwise.
const std::map<std::string, TypeRow, std::less<>> kTypes{
    {"label", {ObjectType::kLabel, false, kObjIsLabel, "left top"}},
    {"field", {ObjectType::kField, true, 0, "left top"}},
    {"check", {ObjectType::kCheck, true, kObjIsCheck, "left top"}},
    {"radio", {ObjectType::kRadio, true, 0, "left top"}},
    {"button", {ObjectType::kButton, false, 0, "left top"}},
    {"table", {ObjectType::kTable, true, 0, "left top right bottom"}},
    {"list", {ObjectType::kList, true, 0, "left top right bottom"}},
    {"subform", {ObjectType::kSubForm, true, 0, "left top"}},
    {"subtabs", {ObjectType::kSubTabs, true, 0, "left top right bottom"}},
    {"tabs", {ObjectType::kTabs, true, 0, "left top right bottom"}},
    {"picture", {ObjectType::kPicture, false, kObjIsLabel, "left top"}},
    {"line", {ObjectType::kLine, false, kObjIsLabel, "left top"}},
    {"html", {ObjectType::kHtml, true, kObjIsLabel, "left top"}},
    {"link", {ObjectType::kLink, false, 0, "left top"}},
    {"container", {ObjectType::kContainer, false, kObjIsLabel, "left top"}},
};

// An object without a type is a label; an unknown type gives null, which callers treat as a faulty
// layout or skip.
const TypeRow* RowOf(const ResourceNode& look) {
    auto row = kTypes.find(look.Text("type", "label"));
    return row == kTypes.end() ? nullptr : &row->second;
}

RECT ReadPlace(const ResourceNode& look) {
    RECT rect;
    int32_t width = 0, height = 0;
    std::istringstream(look.Text("at")) >> rect.left >> rect.top >> width >> height;
    // The resource gives a corner and a size, the engine works with edges: "10 20 100 30" becomes
    // left 10, top 20, right 110, bottom 50.
    rect.right = rect.left + width;
    rect.bottom = rect.top + height;
    return rect;
}

// The object keeps a pointer to its resource node, which must outlive it: FollowsEdge reads the
// anchor from there at every change of size.
std::unique_ptr<FormObjTag> MakeObject(FormMgrTag* manager, const ResourceNode& look, const TypeRow& row) {
    auto object = std::make_unique<FormObjTag>();
    object->id = int16_t(look.Number("id"));
    object->type = row.type;
    object->flags |= row.flags;
    if (look.Number("hidden")) object->flags &= ~kObjShown;
    object->title = look.Text("title").c_str();
    object->look = &look;
    // rect moves with the window, while layoutRect keeps the place from the resource, so that
    // FormWinRepositionObjs can start again from it.
    object->rect = object->layoutRect = ReadPlace(look);
    object->manager = manager;
    object->procedure = &AnswerObjectMessage;
    object->protocol = &kFieldProtocol;
    if (row.type == ObjectType::kList) object->list = new ListObjTag;
    // Kept by the object itself. BindValue hands it out as the pick list only for the kind
    // kFieldLayoutChoice.
    if (const int32_t choices = look.Number("choices"))
        object->layoutChoices.reset(PickListIDLoadResource(manager->module, int16_t(choices)));
    return object;
}

// Makes the manager the owner of the entries' binders. Several entries may share one binder, which
// is taken only once, since two owners would free it twice.
void TakeOverBinders(FormMgrTag* manager, const std::vector<FieldEntry>& fields) {
    for (const FieldEntry& field : fields) {
        FOBinderVoidStar* binder = field.place.binder;
        bool isKnown = std::any_of(manager->binders.begin(), manager->binders.end(),
                                   [binder](const auto& owned) { return owned.get() == binder; });
        if (binder && !isKnown) manager->binders.emplace_back(binder);
    }
}

constexpr bool IsListKind(int16_t kind) {
    return kind == kFieldElement || kind == kFieldElementAdd || kind == kFieldElementShown;
}

}  // namespace

void BindValue(FormObjTag* object, const FieldEntry& field) {
    object->kind = field.kind;
    object->value = std::make_shared<BoundValue>(field.kind, field.place);
    KX_VERIFY(object->value->FitsKind());
    // The entry's number is read in two ways: as the style of a list, and as the view of a field
    // that shows an element of a list.
    if (object->list) object->style = uint32_t(field.extra.number);
    object->pickList = field.kind == kFieldLayoutChoice ? object->layoutChoices.get() : field.extra.pickList;
    object->combo = field.extra.combo;
    object->linkProcedure = field.linkProcedure;
    if (!IsListKind(field.kind)) return;
    object->flags |= kObjIsListField;
    object->view = int16_t(field.extra.number);
}

bool FollowsEdge(const FormObjTag& object, const char* edge) {
    const TypeRow* row = object.look ? RowOf(*object.look) : nullptr;
    // An anchor in the resource replaces the default as a whole. A table with "left top" no longer
    // grows, and one that is to grow only in height needs "left top bottom". An object without a
    // resource stays where it is.
    std::string anchor = row ? object.look->Text("anchor", row->anchor) : "left top";
    return anchor.find(edge) != std::string::npos;
}

// True as soon as one object is stretched between two opposite edges, so that a larger window
// really shows more.
bool UsesRoom(const FormMgrTag& form) {
    return std::ranges::any_of(form.objects, [](const auto& object) {
        return (FollowsEdge(*object, "left") && FollowsEdge(*object, "right")) ||
               (FollowsEdge(*object, "top") && FollowsEdge(*object, "bottom"));
    });
}

namespace {

using Binding = std::pair<FormObjTag*, const FieldEntry*>;

// What has parts of its own is made when all objects are there: tables first, then sub-forms, then sub-tab
// controls.
void MakeParts(const std::vector<Binding>& bindings) {
    struct Step {
        ObjectType type;
        void (*make)(FormObjTag* object, const FieldEntry& entry);
    };
    // The outer loop runs over the types, so this order wins over the order in the layout: a
    // sub-form listed before a table is still made after it. Tabs come before them all.
    constexpr Step kSteps[] = {{ObjectType::kTabs, &MakeTabs},
                               {ObjectType::kTable, &MakeTable},
                               {ObjectType::kSubForm, &MakeSubForm},
                               {ObjectType::kSubTabs, &MakeSubTabs}};
    for (const Step& step : kSteps) {
        for (const auto& [object, field] : bindings) {
            if (object->type == step.type) step.make(object, *field);
        }
    }
}

// Must name the same types as the steps of MakeParts. BuildObjects doesn't bind these objects to a
// value, so one without a step would stay empty.
constexpr bool HasParts(ObjectType type) {
    return type == ObjectType::kTabs || type == ObjectType::kTable || type == ObjectType::kSubForm ||
           type == ObjectType::kSubTabs;
}

// Tied to both opposite edges an object is stretched, tied to the far one alone it is moved. With
// dx 50, a button from 300 to 380 that follows only the right edge goes to 350 to 430, while a
// table from 10 to 380 that follows both reaches from 10 to 430.
void FollowWindow(FormObjTag& object, int32_t dx, int32_t dy) {
    if (FollowsEdge(object, "right")) {
        if (!FollowsEdge(object, "left")) object.rect.left += dx;
        object.rect.right += dx;
    }
    if (FollowsEdge(object, "bottom")) {
        if (!FollowsEdge(object, "top")) object.rect.top += dy;
        object.rect.bottom += dy;
    }
}

void FollowSize(FormMgrTag* manager, int32_t width, int32_t height) {
    // Objects are moved by the difference to the size before, so the old size has to be taken in
    // the same step as the new one is set. From 600 to 700 gives dx 100; the same size again moves
    // nothing.
    const int32_t oldWidth = std::exchange(manager->width, width),
                  oldHeight = std::exchange(manager->height, height);
    for (auto& object : manager->objects) FollowWindow(*object, width - oldWidth, height - oldHeight);
    GrowFields(manager, oldWidth, oldHeight);
}

// A window that can be made smaller than it opens has the size of its layout as the least one, and
// `opens "700 920"`.
void OpenLarger(FormMgrTag* manager, const ResourceNode& resource) {
    int32_t width = 0, height = 0;
    // Without two readable numbers the form opens at its layout size. The least size stays as it
    // is in either case.
    if (std::istringstream(resource.Text("opens")) >> width >> height) FollowSize(manager, width, height);
}

}  // namespace

// Makes the field list from the layout itself, by asking bind for each object that needs an entry.
// The object handed to bind has only its id and type filled and lasts for that call, so bind must
// not keep its address. A missing layout gives an empty list.
std::vector<FieldEntry> FieldsOfLayout(HINSTANCE module, int16_t layout,
                                       const std::function<FieldEntry(const FormObjTag& object)>& bind) {
    std::vector<FieldEntry> fields;
    const ResourceNode* resource = FindResource(module, kResLayouts, layout);
    if (!resource) return fields;
    for (const ResourceNode& look : resource->children) {
        const TypeRow* row = look.key == "object" ? RowOf(look) : nullptr;
        if (!row || !row->hasEntry) continue;
        FormObjTag object;
        object.id = int16_t(look.Number("id"));
        object.type = row->type;
        fields.emplace_back(object.id, bind(object));
    }
    return fields;
}

// Builds the form only if layout and field list agree: each object with data finds an entry by its
// id, and the numbers of both are equal. On false the manager may already hold some of the
// objects.
bool BuildObjects(FormMgrTag* manager, HINSTANCE module, int16_t layout,
                  const std::vector<FieldEntry>& fields, int16_t resourceType) {
    // Done before anything can fail, so the binders have an owner on every way out.
    TakeOverBinders(manager, fields);
    const ResourceNode* resource = FindResource(module, resourceType, layout);
    if (!resource) {
        KX_LOG(6, 5)("Layout %d is missing", int(layout));
        return false;
    }
    // Needed before the first object is made, because MakeObject loads pick lists from the
    // manager's module.
    manager->module = module;
    manager->formId = layout;
    manager->width = manager->minWidth = resource->Number("width");
    manager->height = manager->minHeight = resource->Number("height");

    std::vector<Binding> bindings;
    size_t entries = 0;
    for (const ResourceNode& look : resource->children) {
        if (look.key != "object") continue;
        const TypeRow* row = RowOf(look);
        if (!row) {
            KX_LOG(6, 5)
            ("Layout %d: object %s has the unknown type %s", int(layout), look.Text("id").c_str(),
             look.Text("type").c_str());
            return false;
        }
        manager->objects.push_back(MakeObject(manager, look, *row));
        if (!row->hasEntry) continue;
        // The pointer stays good while the list grows, as the list holds pointers to the objects
        // and not the objects. The entries are only pointed to as well, so fields must last until
        // MakeParts is done.
        FormObjTag* object = manager->objects.back().get();
        const auto entry = std::ranges::find(fields, object->id, &FieldEntry::object);
        if (entry == fields.end()) {
            KX_LOG(6, 5)("Layout %d: object %d is tied to nothing", int(layout), int(object->id));
            return false;
        }
        ++entries;
        const FieldEntry& field = *entry;
        if (HasParts(object->type)) {
            object->kind = field.kind;
            bindings.emplace_back(object, &field);
        } else {
            BindValue(object, field);
        }
    }
    // The search above finds objects without an entry; this finds entries without an object. With
    // 5 such objects and 6 entries the form isn't built.
    if (entries != fields.size()) {
        KX_LOG(6, 5)
        ("Layout %d has %d objects for data, its field list has %d entries", int(layout), int(entries),
         int(fields.size()));
        return false;
    }
    // Comes before the parts are made, so that tables and sub-forms start from the place they have
    // at the opening size.
    OpenLarger(manager, *resource);
    MakeParts(bindings);
    CloseBands(manager);
    return true;
}

// Puts the pane beside the form, not into it: at a width of 600, a pane of 200 reaches from 600 to
// 800, and the manager's width stays 600. Its place and look come from the layout's "frame" node;
// null without the layout or that node.
FormObjTag* AddSidePane(FormMgrTag* manager, HINSTANCE module, int16_t layout, int32_t width,
                        const FieldEntry& subForm) {
    const ResourceNode* resource = FindResource(module, kResLayouts, layout);
    if (!resource) return nullptr;
    const auto look =
        std::ranges::find_if(resource->children, [](const auto& node) { return node.key == "frame"; });
    if (look == resource->children.end()) return nullptr;
    FormObjTag* pane = manager->objects.emplace_back(MakeObject(manager, *look, *RowOf(*look))).get();
    pane->kind = subForm.kind;
    pane->rect = {manager->width, 0, manager->width + width, manager->height};
    // The same place reckoned from the least size, to match the layoutRect of the other objects.
    pane->layoutRect = {manager->minWidth, 0, manager->minWidth + width, manager->minHeight};
    MakeSubForm(pane, subForm);
    return pane;
}

// Puts the objects back where the layout has them, fitted to the window's present size. Nothing
// happens when the window shows another layout. The object with the id except keeps its place, and
// a side pane isn't moved either.
void FormWinRepositionObjs(FormWinTag* window, int16_t layout, int, int, int16_t except) {
    if (!window || window->layout != layout) return;
    FormMgrTag* manager = window->manager;
    for (auto& object : manager->objects) {
        if (object->id == except || IsSidePane(*object)) continue;
        object->rect = object->layoutRect;
        // Starts from layoutRect, so the whole growth since the least size is applied, not the
        // last step: with a least width of 600 and a present one of 750, dx is 150.
        FollowWindow(*object, manager->width - manager->minWidth, manager->height - manager->minHeight);
    }
    GrowFields(manager, manager->minWidth, manager->minHeight);
    // A second pass, because parts take their size from their object, whose place is final only
    // after GrowFields.
    for (auto& object : manager->objects) {
        if (object->id != except && HasParts(object->type)) SizeParts(object.get());
    }
    CloseBands(manager);
    SendEvent(manager, kFormRepositioned);
    GetEngineView().WindowChanged(window);
}

// --- How low it can be: lines give way first, but three of them stay, with their titles and totals ---

static int32_t SpareHeight(const FormObjTag& object) {
    constexpr int32_t kLeastRows = 3, kAround = 2;
    const int32_t height = object.rect.bottom - object.rect.top;
    const int32_t footer = object.table && object.table->footer ? object.table->footer->height : 0;
    if (object.table || object.list)
        return height - footer - kAround - kTableHeaderHeight - kLeastRows * kTableRowHeight;
    const SubFormTag* inner = object.subTabs ? object.subTabs->GetActive() : object.subForm;
    return inner ? height - StripHeightOf(&object) - LeastHeight(*inner->manager) : 0;
}

int32_t LeastHeight(const FormMgrTag& form) {
    if (form.table) return form.height;  // a footer's follows from what it shows
    int32_t spare = INT32_MAX, beside = 0;
    for (const auto& object : form.objects) {
        const bool hasLines = object->table || object->list || object->subForm || object->subTabs;
        if (IsSidePane(*object)) continue;
        if (!FollowsEdge(*object, "bottom")) {
            beside = std::max(beside, object->rect.bottom);
        } else if (hasLines && FollowsEdge(*object, "top")) {
            // The smallest counts, as all stretched objects shrink by the same amount and the
            // first to run out stops the window.
            spare = std::min(spare, SpareHeight(*object));
        }
    }
    // No object with lines can give way, so the height of the layout is the least.
    if (spare == INT32_MAX) return form.minHeight;
    // At height 600 with 200 to spare, lines allow 400; a fixed object that ends at 450 raises
    // this to 450. What PushedAway reports is taken off, and the height of the layout is the upper
    // bound.
    return std::min(form.minHeight, std::max(beside, form.height - spare) - PushedAway(form));
}

void SizeObjects(FormMgrTag* manager, int32_t width, int32_t height) {
    // A wish that is too small is raised, not refused, so callers must read the size reached from
    // the manager. The width never goes below the layout's, while the height may, as far as lines
    // give way.
    width = std::max(width, manager->minWidth);
    height = std::max(height, LeastHeight(*manager));
    FollowSize(manager, width, height);
    // Only now do the objects have their new places, from which the tables, tabs and sub-forms in
    // them are sized.
    for (auto& object : manager->objects) {
        if (HasParts(object->type)) SizeParts(object.get());
    }
    GetEngineView().WindowChanged(manager->window);
}
