#pragma once
// While it is on, all print jobs become PDF files.

#include <string>

class PdfOutput {
  public:
    static void Begin();
    static void End();
    static void SetPath(const char* path);    // of a file, or of a folder for files named by their titles
    static const std::string& GetLastFile();  // the one written last, empty before
};
