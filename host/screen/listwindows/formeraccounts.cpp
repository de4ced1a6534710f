/*
 * Tells the user, once an item has been given other accounts, how much of what was recorded for it
 * still stands on the former ones. The constructor takes up the item before it is saved; Tell
 * reads it anew by its number afterwards and compares the two. Where an account differs, the
 * amounts are summed from the posted lines, and all sentences go out in one message.
 */
#include "host/screen/listwindows/formeraccounts.h"

#include <algorithm>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/balances.h"
#include "host/books/commonkit/datetype.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/messages.h"

namespace {

constexpr int16_t kTexts = 2095, kTextSinceBegin = 75, kTextUntilEnd = 76;

// The getter is called on the old item and on the new one, so one entry serves both sides of the
// comparison.
struct Posting {
    CAccnt (CItem::*account)() const;
    bool isSale, isPurchase;  // as the lines say that are posted there
    int16_t text;
};
constexpr Posting kPostings[] = {{&CItem::GetPostAccnt, true, false, 72},
                                 {&CItem::GetAccntForPurchases, false, true, 73},
                                 {&CItem::GetCogsAccnt, false, false, 74}};

// What stands in the closed period isn't to be moved.
BalType PostedBetween(const CItem& item, const Posting& posting, DateType32 from, DateType32 until) {
    // With the books closed until 31 March 2024, a range from 1 April 2023 begins on 1 April 2024
    // instead; if it ends before that, no line matches.
    const DateType32 closed = PrefGetPrefHandle()->GetCurrentClosingDate();
    if (!closed.IsZero()) from = std::max(from, DateAdd(closed, 1));
    Sql posted(
        "SELECT sum(amount) FROM line WHERE item = ? AND account = ? AND posted AND isSale = ? AND "
        "isPurchase = ? AND date BETWEEN ? AND ?");
    posted.With(item.GetRecNum(), (item.*posting.account)().GetRecNum(), posting.isSale, posting.isPurchase,
                from.AsULong(), until.AsULong());
    // The sign is dropped: the message names a size, whichever way the lines were posted.
    return posted.Next() ? BalAbs(posted.Balance(0)) : BalType_ZERO_DOLLAR;
}

// Zero gives an empty text, by which WhatStays knows that this part falls away.
Util::TString WithDay(const BalType& amount, int16_t text, DateType32 day) {
    Util::TString told;
    if (IsNonZero(amount)) told.FormatParams(HostText(kTexts, text), Money2Str(amount), DateToString(day));
    return told;
}

// Income and costs belong to their year, and so does the entry that moves them. Empty: there is nothing.
Util::TString WhatStays(const CItem& item, const Posting& posting) {
    if (!IsIncomeOrCost((item.*posting.account)())) {
        const BalType all = PostedBetween(item, posting, LowDate(), HighDate());
        return IsZero(all) ? Util::TString() : Money2Str(all);
    }
    const DateType32 first = FirstDateOfFisYear(), last = DateSub(first, 1);
    // For a fiscal year that begins on 1 April 2024, last is 31 March 2024 and firstBefore 1 April
    // 2023. What is older than that isn't told.
    const DateType32 firstBefore = MonthToDate(DateToMonth(first) - 12, 1);
    const Util::TString before =
        WithDay(PostedBetween(item, posting, firstBefore, last), kTextUntilEnd, last);
    const Util::TString now =
        WithDay(PostedBetween(item, posting, first, HighDate()), kTextSinceBegin, first);
    return before.IsEmpty() || now.IsEmpty() ? before + now : before + ", " + now;
}

}  // namespace

FormerAccounts::FormerAccounts(const CAbstractEdListElement& record)
    : m_item(record.GetEdListType() == kItemList ? record.GetRecNum() : 0) {}

void FormerAccounts::Tell() const {
    const CItem now(m_item.GetRecNum());
    Util::TString told;
    for (const Posting& posting : kPostings) {
        const CAccnt former = (m_item.*posting.account)(), present = (now.*posting.account)();
        // Without an account on both sides there is nothing to move from or to.
        if (former == present || former.IsNotValid() || present.IsNotValid()) continue;
        const Util::TString stays = WhatStays(m_item, posting);
        if (stays.IsEmpty()) continue;
        Util::TString sentence;
        sentence.FormatParams(HostText(kTexts, posting.text), Util::Excerpt(now.GetName()).c_str(),
                              former.GetName(), stays, present.GetName());
        told = told.IsEmpty() ? sentence : told + "\n\n" + sentence;
    }
    if (!told.IsEmpty()) KXInfoMsgO(0, KX_HERE, told);
}
