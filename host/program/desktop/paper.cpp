#include "host/program/desktop/paper.h"

#include <QFontMetrics>
#include <QPageLayout>
#include <algorithm>
#include <functional>
#include <utility>

#include "host/books/settingsstore/prefs.h"
#include "host/books/storekernel/companyfile.h"
#include "host/program/desktop/fieldtraits.h"
#include "host/program/desktop/look.h"
#include "host/program/desktop/objectview.h"
#include "host/screen/commandshell/printlists.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/screentext.h"

namespace {

constexpr int kFieldColumns = 3, kGap = 16, kLabelLine = 16, kTextLine = 18, kCellInset = 4, kRowPadding = 6,
              kTitleRow = 24, kFooterHeight = 20;
constexpr double kMargin = 0.6;  // inches

// What stands in a panel at the side is for the screen.
bool IsInPanel(const FormObjTag* object) {
    const SubFormTag* subForm = object->manager->subForm;
    return subForm && RoleOf(*subForm->object) == Role::kPanel;
}

bool IsPrinted(const FormObjTag* object) {
    if (IsInPanel(object)) return false;
    if (object->type == ObjectType::kCheck) return object->isChecked;
    return object->IsField() && !ShownText(*object).isEmpty();
}

bool IsTotal(const FormObjTag* object) {
    FieldTraits traits = TraitsOf(*object);
    return traits.isShownOnly && traits.isFigure;
}

QString LabelText(const FormObjTag* object) {
    return Look::Calm(QString::fromStdString(ScreenText::LabelOf(object)));
}

}  // namespace

Paper::Paper(QPagedPaintDevice& device, int dotsPerInch) : m_device(device), m_dotsPerInch(dotsPerInch) {
    m_device.setPageMargins(QMarginsF(kMargin, kMargin, kMargin, kMargin), QPageLayout::Inch);
    QRectF room = m_device.pageLayout().paintRect(QPageLayout::Inch);
    m_width = int(room.width() * 96);
    m_height = int(room.height() * 96) - kFooterHeight;
}

bool Paper::IsWritten() const {
    return m_painter != nullptr;
}

bool Paper::Begin() {
    auto painter = std::make_unique<QPainter>();
    if (!painter->begin(&m_device)) return false;
    m_painter = std::move(painter);
    double scale = m_dotsPerInch / 96.0;
    m_painter->scale(scale, scale);
    if (CompanyFile::Current()) m_company = TextOf(PrefGetPrefHandle()->GetCompanyName());
    return true;
}

void Paper::Print(const PrintedList& list) {
    if (!Begin()) return;
    m_title = TextOf(list.title);
    StartPage();
    std::vector<std::pair<QString, QString>> values;
    for (const PrintedList::Value& value : list.values) {
        if (!TextOf(value.text).trimmed().isEmpty())
            values.emplace_back(TextOf(value.label), TextOf(value.text));
    }
    PrintLabelled(values);
    int total = 0, left = 0;
    for (const PrintedList::Column& column : list.columns) total += column.width;
    std::vector<Column> columns;
    for (const PrintedList::Column& column : list.columns) {
        const int width = column.width * m_width / total;
        columns.push_back({QString(), 0, left, width, column.isRight});
        left += width;
    }
    std::vector<std::vector<QString>> rows;
    for (const PrintedList::Row& row : list.rows) {
        std::vector<QString>& texts = rows.emplace_back();
        for (const Util::TString& cell : row.cells) texts.push_back(TextOf(cell));
        texts.resize(columns.size());
    }
    FitColumns(columns, rows);
    for (size_t n = 0; n < rows.size(); ++n) {
        const std::vector<QString>& texts = rows[n];
        if (list.rows[n].isTitle) {
            for (size_t i = 0; i < columns.size(); ++i) columns[i].title = texts[i];
            PrintTitles(columns);
        } else {
            PrintRow(columns, texts, list.rows[n].isStrong ? Look::kFaceHeading : Look::kFaceText);
        }
    }
    m_painter->end();
}

void Paper::Print(FormWinTag* window) {
    if (!Begin()) return;
    m_title = TextOf(window->title);
    std::vector<FormObjTag*> fields, objects = ScreenText::ObjectsInSight(window);
    for (const FormObjTag* object : objects) {
        if (RoleOf(*object) == Role::kTitle) m_title = TextOf(object->title);
    }
    StartPage();
    for (FormObjTag* object : objects) {
        if (IsPrinted(object)) fields.push_back(object);
        if (!object->table) continue;
        PrintFields(std::exchange(fields, {}));
        PrintTable(object->table);
    }
    bool hasTable =
        std::any_of(objects.begin(), objects.end(), [](FormObjTag* object) { return object->table; });
    if (hasTable) {
        auto totals = std::stable_partition(fields.begin(), fields.end(), std::not_fn(&IsTotal));
        PrintTotals({totals, fields.end()});
        fields.erase(totals, fields.end());
    }
    PrintFields(fields);
    m_painter->end();
}

// On the right, under the amounts of the table.
void Paper::PrintTotals(const std::vector<FormObjTag*>& totals) {
    constexpr int kAmountWidth = 110;
    for (const FormObjTag* total : totals) {
        bool isGrand = RoleOf(*total) == Role::kTotal;
        int height = isGrand ? kTextLine + kRowPadding : kTextLine;
        NeedRoom(height);
        Look::DrawLine(*m_painter, {0, m_top, m_width - kAmountWidth, height},
                       Qt::AlignVCenter | Qt::AlignRight, Look::kFaceLabel, Look::kLabel, LabelText(total));
        Look::DrawLine(*m_painter, {m_width - kAmountWidth, m_top, kAmountWidth - kCellInset, height},
                       Qt::AlignVCenter | Qt::AlignRight, isGrand ? Look::kFaceTotal : Look::kFaceText,
                       Look::kText, ShownText(*total));
        m_top += height;
    }
}

void Paper::StartPage() {
    if (m_page++ > 0) m_device.newPage();
    Look::DrawLine(*m_painter, {0, 0, m_width, 30}, Qt::AlignVCenter,
                   m_page == 1 ? Look::kFaceTitle : Look::kFaceStrong, Look::kTitle, m_title);
    Look::DrawLine(*m_painter, {0, 0, m_width, 30}, Qt::AlignVCenter | Qt::AlignRight, Look::kFaceText,
                   Look::kLabel, m_company);
    m_painter->fillRect(QRectF(0, 38, m_width, 0.5), QColor(Look::kFieldLine));
    Look::DrawLine(*m_painter, {0, m_height, m_width, kFooterHeight}, Qt::AlignBottom | Qt::AlignRight,
                   Look::kFaceLabel, Look::kLabel, QString("Page %1").arg(m_page));
    m_top = 52;
}

void Paper::NeedRoom(int height) {
    if (m_top + height > m_height) StartPage();
}

// In columns, row by row, each with its label above it.
void Paper::PrintFields(const std::vector<FormObjTag*>& fields) {
    std::vector<std::pair<QString, QString>> texts;
    for (const FormObjTag* field : fields) {
        texts.emplace_back(LabelText(field), QString::fromStdString(ScreenText::ValueOf(field)));
    }
    PrintLabelled(texts);
}

void Paper::PrintLabelled(const std::vector<std::pair<QString, QString>>& fields) {
    int width = (m_width - (kFieldColumns - 1) * kGap) / kFieldColumns;
    for (size_t first = 0; first < fields.size(); first += kFieldColumns) {
        size_t end = std::min(first + kFieldColumns, fields.size());
        int height = 0;
        for (size_t i = first; i < end; ++i) {
            QRect text = QFontMetrics(Look::Font(Look::kFaceText))
                             .boundingRect(0, 0, width, 1000, Qt::TextWordWrap, fields[i].second);
            height = std::max({height, text.height(), kTextLine});
        }
        NeedRoom(kLabelLine + height);
        for (size_t i = first; i < end; ++i) {
            int left = int(i - first) * (width + kGap);
            Look::DrawLine(*m_painter, {left, m_top, width, kLabelLine}, Qt::AlignVCenter, Look::kFaceLabel,
                           Look::kLabel, fields[i].first);
            Look::DrawLine(*m_painter, {left, m_top + kLabelLine, width, height},
                           Qt::AlignTop | Qt::TextWordWrap, Look::kFaceText, Look::kText, fields[i].second);
        }
        m_top += kLabelLine + height + kGap / 2;
    }
}

// --- Line tables ---

std::vector<Paper::Column> Paper::ColumnsOf(const TevraTableTag& table) const {
    int total = 0, left = 0;
    auto widthOf = [](const TevraTableFieldType& field) {
        return std::max(field.width, field.stretches ? 240 : 40);
    };
    for (const TevraTableFieldType& field : table.fields) total += field.visible ? widthOf(field) : 0;
    std::vector<Column> columns;
    for (const TevraTableFieldType& field : table.fields) {
        if (!field.visible) continue;
        int width = widthOf(field) * m_width / total;
        columns.push_back({TextOf(field.title), field.id, left, width, TraitsOf(field.kind).isFigure});
        left += width;
    }
    return columns;
}

void Paper::PrintTable(TevraTableTag* table) {
    std::vector<Column> columns = ColumnsOf(*table);
    if (columns.empty()) return;
    std::vector<std::vector<QString>> rows;
    for (int64_t row = 0; row < TableGetTotRows(table); ++row) {
        std::vector<QString>& texts = rows.emplace_back();
        for (const Column& column : columns) {
            texts.push_back(QString::fromStdString(ScreenText::CellOf(table, row, column.id)));
        }
    }
    FitColumns(columns, rows);
    NeedRoom(kTitleRow + 2 * kTextLine);
    PrintTitles(columns);
    for (const std::vector<QString>& texts : rows) PrintRow(columns, texts, Look::kFaceText);
    m_top += kGap;
}

// No word and no figure is cut beside a column that has room to spare, even in the letters of a total.
void Paper::FitColumns(std::vector<Column>& columns, const std::vector<std::vector<QString>>& rows) const {
    const QFontMetrics titles(Look::Font(Look::kFaceLabel)), texts(Look::Font(Look::kFaceHeading));
    std::vector<int> needed;
    int lacking = 0, spare = 0;
    for (size_t i = 0; i < columns.size(); ++i) {
        int widest = titles.horizontalAdvance(Look::Calm(columns[i].title));
        for (const std::vector<QString>& row : rows) {
            for (const QString& word : columns[i].isFigure ? QStringList(row[i]) : row[i].split(' '))
                widest = std::max(widest, texts.horizontalAdvance(word));
        }
        needed.push_back(widest + 2 * kCellInset + 1);
        lacking += std::max(needed[i] - columns[i].width, 0);
        spare += std::max(columns[i].width - needed[i], 0);
    }
    const int moved = std::min(lacking, spare);
    if (moved == 0) return;
    int left = 0;
    for (size_t i = 0; i < columns.size(); ++i) {
        const int missing = needed[i] - columns[i].width;
        columns[i].width += missing * moved / (missing > 0 ? lacking : spare);
        columns[i].left = std::exchange(left, left + columns[i].width);
    }
}

void Paper::PrintTitles(const std::vector<Column>& columns) {
    m_painter->fillRect(QRect(0, m_top, m_width, kTitleRow), QColor(Look::kHeader));
    for (const Column& column : columns) {
        QRect cell(column.left + kCellInset, m_top, column.width - 2 * kCellInset, kTitleRow);
        Look::DrawLine(*m_painter, cell,
                       Qt::AlignVCenter | (column.isFigure ? Qt::AlignRight : Qt::AlignLeft),
                       Look::kFaceLabel, Look::kTitle, Look::Calm(column.title));
    }
    m_top += kTitleRow;
}

void Paper::PrintRow(const std::vector<Column>& columns, const std::vector<QString>& texts, Look::Face face) {
    QFontMetrics metrics(Look::Font(face));
    int height = kTextLine;
    for (size_t i = 0; i < columns.size(); ++i) {
        QRect text =
            metrics.boundingRect(0, 0, columns[i].width - 2 * kCellInset, 1000, Qt::TextWordWrap, texts[i]);
        height = std::max(height, text.height());
    }
    height += kRowPadding;
    if (m_top + height > m_height) {
        StartPage();
        PrintTitles(columns);
    }
    for (size_t i = 0; i < columns.size(); ++i) {
        QRect cell(columns[i].left + kCellInset, m_top + kRowPadding / 2, columns[i].width - 2 * kCellInset,
                   height);
        Look::DrawLine(
            *m_painter, cell,
            Qt::AlignTop | Qt::TextWordWrap | (columns[i].isFigure ? Qt::AlignRight : Qt::AlignLeft), face,
            Look::kText, texts[i]);
    }
    m_top += height;
    m_painter->fillRect(QRectF(0, m_top, m_width, 0.5), QColor(Look::kGridLine));
}
