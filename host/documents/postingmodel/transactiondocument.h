#pragma once
// What the printed form of a transaction tells besides its lines: addresses, terms, the customer's order, the
// template that it is printed with, and how it goes out. Kinds without a form leave it all empty.

#include "host/documents/postingmodel/transactionlines.h"

class CArguments;
class CClass;
class CCustomStyle;
class CFormStyle;
class CSalesRep;
class CSalesTaxCode;
class CTerm;
class MasterType;
class TransactionSendForms;
struct Address;

class TransactionDocument : public TransactionLines {
  public:
    PROPERTY(CTerm, GetTerms, SetTerms, AdviseTerms, UnadviseTerms, TermsBinder);
    PROPERTY(CSalesRep, GetSalesRep, SetSalesRep, AdviseSalesRep, UnadviseSalesRep, SalesRepBinder);
    PROPERTY(CClass, GetClass, SetClass, AdviseClass, UnadviseClass, ClassBinder);
    const CClass& GetDefaultClass() const { return GetClass(); }  // of new lines
    HRESULT SetDefaultClass(const CClass& value) { return SetClass(value); }
    PROPERTY(char[26], GetRefDoc, SetRefDoc, AdviseRefDoc, UnadviseRefDoc, RefDocBinder);  // customer's order
    PROPERTY(DateType32, GetShipDate, SetShipDate, AdviseShipDate, UnadviseShipDate, ShipDateBinder);
    PROPERTY(Util::TString, GetShipVia, SetShipVia, AdviseShipVia, UnadviseShipVia, ShipViaBinder);
    PROPERTY(Util::TString, GetFOB, SetFOB, AdviseFOB, UnadviseFOB, FOBBinder);

    // --- Addresses: five lines each, or all of one as a text ---
    COMPUTED_PROPERTY(Util::TString, GetAddress, SetAddress, ValidateAddress, AdviseAddress, UnadviseAddress,
                      WholeAddressBinder);
    COMPUTED_PROPERTY(Util::TString, GetShipTo, SetShipTo, ValidateShipTo, AdviseShipTo, UnadviseShipTo,
                      WholeShipToAddressBinder);
    const char* GetAddressLine(int32_t i) const;
    HRESULT SetAddressLine(int32_t i, const char* text, CBFunctor0 except = CBFunctor0());
    const char* GetShipToLine(int32_t i) const;
    HRESULT SetShipToLine(int32_t i, const char* text, CBFunctor0 except = CBFunctor0());
    int32_t GetShipToAddressId() const;  // which of the customer's; 0 none of them
    void SetShipToAddressId(int32_t id);
    HRESULT SetShipToAddress(const Address& address);  // one of the customer's
    // What a shipping program has to know: who gets it, where, and by which carrier.
    void SetShippingDetails(CArguments& arguments, bool forShippingManager) const;

    // --- Fields that the company defined for its names, 0 to 11 ---
    const char* GetNameCustFldDataAt(int32_t i) const;
    HRESULT SetNameCustFldDataAt(int32_t i, const char* text, CBFunctor0 except = CBFunctor0());
    void AdviseNameCustFldData(CBFunctor0 changed) { Subscribe("GetNameCustFldDataAt", changed); }
    void UnadviseNameCustFldData(CBFunctor0 changed) { Unsubscribe("GetNameCustFldDataAt", changed); }
    FOBinderVoidStar* NameCustFieldBinder(int32_t i);
    HRESULT ValidateRequiredNameFields() const;

    // --- The template, and the object that lays it out; null for kinds without a form ---
    PROPERTY(CCustomStyle, GetCustomStyle, SetCustomStyle, AdviseCustomStyle, UnadviseCustomStyle,
             CustomStyleBinder);
    virtual CFormStyle* GetFormStyle() const { return nullptr; }

    // --- How it goes out ---
    PROPERTY(bool, GetPending, SetPending, AdvisePending, UnadvisePending,
             PendingBinder);  // doesn't post yet
    PROPERTY(int32_t, GetToBeSent, SetToBeSent, AdviseToBeSent, UnadviseToBeSent,
             ToBeSentBinder);  // 1 by mail
    PROPERTY(bool, GetToBeMailed, SetToBeMailed, AdviseToBeMailed, UnadviseToBeMailed,
             ToBeMailedBinder);                  // on paper
    TransactionSendForms* GetSendForms() const;  // how it went out

    // Of the customer or vendor; not valid: none.
    PROPERTY(CSalesTaxCode, GetSalesTaxCode, SetSalesTaxCode, AdviseSalesTaxCode, UnadviseSalesTaxCode,
             SalesTaxCodeBinder);

  protected:
    using TransactionLines::TransactionLines;

  private:
    MasterType& Master() const;
};
