/*
 * Builds the accessors and the stored table of a transaction's header from one list,
 * MASTER_FIELDS, so that reading, copying and comparing go through the same columns. An object is
 * filled from its row by the constructor and stays empty, with number 0, when nothing fits.
 * Setters change only the object, except SetAndPersistHasAttachmentsFlag, which writes to the
 * company file too.
 */
#include "host/books/postingkernel/mastertype.h"

#include "host/books/catalogmodel/currency.h"
#include "host/books/catalogmodel/customstyle.h"
#include "host/books/catalogmodel/name.h"
#include "host/books/catalogmodel/salesrep.h"
#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/catalogmodel/term.h"
#include "host/books/postingkernel/storedtable.h"

#define DEFINE_FIELD(Kind, Getter, Setter, column, use) \
    Kind::Value MasterType::Getter() const {            \
        return m_##column.Get();                        \
    }                                                   \
    void MasterType::Setter(Kind::Value value) {        \
        m_##column.Set(value);                          \
    }
MASTER_FIELDS(DEFINE_FIELD)

struct MasterColumns {
    using Record = MasterType;
    static std::span<const StoredColumn<MasterType>> All() {
        // Static, so that the span handed out stays valid after the return.
        static constexpr StoredColumn<MasterType> kColumns[] = {MASTER_FIELDS(STORED_COLUMN)};
        return kColumns;
    }
};

const StoredTable<MasterType>& MasterTable() {
    // Built at the first call and then shared. The id stands ahead of the listed fields, which is
    // why the constructor finds the record number in column 0.
    static const StoredTable<MasterType> table("master", {"id"}, MasterColumns::All());
    return table;
}

MasterType::MasterType(const MasterType& other) {
    *this = other;
}
MasterType::~MasterType() = default;

// A copy is the same transaction, but holds no lock.
MasterType& MasterType::operator=(const MasterType& other) {
    MasterTable().Copy(*this, other);
    // The number is not in the field list and has to be copied by itself. The lock flag is left
    // out on purpose: the target keeps its own.
    m_recNum = other.m_recNum;
    return *this;
}

// A line's number finds the line's master.
MasterType::MasterType(uint32_t recNum, FeatureType, TViewType view, int32_t special) {
    static const std::string byNumber = MasterTable().Select("WHERE id = ?");
    static const std::string byLine =
        MasterTable().Select("WHERE id = (SELECT master FROM line WHERE id = ?)");
    const auto finds = [&](const std::string& question) {
        Sql row(question.c_str());
        if (!row.With(recNum).Next()) return false;
        MasterTable().Read(*this, row);
        m_recNum = uint32_t(row.Int(0));
        return true;
    };
    // The number is tried as a transaction's first, so one that a transaction and a line both have
    // gives the transaction.
    if (!finds(byNumber) && !finds(byLine)) return;
    const bool isAnyView = view == TVIEW_ANY || view == TVIEW_GENERIC || special == kAnyView;
    // Assigning an empty object also clears the record number, so a record of another view looks
    // just like a missing one.
    if (!isAnyView && GetView() != view) *this = MasterType();
}

TViewType MasterType::GetViewByMasterId(uint32_t recNum) {
    Sql row("SELECT view FROM master WHERE id = ?");
    return row.With(recNum).Next() ? TViewType(row.Int(0)) : TVIEW_ANY;
}

void MasterType::SetAddr(int32_t line, const char* text) {
    // Changes a copy of the lines, which must go back through the setter to take effect.
    AddressLines lines = GetAddress();
    lines.Set(line, text);
    SetAddress(lines);
}

void MasterType::SetShipAddr(int32_t line, const char* text) {
    AddressLines lines = GetShipAddress();
    lines.Set(line, text);
    SetShipAddress(lines);
}

HRESULT MasterType::SetAndPersistHasAttachmentsFlag(uint8_t on) {
    // A new transaction has no row to update, and its flag is left alone.
    if (!IsValid()) return kErrFailure;
    SetHasAttachments(on != 0);
    return Sql("UPDATE master SET attachments = ? WHERE id = ?").With(on != 0, m_recNum).Run() ? kOk
                                                                                               : kErrFailure;
}

bool MasterType::operator==(const MasterType& other) const {
    return MasterTable().IsEqual(*this, other);
}

bool MasterType::Posts() const {
    // Views not named here count as posting, so a new kind that does not post must be added. An
    // invoice posts unless it is pending; an estimate does not either way.
    TViewType view = GetView();
    return view != TVIEW_PURCHORD && view != TVIEW_ESTIMATE && view != TVIEW_SALESORDER && !GetIsPending();
}
