#pragma once
// The sections of the history panel. Each owns a run of HTML lines of the layout: a refresh empties it and
// asks for idle time, in which it reads the company file and fills them.

#include <memory>
#include <string>
#include <vector>

#include "host/books/catalogmodel/name.h"
#include "host/screen/screenengine/records.h"
#include "src/framework/idleprocessing.h"

class CTransactionForm;

class NameHistorySubformPanel : public TabrixOnIdleProcessing {
  public:
    struct Place {
        CTransactionForm* form;
        FormMgrTag* manager;
        int16_t firstLine, lineCount;
    };
    struct Line {
        std::string html, tooltip = {};
    };

    explicit NameHistorySubformPanel(const Place& place) : m_place(place) {}
    virtual ~NameHistorySubformPanel() = default;

    void Refresh();
    void Stop() { m_isPending = false; }
    void DoIdleWork() override;
    bool HasIdleWork() override { return m_isPending; }
    std::string TooltipOf(int16_t object) const;
    virtual bool OnLinkClicked(const std::string& /*keyword*/) { return false; }  // true: it was its own

  protected:
    virtual std::vector<Line> Render() = 0;  // only with a valid name
    virtual void OnLinesChanged(size_t /*lines*/, bool /*isLoading*/) {}
    CTransactionForm& Form() const { return *m_place.form; }
    CName Name() const;
    uint32_t RecNum() const;
    const Place& GetPlace() const { return m_place; }

  private:
    void UpdateDisplay();

    Place m_place;
    std::vector<Line> m_lines;
    bool m_isPending = false;
};

std::vector<std::unique_ptr<NameHistorySubformPanel>> CreateNameHistoryPanels(CTransactionForm* form,
                                                                              FormMgrTag* manager);

// --- Shared with the frame ---

CName NameOn(const CTransactionForm& form);                                 // not valid while it has none
std::string AmountOn(const CTransactionForm& form, const BalType& amount);  // without sign, in its currency
bool ShowsOnlinePayment(const CTransactionForm& form);
void ShowHtml(FormMgrTag* manager, int16_t object, const std::string& html);
std::string LoadPanelString(int16_t entry, const std::string& argument = "");
std::string Escaped(const char* text);  // shows as typed, and never wraps
