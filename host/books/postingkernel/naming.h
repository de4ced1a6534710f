#pragma once
// How messages name a transaction, so that one recognises it.

#include <cstdint>

#include "host/ground/base/ids.h"
#include "host/ground/base/tstring.h"

class TransTag;

// One that is stored, where several are listed or it only gives the reason: "Bill A2", "Payment of 80.00".
Util::TString TitleOfTransaction(uint32_t master);

// What a message is about, within a sentence: "invoice 1042 of 311.05 for Lakeside Hotel", "the payment of
// 311.05 from Lakeside Hotel", "the transfer of 80.00 on 3/12/2026". What it doesn't have yet is left out.
Util::TString DescribeTransaction(const TransTag& transaction);
Util::TString DescribeTransaction(uint32_t master);  // the stored one; empty: there is none

bool HasAmount(TViewType view);  // on its first line; no: that is but one of several

Util::TString BeginSentence(const Util::TString& text);  // "The payment of …"
