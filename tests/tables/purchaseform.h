#pragma once
// A window with one line table, as the purchase windows have it: text, quantity, price, amount, check, choice
// and combo columns, a footer with discount and total. It keeps its lines itself and writes down every
// message of the table, so that tests can hold the order against what a form relies on.

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "host/ground/baseruntime/baltype.h"
#include "host/screen/screenengine/combobox.h"
#include "host/screen/screenengine/linetable.h"

enum Column : int16_t {
    kItem = 1,
    kText = 2,
    kQuantity = 3,
    kPrice = 4,
    kAmount = 5,
    kBillable = 6,
    kStatus = 7,
    kUnit = 8
};
enum Footer : int16_t { kDiscount = 31, kTotal = 32, kEditTax = 33 };

constexpr HRESULT kErrNegativeQuantity = HRESULT(0x80041690);

struct Line {
    Util::TString item, text, unit;
    BalType quantity = refBalEmptyQty(), price = refBalEmptyQty(), amount = refBalEmptyDollar();
    uint8_t billable = 0;
    int32_t status = 0;

    template <auto Member>
    const auto& Get() const {
        return this->*Member;
    }
    template <auto Member>
    HRESULT Set(const std::remove_reference_t<decltype(std::declval<Line>().*Member)>& value, CBFunctor0) {
        this->*Member = value;
        amount = BalMultiply(quantity, price);
        return kOk;
    }
    HRESULT ValidateQuantity(const BalType& value) { return value.IsNegative() ? kErrNegativeQuantity : kOk; }
};

HINSTANCE TestModule();  // the layouts of these tests

class PurchaseForm {
  public:
    enum Buffers { kBinders, kValues };  // what a row buffer holds
    explicit PurchaseForm(Buffers buffers = kBinders);
    ~PurchaseForm();

    void AddLine(const char* item, const char* quantity = "", const char* price = "");
    std::string Items() const;  // of all lines, with blanks between them

    // What a person does, on the message loop.
    bool Enter(int64_t row, int16_t column);
    bool Type(const char* text);
    void Tab(bool backward = false);
    void Do(const std::function<void()>& action);

    std::string CellText(int64_t row, int16_t column);
    std::string FooterText(int16_t field);
    std::string Heard();  // messages since last asked: "29(0) 13(1)", w, and l where it is a column or count

    std::vector<std::unique_ptr<Line>> lines;
    Line dummy;
    ComboBox units{0};
    PickListTag* statuses;
    BalType discount = refBalEmptyDollar();
    std::map<PopMsgTag, std::function<int64_t(int64_t w, int64_t l)>> answers;  // in place of the form's own
    std::vector<int64_t> headersClicked;
    bool sorts = true;
    FormWinTag* window = nullptr;
    TevraTableTag* table = nullptr;

  private:
    static int64_t Procedure(FormWinTag*, FormEventType, FormObjTag*, int16_t, int64_t, int64_t);
    static int64_t HearTable(TevraTableTag*, PopMsgTag, int64_t, int64_t);
    static int64_t HearFooter(TevraTableTag*, PopMsgTag, int64_t, int64_t);
    int64_t Answer(TevraTableTag* asking, PopMsgTag message, int64_t w, int64_t l);
    void Bind(int64_t row, void* buffer);
    void Describe(TevraTableTag* described);
    BalType GetTotal() const;

    Buffers m_buffers;
    Util::TString m_memo, m_number;
    std::string m_heard;
};
