#include "host/services/wageengine/paymentsummary.h"

#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/appmsg.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/screen/screenengine/formif.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/tablist.h"
#include "host/services/wagestrings/wagestrings.h"

namespace {

Util::TString HowPaid(const TargType& source) {
    const MasterType& master = source.GetMaster();
    if (master.GetIsEfePayment()) return Util::TString("E-payment: ") + master.GetEfeStatus();
    return source.GetToBePrinted() ? "Check, to be printed" : Util::TString("Check ") + source.GetDocument();
}

class SummaryWindow : public AppMsg, CFormIF, CTabList {
  public:
    explicit SummaryWindow(const std::vector<LiabilityPaymentSummaryData>& payments) {
        for (const auto& [recNum, name, description] : payments) {
            const TargType source(recNum, kFeatureLookOnly);
            if (source.GetRecNum())
                m_rows.push_back({name, description, HowPaid(source), Money2Str(-source.GetAmount())});
        }
        SetRowCount(int32_t(m_rows.size()));
    }

    void ProcessMsg() override {
        if (m_rows.empty() || !SystemIsOpen()) return;
        int32_t row = kNoListRow;
        FormWinCreate(GetKXPInstance(), kResource, &Proc, nullptr, nullptr, static_cast<CFormIF*>(this), 1,
                      nullptr, {{kFieldList, 0, &row}});
    }

  private:
    static constexpr int16_t kResource = 31501, kList = 1;

    bool OnCreate(FormWinTag* window) override {
        SetFormObj(FormWinGetObjHandle(window, kList), GetKXPInstance(), kResource);
        return true;
    }
    int64_t OnEvent(FormWinTag*, FormEventType event, FormObjTag*, int16_t id, int64_t d1,
                    int64_t d2) override {
        return id == kList ? FormMsgHandler(event, d1, d2) : 0;
    }
    Util::TString GetColText(int32_t row, int32_t column) const override {
        return m_rows[size_t(row)][size_t(column)];
    }

    std::vector<std::array<Util::TString, 4>> m_rows;
};

}  // namespace

void LiabilityPaymentSummaryScreen::Create(const std::vector<LiabilityPaymentSummaryData>& payments) {
    new SummaryWindow(payments);
}
