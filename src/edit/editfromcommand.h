#pragma once
// Opening a transaction window by a command with arguments, or from a menu. Who asks for a new transaction
// while its window is open gets that window as it is, unless he brings values to begin with.

#include "host/ground/base/ids.h"
#include "host/ground/base/system.h"

class CArguments;
class CName;
class KXCommandMap;
class TEditInitValueInfo;

// What the arguments may name stands in editfromcommand.cpp. `result` becomes kErrNoWindow when
// the caller wanted to know ("WantWindowError") and no window opened.
constexpr HRESULT kErrNoWindow = HRESULT(0x80041110);
HWND EditTransWithArgs(TViewType view, int32_t extra, const CArguments& arguments, const KXCommandMap* map,
                       int32_t& result);

HWND EditAndInitTransFromMenu(TViewType view, int32_t extra, TEditInitValueInfo* initValues,
                              FeatureType feature);
HWND EditTransFromMenu(TViewType view, int32_t extra);
HWND EditExclusiveTransFromMenu(TViewType view, int32_t extra);
HWND EditTransCustomerRegister(TViewType view, const CName& customer);

int32_t OnEditTxnCommand(const CArguments& arguments, const KXCommandMap* map);  // "edittxn"

// What a command leaves for the inventory adjustment that it asks for: "SiteID" and "AdjustQtyParams".
void SetArgsAdjustQOH(const CArguments& arguments);
CArguments& SharedCommandArguments();
constexpr int32_t kNoSite = -1;
int32_t TakeSharedSite();  // the next one who asks gets none
