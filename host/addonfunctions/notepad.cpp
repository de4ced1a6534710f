/*
 * Puts a dated reminder in front of a customer's notes, and opens the notes of a name for editing.
 */
#include "host/addonfunctions/notepad.h"

#include "host/base/lockinfo.h"
#include "host/catalogmodel/name.h"
#include "host/commonkit/datetype.h"
#include "host/hostresources/hosttexts.h"
#include "host/recordelements/edlistwindows.h"

void NoteReminder(int32_t customer) {
    constexpr int16_t kTextReminded = 48;
    CName noted(customer);
    LockReturnInfoType info;
    // The lock comes before the notes are read, so that reading, adding and saving are one step;
    // without it nothing is written.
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
