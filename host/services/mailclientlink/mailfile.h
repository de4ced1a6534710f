#pragma once
// An e-mail as the text of one file, which any mail program opens and sends.

#include <string>
#include <vector>

struct MailFile {
    struct Attachment {
        std::string name, content;
    };

    std::string fromName, from, to, cc, bcc;  // lists of addresses, as people write them
    std::string subject, body;
    std::vector<Attachment> attachments;

    // Headers, body and attachments. The addresses must be legal; of all other texts nothing reaches a header
    // that could end it.
    std::string Text() const;
};

bool IsMailAddress(const std::string& address);                        // it may stand in a header
std::vector<std::string> MailAddresses(const std::string& addresses);  // parted by "," or ";"
bool AreMailAddresses(const std::string& addresses);                   // one at least, and nothing else
