/*
 * Merges the values of a saved bill into the JSON that a page sent, and calls script functions of
 * that page through a DLL. convertResponseTransToStr parses the upload, replaces one member after
 * another and writes the tree out again; executeBillResponseToVINTOR wraps such a text as a script
 * literal and runs it. Both ways log a std::exception instead of passing it on, so saving or
 * closing a bill isn't stopped by one.
 */
#include "src/payables/billdetails.h"

#include <boost/property_tree/json_parser.hpp>
#include <sstream>

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/term.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/documents/postingmodel/purchasetransaction.h"
#include "host/ground/baseruntime/libraries.h"
#include "host/ground/baseruntime/ops.h"
#include "host/ground/baseruntime/outsidetext.h"

using boost::property_tree::ptree;

// --- The details ---

namespace {

// What the bill hasn't stays as the page sent it.
class Details {
  public:
    explicit Details(const std::string& uploaded) { ReadJson(uploaded, m_tree); }

    void Put(const char* member, const std::string& text) { Replace(member, ptree(text)); }

    void Put(const char* member, DateType32 date, const char* whenMissing) {
        // An illegal date is logged and leaves the member alone; returning the void call ends the
        // method in one step.
        if (!LegalDate(date, 0, 0)) return LogMissing(whenMissing);
        Put(member, DateToString(date, 2).c_str());
    }

    void Put(const char* member, const BalType& amount, const char* whenMissing) {
        if (amount.IsError()) return LogMissing(whenMissing);
        // Cents come as a plain number, so one digit needs a zero in front: 12 dollars and 5 cents
        // give 12.05, not 12.5, while 50 cents give 12.50.
        const std::string cents = std::to_string(amount.GetCents());
        Put(member, std::to_string(amount.GetDollars()) + (cents.size() < 2 ? ".0" : ".") + cents);
    }

    void Put(const char* member, const CAbstractEdListElement& record, const char* whenMissing) {
        if (record.IsNotValid()) return LogMissing(whenMissing);
        // A record becomes an object of its own with Name and Id, so the page can match it by
        // number as well as by its qualified name.
        ptree both;
        both.put("Name", record.GetQualifiedName().c_str());
        both.put("Id", record.GetRecNum());
        Replace(member, both);
    }

    std::string Text() const {
        std::ostringstream text;
        // false turns off the indented layout. A property tree keeps its values as text, so
        // numbers leave in quotes: record 12 is written as "12".
        boost::property_tree::write_json(text, m_tree, false);
        return text.str();
    }

  private:
    static void LogMissing(const char* what) {
        // A null description means that the value may be missing without a word in the log.
        if (what) KX_LOG(0, 6)("error getting %s in convertResponseTransToStr", what);
    }
    void Replace(const char* member, const ptree& value) {
        // erase takes out each direct child of that name, so a member that was uploaded twice ends
        // up once. The new one goes to the end, which makes the order of the Put calls the order
        // of the bill's members.
        m_tree.erase(member);
        m_tree.push_back({member, value});
    }

    ptree m_tree;
};

}  // namespace

std::string convertResponseTransToStr(CPurchaseTransaction* bill, const std::string& uploaded) {
    try {
        Details details(uploaded);
        details.Put("transactionId", std::to_string(bill->GetRecNum()));
        details.Put("transactionDate", bill->GetDate(), "transaction date");
        details.Put("dueDate", bill->GetDueDate(), "due date");
        details.Put("amount", bill->GetAmount(), "proper amount");
        details.Put("vendor", bill->GetName(), "proper vendor name");
        details.Put("classes", bill->GetClass(), "proper class name");
        details.Put("refNum", bill->GetDocNum());
        details.Put("memo", bill->GetMemo().c_str());
        // Unlike the vendor, terms go out as a bare name without an id, and their absence isn't
        // logged.
        if (bill->GetTerms().IsValid()) details.Put("terms", bill->GetTerms().GetQualifiedName().c_str());
        details.Put("accPayable", bill->GetAccount(), "account payable");
        // Only the first account line is told of, however many the bill has. A bill without one
        // keeps the page's own account member.
        if (const CTarget* first = bill->GetAccntOnlyTarget(0))
            details.Put("account", first->GetAccnt(), nullptr);
        return details.Text();
    } catch (const std::exception& error) {
        // Reached when parsing, filling or writing throws. The empty text stands for a failed
        // conversion, so no half-filled object is returned.
        KX_LOG(4, 5)("Upload Bills : Error in convertResponseTransToStr. Exception: %s", error.what());
        return "";
    }
}

// --- Scripts ---

namespace {

void RunInPage(const std::string& call, const char* caller) {
    HMODULE bridge = LoadLibraryA("ManagedExtensions.DLL");
    // Nothing checks this signature against the DLL, so the two must change together. The string
    // is passed by value, which needs the same runtime library on both sides.
    const auto execute = reinterpret_cast<void (*)(std::string)>(GetProcAddress(bridge, "ExecuteJS"));
    try {
        // The wrapper does nothing where no window object exists. Without the exported function
        // the script is dropped silently.
        if (execute) execute("(function() { if (typeof window !== 'undefined') { " + call + ";} })(); ");
    } catch (const std::exception& error) {
        KX_LOG(4, 5)("Upload Bills : Error in %s. Exception: %s", caller, error.what());
    }
    FreeLibrary(bridge);
}

// Nothing in the text ends the literal, or is run.
std::string TemplateLiteral(const std::string& text) {
    std::string literal = "`";
    for (size_t n = 0; n < text.size(); ++n) {
        // Covers the three things that mean something inside a template literal. A text such as
        // a${b} becomes a\${b}, while the dollar in $5 stays bare. At the last character compare
        // looks at just that one, so it doesn't read past the end.
        if (text[n] == '\\' || text[n] == '`' || text.compare(n, 2, "${") == 0) literal += '\\';
        literal += text[n];
    }
    return literal + '`';
}

}  // namespace

void executeBillResponseToVINTOR(std::string details) {
    // The page gets the details as one string, not as an object, and has to parse it itself.
    RunInPage("window.updateTxnDetailsToVintor(" + TemplateLiteral(details) + ")", __func__);
}

void closePopupInPlugin() {
    RunInPage("window.closeModalPopup()", __func__);
}
