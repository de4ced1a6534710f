#pragma once
// What the windows that count, move and build stock do alike: offering sites and bins, and telling who
// has an item.

#include "host/books/catalogmodel/classrecord.h"
#include "host/books/catalogmodel/item.h"
#include "host/books/catalogmodel/site.h"
#include "host/books/postingkernel/linestates.h"
#include "host/documents/postingmodel/serialnumberqueries.h"
#include "host/screen/confirmprompts/txnconfirm.h"
#include "host/screen/screenengine/records.h"
#include "src/edit/tedit.h"

class CTransactionForm;
class TargType;

constexpr int16_t kTextsOfLongWork = 2800, kSavingPrices = 72, kReadingItems = 73;

// Each in place of what the field or cell offered before.
void OfferSitesOnly(FormObjTag* field);
void OfferBinsOf(FormObjTag* field, const CSite& site);
// Those that hold the item, or with numbers the first of these; answers them.
BinMap OfferBinsHolding(FormObjTag* field, const CItem& item, const CSite& site,
                        const Util::TString& numbers);

Util::TString AsLabel(Util::TString name);  // which shows its text as it is, but for the mark of a key

// In the drop-down; why another one can't be used is told to who types it.
void OfferItems(FormObjTag* cell, bool (*isOffered)(const CItem& item));
void OfferStockItems(FormObjTag* cell);
// The class that a row gets from its item or vendor; none, if it is inactive and the user doesn't want it.
CClass DealWithInactiveElements(const CClass& given);

void ShowColumn(TevraTableTag* table, int16_t column, bool isShown);
void EnableColumn(TevraTableTag* table, int16_t column, bool isEnabled);

bool TracksNumbers();  // serial numbers or lots
int16_t WidthOfNumberList(bool hasDates);
void PutTabStopsOfNumberList(int16_t* stops);

// After the present event.
void TellItemNotLocked(const CItem& item, const LockReturnInfoType& info);

// For SaveChangesAndContinueEdit of a window that has a part in its save: on the road of its buttons.
HRESULT SaveInPlaceAsByButton(CTransactionForm& form, FormQueryCloseActionType* answer);

TargType* StoredLineOfRow(CTransaction& transaction, int64_t row);  // null: there was none
