#include "src/payables/bpaystub.h"

#include "host/books/catalogmodel/grandmoney.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/progress.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/templatedesigns/billpaymentstyle.h"
#include "host/documents/templatedesigns/formpreview.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formobject.h"
#include "src/edit/sourceaccount.h"
#include "src/framework/usageevents.h"
#include "src/printing/billpaymentdetail.h"
#include "src/printing/documentselection.h"
#include "src/printing/papertexts.h"

namespace {

Util::TString DirectDepositNote(const CName& vendor) {
    constexpr size_t kShown = 4;
    const std::string number =
        vendor.IsVendorSetupforDirectDeposit() ? vendor.GetDirectDepositAccntNum() : "";
    return number.size() < kShown
               ? "Direct Deposit"
               : ("Direct Deposit to XXXXX" + number.substr(number.size() - kShown)).c_str();
}

PaperSlip StubOf(const TransTag& payment, ToldCredits& told) {
    const TargType& source = *payment.GetTarget(0);
    const bool isCheck = payment.GetMaster()->GetView() == TVIEW_BILLCHECK;
    PaperSlip stub;
    stub.title = "Bill Payment Stub";
    stub.number = source.GetDocument();
    stub.stamp = CTransaction::IsVoid(source) ? "Void" : "";
    stub.addresseeLabel = "Vendor";
    stub.addressee = AddressBlock(payment);
    stub.identity = {{"Date", DateToString(payment.GetMaster()->GetDate())},
                     {isCheck ? "Check No." : "Ref. No.", source.GetDocument()}};
    if (payment.GetMaster()->GetIsDirectDepositPaymentMethod())
        stub.terms = {{"Paid by", DirectDepositNote(source.GetName())}};
    stub.table = BuildBillPaymentDetail(payment, RowsOfBillPayment(payment, &told));
    stub.table.totals = {{"Amount Paid", GrandMoney(-source.GetForeignAmount(), source.GetCurrency()), true}};
    return stub;
}

// By the company's template.
int32_t BillPaymentPrintFormList(const std::vector<uint32_t>& payments, bool preview) {
    CCustomStyle design = CBillPaymentStyle::UsualTemplate();
    return CBillPaymentStyle(&design, kFeatureOrdinary).PrintAllBillPaymentAsPerTemplate(payments, preview);
}

// Without one.
int32_t PrintFormsList(const std::vector<uint32_t>& payments, bool preview) {
    std::vector<PaperSlip> stubs;
    ToldCredits told;
    ForEachStored(payments, [&](const TransTag& payment) { stubs.push_back(StubOf(payment, told)); });
    if (preview) return PreviewSlips(stubs) ? CBillPaymentStyle::kWantsPrint : CBillPaymentStyle::kNotPrinted;
    const bool isPrinted = PrintSlips("Bill Payment Stubs", kFormOfStubs, [&](SlipJob& job) {
        DoWorking(nullptr, int32_t(stubs.size()), 0, TextOf(kTextPrinting), 1);
        for (const PaperSlip& stub : stubs) {
            job.Print({&stub, 1});
            Percent(1);
        }
        EndWorking();
    });
    if (isPrinted) ForEachStored(payments, &MarkBillCreditLinks);
    return isPrinted ? CBillPaymentStyle::kAllPrinted : CBillPaymentStyle::kNotPrinted;
}

// Answers as CBillPaymentStyle does of several payments.
int32_t PrintSelectedBillPmtStubs(const std::vector<uint32_t>& payments, bool preview) {
    return CBillPaymentStyle::IsFeatureEnabled() ? BillPaymentPrintFormList(payments, preview)
                                                 : PrintFormsList(payments, preview);
}

void TrackBillPymtStub(size_t payments, const char* action) {
    CBillPaymentStyle::TrackBillPaymentStyleData(action, "BILL_PAY_STUB_FORM",
                                                 ("COUNT=" + std::to_string(payments)).c_str());
}

class StubSelection : public DocumentSelection {
  public:
    explicit StubSelection(const CAccnt& account) : DocumentSelection(kLayout, TVIEW_BILLCHECK, account) {
        if (account.IsValid() && account.GetType() == KxEnumerations::kAccntCreditCard) m_method = kByCard;
        BillPmtStubSetAccountKind();
    }

  private:
    static constexpr int16_t kLayout = 4800, kPreview = 58, kMethod = 4532, kByCheck = 4530, kByCard = 4531,
                             kFrom = 4506, kTo = 4507, kAboutMail = 4535;

    int16_t ViewOfAccounts() const {
        return int16_t((m_method == kByCard ? KxEnumerations::kAccntCreditCard : KxEnumerations::kAccntBank) +
                       1);
    }

    void BillPmtStubSetAccountKind() {
        if (m_method == kByCard && !FeaturePermissionAvailable(kCardCharges, kActionPrint, true))
            m_method = kByCheck;
        m_view = m_method == kByCard ? TVIEW_BILLCCARD : TVIEW_BILLCHECK;
        if (m_account.IsValid() && !m_account.GetIsHidden() && m_account.GetView() == ViewOfAccounts())
            return;
        m_account = CAccnt();
        GetNewSourceAccnt(m_account, m_method == kByCard ? TVIEW_CCARD : TVIEW_BILLCHECK);
    }

    std::vector<FieldEntry> Fields() override {
        return {{kMethod, kFieldLayoutChoice, &m_method},
                {kAccount, kFieldElement, &m_account, ViewOfAccounts()},
                {kFrom, kFieldDate, &m_from},
                {kTo, kFieldDate, &m_to},
                {kAboutMail, FieldEntry::Html(nullptr)}};
    }

    std::vector<FOTxListColumn> Columns() const override {
        return {kTxlTick, kTxlDate, kTxlNumber, kTxlName, kTxlAmount};
    }
    bool LocksTicked() const override { return false; }

    void Narrow(TCritType& criteria) override {
        criteria.sourceAccount = m_account.GetRecNum();
        if (m_account.IsNotValid()) criteria.flags |= TCritType::kNothing;
        criteria.fromDate = m_from;
        criteria.toDate = m_to;
    }

    void OnDataChanged(int16_t id) override {
        if (id == kMethod) {
            BillPmtStubSetAccountKind();
            FOEditChangeView(FormWinGetObjHandle(m_hFormWin, kAccount), ViewOfAccounts());
            for (const int16_t object : {kMethod, int16_t(kAccount)}) FormWinRefreshObj(m_hFormWin, object);
        }
        DocumentSelection::OnDataChanged(id);
    }

    bool OnCreate(FormWinTag* window) override {
        constexpr int16_t kHowToEmail = 4535;
        if (!DocumentSelection::OnCreate(window)) return false;
        TitleColumn(kTxlName, kVendor);
        TitleColumn(kTxlNumber, kCheckNumber);
        FormWinSetObjShown(window, kHowToEmail, CBillPaymentStyle::IsFeatureEnabled());
        return true;
    }

    bool OnGetHapID(Util::TString* topic) override {
        *topic = "HAP_PRINT_BILL_PMT_STUBS";
        return true;
    }

    FormClickReturnType OnObjClick(int16_t id, int64_t d1, int64_t d2, int16_t* button) override {
        if (id != kPreview) return DocumentSelection::OnObjClick(id, d1, d2, button);
        Preview();
        return kClickHandled;
    }

    // From there the user may go on to print.
    void Preview() {
        const std::vector<uint32_t> payments = GetTicked();
        if (payments.empty()) return TellNothingIsTicked();
        if (PrintSelectedBillPmtStubs(payments, true) == CBillPaymentStyle::kWantsPrint) {
            FormWinObjClick(m_hFormWin, kObjOk);
        } else {
            TrackBillPymtStub(payments.size(), "PREVIEW_CLICK");
        }
    }

    // The window stays until they are on paper.
    bool Accept() override {
        const std::vector<uint32_t> payments = GetTicked();
        if (PrintSelectedBillPmtStubs(payments, false) != CBillPaymentStyle::kAllPrinted) return false;
        TrackBillPymtStub(payments.size(), "PRINT_CLICK");
        return true;
    }

    int16_t m_method = kByCheck;
    DateType32 m_to = GetSystemDate(), m_from = SameDayLastMonth(m_to);
};

}  // namespace

void OpenPrintBillPmtStubs(const CAccnt& account) {
    if (!FeaturePermissionAvailable(kChecks, kActionPrint, true)) return;
    TrackUsage([] {
        if (UsageTracker* tracker = UsageEventsGetTracker())
            tracker->RecordText(kUsageOfWindows,
                                "eventSource=billpymtstub, screen=bpstoprint, ui_action=viewed, "
                                "ui_object=form, ui_object_detail=form with bps",
                                0);
    });
    StubSelection(account).Run();
}
