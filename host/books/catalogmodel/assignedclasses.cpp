#include "host/books/catalogmodel/assignedclasses.h"

#include "host/books/settingsstore/prefs.h"

ClassSource GetClassSource() {
    const PrefsTag* prefs = PrefGetPrefHandle();
    const bool assigns = prefs && prefs->GetUseClasses() && prefs->GetAssignClasses();
    return assigns ? ClassSource(prefs->GetAssignClassesSpec()) : ClassSource::kNothing;
}
