/*
 * Keeps the template that the company prefers for payment receipts and for bill payments, and lets
 * the user pick another. A view is looked up in kKinds, whose row says how to read and store the
 * preference and which templates to offer. ChoosePreferredTemplate() starts from the current one,
 * runs the window on it and, after OK, stores the choice and announces it with the row's command.
 */
#include "host/documents/templatedesigns/templatechoice.h"

#include <algorithm>

#include "host/books/settingsstore/purchaseprefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/templatedesigns/customization.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/fieldkinds.h"
#include "host/screen/screenengine/smallwindow.h"

namespace {

// Bill payments by check and by card share the templates and the preference, so a choice made for
// one holds for the other; they differ only in the command.
struct Kind {
    TViewType view, viewOfTemplates;
    int32_t (*preferred)();
    void (*prefer)(int32_t recNum);
    const char* command;
};

int32_t OfReceipts() {
    return SalesPrefs().GetPaymentReceiptStyle();
}
void ForReceipts(int32_t recNum) {
    SalesPrefs().SetPaymentReceiptStyle(recNum);
}
int32_t OfBills() {
    return PurchasePrefs().GetBillPaymentStyle();
}
void ForBills(int32_t recNum) {
    PurchasePrefs().SetBillPaymentStyle(recNum);
}

constexpr Kind kKinds[] = {
    {TVIEW_APPPAY, TVIEW_APPPAY, &OfReceipts, &ForReceipts, "kxw:PayRcptStyleUpdate"},
    {TVIEW_BILLCHECK, TVIEW_BILLCHECK, &OfBills, &ForBills, "kxw:BillPmtCheckStyleUpdate"},
    {TVIEW_BILLCCARD, TVIEW_BILLCHECK, &OfBills, &ForBills, "kxw:BillPmtCCStyleUpdate"},
};

// Null for a view that has no row in kKinds.
const Kind* KindOfView(TViewType view) {
    const Kind* kind = std::ranges::find(kKinds, view, &Kind::view);
    return kind == std::end(kKinds) ? nullptr : kind;
}

class TemplateChoice : SmallWindow<TemplateChoice> {
    friend class SmallWindow<TemplateChoice>;

  public:
    explicit TemplateChoice(CCustomStyle& style) : m_style(style) {}

    bool Run() {
        // Starts as cancel, so a window that closes without setting a button changes nothing.
        int16_t button = kObjCancel;
        FormWinCreate(GetKXWinInstance(), kLayout, &Procedure, nullptr, nullptr, this, 1, &button,
                      {{kTemplate, kFieldElementAdd, &m_style, m_style.GetStyleView() + 1}});
        // OK with no valid template in the field counts as no choice.
        return button == kObjOk && m_style.IsValid();
    }

  private:
    static constexpr int16_t kLayout = 30401, kCustomize = 3, kTemplate = 2;

    int64_t Answer(FormWinTag* window, FormEventType event, int16_t object) {
        if (event != kFormObjClick || object != kCustomize) return 0;
        // The entry is checked first, so that customizing starts from what stands in the field. If
        // the check fails nothing opens, but the click is still handled.
        if (FormWinValidateCurObj(window)) FormsCustomizationProcess("BasicCustomization", m_style, window);
        return kClickHandled;
    }

    CCustomStyle& m_style;
};

}  // namespace

CCustomStyle PreferredTemplate(TViewType view) {
    const Kind* kind = KindOfView(view);
    return kind ? TemplateOrDefault(kind->preferred(), kind->viewOfTemplates) : CCustomStyle();
}

bool ChoosePreferredTemplate(TViewType view) {
    CCustomStyle style = PreferredTemplate(view);
    // Must come before the next line, which uses the result of KindOfView() without asking whether
    // there is one.
    if (style.IsNotValid() || !TemplateChoice(style).Run()) return false;
    const Kind& kind = *KindOfView(view);
    // Stored before the command runs, so whoever acts on the command and reads the preference
    // finds the new one.
    kind.prefer(style.GetRecNum());
    CArguments chosen;
    chosen.PutLong("styleId", style.GetRecNum());
    ExecuteCommand(CCommandAndArgs(kind.command, chosen));
    return true;
}
