// How numbers and dates get into the quick view: typed, scanned or pasted.

#include <algorithm>
#include <cstring>
#include <string>

#include "host/books/postingkernel/serialnumbers.h"
#include "host/documents/postingmodel/serialnumberqueries.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/barcodereader.h"
#include "host/screen/screenengine/linetable.h"
#include "host/screen/screenengine/messages.h"
#include "host/services/addonfunctions/rdepastehelper.h"
#include "src/framework/module.h"
#include "src/inventorytools/numbertexts.h"
#include "src/inventorytools/serialnumbersquickview.h"

namespace {

constexpr int16_t kTexts = 14586, kSeparators = 3, kNameOfSpace = 4;

Util::TString Trimmed(Util::TString text) {
    text.Trim();
    return text;
}

}  // namespace

// --- Typing ---

char SerialNumbersQuickViewDlg::FindSeparator(Util::TString number) {
    // Loaded from the resource once, on the first call. Blanks at the ends are trimmed and don't
    // count, so " A1 " passes while "A 1" is caught if a space is among the separators. The loop
    // stops at the terminating zero, which strchr would find in any string.
    static const Util::TString separators(GetTabrixInstance(), kTexts, kSeparators);
    number.Trim();
    for (const char* separator = separators; *separator; ++separator) {
        if (std::strchr(number, *separator)) return *separator;
    }
    return 0;
}

bool SerialNumbersQuickViewDlg::ValidateSerialNumberOptionalPopup(const Util::TString& number, bool tells) {
    constexpr int32_t kHasSeparator = 2774;
    const char found = FindSeparator(number);
    // With `tells` off the verdict is the same, just without a message.
    if (!found || !tells) return !found;
    const Util::TString name =
        found == ' ' ? Util::TString(GetTabrixInstance(), kTexts, kNameOfSpace) : Util::TString(&found, 1);
    Util::TString text;
    text.Format(HostText(kTextsWarnings, kHasSeparator), name.c_str());
    KXWarnMsgO3(0, KX_HERE, text);
    return false;
}

bool SerialNumbersQuickViewDlg::MultiSerialNumbersStringLengthVerification(
    const std::vector<Util::TString>& numbers, bool tells) {
    const bool doFit = DoNumbersFit(0, numbers);
    if (!doFit && tells) TellTooManyNumbers();
    return doFit;
}

// Tries the number on a copy of the list, so a refusal leaves m_rows as it was. The row may lie
// behind the last one: with 2 rows and row 4 the copy grows to 5 entries, the gap being empty.
bool SerialNumbersQuickViewDlg::MayEnterNumber(size_t row, const Util::TString& number, bool tells) const {
    if (!ValidateSerialNumberOptionalPopup(number, tells)) return false;
    std::vector<Util::TString> numbers = GetNumbers();
    numbers.resize(std::max(numbers.size(), row + 1));
    numbers[row] = Trimmed(number);
    // An emptied cell passes without the length test, so a list that is too long can still be
    // shortened.
    return numbers[row].IsEmpty() || MultiSerialNumbersStringLengthVerification(numbers, tells);
}

// A date that the number has already is only changed when the user says so.
bool SerialNumbersQuickViewDlg::UpdateExpDate(const Row& row, DateType32 date) {
    // This decides whether the cell may take the date; the rows get it later, in
    // OnTableDataChanged. kUseNew also changes the date stored for the number, while kUndecided
    // lets the date into this line and leaves the stored one alone.
    if (row.expiry == date) return true;
    if (row.expiry.IsZero()) {
        if (m_areDatesEntered) *m_areDatesEntered = true;
        return true;
    }
    const DateChoice choice = AskWhichExpirationDate(m_item.GetName(), "serial number", row.number);
    if (choice == DateChoice::kUseNew) SetExpirationDateOf(m_item.GetRecNum(), row.number, date);
    if (choice == DateChoice::kKeepStored)
        TableDataChanged(Table(), kExpiryColumn);  // the old one shows again
    return choice != DateChoice::kKeepStored;
}

void SerialNumbersQuickViewDlg::OnTableDataChanged(size_t row, int16_t column) {
    Row& typed = *static_cast<Row*>(Table()->rowBuffer);
    if (column == kExpiryColumn) return RefreshExpDateColumn(typed.number, typed.expiry);
    // The whole row is built anew, so the date of the former number goes and the one known for the
    // new number comes. The table's buffer gets the same row, or it would still show the old
    // values.
    typed = m_rows[row] = RowOf(Trimmed(typed.number));
    EnableExpiry(row);
    ShowCount();
}

void SerialNumbersQuickViewDlg::RefreshExpDateColumn(const Util::TString& number, DateType32 date) {
    (*m_dates)[number] = date;
    // A number may stand in several rows but has one date, so its other rows must follow. Needs
    // m_dates, hence a dated view.
    for (Row& row : m_rows) {
        if (row.number == number) row.expiry = date;
    }
}

// --- Scanning: into the row with the cursor if that is empty, else behind the others ---

void SerialNumbersQuickViewDlg::OnBarcodeReceived(const char* text) {
    constexpr int32_t kNoSerialNumber = 1976;
    if (!BarcodeReader::StringCouldBeASerialNumber(text)) return KXWarnMsgO3(0, KX_HERE, kNoSerialNumber);
    // The row being edited has to pass first, because the cursor moves on below.
    if (!TableValidateRow(Table(), 1, 1)) return;
    auto row = size_t(Table()->currentRow);
    // A negative current row becomes a huge size_t and so also counts as behind the rows.
    if (row >= m_rows.size() || !m_rows[row].number.IsEmpty()) row = m_rows.size();
    if (!MayEnterNumber(row, text, true)) return;
    m_rows.resize(std::max(m_rows.size(), row + 1));
    m_rows[row] = RowOf(Trimmed(text));
    ShowRows();
    // Puts the cursor where the next scan belongs: with 3 filled rows that is row 3, one past the
    // end; if the last of them is empty, row 2.
    const size_t next = m_rows.size() - m_rows.back().number.IsEmpty();
    TableSelectRow(Table(), int64_t(next), 0, 0, 1);
}

// --- Pasting: a number a line, and its date in a second column ---

bool SerialNumbersQuickViewDlg::OnTableFieldOverridePaste(size_t row) {
    std::vector<std::vector<Util::TString>> lines;
    RDEPasteHelper::ParseClipBoardData(lines);
    // False leaves the paste to the table, true means that it was dealt with, even if refused.
    if (lines.empty()) return false;
    std::vector<Util::TString> all = GetNumbers();
    for (const auto& cells : lines) all.push_back(Trimmed(cells.front()));
    // Tested over old and new numbers together before anything changes, so a paste comes in whole
    // or not at all.
    if (!MultiSerialNumbersStringLengthVerification(all, true)) return true;
    const std::string item = std::to_string(m_item.GetRecNum());
    std::vector<Row> pasted, conflicts;
    for (const auto& cells : lines) {
        // The reference holds until the next emplace_back and must not be used beyond this pass.
        Row& added = pasted.emplace_back(RowOf(Trimmed(cells.front())));
        DateType32 date;
        const bool hasDate = cells.size() > 1 && StringToDate(cells[1], &date) && date.ValidDate();
        // A number with a separator still gets its row, without its date; the table colours it and
        // MayAccept stops at it.
        if (!IsDated() || !hasDate || FindSeparator(added.number)) continue;
        (*m_dates)[added.number] = added.expiry = date;
        // A number that the query doesn't find takes the pasted date without a question.
        if (date != GetExpirationDateOf(m_item.GetRecNum(), added.number) &&
            SerialNumberQueries::GetCountForGivenItemAndSerialLotNumber(item.c_str(), added.number) > 0)
            conflicts.push_back(added);
    }
    // Goes in before the given row; row 5 of a table with 3 rows becomes the end.
    m_rows.insert(m_rows.begin() + int64_t(std::min(row, m_rows.size())), pasted.begin(), pasted.end());
    ShowRows();
    // Has to follow the insertion, since settling changes the dates in m_rows.
    if (!conflicts.empty()) SettleConflicts(conflicts);
    return true;
}

void SerialNumbersQuickViewDlg::SettleConflicts(const std::vector<Row>& pasted) {
    std::vector<Util::TString> numbers;
    for (const Row& row : pasted) numbers.push_back(row.number);
    const DateChoice choice =
        AskWhichExpirationDate(m_item.GetName(), "serial number(s)", JoinNumbers(0, numbers));
    // Undecided keeps the pasted dates in the rows and the stored ones as they were.
    if (choice == DateChoice::kUndecided) return;
    for (const Row& row : pasted) {
        if (choice == DateChoice::kUseNew) SetExpirationDateOf(m_item.GetRecNum(), row.number, row.expiry);
        // Reading the stored date back serves both answers: after kUseNew it is the pasted one,
        // after kKeepStored the old one replaces what was pasted.
        RefreshExpDateColumn(row.number, GetExpirationDateOf(m_item.GetRecNum(), row.number));
    }
    ShowRows();
}
