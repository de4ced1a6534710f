/*
 * Builds the texts of the conflict messages from one string list of the host. Each derived
 * constructor only chooses an entry and prepares its arguments; the base constructor formats them
 * at once and keeps the finished text, so a message does not follow later changes of the names.
 * Names made on the way are temporaries that live until the base constructor returns, which is
 * long enough because nothing keeps their pointers.
 */
#include "host/screen/screenengine/multiusermessages.h"

#include <algorithm>
#include <string>

#include "host/books/commonkit/locks.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/recordelements/edlist.h"
#include "host/ground/baseruntime/englishletters.h"
#include "host/screen/hostresources/hosttexts.h"

namespace {

// Names stand inside a sentence here.
Util::TString InSentence(std::string name) {
    // Every letter is lowered, not just the first: "Sales Receipt" becomes "sales receipt".
    std::ranges::transform(name, name.begin(), &Util::LowerLetter);
    return Util::TString(name.c_str());
}
Util::TString NameOfView(TViewType view) {
    return InSentence(HostText(kTextsViewNames, view).c_str());
}
Util::TString NameOfList(int16_t list) {
    // A type without a list gives an empty name, so the message still appears, with a gap where
    // the name would stand.
    EdListTag* found = EdListTypeToList(list);
    return found ? InSentence(EdListGetListName(found).c_str()) : Util::TString();
}

// Entries of the same string list: 18 is a noun that is put into the table messages, 20 and 21 are
// whole messages.
constexpr int16_t kMuTransactions = 18, kMuChangedRecord = 20, kMuChangedSameFields = 21;
constexpr TViewType kGeneralView = TVIEW_CHECK;  // what callers pass that know no kind

Util::TString NameOr(const Util::TString& what, TViewType view) {
    return what.IsEmpty() ? Util::TString("this ") + NameOfView(view) : what;
}

// The answer may point into `who`, so it must be used before that string goes.
const char* OrSomeone(const Util::TString& who) {
    return who.IsEmpty() ? "Someone else" : who.c_str();
}

}  // namespace

MU_Message::MU_Message(int16_t entry, const char* first, const char* second, const char* third) {
    m_text.FormatParams(HostText(kTextsMultiUser, entry), first, second, third);
}

// View 3 without a description takes the general entry, since "this" with the name of that view
// could name the wrong kind. With a description, the usual entry serves for view 3 too.
MU_TransChangedMsg::MU_TransChangedMsg(TViewType view, const Util::TString& what, const Util::TString& who)
    : MU_Message(view == kGeneralView && what.IsEmpty() ? kMuChangedGeneral : kMuChanged, NameOr(what, view),
                 OrSomeone(who)) {}
// `others` is read at once, so it must not be null; empty means that no typed field was replaced.
MU_RecordChangedMsg::MU_RecordChangedMsg(const char* what, const char* who, const char* others)
    : MU_Message(*others ? kMuChangedSameFields : kMuChangedRecord, what, OrSomeone(who), others) {}
MU_TransInUseMsg::MU_TransInUseMsg(const char* user, TViewType view, const Util::TString& what)
    : MU_Message(kMuInUse, user, NameOr(what, view)) {}
MU_TransDeletedMsg::MU_TransDeletedMsg(TViewType view, DeletedMsgType kind, const Util::TString& what,
                                       const Util::TString& who)
    : MU_Message(kind == kDeletedWindowCloses    ? kMuDeletedCloses
                 : kind == kDeletedWindowMovesOn ? kMuDeletedMovesOn
                                                 : kMuDeletedFromList,
                 NameOr(what, view), OrSomeone(who)) {}
MU_FeatureLockMsg::MU_FeatureLockMsg(const LockReturnInfoType& result, int16_t)
    : MU_Message(kMuFeatureInUse, WhoHasTheLock(result)) {}
MU_EdListInUseMsg::MU_EdListInUseMsg(const char* user, int16_t list)
    : MU_Message(kMuListInUse, user, NameOfList(list)) {}
// The name opens the sentence, so the capital is written here; the transaction message below
// shares the entry and gets its capital from BeginSentence.
MU_EdListLockFailMsg::MU_EdListLockFailMsg(int16_t list)
    : MU_Message(kMuNotLocked, Util::TString("These ") + NameOfList(list)) {}
MU_TransLockFailMsg::MU_TransLockFailMsg(TViewType view, const Util::TString& what)
    : MU_Message(kMuNotLocked, BeginSentence(NameOr(what, view))) {}

// The flags are added as numbers: deleted and changed make 2, which gives the mixed message, while
// deleted alone makes 1 and gets its own. With none set, the in-use text is chosen.
MU_TxInTblMultipleMsg::MU_TxInTblMultipleMsg(int16_t kind, bool deleted, bool changed, bool inUse)
    : MU_Message(deleted + changed + inUse > 1 ? kMuRowsNotFree
                 : deleted                     ? kMuRowsDeleted
                 : changed                     ? kMuRowsChanged
                                               : kMuRowsInUse,
                 HostText(kTextsMultiUser, kind == kTableOfBills      ? kMuBills
                                           : kind == kTableOfCredits  ? kMuCredits
                                           : kind == kTableOfInvoices ? kMuInvoices
                                                                      : kMuTransactions)) {}
