#pragma once
// One object of a layout by its handle. What a form wants of it beyond these calls it says with a message to
// `object->procedure` (kObjMsg… in codes.h). A null object: nothing happens.

#include "host/screen/screenengine/records.h"

class CAbstractEdListElement;
struct GlueColorTag;

void FormObjPosition(FormObjTag* object, const RECT& rect, int redraw = 1);
void FormObjShow(FormObjTag* object);
void FormObjHide(FormObjTag* object);
void FormObjEnable(FormObjTag* object);
void FormObjDisable(FormObjTag* object);
void FormObjSetFocus(FormObjTag* object, int validate, int focusKind);
// Null leaves the colour as it is.
void FormObjSetColor(FormObjTag* object, const GlueColorTag* text, int16_t textMono,
                     const GlueColorTag* background, int16_t backgroundMono);
void FormWinSetObjColor(FormWinTag* window, int16_t obj, const GlueColorTag& text, int16_t textMono,
                        const GlueColorTag& background, int16_t backgroundMono);

// The picture as the form may draw into it, from then on its own; null: it has none.
HBITMAP FormObjGetPicture(FormObjTag* object);

// --- List fields ---

void FOEditAddFilter(FormObjTag* object, CFilter* filter);  // takes it over
void FOEditRemoveFilter(FormObjTag* object, int16_t kind, int unused = 30000, int redraw = 1);
// Limits the field to a view of its list; the present value stays only if it is in it.
void FOEditChangeView(FormObjTag* object, int16_t view, int redraw = 0);
void FOEditSetDefaultView(FormObjTag* object, int16_t view);  // of records that are added from the field

// --- A button at the right end of a field or cell ---

void CreateFieldButton(FormObjTag* object, void (*clicked)(FormObjTag*), int border, HBITMAP sign, int = 0,
                       int = 512, int = 5);
// It drops the list that the form fills (table messages 128 to 132).
void UserFieldSelListCreateButton(FormObjTag* object, int redraw);
void DestroyFieldButton(FormObjTag* object, int redraw);
