#pragma once
// One entry of a field list: what a data object of a layout is tied to, by the object's id. A list has one
// entry for each field, check box, radio button, table, list, sub-form and tab control of the layout; labels,
// buttons, pictures and lines have none. Colours are the look's own and stand in no list.
//
//   FormWinCreateWithTxnView(module, 22600, &FormProc, nullptr, recNo, TVIEW_TRANSFER, nullptr, form,
//                            {{kDate, kFieldDate, transfer->DateBinder()},
//                             {kFrom, kFieldPickList, transfer->FromAccountBinder(), onlineAccounts}});
//
// A window in which an object is tied to nothing doesn't open; the log names the object.

#include "host/ground/base/fobinder.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/records.h"

class FieldEntry {
  public:
    // Where the value is: a variable, whose type the compiler tells, or a binder, which the engine takes
    // over.
    struct Place {
        Place(std::nullptr_t) {}
        template <class T>
        requires(!std::is_void_v<T> && !std::is_same_v<T, char> && !std::is_base_of_v<FOBinderVoidStar, T>)
            Place(T* ownVariable)
            : variable(ownVariable), type(BoundTypeOf<T>()), size(int32_t(sizeof(T))) {}
        template <size_t kSize>
        Place(char (&ownText)[kSize]) : Place(&ownText) {}
        Place(FOBinderVoidStar* ownBinder) : binder(ownBinder) {}
        void* variable = nullptr;
        BoundType type = BoundType::kNone;
        int32_t size = 0;
        FOBinderVoidStar* binder = nullptr;
    };
    // What the kind needs besides: the view of a list, the choices.
    struct Extra {
        Extra(int32_t ownNumber = 0) : number(ownNumber) {}
        Extra(PickListTag* ownChoices) : pickList(ownChoices) {}
        Extra(ComboBox* ownCombo) : combo(ownCombo) {}
        int32_t number = 0;
        PickListTag* pickList = nullptr;
        ComboBox* combo = nullptr;
    };

    FieldEntry(int16_t objectId, FieldKind fieldKind, Place valuePlace, Extra kindExtra = {})
        : object(objectId), kind(fieldKind), place(valuePlace), extra(kindExtra) {}
    FieldEntry(int16_t fieldKind, Place valuePlace, Extra kindExtra = {})
        : kind(fieldKind), place(valuePlace), extra(kindExtra) {}
    FieldEntry(int16_t objectId, const FieldEntry& entry) : FieldEntry(entry) { object = objectId; }

    static FieldEntry Table(int32_t rowSize, TableProc procedure, TableProc footer = nullptr) {
        FieldEntry entry(kFieldTable, nullptr, rowSize);
        entry.tableProcedure = procedure;
        entry.footerProcedure = footer;
        return entry;
    }
    static FieldEntry SubForm(SubFormProc procedure, void* refCon) {
        FieldEntry entry(kFieldSubForm, nullptr);
        entry.subFormRefCon = refCon;
        entry.subFormProcedure = procedure;
        return entry;
    }
    static FieldEntry SubTabs(SubTabProc procedure) {
        FieldEntry entry(kFieldSubTabs, nullptr);
        entry.subTabProcedure = procedure;
        return entry;
    }
    static FieldEntry Html(LinkProc procedure) {
        FieldEntry entry(kFieldHtml, nullptr);
        entry.linkProcedure = procedure;
        return entry;
    }
    static FieldEntry Tabs(TabProc procedure) {
        FieldEntry entry(0, nullptr);
        entry.tabProcedure = procedure;
        return entry;
    }

    int16_t object = -1;
    int16_t kind;
    Place place;
    Extra extra;
    TableProc tableProcedure = nullptr, footerProcedure = nullptr;
    SubFormProc subFormProcedure = nullptr;
    void* subFormRefCon = nullptr;
    SubTabProc subTabProcedure = nullptr;
    TabProc tabProcedure = nullptr;
    LinkProc linkProcedure = nullptr;
};
