#pragma once
// The panel beside a transaction that tells the story of its customer or vendor, and of the transaction. It
// belongs to the window's form, owns the sections (historypanels.h), and remembers for each kind of window
// whether the user wants it. While it is hidden it asks the company file nothing.

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class CTransactionForm;
class NameHistorySubformPanel;
struct FormMgrTag;
struct FormObjTag;

class NameHistorySubform {
  public:
    static bool BelongsBeside(const CTransactionForm& form, int16_t layout);

    explicit NameHistorySubform(CTransactionForm* form);
    virtual ~NameHistorySubform();

    void OnCreate(FormMgrTag* manager);  // of the window
    void SetTransactionChange();         // the window shows other data now
    void ShowOrHideForm(bool show);
    void SetSuperMaxMode(bool isOn);  // hidden while it is on, whatever the user has chosen
    void ExecuteCustomCommand(const std::string& keyword);  // of a link

  private:
    struct Procedures;
    class NotifyMeOfAnyChanges;

    std::string PreferenceName() const;
    bool PreferenceIsToBeVisible() const;
    void SetVisible(bool isVisible);
    void FitInto(int32_t room);
    void SetVisiblityFromPreferences();
    void ShowUI();
    void ShowSectionLinks();
    void ShowOnlinePayUI();
    void HideOnlinePayUI();
    void ShowApproval();
    std::string TooltipOf(int16_t object) const;

    CTransactionForm* m_form;
    FormObjTag* m_frame = nullptr;
    FormMgrTag* m_manager = nullptr;  // of the sub-form
    int16_t m_formId = 0;
    bool m_isVisible = false, m_isSuperMax = false, m_isNarrow = false, m_hasApprovals = false;
    std::vector<std::unique_ptr<NameHistorySubformPanel>> m_panels;
    std::unique_ptr<NotifyMeOfAnyChanges> m_notifier;
    // By this a queued command finds it, or finds that it has gone.
    const std::shared_ptr<NameHistorySubform*> m_self = std::make_shared<NameHistorySubform*>(this);
};
