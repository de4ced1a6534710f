/*
 * Shows a window with two distances, right and down, by which a kind of form is moved when
 * printed, and stores them for that kind. Distances are kept as whole thousandths of a millimetre,
 * while the user sees and types inches or millimetres. The constructor converts what is stored and
 * opens the window; on saving, the typed amounts are converted back, checked and kept.
 */
#include "host/screen/listwindows/aligning.h"

#include <cmath>

#include "host/books/hostservices/session.h"
#include "host/books/storesettings/printalignment.h"
#include "host/ground/baseruntime/baltype.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formif.h"
#include "host/screen/screenengine/messages.h"

namespace {

constexpr int16_t kRight = 1, kDown = 2, kQuestion = 3;

struct Unit {
    const char* name;
    double size;  // in thousandths of a millimetre
};

// An inch is 25.4 mm, hence 25400.
Unit UsualUnit() {
    const Util::TString country = ApplicationCDS::GetInstance()->GetCountryCode();
    return country == "US" || country == "CA" ? Unit{"inches", 25400} : Unit{"millimeters", 1000};
}

class AlignWindow : public CFormIF {
  public:
    AlignWindow(uint16_t formKind, HWND parent)
        : m_kind(formKind), m_right(ToUnit(Stored().right)), m_down(ToUnit(Stored().down)) {
        constexpr int16_t kLayout = 5219;
        // The form writes straight into m_right and m_down and calls back through this object,
        // which is a temporary of AlignPrintedForms and must outlast the window.
        FormWinCreate(GetKXWinInstance(), kLayout, &Proc, nullptr, parent, this, 1, nullptr,
                      {{kRight, kFieldAmount, &m_right}, {kDown, kFieldAmount, &m_down}});
    }

  private:
    PrintAlignment Stored() const { return PrintAlignment::Of(m_kind); }
    BalType ToUnit(int32_t distance) const { return Double2Bal(distance / m_unit.size); }
    // In inches, 0.1 becomes 2540. Rounding matters because the product may come out slightly
    // below the whole number, which a plain cast would cut.
    int32_t FromUnit(const BalType& typed) const {
        return int32_t(std::lround(Bal2Double(typed) * m_unit.size));
    }

    bool OnCreate(FormWinTag* window) override {
        Util::TString question;
        question.FormatParams("How many %1 does everything move on the page? A minus moves it left or up.",
                              m_unit.name);
        FormWinSetObjTitle(window, kQuestion, question);
        return true;
    }
    int64_t OnEvent(FormWinTag* window, FormEventType event, FormObjTag*, int16_t, int64_t,
                    int64_t) override {
        // To the form a nonzero answer means that saving is refused, so the result of Keep is
        // turned round.
        return event == kFormSave ? !Keep(window) : 0;
    }
    bool Keep(FormWinTag* window) {
        // 50.8 mm, or two inches, either way; exactly that much still passes. Both distances are
        // checked before anything is stored.
        constexpr int32_t kFarthest = 50'800;
        constexpr int16_t kTooFar = 9043;
        const PrintAlignment typed{FromUnit(m_right), FromUnit(m_down)};
        for (const auto& [field, distance] : {std::pair(kRight, typed.right), std::pair(kDown, typed.down)}) {
            if (std::abs(distance) <= kFarthest) continue;
            FormWinWarnMsg(GetKXWinInstance(), window, field, kTextsWarnings, kTooFar);
            return false;
        }
        typed.Keep(m_kind);
        return true;
    }

    const uint16_t m_kind;
    // Must stay above m_right and m_down: members are initialised in the order of their
    // declaration, and ToUnit divides by the size of this unit, just as Stored needs m_kind.
    const Unit m_unit = UsualUnit();
    BalType m_right, m_down;
};

}  // namespace

void AlignPrintedForms(uint16_t formKind, HWND parent) {
    AlignWindow(formKind, parent);
}

void ELStyleAlign(int32_t formType, HWND parent) {
    AlignPrintedForms(kPrintKindsOfTemplates[formType], parent);
}
