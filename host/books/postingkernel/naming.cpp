#include "host/books/postingkernel/naming.h"

#include "host/books/storekernel/companyfile.h"
#include "host/ground/baseruntime/resources.h"

Util::TString TitleOfTransaction(uint32_t master) {
    constexpr int16_t kViewNames = 4300;
    Util::TString title;
    Sql source("SELECT view, document FROM line WHERE master = ? AND place = 0");
    if (!source.With(master).Next()) return title;
    Util::GetResourceManager()->LoadString(GetKXWinInstance(), kViewNames, int16_t(source.Int(0)), title);
    return *source.Text(1) ? title + " " + source.Text(1) : title;
}
