#pragma once
// Codes that a scanner types. The view tells them from typing by their speed and hands each over as one text;
// a window that accepts barcodes gets it as an event, whatever field has the focus.

#include "host/screen/screenengine/records.h"

class BarcodeReader {
  public:
    static BarcodeReader* GetInstance();
    bool GetBarcodesAreOnPreference() const;  // the company uses them

    static bool Knows(const char* text);                       // some record carries it
    static bool StringCouldBeASerialNumber(const char* text);  // what separates two numbers is in none

    // While a window deals with a code no further one is read, but one in the window that it opens for a new
    // record.
    static void AllowOneNestedBarcode(bool allow);

    bool Accepts(const FormWinTag* window) const;     // a code would go to the window now
    bool Read(FormWinTag* window, const char* text);  // false: it is to be typed after all

  private:
    bool m_isReading = false, m_mayNest = false;
};

// The code for which a new record is being made.
class FormBarcodes {
  public:
    static void AssignNewFormBarcode(const char* text);  // the next new record gets it
    static Util::TString TakeNewFormBarcode();           // once
};
