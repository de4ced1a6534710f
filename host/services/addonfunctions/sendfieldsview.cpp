#include "host/services/addonfunctions/sendfieldsview.h"

#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/locks.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/multiusermessages.h"
#include "host/services/mailclientlink/mailfile.h"

namespace {

enum TextNumber : int16_t { kTextAddress = 20, kTextMissing = 25, kTextNotStored = 26 };

class AddressWindow {
  public:
    explicit AddressWindow(const CName& name) : m_name(name.GetRecNum()), m_address(name.GetEmail()) {}

    bool Run() {
        constexpr int16_t kLayout = 5216;
        FormWinCreate(GetKXWinInstance(), kLayout, &Procedure, nullptr, nullptr, this, 1, nullptr,
                      {{kFieldString, 0, &m_address}});
        return m_isStored;
    }

  private:
    bool Store() {
        LockReturnInfoType info;
        if (!m_name.AcquireWriteLock(&info)) {
            MU_EdListInUseMsg(WhoHasTheLock(info), m_name.GetEdListType()).ShowMessage();
            return false;
        }
        m_name.SetEmail(m_address);
        m_isStored = m_name.Save();
        m_name.ReleaseWriteLock();
        if (!m_isStored)
            KXWarnMsgO(0, KX_HERE, HostText(kTextsMail, kTextNotStored), false, CompanyFile::WhyNotStored());
        return m_isStored;
    }

    bool Accept(FormWinTag* window) {
        constexpr int16_t kAddress = 1;
        if (!FormWinValidateCurObj(window)) return false;
        if (AreMailAddresses(m_address.c_str())) return Store();
        FormWinWarnMsg(GetKXWinInstance(), window, kAddress, kTextsMail, int32_t(kTextAddress));
        return false;
    }

    int64_t Answer(FormWinTag* window, FormEventType event, int16_t object) {
        constexpr int16_t kWhose = 2;
        if (event == kFormCreate) {
            Util::TString text;
            text.FormatParams(HostText(kTextsMail, kTextMissing), m_name.GetName());
            FormWinSetObjTitle(window, kWhose, text);
        }
        if (event != kFormObjClick) return 0;
        return object == kObjOk && !Accept(window) ? kClickHandled : kClickDefault;
    }
    static int64_t Procedure(FormWinTag* window, FormEventType event, FormObjTag*, int16_t object, int64_t,
                             int64_t) {
        return static_cast<AddressWindow*>(FormWinGetRefCon(window))->Answer(window, event, object);
    }

    CName m_name;
    Util::TString m_address;
    bool m_isStored = false;
};

}  // namespace

bool CSendFieldsView::GetMissingFields(QUORELMessageType type, const CName& name) {
    return type != kSentByMail || AreMailAddresses(name.GetMailAddress().c_str()) ||
           AddressWindow(name.GetParentRoot()).Run();
}
