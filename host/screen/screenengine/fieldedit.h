#pragma once
// How a value is edited, wherever it stands: in a field, in a cell of a line table, in a table's footer. The
// steps are the same; only what the form is asked and told differs, and that is the protocol of the object.

#include <optional>

#include "host/screen/screenengine/boundvalue.h"
#include "host/screen/screenengine/records.h"

// A null entry is not asked and counts as agreed.
struct EditProtocol {
    bool (*mayEdit)(FormObjTag* object);  // before the first change; false: refused
    bool (*check)(FormObjTag* object, const FieldValue& value, bool mayShowMessages, bool byUser);
    void (*refused)(FormObjTag* object, HRESULT code, bool mayShowMessages);  // by the binder
    void (*stored)(FormObjTag* object);
    CBFunctor0 (*subscriber)(FormObjTag* object);  // the functor given to Advise, which Set leaves out
};
extern const EditProtocol kFieldProtocol;  // events 106, 86, 11, 131, 15

struct StoreMode {
    bool mayShowMessages = true;
    bool byUser = true;
};

// The first change of an object asks whether it may be edited; false: nothing was changed.
bool BeginEdit(FormObjTag* object);
bool TypeText(FormObjTag* object, const char* text);

// Checks what was typed and stores it. False: refused; the typed text stays.
bool StoreTyped(FormObjTag* object, StoreMode mode = {});
// The same for a value that was chosen or clicked, not typed.
bool StoreValue(FormObjTag* object, const FieldValue& value, StoreMode mode = {});
void DropTyped(FormObjTag* object);     // the stored text shows again
void OfferAnother(FormObjTag* object);  // what is typed next replaces the text

void ShowStored(FormObjTag* object);  // reads the value again; what is being typed stays

// What the object's drop-down offers now, "< Add New >" first where it can; none: empty.
std::vector<Util::TString> EntriesOf(FormObjTag* object);
// The name that a typed beginning stands for, empty when none; no value: it has to be looked for among the
// entries.
std::optional<Util::TString> NameBeginningWith(FormObjTag* object, const char* text);
bool IsNameOfSeveral(FormObjTag* object, const char* text);
DropShape ShapeOfEntries(FormObjTag* object);
bool ChooseEntry(FormObjTag* object, int32_t entry);
