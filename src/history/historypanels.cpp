/*
 * Fills the sections of a history panel, each a subclass that turns the name or the transaction on
 * the form into HTML lines. Refresh puts up a loading line and marks the section as pending;
 * DoIdleWork later calls Render, and UpdateDisplay writes the result into the section's layout
 * objects. A click comes back as a keyword to OnLinkClicked, which returns false for keywords that
 * aren't the section's own. CreateNameHistoryPanels ties each section to its first object number
 * and its number of lines.
 */
#include "src/history/historypanels.h"

#include <cstdio>
#include <functional>
#include <map>
#include <span>

#include "host/books/catalogmodel/currency.h"
#include "host/books/commonkit/criteria.h"
#include "host/books/commonkit/moneytext.h"
#include "host/books/hostservices/notifications.h"
#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/links.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/namestory.h"
#include "host/books/postingkernel/sendforms.h"
#include "host/books/postingkernel/typesoflinks.h"
#include "host/books/settingsstore/prefs.h"
#include "host/books/settingsstore/salesprefs.h"
#include "host/documents/postingmodel/target.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/baseruntime/memory.h"
#include "host/ground/baseruntime/remotevalues.h"
#include "host/screen/commandshell/arguments.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/screenengine/formmanager.h"
#include "host/screen/screenengine/formobject.h"
#include "host/screen/screenengine/messages.h"
#include "host/screen/screenengine/view.h"
#include "host/services/addonfunctions/findwindow.h"
#include "host/services/addonfunctions/mailmessage.h"
#include "host/services/addonfunctions/notepad.h"
#include "host/services/addonfunctions/onlinebilling.h"
#include "host/services/tabulate/reports.h"
#include "src/edit/edittrans.h"
#include "src/edit/menucommands.h"
#include "src/edit/viewtable.h"
#include "src/einvoice/einvoicemgr.h"
#include "src/framework/module.h"
#include "src/framework/transactionform.h"
#include "src/framework/usageevents.h"
#include "src/history/namesummary.h"

namespace {

using Lines = std::vector<NameHistorySubformPanel::Line>;
using std::string;

// Positions in the string table that LoadPanelString reads, so they have to match the resource.
enum TextNumber : int16_t {
    kTextLoading = 3,
    kTextOpenBalance = 11,
    kTextPurchaseOrders = 14,
    kTextSalesOrders = 15,
    kTextUnbilled = 16,
    kTextPhone = 18,
    kTextEmail = 19,
    kTextCreditLimit = 20,
    kTextDelivery = 21,
    kTextCreated = 32,
    kTextEmailed = 33,
    kTextEdited = 39,
};

// The search goes on behind each inserted text, so a replacement that contains what it replaces
// isn't replaced again. An empty `what` isn't allowed: it is found at every position, and the loop
// would not end.
string Replaced(string text, const string& what, const string& by) {
    for (size_t at = 0; (at = text.find(what, at)) != string::npos; at += by.size())
        text.replace(at, what.size(), by);
    return text;
}

// The html goes in as it is, so plain text has to be escaped by the caller. The keyword is what
// OnLinkClicked compares.
string MakeCallbackLink(const string& html, const string& keyword) {
    return "<a href=\"callback://" + keyword + "\">" + html + "</a>";
}
string RedIf(bool isRed, const string& html) {
    return isRed ? "<Font color=\"#c62828\">" + html + "</Font>" : html;
}
string AtRight(const string& html) {
    return "<RightAlign>" + html + "</RightAlign>";
}
// Null means that no foreign format applies: multi-currency is off, or the currency isn't valid.
// AmountOn also takes null as the sign to leave the currency out.
const CurrencyFormat* FormatOf(const CCurrency& currency) {
    const bool counts = currency.IsValid() && PrefGetPrefHandle()->GetUseMultiCurrency();
    return counts ? currency.GetForeignCurrencyFormat() : nullptr;
}
string Money(const BalType& amount, const CName& whose, int32_t flags = 0) {
    return Money2StrWithCurrencyFormat(amount, flags, FormatOf(whose.GetCurrency())).c_str();
}
Util::TString Trimmed(Util::TString text) {
    text.Trim();
    return text;
}
string Day(DateType32 date, int32_t yearFormat) {
    return DateToString(date, yearFormat).c_str();
}
string KindName(TViewType view) {
    char name[128] = "";
    TViewToName(name, sizeof name, view);
    return name;
}

// --- Links to other transactions ---

string LinkKeyword(const char* prefix, uint32_t master, TViewType view) {
    // Gives, for example, "Journal.tnum.812.view.7". OpenLinkedTransaction takes the same form
    // apart, so the two have to change together.
    return string(prefix) + ".tnum." + std::to_string(master) + ".view." + std::to_string(view);
}

// One of another kind opens. One of the window's own kind would take the window, so a report tells of it.
bool OpenLinkedTransaction(const string& keyword, TViewType ownView) {
    char prefix[8] = "";
    uint32_t master = 0;
    int view = 0;
    // The 7 leaves room for the closing zero in the eight bytes. "Journal" and "History" have
    // exactly seven letters; a longer prefix would fail at the dot that has to follow, and the
    // keyword would count as not recognized.
    if (std::sscanf(keyword.c_str(), "%7[A-Za-z].tnum.%u.view.%d", prefix, &master, &view) != 3) return false;
    const uint32_t line = FirstLineOf(master);
    // The keyword was understood, so it counts as handled even when there is no line to open.
    if (!line) return true;
    if (view != ownView) {
        // The command that g_addQuickZoom registers reads this text again, so the names TxnID and
        // view have to agree with QuickZoom.
        const string command =
            "kxw:quick_zoom_edit_txn?TxnID=" + std::to_string(master) + "&view=" + std::to_string(view);
        ExecuteCommandInCurrentContext(CCommandAndArgs(command.c_str()));
    } else if (string(prefix) == "Journal") {
        TEditDoTransJournal(line, ownView);
    } else {
        TEditDoTransHistoryReport(master, ownView);
    }
    return true;
}

// Runs the command text that OpenLinkedTransaction builds. Both numbers are required and checked
// before the casts: the master has to be above 0, and the view from 1 to TVIEW_TOTVIEWS - 1.
// Anything else, or no open system, gives kErrFailure.
int32_t QuickZoom(const CArguments& arguments, const KXCommandMap*) {
    int32_t master = 0, view = 0;
    const bool isGiven = arguments.GetInt("TxnID", master) && arguments.GetInt("view", view);
    if (!SystemIsOpen() || !isGiven || master <= 0 || view <= 0 || view >= TVIEW_TOTVIEWS) return kErrFailure;
    EditTrans(uint32_t(master), 0, TViewType(view));
    return kOk;
}

// The global object is there to receive the notification; the command is added when that comes,
// not while the object is constructed.
struct AddQuickZoom : CNotify<CNotifyInitMod> {
    void Notify(const CNotifyInitMod*) override {
        KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), "quick_zoom_edit_txn", &QuickZoom));
    }
} g_addQuickZoom;

// --- The name's tab ---

bool IsMailClientCheckOn() {
    Util::TString value;
    return FileSystem::SORVEL::GetValue("CheckOutlookProfile", value) && !value.IsEmpty();
}
bool HasMailClient() {
    return GetEMailingTechnique(false) == 1;
}

// Without the check for a mail program, the company's word is taken for it.
bool OffersMailLink() {
    // Decides only whether the address is shown as a link. OnEMail asks for the mail program again
    // at the click, because the preference alone doesn't prove that there is one.
    constexpr int32_t kByMailProgram = 2;
    return IsMailClientCheckOn() ? HasMailClient() : SalesPrefs().GeteMailPref() == kByMailProgram;
}

void OnEMail(const CName& name) {
    constexpr int32_t kNoMailClient = 2823, kMailFromPanel = 216;
    if (!HasMailClient()) return KXWarnMsgO(0, KX_HERE, kNoMailClient);
    const std::unique_ptr<CMailMessage> message(CMailMessage::Create());
    message->SetTOAddress(Trimmed(name.GetEmail()));
    message->EditAndSend();
    TrackUsage([] {
        if (UsageTracker* tracker = UsageEventsGetTracker())
            tracker->RecordText(kMailFromPanel, "An e-mail is sent through the history panel", 0);
    });
}

// Figures about the name. Each row says whether it applies and how to get its value, so Render
// reads only what is shown, and OnLinesChanged can count rows without reading any value. Apart
// from mail, links go to methods of a summary object made for the click.
class NameHistorySubformSummary : public NameHistorySubformPanel {
  public:
    using NameHistorySubformPanel::NameHistorySubformPanel;

    bool OnLinkClicked(const string& keyword) override {
        using Summary = CTransactionNameSummary;
        static const std::map<string, void (Summary::*)() const> kLinks{
            {"NAME", &Summary::OnTransactionNameEdit},
            {"BALANCE", &Summary::OnOpenBalanceLink},
            {"OPENPOS", &Summary::OnOpenPurchaseOrdersLink},
            {"OPENESOS", &Summary::OnOpenSalesOrdersLink}};
        // OnEMail returns nothing, so the comma supplies the true that reports the link as
        // handled.
        if (keyword == "SENDMAIL") return OnEMail(Name()), true;
        const auto link = kLinks.find(keyword);
        if (link != kLinks.end()) (Summary(Form()).*link->second)();
        return link != kLinks.end();
    }

  private:
    static const char* DeliveryOf(const CName& name) {
        constexpr int32_t kByEmail = 0, kByMail = 3;
        // The method comes from what GetParentRoot gives, not from the name itself. Methods other
        // than 0 and 3 show as "None".
        const int32_t method = name.GetParentRoot().GetPreferredSendMethod();
        return method == kByEmail ? "E-mail" : method == kByMail ? "Mail" : "None";
    }

    struct Row {
        TextNumber text;
        bool applies;
        std::function<string()> value;  // which may have to be read
    };
    // The order here is the order on the panel. The lambdas capture by copy because they run after
    // this function has returned, when references to its locals would dangle.
    std::vector<Row> Rows() const {
        const CName name = Name();
        const CTransactionNameSummary summary(Form());
        const string phone = Escaped(Trimmed(name.GetPhone())), address = Escaped(Trimmed(name.GetEmail()));
        return {
            {kTextPhone, !phone.empty(), [=] { return phone; }},
            {kTextEmail, !address.empty(),
             [=] { return OffersMailLink() ? MakeCallbackLink(address, "SENDMAIL") : address; }},
            {kTextDelivery, Form().GetView() == TVIEW_INVOICE, [=] { return DeliveryOf(name); }},
            {kTextOpenBalance, summary.ShowOpenBalance(),
             [=] {
                 const NameBalance balance = ReadNameBalance(name);
                 return RedIf(balance.isOverdue, Money(balance.open, name));
             }},
            {kTextCreditLimit, summary.ShowCreditLimit(), [=] { return Money(name.GetCreditLimit(), name); }},
            {kTextPurchaseOrders, summary.ShowPurchaseOrders(),
             [=] { return std::to_string(summary.GetOpenPurchaseOrders()); }},
            {kTextSalesOrders, summary.ShowSalesOrders(),
             [=] { return std::to_string(summary.GetOpenSalesOrders()); }},
        };
    }

    Lines Render() override {
        Lines lines;
        for (const Row& row : Rows()) {
            if (row.applies) lines.push_back({LoadPanelString(row.text, row.value())});
        }
        // Whether this line applies is known only once the amount has been read, so it can't be
        // one of the Rows. The answer is kept for OnLinesChanged, which needs it during the next
        // loading.
        const BalType costs = CTransactionNameSummary(Form()).GetUnbilledTimeAndCost();
        m_hasCosts = IsNonZero(costs);
        if (m_hasCosts) lines.push_back({LoadPanelString(kTextUnbilled, Money(costs, Name()))});
        return lines;
    }

    // The sections below follow right after its last line, down to the notes, which end where they did. They
    // don't wait for what is still being read: nothing moves under the pointer.
    void OnLinesChanged(size_t lines, bool isLoading) override {
        constexpr int16_t kNotes = 1560;
        constexpr int32_t kLineHeight = 22;
        // While loading, `lines` counts only the placeholder. The rows that apply, plus the costs
        // line if there was one last time, predict the final height.
        if (isLoading) lines = size_t(std::ranges::count_if(Rows(), &Row::applies)) + m_hasCosts;
        const Place& place = GetPlace();
        // With 7 lines reserved and 4 in use, the sections go up by 22 * 3 = 66. All rows and the
        // costs together make 8 lines, one more than reserved; max then keeps the shift at 0.
        const int32_t up = kLineHeight * std::max(0, place.lineCount - int32_t(lines));
        const auto& objects = place.manager->objects;
        auto object = std::ranges::find(objects, place.firstLine + place.lineCount - 1, &FormObjTag::id);
        // Starts at the last reserved line and steps on before each pass, so that line stays and
        // the objects after it move, up to and including the notes. If the line isn't found,
        // nothing moves.
        while (object != objects.end() && (*object)->id != kNotes && ++object != objects.end()) {
            RECT room = (*object)->rect;
            // Measured from the layout's position, not the current one, so repeated calls don't
            // add up. With a layout top of 400 and a shift of 66, the first call gives -66; the
            // next finds the top at 334 and gives 0.
            const int32_t dy = (*object)->layoutRect.top - up - room.top;
            room.top += dy;
            // The notes keep their bottom edge while their top moves, so they take up the room
            // that was gained.
            if ((*object)->id != kNotes) room.bottom += dy;
            if (dy) FormObjPosition(object->get(), room);
        }
    }

    bool m_hasCosts = false;  // when it was read last
};

// Recent transactions of the name. The kind links to the journal report and a payment date to the
// history report, though OpenLinkedTransaction opens the transaction itself when it is of another
// kind than the window's.
class NameHistorySubformTransactions : public NameHistorySubformPanel {
  public:
    using NameHistorySubformPanel::NameHistorySubformPanel;

    bool OnLinkClicked(const string& keyword) override {
        if (keyword != "DazevOriders") return OpenLinkedTransaction(keyword, Form().GetView());
        FindOfName(TVIEW_ANY, Name());
        return true;
    }

  private:
    static int32_t DaysLate(const CTransactionDetailLine& charge) {
        // Subtracts day numbers, so the ends of months don't matter: due on 28 May, a charge is 6
        // days late on 3 June. Negative values are days still left.
        return Date2JDate(GetSystemDate()) - Date2JDate(charge.dueDate);
    }

    // Says "the full amount is" while nothing has been paid, else the open rest with its currency.
    // A lateness of 5 adds "(5 days overdue)", 0 adds "(today)" and -3 adds "(in 3 days)".
    string WhatIsDue(const CTransactionDetailLine& charge) const {
        const int32_t late = DaysLate(charge);
        const bool isWhole = charge.open.Figure() == charge.amount.Figure();
        return (isWhole ? "the full amount is" : Money(charge.open, Name(), kMoneyWithCurrency)) +
               " due by " + Day(charge.dueDate, 1) +
               (late > 0    ? " (" + std::to_string(late) + " days overdue)"
                : late == 0 ? " (today)"
                            : " (in " + std::to_string(-late) + " days)");
    }

    // Builds the line and its fuller tooltip side by side; a state added to one usually belongs in
    // the other too.
    Line RowOf(const CTransactionDetailLine& recent) const {
        constexpr int16_t kBouncedTexts = 5753;
        string kind = KindName(recent.view);
        if (recent.isBounced)
            kind += string(" - ") + Util::TString(GetTabrixInstance(), kBouncedTexts, 1).c_str();
        Line row{
            "<Ellipses>" + Day(recent.date, 0) + " " +
                MakeCallbackLink(Escaped(kind.c_str()), LinkKeyword("Journal", recent.master, recent.view)),
            Day(recent.date, 1) + " " + kind + (recent.document.IsEmpty() ? "" : " ") +
                recent.document.c_str() + " for " + Money(recent.amount, Name(), kMoneyWithCurrency)};
        // Charges fall into three cases: something is open, so the tooltip tells what is due;
        // nothing is open and no payment date is known, so a plain "Paid" follows; or the date is
        // known and becomes a link. Other transactions get no such text.
        const bool isOpen = recent.isCharge && recent.open.Figure() != 0;
        if (isOpen) {
            row.tooltip += "; " + WhatIsDue(recent);
        } else if (recent.isCharge && recent.paidOn.IsZero()) {
            row.tooltip += "; Paid";
            row.html += " - <Font color=\"DarkGreen\">Paid</Font>";
        } else if (recent.isCharge) {
            const string paid = "Paid " + Day(recent.paidOn, 0);
            row.tooltip += "; " + paid;
            row.html += " - " + MakeCallbackLink(Escaped(paid.c_str()),
                                                 LinkKeyword("History", recent.master, recent.view));
        }
        // Red needs both an open amount and a due date before today. A charge due today has a
        // lateness of 0 and stays plain.
        row.html += AtRight(RedIf(isOpen && DaysLate(recent) > 0, Money(recent.amount, Name())));
        return row;
    }

    Lines Render() override {
        constexpr size_t kAboveOnlinePayment = 2;
        Lines lines;
        for (const CTransactionDetailLine& recent : GetTransactionNameDetailList(Name()))
            lines.push_back(RowOf(recent));
        // The min matters: resize alone would lengthen a list of one transaction with an empty
        // line.
        if (ShowsOnlinePayment(Form())) lines.resize(std::min(lines.size(), kAboveOnlinePayment));
        return lines;
    }
};

// Those on the name, or those on the transaction.
template <bool isOfName>
class NameHistorySubformNotes : public NameHistorySubformPanel {
  public:
    using NameHistorySubformPanel::NameHistorySubformPanel;

    bool OnLinkClicked(const string& keyword) override {
        // The two instances have different keywords, so a click on one kind of notes isn't taken
        // by the other.
        if (keyword != (isOfName ? "NOTES" : "NOTE")) return false;
        if (isOfName) {
            Notepad(Form().GetWindow(), 0, Name(), false, 0, 0, 0);
        } else {
            Form().OnShowTxnNotes();
        }
        // Reads and shows the notes at once instead of waiting for idle time, as they may have
        // just been edited.
        DoIdleWork();
        return true;
    }

  private:
    Lines Render() override {
        const Util::TString note =
            isOfName ? Util::TString(Name().GetNotes()) : TransactionNotesRead(RecNum());
        // Escaping comes first, or the inserted BR tags would themselves be shown as text.
        // Dropping the carriage returns makes a Windows line end give one break, not a break and a
        // stray character.
        return {{"<Ellipses>" + Replaced(Replaced(Escaped(note.c_str()), "\r", ""), "\n", "<BR>")}};
    }
};

// --- The transaction's tab ---

using NameHistorySubformTransactionNotes = NameHistorySubformNotes<false>;

// Who made it, who changed it, and when it was e-mailed.
class NameHistorySubformAudit : public NameHistorySubformPanel {
  public:
    using NameHistorySubformPanel::NameHistorySubformPanel;

    bool OnLinkClicked(const string& keyword) override {
        if (keyword != "AuditReport") return false;
        TCritEditTag criteria;
        // Both ends of the range are the same record, so the report covers this transaction alone.
        criteria.transaction[0] = criteria.transaction[1] = RecNum();
        // Without a record number there is nothing to report on, yet the click still counts as
        // handled.
        if (RecNum()) CreateStdReport(KxEnumerations::kReportTransactionAudit, nullptr, &criteria);
        return true;
    }

  private:
    // Escaping the text around "by" keeps its double spaces, which HTML would otherwise draw as
    // one.
    static Line Deed(TextNumber text, uint32_t time, const Util::TString& user) {
        return {
            LoadPanelString(text, MomentToString(time).c_str() + Escaped("  by  ") + Escaped(user.c_str()))};
    }

    Lines Render() override {
        const TransactionAuthors authors = ReadAuthors(RecNum());
        // If no creator is recorded, the editor is named beside the time of creation, and the
        // second line then names the same user again.
        const Util::TString& creator = authors.creator.IsEmpty() ? authors.editor : authors.creator;
        Lines lines;
        if (!creator.IsEmpty()) lines.push_back(Deed(kTextCreated, authors.created, creator));
        if (!authors.editor.IsEmpty()) lines.push_back(Deed(kTextEdited, authors.edited, authors.editor));
        return lines;
    }
};

// Of an order in the warehouse. It has only its heading.
class NameHistorySubformActivityLog : public NameHistorySubformPanel {
  public:
    using NameHistorySubformPanel::NameHistorySubformPanel;

    bool OnLinkClicked(const string& keyword) override {
        if (keyword != "ACTIVITYLOG") return false;
        SayThereIsNoSuchReport();
        return true;
    }

  private:
    Lines Render() override { return {}; }
};

class NameHistorySubformSentStatus : public NameHistorySubformPanel {
  public:
    using NameHistorySubformPanel::NameHistorySubformPanel;

  private:
    Lines Render() override {
        // The checks run in this order because the sent date is looked up through the master of a
        // recorded transaction.
        if (!RecNum()) return {};
        const DateType32 sent =
            TransactionSendForms(*Form().GetTransaction()->GetMaster()).GetSentDate(kSentByMail);
        return sent.IsZero() ? Lines() : Lines{{LoadPanelString(kTextEmailed, Day(sent, 1))}};
    }
};

class NameHistorySubformRelatedTransaction : public NameHistorySubformPanel {
  public:
    using NameHistorySubformPanel::NameHistorySubformPanel;

    bool OnLinkClicked(const string& keyword) override {
        if (keyword != "TxnHistory") return false;
        if (RecNum()) TEditDoTransHistoryReport(RecNum(), Form().GetView());
        return true;
    }

  private:
    // Each kind of link is one bit of the mask. If kLinkOrderOrder were 3, a mask of binary 1011
    // would become 0011 while the preference is off; the other kinds stay as listed.
    static uint32_t LinksShownOn(TViewType view) {
        const uint32_t listed = LinksListedOn(view);
        return SalesPrefs().IsSOPOLinkFeatureEnabled() ? listed : listed & ~(1u << kLinkOrderOrder);
    }

    Lines Render() override {
        LTransListTag* links = nullptr;
        if (RecNum()) ReadLinksTrans2Trans(RecNum(), &links, 0, LinksShownOn(Form().GetView()), 0);
        if (!links) return {};
        Lines lines;
        for (const LTransEntry& link : std::span(links->entries, size_t(links->count))) {
            const string keyword = LinkKeyword("History", link.transRecNum, link.secondView);
            lines.push_back({"<Ellipses>" + Day(link.date, 0) + " " +
                             MakeCallbackLink(Escaped(KindName(link.secondView).c_str()), keyword) +
                             AtRight(AmountOn(Form(), link.amount))});
        }
        // The list is this method's to free, and only after the loop, which reads its entries in
        // place. The rows hold their own strings by then.
        Util::GetMemoryManager()->Free(links);
        return lines;
    }
};

}  // namespace

// The numbers have to match the layout: the summary owns objects 1561 to 1567, and the
// transactions 1571 to 1576. The name's notes have to stay at 1560, where the summary stops moving
// objects. With 0 lines, the activity log never becomes pending, as Refresh wants at least one.
std::vector<std::unique_ptr<NameHistorySubformPanel>> CreateNameHistoryPanels(CTransactionForm* form,
                                                                              FormMgrTag* manager) {
    std::vector<std::unique_ptr<NameHistorySubformPanel>> panels;
    panels.emplace_back(new NameHistorySubformSummary({form, manager, 1561, 7}));
    panels.emplace_back(new NameHistorySubformTransactions({form, manager, 1571, 6}));
    panels.emplace_back(new NameHistorySubformNotes<true>({form, manager, 1560, 1}));
    panels.emplace_back(new NameHistorySubformAudit({form, manager, 1601, 2}));
    panels.emplace_back(new NameHistorySubformSentStatus({form, manager, 1604, 1}));
    panels.emplace_back(new NameHistorySubformRelatedTransaction({form, manager, 1607, 6}));
    panels.emplace_back(new NameHistorySubformTransactionNotes({form, manager, 1618, 1}));
    panels.emplace_back(new NameHistorySubformActivityLog({form, manager, 1754, 0}));
    return panels;
}

// --- What all sections do ---

void NameHistorySubformPanel::Refresh() {
    const bool isWanted = m_place.lineCount > 0 && Name().IsValid();
    // A section that already waits will read the current data anyway, so several refreshes in a
    // row cost one reading.
    if (isWanted && m_isPending) return;
    // Set before UpdateDisplay, which passes it on as isLoading.
    m_isPending = isWanted;
    m_lines = isWanted ? Lines{{LoadPanelString(kTextLoading)}} : Lines();
    UpdateDisplay();
    ScheduleIdleTimer();
}

// The flag is cleared before reading, so UpdateDisplay reports final lines, and a Refresh that
// comes in during Render still gets its own reading. The name is checked again because it may have
// gone since the Refresh, and Render counts on it.
void NameHistorySubformPanel::DoIdleWork() {
    m_isPending = false;
    m_lines = Name().IsValid() ? Render() : Lines();
    UpdateDisplay();
}

// Goes through the reserved lines, not the rendered ones: unused lines are emptied so that no old
// text stays, and rendered lines beyond the reserved number aren't shown.
void NameHistorySubformPanel::UpdateDisplay() {
    for (size_t i = 0; i < size_t(m_place.lineCount); ++i)
        ShowHtml(m_place.manager, int16_t(m_place.firstLine + i), i < m_lines.size() ? m_lines[i].html : "");
    OnLinesChanged(m_lines.size(), m_isPending);
}

string NameHistorySubformPanel::TooltipOf(int16_t object) const {
    // An object before the first line gives a negative difference, which becomes a huge size_t:
    // 1570 for a section that starts at 1571 fails the same comparison as an object past the end.
    const size_t index = size_t(object - m_place.firstLine);
    return index < m_lines.size() ? m_lines[index].tooltip : "";
}

CName NameHistorySubformPanel::Name() const {
    return NameOn(Form());
}
uint32_t NameHistorySubformPanel::RecNum() const {
    return Form().GetTransaction()->GetRecNum();
}

// The name is made anew from its record number. Without a transaction, its edit data or a source
// target, the result is a default CName, which makes the sections show nothing.
CName NameOn(const CTransactionForm& form) {
    const CTransaction* transaction = form.GetTransaction();
    const CTarget* source =
        transaction && transaction->GetTEditHandle()->t ? transaction->GetSourceTarget() : nullptr;
    return source ? CName(source->GetName().GetRecNum()) : CName();
}

string AmountOn(const CTransactionForm& form, const BalType& amount) {
    const CurrencyFormat* format = FormatOf(form.GetTransaction()->GetMaster()->GetCurrency());
    // The currency is written out only when a foreign format applies; the sign is left off either
    // way.
    const int32_t flags = kMoneySignOff | (format ? kMoneyWithCurrency : 0);
    return Escaped(Money2StrWithCurrencyFormat(amount, flags, format));
}

bool ShowsOnlinePayment(const CTransactionForm& form) {
    CName name = NameOn(form);
    return form.GetView() == TVIEW_INVOICE && CEInvoiceManager::IsEInvoicingAccessible(&name);
}

void ShowHtml(FormMgrTag* manager, int16_t object, const string& html) {
    FormObjTag* line = FormMgrGetObjHandle(manager, object);
    // A layout may lack the object, and unchanged text is left alone, so the view hears only of
    // real changes.
    if (!line || html == line->title.c_str()) return;
    line->title = html.c_str();
    GetEngineView().ObjectChanged(line);
}

// Puts the argument in place of every %s, as HTML: links and colors in it survive, and plain text
// has to be escaped before. With the default argument, a %s simply disappears.
string LoadPanelString(int16_t entry, const string& argument) {
    constexpr int16_t kTexts = 14590;
    return Replaced(Util::TString(GetTabrixInstance(), kTexts, entry).c_str(), "%s", argument);
}

// Encoding has to come before the spaces, or the ampersand of each &nbsp; would be encoded too. "A
// & B" becomes "A&nbsp;&amp;&nbsp;B".
string Escaped(const char* text) {
    return Replaced(Util::XMLEncode(text).c_str(), " ", "&nbsp;");
}
