#pragma once
// What a paper says: its texts, ready to be laid out (formpages.h). Every kind of paper hands them over like
// this, so that all look alike. What is empty everywhere takes no room.

#include <QString>
#include <functional>
#include <vector>

struct FormContent {
    struct Value {
        QString label, text;
    };
    struct Column {
        static constexpr int kRest = 0, kFits = -1;

        QString title;
        int width = kFits;  // in points; or the room that is left, or what its texts need
        bool isFigure = false;
        bool isDate = false;
    };
    struct Line {
        enum Kind { kItem, kGroup, kSum, kTitles };  // the last: of the columns from there on
        Kind kind = kItem;
        std::vector<QString> cells;
        QString carried;  // the sum of all lines down to this one; empty where nothing is carried over
    };
    struct Total {
        QString label, text;
        bool isGrand = false;
    };

    QString company;
    QString contact;  // its address, telephone number, e-mail address: a line each
    QString title, number;
    std::vector<Value> identity;   // date and number
    std::vector<Value> addresses;  // whose form it is, where it goes
    std::vector<Value> terms;      // above the lines
    QString heading;               // of the lines
    std::vector<Column> columns;
    std::vector<Line> lines;
    std::vector<Total> totals;   // the last figures stand above them
    std::vector<Value> remarks;  // beside them
    QString stamp;
    bool isStampAlarming = false;
    bool isShaded = false;  // every second line

    // Below something else on its first sheet, from here on; in points. The head is a single line then.
    double top = 0;
    // What must not need a second sheet sums up the lines that find no room, from `first` on.
    std::function<QString(size_t first)> sumUp;
};

FormContent ContentOfCompany();  // who it is from, and nothing else yet
