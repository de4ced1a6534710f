#include "host/services/addonfunctions/sendfieldsview.h"

#include <functional>

#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/locks.h"
#include "host/books/settingsstore/dynamicprefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/multiusermessages.h"
#include "host/services/addonfunctions/formbyhand.h"
#include "host/services/mailclientlink/mailfile.h"

namespace {

enum TextNumber : int16_t {
    kTextAddress = 20,
    kTextMissing = 25,
    kTextNotStored = 26,
    kTextNoSender = 35,
    kTextNoFax = 133,
    kTextFaxNumber = 134
};

// Where messages of one kind go. A name has one number, for calls and for faxes.
struct Way {
    int16_t layout;
    TextNumber missing, wrong;
    bool (*isUsable)(const char* address);
    const char* (*get)(const CName& name);
    void (*set)(CName& name, const char* address);
};
constexpr Way kByMail{5216,
                      kTextMissing,
                      kTextAddress,
                      [](const char* address) { return AreMailAddresses(address); },
                      [](const CName& name) { return name.GetEmail(); },
                      [](CName& name, const char* address) { name.SetEmail(address); }};
constexpr Way kByFax{31310,
                     kTextNoFax,
                     kTextFaxNumber,
                     [](const char* number) { return SUCCEEDED(CFaxMessage::ValidateToFaxNumber(number)); },
                     [](const CName& name) { return name.GetPhone(); },
                     [](CName& name, const char* number) { name.SetPhone(number); }};

bool StoreWithName(const Way& way, CName name, const Util::TString& address) {
    LockReturnInfoType info;
    if (!name.AcquireWriteLock(&info)) {
        MU_EdListInUseMsg(WhoHasTheLock(info), name.GetEdListType()).ShowMessage();
        return false;
    }
    way.set(name, address);
    const bool isStored = name.Save();
    name.ReleaseWriteLock();
    if (!isStored)
        KXWarnMsgO(0, KX_HERE, HostText(kTextsMail, kTextNotStored), false, CompanyFile::WhyNotStored());
    return isStored;
}

class AddressWindow {
  public:
    using Store = std::function<bool(const Util::TString&)>;
    AddressWindow(const Way& way, const Util::TString& question, const Util::TString& address, Store store)
        : m_way(way), m_question(question), m_address(address), m_store(std::move(store)) {}

    bool Run() {
        FormWinCreate(GetKXWinInstance(), m_way.layout, &Procedure, nullptr, nullptr, this, 1, nullptr,
                      {{kAddress, kFieldString, &m_address}});
        return m_isStored;
    }

  private:
    static constexpr int16_t kAddress = 1;

    bool Accept(FormWinTag* window) {
        if (!FormWinValidateCurObj(window)) return false;
        if (m_way.isUsable(m_address.c_str())) return m_isStored = m_store(m_address);
        FormWinWarnMsg(GetKXWinInstance(), window, kAddress, kTextsMail, int32_t(m_way.wrong));
        return false;
    }

    int64_t Answer(FormWinTag* window, FormEventType event, int16_t object) {
        constexpr int16_t kWhose = 2;
        if (event == kFormCreate) FormWinSetObjTitle(window, kWhose, m_question);
        if (event != kFormObjClick) return 0;
        return object == kObjOk && !Accept(window) ? kClickHandled : kClickDefault;
    }
    static int64_t Procedure(FormWinTag* window, FormEventType event, FormObjTag*, int16_t object, int64_t,
                             int64_t) {
        return static_cast<AddressWindow*>(FormWinGetRefCon(window))->Answer(window, event, object);
    }

    const Way& m_way;
    Util::TString m_question, m_address;
    Store m_store;
    bool m_isStored = false;
};

}  // namespace

bool CSendFieldsView::GetMissingFields(QUORELMessageType type, const CName& name) {
    if (type != kSentByMail && type != kSentByFax) return true;
    const Way& way = type == kSentByMail ? kByMail : kByFax;
    const CName owner(name.GetParentRoot().GetRecNum());
    if (way.isUsable(type == kSentByMail ? name.GetMailAddress().c_str() : owner.GetPhone())) return true;
    Util::TString question;
    question.FormatParams(HostText(kTextsMail, way.missing), owner.GetName());
    return AddressWindow(way, question, way.get(owner), std::bind_front(&StoreWithName, way, owner)).Run();
}

bool CSendFieldsView::GetMissingSender() {
    const Util::TString known = GetPDynPrefs()->GetEmailAddress();
    auto store = [](const Util::TString& address) {
        GetPDynPrefs()->SetEmailAddress(address);
        return GetPDynPrefs()->GetEmailAddress() == address;
    };
    return AreMailAddresses(known.c_str()) ||
           AddressWindow(kByMail, HostText(kTextsMail, kTextNoSender), known, store).Run();
}
