#pragma once
// What the user has asked of the bank about a payment that it has sent.

#include <cstdint>

enum class PaymentRequest : int32_t { kStop = 1, kInquiry = 2 };

bool IsRequested(uint32_t master, PaymentRequest request);
void NoteRequest(uint32_t master, PaymentRequest request);
