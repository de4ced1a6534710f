#include "src/printing/invoicelikeforms.h"

#include <set>

#include "host/books/catalogmodel/name.h"
#include "host/books/hostservices/permissions.h"
#include "host/documents/pageoutput/slips.h"
#include "host/documents/templatedesigns/waitingforms.h"
#include "src/printing/documentselection.h"
#include "src/printing/formprintconfirmation.h"
#include "src/printing/papertexts.h"

namespace {

struct FormKind {
    TViewType view;
    ProgramFeature feature;
    int16_t layout;
    bool hasAccount = false;  // in its window
    int32_t special = 0,
            noneYet = 0;  // the account that the first of the kind makes, and the warning without it
};

// TODO: assembly builds, once they have a template.
constexpr FormKind kKinds[] = {
    {TVIEW_INVOICE, kInvoices, 4600, true},
    {TVIEW_CREDMEMO, kCreditMemos, 4650, true},
    {TVIEW_CASHSALE, kSalesReceipts, 4750},
    {TVIEW_PURCHORD, kPurchaseOrders, 4775, false, KxEnumerations::kSpecialPurchaseOrders, 279},
    {TVIEW_SALESORDER, kSalesOrders, 4825, false, KxEnumerations::kSpecialSalesOrders, 1363},
};

class FormSelection : public DocumentSelection {
  public:
    FormSelection(const FormKind& kind, const CAccnt& account)
        : DocumentSelection(kind.layout, kind.view, account), m_kind(kind) {}

  private:
    std::vector<FieldEntry> Fields() override {
        if (!m_kind.hasAccount) return {};
        return {{kFieldElement, 0, &m_account, KxEnumerations::kAccntReceivable + 1}};
    }

    void Narrow(TCritType& criteria) override {
        criteria.sourceAccount = m_account.GetRecNum();
        criteria.printState = TCritType::kToBePrinted;
        criteria.flags |= TCritType::kNonPosting;
    }

    FormClickReturnType OnObjClick(int16_t id, int64_t d1, int64_t d2, int16_t* button) override {
        constexpr int16_t kPrintLabels = 4508;
        if (id == kPrintLabels) PrintLabelsForSelection();
        return DocumentSelection::OnObjClick(id, d1, d2, button);
    }

    // One for each name.
    void PrintLabelsForSelection() const {
        std::set<int32_t> names;
        std::vector<Util::TString> addresses;
        for (const uint32_t master : GetTicked()) {
            TransTag form;
            TransTag* read = &form;
            if (TransTag::ReadTrans(master, &read) &&
                names.insert(form.GetTarget(0)->GetName().GetRecNum()).second)
                addresses.push_back(AddressBlock(form));
        }
        if (!addresses.empty()) PrintSlips("Labels", [&](SlipJob& job) { job.PrintLabels(addresses); });
    }

    const FormKind& m_kind;
};

std::vector<uint32_t> AskForSpoiled(const std::vector<uint32_t>& printed, TViewType view) {
    FormPrintConfirmation confirmation(view);
    for (const uint32_t master : printed) {
        const TargType source(master, kFeatureLookOnly);
        confirmation.AddForm(master, source.GetDocument(), source.GetName().GetQualifiedName(),
                             MoneyText(BalAbs(source.GetForeignAmount()), source.GetCurrency()));
    }
    return confirmation.DisplayDialog();
}

}  // namespace

void PrintInvoiceLikeForms(const CAccnt* account, TViewType view) {
    const FormKind* kind = std::ranges::find(kKinds, view, &FormKind::view);
    if (kind == std::end(kKinds) || !FeaturePermissionAvailable(kind->feature, kActionPrint, true)) return;
    if (kind->special && CAccnt(kind->special, kOnlyLook, 0, kFeatureOrdinary).IsNotValid())
        return KXWarnMsgO(0, KX_HERE, kind->noneYet);
    FormSelection selection(*kind, account && kind->hasAccount ? *account : CAccnt());
    if (!selection.Run()) return;
    std::vector<uint32_t> printed = PrintStoredForms(selection.GetTicked(), view);
    for (const uint32_t spoiled : AskForSpoiled(printed, view)) std::erase(printed, spoiled);
    TakeBackPrintMarks(printed, view);
}
