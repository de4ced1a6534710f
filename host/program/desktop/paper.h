#pragma once
// A window on paper: its fields with their labels in columns, the line table with all its rows over as many
// pages as it takes, the rest below. Empty fields, buttons and whatever else only serves the screen stay
// away. Lists that a form prints (commandshell/printlists.h) look the same.

#include <QPagedPaintDevice>
#include <QPainter>
#include <memory>

#include "host/program/desktop/look.h"
#include "host/screen/screenengine/records.h"

struct PrintedList;

class Paper {
  public:
    Paper(QPagedPaintDevice& device, int dotsPerInch);  // a printer or a file
    bool IsWritten() const;
    void Print(FormWinTag* window);
    void Print(const PrintedList& list);

  private:
    struct Column {
        QString title;
        int16_t id;
        int left, width;
        bool isFigure;
    };

    bool Begin();
    void StartPage();
    void NeedRoom(int height);  // another page when it is not there
    void PrintFields(const std::vector<FormObjTag*>& fields);
    void PrintTotals(const std::vector<FormObjTag*>& totals);
    void PrintLabelled(const std::vector<std::pair<QString, QString>>& fields);  // label and text
    void PrintTable(TevraTableTag* table);
    void FitColumns(std::vector<Column>& columns, const std::vector<std::vector<QString>>& rows) const;
    void PrintTitles(const std::vector<Column>& columns);
    void PrintRow(const std::vector<Column>& columns, const std::vector<QString>& texts, Look::Face face);
    std::vector<Column> ColumnsOf(const TevraTableTag& table) const;

    QPagedPaintDevice& m_device;
    const int m_dotsPerInch;
    std::unique_ptr<QPainter> m_painter;
    QString m_title, m_company;
    int m_width = 0, m_height = 0;  // between the margins, at 96 dots per inch
    int m_top = 0;                  // of what comes next
    int m_page = 0;
};
