// One invoice for each of many customers, in three steps: who, what, and a review. One user at a time has the
// wizard open.

#include "host/books/catalogmodel/item.h"
#include "host/books/commonkit/locks.h"
#include "host/books/commonkit/switches.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/hostservices/session.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/storekernel/changelog.h"
#include "host/documents/postingmodel/skippricerules.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/multiusermessages.h"
#include "host/screen/screenengine/subforms.h"
#include "host/screen/screenengine/wizard.h"
#include "host/services/addonfunctions/multiuseractivity.h"
#include "src/billing/batchcustomerpage.h"
#include "src/billing/batchinvoiceui.h"
#include "src/billing/batchobjects.h"
#include "src/billing/batchreviewpage.h"

using namespace BatchObjects;

namespace {

// Every event is logged under the one feature name, so callers pass only what happened.
void Track(const char* event) {
    TrackFeatureLock(event, "BatchInvoice");
}

// Owns the objects behind all three panes and passes each wizard callback to the one it concerns.
// The customer pane yields the batch and the item pane the pattern. OnNext() turns the two into
// the rows of m_invoices, the review pane changes the ticks on those same rows, and OnFinish()
// saves them.
class BatchInvoiceWizard : public CWizardIF {
  public:
    // The style has to be read before release() gives the pattern away to the form, as the pointer
    // is empty from then on.
    explicit BatchInvoiceWizard(OwnedInvoice pattern)
        : m_firstStyle(pattern->GetCustomStyle()), m_form(pattern.release()) {}

    void Run() {
        OneTimeMessage(nullptr, kTipAboutBatches, nullptr, nullptr, nullptr);
        const std::vector<FieldEntry> review{
            {kReviewStep, FieldEntry::Html(nullptr)},
            {kReviewTable, FieldEntry::Table(0, &BatchInvoiceReviewTableProc)}};
        // One list of fields goes in for each pane, in the order of the steps. The summary needs a
        // true result, so a cancelled wizard ends without one.
        if (Wizard(GetTabrixInstance(), kWizard, nullptr, this,
                   {m_customers.Fields(), m_form.Fields(), review}))
            ShowBatchInvoiceSummary(m_invoices.rows);
        Track("FeatureClosed");
    }

  private:
    // The table's procedure is static and gets no object, so the wizard is found through the form
    // manager of the table. The cast holds because Run() passes this very object as the wizard's
    // data.
    static BatchInvoiceWizard& WizardFromTable(const TevraTableTag& table) {
        return *static_cast<BatchInvoiceWizard*>(
            WizardFromWizardData(SubFormGetRefConFromFormMgr(table.manager)));
    }

    static int64_t BatchInvoiceReviewTableProc(TevraTableTag* table, PopMsgTag message, int64_t w,
                                               int64_t l) {
        return WizardFromTable(*table).m_review.AnswerTable(table, message, w, l);
    }

    CInvoice& Pattern() const { return m_form.Invoice(); }

    // The invoice form takes the wizard's window for its own.
    void* GetWindowRefCon() override { return m_form.GetRefCon(); }
    // The qualified name calls the base version directly and passes over any override in the
    // classes between.
    void OnFirstTimeSetup() override { m_form.CTransactionForm::OnCreate(GetWindow(), 0); }

    // The review takes its date from the pattern here and not earlier, because the item pane may
    // have altered it.
    void OnInitPane(FormMgrTag*, int16_t pane) override {
        if (pane == kItemPane) m_form.OnPaneEntered();
        if (pane == kReviewPane) BatchInvoiceReviewPage::OnPaneEntered(GetWindow(), Pattern().GetDate());
    }

    // The menu of the customer list is enabled by the window.
    int64_t UserFormProc(FormWinTag* window, FormEventType event, FormObjTag*, int16_t object, int64_t d1,
                         int64_t d2) override {
        return event == kFormMenuState ? m_customers.Answer(window->manager, event, object, d1, d2) : 0;
    }

    // The form id of the pane decides who gets the event. The customer page's own answer is
    // returned, while events of the item pane are passed on and answered with 0. For a refused
    // field d1 carries the HRESULT.
    int64_t UserSubFormProc(FormMgrTag* pane, FormEventType event, FormObjTag* field, int16_t object,
                            int64_t d1, int64_t d2) override {
        if (pane->formId == kCustomerPane) return m_customers.Answer(pane, event, object, d1, d2);
        if (pane->formId != kItemPane) return 0;
        if (event == kFormDataChanged) m_form.OnDataChanged(object);
        if (event == kFormFieldRefused) m_form.OnValidateFieldFailed(object, field, HRESULT(d1));
        return 0;
    }

    // The pattern is validated before CreateTransactions() copies it for the batch, so a refused
    // pattern makes no invoices. Other panes are left without a check.
    bool OnNext(int16_t pane, int16_t*) override {
        if (pane == kCustomerPane) return m_customers.ValidatePage();
        return pane != kItemPane ||
               (ValidateItemPage() && m_invoices.CreateTransactions(Pattern(), m_customers.GetBatch()));
    }

    // Somebody may have deleted an item or the template since. A customer who is gone is told with his
    // invoice.
    bool IsPatternStillThere() {
        // Has to come first: the deleted flags and the check of the pattern below should rest on
        // what other users have done by now.
        ReadForeignChanges();
        const std::vector<CName> batch = m_customers.GetBatch();
        // The pattern is checked with the first customer who still exists: if the first of three
        // is deleted, the second serves. If all are gone there is nobody to check it with, and the
        // run goes on.
        const auto customer = std::ranges::find_if_not(batch, &CName::GetDeleted);
        return customer == batch.end() || BatchInvoiceItemPage::ValidatePattern(Pattern(), *customer);
    }

    // Each check tells the user itself before it returns false. The question about classes comes
    // last, so it is put only for a pattern that has passed the rest.
    bool ValidateItemPage() {
        if (m_form.CountItemLines() == 0) return Refuse(kNoItems);
        if (Pattern().GetCustomStyle().IsNotValid()) return Refuse(kNoTemplate);
        if (!m_form.DoesWithoutNumbers()) return false;
        const bool asksForClasses =
            PrefGetPrefHandle()->GetUseClasses() && PrefGetPrefHandle()->GetPromptClasses();
        // front() needs a batch that is not empty, so this may run only once the customer page has
        // let the user pass.
        return BatchInvoiceItemPage::ValidatePattern(Pattern(), m_customers.GetBatch().front()) &&
               (!asksForClasses || m_form.HandlePromptForClasses());
    }

    // Whatever can refuse comes before the first lasting change, which is the default template.
    // After SaveSelected() the answer is 1 even if single invoices failed; those are told in the
    // summary.
    uint8_t OnFinish(int16_t) override {
        if (FAILED(PasswordDateTransAvailable(0, Pattern().GetDate(), Pattern().GetDate()))) return 0;
        if (!m_invoices.HasSelected()) return Refuse(kNoCustomers);
        if (!IsPatternStillThere() || !m_invoices.IsStockShortAccepted(GetWindow())) return 0;
        // The template becomes the default for invoices only if the user has moved away from the
        // one the pattern came with.
        if (!(Pattern().GetCustomStyle() == m_firstStyle))
            ELStyleSetDefaultForView(TVIEW_INVOICE, Pattern().GetCustomStyle(), kStyleOrdinary);
        m_invoices.SaveSelected();
        if (WasTypedToday(Pattern().GetDate())) KXSetNewTransDate(Pattern().GetDate());
        if (KillSwitchHelper::IsFeatureEnabled("DTM_Instrumentation", "Enabled"))
            StoreTimeStampOfBatchInvoicesUsed();
        return 1;
    }

    // Customers count as picked by hand only while no group is named. A named group of 40 and no
    // item lines closes without a question; two customers without a group, or a single item line,
    // brings one up. On the customer pane the group manager is heard first and can stop the
    // cancelling.
    bool OnCancel(int16_t pane) override {
        GroupManager& groups = m_customers.GetGroups();
        if (pane == kCustomerPane && !groups.HandleDirtyList()) return false;
        const bool arePickedByHand = !m_customers.GetBatch().empty() && groups.GetName().IsEmpty();
        return (m_form.CountItemLines() == 0 && !arePickedByHand) || AskYesNo(kTitle, kAskCancel);
    }

    bool GetHasCustomFinishBtnTitle(int16_t, char* title, int16_t& width) const override {
        constexpr int16_t kWidth = 136;
        Util::CopyText(title, kButtonTitleSize, "Create &Invoices");
        width = kWidth;
        return true;
    }

    // The order of these members matters, since they are initialised from top to bottom.
    // m_listPrices takes the pattern out of m_form, and m_review keeps a reference to the rows of
    // m_invoices, so each has to stay below what it uses.
    const CCustomStyle m_firstStyle;
    CBatchInvoiceUI m_form;
    const SkipOnlyPriceRules m_listPrices{Pattern()};
    BatchInvoiceCustomerPage m_customers;
    BatchInvoiceItemPage m_invoices;
    BatchInvoiceReviewPage m_review{m_invoices.rows};
};

class BatchInvoiceFormCommand : public KXCommand {
  public:
    BatchInvoiceFormCommand() : KXCommand("kxw:batchinvoice", "Batch Invoice", "") {}

    bool IsOffered() const override {
        // Without preferences to look at, the command counts as offered; multi-currency in use
        // takes it away.
        return !PrefGetPrefHandle() || !PrefGetPrefHandle()->GetUseMultiCurrency();
    }
    bool IsConstricted(AConstrictorDomain domain, Util::TString* reason, bool tell) const override {
        return !IsOffered() || KXCommand::IsConstricted(domain, reason, tell);
    }

    // Returns kOk on each path, a refusal included.
    int32_t Execute(const CArguments&, const KXCommandMap*) const override {
        constexpr int16_t kFeatureLock = 38;
        if (!FeaturePermissionAvailable(kInvoices, kActionOpen, true) ||
            !FeaturePermissionAvailable(kInvoices, kActionCreate, true))
            return kOk;
        Track("FeatureOpened");
        // Lives until Execute() returns, which is after Run() has come back, so it covers the
        // whole wizard.
        CFeatureLock lock;
        if (LockReturnInfoType info; !lock.AcquireLock(&info, GetTabrixInstance(), kFeatureLock)) {
            MU_FeatureLockMsg(info, kFeatureLock).ShowMessage();
            return kOk;
        }
        Track("FeatureLockAcquired");
        const PrefsTag& prefs = *PrefGetPrefHandle();
        // The batch can't do without a default tax item when sales tax is on, so this is settled
        // before a pattern is made. If no pattern comes back, the command ends without a word from
        // here.
        if (prefs.GetSalesTaxEnabled() && SalesPrefs().GetDefaultSalesTaxItem().IsNotValid()) {
            Refuse(kNoTaxItem);
        } else if (OwnedInvoice pattern = NewInvoice()) {
            BatchInvoiceWizard(std::move(pattern)).Run();
        }
        return kOk;
    }
};

// The command is added when the notification arrives and not while static objects are being built.
struct BatchInvoiceInitMod : CNotify<CNotifyInitMod> {
    void Notify(const CNotifyInitMod*) override { KXCommands.Add(new BatchInvoiceFormCommand); }
} g_initialiser;

}  // namespace
