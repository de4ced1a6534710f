/*
 * Fills a label in the middle of the desk with links made from the menu lines. Follow() decides
 * whether the label shows and builds its text anew, and LinksTo() turns a command into links. A
 * click hands the link's command to ExecuteCommandDelayed. Follow() has to be called when the
 * company or the windows change, as nothing here watches them.
 */
#include "host/program/desktop/beginninglinks.h"

#include <QVBoxLayout>
#include <algorithm>
#include <vector>

#include "host/books/storekernel/companyfile.h"
#include "host/program/desktop/look.h"
#include "host/program/desktop/objectview.h"
#include "host/screen/commandshell/commandmap.h"
#include "host/screen/commandshell/mainframe.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/screenengine/view.h"

namespace {

const std::vector<const char*> kWithoutCompany{"kxw:open_last", "kxw:new_company", "kxw:open_company"};
const std::vector<const char*> kInCompany{"kxw:invoice",           "kxw:recvpmts",   "kxw:bill",
                                          "kxw:paybills",          "kxw:check",      "kxw:reconcile",
                                          "kxw:chart_of_accounts", "kxw:preferences"};

// Of each menu line that runs the command, whatever its arguments.
QString LinksTo(const char* command) {
    QString links;
    for (HMENU menu : GetMenuBar()) {
        for (const MenuLine& line : menu->lines) {
            // What follows the question mark is cut off for the comparison alone: "kxw:bill?a=1"
            // counts as kxw:bill, and its link keeps the argument.
            if (!line.isEnabled || TextOf(line.command).section('?', 0, 0) != command) continue;
            QString text = Look::WithoutKey(TextOf(line.text));
            if (text.endsWith("…")) text.chop(1);
            links += QString("<p><a href='%1' style='color: %2; text-decoration: none'>%3</a></p>")
                         .arg(TextOf(line.command).toHtmlEscaped(), QColor(Look::kAccent).name(),
                              text.toHtmlEscaped());
        }
    }
    return links;
}

}  // namespace

BeginningLinks::BeginningLinks(QWidget* desk) : QLabel(desk) {
    auto* middle = new QVBoxLayout(desk);
    middle->addWidget(this, 0, Qt::AlignCenter);
    setFont(Look::Font(Look::kFaceText));
    QPalette colours = palette();
    colours.setColor(QPalette::WindowText, QColor(Look::kLabel));
    setPalette(colours);
    // The lines of the menus may have changed since they were shown here.
    connect(this, &QLabel::linkActivated,
            [](const QString& command) { ExecuteCommandDelayed(command.toUtf8().constData()); });
}

void BeginningLinks::Follow() {
    const bool isStarted = UIGetMainFrame();  // else it may open a company first
    // With no form windows at all, all_of is true and the links show.
    setVisible(isStarted && std::ranges::all_of(OpenFormWindows(), &FormWinTag::IsHidden));
    if (isHidden()) return;
    // Comes before LinksTo(), which reads the lines and whether they are enabled.
    PrepareMenu(nullptr);
    const bool hasCompany = CompanyFile::Current();
    QString text = hasCompany ? "<p>Where do you want to begin?</p>" : "<p>No company is open.</p>";
    for (const char* command : hasCompany ? kInCompany : kWithoutCompany) text += LinksTo(command);
    setText(text);
}

void BeginningLinks::mousePressEvent(QMouseEvent* event) {
    m_isPressed = true;
    QLabel::mousePressEvent(event);
}
// Two quick clicks arrive as press, release, double click, release. The double click clears the
// flag, so the last release never reaches QLabel, which follows a link on release.
void BeginningLinks::mouseReleaseEvent(QMouseEvent* event) {
    if (m_isPressed) QLabel::mouseReleaseEvent(event);
}
