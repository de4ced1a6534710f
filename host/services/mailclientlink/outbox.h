#pragma once
// The out box: a folder in which messages wait, a file each, until a mail program sends them or somebody
// faxes or posts them. A message is there whole or not at all. Companies whose files lie side by side share
// it.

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

// --- Messages about transactions of this company say so, that none waits that is outdated ---

struct Matter {
    enum Kind { kForms, kReminder, kStatement };

    bool IsSameAs(const Matter& other) const;  // the newer one says all that the other does
    std::string Text() const;                  // empty: about no transaction
    static Matter Read(const std::string& text);

    std::vector<uint32_t> transactions;  // whose forms it brings, or which it lists
    Kind kind = kForms;
    int32_t customer = 0;  // of a statement
};
constexpr const char* kAbout = "X-Transactions";               // an e-mail has it in this header,
std::string BehindForm(const Matter& matter, std::string to);  // another form behind its last page

struct Message {
    std::filesystem::path file;
    std::string to;  // empty: nobody knows any more
    Matter matter;
};
Message Read(const std::filesystem::path& file);
std::vector<Message> Messages();  // those about transactions of this company
// The new message takes the place of earlier ones about the same, to the same people.
void Replace(const std::filesystem::path& message);

}  // namespace OutBox
