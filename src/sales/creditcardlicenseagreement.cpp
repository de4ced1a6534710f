#include "src/sales/creditcardlicenseagreement.h"

#include "host/books/settingsstore/prefs.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/framework/module.h"
#include "src/sales/onlinepaymentoptions.h"

namespace {

constexpr int16_t kLayout = 14309, kAgree = 14310, kTerms = 14311;
constexpr char kAccepted[] = "STAVNET.CC.LICENSE";

}  // namespace

uint8_t CCreditCardLicenseAgreement::ReadPrefs() {
    Util::TString value;
    PrefGetPrefHandle()->ReadDBPreferences(kAccepted, value);
    return value == "1";
}
Util::Status CCreditCardLicenseAgreement::WritePrefs(uint8_t accepted) {
    return PrefGetPrefHandle()->WriteDBPreferences(kAccepted, accepted ? "1" : "0");
}

FOBinderVoidStar* CCreditCardLicenseAgreement::NotifyCheckedBinder() {
    return MakeBinder<char>(this, &CCreditCardLicenseAgreement::GetNotifyChecked,
                            &CCreditCardLicenseAgreement::SetNotifyChecked);
}

int16_t CCreditCardLicenseAgreement::DoModal() {
    int16_t answer = 0;
    auto bind = [this](const FormObjTag& object) {
        return object.id == kAgree ? FieldEntry(kFieldCheck, NotifyCheckedBinder())
                                   : FieldEntry::Html(nullptr);
    };
    FormWinCreate(GetTabrixInstance(), kLayout, &FormProc, this, nullptr, this, 1, &answer,
                  FieldsOfLayout(GetTabrixInstance(), kLayout, bind));
    return answer;
}

void CCreditCardLicenseAgreement::ShowTerms(FormWinTag* window) {
    const std::string terms =
        "I agree to accept card payments and understand and agree that such <br>transactions will be "
        "governed "
        "by the terms of the Corvane Payment Network <br> " +
        PaymentNetworkLink(" user agreement", "/legal/termsAndConditions") + " and associated " +
        PaymentNetworkLink("merchant agreement & pricing terms", "/legal/merchantAgreementCard");
    FormWinSetObjTitle(window, kTerms, terms.c_str());
}

int64_t CCreditCardLicenseAgreement::FormProc(FormWinTag* window, FormEventType event, FormObjTag*,
                                              int16_t objId, int64_t, int64_t) {
    auto* pCCA = static_cast<CCreditCardLicenseAgreement*>(FormWinGetDataHandle(window));
    if (!KX_VERIFY(pCCA != NULL)) {
        KX_LOG(6, 5)("pCCA is NULL.");
        return 0;
    }
    if (event == kFormCreate) {
        pCCA->SetIsAccepted(pCCA->ReadPrefs());
        pCCA->ShowTerms(window);
    }
    const bool isAgreed = event == kFormObjClick && objId == kObjOk && pCCA->GetNotifyChecked() == 1;
    if (isAgreed && pCCA->WritePrefs(1).Succeeded()) pCCA->SetIsAccepted(1);
    return 0;
}
