/*
 * Keeps the choices behind one statement in a waiting message and brings them back. Save and Load
 * copy to and from a fixed record, with the on/off choices run through one shared table so that
 * both directions stay in step. LoadFromBlob reads a versioned byte stream instead, field by
 * field, through a reader that remembers when the bytes ran out, and takes the result over only
 * once everything was there.
 */
#include "src/billing/stmtcriteria.h"

#include <cstring>

#include "host/books/catalogmodel/lists.h"
#include "host/books/commonkit/moneytext.h"

namespace {

// Save and Load both walk this table, so a flag that is not listed here is neither stored nor
// restored. The order of the rows does not matter.
constexpr std::pair<uint8_t StatementOptions::*, uint8_t StatementMessage::*> kFlags[] = {
    {&StatementOptions::isPerJob, &StatementMessage::isPerJob},
    {&StatementOptions::suppressesZero, &StatementMessage::suppressesZero},
    {&StatementOptions::onlyPastDue, &StatementMessage::onlyPastDue},
    {&StatementOptions::showsInvoiceDetail, &StatementMessage::showsInvoiceDetail},
    {&StatementOptions::isInZipOrder, &StatementMessage::isInZipOrder},
    {&StatementOptions::suppressesBelow, &StatementMessage::suppressesBelow},
    {&StatementOptions::suppressesNoActivity, &StatementMessage::suppressesNoActivity},
    {&StatementOptions::suppressesInactive, &StatementMessage::suppressesInactive},
    {&StatementOptions::printsDueDate, &StatementMessage::printsDueDate},
};

// The first read that does not fit sets isCut for good; from then on each read gives 0 and takes
// nothing. With 3 bytes left, Long() fails, and a Flag() after it gives 0 as well, though its 2
// bytes are there. So callers read straight on and look at isCut once, at the end.
struct BlobReader {
    template <class Number>
    Number Read() {
        Number number = 0;
        isCut |= rest.size() < sizeof number;
        if (isCut) return 0;
        // Copied rather than cast, since a number may start at any address in the stream.
        std::memcpy(&number, rest.data(), sizeof number);
        rest = rest.subspan(sizeof number);
        return number;
    }
    int16_t Short() { return Read<int16_t>(); }
    int32_t Long() { return Read<int32_t>(); }
    uint8_t Flag() { return uint8_t(Short()); }

    std::span<const char> rest;
    bool isCut = false;
};

// What each version of the stream was the first to have.
enum Version : int32_t { kAccount = 3, kOptions = 4, kInnerVersion = 5, kLongNumbers = 6, kDecimals = 7 };
enum InnerVersion : int16_t { kDueDate = 5, kShortType = 6, kLongType = 7 };

// Before there were decimals: cents in six bytes, the high part first.
BalType ReadAmount(BlobReader& blob, int32_t version) {
    BalType amount;
    if (version >= kDecimals) {
        amount._SetMbits(blob.Read<uint8_t>());
        amount._SetKXDecimal(blob.Read<uint64_t>());
    } else {
        // The high part needs a statement of its own: within one expression, the order of the two
        // reads would be left open. High 1 and low 5 make 4294967301 cents.
        const int64_t high = blob.Short();
        amount.SetFromPennies(high << 32 | blob.Read<uint32_t>());
    }
    return amount;
}

// The stream has no field marks, so the order of these reads is the format itself.
void ReadOptions(BlobReader& blob, int32_t version, StatementOptions& options) {
    options.suppressesZero = blob.Flag();
    options.kind = blob.Short();
    options.onlyPastDue = blob.Flag();
    options.daysPastDue = blob.Short();
    options.showsInvoiceDetail = blob.Flag();
    options.isInZipOrder = blob.Flag();
    options.suppressesBelow = blob.Flag();
    options.threshold = ReadAmount(blob, version);
    options.suppressesNoActivity = blob.Flag();
    options.suppressesInactive = blob.Flag();
}

}  // namespace

void CStatementCriteria::Save(StatementMessage& message) const {
    message.startDate = startDate.AsULong();
    message.endDate = endDate.AsULong();
    message.statementDate = statementDate.AsULong();
    message.custJob = custJob.GetRecNum();
    message.style = styleRecNum;
    message.account = account.GetRecNum();
    message.kind = kind;
    message.daysPastDue = daysPastDue;
    Money2Str_s(message.threshold, sizeof message.threshold, threshold, kMoneyPlain);
    message.custType = custType.GetRecNum();
    for (const auto& [own, stored] : kFlags) message.*stored = this->*own != 0;
}

void CStatementCriteria::Load(const StatementMessage& message) {
    startDate.Set(message.startDate);
    endDate.Set(message.endDate);
    statementDate.Set(message.statementDate);
    custJob.SetRecNum(message.custJob);
    styleRecNum = message.style;
    account.SetRecNum(message.account);
    kind = message.kind;
    daysPastDue = message.daysPastDue;
    threshold = String2Bal(Util::TString(message.threshold, sizeof message.threshold));
    custType.SetRecNum(message.custType);
    for (const auto& [own, stored] : kFlags) this->*own = message.*stored;
    // The record has no field for this, so it is set here rather than left over from before.
    printsMemo = 1;
}

HRESULT CStatementCriteria::LoadFromBlob(std::span<const char> bytes, int32_t version) {
    BlobReader blob{bytes};
    CStatementCriteria read;
    for (DateType32* date : {&read.startDate, &read.endDate, &read.statementDate})
        date->Set(blob.Read<uint32_t>());
    read.custJob.SetRecNum(version >= kLongNumbers ? blob.Long() : blob.Short());
    read.isPerJob = blob.Flag();
    // Four bytes in every version, but before kLongNumbers the number sits in the upper half:
    // 0x00050000 gives 5.
    read.styleRecNum = int32_t(blob.Read<uint32_t>() >> (version >= kLongNumbers ? 0 : 16));
    if (version >= kAccount) {
        read.account.SetRecNum(blob.Long());
    } else {
        FindFirstAccnt(read.account, KxEnumerations::kAccntReceivable);
    }
    if (version >= kOptions) ReadOptions(blob, version, read);
    // Without an inner version, 0 stays below each limit: the due date is printed and no customer
    // type is read.
    const int16_t inner = version >= kInnerVersion ? blob.Short() : int16_t(0);
    read.printsDueDate = inner >= kDueDate ? blob.Flag() : 1;
    if (inner >= kShortType) read.custType.SetRecNum(inner >= kLongType ? blob.Long() : blob.Short());
    if (blob.isCut) return kErrFailure;
    *this = read;
    return kOk;
}
