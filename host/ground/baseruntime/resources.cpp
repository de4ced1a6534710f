/*
 * Loads resources from folders of info files into trees and hands out pointers to them. A request
 * goes from FindResource, which remembers earlier answers, to HostModule::Find, which has the
 * type's folder listed and the file parsed at first need, puts includes in place and follows
 * same-as. A tree has its own allocation, so pointers to it stay good while the tables grow.
 * ProvideResource destroys the tree it replaces, and with it what such pointers led to.
 */
#include "host/ground/baseruntime/resources.h"

#include <dlfcn.h>

#include <boost/property_tree/info_parser.hpp>
#include <charconv>
#include <filesystem>
#include <map>
#include <unordered_map>

#include "host/ground/baseruntime/ops.h"

namespace {

const std::map<int16_t, const char*> kFolders = {
    {kResTitles, "titles"},
    {kResColumns, "columns"},
    {kResFooters, "footers"},
    {kResLayouts, "layouts"},
    {kResChoices, "choices"},
    {kResPrintLists, "printlists"},
    {kResHistoryColumns, "historycolumns"},
    {kResTexts, "texts"},
    {kResPrintLayouts, "printlayouts"},
    {kResMenus, "menus"},
    {kResListColumns, "listcolumns"},
    {kResPickLists, "picklists"},
    {kResTabTitles, "tabtitles"},
    {kResNameColumns, "namecolumns"},
    {kResWizards, "wizards"},
    {kResCommands, "commands"},
    {kResBars, "bars"},
};

ResourceNode FromTree(const std::string& key, const boost::property_tree::ptree& tree) {
    ResourceNode node{key, tree.data(), {}};
    node.children.reserve(tree.size());
    for (const auto& [childKey, child] : tree) node.children.push_back(FromTree(childKey, child));
    return node;
}

}  // namespace

struct HostModule {
    struct File {
        std::string path;
        std::unique_ptr<ResourceNode> content;  // null until first asked for
    };
    using Folder = std::map<std::string, File>;  // by the text before the first "-" of the file's name

    std::string name, folder;
    std::map<int16_t, Folder> types;
    // What FindResource has answered: windows ask for the same ones with each key that is typed.
    std::unordered_map<int64_t, const ResourceNode*> answers;

    // Lists the folder at the first call for a type and keeps the result, even an empty one, so
    // files added later aren't seen. Thanks to the error code a missing folder counts as empty
    // instead of throwing.
    Folder& Type(int16_t type) {
        auto [found, isNew] = types.try_emplace(type);
        auto folderName = kFolders.find(type);
        if (!isNew || folderName == kFolders.end()) return found->second;
        std::error_code none;
        for (const auto& entry :
             std::filesystem::directory_iterator(std::filesystem::path(folder) / folderName->second, none)) {
            std::string stem = entry.path().stem();
            if (entry.path().extension() == ".info") {
                // "2000-customer.info" is filed under "2000"; without a "-" the whole stem is the
                // id. Of two files with the same id, the one listed last gives the path.
                found->second[stem.substr(0, stem.find('-'))].path = entry.path();
            }
        }
        return found->second;
    }

    // Puts the children of the named resource where the include stood. They are copied, because
    // the other resource keeps its own, while the remaining children are moved. An include that
    // finds nothing stays as an ordinary child, and only the top level is searched.
    void Include(int16_t type, ResourceNode& resource) {
        std::vector<ResourceNode> whole;
        for (ResourceNode& child : resource.children) {
            const ResourceNode* part = child.key == "include" ? Find(type, child.value) : nullptr;
            if (part) whole.insert(whole.end(), part->children.begin(), part->children.end());
            if (!part) whole.push_back(std::move(child));
        }
        resource.children = std::move(whole);
    }

    const ResourceNode* Find(int16_t type, const std::string& id) {
        Folder& files = Type(type);
        auto found = files.find(id);
        if (found == files.end()) return nullptr;
        File& file = found->second;
        if (!file.content) {
            // Set before parsing, so that a resource that includes itself, directly or through
            // others, finds content here instead of loading without end. A file that fails to
            // parse keeps this empty node: it is logged once, not read again, and callers get the
            // node, not null.
            file.content = std::make_unique<ResourceNode>();
            try {
                boost::property_tree::ptree tree;
                boost::property_tree::read_info(file.path, tree);
                *file.content = FromTree(id, tree);
            } catch (const std::exception& error) {
                KX_LOG(6, 5)("%s: %s", file.path.c_str(), error.what());
            }
            Include(type, *file.content);
        }
        const std::vector<ResourceNode>& children = file.content->children;
        bool isOther = children.size() == 1 && children[0].key == "same-as";
        // Chains are followed: if 1 is the same as 2 and 2 the same as 3, asking for 1 gives 3. A
        // name for something missing gives null. Beside other keys, same-as is an ordinary child.
        return isOther ? Find(type, children[0].value) : file.content.get();
    }
};

const ResourceNode* ResourceNode::Find(const char* childKey) const {
    for (const ResourceNode& child : children) {
        if (child.key == childKey) return &child;
    }
    return nullptr;
}

std::string ResourceNode::Text(const char* childKey, const char* otherwise) const {
    const ResourceNode* child = Find(childKey);
    return child ? child->value : otherwise;
}

int32_t ResourceNode::Number(const char* childKey, int32_t otherwise) const {
    const ResourceNode* child = Find(childKey);
    if (!child) return otherwise;
    int32_t number = otherwise;
    // Without digits at the start, or with a number out of range, from_chars leaves `number` alone
    // and `otherwise` comes back. "12px" gives 12.
    std::from_chars(child->value.data(), child->value.data() + child->value.size(), number);
    return number;
}

HINSTANCE NewModule(const char* name, const std::string& folder) {
    return new HostModule{name, folder, {}, {}};
}

std::string ProgramResourceFolder(const char* part) {
    Dl_info library{};
    // dladdr tells which library file holds this very function. From /a/lib/host.so the two steps
    // up lead to /a, where share/brennick is expected. canonical resolves symbolic links first and
    // throws when the file doesn't exist.
    dladdr(reinterpret_cast<void*>(&ProgramResourceFolder), &library);
    return std::filesystem::canonical(library.dli_fname).parent_path().parent_path() / "share/brennick" /
           part;
}

HINSTANCE GetKXWinInstance() {
    static const HINSTANCE module = NewModule("brennick", ProgramResourceFolder("host"));
    return module;
}

const ResourceNode* FindResource(HINSTANCE module, int16_t type, int32_t id) {
    if (!module) return nullptr;
    // The id stands above the 16 bits of the type: id 2 with type 307 gives 2 * 65536 + 307 =
    // 131379. The unsigned cast keeps a negative type from spilling into the id. A missing
    // resource is remembered too, as null.
    const auto [answer, isNew] = module->answers.try_emplace(int64_t(id) << 16 | uint16_t(type));
    if (isNew) answer->second = module->Find(type, std::to_string(id));
    return answer->second;
}

void ProvideResource(HINSTANCE module, int16_t type, int32_t id, ResourceNode content) {
    // Type lists the folder first, so this content takes the place of a file with the same id and
    // no later listing touches it. Find loads only while content is null, so includes in provided
    // content are not expanded.
    module->Type(type)[std::to_string(id)].content = std::make_unique<ResourceNode>(std::move(content));
    module->answers.clear();  // others may be another name for this one
}

std::vector<const ResourceNode*> FindAllResources(HINSTANCE module, int16_t type) {
    std::vector<const ResourceNode*> all;
    if (!module) return all;
    // The order is that of the ids as text, "10" before "9". A resource with a second name appears
    // once for each name, and a name for a missing one gives a null entry.
    for (const auto& [id, file] : module->Type(type)) all.push_back(module->Find(type, id));
    return all;
}

std::string FindPictureFile(HINSTANCE module, int32_t id) {
    if (!module) return "";
    // With the dash, 12 doesn't match "123-open.png".
    const std::string start = std::to_string(id) + "-";
    std::error_code none;
    for (const auto& entry :
         std::filesystem::directory_iterator(std::filesystem::path(module->folder) / "pictures", none)) {
        if (entry.path().filename().string().starts_with(start)) return entry.path();
    }
    return "";
}

namespace Util {

Status IResourceManager::LoadString(HINSTANCE module, int16_t list, int16_t entry, TString& out,
                                    int16_t type) {
    const ResourceNode* texts = FindResource(module, type, list);
    // Entry 7 of a list is its child with the key "7".
    const ResourceNode* text = texts ? texts->Find(std::to_string(entry).c_str()) : nullptr;
    if (!text) return Status::GetFailed();
    out = text->value.c_str();
    return Status::GetSucceeded();
}

IResourceManager* GetResourceManager() {
    static IResourceManager manager;
    return &manager;
}

}  // namespace Util
