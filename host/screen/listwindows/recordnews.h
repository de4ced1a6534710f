#pragma once
// What others do to a record while its window is open. It is locked only while it is saved, or a sale of it
// would wait for whoever has it open. What somebody else has changed since stands there before the user's
// next key counts, and what the user has changed stays; he hears of it when he has typed.

#include <functional>
#include <optional>
#include <string>

#include "host/books/recordelements/edlistelement.h"
#include "host/books/recordelements/edlistnotify.h"

class RecordFields;
struct FormObjTag;

class RecordNews : CNotify<CNotifyDataEdListElementForUI> {
  public:
    RecordNews(CAbstractEdListElement& record, RecordFields& fields) : m_record(record), m_fields(fields) {}

    void Watch(FormWinTag* window) { m_window = window; }  // null: there is none; a new record needs none
    void Fetch();                                          // what others have stored until now
    // Around the storing of a field in which the user was typing when the news came.
    void NoteTyped(const FormObjTag* field);
    void TakeUpTyped(const FormObjTag* field);
    void TellLater();                                   // when nothing is being typed
    bool Tell();                                        // true: there was some
    bool Ignore(const std::function<bool()>& ownSave);  // answers what that does

  private:
    void Notify(const CNotifyDataEdListElementForUI* data) override;
    void TakeUp();
    void ReadAgainUnder(const EdListRow& asRead);

    CAbstractEdListElement& m_record;
    RecordFields& m_fields;
    FormWinTag* m_window = nullptr;
    std::string m_from;    // who has done what isn't told yet; empty: nobody
    std::string m_others;  // what they have put where the user has changed the same; a line a field
    struct TypedOver {
        Util::TString before, theirs;
    };
    std::optional<TypedOver> m_typedOver;
    bool m_isSaving = false;
};
