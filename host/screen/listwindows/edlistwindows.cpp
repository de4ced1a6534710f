#include "host/screen/listwindows/edlistwindows.h"

#include <algorithm>
#include <cstring>
#include <sstream>

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/balances.h"
#include "host/books/catalogmodel/lists.h"
#include "host/books/catalogmodel/payitem.h"
#include "host/books/commonkit/filters.h"
#include "host/books/commonkit/locks.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/commonkit/switches.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/recordelements/edlistnotify.h"
#include "host/books/recordelements/unsaveduse.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/storekernel/changelog.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/base/messageloop.h"
#include "host/ground/baseruntime/resources.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/listwindows/itemmarkup.h"
#include "host/screen/listwindows/itemmembers.h"
#include "host/screen/listwindows/itemsites.h"
#include "host/screen/listwindows/itemvendors.h"
#include "host/screen/listwindows/recordbinder.h"
#include "host/screen/screenengine/barcodereader.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/keycodes.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/multiusermessages.h"
#include "host/screen/screenengine/typing.h"

namespace {

constexpr int16_t kFirstLayout = 5000;  // a list's layout has the number of the list on top of this
constexpr int16_t kTexts = 2095;
constexpr int32_t kNoType = -1;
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
    const LockedThing thing{record.IsNew() ? LockGroup::kList : LockGroup::kListRecord, kind,
                            record.IsNew() ? 0 : uint32_t(record.GetRecNum())};
    return CompanyLock::Take(thing, LockMode::kExclusive, &info) ? "Someone else" : WhoHasTheLock(info);
}

void TellRefused(const CAbstractEdListElement& record) {
    if (record.GetSaveResult() == kErrElementNotLocked)
        return MU_EdListInUseMsg(HolderOf(record), record.GetEdListType()).ShowMessage();
    for (const auto& row : kRefusals) {
        if (row.result != record.GetSaveResult()) continue;
        KXWarnMsgO(0, KX_HERE, RecordText(row.text, record, record.GetName()));
    }
}

// "1 2": of these types; empty: of any.
bool IsOfTypes(const CAbstractEdListElement& record, const std::string& types) {
    const std::string type = " " + std::to_string(record.GetView() - 1) + " ";
    return types.empty() || (" " + types + " ").find(type) != std::string::npos;
}

// Records below which this one may stand.
class PossibleParents : public CFilter {
  public:
    explicit PossibleParents(const CAbstractEdListElement& record) : m_record(record) {}
    bool ElementIn(const CAbstractEdListElement& element) const override {
        const int16_t view = m_record.GetView();
        return (!view || element.GetView() == view) && !(element == m_record) &&
               !element.IsDescendant(m_record);
    }

  private:
    const CAbstractEdListElement& m_record;
};

// Records of these types, "10 13". One that is added on the way is of the first.
class OfTypes : public CFilter {
  public:
    explicit OfTypes(const std::string& types) {
        std::istringstream numbers(types);
        for (int16_t type = 0; numbers >> type;) m_views.push_back(int16_t(type + 1));
    }
    int16_t FirstView() const { return m_views.front(); }
    bool ElementIn(const CAbstractEdListElement& element) const override {
        return std::ranges::count(m_views, element.GetView()) != 0;
    }

  private:
    std::vector<int16_t> m_views;
};

// One window for the records of every list. Which fields it shows stands in the layout of the list: each
// object for data names its column, and with `types "1 2"` the types of records that have it. With `below 1`
// only records that stand below another one do, with `below 0` only the others; with `top 1` those below show
// what the one at the top has. One that `needs has_numbers` is grey while that box is off. One with `switch
// GROUP` is there while that group of the settings file is enabled. A field of records `offers` some types
// only. A figure with `percent` may be typed as "10%": always, or where the column that it names is shown,
// which is then ticked. A new record isn't saved without what a field `asks` for, with that text. A button that
// `runs` a command, with the record's number at its end, is there for stored records of its types.
class RecordWindow : CNotify<CNotifyDataEdListElementForUI> {
  public:
    explicit RecordWindow(CAbstractEdListElement& record, void* data = nullptr)
        : m_record(record), m_data(data), m_isNew(!record.IsLegalRecNum(record.GetRecNum())) {
        if (m_isNew && !FindNamesake()) m_missing = record.GetName();
    }

    int16_t WholeLayout() const { return int16_t(kFirstLayout + m_record.GetEdListType()); }
    bool Run(HWND owner) { return Run(owner, WholeLayout()); }
    bool Run(HWND owner, int16_t layout) {
        FormWinCreate(GetKXWinInstance(), layout, &Procedure, nullptr, owner, this, 1, nullptr,
                      Fields(layout));
        m_window = nullptr;
        if (!m_isSaved) m_record.ClearNeedsToBeWritten();
        return m_isSaved;
    }

  private:
    struct Shown {
        int16_t id;
        const EdListField* field;
        std::string types;  // "1 2": of the records that have it; empty: all
        bool isOffered;
        std::string below;  // "1": only those below another one, "0" only others; empty: all
    };

    // Classes too are there when the company uses them; one that is `taxed`, where purchases are.
    bool IsOffered(const ResourceNode& object, const EdListField& field) const {
        const std::string group = object.Text("switch");
        if (!group.empty()) return KillSwitchHelper::IsFeatureEnabled(group.c_str(), "ENABLED");
        if (!IsFieldUsed(*m_record.GetList(), field)) return false;
        if (object.Find("taxed")) return ACECachedValues::AllowTaxOnPurchases();
        const bool namesClass = field.list == kClassList && m_record.GetEdListType() != kClassList;
        return !namesClass || PrefGetPrefHandle()->GetUseClasses();
    }

    std::vector<FieldEntry> Fields(int16_t layout) {
        std::vector<FieldEntry> fields;
        const ResourceNode* resource = FindResource(GetKXWinInstance(), kResLayouts, layout);
        if (!resource) return fields;
        for (const ResourceNode& object : resource->children) {
            const int16_t id = int16_t(object.Number("id"));
            auto* item = object.Text("type") == "table" ? dynamic_cast<CItem*>(&m_record) : nullptr;
            if (item && id == ItemVendors::kTable) {
                m_vendors = std::make_unique<ItemVendors>(*item);
                fields.emplace_back(id, FieldEntry::Table(0, &ItemTableProcedure<&RecordWindow::m_vendors>));
            } else if (item && id == ItemSites::kTable) {
                m_sites = std::make_unique<ItemSites>(*item);
                fields.emplace_back(id, FieldEntry::Table(0, &ItemTableProcedure<&RecordWindow::m_sites>));
            } else if (item) {
                m_members = std::make_unique<ItemMembers>(*item);
                fields.emplace_back(id, FieldEntry::Table(0, &ItemTableProcedure<&RecordWindow::m_members>));
            }
            ShownFields::Shown shown = m_fields.Find(m_record.GetList()->Definition().fields, object);
            if (!shown.field) continue;
            m_objects.push_back({id, shown.field, object.Text("types"), IsOffered(object, *shown.field),
                                 object.Text("below")});
            FOBinderVoidStar* binder = nullptr;
            if (shown.kind == kFieldAddress) {
                binder = new AddressBinder(m_record, object.Text("column"));
            } else {
                binder = new RecordBinder(m_record, *shown.field, object.Find("top"));
            }
            fields.push_back({id, shown.kind, binder, shown.extra});
        }
        return fields;
    }

    void SetUp(FormWinTag* window) {
        if (window->layout == WholeLayout())
            FormWinSetTitle(window, RecordText(m_isNew ? kTitleNew : kTitleEdit, m_record, ""));
        const EdListFields& fields = m_record.GetList()->Definition().fields;
        for (const auto& [id, field, types, isOffered, below] : m_objects) {
            if (!isOffered) FormWinHideObj(window, id);
            if (field == &fields.parent) {
                FOEditAddFilter(FormWinGetObjHandle(window, id), new PossibleParents(m_record));
            }
            OfferFittingTypes(FormWinGetObjHandle(window, id));
            if (field->kind == EdListValue::kPercent) FormWinSetObjFormat(window, id, kFormatPercent);
        }
        if (auto* item = dynamic_cast<CItem*>(&m_record)) m_markup = std::make_unique<ItemMarkup>(*item);
        NameOwnFields(window);
        TellBalance(window);
        FollowType(window);
    }

    static void OfferFittingTypes(FormObjTag* field) {
        const std::string types = field->look->Text("offers");
        if (types.empty()) return;
        auto* filter = new OfTypes(types);
        FOEditSetDefaultView(field, filter->FirstView());
        FOEditAddFilter(field, filter);
    }

    bool IsShown(const EdListField* field) const {
        return std::ranges::any_of(m_objects,
                                   [&](const Shown& each) { return each.field == field && Applies(each); });
    }
    const EdListField* PercentMarkOf(const FormObjTag* figure) const {
        return m_record.GetList()->Definition().fields.Find(figure->look->Text("percent").c_str());
    }
    // Who has a balance stays in the lists though he is made inactive, and here one sees why.
    void TellBalance(FormWinTag* window) {
        constexpr int16_t kBalance = 60;
        if (m_isNew || m_record.GetEdListType() != kNameList) return;
        const BalType balance = BalanceWithDescendants(BalanceOf::kName, m_record);
        if (balance.Figure() != 0)
            FormWinSetObjTitle(window, kBalance, Util::TString("Balance ") + Money2Str(BalAbs(balance)));
    }
    void FollowType(FormWinTag* window) {
        ShowFieldsOfType(window);
        if (m_markup) m_markup->FollowItem(window);
        window->acceptsBarcodes = IsShown(m_record.GetList()->Definition().barcode);
        for (const Shown& object : m_objects) {
            FormObjTag* figure = FormWinGetObjHandle(window, object.id);
            // Whoever stands above it is of the same type, also when he is added here.
            if (object.field == &m_record.GetList()->Definition().fields.parent)
                FOEditSetDefaultView(figure, m_record.GetView());
            if (!figure->look->Find("percent")) continue;
            const EdListField* mark = PercentMarkOf(figure);
            FormWinSetObjFormat(window, object.id,
                                (figure->format & ~kFormatAmountOrPercent) |
                                    (!mark || IsShown(mark) ? kFormatAmountOrPercent : 0));
        }
        FormMgrCloseUp(window->manager);
    }
    void NotePercentage(const FormObjTag* figure, const void* value) {
        const EdListField* mark = figure && figure->look ? PercentMarkOf(figure) : nullptr;
        if (mark && value && static_cast<const BalType*>(value)->IsPercent()) m_record.PutNumber(*mark, 1);
    }

    bool Applies(const Shown& object) const {
        return IsOfTypes(m_record, object.types) &&
               (object.below.empty() || (object.below == "1") == m_record.HasAParent());
    }
    void ShowFieldsOfType(FormWinTag* window) {
        for (const Shown& object : m_objects) {
            if (object.types.empty() && object.below.empty()) continue;
            FormWinSetObjShown(window, object.id, object.isOffered && Applies(object));
        }
        for (const Shown& object : m_objects) {
            const std::string box = FormWinGetObjHandle(window, object.id)->look->Text("needs");
            const EdListField* field = m_record.GetList()->Definition().fields.Find(box.c_str());
            if (field) FormWinSetObjEnabled(window, object.id, m_record.Values().Number(*field) != 0);
            if (FormWinGetObjHandle(window, object.id)->look->Find("top"))
                FormWinSetObjEnabled(window, object.id, !m_record.HasAParent());
        }
        for (const auto& button : window->manager->objects) {
            if (button->look && button->look->Find("runs"))
                FormWinSetObjShown(window, button->id,
                                   !m_isNew && Applies({0, nullptr, button->look->Text("types"), true, ""}));
        }
        if (m_members) m_members->FollowType(window);
        if (m_vendors) m_vendors->FollowType(window);
        if (m_sites) m_sites->FollowType(window);
    }
    // What stands below another one is of its type.
    void TakeTypeOfParent() {
        const EdListTag& list = *m_record.GetList();
        const auto parent = m_record.GetView() ? nullptr : list.Row(m_record.GetParentRecNum());
        if (parent) m_record.PutNumber(*list.Definition().type, list.ViewOf(*parent) - 1);
    }
    // "Net 30" says all that there is to set up.
    void FollowName() {
        const EdListDefinition& list = m_record.GetList()->Definition();
        const bool isRenamed = std::exchange(m_name, m_record.GetName()) != m_record.GetName();
        if (m_isNew && isRenamed && list.readName) list.readName(m_record);
    }
    // What was chosen before the type changed: a tax must not go to the account of the service it was.
    void ForgetFieldsOfOtherTypes() {
        for (const Shown& object : m_objects) {
            const bool isChoice =
                object.field->kind == EdListValue::kRecord || object.field->kind == EdListValue::kFlag;
            if (isChoice && !IsShown(object.field)) m_record.PutNumber(*object.field, 0);
        }
    }

    // A payment doesn't go to the account of the service that it was: each type begins with its own.
    void FitToType(FormWinTag* window) {
        const EdListDefinition& list = m_record.GetList()->Definition();
        if (m_record.GetView() == std::exchange(m_view, m_record.GetView())) return;
        const std::unique_ptr<CAbstractEdListElement> fresh(EdListInstantiateClass(m_record.GetList(), 0));
        fresh->PutNumber(*list.type, m_view - 1);
        if (list.begin) list.begin(*fresh);
        if (m_isNew && list.readName) list.readName(m_record);
        if (!IsShown(&list.fields.parent)) m_record.SetParentRecNum(0);  // a customer's job is a customer
        for (const Shown& object : m_objects) {
            const std::string offered = FormWinGetObjHandle(window, object.id)->look->Text("offers");
            if (offered.empty() || !Applies(object)) continue;  // a text has no number
            const CAccnt account{int32_t(m_record.Values().Number(*object.field))};
            if (!OfTypes(offered).ElementIn(account))
                m_record.PutNumber(*object.field, fresh->Values().Number(*object.field));
        }
    }

    // They stand beyond the right edge, and the window is as wide as it needs to be for them.
    void NameOwnFields(FormWinTag* window) {
        const auto titleOf = m_record.GetList()->Definition().titleOf;
        if (!titleOf) return;
        constexpr int32_t kMargin = 30;
        int32_t width = window->manager->width;
        for (const auto& [id, field, types, isOffered, below] : m_objects) {
            const char* title = titleOf(*field);
            if (!title) continue;
            FormObjTag* object = FormWinGetObjHandle(window, id);
            object->title = title;
            if (!*title) FormWinHideObj(window, id);
            if (*title) width = std::max(width, object->rect.right + kMargin);
        }
        window->manager->minWidth = width;  // or the size that it had last time hides them
        FormMgrSize(window->manager, width, window->manager->height);
    }

    // The name. Above it stands the type, where a letter would make something else of the record; only who
    // has given a new one its name already begins there.
    int16_t FirstField() const {
        const EdListField* name = &m_record.GetList()->Definition().fields.name;
        const auto found = std::ranges::find(m_objects, name, &Shown::field);
        const bool isNamed = m_isNew && *m_record.GetName();
        return isNamed || found == m_objects.end() ? int16_t(0) : found->id;
    }

    // Whoever is used to step over the type presses Tab before he types the name.
    bool IsTabBeforeName(const FormObjTag* object, int16_t key) {
        const bool isFirst = !std::exchange(m_hasKeys, true);
        return isFirst && key == kKeyTab && m_isNew && object && !object->isTyping &&
               object->id == FirstField() && object->id != m_objects.front().id;
    }

    // --- What others do to the record meanwhile ---

    // It is locked only while it is saved, or a sale of it would wait for whoever has it open. What somebody
    // else has changed since stands there before the user's next key counts; he hears of it when he has
    // typed.
    bool MayEdit(FormWinTag* window) {
        m_record.GetList()->Refresh();
        TakeUpNews(window);
        return !m_record.GetDeleted();
    }

    void TakeUpNews(FormWinTag* window) {
        const CAbstractEdListElement asRead(m_record);
        const EdListTag& list = *m_record.GetList();
        const auto stored = m_isNew ? nullptr : list.Row(m_record.GetRecNum());
        if (m_isNew || (stored && stored->change == asRead.Values().change)) return;
        const int16_t number = m_record.GetEdListType();
        m_newsFrom =
            WhoElseNoted({ChangeOf::kListRecord, kEdListChanged, number, uint32_t(m_record.GetRecNum())});
        m_hasNews = !m_newsFrom.empty();
        if (stored) ReadAgainUnder(asRead.Values());
        if (stored) FollowType(window);
        if (stored) ReadAroundTyping(window);
        TellNewsLater(window);
    }
    void Notify(const CNotifyDataEdListElementForUI* data) override {
        if (m_window && !m_isSaving && data->element && *data->element == m_record) TakeUpNews(m_window);
    }

    void TellNewsLater(FormWinTag* window) {
        if (!m_hasNews) return;
        MessageLoop::Post([this, window, isGone = window->isGone] {
            if (!*isGone && !IsUserTyping(window)) TellNews(window);
        });
    }

    // What the user has changed stays.
    void ReadAgainUnder(const EdListRow& asRead) {
        const EdListRow mine = m_record.Values(), before = asRead;
        m_record.SetRecNum(m_record.GetRecNum());
        for (const EdListField* field : m_record.GetList()->Definition().fields.All()) {
            if (field->kind != EdListValue::kText && mine.Number(*field) != before.Number(*field))
                m_record.PutNumber(*field, mine.Number(*field));
            if (field->kind == EdListValue::kText && std::strcmp(mine.Text(*field), before.Text(*field)) != 0)
                m_record.PutText(*field, mine.Text(*field));
        }
    }

    // True: there was some.
    bool TellNews(FormWinTag* window) {
        if (!std::exchange(m_hasNews, false)) return false;
        const Util::TString name = CAbstractEdListElement(m_record).GetName();  // not what is typed
        if (!m_record.GetDeleted()) return MU_RecordChangedMsg(name, m_newsFrom.c_str()).ShowMessage(), true;
        MU_TransDeletedMsg(TVIEW_ANY, kDeletedWindowCloses, name, m_newsFrom.c_str()).ShowMessage();
        FormWinAbort(window);
        return true;
    }

    // Wherever the cursor is, a scanned code is that of the record.
    void TakeBarcode(FormWinTag* window, const char* code) {
        const EdListField* barcode = m_record.GetList()->Definition().barcode;
        if (!FormWinIsEditable(window)) return;
        m_record.PutText(*barcode, code);
        for (const auto& [id, field, types, isOffered, below] : m_objects) {
            if (field == barcode) FormWinRefreshObj(window, id);
        }
    }

    // The type of an account decides how each year counts what was posted to it, a closed one too.
    bool MayChangeItsType() const {
        if (m_isNew || m_record.GetList() != GetAccntListPtr()) return true;
        if (CAccnt(m_record.GetRecNum()).GetView() == m_record.GetView()) return true;
        Sql first("SELECT coalesce(min(date), 0) FROM line WHERE account = ? AND posted");
        DateType32 date;
        if (first.With(m_record.GetRecNum()).Next()) date.Set(uint32_t(first.Int(0)));
        return SUCCEEDED(PasswordDateTransAvailable(0, date, date));
    }

    bool IsComplete(FormWinTag* window) const {
        for (const Shown& object : m_objects) {
            const FormObjTag* field = FormWinGetObjHandle(window, object.id);
            const auto text = int16_t(field->look->Number("asks"));
            if (!text || !field->shown.IsEmpty() || !Applies(object)) continue;
            FormWinWarnMsg(GetKXWinInstance(), window, object.id, kTexts, text);
            return false;
        }
        return true;
    }

    int32_t FindNamesake() const {
        return m_record.GetList()->FindChild(m_record.GetParentRecNum(), m_record.GetName());
    }

    // Whoever typed a missing name somewhere, and found that another had just added it, wants that one. One
    // that is inactive stands in no list that he sees.
    void TellNotSaved() const {
        if (m_record.GetSaveResult() != kErrElementNameTaken) return TellRefused(m_record);
        const std::unique_ptr<CAbstractEdListElement> namesake(
            EdListInstantiateClass(m_record.GetList(), FindNamesake()));
        const bool isThereNow = !m_missing.empty() && m_missing == m_record.GetName();
        if (!isThereNow && !namesake->GetIsHidden()) return TellRefused(m_record);
        KXWarnMsgO(0, KX_HERE,
                   RecordText(isThereNow ? kTextAddedMeanwhile : kTextInactiveNamesake, m_record,
                              m_record.GetName()));
    }

    bool Save(FormWinTag* window) {
        if (m_isNew && *m_record.GetName() && !IsComplete(window)) return false;
        if (!MayChangeItsType()) return false;
        ForgetFieldsOfOtherTypes();
        m_isSaving = true;
        m_isSaved = m_record.Save(window, 0, m_data);
        m_isSaving = false;
        if (!m_isSaved) TellNotSaved();
        if (!m_isSaved || !m_members || (m_members->Store() && m_vendors->Store() && m_sites->Store()))
            return m_isSaved;
        KXWarnMsgO(0, KX_HERE, RecordText(kTextNotStored, m_record, m_record.GetName()));
        return false;
    }

    int64_t Answer(FormWinTag* window, FormEventType event, FormObjTag* object, int64_t d1, int64_t d2) {
        switch (event) {
            case kFormCreate:
                m_window = window;
                SetUp(window);
                return 0;
            case kFormFirstObj:
                return FirstField();
            case kFormIsEditable:
                m_isTouched = true;
                return !MayEdit(window);
            case kFormIsDirty:
                if (m_members &&
                    (m_members->HaveChanged() || m_vendors->HaveChanged() || m_sites->HaveChanged()))
                    return true;
                return m_isNew ? !m_isSaved : m_record.NeedsToBeWritten();
            case kFormDataChanged:
                if (m_record.GetList()->Definition().type) TakeTypeOfParent();
                FitToType(window);
                FollowName();
                m_record.SetDataBeforeValidate();  // other fields may follow
                FollowType(window);
                FormWinRefresh(window);
                TellNewsLater(window);
                return 0;
            case kFormPreLockValidate:
                m_record.GetList()->Refresh();
                TakeUpNews(window);
                return TellNews(window);
            case kFormKey:
                return IsTabBeforeName(object, *reinterpret_cast<KeyEvenInfoTag*>(d1)->key);
            case kFormBarcode:
                TakeBarcode(window, reinterpret_cast<const char*>(d1));
                return 1;
            case kFormCloseBox:
                FormWinValidateCurObj(window, 0);  // what is being typed counts as changed too
                return 0;
            case kFormQueryClose:
                if (!d2) return kGoAhead;
                return m_isTouched && !std::exchange(m_isCancelled, false) ? kNotAsked
                                                                           : kLeaveWithoutRecording;
            case kFormObjClick:
                if (m_markup && object->id == ItemMarkup::kButton) m_markup->Edit(window);
                m_isCancelled = object->id == kObjCancel;  // that is meant; Escape may not be
                if (object->look && object->look->Find("runs"))
                    ExecuteCommand(
                        (object->look->Text("runs") + std::to_string(m_record.GetRecNum())).c_str());
                return 0;
            case kFormFieldRefused:
                TellAddressTooLong(HRESULT(d1));
                return 0;
            case kFormValidateField:
                NotePercentage(object, reinterpret_cast<const void*>(d2));
                return 0;
            case kFormSave:
                return !Save(window);
            default:
                return 0;
        }
    }

    static int64_t Procedure(FormWinTag* window, FormEventType event, FormObjTag* object, int16_t, int64_t d1,
                             int64_t d2) {
        return static_cast<RecordWindow*>(FormWinGetRefCon(window))->Answer(window, event, object, d1, d2);
    }
    template <auto owner>
    static int64_t ItemTableProcedure(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l) {
        auto* window = static_cast<RecordWindow*>(FormWinGetRefCon(FormWinGetHandleFromTable(table)));
        return (window->*owner)->AnswerTable(table, message, w, l);
    }

    CAbstractEdListElement& m_record;
    void* m_data;
    int16_t m_view = m_record.GetView();
    FormWinTag* m_window = nullptr;
    bool m_isNew, m_isSaved = false, m_isTouched = false, m_isCancelled = false;
    bool m_isSaving = false, m_hasNews = false, m_hasKeys = false;
    std::string m_newsFrom, m_missing, m_name = m_record.GetName();
    std::vector<Shown> m_objects;
    ShownFields m_fields;
    std::unique_ptr<ItemMarkup> m_markup;
    std::unique_ptr<ItemMembers> m_members;  // of an item, which has all three
    std::unique_ptr<ItemVendors> m_vendors;
    std::unique_ptr<ItemSites> m_sites;
};

// A new record of the view's type; of a view that holds several, of the first. What an account counts as is
// never left to chance: its user chooses the type where nothing tells it.
void Begin(CAbstractEdListElement& record, int16_t view, const char* name,
           const CAbstractEdListElement* parent) {
    const EdListDefinition& list = record.GetList()->Definition();
    record.SetRecNum(0);
    record.SetQualifiedName(name ? name : "");
    if (parent) record.SetParentRecNum(parent->GetRecNum());
    int32_t type = 0;
    while (type < list.types && !record.GetList()->IsTypeIn(type, view)) ++type;
    if (!view && record.GetEdListType() == kAccntList) type = kNoType;
    if (list.type) record.PutNumber(*list.type, type < list.types ? type : 0);
    if (list.barcode) record.PutText(*list.barcode, FormBarcodes::TakeNewFormBarcode());
    if (list.begin) list.begin(record);
    if (list.readName) list.readName(record);
    record.SetDataBeforeValidate();
}

// The name alone is enough, and the field told the type.
bool CanBeQuickAdded(const CAbstractEdListElement& record, int16_t view) {
    const EdListDefinition& list = record.GetList()->Definition();
    bool isTypeKnown = !list.type || (view >= 1 && view <= list.types);
    return isTypeKnown && !list.needsMoreThanName && SUCCEEDED(record.CheckData());
}

// One that is too long for the list is shown to the user as it would be.
bool HasWholeName(const CAbstractEdListElement& record, const char* typed) {
    std::string name = typed;
    Util::TrimRight(name.data());
    return std::string_view(name.c_str()).ends_with(record.GetName());
}

// As jobs do below their customer.
bool MayStandBelowOthers(const CAbstractEdListElement& record) {
    const ResourceNode* layout =
        FindResource(GetKXWinInstance(), kResLayouts, kFirstLayout + record.GetEdListType());
    return layout && std::ranges::any_of(layout->children, [&](const ResourceNode& object) {
               return object.Text("column") == "parent" && IsOfTypes(record, object.Text("types"));
           });
}

// Of "Brown:Patio", Brown is made first when he isn't there yet, and goes again when nobody wants the patio.
bool SetUpTyped(CAbstractEdListElement& record, int16_t view, HWND owner, const std::string& name) {
    const size_t colon = name.rfind(':');
    if (colon == std::string::npos || record.HasAParent() || !MayStandBelowOthers(record))
        return RecordWindow(record).Run(owner);
    const std::string nameAbove = name.substr(0, colon);
    const std::unique_ptr<CAbstractEdListElement> above(EdListInstantiateClass(record.GetList(), 0));
    Begin(*above, view, nameAbove.c_str(), nullptr);
    const bool isQuick = CanBeQuickAdded(*above, view);
    if (!(isQuick ? above->Save() : SetUpTyped(*above, view, owner, nameAbove))) return false;
    record.SetName(name.c_str() + colon + 1);
    record.SetParentRecNum(above->GetRecNum());
    record.SetDataBeforeValidate();
    if (RecordWindow(record).Run(owner)) return true;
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
    if (isQuick) buttons.insert(buttons.begin(), text(kCaptionQuickAdd));
    size_t answer =
        size_t(ask.KXMSG_MessageO(GetKXWinInstance(), owner, kIconQuestion, kButtonsGiven, kTexts,
                                  kTextNotFoundTitle, text(isQuick ? kTextAddOrSetUp : kTextSetUp), buttons));
    if (answer + 1 >= buttons.size()) {
        record.SetRecNum(0);
        return false;
    }
    if (!isQuick || answer == 1) return SetUpTyped(record, view, owner, name);
    if (record.Save()) return true;
    // Somebody else has added the same one while this was asked: she is there, and that was wanted.
    const int32_t added = isNew ? list.FindByName(name) : 0;
    const auto row = list.Row(added);
    if (record.GetSaveResult() == kErrElementNameTaken && row && list.IsInView(*row, view))
        return record.SetRecNum(added), true;
    TellRefused(record);
    record.SetRecNum(0);
    return false;
}

}  // namespace

bool EdListSetupItem(CAbstractEdListElement& element, EdListTag*, int16_t view, HWND owner, const char* name,
                     void* data, const EdListAddNewMiscData&) {
    Begin(element, view, name, nullptr);
    return RecordWindow(element, data).Run(owner);
}

bool EdListEditPart(CAbstractEdListElement& element, int16_t layout, HWND owner) {
    return RecordWindow(element).Run(owner, layout);
}

bool EdListDoEdit(EdListTag* list, int16_t view, CAbstractEdListElement* element,
                  CAbstractEdListElement* parent, HWND owner, int32_t, int32_t, int32_t, const char* name) {
    if (element) return RecordWindow(*element).Run(owner);
    std::unique_ptr<CAbstractEdListElement> added(EdListInstantiateClass(list, 0));
    Begin(*added, view, name, parent);
    return RecordWindow(*added).Run(owner);
}

int32_t EdListMaybeAddNewItem(FormObjTag* field, EdListTag* list, int32_t, int16_t view, HWND owner,
                              const char* name, CAbstractEdListElement* parent, EdListAddNewMiscData&) {
    std::unique_ptr<CAbstractEdListElement> added(EdListInstantiateClass(list, 0));
    if (!AskAndAdd(*added, view, owner, name, parent)) return 0;
    Util::TString shown = added->GetQualifiedName();
    field->procedure(field, kObjMsgSetText, reinterpret_cast<int64_t>(shown.c_str()), 0);
    return 1;
}

int32_t EdListMaybeAddNewItem(CAbstractEdListElement& newElement, const char* name, HWND owner,
                              EdListAddNewMiscData&, int16_t view) {
    return AskAndAdd(newElement, view, owner, name, nullptr);
}

// Its lines leave the forms that nobody has saved.
static void TellItemOutOfUse(const CAbstractEdListElement& item) {
    CNotifyDataEdListElementForUI data;
    data.kind = kEdListItemOutOfUse;
    data.listType = kItemList;
    data.element = &item;
    CNotify<CNotifyDataEdListElementForUI>::NotifyAll(&data);
}

bool EdListAskAndDelete(CAbstractEdListElement& element) {
    auto text = [&](int16_t entry) { return RecordText(entry, element, element.GetName()); };
    if (element.CheckDeletion() == kErrElementUsed) {
        KXWarnMsgO(0, KX_HERE, text(kTextInUse));
        return false;
    }
    const UnsavedPlaces places = FindUnsavedUse(element);
    auto withPlaces = [&](int16_t entry) {
        Util::TString sentence = HostText(kTexts, entry);
        sentence.FormatParams(sentence, Util::Excerpt(element.GetName()).c_str(), places.names);
        return sentence;
    };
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
    if (isOnLines) TellItemOutOfUse(element);
    return true;
}

bool EditVendorDirectDeposit(CAbstractEdListElement& vendor, FormWinTag* parent) {
    constexpr int16_t kLayout = 30400;
    return RecordWindow(vendor).Run(FormWinGetWindow(parent), kLayout);
}
