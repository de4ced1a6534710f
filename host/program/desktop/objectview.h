#pragma once
// How an object of a layout presents itself: its role and label side in the layout's words, the places of its
// label and text, the text it shows. The painter paints by these, clicks and editors find their way by them.

#include <QRect>
#include <QString>
#include <vector>

#include "host/program/desktop/look.h"
#include "host/screen/screenengine/records.h"

enum class Role {
    kNone,
    kMain,
    kTitle,
    kHeading,
    kSection,
    kTotal,
    kMuted,
    kText,
    kLink,
    kAlarm,
    kChosen,
    kNotice,
    kStamp,
    kPanel,
    kList,
    kSheet,
    kSecret
};
Role RoleOf(const FormObjTag& object);

enum class LabelSide { kLeft, kAbove, kNone };
LabelSide LabelSideOf(const FormObjTag& object);

bool StandsInTable(const FormObjTag& object);  // `over 1`: it tells why a table is empty

QRect RectOf(const RECT& rect);
QString TextOf(const Util::TString& text);

Look::Face FaceOf(const FormObjTag& field);                // of its text
bool CutsLines(const FormObjTag& field, Look::Face face);  // of an address; a longer text is scrolled
QString ShownText(const FormObjTag& object);               // what is being typed, else what is stored
int Justification(const FormObjTag& object);               // left, centre or right, Qt's flag
int Justification(const TevraTableFieldType& column);
int Alignment(const FormObjTag& object);   // of its text, Qt's flags
QRect TextRect(const FormObjTag& object);  // inside the box, beside arrow and currency
QRect TextRect(const TevraTableFieldType& column, const QRect& cell);  // of a cell that takes input
QRect DropRect(const FormObjTag& object);  // the arrow or calendar sign at its right end; empty without one
QRect DropRect(const TevraTableFieldType& column, const QRect& cell);
QRect ButtonRect(const TevraTableFieldType& column, const QRect& cell);  // of its form; empty without one
QRect LabelRect(const FormObjTag& object);
bool HasCurrencyAtLabel(const FormObjTag& object);  // after the title, not in the field

// The tabs of a sub-tab control or a tab set.
struct TabTitle {
    int16_t id;
    QString title, total;
    bool isActive, isEnabled;
    QRect rect;
};
std::vector<TabTitle> TabTitles(const FormObjTag& object);

// What lies inside a sub-form or the active tab; null for other objects.
const FormMgrTag* InnerManager(const FormObjTag& object);
