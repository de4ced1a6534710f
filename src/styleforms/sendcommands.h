#pragma once
// Commands that send the form of a window to its customer or vendor:
//
//   AddSendCommands(commands);

class KXCommandMap;

// E-mail, also with the transaction's documents, fax, paper mail, and the way that the customer prefers.
void AddSendCommands(KXCommandMap* commands);
