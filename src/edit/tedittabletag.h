/*
 * Keeps the values of one row in the object itself: amounts, fixed-size texts, a date, catalogue
 * records and the custom texts. Macros generate an ordinary field together with its getter and
 * setter, so a new field takes one line and starts with its own initial value. Getters return
 * references into the row and the GetMutable methods hand out pointers into it, so both see later
 * changes and must not outlive the row. The custom texts have hand-written access because they go
 * by index, which is checked on reading and on writing.
 */
#pragma once
// What a row of the register-style expense table holds while it is being edited. The table makes one as its
// row buffer, fills it from the line that it shows, and ties its cells to the fields.

#include "host/books/catalogmodel/accnt.h"
#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/payitem.h"
#include "host/books/catalogmodel/paymeth.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/commonkit/datetype.h"
#include "host/ground/baseruntime/baltype.h"
#include "host/ground/baseruntime/text.h"

// The field macros switch to public and then back to private, so access after the last of them is
// private until it is opened again.
class TEditTableTag {
    // A field with its getter and setter. Texts are cut to their size.
#define ROW_FIELD(Type, Getter, Setter, member, ...) \
  public:                                            \
    const Type& Getter() const {                     \
        return member;                               \
    }                                                \
    void Setter(const Type& value) {                 \
        member = value;                              \
    }                                                \
                                                     \
  private:                                           \
    Type member{__VA_ARGS__};
// The getter returns a reference to the array, not a plain pointer, so a caller still knows the
// size at compile time. The size includes the closing zero: a document number of size 21 has room
// for 20 characters.
#define ROW_TEXT(size, Getter, Setter, member) \
  public:                                      \
    const char(&Getter() const)[size] {        \
        return member;                         \
    }                                          \
    void Setter(const char* text) {            \
        Util::CopyText(member, text);          \
    }                                          \
                                               \
  private:                                     \
    char member[size] = "";

    // An amount of a new row is zero, not empty.
#define ROW_AMOUNT(Getter, Setter, member) ROW_FIELD(BalType, Getter, Setter, member, 0, 0)

    // The two zeros of ROW_AMOUNT travel through the variable arguments into the braces of the
    // member. A ROW_FIELD without extra arguments gets empty braces, so the cleared and billable
    // marks start at 0.
    ROW_AMOUNT(GetQnty, SetQnty, m_quantity)
    ROW_AMOUNT(GetExpectedQty, SetExpectedQty, m_expectedQuantity)
    ROW_AMOUNT(GetOpenQty, SetOpenQty, m_openQuantity)
    ROW_AMOUNT(GetUnitPrice, SetUnitPrice, m_unitPrice)
    ROW_AMOUNT(GetDebit, SetDebit, m_debit)
    ROW_AMOUNT(GetCredit, SetCredit, m_credit)
    ROW_TEXT(4096, GetStrMemo, SetStrMemo, m_memo)
    ROW_TEXT(21, GetDoc, SetDoc, m_document)
    ROW_FIELD(unsigned char, GetCleared, SetCleared, m_cleared)
    ROW_FIELD(DateType32, GetServiceDate, SetServiceDate, m_serviceDate)
    ROW_TEXT(30, GetOther2, SetOther2, m_other2)
    ROW_TEXT(30, GetOther3, SetOther3, m_other3)
    ROW_FIELD(uint8_t, GetBillable, SetBillable, m_billable)
    ROW_TEXT(4096, GetSerialNumber, SetSerialNumber, m_serialNumber)
    ROW_TEXT(8, GetUom, SetUom, m_unit)
    ROW_AMOUNT(GetMarkup, SetMarkup, m_markup)
    ROW_AMOUNT(GetNomTotal, SetNomTotal, m_nominalTotal)
    ROW_AMOUNT(GetApprUnitPrice, SetApprUnitPrice, m_approvedUnitPrice)
    // Progress billing
    ROW_AMOUNT(GetEstQuantity, SetEstQuantity, m_estimatedQuantity)
    ROW_AMOUNT(GetEstAmount, SetEstAmount, m_estimatedAmount)
    ROW_AMOUNT(GetEstRate, SetEstRate, m_estimatedRate)
    ROW_AMOUNT(GetPrevBilledQuantity, SetPrevBilledQuantity, m_billedQuantity)
    ROW_AMOUNT(GetPrevBilledAmount, SetPrevBilledAmount, m_billedAmount)
    ROW_AMOUNT(GetPrevRate, SetPrevRate, m_billedRate)
    ROW_AMOUNT(GetPrevPercent, SetPrevPercent, m_billedPercent)
    ROW_AMOUNT(GetCurPercent, SetCurPercent, m_currentPercent)
    ROW_AMOUNT(GetTotalPercent, SetTotalPercent, m_totalPercent)

    ROW_FIELD(CItem, GetItem, SetItem, m_item)
    ROW_FIELD(CClass, GetClass, SetClass, m_class)
    ROW_FIELD(CAccnt, GetAccnt, SetAccnt, m_account)
    ROW_FIELD(CName, GetName, SetName, m_name)
    ROW_FIELD(CPayMeth, GetPayMeth, SetPayMeth, m_payMeth)
    ROW_FIELD(CCPayItem, GetPayItem, SetPayItem, m_payItem)
    ROW_FIELD(CSalesTaxCode, GetSalesTaxCode, SetSalesTaxCode, m_salesTaxCode)
#undef ROW_FIELD
#undef ROW_TEXT
#undef ROW_AMOUNT

  public:
    // Valid indexes run from 0 to 14.
    static constexpr int16_t kCustomFields = 15;

    // Assigning a fresh row resets every member by its own initializer, so a new field needs no
    // line here. Pointers into the row stay valid but then show the cleared values.
    void Clear() {
        *this = TEditTableTag();
    }

    char GetDocChar() const {
        return m_document[0];
    }  // 0: no document

    // The fields themselves, to be changed in place.
    void GetMutableQnty(BalType** field) {
        *field = &m_quantity;
    }
    // Writing through the pointer bypasses the setter, so a check added to SetUnitPrice would not
    // see such a change.
    void GetMutableUnitPrice(BalType** field) {
        *field = &m_unitPrice;
    }
    void GetMutableNomTotal(BalType** field) {
        *field = &m_nominalTotal;
    }

    // Custom fields of the item, from 0. There is nothing outside them.
    const char* GetCustFieldDataAt(int16_t index) const {
        // An index outside the range yields an empty text and not null, so the result can be read
        // without a test.
        return IsCustomField(index) ? m_custom[index] : "";
    }
    void SetCustFieldDataAt(int16_t index, const char* text) {
        // An index outside the range is ignored without a sign to the caller; index 15, for
        // instance, changes nothing.
        if (IsCustomField(index)) Util::CopyText(m_custom[index], text);
    }

  private:
    // The index is signed, so the lower bound matters: -1 would pass the upper test and reach
    // memory before the array.
    static bool IsCustomField(int16_t index) {
        return index >= 0 && index < kCustomFields;
    }

    // The empty braces zero all texts, so an untouched field reads as empty. There is room for 30
    // characters and the closing zero.
    char m_custom[kCustomFields][31] = {};
};
