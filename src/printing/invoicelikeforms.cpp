/*
 * Prints the waiting forms of one kind, from the choice of forms to the removal of their print
 * marks. PrintInvoiceLikeForms finds the kind's row in a table, settles the account, lets the user
 * tick forms in a FormSelection, prints them and asks which came out spoiled. The spoiled ones are
 * taken out of the list before the marks are removed, so they go on waiting. The row also decides
 * the permission, the layout and the warning, while the view and the account shape the list.
 */
#include "src/printing/invoicelikeforms.h"

#include <set>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/settingsstore/accountprefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/pageoutput/slips.h"
#include "host/documents/templatedesigns/waitingforms.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/messages.h"
#include "src/printing/documentselection.h"
#include "src/printing/formprintconfirmation.h"
#include "src/printing/papertexts.h"

namespace {

struct FormKind {
    TViewType view;
    ProgramFeature feature;
    int16_t layout;
    // Zero where the kind needs no such account; AccountOfRun then returns an empty one.
    int32_t special = 0;  // its account, which the first of the kind makes
    int32_t noneYet = 0;  // the warning without that

    bool HasReceivables() const { return view == TVIEW_INVOICE || view == TVIEW_CREDMEMO; }
};

// Invoices and credit memos have an account but no warning number: without a valid account their
// window still opens, and Narrow makes its list empty.
constexpr FormKind kKinds[] = {
    {TVIEW_INVOICE, kInvoices, 4600, KxEnumerations::kSpecialReceivables},
    {TVIEW_CREDMEMO, kCreditMemos, 4650, KxEnumerations::kSpecialReceivables},
    {TVIEW_CASHSALE, kSalesReceipts, 4750},
    {TVIEW_PURCHORD, kPurchaseOrders, 4775, KxEnumerations::kSpecialPurchaseOrders, 279},
    {TVIEW_SALESORDER, kSalesOrders, 4825, KxEnumerations::kSpecialSalesOrders, 1363},
    {TVIEW_BUILDASSEMBLY, kAssemblyBuilds, 4875},
};

// Where none waits on the usual account, that of one that does: each currency has its own.
CAccnt AccountOfWaiting(const FormKind& kind, const CAccnt& usual) {
    // The comparison gives 0 for the usual account and 1 for another, so the usual one sorts first
    // if anything waits on it. With 12 as the usual account and forms waiting on 12 and 30, the
    // answer is 12; with forms waiting on 30 alone, it is 30.
    Sql waiting(
        "SELECT account FROM line INDEXED BY line_to_print WHERE place = 0 AND view = ? AND toBePrinted "
        "ORDER BY account <> ? LIMIT 1");
    return waiting.With(kind.view, usual.GetRecNum()).Next() ? CAccnt(int32_t(waiting.Int(0))) : usual;
}

CAccnt AccountOfRun(const FormKind& kind, const CAccnt* given) {
    if (kind.HasReceivables()) {
        // A valid account from the caller wins, even when nothing waits on it.
        if (given && given->IsValid()) return *given;
        const CAccnt usual = AccountOfWaiting(kind, AccountPrefs().GetInvoiceAccnt());
        if (usual.IsValid()) return usual;
    }
    return kind.special ? CAccnt(kind.special, kOnlyLook, 0, kFeatureOrdinary) : CAccnt();
}

// As through the window of an envelope: how the list calls him is nothing for the postman.
Util::TString LabelOf(const TransTag& form) {
    std::string address;
    // Blank lines are left out so that the label has no gaps: "A", "", "B" becomes two lines. If
    // nothing remains, the address block of the form is used.
    for (int32_t line = 0; line < kAddressLines; ++line) {
        const Util::TString text = form.GetMaster()->GetAddr(line);
        if (!text.IsEmpty()) address += (address.empty() ? "" : "\n") + std::string(text.c_str());
    }
    return address.empty() ? AddressBlock(form) : Util::TString(address.c_str());
}

class FormSelection : public DocumentSelection {
  public:
    FormSelection(const FormKind& kind, const CAccnt& account)
        : DocumentSelection(kind.layout, kind.view, account), m_kind(kind) {}

  private:
    std::vector<FieldEntry> Fields() override {
        if (!m_kind.HasReceivables()) return {};
        // The field works on m_account itself, from which Narrow takes the account for the list.
        return {{kAccount, kFieldElement, &m_account, KxEnumerations::kAccntReceivable + 1}};
    }

    std::vector<FOTxListColumn> Columns() const override {
        if (m_view == TVIEW_BUILDASSEMBLY)
            return {kTxlTick, kTxlDate, kTxlNumber, kTxlItem, kTxlTemplate, kTxlQuantity};
        std::vector<FOTxListColumn> columns{kTxlTick, kTxlDate,     kTxlNumber,
                                            kTxlName, kTxlTemplate, kTxlAmount};
        // Position 2 lies behind the tick and the date, so the type comes just before the number.
        if (m_kind.HasReceivables() || m_view == TVIEW_SALESORDER)
            columns.insert(columns.begin() + 2, kTxlType);
        return columns;
    }

    bool OnCreate(FormWinTag* window) override {
        if (!DocumentSelection::OnCreate(window)) return false;
        TitleColumn(kTxlNumber, kNumberTitle);
        TitleColumn(kTxlName, m_view == TVIEW_PURCHORD ? kVendor : kCustomer);
        return true;
    }

    void Narrow(TCritType& criteria) override {
        if (m_kind.HasReceivables()) criteria.sourceAccount = m_account.GetRecNum();
        // An account that is not valid must give an empty list, not a search by its record number.
        if (m_kind.HasReceivables() && m_account.IsNotValid()) criteria.flags |= TCritType::kNothing;
        criteria.printState = TCritType::kToBePrinted;
        criteria.flags |= TCritType::kNonPosting;
    }

    FormClickReturnType OnObjClick(int16_t id, int64_t d1, int64_t d2, int16_t* button) override {
        constexpr int16_t kPrintLabels = 4508;
        // The click still goes on to the base class, whose answer is returned.
        if (id == kPrintLabels) PrintLabelsForSelection();
        return DocumentSelection::OnObjClick(id, d1, d2, button);
    }

    // One for each name.
    void PrintLabelsForSelection() const {
        if (GetTicked().empty()) return TellNothingIsTicked();
        std::set<int32_t> names;
        std::vector<Util::TString> addresses;
        ForEachStored(GetTicked(), [&](const TransTag& form) {
            // The insert succeeds just once for a name: three ticked invoices of one customer give
            // one label, with the address of the first one read.
            if (names.insert(form.GetTarget(0)->GetName().GetRecNum()).second)
                addresses.push_back(LabelOf(form));
        });
        if (!addresses.empty())
            PrintSlips("Labels", kFormOfLabels, [&](SlipJob& job) { job.PrintLabels(addresses); });
    }

    // Refers to a row of kKinds, which outlives the window.
    const FormKind& m_kind;
};

std::vector<uint32_t> AskForSpoiled(const std::vector<uint32_t>& printed, TViewType view) {
    FormPrintConfirmation confirmation(view);
    for (const uint32_t master : printed) {
        const TargType source(master, kFeatureLookOnly);
        const bool isBuild = view == TVIEW_BUILDASSEMBLY;
        // Builds show their item and quantity where the others show name and amount. The sign is
        // dropped, so -250.00 is shown as 250.00.
        confirmation.AddFormA(
            master, source.GetDocument(),
            isBuild ? source.GetItem().GetQualifiedName() : source.GetName().GetQualifiedName(),
            isBuild ? Money2Str(BalAbs(source.GetQuantity()))
                    : MoneyText(BalAbs(source.GetForeignAmount()), source.GetCurrency()));
    }
    return confirmation.DisplayDialog();
}

}  // namespace

void PrintInvoiceLikeForms(const CAccnt* account, TViewType view) {
    const FormKind* kind = std::ranges::find(kKinds, view, &FormKind::view);
    // The search result is tested first, because the end of the table has no feature to read.
    if (kind == std::end(kKinds) || !FeaturePermissionAvailable(kind->feature, kActionPrint, true)) return;
    const CAccnt ofRun = AccountOfRun(*kind, account);
    if (kind->noneYet && ofRun.IsNotValid()) return KXWarnMsgO(0, KX_HERE, kind->noneYet);
    // Lives to the end of the function, so the ticked forms stay locked until their marks have
    // been taken back.
    FormSelection selection(*kind, ofRun);
    if (!selection.Run()) return;
    std::vector<uint32_t> printed = PrintStoredForms(selection.GetTicked(), view);
    // The question is asked once, before the loop starts, and its answer is a list of its own, so
    // erasing from printed is harmless to the loop. With 5, 7 and 9 printed and 7 spoiled, 5 and 9
    // lose their marks. After Cancel none is spoiled, and all printed forms lose theirs.
    for (const uint32_t spoiled : AskForSpoiled(printed, view)) std::erase(printed, spoiled);
    TakeBackPrintMarks(printed, view);
}
