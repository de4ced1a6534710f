/*
 * Runs the dialog that records a sales tax adjustment as a journal entry of two lines. Execute
 * checks the user's rights, creates the journal and prepares its lines before the window opens;
 * the fields then write to the lines through binders. UpdateAmounts keeps the two amounts
 * opposite, so the entry balances. On saving, OnEvent takes the journal through checking, locking,
 * checking again, saving and unlocking, and each step can refuse. The form owns the journal and
 * destroys it when Execute returns.
 */
#include "src/accounting/adjustsalestaxform.h"

#include <algorithm>

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/salestaxreturn.h"
#include "host/books/catalogmodel/taxfilters.h"
#include "host/books/commonkit/switches.h"
#include "host/books/hostservices/approvals.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/settingsstore/prefs.h"
#include "host/documents/postingmodel/target.h"
#include "host/ground/remoteconfig/aceaccess.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/messages.h"
#include "src/framework/confirmingedits.h"
#include "src/framework/module.h"
#include "src/framework/resultreporting.h"

using namespace KxEnumerations;

namespace {

constexpr int16_t kLayout = 9950, kDate = 9951, kNumber = 9953, kMemo = 9961, kVendor = 9954, kAccount = 9955,
                  kAmount = 9956, kIncrease = 9957, kReduce = 9958, kClassLabel = 9962, kClass = 9963,
                  kReturnLineLabel = 9964, kReturnLine = 9965, kTaxAccount = 9966, kTaxAccountLabel = 9967,
                  kItemLabel = 9968, kItem = 9969, kDirectionLabel = 9973, kVendorLabel = 9974;
constexpr int16_t kSalesTaxAdjustments = 125;  // the right to make them

// Both have the top bit set, so FAILED is true for them.
constexpr HRESULT kErrAgainstItself = HRESULT(0x80041523), kErrForeignAccount = HRESULT(0x80041524);
constexpr int32_t kNoVendor = 1114, kNoAccount = 31000, kNoAmount = 31001;

// Pairs a code from field validation with the number of the warning that explains it;
// OnValidateFieldFailed searches these pairs.
struct Refusal {
    HRESULT code;
    int32_t warning;
};
constexpr Refusal kRefusals[] = {
    {kErrAgainstItself, 1113},
    {kErrNoTaxItem, 1913},
    {kErrTaxGroup, 1915},
    {kErrTaxItemNoAgency, 1916},
    {kErrForeignAccount, ExcludeForeignAccounts::kWarning},
};

CAccnt Special(SpecialAccountTypeType kind) {
    return CAccnt(kind, kMakeMissing, 0, kFeatureOrdinary);
}

}  // namespace

// --- Opening ---

const CAccnt& CAdjustSalesTaxForm::GetAccnt() const {
    // The account that the user picks belongs to the second line; BeginEntry sets the one for
    // sales tax.
    return OtherLine().GetAccnt();
}
HRESULT CAdjustSalesTaxForm::SetAccnt(const CAccnt& account, CBFunctor0) {
    return OtherLine().SetAccnt(account);
}

// True only when the window was left with OK. Missing rights, a refused approval, a name that is
// no vendor and a journal that can't be set up all give false before any window opens.
bool CAdjustSalesTaxForm::Execute(int32_t vendorRecNum) {
    if (!FeaturePermissionAvailable(kSalesTaxAdjustments, kActionUse, true) ||
        ApproveLaunchFeature(kSalesTaxAdjustments).ApproveAll().Failed())
        return false;
    const CName vendor(vendorRecNum);
    if (!KX_VERIFY(vendorRecNum == 0 || vendor.GetType() == kNameVendor)) return false;
    // Held here until Create succeeds, so a failed Create still frees it.
    auto confirm = std::make_unique<TXNConfirmUI>();
    CGeneralJournal* journal = nullptr;
    if (FAILED(CGeneralJournal::Create(confirm.get(), &journal))) return false;
    confirm.release();  // the journal's from now on

    CAdjustSalesTaxForm form(journal);
    if (!form.BeginEntry(vendor)) return false;
    // Starts as Cancel, so a window that closes without setting a button counts as cancelled.
    int16_t button = kObjCancel;
    FormWinCreate(GetTabrixInstance(), kLayout, &Proc, nullptr, nullptr, &form, 1, &button,
                  form.SetUpBinders());
    return button == kObjOk;
}

bool CAdjustSalesTaxForm::BeginEntry(const CName& vendor) {
    return SUCCEEDED(m_journal->InsertTargetAt(1)) && SUCCEEDED(m_journal->SetName(vendor)) &&
           SUCCEEDED(m_journal->SetAccount(Special(kSpecialSalesTax))) &&
           SUCCEEDED(OtherLine().SetMemo("Sales Tax Adjustment"));
}

std::vector<FieldEntry> CAdjustSalesTaxForm::SetUpBinders() {
    using Form = CAdjustSalesTaxForm;
    // Both radio buttons share this binder, as they are two views of one value, m_reduces. Account
    // and amount also go through the form's own methods, so that ValidateAccnt and UpdateAmounts
    // get their say; the other fields bind straight to the journal or a line.
    FOBinderVoidStar* direction = MakeBinder<int32_t>(this, &Form::GetReduce, &Form::SetReduce);
    return {
        {kDate, kFieldDate, m_journal->DateBinder()},
        {kNumber, kFieldDocNum, m_journal->DocNumBinder()},
        {kVendor, kFieldElement, TaxLine().NameBinder(), kNameVendor + 1},
        {kItem, kFieldElement, TaxLine().ItemBinder(), kItemSalesTax + 1},
        {kIncrease, kFieldRadio, direction},
        {kReduce, kFieldRadio, direction},
        {kAccount, kFieldElement,
         MakeBinder<CAccnt>(this, &Form::GetAccnt, &Form::SetAccnt, &Form::ValidateAccnt)},
        {kAmount, kFieldAmount, MakeBinder<BalType>(this, &Form::GetAmount, &Form::SetAmount)},
        {kClass, kFieldElement, OtherLine().ClassBinder()},
        {kMemo, kFieldLongText, OtherLine().MemoBinder()},
    };
}

// Where taxes are named on the lines, the tax takes the place of the choice between more and less.
bool CAdjustSalesTaxForm::OnCreate(FormWinTag* window) {
    const bool namesTax = ACECachedValues::UsingExtendedTaxModel();
    for (int16_t object : {kClassLabel, kClass})
        FormWinSetObjShown(window, object, PrefGetPrefHandle()->GetUseClasses());
    for (int16_t object : {kItemLabel, kItem, kReturnLineLabel, kReturnLine, kTaxAccountLabel, kTaxAccount})
        FormWinSetObjShown(window, object, namesTax);
    for (int16_t object : {kDirectionLabel, kIncrease, kReduce})
        FormWinSetObjShown(window, object, !namesTax);
    if (namesTax) {
        // The vendor field gets its filter before the items are narrowed to that vendor.
        FOEditAddFilter(FormWinGetObjHandle(window, kVendor), new TaxAgencyCustomFilter);
        OfferItemsOfVendor();
        // If the lookup finds no term, the label keeps the title from the layout.
        if (Util::TString term; ACE::ACEAccess::LookupValue("TaxAgencyTerm", term))
            FormWinSetObjTitle(window, kVendorLabel, term);
        FormWinSetObjTitle(window, kTaxAccount, TaxLine().GetAccnt().GetName());
    }
    FormObjTag* account = FormWinGetObjHandle(window, kAccount);
    FOEditSetDefaultView(account, 1 + kAccntOtherIncome);
    FOEditAddFilter(account, new ExcludeForeignAccounts);
    FormMgrCloseUp(window->manager);
    return true;
}

// --- Fields ---

void CAdjustSalesTaxForm::OfferItemsOfVendor() {
    FormObjTag* field = FormWinGetObjHandle(m_hFormWin, kItem);
    // The filter is made for the vendor of the moment, so a change of vendor has to come through
    // here again. The old one is removed first, so that filters for earlier vendors don't pile up.
    FOEditRemoveFilter(field, kTaxItemFilter);
    FOEditAddFilter(field, new TaxItemsByAgencyCustomFilter(TaxLine().GetName()));
}

void CAdjustSalesTaxForm::OnDataChanged(int16_t id) {
    if (id == kVendor) {
        // An item whose agency is not the new vendor is cleared, since it would no longer be among
        // those offered. An item of the same vendor stays.
        if (!(TaxLine().GetItem().GetPrefVendor() == TaxLine().GetName())) TaxLine().SetItem(CItem());
        OfferItemsOfVendor();
    }
    // Refreshed after a change to any field, not just the item, because a new vendor may have
    // cleared the item above.
    Util::TString returnLine;
    SalesTaxReturnCollection::FindName(TaxLine().GetItem(), returnLine);
    FormWinSetObjTitle(m_hFormWin, kReturnLine, returnLine);
}

HRESULT CAdjustSalesTaxForm::SetAmount(const BalType& amount, CBFunctor0) {
    // A typed minus is dropped: -50 becomes 50, and the direction comes from m_reduces alone. This
    // keeps m_amount from being negative.
    return UpdateAmounts(BalAbs(amount), m_reduces);
}
HRESULT CAdjustSalesTaxForm::SetReduce(int32_t reduces, CBFunctor0) {
    return UpdateAmounts(m_amount, reduces != 0);
}
HRESULT CAdjustSalesTaxForm::UpdateAmounts(const BalType& amount, bool reduces) {
    // The second line gets the cost and the tax line its opposite. Raising by 50 puts -50 on the
    // tax line and 50 on the other; reducing by 50 puts 50 and -50.
    const BalType cost = reduces ? -amount : amount;
    // The tax line is asked first: if it refuses, m_amount, m_reduces and the second line stay as
    // they were.
    if (HRESULT refused = TaxLine().SetAmount(-cost); FAILED(refused)) return refused;
    m_amount = amount;
    m_reduces = reduces;
    return OtherLine().SetAmount(cost);
}

HRESULT CAdjustSalesTaxForm::ValidateAccnt(const CAccnt& account) const {
    // Both lines on sales tax would cancel each other out, so this is refused before the line's
    // own rules are asked. The two codes returned here have their warnings in kRefusals.
    if (account.IsSalesTaxAccount()) return kErrAgainstItself;
    return account.IsForeignCurrency() ? kErrForeignAccount : OtherLine().ValidateAccnt(account);
}

void CAdjustSalesTaxForm::OnValidateFieldFailed(int16_t id, FormObjTag* object, int32_t code) {
    // A listed code reverts the field and shows its own warning: kErrNoTaxItem, for example, shows
    // 1913. Any other code goes to the general handler in IsAccepted, with no revert from here.
    const auto refusal = std::ranges::find(kRefusals, code, &Refusal::code);
    if (refusal == std::end(kRefusals)) {
        IsAccepted(code);
        return;
    }
    object->procedure(object, kObjMsgRevert, 0, 0);
    Refuse(id, refusal->warning);
}

// --- Saving ---

int64_t CAdjustSalesTaxForm::OnEvent(FormWinTag*, FormEventType event, FormObjTag*, int16_t, int64_t,
                                     int64_t) {
    // The helpers say true for going on, while the window expects 0 for that, hence the negations:
    // a refused step answers 1.
    switch (event) {
        case kFormPreLockValidate:
            return !OnPreLockValidate();
        case kFormLock:
            return !OnLock();
        case kFormPostLockValidate:
            return !IsAccepted(m_journal->PostLockValidate());
        case kFormSave:
            return !IsAccepted(m_journal->Save(true));
        case kFormUnlock:
            return m_journal->Unlock();
        default:
            return 0;
    }
}

bool CAdjustSalesTaxForm::OnPreLockValidate() {
    const PrefsTag* prefs = PrefGetPrefHandle();
    CJournalTarget& other = OtherLine();
    if (TaxLine().GetName().IsNotValid()) return Refuse(kVendor, kNoVendor);
    // An empty account is refused only if the preferences require accounts; otherwise it is filled
    // in below.
    if (other.GetAccnt().IsNotValid() && prefs->GetRequireAccnts()) return Refuse(kAccount, kNoAccount);
    if (IsZero(m_amount)) return Refuse(kAmount, kNoAmount);
    if (other.GetAccnt().IsNotValid()) {
        // Comes after the refusals above, so that a refused form doesn't get an account the user
        // never chose. A reduction goes to uncategorised income, an increase to uncategorised
        // expenses.
        other.SetAccnt(Special(m_reduces ? kSpecialUncategorisedIncome : kSpecialUncategorisedExpenses));
        FormWinRefreshObj(m_hFormWin, kAccount);
    }
    // The user edits memo and class on the second line only. They are copied to the tax line here,
    // before the journal checks itself, so that both lines agree.
    TaxLine().SetMemo(other.GetMemo());
    TaxLine().SetClass(other.GetClass());
    if (!IsAccepted(m_journal->PreLockValidate())) return false;
    // Asked last, once all else has passed. It matters only if classes are in use and prompting is
    // on, and the user's answer decides whether saving goes on.
    const bool lacksClass =
        prefs->GetUseClasses() && prefs->GetPromptClasses() && other.GetClass().IsNotValid();
    return !lacksClass || TxnDisplayClassMissingPrompt(kClassMissingOnLines);
}

bool CAdjustSalesTaxForm::OnLock() {
    LockReturnInfoType info;
    const HRESULT result = m_journal->Lock(&info);
    // Only failures are reported here; a success code other than kOk passes silently, unlike in
    // IsAccepted.
    if (FAILED(result)) TxnHandleLockReturn(result, m_journal, m_hFormWin, 0, &info, true);
    return SUCCEEDED(result);
}

bool CAdjustSalesTaxForm::IsAccepted(HRESULT result) const {
    // Success codes other than kOk are shown to the user too, yet still count as accepted: a
    // result of 1 brings a message and returns true.
    if (result != kOk) TxnHandleValidateReturn(result, m_journal, m_hFormWin, 0);
    return SUCCEEDED(result);
}
bool CAdjustSalesTaxForm::Refuse(int16_t field, int32_t warning) const {
    FormWinWarnMsg(GetKXWinInstance(), m_hFormWin, field, kTextsWarnings, warning);
    // Constantly false, so that a check can warn and stop in one return statement.
    return false;
}
