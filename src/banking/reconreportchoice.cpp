// Choosing the reports of a statement: right after it is finished, and later.

#include <fstream>

#include "host/books/commonkit/criteria.h"
#include "host/books/commonkit/switches.h"
#include "host/books/commonkit/usercontact.h"
#include "host/books/hostservices/permissions.h"
#include "host/ground/baseruntime/files.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/screenengine/listobject.h"
#include "host/services/tabulate/reportdef.h"
#include "src/banking/recon.h"
#include "src/banking/recondata.h"
#include "src/framework/module.h"

using namespace KxEnumerations;

namespace {

enum Selection : int32_t { kSummary = 0, kDetail = 1, kBoth = 2 };

// Who has this right sees the reports of every account, also where he may not reconcile.
bool MayViewBankingReports() {
    constexpr int16_t kBankingReports = 84;
    return FeaturePermissionAvailable(kBankingReports, kActionReport, false);
}

std::vector<StandardReportType> ReportsOf(int32_t selection) {
    if (selection == kBoth) return {kReportReconSummary, kReportReconDetail};
    return {selection == kSummary ? kReportReconSummary : kReportReconDetail};
}

// With what has changed since. The summary comes to lie on top, and is printed first.
void MakeReports(const ReconStatement& statement, int32_t selection, int32_t mode) {
    constexpr int32_t kAboutChanges = 2179;
    TCritEditTag criteria;
    criteria.statement = statement.id;
    std::vector<StandardReportType> reports = ReportsOf(selection);
    if (mode == kReportShown) std::ranges::reverse(reports);
    HWND window = nullptr;
    for (StandardReportType report : reports) window = CreateStdReport(report, nullptr, &criteria, mode);
    if (window && !OneTimeMessageAsked(kAboutChanges))
        OneTimeMessage(nullptr, kAboutChanges, window, nullptr, nullptr);
}

void PrintReport(const ReconStatement& statement, int32_t selection) {
    if (FeaturePermissionAvailable(kReconciliation, kActionPrint, true))
        MakeReports(statement, selection, kReportPrinted);
}

// False: nothing here shows PDF files.
bool ShowStoredReport(const ReconStatement& statement, StandardReportType report) {
    const std::string path = UserTemporaryFolder() + "Reconciliation " +
                             (report == kReportReconSummary ? "Summary " : "Detail ") +
                             std::to_string(statement.id) + ".pdf";
    std::ofstream(path, std::ios::binary)
        << StaticReconReports::Read(statement, StaticReconReports::ReportType(report));
    if (KillSwitchHelper::IsFeatureEnabled("PDF", "Viewer")) return true;
    return GetUserContact().openFile && GetUserContact().openFile(path.c_str());
}

void TellViewerIsMissing(HWND parent) {
    constexpr int16_t kLayout = 4451;
    CFormIF dialog;
    FormWinCreate(GetTabrixInstance(), kLayout, &CFormIF::Proc, nullptr, parent, &dialog, 1, nullptr, {});
}

// An account, and the dates of its statements to choose from.
class StatementDialog : public ReconAccountDialog {
  protected:
    using ReconAccountDialog::ReconAccountDialog;
    static constexpr int16_t kDates = 4406;

    const ReconStatement* Chosen() const {
        return size_t(m_row) < m_statements.size() ? &m_statements[size_t(m_row)] : nullptr;
    }
    virtual void UpdateControls() = 0;

    void ShowAccount() override {
        m_statements = ReconGetStatements(m_account);
        m_row = 0;
        FormWinRefreshObj(m_hFormWin, kDates);
        UpdateControls();
    }

    void OnDataChanged(int16_t id) override {
        id == kDates ? UpdateControls() : ReconAccountDialog::OnDataChanged(id);
    }

    int64_t OnEvent(FormWinTag*, FormEventType event, FormObjTag*, int16_t, int64_t d1, int64_t) override {
        constexpr int32_t kInset = 6;
        constexpr int16_t kLeft = 1;
        if (event == kFormListCount) return int64_t(m_statements.size());
        if (event != kFormListDraw) return 0;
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

class PreviousReports : public StatementDialog {
  public:
    explicit PreviousReports(const CAccnt& account) : StatementDialog(account) {}

    void Run() {
        constexpr int16_t kLayout = 4400;
        const FieldEntry selection{kFieldRadio, 0, &m_selection}, content{kFieldRadio, 0, &m_withChanges};
        int16_t button = kObjCancel;
        FormWinCreate(
            GetTabrixInstance(), kLayout, &Proc, nullptr, nullptr, this, 1, &button,
            {AccountField(), {kFieldList, 0, &m_row}, selection, selection, selection, content, content});
        if (button == kObjOk && m_withChanges) MakeReports(*Chosen(), m_selection, kReportShown);
    }

  private:
    static constexpr int16_t kStored = 4412, kWithChanges = 4413;

    void UpdateControls() override {
        const bool isStored =
            Chosen() && !StaticReconReports::Read(*Chosen(), StaticReconReports::kSummary).empty();
        if (Chosen() && !isStored) m_withChanges = 1;
        for (int16_t object : std::initializer_list<int16_t>{4408, 4409, 4410, kWithChanges, kObjOk})
            FormWinSetObjEnabled(m_hFormWin, object, Chosen());
        FormWinSetObjEnabled(m_hFormWin, kStored, isStored);
        for (int16_t object : {kStored, kWithChanges}) FormWinRefreshObj(m_hFormWin, object);
    }

    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override {
        if (id != kObjOk) return kClickDefault;
        if (!Chosen()) return kClickHandled;
        if (!MayViewBankingReports() &&
            !AccountPermissionAvailable(m_account.GetType(), m_account, kActionOpen, true))
            return kClickHandled;
        auto show = [this](StandardReportType report) { return ShowStoredReport(*Chosen(), report); };
        if (m_withChanges || std::ranges::all_of(ReportsOf(m_selection), show)) return kClickDefault;
        TellViewerIsMissing(FormWinGetWindow(m_hFormWin));
        return kClickHandled;
    }

    int32_t m_selection = kDetail, m_withChanges = 0;
};

constexpr int16_t kPrint = 57;

class ReportOfAnyStatement : public StatementDialog {
  public:
    ReportOfAnyStatement() : StatementDialog(CAccnt()) {}

    const ReconStatement* Run(int32_t selection) {  // null unless it is to be displayed
        constexpr int16_t kLayout = 4282;
        const FieldEntry radio{kFieldRadio, 0, &selection};
        int16_t button = kObjCancel;
        FormWinCreate(GetTabrixInstance(), kLayout, &Proc, nullptr, nullptr, this, 1, &button,
                      {AccountField(), {kFieldList, 0, &m_row}, radio, radio, radio});
        if (button == kPrint && Chosen()) PrintReport(*Chosen(), selection);
        return button == kObjOk ? Chosen() : nullptr;
    }

  private:
    void UpdateControls() override {
        for (int16_t object : {int16_t(kObjOk), kPrint}) FormWinSetObjEnabled(m_hFormWin, object, Chosen());
    }
    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override {
        return id == kPrint ? kClickRecordAndClose : kClickDefault;
    }
};

}  // namespace

bool CReconReportUI::RunFromReport(ReportDefTag* definition) {
    const StandardReportType type = definition->type;
    ReportOfAnyStatement dialog;
    const ReconStatement* chosen = dialog.Run(type == kReportReconDetail    ? kDetail
                                              : type == kReportReconSummary ? kSummary
                                                                            : kBoth);
    if (chosen) definition->criteria->statement = chosen->id;
    return chosen;
}

void CReconReportUI::RunFromReconcileForm(const ReconStatement& statement) {
    constexpr int16_t kLayout = 4280;
    struct Chooser : CFormIF {
        FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override {
            return id == kPrint ? kClickRecordAndClose : kClickDefault;
        }
    } dialog;
    int32_t selection = kBoth;
    const FieldEntry radio{kFieldRadio, 0, &selection};
    int16_t button = kObjCancel;
    FormWinCreate(GetTabrixInstance(), kLayout, &CFormIF::Proc, nullptr, nullptr, &dialog, 1, &button,
                  {radio, radio, radio});
    if (button == kObjOk) MakeReports(statement, selection, kReportShown);
    if (button == kPrint) PrintReport(statement, selection);
}

void PrevReconcile(const CAccnt& account) {
    if (MayViewBankingReports() || FeaturePermissionAvailable(kReconciliation, kActionUse, true))
        PreviousReports(account).Run();
}
