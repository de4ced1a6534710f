/*
 * Searches a template's fields or columns by id, first match wins; the pointer leads into the
 * vector, so adding or removing entries can leave it dangling.
 */
#include "host/templatedesigns/formfields.h"

#include <algorithm>

namespace {

FormField* Find(std::vector<FormField>& fields, int32_t id) {
    auto found = std::ranges::find(fields, id, &FormField::GetID);
    return found == fields.end() ? nullptr : &*found;
}

}  // namespace

FormField* FormFieldManager::GetFieldByID(int32_t field) {
    return Find(fields, field);
}
FormField* FormFieldManager::GetColumnFieldByID(int32_t column) {
    return Find(columns, column);
}
