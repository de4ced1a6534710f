#pragma once
// What windows look like and say is kept in readable files, one a resource: <folder of the
// type>/<id>-<name>.info. A module is a folder of such files. Resources are read when first asked for and
// then stay in memory. "same-as 2000" in place of a content: this resource is another name for that one.

#include <memory>
#include <string>
#include <vector>

#include "host/ground/base/status.h"

// The numbers by which the windows name the types of resources.
enum ResourceType : int16_t {
    kResTitles = 307,      // titles/    column titles
    kResColumns = 309,     // columns/   columns of a line table
    kResFooters = 310,     // footers/   fields below a line table
    kResLayouts = 312,     // layouts/   a form and its objects
    kResChoices = 316,     // choices/   pick lists
    kResPrintLists = 317,  // printlists/
    kResHistoryColumns = 318,
    kResTexts = 319,         // texts/     indexed string lists
    kResPrintLayouts = 320,  // printlayouts/
    kResMenus = 324,         // menus/
    kResListColumns = 328,
    kResPickLists = 340,
    kResTabTitles = 342,
    kResNameColumns = 344,
    kResWizards = 350,
    kResCommands = 353,  // commands/  definitions, found by name
    kResBars = 355,      // bars/      button bars
};

// A key with a value and keys below it, in the order of the file.
struct ResourceNode {
    std::string key, value;
    std::vector<ResourceNode> children;

    const ResourceNode* Find(const char* childKey) const;  // first of that key, or null
    std::string Text(const char* childKey, const char* otherwise = "") const;
    int32_t Number(const char* childKey, int32_t otherwise = 0) const;
};

// The module whose resources lie in the folder. It lives as long as the program.
HINSTANCE NewModule(const char* name, const std::string& folder);

// Where the resources of "forms" or "host" lie: share/brennick, beside the folder of the host's library.
std::string ProgramResourceFolder(const char* part);
HINSTANCE GetKXWinInstance();  // module of the host's own texts, menus and pictures

const ResourceNode* FindResource(HINSTANCE module, int16_t type, int32_t id);  // null when missing
std::vector<const ResourceNode*> FindAllResources(HINSTANCE module, int16_t type);
// A resource that the program has put together. No window may be open that was made from the one before.
void ProvideResource(HINSTANCE module, int16_t type, int32_t id, ResourceNode content);

std::string FindPictureFile(HINSTANCE module, int32_t id);  // pictures/<id>-<name>.png; empty when missing

namespace Util {

class IResourceManager {
  public:
    // Entry of an indexed string list; a missing one fails and leaves `out` as it was.
    Status LoadString(HINSTANCE module, int16_t list, int16_t entry, TString& out, int16_t type = kResTexts);
};
IResourceManager* GetResourceManager();

}  // namespace Util
