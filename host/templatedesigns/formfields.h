#pragma once
// The fields and columns that a template can show, on the screen and in print. The template record keeps what
// was switched and renamed; all else is as the layout has it.

#include <cstdint>
#include <vector>

#include "host/base/tstring.h"

enum STYLE_FIELDS : int32_t {
    STYLE_SHIPTO = 3,
    STYLE_PAYMENTMETHOD = 5,
    STYLE_TOTAL = 21,
    STYLE_SHIPVIA = 22,
    STYLE_TITLE = 36,
    STYLE_BALANCEDUE = 57,
    STYLE_PREPAYMENTS = 60,
};

class FormField {
  public:
    FormField(int32_t id, int16_t screenField, const char* title)
        : m_id(id), m_screenField(screenField), m_title(title) {}

    int32_t GetID() const { return m_id; }
    // The label's object id, -1 none; its value stands at id + 1. Of a column: the column's id.
    int16_t GetScreenFieldID() const { return m_screenField; }
    bool IsOn() const { return m_isOnScreen || m_isOnPrint; }
    bool IsOnScreen() const { return m_isOnScreen; }
    bool IsOnPrint() const { return m_isOnPrint; }
    void SetScreenOn(bool on) { m_isOnScreen = on; }
    void SetPrintOn(bool on) { m_isOnPrint = on; }
    const char* GetTitle() const { return m_title.c_str(); }
    void SetTitle(const char* title) { m_title = title; }

  private:
    int32_t m_id;
    int16_t m_screenField;
    bool m_isOnScreen = true, m_isOnPrint = true;
    Util::TString m_title;
};

class FormFieldManager {
  public:
    FormField* GetFieldByID(int32_t field);         // null: the template has no such one
    FormField* GetColumnFieldByID(int32_t column);  // the same of columns

    std::vector<FormField> fields, columns;
};
