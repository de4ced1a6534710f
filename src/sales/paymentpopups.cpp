#include "src/sales/paymentpopups.h"

#include <algorithm>
#include <cstdlib>
#include <vector>

#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/paymeth.h"
#include "host/books/recordelements/edlistiter.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/user.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/base/window.h"
#include "host/screen/listwindows/edlistwindows.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/listobject.h"
#include "host/services/carddesk/onlinepayment.h"
#include "src/framework/helplink.h"
#include "src/framework/module.h"

namespace {

// One of them is open at a time.
POINT g_place;
bool g_offersOwnTypes = false;
int32_t g_chosen = -1;

constexpr int kModal = 1;

void Place(FormWinTag* window) {
    SetWindowPos(FormWinGetWindow(window), nullptr, g_place.x, g_place.y, 0, 0,
                 kPlaceKeepsSize | kPlaceKeepsOrder | kPlaceActivatesNone);
}

}  // namespace

PaymentPopupState* InitPaymentPopupState(PaymentPopupState* state) {
    *state = {};
    return state;
}
void SetPaymentPopupCustomTypeMode(int32_t mode) {
    g_offersOwnTypes = mode != 0;
}

// --- Method and card ---

namespace {

constexpr int16_t kCardLayout = 14380, kMethod = 14405, kCardNumber = 14382, kMonth = 14384, kYear = 14387;

int64_t CardProc(FormWinTag* window, FormEventType event, FormObjTag*, int16_t, int64_t d1, int64_t) {
    if (event == kFormLinkTexts) return LinkToHelp(d1, "HAP_SAVE_CSC");
    if (event != kFormCreate) return 0;
    Place(window);
    FormWinSetObjFormat(window, kMethod, kFormatChoicesOnly);
    FormObjTag* method = FormWinGetObjHandle(window, kMethod);
    if (g_offersOwnTypes) {
        CreditCardPayment::FilterCreditDebitCustomTypeDropdown(method);
    } else {
        CreditCardPayment::FilterCreditDebitPaymentMethodDropdown(method);
    }
    return 0;
}

void AskForCard(PaymentPopupState* state, CTransaction& payment, int32_t x, int32_t y) {
    g_place = {std::max(x, 0), std::max(y, 0)};
    FormWinCreate(GetTabrixInstance(), kCardLayout, &CardProc, state, nullptr, state, kModal, nullptr,
                  {{kMethod, kFieldElement, payment.PaymentMethodBinder(), 0},
                   {kCardNumber, kFieldLongText, state->cardForm->CreditCardNumberBinder()},
                   {kMonth, kFieldLongText, state->cardForm->ExpirationMonBinder()},
                   {kYear, kFieldLongText, state->cardForm->ExpirationYearBinder()}});
}

}  // namespace

void ShowCardSavePopupForCashSale(PaymentPopupState* state, int32_t x, int32_t y) {
    AskForCard(state, *state->cashSale, x, y);
}
void ShowCardSavePopupForReceivedPayment(PaymentPopupState* state, int32_t x, int32_t y) {
    AskForCard(state, *state->receivedPayment, x, y);
}

// --- The company's own payment methods ---

namespace {

constexpr int16_t kChooserLayout = 14399, kAddMethod = 14403, kMethods = 14404;

std::vector<int32_t> OwnMethods() {
    std::vector<int32_t> own;
    CPayMeth method;
    EdListViewIter methods(GetPayMethListPtr(), 0, kLeaveHiddenOut);
    for (bool more = methods.First(method); more; more = methods.Next(method)) {
        if (!IsStandardPaymentMethod(method.GetName())) own.push_back(method.GetRecNum());
    }
    return own;
}

void DrawMethod(const ListObjDrawTag& part) {
    constexpr int16_t kLeft = 1;
    const std::vector<int32_t> own = OwnMethods();
    if (part.part != kListRow || !part.content || size_t(part.row) >= own.size()) return;
    part.device->TextInBox(part.rect, CPayMeth(own[size_t(part.row)]).GetName(), kLeft);
}

void Choose(FormWinTag* window, int64_t row) {
    const std::vector<int32_t> own = OwnMethods();
    if (row < 0 || size_t(row) >= own.size()) return;
    g_chosen = own[size_t(row)];
    FormWinClose(window, kCloseWithoutAsking, 0);
}

int64_t ChooserProc(FormWinTag* window, FormEventType event, FormObjTag*, int16_t objId, int64_t d1,
                    int64_t d2) {
    constexpr int64_t kMovedByKey = 0x10000;
    auto& state = *static_cast<PaymentPopupState*>(FormWinGetRefCon(window));
    switch (event) {
        case kFormCreate:
            Place(window);
            return 0;
        case kFormObjClick: {
            if (objId != kAddMethod) return 0;
            FormWinClose(window, kCloseWithoutAsking, 0);
            CPayMeth added;
            EdListSetupItem(added, GetPayMethListPtr(), 0, nullptr, "", nullptr, {});
            return kClickHandled;
        }
        case kFormListCount:
            return int64_t(OwnMethods().size());
        case kFormListDraw:
            DrawMethod(*reinterpret_cast<const ListObjDrawTag*>(d1));
            return 0;
        case kFormKey:
            if (objId == kMethods && *reinterpret_cast<KeyEvenInfoTag*>(d1)->key == kKeyEnter)
                Choose(window, state.selection);
            return 0;
        case kFormListRowClick:
            if (d2 != kMovedByKey) Choose(window, d1);
            return 0;
        default:
            return 0;
    }
}

}  // namespace

void ShowPaymentMethodChooser(PaymentPopupState* state, int32_t x, int32_t y) {
    g_place = {x, y};
    g_chosen = -1;
    state->selection = 0;
    FormWinCreate(GetTabrixInstance(), kChooserLayout, &ChooserProc, state, nullptr, state, kModal, nullptr,
                  {{kMethods, kFieldList, &state->selection}});
}
int32_t GetChosenPaymentMethodIndex() {
    return g_chosen;
}

// --- The tip about card payments ---

namespace {

constexpr const char* kTipSeen = "UserPref_FTUComplete";

// Payments by card since the service was set up.
bool HasTakenCardSince() {
    Util::TString known;
    PrefGetPrefHandle()->ReadDBPreferences("PAYMENTSERVICES.SPATRANSACTIONCOUNT", known);
    const uint64_t before = std::strtoul(known.c_str(), nullptr, 0);
    return uint64_t(DMDatabase::GetNumberOfRowsInTable("abmc_ar_credit_card_payment")) > before;
}

}  // namespace

int32_t ShouldShowCardPaymentFtu() {
    if (PaymentServicesCDS::QueryUserSPAStatus().GetString() != "approved") return 0;
    if (PaymentServicesCDS::QueryFTUCompleteStatus().GetString() == "yes") return 0;
    const bool isSeen = HasTakenCardSince() && GetCurrentUser() &&
                        SUCCEEDED(GetCurrentUser()->GetUsersAVM()->SetValue(kTipSeen, "yes"));
    return !isSeen;
}
