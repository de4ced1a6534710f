// Sending the form that the window shows: by e-mail, fax and on paper.

#include "src/styleforms/cstyleform.h"

FOBinderVoidStar* CStyleUI::ToBeSentBinder() {
    return MakeBinder<bool>(this, &CStyleUI::GetToBeSent, &CStyleUI::SetToBeSent, nullptr,
                            &CStyleUI::AdviseToBeSent, &CStyleUI::UnadviseToBeSent);
}
bool CStyleUI::GetToBeSent() const {
    return GetTransaction()->GetToBeSent() == 1;
}
HRESULT CStyleUI::SetToBeSent(const bool& send, CBFunctor0 except) {
    const HRESULT result = GetTransaction()->SetToBeSent(send);
    if (SUCCEEDED(result)) m_toBeSentSite.AdviseAllExcept(except);
    return result;
}
void CStyleUI::AdviseToBeSent(CBFunctor0 changed) {
    m_toBeSentSite.Advise(changed);
}
void CStyleUI::UnadviseToBeSent(CBFunctor0 changed) {
    m_toBeSentSite.Unadvise(changed);
}
void CStyleUI::PrefillToBeEmailed() {}
void CStyleUI::SetToBeEmailed() {}
HRESULT CStyleUI::ValidateToBeSent() {
    return kOk;
}
void CStyleUI::ShowErrorMsgForSendRequirements(HRESULT) {}
bool CStyleUI::IsFormSendable(bool) {
    return false;
}
void CStyleUI::OnEmailFormNow() {}
void CStyleUI::OnPaperMailFormNow() {}
void CStyleUI::OnFaxFormNow() {}
HRESULT CStyleUI::EditEmailInfoAndSend() {
    return kErrFailure;
}
HRESULT CStyleUI::EditFaxInfoAndSend() {
    return kErrFailure;
}
HRESULT CStyleUI::EditPaperMailInfoAndSend() {
    return kErrFailure;
}
bool CStyleUI::CreateSynchMessage() {
    return false;
}
bool CStyleUI::OfferToSendAgain(int32_t, int16_t) {
    return false;
}
void CStyleUI::OnSendBatchNotification(const CNotifyDataSendBatch*) {}
const Util::TString& CStyleUI::GetStavnetChoicesCombo() {
    static const Util::TString none;
    return none;
}
