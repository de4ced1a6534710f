/*
 * Lets a window react when its transaction was changed or deleted by somebody else. The reaction
 * is put into messages whose ProcessMsg runs later, so each holds a KnownWindow and asks it again
 * before touching the window. A deletion goes through TEditHearDeleted, either straight to
 * LeaveDeleted or first to a TEditDeletedAppMsg that ends there too. Those messages stand in a
 * shared list, which keeps a window from being told twice at once.
 */
#include "src/edit/teditdeleterestart.h"

#include <algorithm>
#include <vector>

#include "host/books/hostservices/notifications.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/naming.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/storekernel/changelog.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/ops.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/multiusermessages.h"

KnownWindow::KnownWindow(FormWinTag* window) : m_window(window), m_handle(FormWinGetWindow(window)) {}

FormWinTag* KnownWindow::Get() const {
    // The stored pointer is only compared, never followed, since its window may be freed. The
    // comparison also catches a handle that the system has given to another window.
    return m_handle && IsWindow(m_handle) && FormWinHandleFromWindow(m_handle) == m_window ? m_window
                                                                                           : nullptr;
}

namespace {

// Tests the same two ways that TEditDeleteRestart::ProcessMsg takes, button first and command
// second. They must stay in step, or a window would neither move on nor close.
bool CanMoveOn(FormWinTag* window) {
    if (FormWinGetObjHandle(window, kObjNext)) return true;
    KXCommandMap* commands = GetWindowCommandMap(FormWinGetWindow(window));
    return commands && commands->Exists("kxw:next");
}

void LeaveDeleted(FormWinTag* window, TEditTag* edit) {
    if (!CanMoveOn(window)) return FormWinAbort(window);
    // TEditHasChanged answers false for this type, so edits to a transaction that no longer exists
    // do not count as changes when the window moves on.
    if (edit) edit->type = kEditDeletedElsewhere;
    new TEditDeleteRestart(window);
}

// Of the others; empty: it was deleted here.
Util::TString WhoDeleted(const TransTag& transaction) {
    const MasterType& master = *transaction.GetMaster();
    return WhoElseNoted({ChangeOf::kTransaction, kTransDeleted, master.GetView(), master.GetRecNum()})
        .c_str();
}

std::vector<const TEditDeletedAppMsg*>& DeletionsToTell() {
    // Never destroyed, so that a message which dies at the very end of the program can still take
    // itself off the list.
    static auto* messages = new std::vector<const TEditDeletedAppMsg*>;
    return *messages;
}

}  // namespace

void TEditHearDeleted(FormWinTag* window, TEditTag* edit) {
    // Nobody needs to be told when the window is hidden, or when the deletion was made here. The
    // test for a record must come before WhoDeleted, which reads from it.
    if (window->IsHidden() || !edit || WhoDeleted(*edit->oldT).IsEmpty()) return LeaveDeleted(window, edit);
    if (!TEditDeletedAppMsg::IsTelling(window)) new TEditDeletedAppMsg(window, edit, TVIEW_ANY);
}

void TEditChangedRestartAppMsg::ProcessMsg() {
    MU_TransChangedMsg(m_view, m_what).ShowMessage();
}

void TEditChangedRestartGeneralAppMsg::ProcessMsg() {
    constexpr TViewType kGeneralText{3};
    MU_TransChangedMsg(kGeneralText).ShowMessage();
    // Looked up only after the message was read, because the window may have gone meanwhile.
    if (FormWinTag* window = m_window.Get()) FormWinRestart(window);
}

TEditDeletedAppMsg::TEditDeletedAppMsg(FormWinTag* window, TEditTag* edit, TViewType view)
    : m_window(window), m_edit(edit), m_view(view) {
    // Joins the list before the early return, so that a message without a record is found by
    // IsTelling too.
    DeletionsToTell().push_back(this);
    if (!edit) return;
    m_recNum = edit->t->GetMaster()->GetRecNum();
    // Described only if the record, its old copy and the window agree on a number other than zero.
    // Otherwise the text could name a transaction that the user does not see.
    if (m_recNum && m_recNum == edit->oldT->GetMaster()->GetRecNum() && m_recNum == FormWinGetRecNo(window))
        m_what = DescribeTransaction(*edit->oldT);
    m_who = WhoDeleted(*edit->oldT);
    if (view == TVIEW_ANY) m_view = edit->view;
}

TEditDeletedAppMsg::~TEditDeletedAppMsg() {
    std::erase(DeletionsToTell(), this);
}
bool TEditDeletedAppMsg::IsTelling(FormWinTag* window) {
    return std::ranges::any_of(DeletionsToTell(),
                               [&](const auto* message) { return message->m_window.Get() == window; });
}

// The user may have moved on by himself, and what he sees now is not deleted.
bool TEditDeletedAppMsg::StillShowsIt() const {
    // The window is tested first: the record lives only as long as it does.
    return m_window.Get() && (!m_edit || m_edit->t->GetMaster()->GetRecNum() == m_recNum);
}

void TEditDeletedAppMsg::ProcessMsg() {
    FormWinTag* window = m_window.Get();
    // If the window has gone already, the text depends on whether there ever was one.
    bool movesOn = window ? CanMoveOn(window) : m_window.HadOne();
    MU_TransDeletedMsg(m_view, movesOn ? kDeletedWindowMovesOn : kDeletedWindowCloses, m_what, m_who)
        .ShowMessage();
    // Asked again after the message, during which the user may have closed the window or moved on.
    // If it still holds, `window` is the same one as above.
    if (StillShowsIt()) LeaveDeleted(window, m_edit);
}

TEditDeleteRestart::TEditDeleteRestart(FormWinTag* m_hFormWin) : m_window(m_hFormWin) {
    KX_VERIFY(m_hFormWin != NULL);
}

void TEditDeleteRestart::ProcessMsg() {
    FormWinTag* window = m_window.Get();
    if (!window) return;
    FormMgrTag* manager = FormWinGetMgrHandle(window);
    if (FormObjTag* next = FormMgrGetObjHandle(manager, kObjNext)) {
        // Sent through the window's own procedure, so that its handling of the button runs as for
        // a real click.
        window->procedure(window, kFormObjClick, next, kObjNext, 0, 0);
        FormMgrRestart(manager, kButtonNext, 2, true, false);
    } else {
        ExecuteCommandInContext(GetWindowCommandMap(FormWinGetWindow(window)), CCommandAndArgs("kxw:next"));
    }
}
