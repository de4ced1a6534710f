#pragma once
// Commands that send the form of a window to its customer or vendor:
//
//   AddSendCommands(commands);

#include <cstdint>

class KXCommandMap;

// E-mail, also with the transaction's documents, fax, paper mail, and the way that the customer prefers.
void AddSendCommands(KXCommandMap* commands);

// After a form was sent again, what the user was about to do: to close it (0), or to move on by that button.
const char* CommandToGoOn(int32_t navigation, int16_t button);
