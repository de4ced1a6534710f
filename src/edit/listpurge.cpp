/*
 * Collects the list records that stored lines and masters name into one UsedListItems, which can
 * then be asked about each record. TEditMarkUsedListItems walks all lines and then all masters,
 * and passes the set to its callbacks through the untyped data pointer.
 */
#include "src/edit/listpurge.h"

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/payitem.h"
#include "host/books/catalogmodel/paymeth.h"
#include "host/books/catalogmodel/salesrep.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/commonkit/progress.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/postingfunctions.h"
#include "host/books/postingkernel/targtype.h"

void UsedListItems::Mark(const CAbstractEdListElement& element) {
    // Record numbers are unique only within a list, so the list type is part of the key: account
    // 12 and name 12 stay apart. Marking twice changes nothing.
    if (element.IsValid()) m_used.emplace(element.GetEdListType(), element.GetRecNum());
}
bool UsedListItems::IsUsed(const CAbstractEdListElement& element) const {
    return m_used.count({element.GetEdListType(), element.GetRecNum()}) != 0;
}

bool TEditMarkTargetPartsUsed(TargType* line, UsedListItems* used) {
    used->Mark(line->GetAccnt());
    used->Mark(line->GetClass());
    used->Mark(line->GetName());
    used->Mark(line->GetItem());
    used->Mark(line->GetPayMeth());
    used->Mark(line->GetSecondAccnt());
    used->Mark(line->GetSiblingName());
    used->Mark(line->GetPayItem());
    used->Mark(line->GetSite());
    // True tells the walk to go on.
    return true;
}

bool TEditMarkMasterPartsUsed(MasterType* master, UsedListItems* used) {
    used->Mark(master->GetTerms());
    used->Mark(master->GetRepName());
    used->Mark(master->GetSite());
    return true;
}

bool TEditMarkUsedListItems(UsedListItems* used) {
    auto markLine = [](TargType* line, void* data) {
        // When the progress call returns false, the line is not marked and the walk ends.
        return Percent(1) && TEditMarkTargetPartsUsed(line, static_cast<UsedListItems*>(data));
    };
    auto markMaster = [](MasterType* master, void* data) {
        return TEditMarkMasterPartsUsed(master, static_cast<UsedListItems*>(data));
    };
    // A walk cut short leaves the set incomplete. After false, an unmarked record may still be in
    // use and must not be thrown out.
    return ForEachTarg(markLine, used) && ForEachMaster(markMaster, used);
}
