#pragma once
// What an item line had with the items that stood on it before, so that whoever returns to one of them finds
// the line as it was. Which customer and class it is for, and how many, is the line's own, whatever the item.

#include <map>
#include <memory>
#include <vector>

#include "host/books/postingkernel/links.h"
#include "host/documents/postingmodel/lineprice.h"
#include "host/ground/base/ids.h"

class CItem;
class TargType;
class TransLock;

// What a line was made from, with the lock that knows the moment: the save asks who has taken of it since.
struct LineLink {
    LineLink() = default;
    explicit LineLink(const TargType& of);
    void PutOn(TargType& other) const;

    uint32_t line = 0, billedCost = 0;
    TViewType view = TVIEW_ANY;
    LinkTypeType type = kNoLink;
    bool isReceipt = false;
    std::shared_ptr<TransLock> lock;
};

class FormerItems {
  public:
    void Keep(const TargType& line, const LinePrice& price);
    const TargType* Find(const CItem& item) const;  // null: that never stood here
    LinePrice GetPrice(const CItem& item) const;    // it costs more exactly than its line shows
    // The lines that belong to a group go with it.
    void KeepMembers(const CItem& group, std::vector<FormerItems> members);
    std::vector<FormerItems> GetMembers(const CItem& group) const;
    void Forget();

    // All but quantity and amount, and the account on which an item is posted.
    static void BringBack(const TargType& former, TargType& line);

  private:
    struct Former;
    std::map<int32_t, std::shared_ptr<Former>> m_lines;  // by item
    std::map<int32_t, std::vector<FormerItems>> m_members;
};
