#pragma once
// What the drop-down of a field or cell offers, and what a typed name means there. A list field offers the
// records of its list that its view and all its filters let in, and adds a new one where it may.

#include <memory>

#include "host/screen/screenengine/fieldedit.h"

class EdListTag;

EdListTag* ListOf(const FormObjTag& field);  // null: no list field
Util::TString NameIn(const FormObjTag& field, const CAbstractEdListElement& element);  // as it shows it
// By plain or qualified name; null: none of that name is offered.
std::shared_ptr<CAbstractEdListElement> FindOffered(const FormObjTag& field, EdListTag* list,
                                                    const char* name);

// For a typed name that the field does not offer. Asks about an inactive record and about adding a new one;
// where neither is possible, says why. An empty value: refused.
FieldValue ResolveTypedName(FormObjTag* field, const char* name, StoreMode mode);
