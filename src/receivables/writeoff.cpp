#include "src/receivables/writeoff.h"

#include "host/books/commonkit/moneytext.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/accountcurrency.h"
#include "host/documents/postingmodel/earlypayment.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/confirmingedits.h"
#include "src/framework/module.h"

namespace {

constexpr int16_t kLayout = 31100, kAccount = 31101, kSentence = 31103, kClass = 31104, kClassLabel = 31105,
                  kHelp = 31106;

}  // namespace

int16_t CWriteOff::RunWriteOffDialog(HWND owner) {
    PrefsTag& prefs = *PrefGetPrefHandle();
    if (const CAccnt last(SalesPrefs().GetWriteoffLastUsedAccount()); IsFit(last)) m_account = last;
    if (prefs.GetUseClasses()) m_class = CClass(SalesPrefs().GetWriteoffLastUsedClass());
    int16_t button = kObjCancel;
    FormWinCreate(GetTabrixInstance(), kLayout, &Proc, nullptr, owner, static_cast<CFormIF*>(this), 1,
                  &button, {{kAccount, kFieldElementAdd, &m_account}, {kClass, kFieldElementAdd, &m_class}});
    if (button != kObjOk) return button;
    SalesPrefs().SetWriteoffLastUsedAccount(m_account.GetRecNum());
    SalesPrefs().SetWriteoffLastUsedClass(m_class.GetRecNum());
    return button;
}

bool CWriteOff::IsFit(const CAccnt& account) const {
    return account.IsValid() && CanTakeDiscount(account) && IsInHomeOr(account, m_currency);
}

bool CWriteOff::OnCreate(FormWinTag* window) {
    constexpr int16_t kTexts = 14520, kWriteOffTo = 1;
    const Util::TString sign = PrefGetPrefHandle()->GetUseMultiCurrency()
                                   ? Util::TString(m_currency.GetCode()) + " "
                                   : Util::TString(CurrencyFormat().GetCurrencySymbol());
    Util::TString sentence;
    sentence.FormatParams(HostText(kTexts, kWriteOffTo), (sign + Money2Str(m_amount)).c_str());
    FormWinSetObjTitle(window, kSentence, sentence);
    for (int16_t objId : {kClassLabel, kClass})
        FormWinSetObjShown(window, objId, PrefGetPrefHandle()->GetUseClasses());
    FOEditSetDefaultView(FormWinGetObjHandle(window, kAccount), KxEnumerations::kAccntExpense + 1);
    return true;
}

void CWriteOff::OnWriteOffValidateFailed() const {
    constexpr int16_t kUnfit = 1535, kMissing = 1536;
    FormWinWarnMsg(GetKXWinInstance(), m_hFormWin, kAccount, kTextsWarnings,
                   m_account.IsValid() ? kUnfit : kMissing);
}

FormClickReturnType CWriteOff::OnObjClick(int16_t id, int64_t, int64_t, int16_t*) {
    if (id == kHelp)
        ExecuteCommand("kxw:kxhelp?action=show&hapid=HAP_WRITE_OFF_BAD_DEBT&scope=topic&mode=default");
    if (id != kObjOk) return kClickDefault;
    if (!IsFit(m_account) && (m_account.IsValid() || IsNonZero(m_amount))) {
        OnWriteOffValidateFailed();
        return kClickHandled;
    }
    const bool lacksClass = PrefGetPrefHandle()->GetUseClasses() && PrefGetPrefHandle()->GetPromptClasses() &&
                            m_class.IsNotValid();
    return !lacksClass || TxnDisplayClassMissingPrompt(kClassMissingOnLines) ? kClickDefault : kClickHandled;
}
