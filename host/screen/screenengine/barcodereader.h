#pragma once
// Codes that a scanner types. The view tells them from typing by their speed and hands each over as one text;
// a window that accepts barcodes gets it as an event, whatever field has the focus.

#include <deque>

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

    bool HearsOfCodes(const FormWinTag* window) const;  // now, or when it has dealt with what it is at
    bool Read(FormWinTag* window, const char* text);    // false: it is to be typed after all

    // What is scanned while a message stands there, by somebody who packs and doesn't look. The window gets
    // it when the message is answered, and what came of it is done.
    void Keep(FormWinTag* window, const char* text);

    bool GiveKept();  // false: there is nothing, or the window isn't free yet

  private:
    struct Code {
        FormWinTag* window;
        uint32_t record;  // that it showed
        Util::TString text;
        bool IsStillThere() const;
    };

    std::deque<Code> m_kept;
    bool m_isReading = false, m_mayNest = false;
};

// The code for which a new record is being made.
class FormBarcodes {
  public:
    static void AssignNewFormBarcode(const char* text);  // the next new record gets it
    static Util::TString TakeNewFormBarcode();           // once
};
