#include "host/screen/commandshell/batchcommand.h"

#include <algorithm>
#include <memory>
#include <vector>

#include "host/books/hostservices/notifications.h"
#include "host/books/storekernel/companyfile.h"
#include "host/books/storekernel/filecare.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/screenengine/codes.h"

namespace {

// The record's bytes stand in hexadecimal.
const CompanySchema kSchema(
    "CREATE TABLE IF NOT EXISTS desktop_window (place INTEGER PRIMARY KEY, type INTEGER NOT NULL,"
    " is_maximised INTEGER NOT NULL, record TEXT NOT NULL)");

std::vector<BatchHandler*>& Handlers() {
    static auto* handlers = new std::vector<BatchHandler*>;
    return *handlers;
}

std::unique_ptr<BatchCommand> NewCommand(int16_t type) {
    auto handler = std::ranges::find(Handlers(), type, &BatchHandler::GetType);
    return std::unique_ptr<BatchCommand>(handler == Handlers().end() ? nullptr
                                                                     : (*handler)->CreateCommand(0));
}

std::string RecordText(BatchCommand& command) {
    constexpr char kDigits[] = "0123456789abcdef";
    void* data = nullptr;
    int32_t size = 0;
    command.GetReadWriteInfo(data, size);
    std::string text;
    for (int32_t i = 0; i < size; ++i) {
        uint8_t byte = static_cast<const uint8_t*>(data)[i];
        text += kDigits[byte >> 4];
        text += kDigits[byte & 15];
    }
    return text;
}

// False: another version of the program has stored a record of another size.
bool ReadRecord(BatchCommand& command, const std::string& text) {
    void* data = nullptr;
    int32_t size = 0;
    command.GetReadWriteInfo(data, size);
    if (text.size() != size_t(size) * 2) return false;
    for (int32_t i = 0; i < size; ++i) {
        static_cast<uint8_t*>(data)[i] = uint8_t(std::stoi(text.substr(size_t(i) * 2, 2), nullptr, 16));
    }
    return true;
}

bool g_keepsDesktop = false;
bool g_isRestoring = false;

// The backmost window stands first, so that reopening them in order puts the same one in front.
void SaveDesktop() {
    WriteTransaction save;
    Sql("DELETE FROM desktop_window").With().Run();
    KXPowerBarData* open = GetOpenWindowList();
    for (int32_t i = open ? open->GetNumItems() : 0; i-- > 0;) {
        SendMessageA(open->GetItem(i), kWmFormEvent, kFormSaveDesktop, 0);
    }
    save.Commit();
}

struct DesktopKeeper : CNotify<CNotifyKXCloseAllWindows> {
    void Notify(const CNotifyKXCloseAllWindows*) override {
        // Until somebody saves, a file that lacks its latest saves isn't written to.
        if (g_keepsDesktop && !CompanyLacksLatestSaves()) SaveDesktop();
    }
};
const DesktopKeeper kKeeper;

}  // namespace

void BatchCommand::GetReadWriteInfo(void*& data, int32_t& size) {
    data = nullptr;
    size = 0;
}

KXCommandBatchCommand::KXCommandBatchCommand(const char* command) : BatchCommand(kBatchCommandByName) {
    Util::CopyText(m_command, command);
}
void KXCommandBatchCommand::Execute() {
    ExecuteCommand(m_command);
}
void KXCommandBatchCommand::GetReadWriteInfo(void*& data, int32_t& size) {
    data = m_command;
    size = sizeof m_command - 1;  // whatever was stored, it ends
}

namespace {

struct CommandsByName : BatchHandler {
    CommandsByName() : BatchHandler(kBatchCommandByName) {}
    BatchCommand* CreateCommand(int16_t) override { return new KXCommandBatchCommand; }
} g_commandsByName;

}  // namespace

BatchHandler::BatchHandler(int16_t type) : m_type(type) {
    Handlers().push_back(this);
}
BatchHandler::~BatchHandler() {
    std::erase(Handlers(), this);
}

void SaveWindowRestoreInfo(HWND window, int16_t type, const BatchCommand* command) {
    std::unique_ptr<BatchCommand> copy(command ? command->NewAndCopy() : NewCommand(type).release());
    if (!copy) return;
    Sql("INSERT INTO desktop_window (type, is_maximised, record) VALUES (?, ?, ?)")
        .With(type, GetShowState(window) == kShowMaximise, RecordText(*copy))
        .Run();
}

void RestoreDesktop() {
    g_keepsDesktop = true;
    struct Stored {
        int16_t type;
        bool isMaximised;
        std::string record;
    };
    std::vector<Stored> windows;
    Sql stored("SELECT type, is_maximised, record FROM desktop_window ORDER BY place");
    for (stored.With(); stored.Next();) {
        windows.push_back({int16_t(stored.Int(0)), stored.Int(1) != 0, stored.Text(2)});
    }
    g_isRestoring = true;
    for (const Stored& window : windows) {
        std::unique_ptr<BatchCommand> command = NewCommand(window.type);
        if (!command || !ReadRecord(*command, window.record)) continue;
        command->Execute();
        if (window.isMaximised) ShowWindow(WMFrontWindow(), kShowMaximise);
    }
    g_isRestoring = false;
}

bool InRestoreDesktop() {
    return g_isRestoring;
}
