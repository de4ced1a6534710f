#pragma once
// Prints a list from a form: values above it, then rows in columns. The form answers the texts; how the page
// is laid out stands in printlists/<id>-<name>.info:
//   title "History of Invoice"
//   label "Customer"                       one for each value above the list, "" for none
//   column { justify right }               each is as wide as its texts

#include <vector>

#include "host/ground/base/system.h"
#include "host/ground/base/tstring.h"

enum PListMsgTag : int32_t {
    kPrintHeader = 0,  // the values, in the order of the labels
    kPrintRow = 1,     // with a PListRowInfo*
};
struct PListRowInfo {
    int32_t emphasis = 0;  // 1 titles and totals
    int32_t lines = 0;     // 3 titles
    int32_t rowKind = 0;
    uint32_t flags = 0;
};
// Texts joined by CatStrings, which the printer frees; null: none, or the end of the rows.
using PListProc = char* (*)(void* data, PListMsgTag message, int32_t row, int64_t parameter);

// False in the answer (0): the user has cancelled, or nothing could be printed.
int32_t PListResPrint(HINSTANCE module, int32_t list, void* data, PListProc procedure, int32_t rows,
                      int16_t* jobType, HWND window);

// What goes to the printer. The desktop view brings one; without it nothing is printed.
struct PrintedList {
    struct Value {
        Util::TString label, text;
    };
    struct Column {
        bool isRight;
    };
    struct Row {
        std::vector<Util::TString> cells;
        bool isTitle = false;  // stands on each page that follows
        bool isStrong = false;
    };
    Util::TString title;
    std::vector<Value> values;
    std::vector<Column> columns;
    std::vector<Row> rows;
};
void SetListPrinter(bool (*print)(const PrintedList& list));
bool SendToListPrinter(const PrintedList& list);
