#pragma once
// One entry of a field list: what a data object of a layout is tied to. A list has one entry for each field,
// check box, radio button, table, list, sub-form and tab control of the layout, in the layout's order;
// labels, buttons, pictures and lines have none. Colours are the look's own and stand in no list.
//
//   FormWinCreateWithTxnView(module, 22600, &FormProc, nullptr, recNo, TVIEW_TRANSFER, nullptr, form,
//                            {{kFieldDate, 2, transfer->DateBinder()},
//                             {kFieldPickList, 2, transfer->FromAccountBinder(), onlineAccounts}});

#include "host/ground/base/fobinder.h"
#include "host/screen/screenengine/records.h"

class FieldEntry {
  public:
    // Where the value is: a variable, or a binder, which the engine takes over.
    struct Place {
        Place(std::nullptr_t) {}
        Place(void* ownVariable) : variable(ownVariable) {}
        Place(FOBinderVoidStar* ownBinder) : binder(ownBinder) {}
        void* variable = nullptr;
        FOBinderVoidStar* binder = nullptr;
    };
    // What the kind needs besides: a size, the view of a list, the choices.
    struct Extra {
        Extra(int32_t ownNumber = 0) : number(ownNumber) {}
        Extra(PickListTag* ownChoices) : pickList(ownChoices) {}
        Extra(ComboBox* ownCombo) : combo(ownCombo) {}
        int32_t number = 0;
        PickListTag* pickList = nullptr;
        ComboBox* combo = nullptr;
    };

    // Mode 0: a variable; 2: a binder whose value is a reference; 3: a binder that answers a value.
    FieldEntry(int16_t fieldKind, int16_t mode, Place valuePlace, Extra kindExtra = {})
        : kind(fieldKind), place(valuePlace), extra(kindExtra) {
        KX_VERIFY((mode != 0) == (place.binder != nullptr));
    }

    static FieldEntry Table(int32_t rowSize, TableProc procedure, TableProc footer = nullptr) {
        FieldEntry entry(kFieldTable, 0, nullptr, rowSize);
        entry.tableProcedure = procedure;
        entry.footerProcedure = footer;
        return entry;
    }
    static FieldEntry SubForm(SubFormProc procedure, void* refCon) {
        FieldEntry entry(kFieldSubForm, 0, refCon);
        entry.subFormProcedure = procedure;
        return entry;
    }
    static FieldEntry SubTabs(SubTabProc procedure) {
        FieldEntry entry(kFieldSubTabs, 0, nullptr);
        entry.subTabProcedure = procedure;
        return entry;
    }
    static FieldEntry Html(LinkProc procedure) {
        FieldEntry entry(kFieldHtml, 0, nullptr);
        entry.linkProcedure = procedure;
        return entry;
    }
    static FieldEntry Tabs(TabProc procedure) {
        FieldEntry entry(0, 0, nullptr);
        entry.tabProcedure = procedure;
        return entry;
    }

    int16_t kind;
    Place place;
    Extra extra;
    TableProc tableProcedure = nullptr, footerProcedure = nullptr;
    SubFormProc subFormProcedure = nullptr;
    SubTabProc subTabProcedure = nullptr;
    TabProc tabProcedure = nullptr;
    LinkProc linkProcedure = nullptr;
};
