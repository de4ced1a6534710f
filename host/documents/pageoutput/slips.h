#pragma once
// What prints without a template: checks with their vouchers, slips (a bill, a payment's stub) and sheets of
// labels. Whoever prints says what stands there, as texts; where it stands is decided here.

#include <memory>
#include <vector>

#include "host/documents/pageoutput/printforms.h"
#include "host/ground/base/tstring.h"

struct PaperTable {
    struct Column {
        const char* title;
        int32_t weight;  // its share of the width
        bool isFigure = false;
    };
    struct Fact {
        Util::TString label, value;
    };
    std::vector<Column> columns;
    std::vector<std::vector<Util::TString>> rows;
    std::vector<Fact> totals;
    bool isShaded = false;  // every second row
    bool wraps = false;     // a text that is too long for its column goes on below
};

// One page: the check in the top third, its voucher below.
struct PaperCheck {
    static constexpr size_t kVoucherRows = 30, kMessageRows = 5;  // which a message takes of them
    Util::TString company, date, number, payee, address, memo, amount, words, account;
    PaperTable voucher;
    Util::TString message;  // below the voucher
    bool isLarge = false;   // the type of the check itself
};

// Begins a page, and takes as many as its rows need.
struct PaperSlip {
    Util::TString title, company, addresseeLabel, addressee, stamp, memo, heading;
    std::vector<PaperTable::Fact> facts;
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
    void Print(const PaperSlip& slip);
    void PrintLabels(const std::vector<Util::TString>& addresses);
    bool End();  // false: nothing was printed

  private:
    struct State;
    std::unique_ptr<State> m_state;
};
