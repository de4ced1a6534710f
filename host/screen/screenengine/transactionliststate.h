#pragma once
// What a list of transactions (transactionlist.h) keeps. Used inside this library.

#include <map>
#include <memory>
#include <optional>
#include <set>

#include "host/screen/screenengine/transactionlist.h"

struct FOTxlTag {
    struct Column {
        FOTxDictFieldType field;
        std::optional<Util::TString> title = {};  // the form's own
        int32_t width = 0;                        // likewise
        std::unique_ptr<TxListFormattingRules> rules = {};
    };
    struct GroupedRow {
        int32_t row;  // or kTxlGroupTitle
        Util::TString title;
    };

    const TargType* Line(int32_t row) const { return lines ? lines->GetLine(row) : nullptr; }
    Column* Find(FOTxDictFieldType field);
    void Fill(const TCritType& criteria, const std::optional<CTxGenericSortBag>& sort);
    void Hear(TxListProcMsgTag message, int64_t a, int64_t b);
    void HearOfTicked(const TxUpdateTag& update);
    void ShowRows();
    void Regroup();
    void Unlock(uint32_t line);
    void ForgetTicks();

    FormObjTag* object = nullptr;  // null once its window has gone
    uint32_t flags = 0;
    void* refCon = nullptr;
    FOTxlListProc procedure = nullptr;
    TxListProc filter = nullptr;
    FOTxlClientProc client = nullptr;
    FOTxlGroup (*groupOf)(const TargType& line) = nullptr;
    std::vector<Column> columns;
    std::optional<std::pair<FOTxDictFieldType, bool>> shownSort;  // and whether it descends
    std::optional<CTxGenericSortBag> order;
    TxListTag* lines = nullptr;       // null before the first filling
    std::vector<GroupedRow> grouped;  // the rows of the object, when there are groups

    // By the numbers of the lines
    uint32_t chosen = 0;
    std::set<uint32_t> ticked;
    std::map<uint32_t, TransLock*> locks;
};
