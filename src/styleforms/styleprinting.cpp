// Printing and previewing a form in its template: what is asked and saved before, and what follows.

#include <algorithm>
#include <optional>
#include <string_view>

#include "host/books/catalogmodel/addressonforms.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/errors.h"
#include "host/books/hostservices/session.h"
#include "host/books/recordelements/edlist.h"
#include "host/books/settingsstore/legalcountry.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/books/storebroker/dbmanager.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/documents/templatedesigns/formstyle.h"
#include "host/ground/base/editrecord.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "host/ground/shellframe/multiinstancesupport.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/onetimemessages.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/addonfunctions/labels.h"
#include "src/edit/viewtable.h"
#include "src/framework/usageevents.h"
#include "src/styleforms/cstyleform.h"
#include "src/styleforms/styleobjects.h"

namespace {

// Numbers of two one-time messages. The first is shown by RemindOfBusinessNumber, the second by
// OfferPrepaymentFields, which also asks beforehand whether it was shown already.
constexpr int32_t kAboutBusinessNumber = 2282, kAboutPrepayments = 2673;

// A template without a field of this number counts as having it switched off, so callers need no
// null check of their own.
bool IsFieldOn(CFormStyle& style, int32_t id) {
    const FormField* field = style.GetFieldManager()->GetFieldByID(id);
    return field && field->IsOn();
}

// The permission is asked with an element made for number 0, not with the template in use. If no
// such element can be made, the answer is no.
bool MayChangeTemplates() {
    const std::unique_ptr<CAbstractEdListElement> any(
        EdListInstantiateClass(EdListTypeToList(kTemplateList), 0));
    return any && ListPermissionAvailable(kTemplateList, 0, kActionChange, *any, 0, 0);
}

// Orders and estimates that may be paid in advance should say how much was.
void OfferPrepaymentFields(CStyleUI& form) {
    // Each row ties a kind of transaction to its preference and its name in the usage log. A kind
    // without a row gets no offer.
    constexpr struct {
        TViewType view;
        const char *preference, *event;
    } kOffers[] = {{TVIEW_SALESORDER, "SO_TEMPLATE_ENABLE", "SO_PRINT"},
                   {TVIEW_ESTIMATE, "ESTIMATE_TEMPLATE_ENABLE", "ESTIMATE_PRINT"}};
    const TViewType view = form.GetTransaction()->GetTViewType();
    auto offer = std::ranges::find_if(kOffers, [view](const auto& row) { return row.view == view; });
    // The test for the end must come first, because the second half reads the row that was found.
    if (offer == std::end(kOffers) || !SalesPrefs().GetPrePaymentEnabled(offer->preference)) return;
    if (MultiInstanceSupport::IsMyInstanceRestricted() || OneTimeMessageAsked(kAboutPrepayments)) return;
    // A missing permission only leaves out the offer here. The printing itself goes on, and
    // OnPreviewPrint checks the right to print on its own.
    if (!FeaturePermissionAvailable(TViewToFeature(view), kActionPrint, false) || !MayChangeTemplates())
        return;
    uint8_t prepayments = 0, balanceDue = 0;
    form.SetPrepaymentsPrintData(prepayments, balanceDue);
    // Both fields must be on for the offer to be dropped. With prepayments 1 and balance due 0 the
    // user is still asked.
    if (prepayments && balanceDue) return;
    TrackUsageEvent(kUsageOfWindows, "PREPAYMENTS", "CUSTOMIZE_PRINT_OTM", offer->event, "");
    // Whatever the answer is, the caller goes on with its own steps, since nothing is handed back
    // to it.
    if (OneTimeMessage(GetKXWinInstance(), kAboutPrepayments, nullptr, nullptr, nullptr) == kOneTimeYes)
        ExecuteCommandInCurrentContext("kxw:form_customize?flow=AdvancedFooter");
}

void RemindOfBusinessNumber() {
    const PrefsTag& prefs = *PrefGetPrefHandle();
    const bool isNeeded = HasBusinessNumber() && ApplicationCDS::GetInstance()->GetCountryCode() == "CA" &&
                          prefs.GetSalesTaxEnabled();
    // An employer number that is filled in ends the reminders. Without one, all three conditions
    // above must hold as well: a business number in use, the country CA and sales tax switched on.
    if (isNeeded && prefs.GetEmpID().IsEmpty())
        OneTimeMessage(GetKXWinInstance(), kAboutBusinessNumber, nullptr, nullptr, nullptr);
}

void TellOfShippingLabels(CFormStyle& style) {
    if (IsFieldOn(style, STYLE_SHIPTO))
        OneTimeMessage(GetKXWinInstance(), kTipAboutShippingLabels, nullptr, nullptr, nullptr);
}

// Others don't know a new transaction before it is recorded. No answer: there was nothing to ask, or it is
// recorded anyway before it goes on paper. A failure to record was told, and counts as "cancel".
std::optional<YNC_Tag> AskToRecordFirst(CStyleUI& form) {
    constexpr int16_t kTitle = 5, kText = 124, kAllFields = 0xFF;
    const CTransaction& transaction = *form.GetTransaction();
    const bool isNew = transaction.GetEditState() == kEditNew && transaction.HasChanged();
    // A question needs all of this: several users, a new transaction with changes, one that can't
    // be printed unsaved, and a form that isn't saved on printing anyway. If one of them is
    // missing, the caller gets no answer and prints without asking.
    if (!MultiUserMode() || !isNew || transaction.CanPrintUnsaved() || form.ForceSaveOnPrint())
        return std::nullopt;
    MessageContextContainer question(__FILE__, __LINE__, __func__);
    const YNC_Tag answer =
        question.YesNoCancelMsgO(GetKXWinInstance(), kTextsQuestions, kTitle, kText, true, false);
    // "No" and "cancel" go back as they are. OnPreviewPrint stops at "cancel", but prints a draft
    // after "no".
    if (answer != kAnswerYes) return answer;
    constexpr FormQueryCloseActionType kRefused = FormQueryCloseActionType(2);
    // The form is saved only if the confirmation wasn't refused, because the second call is
    // skipped after a refusal.
    const bool isRecorded = form.ConfirmOkToEdit(true, false) != kRefused &&
                            FormMgrSaveNClose(form.GetFormMgr(), GetKXWinInstance(), kTextsQuestions,
                                              kCloseRecording, kCloseWithoutAsking, kAllFields, 0, 0, 0, 0);
    // "Yes" needs both the saving and a form that may be edited afterwards. If either fails, the
    // caller gets "cancel" and prints nothing.
    return isRecorded && form.OnIsEditable() ? kAnswerYes : kAnswerCancel;
}

}  // namespace

// --- Printing ---

int32_t CStyleUI::OnPrint() {
    // Nothing is reported back from here: 0 is returned even if one of the checks ended the
    // printing early.
    OnPreviewPrint(false, kPrintoutForm);
    return 0;
}

// This runs in three stages. The offers and reminders come first and can't stop it. Then come
// checks and questions, each of which may return before anything is printed. Last comes the
// printing, between the two calls of SetBeingPrinted. No return may be put between those two, or
// the transaction would stay marked as being printed.
void CStyleUI::OnPreviewPrint(bool preview, TemplatePrintout printout) {
    AutoSpellCheck();
    OfferPrepaymentFields(*this);
    RemindOfBusinessNumber();
    TellOfShippingLabels(*GetFormStyle());
    if (!FormMgrValidateCurObj(GetFormMgr(), 1, 1)) return;
    if (!FeaturePermissionAvailable(TViewToFeature(GetTransaction()->GetTViewType()), kActionPrint, true))
        return;
    // A copy of what is stored changes nothing, so no closed period and nobody else's work stands against it.
    CTransaction& transaction = *GetTransaction();
    uint8_t unused = 0;
    // The print flag counts like a change: an unchanged transaction that waits to be printed must
    // be editable too. Only without both is the question skipped.
    if ((transaction.HasChanged() || transaction.GetToPrintFlag()) && !OnIsEditable(&unused)) return;

    // A preview doesn't ask about missing classes, and neither does a form that isn't saved by
    // printing.
    if (!preview && ForceSaveOnPrint() && !ConfirmMissingClasses()) return;
    // An empty optional equals none of the answers, so if nothing was asked, the three comparisons
    // with it below are all false.
    const std::optional<YNC_Tag> recorded = AskToRecordFirst(*this);
    if (recorded == kAnswerCancel) return;
    // Remembered before printing, so that a draft can get it back. If the flag was set and the
    // user answered "no", it is set again afterwards, whatever the printing did to it. After
    // "yes", or without a question, it stays as the printing left it.
    const bool waitsForPrint = transaction.GetToPrintFlag();
    transaction.SetBeingPrinted(true);
    ClearModalQueue();
    // Previews are logged as well. What counts is that HandlePrintForm succeeded.
    if (HandlePrintForm(preview, printout)) TrackPrepaymentsData(printout);
    transaction.SetBeingPrinted(false);
    if (recorded == kAnswerNo) transaction.SetToPrintFlag(waitsForPrint);  // that was a draft
    if (recorded == kAnswerYes) ShowRecorded();
}

// The window goes on with the transaction as the company has it now.
void CStyleUI::ShowRecorded() {
    CTransaction& transaction = *GetTransaction();
    if (transaction.GetEditState() != kEditStored) return;
    FormWinSetRecNoAndTxnView(GetHFormWin(), transaction.GetRecNum(), transaction.GetTViewType());
    transaction.SetInitValues(nullptr);
    // Set just for the duration of Reset, so that the form can tell its own reset from other
    // changes. The window is restarted only after that, on the transaction as it then is.
    m_isWorkingItself = true;
    transaction.Reset();
    m_isWorkingItself = false;
    FormWinRestart(GetHFormWin());
}

bool CStyleUI::HandlePrintForm(bool preview, TemplatePrintout printout) {
    // Another kind of printout gives false without calling PrintForm, and then OnPreviewPrint logs
    // nothing.
    return printout == kPrintoutForm && GetFormStyle()->PrintForm(GetHFormWin(), nullptr, preview);
}

// The label is allocated here and freed at the end. Nothing in between returns early, and a new
// exit would have to free it too.
void CStyleUI::OnPrintShippingLabel() {
    LabelEditTag* label = AllocLabelEdit();
    if (!label) return MemFailContinue();
    bool hasAddress = false;
    // With the ship-to field off, no line is read, hasAddress stays false and the user gets the
    // warning instead of a label.
    if (IsFieldOn(*GetFormStyle(), STYLE_SHIPTO)) {
        Address address;
        for (int32_t i = 0; i < kAddressLines; ++i) {
            const Util::TString line = GetTransaction()->GetShipToLine(i);
            Util::CopyText(address.line[i], line);
            // One line with something other than blanks is enough, and later empty lines don't
            // undo it. This is decided on the lines of the transaction, before OnForms may
            // rearrange them.
            hasAddress =
                hasAddress || std::string_view(line.c_str()).find_first_not_of(' ') != std::string_view::npos;
        }
        if (const CName* name = GetShipToName(); name && name->IsValid()) address = OnForms(*name, address);
        for (int32_t i = 0; i < kAddressLines; ++i) Util::CopyText(label->lines[i], address.line[i]);
    }
    constexpr int16_t kNoAddress = 1402;
    if (hasAddress) {
        DoShippingLabel(label);
    } else {
        FormWinWarnMsg(GetKXWinInstance(), GetHFormWin(), OwnObject(StyleObjects::kTemplate), kTextsWarnings,
                       kNoAddress);
    }
    FreeLabelEdit(label);
}

// --- What the usage log hears ---

void CStyleUI::SetPrepaymentsPrintData(uint8_t& prepayments, uint8_t& balanceDue) {
    const struct {
        int32_t id;
        const char* name;
        // A reference to the caller's variable: writing to it works although the table is const,
        // and that is how the results get out.
        uint8_t& isOn;
    } fields[] = {{STYLE_PREPAYMENTS, "STYLE_PREPAYMENTS", prepayments},
                  {STYLE_BALANCEDUE, "STYLE_BALANCEDUE", balanceDue}};
    for (const auto& row : fields) {
        const FormField* field = GetFormStyle()->GetFieldManager()->GetFieldByID(row.id);
        if (!field) KX_LOG(4, 5)
        ("PRPAY_ERROR: Failed to get %s FormField in %s", row.name, "CStyleUI::SetPrepaymentsPrintData");
        // Outside the condition above, which covers only the log entry. A field that is missing
        // gives 0, so both results are set in any case.
        row.isOn = field && field->IsOnPrint();
    }
}

void CStyleUI::TrackInvoiceEvent(Util::TString event, Util::TString message) {
    Util::TString realm, authorisation, parameters;
    // Without an open company, or if a number can't be read, the event still goes out with that
    // part empty, such as "CoreRealm=;".
    if (const DBMgr::IDBFileMgr* company = DBMgr::DBManager::GetActiveFileMgr()) {
        if (!company->GetRealmId(realm).Succeeded())
            KX_LOG(4, 5)("CStyleUI::TrackInvoiceEvent - failure in getting core Realm Id");
        if (!company->GetAuthId(authorisation).Succeeded())
            KX_LOG(4, 5)("CStyleUI::TrackInvoiceEvent - failure in getting AuthId");
    }
    // An online invoice number is taken as the sign that the invoice can be paid online.
    const bool isPayable = !GetTransaction()->GetOnlineInvoiceId()->IsEmpty();
    parameters.Format(" TrackingMessage=%s; PayEnabled=%s; CoreRealm=%s; AuthId=%s;", message.c_str(),
                      isPayable ? "true" : "false", realm.c_str(), authorisation.c_str());
    TrackUsageEvent(kUsageOfWindows, event, "INVOICE", "CREATE_INVOICE", parameters);
    KX_LOG(0, 6)("INVOICE: EventName: %s Message:%s", event.c_str(), message.c_str());
}

void CStyleUI::TrackPrepaymentsData(TemplatePrintout printout) {
    constexpr std::pair<TViewType, const char*> kAccessPoints[] = {
        {TVIEW_INVOICE, "INVOICE"}, {TVIEW_ESTIMATE, "ESTIMATE"}, {TVIEW_SALESORDER, "SALES_ORDER"}};
    const TViewType view = GetTransaction()->GetTViewType();
    auto from = std::ranges::find(kAccessPoints, view, [](const auto& row) { return row.first; });
    if (from == std::end(kAccessPoints) || !SalesPrefs().GetPrePaymentEnabled("PREPAYMENT_ALL")) return;
    Util::TString name = CCustomStyle(GetCustomStyle()).GetName(), parameters, fields;
    // The log gets "Invalid" for a template without a name, so the entry keeps its form.
    if (name.IsEmpty()) {
        KX_LOG(4, 5)
        ("PRPAY_ERROR: Failed to get the template name for view %d, %d print template in %s", view, printout,
         "CStyleUI::TrackPrepaymentsData");
        name = "Invalid";
    }
    uint8_t prepayments = 0, balanceDue = 0;
    SetPrepaymentsPrintData(prepayments, balanceDue);
    // The first part ends with a semicolon, so the two can simply be joined. With only the
    // prepayments on, the second one reads "PrePaymentsEnabled=1;BalanceDueEnabled=0;".
    parameters.Format("TemplateName=%s;TemplatePrintout=%d;", name.c_str(), printout);
    fields.Format("PrePaymentsEnabled=%d;BalanceDueEnabled=%d;", prepayments, balanceDue);
    TrackUsageEvent(kUsageOfWindows, "PREPAYMENTS", "PRINT", from->second, parameters + fields);
}
