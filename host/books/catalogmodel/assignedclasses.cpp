/*
 * Works out where lines take their class from, and climbs from a name through its parents until
 * one has a class.
 */
#include "host/books/catalogmodel/assignedclasses.h"

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/settingsstore/prefs.h"

ClassSource GetClassSource() {
    const PrefsTag* prefs = PrefGetPrefHandle();
    const bool assigns = prefs && prefs->GetUseClasses() && prefs->GetAssignClasses();
    // The stored number is cast as it stands, so the enumeration's values must not change.
    return assigns ? ClassSource(prefs->GetAssignClassesSpec()) : ClassSource::kNothing;
}

CClass ClassOf(const CName& name) {
    const CClass own = name.GetClassField();
    return own.IsNotValid() && name.HasAParent() ? ClassOf(name.GetParent()) : own;
}
