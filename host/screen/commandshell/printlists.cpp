#include "host/screen/commandshell/printlists.h"

#include <string>

#include "host/ground/baseruntime/memory.h"
#include "host/ground/baseruntime/resources.h"

namespace {

bool (*g_print)(const PrintedList&) = nullptr;

std::vector<Util::TString> TakeApart(char* joined) {
    constexpr char kSeparator = 31;
    std::vector<Util::TString> texts;
    if (!joined) return texts;
    const std::string all = joined;
    Util::GetMemoryManager()->Free(joined);
    for (size_t from = 0; from <= all.size();) {
        const size_t to = std::min(all.find(kSeparator, from), all.size());
        texts.push_back(all.substr(from, to - from).c_str());
        from = to + 1;
    }
    return texts;
}

}  // namespace

void SetListPrinter(bool (*print)(const PrintedList& list)) {
    g_print = print;
}
bool SendToListPrinter(const PrintedList& list) {
    return g_print && g_print(list);
}

int32_t PListResPrint(HINSTANCE module, int32_t resource, void* data, PListProc procedure, int32_t rows,
                      int16_t*, HWND) {
    const ResourceNode* look = FindResource(module, kResPrintLists, resource);
    if (!look || !g_print) return 0;
    PrintedList list;
    list.title = look->Text("title").c_str();
    const std::vector<Util::TString> values = TakeApart(procedure(data, kPrintHeader, 0, 0));
    for (const ResourceNode& node : look->children) {
        if (node.key == "column") list.columns.push_back({node.Text("justify") == "right"});
        if (node.key == "label" && list.values.size() < values.size()) {
            list.values.push_back({node.value.c_str(), values[list.values.size()]});
        }
    }
    for (int32_t row = 0; row < rows; ++row) {
        PListRowInfo info;
        char* texts = procedure(data, kPrintRow, row, int64_t(&info));
        if (!texts) break;
        list.rows.push_back({TakeApart(texts), info.emphasis != 0});
    }
    return g_print(list);
}
