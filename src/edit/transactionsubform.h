#pragma once
// One kind of transaction on a tab of a stack (stack.h). It draws on the stack's window, so everything that
// asks for a window gets that one. The stack makes it in OnInitSubForm, owns it from then on and passes on
// what concerns the transaction that is shown; what happens to its own objects and tables comes here
// directly.

#include "src/framework/transactionform.h"

class CTransactionSubForm : public CTransactionForm {
  public:
    CTransactionSubForm(CTransactionForm* owner, CTransaction* transaction)
        : CTransactionForm(transaction), m_owner(owner) {}

    // --- Procedures for the form engine. The sub-form's reference value is the form. ---
    static int64_t SubFormProc(FormMgrTag* manager, FormEventType event, FormObjTag* object, int16_t objId,
                               int64_t d1, int64_t d2);
    static int64_t TableProc(TevraTableTag* table, PopMsgTag message, int64_t w, int64_t l);

    FormWinTag* GetHFormWin() const override { return m_owner->GetHFormWin(); }
    uint16_t GetWidth() const { return m_width; }  // as last told, 0 before
    uint16_t GetHeight() const { return m_height; }

    // --- Its life ---
    virtual int64_t OnGetOffsets(SubFormTag* subForm) = 0;    // SubFormSetOffsets; 0 done
    virtual int64_t OnInitSubForm(FormMgrTag*) { return 0; }  // the window exists
    virtual int64_t OnRefresh() { return 0; }                 // its fields were read
    void OnDestroy() override {}                              // the stack deletes it

    // --- What the stack tells ---
    virtual void OnTransactionPrinted() {}
    virtual void FormSaved() {}
    virtual void FormRestarting(int16_t /*button*/) {}
    virtual void SaveColumnLayout() {}
    virtual int32_t GetHapID(Util::TString& /*topic*/) { return 0; }  // 1: given
    virtual int32_t GetWindowTitleResIndex() { return 0; }

    // --- Its objects ---
    void OnResize(uint16_t width, uint16_t height) override;
    FormClickReturnType OnObjClick(int16_t objId, int64_t d1, int64_t d2, int16_t* button) override;
    using CTransactionForm::OnBeforeKey;
    bool OnBeforeKey(KeyEvenInfoTag*, int16_t /*object*/) override { return false; }  // the stack's turn
    bool OnDatePickDateClicked(int16_t, DateType32*) override { return true; }
    bool OnGetHapID(Util::TString* topic) override { return GetHapID(*topic) != 0; }
    using CTransactionForm::OnEnhanceBkgnd;
    virtual void OnEnhanceBkgnd(int16_t objId, GDrawDeviceType* device, RECT*) {
        OnEnhanceBkgnd(objId, device);
    }
    virtual bool OnGetLinkInfo(int16_t /*objId*/, int64_t /*link*/) { return false; }
    virtual bool OnGetMinMaxSize(POINT* least, POINT* greatest);
    virtual int64_t OnSubFormEvent12(FormObjTag*) { return 0; }  // the focus has left the object

    // --- Its line tables ---
    virtual bool OnTableGetFieldCurrencyInfo(TevraTableTag*, int16_t /*column*/, int32_t& /*recNum*/) {
        return false;
    }
    virtual bool OnTableGetRowStyle(TevraTableTag*, TableRowStyleTag* row);
    virtual int32_t OnTableAcceptsBarcodes(TevraTableTag*) { return 0; }

  private:
    CTransactionForm* const m_owner;
    uint16_t m_width = 0, m_height = 0;
};
