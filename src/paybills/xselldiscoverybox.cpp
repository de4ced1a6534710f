/*
 * Loads an offer's text and link at construction; afterwards the window calls in to have them
 * shown, framed and followed, and those calls change nothing in the object.
 */
#include "src/paybills/xselldiscoverybox.h"

#include "host/books/commonkit/drawing.h"
#include "host/books/hostservices/inproductmessages.h"
#include "host/screen/screenengine/formwindow.h"

void XSellDiscoveryBox::InitMessage(const Util::TString& context) {
    ClearMsg();
    const InProductMessage message(context.c_str());
    // The strings stay empty then, so HasMessageToDisplay answers false.
    if (!message.IsThere()) return;
    m_message = message.GetText();
    m_linkText = "Learn More";
    m_linkAddress = message.GetCommand();
}

void XSellDiscoveryBox::RenderDiscoveryBoxMessaging(FormWinTag* window, int16_t text, int16_t box,
                                                    int16_t link) const {
    FormWinSetObjTitle(window, text, GetMessageText());
    for (int16_t object : {box, text, link}) FormWinShowObj(window, object);
}

void XSellDiscoveryBox::OnEnhanceBkgnd(GDrawDeviceType* device, const RECT* box) const {
    constexpr COLORREF kFrame = 0x97B4B9;
    const RECT frame = Shrunk(*box, -1);
    const int16_t pen = CreateTevraColor(GlueColorRefToColor(kFrame), 1), before = device->SetFG(pen);
    device->MoveTo(frame.left, frame.top);
    device->LineTo(frame.right, frame.top);
    device->LineTo(frame.right, frame.bottom);
    device->LineTo(frame.left, frame.bottom);
    device->LineTo(frame.left, frame.top);
    // The device gets its former pen back before the new one is released, so it is not left with a
    // pen that is gone.
    device->SetFG(before);
    ReleaseTevraPen(pen);
}

bool XSellDiscoveryBox::OnGetLinkInfo(LinkMsgTag* link) const {
    const Util::TString scheme = "kxks2://";
    const int32_t length = scheme.GetLength();
    const Util::TString address = GetLinkURL();
    const bool isCommand = address.Mid(0, length) == scheme;
    link->command = isCommand ? address.Mid(length, address.GetLength() - length) : address;
    link->text = GetLinkText();
    return true;
}
