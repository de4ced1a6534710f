#include "host/services/addonfunctions/rdepastehelper.h"

#include <algorithm>
#include <sstream>

namespace {

std::function<Util::TString()> g_read;

}  // namespace

void RDEPasteHelper::SetClipboardReader(std::function<Util::TString()> read) {
    g_read = std::move(read);
}

int32_t RDEPasteHelper::ParseClipBoardData(std::vector<std::vector<Util::TString>>& lines) {
    std::vector<Util::TString> texts;
    if (g_read) g_read().Tokenize("\r\n", texts);
    size_t columns = 0;
    for (const Util::TString& text : texts) {
        std::istringstream line(text.c_str());
        std::vector<Util::TString>& cells = lines.emplace_back();
        for (std::string cell; std::getline(line, cell, '\t');) cells.push_back(cell.c_str());
        columns = std::max(columns, cells.size());
    }
    return int32_t(columns);
}
