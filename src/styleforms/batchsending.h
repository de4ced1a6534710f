#pragma once
// Commands that send many messages at once, or show where sending is set up. InvoiceInitMod adds them to the
// global ones.

#include "host/ground/base/system.h"
#include "host/ground/base/tstring.h"

class CArguments;
class KXCommandMap;

namespace BatchSending {

void AddCommands();
bool HasOptionsPages();  // their address is set up

// False: an open form has refused, because its user may not send it.
bool AskForms();
void Refuse();

// The name of an argument is a customer's record number. False: it is no number.
bool IsCustomer(const Util::TString& name, int32_t& customer);

// Each customer's own message, as the income tracker has prepared it (incometracker.cpp).
int32_t SendFromIncomeTracker(const CArguments& arguments, const KXCommandMap*);

}  // namespace BatchSending
