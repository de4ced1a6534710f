#pragma once
// A paycheck debits earnings and additions to their expense accounts, and credits what is held back to its
// liability account; what the company owes on top does both. The bank is credited with what is left. No tax
// is computed: every amount is entered.

#include "host/books/catalogmodel/item.h"
#include "host/documents/postingmodel/payrollcheck.h"

// A paycheck's figures as people read them: an amount is positive, whether it is paid or held back.
struct PaycheckDetail {
    struct Line {
        CCPayItem item;
        BalType amount = refBalEmptyDollar();
        bool operator==(const Line& other) const = default;
    };
    DateType32 periodBegin, periodEnd;
    TimeType hours;
    std::vector<Line> lines;

    static PaycheckDetail Of(const TransTag& paycheck);
    BalType Sum(PayItemKind kind) const;
    BalType Net() const;
    Util::TString HoursText() const;  // "8:30"; empty without any
    HRESULT Validate() const;
};

class CPaycheck : public KindOf<CPaycheck, CPayrollCheck, TVIEW_PAYCHECK> {
  public:
    explicit CPaycheck(TEditTag* edit) : KindOf(edit) {}

    PaycheckDetail GetDetail() const { return PaycheckDetail::Of(Trans()); }
    HRESULT SetDetail(const PaycheckDetail& detail);  // the amount follows
    // Of a new one without lines what the employee was paid last time, for the days since then.
    PaycheckDetail ProposeDetail() const;

    // Pay that was proposed for the employee goes with him.
    HRESULT SetName(const CName& employee, CBFunctor0 except = CBFunctor0()) override;
    HRESULT ValidateName(const CName& employee) const override;

  protected:
    bool AlwaysFollowsLines() const override { return true; }
    void SetDefaults() override;
    HRESULT Validate() const override;
    HRESULT AskBeforeSave() override;  // whoever was paid for these days already

  private:
    PaycheckDetail ProposeAnew() const;
    void PutLine(int32_t index, const CCPayItem& item, bool isOwed, const BalType& amount);
};
