/*
 * Reads a message's texts from its own section of the settings at each request, and finds its
 * picture relative to the program's folder.
 */
#include "host/books/hostservices/inproductmessages.h"

#include <filesystem>

#include "host/ground/baseruntime/files.h"
#include "host/ground/baseruntime/remotevalues.h"

const char* GetStartupDir() {
    std::error_code none;
    // Joining with an empty name adds the final slash. GetIconFile needs it: without it,
    // "/opt/app2/x" would seem to begin with the folder "/opt/app".
    static const std::string folder = std::filesystem::canonical("/proc/self/exe", none).parent_path() / "";
    return folder.c_str();
}

InProductMessage::InProductMessage(const char* name) : m_section(Util::TString("MESSAGE_") + name) {}

Util::TString InProductMessage::GetAttribute(const char* key) const {
    Util::TString value;
    FileSystem::SORVEL::GetValue2(m_section.c_str(), key, value);
    return value;
}

// The path comes from outside: neither ".." nor a link leads out of the folder.
Util::TString InProductMessage::GetIconFile() const {
    const Util::TString source = GetAttribute("iconsource");
    // Only the exact text "false" hides the picture; a missing entry shows it.
    if (source.IsEmpty() || GetAttribute("iconvisible").Compare("false", Util::kExactCase) == Util::kEqual)
        return "";
    std::error_code missing;
    // Links and ".." are resolved before the folder is compared, and a file that does not exist
    // sets the error and gives an empty path.
    const auto file = std::filesystem::canonical(GetStartupDir() + PlainPath(source.c_str()), missing);
    const bool isInside = !missing && file.string().starts_with(GetStartupDir());
    return isInside && std::filesystem::is_regular_file(file, missing) ? file.c_str() : "";
}
