#pragma once
// The month that drops down from a date field. Arrows move by days and weeks, Page Up and Page Down by
// months.

#include <QDate>
#include <QWidget>
#include <functional>

class DatePanel : public QWidget {
  public:
    using Chosen = std::function<void(QDate)>;
    static void Open(QWidget* owner, const QRect& field, QDate date, Chosen chosen);

  protected:
    void paintEvent(QPaintEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;

  private:
    DatePanel(QWidget* owner, QDate date, Chosen chosen);
    QDate FirstShown() const;  // the first day of the week in which the month begins
    QRect DayRect(int day) const;
    QDate DayAt(const QPoint& point) const;  // invalid outside the days
    void Show(QDate date);
    void Choose(QDate date);

    QDate m_date;  // the marked day; its month is shown
    Chosen m_chosen;
};
