/*
 * A list record is held as a shared stored row plus, when needed, a private part with a changed
 * copy of that row, the locks and the last save result. Getters read through Values, which prefers
 * the changed copy; setters go through PutText and PutNumber, which create it. Saving and deleting
 * both end in Store, which locks, refreshes the list, checks and writes within one transaction.
 * The changed copy is given up after a successful commit, so a failed save can be corrected and
 * tried again.
 */
#include "host/books/recordelements/edlistelement.h"

#include <cstring>

#include "host/books/commonkit/datetype.h"
#include "host/books/commonkit/internallock.h"
#include "host/books/recordelements/edlist.h"
#include "host/books/recordelements/edlistlocks.h"
#include "host/books/recordelements/fixedvalues.h"
#include "host/books/recordelements/namelength.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/base/choices.h"
#include "host/ground/baseruntime/characters.h"
#include "host/ground/baseruntime/text.h"

namespace {

constexpr size_t kNameSize = 42;   // of a caller's buffer
constexpr int32_t kMaxLevels = 5;  // five names and their colons fill a qualified name

// A new record needs its list, every other one itself. Others who only use the record share it. While this
// program is writing, everybody waits for it, who has the lock too.
CompanyLock TakeLock(EdListTag* list, int32_t recNum, LockMode mode, LockReturnInfoType& info) {
    const uint16_t kind = uint16_t(list->Definition().number);
    // A new record has no number to lock yet, so it takes the lock of its whole list; a stored one
    // locks just itself.
    const LockedThing thing = recNum == kNewRecNum
                                  ? LockedThing{LockGroup::kList, kind}
                                  : LockedThing{LockGroup::kListRecord, kind, uint32_t(recNum)};
    const bool isWriting = CompanyFile::Current() && CompanyFile::Current()->IsWriting();
    return isWriting ? CompanyLock::Take(thing, mode, &info) : CInternalLock::Take(thing, mode, info);
}

}  // namespace

// What belongs to one object and never to its copies.
struct EdListOwnState {
    // Null while nothing is pending; NeedsToBeWritten and Values go by that.
    std::unique_ptr<EdListRow> changed;  // the row with the unsaved changes
    CompanyLock writeLock, internalLock;
    HRESULT saveResult = kOk;
    Choices choices;
};

CAbstractEdListElement::CAbstractEdListElement(EdListTag* list, int32_t recNum) : m_list(list) {
    if (recNum) SetRecNum(recNum);
}

CAbstractEdListElement::CAbstractEdListElement(const CAbstractEdListElement& other)
    : m_list(other.m_list), m_recNum(other.m_recNum), m_row(other.m_row) {}

CAbstractEdListElement& CAbstractEdListElement::operator=(const CAbstractEdListElement& other) {
    // Without this, assigning an object to itself would drop its locks and unsaved changes.
    if (this == &other) return *this;
    m_own.reset();
    m_recNum = other.m_recNum;
    m_row = other.m_row;
    return *this;
}

CAbstractEdListElement::~CAbstractEdListElement() = default;

// Made on first need, so that an object that is only read or copied carries no private part.
EdListOwnState& CAbstractEdListElement::Own() {
    if (!m_own) m_own = std::make_unique<EdListOwnState>();
    return *m_own;
}

// The first change of an empty object begins a new record.
EdListRow& CAbstractEdListElement::Change() {
    EdListOwnState& own = Own();
    if (!own.changed) {
        // Changes go into a copy because the stored row is shared with other objects. m_row stays
        // as it was and is what Write later compares the changes with.
        own.changed = std::make_unique<EdListRow>(m_row ? *m_row : EdListRow(m_list->Definition().fields));
    }
    if (m_recNum == 0) m_recNum = kNewRecNum;
    return *own.changed;
}

const EdListRow& CAbstractEdListElement::Values() const {
    if (m_own && m_own->changed) return *m_own->changed;
    return m_row ? *m_row : m_list->EmptyRow();
}

void CAbstractEdListElement::PutText(const EdListField& field, const char* text) {
    if (!text) text = "";
    // An equal value makes no change, except on an empty object: there even SetName("") must begin
    // a new record, so m_recNum is looked at first.
    if (m_recNum && std::strcmp(Values().Text(field), text) == 0) return;
    Change().texts[field.slot] = text;
}

void CAbstractEdListElement::PutNumber(const EdListField& field, int64_t number) {
    if (m_recNum && Values().Number(field) == number) return;
    Change().numbers[field.slot] = number;
}

Choices& CAbstractEdListElement::GetChoices() {
    return Own().choices;
}

void CAbstractEdListElement::PutBalance(const EdListField& field, const BalType& value) {
    // A balance without a figure is stored as kNoFigure, which keeps it apart from a figure of
    // zero.
    PutNumber(field, value.HasFigure() ? value.Figure() : EdListRow::kNoFigure);
}

HRESULT CAbstractEdListElement::Set(const EdListFields::Date& field, DateType32 date) {
    PutNumber(field, date.AsULong());
    return kOk;
}

DateType32 CAbstractEdListElement::Get(const EdListFields::Date& field) const {
    DateType32 date;
    date.Set(uint32_t(Values().Number(field)));
    return date;
}

void CAbstractEdListElement::SetRecNum(int32_t recNum) {
    // Locks and unsaved changes belong to the former record and go with it, even when the same
    // number is set again.
    m_own.reset();
    m_row = m_list->Row(recNum);
    // A number without a row leaves the object empty, except kNewRecNum, which never has a stored
    // row.
    m_recNum = m_row || recNum == kNewRecNum ? recNum : 0;
}

void CAbstractEdListElement::ShowRow(std::shared_ptr<const EdListRow> row) {
    m_own.reset();
    // The number is read before the row is moved away. The list is not asked, so a row that has
    // been deleted since can still be shown.
    m_recNum = row->recNum;
    m_row = std::move(row);
}

bool CAbstractEdListElement::operator==(const CAbstractEdListElement& other) const {
    return m_list == other.m_list && m_recNum == other.m_recNum;
}

int16_t CAbstractEdListElement::GetEdListType() const {
    return m_list->Definition().number;
}

bool CAbstractEdListElement::GetIsHidden() const {
    return Values().Number(m_list->Definition().fields.hidden) != 0;
}

// Another window or program may have deleted it since this object was made.
bool CAbstractEdListElement::GetDeleted() const {
    // Asks the list and not m_row, which goes on holding the old values after a deletion.
    return IsLegalRecNum(m_recNum) && !m_list->Row(m_recNum);
}

const char* CAbstractEdListElement::GetName(char* buffer, int32_t) const {
    const char* name = Values().Text(m_list->Definition().fields.name);
    if (!buffer) return name;
    Util::CopyText(buffer, kNameSize, name);
    return buffer;
}

HRESULT CAbstractEdListElement::SetName(const char* name, CBFunctor0) {
    std::string whole = name ? name : "";
    // Trimming works on the characters in place and leaves the length of the string as it was, so
    // the result is read through c_str up to its new end.
    Util::TrimLeft(whole.data());
    Util::TrimRight(whole.data());
    PutText(m_list->Definition().fields.name, FirstCharacters(whole.c_str(), kNameCharacters).c_str());
    return kOk;
}

Util::TString CAbstractEdListElement::GetQualifiedName() const {
    std::string name = GetName();
    // Climbs from parent to parent and puts each name in front: "Kitchen" below "Ann Abbott"
    // becomes "Ann Abbott:Kitchen". It ends at the first number without a row, which 0 is at the
    // top.
    for (int32_t parent = GetParentRecNum(); auto row = m_list->Row(parent);) {
        name = std::string(row->Text(m_list->Definition().fields.name)) + ":" + name;
        parent = int32_t(row->Number(m_list->Definition().fields.parent));
    }
    return Util::TString(name.c_str());
}

HRESULT CAbstractEdListElement::SetQualifiedName(const char* name) {
    std::string whole = name ? name : "";
    // The last colon divides: "A:B:C" looks for the parent "A:B" and keeps "C" as the name. When
    // there is no such parent, the whole text becomes the name at the top, and CheckData later
    // refuses it for its colon.
    size_t colon = whole.rfind(':');
    int32_t parent = colon == std::string::npos ? 0 : m_list->FindByName(whole.substr(0, colon).c_str());
    SetParentRecNum(parent);
    return SetName(parent ? whole.c_str() + colon + 1 : whole.c_str());
}

bool CAbstractEdListElement::StringToItem(const char* text, int32_t, int32_t) {
    SetRecNum(m_list->FindByName(text));
    return IsValid();
}

int32_t CAbstractEdListElement::GetParentRecNum() const {
    return int32_t(Values().Number(m_list->Definition().fields.parent));
}

HRESULT CAbstractEdListElement::SetParentRecNum(int32_t parent) {
    PutNumber(m_list->Definition().fields.parent, parent);
    return kOk;
}

HRESULT CAbstractEdListElement::SetIsHidden(bool hidden) {
    PutNumber(m_list->Definition().fields.hidden, hidden);
    return kOk;
}

bool CAbstractEdListElement::HasAParent() const {
    return GetParentRecNum() != 0;
}

int32_t CAbstractEdListElement::GetSubLevel() const {
    int32_t level = 0;
    // Counts the parents that have a row. The first step uses the unsaved parent, the others go by
    // stored rows.
    for (auto row = m_list->Row(GetParentRecNum()); row;
         row = m_list->Row(int32_t(row->Number(m_list->Definition().fields.parent)))) {
        ++level;
    }
    return level;
}

bool CAbstractEdListElement::IsDescendant(const CAbstractEdListElement& ancestor) const {
    if (ancestor.IsNotValid() || ancestor.m_list != m_list) return false;
    // Begins with the unsaved parent and goes on through stored rows. That lets CheckData find a
    // circle before it is saved: if A is put below B and B is stored below A, the way from A leads
    // over B to A.
    for (int32_t parent = GetParentRecNum(); parent;) {
        if (parent == ancestor.m_recNum) return true;
        auto row = m_list->Row(parent);
        parent = row ? int32_t(row->Number(m_list->Definition().fields.parent)) : 0;
    }
    return false;
}

int16_t CAbstractEdListElement::GetView() const {
    return m_list->ViewOf(Values());
}
int32_t CAbstractEdListElement::GetViewOffset() const {
    return m_list->ViewOffset(m_recNum);
}
int32_t CAbstractEdListElement::GetIndexPosition() const {
    return m_list->Position(m_recNum);
}

// Locks

bool CAbstractEdListElement::AcquireWriteLock(LockReturnInfoType* info) {
    LockReturnInfoType own;
    if (!info) info = &own;
    // A new record is granted without a lock here; Store takes the lock of the list when it saves.
    if (IsWriteLocked() || m_recNum == kNewRecNum) {
        info->state = kLockGranted;
        return true;
    }
    auto lock = TakeLock(m_list, m_recNum, LockMode::kExclusive, *info);
    if (!lock) return false;
    // Refreshed only once the lock is held, so that no other program can change the record between
    // reading and locking.
    m_list->Refresh();
    auto stored = m_list->Row(m_recNum);
    if (!stored) {
        info->state = kLockDeleted;
        return false;
    }
    bool isOutdated = stored != m_row;
    // The newer row is taken over even when the answer is kLockChanged. The caller can show the
    // new values and ask again, which succeeds unless the record has changed once more.
    m_row = stored;
    if (isOutdated && stored->changedElsewhere) {
        info->state = kLockChanged;
        return false;
    }
    Own().writeLock = std::move(lock);
    return true;
}

bool CAbstractEdListElement::IsWriteLocked() const {
    return m_own && bool(m_own->writeLock);
}
void CAbstractEdListElement::ReleaseWriteLock() {
    if (m_own) m_own->writeLock.Release();
}

EdListWriteLock* CAbstractEdListElement::CopyWriteLock() const {
    // The caller owns the returned object and must delete it.
    return IsWriteLocked() ? new EdListWriteLock(m_recNum, m_own->writeLock) : nullptr;
}

bool CAbstractEdListElement::AcquireInternalLock(LockReturnInfoType* info) {
    LockReturnInfoType own;
    if (!info) info = &own;
    // Empty and new records count as granted, although no lock is held and IsInternalLocked stays
    // false.
    if (IsInternalLocked() || !IsLegalRecNum(m_recNum)) {
        info->state = kLockGranted;
        return true;
    }
    auto lock = TakeLock(m_list, m_recNum, LockMode::kShared, *info);
    if (!lock) return false;
    // Looked up after the lock is held: deleting needs the exclusive lock on the same record, so
    // from here on no other program can delete it.
    if (m_list->IsDeletedNow(m_recNum)) {
        info->state = kLockDeleted;
        return false;
    }
    Own().internalLock = std::move(lock);
    return true;
}

bool CAbstractEdListElement::IsInternalLocked() const {
    return m_own && bool(m_own->internalLock);
}
void CAbstractEdListElement::ReleaseInternalLock() {
    if (m_own) m_own->internalLock.Release();
}
void CAbstractEdListElement::ReleaseAllLocks() {
    ReleaseWriteLock();
    ReleaseInternalLock();
}

// Saving

HRESULT CAbstractEdListElement::SetDataBeforeValidate() {
    return kOk;
}

HRESULT CAbstractEdListElement::CheckData() const {
    const EdListDefinition& list = m_list->Definition();
    const char* name = GetName();
    if (!*name) return kErrElementUnnamed;
    if (std::strchr(name, ':')) return kErrElementNameIllegal;
    // Names need to differ only below the same parent. The record may find itself, which is no
    // conflict; a new one has kNewRecNum and so matches no stored number.
    int32_t namesake = m_list->FindChild(GetParentRecNum(), name);
    if (namesake && namesake != m_recNum) return kErrElementNameTaken;
    if (list.barcode) {
        int32_t owner = m_list->FindByBarcode(Values().Text(*list.barcode));
        if (owner && owner != m_recNum) return kErrElementBarcodeTaken;
    }
    if (int32_t parent = GetParentRecNum()) {
        auto row = m_list->Row(parent);
        // In lists with types a child must have the type of its parent; a parent that has been
        // deleted meanwhile has no row and is refused as well.
        bool isSameKind = row && (!list.type || row->Number(*list.type) == Values().Number(*list.type));
        // Levels count from 0, so the fifth name is at level 4 and still allowed; a record put
        // below it would be at level 5 and is refused.
        if (!isSameKind || IsDescendant(*this) || GetSubLevel() >= kMaxLevels)
            return kErrElementParentIllegal;
    }
    return ChangesFixedValue(*this) ? kErrElementFixed : kOk;
}

bool CAbstractEdListElement::NeedsToBeWritten() const {
    return m_own && m_own->changed;
}

void CAbstractEdListElement::ClearNeedsToBeWritten() {
    if (!NeedsToBeWritten()) return;
    m_own->changed.reset();
    m_own->choices.Clear();
    // A new record consisted of nothing but its changes, so the object is empty again. Locks are
    // kept.
    if (IsNew()) m_recNum = 0;
}

HRESULT CAbstractEdListElement::GetSaveResult() const {
    return m_own ? m_own->saveResult : kOk;
}

bool CAbstractEdListElement::Save(FormWinTag*, int32_t, void* data) {
    // With nothing pending there is nothing to write: a stored record answers true, an empty
    // object false.
    return NeedsToBeWritten() ? StoreChanges(data, {}) : IsLegalRecNum(m_recNum);
}

bool CAbstractEdListElement::SaveWithRows(const std::function<bool()>& storeRows, void* data) {
    // Makes a changed row even when no field differs, since Store reads it and would otherwise
    // have none.
    Change();
    return StoreChanges(data, storeRows);
}

bool CAbstractEdListElement::StoreChanges(void* data, const std::function<bool()>& storeRows) {
    HRESULT result = Store(data, storeRows);
    Own().saveResult = result;
    return SUCCEEDED(result);
}

bool CAbstractEdListElement::Delete() {
    if (!IsLegalRecNum(m_recNum)) return false;
    // Earlier unsaved changes are dropped, so that a deletion does not store them too. The deleted
    // mark then goes through Save, where Store sees it and calls CheckDeletion in place of
    // CheckData.
    ClearNeedsToBeWritten();
    PutNumber(m_list->Definition().fields.deleted, true);
    bool isDeleted = Save();
    // Takes the mark back, so that the object shows the stored record again and a later Save does
    // not delete it.
    if (!isDeleted) ClearNeedsToBeWritten();
    return isDeleted;
}

HRESULT CAbstractEdListElement::CheckDeletion() const {
    return EdListElementIsUsed(*this) ? kErrElementUsed : kOk;
}

bool CAbstractEdListElement::WriteToDisk(int32_t) {
    return Save();
}

HRESULT CAbstractEdListElement::Store(void* data, const std::function<bool()>& storeRows) {
    SetName(GetName());  // a window may have put it in as it was typed
    // Runs before the checks, so that they see the completed fields.
    HRESULT result = SetDataBeforeValidate();
    if (FAILED(result)) return result;

    // What the caller holds already is only counted.
    LockReturnInfoType info;
    // Held until this function returns; a write lock that the object already has stays beyond
    // that.
    CompanyLock lock = TakeLock(m_list, m_recNum, LockMode::kExclusive, info);
    if (!lock) return kErrElementNotLocked;

    WriteTransaction save;
    // Needs the lock and the transaction first: the checks below then judge by the latest rows,
    // and Write follows in the same transaction.
    m_list->Refresh();  // names that other programs took meanwhile
    bool isDeletion = m_own->changed->Number(m_list->Definition().fields.deleted) != 0;
    result = isDeletion ? CheckDeletion() : CheckData();
    // Write has not run at this point, so the commit stores no change of this record. If even that
    // commit fails, its error takes the place of the result of the check.
    if (FAILED(result)) return save.Commit() ? result : kErrElementNotStored;

    const int32_t before = m_recNum;
    auto row = m_list->Write(m_recNum, m_row.get(), *m_own->changed);
    // A new record gets its number from Write. It must be set before StoreData and storeRows,
    // which may store rows under that number.
    if (row) m_recNum = row->recNum;
    if (!row || !StoreData(data) || (storeRows && !storeRows()) || !save.Commit()) {
        // The number goes back to what it was, kNewRecNum for a new record, and the changed row is
        // kept, so the next Save starts from the same state.
        m_recNum = before;
        return kErrElementNotStored;
    }
    // Taken over only after the commit, since until then the row might still not be stored.
    m_row = row;
    m_own->changed.reset();
    m_own->choices.Clear();
    return kOk;
}
