#pragma once
// A named action that menus, button bars, links, scripts and other code run by its text ("kxw:next"). It says
// in plain words what it does; its definition is a resource of the module that makes it. All commands of one
// window stand in one file, each under its own name:
//
//   res/commands/transfer.info
//     transfer_next {
//       command "kxw:next"
//       tooltip "Open the next Transfer Funds Form"
//       description "Next Transfer Funds Form"
//       arguments "Account = EdListItem;"
//       caption "&Next"
//     }
//
// Many windows have a command of the same text; which one runs decides the map it stands in (commandmap.h).

#include "host/ground/base/functors.h"
#include "host/ground/base/system.h"
#include "host/screen/commandshell/arguments.h"

class KXCommandMap;
enum AConstrictorDomain : int32_t;

class KXCommand {
  public:
    KXCommand(HINSTANCE module, const char* name);  // without a definition its text is "kxw:" and the name
    KXCommand(const char* command, const char* tooltip, const char* argumentHelp);
    virtual ~KXCommand() = default;

    // 0 done, negative failed. The map is that of the window for which it runs, or the global one.
    virtual int32_t Execute(const CArguments& arguments, const KXCommandMap* map) const = 0;

    virtual bool IsOffered() const { return true; }  // false: menus leave its line out
    // True: at present neither offered nor run. With `tell` the user hears why.
    virtual bool IsConstricted(AConstrictorDomain domain, Util::TString* reason, bool tell) const;
    // May run while a modal window is open.
    virtual bool IsExecutableFromModalState(const CArguments& arguments, const KXCommandMap* map) const;

    virtual Util::TString VisibleName() const { return m_caption; }
    virtual Util::TString Tooltip() const { return m_tooltip; }

    const Util::TString& GetName() const { return m_name; }        // its own: "transfer_next"
    const Util::TString& GetCommand() const { return m_command; }  // the text that runs it: "kxw:next"
    bool IsCalled(const char* text) const;                         // either of the two

  private:
    Util::TString m_name, m_command, m_tooltip, m_description, m_caption;
};

// A command that calls a function or a member.
class KXGenericCommand : public KXCommand {
  public:
    using Handler = CBFunctor2wRet<const CArguments&, const KXCommandMap*, int32_t>;
    KXGenericCommand(HINSTANCE module, const char* name, Handler handler)
        : KXCommand(module, name), m_handler(handler) {}
    int32_t Execute(const CArguments& arguments, const KXCommandMap* map) const override;

  private:
    Handler m_handler;
};

// Covers a command of the same text and passes on to it. Derived ones add something before they do.
class KXChainCommand : public KXCommand {
  public:
    explicit KXChainCommand(const char* command) : KXCommand(command, "", "") {}
    // Runs the covered command: the one before it in its own map, else the global one; none: kErrFailure.
    int32_t Execute(const CArguments& arguments, const KXCommandMap* map) const override;
};
