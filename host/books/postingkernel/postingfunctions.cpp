/*
 * Answers questions about stored transactions by opening a record to look only or by asking the
 * tables, and questions about a transaction in hand by walking its lines. The two visits over all
 * records collect the numbers first and then open one record after the other. The view functions
 * at the end give out no form and empty texts.
 */
#include "host/books/postingkernel/postingfunctions.h"

#include "host/books/catalogmodel/enums.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/postingkernel/storedtable.h"
#include "host/books/postingkernel/targtype.h"
#include "host/books/postingkernel/transtag.h"
#include "host/books/postingkernel/transview.h"
#include "host/books/postingkernel/typesoflinks.h"

bool MasterExists(uint32_t recNum, TViewType view) {
    return MasterType(recNum, kFeatureLookOnly, view).IsValid();
}

uint32_t TargNumToMasterNum(uint32_t lineRecNum, TViewType view) {
    return TargType(lineRecNum, kFeatureLookOnly, 0, view).GetMasterRecNum();
}

int32_t FindFirstTaxTarg(const TransTag* trans) {
    int32_t first = trans->GetNumTargets() + 1;
    while (first > 1 && trans->GetTarget(first - 1)->GetIsTransTax()) --first;
    return first <= trans->GetNumTargets() ? first : -1;
}

// Includes the source line, as it starts at 0. A number of zero is turned away, since it would
// match the first new line.
const TargType* FindLine(const TransTag* trans, uint32_t lineRecNum) {
    const bool mayBeThere = trans && lineRecNum;  // new lines have no number yet
    for (int32_t n = 0; const TargType* line = mayBeThere ? trans->GetTarget(n) : nullptr; ++n) {
        if (line->GetRecNum() == lineRecNum) return line;
    }
    return nullptr;
}

namespace {

// Reads the numbers first, so that the visitor may write.
std::vector<uint32_t> AllNumbers(const char* select) {
    std::vector<uint32_t> numbers;
    for (Sql row(select); row.Next();) numbers.push_back(uint32_t(row.Int(0)));
    return numbers;
}

}  // namespace

bool ForEachTarg(bool (*visit)(TargType* line, void* data), void* data) {
    for (uint32_t recNum : AllNumbers("SELECT id FROM line ORDER BY id")) {
        // An earlier visit may have deleted this line; one without a number is skipped and does
        // not stop the walk.
        TargType line(recNum, kFeatureLookOnly);
        if (line.GetRecNum() && !visit(&line, data)) return false;
    }
    return true;
}

bool ForEachMaster(bool (*visit)(MasterType* master, void* data), void* data) {
    for (uint32_t recNum : AllNumbers("SELECT id FROM master ORDER BY id")) {
        MasterType master(recNum, kFeatureLookOnly, TVIEW_ANY);
        if (master.IsValid() && !visit(&master, data)) return false;
    }
    return true;
}

bool IsCondenseInProgress() {
    return false;
}
// It is a prepayment that was used, or the journal entry that used one.
bool PrepaymentsDBManager::IsTxnAssociatedWithPrepayment(uint32_t masterRecNum, TViewType) {
    // The mask has one bit for each type of link, so a mask of 4 lets only type 2 through. Both
    // sides of a link are asked, as the prepayment may be its credit or its charge.
    Sql used(
        "SELECT 1 FROM line JOIN account ON account.id = line.account WHERE master = ?1 AND special = ?2 AND "
        "(EXISTS(SELECT 1 FROM applied WHERE credit = line.id AND ?3 >> type & 1) OR "
        "EXISTS(SELECT 1 FROM applied WHERE charge = line.id AND ?3 >> type & 1))");
    return used.With(masterRecNum, KxEnumerations::kSpecialCustomerPrepayments, LinksThat(kHoldBackAdvance))
        .Next();
}

void TransView::GetFormResource(uint16_t* id, HINSTANCE* module) {
    *id = 0;
    *module = nullptr;
}
void TransView::GetViewName(char* text, int16_t) {
    *text = 0;
}
void TransView::GetViewTitle(char* text, const TargType*, int32_t) {
    *text = 0;
}
