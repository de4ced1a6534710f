#pragma once
// The strip of card services at the left edge of Receive Payments and the sales receipt, while the company's
// preferences want it. It only runs commands. The owner's layout has it as
//
//   object { id 1500  type subform  at "0 41 180 600"  anchor "left top bottom"  role panel }
//
// with GetFieldEntry in its field list; the window grows by what it takes.

#include "host/screen/screenengine/fieldentry.h"
#include "host/screen/screenengine/formcommand.h"

class CTransactionForm;

class PaymentToolbarSubForm {
  public:
    static constexpr int16_t kObject = 1500;
    explicit PaymentToolbarSubForm(CTransactionForm* owner);

    FieldEntry GetFieldEntry() { return FieldEntry::SubForm(&SubFormProc, this); }
    void OnCreate(FormMgrTag* manager);
    void UpdateDisplay(bool isCurrencySupported);
    bool IsCreated() const { return m_isShown; }
    int32_t GetExtraWidth() const;
    void CloseToolbar();

  private:
    static int64_t SubFormProc(FormMgrTag* manager, FormEventType event, FormObjTag* object, int16_t objId,
                               int64_t d1, int64_t d2);
    static int64_t OnLinkClicked(FormObjTag* object, MiniHTMLMsgType message, int64_t link, int64_t);
    bool OnGetOffsets(SubFormTag* subForm);
    void OnObjClick(int16_t objId);
    void Fill();
    void MoveObjects(FormMgrTag* manager, int32_t dx);
    bool IsOfPayment() const;
    void Track(int32_t event, const Util::TString& command) const;

    CTransactionForm* const m_owner;
    FormMgrTag* m_manager = nullptr;  // its own
    bool m_isShown, m_isCurrencySupported = true;
};

class KXCommandCloseToolbarCommand : public FormCommand {
  public:
    using FormCommand::Execute;
    using FormCommand::FormCommand;
    int32_t Execute(const char* arguments, const KXCommandMap* map, FormWinTag* window) const override;
};
