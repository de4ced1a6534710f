/*
 * Stores texts in one table shared by the features, where the area column holds the name given to
 * the constructor and parts the keys of one feature from those of another. KeyedHash doesn't use
 * that table: it turns a secret into an HMAC under a key from the user's settings folder. That key
 * is loaded on the first call and kept for the run.
 */
#include "host/services/requests/hoststore.h"

#include <QFile>
#include <QMessageAuthenticationCode>
#include <QRandomGenerator>

#include "host/books/storekernel/companyfile.h"
#include "host/ground/baseruntime/files.h"

namespace {

const CompanySchema kStore(
    "CREATE TABLE IF NOT EXISTS host_store(area TEXT, key TEXT, value TEXT NOT NULL, "
    "PRIMARY KEY(area, key)) WITHOUT ROWID");

// Where it can't be kept, it serves as long as the program runs.
QByteArray ReadOrMakeKey() {
    constexpr int kWords = 8, kBytes = 4 * kWords;
    QFile file(QString::fromStdString(UserSettingsFolder() + "hash.key"));
    // A file counts as a key if it has exactly 32 bytes; one of another size is written over
    // below.
    if (file.size() == kBytes && file.open(QIODevice::ReadOnly)) return file.readAll();
    quint32 words[kWords];
    QRandomGenerator::system()->fillRange(words);
    const QByteArray key(reinterpret_cast<const char*>(words), kBytes);
    if (file.open(QIODevice::WriteOnly, QFileDevice::ReadOwner | QFileDevice::WriteOwner)) file.write(key);
    return key;
}

}  // namespace

std::optional<std::string> HostStore::Find(const std::string& key) const {
    Sql row("SELECT value FROM host_store WHERE area = ? AND key = ?");
    return row.With(m_table, key).Next() ? std::optional<std::string>(row.Text(0)) : std::nullopt;
}

int32_t HostStore::Count() const {
    Sql row("SELECT count(*) FROM host_store WHERE area = ?");
    return row.With(m_table).Next() ? int32_t(row.Int(0)) : 0;
}

bool HostStore::Put(const std::string& key, const char* value) {
    WriteTransaction write;
    // Area and key together are the primary key, so a second Put of the same key replaces the
    // value and leaves Count as it was.
    Sql("INSERT OR REPLACE INTO host_store VALUES(?, ?, ?)").With(m_table, key, value).Run();
    return write.Commit();
}

bool HostStore::Clear() {
    WriteTransaction write;
    Sql("DELETE FROM host_store WHERE area = ?").With(m_table).Run();
    return write.Commit();
}

std::string KeyedHash(const std::string& secret) {
    // Hashes made under different keys don't match, so those already stored are of use only as
    // long as the key file stays.
    static const QByteArray key = ReadOrMakeKey();
    return QMessageAuthenticationCode::hash(QByteArray::fromStdString(secret), key,
                                            QCryptographicHash::Sha256)
        .toHex()
        .toStdString();
}
