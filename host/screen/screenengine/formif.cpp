#include "host/screen/screenengine/formif.h"

#include "host/screen/screenengine/codes.h"

int64_t CFormIF::Proc(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t id, int64_t d1,
                      int64_t d2) {
    constexpr int kUpperHalf = 16;
    auto* dialog = static_cast<CFormIF*>(FormWinGetRefCon(window));
    if (!dialog) return 0;
    switch (event) {
        case kFormCreate:
            dialog->m_hFormWin = window;
            return !dialog->OnCreate(window);
        case kFormDestroy:
            dialog->OnDestroy();
            dialog->m_hFormWin = nullptr;
            return 0;
        case kFormIsDirty:
            return dialog->OnIsFormDirty();
        case kFormValidateField:
            return !dialog->OnValidateField(id, object, reinterpret_cast<void*>(d2),
                                            uint16_t(d1 >> kUpperHalf) != 0, uint16_t(d1) != 0);
        case kFormQueryClose:
            return dialog->OnQueryClose(int16_t(d1 >> kUpperHalf), d2 != 0);
        case kFormObjClick: {
            int16_t button = 0;
            const FormClickReturnType result = dialog->OnObjClick(id, d1, d2, &button);
            return int64_t(uint32_t(uint16_t(button)) << kUpperHalf | uint16_t(result));
        }
        case kFormDataChanged:
            dialog->OnDataChanged(id);
            return 0;
        case kFormClose:
            return dialog->OnClose() ? kCloseDestroy : kCloseKeptHidden;
        case kFormSizeLimits:
            return dialog->OnGetMinMaxInfo(reinterpret_cast<POINT*>(d1), reinterpret_cast<POINT*>(d2));
        case kFormFieldRefused:
            dialog->OnValidateFieldFailed(id, object, int32_t(d1));
            return 0;
        case kFormHasStaticText:
            return dialog->OnFieldHasCustomStaticText(id);
        case kFormStaticText:
            return dialog->OnGetFieldCustomStaticText(id, *reinterpret_cast<Util::TString*>(d2));
        case kFormFieldCurrency:
            return dialog->OnGetFieldCurrencyInfo(id, *reinterpret_cast<int32_t*>(d2));
        case kFormHelpTopic:
            return dialog->OnGetHapID(reinterpret_cast<Util::TString*>(d1));
        default:
            return dialog->OnEvent(window, event, object, id, d1, d2);
    }
}

int64_t CFormIF::OwningProc(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t id,
                            int64_t d1, int64_t d2) {
    const int64_t answer = Proc(window, event, object, id, d1, d2);
    if (event == kFormDestroy) delete static_cast<CFormIF*>(FormWinGetRefCon(window));
    return answer;
}
