#include "src/accounting/homecurrencyadjform.h"

#include "host/books/commonkit/filters.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/storekernel/companyfile.h"
#include "host/documents/postingmodel/codes.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/delayedmessages.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/picklist.h"
#include "host/screen/screenengine/typing.h"
#include "src/accounting/journalreports.h"
#include "src/framework/currencies.h"
#include "src/framework/module.h"

namespace {

constexpr int16_t kLayout = 14780, kCurrency = 14684, kRateLabel = 14685, kRate = 14686, kCalculate = 14688,
                  kTable = 14689, kSelectAll = 14690, kDate = 14682, kWhenToAdjust = 14687, kMemo = 14691,
                  kViewReport = 14692;
constexpr int16_t kForeignColumn = 3, kGainColumn = 6, kTotal = 1;

const FormsInitialiser kInitialiser(FormsInitialiser::kHomeCurrencyAdjustment,
                                    &CHomeCurrencyAdjForm::InitializeModule);

int32_t HomeCurrencyAdjFormCommand(const CArguments&, const KXCommandMap*) {
    constexpr int16_t kRevaluing = 70;
    if (!FeaturePermissionAvailable(kJournal, kActionCreate, true)) return kOk;
    ASingleUserOnlyFeature alone;
    return alone.AcquireLock(kRevaluing) ? CHomeCurrencyAdjForm().Create() : kOk;
}

Util::TString TypeOf(const CAccnt& account) {
    constexpr int16_t kAccountTypes = 5001;
    static const std::unique_ptr<PickListTag> types(
        PickListIDLoadResource(GetKXWinInstance(), kAccountTypes));
    return PickListGetText(types.get(), int16_t(account.GetType()));
}

}  // namespace

// --- Opening ---

HRESULT CHomeCurrencyAdjForm::InitializeModule() {
    KXCommands.Add(
        new KXGenericCommand(GetTabrixInstance(), "home_currency_adj", &HomeCurrencyAdjFormCommand));
    return kOk;
}

HRESULT CHomeCurrencyAdjForm::Create() {
    LockReturnInfoType info;
    m_adjustment = CHomeCurrencyAdjustment::Create(m_lock, info);
    if (!m_adjustment) {
        MU_FeatureLockMsg(info, kRevaluingLock).ShowMessage();
        return kErrFailure;
    }
    DoModal();
    m_lock.Unlock();
    for (uint32_t entry : m_reported) ShowJournalEntryReport(entry);
    return kOk;
}

void CHomeCurrencyAdjForm::DoModal() {
    FormWinCreate(GetTabrixInstance(), kLayout, &Proc, nullptr, nullptr, this, 1, nullptr,
                  {{kDate, kFieldDate, m_adjustment->AdjustmentDateBinder()},
                   {kCurrency, kFieldElement, m_adjustment->CurrencyBinder()},
                   {kRate, kFieldNumber, m_adjustment->ExchangeRateBinder()},
                   {kWhenToAdjust, FieldEntry::Html(nullptr)},
                   {kTable, FieldEntry::Table(0, &RowsProcedure, &TableFooterProc)},
                   {kMemo, kFieldLongText, m_adjustment->MemoBinder()},
                   {kViewReport, kFieldCheck, m_adjustment->ReportCheckBinder()}});
}

bool CHomeCurrencyAdjForm::OnCreate(FormWinTag* window) {
    SetStdCurrencyDropdownBehavior(window, kCurrency);
    auto* foreignOnes = new CurrencySelectionFilter;
    foreignOnes->AddRecNumToList(GetHomeCurrency().GetRecNum());
    FOEditAddFilter(FormWinGetObjHandle(window, kCurrency), foreignOnes);
    return true;
}

void CHomeCurrencyAdjForm::Notify(const CNotifyNewDay*) {
    const bool isEmpty = m_hFormWin && !OnIsFormDirty() && m_adjustment->GetMemo().IsEmpty();
    if (!isEmpty || IsUserTyping(m_hFormWin)) return;
    m_adjustment->StartOver();
    FormWinRefresh(m_hFormWin);
}

int64_t CHomeCurrencyAdjForm::OnEvent(FormWinTag*, FormEventType event, FormObjTag*, int16_t, int64_t d1,
                                      int64_t) {
    if (event == kFormRestart && int16_t(d1) == kButtonNew) m_adjustment->StartOver();
    if (event == kFormRestarted) ShowLines();
    if (event == kFormPreLockValidate) return !OnPreLockValidate();
    return event == kFormSave ? OnSave() : 0;
}

// --- The table ---

std::vector<TableField> CHomeCurrencyAdjForm::Columns() {
    return {
        {kFieldCheckColumn, &CellAt<&Row::isSelected>}, {kFieldTextShown, &CellAt<&Row::type>},
        {kFieldTextShown, &CellAt<&Row::name>},         {kFieldAmountShown, &CellAt<&Row::foreignBalance>},
        {kFieldAmountShown, &CellAt<&Row::balance>},    {kFieldAmountShown, &CellAt<&Row::adjustedBalance>},
        {kFieldAmountShown, &CellAt<&Row::gainLoss>}};
}

CHomeCurrencyAdjTableData CHomeCurrencyAdjForm::RowAt(size_t row) const {
    const HomeCurrencyLine& line = m_adjustment->GetLines()[row];
    const Util::TString name =
        line.name.IsValid() ? line.name.GetQualifiedName() : line.account.GetQualifiedName();
    return {line.selected, TypeOf(line.account), name,         line.foreignBalance,
            line.balance,  line.adjustedBalance, line.gainLoss};
}

int64_t CHomeCurrencyAdjForm::AnswerTable(TevraTableTag* table, PopMsgTag message, int64_t row,
                                          int64_t count) {
    if (message == kTableCellChanged) {
        m_adjustment->Select(size_t(row), static_cast<Row*>(table->rowBuffer)->isSelected);
    } else if (message == kTableDeleteRows) {
        while (count-- > 0) m_adjustment->DeleteLine(size_t(row));
    } else {
        return 0;
    }
    ShowSelection();
    return 1;
}

int64_t CHomeCurrencyAdjForm::TableFooterProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
    if (message == kTableHasStaticText) return kBeforeAmount;
    if (message == kTableStaticText)
        return *reinterpret_cast<Util::TString*>(l) = GetHomeCurrency().GetCode(), 1;
    if (message != kTableDescribe) return 0;
    auto* form = static_cast<CHomeCurrencyAdjForm*>(FormWinGetRefCon(FormWinGetHandleFromTable(table)));
    auto* total = MakeBinder<BalType>(form->m_adjustment.get(), &CHomeCurrencyAdjustment::GetTotalGainLoss);
    return TableInitFooter(table, form, int16_t(w), {{kTotal, kFieldAmountShown, total}});
}

TevraTableTag* CHomeCurrencyAdjForm::Table() const {
    return FormWinGetObjRefHandle(m_hFormWin, kTable);
}

void CHomeCurrencyAdjForm::Calculate() {
    constexpr int32_t kNoOpenBalances = 2056;
    TableSetTotRows(Table(), 0);
    m_adjustment->Calculate();
    ShowLines();
    if (!m_adjustment->HasLines()) return KXWarnMsgO3(0, KX_HERE, kNoOpenBalances), void();
    TableSelectRow(Table(), 0, 1, 0, 0);  // on the button, the next Enter would drop what is marked
}

void CHomeCurrencyAdjForm::ShowLines() {
    TableReinit(Table(), 1);
    ShowSelection();
    UpdateExchangeRateField();
    UpdateColumnTitle();
}

void CHomeCurrencyAdjForm::ShowSelection() {
    FormWinSetObjTitle(m_hFormWin, kSelectAll, m_adjustment->AreAllSelected() ? "Clear All" : "Select All");
    TableFtrDataChanged(Table(), kTotal);
}

void CHomeCurrencyAdjForm::UpdateColumnTitle() {
    constexpr int16_t kTitles = 14568;
    for (int16_t column = kForeignColumn; column <= kGainColumn; ++column) {
        const CCurrency currency = column == kForeignColumn ? m_adjustment->GetCurrency() : GetHomeCurrency();
        Util::TString title = HostText(kTitles, column - kForeignColumn + 1);
        if (currency.IsValid()) title += Util::TString(" (") + currency.GetCode() + ")";
        TableSetColumnTitle(Table(), column, title, 1);
    }
}

// --- Fields and buttons ---

void CHomeCurrencyAdjForm::UpdateExchangeRateField() {
    const bool isChosen = m_adjustment->GetCurrency().IsValid();
    FormWinSetObjTitle(m_hFormWin, kRateLabel,
                       ExchangeRateLabel(isChosen ? m_adjustment->GetCurrency() : GetHomeCurrency()));
    for (int16_t object : {kRate, kCalculate}) FormWinSetObjEnabled(m_hFormWin, object, isChosen);
}

// Lines that stand there keep the title of their currency until they are calculated anew.
void CHomeCurrencyAdjForm::OnDataChanged(int16_t id) {
    if (id != kCurrency) return;
    UpdateExchangeRateField();
    if (!m_adjustment->HasLines()) UpdateColumnTitle();
}

void CHomeCurrencyAdjForm::OnValidateFieldFailed(int16_t id, FormObjTag* object, int32_t code) {
    constexpr int32_t kHomeCurrency = 2000, kNoRate = 2014, kNoDate = 1761;
    object->procedure(object, kObjMsgRevert, 0, 0);
    FormWinWarnMsg(GetKXWinInstance(), m_hFormWin, id, kTextsWarnings,
                   code == kErrRevaluesHomeCurrency ? kHomeCurrency
                   : code == kErrRevaluingRate      ? kNoRate
                                                    : kNoDate);
}

FOEditCustomStaticTextStyleTag CHomeCurrencyAdjForm::OnFieldHasCustomStaticText(int16_t id) {
    return id == kRate ? kAfterLabel : kNoStaticText;
}
bool CHomeCurrencyAdjForm::OnGetFieldCustomStaticText(int16_t, Util::TString& text) {
    text = GetHomeCurrency().GetCode();
    return true;
}

FormClickReturnType CHomeCurrencyAdjForm::OnObjClick(int16_t id, int64_t, int64_t, int16_t* button) {
    if (id == kObjSaveNew) {
        *button = kButtonNew;
        return kClickRecordAndRestart;
    }
    if (id != kCalculate && id != kSelectAll) return kClickDefault;
    if (!FormWinValidateCurObj(m_hFormWin)) return kClickHandled;
    if (id == kCalculate) {
        Calculate();
    } else {
        m_adjustment->ToggleSelectAll();
        TableReinit(Table(), 1);
        ShowSelection();
    }
    return kClickHandled;
}

// --- Saving ---

FormQueryCloseActionType CHomeCurrencyAdjForm::OnQueryClose(int16_t, bool isCancelled) {
    constexpr int16_t kTitle = 1, kRecordIt = 80;
    if (!isCancelled) return kGoAhead;
    const YNC_Tag answer = MessageContextContainer(__FILE__, __LINE__, __func__)
                               .YesNoCancelMsgO(GetKXWinInstance(), kTextsQuestions, kTitle, kRecordIt);
    return answer == kAnswerNo ? kLeaveWithoutRecording : answer == kAnswerCancel ? kStay : kGoAhead;
}

// What is saved is what the user has seen calculated.
bool CHomeCurrencyAdjForm::OnPreLockValidate() {
    constexpr int16_t kTitle = 2051, kCalculateAgain = 2052, kCalculateFirst = 2064;
    constexpr int32_t kContinue = 0;
    if (!m_adjustment->InputsChanged()) return true;
    MessageContextContainer message(__FILE__, __LINE__, __func__);
    if (!m_adjustment->HasLines()) {
        message.KXMSG_MessageO(GetKXWinInstance(), nullptr, kIconInformation, kButtonsOk, kTextsWarnings,
                               kTitle, kCalculateFirst);
    } else if (message.KXMSG_MessageO(GetKXWinInstance(), nullptr, kIconWarning, kButtonsContinueCancel,
                                      kTextsWarnings, kTitle, kCalculateAgain) == kContinue) {
        Calculate();
    } else {
        m_adjustment->RestoreInputs();
        FormWinRefresh(m_hFormWin);
        UpdateExchangeRateField();
    }
    return false;
}

HRESULT CHomeCurrencyAdjForm::OnSave() {
    constexpr int16_t kErrors = 1600, kNotSaved = 1012, kNotAllowed = 1013, kNothingSelected = 2053;
    uint32_t entry = 0;
    const HRESULT result = m_adjustment->Save(&entry);
    if (result == kErrNothingToRevalue) {
        KXWarnMsgO3(0, KX_HERE, kNothingSelected);
    } else if (result == kErrNotStored) {
        new DelayedWarnMsg(CompanyFile::WhyNotStored());
    } else if (FAILED(result)) {
        new DelayedWarnMsg(GetKXWinInstance(), kErrors,
                           result == kErrRevaluingNotAllowed ? kNotAllowed : kNotSaved);
    } else {
        TableSetTotRows(Table(), 0);
        if (m_adjustment->GetReportCheck()) m_reported.push_back(entry);
    }
    return result;
}
