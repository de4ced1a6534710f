#pragma once
// What a stored line holds about its item; a part of TARG_FIELDS. The quantity (GetQuantity) counts base
// units of the item, the price is that of one unit of the line, as it was entered.

#include "host/books/postingkernel/linestates.h"
#include "host/books/postingkernel/storedfields.h"

class CSalesRep;
class CSite;
class CUnit;

using ReimbField = NumberField<ReimbType, kReimbNone>;

// clang-format off
#define ITEM_LINE_FIELDS(FIELD) \
/*        kept as                     getter                  setter                  column         use    */ \
    FIELD(ElementField<CUnit>,        GetUnit,                SetUnit,                unit,          kContent) \
    FIELD(PriceField,                 GetEnteredPrice,        SetEnteredPrice,        price,         kContent) \
    /* what it moved although no quantity was entered (stockroles.h) */                                        \
    FIELD(QuantityField,              GetImpliedQuantity,     SetImpliedQuantity,     impliedQuantity, kKept)  \
    /* of a change of value: what there was after it when it was entered, and what that was worth */           \
    FIELD(QuantityField,              GetValuedQuantity,      SetValuedQuantity,      valuedQuantity, kKept)   \
    FIELD(AmountField,                GetValuedAmount,        SetValuedAmount,        valuedAmount,  kKept)    \
    /* of a component, for one assembly */                                                                     \
    FIELD(QuantityField,              GetPerItemQty,          SetPerItemQty,          perItem,       kContent) \
    /* by so much its lot, or each of its serial numbers, changes while the quantity stays */                  \
    FIELD(QuantityField,              GetQntySnLotDelta,      SetQntySnLotDelta,      numberDelta,   kContent) \
    /* below the site of the line */                                                                           \
    FIELD(ElementField<CSite>,        GetBin,                 SetBin,                 bin,           kContent) \
    /* where a transfer takes the stock from that it brings to the site and bin of the line */                  \
    FIELD(ElementField<CSite>,        GetFromSite,            SetFromSite,            fromSite,      kContent) \
    FIELD(ElementField<CSite>,        GetFromBin,             SetFromBin,             fromBin,       kContent) \
    /* serial or lot numbers, between them a comma */                                                          \
    FIELD(StringField,                GetSerialNumbers,       SetSerialNumbers,       serialNumbers, kContent) \
    FIELD(DateField,                  GetExpirationDate,      SetExpirationDate,      expires,       kContent) \
    /* its number is that of a lot, which holds the whole quantity */                                          \
    FIELD(NumberField<bool>,          GetIsLot,               SetIsLot,               isLot,         kKept)    \
    FIELD(ReimbField,                 GetIsReimb,             SetIsReimb,             billable,      kContent) \
    /* somebody chose that, so that the company's default no longer applies */                                 \
    FIELD(NumberField<bool>,          GetIsReimManual,        SetIsReimManual,        billableChosen, kKept)   \
    /* of a sale: the line of the billable cost that it passes on */                                           \
    FIELD(NumberField<uint32_t>,      GetBilledCost,          SetBilledCost,          billedCost,    kState)   \
    /* copied from such a line: it passes nothing on, and is on paper what that one is */                      \
    FIELD(NumberField<bool>,          GetIsCopyOfCost,        SetIsCopyOfCost,        copyOfCost,    kKept)    \
    /* of such a line: nothing was put on it, and the markup below is that of others */                        \
    FIELD(NumberField<bool>,          GetIsAtCost,            SetIsAtCost,            atCost,        kContent) \
    FIELD(ElementField<CSalesRep>,    GetSalesRep,            SetSalesRep,            salesRep,      kContent) \
    /* made from recorded time */                                                                              \
    FIELD(NumberField<bool>,          GetBasedOnTact,         SetBasedOnTact,         fromTime,      kState)   \
    /* the share of freight and duties that its amount includes, and what it cost without */                   \
    FIELD(AmountField,                GetLandedCostExpenses,  SetLandedCostExpenses,  landedCost,    kContent) \
    FIELD(PriceField,                 GetTargetOriginalCost,  SetTargetOriginalCost,  plainCost,     kContent) \
    FIELD(AmountField,                GetTargetOriginalAmount, SetTargetOriginalAmount, plainAmount,   kContent) \
    /* of an intercompany line: the other company, as shown and as the group knows it */                       \
    FIELD(StringField,                GetEntity,              SetEntity,              entity,        kContent) \
    FIELD(StringField,                GetEntityId,            SetEntityId,            entityId,      kContent) \
    /* what else a printed form can tell of the line */                                                        \
    FIELD(DateField,                  GetServiceDate,         SetServiceDate,         serviceDate,   kContent) \
    FIELD(StringField,                GetManPartNum,          SetManPartNum,          manPartNum,    kContent) \
    FIELD(StringField,                GetOther2,              SetOther2,              other2,        kContent) \
    FIELD(StringField,                GetOther3,              SetOther3,              other3,        kContent) \
    /* of one base unit, as the user gave it for this sale; nothing: the item's */                             \
    FIELD(PriceField,                 GetOriginalCostPrice,   SetOriginalCostPrice,   costPrice,     kContent) \
    /* the user knows that the stock does not suffice */                                                       \
    FIELD(NumberField<bool>,          GetWarnedQtyLT0,        SetWarnedQtyLT0,        warnedQuantity, kKept)   \
    /* the user gave the price: another exchange rate does not change it */                                    \
    FIELD(NumberField<bool>,          GetUserOverideUnitPrice, SetUserOverideUnitPrice, ownPrice,    kContent) \
    /* what one base unit of the item sold for when the line was priced, in the home currency */               \
    FIELD(PriceField,                 GetBaseUnitPrice,       SetBaseUnitPrice,       basePrice,     kContent) \
    /* the price rules that fitted when it was priced (catalogmodel/pricerule.h) */                            \
    FIELD(StringField,                GetPriceRuleNote,       SetPriceRuleNote,       priceRules,    kContent) \
    /* what the line shows beyond its amount, where amounts include their tax */                               \
    FIELD(AmountField,                GetIncludedTax,         SetIncludedTax,         includedTax,   kContent) \
    /* of a line of sales tax: the amount that it was worked out for */                                        \
    FIELD(AmountField,                GetTaxableAmount,       SetTaxableAmount,       taxable,       kContent) \
    /* fields that the company defined for its items: what stands there, and what was entered */               \
    FIELD(TextsField,                 GetCustomTexts,         SetCustomTexts,         customTexts,   kContent) \
    FIELD(TextsField,                 GetCustomOriginals,     SetCustomOriginals,     customEntered, kContent)
// clang-format on
