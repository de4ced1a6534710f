#include "host/catalogmodel/site.h"

#include "host/catalogmodel/lists.h"

namespace {

const EdListFields kFields;

EdListTag g_list({
    .number = kSiteList,
    .table = "site",
    .title = "Inventory Sites",
    .single = "site",
    .fields = kFields,
    .make = &MakeEdListElement<CSite>,
});

}  // namespace

EdListTag* GetSiteListPtr() {
    return &g_list;
}

CSite::CSite(int32_t recNum, FeatureType) : CAbstractEdListElement(&g_list, recNum) {}
