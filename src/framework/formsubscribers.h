#pragma once
// What a form hears of while its window is open: each subscriber hands one kind of notification on to one
// operation of its form. The base makes the first four and those for the new day and the spelling; forms that
// need another make it in OnAddNotification and delete it in OnRemoveNotification.

#include "host/books/hostservices/newday.h"
#include "host/ground/base/notify.h"
#include "src/framework/changereactions.h"
#include "src/framework/transactionform.h"

template <class Data, void (CTransactionForm::*react)(const Data*)>
class FormSubscriber : public CNotify<Data> {
  public:
    explicit FormSubscriber(CTransactionForm* form) : m_form(form) {}
    void Notify(const Data* data) override { (m_form->*react)(data); }

  private:
    CTransactionForm* m_form;
};

#define FORM_SUBSCRIBER(Name, Data, Operation)                                     \
    class Name final : public FormSubscriber<Data, &CTransactionForm::Operation> { \
      public:                                                                      \
        using FormSubscriber::FormSubscriber;                                      \
    }

FORM_SUBSCRIBER(CTransactionFormPrefsChanged, CNotifyDataPrefsChanged, OnNotifyPrefsChanged);
FORM_SUBSCRIBER(CTransactionFormItemAccountChanged, CNotifyDataItemAccntChanged, OnNotifyItemAccountChanged);
FORM_SUBSCRIBER(CTransactionFormTransChanged, CNotifyDataTransChanged, OnNotifyTransChanged);
FORM_SUBSCRIBER(CTransactionFormAccountBalanceChanged, CNotifyDataAccntBalChanged,
                OnNotifyAccountBalanceChanged);
FORM_SUBSCRIBER(CTransactionFormAccountColorChanged, CNotifyDataAccntColorChanged,
                OnNotifyAccountColorChanged);
FORM_SUBSCRIBER(CTransactionFormItemHistoryChanged, CNotifyDataItemHistTargChanged,
                OnNotifyItemHistoryChanged);
FORM_SUBSCRIBER(CTransactionFormPasswordLevelChanged, CNotifyDataPasswordLevelChange,
                OnNotifyPasswordLevelChanged);
FORM_SUBSCRIBER(CTransactionFormNewDay, CNotifyNewDay, OnNotifyNewDay);
FORM_SUBSCRIBER(SpellCheckTransChangedHandler, CNotifyDataTransChanged, SpellCheckOnNotifyTransChanged);

#undef FORM_SUBSCRIBER

class CTransactionFormEdListChanged final
    : public FormSubscriber<CNotifyDataEdListElementForUI, &CTransactionForm::OnNotifyEdListChanged> {
  public:
    explicit CTransactionFormEdListChanged(CTransactionForm* form) : FormSubscriber(form), m_form(form) {}
    void Notify(const CNotifyDataEdListElementForUI* data) override {
        if (!data || !NamesDeleted(m_form->GetTransaction(), *data)) FormSubscriber::Notify(data);
    }

  private:
    CTransactionForm* m_form;
};
