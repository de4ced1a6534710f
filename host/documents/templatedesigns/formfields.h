#pragma once
// The fields and columns that a template can show, on the screen and in print. Each kind of form has its own,
// with their usual titles; the template record keeps only what somebody switched, renamed or moved.

#include <cstdint>
#include <vector>

#include "host/ground/base/tstring.h"

enum STYLE_FIELDS : int32_t {
    STYLE_DATE = 1,
    STYLE_NUMBER = 2,
    STYLE_SHIPTO = 3,
    STYLE_REFERENCE = 4,  // the customer's purchase order
    STYLE_PAYMENTMETHOD = 5,
    STYLE_ADDRESS = 6,
    STYLE_TERMS = 7,
    STYLE_SALESREP = 8,
    STYLE_SHIPDATE = 9,
    STYLE_FOB = 10,
    STYLE_DUEDATE = 11,
    STYLE_TOTAL = 21,
    STYLE_SHIPVIA = 22,
    STYLE_MESSAGE = 30,
    STYLE_MEMO = 32,
    STYLE_TITLE = 36,
    STYLE_BALANCEDUE = 57,
    STYLE_PREPAYMENTS = 60,
    STYLE_BACKORDERED = 92,  // of columns only their titles: the form itself decides when they show
    STYLE_INVOICED = 94,
    STYLE_RECEIVED = 97,
    STYLE_BILLED = 132,
    STYLE_RECEIVEDSTATUS = 140,
    STYLE_PASTDUESTAMP = 141,
    STYLE_NAMECUSTOM = 200,  // the first one
    STYLE_ITEMCUSTOM = 230,
};

int16_t ItemCustomColumn(int32_t index);  // of custom item field 0 to 14
bool IsColumnUsed(int16_t column);        // false: the company has switched off what it is for

class FormField {
  public:
    // Where it stands in the window: its label and its value, -1 none. Of a column: the column twice.
    struct Place {
        int16_t label = -1, value = -1;
        bool isInFooter = false;
    };

    FormField(int32_t id, Place place, const char* title, bool isOnScreen = true, bool isOnPrint = true)
        : m_id(id), m_place(place), m_isOnScreen(isOnScreen), m_isOnPrint(isOnPrint), m_title(title) {}

    int32_t GetID() const { return m_id; }
    int16_t GetScreenFieldID() const { return m_place.label; }
    int16_t GetValueFieldID() const { return m_place.value; }
    int16_t GetUsualColumn() const;  // of a column, see formnumbers.h
    bool IsInFooter() const { return m_place.isInFooter; }

    bool IsOn() const { return m_isOnScreen || m_isOnPrint; }
    bool IsOnScreen() const { return m_isOnScreen; }
    bool IsOnPrint() const { return m_isOnPrint; }
    void SetScreenOn(bool on) { m_isOnScreen = on; }
    void SetPrintOn(bool on) { m_isOnPrint = on; }
    const char* GetTitle() const { return m_title.c_str(); }
    void SetTitle(const char* title) { m_title = title; }

    int32_t GetOrder() const { return m_order; }  // among the fields, or the columns, of its form
    void SetOrder(int32_t order) { m_order = order; }

    bool operator==(const FormField& other) const;

  private:
    int32_t m_id;
    Place m_place;
    bool m_isOnScreen, m_isOnPrint;
    int32_t m_order = 0;
    Util::TString m_title;
};

FormField::Place NameCustomPlace(int32_t index);  // of custom name field 0 to 11
FormField::Place AssemblyCustomPlace(
    int32_t index);  // a build has those of its assembly in their stead, 0 to 14

class FormFieldManager {
  public:
    explicit FormFieldManager(int32_t templateType = 0);  // the usual ones

    FormField* GetFieldByID(int32_t field);         // null: the template has no such one
    FormField* GetColumnFieldByID(int32_t column);  // the same of columns

    // As the template record keeps it: a line for each field that is not as usual. Unknown lines are left
    // out.
    void Read(const char* design);
    Util::TString Write() const;

    std::vector<FormField> fields, columns;  // in their order on the form

  private:
    int32_t m_templateType;
};
