/*
 * Puts together the words by which messages call a transaction. The short title is read straight
 * from the stored first line, while the description works on a transaction in memory, or on a
 * stored one that is read first. Both begin with the kind of the view and prefer the document
 * number. The title falls back on the amount where there is no number; the description gives the
 * amount in either case and ends with the name or, failing that, the date.
 */
#include "host/books/postingkernel/naming.h"

#include <algorithm>
#include <string>

#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/datetype.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/baseruntime/englishletters.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"

namespace {

Util::TString TextOf(int16_t list, int16_t entry) {
    Util::TString text;
    Util::GetResourceManager()->LoadString(GetKXWinInstance(), list, entry, text);
    return text;
}

Util::TString NameOfKind(int16_t view) {
    constexpr int16_t kViewNames = 4300;
    // The view's number is the entry in the string list, so the two have to stay in step.
    return TextOf(kViewNames, view);
}

// Empty as well while a word like "To Print" stands in its place.
Util::TString NumberOf(const char* document) {
    // One digit anywhere is enough: "A2" is a number. The text must not be null, as a string_view
    // is made from it.
    return std::string_view(document).find_first_of("0123456789") == std::string_view::npos ? "" : document;
}

// What stands before the name; the others are told by their date.
const char* BeforeName(TViewType view) {
    // The words bring their own spaces, as the caller joins them directly to the text and the
    // name.
    switch (view) {
        case TVIEW_INVOICE:
        case TVIEW_CASHSALE:
        case TVIEW_CREDMEMO:
        case TVIEW_SALESORDER:
        case TVIEW_ESTIMATE:
        case TVIEW_STMTCHG:
            return " for ";
        case TVIEW_APPPAY:
        case TVIEW_BILL:
        case TVIEW_BILLREFUND:
        case TVIEW_ITEMRECEIPT:
        case TVIEW_AP_CCREFUND:
            return " from ";
        case TVIEW_CCARD:
        case TVIEW_CHECK:
        case TVIEW_AR_CCREFUND:
        case TVIEW_BILLCHECK:
        case TVIEW_BILLCCARD:
        case TVIEW_SALESTAXPMT:
        case TVIEW_PURCHORD:
        case TVIEW_PAYCHECK:
        case TVIEW_LIABCHECK:
            return " to ";
        default:
            return nullptr;
    }
}

}  // namespace

bool HasAmount(TViewType view) {
    return view != TVIEW_GENJRNL && view != TVIEW_ITEMADJ && view != TVIEW_BUILDASSEMBLY &&
           view != TVIEW_INVENTORYTRANSFER;
}

Util::TString TitleOfTransaction(uint32_t master) {
    Sql source("SELECT view, document, foreignAmount FROM line WHERE master = ? AND place = 0");
    if (!source.With(master).Next()) return "";
    const TViewType view = TViewType(source.Int(0));
    const Util::TString title = NameOfKind(view), number = NumberOf(source.Text(1));
    if (!number.IsEmpty()) return title + " " + number;
    // The amount is given without its sign and left out if it is zero, so a payment without number
    // or amount is told by its kind alone.
    return HasAmount(view) && source.Int(2) ? title + " of " + Money2Str(BalAbs(source.Balance(2))) : title;
}

Util::TString DescribeTransaction(const TransTag& transaction) {
    const TargType& source = *transaction.GetTarget(0);
    // A first line that has no view yet takes that of the master.
    const TViewType view =
        source.GetView() == TVIEW_ANY ? transaction.GetMaster()->GetView() : source.GetView();
    const Util::TString number = NumberOf(source.GetDocument());
    std::string kind = NameOfKind(view).c_str();
    std::ranges::transform(kind, kind.begin(), &Util::LowerLetter);
    // Without a number the kind needs an article: "the payment", but "invoice 1042".
    Util::TString text = number.IsEmpty() ? ("the " + kind).c_str() : kind.c_str();
    if (!number.IsEmpty()) text += Util::TString(" ") + number;
    if (HasAmount(view) && IsNonZero(source.GetForeignAmount()))
        text += Util::TString(" of ") + Money2Str(BalAbs(source.GetForeignAmount()));
    const char* joint = BeforeName(view);
    // The date is added only where this doesn't return: for kinds that have no such word, or while
    // no name is entered.
    if (joint && source.GetName().IsValid()) return text + joint + source.GetName().GetQualifiedName();
    const DateType32 date = transaction.GetMaster()->GetDate();
    return date == NullDate() ? text : text + " on " + DateToString(date);
}

Util::TString DescribeTransaction(uint32_t master) {
    TransTag stored;
    TransTag* read = &stored;
    // Number 0 is answered with an empty text before anything is read.
    return master && TransTag::ReadTrans(master, &read) ? DescribeTransaction(stored) : "";
}

// Changes the first letter alone; an empty text stays empty.
Util::TString BeginSentence(const Util::TString& text) {
    std::string begun = text.c_str();
    if (!begun.empty()) begun[0] = Util::UpperLetter(begun[0]);
    return begun.c_str();
}
