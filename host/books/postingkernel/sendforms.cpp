/*
 * Lists the transactions still marked to go out and keeps a record of how and when each one went.
 * The table sent has one row for each transaction and way, while the marks are two columns of
 * master. NoteSent writes the row and clears the mark inside one write.
 */
#include "host/books/postingkernel/sendforms.h"

#include "host/books/hostservices/session.h"
#include "host/books/postingkernel/mastertype.h"
#include "host/books/storekernel/companyfile.h"

namespace {

const CompanySchema kSent(
    "CREATE TABLE IF NOT EXISTS sent(master INTEGER NOT NULL REFERENCES master(id) ON DELETE CASCADE, "
    "type INTEGER NOT NULL, date INTEGER NOT NULL, place INTEGER NOT NULL, "
    "PRIMARY KEY(master, type)) WITHOUT ROWID");

}  // namespace

std::vector<FormToSend> FormsToSend() {
    std::vector<FormToSend> forms;
    Sql row(
        "SELECT m.id, m.view, m.toBeSent, m.toBeMailed, l.document, l.name FROM master m "
        "JOIN line l ON l.master = m.id AND l.place = 0 WHERE m.toBeSent = 1 OR m.toBeMailed = 1 "
        "ORDER BY m.date, m.id");
    // One that is marked for both ways comes twice, first by mail and then on paper.
    while (row.Next()) {
        FormToSend form{uint32_t(row.Int(0)), TViewType(row.Int(1)), kSentByMail, row.Text(4),
                        int32_t(row.Int(5))};
        if (row.Int(2) == 1) forms.push_back(form);
        form.type = kSentOnPaper;
        if (row.Int(3)) forms.push_back(form);
    }
    return forms;
}

bool DontSendLater(const FormToSend& form) {
    // Only mail and paper have a mark. For a fax there is nothing to clear, which counts as
    // success.
    const char* mark = form.type == kSentByMail    ? "UPDATE master SET toBeSent = 0 WHERE id = ?"
                       : form.type == kSentOnPaper ? "UPDATE master SET toBeMailed = 0 WHERE id = ?"
                                                   : nullptr;
    return !mark || Sql(mark).With(form.recNum).Run();
}

int32_t TransactionSendForms::GetLastSentMessageType() const {
    // By place and not by date, for two ways used on the same day have the same date.
    Sql row("SELECT type FROM sent WHERE master = ? ORDER BY place DESC LIMIT 1");
    return row.With(m_master.GetRecNum()).Next() ? int32_t(row.Int(0)) : kNeverSent;
}

DateType32 TransactionSendForms::GetSentDate(QUORELMessageType type) const {
    Sql row("SELECT date FROM sent WHERE master = ? AND type = ?");
    DateType32 date;
    if (row.With(m_master.GetRecNum(), type).Next()) date.Set(uint32_t(row.Int(0)));
    return date;
}

bool TransactionSendForms::NoteSent(QUORELMessageType type) {
    if (!m_master.GetRecNum() || type == kNeverSent) return false;
    WriteTransaction write;
    // Sending again in the same way renews its row and moves it to the end: after mail (1) and
    // paper (2), a second mail gets place 3 and is the last way again.
    Sql("INSERT INTO sent(master, type, date, place) "
        "VALUES(?1, ?2, ?3, (SELECT coalesce(max(place), 0) + 1 FROM sent WHERE master = ?1)) "
        "ON CONFLICT(master, type) DO UPDATE SET date = excluded.date, place = excluded.place")
        .With(m_master.GetRecNum(), type, GetSystemDate().AsULong())
        .Run();
    DontSendLater({m_master.GetRecNum(), m_master.GetView(), type, {}, 0});
    return write.Commit();
}
