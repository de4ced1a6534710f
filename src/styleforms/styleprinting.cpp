// Printing and previewing a form in its template.

#include "host/templatedesigns/formstyle.h"
#include "src/styleforms/cstyleform.h"

int32_t CStyleUI::OnPrint() {
    OnPreviewPrint(false, kPrintoutForm);
    return 0;
}
void CStyleUI::OnPreviewPrint(bool preview, TemplatePrintout printout) {
    HandlePrintForm(preview, printout);
}
bool CStyleUI::HandlePrintForm(bool preview, TemplatePrintout printout) {
    return printout == kPrintoutForm && GetFormStyle()->PrintForm(GetHFormWin(), nullptr, preview);
}
void CStyleUI::OnPrintShippingLabel() {}
void CStyleUI::SetPrepaymentsPrintData(uint8_t&, uint8_t&) {}
void CStyleUI::TrackInvoiceEvent(Util::TString, Util::TString) {}
void CStyleUI::TrackPrepaymentsData(TemplatePrintout) {}
