/*
 * Builds a message as MIME text and checks the addresses for it. MailFile::Text writes the
 * headers, then the body and the attachments as Base64 parts between boundary lines. Names,
 * subject and file names pass through HeaderText or FileNameParameter, which replace or code what
 * could end a header; addresses are merely split, so callers must have checked them. MailAddresses
 * does the splitting for the check and for the headers, so that both see the same entries.
 */
#include "host/services/mailclientlink/mailfile.h"

#include <algorithm>
#include <ctime>
#include <iomanip>
#include <locale>
#include <sstream>

#include "host/ground/baseruntime/text.h"

namespace {

constexpr const char* kLineEnd = "\r\n";
constexpr const char* kParting = "=_part_of_this_message";  // Base64 has no such text

bool IsControl(char c) {
    return static_cast<unsigned char>(c) < ' ' || c == 0x7F;
}
bool IsPlain(const std::string& text) {
    return std::ranges::all_of(text, [](char c) { return !IsControl(c) && !(c & 0x80); });
}

// --- Coded texts ---

std::string Base64(const std::string& content) {
    constexpr char kDigits[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string text;
    text.reserve(content.size() * 4 / 3 + 4);
    for (size_t i = 0; i < content.size(); i += 3) {
        uint32_t bits = 0;
        // Bytes beyond the end count as zero. The cast keeps a byte above 0x7F from becoming
        // negative and spoiling the bits before it.
        for (size_t k = i; k < i + 3; ++k) bits = bits << 8 | (k < content.size() ? uint8_t(content[k]) : 0);
        for (int shift = 18; shift >= 0; shift -= 6) text += kDigits[bits >> shift & 63];
    }
    // "Ma" lacks one byte: its bits give "TWEA", and the last digit becomes "=", so "TWE=". The
    // outer remainder turns 3 into 0 when the length divides evenly.
    const size_t missing = (3 - content.size() % 3) % 3;
    return text.replace(text.size() - missing, missing, missing, '=');
}

std::string InLines(const std::string& text) {
    constexpr size_t kLine = 76;
    std::string lines;
    for (size_t i = 0; i < text.size(); i += kLine) lines += text.substr(i, kLine) + kLineEnd;
    return lines;
}

// A header holds short lines of ASCII. Any other text stands there in coded words, none of which cuts a
// character.
std::string HeaderText(const std::string& given) {
    // 39 bytes give 52 Base64 digits; with the 12 characters around them a coded word has 64,
    // below the 75 that the standard allows. As a multiple of 3, a full word needs no padding.
    constexpr size_t kLongestPlain = 66, kWord = 39;
    std::string text = given, coded;
    // Line ends become blanks before anything else, so a subject can't start a header of its own.
    std::ranges::replace_if(text, IsControl, ' ');
    // Plain text that contains "=?" is coded as well, or a mail program could take it for a coded
    // word.
    if (IsPlain(text) && text.size() <= kLongestPlain && text.find("=?") == text.npos) return text;
    while (!text.empty()) {
        // At least one byte goes in each round, or the loop would not end where no whole character
        // fits.
        const size_t length = std::max<size_t>(Util::LengthWithin(text.c_str(), kWord), 1);
        coded += (coded.empty() ? "" : "\r\n ") + ("=?utf-8?B?" + Base64(text.substr(0, length)) + "?=");
        text.erase(0, length);
    }
    return coded;
}

// --- Headers ---

void AddHeader(std::string& file, const char* name, const std::string& value) {
    // An empty value leaves the header out; so a message without Cc has no such line, and the
    // body's part no disposition.
    if (!value.empty()) file += std::string(name) + ": " + value + kLineEnd;
}

// One address to a line. The blank after the line end marks the next line as part of the same
// header.
std::string AddressList(const std::string& addresses) {
    std::string list;
    for (const std::string& address : MailAddresses(addresses))
        list += (list.empty() ? "" : ",\r\n ") + address;
    return list;
}

std::string Sender(const std::string& name, const std::string& address) {
    if (address.empty() || name.empty()) return address;
    std::string quoted = name;
    // Either character would end or alter the quoted text below.
    std::erase_if(quoted, [](char c) { return c == '"' || c == '\\'; });
    const std::string text = HeaderText(quoted);
    // Coded words aren't decoded within quotes, so they stand without them. The test is sure,
    // because HeaderText codes a plain name that begins this way.
    const bool isCoded = text.starts_with("=?");
    return (isCoded ? text : '"' + text + '"') + "\r\n <" + address + ">";
}

std::string Now() {
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    std::ostringstream text;
    // Mail dates need English names of days and months, whatever the program's locale is.
    text.imbue(std::locale::classic());
    text << std::put_time(&local, "%a, %d %b %Y %H:%M:%S %z");
    return text.str();
}

std::string FileNameParameter(const std::string& name) {
    // Other names are percent-coded: "Tür.pdf" becomes filename*=utf-8''T%C3%BCr.pdf.
    if (IsPlain(name) && name.find_first_of("\"\\") == name.npos) return "filename=\"" + name + "\"";
    return std::string("filename*=utf-8''") + Util::EncodeURIComponent(name.c_str()).c_str();
}

void AddPart(std::string& file, const std::string& type, const std::string& disposition,
             const std::string& content) {
    file += std::string("--") + kParting + kLineEnd;
    AddHeader(file, "Content-Type", type);
    AddHeader(file, "Content-Disposition", disposition);
    AddHeader(file, "Content-Transfer-Encoding", "base64");
    file += kLineEnd + InLines(Base64(content));
}

std::string TypeOf(const std::string& name) {
    const bool isPdf = name.ends_with(".pdf");
    return isPdf ? "application/pdf" : "application/octet-stream";
}

// "a\nb" and "a\r\nb" both come out with "\r\n"; a "\r" that stands alone is dropped.
std::string WithLineEnds(const std::string& text) {
    std::string lines;
    for (char c : text) {
        if (c == '\n') lines += '\r';
        if (c != '\r') lines += c;
    }
    return lines;
}

}  // namespace

std::string MailFile::Text() const {
    std::string file;
    AddHeader(file, "Date", Now());
    AddHeader(file, "From", Sender(fromName, from));
    AddHeader(file, "To", AddressList(to));
    AddHeader(file, "Cc", AddressList(cc));
    AddHeader(file, "Bcc", AddressList(bcc));
    AddHeader(file, "Subject", HeaderText(subject));
    AddHeader(file, "X-Unsent", "1");  // mail programs open it as a draft
    AddHeader(file, "MIME-Version", "1.0");
    AddHeader(file, "Content-Type", std::string("multipart/mixed; boundary=\"") + kParting + "\"");
    file += kLineEnd;
    AddPart(file, "text/plain; charset=utf-8", "", WithLineEnds(body));
    for (const Attachment& each : attachments)
        AddPart(file, TypeOf(each.name), "attachment;\r\n " + FileNameParameter(each.name), each.content);
    return file + "--" + kParting + "--" + kLineEnd;
}

bool IsMailAddress(const std::string& address) {
    constexpr size_t kLongest = 254;
    const size_t at = address.find('@');
    // "@x.org" and "a@" both fail here.
    const bool hasBothSides = at != address.npos && at > 0 && at + 1 < address.size();
    return hasBothSides && address.size() <= kLongest && address.find('@', at + 1) == address.npos &&
           std::ranges::none_of(address, IsControl) &&
           address.find_first_of(" \"(),:;<>[\\]") == address.npos;
}

std::vector<std::string> MailAddresses(const std::string& addresses) {
    std::vector<std::string> list;
    for (size_t begin = 0; begin < addresses.size();) {
        const size_t end = std::min(addresses.find_first_of(",;", begin), addresses.size());
        const size_t first = std::min(addresses.find_first_not_of(' ', begin), end);
        // When the text begins with a separator, end is 0 and end - 1 wraps around; first equals
        // end then, and the result isn't used.
        const size_t last = addresses.find_last_not_of(' ', end - 1);
        if (first < end) list.push_back(addresses.substr(first, last + 1 - first));
        begin = end + 1;
    }
    return list;
}

bool AreMailAddresses(const std::string& addresses) {
    const std::vector<std::string> all = MailAddresses(addresses);
    return !all.empty() && std::ranges::all_of(all, IsMailAddress);
}
