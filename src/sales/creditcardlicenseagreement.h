#pragma once
// Invoices can be paid by card once the company has accepted the payment network's terms for cards. It is
// asked once in a company file:
//
//   CCreditCardLicenseAgreement agreement;
//   if (!agreement.GetIsAccepted()) agreement.DoModal();
//   if (agreement.GetIsAccepted()) …

#include "host/ground/base/fobinder.h"
#include "host/ground/base/status.h"
#include "host/screen/screenengine/records.h"

class CCreditCardLicenseAgreement {
  public:
    CCreditCardLicenseAgreement() : m_isAccepted(ReadPrefs()) {}
    virtual ~CCreditCardLicenseAgreement() = default;

    int16_t DoModal();  // the button that closed the dialog

    uint8_t GetIsAccepted() { return m_isAccepted; }
    void SetIsAccepted(uint8_t accepted) { m_isAccepted = accepted; }

    // As the company file has it.
    uint8_t ReadPrefs();
    Util::Status WritePrefs(uint8_t accepted);

    // The box beside the terms; it is never ticked at first.
    char& GetNotifyChecked() { return m_isTicked; }
    int32_t SetNotifyChecked(const char& value, CBFunctor0 = CBFunctor0()) { return m_isTicked = value, kOk; }
    FOBinderVoidStar* NotifyCheckedBinder();

    static int64_t FormProc(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t objId,
                            int64_t d1, int64_t d2);

  private:
    void ShowTerms(FormWinTag* window);

    char m_isTicked = 0;
    uint8_t m_isAccepted;
};
