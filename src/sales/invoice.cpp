#include "src/sales/invoice.h"

#include "host/commandshell/commandmap.h"
#include "host/commandshell/navbar.h"
#include "host/confirmprompts/txnconfirm.h"
#include "host/screenengine/formwindow.h"
#include "host/templatedesigns/formstyle.h"
#include "src/framework/formcommands.h"
#include "src/framework/module.h"

HWND EditInvoice(TEditTag* edit, uint32_t recNum) {
    auto confirm = std::make_unique<TXNConfirmUI>();
    CInvoice* invoice = nullptr;
    const HRESULT result = edit ? CInvoice::Create(edit, confirm.get(), &invoice)
                                : CInvoice::Create(recNum, confirm.get(), &invoice);
    if (FAILED(result)) {
        FreeTEdit(edit);
        return nullptr;
    }
    confirm.release();  // the invoice's from now on
    auto form = std::make_unique<CInvoiceUI>(invoice);
    CFormStyle* style = invoice->GetFormStyle();
    FormWinTag* window = style ? style->m_Show(recNum, invoice, form.get()) : nullptr;
    if (!window) return nullptr;
    form.release();  // the window's from now on
    invoice->GetConfirm()->SetFormWin(window);
    return FormWinGetWindow(window);
}

void CInvoiceUI::OnSetCommandContext(KXCommandMap* commands) {
    HINSTANCE module = GetTabrixInstance();
    commands->Add(new CTransactionFormNextCommand(module, "inv_next"));
    commands->Add(new CTransactionFormPrevCommand(module, "inv_prev"));
    commands->Add(new CTransactionFormSaveCommand(module, "inv_save"));
    commands->Add(new CTransactionFormSaveAndStayCommand(module, "inv_save_and_stay"));
    commands->Add(new CTransactionFormOKCommand(module, "inv_ok"));
    commands->Add(new CTransactionFormCancelCommand(module, "inv_cancel"));
    commands->Add(new CTransactionFormPrintCommand(module, "inv_print"));
    commands->Add(new CTransactionFormNewCommand(module, "inv_new"));
    CSalesTxnUI::OnSetCommandContext(commands);
}
bool CInvoiceUI::OnFillNavBar(CKXNavBar* bar) {
    constexpr int16_t kBar = 1;
    return bar->LoadFromResource(GetTabrixInstance(), kBar) >= 0;
}
