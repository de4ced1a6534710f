#pragma once
// The ways in which an invoice can be paid through the payment network, as they are stored with the invoice
// and with the company, and what the windows that offer them share.

#include <string>

#include "host/documents/postingmodel/invoice.h"

constexpr int32_t kPayOnlineOff = 0, kPayByBank = 1, kPayByBankOrCard = 3;

// Cards need the company's consent, which is asked for here; refused, the bank account is left.
int32_t AgreedOption(int32_t wanted);
bool IsCardWithheld();          // the network doesn't let the company take cards
bool IsSigningUpForPayments();  // has begun to, and works alone in the company file

std::string ModifiedDateOf(const CInvoice& invoice);  // for the usage log; empty: never recorded
void RecordUsageText(int32_t event, const std::string& text);

// A link to one of the network's pages, for a text with links. `page` is the path with its query, whose
// values are percent-encoded.
std::string PaymentNetworkLink(const char* text, const std::string& page);

// How the online copy can be paid.
constexpr int32_t kMethodsWithoutCustomer = -1, kMethodsNone = 0, kMethodBank = 1, kMethodCard = 2,
                  kMethodsBoth = 3;
