/*
 * Answers permission questions from two sources of state that live only in this process. Rights
 * are looked up in the list of WithheldRight objects now alive, so an empty list grants whatever
 * is asked. The closing date is compared with a transaction's old and new date, and a hit leads to
 * a question to the user, unless asking is switched off or a visit remembers an earlier yes.
 * PasswordAvailable joins the two, the right first, so that a refused right never leads on to the
 * question about the date.
 */
#include "host/books/hostservices/permissions.h"

#include <crypt.h>

#include <algorithm>
#include <cstring>
#include <memory>
#include <vector>

#include "host/books/commonkit/usercontact.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/user.h"

namespace {

// Both are nesting counts: calls of PasswordDisable not yet undone, and ClosedPeriodVisit objects
// alive.
int g_disabled = 0, g_visits = 0;
bool g_isLetIn = false;  // for the rest of the visit

// The password itself is stored nowhere. `setting` is an earlier result, or how to make a new one.
Util::TString Scrambled(const char* password, const char* setting) {
    // The work area of crypt_r is large, so it goes on the heap; make_unique also zeroes it, which
    // crypt_r needs before its first use.
    auto room = std::make_unique<crypt_data>();
    const char* result = crypt_r(password, setting, room.get());
    // crypt_r reports failure as null or as a text that begins with '*', depending on the library.
    // Both become empty here, so a failure can't be kept or compared as if it were a result.
    return result && result[0] != '*' ? result : "";
}

bool IsPassword(const char* typed, const Util::TString& scrambled) {
    // A result begins with the method and salt that made it, so it serves as the setting for the
    // next run, and the same password gives the same text again. An empty result means that the
    // run failed and counts as a wrong password.
    Util::TString again = Scrambled(typed, scrambled);
    return !again.IsEmpty() && again.Compare(scrambled, Util::kExactCase) == Util::kEqual;
}

Util::TString QuestionOfClosingDate(UserText text) {
    Util::TString question;
    question.FormatParams(GetUserText(text), DateToString(PrefGetPrefHandle()->GetCurrentClosingDate()));
    return question;
}

// Who knows the password may work in the closed period; without one, whoever wants to.
bool IsToldThatHeMay(bool tellUser) {
    const Util::TString password = PrefGetPrefHandle()->GetClosingDatePassword();
    // Without a password a silent call is let through, while one that may talk needs a yes; where
    // nobody has installed `ask`, the answer is no.
    if (password.IsEmpty())
        return !tellUser || (GetUserContact().ask &&
                             GetUserContact().ask(QuestionOfClosingDate(kTextClosedWithoutPassword)));
    // With a password it is the other way round: a silent call is refused, because nothing was
    // typed that could prove anything.
    if (!tellUser || !GetUserContact().askPassword) return false;

    const Util::TString question = QuestionOfClosingDate(kTextClosedPeriod);
    Util::TString typed;
    if (!GetUserContact().askPassword(question, typed)) return false;
    if (IsPassword(typed, password)) return true;
    TellUser(GetUserText(kTextWrongPassword));
    return false;
}

bool MayWorkInClosedPeriod(bool tellUser) {
    if (g_disabled > 0 || g_isLetIn) return true;
    const bool isLetIn = IsToldThatHeMay(tellUser);
    // Silent answers aren't remembered, since nobody was asked. A no leaves the flag false, so the
    // next change in the same visit asks again.
    if (tellUser && g_visits > 0) g_isLetIn = isLetIn;
    return isLetIn;
}

// Pointers to objects owned elsewhere. The constructor adds and the destructor removes, so none
// outlives its object.
std::vector<const WithheldRight*> g_withheld;

}  // namespace

// Nobody withholds a right from them.
bool CUser::IsOwner() const {
    return g_withheld.empty();
}
bool CurrentUserIsAdminUser() {
    return GetCurrentUser() && GetCurrentUser()->IsOwner();
}

WithheldRight::WithheldRight(Subject subject, int32_t number, int32_t action)
    : m_subject(subject), m_number(number), m_action(action) {
    g_withheld.push_back(this);
}
WithheldRight::~WithheldRight() {
    std::erase(g_withheld, this);
}
bool WithheldRight::IsGranted(Subject subject, int32_t number, int32_t action, bool tellUser) {
    // kAny is a wildcard only on the side of the withheld right. One made for kInvoices and
    // kActionDelete matches number 1 with action 9 and leaves action 5 granted; one made for kList
    // alone matches whatever list and action are asked.
    const bool isWithheld = std::ranges::any_of(g_withheld, [&](const WithheldRight* right) {
        return right->m_subject == subject && (right->m_number == kAny || right->m_number == number) &&
               (right->m_action == kAny || right->m_action == action);
    });
    if (isWithheld && tellUser) TellUser(GetUserText(kTextNoPermission));
    return !isWithheld;
}

bool FeaturePermissionAvailable(int16_t feature, int16_t action, bool tellUser) {
    return WithheldRight::IsGranted(WithheldRight::kFeature, feature, action, tellUser);
}
bool ListPermissionAvailable(int16_t list, int16_t, int16_t action, const CAbstractEdListElement&,
                             int32_t tellUser, int32_t) {
    return WithheldRight::IsGranted(WithheldRight::kList, list, action, tellUser != 0);
}
bool PasswordShowBalances(const CAccnt&) {
    // Balances have no number of their own, so 0 is asked: a right withheld from them must carry
    // kAny or 0 to match.
    return WithheldRight::IsGranted(WithheldRight::kBalances, 0, kActionOpen, false);
}
bool PasswordShowPayrollTrans(TViewType view) {
    return WithheldRight::IsGranted(WithheldRight::kPayroll, view, kActionOpen, false);
}
bool AccountPermissionAvailable(int16_t accountType, const CAccnt&, int16_t action, bool tellUser) {
    return WithheldRight::IsGranted(WithheldRight::kAccountType, accountType, action, tellUser);
}
bool ReportsPermissionAvailable(int32_t report, int16_t action, bool tellUser) {
    return WithheldRight::IsGranted(WithheldRight::kReport, report, action, tellUser);
}

HRESULT PasswordAvailable(int16_t feature, int16_t action, uint32_t masterRecNum, DateType32 loaded,
                          DateType32 edited, bool tellUser, void*, int32_t, int32_t, bool isOrder) {
    if (!FeaturePermissionAvailable(feature, action, tellUser)) return kErrFailure;
    return PasswordDateTransAvailable(masterRecNum, loaded, edited, tellUser, isOrder);
}

HRESULT PasswordDateTransAvailable(uint32_t, DateType32 loaded, DateType32 edited, bool tellUser,
                                   bool isOrder) {
    // The dates are compared first, so the user is asked only about a transaction that touches the
    // closed period.
    if (isOrder || !TxnAffectClosedPeriod(true, loaded, edited)) return kOk;
    return MayWorkInClosedPeriod(tellUser) ? kOk : kErrClosedPeriod;
}

bool TxnAffectClosedPeriod(bool, DateType32 loaded, DateType32 edited) {
    const PrefsTag* prefs = PrefGetPrefHandle();
    if (!prefs) return false;
    DateType32 closing = prefs->GetCurrentClosingDate();
    // The closing day itself is closed. With 31 December as closing date, moving a transaction
    // from 30 December to 2 January counts, because its old date lies inside.
    auto isClosed = [closing](DateType32 date) { return !date.IsZero() && date <= closing; };
    return isClosed(loaded) || isClosed(edited);
}

void SetClosingDate(DateType32 date, const char* password) {
    PrefsTag* prefs = PrefGetPrefHandle();
    if (!prefs) return;
    char setting[CRYPT_GENSALT_OUTPUT_SIZE] = "";
    // A null prefix, count and random bytes let the library choose its preferred method, its
    // default cost and a fresh salt from the system.
    bool hasPassword =
        password && *password && crypt_gensalt_rn(nullptr, 0, nullptr, 0, setting, sizeof setting) != nullptr;
    prefs->SetClosingDatePassword(hasPassword ? Scrambled(password, setting) : Util::TString());
    prefs->SetCurrentClosingDate(date);
}

void PasswordDisable() {
    ++g_disabled;
}
void PasswordEnable() {
    // A surplus call is ignored; below zero, the count would swallow the next PasswordDisable.
    if (g_disabled > 0) --g_disabled;
}

ClosedPeriodVisit::ClosedPeriodVisit(bool isLetIn) {
    ++g_visits;
    // Or-ing keeps what an outer visit has gained: an inner one made with false doesn't take it
    // back.
    g_isLetIn |= isLetIn;
}
ClosedPeriodVisit::~ClosedPeriodVisit() {
    if (--g_visits == 0) g_isLetIn = false;
}
