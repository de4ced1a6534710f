#pragma once
// What a printed form says: the texts of its pages, ready to be laid out (formpages.h). They are taken from
// the transaction as it stands, with the fields and columns that its template has on in print. What is empty
// everywhere is left out.

#include <QString>
#include <vector>

#include "host/documents/templatedesigns/formstyle.h"

class CTransaction;

struct FormContent {
    struct Value {
        QString label, text;
    };
    struct Column {
        QString title;
        int width;  // in points; 0 takes the room that is left
        bool isFigure;
        bool isDate = false;
    };
    struct Line {
        enum Kind { kItem, kGroup, kSum };
        Kind kind;
        std::vector<QString> cells;
        QString carried;  // the sum of all lines down to this one; empty on slips
    };
    struct Total {
        QString label, text;
        bool isGrand;
    };

    QString company;
    QString contact;  // its address, telephone number, e-mail address: a line each
    QString title, number;
    std::vector<Value> identity;   // date and number
    std::vector<Value> addresses;  // whose form it is, where it goes
    std::vector<Value> terms;      // the row above the lines
    std::vector<Column> columns;
    std::vector<Line> lines;
    std::vector<Total> totals;
    QString message, memo;
    QString stamp;
    bool isStampAlarming = false;
    bool isForWindowEnvelope = false;  // the first address shows through it when the sheet is folded in three
};

FormContent ContentOfCompany();  // who it is from, and nothing else yet

// `kind` tells a slip without prices from the form itself.
FormContent ContentOf(const CTransaction& transaction, CFormStyle& style, int32_t kind = kPrintForm);
