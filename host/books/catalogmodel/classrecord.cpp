/*
 * Sets up the list of classes, kept in the table "class" with no fields beyond the common ones,
 * and ties CClass records to it.
 */
#include "host/books/catalogmodel/classrecord.h"

#include "host/books/catalogmodel/lists.h"

namespace {

const EdListFields kFields;

EdListTag g_list({
    .number = kClassList,
    .table = "class",
    .title = "Classes",
    .single = "class",
    .fields = kFields,
    .make = &MakeEdListElement<CClass>,
});

}  // namespace

EdListTag* GetClassListPtr() {
    return &g_list;
}

CClass::CClass(int32_t recNum, FeatureType) : CAbstractEdListElement(&g_list, recNum) {}
