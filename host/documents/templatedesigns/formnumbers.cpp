/*
 * Translates between the usual numbers of objects, columns and footer fields and those that a
 * window uses itself. Each resource is turned once into an index for both directions, held in a
 * static map, and a FormNumbers is no more than a pointer to one. From the index of a layout
 * Columns and Footer find those of its table, and note them there for the next call.
 */
#include "host/documents/templatedesigns/formnumbers.h"

#include <unordered_map>

#include "host/books/catalogmodel/customstyle.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/resources.h"

namespace {

// By template type.
constexpr int16_t kInvoiceLayout = 600;
constexpr int16_t kLayouts[kTemplateTypes] = {kInvoiceLayout, 800, 700, 2600, 0, 0, 30000, 30500, 0, 0};

}  // namespace

// Asked for every cell that is painted, so each resource is read once; they never change.
struct FormNumbers::Index {
    struct Own {
        int16_t number;
        const ResourceNode* node;
    };
    std::unordered_map<int16_t, Own> byUsual;
    std::unordered_map<int16_t, int16_t> usualByOwn;
    bool areOwn = false;
    mutable const Index *columns = nullptr, *footer = nullptr;  // once they were asked for

    explicit Index(const ResourceNode* resource) {
        // Without a resource the index stays empty and areOwn false, so every number is passed on
        // unchanged.
        if (!resource) return;
        areOwn = resource->Number("own-numbers") != 0;
        for (const ResourceNode& node : resource->children) {
            if (!node.Find("id")) continue;
            // With `id 9 as 10`, 10 leads to 9 and 9 back to 10. An entry without `as` is its own
            // usual number, unless the resource has own numbers: then it gets kNone and can't be
            // found by a usual one.
            const auto own = int16_t(node.Number("id")),
                       usual = int16_t(node.Number("as", areOwn ? kNone : own));
            usualByOwn[own] = usual;
            if (usual != kNone) byUsual[usual] = {own, &node};
        }
    }
};

const FormNumbers::Index* FormNumbers::Read(int16_t type, int32_t id) {
    static std::unordered_map<const ResourceNode*, Index> indexes;
    const ResourceNode* resource = FindResource(GetFormsLibrary().module, type, id);
    // The map never moves its elements when it grows, so the pointers that were handed out stay
    // good. All resources that aren't found share the one entry under null.
    return &indexes.try_emplace(resource, resource).first->second;
}

FormNumbers FormNumbers::OfLayout(int32_t layout) {
    return FormNumbers(Read(kResLayouts, layout));
}
FormNumbers FormNumbers::OfTemplate(int32_t templateType) {
    const bool isKnown = templateType >= 0 && templateType < kTemplateTypes;
    return OfLayout(isKnown ? kLayouts[templateType] : 0);
}

const FormNumbers::Index* FormNumbers::ReadTable(int16_t type, const char* key) const {
    const auto table = m_index->byUsual.find(kUsualLineTable);
    // A layout whose table isn't described uses the columns and footer stored under the usual
    // table number.
    return Read(type, table == m_index->byUsual.end() ? kUsualLineTable : table->second.node->Number(key));
}
FormNumbers FormNumbers::Columns() const {
    if (!m_index->columns) m_index->columns = ReadTable(kResColumns, "columns");
    return FormNumbers(m_index->columns);
}
FormNumbers FormNumbers::Footer() const {
    if (!m_index->footer) m_index->footer = ReadTable(kResFooters, "footer");
    return FormNumbers(m_index->footer);
}

int16_t FormNumbers::Own(int16_t usual) const {
    const auto found = m_index->byUsual.find(usual);
    // A number that isn't listed means "not here" only where the window has its own numbering;
    // elsewhere it stands for itself.
    return found != m_index->byUsual.end() ? found->second.number : AreOwn() ? kNone : usual;
}
int16_t FormNumbers::Usual(int16_t own) const {
    const auto found = m_index->usualByOwn.find(own);
    return found != m_index->usualByOwn.end() ? found->second : AreOwn() ? kNone : own;
}
bool FormNumbers::AreOwn() const {
    return m_index->areOwn;
}
const char* FormNumbers::TitleOf(int16_t usual) const {
    const auto found = m_index->byUsual.find(usual);
    const ResourceNode* title = found == m_index->byUsual.end() ? nullptr : found->second.node->Find("title");
    // The text belongs to the resource, so nobody has to free it.
    return title ? title->value.c_str() : "";
}
