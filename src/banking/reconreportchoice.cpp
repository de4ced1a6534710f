// Choosing the reports of a statement: right after it is finished, and later.

#include <fstream>

#include "host/books/commonkit/criteria.h"
#include "host/books/commonkit/switches.h"
#include "host/books/commonkit/usercontact.h"
#include "host/books/hostservices/permissions.h"
#include "host/ground/baseruntime/files.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/listobject.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/tabulate/reconreports.h"
#include "host/services/tabulate/reportdef.h"
#include "src/banking/recon.h"
#include "src/banking/recondata.h"
#include "src/framework/module.h"

using namespace KxEnumerations;

namespace {

// The radio buttons store these values straight into m_selection, and ReportChooser uses them as
// the index of its window title, so they must stay 0 to 2 and in step with that table.
enum RECONREPORTSELECTION : int32_t { kSummary = 0, kDetail = 1, kBoth = 2 };
enum REPORTCONTENT : int32_t { kAsStored = 0, kWithChanges = 1 };

// Who has this right sees the reports of every account, also where he may not reconcile.
bool MayViewBankingReports() {
    constexpr int16_t kBankingReports = 84;
    return FeaturePermissionAvailable(kBankingReports, kActionReport, false);
}

// The order matters to the callers: PrintReports and the stored PDFs take the summary first, and
// ShowReportWithChanges reverses it. A value that is neither kBoth nor kSummary counts as detail.
std::vector<StandardReportType> ReportsOf(int32_t selection) {
    if (selection == kBoth) return {kReportReconSummary, kReportReconDetail};
    return {selection == kSummary ? kReportReconSummary : kReportReconDetail};
}

// With what has changed since. The summary comes to lie on top.
void ShowReportWithChanges(const ReconStatement& statement, int32_t selection) {
    constexpr int32_t kAboutChanges = 2179;
    TCritEditTag criteria;
    criteria.account = statement.account;
    criteria.statement = statement.id;
    // For kBoth the reversed list is detail, summary. The summary is created last, so window ends
    // up as its handle and the one-time message below belongs to the report on top.
    std::vector<StandardReportType> reports = ReportsOf(selection);
    std::ranges::reverse(reports);
    HWND window = nullptr;
    for (StandardReportType report : reports) window = CreateStdReport(report, nullptr, &criteria);
    if (window && !OneTimeMessageAsked(kAboutChanges))
        OneTimeMessage(nullptr, kAboutChanges, window, nullptr, nullptr);
}

// The detail only when the summary went through.
void PrintReports(const ReconStatement& statement, int32_t selection) {
    // Asked once for both reports and apart from the right to see them: someone may get as far as
    // choosing a statement and still be stopped here.
    if (!FeaturePermissionAvailable(kReconciliation, kActionPrint, true)) return;
    for (StandardReportType report : ReportsOf(selection)) {
        if (!PrintReport(ReconciliationReport(statement.id, report == kReportReconDetail))) return;
    }
}

// False: nothing here shows PDF files.
bool ShowStoredReport(const ReconStatement& statement, StandardReportType report) {
    // Kind and statement id are both in the name, so the two files of kBoth do not overwrite each
    // other: statement 12 gives "Reconciliation Summary 12.pdf" and "Reconciliation Detail
    // 12.pdf".
    const std::string path = UserTemporaryFolder() + "Reconciliation " +
                             (report == kReportReconSummary ? "Summary " : "Detail ") +
                             std::to_string(statement.id) + ".pdf";
    // The stream is a temporary, closed at the end of this statement. The PDF is therefore
    // completely written before openFile gets its path; a named stream would still hold the file
    // open then.
    std::ofstream(path, std::ios::binary)
        << StaticReconReports::Read(statement, StaticReconReports::ReportType(report));
    if (KillSwitchHelper::IsFeatureEnabled("PDF", "Viewer")) return true;
    // The callback may be unset, so it is tested before it is called. Unset counts as no viewer,
    // and the caller then shows DoPdfViewerMissing.
    return GetUserContact().openFile && GetUserContact().openFile(path.c_str());
}

// An account, and the dates of its statements to choose from.
class StatementDialog : public ReconAccountDialog {
  protected:
    using ReconAccountDialog::ReconAccountDialog;
    static constexpr int16_t kDates = 4406;

    // Null when there are no statements or the row is out of range; a row of -1 becomes a huge
    // size_t and fails the same test. The pointer goes into m_statements, so it is good only until
    // that list is read again or the dialog is gone.
    const ReconStatement* Chosen() const {
        return size_t(m_row) < m_statements.size() ? &m_statements[size_t(m_row)] : nullptr;
    }
    virtual void UpdateControls() = 0;

    // Another account has other statements, so the old row means nothing and the choice goes back
    // to the first. UpdateControls comes last because the derived classes judge by Chosen(), which
    // needs the new list and row.
    void RefreshInfo() override {
        m_statements = ReconGetStatements(m_account);
        m_row = 0;
        FormWinRefreshObj(m_hFormWin, kDates);
        UpdateControls();
    }

    void OnDataChanged(int16_t id) override {
        // The base class does not know the list of dates; what concerns the account field is
        // passed on to it.
        id == kDates ? UpdateControls() : ReconAccountDialog::OnDataChanged(id);
    }

    int64_t OnEvent(FormWinTag*, FormEventType event, FormObjTag*, int16_t, int64_t d1, int64_t) override {
        constexpr int32_t kInset = 6;
        constexpr int16_t kLeft = 1;
        if (event == kFormListCount) return int64_t(m_statements.size());
        if (event != kFormListDraw) return 0;
        // d1 is a pointer to the drawing data just for this event, hence the returns above. The
        // row is used without a check: it must be below the number given for kFormListCount, which
        // is why RefreshInfo refreshes the list as soon as it has replaced the statements.
        const auto& part = *reinterpret_cast<ListObjDrawTag*>(d1);
        part.device->TextInBox({part.rect.left + kInset, part.rect.top, part.rect.right, part.rect.bottom},
                               part.part == kListRow ? DateToString(m_statements[size_t(part.row)].date)
                                                     : "Statement Ending Date",
                               kLeft);
        return 0;
    }

    std::vector<ReconStatement> m_statements;
    int32_t m_row = 0;
};

// Shows reports of earlier statements, either the stored PDF or a new report with later changes.
// The PDFs are opened from OnObjClick while the dialog still stands, so that it can stay open if
// they can't be shown; the new report is made in Run after the dialog has closed.
class CPrevReconReportUI : public StatementDialog {
  public:
    explicit CPrevReconReportUI(const CAccnt& account) : StatementDialog(account) {}

    void Run() {
        constexpr int16_t kLayout = 4400, kSummaryButton = 4409, kDetailButton = 4408, kBothButton = 4410;
        const FieldEntry selection{kFieldRadio, &m_selection}, content{kFieldRadio, &m_content};
        int16_t button = kObjCancel;
        FormWinCreate(GetTabrixInstance(), kLayout, &Proc, nullptr, nullptr, this, 1, &button,
                      {AccountField(),
                       {kDates, kFieldList, &m_row},
                       {kSummaryButton, selection},
                       {kDetailButton, selection},
                       {kBothButton, selection},
                       {kAsStoredButton, content},
                       {kWithChangesButton, content}});
        // Chosen() can't be null here, because OnObjClick lets OK through only with a statement.
        // For kAsStored nothing is left to do: the PDFs were opened before the dialog closed.
        if (button == kObjOk && m_content == kWithChanges) ShowReportWithChanges(*Chosen(), m_selection);
    }

  private:
    static constexpr int16_t kAsStoredButton = 4412, kWithChangesButton = 4413;

    void UpdateControls() override {
        // Not every statement has a stored report. Without one the choice moves to kWithChanges,
        // since kAsStored would leave a disabled button selected; going on to a statement that has
        // one does not move it back.
        const bool isStored = Chosen() && StaticReconReports::IsReportStoredForDate(*Chosen());
        if (Chosen() && !isStored) m_content = kWithChanges;
        for (int16_t object : std::initializer_list<int16_t>{4408, 4409, 4410, kWithChangesButton, kObjOk})
            FormWinSetObjEnabled(m_hFormWin, object, Chosen());
        FormWinSetObjEnabled(m_hFormWin, kAsStoredButton, isStored);
        // m_content may have been changed above by code and not by a click, so both radio buttons
        // must be drawn again to show it.
        for (int16_t object : {kAsStoredButton, kWithChangesButton}) FormWinRefreshObj(m_hFormWin, object);
    }

    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override {
        if (id != kObjOk) return kClickDefault;
        if (!Chosen()) return kClickHandled;
        // Either right is enough: the one for banking reports covers every account, otherwise the
        // user must be allowed to open this one.
        if (!MayViewBankingReports() &&
            !AccountPermissionAvailable(m_account.GetType(), m_account, kActionOpen, true))
            return kClickHandled;
        auto show = [this](StandardReportType report) { return ShowStoredReport(*Chosen(), report); };
        // With changes, nothing is shown yet and the dialog just closes with OK. Otherwise all_of
        // stops at the first report that can't be shown: for kBoth a failing summary means that
        // the detail is not tried, and the message below comes once.
        if (m_content == kWithChanges || std::ranges::all_of(ReportsOf(m_selection), show))
            return kClickDefault;
        DoPdfViewerMissing();
        return kClickHandled;
    }

    int32_t m_selection = kDetail, m_content = kAsStored;
};

constexpr int16_t kPrint = 57;

// Summary, detail or both, on the screen or on paper.
class ReportChooser : public StatementDialog {
  public:
    // kOnlyReport has a layout without account and dates and takes the statement by its date;
    // kStatementToo lets the user choose the date but locks the account; kAccountToo leaves both
    // open.
    enum Choice { kOnlyReport, kStatementToo, kAccountToo };

    ReportChooser(const CAccnt& account, Choice choice, int32_t selection)
        : StatementDialog(account), m_choice(choice), m_selection(selection) {}

    // Prints if he asks for it. Null unless the statement is to be displayed.
    const ReconStatement* DisplayUI(DateType32 offered = {}) {
        constexpr int16_t kLayout = 4280, kLayoutWithDates = 4282, kSummaryButton = 4291,
                          kDetailButton = 4289, kBothButton = 4290;
        // Must be set before the window is created, because OnCreate runs ChooseOffered, which
        // looks for this date.
        m_offered = offered;
        std::vector<FieldEntry> fields;
        if (m_choice != kOnlyReport) fields = {AccountField(), {kDates, kFieldList, &m_row}};
        const FieldEntry radio{kFieldRadio, &m_selection};
        fields.insert(fields.end(), {{kSummaryButton, radio}, {kDetailButton, radio}, {kBothButton, radio}});
        int16_t button = kObjCancel;
        FormWinCreate(GetTabrixInstance(), m_choice == kOnlyReport ? kLayout : kLayoutWithDates, &Proc,
                      nullptr, nullptr, this, 1, &button, fields);
        if (button == kPrint && Chosen()) PrintReports(*Chosen(), m_selection);
        // Points into this dialog's own list, so callers must use it before the dialog goes out of
        // scope. After printing the result is null too, which keeps the report from also appearing
        // on the screen.
        return button == kObjOk ? Chosen() : nullptr;
    }
    int32_t GetRunWhichReport() const { return m_selection; }

  private:
    bool OnCreate(FormWinTag* window) override {
        constexpr int16_t kTitles = 1550, kPrompt = 4287;
        constexpr int32_t kTitleOfSelection[] = {102, 103, 106};
        FormWinSetTitle(window, HostText(kTitles, kTitleOfSelection[m_selection]));
        // The base OnCreate is left out, as this layout has neither account field nor list;
        // ChooseOffered reads the statements instead.
        if (m_choice == kOnlyReport) return ChooseOffered(), true;
        if (m_choice == kStatementToo) {
            FormWinDisableObj(window, kAccountField);
            FormWinSetObjTitle(window, kPrompt, ReconText(kTextChooseStatement));
        }
        return StatementDialog::OnCreate(window);
    }

    void ChooseOffered() {
        m_statements = ReconGetStatements(m_account);
        // If no statement has the offered date, find gives the end and the row equals the size of
        // the list. Chosen() is then null and both buttons are disabled, rather than another
        // statement being taken silently.
        m_row =
            int32_t(std::ranges::find(m_statements, m_offered, &ReconStatement::date) - m_statements.begin());
        UpdateControls();
    }

    void UpdateControls() override {
        for (int16_t object : {int16_t(kObjOk), kPrint}) FormWinSetObjEnabled(m_hFormWin, object, Chosen());
    }
    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override {
        // Print has to close the dialog like OK does, with its own id recorded: DisplayUI tells
        // the two apart by that id.
        return id == kPrint ? kClickRecordAndClose : kClickDefault;
    }

    const Choice m_choice;
    int32_t m_selection;
    DateType32 m_offered;
};

}  // namespace

bool CReconReportUI::RunFromReport(ReportDefTag* definition) {
    const StandardReportType type = definition->type;
    // The type of the report preselects the radio button and the title; a type that is neither
    // summary nor detail starts with both.
    ReportChooser dialog(AccountToReconcile(CAccnt()), ReportChooser::kAccountToo,
                         type == kReportReconDetail    ? kDetail
                         : type == kReportReconSummary ? kSummary
                                                       : kBoth);
    const ReconStatement* chosen = dialog.DisplayUI();
    // Cancelled or already printed: the criteria stay untouched and false tells the caller that
    // there is nothing to display.
    if (!chosen) return false;
    definition->criteria->account = chosen->account;
    definition->criteria->statement = chosen->id;
    return true;
}

void CReconReportUI::RunFromReconcileForm(const CAccnt& account, DateType32 statementDate, bool fromForm) {
    ReportChooser dialog(account, fromForm ? ReportChooser::kStatementToo : ReportChooser::kOnlyReport,
                         kBoth);
    if (const ReconStatement* chosen = dialog.DisplayUI(statementDate))
        ShowReportWithChanges(*chosen, dialog.GetRunWhichReport());
}

void PrevReconcile(const CAccnt& account) {
    constexpr int32_t kNeedsPermission = 1577;
    // Either right opens the dialog. Both are asked without the last argument set, so the warning
    // here is the one that tells the user.
    if (!MayViewBankingReports() && !FeaturePermissionAvailable(kReconciliation, kActionUse, false))
        return KXWarnMsgO(0, KX_HERE, kNeedsPermission, false, "View");
    CPrevReconReportUI(AccountToReconcile(account)).Run();
}

void DoPdfViewerMissing() {
    constexpr int16_t kLayout = 4451;
    CFormIF dialog;
    FormWinCreate(GetTabrixInstance(), kLayout, &CFormIF::Proc, nullptr, nullptr, &dialog, 1, nullptr, {});
}
