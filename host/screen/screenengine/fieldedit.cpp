#include "host/screen/screenengine/fieldedit.h"

#include "host/books/commonkit/datetype.h"
#include "host/books/hostservices/session.h"
#include "host/books/recordelements/edlist.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/combobox.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/enginetexts.h"
#include "host/screen/screenengine/fixedvalue.h"
#include "host/screen/screenengine/iscell.h"
#include "host/screen/screenengine/listentries.h"
#include "host/screen/screenengine/view.h"

namespace {

// --- What a form is asked and told about a field ---

// A form takes the lock of its record here, and tells the user when it cannot.
bool MayEditField(FormObjTag* object) {
    if (object->manager->window && object->manager->window->isReadOnly) return false;
    return SendEvent(object, kFormIsLocked) != 0 || SendEvent(object, kFormIsEditable) != 1;
}

bool CheckField(FormObjTag* object, const FieldValue& value, bool mayShowMessages, bool byUser) {
    int64_t manner = int64_t(mayShowMessages) << 16 | int64_t(byUser);
    return SendEvent(object, kFormValidateField, manner, reinterpret_cast<int64_t>(value.Address())) != 1;
}

void TellRefused(FormObjTag* object, HRESULT code, bool mayShowMessages) {
    if (mayShowMessages) SendEvent(object, kFormFieldRefused, uint32_t(code));
}
void TellStored(FormObjTag* object) {
    SendEvent(object, kFormDataChanged);
}

CBFunctor0 SubscriberOf(FormObjTag* object) {
    return CBFunctor0(object, &FormObjTag::ShowAgain);
}

// A change is asked about once, when it begins.
bool AgreesToChange(FormObjTag* object) {
    if (object->isTyping && object->isAgreed) return true;
    WindowAtWork atWork(object->manager->window);
    object->isAgreed = !object->protocol->mayEdit || object->protocol->mayEdit(object);
    return object->isAgreed;
}

// --- Steps of storing ---

// Null unless the typed text is a value of the field's kind. Asks and tells the user where it may.
FieldValue ReadTyped(FormObjTag* object, StoreMode mode) {
    FieldValue value;
    const bool isName = object->combo && !object->combo->OnIsQuantity();
    if (isName && !object->combo->TakeTypedText(object->typed)) return value;
    if (object->value->ReadText(object->typed, *object, value)) return value;
    Util::TString typed = object->typed;
    if (ListOf(*object)) return ResolveTypedName(object, typed, mode);
    if (mode.mayShowMessages) WarnEngine(object->value->GetComplaint(), typed);
    return value;
}

// The same name counts as new when its record was deleted meanwhile.
bool IsAsShown(const FormObjTag& object) {
    const EdListTag* list = object.shown.IsEmpty() ? nullptr : ListOf(object);
    return object.typed.Compare(object.shown, Util::kExactCase) == Util::kEqual &&
           (!list || list->FindByName(object.shown));
}

void EndTyping(FormObjTag* object) {
    object->isTyping = object->isTypedByForm = object->isAgreed = false;
    object->typed.Empty();
}

bool Refuse(FormObjTag* object) {
    // What others save meanwhile can hide the field that is being typed: nobody could correct it there.
    const bool isHidden = FocusedObject(object->manager->window) == object && !IsOnScreen(object);
    if (isHidden) return DropTyped(object), false;
    OfferAnother(object);
    return false;
}

void ReadStaticText(FormObjTag* object) {
    object->staticText.Empty();
    object->staticTextStyle = FOEditCustomStaticTextStyleTag(SendEvent(object, kFormHasStaticText));
    if (object->staticTextStyle == kNoStaticText) return;
    SendEvent(object, kFormStaticText, 0, reinterpret_cast<int64_t>(&object->staticText));
}

}  // namespace

const EditProtocol kFieldProtocol{&MayEditField, &CheckField, &TellRefused, &TellStored, &SubscriberOf};

bool BeginEdit(FormObjTag* object) {
    if (object->isTyping && object->isAgreed) return true;
    return object->IsEnabled() && object->value && !object->value->IsReadOnly() && AgreesToChange(object);
}

bool TypeText(FormObjTag* object, const char* text) {
    if (!BeginEdit(object)) return false;
    object->typed = object->value ? object->value->Keep(text) : Util::TString(text);
    object->isTyping = true;
    object->isTypedByForm = false;
    object->flags &= ~(kObjUnchanged | kObjRefusedBefore);
    GetEngineView().ObjectChanged(object);
    return true;
}

void OfferAnother(FormObjTag* object) {
    object->flags |= kObjRefusedBefore;
    GetEngineView().ObjectChanged(object);
}

bool StoreTyped(FormObjTag* object, StoreMode mode) {
    if (!object->isTyping) return true;
    if (IsAsShown(*object)) {
        if (!object->isTypedByForm) object->value->Confirm();
        DropTyped(object);
        return true;
    }
    WindowAtWork atWork(object->manager->window);
    if (!AgreesToChange(object)) {  // the text came from the form itself
        DropTyped(object);
        return true;
    }
    FieldValue value = ReadTyped(object, mode);
    return value.IsEmpty() ? Refuse(object) : StoreValue(object, value, mode);
}

bool StoreValue(FormObjTag* object, const FieldValue& value, StoreMode mode) {
    WindowAtWork atWork(object->manager->window);
    if (object->kind == kFieldDate && !object->isTypedByForm)
        NoteTypedDate(*static_cast<const DateType32*>(value.Address()));
    std::shared_ptr<BoundValue> bound = object->value;  // a handler may tie the object to another one
    const EditProtocol& protocol = *object->protocol;
    // The form may put the old value back while it is asked; then there is nothing to store any more.
    object->isTyping = true;
    bool isAccepted = !protocol.check || protocol.check(object, value, mode.mayShowMessages, mode.byUser);
    if (!object->isTyping) return isAccepted;
    if (!isAccepted) return Refuse(object);

    HRESULT result = bound->Validate(value);
    if (SUCCEEDED(result)) {
        result = bound->Store(value, protocol.subscriber ? protocol.subscriber(object) : CBFunctor0());
    }
    if (FAILED(result)) {
        result == kErrFixedValue ? DropTyped(object) : void(Refuse(object));
        if (protocol.refused) protocol.refused(object, result, mode.mayShowMessages);
        return false;
    }
    EndTyping(object);
    object->flags &= ~(kObjRefusedBefore | kObjUnchanged);
    ShowStored(object);
    if (protocol.stored) protocol.stored(object);
    return true;
}

void DropTyped(FormObjTag* object) {
    if (!object->isTyping) return;
    EndTyping(object);
    GetEngineView().ObjectChanged(object);
}

void ShowStored(FormObjTag* object) {
    if (!object->value) return;
    if (object->IsSwitch()) {
        int32_t number = object->value->GetNumber();
        bool isRadio = object->type == ObjectType::kRadio;
        object->isChecked = isRadio ? object->look && number == object->look->Number("value") : number != 0;
    } else {
        object->shown = object->value->GetText(*object);
    }
    if (object->IsField() && !IsCell(*object)) ReadStaticText(object);
    GetEngineView().ObjectChanged(object);
}
