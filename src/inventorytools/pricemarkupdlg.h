#pragma once
// "Edit Markup": an item's cost, price, markup and margin, which follow each other, and its rules for when
// the cost changes. It works on what its base holds: the caller sets that before, and takes it after OK.

#include "host/books/catalogmodel/markup.h"
#include "host/screen/screenengine/formif.h"
#include "host/screen/screenengine/picklist.h"

class PriceMarkupDlg : public PriceMarkupHelper, private CFormIF {
  public:
    explicit PriceMarkupDlg(bool isAssembly) : m_isAssembly(isAssembly) {}
    int32_t DoModal();  // kObjOk or kObjCancel

  private:
    struct Figure;  // one of the four fields
    static const Figure kFigures[4];

    bool OnCreate(FormWinTag* window) override;
    void OnDataChanged(int16_t object) override;
    FormClickReturnType OnObjClick(int16_t object, int64_t, int64_t, int16_t*) override;
    bool OnIsFormDirty() override { return false; }
    bool OnValidateField(int16_t object, FormObjTag*, void* value, bool mayTell, bool) override;

    void SetMarkupValue(BalType markup);
    // These answer the number of the warning; 0: it is taken.
    int32_t ValidateCostValue(const BalType& value) const;
    int32_t ValidateMarkupValue(const BalType&) const { return 0; }
    int32_t ValidateMarginValue(const BalType& margin) const;
    bool Accepts(const Figure& figure, const BalType& value, bool mayTell) const;

    void ShowFigures();
    void ShowRules();
    void SetMarkupLabelText();

    const bool m_isAssembly;
    BalType m_shown[4];
};
