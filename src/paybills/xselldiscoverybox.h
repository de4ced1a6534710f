#pragma once
// A short offer with a "Learn More" link inside a window. What it says is asked once, by the name of the
// window; without a message the window shows no box.

#include "host/ground/base/system.h"
#include "host/ground/base/tstring.h"

class GDrawDeviceType;
struct FormWinTag;
struct LinkMsgTag;

class XSellDiscoveryBox {
  public:
    explicit XSellDiscoveryBox(const Util::TString& context) { InitMessage(context); }

    bool HasMessageToDisplay() const { return !m_message.IsEmpty(); }
    void ClearMsg() { m_message = m_linkText = m_linkAddress = ""; }
    Util::TString GetMessageText() const { return m_message; }
    Util::TString GetLinkText() const { return m_linkText; }
    Util::TString GetLinkURL() const { return m_linkAddress; }

    void RenderDiscoveryBoxMessaging(FormWinTag* window, int16_t text, int16_t box, int16_t link) const;
    void OnEnhanceBkgnd(GDrawDeviceType* device, const RECT* box) const;  // its frame
    bool OnGetLinkInfo(LinkMsgTag* link) const;

  private:
    void InitMessage(const Util::TString& context);

    Util::TString m_message, m_linkText, m_linkAddress;
};
