/*
 * Lists the payments just made, each with its name, description, way of payment and amount. Create
 * postpones the work through the message loop, and Open then reads each payment from the books and
 * builds the rows. From there on the window answers the list from those rows alone.
 */
#include "host/services/wageengine/paymentsummary.h"

#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/ground/base/messageloop.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formif.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/tablist.h"
#include "host/services/wagestrings/wagestrings.h"

namespace {

// An e-payment shows its status. A check shows either that it is still to be printed or its
// number: document 1042 gives "Check 1042".
Util::TString HowPaid(const TargType& source) {
    const MasterType& master = source.GetMaster();
    if (master.GetIsEfePayment()) return Util::TString("E-payment: ") + master.GetEfeStatus();
    return source.GetToBePrinted() ? "Check, to be printed" : Util::TString("Check ") + source.GetDocument();
}

// It belongs to its window.
class SummaryWindow : public CFormIF, CTabList {
  public:
    static void Open(const std::vector<LiabilityPaymentSummaryData>& payments) {
        auto summary = std::make_unique<SummaryWindow>();
        for (const auto& [recNum, name, description] : payments) {
            const TargType source(recNum, kFeatureLookOnly);
            // A payment whose record yields no number gets no row. The source amount is negated
            // for display, so -250.00 is listed as 250.00.
            if (source.GetRecNum())
                summary->m_rows.push_back(
                    {name, description, HowPaid(source), Money2Str(-source.GetAmount())});
        }
        summary->SetRowCount(int32_t(summary->m_rows.size()));
        // Without rows no window opens, and the unique_ptr destroys the object on return.
        if (summary->m_rows.empty()) return;
        // Ownership passes to the window only once it has been created; if that fails, the
        // unique_ptr still deletes the object.
        if (FormWinCreate(GetKXPInstance(), kResource, &OwningProc, nullptr, nullptr,
                          static_cast<CFormIF*>(summary.get()), 0, nullptr,
                          {{kList, kFieldList, &summary->m_row}}))
            summary.release();
    }

  private:
    static constexpr int16_t kResource = 31501, kList = 1;

    bool OnCreate(FormWinTag* window) override {
        SetFormObj(FormWinGetObjHandle(window, kList), GetKXPInstance(), kResource);
        return true;
    }
    bool OnIsFormDirty() override { return false; }
    int64_t OnEvent(FormWinTag*, FormEventType event, FormObjTag*, int16_t id, int64_t d1,
                    int64_t d2) override {
        return id == kList ? FormMsgHandler(event, d1, d2) : 0;
    }
    Util::TString GetColText(int32_t row, int32_t column) const override {
        // Columns 0 to 3 follow the order in which Open fills a row. The row must lie below the
        // count given to SetRowCount.
        return m_rows[size_t(row)][size_t(column)];
    }

    std::vector<std::array<Util::TString, 4>> m_rows;
    int32_t m_row = kNoListRow;
};

}  // namespace

void LiabilityPaymentSummaryScreen::Create(const std::vector<LiabilityPaymentSummaryData>& payments) {
    // The payments are copied, as the caller's vector may be gone when this runs. The generation
    // is taken now and compared later, so that record numbers from one company file are not looked
    // up in another that was opened meanwhile.
    MessageLoop::Post([payments, company = CompanyFile::Generation()] {
        if (SystemIsOpen() && company == CompanyFile::Generation()) SummaryWindow::Open(payments);
    });
}
