#pragma once
// A window on paper: its fields with their labels in columns, the line table with all its rows over as many
// pages as it takes, the rest below. Empty fields, buttons and whatever else only serves the screen stay
// away.

#include <QPainter>
#include <QPdfWriter>
#include <memory>

#include "host/screenengine/records.h"

class Paper {
  public:
    explicit Paper(const char* path);
    bool IsWritten() const;
    void Print(FormWinTag* window);

  private:
    struct Column {
        QString title;
        int16_t id;
        int left, width;
        bool isFigure;
    };

    void StartPage();
    void NeedRoom(int height);  // another page when it is not there
    void PrintFields(const std::vector<FormObjTag*>& fields);
    void PrintTotals(const std::vector<FormObjTag*>& totals);
    void PrintTable(TevraTableTag* table);
    void PrintTitles(const std::vector<Column>& columns);
    void PrintRow(TevraTableTag* table, const std::vector<Column>& columns, int64_t row);
    std::vector<Column> ColumnsOf(const TevraTableTag& table) const;

    QPdfWriter m_writer;
    std::unique_ptr<QPainter> m_painter;
    QString m_title, m_company;
    int m_width = 0, m_height = 0;  // between the margins, at 96 dots per inch
    int m_top = 0;                  // of what comes next
    int m_page = 0;
};
