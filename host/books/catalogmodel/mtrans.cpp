#include "host/books/catalogmodel/mtrans.h"

#include <cstring>

#include "host/books/catalogmodel/lists.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/memorised.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/base/choices.h"
#include "host/ground/baseruntime/formslibrary.h"

namespace {

struct MTransFields : EdListFields {
    Number howOften{this, "how_often"};  // its place in kIntervals
    Date nextDate{this, "next_date"};
    Number day{this, "day"};  // of the month, which a shorter one doesn't have
};
const MTransFields kFields;

EdListTag g_list({
    .number = kMTransList,
    .table = "memorised",
    .title = "Memorized Transactions",
    .single = "memorized transaction",
    .fields = kFields,
    .make = &MakeEdListElement<CMTrans>,
    .use = [](CAbstractEdListElement& element) { static_cast<CMTrans&>(element).UseTrans(); },
});

// The day of each month on which a schedule comes round that is due then. What is due on a month's last day
// is due on the last one of all.
int32_t DayOfSchedule(DateType32 date) {
    constexpr int32_t kLast = 31;
    return date == LastDateOfMonth(date) ? kLast : date.GetDay();
}

// The next date after one of a schedule that comes round on that day.
DateType32 Never(DateType32, int32_t) {
    return NullDate();
}
template <int32_t days>
DateType32 AfterDays(DateType32 date, int32_t) {
    return DateAdd(date, days);
}
template <int32_t months>
DateType32 AfterMonths(DateType32 date, int32_t day) {
    return MonthToDate(DateToMonth(date) + months, day);
}
constexpr DateType32 (*kIntervals[])(DateType32, int32_t) = {
    &Never, &AfterDays<1>, &AfterDays<7>, &AfterDays<14>, &AfterMonths<1>, &AfterMonths<3>, &AfterMonths<12>,
};

struct TransStored : CNotify<CNotifyDataTransChanged> {
    void Notify(const CNotifyDataTransChanged* data) override {
        CMTrans* origin = data->kind == kTransStored && data->edit ? data->edit->memTrans : nullptr;
        if (origin) CMTrans(origin->GetRecNum()).MoveOn();
    }
};
TransStored g_followingSchedules;

// A number belongs to one transaction; "EFT" and the like say how all of them are paid.
void DropNumber(TransTag& trans) {
    TargType& source = *trans.GetTarget(0);
    if (!std::strpbrk(source.GetDocument(), "0123456789")) return;
    source.SetDocument("");
    trans.GetMaster()->SetSourceDoc("");
}

}  // namespace

EdListTag* GetMTransListPtr() {
    return &g_list;
}

CMTrans::CMTrans(int32_t recNum, FeatureType) : CAbstractEdListElement(&g_list, recNum) {}

bool CMTrans::StoreData(void* edit) {
    if (Get(kFields.deleted)) return EraseMemorised(GetRecNum());
    return !edit || StoreMemorised(GetRecNum(), *static_cast<TEditTag*>(edit)->t);
}

// The record itself stays as it is, so its windows have nothing to show anew.
HRESULT CMTrans::ReplaceTrans(TEditTag* edit) {
    LockReturnInfoType info;
    bool wasLocked = IsWriteLocked();
    if (!AcquireWriteLock(&info)) return kErrElementNotLocked;
    WriteTransaction save;
    bool isStored = StoreData(edit) && save.Commit();
    if (!wasLocked) ReleaseWriteLock();
    return isStored ? kOk : kErrElementNotStored;
}

DateType32 CMTrans::GetNextDate() const {
    return Get(kFields.nextDate);
}

bool CMTrans::UseTrans() {
    const FormsLibrary& forms = GetFormsLibrary();
    TEditTag* edit = forms.AllocTEdit && forms.EditTemplate ? forms.AllocTEdit(kFeatureOrdinary) : nullptr;
    if (!edit) return false;
    bool isOpen = false;
    if (ReadMemorised(GetRecNum(), *edit->t)) {
        DateType32 date = GetNextDate();
        edit->t->MoveToDate(date.IsZero() ? KXGetNewTransDate() : date);
        DropNumber(*edit->t);
        edit->oldT->CopyFrom(edit->t);
        edit->SetView(edit->t->GetMaster()->GetView());
        edit->memTrans = new CMTrans(*this);
        isOpen = forms.EditTemplate(edit) != nullptr;
    }
    forms.FreeTEdit(edit);
    return isOpen;
}

// What is due on the 30th comes back to it after February.
void CMTrans::MoveOn() {
    const DateType32 date = GetNextDate();
    if (date.IsZero()) return;
    const bool isOfSchedule = date == MonthToDate(DateToMonth(date), int32_t(Get(kFields.day)));
    if (!isOfSchedule) Set(kFields.day, DayOfSchedule(date));
    Set(kFields.nextDate, kIntervals[Get(kFields.howOften)](date, int32_t(Get(kFields.day))));
    Save();
}

// The date that was proposed follows how often it is due, until somebody types one. One that was memorized
// long ago has missed nothing when its schedule comes today.
HRESULT CMTrans::SetDataBeforeValidate() {
    const int32_t howOften = Get(kFields.howOften);
    const bool isChosen = GetNextDate() != m_proposed || GetChoices().Has(kFields.nextDate.column);
    if (howOften && !GetNextDate().IsZero() && isChosen) return kOk;
    GetChoices().Remove(kFields.nextDate.column);
    DateType32 begin = IsNew() ? m_begin : DateOfMemorised(GetRecNum());
    if (begin.IsZero()) begin = GetSystemDate();
    const int32_t day = DayOfSchedule(begin);
    if (howOften) Set(kFields.day, day);
    m_proposed = kIntervals[howOften](begin, day);
    while (howOften && !IsNew() && m_proposed < GetSystemDate())
        m_proposed = kIntervals[howOften](m_proposed, day);
    return Set(kFields.nextDate, m_proposed);
}
