#pragma once
// The out box: a folder in which messages wait, a file each, until a mail program sends them or somebody
// faxes or posts them. A message is there whole or not at all, and stays until somebody removes it.
// Companies whose files lie side by side share it.

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace OutBox {

std::filesystem::path Folder();  // of the open company, as its preferences say
// Under this name or, when that is taken, one with a number. Empty: it could not be written.
std::filesystem::path Put(const std::string& name, const std::string& ending, std::string_view content);
std::vector<std::filesystem::path> List();  // by name
// Where a form goes that is faxed or posted, in a file beside it; empty for other messages.
std::filesystem::path NoteOf(std::filesystem::path form);
bool Remove(const std::filesystem::path& message);  // with its note

}  // namespace OutBox
