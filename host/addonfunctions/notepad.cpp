#include "host/addonfunctions/notepad.h"

#include "host/catalogmodel/name.h"
#include "host/recordelements/edlistwindows.h"

void Notepad(HWND window, int32_t, const CName& name, bool, int64_t, int64_t, int64_t) {
    constexpr int16_t kNotesLayout = 5202;
    CName noted(name.GetRecNum());
    if (noted.IsValid()) EdListEditPart(noted, kNotesLayout, window);
}
