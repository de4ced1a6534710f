#include "host/documents/templatedesigns/formnumbers.h"

#include <unordered_map>

#include "host/books/catalogmodel/customstyle.h"
#include "host/ground/baseruntime/formslibrary.h"
#include "host/ground/baseruntime/resources.h"

namespace {

// By template type.
constexpr int16_t kInvoiceLayout = 600;
constexpr int16_t kLayouts[kTemplateTypes] = {kInvoiceLayout, 800, 700, 2600, 0, 0, 30000, 30500, 0, 0};

// Rows are entered often, and resources never change.
struct Index {
    std::unordered_map<int16_t, const ResourceNode*> byUsual;
    std::unordered_map<int16_t, int16_t> usualByOwn;
};
const Index& IndexOf(const ResourceNode* resource) {
    static std::unordered_map<const ResourceNode*, Index> indexes;
    auto [entry, isNew] = indexes.try_emplace(resource);
    if (!isNew || !resource) return entry->second;
    const bool areOwn = resource->Number("own-numbers") != 0;
    for (const ResourceNode& node : resource->children) {
        if (!node.Find("id")) continue;
        const auto own = int16_t(node.Number("id"));
        const auto usual = int16_t(node.Number("as", areOwn ? FormNumbers::kNone : own));
        entry->second.usualByOwn[own] = usual;
        if (usual != FormNumbers::kNone) entry->second.byUsual[usual] = &node;
    }
    return entry->second;
}

}  // namespace

FormNumbers FormNumbers::OfLayout(int32_t layout) {
    return FormNumbers(FindResource(GetFormsLibrary().module, kResLayouts, layout));
}
FormNumbers FormNumbers::OfTemplate(int32_t templateType) {
    const bool isKnown = templateType >= 0 && templateType < kTemplateTypes;
    return OfLayout(isKnown ? kLayouts[templateType] : 0);
}

FormNumbers FormNumbers::OfTable(int16_t type, const char* key) const {
    const ResourceNode* table = Find(kUsualLineTable);
    return FormNumbers(
        FindResource(GetFormsLibrary().module, type, table ? table->Number(key) : kUsualLineTable));
}
FormNumbers FormNumbers::Columns() const {
    return OfTable(kResColumns, "columns");
}
FormNumbers FormNumbers::Footer() const {
    return OfTable(kResFooters, "footer");
}

const ResourceNode* FormNumbers::Find(int16_t usual) const {
    const auto& nodes = IndexOf(m_resource).byUsual;
    auto found = nodes.find(usual);
    return found == nodes.end() ? nullptr : found->second;
}

int16_t FormNumbers::Own(int16_t usual) const {
    const ResourceNode* node = Find(usual);
    return node ? int16_t(node->Number("id")) : AreOwn() ? kNone : usual;
}
int16_t FormNumbers::Usual(int16_t own) const {
    const auto& numbers = IndexOf(m_resource).usualByOwn;
    auto found = numbers.find(own);
    return found != numbers.end() ? found->second : AreOwn() ? kNone : own;
}
bool FormNumbers::AreOwn() const {
    return m_resource && m_resource->Number("own-numbers") != 0;
}
const char* FormNumbers::TitleOf(int16_t usual) const {
    const ResourceNode* node = Find(usual);
    const ResourceNode* title = node ? node->Find("title") : nullptr;
    return title ? title->value.c_str() : "";
}
