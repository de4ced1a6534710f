#include "host/screen/screenengine/subforms.h"

#include <algorithm>
#include <sstream>

#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/handles.h"
#include "host/screen/screenengine/input.h"
#include "host/screen/screenengine/view.h"

namespace {

// The form lays the sub-form out when it is asked here.
void MakeManager(SubFormTag* subForm, SubFormProc procedure) {
    const FormMgrTag* outer = subForm->object->manager;
    subForm->manager = std::make_unique<FormMgrTag>();
    FormMgrTag* manager = subForm->manager.get();
    manager->subForm = subForm;
    manager->window = outer->window;
    manager->procedure = procedure;
    SubFormSetRefCon(subForm, subForm->refCon);
    SendEvent(manager, kFormSubFormLayout, 0, reinterpret_cast<int64_t>(subForm));
    SizeParts(subForm->object);
}

// What was focused may lie under another tab now.
void LeaveCovered(FormWinTag* window) {
    const FormObjTag* focused = FocusedObject(window);
    if (focused && !IsOnScreen(focused)) MoveFocusTo(window, nullptr);
}

template <class Use>
void ForEachTab(const FormObjTag* object, Use use) {
    for (const ResourceNode& node : object->look->children) {
        if (node.key == "tab") use(node);
    }
}

}  // namespace

int32_t StripHeightOf(const FormObjTag* frame) {
    return frame->subTabs && frame->subTabs->hasStrip ? kTabStripHeight : 0;
}

// --- Sub-forms ---

void MakeSubForm(FormObjTag* object, const FieldEntry& entry) {
    object->subForm = new SubFormTag;
    object->subForm->object = object;
    object->subForm->refCon = entry.subFormRefCon;
    MakeManager(object->subForm, entry.subFormProcedure);
}

void ReadySubForm(SubFormTag* subForm) {
    if (subForm->isReady) return;
    subForm->isReady = true;
    SendEvent(subForm->manager.get(), kFormSubFormReady);
    WatchValues(subForm->manager.get());
}

int16_t SubFormSetOffsets(SubFormTag* subForm, HINSTANCE module, int16_t layout, int,
                          const std::vector<FieldEntry>& fields) {
    return subForm && BuildObjects(subForm->manager.get(), module, layout, fields) ? 0 : -1;
}

void SubFormSetRefCon(SubFormTag* subForm, void* refCon) {
    if (!subForm) return;
    subForm->refCon = refCon;
    if (subForm->manager) subForm->manager->refCon = refCon;
}

void* SubFormGetRefCon(SubFormTag* subForm) {
    return subForm ? subForm->refCon : nullptr;
}

void* SubFormGetRefConFromFormMgr(FormMgrTag* manager) {
    return manager ? SubFormGetRefCon(manager->subForm) : nullptr;
}

POINT OriginOf(const FormMgrTag* manager) {
    const FormObjTag* frame = manager->subForm ? manager->subForm->object
                              : manager->table ? manager->table->object
                                               : nullptr;
    if (!frame) return {};
    POINT origin = OriginOf(frame->manager);
    origin.x += frame->rect.left;
    if (frame->table) {
        origin.y += frame->rect.bottom - manager->height;
    } else {
        origin.y += frame->rect.top + StripHeightOf(frame);
    }
    return origin;
}

// --- Sub-tab controls ---

SubFormTag* SubTabTag::GetActive() const {
    const int16_t index = SubTabGetOffset(const_cast<SubTabTag*>(this), activeTab);
    return index < 0 ? nullptr : subForms[size_t(index)];
}

SubTabTag::~SubTabTag() {
    for (SubFormTag* subForm : subForms) delete subForm;
}

namespace {

int64_t Ask(SubTabTag* tabs, SubTabMsgType message, int16_t tab, void* value = nullptr) {
    return tabs->procedure ? tabs->procedure(tabs, message, tab, reinterpret_cast<int64_t>(value), 0) : 0;
}

// The tab is the active one from here on, so that its objects are found while the form lays them out. False:
// the form has nothing for it, and the tab before stays.
bool MakeTab(SubTabTag* tabs, int16_t tab) {
    const int16_t before = tabs->activeTab;
    SubFormTag*& place = tabs->subForms[size_t(SubTabGetOffset(tabs, tab))];
    tabs->activeTab = tab;
    if (place) return true;
    auto subForm = std::make_unique<SubFormTag>();
    subForm->object = tabs->object;
    SubFormProc procedure = nullptr;
    Ask(tabs, kSubTabGetProcedure, tab, &procedure);
    if (Ask(tabs, kSubTabMake, tab, subForm.get()) != 0) {
        tabs->activeTab = before;
        return false;
    }
    place = subForm.release();
    MakeManager(place, procedure);
    return true;
}

}  // namespace

void MakeSubTabs(FormObjTag* object, const FieldEntry& entry) {
    auto* tabs = new SubTabTag;
    object->subTabs = tabs;
    tabs->object = object;
    tabs->procedure = entry.subTabProcedure;
    tabs->hasStrip = object->look->Text("strip") != "none";
    tabs->dataHandle = object->manager->window->dataHandle;
    ForEachTab(object, [tabs](const ResourceNode& tab) {
        tabs->tabs.push_back(int16_t(tab.Number("id")));
        tabs->titles.push_back(tab.Text("title").c_str());
        tabs->subForms.push_back(nullptr);
    });
    const int16_t first = int16_t(Ask(tabs, kSubTabGetFirst, 0));
    if (SubTabGetOffset(tabs, first) >= 0) {
        MakeTab(tabs, first);
    } else if (!tabs->tabs.empty()) {
        MakeTab(tabs, tabs->tabs.front());
    }
}

void* FOSubGetDataHandle(SubTabTag* tabs) {
    return tabs ? tabs->dataHandle : nullptr;
}

SubFormTag* FOSubTabGetSubFormHandle(SubTabTag* tabs) {
    return tabs ? tabs->GetActive() : nullptr;
}

int16_t FOSubTabGetActiveTab(SubTabTag* tabs) {
    return tabs ? tabs->activeTab : int16_t(0);
}

int16_t SubTabGetOffset(SubTabTag* tabs, int16_t tab) {
    if (!tabs) return -1;
    const auto place = std::find(tabs->tabs.begin(), tabs->tabs.end(), tab);
    return place == tabs->tabs.end() ? int16_t(-1) : int16_t(place - tabs->tabs.begin());
}

void FOSubTabSetActiveTab(SubTabTag* tabs, int16_t tab, int) {
    if (SubTabGetOffset(tabs, tab) < 0 || tab == tabs->activeTab) return;
    FormWinTag* window = tabs->object->manager->window;
    const WindowAtWork atWork(window);
    if (!StoreAllTyped(window) || !MakeTab(tabs, tab)) return;
    // While the window is still being made, all its parts are made ready together.
    SubFormTag* subForm = tabs->GetActive();
    if (!subForm->isReady && (window->stage == FormWinTag::kOpen || window->isLoading)) {
        ReadySubForm(subForm);
        for (SubFormTag* inner : AllSubForms(subForm->manager.get())) ReadySubForm(inner);
        if (!window->isLoading) {
            for (FormMgrTag* manager : ActiveManagers(subForm->manager.get())) ReadValues(manager);
        }
    }
    LeaveCovered(window);
    FillCommands(window);
    GetEngineView().ObjectChanged(tabs->object);
}

// --- Tab sets ---

namespace {

TabTag::Page* FindPage(FormObjTag* set, int16_t tab) {
    if (!set || !set->tabs) return nullptr;
    auto& pages = set->tabs->pages;
    const auto page =
        std::find_if(pages.begin(), pages.end(), [tab](const auto& each) { return each.id == tab; });
    return page == pages.end() ? nullptr : &*page;
}

bool CanOpen(const TabTag::Page& page) {
    return page.isEnabled && !page.isRemoved;
}

void Tell(TabTag* tabs, TabMsgType message) {
    if (tabs->procedure) tabs->procedure(tabs, message, tabs->activeTab, 0, 0);
}

}  // namespace

void MakeTabs(FormObjTag* object, const FieldEntry& entry) {
    object->tabs = new TabTag;
    object->tabs->object = object;
    object->tabs->procedure = entry.tabProcedure;
    ForEachTab(object, [object](const ResourceNode& tab) {
        TabTag::Page page;
        page.id = int16_t(tab.Number("id"));
        page.title = tab.Text("title").c_str();
        std::istringstream objects(tab.Text("objects"));
        for (int16_t id = 0; objects >> id;) page.objects.push_back(id);
        object->tabs->pages.push_back(std::move(page));
    });
    if (!object->tabs->pages.empty()) object->tabs->activeTab = object->tabs->pages.front().id;
}

int16_t FOTabGetActiveTab(FormObjTag* set) {
    return set && set->tabs ? set->tabs->activeTab : int16_t(0);
}

void FOTabSetActiveTab(FormObjTag* set, int16_t tab, int) {
    const TabTag::Page* page = FindPage(set, tab);
    if (!page || !CanOpen(*page) || set->tabs->activeTab == tab) return;
    FormWinTag* window = set->manager->window;
    const WindowAtWork atWork(window);
    if (!StoreAllTyped(window)) return;
    Tell(set->tabs, kTabAboutToShow);
    set->tabs->activeTab = tab;
    Tell(set->tabs, kTabShown);
    LeaveCovered(window);
    GetEngineView().ObjectChanged(set);
    SendEvent(set, kFormObjClick, 0, tab);
}

void FoTabActivateNextTab(FormObjTag* set) {
    const TabTag::Page* active = FindPage(set, FOTabGetActiveTab(set));
    if (!active) return;
    const auto& pages = set->tabs->pages;
    const size_t first = size_t(active - pages.data());
    for (size_t n = 1; n < pages.size(); ++n) {
        const TabTag::Page& next = pages[(first + n) % pages.size()];
        if (CanOpen(next)) return FOTabSetActiveTab(set, next.id);
    }
}

namespace {

template <class Change>
void ChangePage(FormObjTag* set, int16_t tab, Change change) {
    TabTag::Page* page = FindPage(set, tab);
    if (!page) return;
    change(*page);
    GetEngineView().ObjectChanged(set);
}

}  // namespace

void FOTabSetTitle(FormObjTag* set, int16_t tab, int16_t part, const char* text) {
    ChangePage(set, tab, [=](TabTag::Page& page) { (part == kTabTotal ? page.total : page.title) = text; });
}
void FOTabEnableTab(FormObjTag* set, int16_t tab) {
    ChangePage(set, tab, [](TabTag::Page& page) { page.isEnabled = true; });
}
void FOTabDisableTab(FormObjTag* set, int16_t tab) {
    ChangePage(set, tab, [](TabTag::Page& page) { page.isEnabled = false; });
}
void FOTabRemoveTab(FormObjTag* set, int16_t tab, int) {
    ChangePage(set, tab, [](TabTag::Page& page) { page.isRemoved = true; });
    if (FOTabGetActiveTab(set) == tab) FoTabActivateNextTab(set);
}

// --- Both ---

namespace {

// The tabs of a transaction window are kinds of transactions, and the window shows one record: that is left
// as with New, and a new one of the other kind begins.
void BeginOnTab(SubTabTag* tabs, int16_t tab) {
    if (SubTabGetOffset(tabs, tab) < 0 || tab == tabs->activeTab) return;
    FormWinTag* window = tabs->object->manager->window;
    const WindowAtWork atWork(window);
    if (SaveWindow(window, kButtonNew) == SaveOutcome::kStays || !IsOpen(window)) return;
    window->isLoading = true;  // the restart reads the values
    FOSubTabSetActiveTab(tabs, tab, 1);
    RestartWindow(window, kButtonNew);
}

}  // namespace

void Input::ClickTab(FormObjTag* object, int16_t tab) {
    if (!TakesInput(object)) return;
    if (object->subTabs && object->manager->window->hasTxnView) {
        BeginOnTab(object->subTabs, tab);
    } else if (object->subTabs) {
        FOSubTabSetActiveTab(object->subTabs, tab, 1);
    } else {
        FOTabSetActiveTab(object, tab);
    }
}

void Input::OpenTab(FormObjTag* object, int16_t tab) {
    FormMgrTag* manager = object->manager;
    ClickTab(object, tab);
    if (!IsLiveHandle(manager, kFormManagerHandle) || FOTabGetActiveTab(object) != tab) return;
    const auto lines = std::ranges::find_if(
        manager->objects, [](const auto& each) { return each->table && IsOnScreen(each.get()); });
    if (lines != manager->objects.end()) EnterFreeRow((*lines)->table);
}

void SizeParts(FormObjTag* object) {
    const int32_t width = object->rect.right - object->rect.left,
                  height = object->rect.bottom - object->rect.top;
    if (object->table && object->table->footer)
        SizeObjects(object->table->footer, width, object->table->footer->height);
    if (object->subForm) SizeObjects(object->subForm->manager.get(), width, height);
    if (!object->subTabs) return;
    for (SubFormTag* subForm : object->subTabs->subForms) {
        if (subForm) SizeObjects(subForm->manager.get(), width, height - StripHeightOf(object));
    }
}
