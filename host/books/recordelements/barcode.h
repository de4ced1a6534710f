#pragma once
// Which record of which list carries a barcode.

#include "host/books/recordelements/edlist.h"

class CItem;

class BarcodeType {
  public:
    bool IsItemBarcode() const { return m_list == kItemList; }
    int32_t GetRecNum() const { return m_recNum; }

  private:
    friend class BarcodeAdapter;
    int16_t m_list = kNoList;
    int32_t m_recNum = 0;
};

class BarcodeAdapter {
  public:
    static bool Lookup(const char* text, BarcodeType& out);
    static bool Lookup(const CItem& justAdded, const char* text);  // did the new item get the code?
};
