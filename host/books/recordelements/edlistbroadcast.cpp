/*
 * Changed list records pass through one queue on their way to the windows. This program's changes
 * enter it when their transaction is stored; those of other programs enter at once but are told
 * through the message loop. TellWaiting empties the queue from the front while nothing holds it
 * back, and Tell announces one change and then the records whose names depend on it. A group holds
 * the queue back and keeps a write transaction open, so each begin needs its end.
 */
#include "host/books/recordelements/edlistbroadcast.h"

#include <cstring>
#include <deque>

#include "host/books/recordelements/edlistnotify.h"
#include "host/books/storekernel/companyfile.h"
#include "host/ground/base/messageloop.h"

namespace {

struct Waiting {
    EdListTag* list;
    EdListRowChange change;
    // Compared with the company file's generation when the change is told; under another
    // generation the change is dropped.
    int64_t generation;
};
std::deque<Waiting> g_waiting;
int g_heldBack = 0;
std::vector<std::unique_ptr<WriteTransaction>> g_groups;

using Element = std::unique_ptr<CAbstractEdListElement>;

Element ParentOf(EdListTag* list, const EdListRow* row) {
    int64_t parent = row ? row->Number(list->Definition().fields.parent) : 0;
    return parent ? Element(list->Definition().make(int32_t(parent), kFeatureOrdinary)) : nullptr;
}

bool DiffersForWindows(const EdListFields& fields, const EdListRow& a, const EdListRow& b) {
    for (const EdListField* field : fields.All()) {
        // A change in kNoWindow fields alone does not count, so its notification is marked silent.
        if (field->use == EdListFieldUse::kNoWindow) continue;
        bool isSame = field->kind == EdListValue::kText
                          ? a.texts[field->slot].Compare(b.Text(*field), Util::kExactCase) == Util::kEqual
                          : a.Number(*field) == b.Number(*field);
        if (!isSame) return true;
    }
    return false;
}

bool IsNamedAnew(const EdListFields& fields, const EdListRow& before, const EdListRow& after) {
    return std::strcmp(before.Text(fields.name), after.Text(fields.name)) != 0 ||
           before.Number(fields.parent) != after.Number(fields.parent);
}

// "Ann Abbott:Kitchen" has another name, too, when Ann has.
void TellThoseBelow(EdListTag* list, int32_t recNum) {
    const EdListDefinition& definition = list->Definition();
    for (int32_t below : list->WithDescendants(recNum)) {
        // The record itself has been told by Tell already, and a deleted one has no row.
        const auto row = below == recNum ? nullptr : list->Row(below);
        if (!row) continue;
        const Element element(definition.make(below, kFeatureOrdinary)), parent = ParentOf(list, row.get());
        CNotifyDataEdListElementForUI data;
        data.kind = kEdListChanged;
        data.listType = definition.number;
        data.element = element.get();
        data.oldParent = data.newParent = parent.get();
        data.oldView = data.newView = list->ViewOf(*row);
        CNotify<CNotifyDataEdListElementForUI>::NotifyAll(&data);
    }
}

void Tell(EdListTag* list, const EdListRow* before, const std::shared_ptr<const EdListRow>& stored) {
    const EdListDefinition& definition = list->Definition();
    const EdListRow& after = *stored;
    // Made empty and then given the stored row, since reading by number finds nothing for a
    // deleted record.
    Element element(definition.make(0, kFeatureOrdinary));
    element->ShowRow(stored);
    Element oldParent = ParentOf(list, before), newParent = ParentOf(list, &after);
    CNotifyDataEdListElementForUI data;
    data.kind = after.Number(definition.fields.deleted) ? kEdListDeleted : kEdListChanged;
    data.listType = definition.number;
    data.element = element.get();
    data.oldParent = oldParent.get();
    data.newParent = newParent.get();
    data.newView = list->ViewOf(after);
    if (before) {
        data.oldView = list->ViewOf(*before);
        data.silent = !DiffersForWindows(definition.fields, *before, after);
        data.currencyChanged =
            definition.currency && before->Number(*definition.currency) != after.Number(*definition.currency);
    }
    // The record itself is told first, then what follows from its change, then the records below
    // it.
    CNotify<CNotifyDataEdListElementForUI>::NotifyAll(&data);
    if (before && definition.tellMore) definition.tellMore(*element, *before);
    if (before && IsNamedAnew(definition.fields, *before, after)) TellThoseBelow(list, after.recNum);
}

void TellWaiting() {
    while (g_heldBack == 0 && !g_waiting.empty()) {
        // Taken out before it is told: a listener may save or hold back in turn, and the loop then
        // finds the queue in order and looks at g_heldBack again.
        Waiting next = std::move(g_waiting.front());
        g_waiting.pop_front();
        if (next.generation == CompanyFile::Generation())
            Tell(next.list, next.change.before.get(), next.change.after);
    }
}

}  // namespace

void TellEdListChange(EdListTag* list, const EdListRowChange& change) {
    CompanyFile::AfterCommit([list, change] {
        g_waiting.push_back({list, change, CompanyFile::Generation()});
        TellWaiting();
    });
}

void TellForeignEdListChange(EdListTag* list, const EdListRowChange& change) {
    g_waiting.push_back({list, change, CompanyFile::Generation()});
    MessageLoop::Post(&TellWaiting);
}

void EdListDisableNotification() {
    ++g_heldBack;
}

// After two calls to disable, the first enable brings the count from 2 to 1 and tells nothing; the
// second reaches 0 and empties the queue.
void EdListEnableNotification() {
    if (--g_heldBack == 0) TellWaiting();
}

void EdListBeginChanges(EdListTag*) {
    EdListDisableNotification();
    g_groups.push_back(std::make_unique<WriteTransaction>());
}

void EdListEndChanges(EdListTag*, int32_t) {
    if (g_groups.empty()) return;
    auto group = std::move(g_groups.back());
    g_groups.pop_back();
    // The commit comes before enabling, so that changes it releases are queued while the count is
    // still up and then told together.
    group->Commit();
    EdListEnableNotification();
}
