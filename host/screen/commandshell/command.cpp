#include "host/screen/commandshell/command.h"

#include <map>

#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/commandmap.h"

namespace {

// Every definition of a module by its name: they stand in files by window, and a window makes many commands.
using Definitions = std::map<std::string, const ResourceNode*>;

Definitions ReadDefinitions(HINSTANCE module) {
    Definitions definitions;
    for (const ResourceNode* file : FindAllResources(module, kResCommands)) {
        for (const ResourceNode& definition : file->children) {
            definitions[Util::FoldCase(definition.key.c_str())] = &definition;
        }
    }
    return definitions;
}

const ResourceNode* FindDefinition(HINSTANCE module, const char* name) {
    static std::map<HINSTANCE, Definitions> modules;
    auto [known, isNew] = modules.try_emplace(module);
    if (isNew) known->second = ReadDefinitions(module);
    auto found = known->second.find(Util::FoldCase(name));
    return found == known->second.end() ? nullptr : found->second;
}

}  // namespace

KXCommand::KXCommand(HINSTANCE module, const char* name) : m_name(name) {
    static const ResourceNode kNone;
    const ResourceNode* found = FindDefinition(module, name);
    const ResourceNode& definition = found ? *found : kNone;
    m_command = definition.Text("command", ("kxw:" + std::string(name)).c_str()).c_str();
    m_tooltip = definition.Text("tooltip").c_str();
    m_description = definition.Text("description").c_str();
    m_caption = definition.Text("caption").c_str();
}

KXCommand::KXCommand(const char* command, const char* tooltip, const char* argumentHelp)
    : m_name(command), m_command(command), m_tooltip(tooltip), m_description(argumentHelp) {}

bool KXCommand::IsCalled(const char* text) const {
    return m_command == text || m_name == text;
}

bool KXCommand::IsConstricted(AConstrictorDomain, Util::TString*, bool) const {
    return false;
}
bool KXCommand::IsExecutableFromModalState(const CArguments&, const KXCommandMap*) const {
    return false;
}

int32_t KXGenericCommand::Execute(const CArguments& arguments, const KXCommandMap* map) const {
    return m_handler(arguments, map);
}

int32_t KXChainCommand::Execute(const CArguments& arguments, const KXCommandMap* map) const {
    auto covered = (map ? map : &KXCommands)->FindCovered(this);
    return covered ? covered->Execute(arguments, map) : kErrFailure;
}
