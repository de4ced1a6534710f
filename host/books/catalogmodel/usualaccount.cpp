/*
 * Suggests accounts for new records: the one used last in a field, or one found or made by name.
 */
#include "host/books/catalogmodel/usualaccount.h"

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/recordelements/edlist.h"
#include "host/books/storekernel/companyfile.h"

int32_t LastAccountIn(const CAbstractEdListElement& element, const EdListField& field) {
    // SQL can't bind names of columns and tables as parameters, so they are joined into the text.
    const std::string column = field.column;
    Sql row(("SELECT " + column + " FROM " + element.GetList()->Definition().table +
             " WHERE NOT deleted AND " + column + " > 0 ORDER BY id DESC LIMIT 1")
                .c_str());
    // If the newest record's account is hidden the answer is 0; older records aren't tried.
    const CAccnt account(row.Next() ? int32_t(row.Int(0)) : 0);
    return account.GetIsHidden() ? 0 : account.GetRecNum();
}

// A name found here is not saved a second time. 0 can also mean that saving failed.
int32_t FindOrMakeAccount(const char* name, KxEnumerations::AccntTypeType type) {
    CAccnt account(GetAccntListPtr()->FindChild(0, name));
    if (account.IsValid())
        return account.GetType() == type && !account.GetIsHidden() ? account.GetRecNum() : 0;
    account.SetName(name);
    account.SetType(type);
    return account.Save() ? account.GetRecNum() : 0;
}
