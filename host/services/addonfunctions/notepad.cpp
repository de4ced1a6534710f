/*
 * Puts a dated line before a customer's notes and opens the notes of a name for editing. Both load
 * the name afresh by its record number.
 */
#include "host/services/addonfunctions/notepad.h"

#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/datetype.h"
#include "host/ground/base/lockinfo.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/listwindows/edlistwindows.h"

void NoteReminder(int32_t customer) {
    constexpr int16_t kTextReminded = 48;
    CName noted(customer);
    LockReturnInfoType info;
    // A name that is gone or can't be locked gets no line, and the caller isn't told.
    if (noted.IsNotValid() || !noted.AcquireWriteLock(&info)) return;
    Util::TString note;
    note.FormatParams(HostText(kTextsMail, kTextReminded), DateToString(GetSystemDate()));
    noted.SetNotes(note + noted.GetNotes());
    noted.Save();
    noted.ReleaseWriteLock();
}

void Notepad(HWND window, int32_t, const CName& name, bool, int64_t, int64_t, int64_t) {
    constexpr int16_t kNotesLayout = 5202;
    CName noted(name.GetRecNum());
    if (noted.IsValid()) EdListEditPart(noted, kNotesLayout, window);
}
