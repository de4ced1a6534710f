#pragma once
// After a run: all that went to the printer, for the user to tick what came out spoiled.

#include "host/screen/screenengine/formif.h"
#include "host/screen/screenengine/tablist.h"

class FormPrintConfirmation : public CFormIF, private CTabList {
  public:
    explicit FormPrintConfirmation(TViewType view) : m_view(view) {}

    void AddFormA(uint32_t master, const char* number, const char* name, const char* amount);
    // The transactions that are to be printed again; none after Cancel.
    std::vector<uint32_t> DisplayDialog();

  private:
    struct FormPrintInfoType {
        uint32_t master;
        Util::TString texts[3];
        bool isSelected = false;
    };

    bool IsOfChecks() const { return m_view == TVIEW_CHECK || m_view == TVIEW_PAYCHECK; }
    bool IsAnySelected() const;
    void ShowHelpLinks();
    int16_t GetFormID() const;
    int16_t GetListColumnsID() const;
    void NameSelectButton();
    void SetAllFormsAndChangeButton();  // none, if any was ticked
    void TickByKey(int16_t& key);

    bool OnCreate(FormWinTag* window) override;
    FormClickReturnType OnObjClick(int16_t id, int64_t, int64_t, int16_t*) override;
    int64_t OnEvent(FormWinTag*, FormEventType event, FormObjTag*, int16_t id, int64_t d1,
                    int64_t d2) override;
    Util::TString GetColText(int32_t row, int32_t column) const override;
    bool IsColChecked(int32_t row, int32_t) const override { return m_formList[size_t(row)].isSelected; }
    bool Click(int32_t row) override;

    const TViewType m_view;
    std::vector<FormPrintInfoType> m_formList;
};
