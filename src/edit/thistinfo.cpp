/*
 * Builds the history record of a stored transaction, starting from one of its lines. THistLoadInfo
 * reads the line and its whole transaction, then THistLoadLinks turns the linked transactions into
 * rows with a running balance, filtered by view and kind of link. Amount, paid sum and open
 * balance come after that, because they are worked out from the rows. An Asked carries the
 * transaction, the asked line and the discount flag through these steps. The column definitions
 * are read separately, from a resource.
 */
#include "src/edit/thistinfo.h"

#include <algorithm>
#include <span>

#include "host/books/catalogmodel/currency.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/stockprefs.h"
#include "host/ground/baseruntime/memory.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/services/addonfunctions/sendforms.h"
#include "src/framework/module.h"

namespace {

struct FreeTransaction {
    void operator()(TransTag* trans) const { FreeTrans(trans); }
};
using Transaction = std::unique_ptr<TransTag, FreeTransaction>;

struct FreeLinks {
    void operator()(LTransListTag* links) const { Util::GetMemoryManager()->Free(links); }
};

// --- Which links are listed ---

struct Asked {
    const TransTag& trans;
    const TargType& line;  // for which the history was asked
    const std::set<LinkTypeType>& kinds;
    // Stays false until THistLoadLinks has looked at the unfiltered links.
    bool isDiscountPayment = false;  // a payment that only gave discounts

    TViewType View() const { return trans.GetTarget(0)->GetView(); }
};

// A set of kinds from the caller decides alone, even over the discount rules. With an empty set,
// discount links show only for a payment made up of them, and other links only when the asked line
// is no discount.
bool IsListedForPayment(const Asked& asked, LinkTypeType kind) {
    if (!asked.kinds.empty()) return asked.kinds.contains(kind);
    const bool isDiscount = kind == kLinkCustomerDiscount;
    return isDiscount ? asked.isDiscountPayment : !asked.line.GetIsDiscount();
}

// Bill payments show one side or the other: a discount line lists only kLinkVendorDiscount, any
// other line lists everything except that.
bool IsListed(const Asked& asked, LinkTypeType kind) {
    const TViewType view = asked.View();
    if (view == TVIEW_APPPAY) return IsListedForPayment(asked, kind);
    if (view == TVIEW_BILLCHECK || view == TVIEW_BILLCCARD) {
        return (kind == kLinkVendorDiscount) == asked.line.GetIsDiscount();
    }
    // LinksListedOn gives a mask with one bit per kind: for a kind of value 3, the shift brings
    // the bit worth 8 down to the lowest place. kLinkOrderOrder is refused whatever the mask says.
    return kind != kLinkOrderOrder && LinksListedOn(view) >> kind & 1;
}

// --- What they are called: the first row that fits ---

struct TypeName {
    TViewType view;
    LinkTypeType kind;  // kNoLink: any
    int16_t text;
};
// The search stops at the first fit, so within a view the rows with a kind must stand before its
// kNoLink row, which would hide them. An invoice linked by kLinkCreditMemo gets text 8, by
// kLinkCreditDiscount 9, by another kind 6.
constexpr TypeName kTypeNames[] = {
    {TVIEW_CCARD, kLinkOrderReceipt, 25},
    {TVIEW_CCARD, kNoLink, 18},
    {TVIEW_DEPOSIT, kNoLink, 11},
    {TVIEW_CHECK, kLinkOrderReceipt, 24},
    {TVIEW_CHECK, kNoLink, 19},
    {TVIEW_INVOICE, kLinkCreditMemo, 8},
    {TVIEW_INVOICE, kLinkCreditDiscount, 9},
    {TVIEW_INVOICE, kNoLink, 6},
    {TVIEW_CASHSALE, kNoLink, 7},
    {TVIEW_CREDMEMO, kLinkCreditMemo, 17},
    {TVIEW_CREDMEMO, kNoLink, 10},
    {TVIEW_APPPAY, kLinkCustomerDiscount, 9},
    {TVIEW_APPPAY, kNoLink, 7},
    {TVIEW_GENJRNL, kNoLink, 20},
    {TVIEW_BILL, kLinkOrderReceipt, 23},
    {TVIEW_BILL, kNoLink, 12},
    {TVIEW_AP_CCREFUND, kNoLink, 21},
    {TVIEW_BILLREFUND, kNoLink, 10},
    {TVIEW_AR_CCREFUND, kNoLink, 40},
    {TVIEW_BILLCHECK, kLinkVendorDiscount, 9},
    {TVIEW_BILLCHECK, kNoLink, 7},
    {TVIEW_BILLCCARD, kLinkVendorDiscount, 9},
    {TVIEW_BILLCCARD, kNoLink, 7},
    {TVIEW_PURCHORD, kNoLink, 22},
    {TVIEW_ITEMRECEIPT, kNoLink, 26},
    {TVIEW_PAYCHECK, kNoLink, 27},
    {TVIEW_LIABCHECK, kNoLink, 28},
    {TVIEW_BEGINBALCHECK, kNoLink, 29},
    {TVIEW_LIABADJUST, kNoLink, 30},
    {TVIEW_CARRYOVER, kNoLink, 30},
    {TVIEW_PRIORPMT, kNoLink, 30},
    {TVIEW_REFUNDCHECK, kNoLink, 30},
    {TVIEW_ESTIMATE, kNoLink, 50},
    {TVIEW_STMTCHG, kNoLink, 31},
    {TVIEW_TRANSFER, kNoLink, 33},
    {TVIEW_SALESORDER, kNoLink, 15},
};
constexpr int16_t kSomeTransaction = 13;

int16_t TypeNameOf(TViewType view, LinkTypeType kind) {
    auto row = std::ranges::find_if(kTypeNames, [=](const TypeName& each) {
        return each.view == view && (each.kind == kNoLink || each.kind == kind);
    });
    return row == std::end(kTypeNames) ? kSomeTransaction : row->text;
}

// --- Amounts ---

constexpr BalType kNoBalance(kBalEmpty | kBalNone, 0);

// Of orders what counts is what was received.
BalType AmountOf(const LTransEntry& link) {
    // Links that are not of the kPurchase sort carry their own amount. The others are read from
    // the line in qtyLine, and with enhanced receiving the result is a quantity, not money.
    if (!DoesLink(link.linkType, kPurchase)) return link.amount;
    const TargType line(link.qtyLine, kFeatureLookOnly);
    return StockPrefs().GetEnhancedInventoryReceiving() ? line.GetQuantity() : line.GetForeignAmount();
}

// The transactions as the link list has them; the balance runs along.
std::vector<THistLink> THistLoadLinks(Asked& asked) {
    int32_t count = 0;
    const std::unique_ptr<LTransListTag, FreeLinks> found(GetLinksForTHist(&asked.trans, &count));
    const std::span<LTransEntry> entries(count ? found->entries : nullptr, size_t(count));
    const bool isDeposit = asked.View() == TVIEW_DEPOSIT;
    // Must be set before the loop, because IsListed reads it. The count is tested too, since
    // all_of is true for an empty range and a payment without links would pass for a discount
    // payment.
    asked.isDiscountPayment = asked.View() == TVIEW_APPPAY && count > 0 &&
                              std::ranges::all_of(entries, [](const LTransEntry& link) {
                                  return link.linkType == kLinkCustomerDiscount;
                              });
    // The balance starts at the absolute amount of the transaction, or at zero for deposits and
    // pure discount payments. An invoice of 100 with links of -30 and -20 runs to 70 and 50; a
    // discount payment with -5 and -3 runs to -5 and -8.
    BalType balance = isDeposit || asked.isDiscountPayment
                          ? BalType()
                          : BalAbs(asked.trans.GetTarget(0)->GetForeignAmount());
    std::vector<THistLink> links;
    for (const LTransEntry& entry : entries) {
        if (!IsListed(asked, entry.linkType)) continue;
        const TargType line(entry.transRecNum, kFeatureLookOnly, 0, entry.secondView);
        const BalType amount = AmountOf(entry);
        // A noBalance link leaves the running sum alone and its row gets kNoBalance; for deposits
        // the sum stays at zero.
        if (!entry.noBalance && !isDeposit) balance = balance + amount;
        links.push_back({entry.transRecNum, line.GetDate(), line.GetDocument(),
                         TypeNameOf(line.GetView(), entry.linkType), amount,
                         entry.noBalance ? kNoBalance : balance, line.GetView(),
                         DoesLink(entry.linkType, kSettle)});
    }
    return links;
}

// --- Sent to the customer ---

struct SendMethod {
    int32_t message;
    int16_t text, textWithPayment;  // when the customer can pay online too
};
constexpr int16_t kTextsSending = 14419, kPending = 24;
constexpr SendMethod kSendMethods[] = {{kSentByMail, 21, 23}, {kSentOnPaper, 114, 156}, {kSentByFax, 22, 22}};

bool IsPending(const TransTag& trans, int32_t message) {
    const MasterType& master = *trans.GetMaster();
    return SendFormsMessageHelper::IsMessagePending(master.GetRecNum(), master.GetView(), message);
}

// A message that was sent wins. Otherwise the first row of kSendMethods with a pending message is
// taken, and sentDate holds a text instead of a date. With nothing pending, both strings stay
// empty.
void DescribeSending(const TransTag& trans, THistInfo& info) {
    const TransactionSendForms& sent = *trans.GetSendForms();
    int32_t message = sent.GetLastSentMessageType();
    if (message != kNeverSent) {
        info.sentDate = DateToString(sent.GetSentDate(QUORELMessageType(message)));
    } else {
        auto pending = std::ranges::find_if(
            kSendMethods, [&](const SendMethod& method) { return IsPending(trans, method.message); });
        if (pending == std::end(kSendMethods)) return;
        message = pending->message;
        info.sentDate = HostText(kTextsSending, kPending);
    }
    auto method = std::ranges::find(kSendMethods, message, &SendMethod::message);
    // A message type without a row is described like the first one, kSentByMail.
    if (method == std::end(kSendMethods)) method = kSendMethods;
    info.sendMethod = HostText(
        kTextsSending, trans.GetMaster()->GetIsPayableOnline() ? method->textWithPayment : method->text);
}

// --- The record ---

void DescribeCurrency(const TargType& source, TViewType view, THistInfo& info) {
    if (!PrefGetPrefHandle()->GetUseMultiCurrency()) return;
    const CCurrency currency = view == TVIEW_DEPOSIT ? source.GetCurrency() : source.GetName().GetCurrency();
    if (!currency.IsValid()) return;
    info.currency = currency.GetCode();
    info.currencyFormat = currency.GetForeignCurrencyFormat();
    info.currencyLabel = Util::TString("(") + currency.GetCode() + ")";
}

// Needs info.links filled first. The balance of a pure discount payment began at zero, so
// discounts of -5 and -3 end at -8 and give 8 here. A deposit's own amount keeps its sign; the
// other results are absolute.
BalType AmountOf(const Asked& asked, const THistInfo& info, TViewType view) {
    const TargType& source = *asked.trans.GetTarget(0);
    if (asked.line.GetIsDiscount() && source.GetIsDiscount()) return BalAbs(asked.line.GetForeignAmount());
    if (asked.isDiscountPayment && !info.links.empty()) return BalAbs(info.links.back().runningBalance);
    return view == TVIEW_DEPOSIT ? source.GetForeignAmount() : BalAbs(source.GetForeignAmount());
}

}  // namespace

// Null means that the line has no record number, that its transaction could not be read, or that
// there is nothing to show. The view passed in finds the line and steers amount and currency,
// while info->view comes from the transaction's first target.
std::unique_ptr<THistInfo> THistLoadInfo(uint32_t lineNumber, TViewType view, bool force,
                                         const std::set<LinkTypeType>& kinds) {
    const TargType line(lineNumber, kFeatureLookOnly, 0, view);
    const Transaction trans(NewTrans(kFeatureOrdinary));
    TransTag* read = trans.get();
    if (!line.GetRecNum() || !read || !TransTag::ReadTrans(line.GetMasterRecNum(), &read)) return nullptr;

    auto info = std::make_unique<THistInfo>();
    Asked asked{*trans, line, kinds};
    info->links = THistLoadLinks(asked);
    // Without links there is still a history when the transaction was sent or a message about it
    // is pending.
    const bool wasSent = trans->GetSendForms()->GetLastSentMessageType() != kNeverSent ||
                         IsPending(*trans, SendFormsMessageHelper::kAnyMessage);
    if (info->links.empty() && !force && !wasSent) return nullptr;

    const TargType& source = *trans->GetTarget(0);
    info->line = lineNumber;
    info->view = source.GetView();
    info->name = source.GetName();
    info->payMeth = source.GetPayMeth();
    info->account = source.GetAccnt();
    info->date = trans->GetMaster()->GetDate();
    info->dueDate = source.GetDueDate();
    info->number = source.GetDocument();
    info->memo = source.GetStrMemo();
    info->isDiscount = asked.isDiscountPayment || line.GetIsDiscount();
    info->amount = AmountOf(asked, *info, view);
    for (const THistLink& link : info->links) {
        // Links of -30 and -20 are subtracted and so give 50 paid, which leaves 50 open of 100.
        // Links that only use the transaction don't count.
        if (link.settles) info->paid = info->paid - link.amount;
    }
    info->openBalance = info->amount - info->paid;
    DescribeCurrency(source, view, *info);
    DescribeSending(*trans, *info);
    return info;
}

// A missing resource gives an empty vector. Position and pixel width are 0 here, until
// THistFitColumns derives them from the width in the resource.
std::vector<THistColumn> THistLoadColumnDefs(int16_t resource) {
    constexpr uint16_t kLeft = 1, kRight = 2;
    std::vector<THistColumn> columns;
    const ResourceNode* list = FindResource(GetTabrixInstance(), kResHistoryColumns, resource);
    if (!list) return columns;
    for (const ResourceNode& column : list->children) {
        const bool isRight = column.Text("justify") == "right";
        columns.push_back({column.Number("id"), column.Number("stretches", 1) != 0, 0, 0,
                           uint16_t(column.Number("width")), isRight ? kRight : kLeft,
                           column.Text("title").c_str()});
    }
    return columns;
}
