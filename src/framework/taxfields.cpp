// Sales tax in the head and the foot of a window. Forms that show it share these fields and tell by the
// getters of transactionform.h which objects they are: the tax code, up to two tax totals that can be edited,
// one field for all taxes when there are more lines of tax than fields, and a button for the details.

#include "host/books/catalogmodel/item.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/commonkit/switches.h"
#include "host/books/hostservices/session.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/purchaseprefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/base/editrecord.h"
#include "host/ground/baseruntime/ops.h"
#include "host/ground/baseruntime/text.h"
#include "host/ground/remoteconfig/aceaccess.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formwindow.h"
#include "src/framework/transactionform.h"

namespace {

constexpr const char* kTaxFeature = "UTM";

// How many tax totals the forms offer for editing.
int32_t GetTaxFieldCount() {
    const bool isCanadian = ApplicationCDS::GetInstance()->GetCountryCode() == "CA";
    // This choice goes before the remote parameter: a Canadian company that wants the total only
    // gets one field whatever the parameter says.
    if (isCanadian && SalesPrefs().GetShowOnlyTaxTotal()) return 1;
    return ACE::ACEAccess::GetFeatureParamAsInt(kTaxFeature, "UTM_NumOfEditTaxFieldsOnForms");
}

void Enable(FormMgrTag* manager, int16_t object, bool enable) {
    enable ? FormMgrEnableObj(manager, object) : FormMgrDisableObj(manager, object);
}
void ShowAnew(FormMgrTag* manager, int16_t object) {
    if (object == 0) return;  // the form has none; 0 would read all its fields again
    // Showing comes first, then the refresh, which has the field read its value again.
    FormMgrShowObj(manager, object);
    FormMgrRefreshObj(manager, object);
}
void SetUpperTitle(FormMgrTag* manager, int16_t object, const Util::TString& title) {
    FormMgrSetObjTitle(manager, object, Util::UpperCase(title).c_str());
}

}  // namespace

bool CTransactionForm::ShouldShowTaxColumnTable() {
    return ShouldShowTax();
}
bool CTransactionForm::RibbonShowAmtIncTaxes() {
    return ShouldShowTax() && CanUseAmountsIncludeTax();
}
FormMgrTag* CTransactionForm::GetTotalTaxFormMgrHandle() {
    return GetFormMgr();
}

// The tax code and its label follow the tax setting alone. The field for amounts that include tax
// needs CanUseAmountsIncludeTax as well, and the ribbon is told the same answer as 1 or 0, so that
// window and ribbon agree.
void CTransactionForm::SetupTaxFields(bool) {
    const bool isShown = ShouldShowTax();
    for (int16_t object : {GetTaxCodeLabelID(), GetTaxCodeFieldID()})
        FormWinSetObjShown(GetHFormWin(), object, isShown);
    FormWinSetObjShown(GetHFormWin(), GetAmntInclTaxFieldID(), RibbonShowAmtIncTaxes());
    SetupTotalTaxFields();
    TellRibbon("AmntInclTaxPreference=%d", RibbonShowAmtIncTaxes());
}

void CTransactionForm::SetupTotalTaxFields() {
    FormMgrTag* manager = GetTotalTaxFormMgrHandle();
    CTransaction* transaction = GetTransaction();
    // Without a transaction there is nothing to count, so this case is handled like a company
    // without tax, before anything below uses the pointer.
    if (!transaction || !ShouldShowTax()) {
        for (int16_t object :
             {GetTax1TotalLabelID(), GetTax1NonEditFieldID(), GetTax1EditableFieldID(),
              GetTax2NonEditFieldID(), GetTax2EditableFieldID(), GetEditTaxButtonObjID(), GetTaxAmountID()}) {
            FormMgrHideObj(manager, object);
        }
        return;
    }
    const int32_t fields = GetTaxFieldCount();
    // Tax lines are counted only where the company or the transaction works with them; otherwise
    // the count is 0 and the fields are shown but disabled.
    const bool hasTaxLines = ACECachedValues::UsingExtendedTaxModel() || transaction->UsesTaxTargets();
    const int32_t taxLines = hasTaxLines ? transaction->GetTaxTargetCount() : 0;
    const bool isNoPost = transaction->IsNoPost();
    // The four steps get the same two counts and must agree on them. With 2 fields, 1 tax leaves
    // the second field disabled, 2 taxes fill both, and 3 give way to one total and an enabled
    // button.
    SetupEditOrViewButton(manager, taxLines > fields, isNoPost);
    SetupTaxTotalLabels(manager, fields, taxLines);
    SetupTax1TotalField(manager, fields, taxLines, isNoPost);
    SetupTax2TotalField(manager, fields, taxLines, isNoPost);
}

// The button is enabled only when the taxes don't fit into the fields. It is shown in any case
// under the extended tax model, and says "view" for a transaction that doesn't post.
void CTransactionForm::SetupEditOrViewButton(FormMgrTag* manager, bool enable, bool isNoPost) {
    constexpr int16_t kTexts = 3325, kEditTax = 20, kViewTax = 21;
    const int16_t button = GetEditTaxButtonObjID();
    if (!ACECachedValues::UsingExtendedTaxModel()) {
        FormMgrHideObj(manager, button);
    } else if (FormObjTag* object = FormMgrGetObjHandle(manager, button)) {
        const Util::TString text = HostText(kTexts, isNoPost ? kViewTax : kEditTax);
        FormMgrShowObj(manager, button);
        // The object gets a bare pointer to the characters, so `text` has to live until the call
        // returns.
        object->procedure(object, kObjMsgSetText, reinterpret_cast<int64_t>(text.c_str()), 0);
        Enable(manager, button, enable);
    }
}

void CTransactionForm::SetupTaxTotalLabels(FormMgrTag* manager, int32_t maxFields, int32_t taxLines) {
    constexpr int16_t kTexts = 4500, kTotalTax = 51;
    if (!ACECachedValues::UsingExtendedTaxModel()) {
        FormMgrHideObj(manager, GetTax1TotalLabelID());
        FormMgrHideObj(manager, GetTax2TotalLabelID());
        return;
    }
    Util::TString first, second;
    // One label for the total serves both the form with a single field and the case of too many
    // taxes: 3 taxes for 2 fields get the total's text, and the second label is hidden.
    if (maxFields == 1 || taxLines > maxFields) {
        first = HostText(kTexts, kTotalTax);
        FormMgrHideObj(manager, GetTax2TotalLabelID());
    } else if (maxFields == 2) {
        SetTaxTargetLabels(first, second);
        FormMgrShowObj(manager, GetTax2TotalLabelID());
    }
    SetUpperTitle(manager, GetTax1TotalLabelID(), first);
    FormMgrShowObj(manager, GetTax1TotalLabelID());
    // With two fields the second title is set even while its label is hidden; it is empty then, so
    // no name of an earlier tax stays behind.
    if (maxFields > 1) SetUpperTitle(manager, GetTax2TotalLabelID(), second);
}

// "GST 5%": the first two taxes that are no groups.
void CTransactionForm::SetTaxTargetLabels(Util::TString& first, Util::TString& second) {
    // Tax targets count from 0, unlike the lines of a transaction. The texts themselves show which
    // place is free, so both must come in empty. The loop passes over groups and takes no third
    // tax; with a single tax, `second` stays empty.
    for (int32_t n = 0; n < GetTransaction()->GetTaxTargetCount(); ++n) {
        const CItem& tax = GetTransaction()->GetTaxTarget(n)->GetItem();
        if (tax.GetIsGroup()) continue;
        // The rate of a tax is kept as the sales price of its item.
        const Util::TString text = Util::TString(tax.GetName()) + " " + Money2Str(tax.GetSalesPrice());
        if (first.IsEmpty()) {
            first = text;
        } else if (second.IsEmpty()) {
            second = text;
        }
    }
}

void CTransactionForm::SetupTax1TotalField(FormMgrTag* manager, int32_t maxFields, int32_t taxLines,
                                           bool isNoPost) {
    KX_VERIFY(!isNoPost);
    // SetupTax2TotalField and the labels draw the same line, so that a change of one needs the
    // others.
    const bool hasField = taxLines <= maxFields;  // else one amount stands for all taxes
    FormMgrHideObj(manager, GetTax1NonEditFieldID());
    // The editable field and the single amount exclude each other: the one not used is hidden
    // before the other is shown.
    FormMgrHideObj(manager, hasField ? GetTaxAmountID() : GetTax1EditableFieldID());
    ShowAnew(manager, hasField ? GetTax1EditableFieldID() : GetTaxAmountID());
    // Without any tax the field stays visible but can't be edited.
    if (hasField) Enable(manager, GetTax1EditableFieldID(), taxLines != 0);
}

void CTransactionForm::SetupTax2TotalField(FormMgrTag* manager, int32_t maxFields, int32_t taxLines,
                                           bool isNoPost) {
    KX_VERIFY(!isNoPost);
    FormMgrHideObj(manager, GetTax2NonEditFieldID());
    // The second field goes away when the form offers only one, or when a single amount stands for
    // all taxes.
    if (maxFields < 2 || taxLines > maxFields) {
        FormMgrHideObj(manager, GetTax2EditableFieldID());
        return;
    }
    ShowAnew(manager, GetTax2EditableFieldID());
    // With one tax the field keeps its place and is disabled, as there is no second total to edit.
    Enable(manager, GetTax2EditableFieldID(), taxLines >= 2);
}

// --- Amounts that include their tax: a new purchase begins as the last one was ---

void CTransactionForm::SetAmntInclTaxOnTxn() {
    // Only a new transaction takes over the habit; a stored one keeps its own setting. The
    // preference can switch the setting on here but not off.
    const bool isNew = GetTransaction()->GetEditState() == kEditNew;
    if (isNew && CanUseAmountsIncludeTax() && PurchasePrefs().GetOnLastPurchTxnAmountsIncludedTax())
        GetTransaction()->SetAmountsIncludeTax(true);
}

void CTransactionForm::SetAmntInclTaxOnPrefs() {
    // Nothing is remembered where the option isn't shown, or a form without it would overwrite the
    // choice made in another.
    if (RibbonShowAmtIncTaxes())
        PurchasePrefs().SetOnLastPurchTxnAmountsIncludedTax(GetTransaction()->GetAmountsIncludeTax());
}
