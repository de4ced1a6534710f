/*
 * Reads PDF files by running pdftotext and parsing what it prints, so that program must be
 * installed. PrintedText yields the whole text, on which MailedText and PrintedPages build; places
 * and sizes come from its -bbox output instead, where the first matching line counts.
 */
#pragma once
// What one reads on printed pages.

#include <cstdio>
#include <cstdlib>
#include <string>
#include <utility>
#include <vector>

inline std::string PrintedText(const std::string& file) {
    std::string text;
    FILE* pipe = popen(("pdftotext -layout '" + file + "' -").c_str(), "r");
    // `c` is an int so that EOF differs from every byte. Without a pipe the loop is not entered
    // and the text stays empty.
    for (int c; pipe && (c = std::fgetc(pipe)) != EOF;) text += char(c);
    if (pipe) pclose(pipe);
    return text;
}

// Of the form that an e-mail brings.
inline std::string MailedText(const std::string& message) {
    const std::string form = message + ".pdf",
                      unpack = "sed -n '/application\\/pdf/,$p' '" + message +
                               "' | tr -d '\\r' | sed '1,/^$/d; /^--/d' | base64 -d > '" + form + "'";
    const std::string text = std::system(unpack.c_str()) == 0 ? PrintedText(form) : "";
    std::remove(form.c_str());
    return text;
}

inline std::vector<std::string> PrintedPages(const std::string& file) {
    std::vector<std::string> pages;
    const std::string text = PrintedText(file);
    // pdftotext ends each page with a form feed, so "A\fB\f" gives two pages, and nothing after
    // the last one is lost.
    for (size_t from = 0, end; (end = text.find('\f', from)) != std::string::npos; from = end + 1) {
        pages.push_back(text.substr(from, end - from));
    }
    return pages;
}

inline size_t Count(const std::string& text, const std::string& what) {
    size_t count = 0;
    // The search moves on by one character, so overlapping finds count: "aa" is in "aaa" twice.
    for (size_t at = text.find(what); at != std::string::npos; at = text.find(what, at + 1)) ++count;
    return count;
}

// The upper left corner of a word on the first page, in whole points.
inline std::pair<int, int> PlaceOnPage(const std::string& file, const std::string& word) {
    const std::string find = "pdftotext -bbox '" + file + "' - | grep '>" + word + "<'";
    double left = 0, top = 0;
    if (FILE* pipe = popen(find.c_str(), "r")) {
        if (std::fscanf(pipe, " <word xMin=\"%lf\" yMin=\"%lf\"", &left, &top) != 2) left = top = -1;
        pclose(pipe);
    }
    return {int(left + 0.5), int(top + 0.5)};
}

// Of the first page, in points.
inline std::pair<int, int> SizeOfPage(const std::string& file) {
    double width = 0, height = 0;
    if (FILE* pipe = popen(("pdftotext -bbox '" + file + "' - | grep '<page '").c_str(), "r")) {
        if (std::fscanf(pipe, " <page width=\"%lf\" height=\"%lf\"", &width, &height) != 2)
            width = height = -1;
        pclose(pipe);
    }
    // Adding 0.5 rounds to the nearest point: an A4 page of 595.28 by 841.89 gives 595 and 842.
    return {int(width + 0.5), int(height + 0.5)};
}
