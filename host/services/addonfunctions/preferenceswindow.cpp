#include "host/services/addonfunctions/preferenceswindow.h"

#include <algorithm>

#include "host/books/commonkit/usercontact.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/permissions.h"
#include "host/books/hostservices/session.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/boundvalue.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/escapequestion.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/smallwindow.h"
#include "host/screen/screenengine/subforms.h"
#include "host/services/addonfunctions/preferencerow.h"

namespace {

// The frame has the tabs and the buttons; the window's layout is made of it and the rows.
constexpr int16_t kFrame = 5250, kLayout = 5251, kTexts = 2107, kTextNotStored = 2, kTextTypeAgain = 3,
                  kTextTypedOther = 4;
constexpr int16_t kTabs = 1, kFirstTab = 10, kFirstRow = 100;

// --- Where the rows stand ---

constexpr int32_t kLeft = 36, kTop = 64, kColumnWidth = 425, kColumnGap = 28, kLabelWidth = 170;

struct ShapeRow {
    const char *type, *role;
    int32_t left, width, height, step;
};
constexpr ShapeRow kShapes[] = {
    {"label", "heading", 0, kColumnWidth, 24, 30},
    {"check", "", 0, kColumnWidth, 22, 26},
    {"field", "", kLabelWidth, 110, 26, 32},
    {"field", "", kLabelWidth, kColumnWidth - kLabelWidth, 26, 32},
    {"field", "", kLabelWidth, kColumnWidth - kLabelWidth, 100, 106},
    {"field", "secret", kLabelWidth, kColumnWidth - kLabelWidth, 26, 32},
};
constexpr int32_t kAboveHeading = 14, kIndent = 22;

// How many boxes above it, below their common heading, a row depends on.
int32_t DepthOf(const std::vector<PreferenceRow>& rows, size_t row) {
    const auto& needs = rows[row].needs;
    if (needs.empty() || needs.front().size() > 1) return 0;
    for (size_t above = row; above-- > 0 && rows[above].shape != PreferenceRow::kHeading;) {
        if (rows[above].title == needs.front().front()) return DepthOf(rows, above) + 1;
    }
    return 0;
}

// The heading that begins the second column: the one nearest to the middle.
size_t SecondColumn(const std::vector<PreferenceRow>& rows) {
    int32_t all = 0, above = 0;
    for (const PreferenceRow& row : rows) all += kShapes[row.shape].step;
    size_t best = rows.size();
    int32_t bestHeight = all;
    for (size_t i = 0; i < rows.size(); above += kShapes[rows[i++].shape].step) {
        const int32_t height = std::max(above, all - above);
        if (rows[i].shape == PreferenceRow::kHeading && height < bestHeight) best = i, bestHeight = height;
    }
    return best;
}

ResourceNode ObjectOf(const PreferenceRow& row, int16_t id, POINT corner, int32_t depth) {
    const ShapeRow& shape = kShapes[row.shape];
    const int32_t indent = row.shape == PreferenceRow::kCheck ? depth * kIndent : 0;
    std::string place;
    for (int32_t figure : {corner.x + shape.left + indent, corner.y, shape.width - indent, shape.height})
        place += std::to_string(figure) + " ";
    return {"object",
            "",
            {{"id", std::to_string(id), {}},
             {"type", shape.type, {}},
             {"title", row.title, {}},
             {"formerly", row.formerName, {}},
             {"role", shape.role, {}},
             {"at", place, {}}}};
}

std::vector<PreferencePage> OfferedPages() {
    std::vector<PreferencePage> pages = PreferencePages();
    for (PreferencePage& page : pages)
        std::erase_if(page.rows, [](const PreferenceRow& row) { return row.isOffered && !row.isOffered(); });
    std::erase_if(pages, [](const PreferencePage& page) { return page.rows.empty(); });
    return pages;
}

class PreferencesWindow : SmallWindow<PreferencesWindow> {
    friend class SmallWindow<PreferencesWindow>;

  public:
    explicit PreferencesWindow(const char* firstPage) : m_firstPage(firstPage) {}

    void Run() {
        ProvideResource(GetKXWinInstance(), kResLayouts, kLayout, LayOut());
        std::vector<FieldEntry> fields{{kTabs, FieldEntry::Tabs(nullptr)}};
        for (const Shown& shown : m_shown) fields.emplace_back(shown.id, shown.value.field);
        FormWinCreate(GetKXWinInstance(), kLayout, &Procedure, nullptr, nullptr, this, 1, nullptr, fields);
    }

  private:
    struct Shown {
        const PreferenceRow* row;
        int16_t tab, id;
        PreferenceRow::Edited value;
        Util::TString before;  // as it was shown at first
    };

    ResourceNode LayOut() {
        ResourceNode layout = *FindResource(GetKXWinInstance(), kResLayouts, kFrame);
        std::vector<ResourceNode> objects;
        auto tabs = std::ranges::find(layout.children, "object", &ResourceNode::key);
        for (size_t i = 0; i < m_pages.size(); ++i)
            tabs->children.push_back(LayOutPage(m_pages[i], int16_t(kFirstTab + i), objects));
        layout.children.insert(tabs + 1, objects.begin(), objects.end());
        return layout;
    }

    // Adds the page's objects, and answers its tab.
    ResourceNode LayOutPage(const PreferencePage& page, int16_t tab, std::vector<ResourceNode>& objects) {
        const size_t secondColumn = SecondColumn(page.rows);
        POINT corner{kLeft, kTop};
        std::string ids;
        for (size_t i = 0; i < page.rows.size(); ++i) {
            const PreferenceRow& row = page.rows[i];
            if (i == secondColumn) corner = {kLeft + kColumnWidth + kColumnGap, kTop};
            if (row.shape == PreferenceRow::kHeading && corner.y > kTop) corner.y += kAboveHeading;
            const int16_t id = int16_t(kFirstRow + objects.size());
            objects.push_back(ObjectOf(row, id, corner, DepthOf(page.rows, i)));
            ids += std::to_string(id) + " ";
            corner.y += kShapes[row.shape].step;
            if (row.read) m_shown.push_back({&row, tab, id, row.read(), {}});
        }
        return {
            "tab", "", {{"id", std::to_string(tab), {}}, {"title", page.title, {}}, {"objects", ids, {}}}};
    }

    int64_t Answer(FormWinTag* window, FormEventType event, int16_t object) {
        if (event == kFormCreate) SetUp(window);
        if (event == kFormFirstSetup) ShowFirstPage(window);
        if (event == kFormDataChanged) UntickRival(window, object);
        if (event == kFormFirstSetup || event == kFormDataChanged) GreyOut(window);
        const auto answer = m_escape.Answer(
            window, event, [&] { return IsAnyChanged(window); }, [&] { return Save(window); });
        if (answer) return *answer;
        if (event != kFormObjClick) return 0;
        return object == kObjOk && !Save(window) ? kClickHandled : kClickDefault;
    }

    static Util::TString TextOf(FormWinTag* window, const Shown& shown) {
        const FormObjTag* object = FormWinGetObjHandle(window, shown.id);
        return object->value->GetText(*object);
    }

    void SetUp(FormWinTag* window) {
        for (Shown& shown : m_shown) {
            if (shown.row->format) FormWinSetObjFormat(window, shown.id, shown.row->format);
            if (shown.row->viewOfNew)
                FOEditSetDefaultView(FormWinGetObjHandle(window, shown.id), shown.row->viewOfNew);
            shown.before = TextOf(window, shown);
        }
    }

    bool IsTicked(FormWinTag* window, const std::string& box) const {
        const auto shown = std::ranges::find(m_shown, box, [](const Shown& each) { return each.row->title; });
        return shown != m_shown.end() && FormWinGetObjHandle(window, shown->id)->isChecked &&
               HasItsBoxes(window, *shown->row);
    }
    bool HasItsBoxes(FormWinTag* window, const PreferenceRow& row) const {
        return std::ranges::all_of(row.needs, [&](const std::vector<std::string>& boxes) {
            return std::ranges::any_of(boxes, [&](const std::string& box) { return IsTicked(window, box); });
        });
    }
    void GreyOut(FormWinTag* window) const {
        for (const Shown& shown : m_shown) {
            const bool isFixed = shown.row->isFixed && shown.row->isFixed();
            FormWinSetObjEnabled(window, shown.id, !isFixed && HasItsBoxes(window, *shown.row));
        }
    }

    void UntickRival(FormWinTag* window, int16_t changed) const {
        const auto ticked = std::ranges::find(m_shown, changed, &Shown::id);
        if (ticked == m_shown.end() || !FormWinGetObjHandle(window, changed)->isChecked) return;
        const auto rival = std::ranges::find(m_shown, std::string_view(ticked->row->rival),
                                             [](const Shown& shown) { return shown.row->title; });
        if (rival == m_shown.end()) return;
        const BoundValue& box = *FormWinGetObjHandle(window, rival->id)->value;
        box.Store(box.FromNumber(0), CBFunctor0());
        FormWinRefreshObj(window, rival->id);
    }

    void ShowFirstPage(FormWinTag* window) const {
        const auto page = std::ranges::find(m_pages, m_firstPage, &PreferencePage::title);
        if (page == m_pages.end()) return;
        constexpr int kWithTextSelected = 2;
        const auto tab = int16_t(kFirstTab + (page - m_pages.begin()));
        FOTabSetActiveTab(FormWinGetObjHandle(window, kTabs), tab);
        const auto first = std::ranges::find(m_shown, tab, &Shown::tab);
        if (first != m_shown.end()) FormWinSelectObj(window, first->id, kWithTextSelected);
    }

    bool IsAnyChanged(FormWinTag* window) const {
        return std::ranges::any_of(m_shown, [window](const Shown& shown) {
            return TextOf(window, shown).Compare(shown.before, Util::kExactCase) != Util::kEqual;
        });
    }

    // --- Saving ---

    // Nothing may be asked while a save is under way: one that needs a word with the user is taken back.
    struct Outcome {
        const Shown* refused = nullptr;
        bool opensBooks = false, isStored = false;
    };
    // Without a password, closing more of them, or setting one, opens nothing.
    static bool OpensClosedBooks(const PrefsTag& before, const PrefsTag& now) {
        const DateType32 closed = before.GetCurrentClosingDate(), willBe = now.GetCurrentClosingDate();
        if (before.GetClosingDatePassword().IsEmpty()) return willBe < closed;
        return willBe != closed ||
               !PreferenceRows::IsSame(now.GetClosingDatePassword(), before.GetClosingDatePassword());
    }
    Outcome Store(bool mayOpenBooks) const {
        const PrefsTag before = *PrefGetPrefHandle();
        Outcome outcome;
        WriteTransaction save;
        if (!save.IsOpen()) return outcome;
        for (const Shown& shown : m_shown) shown.value.storeIfChanged();
        const auto refused = std::ranges::find_if(
            m_shown, [](const Shown& shown) { return shown.row->holds && !shown.row->holds(); });
        if (refused != m_shown.end()) outcome.refused = &*refused;
        const PrefsTag& now = *PrefGetPrefHandle();
        outcome.opensBooks = !mayOpenBooks && OpensClosedBooks(before, now);
        outcome.isStored = !outcome.refused && !outcome.opensBooks && save.Commit();
        return outcome;
    }

    // Nobody sees what he types there, and a slip would lock him out.
    bool IsTypedTwice(FormWinTag* window, const Shown& secret) const {
        const Util::TString typed = TextOf(window, secret);
        Util::TString again;
        if (typed.IsEmpty()) return true;
        if (!GetUserContact().askPassword(HostText(kTexts, kTextTypeAgain), again)) return false;
        if (PreferenceRows::IsSame(typed, again)) return true;
        FOTabSetActiveTab(FormWinGetObjHandle(window, kTabs), secret.tab);
        FormWinGetObjHandle(window, secret.id)->flags |= kObjRefusedBefore;  // what comes next replaces it
        FormWinWarnMsg(GetKXWinInstance(), window, secret.id, kTexts, int32_t(kTextTypedOther));
        return false;
    }

    bool Save(FormWinTag* window) const {
        if (!FormWinValidateCurObj(window)) return false;
        for (const Shown& shown : m_shown) {
            if (shown.row->shape == PreferenceRow::kSecret && !IsTypedTwice(window, shown)) return false;
        }
        Outcome outcome = Store(false);
        if (outcome.opensBooks && !outcome.refused) {
            // Whoever opens closed books knows their password.
            const DateType32 closed = PrefGetPrefHandle()->GetCurrentClosingDate();
            if (FAILED(PasswordDateTransAvailable(0, closed, closed))) return false;
            outcome = Store(true);
        }
        if (const Shown* refused = outcome.refused) {
            FOTabSetActiveTab(FormWinGetObjHandle(window, kTabs), refused->tab);
            FormWinWarnMsg(GetKXWinInstance(), window, refused->id, kTexts, int32_t(refused->row->refusal));
        } else if (!outcome.isStored) {
            Util::TString text;
            text.FormatParams(HostText(kTexts, kTextNotStored), CompanyFile::WhyNotStored());
            FormWinWarnMsg(GetKXWinInstance(), window, 0, kTexts, text);
        }
        return outcome.isStored;
    }

    const std::string m_firstPage;
    const std::vector<PreferencePage> m_pages = OfferedPages();
    std::vector<Shown> m_shown;
    EscapeQuestion m_escape;
};

int32_t Open(const CArguments& arguments, const KXCommandMap*) {
    Util::TString tab;
    arguments.GetString("tab", tab);
    EditPreferences(tab == "inventory" ? "Stock" : tab.c_str());
    return kOk;
}

struct AddCommand : CNotify<CNotifyInitMod> {
    void Notify(const CNotifyInitMod*) override {
        KXCommands.Add(new KXGenericCommand(GetKXWinInstance(), "preferences", &Open));
    }
};
AddCommand g_addCommand;

}  // namespace

void EditPreferences(const char* page) {
    if (!SystemIsOpen() || !FeaturePermissionAvailable(kCompanyPreferences, kActionChange, true)) return;
    if (FindOurWindow(kFormWindow, kLayout, GetKXWinInstance())) return;
    PreferencesWindow(page).Run();
}
