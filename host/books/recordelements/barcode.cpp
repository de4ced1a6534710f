#include "host/books/recordelements/barcode.h"

#include "host/books/catalogmodel/item.h"

bool BarcodeAdapter::Lookup(const char* text, BarcodeType& out) {
    out = {};
    for (const EdListTag* list : AllEdLists()) {
        if (int32_t recNum = list->FindByBarcode(text)) {
            out.m_list = list->Definition().number;
            out.m_recNum = recNum;
            return true;
        }
    }
    return false;
}

bool BarcodeAdapter::Lookup(const CItem& justAdded, const char* text) {
    BarcodeType found;
    return Lookup(text, found) && found.IsItemBarcode() && found.GetRecNum() == justAdded.GetRecNum();
}
