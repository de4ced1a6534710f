// The objects of a window as a whole: finding one by its id, reading and watching their values, and which of
// them has the focus.

#include <algorithm>
#include <set>

#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/iscell.h"
#include "host/screen/screenengine/view.h"

// --- Finding objects ---

std::vector<SubFormTag*> ActiveSubForms(const FormMgrTag* manager) {
    std::vector<SubFormTag*> found;
    for (const auto& object : manager->objects) {
        // A sub-tab control counts with its active tab alone, and that one may not have been made
        // yet. Each sub-form is listed before those inside it, so callers meet outer objects
        // first.
        SubFormTag* subForm = object->subTabs ? object->subTabs->GetActive() : object->subForm;
        if (!subForm) continue;
        found.push_back(subForm);
        std::vector<SubFormTag*> inside = ActiveSubForms(subForm->manager.get());
        found.insert(found.end(), inside.begin(), inside.end());
    }
    return found;
}

// Takes in the sub-forms on tabs that are not active as well, which ActiveSubForms leaves out.
// Tabs never shown have a null entry, which `add` skips.
std::vector<SubFormTag*> AllSubForms(const FormMgrTag* manager) {
    std::vector<SubFormTag*> found;
    auto add = [&found](SubFormTag* subForm) {
        if (!subForm) return;
        found.push_back(subForm);
        std::vector<SubFormTag*> inside = AllSubForms(subForm->manager.get());
        found.insert(found.end(), inside.begin(), inside.end());
    };
    for (const auto& object : manager->objects) {
        add(object->subForm);
        if (object->subTabs)
            std::for_each(object->subTabs->subForms.begin(), object->subTabs->subForms.end(), add);
    }
    return found;
}

// The given manager comes first, so a search by id prefers the window's own object to one of a
// sub-form.
std::vector<FormMgrTag*> ActiveManagers(FormMgrTag* manager) {
    std::vector<FormMgrTag*> managers{manager};
    for (SubFormTag* subForm : ActiveSubForms(manager)) managers.push_back(subForm->manager.get());
    return managers;
}

// Adds table footers, which ActiveManagers and therefore FindObject do not reach. The loop runs
// over a second list because `areas` grows meanwhile, which would invalidate its iterators.
std::vector<FormMgrTag*> ActiveAreas(FormMgrTag* manager) {
    std::vector<FormMgrTag*> areas = ActiveManagers(manager);
    for (FormMgrTag* place : ActiveManagers(manager)) {
        for (const auto& object : place->objects) {
            if (object->table && object->table->footer) areas.push_back(object->table->footer);
        }
    }
    return areas;
}

FormObjTag* FindObject(FormMgrTag* manager, int16_t id) {
    // Id 0 stands for no object. Hidden objects are found too, but not those on a sub-form whose
    // tab is inactive.
    if (!manager || id == 0) return nullptr;
    for (FormMgrTag* place : ActiveManagers(manager)) {
        for (const auto& object : place->objects) {
            if (object->id == id) return object.get();
        }
    }
    return nullptr;
}

namespace {

// Of two buttons with one id, the window's and that of a sub-form on it, the sub-form's is the one that
// counts.
bool IsReplaced(const FormObjTag* object) {
    if (object->type != ObjectType::kButton) return false;
    // The search goes only downwards, from the object's own manager into its active sub-forms. The
    // other button must be on screen itself, so hiding it brings the window's button back.
    for (SubFormTag* subForm : ActiveSubForms(object->manager)) {
        for (const auto& other : subForm->manager->objects) {
            if (other->type == ObjectType::kButton && other->id == object->id && IsOnScreen(other.get()))
                return true;
        }
    }
    return false;
}

}  // namespace

// Climbs from the object to the window: each step must be shown, and each tab on the way must be
// the active one.
bool IsOnScreen(const FormObjTag* object) {
    if (!object->IsShown() || IsReplaced(object)) return false;
    for (const auto& other : object->manager->objects) {
        if (!other->tabs) continue;
        for (const TabTag::Page& page : other->tabs->pages) {
            bool liesOnIt =
                std::find(page.objects.begin(), page.objects.end(), object->id) != page.objects.end();
            // The page that lists the object settles the answer. The climb goes on from the tab
            // set, which lies on the same manager, so the frames further out are still checked.
            if (liesOnIt) return page.id == other->tabs->activeTab && IsOnScreen(other.get());
        }
    }
    // A footer has no frame of its own and is seen exactly when its table is.
    if (object->manager->table) return IsOnScreen(object->manager->table->object);
    const SubFormTag* subForm = object->manager->subForm;
    // Nothing lies further out: this is the window's own manager, or a sub-form without a frame.
    if (!subForm || !subForm->object) return true;
    const SubTabTag* tabs = subForm->object->subTabs;
    return (!tabs || tabs->GetActive() == subForm) && IsOnScreen(subForm->object);
}

// --- Values ---

void WatchValues(FormMgrTag* manager) {
    // The callback holds a bare pointer to the object, so UnwatchValues must run before the object
    // goes. It has to name the same object and method for the two calls to match. Sub-forms are
    // not included; each manager is watched by its own call.
    for (const auto& object : manager->objects) {
        if (object->table) WatchTable(object->table);
        if (object->value) object->value->Advise(CBFunctor0(object.get(), &FormObjTag::ShowAgain));
    }
}
void UnwatchValues(FormMgrTag* manager) {
    for (const auto& object : manager->objects) {
        if (object->table) UnwatchTable(object->table);
        if (object->value) object->value->Unadvise(CBFunctor0(object.get(), &FormObjTag::ShowAgain));
    }
}

void ReadValue(FormObjTag* object) {
    // What is being typed is given up first, so that the stored value is shown and not the
    // unfinished text.
    DropTyped(object);
    // The editor of a cell has `table` set as well; without the IsCell test, reading one cell
    // would read the whole table again.
    if (object->table && !IsCell(*object)) {
        ReadTable(object->table);
    } else if (object->list) {
        ReadListRows(object);
    } else if (object->type == ObjectType::kLink) {
        ReadLink(object);
    } else {
        ShowStored(object);
    }
}
void ReadValues(FormMgrTag* manager) {
    for (const auto& object : manager->objects) ReadValue(object.get());
}

// --- Focus ---

namespace {

constexpr ObjectType kTakesFocus[] = {ObjectType::kField,  ObjectType::kCheck, ObjectType::kRadio,
                                      ObjectType::kButton, ObjectType::kTable, ObjectType::kList};

// The order is that of the layout, depth first: an object, then the footer of its table, then what
// lies on its active sub-form. A footer or sub-form is entered even if its frame takes no focus
// itself.
void AddToChain(const FormMgrTag* manager, std::vector<FormObjTag*>& chain) {
    for (const auto& object : manager->objects) {
        if (CanTakeFocus(object.get())) chain.push_back(object.get());
        if (object->table && object->table->footer) AddToChain(object->table->footer, chain);
        SubFormTag* subForm = object->subTabs ? object->subTabs->GetActive() : object->subForm;
        if (subForm) AddToChain(subForm->manager.get(), chain);
    }
}

}  // namespace

bool CanTakeFocus(const FormObjTag* object) {
    bool isKind =
        std::find(std::begin(kTakesFocus), std::end(kTakesFocus), object->type) != std::end(kTakesFocus);
    // Only a field is passed over for being read-only; a check box or button with such a value
    // stays in the chain.
    bool isShownOnly = object->IsField() && object->value && object->value->IsReadOnly();
    return isKind && !isShownOnly && object->IsEnabled() && IsOnScreen(object);
}

std::vector<FormObjTag*> FocusChain(const FormWinTag* window) {
    std::vector<FormObjTag*> chain;
    AddToChain(window->manager, chain);
    return chain;
}

// The answers to one question stand side by side, and each has a value of its own.
FormObjTag* WhereToBegin(FormObjTag* object, const FormObjTag* from) {
    // Finds the group of radio buttons to which the object belongs and leads to the marked one, so
    // that entering a question lands on its present answer.
    if (!object || object->type != ObjectType::kRadio) return object;
    std::vector<FormObjTag*> answers;
    for (FormObjTag* each : FocusChain(object->manager->window)) {
        const bool isRadio = each->type == ObjectType::kRadio;
        const auto hasItsValue = [each](const FormObjTag* other) {
            return other->look->Number("value") == each->look->Number("value");
        };
        // A group ends at an object of another type or at a value that it already has. Radios with
        // the values 1, 2, 1, 2 are thus two questions, split before the third. If the finished
        // group holds the object, the loop stops and keeps it.
        if (!isRadio || std::ranges::any_of(answers, hasItsValue)) {
            if (std::ranges::count(answers, object)) break;
            answers.clear();
        }
        if (isRadio) answers.push_back(each);
    }
    const auto marked = std::ranges::find_if(answers, &FormObjTag::isChecked);
    // Coming from within the same group, the focus goes to the object asked for; otherwise the
    // user could never move off the marked answer.
    return marked == answers.end() || std::ranges::count(answers, from) ? object : *marked;
}

FormObjTag* FocusedObject(FormWinTag* window) {
    return window ? window->manager->current : nullptr;
}

// The focus is recorded twice: in the window's manager, wherever the object lies, and in the
// object's own manager. Both must change together. Nothing is stored and no event is sent here;
// MoveFocusTo does that.
void SetFocused(FormWinTag* window, FormObjTag* object) {
    if (FormObjTag* before = FocusedObject(window)) {
        before->manager->current = nullptr;
        GetEngineView().ObjectChanged(before);
    }
    window->manager->current = object;
    if (!object) return;
    object->manager->current = object;
    GetEngineView().ObjectChanged(object);
}

// Stores what was typed, tells the old object that it is left, moves the focus, then tells the new
// one. A null object just takes the focus away. False means that the focus did not get to the
// object, be it for a refused value or because the form chose otherwise.
bool MoveFocusTo(FormWinTag* window, FormObjTag* object, StoreMode mode) {
    FormObjTag* before = FocusedObject(window);
    if (before == object) return true;
    WindowAtWork atWork(window);
    if (before) {
        bool isStored = before->table ? StoreTableTyped(before->table, mode) : StoreTyped(before, mode);
        if (!isStored) return false;
        // A form that puts the focus elsewhere while it handles the value has the last word.
        if (FocusedObject(window) != before) return FocusedObject(window) == object;
        if (object && !IsOnScreen(object)) return false;  // the value has hidden it
        if (before->table) LeaveTable(before->table);
        SendEvent(before, kFormObjLeft);
        // The event has run the form's code again, so the check is repeated; going on would
        // override a focus that the form has just set.
        if (FocusedObject(window) != before) return FocusedObject(window) == object;
    }
    SetFocused(window, object);
    // Sent after the change, so the handler already finds the object focused. The answer stays
    // true even if the handler moves the focus on.
    if (object) SendEvent(object, kFormObjFocus);
    return true;
}

// --- What is being typed ---

namespace {

// Every object of the window that may hold typed text: the focused one, and those into which the form has put
// some.
std::vector<FormObjTag*> TypedObjects(FormWinTag* window) {
    std::vector<FormObjTag*> typed;
    for (FormMgrTag* manager : ActiveAreas(window->manager)) {
        for (const auto& object : manager->objects) {
            // A table is always taken, since its typed text sits in cell editors that are not
            // among the manager's objects. The list is made before anything is stored, so handlers
            // that change the focus do not disturb the loops over it.
            if (object->isTyping || object->table) typed.push_back(object.get());
        }
    }
    return typed;
}

}  // namespace

bool StoreAllTyped(FormWinTag* window, StoreMode mode) {
    WindowAtWork atWork(window);
    for (FormObjTag* object : TypedObjects(window)) {
        if (object->table ? StoreTableTyped(object->table, mode) : StoreTyped(object, mode)) continue;
        // SetFocused and not MoveFocusTo, which would first store the text of the object now
        // focused and could be refused in its turn. What was stored before the refusal stays
        // stored.
        if (FocusedObject(window) != object && CanTakeFocus(object)) SetFocused(window, object);
        return false;
    }
    return true;
}

// Unlike StoreAllTyped, this goes on after a refusal and leaves the focus where it is.
void StoreValidTyped(FormWinTag* window, RefusedText refused) {
    constexpr StoreMode kSilently{false, true};
    const bool isDropped = refused == RefusedText::kIsDropped;
    WindowAtWork atWork(window);
    for (FormObjTag* object : TypedObjects(window)) {
        if (object->table) {
            // A refused text is dropped only if the caller asks for it; otherwise it stays as
            // being typed.
            if (!StoreTableTyped(object->table, kSilently) && isDropped) DropTableTyped(object->table);
        } else if (object->isTypedByForm || (!StoreTyped(object, kSilently) && isDropped)) {
            DropTyped(object);
        }
    }
}

void DropAllTyped(FormWinTag* window) {
    for (FormObjTag* object : TypedObjects(window)) {
        // A table needs both calls: the first for its cells, the second for the object itself.
        if (object->table) DropTableTyped(object->table);
        DropTyped(object);
    }
}
