#pragma once
// A build: components leave the stock, and the assembly comes in at what they were worth. Line 0 holds the
// assembly with the quantity to build, its site, bin and numbers; the components are stored negative. Stock
// components get their value from the save, the others cost what their item says. A pending build posts
// nothing, reserves its components, and may be for more than there is.

#include <map>

#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/site.h"
#include "host/documents/postingmodel/inventoryadjust.h"
#include "host/documents/templatedesigns/formstyle.h"

constexpr HRESULT kErrBuildNegative = HRESULT(0x80041003), kErrBuildTooLarge = HRESULT(0x80041004);
constexpr HRESULT kErrBuildFraction = HRESULT(0x800410FD);  // of an assembly with serial numbers
constexpr HRESULT kErrComponentsShort = HRESULT(0x800410C2);
constexpr HRESULT kErrAssemblyNotSaved = HRESULT(0x8004151C), kErrNoComponents = HRESULT(0x80041667),
                  kErrNoAssembly = HRESULT(0x80041669);
constexpr HRESULT kErrOtherExpirationDate = HRESULT(0x80041150);  // is known for the number
constexpr HRESULT kErrAssemblyInItself = HRESULT(0x80043112);

// An assembly with components, which a build of another one can make on the way.
bool IsSubAssembly(const CItem& item);
bool CanBeComponent(const CItem& item);  // by its type

class CBuildAssembly;

class CBuildAssemblyItemTarget : public CItemTarget {
  public:
    using CItemTarget::CItemTarget;

    // For one assembly, negative like the quantity, in the unit of the line.
    COMPUTED_PROPERTY(BalType, GetPerItemQty, SetPerItemQty, ValidatePerItemQty, AdvisePerItemQty,
                      UnadvisePerItemQty, PerItemQtyBinder);
    const BalType& GetBasePerItemQty() const;
    HRESULT ValidatePerItemQtyForSite() const;  // kErrStockShort
    HRESULT ValidateUOMQuantity(const BalType& quantity) const override;
    BalType GetOldQuantity() const;  // as stored, if that was posted and of the same item
    // At its site, on the day of the build.
    SHOWN_PROPERTY(BalType, GetQtyOnHand, AdviseQtyOnHand, UnadviseQtyOnHand, QtyOnHandBinder);
    SHOWN_PROPERTY(Util::TString, GetItemType, AdviseItemType, UnadviseItemType, ItemTypeBinder);

  protected:
    void Stored(const char* getter) override;
    BalType GetProposedPrice() const override;

  private:
    friend class CBuildAssembly;
    CBuildAssembly& Build() const;
    HRESULT ValidateNeed(const BalType& baseQuantity) const;
    void PutPerItemQty(const BalType& baseQuantity);
    void FollowQuantityToBuild();

    bool m_isFollowing = false;
};

class CBuildAssembly : public KindOf<CBuildAssembly, CTransaction, TVIEW_BUILDASSEMBLY> {
  public:
    explicit CBuildAssembly(TEditTag* edit) : KindOf(edit) {}

    // --- The assembly; another one brings its own components ---
    CHECKED_PROPERTY(CItem, GetAssemblyItem, SetAssemblyItem, ValidateAssemblyItem, AdviseAssemblyItem,
                     UnadviseAssemblyItem, AssemblyItemBinder);
    CHECKED_PROPERTY(BalType, GetQuantityToBuild, SetQuantityToBuild, ValidateQuantityToBuild,
                     AdviseQuantityToBuild, UnadviseQuantityToBuild, QuantityToBuildBinder);
    CHECKED_PROPERTY(CSite, GetRSBSite, SetRSBSite, ValidateRSBSite, AdviseRSBSite, UnadviseRSBSite,
                     RSBSiteBinder);
    PROPERTY(Util::TString, GetSerialNumber, SetSerialNumber, AdviseSerialNumber, UnadviseSerialNumber,
             SerialNumberBinder);
    PROPERTY(DateType32, GetExpirationDate, SetExpirationDate, AdviseExpirationDate, UnadviseExpirationDate,
             ExpirationDateBinder);
    HRESULT ValidateExpirationDate() const;
    const char* GetCustFldDataAt(int32_t i) const;  // fields that the company defined for its items
    HRESULT SetCustFldDataAt(int32_t i, const char* text, CBFunctor0 except = CBFunctor0());
    FOBinderVoidStar* CustFldDataAtBinder(int32_t i);
    CUnit GetUnit() const { return CUnit(GetAssemblyItem().GetUnitSet().GetBaseRecNum()); }
    bool AutoFillsBin() const { return GetRSBSite().IsNotValid() && SUCCEEDED(MayChange()); }
    CBuildAssemblyItemTarget* GetBuildSourceTarget() const;
    CBuildAssemblyItemTarget* GetComponent(int32_t row) const;  // null past the last
    static bool HasSubItemsWOExpenseAccount(const CItem& assembly);

    // --- How many can be built on its day ---
    HRESULT GetAssemblyMaxQtyCanBeBuilt(BalType& max, uint8_t& isNotLimited) const;
    using Needs = std::map<int32_t, BalType>;  // by item, positive
    // Of the components that limit it; site 0: at all of them.
    Needs GetNeeds(const BalType& assemblies, int32_t site = 0) const;
    Needs GetWholeNeeds(const BalType& assemblies) const;
    BalType GetNeedOf(const CBuildAssemblyItemTarget& line, const BalType& assemblies) const;
    BalType GetAvailable(int32_t item, int32_t site) const;
    bool HasEnoughComponents() const;         // whether it is pending or not
    HRESULT ValidateQuantityForSite() const;  // kErrStockShort
    bool WasBuilt() const;                    // stored, and not as pending

    // --- Components that are built for it first. Those of a pending build are pending, and go with it. ---
    PROPERTY(bool, GetBuildSubAssemblies, SetBuildSubAssemblies, AdviseBuildSubAssemblies,
             UnadviseBuildSubAssemblies, BuildSubAssembliesBinder);
    bool HasSubAssemblies() const;
    void SetFinalAssemblyTransactionId(uint32_t mainBuild);
    bool ProposeBuildSubAssemblies();                       // false: there is nothing to choose
    void DeleteOldSubAssemblies(const CItem& ofItem = {});  // that wait with it; without an item all of them

    CFormStyle* GetFormStyle() const override { return m_style.For(*this); }
    bool TakesAutoNumber() const override { return true; }

  protected:
    bool HasItemTable() const override { return true; }
    bool OnlyMovesItems() const override { return true; }
    int32_t GetLineSign() const override { return -1; }
    bool AlwaysFollowsLines() const override { return true; }
    bool NumbersByKind() const override { return true; }
    void SetDefaults() override;
    HRESULT ValidateItem(const CItem& item) const override;
    HRESULT Validate() const override;
    bool IsContent(const char* getter) const override;
    void Stored(const char* getter) override;
    CTarget* NewTarget(TargType* line, LineGroup group) override;

  private:
    friend class CBuildAssemblyItemTarget;

    void TakeUpAssembly();
    void TakeUpSite();
    bool IsLimitedBy(const CItem& item) const;
    bool Covers(const Needs& needs, int32_t site = 0) const;
    void LimitBySubAssemblies(BalType& max, uint8_t& isNotLimited) const;

    bool m_buildsSubAssemblies = false;
    FormStyleKeeper m_style;
};
