// The commands that print what waits for it.

#include "host/books/hostservices/notifications.h"
#include "host/ground/base/notify.h"
#include "host/screen/commandshell/commandmap.h"
#include "src/framework/module.h"
#include "src/payables/bpaystub.h"
#include "src/printing/invoicelikeforms.h"
#include "src/printing/kxprint.h"
#include "src/printing/reorderchecks.h"

namespace {

template <TViewType view>
int32_t PrintForms(const CArguments&, const KXCommandMap*) {
    PrintInvoiceLikeForms(nullptr, view);
    return kOk;
}

template <void (*print)(const CAccnt&)>
int32_t PrintFromUsualAccount(const CArguments&, const KXCommandMap*) {
    print(CAccnt());
    return kOk;
}

int32_t SetReminder(const CArguments& arguments, const KXCommandMap*) {
    int32_t account = 0;
    arguments.GetInt("acctRecNum", account);
    SetCheckReorderReminder(CAccnt(account));
    return kOk;
}

constexpr std::pair<const char*, int32_t (*)(const CArguments&, const KXCommandMap*)> kCommands[] = {
    {"print_invoices", &PrintForms<TVIEW_INVOICE>},
    {"print_credit_memos", &PrintForms<TVIEW_CREDMEMO>},
    {"print_sales_receipts", &PrintForms<TVIEW_CASHSALE>},
    {"print_purchase_orders", &PrintForms<TVIEW_PURCHORD>},
    {"print_sales_orders", &PrintForms<TVIEW_SALESORDER>},
    {"select_checks_toprint", &PrintFromUsualAccount<&PrintChecks>},
    {"bill_payment_stubs", &PrintFromUsualAccount<&OpenPrintBillPmtStubs>},
    {"SetCheckReorderReminder", &SetReminder},
};

struct PrintInitMod : CNotify<CNotifyInitMod> {
    void Notify(const CNotifyInitMod*) override {
        for (const auto& [name, handler] : kCommands)
            KXCommands.Add(new KXGenericCommand(GetTabrixInstance(), name, handler));
    }
} g_initialiser;

}  // namespace
