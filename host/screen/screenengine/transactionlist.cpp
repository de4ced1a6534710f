#include "host/screen/screenengine/transactionlist.h"

#include <algorithm>
#include <map>
#include <utility>

#include "host/books/catalogmodel/name.h"
#include "host/books/commonkit/locks.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/postingkernel/targtype.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/engine.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/listobject.h"
#include "host/screen/screenengine/multiusermessages.h"

namespace {

constexpr int16_t kLeft = 1, kRight = 2, kTextsListColumns = 2097;

// What a column shows of a line.
struct Field {
    FOTxDictFieldType field;
    int32_t width;
    int16_t justification;
    Util::TString (*text)(const TargType& line);
};
constexpr Field kFields[] = {
    {kTxlTick, 30, kLeft, [](const TargType&) { return Util::TString(); }},
    {kTxlDate, 90, kLeft, [](const TargType& line) { return DateToString(line.GetDate()); }},
    {kTxlType, 130, kLeft, [](const TargType& line) { return HostText(kTextsViewNames, line.GetView()); }},
    {kTxlNumber, 90, kLeft, [](const TargType& line) { return Util::TString(line.GetDocument()); }},
    {kTxlName, 180, kLeft, [](const TargType& line) { return line.GetName().GetQualifiedName(); }},
    {kTxlMemo, 180, kLeft, [](const TargType& line) { return line.GetStrMemo(); }},
    {kTxlAmount, 100, kRight,
     [](const TargType& line) { return Money2Str(BalAbs(line.GetForeignAmount())); }},
};
const Field& FieldOf(const FOTxListColumn& column) {
    return *std::ranges::find(kFields, column.GetField(), &Field::field);
}

}  // namespace

struct FOTxlTag {
    FormObjTag* object = nullptr;  // null once its window has gone
    uint32_t flags = 0;
    void* refCon = nullptr;
    FOTxlListProc procedure = nullptr;
    std::vector<FOTxListColumn> columns;
    TxListTag* lines = nullptr;  // null before the first filling
    uint32_t chosen = 0;         // number of the line
    std::map<uint32_t, TransLock*>
        ticked;  // by the number of the line; with its lock, if the list takes them

    const ItemInTxListTag* Row(int32_t row) const {
        return lines ? static_cast<const ItemInTxListTag*>(lines->GetRow(row)) : nullptr;
    }
    void Untick(uint32_t line) {
        auto tick = ticked.find(line);
        if (tick == ticked.end()) return;
        if (tick->second) tick->second->Release();
        ticked.erase(tick);
    }
    void UntickAll() {
        while (!ticked.empty()) Untick(ticked.begin()->first);
    }
    bool Fill(const TCritType& criteria);
    bool Toggle(int32_t row);
    bool Tick(const ItemInTxListTag& row);
    void HearOfTicked(const TxUpdateTag& line, bool isDeleted);
};

bool FOTxlTag::Fill(const TCritType& criteria) {
    constexpr int16_t kNoRowsOfItsOwn = 0;
    TCritType wanted(criteria);
    CloseTxList(std::exchange(lines, nullptr));
    UntickAll();
    auto hear = [](TxListTag* lines, TxListProcMsgTag message, int64_t a, int64_t b) -> int64_t {
        auto* list = static_cast<FOTxlTag*>(TxListGetRefCon(lines));
        if (list->procedure) list->procedure(list, lines, message, a, b);
        if (message != kTxListAdded && message != kTxListRemoved && message != kTxListChanged) return 0;
        if (message != kTxListAdded) {
            list->HearOfTicked(*reinterpret_cast<TxUpdateTag*>(a), message == kTxListRemoved);
        }
        if (list->object) CountListRows(list->object);
        return 0;
    };
    return SUCCEEDED(
        CreateTxList(&wanted, hear, nullptr, nullptr, this, kNoRowsOfItsOwn, 0, &lines, nullptr));
}

bool FOTxlTag::Tick(const ItemInTxListTag& row) {
    if (!(flags & kTxlLocksTicked)) {
        ticked[row.recNum] = nullptr;
        return true;
    }
    LockReturnInfoType info;
    TransLock* lock =
        TransLock::AcquireLock(&info, nullptr, row.masterRecNum, row.writeCount, row.recNum, row.view);
    if (lock) ticked[row.recNum] = lock;
    if (!lock && (flags & kTxlTellsRefusals)) MU_TransInUseMsg(WhoHasTheLock(info), row.view).ShowMessage();
    return lock != nullptr;
}

// Without a column for the tick the row is only chosen.
bool FOTxlTag::Toggle(int32_t index) {
    const ItemInTxListTag* row = Row(index);
    const bool hasTicks = std::ranges::any_of(
        columns, [](const FOTxListColumn& column) { return column.GetField() == kTxlTick; });
    if (!row || !hasTicks) return false;
    if (!ticked.contains(row->recNum)) return Tick(*row);
    Untick(row->recNum);
    return true;
}

void FOTxlTag::HearOfTicked(const TxUpdateTag& line, bool isDeleted) {
    if (!ticked.contains(line.recNum)) return;
    const TxListProcMsgTag message = isDeleted ? kTxlTickedDeleted : kTxlTickedChanged;
    const bool isHandled = procedure && procedure(this, lines, message, int64_t(&line), 0);
    if (isDeleted || !isHandled) Untick(line.recNum);
    if (isHandled) return;
    isDeleted ? MU_TransDeletedMsg(line.view, kDeletedFromList).ShowMessage()
              : MU_TransChangedMsg(line.view).ShowMessage();
}

FOTxlTag* FOTxlCreate(FormObjTag* object, uint32_t options, void* refCon, FOTxlListProc procedure,
                      const std::vector<FOTxListColumn>& columns) {
    if (!object || !object->list) return nullptr;
    auto* list = new FOTxlTag{object, options, refCon, procedure, columns, nullptr, 0, {}};
    object->list->transactions = list;
    return list;
}

void FOTxlDestroy(FOTxlTag* list) {
    if (!list) return;
    list->UntickAll();
    CloseTxList(list->lines);
    if (list->object) list->object->list->transactions = nullptr;
    delete list;
}

void FOTxlObjectGone(FOTxlTag* list) {
    list->object = nullptr;
}

int64_t FOTxlMsgHandler(FOTxlTag* list, FormObjTag*, FormEventType event, int64_t d1, int64_t) {
    if (!list) return 0;
    switch (event) {
        case kFormListCount:
            return FOTxlGetCount(list);
        case kFormListRowClick:
            return list->Toggle(int32_t(d1));
        case kFormListFill:
            if (d1) {
                list->Fill(*reinterpret_cast<TCritType*>(d1));
            } else if (list->lines) {
                list->Fill(*list->lines->GetCrit());
            }
            if (list->object) CountListRows(list->object);
            return 0;
        default:
            return 0;
    }
}

int32_t FOTxlGetCount(FOTxlTag* list) {
    return list->lines ? list->lines->GetCount() : 0;
}
bool FOTxlGetCheck(FOTxlTag* list, int32_t row) {
    return list->Row(row) && list->ticked.contains(list->Row(row)->recNum);
}
uint32_t FOTxlGetRecNum(FOTxlTag* list, int32_t row) {
    return list->Row(row) ? list->Row(row)->recNum : 0;
}
TViewType FOTxlGetView(FOTxlTag* list, int32_t row) {
    return list->Row(row) ? list->Row(row)->view : TVIEW_ANY;
}

void FOTxlChoose(FOTxlTag* list, int32_t row) {
    list->chosen = FOTxlGetRecNum(list, row);
}
int32_t FOTxlGetChosenRow(FOTxlTag* list) {
    for (int32_t row = 0; list->chosen && row < FOTxlGetCount(list); ++row) {
        if (FOTxlGetRecNum(list, row) == list->chosen) return row;
    }
    return kNoListRow;
}

TransLock* FOTxlGetTransLock(FOTxlTag* list, int32_t row) {
    return FOTxlGetCheck(list, row) ? list->ticked[list->Row(row)->recNum] : nullptr;
}
void FOTxlReleaseTransLock(FOTxlTag* list, int32_t row) {
    if (TransLock* lock = FOTxlGetTransLock(list, row)) {
        list->ticked[list->Row(row)->recNum] = nullptr;
        lock->Release();
    }
}

// --- Drawing ---

namespace {

constexpr int32_t kInset = 6, kTickSize = 14;

void DrawTick(GDrawDeviceType& device, const RECT& cell, bool isOn) {
    const int32_t top = (cell.top + cell.bottom - kTickSize) / 2;
    device.SetFG(kColourFooterText);
    device.FrameRoundRect({cell.left, top, cell.left + kTickSize, top + kTickSize}, 2);
    if (isOn) device.TextInBox({cell.left + 1, cell.top, cell.right, cell.bottom}, "✓", kLeft);
}

}  // namespace

void FOTxlDraw(FOTxlTag* list, ListObjDrawTag& part) {
    const ItemInTxListTag* row = list->Row(int32_t(part.row));
    const TargType line = part.part == kListRow && row ? TargType(row->recNum, kFeatureLookOnly) : TargType();
    int32_t spare = part.rect.right - part.rect.left;
    for (const FOTxListColumn& column : list->columns) spare -= FieldOf(column).width;
    int32_t left = part.rect.left;
    for (const FOTxListColumn& column : list->columns) {
        const Field& field = FieldOf(column);
        // The last column but the amount takes the room that is left.
        const bool takesRest =
            &column == &list->columns[list->columns.size() - (list->columns.size() > 1 ? 2 : 1)];
        const int32_t width = field.width + (takesRest ? std::max(spare, 0) : 0);
        const RECT cell{left + kInset, part.rect.top, left + width - kInset, part.rect.bottom};
        left += width;
        part.device->SetFG(kColourLines);
        part.device->MoveTo(left - 1, part.rect.top);
        part.device->LineTo(left - 1, part.rect.bottom - 1);
        part.device->SetFG(kColourText);
        if (part.part == kListTitles) {
            part.device->TextInBox(cell, HostText(kTextsListColumns, field.field), field.justification);
        } else if (field.field == kTxlTick) {
            DrawTick(*part.device, cell, FOTxlGetCheck(list, int32_t(part.row)));
        } else {
            part.device->TextInBox(cell, field.text(line), field.justification);
        }
    }
}
