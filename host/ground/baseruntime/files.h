#pragma once
// Files and folders. Every path may be written with "\" for "/", since callers join and split them with
// either.

#include <cstdint>
#include <string>

#include "host/ground/base/tstring.h"

std::string PlainPath(const char* path);  // with "/" only

// Folders of this user, made when missing, open to nobody else; each ends with "/".
std::string UserSettingsFolder();
std::string UserTemporaryFolder();  // as long as the program runs

namespace FileSystem {
// A name for a file made of any text: without separators, "..", control and forbidden characters, at most 200
// bytes. A longer one keeps its ending.
Util::TString SanitizePDFFileName(const char* name);
}  // namespace FileSystem
