/*
 * Walks up from the end row of a group to its first row and leaves the deletion of that whole
 * range to a message that is processed later.
 */
#include "src/framework/deletegroup.h"

#include "host/books/catalogmodel/enums.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/hostservices/appmsg.h"
#include "host/documents/postingmodel/itemtarget.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/linetable.h"

using namespace KxEnumerations;

namespace {

class DeleteGroupAppMsg : public AppMsg {
  public:
    DeleteGroupAppMsg(TevraTableTag* table, int32_t first, int32_t count)
        : m_table(table),
          m_isGone(FormWinGetHandleFromTable(table)->isGone),
          m_first(first),
          m_count(count) {}

    void ProcessMsg() override {
        if (!*m_isGone) TableDeleteRows(m_table, m_first, m_count, true);
    }

  private:
    TevraTableTag* m_table;
    // Shared with the window, so the flag can still be read when the window and its table are
    // gone.
    std::shared_ptr<bool> m_isGone;
    int32_t m_first, m_count;
};

}  // namespace

bool DeleteGroupOfEndLater(TevraTableTag* table, const CTransaction& transaction, int32_t row) {
    const CItemTarget* line = transaction.GetItemTarget(row);
    if (!line || line->GetItem().GetType() != kItemGroupEnd) return false;
    int32_t first = row;
    while (first > 0 && transaction.GetItemTarget(first)->GetItem().GetType() != kItemGroup) --first;
    // With the end at row 7 and the start at row 3 these are 7 + 1 - 3 = 5 rows. An end at row 0
    // has nothing above it: no message is made, yet the answer is true.
    if (first < row) new DeleteGroupAppMsg(table, first, row + 1 - first);
    return true;
}
