#pragma once
// Why a transaction refuses something. Negative: refused, and nothing is stored. The texts are those of
// CTransaction::GetErrorText.

#include "host/ground/base/system.h"
#include "host/screen/screenengine/fixedvalue.h"

constexpr HRESULT kErrNoSuchKind = HRESULT(0x80004001);  // of transaction: none is built for that view

// --- Editing and locks ---
constexpr HRESULT kErrNotEditable = HRESULT(0x80041021);       // not now
constexpr HRESULT kErrVoid = kErrFixedValue;                   // and so it stays
constexpr HRESULT kErrVoidHeld = HRESULT(0x80041F77);          // ... and can't be deleted either
constexpr HRESULT kErrVoidOnline = HRESULT(0x80041F78);        // ... by the card processor, too
constexpr HRESULT kErrDeletedElsewhere = HRESULT(0x800410AA);  // its window still shows it
constexpr HRESULT kErrTransDeleted = HRESULT(0x80041097);      // there is no such record any more
constexpr HRESULT kErrLockFailed = HRESULT(0x8004102E);        // the lock record says why
constexpr HRESULT kErrSaveLockFailed = HRESULT(0x80041031);    // the same
constexpr HRESULT kErrTold = HRESULT(0x80041032);              // the user knows already
constexpr HRESULT kErrToldBefore = HRESULT(0x80041033);
constexpr HRESULT kErrRecordGone = HRESULT(0x80041F15);       // a name, item, … on it was deleted elsewhere
constexpr HRESULT kErrRecordInUse = HRESULT(0x80041F16);      // one is being changed elsewhere
constexpr HRESULT kErrAccountPrinting = HRESULT(0x80049600);  // ... by printing checks
constexpr HRESULT kErrLinked = HRESULT(0x8004104F);           // others depend on it, so it stays
constexpr HRESULT kErrOnDeposit = HRESULT(0x80041798);        // a deposit has taken its money to the bank
constexpr HRESULT kErrSent = HRESULT(0x80041F72);             // the bank has its payment
constexpr HRESULT kErrCondensed = HRESULT(0x80041F14);        // it stands for many that were removed

// --- What is missing or does not fit ---
constexpr HRESULT kErrNoDate = HRESULT(0x80041022);
constexpr HRESULT kErrElementNotSaved = HRESULT(0x800410B3);  // a list element that is still being added
constexpr HRESULT kErrNumberUsed = HRESULT(0x800410D9);       // a typed document number
constexpr HRESULT kErrUnbalanced = HRESULT(0x80041F10);
constexpr HRESULT kErrNotStored = HRESULT(0x80041F11);  // the company file refused
constexpr HRESULT kErrAmountTooLarge = HRESULT(0x80041F12);
constexpr HRESULT kErrNoRate = HRESULT(0x80041F13);  // an exchange rate of zero or less

// --- Lines ---
constexpr HRESULT kErrItemNotAllowed = HRESULT(0x80041650);  // on a line of this kind
constexpr HRESULT kErrLineNoAccount = HRESULT(0x80041F30);   // an amount without item or account
constexpr HRESULT kErrNoLines = HRESULT(0x80041F31);
constexpr HRESULT kErrBelowZero = HRESULT(0x80041657);       // what the lines of a sale come to
constexpr HRESULT kErrNumbersTooLong = HRESULT(0x80041F32);  // the serial or lot numbers of one line
constexpr HRESULT kErrSeveralLots =
    HRESULT(0x80041D08);  // on one line: the first would take its whole quantity
constexpr HRESULT kErrNoSuchUnit = HRESULT(0x80041F33);     // in the set of the item
constexpr HRESULT kErrNoName = HRESULT(0x80041007);         // customer, vendor or payee
constexpr HRESULT kErrSiteNotUsable = HRESULT(0x80043972);  // it is a bin
constexpr HRESULT kErrSiteNoBin = HRESULT(0x80043973);      // a site in place of a bin
constexpr HRESULT kErrBinOfOtherSite = HRESULT(0x80043975);

constexpr HRESULT kErrNoTransferSites = HRESULT(0x80041F34);   // between which stock moves
constexpr HRESULT kErrSameTransferSite = HRESULT(0x80041F35);  // and the same bin there

// --- Purchases ---
constexpr HRESULT kErrNoVendor = HRESULT(0x80041C00);          // the name is of another kind
constexpr HRESULT kErrLineNeedsName = HRESULT(0x80041C01);     // on receivables or payables
constexpr HRESULT kErrLineNeedsCompany = HRESULT(0x80041C02);  // an intercompany line
constexpr HRESULT kErrLineReceived = HRESULT(0x80041C03);      // it stays on its order, with its item
constexpr HRESULT kErrOrderReceived = HRESULT(0x80041C04);     // it stays, with its vendor
constexpr HRESULT kErrOrderBelowZero = HRESULT(0x80041C05);
constexpr HRESULT kErrOrderPercentage = HRESULT(0x80041C06);  // an item that is priced as one

// --- Transfers ---
constexpr HRESULT kErrTransferNoFrom = HRESULT(0x80041F20);
constexpr HRESULT kErrTransferNoTo = HRESULT(0x80041F21);
constexpr HRESULT kErrTransferNoAmount = HRESULT(0x80041F22);
constexpr HRESULT kErrTransferSameAccount = HRESULT(0x80041F23);
constexpr HRESULT kErrTransferCurrency = HRESULT(0x80041F25);  // neither account's, nor the home currency
constexpr HRESULT kErrTransferNegative = HRESULT(0x80041F26);
// An account that is not for transfers, refused as soon as the field is left; the window words them.
constexpr HRESULT kErrTransferFromAccount = HRESULT(0x800410FB);
constexpr HRESULT kErrTransferToAccount = HRESULT(0x800410FC);

// --- Stock: what is short, the transaction object tells ---
constexpr HRESULT kErrNegativeInventory = HRESULT(0x80041147);  // GetNegativeInventoryTargets
constexpr HRESULT kErrStockShort = HRESULT(0x80041121);         // the site, or all of them, have not enough
constexpr HRESULT kErrSerialNumberInUse = HRESULT(0x80041122);  // another user is storing it
constexpr HRESULT kErrLotNumberInUse = HRESULT(0x80041123);
constexpr HRESULT kErrSiteQuantities = HRESULT(0x80041149);  // GetSiteQuantityRecords

constexpr HRESULT kErrPending = HRESULT(0x800410D0);  // it can't become pending
// A credit was used elsewhere meanwhile, or it is more than the invoice has open.
constexpr HRESULT kErrLinkRefused = HRESULT(0x80041608);

// --- Sending ---
constexpr HRESULT kErrNothingToSend = HRESULT(0x800410D7);
constexpr HRESULT kErrNoMailAddress = HRESULT(0x8004230F);  // of the customer or vendor

// --- Payees that cannot be paid online yet ---
constexpr HRESULT kErrPayeeAddress = HRESULT(0x80041044);
constexpr HRESULT kErrPayeeIncomplete = HRESULT(0x80041045);
constexpr HRESULT kErrPayeeNotPayable = HRESULT(0x800410B4);

// --- Required fields ---
constexpr HRESULT kErrFieldsMarked = HRESULT(0x80043961);
constexpr HRESULT kErrRequiredEmpty = HRESULT(0x80043963);

// The texts of these are HTML.
constexpr HRESULT kErrFirstHtml = HRESULT(0x80041693), kErrLastHtml = HRESULT(0x80041699);

// Memorising: the transaction came from an automatic entry, so ask first.
constexpr HRESULT kMemorizeAsksFirst = 0x40F30;

// Voiding
constexpr HRESULT kNothingVoided = 1, kVoidedWithText = 0x410F0;

constexpr HRESULT kFilledFromEarlier = 0x40F20;  // AutoFill
