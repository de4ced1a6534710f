// Bills that are prepared elsewhere: one that was read from its document and comes as a JSON text, and the
// landed cost of one. What is wrong in such a text is logged, and the rest is taken all the same.

#include <boost/property_tree/json_parser.hpp>
#include <filesystem>
#include <sstream>

#include "host/books/catalogmodel/name.h"
#include "host/books/hostservices/frame.h"
#include "host/documents/postingmodel/bill.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/ground/base/window.h"
#include "host/ground/baseruntime/libraries.h"
#include "host/ground/baseruntime/outsidetext.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/hostedcontrols.h"
#include "src/inventorytools/landedcostutil.h"
#include "src/payables/bill.h"
#include "src/payables/billdetails.h"
#include "src/payables/billstack.h"
#include "src/payables/payableobjects.h"

using boost::property_tree::ptree;
using namespace PayableObjects;

// --- The members of the text ---

namespace {

// Bundles what each of the functions below needs. It holds references, so the tree and the bill
// must outlive it; it is made for a single call of TakeMembers.
struct Upload {
    const ptree& tree;
    CBill& bill;
    FormWinTag* window;
};

constexpr int32_t kNoRecord = -1;

// All three parts must be there: a missing one throws ptree_bad_path, one that is no number throws
// ptree_bad_data, and TakeMembers treats the two differently.
DateType32 DateOf(const ptree& date) {
    return CreateDate(date.get<int32_t>("day"), date.get<int32_t>("month"), date.get<int32_t>("year"));
}

// Bills are stored with negative amounts, so 120 dollars and 50 cents become -120.50.
void TakeAmount(const Upload& upload) {
    const auto dollars = upload.tree.get<int32_t>("amount.amntDollar");
    const auto cents = upload.tree.get<int32_t>("amount.amntCents");
    // Both parts are read as signed numbers and tested before the casts below, which would turn -1
    // into a huge positive figure. TakeMembers logs the exception, and the bill keeps the amount
    // it had.
    if (dollars < 0 || cents < 0) throw std::out_of_range("the amount is below zero");
    upload.bill.SetAmount(BalNegate(BalCreate(kBalPositive, uint64_t(dollars), uint32_t(cents))));
}

void TakeDate(const Upload& upload) {
    upload.bill.SetDate(DateOf(upload.tree.get_child("transactionDate")));
}

void TakeDueDate(const Upload& upload) {
    const DateType32 due = DateOf(upload.tree.get_child("dueDate"));
    // A zero date counts as none given, and the bill keeps the due date it has.
    if (!due.IsZero()) upload.bill.SetDueDate(due);
}

void TakeMemo(const Upload& upload) {
    upload.bill.SetMemo(upload.tree.get<std::string>("memo").c_str());
}

void TakePayables(const Upload& upload) {
    const CAccnt account(upload.tree.get<int32_t>("accPayable.Id"));
    // An account that is not valid here leaves the one the bill has already.
    if (account.IsValid()) upload.bill.SetAccount(account);
}

void TakeExpenseAccount(const Upload& upload) {
    const auto recNum = upload.tree.get<int32_t>("account.Id");
    // The text can say outright that it has no account; then no expense line is added either.
    if (recNum == kNoRecord) return;
    // The account goes on the first expense line, which is added if the bill has none. The pointer
    // is tested again below, since adding may leave it null.
    CPurchaseAccntTarget* line = upload.bill.GetAccntOnlyTarget(0);
    if (!line) upload.bill.AddPurchaseAccntOnlyTarget(&line);
    if (const CAccnt account(recNum); line && account.IsValid()) line->SetAccnt(account);
}

// As if it had been typed: he may not be in the list yet.
void TakeVendor(const Upload& upload) {
    FormWinSetObjTitle(upload.window, kPayee, upload.tree.get<std::string>("vendor.Name").c_str());
}

// The members are taken in this order, one after the other. The names serve the log alone; the
// paths in the text stand in the functions.
constexpr std::pair<const char*, void (*)(const Upload&)> kMembers[] = {
    {"amount", &TakeAmount},      {"Bill Date", &TakeDate},      {"Due Date", &TakeDueDate},
    {"Memo", &TakeMemo},          {"AP account", &TakePayables}, {"Expense account", &TakeExpenseAccount},
    {"Vendor name", &TakeVendor},
};

// The window takes up the vendor only when his field is left.
void TakeUsualAccount(const ptree& tree, CBill& bill) {
    CName vendor;
    // The vendor is looked up by the name in the text, not asked from the bill. If no vendor is
    // found by it, no account is proposed.
    if (vendor.StringToItem(tree.get<std::string>("vendor.Name", "").c_str()))
        NameAccountAssociations::ProposeFor(vendor, bill);
}

// Errors of the JSON parser derive from ptree_error, so a broken text ends in the log and in
// false, and does not reach the caller as an exception.
bool Parse(const Util::TString& json, ptree& tree) {
    try {
        ReadJson(json.c_str(), tree);
        return true;
    } catch (const boost::property_tree::ptree_error&) {
        KX_LOG(4, 5)("boost exception in fill upload bills data.");
        return false;
    }
}

void TakeMembers(const Upload& upload) {
    // Each member has its own try block, so one that fails does not keep the later ones from being
    // taken. The handler for ptree_bad_path has to stand first, because that type also derives
    // from std::exception and a missing member would be logged otherwise.
    for (const auto& [name, take] : kMembers) {
        try {
            take(upload);
        } catch (const boost::property_tree::ptree_bad_path&) {  // each may be missing
        } catch (const std::exception& error) {
            KX_LOG(4, 5)("Error in fill upload bills data, getting %s. Exception: %s", name, error.what());
        }
    }
}

}  // namespace

// Reads the file, makes its document path independent of the current directory and returns the
// text on one line. A file that cannot be read or parsed gives an empty text.
Util::TString ReadUploadedBill(const Util::TString& file) {
    const std::filesystem::path path = file.c_str();
    std::ostringstream written;
    ptree tree;
    if (!Parse(ReadOutsideFile(path).value_or("").c_str(), tree)) return "";
    // The document is named relative to the file: "scan.pdf" in "in/bill.json" becomes
    // "in/scan.pdf". An absolute path stays as it is, because joining paths lets an absolute right
    // side replace the left.
    if (const auto document = tree.get_optional<std::string>("docPath"))
        tree.put("docPath", (path.parent_path() / *document).string());
    // The property tree keeps all values as text, so numbers come out in quotes. Reading them back
    // with get<int32_t> works all the same.
    boost::property_tree::write_json(written, tree, false);
    return written.str().c_str();
}

bool CBillStack::FillUploadBillsData(CBill* pTrans, const Util::TString& json) {
    ptree tree;
    // The text is parsed before the previous upload is forgotten, so a broken one leaves that
    // upload and the bill untouched.
    if (!KX_VERIFY(pTrans != 0) || !Parse(json, tree)) return false;
    ForgetUpload();
    m_upload.json = json;
    TakeMembers({tree, *pTrans, GetHFormWin()});
    // An amount that came with the text must not be replaced by the sum of the lines, so the
    // automatic calculation stays on just for a bill without one.
    pTrans->SetIsAutoCalculateAmount(!pTrans->GetAmount().HasFigure());
    if (auto* form = dynamic_cast<CBillForm*>(GetTransactionSubForm())) form->Balance(true);
    TakeUsualAccount(tree, *pTrans);
    const auto document = tree.get_optional<std::string>("docPath");
    if (!document) KX_LOG(4, 5)("Error in fill upload bills data, doc path not found.");
    // A text without a document is still a success: the path stays empty, and LaunchBillDocPreview
    // then logs it and opens nothing.
    m_upload.document = document.value_or("").c_str();
    InitPreviewThumbnail();
    LaunchBillDocPreview();
    ChooseWindow(GetWindow());  // its user goes on in the bill
    return true;
}

void CBillStack::ReportUploadedBill() {
    // Reports an upload once at most: the flag is set while it is tested. Without an upload the
    // first test ends the condition, and the flag is not touched.
    if (m_upload.json.IsEmpty() || std::exchange(m_upload.isReported, true)) return;
    auto* bill = static_cast<CPurchaseTransaction*>(GetTransaction());
    executeBillResponseToVINTOR(convertResponseTransToStr(bill, GetUploadBillsPrefillJsonData().c_str()));
}

void CBillStack::ForgetUpload() {
    // Upload is the class's own type here, not the struct above. The member is emptied before the
    // messages go out, so whatever runs while SendMessage waits for the preview to close finds no
    // upload. The popup is closed just when there was one.
    const Upload forgotten = std::exchange(m_upload, {});
    SendMessageA(forgotten.preview, kWmClose, 0, 0);
    if (!forgotten.json.IsEmpty()) closePopupInPlugin();
}

// --- Its document ---

bool CBillStack::InitPreviewThumbnail() {
    if (auto* form = dynamic_cast<CBillForm*>(GetTransactionSubForm()))
        form->UpdateBillImage(m_upload.document);
    return true;
}

void CBillStack::HideThumbnail() {
    // The container window of the thumbnail is closed while its object can still be asked for it;
    // then the thumbnail and its link are hidden.
    SendMessageA(FOWPFGetContainerWindow(GetFormObjHandle(kThumbnail)), kWmClose, 0, 0);
    for (int16_t object : {kThumbnail, kThumbnailLink}) FormWinHideObj(GetHFormWin(), object);
}

bool CBillStack::LaunchBillDocPreview() {
    // The position is measured from the lower right corner of the frame. With the frame's right
    // edge at 1600 and its bottom at 1000, the window starts at 1000, 50 and ends at 1550, 750.
    constexpr int32_t kFromRight = 600, kFromBottom = 950, kWidth = 550, kHeight = 700;
    using Launch = HWND (*)(HWND, int32_t, int32_t, int32_t, int32_t, const char*, const char*, uint8_t);
    if (m_upload.document.IsEmpty()) {
        KX_LOG(4, 5)("CBillStack::LaunchBillDocPreview bill document path is not available");
        return false;
    }
    // A preview that is still open is brought to the front and no second one is started; false
    // tells that no window was opened. Before the first launch the handle is null, which Windows
    // reports as not visible.
    if (IsWindowVisible(m_upload.preview)) {
        ChooseWindow(m_upload.preview);  // it may lie behind the bill
        return false;
    }
    const bool isPdf = IsPdfFile(m_upload.document);
    // The part after # is a set of display options for PDF viewers. On the path of an image it
    // would have no meaning, so it is left off there.
    const Util::TString path = m_upload.document + (isPdf ? "#view=Fit&scrollbar=0&toolbar=1" : "");
    HMODULE panes = LoadLibraryA("PaneHost.dll");
    if (const auto launch = reinterpret_cast<Launch>(GetProcAddress(panes, "LaunchFloatingWindow"))) {
        RECT frame{};
        GetWindowRect(GetKXFrameWind(), &frame);
        m_upload.preview = launch(GetKXFrameWind(), frame.right - kFromRight, frame.bottom - kFromBottom,
                                  kWidth, kHeight, path.c_str(), "Bill image", !isPdf);
    }
    FreeLibrary(panes);
    return true;
}

// --- Landed cost ---

bool CBillStack::FillLandedcostData(CBill* bill, const Util::TString& description) {
    // The form is looked for first, so that without one nothing is calculated. It is set up again
    // whether or not the calculation succeeded.
    auto* form = dynamic_cast<CBillBaseForm*>(GetTransactionSubForm());
    if (!form) return false;
    const bool isCalculated = CLandedCostUtil().CalculateLandedCost(bill, description);
    form->InitForm();
    return isCalculated;
}
