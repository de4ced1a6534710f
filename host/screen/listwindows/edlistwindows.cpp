/*
 * Runs the window in which a record of any list is made or edited, and the questions asked before
 * an unknown name is added or a record deleted. A new record first goes through Begin, which gives
 * it name, parent and type; it is then saved by its name alone or shown in a RecordWindow. The
 * form's events arrive in Answer, which shares them between the fields and the news of other
 * users' changes, and saving ends in Store. The record itself keeps the reason for a failed save,
 * and the messages are chosen from that.
 */
#include "host/screen/listwindows/edlistwindows.h"

#include <algorithm>
#include <utility>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/balances.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/payitem.h"
#include "host/books/commonkit/locks.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/recordelements/edlistnotify.h"
#include "host/books/recordelements/unsaveduse.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/listwindows/recordbinder.h"
#include "host/screen/listwindows/recordfields.h"
#include "host/screen/listwindows/recordnews.h"
#include "host/screen/screenengine/barcodereader.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/multiusermessages.h"

namespace {

constexpr int16_t kFirstLayout = 5000;  // a list's layout has the number of the list on top of this
constexpr int16_t kTexts = 2095;
constexpr int32_t kNoType = -1;
// Entries of the text resource kTexts, so a number here must change together with that resource.
// The table of refusals below names further entries by bare number.
enum TextNumber : int16_t {
    kTextNotFoundTitle = 1,
    kTextAddOrSetUp = 2,
    kTextSetUp = 3,
    kCaptionQuickAdd = 4,
    kCaptionSetUp = 5,
    kCaptionCancel = 6,
    kTitleNew = 7,
    kTitleEdit = 8,
    kTitleDelete = 9,
    kTextDelete = 10,
    kTextAddedMeanwhile = 25,
    kTextNotStored = 26,
    kTextInUse = 29,
    kTextInUnsavedUse = 35,
    kTextDeleteWithLines = 36,
    kTextInactiveNamesake = 37,
};

constexpr struct {
    HRESULT result;
    int16_t text;
} kRefusals[] = {
    {kErrElementUnnamed, 21},
    {kErrElementNameTaken, 22},
    {kErrElementNameIllegal, 23},
    {kErrPayItemAccount, 60},
    {kErrPayItemAgency, 61},
    {kErrElementParentIllegal, 24},
    {kErrElementNotStored, kTextNotStored},
    {kErrElementFixed, 27},
    {kErrElementNoCode, 28},
    {kErrElementUsed, kTextInUse},
    {kErrElementNoFigure, 30},
    {kErrElementNoAccount, 31},
    {kErrElementBarcodeTaken, 32},
    {kErrElementNoRoom, 33},
    {kErrElementNoReduction, 47},
    {kErrElementEndsBeforeStart, 48},
};

// In the texts %1 is the shortened name, %2 the list's word for one record and %3 the reason why
// the company file could not be written. A text may leave out those it doesn't need.
Util::TString RecordText(int16_t entry, const CAbstractEdListElement& record, const char* name) {
    Util::TString text = HostText(kTexts, entry);
    text.FormatParams(text, Util::Excerpt(name).c_str(), record.GetList()->Definition().single,
                      CompanyFile::WhyNotStored());
    return text;
}

// Who is saving something that stands on the record, if it is still so.
Util::TString HolderOf(const CAbstractEdListElement& record) {
    LockReturnInfoType info;
    const auto kind = uint16_t(record.GetEdListType());
    // A new record has no number to lock yet, so what stands in its way is the lock on the whole
    // list; a stored one has a lock of its own.
    const LockedThing thing{record.IsNew() ? LockGroup::kList : LockGroup::kListRecord, kind,
                            record.IsNew() ? 0 : uint32_t(record.GetRecNum())};
    // The lock is tried again merely to learn who has it. If it is granted this time, the holder
    // has finished meanwhile and can no longer be named.
    return CompanyLock::Take(thing, LockMode::kExclusive, &info) ? "Someone else" : WhoHasTheLock(info);
}

void TellRefused(const CAbstractEdListElement& record) {
    // This result has no row in kRefusals, because its message names the other user instead of
    // taking a fixed text.
    if (record.GetSaveResult() == kErrElementNotLocked)
        return MU_EdListInUseMsg(HolderOf(record), record.GetEdListType()).ShowMessage();
    // A result without a row here brings up no message, so a new kind of refusal needs one.
    for (const auto& row : kRefusals) {
        if (row.result != record.GetSaveResult()) continue;
        KXWarnMsgO(0, KX_HERE, RecordText(row.text, record, record.GetName()));
    }
}

// One window for the records of every list. Which fields it shows stands in the layout of the list.
class RecordWindow {
  public:
    // Whether the record is new is settled once, from its number, and stays settled after saving.
    // A name that has no namesake at this moment is remembered, so that TellNotSaved can recognise
    // one added by somebody else in the meantime.
    explicit RecordWindow(CAbstractEdListElement& record, void* data = nullptr, bool* wantsNext = nullptr)
        : m_record(record),
          m_data(data),
          m_wantsNext(wantsNext),
          m_isNew(!record.IsLegalRecNum(record.GetRecNum())) {
        if (m_isNew && !FindNamesake()) m_missing = record.GetName();
    }

    int16_t WholeLayout() const { return int16_t(kFirstLayout + m_record.GetEdListType()); }
    bool Run(HWND owner) { return Run(owner, WholeLayout()); }
    bool Run(HWND owner, int16_t layout) {
        // Comes back when the window is closed, which is why m_isSaved can be read right after it.
        FormWinCreate(GetKXWinInstance(), layout, &Procedure, nullptr, owner, this, 1, nullptr,
                      m_fields.ListEntries(layout, &TableProcedure));
        // The record belongs to the caller and still holds what was typed. Without this it would
        // go on counting as one that has to be written.
        if (!m_isSaved) m_record.ClearNeedsToBeWritten();
        return m_isSaved;
    }

  private:
    void SetUp(FormWinTag* window) {
        // A window that shows just a part of the record, on a layout of its own, keeps the title
        // it has there.
        if (window->layout == WholeLayout())
            FormWinSetTitle(window, RecordText(m_isNew ? kTitleNew : kTitleEdit, m_record, ""));
        TellBalance(window);
        m_fields.SetUp(window);
    }

    // Who has a balance stays in the lists though he is made inactive, and here one sees why.
    void TellBalance(FormWinTag* window) {
        constexpr int16_t kBalance = 60;
        if (m_isNew || m_record.GetEdListType() != kNameList) return;
        // Whatever stands below the name counts too. The sign is dropped for display, and a
        // balance of zero shows no text at all.
        const BalType balance = BalanceWithDescendants(BalanceOf::kName, m_record);
        if (balance.Figure() != 0)
            FormWinSetObjTitle(window, kBalance, Util::TString("Balance ") + Money2Str(BalAbs(balance)));
    }

    // The type of an account decides how each year counts what was posted to it, a closed one too.
    bool MayChangeItsType() const {
        if (m_isNew || m_record.GetList() != GetAccntListPtr()) return true;
        // The account is read afresh by its number and compared with the edited one; as long as
        // the type is the same, no posting needs to be looked at.
        if (CAccnt(m_record.GetRecNum()).GetView() == m_record.GetView()) return true;
        // The earliest posted line decides. With lines in March 2019 and May 2021, permission is
        // asked for the day in March; with none, coalesce gives 0 instead of null.
        Sql first("SELECT coalesce(min(date), 0) FROM line WHERE account = ? AND posted");
        DateType32 date;
        if (first.With(m_record.GetRecNum()).Next()) date.Set(uint32_t(first.Int(0)));
        return SUCCEEDED(PasswordDateTransAvailable(0, date, date));
    }

    // Looks just among the records below the same parent, so two customers may each have a job
    // called Patio. The answer is 0 when there is none.
    int32_t FindNamesake() const {
        return m_record.GetList()->FindChild(m_record.GetParentRecNum(), m_record.GetName());
    }

    // Whoever typed a missing name somewhere, and found that another had just added it, wants that one. One
    // that is inactive stands in no list that he sees.
    void TellNotSaved() const {
        if (m_record.GetSaveResult() != kErrElementNameTaken) return TellRefused(m_record);
        // Fetched after the test above, because a namesake is sure to be the matter just when the
        // name was refused as taken.
        const std::unique_ptr<CAbstractEdListElement> namesake(
            EdListInstantiateClass(m_record.GetList(), FindNamesake()));
        // Holds when the name was in no list as the window opened and the user has not changed it
        // since. If he typed another name that is taken, he gets the ordinary refusal, unless its
        // owner is inactive.
        const bool isThereNow = !m_missing.empty() && m_missing == m_record.GetName();
        if (!isThereNow && !namesake->GetIsHidden()) return TellRefused(m_record);
        KXWarnMsgO(0, KX_HERE,
                   RecordText(isThereNow ? kTextAddedMeanwhile : kTextInactiveNamesake, m_record,
                              m_record.GetName()));
    }

    bool Save(FormWinTag* window) {
        // Required fields are looked for in a new record that has a name. One without a name goes
        // on to the record's own checks, so that the name is complained about first.
        const FormObjTag* missing = m_isNew && *m_record.GetName() ? m_fields.FindMissing(window) : nullptr;
        if (missing) {
            // The layout of the field itself says, under "asks", which text demands it.
            FormWinWarnMsg(GetKXWinInstance(), window, missing->id, kTexts,
                           int16_t(missing->look->Number("asks")));
            return false;
        }
        if (!MayChangeItsType()) return false;
        // Must come before Store: values left in fields of a type chosen earlier would otherwise
        // be stored with the record.
        m_fields.ForgetThoseOfOtherTypes();
        // Saving raises news about this very record. Ignore keeps the window from taking it for
        // another user's change.
        m_isSaved = m_news.Ignore([&] { return Store(window); });
        m_isSaved ? m_fields.TakeUpTableNews() : TellNotSaved();
        // After the message, the cursor goes to the name if that was the trouble, so it can be
        // typed anew at once.
        if (!m_isSaved && IsNameRefused()) FormMgrSelectObj(window->manager, m_fields.Name(), 0, 2);
        return m_isSaved;
    }

    bool IsNameRefused() const {
        constexpr HRESULT kOfNames[] = {kErrElementUnnamed, kErrElementNameTaken, kErrElementNameIllegal};
        return std::ranges::count(kOfNames, m_record.GetSaveResult()) > 0;
    }

    // Without changes in its tables the record is saved alone. Otherwise StoreTables is handed to
    // the record's save, which calls it for the rows, and its result counts towards the success of
    // the whole.
    bool Store(FormWinTag* window) {
        if (!m_fields.HaveTablesChanged()) return m_record.Save(window, 0, m_data);
        return m_record.SaveWithRows([&] { return m_fields.StoreTables(); }, m_data);
    }

    // Alt+N is New in the list, and for whoever is still in the record before: that one is saved first.
    bool GoOnWithNext(FormWinTag* window) {
        // A new record that nobody has touched needs no saving and is itself the next one. The key
        // still counts as used.
        const bool isBlank = m_isNew && !m_isTouched;
        if (!m_wantsNext || isBlank) return true;
        // The click runs the whole save before it returns. If that is refused, the window stays
        // open, m_isClosed is still false and the list isn't told to go on.
        FormWinObjClick(window, kObjOk);
        *m_wantsNext = m_isClosed;
        return true;
    }

    int64_t Answer(FormWinTag* window, FormEventType event, FormObjTag* object, int64_t d1, int64_t d2) {
        switch (event) {
            case kFormCreate:
                // A new record isn't in the file yet, so nobody else can change it and there is
                // nothing to watch.
                if (!m_isNew) m_news.Watch(window);
                SetUp(window);
                return 0;
            case kFormFirstObj:
                return m_fields.First();
            case kFormIsEditable:
                // Asked when the user is about to type, which makes this the first sign that he
                // has touched the record. The latest news is fetched before he starts, and a
                // nonzero answer forbids typing: a record deleted meanwhile can't be edited.
                m_isTouched = true;
                m_news.Fetch();
                return m_record.GetDeleted();
            case kFormIsDirty:
                // Changes in the tables are asked for first, since the record's own flag doesn't
                // cover them. A new record counts as changed until it is saved, even if nothing
                // was typed.
                if (m_fields.HaveTablesChanged()) return true;
                return m_isNew ? !m_isSaved : m_record.NeedsToBeWritten();
            case kFormObjLeft:
                m_fields.NoteTyped(*object);
                return 0;
            case kFormDataChanged:
                // The news takes note of the typed field before the fields act on it, as that may
                // change others in turn. Telling is put off until both are through.
                m_news.TakeUpTyped(object);
                m_fields.TakeUpChange(window, *object);
                m_news.TellLater();
                return 0;
            case kFormPreLockValidate:
                // The last chance to hear of another user's change before the record is locked.
                // What Tell answers decides whether the form goes on.
                m_news.Fetch();
                return m_news.Tell();
            case kFormKey:
                // For any other key the answer is 0, and the form treats it as usual.
                return *reinterpret_cast<KeyEvenInfoTag*>(d1)->key == kKeyAltN && GoOnWithNext(window);
            case kFormBarcode:
                m_fields.TakeBarcode(window, reinterpret_cast<const char*>(d1));
                return 1;
            case kFormCloseBox:
                FormWinValidateCurObj(window, 0);  // what is being typed counts as changed too
                return 0;
            case kFormQueryClose:
                if (!d2) return kGoAhead;
                // Typing and then Cancel leaves without recording; typing and then Escape answers
                // kNotAsked, since no click has set m_isCancelled. The exchange clears the flag,
                // so one click on Cancel counts for one attempt to close. An untouched record is
                // left without more ado.
                return m_isTouched && !std::exchange(m_isCancelled, false) ? kNotAsked
                                                                           : kLeaveWithoutRecording;
            case kFormObjClick:
                // Set anew by every click, so a click on anything else takes back an earlier
                // Cancel.
                m_isCancelled = object->id == kObjCancel;  // that is meant; Escape may not be
                m_fields.Click(window, *object);
                return 0;
            case kFormFieldRefused:
                TellAddressTooLong(HRESULT(d1));
                return 0;
            case kFormValidateField:
                m_news.NoteTyped(object);
                m_fields.NotePercentage(object, reinterpret_cast<const void*>(d2));
                return 0;
            case kFormSave:
                return !Save(window);
            case kFormClose:
                // GoOnWithNext reads this right after its click on OK to see whether the save went
                // through.
                m_isClosed = true;
                return 0;
            case kFormDestroy:
                // The news must let go of the window before it is gone.
                m_news.Watch(nullptr);
                return 0;
            default:
                return 0;
        }
    }

    // The form hands back the pointer that Run gave to FormWinCreate, and it leads to the object
    // whose window this is.
    static int64_t Procedure(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t, int64_t d1,
                             int64_t d2) {
        return static_cast<RecordWindow*>(FormWinGetRefCon(window))->Answer(window, event, object, d1, d2);
    }
    static int64_t TableProcedure(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
        auto* window = static_cast<RecordWindow*>(FormWinGetRefCon(FormWinGetHandleFromTable(table)));
        const int64_t answer = window->m_fields.AnswerTable(table, message, w, l);
        // Comes after the fields have dealt with the message, so that the new content of the cell
        // is already taken in.
        if (message == kTableCellChanged) window->m_news.TellLater();
        return answer;
    }

    CAbstractEdListElement& m_record;
    void* m_data;
    bool* m_wantsNext;  // null: there is no list to go on in
    const bool m_isNew;
    bool m_isSaved = false, m_isTouched = false, m_isCancelled = false, m_isClosed = false;
    std::string m_missing;  // the name that a new one was made for, because it was in no list
    // Built from m_record and m_isNew, and m_news in turn from m_fields, so these two must stay
    // last and in this order.
    RecordFields m_fields{m_record, m_isNew};
    RecordNews m_news{m_record, m_fields};
};

// A new record of the view's type; of a view that holds several, of the first. What an account counts as is
// never left to chance: its user chooses the type where nothing tells it.
void Begin(CAbstractEdListElement& record, int16_t view, const char* name,
           const CAbstractEdListElement* parent) {
    const EdListDefinition& list = record.GetList()->Definition();
    // The number 0 is what marks a record as new, also for the constructor of RecordWindow.
    record.SetRecNum(0);
    record.SetQualifiedName(name ? name : "");
    // Set after the qualified name, so a parent that was handed in wins over one found from the
    // name.
    if (parent) record.SetParentRecNum(parent->GetRecNum());
    int32_t type = 0;
    while (type < list.types && !record.GetList()->IsTypeIn(type, view)) ++type;
    if (!view && record.GetEdListType() == kAccntList) type = kNoType;
    // For a view that holds types 2 and 3 the loop stops at 2. If it holds none, the count runs up
    // to list.types, and 0 is put in instead; kNoType is below that limit and stays -1.
    if (list.type) record.PutNumber(*list.type, type < list.types ? type : 0);
    if (list.barcode) record.PutText(*list.barcode, FormBarcodes::TakeNewFormBarcode());
    if (list.begin) list.begin(record);
    if (list.readName) list.readName(record);
    record.SetDataBeforeValidate();
}

// The name alone is enough, and the field told the type.
bool CanBeQuickAdded(const CAbstractEdListElement& record, int16_t view) {
    const EdListDefinition& list = record.GetList()->Definition();
    // Views from 1 up to the number of types stand for a single type each. In a list of five
    // types, view 3 tells the type, while 0 and 6 leave it open.
    bool isTypeKnown = !list.type || (view >= 1 && view <= list.types);
    return isTypeKnown && !list.needsMoreThanName && SUCCEEDED(record.CheckData());
}

// One that is too long for the list is shown to the user as it would be.
bool HasWholeName(const CAbstractEdListElement& record, const char* typed) {
    std::string name = typed;
    // Trimming works inside the buffer and doesn't change the length of the std::string, so the
    // name is measured again through c_str below.
    Util::TrimRight(name.data());
    // The record holds the last part of a qualified name: typed "Brown:Patio" ends with "Patio"
    // and passes. A name that was cut at its end to fit no longer matches.
    return std::string_view(name.c_str()).ends_with(record.GetName());
}

// As jobs do below their customer.
bool MayStandBelowOthers(const CAbstractEdListElement& record) {
    const ResourceNode* layout =
        FindResource(GetKXWinInstance(), kResLayouts, kFirstLayout + record.GetEdListType());
    // The list's layout decides: there must be an object for the column "parent" that applies to
    // the record's type. Without a layout the answer is no.
    return layout && std::ranges::any_of(layout->children, [&](const ResourceNode& object) {
               return object.Text("column") == "parent" && IsOfTypes(record, object.Text("types"));
           });
}

// Of "Brown:Patio", Brown is made first when he isn't there yet, and goes again when nobody wants the patio.
bool SetUpTyped(CAbstractEdListElement& record, int16_t view, HWND owner, const std::string& name) {
    // The last colon counts. "Brown:House:Patio" is split into "Brown:House" and "Patio", and the
    // call for the part above splits off "Brown" in the same way.
    const size_t colon = name.rfind(':');
    // If Begin has already found a parent, or this kind of record can't have one, there is nothing
    // to make above it and one window is enough.
    if (colon == std::string::npos || record.HasAParent() || !MayStandBelowOthers(record))
        return RecordWindow(record).Run(owner);
    const std::string nameAbove = name.substr(0, colon);
    const std::unique_ptr<CAbstractEdListElement> above(EdListInstantiateClass(record.GetList(), 0));
    Begin(*above, view, nameAbove.c_str(), nullptr);
    const bool isQuick = CanBeQuickAdded(*above, view);
    // What can be added by its name alone is saved without a window; otherwise the user sets it up
    // first, and giving up there ends the whole attempt.
    if (!(isQuick ? above->Save() : SetUpTyped(*above, view, owner, nameAbove))) return false;
    record.SetName(name.c_str() + colon + 1);
    record.SetParentRecNum(above->GetRecNum());
    record.SetDataBeforeValidate();
    if (RecordWindow(record).Run(owner)) return true;
    // Just a parent that was made silently is taken back. One that the user set up in its own
    // window stays.
    if (isQuick) above->Delete();
    return false;
}

bool AskAndAdd(CAbstractEdListElement& record, int16_t view, HWND owner, const char* name,
               const CAbstractEdListElement* parent) {
    Begin(record, view, name, parent);
    const EdListTag& list = *record.GetList();
    const bool isNew = !list.FindByName(name);  // it may be there, and just not fit in the field
    MessageContextContainer ask(__FILE__, __LINE__, __func__);
    auto text = [&](int16_t entry) { return RecordText(entry, record, name); };
    bool isQuick = CanBeQuickAdded(record, view) && HasWholeName(record, name);
    std::vector<MsgText> buttons{text(kCaptionSetUp), text(kCaptionCancel)};
    // Goes in front, so the buttons are Quick Add, Set Up, Cancel, or without it Set Up, Cancel.
    if (isQuick) buttons.insert(buttons.begin(), text(kCaptionQuickAdd));
    size_t answer =
        size_t(ask.KXMSG_MessageO(GetKXWinInstance(), owner, kIconQuestion, kButtonsGiven, kTexts,
                                  kTextNotFoundTitle, text(isQuick ? kTextAddOrSetUp : kTextSetUp), buttons));
    // Cancel is last in both cases: answer 2 of three buttons, or answer 1 of two.
    if (answer + 1 >= buttons.size()) {
        // The caller's record must not look as if it had been added.
        record.SetRecNum(0);
        return false;
    }
    // Without the quick button, the one answer left here is 0, which is then Set Up.
    if (!isQuick || answer == 1) return SetUpTyped(record, view, owner, name);
    if (record.Save()) return true;
    // Somebody else has added the same one while this was asked: she is there, and that was wanted.
    const int32_t added = isNew ? list.FindByName(name) : 0;
    const auto row = list.Row(added);
    // The other user's record will do just if it belongs in the view the field asks for. A
    // namesake of another type ends in the refusal below.
    if (record.GetSaveResult() == kErrElementNameTaken && row && list.IsInView(*row, view))
        return record.SetRecNum(added), true;
    TellRefused(record);
    record.SetRecNum(0);
    return false;
}

}  // namespace

bool EdListSetupItem(CAbstractEdListElement& element, EdListTag*, int16_t view, HWND owner, const char* name,
                     void* data, const EdListAddNewMiscData&) {
    // Goes straight to the window without asking whether the name is to be added, and makes no
    // missing parent on the way.
    Begin(element, view, name, nullptr);
    return RecordWindow(element, data).Run(owner);
}

bool EdListEditPart(CAbstractEdListElement& element, int16_t layout, HWND owner) {
    return RecordWindow(element).Run(owner, layout);
}

bool EdListDoEdit(EdListTag* list, int16_t view, CAbstractEdListElement* element,
                  CAbstractEdListElement* parent, HWND owner, int32_t, int32_t, int32_t, const char* name) {
    // Null means that a new record is wanted. That one lives just for this call, so the caller
    // learns whether it was saved, but doesn't get the record.
    if (element) return RecordWindow(*element).Run(owner);
    std::unique_ptr<CAbstractEdListElement> added(EdListInstantiateClass(list, 0));
    Begin(*added, view, name, parent);
    return RecordWindow(*added).Run(owner);
}

bool EdListEditInList(EdListTag* list, int16_t view, CAbstractEdListElement* element, HWND owner,
                      bool& wantsNext) {
    // wantsNext is written when Alt+N is pressed in a record that isn't blank, and otherwise left
    // alone, so the caller must have set it to false.
    if (element) return RecordWindow(*element, nullptr, &wantsNext).Run(owner);
    std::unique_ptr<CAbstractEdListElement> added(EdListInstantiateClass(list, 0));
    Begin(*added, view, nullptr, nullptr);
    return RecordWindow(*added, nullptr, &wantsNext).Run(owner);
}

int32_t EdListMaybeAddNewItem(FormObjTag* field, EdListTag* list, int32_t, int16_t view, HWND owner,
                              const char* name, CAbstractEdListElement* parent, EdListAddNewMiscData&) {
    std::unique_ptr<CAbstractEdListElement> added(EdListInstantiateClass(list, 0));
    if (!AskAndAdd(*added, view, owner, name, parent)) return 0;
    // The field gets the full name with its parents, which may differ from what was typed. The
    // string has to live until the call below returns.
    Util::TString shown = added->GetQualifiedName();
    field->procedure(field, kObjMsgSetText, reinterpret_cast<int64_t>(shown.c_str()), 0);
    return 1;
}

int32_t EdListMaybeAddNewItem(CAbstractEdListElement& newElement, const char* name, HWND owner,
                              EdListAddNewMiscData&, int16_t view) {
    // On success newElement has the number of the added record, or of the same one that somebody
    // else was quicker to add; otherwise its number is 0.
    return AskAndAdd(newElement, view, owner, name, nullptr);
}

// Its lines leave the forms that nobody has saved.
static void TellItemOutOfUse(const CAbstractEdListElement& item) {
    CNotifyDataEdListElementForUI data;
    data.kind = kEdListItemOutOfUse;
    data.listType = kItemList;
    // The element is deleted by now, but its object still exists. The listeners get a pointer to
    // it that is good for the length of this call.
    data.element = &item;
    CNotify<CNotifyDataEdListElementForUI>::NotifyAll(&data);
}

bool EdListAskAndDelete(CAbstractEdListElement& element) {
    auto text = [&](int16_t entry) { return RecordText(entry, element, element.GetName()); };
    // Use in stored records rules out deletion, so it is checked before the open forms are
    // searched. Other results are left to Delete, whose refusal is told below.
    if (element.CheckDeletion() == kErrElementUsed) {
        KXWarnMsgO(0, KX_HERE, text(kTextInUse));
        return false;
    }
    const UnsavedPlaces places = FindUnsavedUse(element);
    // Differs from text in its %2, which here lists the places where the record stands unsaved.
    auto withPlaces = [&](int16_t entry) {
        Util::TString sentence = HostText(kTexts, entry);
        sentence.FormatParams(sentence, Util::Excerpt(element.GetName()).c_str(), places.names);
        return sentence;
    };
    // False when the record stands somewhere other than on lines, which can't simply be dropped.
    // With no unsaved use at all it must be true, or the plain question below would not be
    // reached.
    if (!places.haveOnlyLines) {
        KXWarnMsgO(0, KX_HERE, withPlaces(kTextInUnsavedUse));
        return false;
    }
    const bool isOnLines = !places.names.IsEmpty();
    const Util::TString question = isOnLines ? withPlaces(kTextDeleteWithLines) : text(kTextDelete);
    bool isSure = MessageContextContainer(__FILE__, __LINE__, __func__)
                      .YesNoMsgO(GetKXWinInstance(), kTexts, text(kTitleDelete), question, 0) == 1;
    if (!isSure) return false;
    if (!element.Delete()) {
        TellRefused(element);
        return false;
    }
    // Sent after the deletion has succeeded, so that a refused one leaves the lines in the open
    // forms untouched.
    if (isOnLines) TellItemOutOfUse(element);
    return true;
}

void EdListTellNotSaved(const CAbstractEdListElement& element) {
    TellRefused(element);
}

bool EditVendorDirectDeposit(CAbstractEdListElement& vendor, FormWinTag* parent) {
    constexpr int16_t kLayout = 30400;
    // This layout isn't the one of the vendor's list, so it shows a part of the record under its
    // own title, while saving takes the same path as in the full window.
    return RecordWindow(vendor).Run(FormWinGetWindow(parent), kLayout);
}
