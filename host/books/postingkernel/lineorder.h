#pragma once
// The order of the rows of a live list: by the keys that its owner chose, then by date and record number.

#include <cstdint>
#include <string>
#include <vector>

class TargType;
struct TCritType;

enum TxSortKey : int32_t {
    kTxKeyType = 129,
    kTxKeyDate = 130,
    kTxKeyNumber = 131,
    kTxKeyName = 133,
    kTxKeyMemo = 134,
    kTxKeyMarked = 145,
    kTxKeyAmount = 156,  // in the account's currency, with its sign
    kTxKeyDueDate = 1000,
    kTxKeyDiscountDate,
    kTxKeyPayMeth,
    kTxKeyNameInList,  // jobs below their customer
    kTxKeyForeignAmount,
};

struct TxSortValue {
    int64_t number = 0;
    std::string text;
    auto operator<=>(const TxSortValue&) const = default;
};

TxSortValue TextInOrder(const char* text);  // whatever its case

class CTxGenericSortBag {
  public:
    CTxGenericSortBag() = default;
    explicit CTxGenericSortBag(int16_t sortKind);  // of TCritType

    // The primary key first. `invert`: the list shows amounts with the opposite sign.
    void AddFromSortBy(int32_t key, bool descending, TCritType* criteria = nullptr, bool invert = false);

    bool IsEmpty() const { return m_keys.empty(); }
    std::vector<TxSortValue> ValuesOf(const TargType& line) const;
    bool IsBefore(const std::vector<TxSortValue>& a, const std::vector<TxSortValue>& b) const;

  private:
    struct Key {
        TxSortValue (*of)(const TargType& line);
        bool isDescending;
    };
    std::vector<Key> m_keys;
};
