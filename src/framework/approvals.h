#pragma once
// What a form asks before it changes something that another part of the program may veto. Whoever may say no
// derives from Approve<…>; a failed status means: don't. Without an approver the change is allowed.
//
//   if (ApproveUITransChanged(kOnlinePayment, this).ApproveAll().Failed()) FormWinDisableObj(window, 575);

#include <cstdint>

#include "host/ground/base/ids.h"
#include "host/ground/base/notify.h"

class CTransactionForm;
class DateType32;
struct FOTxlTag;
struct TEditTag;

// Which field is about to change. Each form adds the fields that it asks for.
enum ApproveUITransChangedFields : int32_t {
    kTaxCheckDate = 13,
    kAnyField = 0,
    kCardProcessing = 14,
    kInvoiceOnlinePayment = 15,
    kPaymentCredits = 22,
    kInvoiceCredits = 28
};

class ApproveUITransChanged {
  public:
    explicit ApproveUITransChanged(ApproveUITransChangedFields field) : m_field(field) {}
    ApproveUITransChanged(ApproveUITransChangedFields field, FOTxlTag* list) : m_field(field), m_list(list) {}
    ApproveUITransChanged(ApproveUITransChangedFields field, TEditTag* edit) : m_field(field), m_edit(edit) {}
    ApproveUITransChanged(ApproveUITransChangedFields field, DateType32* date)
        : m_field(field), m_date(date) {}
    ApproveUITransChanged(ApproveUITransChangedFields field, const CTransactionForm* form)
        : m_field(field), m_form(form) {}
    ApproveUITransChanged(ApproveUITransChangedFields field, TViewType view) : m_field(field), m_view(view) {}

    Util::Status ApproveAll() const { return Approve<ApproveUITransChanged>::ApproveAll(this); }

    ApproveUITransChangedFields GetField() const { return m_field; }
    const CTransactionForm* GetForm() const { return m_form; }
    TEditTag* GetTEdit() const { return m_edit; }
    DateType32* GetDate() const { return m_date; }
    FOTxlTag* GetFOTxl() const { return m_list; }
    TViewType GetView() const { return m_view; }

  private:
    ApproveUITransChangedFields m_field;
    const CTransactionForm* m_form = nullptr;
    TEditTag* m_edit = nullptr;
    DateType32* m_date = nullptr;
    FOTxlTag* m_list = nullptr;
    TViewType m_view = TVIEW_ANY;
};

// After a save: shall the form do more by itself? Only when an approver is there who wants it.
enum ApproveUIPostTransChangedActionTypes : int32_t { kReverseSavedEntry = 0 };  // of the journal

class ApproveUIPostTransChangedAction {
  public:
    explicit ApproveUIPostTransChangedAction(ApproveUIPostTransChangedActionTypes action,
                                             const CTransactionForm* form = nullptr)
        : m_action(action), m_form(form) {}
    Util::Status ApproveAll() const;

    ApproveUIPostTransChangedActionTypes GetAction() const { return m_action; }
    const CTransactionForm* GetForm() const { return m_form; }

  private:
    ApproveUIPostTransChangedActionTypes m_action;
    const CTransactionForm* m_form;
};
