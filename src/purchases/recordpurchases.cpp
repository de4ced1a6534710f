#include "src/purchases/recordpurchases.h"

#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/keptdate.h"
#include "host/books/hostservices/permissions.h"
#include "host/documents/postingmodel/creditcard.h"
#include "host/documents/postingmodel/ownedtransaction.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/listwindows/edlistwindows.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formif.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/tablist.h"
#include "src/framework/module.h"
#include "src/framework/resultreporting.h"
#include "src/purchases/expenseaccounts.h"
#include "src/purchases/recordedpurchases.h"
#include "src/purchases/vendaro.h"

using namespace KxEnumerations;

namespace {

// Entries of list 31500.
enum Text : int16_t { kNotAllowed = 1, kNothingWaits, kFilesStay, kTakenElsewhere, kUnreadable, kOnlyRemove };

Util::TString TextOf(Text text) {
    constexpr int16_t kTexts = 31500;
    return Util::TString(GetTabrixInstance(), kTexts, text);
}

// Whatever the order of day and month is on this system.
DateType32 DateOf(const CCreditCardTransaction& charge) {
    int month = 0, day = 0, year = 0;
    if (std::sscanf(charge.ChargeDate.c_str(), "%2d/%2d/%4d", &month, &day, &year) != 3) return {};
    return CreateDate(day, month, FullYear(year));
}

// --- One charge ---

// Accounts that nothing is remembered for stay those of the purchase before.
class ChargeDetail : public CFormIF {
  public:
    void Run(const CProcessedRequest& request, HWND owner) {
        constexpr int16_t kLayout = 23850, kCardType = 23854, kRefNo = 23855, kDate = 23856;
        m_request = &request;
        Propose(*request.FirstCharge(), owner);
        FormWinCreate(GetTabrixInstance(), kLayout, &Proc, nullptr, owner, static_cast<CFormIF*>(this), 1,
                      nullptr,
                      {{kVendor, kFieldElement, &m_vendor, kNameVendor + 1},
                       {kExpenseAccount, kFieldElement, &m_expenseAccount},
                       {kCardAccount, kFieldElement, &m_cardAccount, kAccntCreditCard + 1},
                       {kCardType, kFieldTextShown, &m_cardType},
                       {kRefNo, kFieldText, m_reference},
                       {kDate, kFieldDate, &m_date},
                       {kAmount, kFieldAmount, &m_amount}});
    }

  private:
    enum Object : int16_t { kVendor = 23851, kExpenseAccount, kCardAccount, kAmount = 23857 };

    void Propose(const CCreditCardTransaction& charge, HWND owner) {
        const DFRAssociations known = ReadDFRAssociations(charge);
        const std::string& vendor = known.vendor.empty() ? charge.vendor.VendorName : known.vendor;
        EdListAddNewMiscData group;
        if (!m_vendor.StringToItem(vendor.c_str())) m_vendor = CName();
        if (m_vendor.IsNotValid() && !vendor.empty())
            EdListMaybeAddNewItem(m_vendor, vendor.c_str(), owner, group, kNameVendor + 1);
        if (!known.cardAccount.empty()) m_cardAccount.StringToItem(known.cardAccount.c_str());
        if (!known.expenseAccount.empty()) m_expenseAccount.StringToItem(known.expenseAccount.c_str());
        m_date = DateOf(charge);
        m_cardType = charge.CardTypeFromNumber();
        m_amount = charge.GetAmount();
        Util::CopyText(m_reference, charge.TransactionID.c_str());
    }

    bool OnCreate(FormWinTag* window) override {
        FOEditSetDefaultView(FormWinGetObjHandle(window, kExpenseAccount), kViewOfExpenseAccounts);
        return true;
    }

    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override {
        if (id != kObjOk || (IsComplete() && Record())) return kClickDefault;
        return kClickHandled;
    }

    bool IsComplete() const {
        const struct {
            bool isWrong;
            int16_t object;
            int32_t warning;
        } checks[] = {{m_vendor.IsNotValid(), kVendor, 1178},
                      {m_expenseAccount.IsNotValid(), kExpenseAccount, 1179},
                      {m_cardAccount.IsNotValid(), kCardAccount, 1180},
                      {m_amount.IsError() || (m_amount.IsNegative() && !IsRefund()), kAmount, 1181}};
        for (const auto& check : checks) {
            if (!check.isWrong) continue;
            FormWinWarnMsg(GetKXWinInstance(), m_hFormWin, check.object, kTextsWarnings, check.warning);
            return false;
        }
        return true;
    }

    // What the shop has paid back to the card is shown below zero, as it came.
    bool IsRefund() const { return m_request->FirstCharge()->GetAmount().IsNegative(); }

    template <class Charge>
    static CPostedPurchase* Make(std::unique_ptr<TXNConfirm> confirm) {
        Charge* charge = nullptr;
        if (FAILED(Charge::Create(confirm.get(), &charge))) return nullptr;
        confirm.release();  // the charge's from now on
        return charge;
    }

    HRESULT Fill(CPostedPurchase& charge) const {
        CPurchaseAccntTarget* line = nullptr;
        HRESULT result = charge.SetAccount(m_cardAccount);
        if (SUCCEEDED(result)) result = charge.SetName(m_vendor);
        if (SUCCEEDED(result)) result = charge.SetDate(m_date);
        if (SUCCEEDED(result)) result = charge.SetDocNum(m_reference);
        if (SUCCEEDED(result)) result = charge.AddPurchaseAccntOnlyTarget(&line);
        if (SUCCEEDED(result)) result = line->SetAccnt(m_expenseAccount);
        if (SUCCEEDED(result)) result = line->SetSalesTaxCode({});  // the card was charged no more than this
        return FAILED(result) ? result : line->SetAmount(IsRefund() ? -BalAbs(m_amount) : m_amount);
    }

    // With the charge, or not at all.
    bool StoreWhatFollows() const {
        const CCreditCardTransaction& purchase = *m_request->FirstCharge();
        return CVendaro::TakeFirstCharge(*m_request) && MarkPurchaseRecorded(purchase.TransactionID) &&
               SaveDFRAssociations(purchase, {m_vendor.GetQualifiedName().c_str(),
                                              m_expenseAccount.GetQualifiedName().c_str(),
                                              m_cardAccount.GetQualifiedName().c_str()});
    }

    // True: the purchase doesn't wait any more.
    bool Record() const {
        constexpr int32_t kNotMade = 46;
        auto confirm = std::make_unique<TXNConfirmTransInternalUI>();
        CPostedPurchase* charge = IsRefund() ? Make<CAPCreditCardRefund>(std::move(confirm))
                                             : Make<CCreditCard>(std::move(confirm));
        if (!charge) return KXWarnMsgO(0, KX_HERE, kNotMade), false;
        const OwnedTransaction owner(charge);
        charge->SetLinksOfSave([this] { return StoreWhatFollows(); });
        HRESULT result = Fill(*charge);
        const KeptNewTransDate date;
        if (SUCCEEDED(result)) result = charge->SaveKeepEditing(true);
        if (SUCCEEDED(result)) return true;
        if (!CVendaro::IsUnchanged(*m_request)) return KXWarnMsgO(0, KX_HERE, TextOf(kTakenElsewhere)), true;
        if (!TxnHandleLockReturn(result, charge, nullptr, 0, charge->GetLastLockReturnInfo(), false))
            KXWarnMsgO(0, KX_HERE, kNotMade);
        return false;
    }

    const CProcessedRequest* m_request = nullptr;
    CName m_vendor;
    CAccnt m_expenseAccount, m_cardAccount;
    Util::TString m_cardType;
    char m_reference[21] = "";
    DateType32 m_date;
    BalType m_amount;
};

// --- All that wait ---

class CVendaroTabList : public CFormIF, CTabList {
  public:
    explicit CVendaroTabList(CVendaro& source) : m_source(source) {}

    void ShowRecordPurchaseUI() {
        constexpr int16_t kLayout = 23800;
        int32_t row = 0;
        FormWinCreate(GetTabrixInstance(), kLayout, &Proc, nullptr, nullptr, static_cast<CFormIF*>(this), 1,
                      nullptr, {{kList, kFieldList, &row}});
    }

  private:
    enum Object : int16_t { kList = 23801, kRemove, kRecord, kClose };
    enum Column { kDate, kSeller, kCardType, kAmount };

    const std::vector<CProcessedRequest>& Requests() const { return m_source.GetRequests(); }

    bool OnCreate(FormWinTag* window) override {
        constexpr int16_t kColumns = 23806;
        SetFormObj(FormWinGetObjHandle(window, kList), GetTabrixInstance(), kColumns);
        FormWinSetDefButton(window, kRecord);
        ShowWhatIsLeft();
        return true;
    }

    void ShowWhatIsLeft() {
        SetRowCount(int32_t(Requests().size()));
        if (!Requests().empty()) SelectRow(0);
        Invalidate();
    }

    Util::TString GetColText(int32_t row, int32_t column) const override {
        const CCreditCardTransaction* charge = Requests()[size_t(row)].FirstCharge();
        if (!charge) return column == kSeller ? TextOf(kUnreadable) : "";
        if (column == kDate) return charge->ChargeDate.c_str();
        if (column == kSeller) return charge->vendor.VendorName.c_str();
        if (column == kCardType) return charge->CardTypeFromNumber();
        Util::TString figure = Money2Str(BalAbs(charge->GetAmount()), kMoneyPlain);
        if (std::string_view(figure).starts_with("0.")) figure.Delete(0, 1);
        return Util::TString(charge->GetAmount().IsNegative() ? "-$" : "$") + figure;
    }

    int64_t OnEvent(FormWinTag*, FormEventType event, FormObjTag*, int16_t id, int64_t d1,
                    int64_t d2) override {
        if (id != kList) return 0;
        return event == kFormListOpen ? OnObjClick(kRecord, 0, 0, nullptr) : FormMsgHandler(event, d1, d2);
    }

    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override {
        if (id == kClose) return kClickCancel;
        if (id != kRemove && id != kRecord) return kClickDefault;
        if (const size_t row = size_t(GetSelRow()); row < Requests().size()) {
            const CProcessedRequest& request = Requests()[row];
            id == kRemove ? Remove(request) : ProcessSelection(request);
            if (!CVendaro::IsUnchanged(request)) {
                m_source.ReadAgain(row);
                ShowWhatIsLeft();
            }
        }
        return id == kRecord && Requests().empty() ? kClickCancel : kClickHandled;
    }

    // Only the charge that is shown: the request's next one has not been seen yet.
    static void Remove(const CProcessedRequest& request) {
        if (!CVendaro::TakeFirstCharge(request) && CVendaro::IsUnchanged(request))
            KXWarnMsgO(0, KX_HERE, CompanyFile::WhyNotStored());
    }

    void ProcessSelection(const CProcessedRequest& request) {
        const CCreditCardTransaction* charge = request.FirstCharge();
        if (!charge) return KXWarnMsgO(0, KX_HERE, TextOf(kOnlyRemove));
        if (!CVendaro::IsUnchanged(request)) return KXWarnMsgO(0, KX_HERE, TextOf(kTakenElsewhere));
        if (IsPurchaseRecorded(charge->TransactionID) && IsToBeRemoved(charge->TransactionID))
            return Remove(request);
        m_detail.Run(request, FormWinGetWindow(m_hFormWin));
    }

    static bool IsToBeRemoved(const std::string& reference) {
        constexpr int16_t kTitle = 151, kRecordedBefore = 152;
        Util::TString question;
        question.FormatParams(HostText(kTextsQuestions, kRecordedBefore), Util::Excerpt(reference.c_str()));
        return MessageContextContainer(__FILE__, __LINE__, __func__)
            .YesNoMsgO(GetKXWinInstance(), kTextsQuestions, kTitle, question);
    }

    CVendaro& m_source;
    ChargeDetail m_detail;
};

bool MayRecordPurchases() {
    for (ProgramFeature feature : {kBills, kCardCharges}) {
        if (FeaturePermissionAvailable(feature, kActionOpen, false)) return true;
    }
    KXWarnMsgO(0, KX_HERE, TextOf(kNotAllowed));
    return false;
}

}  // namespace

int32_t CRecordPurchaseCmdHandler(const CArguments& arguments, const KXCommandMap*) {
    if (!MayRecordPurchases()) return kOk;
    Util::TString ids;
    arguments.GetString("RequestIDs", ids);
    CVendaro source;
    source.LoadRequests(ids);
    if (!source.GetRequests().empty()) CVendaroTabList(source).ShowRecordPurchaseUI();
    return kOk;
}

int32_t RecordOnlinePurchases(const CArguments&, const KXCommandMap*) {
    if (!MayRecordPurchases()) return kOk;
    if (!CVendaro::TakeInFiles()) KXWarnMsgO(0, KX_HERE, TextOf(kFilesStay));
    if (CVendaro::IsAnyWaiting()) return ExecuteCommand("kxw:record_purchases");
    KXInfoMsgO(0, KX_HERE, TextOf(kNothingWaits));
    return kOk;
}
