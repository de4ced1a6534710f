#pragma once
// One line of a stored transaction. Line 0, the source line, carries the source account, the payee, the
// document number and the print and online state. Amounts are signed, debit + and credit -, and those of all
// lines add up to zero; quantities are + into stock and - out of it.

#include "host/books/postingkernel/itemfields.h"
#include "host/books/postingkernel/links.h"
#include "host/books/postingkernel/storedfields.h"
#include "host/ground/base/ids.h"

class CAbstractEdListElement;
class CAccnt;
class CCPayItem;
class CClass;
class CCurrency;
class CItem;
class CName;
class CPayMeth;
class CSalesTaxCode;
class CSite;
class CTarget;
class MasterType;
class SerialLockMap;
class TransLock;
class TransTag;
struct LockReturnInfoType;

// clang-format off
#define TARG_FIELDS(FIELD) \
/*        kept as                     getter                  setter                  column         use    */ \
    FIELD(NumberField<TViewType>,     GetView,                SetView,                view,          kContent) \
    FIELD(ElementField<CAccnt>,       GetAccnt,               SetAccnt,               account,       kContent) \
    FIELD(ElementField<CName>,        GetName,                SetName,                name,          kContent) \
    FIELD(ElementField<CClass>,       GetClass,               SetClass,               class,         kContent) \
    FIELD(ElementField<CItem>,        GetItem,                SetItem,                item,          kContent) \
    FIELD(ElementField<CSite>,        GetSite,                SetSite,                site,          kContent) \
    FIELD(ElementField<CPayMeth>,     GetPayMeth,             SetPayMeth,             payMeth,       kContent) \
    FIELD(ElementField<CCPayItem>,    GetPayItem,             SetPayItem,             payItem,       kContent) \
    FIELD(ElementField<CSalesTaxCode>, GetSalesTaxCode,       SetSalesTaxCode,        salesTaxCode,  kContent) \
    FIELD(ElementField<CAccnt>,       GetSecondAccnt,         SetSecondAccnt,         secondAccount, kContent) \
    FIELD(TextField<21>,              GetDocument,            SetDocument,            document,      kContent) \
    FIELD(DateField,                  GetDueDate,             SetDueDate,             dueDate,       kContent) \
    FIELD(StringField,                GetStrMemo,             SetStrMemo,             memo,          kContent) \
    /* in the transaction's currency; SetAllAmounts sets both */                                               \
    FIELD(AmountField,                GetForeignAmount,       SetForeignAmount,       foreignAmount, kContent) \
    /* in the home currency */                                                                                 \
    FIELD(AmountField,                GetAmount,              SetAmount,              amount,        kContent) \
    FIELD(QuantityField,              GetQuantity,            SetQuantity,            quantity,      kContent) \
    FIELD(AmountField,                GetOpenBalance,         SetOpenBalance,         openBalance,   kContent) \
    FIELD(NumberField<bool>,          GetToBePrinted,         SetToBePrinted,         toBePrinted,   kContent) \
    FIELD(NumberField<bool>,          GetDontPrintTarg,       SetDontPrintTarg,       dontPrint,     kContent) \
    FIELD(NumberField<bool>,          GetIsPurchase,          SetIsPurchase,          isPurchase,    kContent) \
    FIELD(NumberField<bool>,          GetIsSale,              SetIsSale,              isSale,        kContent) \
    FIELD(NumberField<bool>,          GetIsDiscount,          SetIsDiscount,          isDiscount,    kContent) \
    FIELD(NumberField<bool>,          GetIsTransTax,          SetIsTransTax,          isTransTax,    kContent) \
    /* an adjustment of the stock's value, not of its quantity */                                              \
    FIELD(NumberField<bool>,          GetIsValAdj,            SetIsValAdj,            isValAdj,      kContent) \
    FIELD(NumberField<bool>,          GetIsGainLoss,          SetIsGainLoss,          isGainLoss,    kContent) \
    FIELD(NumberField<bool>,          GetIsLessCashBack,      SetIsLessCashBack,      cashBack,      kContent) \
    FIELD(NumberField<bool>,          GetIsSplit,             SetIsSplit,             isSplit,       kContent) \
    FIELD(NumberField<bool>,          GetIsFinChrg,           SetIsFinChrg,           financeCharge, kContent) \
    /* a line of an order of which nothing more is expected */                                                 \
    FIELD(NumberField<bool>,          GetIsClosed,            SetIsClosed,            closed,        kState)   \
    /* LineKindType */                                                                                         \
    FIELD(NumberField<int32_t>,       GetLineKind,            SetLineKind,            lineKind,      kContent) \
    FIELD(NumberField<uint8_t>,       GetCleared,             SetCleared,             cleared,       kState)   \
    FIELD(NumberField<int32_t>,       GetOnlineState,         SetOnlineState,         onlineState,   kState)   \
    /* received against a purchase order */                                                                    \
    FIELD(NumberField<bool>,          GetIsReceipt,           SetIsReceipt,           isReceipt,     kState)   \
    /* received through the card service */                                                                   \
    FIELD(NumberField<bool>,          GetIsCardPayment,       SetIsCardPayment,       cardPayment,   kState)   \
    /* the line that this one pays, refunds or came from; see links.h */                                       \
    FIELD(NumberField<uint32_t>,      GetLinkedLine,          SetLinkedLine,          linkedLine,    kState)   \
    FIELD(NumberField<TViewType>,     GetTargToLinkView,      SetTargToLinkView,      linkedView,    kState)   \
    FIELD(NumberField<LinkTypeType>,  GetLinkType,            SetLinkType,            linkType,      kState)   \
    /* the user has accepted an unusual account */                                                             \
    FIELD(NumberField<uint8_t>,       GetWarnedAccntType,     SetWarnedAccntType,     warnedAccount, kKept)    \
    /* what the line does to the balance of its account, in that account's currency */                         \
    FIELD(AmountField,                GetAccntAmount,         SetAccntAmount,         accountAmount, kKept)    \
    /* date of the transaction, and whether it posts; the register of an account goes by them */               \
    FIELD(DateField,                  GetDate,                SetDate,                date,          kKept)    \
    FIELD(NumberField<bool>,          GetIsPosted,            SetIsPosted,            posted,        kKept)    \
    /* number within the transaction, kept when lines move */                                                  \
    FIELD(NumberField<int32_t>,       GetTargNum,             SetTargNum,             number,        kKept)    \
    FIELD(NumberField<int32_t>,       GetWriteCount,          SetWriteCount,          writeCount,    kKept)    \
    ITEM_LINE_FIELDS(FIELD)
// clang-format on

// The price with which the line of a recorded or copied document began: with whom, in which currency, and for
// one unit of which kind it was agreed on.
struct AgreedPrice {
    int32_t name = 0, currency = 0, unit = 0;
    BalType price = refBalEmptyQty();
};

// What the recalculation of a transaction works out for a line, and what nobody needs to store.
struct LineFigures {
    BalType sum = refBalEmptyDollar();  // of a subtotal or the end of a group, which post nothing
    BalType gross, tax, nominalTotal, taxableDiscount;
    BalType markup = refBalEmptyDollar();
    BalType costPrice = refBalEmptyQty();  // shown in place of the line's own
    BalType homeWorth = refBalEmptyDollar();
    AgreedPrice agreed;
};

class TargType {
  public:
    TargType();
    // Reads the line with that number; a transaction's number gives its line 0.
    TargType(uint32_t recNum, FeatureType feature, int32_t failSafe = 0, TViewType view = TVIEW_ANY);
    TargType(const TargType& other);  // holds the lock of its link too
    TargType& operator=(const TargType& other);
    ~TargType();

    bool Read(uint32_t recNum, int32_t flags = 0, TViewType view = TVIEW_ANY, int32_t failSafe = 0);
    void CopyContent(const TargType& from);  // what a user entered; not what became of that line
    void Clear();  // the account's object and its lock stay while it gets the same account again

    uint32_t GetRecNum() const { return m_recNum; }
    uint32_t GetMasterRecNum() const;
    bool GetIsSource() const { return m_isSource; }
    bool IsBlank() const;                          // nothing entered
    bool operator==(const TargType& other) const;  // no difference that a user can make
    CTarget* GetTarget() const { return m_target; }
    void SetTarget(CTarget* target) { m_target = target; }

    // Of the transaction that the line belongs to
    const MasterType& GetMaster() const;
    DateType32 GetMasterDate() const;
    CCurrency GetCurrency() const;
    CName GetSiblingName() const;   // of the line on the other side: line 0's name for a detail line
    CName GetNonEmptyName() const;  // its own, else the sibling's
    Util::TString GetNonEmptyDocument() const;  // its own, else that of line 0

    // The record itself, to lock and write it.
    CName* GetWritableCName();

    // Sets the amount in the transaction's currency and what follows from it.
    void SetAllAmounts(const BalType& amount, uint8_t one = 1);
    void SetHomeAmount(const BalType& amount);  // of a line whose worth is known in the home currency
    void ClearPaymentData() { SetIsCardPayment(false); }  // of a copy: it was not paid that way

    // An empty quantity counts as 1 with the amount's sign.
    BalType GetQuantityHeuristic(bool unused) const;

    // What the line shows: its amount before the transaction adds tax to it, or what it sums up.
    BalType GetNetAmount() const;
    void SetNetAmount(const BalType& amount);
    bool IsSum() const;  // a subtotal or the end of a group
    bool GetIsTaxable() const;
    bool IsCostOnSale() const { return GetBilledCost() || GetIsCopyOfCost(); }  // that the customer pays for
    bool GetIsSalesOrder() const { return GetView() == TVIEW_SALESORDER; }

    // Prices of one base unit. The cost is the user's own unless the recalculation shows another.
    BalType GetUnitPrice() const;
    void SetUnitPrice(const BalType& price);
    const BalType& GetCostPrice() const;
    void SetCostPrice(const BalType& cost) { m_figures.costPrice = cost; }

    // Fields 0 to 14 that the company defined for its items: what stands there, and what was entered.
    const char* GetCustFieldDataAt(int32_t i) const;
    const char* GetCustFieldDataOriginalAt(int32_t i) const;
    void SetCustFieldDataAt(int32_t i, const char* text);
    void SetCustFieldDataOriginalAt(int32_t i, const char* text);

    // Worked out by the recalculation, and not stored
    const BalType& GetGrossAmount() const { return m_figures.gross; }  // with its tax
    void SetGrossAmount(const BalType& amount) { m_figures.gross = amount; }
    const BalType& GetTaxAmount() const { return m_figures.tax; }
    void SetTaxAmount(const BalType& tax) { m_figures.tax = tax; }
    const BalType& GetNomTotal() const { return m_figures.nominalTotal; }
    void SetNomTotal(const BalType& total) { m_figures.nominalTotal = total; }
    const BalType& GetMarkup() const { return m_figures.markup; }  // an amount or a percentage
    void SetMarkup(const BalType& markup) { m_figures.markup = markup; }
    const BalType& GetTaxableDiscountAmount() const { return m_figures.taxableDiscount; }
    void SetTaxableDiscountAmount(const BalType& part) { m_figures.taxableDiscount = part; }
    // Of a cost that is passed on: its amount is this much in the home currency at any exchange rate.
    const BalType& GetHomeWorth() const { return m_figures.homeWorth; }
    void SetHomeWorth(const BalType& worth) { m_figures.homeWorth = worth; }
    const AgreedPrice& GetAgreedPrice() const { return m_figures.agreed; }
    void SetAgreedPrice(const AgreedPrice& agreed) { m_figures.agreed = agreed; }

    // The linked line, 0 for none, whose transaction stays locked until this one is saved.
    uint32_t GetTargToLink(TransLock** lock = nullptr) const;  // the lock comes with a reference
    void SetTargToLink(uint32_t lineRecNum, TransLock* lock, TViewType view);  // 0, null, 0 clears it

    // Locks every serial or lot number of the text, or none.
    static HRESULT AcquireSNWriteLockForTarg(const Util::TString& numbers, LockReturnInfoType& info,
                                             SerialLockMap& locks, int32_t item, int32_t site);

    TARG_FIELDS(DECLARE_STORED_FIELD)

  private:
    friend class TransTag;
    friend class Recording;
    friend struct TargColumns;
    void ReadRow(const Sql& row);
    void HoldLinkLock(TransLock* lock);

    uint32_t m_recNum = 0, m_masterRecNum = 0;
    bool m_isSource = false;
    uint8_t m_clearedAsRead = kNotCleared;
    TransTag* m_transaction = nullptr;             // that holds it, if any
    mutable std::shared_ptr<MasterType> m_master;  // read for a line that stands alone
    CTarget* m_target = nullptr;
    LineFigures m_figures;
    TransLock* m_linkLock = nullptr;
};
