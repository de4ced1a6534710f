#pragma once
// Windows, their objects and line tables, as the forms see them. The engine keeps the whole state here: where
// an object lies (at 96 dots per inch), what it shows, what is being typed. The desktop view paints this
// state and nothing else, and turns clicks and keys into the calls of input.h.

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "host/ground/base/functors.h"
#include "host/ground/base/ids.h"
#include "host/ground/base/system.h"
#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/screenengine/formanswers.h"

enum FieldKind : int16_t;
enum FormEventType : int32_t;
enum PopMsgTag : int32_t;
enum SubTabMsgType : int32_t;
enum TabMsgType : int32_t;
class ComboBox;
class KXCommandMap;
class CKXNavBar;
class FOBinderVoidStar;
struct CFilter;
struct EditProtocol;  // fieldedit.h: what is asked and told while a value is edited
struct FOTxlTag;
struct FormMgrTag;
struct FormObjTag;
struct FormWinTag;
struct PickListTag;
struct SubFormTag;
struct SubTabTag;
struct TabTag;
struct TableDrawInfoTag;  // a cell that its form draws itself; none does yet
struct TevraTableTag;
struct ListObjTag;
class BoundValue;  // boundvalue.h: what a field or cell is tied to

using FormMgrType = FormMgrTag;
using FormWinType = FormWinTag;

using FormProc = int64_t (*)(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                             int64_t d1, int64_t d2);
using SubFormProc = int64_t (*)(FormMgrTag* manager, FormEventType event, FormObjTag* object, int16_t objId,
                                int64_t d1, int64_t d2);
using TableProc = int64_t (*)(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);
using FormObjProc = int64_t (*)(FormObjTag* object, int16_t message, int64_t p1, int64_t p2);
using SubTabProc = int64_t (*)(SubTabTag* tabs, SubTabMsgType message, int16_t tab, int64_t v1, int64_t v2);
// Hears which link of an HTML object was clicked: "callback://TURNOFF" comes as "TURNOFF".
using LinkProc = int64_t (*)(FormObjTag* object, MiniHTMLMsgType message, int64_t link, int64_t unused);
using TabProc = int64_t (*)(TabTag* tabs, TabMsgType message, int16_t tab, int64_t v1, int64_t v2);

// How an object of a layout behaves; its bound kind (FieldKind) comes from the form's field list.
enum class ObjectType : uint8_t {
    kLabel,
    kField,  // text, date, amount, number, list field: what its FieldKind says
    kCheck,
    kRadio,
    kButton,
    kTable,
    kList,
    kSubForm,
    kSubTabs,
    kTabs,
    kPicture,
    kLine,
    kHtml,
    kContainer,  // room for a strip of commands or a hosted window
    kLink,       // a line of text that its form may replace, and the command behind it
};

// The list that drops from a field or cell, where it has several columns.
struct DropShape {
    static constexpr int32_t kColumns = 3;
    int32_t width = 0;              // 0: as wide as its entries
    int16_t stops[kColumns - 1]{};  // where the second and third column begin; 0: there is none
    bool isRight[kColumns]{};       // the column's texts keep to the right
};

// Flags of an object.
constexpr uint32_t kObjShown = 0x1, kObjEnabled = 0x2, kObjIsLabel = 0x4, kObjIsCheck = 0x10,
                   kObjUnchanged = 0x80, kObjRefusedBefore = 0x100, kObjIsListField = 0x400;

// An object of a layout. The editor of a table column and a field of a footer are such objects too: they lie
// on no layout, but are typed into, read and stored by the same calls.
struct FormObjTag {
    int16_t id = 0;
    int16_t kind = 0;      // FieldKind of what it is bound to, 0 for none
    int16_t columnId = 0;  // of the column whose cells it edits; `table` is that table then
    RECT rect;
    uint32_t flags = kObjShown | kObjEnabled | kObjUnchanged;
    uint32_t style = 0;
    FormObjProc procedure = nullptr;  // replaceable; the old one is called on
    FormMgrTag* manager = nullptr;

    // From the layout.
    ObjectType type = ObjectType::kLabel;
    Util::TString title;  // caption of a button, a label or a check box, label of a field; "&" marks its key
    const ResourceNode* look = nullptr;  // the layout's own words for the view: role, label side, anchors
    RECT layoutRect;

    // What it shows.
    Util::TString shown;  // text of the stored value, formatted
    Util::TString typed;  // what is being typed; counts while isTyping
    bool isTyping = false;
    bool isTypedByForm = false;  // FormWinSetObjTitle put the text there, no person
    bool isAgreed = false;       // the form was asked whether this may be typed
    int32_t format = 0;
    int16_t textColour = -1, background = -1;  // pens (GetPenColour), -1 the look's own
    HFONT font = nullptr;                      // null: the look's own
    bool isChecked = false;
    Util::TString staticText;  // a currency beside an amount
    FOEditCustomStaticTextStyleTag staticTextStyle = kNoStaticText;

    // What it is tied to.
    const EditProtocol* protocol = nullptr;  // a field's, a cell's or a footer field's
    std::shared_ptr<BoundValue> value;       // of a cell editor: the cell of the current row
    int16_t view = 0;                        // to which a list field is limited, 0 none
    int16_t viewOfNew = 0;                   // of records that are added from it; 0: as `view`
    std::vector<std::unique_ptr<CFilter>> filters;
    PickListTag* pickList = nullptr;
    std::unique_ptr<PickListTag> layoutChoices;  // those that the layout names
    ComboBox* combo = nullptr;
    TevraTableTag* table = nullptr;
    SubFormTag* subForm = nullptr;
    SubTabTag* subTabs = nullptr;
    TabTag* tabs = nullptr;
    ListObjTag* list = nullptr;
    LinkProc linkProcedure = nullptr;
    std::unique_ptr<HostBitmap> picture;          // as its form has changed it; null: the layout's own
    HWND container = nullptr, control = nullptr;  // hostedcontrols.h
    // Of its form, at the right end of a field or cell: it drops the list that the form fills, or calls it.
    struct Button {
        bool dropsList = false;
        void (*clicked)(FormObjTag*) = nullptr;
        HBITMAP sign = nullptr;  // null: the look's own
    } button;

    bool IsShown() const { return (flags & kObjShown) != 0; }
    bool IsEnabled() const { return (flags & kObjEnabled) != 0; }
    bool IsField() const { return type == ObjectType::kField; }
    bool IsSwitch() const { return type == ObjectType::kCheck || type == ObjectType::kRadio; }
    void ShowAgain();  // called by the owner of its value
    FormObjTag();
    ~FormObjTag();
};

// The objects of a window, a sub-form or a table footer.
struct FormMgrTag {
    SubFormProc procedure = nullptr;  // a window's own manager passes events on to the window's procedure
    void* refCon = nullptr;
    void* dataHandle = nullptr;
    FormWinTag* window = nullptr;
    SubFormTag* subForm = nullptr;   // null: the window's own manager
    TevraTableTag* table = nullptr;  // whose footer it is
    int16_t formId = 0;
    int32_t width = 0, height = 0, minWidth = 0, minHeight = 0;
    std::vector<std::unique_ptr<FormObjTag>> objects;  // in layout order
    FormObjTag* current = nullptr;                     // has the focus
    FormObjTag* clicked = nullptr;                     // is being clicked
    uint8_t busy = 0;                                  // bit 1 while the window is being saved or closed
    uint8_t ribbonTextBox = 0;
    int16_t focusObject = 0;

    HINSTANCE module = nullptr;                              // where its layout comes from
    std::vector<std::unique_ptr<FOBinderVoidStar>> binders;  // of its field list; they go after event 29
    FormMgrTag();
    ~FormMgrTag();
};

// A form inside a window, with its own objects, procedure and reference value.
struct SubFormTag {
    std::unique_ptr<FormMgrTag> manager;
    FormObjTag* object = nullptr;  // the frame in which it lies, or the sub-tab control
    void* refCon = nullptr;
    bool isReady = false;  // it was told that the window exists (144), and its values are watched
};

// A sub-tab control: a sub-form a tab, made when it is first shown.
struct SubTabTag {
    FormObjTag* object = nullptr;
    SubTabProc procedure = nullptr;
    void* dataHandle = nullptr;
    int16_t activeTab = 0;
    std::vector<int16_t> tabs;  // ids, in the order of the layout
    std::vector<Util::TString> titles;
    std::vector<SubFormTag*> subForms;  // one a tab; null: not made yet
    bool hasStrip = true;               // of tabs to click; else only the form chooses one
    SubFormTag* GetActive() const;
    ~SubTabTag();
};

// A tab set of a layout: it shows one group of the objects that lie on it.
struct TabTag {
    FormObjTag* object = nullptr;
    TabProc procedure = nullptr;
    int16_t activeTab = 0;
    struct Page {
        int16_t id = 0;
        Util::TString title, total;
        bool isEnabled = true, isRemoved = false;
        std::vector<int16_t> objects;
    };
    std::vector<Page> pages;
};

struct FormWinTag {
    FormProc procedure = nullptr;
    FormMgrTag* manager = nullptr;
    int32_t layout = 0;
    uint32_t flags = 0;  // 0x2 while the window is emptied for another template
    uint8_t delayedRestart = 0;

    HWND handle = nullptr;
    FormWinTag* handleData = this;  // what index 0 of the handle points to
    HINSTANCE module = nullptr;
    Util::TString title;
    void* refCon = nullptr;
    void* dataHandle = nullptr;
    uint32_t recNum = 0;
    TViewType view = TVIEW_ANY;
    bool hasTxnView = false;
    bool isModal = false;
    bool isReadOnly = false;
    bool isLoading = false;  // its values are about to be read
    enum Stage : uint8_t { kBeingMade, kOpen, kClosing, kDestroyed } stage = kBeingMade;
    int16_t* result = nullptr;  // of a modal window
    int16_t defaultButton = 0;
    std::unique_ptr<KXCommandMap> commands;
    std::unique_ptr<CKXNavBar> bar;
    bool selectsText = true;  // the focused field shows its text selected
    bool acceptsBarcodes = false;
    int running = 0;  // events and commands of this window under way
    struct Request {
        std::function<void()> act;
        int64_t click = 0;  // what a posted click does, so that the same is not done twice
    };
    std::vector<Request> requests;  // of its handlers; done when nothing of it runs
    int missedTurns = 0;            // of requests, while something ran
    std::shared_ptr<bool> isGone = std::make_shared<bool>(false);  // outlives the window
    bool IsHidden() const;  // kept by its form after closing, or not shown yet
    FormWinTag();
    ~FormWinTag();
};

// What a link says and what it does; left empty, the layout's text stays.
struct LinkMsgTag {
    Util::TString kind, text, command;
};

struct KeyEvenInfoTag {
    int16_t* key;  // the code comes first; handlers may replace it
};

// --- Line tables ---

struct TevraTableFieldType {
    int16_t id = 0;
    FieldKind kind = FieldKind(1);  // kFieldText
    bool visible = true;

    Util::TString title;
    int32_t width = 0;        // at the layout's size; one column takes the room that is left
    int32_t chosenWidth = 0;  // by the user, who has dragged its border; 0: none
    bool stretches = false;
    bool isEnabled = true;
    int32_t format = 0;
    int16_t view = 0;
    std::unique_ptr<FormObjTag> editor;  // the cell editor, one a column
};

constexpr uint32_t kTableSorts = 0x1, kTableDeleting = 0x80, kTableDrawing = 0x1000 | 0x10000;

struct TevraTableTag {
    int16_t columnResource = 0;
    int32_t totFields = 0;
    std::vector<TevraTableFieldType> fields;  // in table order
    int64_t currentRow = -1;
    int16_t currentField = 0;
    void* rowBuffer = nullptr;  // of the current row
    uint32_t flags = kTableSorts;
    FormMgrTag* manager = nullptr;  // what the table lies on
    FormMgrTag* footer = nullptr;
    ListObjTag* hList = nullptr;

    FormObjTag* object = nullptr;  // its object in the layout
    TableProc procedure = nullptr, footerProcedure = nullptr;
    struct Rows;  // tablerows.h: buffers, count, marks
    std::unique_ptr<Rows> rows;
    TevraTableTag();
    ~TevraTableTag();
};

struct PopValidateInfo {
    int16_t column;
    int16_t mayShowMessages;
    int16_t byUser;
};
struct PopValidateRowInfo {
    int16_t interactive;  // 0: pass without a message
    int64_t row;
};
struct CellAdvisor {
    CBFunctor0 changed;              // shows the cell of the current row again
    CBFunctor1<int32_t> rowChanged;  // of the given row
};
struct TableRowStyleTag {
    int64_t row;
    uint16_t flags;
    int16_t textColour;
    int16_t background;
};

// Is the handle a live form manager (1) or form window (2)?
bool IsLiveHandle(const void* handle, int32_t kind);
