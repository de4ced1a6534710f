#pragma once
// A report as it stands at one moment: a title, columns and rows of texts. It is shown in a window of its
// own, where a row opens its transaction, or printed.

#include <functional>
#include <vector>

#include "host/ground/base/ids.h"
#include "host/ground/base/system.h"
#include "host/ground/base/tstring.h"

struct PlainReport {
    struct Column {
        Util::TString title;
        int32_t width;  // against the others: together they fill the window
        bool isRight = false;
    };
    struct Row {
        std::vector<Util::TString> cells;
        TxnRecordIDType transaction;  // 0: none
        bool isTotal = false;
        bool isHeading = false;  // of the rows below it
    };

    Util::TString title, subtitle;
    std::vector<Column> columns;
    std::vector<Row> rows;
    int32_t chosen = -1;  // row to begin with; -1 none
    // Reads it anew after each change of the books; without it the report stays as it was.
    std::function<PlainReport()> again = nullptr;
};

HWND ShowReport(PlainReport report);
bool PrintReport(const PlainReport& report);  // false: the user has cancelled, or nothing could be printed
