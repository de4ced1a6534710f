#pragma once
// What bills, checks, card charges and purchase orders have in common: a vendor or payee, expense lines and
// item lines, and an amount on the source line that pays for them. Lines are stored positive, those of
// credits negative. Item lines may come from open orders (purchasereceiving.cpp) or from recorded time.

#include "host/books/catalogmodel/item.h"
#include "host/books/commonkit/containers.h"
#include "host/documents/postingmodel/transaction.h"
#include "host/ground/base/status.h"

class CPurchaseItemTarget;
class CPurchaseTransaction;
class TActList;

bool IsCredit(TViewType view);  // of a vendor or on a card: the reverse of a purchase

struct PurchaseLink {
    int32_t row;      // of the item line
    uint32_t master;  // of the order, receipt or bill that it is linked to
};

// Which orders the item lines are received against. The lines hold the links, and the locks of orders that
// were chosen since the last save; this only answers questions about them, so it is never out of step.
class CPurchaseLinkHelper {
  public:
    explicit CPurchaseLinkHelper(CPurchaseTransaction& purchase) : m_purchase(purchase) {}

    std::vector<PurchaseLink> GetLinks() const;
    OwnedSet GetLinkedMasters() const;
    void PostSave();  // once it is stored, others may work on the orders again

  private:
    CPurchaseTransaction& m_purchase;
};

class CPurchaseTransaction : public CTransaction {
  public:
    HRESULT SetName(const CName& payee, CBFunctor0 except = CBFunctor0()) override;

    // --- Receiving ---
    bool HasPurchaseOrderLinks() const;  // a line is linked now
    // To a new purchase, or to one that was somebody else's until now and has what was ordered. Not to a
    // credit.
    virtual bool PurchaseOrdersApply(int32_t payee) const;
    bool WasOfOtherVendor() const;  // when it was recorded
    // The lines came from a selection: nothing more is offered for this vendor.
    bool GetLinesFromSelection() const { return m_areLinesFromSelection; }
    void SetLinesFromSelection(bool on) { m_areLinesFromSelection = on; }

    // A line for each open line of the chosen transactions that none here is linked to yet. `locks` holds the
    // TransLock* of each; with `scanning` the quantities stay empty.
    HRESULT FillFromPOs(const CName& vendor, SetTag* masters, UListType* locks, bool scanning);
    HRESULT GetLinkedMasters(SetTag* out) const;
    // The lines of those that are not chosen any more go. When none is, all lines stay, without their links.
    HRESULT UpdatePurchaseTargets(SetTag* newMasters, SetTag* oldMasters);
    void LinkAgain();  // what was taken from orders of the vendor before he was replaced
    CPurchaseLinkHelper* GetPurchaseLinkHelper() { return &m_links; }
    CPurchaseItemTarget* GetPurchaseItemTarget(int32_t row) const;

    // --- Tax (purchasetax.cpp) ---
    bool SuppressesTax() const override;
    CSalesTaxCode GetTaxCodeFor(const CTarget& line) const;  // that has just got its account or item

    // --- Recorded time (purchasetime.cpp) ---
    virtual bool TimeActivitiesApply() const;
    // A line for each activity from that row on, past the end at the end. Positive: done, but some have no
    // item, or their item no cost.
    HRESULT ImportTimeActivities(const TActList* activities, uint32_t row);
    void DropAddedTime();  // since the last save, with its period in the memo
    static constexpr HRESULT kTimeWithoutItem = 0x40F23, kTimeWithoutCost = 0x40F24,
                             kTimeWithoutBoth = 0x40F25;

    // Nobody has typed anything on it: the account is the payee's, and the amount perhaps what is left.
    bool SaysOnlyProposal(const CTarget& line) const;

    // --- Lines were filled in from what the payee had before ---
    void AdviseAutoFill(CBFunctor0 filled) { m_autoFilled.Advise(filled); }
    void UnadviseAutoFill(CBFunctor0 filled) { m_autoFilled.Unadvise(filled); }

    // Nothing reaches the other companies of the group: such a transaction stays "not sent".
    virtual HRESULT SaveMultiEntityTxn() { return kOk; }
    bool GetMultiEntitySaved() const { return false; }

  protected:
    using CTransaction::CTransaction;

    virtual bool NeedsName() const;  // a vendor; checks and card charges do without any payee
    CItem GetTaxItemOfName() const override;

    bool HasItemTable() const override { return true; }
    int32_t GetLineSign() const override;
    HRESULT ValidateItem(const CItem& item) const override;
    CTarget* NewTarget(TargType* line, LineGroup group) override;
    void Begun() override;
    void Stored(const char* getter) override;
    void TakeUpName() override;
    void CompleteEntries() override;
    void Saved() override;
    HRESULT Validate() const override;
    bool StoreWithSave() override;
    void FitTaxLines() override;
    TargType& ItemLine(int32_t row) const;  // as it is stored

  private:
    friend class CPurchaseLinkHelper;
    friend class NameAccountAssociations;
    HRESULT ValidateLines() const;
    class Receiving;
    void DropStaleLinks();
    void DropUnusedProposal();
    bool WasRecordedUntaxed() const;
    void TakeUpTax();

    CPurchaseLinkHelper m_links{*this};
    CSimpleAdvisorSite m_autoFilled;
    CItem m_taxOfOrder;  // that its lines were taken from
    int32_t m_proposedAccount = 0;
    bool m_areLinesFromSelection = false, m_remembersAccount = false;
};

// The account of a payee's last purchase that was one expense line is proposed on a new, empty one.
class NameAccountAssociations {
  public:
    static Util::Status OnFormSave(CTransaction* transaction);  // before the save, which then remembers it
    static Util::Status OnNameChanged(CTransaction* transaction);
    // For one whom the window shows and takes up later.
    static Util::Status ProposeFor(const CName& payee, CPurchaseTransaction& purchase);
};
