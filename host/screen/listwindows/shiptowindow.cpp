// The window in which the user fills in one of the places to which a name has its goods sent.

#include <algorithm>

#include "host/books/catalogmodel/name.h"
#include "host/books/postingkernel/addresstext.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/listwindows/recordbinder.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"

namespace {

constexpr int16_t kNameField = 1, kAddressField = 2;

// Edits one address in a window of its own. The lines are worked on in m_lines and reach the
// address in Accept, while the name field is bound to the address directly. Both objects belong to
// the caller and must outlive Run.
class ShipToWindow {
  public:
    ShipToWindow(CName& name, Address& address) : m_name(name), m_address(address) {
        for (int32_t line = 0; line < kAddressLines; ++line) m_lines.Set(line, address.line[line]);
    }

    bool Run(HWND owner) {
        constexpr int16_t kLayout = 5205;
        // The address field shows one text, but the address has separate lines; the binder joins
        // them for showing and splits what was typed, after ValidateLines has had its say.
        FOBinderVoidStar* lines = MakeBinder<Util::TString>(
            this, &ShipToWindow::GetLines, &ShipToWindow::SetLines, &ShipToWindow::ValidateLines);
        FormWinCreate(GetKXWinInstance(), kLayout, &Procedure, nullptr, owner, this, 1, nullptr,
                      {{kNameField, kFieldText, m_address.name}, {kAddressField, kFieldAddress, lines}});
        // Read after the window has closed; it became true if Accept went through.
        return m_isAccepted;
    }

  private:
    Util::TString GetLines() { return JoinAddress(m_lines); }
    HRESULT SetLines(const Util::TString& text, CBFunctor0) { return m_lines = SplitAddress(text), kOk; }
    HRESULT ValidateLines(const Util::TString& text) { return ValidateTypedAddress(text); }

    // The name is how the user finds the address again.
    bool Accept(FormWinTag* window) {
        constexpr int16_t kNameless = 9040, kNameTaken = 9041;
        const bool isTaken = std::ranges::any_of(m_name.GetShipToAddresses(), [&](const Address& other) {
            // The address is compared with the others by id first, or an existing one saved under
            // its unchanged name would clash with itself.
            return other.id != m_address.id && Util::TString(other.name) == m_address.name;
        });
        // Nothing is written before this test is passed, so after a refusal the user goes on in
        // the same window and the name still has its old address.
        if (!*m_address.name || isTaken) {
            FormWinWarnMsg(GetKXWinInstance(), window, kNameField, kTextsWarnings,
                           isTaken ? kNameTaken : kNameless);
            return false;
        }
        for (int32_t line = 0; line < kAddressLines; ++line)
            Util::CopyText(m_address.line[line], m_lines.Get(line));
        // Comes after the lines are copied, since the name is given the whole address as it then
        // stands.
        m_name.SetShipToAddress(m_address);
        return m_isAccepted = true;
    }

    int64_t Answer(FormWinTag* window, FormEventType event, int64_t d1, int64_t d2) {
        switch (event) {
            case kFormFieldRefused:
                TellAddressTooLong(HRESULT(d1));
                return 0;
            case kFormIsDirty:
                // Until it is accepted the address counts as changed, even if nothing was typed.
                return !m_isAccepted;
            case kFormQueryClose:
                return d2 ? kLeaveWithoutRecording : kGoAhead;
            case kFormSave:
                // Nonzero refuses the save, hence the negation: a missing or taken name makes
                // Accept false and the answer 1.
                return !Accept(window);
            default:
                return 0;
        }
    }
    // The window carries a pointer to its ShipToWindow, which Run passed as `this`; through it the
    // plain function finds the object.
    static int64_t Procedure(FormWinTag* window, FormEventType event, FormObjTag*, int16_t, int64_t d1,
                             int64_t d2) {
        return static_cast<ShipToWindow*>(FormWinGetRefCon(window))->Answer(window, event, d1, d2);
    }

    CName& m_name;
    Address& m_address;
    AddressLines m_lines;
    bool m_isAccepted = false;
};

}  // namespace

bool CName::ProcessShipToAddressDetails(FormWinTag* parent, bool isNew, Address* address) {
    // Set before the window opens, so that SetShipToAddress gets it along with the rest.
    address->isNew = isNew;
    return ShipToWindow(*this, *address).Run(FormWinGetWindow(parent));
}
