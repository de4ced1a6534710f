#pragma once
// What prints without a template: checks with their vouchers, slips (a bill, a payment's stub) and sheets of
// labels. Whoever prints says what stands there, as texts; where it stands is decided here.

#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "host/documents/pageoutput/printforms.h"
#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/baltype.h"

struct PaperTable {
    struct Column {
        const char* title;
        bool isFigure = false;
    };
    struct Fact {
        Util::TString label, value;
    };
    struct Total {
        Util::TString label, value;
        bool isGrand = false;  // what the paper is about
    };

    std::vector<Column> columns;
    std::vector<std::vector<Util::TString>> rows;
    std::vector<Total> totals;
    std::vector<BalType> amounts;  // what each row adds to them: carried over to the next page
    std::function<Util::TString(const BalType&)> money;
    bool isShaded = false;  // every second row

    BalType Sum(size_t first = 0) const;  // of the amounts from there on
};

// One page: the check in the top third, its voucher below. Rows that find no room there are summed up.
struct PaperCheck {
    static constexpr size_t kVoucherRows = 30, kMessageRows = 5;  // of one line; a message takes some

    Util::TString company, date, number, payee, address, memo, amount, words, account;
    PaperTable voucher;
    Util::TString message;  // below the voucher
    bool isLarge = false;   // the type of the check itself
};

// Begins a page, and takes as many as its rows need.
struct PaperSlip {
    Util::TString title, number, addresseeLabel, addressee, stamp, heading;
    std::vector<PaperTable::Fact> identity, terms;  // at the title, and above the rows
    PaperTable table;
};

class SlipJob {
  public:
    explicit SlipJob(const char* title, PrintFormKind kind = kFormOfNoKind);  // asks for the printer
    ~SlipJob();

    bool IsOpen() const;
    bool IsCancelled() const;       // by the user; a job that is neither open nor cancelled has failed
    bool IsDivertedToFile() const;  // by the user, in place of a printer
    void Print(const PaperCheck& check);
    void Print(std::span<const PaperSlip> parts);  // of one paper, numbered together
    void PrintLabels(const std::vector<Util::TString>& addresses);
    bool End();  // false: nothing was printed

  private:
    struct State;
    std::unique_ptr<State> m_state;
};
