// Shipping programs, and the ship-to address that the user chooses.

#include "host/books/catalogmodel/addressonforms.h"
#include "host/books/commonkit/addresses.h"
#include "host/books/commonkit/locks.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/session.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/templatedesigns/formstyle.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/listwindows/shiptocombobox.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/multiusermessages.h"
#include "src/framework/recordingneeded.h"
#include "src/framework/usageevents.h"
#include "src/styleforms/cstyleform.h"

// --- Handing the goods over ---

namespace {

// Goods of a void sale, or of one that may still change, are rarely meant to leave.
bool IsShippingMeant(const CTransaction& transaction) {
    constexpr int16_t kTitle = 172, kText = 173;
    return (!transaction.IsVoid() && !transaction.GetPending()) ||
           MessageContextContainer(__FILE__, __LINE__, __func__)
               .YesNoMsgO(GetKXWinInstance(), kTextsQuestions, kTitle, kText, false);
}

bool ShowsCarrier(CStyleUI& form) {
    const FormField* field = form.GetFormStyle()->GetFieldManager()->GetFieldByID(STYLE_SHIPVIA);
    // The field must exist, be switched on and have a place on the screen, where -1 stands for
    // none.
    return field && field->GetScreenFieldID() != -1 && field->IsOn();
}

// A missing entry, an empty one and the word "None" all mean that no carrier was chosen.
bool IsCarrierChosen(const CArguments& arguments) {
    Util::TString carrier;
    return arguments.GetString("Carrier", carrier) && !carrier.IsEmpty() && carrier != "None";
}

// Saved first: the shipping program and the stored transaction agree.
bool SaveForShipping(CStyleUI& form) {
    const RecordingNeeded needed(form);
    FormQueryCloseActionType answer = kGoAhead;
    // Any result from 0 upwards is a success. The question about void and pending comes after the
    // saving, so declining it stops the shipping but doesn't undo the saving.
    return form.SaveChangesAndContinueEdit(false, &answer, false, true, false) >= 0 &&
           IsShippingMeant(*form.GetTransaction());
}

}  // namespace

void CStyleUI::OnLaunchShipping(const char* text) {
    if (!SaveForShipping(*this)) return;
    CArguments arguments(text);
    // Chosen from the arguments as they came in. Without a carrier the user gets the form for
    // choosing one.
    const char* command =
        IsCarrierChosen(arguments) ? "kxw:launch_shiptarn" : "kxw:launch_shiptarn_choice_form";
    GetTransaction()->SetShippingDetails(arguments, false);
    // Added after the transaction got its shipping details, so this entry goes to the command
    // only.
    if (ShowsCarrier(*this)) arguments.PutString("FromInvoice", "Y");
    ExecuteCommand(CCommandAndArgs(command, arguments));
}

// Runs like OnLaunchShipping, with two differences: the details are set with true, and the same
// command is used whether or not a carrier was chosen.
void CStyleUI::OnLaunchShippingManagerOrlenta(const char* text) {
    if (!SaveForShipping(*this)) return;
    CArguments arguments(text);
    GetTransaction()->SetShippingDetails(arguments, true);
    if (ShowsCarrier(*this)) arguments.PutString("PasteToTransaction", "Y");
    // The program's own command: that of the window, which has the same text, is running.
    ExecuteCommand(CCommandAndArgs("kxw:launch_shipping_manager", arguments));
}

// --- Taking packages and charge back into a line ---

namespace {

// One line a package. The tracking numbers are counted from 1 and have no gap.
Util::TString PackageLines(const CArguments& shipped, const char* all) {
    Util::TString carrier, program, text, key, number;
    shipped.GetString("Carrier", carrier);
    shipped.GetString("txnType", program);
    for (int32_t n = 1;; ++n) {
        key.Format("tracking%d", n);
        // Emptied in each round, so that the number of the package before can't be taken for this
        // one.
        number.Clear();
        if (!shipped.GetString(key, number) || number.IsEmpty()) {
            if (n == 1) KX_LOG(5, 5)("There should always be one tracking number");
            return text;
        }
        Util::TString line, event;
        // The second package of a carrier "X" with the number 123 gives "X Package 2 Tracking #:
        // 123" and a line break. The break lets the next package, or the charge, start on its own
        // line.
        line.Format("%s Package %d Tracking #: %s\r\n", carrier.c_str(), n, number.c_str());
        text += line;
        event.Format("Shipping Manager Paste = %s", all);
        // The usage log gets one event for each package, not one for each paste. Without a txnType
        // it is counted for ShipTarn.
        if (program.IsEmpty()) {
            TrackUsageEvent(kUsageOfWindows, "SHIPPING_MANAGER", "PasteToTransaction_SHIP_TARN", "", event);
        } else {
            TrackUsageEvent(kUsageOfWindows, "SHIP_ENG_MANAGER_ORLENTA", "PasteToTransaction", program,
                            event);
        }
    }
}

// ShipTarn answers whole cents, the shipping manager an amount that is written already.
Util::TString ChargeLine(const CArguments& shipped) {
    Util::TString rate, program, text;
    shipped.GetString("rate", rate);
    shipped.GetString("txnType", program);
    // With a txnType the amount is taken over as it is written, behind a dollar sign and without
    // any check.
    if (!program.IsEmpty()) {
        text.Format("Shipping Charges: $%s", rate.c_str());
        return text;
    }
    // Fifteen figures stay far below what 64 bits can hold, so the conversion further down can't
    // overflow.
    constexpr size_t kMostFigures = 15;
    const std::string_view figures = rate.c_str();
    // Only figures are accepted: "12.50", "-5" and an empty text all fail, are logged and count as
    // 0 cents.
    const bool isNumber = !figures.empty() && figures.size() <= kMostFigures &&
                          figures.find_first_not_of("0123456789") == figures.npos;
    if (!isNumber) KX_LOG(5, 5)("Shipping charge should be formatted as a number");
    const uint64_t cents = isNumber ? std::strtoull(rate, nullptr, 10) : 0;
    // "1205" gives 12 whole units and 5 cents. For 0 the text stays empty, and the line ends with
    // the packages.
    if (cents)
        text.Format("Shipping Charges: %s",
                    Money2Str(BalCreate(kBalPositive, cents / 100, uint32_t(cents % 100)), kMoneyWithCurrency)
                        .c_str());
    return text;
}

}  // namespace

void CStyleUI::OnShippingInfoCopied(const char* text) {
    const CArguments shipped(text);
    Util::TString isForOrder;
    shipped.GetString("ForSO", isForOrder);
    // The text is pasted if the transaction is locked or if it is meant for an order. Only when
    // neither is the case does the method stop here.
    if (!GetTransaction()->IsLocked() && isForOrder != "Y") return;
    TevraTableTag* hTable = GetLineTable();
    if (!KX_VERIFY(hTable)) return;
    // Counted before the new rows are added, because the first of them is found from it: with 5
    // rows before, row 6 is selected below.
    const int64_t rows = TableGetTotRows(hTable);
    if (!KX_VERIFY(TableInsertRows(hTable, TableGetTotRows(hTable), 2))) return;
    FormMgrExit(GetFormMgr());
    const int16_t column = GetDescriptionColumnObjID();
    TableSelectRow(hTable, rows + 1, 1, TableGetColumnPosition(hTable, column), 0);
    FormObjTag* hFormObj = TableGetObjHandle(hTable, column);
    if (!KX_VERIFY(hFormObj)) return;
    // Kept in a variable because the next call gets only the bare pointer to its characters, which
    // must stay valid until that call is over.
    const Util::TString lines = PackageLines(shipped, text) + ChargeLine(shipped);
    hFormObj->procedure(hFormObj, kObjMsgSetText, reinterpret_cast<int64_t>(lines.c_str()), 0);
    // Stores the text that was just set, so it has to come second.
    hFormObj->procedure(hFormObj, kObjMsgStore, 0, 0);
}

// --- Addresses as text ---

bool CStyleUI::lineOnFormIsEmpty(const char* line) {
    // Null, an empty text and a text of blanks are all empty. Only the blank itself is skipped, so
    // a tab counts as content.
    return !line || std::string_view(line).find_first_not_of(' ') == std::string_view::npos;
}

// Only the parts that were found are written. Whatever the caller had in the others stays, so he
// can pass in defaults.
void CStyleUI::getCityStateZipFromFormInfo(const char* line, Util::TString& city, Util::TString& state,
                                           Util::TString& zip) {
    char foundCity[kCitySize], foundState[kStateNameSize], foundZip[kZipSize];
    int32_t stateNumber = 0;
    ParseAddressCityStateZip(line, foundCity, &stateNumber, foundZip);
    StateNameFromStateType(stateNumber, foundState);
    if (*foundCity) city = foundCity;
    if (*foundState) state = foundState;
    if (*foundZip) zip = foundZip;
}

// --- The drop-down of the customer's ship-to addresses ---

CNameShipToComboBox* CStyleUI::GetShipToComboBox() {
    if (FormHasShipToComboBoxUI() && !m_shipToCombo) {
        m_shipToCombo =
            std::make_unique<CNameShipToComboBox>([this](char* name) { return AddShipToAddress(name); });
    }
    return m_shipToCombo.get();
}

// Where the template shows the address that is chosen with it.
void CStyleUI::ShowShipToComboBoxUI() {
    if (!FormHasShipToComboBoxUI()) return;
    const FormField* shipTo = GetFormStyle()->GetFieldManager()->GetFieldByID(STYLE_SHIPTO);
    FormWinSetObjShown(GetHFormWin(), GetShipToComboBoxId(), shipTo && shipTo->IsOnScreen());
}
void CStyleUI::HideShipToComboBoxUI() {
    if (FormHasShipToComboBoxUI()) FormWinHideObj(GetHFormWin(), GetShipToComboBoxId());
}
void CStyleUI::EnableShipToComboBoxUI() {
    if (FormHasShipToComboBoxUI()) FormWinEnableObj(GetHFormWin(), GetShipToComboBoxId());
}
void CStyleUI::DisableShipToComboBoxUI() {
    if (!FormHasShipToComboBoxUI()) return;
    // Emptied before it is disabled, so that no old name stays visible. ShowShipToName keeps the
    // address number of the transaction while doing so.
    ShowShipToName("");
    FormWinDisableObj(GetHFormWin(), GetShipToComboBoxId());
}

// The name of the address in the drop-down; the transaction stays as it is.
void CStyleUI::ShowShipToName(const Util::TString& name) {
    // Setting the text may change the address chosen in the transaction. The number is therefore
    // read before and put back after.
    const int32_t chosen = GetTransaction()->GetShipToAddressId();
    SetComboBoxString(name);
    GetTransaction()->SetShipToAddressId(chosen);
}

// As the transaction has it: after loading and after its changes were undone.
void CStyleUI::ShowShipToAddresses() {
    CNameShipToComboBox* combo = GetShipToComboBox();
    CTransaction* transaction = GetTransaction();
    if (!combo || !transaction) {
        KX_LOG(5, 5)("CStyleUI::OnGetData - GetShipToComboBox or GetTransaction return NULL.");
        return;
    }
    const CName* name = GetShipToName();
    // Only a valid customer gets the drop-down. For any other name it is disabled, and the list of
    // sites takes its place only if there is no valid name at all.
    if (!name || name->IsNotValid() || name->GetType() != KxEnumerations::kNameCustomer) {
        DisableShipToComboBoxUI();
        if (!name || name->IsNotValid()) ShowSiteListDropDownUI();
        return;
    }
    EnableShipToComboBoxUI();
    HideSiteListDropDownUI();
    std::vector<Util::TString> lines;
    for (int32_t n = 0; n < kAddressLines; ++n) {
        // Lines that are null are left out, so the list may be shorter than kAddressLines and the
        // lines after a gap move up.
        if (const char* line = transaction->GetShipToLine(n)) lines.emplace_back(line);
    }
    combo->Init(*name, lines);
    ShowShipToName(combo->GetCurrentSelectionText());
}

// The user has chosen another one.
void CStyleUI::UpdateShipToComboboxUI() {
    CNameShipToComboBox* combo = GetShipToComboBox();
    if (!combo) {
        KX_LOG(5, 5)("CStyleUI::UpdateShipToComboboxUI - GetShipToComboBox() returns NULL.");
        return;
    }
    const CName* name = GetShipToName();
    // Without a name there is no address either, so one test below covers both cases.
    const std::optional<Address> address =
        name ? name->GetShipToAddress(combo->GetCurrentSelectionId()) : std::nullopt;
    if (address) {
        GetTransaction()->SetShipToAddress(OnForms(*name, *address));
        return;
    }
    // The choice leads to no address: the drop-down goes back to its initial state, and the
    // transaction isn't given a new address.
    SetComboBoxString("");
    combo->SetInitialState();
    FormWinRefreshObj(GetHFormWin(), GetShipToComboBoxId());
}

namespace {

// Gives the name's locks back on every way out.
class LockedForAddress {
  public:
    explicit LockedForAddress(CName& name) : m_name(name), m_root(name.GetParentRoot()) {
        // The topmost name is locked separately only if it is a different one. Both attempts write
        // to the same m_info, so it describes the attempt that was made last.
        if (!m_name.AcquireWriteLock(&m_info) || (!(m_root == m_name) && !m_root.AcquireWriteLock(&m_info)))
            m_isRefused = true;
    }
    // A copy would release the same locks a second time when it is destroyed.
    LockedForAddress(const LockedForAddress&) = delete;
    LockedForAddress& operator=(const LockedForAddress&) = delete;
    ~LockedForAddress() {
        m_name.ReleaseWriteLock();
        m_root.ReleaseWriteLock();
    }
    bool IsRefused() const { return m_isRefused; }
    bool HasChangedMeanwhile() const { return m_info.state == kLockChanged; }
    void TellRefusal() const {
        // Only a lock held by someone else has a message here. For a name that has changed,
        // AddShipToAddress refreshes the list instead.
        if (m_info.state == kLockInUse) MU_EdListInUseMsg(WhoHasTheLock(m_info), kNameList).ShowMessage();
    }

  private:
    CName& m_name;
    CName m_root;  // a job belongs to its customer
    LockReturnInfoType m_info;
    bool m_isRefused = false;
};

bool IsNewAddressMeant(const char* typed) {
    constexpr int16_t kQuestions = 12100, kTitle = 97, kText = 98, kTooLong = 99;
    // The size includes the closing zero, so the longest name allowed has one character less than
    // kNameSize.
    if (strlen(typed) >= Address::kNameSize) {
        KXWarnMsgO(0, KX_HERE, HostText(kQuestions, kTooLong));
        return false;
    }
    // An empty text, or the entry "< Add New >" while accessibility is on, isn't a typed name. It
    // needs no confirmation, and the user goes straight on to the details.
    const bool isTyped = *typed && !(GlueIsAccessibiltyEnabled() && Util::TString(typed) == "< Add New >");
    if (!isTyped) return true;
    Util::TString text = HostText(kQuestions, kText);
    text.FormatParams(text, typed);
    return MessageContextContainer(__FILE__, __LINE__, __func__)
               .YesNoMsgO(GetKXWinInstance(), kQuestions, kTitle, text) != 0;
}

}  // namespace

// Callback of the drop-down for a name that it doesn't have yet. The order matters: confirm, lock,
// let the user fill in the details, write, and only then change the drop-down and the transaction.
// A failure on the way therefore leaves the transaction with the address it had.
bool CStyleUI::AddShipToAddress(char* typed) {
    CNameShipToComboBox* combo = GetShipToComboBox();
    if (!combo) {
        KX_LOG(5, 5)("CStyleUI::ValidateComboBoxString - GetShipToComboBox returns NULL.");
        return false;
    }
    if (!IsNewAddressMeant(typed)) return false;
    CName* name = GetShipToWritableName();
    if (!name) return false;
    // Held until the method returns, so the name stays locked while the user fills in the details
    // and until it is written.
    const LockedForAddress lock(*name);
    if (lock.IsRefused()) {
        if (lock.HasChangedMeanwhile()) {
            ShowChangedAddresses(*name);
        } else {
            lock.TellRefusal();
            FormWinRefreshObj(GetHFormWin(), GetShipToComboBoxId());
        }
        return false;
    }
    Address address;
    // IsNewAddressMeant has already refused a name that is too long for this field.
    Util::CopyText(address.name, typed);
    if (!name->ProcessShipToAddressDetails(GetHFormWin(), true, &address)) {
        // The user gave up or the details were refused, so what was begun on the name must not be
        // written later.
        name->ClearNeedsToBeWritten();
        FormWinRefreshObj(GetHFormWin(), GetShipToComboBoxId());
        return false;
    }
    constexpr int32_t kWriteNow = 2;
    if (!name->WriteToDisk(kWriteNow)) {
        constexpr int32_t kNotStored = 9042;
        KXWarnMsgO(0, KX_HERE, kNotStored, false, CompanyFile::WhyNotStored());
        return false;
    }
    // Removed before it is added, so that an address with the same number doesn't appear twice.
    combo->DeleteItem(address.id);
    combo->AddItem(address.id, address.name);
    combo->SortAlphabetically(false);
    GetTransaction()->SetShipToAddress(OnForms(*name, address));
    combo->OnSetCurrentSelectionId(address.id);
    FormWinRefreshObj(GetHFormWin(), GetShipToComboBoxId());
    // The name may have been changed among the details, so the final one is handed back in the
    // caller's buffer. That buffer needs room for kNameSize characters, even if less was typed.
    Util::CopyText(typed, Address::kNameSize, address.name);
    return true;
}

// Another user has changed them since the drop-down was filled: the address chosen before, else the default.
void CStyleUI::ShowChangedAddresses(CName& name) {
    // Read before Init fills the drop-down again, since the old choice is looked up by its text
    // afterwards.
    const Util::TString before = GetShipToComboBox()->GetPreviousSelectionText();
    name.ReInitShipToData();
    GetShipToComboBox()->Init(name);
    const int32_t found = GetShipToComboBox()->OnSearch(before, 1);
    const std::optional<Address> address =
        name.GetShipToAddress(found > 0 ? found : name.GetDefaultShipToAddress());
    if (address) {
        GetTransaction()->SetShipToAddress(OnForms(name, *address));
        GetShipToComboBox()->OnSetCurrentSelectionId(address->id);
    }
    FormWinRefreshObj(GetHFormWin(), GetShipToComboBoxId());
}
