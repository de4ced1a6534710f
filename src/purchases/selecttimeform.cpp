/*
 * Lets the user enter a period, looks up the unpaid time of the purchase's payee in it and imports
 * that time into the purchase. RunSelectTimeForm runs one CSelectTimeForm: the fields edit m_start
 * and m_end, the attempt to close the window fills m_activities, and Import follows once
 * FormWinCreate has returned. Import works on the list that the close left behind, so the lookup
 * must have succeeded first, which m_isListed records.
 */
#include "src/purchases/selecttimeform.h"

#include "host/books/catalogmodel/name.h"
#include "host/documents/postingmodel/paidtime.h"
#include "host/documents/postingmodel/purchasetransaction.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/module.h"

namespace {

class CSelectTimeForm {
  public:
    CSelectTimeForm(CPurchaseTransaction* purchase, DateType32 start, DateType32 end, uint32_t row)
        : m_purchase(purchase), m_start(start), m_end(end), m_row(row) {}

    bool Run() {
        using Self = CSelectTimeForm;
        constexpr int16_t kLayout = 29660, kStartDate = 29661, kEndDate = 29662;
        // Cancel until the window says otherwise, so a window that never opened imports nothing.
        int16_t button = kObjCancel;
        FormWinCreate(
            GetTabrixInstance(), kLayout, &SelectTimeFormProc, nullptr, nullptr, this, 1, &button,
            {{kStartDate, kFieldDate,
              MakeBinder<DateType32>(this, &Self::GetStartDate, &Self::SetStartDate,
                                     &Self::ValidateStartDate)},
             {kEndDate, kFieldDate,
              MakeBinder<DateType32>(this, &Self::GetEndDate, &Self::SetEndDate, &Self::ValidateEndDate)}});
        // OnQueryClose also lets the window go when the lookup failed, so the button alone doesn't
        // prove that there is a list to import.
        return button == kObjOk && m_isListed && Import();
    }

    const DateType32& GetStartDate() const { return m_start; }
    const DateType32& GetEndDate() const { return m_end; }
    // Of a period without an end, the last day that had any time.
    DateType32 GetPaidUntil() const {
        // Takes the last entry only, so it counts on the list running in order of date. With no
        // end given and no time found, the answer is the empty date.
        return m_end.IsZero() && HasTime() ? m_activities.activities.back().date : m_end;
    }

  private:
    static constexpr HRESULT kErrEndsBeforeStart = HRESULT(0x80040506);

    bool HasTime() const { return m_activities.GetCount() > 0; }

    // An empty date leaves its side open and is never refused. Equal dates pass as a period of one
    // day; a start on 5 May with an end on 4 May does not.
    static HRESULT ValidatePeriod(DateType32 start, DateType32 end) {
        return !start.IsZero() && !end.IsZero() && end < start ? kErrEndsBeforeStart : kOk;
    }
    // A new date is checked against the other one as it stands now. To move 1-31 January on to
    // February, the end has to be changed first, since 1 February lies behind the old end.
    HRESULT ValidateStartDate(const DateType32& date) const { return ValidatePeriod(date, m_end); }
    HRESULT ValidateEndDate(const DateType32& date) const { return ValidatePeriod(m_start, date); }
    HRESULT SetStartDate(const DateType32& date, CBFunctor0) { return m_start = date, kOk; }
    HRESULT SetEndDate(const DateType32& date, CBFunctor0) { return m_end = date, kOk; }

    static int64_t SelectTimeFormProc(FormWinTag* window, FormEventType event, FormObjTag*, int16_t,
                                      int64_t d1, int64_t d2) {
        constexpr int32_t kEndsBeforeStart = 998;
        // The pointer is the "this" that Run gave to FormWinCreate.
        auto* form = static_cast<CSelectTimeForm*>(FormWinGetRefCon(window));
        if (event == kFormFieldRefused && HRESULT(d1) == kErrEndsBeforeStart)
            KXWarnMsgO(0, KX_HERE, kEndsBeforeStart);
        if (event == kFormIsDirty) return 1;  // also a period without both ends is looked through
        return event == kFormQueryClose ? form->OnQueryClose(d2 != 0) : 0;
    }

    FormQueryCloseActionType OnQueryClose(bool isCancelled) {
        constexpr int32_t kNoTime = 138, kTitle = 139, kNotReadable = 30200;
        // m_isListed may still be true from an earlier try that ended in kStay, which is why Run
        // asks for the button too.
        if (isCancelled) return kLeaveWithoutRecording;
        const TActCriteria criteria{m_purchase->GetName().GetRecNum(),
                                    TActCriteria::kByName | TActCriteria::kByPeriod, m_start, m_end};
        m_isListed = ListUnpaidTime(&m_activities, criteria);
        if (!m_isListed) {
            KXWarnMsgO(0, KX_HERE, kNotReadable);
            return kLeaveWithoutRecording;
        }
        // Without any time the user decides: agreeing goes on with an empty list, declining keeps
        // the window open for other dates.
        return HasTime() || KXConfirmMsgO(0, KX_HERE, kNoTime, kTitle) ? kGoAhead : kStay;
    }

    bool Import() {
        using Purchase = CPurchaseTransaction;
        constexpr int32_t kWithoutItem = 999, kWithoutCost = 1008;
        HRESULT code = m_purchase->CheckEditable(nullptr);
        if (SUCCEEDED(code)) code = m_purchase->ImportTimeActivities(&m_activities, m_row);
        // Only codes that count as success get past here, so the warnings below come on top of an
        // import that has been done.
        if (FAILED(code)) return false;
        const DateType32 first =
            m_start.IsZero() && HasTime() ? m_activities.activities.front().date : m_start;
        // The memo gets the range only when both of its ends are known, be it from the fields or
        // from the first and last activity.
        if (!first.IsZero() && !GetPaidUntil().IsZero())
            m_purchase->SetMemo(m_purchase->GetMemo() + "(" + DateRangeToString(first, GetPaidUntil()) + ")");
        if (code == Purchase::kTimeWithoutCost || code == Purchase::kTimeWithoutBoth)
            KXWarnMsgO(0, KX_HERE, kWithoutCost);
        if (code == Purchase::kTimeWithoutItem || code == Purchase::kTimeWithoutBoth)
            KXWarnMsgO(0, KX_HERE, kWithoutItem);
        return true;
    }

    CPurchaseTransaction* const m_purchase;
    DateType32 m_start, m_end;
    const uint32_t m_row;
    TActList m_activities;
    bool m_isListed = false;
};

}  // namespace

// Both dates go in as the proposal and are overwritten only on kObjOk. An end left open comes back
// as the last day with time, while a start left open comes back empty.
int16_t RunSelectTimeForm(CPurchaseTransaction* purchase, DateType32* start, DateType32* end, uint32_t row) {
    CSelectTimeForm form(purchase, *start, *end, row);
    if (!form.Run()) return kObjCancel;
    *start = form.GetStartDate();
    *end = form.GetPaidUntil();
    return kObjOk;
}
