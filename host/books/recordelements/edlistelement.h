#pragma once
// The base of every record of the company's lists: accounts, names, items, classes, templates. An object is a
// small value. Copies are the same record and share its stored values, so that a copy costs nothing; locks
// and unsaved changes belong to one object and never to its copies. An empty object answers empty texts and
// values, never null.
//
//   CClass sales(5);
//   if (sales.AcquireWriteLock(&info)) {
//       sales.SetName("Wholesale");
//       sales.Save();                  stores, then tells every window
//   }
//
// The first setter on an empty object makes it a new record, which has its number only after Save.

#include <functional>
#include <memory>

#include "host/books/recordelements/edlistfields.h"
#include "host/ground/base/functors.h"
#include "host/ground/base/ids.h"
#include "host/ground/base/lockinfo.h"
#include "host/ground/base/system.h"

class Choices;
class DateType32;
class EdListTag;
class EdListWriteLock;
struct EdListOwnState;
struct FormWinTag;

constexpr int32_t kNewRecNum = 0x7FFFFFFE;  // being made, not saved yet

// Why a record is not saved or deleted.
constexpr HRESULT kErrElementUnnamed = HRESULT(0x80046001);
constexpr HRESULT kErrElementNameTaken = HRESULT(0x80046002);
constexpr HRESULT kErrElementNameIllegal = HRESULT(0x80046003);    // has a colon, which separates two names
constexpr HRESULT kErrElementParentIllegal = HRESULT(0x80046004);  // below itself, of another kind, too deep
constexpr HRESULT kErrElementNotLocked = HRESULT(0x80046005);      // someone else is changing it
constexpr HRESULT kErrElementNotStored = HRESULT(0x80046006);      // the company file refused
constexpr HRESULT kErrElementFixed = HRESULT(0x80046007);          // a value that is fixed by its use
constexpr HRESULT kErrElementNoCode = HRESULT(0x80046008);         // a currency needs one
constexpr HRESULT kErrElementUsed = HRESULT(0x80046009);
constexpr HRESULT kErrElementNoFigure = HRESULT(0x8004600A);   // a unit must say how many base units it has
constexpr HRESULT kErrElementNoAccount = HRESULT(0x8004600B);  // an item must say where it is posted
constexpr HRESULT kErrElementBarcodeTaken = HRESULT(0x8004600C);
constexpr HRESULT kErrElementNoReduction = HRESULT(0x80046020);  // a price rule takes something off
constexpr HRESULT kErrElementEndsBeforeStart = HRESULT(0x80046021);
constexpr HRESULT kErrElementNoRoom = HRESULT(0x8004600D);  // there are as many as can be

class CAbstractEdListElement {
  public:
    CAbstractEdListElement(const CAbstractEdListElement& other);
    CAbstractEdListElement& operator=(const CAbstractEdListElement& other);
    virtual ~CAbstractEdListElement();  // gives back the locks

    // Identity
    int32_t GetRecNum() const { return m_recNum; }
    void SetRecNum(int32_t recNum);                      // reads that record afresh, 0 empties
    void ShowRow(std::shared_ptr<const EdListRow> row);  // as it was stored, also when it is deleted by now
    bool IsValid() const { return m_recNum != 0; }
    bool IsNotValid() const { return m_recNum == 0; }
    bool IsNew() const { return m_recNum == kNewRecNum; }
    static bool IsLegalRecNum(int32_t recNum) { return recNum >= 1 && recNum < kNewRecNum; }
    bool operator==(const CAbstractEdListElement& other) const;
    EdListTag* GetList() const { return m_list; }
    int16_t GetEdListType() const;
    bool GetIsHidden() const;
    bool GetDeleted() const;

    // Name and place. Texts stay valid while the object is not changed.
    const char* GetName(char* buffer = nullptr, int32_t form = 0) const;  // buffer: 42 bytes
    HRESULT SetName(const char* name, CBFunctor0 except = CBFunctor0());
    virtual Util::TString GetQualifiedName() const;  // "Parent:Child"
    HRESULT SetQualifiedName(const char* name);      // puts it below its parent, when there is such a one
    bool StringToItem(const char* text, int32_t searchMode = 0, int32_t zero = 0);  // plain or qualified name
    bool HasAParent() const;
    int32_t GetSubLevel() const;  // 0 top
    bool IsDescendant(const CAbstractEdListElement& ancestor) const;
    int16_t GetView() const;           // type + 1
    int32_t GetViewOffset() const;     // place within its view, parents before children; negative: not listed
    int32_t GetIndexPosition() const;  // place in the whole list
    int32_t GetParentRecNum() const;   // 0 top
    // As the window of the list shows it.
    virtual BalType GetListBalance() const { return refBalEmptyDollar(); }
    HRESULT SetParentRecNum(int32_t parent);
    HRESULT SetIsHidden(bool hidden);

    // Locks
    bool AcquireWriteLock(LockReturnInfoType* info);
    bool IsWriteLocked() const;
    void ReleaseWriteLock();
    EdListWriteLock* CopyWriteLock() const;  // a second owner of the held lock; null without one
    bool AcquireInternalLock(LockReturnInfoType* info = nullptr);  // an empty object: granted, nothing locked
    bool IsInternalLocked() const;
    void ReleaseInternalLock();
    void ReleaseAllLocks();

    // Saving
    virtual HRESULT SetDataBeforeValidate();  // completes dependent fields; negative: do not save
    virtual HRESULT CheckData() const;        // one of the codes above, or 0
    virtual HRESULT CheckDeletion() const;
    // `data` is what the record type stores besides its fields.
    bool Save(FormWinTag* window = nullptr, int32_t flags = 0, void* data = nullptr);
    // Stores rows of the record that stand in tables of their own, too: together or not at all. They are a
    // change of the record, also when none of its fields has another value.
    bool SaveWithRows(const std::function<bool()>& storeRows, void* data = nullptr);
    bool WriteToDisk(int32_t flags);
    void ClearNeedsToBeWritten();  // drops the pending change
    bool NeedsToBeWritten() const;
    HRESULT GetSaveResult() const;  // why the last Save or Delete answered false
    bool Delete();                  // a record that nothing uses

    // Any stored field, for windows that show a record by its table.
    const EdListRow& Values() const;  // with the unsaved changes
    void PutText(const EdListField& field, const char* text);
    void PutNumber(const EdListField& field, int64_t number);
    void PutBalance(const EdListField& field, const BalType& value);
    // Those that somebody has chosen since it was read or saved, by their columns.
    Choices& GetChoices();

  protected:
    CAbstractEdListElement(EdListTag* list, int32_t recNum);

    const char* Get(const EdListFields::Text& field) const { return Values().Text(field); }
    int32_t Get(const EdListFields::Number& field) const { return int32_t(Values().Number(field)); }
    int32_t Get(const EdListFields::Record& field) const { return int32_t(Values().Number(field)); }
    bool Get(const EdListFields::Flag& field) const { return Values().Number(field) != 0; }
    DateType32 Get(const EdListFields::Date& field) const;
    template <EdListValue Kind>
    BalType Get(const EdListFieldOf<Kind>& field) const {
        return Values().Balance(field);
    }

    HRESULT Set(const EdListFields::Text& field, const char* text) { return PutText(field, text), kOk; }
    HRESULT Set(const EdListFields::Date& field, DateType32 date);
    HRESULT Set(const EdListField& field, const BalType& value) { return PutBalance(field, value), kOk; }
    template <class T>
    requires(std::is_integral_v<T> || std::is_enum_v<T>) HRESULT Set(const EdListField& field, T number) {
        return PutNumber(field, int64_t(number)), kOk;
    }

    // In the database transaction of each save and deletion, when the record has its number. False: nothing
    // is stored.
    virtual bool StoreData(void*) { return true; }

  private:
    EdListOwnState& Own();
    EdListRow& Change();
    bool StoreChanges(void* data, const std::function<bool()>& storeRows);
    HRESULT Store(void* data, const std::function<bool()>& storeRows);

    EdListTag* m_list;
    int32_t m_recNum = 0;
    std::shared_ptr<const EdListRow> m_row;  // as stored; null for an empty or new record
    std::unique_ptr<EdListOwnState> m_own;   // locks and unsaved changes
};
