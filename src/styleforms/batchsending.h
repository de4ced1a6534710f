#pragma once
// Commands that send many messages at once, or show where sending is set up. InvoiceInitMod adds them to the
// global ones.

namespace BatchSending {
void AddCommands();
void Refuse();  // by an open form that hears CNotifyDataSendBatch: the window doesn't open
}  // namespace BatchSending
