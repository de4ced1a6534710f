/*
 * Brings what others have stored into an open record window and keeps what its user has changed.
 * Notify and Fetch both lead to TakeUp, which compares the window's record with the list's row,
 * merges the two and posts a message for later. Who did it and what clashed gather in m_from and
 * m_others until Tell empties both. NoteTyped and TakeUpTyped are a pair, one before and one after
 * the storing of the field that is being typed in.
 */
#include "host/screen/listwindows/recordnews.h"

#include <utility>

#include "host/books/recordelements/edlist.h"
#include "host/books/storekernel/changelog.h"
#include "host/ground/base/choices.h"
#include "host/ground/base/messageloop.h"
#include "host/screen/listwindows/recordfields.h"
#include "host/screen/screenengine/boundvalue.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/iscell.h"
#include "host/screen/screenengine/multiusermessages.h"
#include "host/screen/screenengine/typing.h"

void RecordNews::Fetch() {
    m_record.GetList()->Refresh();
    TakeUp();
}

void RecordNews::Notify(const CNotifyDataEdListElementForUI* data) {
    // The window's own save would come back here as news from somebody else, which m_isSaving
    // prevents.
    if (!m_isSaving && data->element && *data->element == m_record) TakeUp();
}

bool RecordNews::Ignore(const std::function<bool()>& ownSave) {
    m_isSaving = true;
    const bool isSaved = ownSave();
    m_isSaving = false;
    return isSaved;
}

void RecordNews::TakeUp() {
    if (!m_window) return;
    const CAbstractEdListElement asRead(m_record);
    const auto stored = m_record.GetList()->Row(m_record.GetRecNum());
    // An equal change mark means nothing new. A row that is gone passes on, so that the deletion
    // gets told.
    if (stored && stored->change == asRead.Values().change) return;
    // News that looks the same in this window is still taken up below, but it names nobody and so
    // brings no message.
    if (!stored || !m_fields.ShowsSame(m_window, asRead.Values(), *stored)) {
        m_from = WhoElseNoted({ChangeOf::kListRecord, kEdListChanged, m_record.GetEdListType(),
                               uint32_t(m_record.GetRecNum())});
    }
    if (stored) {
        ReadAgainUnder(asRead.Values());
        m_others += m_fields.WhatOthersPutIntoTables(m_window);
        m_fields.TakeUpTableNews();
        m_fields.Follow(m_window);
        ReadAroundTyping(m_window);
    }
    TellLater();
}

void RecordNews::ReadAgainUnder(const EdListRow& asRead) {
    // Copied before the number is set again, which reads the stored values over the user's;
    // KeepChanges then puts his back.
    const EdListRow mine = m_record.Values(), before = asRead;
    const Choices chosen = m_record.GetChoices();
    m_record.SetRecNum(m_record.GetRecNum());
    m_record.GetChoices() = chosen;
    m_others += m_fields.KeepChanges(m_window, mine, before);
}

// While somebody types, the field keeps the text with which he began, and the record has what is stored.
void RecordNews::NoteTyped(const FormObjTag* field) {
    m_typedOver.reset();
    if (m_from.empty() || !field || !field->IsField() || !field->value || IsCell(*field)) return;
    const Util::TString theirs = field->value->GetText(*field);
    if (theirs.Compare(field->shown, Util::kExactCase) != Util::kEqual) m_typedOver = {field->shown, theirs};
}

void RecordNews::TakeUpTyped(const FormObjTag* field) {
    const auto typedOver = std::exchange(m_typedOver, {});
    if (typedOver && field) m_others += m_fields.KeepTyped(*field, typedOver->before, typedOver->theirs);
}

void RecordNews::TellLater() {
    if (m_from.empty()) return;
    // The call may run after the window has gone, so it holds isGone itself and asks it before
    // anything else. While the user types, m_from stays for a later call.
    MessageLoop::Post([this, window = m_window, isGone = m_window->isGone] {
        if (!*isGone && !IsUserTyping(window)) Tell();
    });
}

bool RecordNews::Tell() {
    // Emptied before the message is shown, so that news arriving meanwhile gathers afresh and
    // nothing is told twice.
    const std::string from = std::exchange(m_from, {}), others = std::exchange(m_others, {});
    if (from.empty()) return false;
    ReadAroundTyping(m_window);
    const Util::TString name = CAbstractEdListElement(m_record).GetName();  // not what is typed
    if (!m_record.GetDeleted())
        return MU_RecordChangedMsg(name, from.c_str(), others.c_str()).ShowMessage(), true;
    MU_TransDeletedMsg(TVIEW_ANY, kDeletedWindowCloses, name, from.c_str()).ShowMessage();
    FormWinAbort(m_window);
    return true;
}
