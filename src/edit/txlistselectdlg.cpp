#include "src/edit/txlistselectdlg.h"

#include <utility>

#include "host/books/hostservices/featureconfig.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/targtype.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formanswers.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/listobject.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/multiusermessages.h"
#include "host/services/addonfunctions/multiuseractivity.h"

TxListSelectDlg::TxListSelectDlg(HINSTANCE module, int16_t form, int16_t list,
                                 EAllowMultipleSelectionType kind, const CName& name)
    : m_module(module), m_form(form), m_listObject(list), m_name(name), m_kind(kind) {}

TxListSelectDlg::TxListSelectDlg(const TxListSelectDlg& other)
    : m_module(other.m_module),
      m_form(other.m_form),
      m_listObject(other.m_listObject),
      m_name(other.m_name),
      m_lock(other.m_lock),
      m_lockedName(other.m_lockedName),
      m_selectedRow(other.m_selectedRow),
      m_kind(other.m_kind) {}

TxListSelectDlg::~TxListSelectDlg() {
    FOTxlDestroy(m_list);  // with the locks of the ticked rows
}

namespace {

bool NeedsNoLock() {
    const MUFeatureConfig* config = MUFeatureConfig::GetFeatureConfigInstance();
    return config->getValue(config->estimateToInvoice) != 0;
}

}  // namespace

int16_t TxListSelectDlg::Execute() {
    TrackFeatureLock("FeatureOpened", "Est2Inv");
    if (!NeedsNoLock()) {
        TrackFeatureLock("FeatureLockAcquired", "Est2Inv");
        if (m_name.IsValid() && !AcquireFeatureLock(m_name, true)) m_name = CName();
    }
    return FormWinCreate();
}

int16_t TxListSelectDlg::FormWinCreate() {
    int16_t result = kObjCancel;
    ::FormWinCreate(m_module, m_form, &FormProc, this, nullptr, this, 1, &result,
                    {{m_listObject, kFieldList, &m_selectedRow, int32_t(GetFOListStyleForForm())}});
    m_window = nullptr;
    return result;
}

// --- The name and its lock ---

bool TxListSelectDlg::AcquireFeatureLock(const CName& name, bool show) {
    CFeatureLock lock;
    LockReturnInfoType info;
    const int16_t feature = GetFeatureLockId();
    if (lock.AcquireLock(&info, GetKXWinInstance(), feature, uint32_t(name.GetRecNum()))) {
        m_lock = lock;
        m_lockedName = name.GetRecNum();
        return true;
    }
    if (show) MU_FeatureLockMsg(info, feature).ShowMessage();
    return false;
}

bool TxListSelectDlg::ValidateNameChange(const CName& name) {
    return (!m_lock.IsNotLocked() && name.GetRecNum() == m_lockedName) || AcquireFeatureLock(name, true);
}

// --- The list ---

std::unique_ptr<TCritType> TxListSelectDlg::CreateCrit(const CName& name) {
    std::unique_ptr<TCritType> criteria(GetTCrit());
    if (!criteria) return nullptr;
    InitCrit(*criteria);
    criteria->name = name.GetRecNum();
    // Without a name there is nothing to pick from, not everything.
    if (!name.IsValid()) criteria->flags |= TCritType::kNothing;
    return criteria;
}

bool TxListSelectDlg::HasAnyTxn(const CName& name) {
    const std::unique_ptr<TCritType> criteria = CreateCrit(name);
    TxListTag* lines = nullptr;
    CreateTxList(criteria.get(), nullptr, nullptr, nullptr, nullptr, 0, 0, &lines, nullptr);
    const bool hasAny = lines && lines->GetCount() > 0;
    CloseTxList(lines);
    return hasAny;
}

bool TxListSelectDlg::InitFoList(FormWinTag* window) {
    FOTxlDestroy(std::exchange(m_list, nullptr));
    m_window = window;
    if (!window) return false;
    std::vector<FOTxListColumn> columns;
    GetFOListColumnsForList(columns);
    m_list = FOTxlCreate(FormWinGetObjHandle(window, m_listObject), GetFOListStyleForList(), this,
                         &TxListProc, columns);
    return m_list != nullptr;
}

void TxListSelectDlg::RefreshList(FormEventType event, bool redraw) {
    FormObjTag* object = FormWinGetObjHandle(m_window, m_listObject);
    const std::unique_ptr<TCritType> criteria = CreateCrit(m_name);
    if (!m_list || !object || !criteria) return;
    FOTxlMsgHandler(m_list, object, event, int64_t(criteria.get()), 0);
    if (redraw) FormWinInvalObj(m_window, m_listObject, 1, 1);
}

int64_t TxListSelectDlg::TxListProc(FOTxlTag*, TxListTag*, TxListProcMsgTag message, int64_t, int64_t) {
    return message == kTxlTickedDeleted || message == kTxlTickedChanged;
}

// --- What was picked ---

uint32_t TxListSelectDlg::TransactionIn(int32_t row) const {
    return TargType(FOTxlGetRecNum(m_list, row), kFeatureLookOnly, 0, FOTxlGetView(m_list, row))
        .GetMasterRecNum();
}

int16_t TxListSelectDlg::GetSelectedCount() const {
    if (m_kind == kPickOne) return 1;
    int16_t count = 0;
    for (int32_t row = 0; m_list && row < FOTxlGetCount(m_list); ++row) count += FOTxlGetCheck(m_list, row);
    return count;
}

std::vector<uint32_t> TxListSelectDlg::PickedTransactions() const {
    if (!m_list) return {};
    std::vector<uint32_t> picked;
    const int32_t chosen = FOTxlGetChosenRow(m_list);
    for (int32_t row = 0; row < FOTxlGetCount(m_list); ++row) {
        const bool isPicked = m_kind == kPickOne ? row == chosen : FOTxlGetCheck(m_list, row);
        const uint32_t transaction = isPicked ? TransactionIn(row) : 0;
        if (transaction) picked.push_back(transaction);
    }
    return picked;
}

// A row that is only highlighted isn't picked, and who clicks OK would think it was.
bool TxListSelectDlg::IsAnyChosen() {
    constexpr int32_t kNothingTicked = 2912;
    if (!m_list || !FOTxlGetCount(m_list) || GetSelectedCount() || MayChooseNone()) return true;
    KXWarnMsgO(0, KX_HERE, kNothingTicked);
    return false;
}

// Noted all at once: while the caller works through them, others may change the list.
uint32_t TxListSelectDlg::GetFirstSelectedTxn() {
    m_picked = PickedTransactions();
    m_nextPicked = 0;
    return TxListSelectDlg::GetNextSelectedTxn();
}

uint32_t TxListSelectDlg::GetNextSelectedTxn() {
    if (!m_picked) return GetFirstSelectedTxn();
    return m_nextPicked < m_picked->size() ? (*m_picked)[m_nextPicked++] : 0;
}

// --- Events ---

int64_t TxListSelectDlg::TellList(FormEventType event, FormObjTag* object, int64_t d1, int64_t d2) {
    return m_list ? FOTxlMsgHandler(m_list, object, event, d1, d2) : 0;
}

int64_t TxListSelectDlg::FormProc(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t field,
                                  int64_t d1, int64_t d2) {
    auto* dialog = static_cast<TxListSelectDlg*>(FormWinGetDataHandle(window));
    if (!dialog) return 0;
    if (event == kFormCreate) return dialog->InitFoList(window), 0;
    return dialog->Serve(event, object, field, d1, d2);
}

int64_t TxListSelectDlg::Serve(FormEventType event, FormObjTag* object, int16_t field, int64_t d1,
                               int64_t d2) {
    const bool isList = field == m_listObject;
    switch (event) {
        case kFormValidateField:
            return !NeedsNoLock() && !OnValidateField(field, object, reinterpret_cast<void*>(d2),
                                                      d1 >> 16 != 0, (d1 & 0xFFFF) != 0);
        case kFormObjClick:
            return field == kObjOk && !IsAnyChosen() ? kClickHandled : kClickDefault;
        case kFormDestroy:
            return 0;
        case kFormDataChanged: {
            const int64_t answer = isList ? TellList(event, object, d1, d2) : 0;
            OnDataChanged(field);
            return answer;
        }
        case kFormListRowClick: {
            const int64_t answer = isList ? TellList(event, object, d1, d2) : 0;
            if (isList) OnFoListItemToggle(int32_t(d1));
            return answer;
        }
        case kFormListFill:
            if (isList) RefreshList(event, false);
            return 0;
        case kFormFirstSetup:
            return OnFirstTimeSetup(), 0;
        case kFormListOpen:
            return isList && !d1 ? kClickHandled : kClickDefault;  // who ticks fast doesn't mean OK, Enter does
        case kFormHelpTopic:
            return OnGetHapId(*reinterpret_cast<Util::TString*>(d1));
        case kFormHasStaticText:
            return OnFieldHasCustomStaticText(field);
        default:
            return isList ? TellList(event, object, d1, d2) : 0;
    }
}
