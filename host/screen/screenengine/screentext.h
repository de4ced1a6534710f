#pragma once
// A window as text: what a person reads on it, and by which words he knows its parts.

#include <string>
#include <utility>
#include <vector>

#include "host/screen/screenengine/records.h"

struct OpenMessageBox;

namespace ScreenText {

std::string Trimmed(const std::string& text);
std::string Plain(const std::string& caption);  // without the marks of its key
std::string Quoted(const std::string& text);
// As one reads them: "&" marks, letter case, a colon or dots at the end and the space around do not count.
bool IsSame(const std::string& a, const std::string& b);

std::vector<FormObjTag*> ObjectsInSight(FormWinTag* window);  // those of its sub-forms too
std::string LabelOf(const FormObjTag* object);  // its own title, else that of the label beside or above it
std::string ValueOf(const FormObjTag* object);  // what it shows now, typed text included
std::string CellOf(TevraTableTag* table, int64_t row, int16_t column);
std::vector<std::pair<int16_t, std::string>> TabsOf(const FormObjTag* object);

std::string Of(FormWinTag* window);
std::string Of(const OpenMessageBox& box);

}  // namespace ScreenText
