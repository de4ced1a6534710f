/*
 * Fills a fresh FormContent with the company's name and contact lines from the preferences,
 * leaving the remaining fields to whoever asks for it.
 */
#include "host/documents/pageoutput/formcontent.h"

#include <QStringList>

#include "host/books/settingsstore/legalcountry.h"
#include "host/books/settingsstore/prefs.h"

FormContent ContentOfCompany() {
    const PrefsTag& company = *PrefGetPrefHandle();
    const auto text = [](const char* utf8) { return QString::fromUtf8(utf8).trimmed(); };
    QStringList lines{text(company.GetCompanyAddress()), text(company.GetCompanyPhone()),
                      text(company.GetCompanyEmail())};
    if (HasBusinessNumber() && !company.GetEmpID().IsEmpty())
        lines.append("Business number " + text(company.GetEmpID()));
    // Before joining, or a missing phone number would leave a blank line in the head.
    lines.removeAll(QString());
    FormContent content;
    content.company = text(company.GetCompanyName());
    content.contact = lines.join('\n');
    return content;
}
