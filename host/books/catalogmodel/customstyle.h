#pragma once
// The records of form templates. The company has one ordinary default for each kind of printed form.

#include "host/books/recordelements/edlistelement.h"
#include "host/ground/base/ids.h"

constexpr int32_t kTemplateTypes = 10;  // 0 invoice … 9 bill payment

class CCustomStyle : public CAbstractEdListElement {
  public:
    CCustomStyle() : CCustomStyle(0) {}
    explicit CCustomStyle(int32_t recNum, FeatureType feature = kFeatureOrdinary);

    int32_t GetStyleView() const;  // template type
    HRESULT SetStyleView(int32_t templateType);
    const char* GetDesign() const;  // what it shows, as the template library writes it; empty: all as usual
    HRESULT SetDesign(const char* design);
};

TViewType ConvertCFTypeToTViewType(int32_t templateType);

// The template that new transactions of a view begin with: the one chosen last, else the first of its list.
enum StyleDefault : int32_t {
    kStyleProgress = 0,   // of invoices that bill an estimate step by step
    kStyleFromOrder = 1,  // of invoices from sales orders
    kStyleOrdinary = 2,
};
void ELStyleGetDefaultForView(CCustomStyle* out, TViewType view, int32_t zero);  // the ordinary one
bool GetStyleDefault(CCustomStyle& out, TViewType view, StyleDefault kind);      // false: none was chosen
// That one while it is a template of the view; else the ordinary one.
CCustomStyle TemplateOrDefault(int32_t recNum, TViewType view);
void ELStyleSetDefaultForView(TViewType view, const CCustomStyle& style, int32_t kind);

// What "Fields" opens there; the template library hands it in.
void SetTemplateEditor(void (*editor)(CCustomStyle& style));
