#include "host/catalogmodel/unit.h"

#include "host/catalogmodel/lists.h"

namespace {

const EdListFields kFields;

EdListTag g_list({
    .number = kUnitList,
    .table = "unit",
    .title = "Units of Measure",
    .single = "unit of measure",
    .fields = kFields,
    .make = &MakeEdListElement<CUnit>,
});

}  // namespace

EdListTag* GetUnitListPtr() {
    return &g_list;
}

CUnit::CUnit(int32_t recNum, FeatureType) : CAbstractEdListElement(&g_list, recNum) {}
