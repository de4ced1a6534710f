#pragma once
// An old machine that a customer gives in part payment stands on his invoice below zero.

class TransTag;

// Before a save, when the implied quantities are noted. Goods that come in and never went out to him are
// worth what he is allowed for them, but no more than others of the kind cost; the others come back at that.
// `stored` is the sale as it was; null: it is a new one.
void MarkGoodsInPayment(TransTag& sale, const TransTag* stored);
