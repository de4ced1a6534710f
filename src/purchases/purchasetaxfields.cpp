// Where purchases are taxed: the row of tax totals below the lines, and the codes of the lines.

#include "host/books/catalogmodel/salestaxcode.h"
#include "host/books/commonkit/switches.h"
#include "host/books/hostservices/session.h"
#include "host/documents/postingmodel/purchaselines.h"
#include "host/ground/baseruntime/text.h"
#include "host/screen/hostresources/hosttexts.h"
#include "host/screen/screenengine/formobject.h"
#include "src/purchases/purchaseitemform.h"
#include "src/purchases/purchasetexts.h"

using namespace PurchaseObject;
using Base = CPurchaseTransactionEditForm;
using Form = CPurchaseTransactionItemEditForm;

// One that was recorded with tax shows it for good, or its lines would not come to its amount.
bool Form::ShouldShowTax() {
    return !GetTransaction()->SuppressesTax() || GetTransaction()->ShouldShowTax();
}

void Form::SetupTotalTaxFields() {
    Base::SetupTotalTaxFields();
    if (!ShouldShowTax()) HideObjects({kTax2Label});
    LeaveRoomForTax(ShouldShowTax());
    DisplayTotals();
}

void Form::LeaveRoomForTax(bool leave) {
    constexpr int32_t kRowOfTax = 34;
    if (!OwnObject(kTax1) || leave == std::exchange(m_leavesRoomForTax, leave)) return;
    for (int16_t id : {kTabs, kExpenses, kItems, kEntities}) {
        FormObjTag* object = OwnObject(id);
        if (!object) continue;
        RECT place = object->rect;
        place.bottom += leave ? -kRowOfTax : kRowOfTax;
        FormObjPosition(object, place);
    }
}

// Nothing else tells here what the field is, so it has its label in every model of tax.
void Form::SetupTaxTotalLabels(FormMgrTag* manager, int32_t maxFields, int32_t taxLines) {
    constexpr int16_t kLabels = 4500, kTotalTax = 51;
    Base::SetupTaxTotalLabels(manager, maxFields, taxLines);
    if (!ACECachedValues::UsingExtendedTaxModel() || taxLines == 0)
        SetObjectTitle(kTax1Label, Util::UpperCase(HostText(kLabels, kTotalTax)).c_str());
    ShowObjects({kTax1Label});
}

// The lines follow the code of the vendor. Without one, an expense that has none takes that of its account.
void Form::UpdateSalesTaxCodes() {
    constexpr int32_t kLinesFollow = 2275, kLinesFollowInUK = 2276;
    if (!ACECachedValues::UsingExtendedTaxModel()) return;
    CPurchaseTransaction* purchase = GetPurchase();
    const CSalesTaxCode code = purchase->GetSalesTaxCode();
    bool isAnyTaxed = false;
    for (int32_t row = 0; CTarget* line = purchase->GetAccntOnlyTarget(row); ++row) {
        if (line->GetAccnt().IsNotValid()) continue;
        isAnyTaxed = true;
        if (code.IsValid() || line->GetSalesTaxCode().IsNotValid())
            line->SetSalesTaxCode(purchase->GetTaxCodeFor(*line));
    }
    for (int32_t row = 0; CTarget* line = code.IsValid() ? ItemLine(row) : nullptr; ++row) {
        if (line->GetItem().IsNotValid() || !line->GetItem().UsesSalesTaxCodes()) continue;
        isAnyTaxed = true;
        line->SetSalesTaxCode(code);
    }
    if (!isAnyTaxed) return;
    KeepRest();
    SetupTotalTaxFields();
    TellOnce(ApplicationCDS::GetInstance()->GetCountryCode() == "UK" ? kLinesFollowInUK : kLinesFollow);
}
