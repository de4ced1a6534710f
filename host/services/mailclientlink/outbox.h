#pragma once
// The out box: a folder in which messages wait, a file each, until a mail program sends them or somebody
// faxes or posts them. A message is there whole or not at all.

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

// --- Messages about transactions say so in this header, so that none waits that is outdated ---
constexpr const char* kAbout = "X-Transactions";
// The new message takes the place of an earlier one about the same, to the same people.
void Replace(const std::filesystem::path& message);
void WithdrawMessagesAbout(uint32_t transaction);  // about it alone

}  // namespace OutBox
