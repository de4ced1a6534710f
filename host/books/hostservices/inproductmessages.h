#pragma once
// What the maker wants a window to say: an offer with the command that follows it up. The messages stand in
// remote.ini, a section each, and by default there are none:
//
//   [MESSAGE_OrderChecksButton]
//   text=Order Checks
//   command=kxw:WENDAXOrderChecksWriteCheck
//   iconsource=pictures/checks.png
//   iconvisible=true

#include "host/ground/base/tstring.h"

class InProductMessage {
  public:
    explicit InProductMessage(const char* name);

    bool IsThere() const { return !GetText().IsEmpty() && !GetCommand().IsEmpty(); }
    Util::TString GetText() const { return GetAttribute("text"); }
    Util::TString GetCommand() const { return GetAttribute("command"); }
    Util::TString GetAttribute(const char* key) const;  // empty: it has none
    // The file of its picture. Empty: none is wanted, or it is not inside the program's own folder.
    Util::TString GetIconFile() const;

  private:
    Util::TString m_section;
};

const char* GetStartupDir();  // where the program lies; ends with "/"
