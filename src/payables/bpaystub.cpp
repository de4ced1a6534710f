#include "src/payables/bpaystub.h"

#include "host/books/catalogmodel/name.h"
#include "host/books/hostservices/permissions.h"
#include "host/documents/templatedesigns/formpreview.h"
#include "host/screen/screenengine/formobject.h"
#include "src/edit/sourceaccount.h"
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

PaperSlip StubOf(const TransTag& payment) {
    const TargType& source = *payment.GetTarget(0);
    const bool isCheck = payment.GetMaster()->GetView() == TVIEW_BILLCHECK;
    const Util::TString amount = MoneyText(-source.GetForeignAmount(), source.GetCurrency());
    PaperSlip stub;
    stub.title = "Bill Payment Stub";
    stub.company = CompanyBlock();
    stub.addressee = AddressBlock(payment);
    stub.facts = {{"Date", DateToString(payment.GetMaster()->GetDate())},
                  {isCheck ? "Check No." : "Ref. No.", source.GetDocument()},
                  {"Amount", amount}};
    if (payment.GetMaster()->GetIsDirectDepositPaymentMethod())
        stub.facts.push_back({"Paid by", DirectDepositNote(source.GetName())});
    stub.table = BuildBillPaymentDetail(payment);
    stub.table.totals = {{"Amount Paid", amount}};
    return stub;
}

// TODO: stubs by a template (CBillPaymentStyle).
class StubSelection : public DocumentSelection {
  public:
    explicit StubSelection(const CAccnt& account) : DocumentSelection(kLayout, TVIEW_BILLCHECK, account) {
        if (account.IsValid() && account.GetType() == KxEnumerations::kAccntCreditCard) m_method = kByCard;
        FollowMethod();
    }

  private:
    static constexpr int16_t kLayout = 4800, kPreview = 58, kMethod = 4532, kByCheck = 4530, kByCard = 4531;

    int16_t ViewOfAccounts() const {
        return int16_t((m_method == kByCard ? KxEnumerations::kAccntCreditCard : KxEnumerations::kAccntBank) +
                       1);
    }

    void FollowMethod() {
        if (m_method == kByCard && !FeaturePermissionAvailable(kCardCharges, kActionPrint, true))
            m_method = kByCheck;
        m_view = m_method == kByCard ? TVIEW_BILLCCARD : TVIEW_BILLCHECK;
        if (m_account.IsValid() && !m_account.GetIsHidden() && m_account.GetView() == ViewOfAccounts())
            return;
        m_account = CAccnt();
        GetNewSourceAccnt(m_account, m_method == kByCard ? TVIEW_CCARD : TVIEW_BILLCHECK);
    }

    std::vector<FieldEntry> Fields() override {
        return {{kFieldLayoutChoice, 0, &m_method},
                {kFieldElement, 0, &m_account, ViewOfAccounts()},
                {kFieldDate, 0, &m_from},
                {kFieldDate, 0, &m_to}};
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
            FollowMethod();
            FOEditChangeView(FormWinGetObjHandle(m_hFormWin, kAccount), ViewOfAccounts());
            for (const int16_t object : {kMethod, int16_t(kAccount)}) FormWinRefreshObj(m_hFormWin, object);
        }
        DocumentSelection::OnDataChanged(id);
    }

    void ForEachTicked(const std::function<void(const TransTag&)>& act) const {
        for (const uint32_t master : GetTicked()) {
            TransTag payment;
            TransTag* read = &payment;
            if (TransTag::ReadTrans(master, &read)) act(payment);
        }
    }

    // From the preview the user may go on to print.
    FormClickReturnType OnObjClick(int16_t id, int64_t d1, int64_t d2, int16_t* button) override {
        if (id != kPreview) return DocumentSelection::OnObjClick(id, d1, d2, button);
        std::vector<PaperSlip> stubs;
        ForEachTicked([&](const TransTag& payment) { stubs.push_back(StubOf(payment)); });
        if (stubs.empty() || PreviewSlips(stubs)) FormWinObjClick(m_hFormWin, kObjOk);
        return kClickHandled;
    }

    // The window stays until they are on paper.
    bool Accept() override {
        return PrintSlips("Bill Payment Stubs", kFormOfStubs, [this](SlipJob& job) {
            ForEachTicked([&](const TransTag& payment) {
                job.Print(StubOf(payment));
                MarkBillCreditLinks(payment);
            });
        });
    }

    int16_t m_method = kByCheck;
    DateType32 m_to = GetSystemDate(), m_from = SameDayLastMonth(m_to);
};

}  // namespace

void OpenPrintBillPmtStubs(const CAccnt& account) {
    if (FeaturePermissionAvailable(kChecks, kActionPrint, true)) StubSelection(account).Run();
}
